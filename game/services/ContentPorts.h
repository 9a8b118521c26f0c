/// How the core of the game and its model get at the content, without knowing where it comes from.
#pragma once

#include "game/core/Languages.h"
#include "game/core/SceneParts.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"
#include "game/tables/PackedTable.h"

/// Scenes are templates: "Lobby" lies at "Scene/Lobby.prefab".
class ContentScenes : public SceneStore
{
public:
	/// Throws when there is no such scene; the open one stays then.
	Task Open(std::string name) override;
	void Keep(const std::string& name, eResourceLoadType group) override;
	void Release(std::initializer_list<eResourceLoadType> groups) override;
	void CloseBundles() override;

private:
	std::shared_ptr<Template> _scene;
};

/// The tables and settings in the bundle "system".
class SystemFiles : public ContentFiles
{
public:
	/// Opens the bundle; without it there are no files.
	Task Prepare();
	std::span<const std::byte> Open(std::string_view name) override;

private:
	std::shared_ptr<const Bundle> _bundle;
};

/// A packed table that keeps the bytes in which its rows lie.
template <class Table>
std::shared_ptr<const Table> MakeTable(AssetBytes bytes, const std::string& name)
{
	struct Kept
	{
		AssetBytes bytes;
		std::unique_ptr<Table> table;
	};
	auto kept = std::make_shared<Kept>(std::move(bytes));
	kept->table = OpenTable<Table>(std::as_bytes(std::span(kept->bytes.View())), name);
	return { kept, kept->table.get() };
}

/// Texts of the title are built in, those of the game lie in the bundle "system".
class ContentTexts : public TextSource
{
public:
	std::shared_ptr<const TitleStringTable> LoadTitle() override;
	TaskOf<std::shared_ptr<const StringTable>> LoadGame() override;
};

/// Tables, sounds and texts, in the player's language. False when some are missing. The list of bundles has to be there.
TaskOf<bool> LoadGameData();
