#include "game/services/GameContent.h"

#include "engine/animation/Readers.h"
#include "engine/render/Texture.h"
#include "engine/widget/UIKit.h"

GameContent::GameContent(World& world)
    : _templates([&world](const std::string& address) { return world.Get<Assets>().ReadFile(address); })
{
	Assets& assets = world.Get<Assets>();
	const auto read = [&assets](std::string_view address) { return assets.ReadFile(address); };
	world.Get<UIKit>().SetContent(read);

	assets.AddReader<Template>(
	    { ".prefab" }, [this](const AssetFile& file) { return std::const_pointer_cast<Template>(_templates.Get(file.address)); });
	assets.AddReader<Texture>(
	    { ".png" }, [](const AssetFile& file) { return Texture::FromPng(file.bytes.View(), file.address); });
	AddAnimationReaders(world);
}
