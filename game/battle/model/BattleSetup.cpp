/*
 * Turns what the player has prepared, or a recording, into the two teams of a battle.
 * MakeBattleSetup first finds the stage or arena row, because the challenge missions, the bans and
 * the choice of loader depend on it. The loaders then make fighters from records, a tutorial list,
 * a preview list or the saved deck, and leave out those without a row. Enemies are numbered and
 * the team rules applied last, when both teams are complete. A failure on the way is logged and
 * leaves a setup that IsPlayable turns down.
 */
#include "game/battle/model/BattleSetup.h"

#include "engine/core/Log.h"
#include "game/battle/model/FighterFactory.h"
#include "game/rules/Arena.h"
#include "game/state/ArenaData.h"
#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"
#include "game/state/ReplayData.h"

using enum eBattleType;

constexpr int64_t kFirstTutorialUid = 10000;
constexpr int64_t kFirstPreviewUid = 999;

static void LogMissing(std::string_view sheet, int id)
{
	Log::Error("Battle: there is no " + std::string(sheet) + " row " + std::to_string(id));
}

/// The arena's higher tiers do without the season's banned units.
static bool IsBanned(const GameInfo& info, const BattleSetup& setup, int score, int unitTableId)
{
	if (setup.battleType != QUEST_ARENA_BATTLE)
		return false;
	// The tier follows from the score passed in, so each team is judged by its own player's score.
	// A score without a tier bans nobody.
	const ArenaPvPRow* tier = GetCurrentArenaTierData(info, score);
	return tier && tier->TierID >= info.GameConfig.ArenaBanUnitTierMin && IsArenaBanUnit(info, unitTableId);
}

/// The tower imposes all of a stage's challenge missions; elsewhere the player selects them.
static std::vector<const ChallengeMissionRow*> GetChallenges(
	const GameInfo& info, const BattleSetup& setup, const std::vector<int>& selected)
{
	const auto& missions = info.GameClientTable->ChallengeMissions;
	std::vector<const ChallengeMissionRow*> found;
	if (!setup.stage)
		return found;
	const int group = setup.stage->StarGroupID;
	// A group of 0 means no missions, even if rows with group 0 exist.
	if (setup.battleType == QUEST_ARENA_TOWER)
		return missions.All([&](const ChallengeMissionRow& row) { return group > 0 && row.Group == group; });
	// The result follows the order of selection, and a selected slot without a row in this group
	// is dropped silently.
	if (setup.stage->StarType == eStarType::PURPLE_STAR)
		for (const int slot : selected)
			if (const auto* row =
					missions.First([&](const ChallengeMissionRow& row) { return row.Group == group && row.SlotIdx == slot; }))
				found.push_back(row);
	return found;
}

/// Slots that were skipped leave no gap among the standing points.
static Fighter& Join(std::vector<Fighter>& team, Fighter unit, size_t deckPos)
{
	// With deck slots 0 and 2 filled, DeckPos becomes 0 and 2 but PosIndex 0 and 1. The reference
	// returned lasts only until the next unit joins, which may move the vector.
	unit.DeckPos = static_cast<int>(deckPos);
	unit.PosIndex = static_cast<int>(team.size());
	return team.emplace_back(std::move(unit));
}

static void SetAutoSkills(Fighter& unit, const DeckAutoSkillData& deck, size_t slot)
{
	// The list may be shorter than the deck; a slot beyond its end gets default settings.
	const UnitAutoSkillData setting = slot < deck.UnitAutoSkillList.size() ? deck.UnitAutoSkillList[slot] : UnitAutoSkillData();
	unit.SetUnitAutoSkillData(setting, deck.FirstTarget, deck.SecondTarget);
}

// Allies --------------------------------------------------------------------------------------------------------------

static void LoadRecordedAllies(const GameInfo& info, BattleSetup& setup)
{
	for (const ArenaUnitInfoData& record : setup.replay->AllyUnitInfo)
	{
		// The score from before the recorded bout decides, not the player's present one.
		if (record.UnitTableID <= 0 || IsBanned(info, setup, setup.replay->ArenaBeforeScore, record.UnitTableID))
			continue;
		if (const UnitRow* row = info.GameTable->FindUnit(record.UnitTableID))
			Join(setup.allies, MakeRecordedAlly(info, record, *row), 0).DeckPos = record.Pos;
		else
			LogMissing("Unit", record.UnitTableID);
	}
	// Records may come in any order, so they are sorted by recorded place here. PosIndex was given
	// out in Join and is not changed by the sort; equal places keep the order of the records.
	std::ranges::stable_sort(setup.allies, {}, &Fighter::DeckPos);
}

// Gives null, after logging, for a unit without its row. Otherwise the pointer leads into
// setup.allies and is good only until the next ally joins.
static Fighter* AddAlly(const GameInfo& info, BattleSetup& setup, const UnitData& unit, size_t slot, Challenges challenges)
{
	if (unit.TableData)
		return &Join(setup.allies, MakeAlly(info, unit, challenges), slot);
	LogMissing("Unit", unit.TableID);
	return nullptr;
}

static void LoadTutorialAllies(const GameInfo& info, BattleSetup& setup, std::span<const int> team, Challenges challenges)
{
	// The configured lists may be shorter than the team. With levels {20, 30} and three units, the
	// third keeps the level it was made with.
	const auto at = [](const std::vector<int>& list, size_t slot, int otherwise) {
		return slot < list.size() ? list[slot] : otherwise;
	};
	for (size_t slot = 0; slot < team.size(); slot++)
	{
		UnitData unit(info, team[slot]);
		// Numbers run by slot, 10000, 10001 and so on, so two units of the same row still differ.
		unit.UnitUID = kFirstTutorialUid + static_cast<int64_t>(slot);
		unit.Level = at(info.GameConfig.Tutorial_Unit_LevelList, slot, unit.Level);
		unit.Evolution = at(info.GameConfig.Tutorial_Unit_EvolList, slot, unit.Evolution);
		AddAlly(info, setup, unit, slot, challenges);
	}
}

/// The preview shows its units fully grown.
static void LoadPreviewAllies(const GameInfo& info, BattleSetup& setup, Challenges challenges)
{
	const GameConfig& config = info.GameConfig;
	for (size_t slot = 0; slot < info.SkillPreviewTIDList.size(); slot++)
	{
		UnitData unit(info, info.SkillPreviewTIDList[slot]);
		unit.UnitUID = kFirstPreviewUid + static_cast<int64_t>(slot);
		// The last entry belongs to the highest grade; with an empty list the unit keeps its
		// level.
		unit.Level = config.UnitMaxLevelByGrade.empty() ? unit.Level : config.UnitMaxLevelByGrade.back();
		unit.Grade = unit.Evolution = config.UnitMaxGrade;
		for (UnitSkillData& skill : unit.SKillList)
			skill.Level = skill.MaxLevel;
		AddAlly(info, setup, unit, slot, challenges);
	}
}

static void LoadDeckAllies(const GameInfo& info, BattleSetup& setup, const DeckData& deck, Challenges challenges)
{
	for (size_t slot = 0; slot < deck.UnitUIDList.size(); slot++)
	{
		const UnitRef unit = info.GetUnitData(deck.UnitUIDList[slot]);
		// An empty place or an unknown UID gives no unit. The slot is still counted, so those
		// behind keep their own DeckPos.
		if (!unit || IsBanned(info, setup, info.ArenaInfoData->Score, unit->TableID))
			continue;
		if (Fighter* ally = AddAlly(info, setup, *unit, slot, challenges))
			SetAutoSkills(*ally, deck.DeckAutoSkill, slot);
	}
}

// Enemies -------------------------------------------------------------------------------------------------------------

static void LoadArenaEnemies(const GameInfo& info, BattleSetup& setup, const ArenaMatchUserInfoData& opponent)
{
	for (const ArenaUnitInfoData& record : opponent.EnemyInfoList)
	{
		// Pos counts from 1: Pos 3 is slot 2. A Pos of 0 or less becomes slot 0, where the cast to
		// an unsigned type would otherwise make it huge.
		const auto slot = static_cast<size_t>(std::max(record.Pos - 1, 0)); // the list has no gaps
		if (record.UnitTableID <= 0 || IsBanned(info, setup, opponent.UserArenaScore, record.UnitTableID))
			continue;
		if (const UnitRow* row = info.GameTable->FindUnit(record.UnitTableID))
			SetAutoSkills(Join(setup.enemies, MakeArenaEnemy(info, record, *row), slot), opponent.DeckAutoSkill, slot);
		else
			LogMissing("Unit", record.UnitTableID);
	}
}

static std::optional<Fighter> MakeStageEnemy(
	const GameInfo& info, eBattleType mode, const StageMonsterRow& monster, Challenges challenges)
{
	// IsBoss decides which table MonsterID refers to, as the same number may stand in both. A
	// missing row of either kind ends in the one log entry below, and the caller goes on without
	// this enemy.
	if (const UnitRow* row = monster.IsBoss > 0 ? nullptr : info.GameTable->FindUnit(monster.MonsterID))
		return MakeMonster(info, monster, *row, challenges);
	const BossRow* row = monster.IsBoss > 0 ? info.GameTable->FindBoss(monster.MonsterID) : nullptr;
	if (!row)
	{
		LogMissing(monster.IsBoss > 0 ? "Boss" : "Unit", monster.MonsterID);
		return {};
	}
	// The two raid modes bring a boss HP of their own, from the battle config or from the stage's
	// info; any other boss is made with 0 in that argument.
	if (mode == QUEST_SCHOOL_RAID)
		return MakeBoss(info, monster, *row, eBattleUnitType::RaidBoss, info.BattleConfig.SchoolRaidBossHP, challenges);
	if (mode == QUEST_TACTICS_ANALYSIS)
		return MakeBoss(
			info, monster, *row, eBattleUnitType::TacticsRaidBoss, StageInfoData(info, monster.StageID, 1).BossHP, challenges);
	return MakeBoss(info, monster, *row, eBattleUnitType::Boss, 0, challenges);
}

static void LoadStageEnemies(const GameInfo& info, BattleSetup& setup, Challenges challenges)
{
	int round = 0;
	int position = 0; // within its round
	// Counts on the table listing a stage's rounds in ascending order, as the position starts
	// again only when the round rises. Rounds 1, 1, 2 give the positions 0, 1, 0.
	for (const StageMonsterRow& monster : info.GameTable->StageMonsters)
	{
		if (monster.StageID != setup.stage->ID || (setup.battleType == QUEST_ROGUELITE && monster.IsRoguelite != 1))
			continue;
		if (monster.Round > round)
		{
			round = monster.Round;
			position = 0;
		}
		if (std::optional<Fighter> enemy = MakeStageEnemy(info, setup.battleType, monster, challenges))
		{
			enemy->DeckPos = enemy->PosIndex = position;
			setup.enemies.push_back(std::move(*enemy));
		}
		// Counts on even when the enemy couldn't be made, so the others stand where the table puts
		// them. This differs from Join, which closes gaps.
		position++;
	}
	if (setup.enemies.empty())
		Log::Error("Battle: stage " + std::to_string(setup.stage->ID) + " has no enemies");
}

// Team rules ----------------------------------------------------------------------------------------------------------

void CheckRelationSkill(const GameInfo& info, std::span<Fighter> team)
{
	// Finds the first unit of that row; if a team holds two, only the first gets the relation
	// skill.
	const auto find = [&](int tableId) { return std::ranges::find(team, tableId, &Fighter::TableId); };
	for (const UnitRelationRow& relation : info.GameTable->UnitRelations)
	{
		const std::vector<int> members = ReadIdList(relation.UnitList);
		// The whole list is checked before anybody gets the skill, so the lookups below can't
		// fail. An empty list passes the check, but then there is nobody to give it to.
		if (info.IsEnableBookIndex(relation.Order) &&
			std::ranges::all_of(members, [&](int id) { return find(id) != team.end(); }))
			for (const int id : members)
				AddRelationSkill(info, *find(id), members, relation);
	}
}

void CheckAttributeUnit(const GameInfo& info, std::span<Fighter> team, int maxCnt)
{
	// The options go to the whole team, not just to the matching units: with maxCnt 4, a team of
	// five with four of one attribute gives them to all five.
	const bool isPure = std::ranges::any_of(team, [&](const Fighter& unit) {
		return unit.UnitAttributeType != eUnitAttributeType::Balance &&
			std::ranges::count(team, unit.UnitAttributeType, &Fighter::UnitAttributeType) >= maxCnt;
	});
	if (isPure)
		for (Fighter& unit : team)
			for (const int id : info.BattleConfig.Attr_Equal_All_BoList)
				unit.BattleOption.AddBattleOption(*info.GameTable, id);
}

/// Whether it was made since enemies go by numbers below 0.
static bool KnowsSides(const ReplayData& replay)
{
	// A single negative actor, sender or receiver anywhere in the recording is enough; null
	// answers are skipped.
	return std::ranges::any_of(replay.listBattleActionData, [](const std::shared_ptr<const BattleActionData>& answer) {
		return answer && std::ranges::any_of(answer->ActionList, [](const ActionData& group) {
			return group.CurActionUnitID < 0 ||
				std::ranges::any_of(group.QuestUnitActionList,
					[](const QuestUnitActionData& record) { return record.SenderID < 0 || record.ReceiverID < 0; });
		});
	});
}

/// Pupils go by the server's numbers, which may be any above 0. So enemies go by their keys or places below it, and a wave that
/// repeats keys of an earlier one by numbers further down.
static void NumberEnemies(std::span<Fighter> enemies)
{
	// Keys 5, 6, 5, 5 become -5, -6, -1000005, -2000005. Each is compared only with those before
	// it, which have their final numbers already. This must run once per setup: a second pass
	// would turn the numbers positive again.
	constexpr int64_t kFurtherDown = 1'000'000;
	for (size_t next = 0; next < enemies.size(); next++)
	{
		int64_t& id = enemies[next].BattleUnitID;
		id = -id;
		while (std::ranges::count(enemies.first(next), id, &Fighter::BattleUnitID) > 0)
			id -= kFurtherDown;
	}
}

// The whole -----------------------------------------------------------------------------------------------------------

/// Mode, replay and the stage or arena row. False, with a logged error, if one is missing.
static bool FindPlace(const GameInfo& info, const BattleOrder& order, BattleSetup& setup)
{
	const bool isArena = setup.battleType == QUEST_ARENA_BATTLE;
	if (order.IsReplay)
	{
		// Only the arena and the tower have recordings, so a replay ordered in another mode fails
		// here too.
		setup.replay = isArena ? info.ArenaReplayData : setup.battleType == QUEST_ARENA_TOWER ? info.TowerReplayData : nullptr;
		if (!setup.replay)
		{
			Log::Error("Battle: there is no replay to watch");
			return false;
		}
	}
	// A recording is shown with the tier and stage it was fought in, whatever the player has
	// reached or selected since.
	const int tier = setup.replay ? setup.replay->ArenaBeforeTier : info.ArenaInfoData->Tier;
	const int stageId = setup.replay ? setup.replay->StageTableID : order.SelectStageTableId;
	if (isArena && !setup.replay)
		setup.arena = GetCurrentArenaTier(info); // also for a player who has no tier before the first bout
	else if (isArena)
		setup.arena = info.GameTable->ArenaPvPs.First([&](const ArenaPvPRow& row) { return row.TierID == tier; });
	else
		setup.stage = info.GameTable->FindStage(stageId);
	// Just one of the two pointers is ever set, and later code tells arena from stage by which one
	// it is.
	if (!setup.arena && !setup.stage)
		LogMissing(isArena ? "ArenaPvP" : "Stage", isArena ? tier : stageId);
	return setup.arena || setup.stage;
}

BattleSetup MakeBattleSetup(const GameInfo& info, std::span<const int> tutorialTeam)
{
	const BattleOrder& order = info.BattleOrder;
	BattleSetup setup{ .info = &info, .battleType = order.BattleType };
	if (!FindPlace(info, order, setup))
		return setup;
	// Needs the stage that FindPlace has set; in the arena it stays empty.
	const std::vector<const ChallengeMissionRow*> challenges = GetChallenges(info, setup, order.SelectChallengeMissionList);
	// Counts what was selected, even if a selected mission has no row.
	setup.challengeCount = static_cast<int>(order.SelectChallengeMissionList.size());

	// The first source that applies wins: recording, tutorial team, preview, saved deck. Recorded
	// allies are made without the challenge missions. If no deck is saved, the team stays empty
	// and is logged below.
	if (setup.replay)
		LoadRecordedAllies(info, setup);
	else if (!tutorialTeam.empty())
		LoadTutorialAllies(info, setup, tutorialTeam, challenges);
	else if (setup.battleType == QUEST_PREVIEW)
		LoadPreviewAllies(info, setup, challenges);
	else if (const DeckRef saved = info.GetDeckData(setup.stage ? setup.stage->DeckID : info.GameConfig.ArenaAtkDeckID))
		LoadDeckAllies(info, setup, *saved, challenges);
	if (setup.allies.empty())
		Log::Error("Battle: the player's team is empty");

	// A tower replay takes its enemies from the stage table like a normal battle; only an arena
	// replay reads them from the recording.
	if (setup.stage)
		LoadStageEnemies(info, setup, challenges);
	else if (setup.replay)
		LoadArenaEnemies(info, setup, setup.replay->EnemyUnitInfo);
	else if (info.ArenaInfoData->MatchTeamInfo)
		LoadArenaEnemies(info, setup, *info.ArenaInfoData->MatchTeamInfo);
	else
	{
		// Not the walkover of an opponent whose units are all banned: nothing may be won here.
		Log::Error("Battle: the arena has no opponent");
		// Without its arena row the setup isn't playable, although the allies are loaded.
		setup.arena = nullptr;
		return setup;
	}

	// The ids in a recording must match those of the fighters. One without negative ids therefore
	// keeps its enemies' numbers as they were loaded.
	if (!setup.replay || KnowsSides(*setup.replay))
		NumberEnemies(setup.enemies);
	if (tutorialTeam.empty())
	{
		CheckRelationSkill(info, setup.allies);
		CheckRelationSkill(info, setup.enemies);
	}
	// The stage's own team size is the measure here, so a stage for three units asks for three of
	// one attribute. Enemies get these options only in the arena.
	CheckAttributeUnit(info, setup.allies, setup.stage ? setup.stage->MaxNum : info.GameConfig.ArenaPvPUnitCnt);
	if (setup.arena)
		CheckAttributeUnit(info, setup.enemies, info.GameConfig.ArenaPvPUnitCnt);
	return setup;
}
