#include "game/services/GameContent.h"

#include "engine/animation/Animation.h"
#include "engine/asset/ModelFile.h"
#include "engine/audio/Audio.h"
#include "engine/render/Texture.h"
#include "engine/widget/UIKit.h"

GameContent::GameContent(World& world)
    : _templates([&world](const std::string& address) { return world.Get<Assets>().ReadFile(address); })
{
	Assets& assets = world.Get<Assets>();
	const auto read = [&assets](std::string_view address) { return assets.ReadFile(address); };
	world.Get<UIKit>().SetContent(read);
	world.Get<Audio>().SetSource(read);
	world.Get<Animation>().SetSource(read);

	assets.AddReader<Template>(
	    { ".prefab" }, [this](const AssetFile& file) { return std::const_pointer_cast<Template>(_templates.Get(file.address)); });
	assets.AddReader<Texture>(
	    { ".png" }, [](const AssetFile& file) { return Texture::FromPng(file.bytes.View(), file.address); });
	assets.AddReader<Model>(
	    { ".model" }, [](const AssetFile& file) { return std::make_shared<Model>(ReadModel(file.bytes.View())); });
	assets.AddReader<AudioClip>({ ".ogg" },
	    [&world](const AssetFile& file) {
		    return std::const_pointer_cast<AudioClip>(world.Get<Audio>().MakeClip(file.address, std::string(file.bytes.View())));
	    });
}
