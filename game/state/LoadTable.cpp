// Tables and settings, as the title loads them once they have been downloaded.
#include "game/state/GameInfo.h"
#include "game/tables/CommandCheckListTable.h"
#include "game/tables/PackedTable.h"

/// False when there is no such file; the settings keep their defaults then.
template <class Config>
static bool LoadSettings(ContentFiles& files, const std::string& name, Config& config)
{
	const std::span<const std::byte> file = files.Open(name);
	if (file.empty())
		return false;
	// Read into a fresh object, so that a setting which the file leaves out gets its default and
	// not the value of an earlier load. If Load throws, `config` is still as it was.
	Config read;
	read.Load({ reinterpret_cast<const char*>(file.data()), file.size() }, name);
	config = std::move(read);
	return true;
}

/// The same for tables.
template <class Table>
static bool LoadTableFile(ContentFiles& files, const std::string& name, std::shared_ptr<const Table>& table)
{
	const std::span<const std::byte> file = files.Open(name);
	// Without a file the pointer is not touched, and a table from an earlier load stays in place.
	if (!file.empty())
		table = OpenTable<Table>(file, name);
	return !file.empty();
}

bool GameInfo::LoadTable(ContentFiles& files)
{
	// The results are joined with &=, which does not stop at the first false. Each file in this
	// run is therefore tried even after one is absent, and what is there gets loaded although the
	// method will return false.
	bool isComplete = LoadSettings(files, "gameconfig.asset", GameConfig);
	isComplete &= LoadSettings(files, "battleConfig.asset", BattleConfig);
	isComplete &= LoadTableFile(files, "table/game.asset", GameTable);
	isComplete &= LoadTableFile(files, "table/gameclient.asset", GameClientTable);
	isComplete &= LoadSettings(files, "tacticsanalysisunitinfo.asset", TacticsAnalysisUnitInfo);
	isComplete &= LoadSettings(files, "equipmentunitinfo.asset", EquipmentUnitInfo);
	isComplete &= LoadSettings(files, "lobbyunitinfo.asset", LobbyUnitInfo);
	isComplete &= LoadSettings(files, "weaponunitinfo.asset", WeaponUnitInfo);
	isComplete &= LoadSettings(files, "bookunitinfo.asset", BookUnitInfo);
	isComplete &= LoadSettings(files, "bookdetailunitinfo.asset", BookDetailUnitInfo);
	isComplete &= LoadSettings(files, "towerunitinfo.asset", TowerUnitInfo);
	isComplete &= LoadSettings(files, "gachaunitinfo.asset", GachaUnitInfo);
	isComplete &= LoadSettings(files, "weaponprefabinfo.asset", WeaponPrefabInfo);
	isComplete &= LoadSettings(files, "unitskillcolorinfo.asset", UnitSkillColorInfo);
	isComplete &= LoadSettings(files, "lobbyunittouchInfo.asset", LobbyUnitTouchInfo);
	isComplete &= LoadSettings(files, "towertouchinfo.asset", TowerTouchInfo);
	std::shared_ptr<const CommandCheckListTable> words;
	// The word list is opened only when everything above was found. Returning here leaves
	// CommandCheckList as it was and skips the status rates, while the settings and tables already
	// read stay replaced.
	if (!isComplete || !LoadTableFile(files, "table/commandchecklist.asset", words))
		return false;

	// Emptied first, since loading a second time would otherwise add every word again.
	CommandCheckList.clear();
	for (const KeywordRow& row : words->Keywords)
		CommandCheckList.push_back(row.keyword.Str());
	// Reached only once all the settings and tables are in place.
	BuildStatusRates();
	return true;
}
