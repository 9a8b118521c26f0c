/// The sample game's model with the offline server, saving to a real file.
#pragma once

#include "engine/core/Files.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/state/GameInfo.h"
#include "game/tables/CsvTable.h"
#include "game/tables/StringTable.h"

#include <filesystem>

/// The rows lie in the packed bytes, which therefore stay.
template <class Table>
std::shared_ptr<const Table> SampleTable()
{
	static const std::vector<std::byte> bytes = [] {
		TableFaults faults;
		return CsvTable(Table::Info, DRAVIX_SOURCE_DIR "/content/tables", faults).Pack();
	}();
	static const std::shared_ptr<const Table> table = OpenTable<Table>(bytes, std::string(Table::Info.name));
	return table;
}

/// One run of the program, not logged in yet. A second one on the same folder finds what a crash of the first would leave.
struct OfflineGame
{
	OfflineGame(const std::filesystem::path& folder, const Clock& clock, Random& random)
		: store(folder / "settings.db"), settings(store, folder / "key"), info({ clock, random, settings, texts })
	{
		texts.InitLocalize(eLANGUAGE::ENG, SampleTable<StringTable>().get());
		info.GameTable = SampleTable<GameTable>();
		info.GameClientTable = SampleTable<GameClientTable>();
		Load(info.GameConfig, "GameConfig.json");
		Load(info.BattleConfig, "BattleConfig.json");
		info.BuildStatusRates();
		info.RefreshBookReleaseTimeNum();
	}

	Settings store;
	FSaveData settings;
	FLocalizeString texts;
	GameInfo info;
	NetLocalSvr server{ info };

private:
	static void Load(auto& config, const std::string& name)
	{
		config.Load(MappedFile::Open(DRAVIX_SOURCE_DIR "/content/settings/" + name)->View(), name);
	}
};
