/*
 * Tells Assets how templates, pictures and animations are read, and lets UIKit load its files
 * through Assets. A picture's address names either a whole PNG file or, with brackets at its end,
 * one part of it that is cut out by the index of an atlas.
 */
#include "game/services/GameContent.h"

#include "engine/animation/Readers.h"
#include "engine/asset/Assets.h"
#include "engine/render/Texture.h"
#include "engine/widget/SpriteAtlas.h"
#include "engine/widget/UIKit.h"
#include "game/services/AddressableMgr.h"

#include <stdexcept>

/// "BG/Hall.png[Night]" is one picture of the atlas that was made of the folder "BG/Hall.atlas".
static TexturePtr ReadPicture(Assets& assets, const AssetFile& file)
{
	// For "BG/Hall.png[Night]" the bracket is at 11 of 18 characters: the whole is "BG/Hall.png",
	// and the part is the 18 - 11 - 2 = 5 characters from 12 on, "Night".
	const std::size_t bracket = file.address.ends_with(']') ? file.address.rfind('[') : std::string::npos;
	if (bracket == std::string::npos)
		return Texture::FromPng(file.bytes, file.address);

	const std::string whole = file.address.substr(0, bracket);
	const std::string part = file.address.substr(bracket + 1, file.address.size() - bracket - 2);
	const std::string atlas = std::filesystem::path(whole).replace_extension(".atlas").string();
	const std::optional<std::string> index = assets.ReadFile(atlas);
	if (!index)
		throw std::runtime_error("'" + whole + "' has no parts. Put its pictures into a folder '" + atlas + "'.");
	const SpriteAtlas sprites(whole, *index, assets.Load<Texture>(whole));
	const SpriteSource* sprite = sprites.Find(part);
	if (sprite == nullptr)
		throw std::runtime_error("There is no picture '" + part + "' in '" + atlas + "'.");
	return sprite->Cut();
}

GameContent::GameContent(World& world)
	: _templates([&world](const std::string& address) { return world.Get<Assets>().ReadFile(address); })
{
	Assets& assets = world.Get<Assets>();
	// The lambdas here hold references to Assets and to this object, so both must live as long as
	// they can be called.
	world.Get<UIKit>().SetContent([&assets](std::string_view address) {
		// An updated file goes before the one at the plain address.
		const std::string newer = AddressableMgr::GetUpdatePath(address);
		return assets.ReadBytes(assets.Has(newer) ? newer : address);
	});

	// Only the address is used: Templates reads the text itself, through the function given to it
	// above.
	assets.AddReader<Template>(
		{ ".prefab" }, [this](const AssetFile& file) { return std::const_pointer_cast<Template>(_templates.Get(file.address)); });
	assets.AddReader<Texture>({ ".png" }, [&assets](const AssetFile& file) { return ReadPicture(assets, file); });
	AddAnimationReaders(world);
}
