/*
 * Chooses the enemies for a stage's preview and rates their strength. The battle power is summed
 * over that same selection, so a change to who is shown also changes the number. Power comes from
 * the unit and boss stats, and an enemy without them counts as 0. KindsOf does the grouping and
 * ranking that stages with several rounds need.
 */
#include "game/rules/StageEnemies.h"

#include "engine/core/Math.h"
#include "game/rules/UnitStats.h"
#include "game/state/GameInfo.h"

#include <algorithm>

using MonsterRows = std::vector<const StageMonsterRow*>;

static bool IsBoss(const StageMonsterRow* monster) { return monster->IsBoss > 0; }

int GetBossPower(const GameInfo& info, int bossId)
{
	const auto stats = GetBossStat(info, bossId);
	return stats ? TruncateToInt(GetUnitPower(info, *stats, static_cast<int>(eRarityType::Rarity_Boss), 0)) : 0;
}

int GetMonsterPower(const GameInfo& info, const StageMonsterRow& monster)
{
	if (IsBoss(&monster))
		return GetBossPower(info, monster.MonsterID);
	const UnitRow* unit = info.GameTable->FindUnit(monster.MonsterID);
	return unit ? TruncateToInt(GetUnitPower(info, GetMonsterStat(info, *unit, monster), static_cast<int>(unit->Rarity), 0)) : 0;
}

namespace
{
/// One kind of monster: where it first appears, and the strongest of them.
struct Kind
{
	const StageMonsterRow* first;
	int power;
};
} // namespace

/// Without bosses, the strongest first.
static std::vector<Kind> KindsOf(const GameInfo& info, const MonsterRows& monsters)
{
	std::vector<Kind> kinds;
	for (const StageMonsterRow* monster : monsters)
	{
		if (IsBoss(monster))
			continue;
		const int power = GetMonsterPower(info, *monster);
		// Rows with the same MonsterID form one kind. If it appears with power 100 and later with
		// 150, it ranks by 150 but keeps its first row.
		const auto known = std::find_if(
			kinds.begin(), kinds.end(), [monster](const Kind& kind) { return kind.first->MonsterID == monster->MonsterID; });
		if (known == kinds.end())
			kinds.push_back({ monster, power });
		else
			known->power = std::max(known->power, power);
	}
	// Enemies whose row is missing have power 0 and would otherwise take up a place in the
	// preview.
	std::erase_if(kinds, [](const Kind& kind) { return kind.power <= 0; });
	// Kinds of equal power stay in the order in which they appear.
	std::stable_sort(kinds.begin(), kinds.end(), [](const Kind& a, const Kind& b) { return a.power > b.power; });
	return kinds;
}

MonsterRows GetStageTopMonsterList(const GameInfo& info, const StageRow& stage)
{
	static constexpr size_t kShown = 5;
	MonsterRows monsters = info.GameTable->FindAllStageMonster(stage.ID);
	// The iterator marks the first ordinary monster. It stays valid only until the list changes,
	// so it is used for the erase before anything is added.
	const auto afterBosses = std::stable_partition(monsters.begin(), monsters.end(), IsBoss);
	// With a single round everybody is shown, without grouping and without the limit of kShown.
	if (stage.Round < 2)
		return monsters;

	// This has to run before the erase, which removes the ordinary monsters from the list. The
	// kinds point to table rows, not into the list, and so outlast it.
	const std::vector<Kind> kinds = KindsOf(info, monsters);
	monsters.erase(afterBosses, monsters.end());
	// Bosses count towards the limit but are not cut by it: two of them leave room for three
	// kinds.
	for (size_t i = 0; i < kinds.size() && monsters.size() < kShown; i++)
		monsters.push_back(kinds[i].first);
	return monsters;
}

int GetStageBattlePower(const GameInfo& info, const StageRow& stage, std::span<const int> challenges)
{
	int power = 0;
	for (const StageMonsterRow* monster : GetStageTopMonsterList(info, stage))
		power += GetMonsterPower(info, *monster);
	if (stage.Type != eBattleType::QUEST_CHAL_CAM && stage.Type != eBattleType::QUEST_CHAL_DUN)
		return power;
	int percent = 0;
	for (const ChallengeMissionRow& row : info.GameClientTable->ChallengeMissions)
		if (row.Group == stage.StarGroupID && std::ranges::count(challenges, row.SlotIdx) > 0)
			percent += row.BattlePowerRate;
	// Handicaps are added up before they are applied: 10 and 15 percent turn 1000 into 1250, not
	// 1265.
	return TruncateToInt(static_cast<float>(power) * (1 + 0.01f * static_cast<float>(percent)));
}
