// The sample game's sheets and settings as designers commit them.
#include "engine/core/Files.h"
#include "game/tables/BattleConfig.h"
#include "game/tables/CommandCheckListTable.h"
#include "game/tables/Config.h"
#include "game/tables/CsvTable.h"
#include "game/tables/DisplayInfo.h"
#include "game/tables/GameClientTable.h"
#include "game/tables/GameConfig.h"
#include "game/tables/GameTable.h"
#include "game/tables/Scenario_TremTable.h"
#include "game/tables/SoundTable.h"
#include "game/tables/StringTable.h"
#include "game/tables/TitleStringTable.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <regex>
#include <set>

// Points into the source tree, so the tests read the sheets as they are committed and not a packed
// copy.
static const std::string kTables = DRAVIX_SOURCE_DIR "/content/tables";

/// The table as the game sees it. Its rows lie in the packed bytes, which therefore stay.
template <class Table>
static const Table& Open()
{
	// Each table type gets its own pair of statics, packed at the first call and shared by all
	// later ones. The bytes are declared before the table, so they are also destroyed after it.
	static const std::vector<std::byte> bytes = [] {
		// Faults gathered here are not reported. HaveNoFaults reads the same sheets and does that.
		TableFaults faults;
		return CsvTable(Table::Info, kTables, faults).Pack();
	}();
	static const std::unique_ptr<Table> table = OpenTable<Table>(bytes, std::string(Table::Info.name));
	return *table;
}

static const GameTable& Game() { return Open<GameTable>(); }

template <class Settings>
static void LoadSettings(Settings& settings, const std::string& name)
{
	const auto file = MappedFile::Open(DRAVIX_SOURCE_DIR "/content/" + name);
	// ASSERT_TRUE leaves only this function, which has to return void for it. The calling test
	// goes on with settings that were never loaded, so further failures may follow this one.
	ASSERT_TRUE(file) << name;
	settings.Load(file->View(), name);
}

TEST(SampleTables, HaveNoFaults)
{
	// Reading the sheets and checking their references add to the same list, so one run reports
	// the faults of both.
	TableFaults faults;
	const CsvTable game(GameTable::Info, kTables, faults), client(GameClientTable::Info, kTables, faults),
		texts(StringTable::Info, kTables, faults), sounds(SoundTable::Info, kTables, faults),
		terms(Scenario_TremTable::Info, kTables, faults), words(CommandCheckListTable::Info, kTables, faults),
		title(TitleStringTable::Info, kTables, faults);
	// References can lead from one sheet to another, so all seven are read before they are checked
	// together.
	const CsvTable* all[] = { &game, &client, &texts, &sounds, &terms, &words, &title };
	CsvTable::CheckReferences(all, faults);
	for (const TableFault& fault : faults.All())
		ADD_FAILURE() << fault.ToText();
}

TEST(SampleTables, SettingsAreRead)
{
	GameConfig game;
	LoadSettings(game, "settings/GameConfig.json");
	EXPECT_FALSE(game.TestMode);
	for (const int unit : game.Tutorial_Unit_TableIDList)
		EXPECT_TRUE(Game().FindUnit(unit)) << unit;
	for (const int unit : game.Tutorial_Review_Unit_TableIDList)
		EXPECT_TRUE(Game().FindUnit(unit)) << unit;
	BattleConfig battle;
	LoadSettings(battle, "settings/BattleConfig.json");
	EXPECT_FALSE(battle.LobbyRandIdleAniList.empty());
	Config config;
	LoadSettings(config, "System/Config.json");
	EXPECT_FALSE(config._network) << "The sample game has to start without a server.";
}

TEST(SampleTables, FiguresStandInEveryScreen)
{
	// The tower and the tactics analysis show bosses alone.
	for (const std::string name : { "LobbyUnitInfo", "BookUnitInfo", "BookDetailUnitInfo", "WeaponUnitInfo", "EquipmentUnitInfo",
			 "TowerUnitInfo", "TacticsAnalysisUnitInfo" })
	{
		// The same type reads all seven files. Those for the tower and the tactics analysis differ
		// only in that their list of units is empty.
		LobbyUnitInfo stage;
		LoadSettings(stage, "settings/" + name + ".json");
		for (const BossRow& boss : Game().Bosss)
			EXPECT_TRUE(stage.FindBoss(boss.AniEvent.Str())) << name << ": " << boss.AniEvent.Str();
		const bool showsBossesAlone = stage.kUnitList.empty();
		// Of the names above, just the two screens for bosses begin with a T. A unit list that is
		// empty by mistake, or filled where none belongs, fails here.
		EXPECT_EQ(showsBossesAlone, name[0] == 'T') << name;
		// Only units that have a weapon row are asked for, so a unit without one may be absent
		// from a screen.
		for (const UnitWeaponRow& weapon : Game().UnitWeapons)
			EXPECT_TRUE(showsBossesAlone || stage.FindUnit(Game().FindUnit(weapon.UnitID)->AniEvent.Str()))
				<< name << ": " << weapon.UnitID;
	}
	GachaUnitInfo scenes;
	LoadSettings(scenes, "settings/GachaUnitInfo.json");
	WeaponPrefabInfo weapons;
	LoadSettings(weapons, "settings/WeaponPrefabInfo.json");
	UnitSkillColorInfo colors;
	LoadSettings(colors, "settings/UnitSkillColorInfo.json");
	LobbyUnitTouchInfo touches;
	LoadSettings(touches, "settings/LobbyUnitTouchInfo.json");
	for (const UnitWeaponRow& weapon : Game().UnitWeapons)
	{
		EXPECT_TRUE(scenes.FindUnit(weapon.UnitID)) << weapon.UnitID;
		EXPECT_TRUE(weapons.FindWeapon(weapon.WeaponType)) << weapon.ID;
		EXPECT_TRUE(colors.FindUnit(weapon.UnitID, false)) << weapon.UnitID;
		// The pointer is tested before the list is read, so a unit without an entry is reported
		// instead of crashing the test.
		const cLobbyUnitTouchInfo* touch = touches.FindUnit(weapon.UnitID);
		EXPECT_TRUE(touch && touch->TouchAniList.size() == 4) << weapon.UnitID;
	}
	TowerTouchInfo tower;
	LoadSettings(tower, "settings/TowerTouchInfo.json");
	// This goes from the settings to the tables: every boss and text named here must exist, but a
	// boss without an entry is no failure.
	for (const cTowerTouchInfo& boss : tower.kInfoList)
	{
		EXPECT_TRUE(Game().FindBoss(boss.UnitTID)) << boss.UnitTID;
		for (const auto* texts : { &boss.BeforeStringList, &boss.AfterStringList })
			for (const std::string& text : *texts)
				EXPECT_TRUE(Open<StringTable>().FindString(text)) << text;
	}
}

// Texts ---------------------------------------------------------------------------------------------------------------

/// The places that a text leaves open: {0}, [V3:70201] and the like, each once.
static std::set<std::string> OpenPlaces(const std::string& text)
{
	// Static, because building a regex is slow and this runs for every text. The four forms are
	// {0} with a single digit, [V3:70201], [&Name] and [U1] or [S1].
	static const std::regex place(R"(\{\d\}|\[[A-Z][A-Z0-9]*:\d+\]|\[&\w+\]|\[[US]\d\])");
	// A set ignores order and repetition, as a translation may move a place or use it twice. "[U1]
	// gets {0}, then {0}" yields just {0} and [U1].
	std::set<std::string> places;
	for (std::sregex_iterator match(text.begin(), text.end(), place), end; match != end; ++match)
		places.insert(match->str());
	return places;
}

TEST(SampleTables, TextsSayTheSameInAllLanguages)
{
	const StringTable& table = Open<StringTable>();
	for (const StringRow& row : table.Strings)
	{
		const std::string english = row.Text_ENG.Str();
		for (const std::string& text :
			{ row.Text_KOR.Str(), row.Text_JPN.Str(), row.Text_CHS.Str(), row.Text_CHT.Str(), row.Text_ESP.Str() })
			EXPECT_EQ(OpenPlaces(text), OpenPlaces(english)) << row.ID.Str() << ": " << text;
		// Looking up the English places is enough, because the check above demands the same ones
		// from the other languages.
		for (const std::string& place : OpenPlaces(english))
		{
			if (place.starts_with("[&"))
			{
				// Cuts off "[&" and "]": "[&Name]" has 7 characters, so 4 are taken from position
				// 2, which gives "Name".
				EXPECT_TRUE(table.FindString(place.substr(2, place.size() - 3))) << row.ID.Str() << ": " << place;
				continue;
			}
			// Places such as {0} and [U1] carry no ID that could be looked up.
			if (place.find(':') == std::string::npos)
				continue;
			// stoi stops at the closing bracket, so "70201]" becomes 70201.
			const int id = std::stoi(place.substr(place.find(':') + 1));
			// The letter after the bracket chooses the table: A stands for a unit's skill, and any
			// other letter for a battle option.
			EXPECT_TRUE(place[1] == 'A' ? Game().FindUnitSkill(id) != nullptr : Game().FindBattleOption(id) != nullptr)
				<< row.ID.Str() << ": " << place;
		}
	}
}

// Battles -------------------------------------------------------------------------------------------------------------

TEST(SampleTables, EveryRoundHasItsOpponents)
{
	for (const StageRow& stage : Game().Stages)
	{
		// These three types are exempt from the limit of ten levels per grade below, by which a
		// foe of grade 3 may reach level 30 at most.
		const bool isChallenge = stage.Type == eBattleType::QUEST_CHAL_CAM || stage.Type == eBattleType::QUEST_CHAL_DUN ||
			stage.Type == eBattleType::QUEST_ARENA_TOWER;
		// Rounds count from 1, and a gap in the middle fails just like a missing last round.
		for (int round = 1; round <= stage.Round; ++round)
		{
			const auto foes = Game().FindAllStageMonster(
				[&](const StageMonsterRow& row) { return row.StageID == stage.ID && row.Round == round; });
			EXPECT_FALSE(foes.empty()) << "stage " << stage.ID << ", round " << round;
			for (const StageMonsterRow* foe : foes)
			{
				// MonsterID is looked up among the bosses or among the units, depending on IsBoss.
				EXPECT_TRUE(
					foe->IsBoss > 0 ? Game().FindBoss(foe->MonsterID) != nullptr : Game().FindUnit(foe->MonsterID) != nullptr)
					<< "stage " << stage.ID << ": " << foe->MonsterID;
				// Only the guards of challenges and of the tower may have more levels than any pupil.
				EXPECT_TRUE(isChallenge || foe->Level <= 10 * foe->Grade) << "stage " << stage.ID;
			}
		}
	}
}

/// "901_yard_night" as the story's pictures name it: "YardNight".
static std::string PictureOf(const std::string& scene)
{
	std::string name;
	// Starts at the first underscore, which drops the number in front. Each underscore is skipped
	// and the letter after it is raised, so "_yard" becomes "Yard". A name without any underscore
	// gives an empty text, since npos is never below the size.
	for (size_t at = scene.find('_'); at < scene.size(); at++)
		name += scene[at] != '_' ? scene[at] : static_cast<char>(std::toupper(scene[++at]));
	return name;
}

TEST(SampleTables, ALessonIsFoughtWhereItsStoryLeads)
{
	const auto placesOf = [](const std::string& story) {
		const auto file = MappedFile::Open(DRAVIX_SOURCE_DIR "/content/Story/" + story + ".story");
		// Copied into a string, because sregex_iterator walks over a std::string and needs it to
		// stay alive during the loop.
		const std::string script(file->View());
		// The group ends at the first character that is no letter, digit or underscore, so a file
		// extension is left out.
		static const std::regex place("Story/Background/(\\w+)");
		std::vector<std::string> places;
		for (std::sregex_iterator found(script.begin(), script.end(), place), end; found != end; ++found)
			places.push_back((*found)[1]);
		return places;
	};
	int stories = 0;
	for (const StageRow& stage : Game().Stages)
	{
		const std::string place = PictureOf(stage.BackgroundScene.Str());
		// The increment comes after the test for an ID, so only stages with a story are counted.
		// Its result is above 0 and does not change the condition.
		if (!stage.StoryStartID.empty() && ++stories)
		{
			// The last background before the battle has to match the stage, and after the battle
			// the first one.
			EXPECT_EQ(placesOf(stage.StoryStartID.Str()).back(), place) << "before stage " << stage.ID;
		}
		if (!stage.StoryEndID.empty() && ++stories)
		{
			EXPECT_EQ(placesOf(stage.StoryEndID.Str()).front(), place) << "after stage " << stage.ID;
		}
	}
	// Without this the test would pass even if no stage had a story.
	EXPECT_GT(stories, 10);
}

TEST(SampleTables, RewardsExist)
{
	// The rows keep type and index in columns of different names, so the callers pass plain
	// numbers and a text that tells where they came from.
	const auto check = [](int type, int index, const std::string& where) {
		const auto group = [&] { return Game().FindRandom(index) != nullptr; };
		// Stays true for types without a case below, so those pass unchecked.
		bool found = true;
		switch (static_cast<eREWARDTYPE>(type))
		{
		case eREWARDTYPE::ITEM:
			found = Game().FindItemTbL(index);
			break;
		case eREWARDTYPE::UNIT:
			found = Game().FindUnit(index);
			break;
		case eREWARDTYPE::ARTIFACTCREATE:
			found = Game().FindArtifactsCreate(index);
			break;
		case eREWARDTYPE::UNITFRAGMENT:
			found = Game().FindPortalFragment(index);
			break;
		// These four all point to a group of rows in the Random table. One matching row is enough,
		// and the rows themselves are checked by the first loop below.
		case eREWARDTYPE::RANDOM:
		case eREWARDTYPE::PACKAGE:
		case eREWARDTYPE::SELECT:
		case eREWARDTYPE::PICKLISTPACK:
			found = group();
			break;
		default:
			break;
		}
		EXPECT_TRUE(found) << where << ": no reward " << type << "/" << index;
	};
	for (const RandomRow& row : Game().Randoms)
		check(static_cast<int>(row.ProductType), row.ProductIndex, "Random " + std::to_string(row.GroupID));
	for (const StoreRow& row : Game().Stores)
	{
		check(static_cast<int>(row.ProductType), row.ProductIndex, "Store " + std::to_string(row.ID));
		// What a store asks for is checked like what it sells, as both are a type with an index.
		check(static_cast<int>(row.PurchaseType), row.PurchaseIndex, "price of Store " + std::to_string(row.ID));
	}
	for (const AchieveRow& row : Game().Achieves)
		check(static_cast<int>(row.RewardType), row.RewardIndex, "Achieve " + std::to_string(row.ID));
	for (const LoginRewardRow& row : Game().LoginRewards)
		check(static_cast<int>(row.RewardType), row.RewardIndex, "LoginReward " + std::to_string(row.LoginGroupID));
	for (const RankRewardRow& row : Game().RankRewards)
		check(static_cast<int>(row.RwdType), row.RwdIdx, "RankReward " + std::to_string(row.ContType));
}
