/*
 * Brings scenes, tables and texts from the content to the core of the game. LoadGameData is the
 * main path: it opens the bundle "system", loads the game tables out of it, then the sound table,
 * then the texts in the chosen language. Scenes go their own way: Open builds one and holds its
 * template, which Keep passes on to AddressableMgr under a group.
 */
#include "game/services/ContentPorts.h"

#include "engine/asset/Assets.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/services/SoundManager.h"

#include <stdexcept>

Task ContentScenes::Open(std::string name)
{
	const std::string address = "Scene/" + name + ".prefab";
	World& world = World::Current();
	Assets& assets = world.Get<Assets>();
	auto scene = co_await assets.LoadAsync<Template>(address);
	if (!scene) // the title must open before anything has been downloaded
		scene = assets.LoadBuiltIn<Template>("Scene/" + name);
	if (!scene)
		throw std::runtime_error("There is no scene '" + name + "'.");
	world.OpenScene(std::move(name));
	scene->Build(world);
	// Held so that Keep can pass it on; the next Open replaces it.
	_scene = std::move(scene);
}

void ContentScenes::Keep(const std::string& name, eResourceLoadType group)
{
	if (_scene)
		AddressableMgr::Instance().AddDicAsset(name, group, std::move(_scene));
}

void ContentScenes::Release(std::initializer_list<eResourceLoadType> groups)
{
	AddressableMgr::Instance().ReleaseAsset(true, groups);
}

void ContentScenes::CloseBundles() { ResourceMgr::Instance().ReleaseAssetBundle(); }

Task SystemFiles::Prepare() { _bundle = co_await ResourceMgr::Instance().OpenBundle("system"); }

std::span<const std::byte> SystemFiles::Open(std::string_view name)
{
	// Only the last part of the name counts: "Table/game.asset" is looked up as "game.asset".
	const std::string_view file = ResourceMgr::NameIn(name);
	if (!_bundle || !_bundle->Has(file))
		return {};
	// Rows of a table are used where they lie, also when the tables were loaded again in the meantime.
	static std::vector<AssetBytes> kept;
	kept.push_back(_bundle->Read(file));
	return std::as_bytes(std::span(kept.back().View()));
}

std::shared_ptr<const TitleStringTable> ContentTexts::LoadTitle()
{
	Assets& assets = World::Current().Get<Assets>();
	assets.AddReader<TitleStringTable>({}, [](const AssetFile& file) {
		// MakeTable gives a const table but the reader hands out a mutable one, so the const is
		// cast away here and comes back with the return type.
		return std::const_pointer_cast<TitleStringTable>(MakeTable<TitleStringTable>(file.bytes, file.address));
	});
	return assets.LoadBuiltIn<TitleStringTable>("System/Table/TitleString");
}

TaskOf<std::shared_ptr<const StringTable>> ContentTexts::LoadGame()
{
	const std::shared_ptr<const Bundle> bundle = co_await ResourceMgr::Instance().OpenBundle("system");
	co_return bundle && bundle->Has("string.asset") ? MakeTable<StringTable>(bundle->Read("string.asset"), "string.asset")
													: nullptr;
}

TaskOf<bool> LoadGameData()
{
	SystemFiles files;
	co_await files.Prepare();
	FLocalizeString::Instance().UseTables(nullptr); // loading frees the old ones, also when it fails
	if (!GameInfo::Mutable().LoadTable(files))
		co_return false;
	// A bare pointer: GameInfo stays the owner, which is why it was taken back before loading.
	FLocalizeString::Instance().UseTables(GameInfo::Instance().GameTable.get());
	co_await SoundManager::Instance().LoadTable();
	FSaveData& saved = FSaveData::Instance();
	const bool isChosen = saved.HasKey(eSAVETYPE::LANGUAGE);
	// Without a saved choice the game starts in English, and that is saved below, so the next
	// start finds a choice.
	const eLANGUAGE language =
		isChosen ? static_cast<eLANGUAGE>(saved.GetValueToInteger(eSAVETYPE::LANGUAGE, 0)) : eLANGUAGE::ENG;
	co_await InitLocalize(language, false);
	if (!isChosen)
		saved.SetValue(eSAVETYPE::LANGUAGE, static_cast<int>(language));
	co_return true;
}
