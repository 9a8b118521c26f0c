/*
 * Computes battle stats from table rows, the power drawn from them, and the options gained by
 * training. Stats start as the columns of a row, grow with level and grade, and then get the
 * evolution's share on top; units, monsters and previews differ just in where level and grade come
 * from. Throughout, the position in BattleStats is the number in eBattleStats. Training options
 * are summed by kind in AddDisposition.
 */
#include "game/rules/UnitStats.h"

#include "engine/core/Math.h"
#include "game/base/Formats.h"
#include "game/rules/ByIndex.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"

#include <algorithm>

/// In the order of eBattleStats. Units, bosses and evolutions name their columns alike.
template <class Row>
static BattleStats ColumnsOf(const Row& row)
{
	// StatOf indexes by this order and GetUnitPower unpacks by it, so a column moved here would
	// silently change its meaning in both.
	return { row.HP, row.ATK, row.DEF, row.SPD, row.CRATE, row.CDMG, row.CRES, row.ACC, row.EVD };
}

int StatOf(const BattleStats& stats, eBattleStats stat)
{
	// The cast turns a negative number into a huge index, so one comparison catches both ends and
	// gives 0.
	const auto index = static_cast<size_t>(stat);
	return index < stats.size() ? stats[index] : 0;
}

static void AddTo(BattleStats& sum, const BattleStats& more)
{
	for (size_t i = 0; i < sum.size(); i++)
		sum[i] += more[i];
}

// Growth --------------------------------------------------------------------------------------------------------------

int GetUnitStats(const GameInfo& info, int base, int level, int grade)
{
	const auto value = static_cast<float>(base);
	// Grades count from 1, the rates from 0. With a base of 100, a first rate of 1, a gap of 0.5
	// and level 5 this is 100 + 0.5 * 4 * 100 = 300.
	const float atFirst = ValueAt(info.StatusRateMin, grade - 1) * value;
	const float later = ValueAt(info.StatusRateGap, grade - 1) * static_cast<float>(level - 1) * value;
	// Truncated once, after adding: 10.6 and 5.6 give 16, while cutting each part first would give
	// 15.
	return TruncateToInt(atFirst + later);
}

BattleStats GetEvoStats(const GameInfo& info, int evolution, int evolStatId)
{
	BattleStats sum{};
	// The steps add up: evolution 3 gets the rows of levels 1, 2 and 3. Without an evolution or an
	// id the sum stays at zero.
	if (evolution > 0 && evolStatId > 0)
		for (const UnitEvolStatRow& row : info.GameTable->UnitEvolStats)
			if (row.ID == evolStatId && row.Level <= evolution)
				AddTo(sum, ColumnsOf(row));
	return sum;
}

int GetEvoStats(const GameInfo& info, eBattleStats stat, int evolution, int evolStatId)
{
	return StatOf(GetEvoStats(info, evolution, evolStatId), stat);
}

std::vector<eBattleStats> GetEvoUpStats(const GameInfo& info, int evolStatId, int evolution)
{
	std::vector<eBattleStats> raised;
	// Takes the row of just this step, not the sum of the steps up to it, to tell what reaching it
	// raises.
	const auto* row = info.GameTable->FindUnitEvolStat(
		[=](const UnitEvolStatRow& step) { return step.ID == evolStatId && step.Level == evolution; });
	if (!row)
		return raised;
	const BattleStats gains = ColumnsOf(*row);
	for (size_t i = 0; i < gains.size(); i++)
		if (gains[i] > 0)
			raised.push_back(static_cast<eBattleStats>(i));
	return raised;
}

BattleStats GetGrownStats(const GameInfo& info, const UnitRow& row, int level, int grade)
{
	BattleStats stats = ColumnsOf(row);
	// Only these grow with level and grade.
	for (const eBattleStats growing : { eBattleStats::HP, eBattleStats::ATK, eBattleStats::DEF })
	{
		int& stat = stats[static_cast<size_t>(growing)];
		// Replaces the base value by the grown one, so it must run just once for each stat.
		stat = GetUnitStats(info, stat, level, grade);
	}
	return stats;
}

BattleStats GetStatsAt(const GameInfo& info, const UnitRow& row, int level, int grade, int evolution)
{
	BattleStats stats = GetGrownStats(info, row, level, grade);
	// Added after the growth, so level and grade do not multiply it: 300 grown and 50 from
	// evolution make 350.
	AddTo(stats, GetEvoStats(info, evolution, row.EvolStatID));
	return stats;
}

// Units that nobody owns ----------------------------------------------------------------------------------------------

BattleStats GetUnitStat(const GameInfo& info, const UnitRow& row, int level, int evolution)
{
	// The number of the rarity serves as the grade, as there is no owned unit to take a grade
	// from.
	return GetStatsAt(info, row, level, static_cast<int>(row.Rarity), evolution);
}

int GetBaseStats(const GameInfo& info, eBattleStats stat, const UnitRow& row, int level, int evolution)
{
	// Works out the full set for a single value; for several stats of one unit, call GetUnitStat
	// once.
	return StatOf(GetUnitStat(info, row, level, evolution), stat);
}

BattleStats GetMonsterStat(const GameInfo& info, const UnitRow& row, const StageMonsterRow& monster)
{
	return GetStatsAt(info, row, monster.Level, monster.Grade, monster.Evol);
}

int GetEnemyStats(const GameInfo& info, eBattleStats stat, const UnitRow& row, const StageMonsterRow& monster)
{
	return StatOf(GetMonsterStat(info, row, monster), stat);
}

std::optional<BattleStats> GetBossStat(const GameInfo& info, int bossId)
{
	const BossRow* boss = info.GameTable->FindBoss(bossId);
	// Bosses do not go through growth: their columns are the final values. A missing row stays
	// distinct from a boss whose stats are 0.
	return boss ? std::optional(ColumnsOf(*boss)) : std::nullopt;
}

// Power ---------------------------------------------------------------------------------------------------------------

float GetUnitPower(const GameInfo& info, const BattleStats& stats, int rarity, int skillLevelSum)
{
	const BattleConfig& config = info.BattleConfig;
	std::array<float, std::tuple_size_v<BattleStats>> weighted;
	for (size_t i = 0; i < stats.size(); i++)
		weighted[i] = ValueAt(config.PowerBattleStatsMag, static_cast<int>(i)) * static_cast<float>(stats[i]);
	// Unpacks by position, so the names have to follow the order of ColumnsOf. From here on the
	// values are weighted, no longer the plain stats.
	const auto& [hp, atk, def, spd, critRate, critDamage, critResistance, accuracy, evasion] = weighted;

	// The order of the sum decides its last digits, and every device has to show the same power.
	const float endurance = hp + def;
	float total = endurance + atk;
	// Attack is raised by critical hits and accuracy, endurance by resistance and evasion. Keep
	// the parentheses, since float products depend on their grouping too.
	total += atk * (critRate * critDamage);
	total += endurance * critResistance;
	total += atk * accuracy;
	total += endurance * evasion;
	// Speed multiplies the whole, so a weighted speed of 0 makes the power 0. The 1 keeps the
	// total intact without skill levels: with a PowerSkillMag of 0.01, a sum of 10 gives a factor
	// of 1.1.
	return total * spd * (config.PowerSkillMag * static_cast<float>(skillLevelSum) + 1) * ValueAt(config.PowerRarityMag, rarity);
}

// Training ------------------------------------------------------------------------------------------------------------

static void AddDisposition(const UnitDispositionStatRow& row, std::vector<ArtifactOptData>& options)
{
	ForEachPair(row.OptType, row.OptValue, [&options](int type, int value) {
		const auto kind = static_cast<eArtifactsOptType>(type);
		// A kind that is already listed grows instead of appearing twice: values 5 and 3 of one
		// kind become a single option of 8. New kinds go to the end, so the order is that of first
		// appearance.
		const auto same = std::find_if(
			options.begin(), options.end(), [kind](const ArtifactOptData& option) { return option.OptType == kind; });
		if (same != options.end())
			same->AddOptValue(value);
		else
			options.push_back({ value, kind });
	});
}

std::vector<ArtifactOptData> GetDispositionAllStats(const GameInfo& info, int disposition, int slot)
{
	// The end marker of the slots doubles as the request for all of them.
	static constexpr int kAllSlots = static_cast<int>(eDispositionOptSlot::_MAX_);
	std::vector<ArtifactOptData> options;
	const DispositionLevelData* levels = info.DispositionLevelList.Look(disposition);
	// Without an entry for the disposition the loop does not start and the list stays empty. The
	// index is also the number of the slot.
	for (int i = 0; levels && i < static_cast<int>(levels->LevelArr.size()); i++)
	{
		const int reached = levels->LevelArr[static_cast<size_t>(i)];
		if (reached == 0 || (slot != kAllSlots && slot != i))
			continue;
		// Lower levels keep counting: a slot at level 3 collects its rows of levels 1, 2 and 3.
		for (const UnitDispositionStatRow& row : info.GameTable->UnitDispositionStats)
			if (static_cast<int>(row.Disposition) == disposition && static_cast<int>(row.DispositionSlot) == i &&
				row.SlotLevel <= reached)
				AddDisposition(row, options);
	}
	return options;
}

std::vector<ArtifactOptData> GetDispositionStats(std::span<const UnitDispositionStatRow* const> steps)
{
	// Adds up exactly the steps that are handed in, without asking which levels the player has
	// reached.
	std::vector<ArtifactOptData> options;
	for (const UnitDispositionStatRow* step : steps)
		AddDisposition(*step, options);
	return options;
}

eArtifactsOptType GetConvertUnitAttriOptType(int slot)
{
	using enum eArtifactsOptType;
	// Speed is not among these, so a slot is not a number of eBattleStats: slot 3 is CRI_RATE
	// here, while SPD stands at 3 there.
	static constexpr eArtifactsOptType kTypes[] = { HP_RATE, ATK_RATE, DEF_RATE, CRI_RATE, CRI_DMG, CRI_RES, ACC, EVD };
	// A negative slot becomes a huge number through the cast and also ends as NONE.
	return static_cast<size_t>(slot) < std::size(kTypes) ? kTypes[slot] : NONE;
}

// Texts ---------------------------------------------------------------------------------------------------------------

std::string GetStatString(eArtifactsOptType type, int value, bool isPlus)
{
	// Relies on the order of the enum: kinds before CRI_RATE are plain amounts, those from it on
	// are stored in tenths of a percent, so 125 shows as 12.5 percent.
	if (type < eArtifactsOptType::CRI_RATE)
		return ToCount(value, isPlus);
	return ToPercent(static_cast<float>(value) * 0.1f, isPlus);
}

std::string GetStatString(eBattleStats stat, int value, bool isPlus)
{
	// The option kinds lie one higher than the stats, so HP, 0 in eBattleStats, becomes 1. Both
	// enums have to keep the same order for this.
	return GetStatString(static_cast<eArtifactsOptType>(static_cast<int>(stat) + 1), value, isPlus);
}
