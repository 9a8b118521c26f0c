/// A client state from which battles can be set up, with the sample game's tables or with rows added by hand.
#pragma once

#include "engine/core/Files.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/state/ArenaData.h"
#include "game/state/GameInfo.h"
#include "game/tables/CsvTable.h"
#include "tests/support/model/NullPorts.h"

struct Pupil
{
	int tableId;
	int level = 1;
	int grade = 0; // 0: that of its rarity
	int evolution = 0;
	int skillLevel = 1;
};

struct BattleGame
{
	NullPorts ports;
	ManualClock clock{ DateTime(2025, 5, 30, 12) };
	Random random{ 7 };
	FSaveData settings;
	FLocalizeString texts;
	GameInfo info{ { clock, random, settings, texts } };

	void LoadSample()
	{
		info.GameTable = Open<GameTable>();
		info.GameClientTable = Open<GameClientTable>();
		Load(info.GameConfig, "GameConfig.json");
		Load(info.BattleConfig, "BattleConfig.json");
		info.BuildStatusRates();
	}

	UnitData Grow(const Pupil& pupil, int64_t uid) const
	{
		UnitData unit(info, pupil.tableId);
		unit.UnitUID = uid;
		unit.Level = pupil.level;
		unit.Grade = pupil.grade > 0 ? pupil.grade : unit.Grade;
		unit.Evolution = pupil.evolution;
		for (UnitSkillData& skill : unit.SKillList)
			skill.Level = std::min(pupil.skillLevel, std::max(1, skill.MaxLevel));
		return unit;
	}

	/// The player owns just this team and has it in the deck; row 0 leaves a slot empty. Uids are 5001 and up, by slot.
	DeckData& SetTeam(int deckId, const std::vector<Pupil>& team)
	{
		info.UnitList.clear();
		info.DeckDataList.clear();
		DeckData& deck = info.DeckDataList.Add();
		deck.DeckID = deckId;
		for (size_t slot = 0; slot < team.size(); slot++)
			if (team[slot].tableId != 0)
				deck.UnitUIDList[slot] = info.UnitList.Add(Grow(team[slot], 5001 + static_cast<int64_t>(slot))).UnitUID;
		return deck;
	}

	DeckData& PrepareStage(int stageId, const std::vector<Pupil>& team)
	{
		const StageRow& stage = *info.GameTable->FindStage(stageId);
		info.BattleOrder.BattleType = stage.Type;
		info.BattleOrder.SelectStageTableId = stageId;
		return SetTeam(stage.DeckID, team);
	}

	void PrepareArena(const std::vector<Pupil>& team, const std::vector<Pupil>& opponents)
	{
		info.BattleOrder.BattleType = eBattleType::QUEST_ARENA_BATTLE;
		info.ArenaInfoData->Tier = info.GameTable->ArenaPvPs[0].TierID;
		SetTeam(info.GameConfig.ArenaAtkDeckID, team);
		ArenaMatchUserInfoData& opponent = info.ArenaInfoData->MatchTeamInfo.emplace();
		for (const Pupil& pupil : opponents)
			opponent.EnemyInfoList.emplace_back(info, Grow(pupil, 0), static_cast<int>(opponent.EnemyInfoList.size()) + 1);
	}

private:
	/// The rows lie in the packed bytes, which therefore stay.
	template <class Table>
	static std::shared_ptr<const Table> Open()
	{
		static const std::vector<std::byte> bytes = [] {
			TableFaults faults;
			return CsvTable(Table::Info, DRAVIX_SOURCE_DIR "/content/tables", faults).Pack();
		}();
		return OpenTable<Table>(bytes, std::string(Table::Info.name));
	}
	template <class Settings>
	static void Load(Settings& settings, const std::string& name)
	{
		settings.Load(MappedFile::Open(DRAVIX_SOURCE_DIR "/content/settings/" + name)->View(), name);
	}
};
