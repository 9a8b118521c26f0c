/*
 * Builds the plan of a battle and answers what the player will meet and may win in it.
 * MakeStagePlan or MakeArenaPlan fills in mode, stage and deck; the functions for enemies,
 * attributes and rewards read the plan, and Order turns it into the order for the battle.
 * MakeArenaPlan sets no stage, so a null Row() leads to the arena's answers. Deck slots hold unit
 * uids, but Unit rows in the roguelite, which is why slots are best read through UnitAt.
 */
#include "game/rules/BattlePlan.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/rules/Arena.h"
#include "game/rules/BattleStart.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Growth.h"
#include "game/rules/Rewards.h"
#include "game/rules/StageDrops.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/StageProgress.h"
#include "game/rules/UnitStats.h"
#include "game/state/ArenaData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"

using enum eBattleType;

static constexpr int kMonthlyPassID = 1;
static constexpr int kFirstTacticsRank = 1;

const StageLimits& BattlePlan::Limits() const
{
	// Shared by all plans without a stage, and static so that the returned reference stays valid.
	// With a stage, the reference points into the plan and lasts no longer than its stage.
	static const StageLimits none;
	return stage ? stage->LimitCheckDic : none;
}

// In a deck of { 7, 0, 9 }, 9 gives 2 and 5 gives -1. Asking for 0 gives 1, the first empty slot.
int BattlePlan::SlotOf(int64_t key) const
{
	const auto found = std::ranges::find(deck.UnitUIDList, key);
	return found == deck.UnitUIDList.end() ? -1 : static_cast<int>(found - deck.UnitUIDList.begin());
}

BattleOrder BattlePlan::Order() const
{
	// Revenge is read from the setting, because attack, defence and revenge plans all have the
	// battle type QUEST_ARENA_BATTLE.
	return {
		.BattleType = battleType,
		.SelectStageTableId = Row() ? Row()->ID : 0,
		.SelectMultipleIndex = multiple,
		.SelectChallengeMissionList = challenges,
		.IsArenaRevenge = setting == eBattleSettingType::ARENA_REVENGE,
	};
}

UnitRef BattlePlan::UnitAt(const GameInfo& info, int slot) const
{
	// Throws std::out_of_range for a slot beyond the list.
	const int64_t key = deck.UnitUIDList.at(static_cast<size_t>(slot));
	if (key <= 0)
		return nullptr;
	// A roguelite slot names a kind of unit, not one copy, so the best copy owned at this moment
	// stands in. The same slot can thus give another unit after a level-up.
	return IsRoguelite() ? FindBestCopy(info.UnitList.Items(), static_cast<int>(key)) : info.GetUnitData(key);
}

static eBattleSettingType SettingOf(eBattleType type)
{
	return type == QUEST_ARENA_TOWER     ? eBattleSettingType::ARENA_TOWER
		: type == QUEST_ROGUELITE        ? eBattleSettingType::ROGUELITE
		: type == QUEST_SCHOOL_RAID      ? eBattleSettingType::SCHOOLRAID
		: type == QUEST_TACTICS_ANALYSIS ? eBattleSettingType::TACTICS
										 : eBattleSettingType::STAGE;
}

BattlePlan MakeStagePlan(const GameInfo& info, int stageId, std::vector<int> challenges)
{
	const StageRow* row = info.GameTable->FindStage(stageId);
	if (!row)
		throw std::runtime_error(Format("There is no stage {0}.", stageId));
	// The battle type has to be set first: IsRoguelite depends on it, and through it both the
	// loading of the deck and the final check of its slots.
	BattlePlan plan;
	plan.battleType = row->Type;
	plan.setting = SettingOf(row->Type);
	plan.stage.emplace(info, stageId, row->Type == QUEST_TACTICS_ANALYSIS ? std::optional(kFirstTacticsRank) : std::nullopt);
	plan.maxCount = std::min(row->MaxNum, DeckData::kPlaces);
	// This id is all that a roguelite plan takes from the row for its deck. In other modes the
	// next step replaces the whole deck.
	plan.deck.DeckID = row->DeckID;
	if (!plan.IsRoguelite())
		plan.deck = GetDeckListByMaxCnt(info, row->DeckID, row->MaxNum);
	// Starts from the multiple of the last order, which may have been for another stage, so it is
	// fitted to this one.
	plan.multiple = ClampMultiple(info, *row, info.BattleOrder.SelectMultipleIndex);
	plan.challenges = std::move(challenges);
	if (row->Type == QUEST_CHAL_CAM && plan.challenges.empty())
		plan.challenges = { 1 }; // a story challenge always keeps its first step
	plan.recommended =
		info.GameClientTable->FindAllStageCharRec([stageId](const StageCharRecRow& advice) { return advice.StageID == stageId; });
	CheckEnableAllyUnit(info, plan);
	return plan;
}

// Attack and revenge share one deck; defence has its own.
BattlePlan MakeArenaPlan(const GameInfo& info, eBattleSettingType setting)
{
	const GameConfig& config = info.GameConfig;
	BattlePlan plan;
	plan.battleType = QUEST_ARENA_BATTLE;
	plan.setting = setting;
	plan.maxCount = std::min(config.ArenaPvPUnitCnt, DeckData::kPlaces);
	const int deckId = setting == eBattleSettingType::ARENA_DEFENCE ? config.ArenaDefDeckID : config.ArenaAtkDeckID;
	plan.deck = GetDeckListByMaxCnt(info, deckId, plan.maxCount);
	CheckEnableAllyUnit(info, plan);
	return plan;
}

// Goes through all kPlaces slots, also those beyond maxCount, so the deck's list must be that
// long. Changes the plan's copy, not the stored deck.
void CheckEnableAllyUnit(const GameInfo& info, BattlePlan& plan)
{
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		if (!plan.UnitAt(info, slot))
			plan.deck.ChangeUnit(slot, 0);
}

bool IsChangeDeck(const GameInfo& info, const DeckData& deck)
{
	// A deck that was never stored counts as changed, even an empty one.
	const DeckRef stored = info.GetDeckData(deck.DeckID);
	return !stored || !stored->Compare(deck);
}

bool IsStageMultiple(const GameInfo& info, const StageRow& stage)
{
	return stage.MultipleMax >= 2 && info.StageClearList.Look(stage.ID) != nullptr;
}

int ClampMultiple(const GameInfo& info, const StageRow& stage, int multiple)
{
	// With a limit of 3, 5 becomes 3 and 0 becomes 1. The lower bound is applied last, so the
	// result is at least 1 even if the limit is 0.
	return IsStageMultiple(info, stage) ? std::max(1, std::min(multiple, GetStageMultipleMax(info, stage))) : 1;
}

bool IsStageSkip(const GameInfo& info, const StageRow& stage)
{
	const StageClearData* clear = info.StageClearList.Look(stage.ID);
	// A stage without stars to earn passes as soon as it has a clear record.
	return clear && clear->StarCnt >= stage.StarMaxCnt;
}

bool HasMonthlyPass(const GameInfo& info)
{
	const MonthlyFeeData* pass = info.MonthlyFeeList.Look(kMonthlyPassID);
	// A pass that ends at this very moment has already run out.
	return pass && pass->EndTime > GetCurrentServerTime(info);
}

int64_t CountTickets(const GameInfo& info, eTICKETTYPE type)
{
	return GetHaveCount(info, eREWARDTYPE::TICKET, static_cast<int>(type));
}

// Enemies -----------------------------------------------------------------------------------------------------------------

/// The boss, then the first monster of each round.
static std::vector<const StageMonsterRow*> GetRogueliteMonsters(const GameInfo& info, const StageRow& stage)
{
	const auto rows = info.GameTable->FindAllStageMonster(stage.ID);
	std::vector<const StageMonsterRow*> shown;
	if (const auto boss = std::ranges::find_if(rows, [](const StageMonsterRow* row) { return row->IsBoss > 0; });
		boss != rows.end())
		shown.push_back(*boss);
	// Rounds count from 1, and a row is taken when its round is the next one awaited. The rows
	// must therefore come in order of rounds: 1, 1, 2, 4 shows the first of round 1 and that of
	// round 2, but nothing of round 4.
	int round = 1;
	for (const StageMonsterRow* row : rows)
		if (row->Round == round)
		{
			// Moves on even if the row is a boss, so a round that opens with its boss adds no one
			// else.
			round++;
			if (row->IsBoss < 1)
				shown.push_back(row);
		}
	return shown;
}

// At level 20 a unit is a beginner beside enemies of level 41, but not of 40. At its grade's level
// cap it is none, however strong the enemies.
bool IsBeginner(const GameInfo& info, const UnitData& unit, int enemyLevel)
{
	return unit.Level * 2 < enemyLevel && unit.Level < GetUnitLevelCap(info, unit.Grade);
}

StageEnemies GetStageEnemies(const GameInfo& info, const BattlePlan& plan)
{
	StageEnemies enemies;
	if (!plan.Row())
		return enemies;
	if (plan.battleType == QUEST_SCHOOL_RAID || plan.battleType == QUEST_TACTICS_ANALYSIS)
	{
		enemies.boss = info.GameTable->FindBoss(plan.stage->BossID);
		enemies.power = GetBossPower(info, plan.stage->BossID);
	}
	else if (plan.IsRoguelite())
	{
		enemies.monsters = GetRogueliteMonsters(info, *plan.Row());
		// Adds up the monsters shown, not all rows of the stage.
		for (const StageMonsterRow* monster : enemies.monsters)
			enemies.power += GetMonsterPower(info, *monster);
	}
	else
	{
		enemies.monsters = GetStageTopMonsterList(info, *plan.Row());
		// The chosen challenges count towards the power here, unlike in the other modes.
		enemies.power = GetStageBattlePower(info, *plan.Row(), plan.challenges);
	}
	return enemies;
}

std::vector<eUnitAttributeType> GetEnemyAttributes(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<eUnitAttributeType> attributes;
	// A missing row still adds NONE, so that the list keeps one entry per enemy and the places do
	// not shift. Generic, as units and bosses have different row types.
	const auto add = [&](const auto* row) { attributes.push_back(row ? row->AttributeType : eUnitAttributeType::NONE); };
	if (plan.IsArena() && plan.setting != eBattleSettingType::ARENA_DEFENCE && info.ArenaInfoData->MatchTeamInfo)
		for (const ArenaUnitInfoData& unit : info.ArenaInfoData->MatchTeamInfo->EnemyInfoList)
			add(info.GameTable->FindUnit(unit.UnitTableID));
	// Adds nothing for an arena plan, which has no stage row.
	const StageEnemies enemies = GetStageEnemies(info, plan);
	if (enemies.boss)
		add(enemies.boss);
	// MonsterID points into the boss table for bosses and into the unit table for others.
	for (const StageMonsterRow* monster : enemies.monsters)
		monster->IsBoss > 0 ? add(info.GameTable->FindBoss(monster->MonsterID))
							: add(info.GameTable->FindUnit(monster->MonsterID));
	return attributes;
}

// Counts enemies, not kinds of attributes: a rate of 1.5 against an attribute that two enemies
// share adds 2 to strong. Pairs with a rate of exactly 1, or without a row, count on neither side.
Matchup GetMatchup(const GameInfo& info, eUnitAttributeType attribute, const std::vector<eUnitAttributeType>& enemies)
{
	Matchup matchup;
	for (const UnitAttributeRow& row : info.GameTable->UnitAttributes)
		if (row.MyAttributeType == attribute && row.AttrAtkDmgRate != 1)
			(row.AttrAtkDmgRate > 1 ? matchup.strong : matchup.weak) +=
				static_cast<int>(std::ranges::count(enemies, row.OtherAttributeType));
	return matchup;
}

// Rewards -----------------------------------------------------------------------------------------------------------------

static std::vector<RewardInfoData> GetStageRewards(const GameInfo& info, const StageRow& stage)
{
	// There is no default, so that compilers can warn when a new battle type is not handled here.
	switch (stage.Type)
	{
	case QUEST_CAMPAIGN:
	case QUEST_DUNGEON:
	case QUEST_CHAL_CAM:
	case QUEST_CHAL_DUN:
	case QUEST_DISPOSITION:
	case QUEST_ROGUELITE:
	case QUEST_TACTICS_ANALYSIS:
		return GetStageDropList(info, stage);
	case QUEST_SCHOOL_RAID:
		return GetRewardInfoList(info.GameTable->FindAllRandom(info.GameConfig.SchoolRaidUserRwd), eREWARDTYPE::RANDOM);
	case QUEST_NONE:
	case QUEST_TUTORIAL:
	case QUEST_ARENA_BATTLE:
	case QUEST_ARENA_TOWER:
	case QUEST_PREVIEW:
		break;
	}
	return {};
}

std::vector<RewardInfoData> GetPlanRewards(const GameInfo& info, const BattlePlan& plan)
{
	if (plan.Row())
		return GetStageRewards(info, *plan.Row());
	// Without a stage, the rewards are those of the player's current arena tier. Setting up a
	// defence wins nothing.
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	if (!tier || plan.setting == eBattleSettingType::ARENA_DEFENCE)
		return {};
	constexpr auto kItem = static_cast<int>(eREWARDTYPE::ITEM);
	// The item's amount is a range: ItemMin is the value, ItemMax the upper end.
	RewardInfoData item(kItem, tier->ItemID, tier->ItemMin);
	item.MaxValue = tier->ItemMax;
	return { RewardInfoData(kItem, tier->MedalID, tier->MedalValue), item };
}

UnitRef FindBestCopy(const std::vector<UnitRef>& units, int tableId)
{
	const auto rank = [](const UnitData& unit) {
		int skills = 0;
		for (const UnitSkillData& skill : unit.SKillList)
			skills += skill.Level;
		// Tuples compare from left to right, so grade 5 at level 1 beats grade 4 at level 60. The
		// uid is negated to let the lower one win: of equals with 12 and 30, -12 is greater. As
		// uids differ, the order of the list does not matter.
		return std::tuple(unit.Grade, unit.Level, unit.Evolution, skills, -unit.UnitUID);
	};
	UnitRef best;
	for (const UnitRef& unit : units)
		if (unit->TableID == tableId && (!best || rank(*unit) > rank(*best)))
			best = unit;
	return best;
}

std::vector<int> ParseUnitIds(std::string_view cell)
{
	std::vector<int> ids;
	for (const std::string_view piece : Split(cell, '/'))
		if (int id = 0; TryParseInt(piece, id))
			ids.push_back(id);
	return ids;
}
