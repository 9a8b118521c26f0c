/*
 * Tells how far missions have come and which rewards are ready to be taken. The count of a mission
 * is either worked out from the client's own data, by the kind of its check action, or read from
 * AchieveStepList, which keeps one step and one value for a whole mission group. Slots below a
 * group's step are finished, so the claim checks start at that step. Everything here only reads
 * GameInfo; steps and values are moved on elsewhere.
 */
#include "game/rules/Achievements.h"

#include "game/base/FLocalizeString.h"
#include "game/rules/Goods.h"
#include "game/rules/StageProgress.h"
#include "game/state/AchieveData.h"
#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"
#include "game/state/SchoolData.h"

#include <algorithm>
#include <optional>

// What the client counts itself ---------------------------------------------------------------------------------------

template <class Test>
static int CountUnits(const GameInfo& info, const Test& test)
{
	return static_cast<int>(
		std::count_if(info.UnitList.begin(), info.UnitList.end(), [&test](const UnitRef& unit) { return test(*unit); }));
}

static int SchoolScore(const GameInfo& info)
{
	// Outside a school no member is looked up. A player who is missing from the member list scores
	// 0 as well.
	const SchoolMemberData* me = info.UserData.IsJoin() ? info.SchoolData->FindMember(info.UserData.UUID) : nullptr;
	return me ? me->SchoolAchvPT : 0;
}

/// Of one element, or for 0 of all.
static int ElementLevels(const GameInfo& info, int element)
{
	int sum = 0;
	for (const auto& levels : info.AttributeLevelList)
		if (element == 0 || levels->Type == element)
			sum += info.GetAttrLevel(static_cast<eUnitAttributeType>(levels->Type), eAttributeOptSlot::_MAX_);
	return sum;
}

/// Of one weekday, or for 0 of all.
static int WeekdayLevels(const GameInfo& info, int disposition)
{
	int sum = 0;
	for (const auto& levels : info.DispositionLevelList)
		if (disposition == 0 || levels->Type == disposition)
			for (const int level : levels->LevelArr)
				sum += level;
	return sum;
}

/// The most such cores that one unit wears. One with `enough` of them ends the search.
template <class Test>
static int MostCoresWorn(const GameInfo& info, int enough, const Test& test)
{
	int most = 0;
	for (const UnitRef& unit : info.UnitList)
	{
		int count = 0;
		// A uid of 0 or less is an empty slot, and a uid that is not in the list counts for
		// nothing.
		for (const int64_t uid : unit->EquipArtifacts)
			if (const ArtifactData* core = uid > 0 ? info.ArtifactList.Look(uid) : nullptr)
				count += test(*core);
		// The result is the true maximum only below `enough`. With `enough` at 2, a unit with 2
		// cores ends the search although a later one may wear 3, which does not matter for the
		// question whether the mission is complete.
		if (count >= enough)
			return count;
		most = std::max(most, count);
	}
	return most;
}

static int MostStars(const GameInfo& info, int battleType)
{
	int most = 0;
	// This is the best result on a single stage of the type, not a sum.
	for (const auto& cleared : info.StageClearList)
		if (cleared->TableData && static_cast<int>(cleared->TableData->Type) == battleType)
			most = std::max(most, cleared->StarCnt);
	return most;
}

static int StarsOfStage(const GameInfo& info, int stageId)
{
	const StageClearData* cleared = info.StageClearList.Look(stageId);
	return cleared ? cleared->StarCnt : 0;
}

/// Nothing for what the server counts.
static std::optional<int> OwnCount(const GameInfo& info, eAchieve_CON_TYPE type, int index, int clearValue)
{
	using enum eAchieve_CON_TYPE;
	// What `index` means depends on the kind: a chapter, a battle type, a stage, a grade, an
	// element and so on. `clearValue` serves only the two core kinds, as the point where their
	// search may stop.
	switch (type)
	{
	case Ach_ChkStarCampByChapter:
		return GetStageStarCount(info, eBattleType::QUEST_CAMPAIGN, index);
	case Ach_ChkStarChalCampByChapter:
		return GetStageStarCount(info, eBattleType::QUEST_CHAL_CAM, index);
	case Ach_ChkStarDungeonByChapter:
		return GetStageStarCount(info, eBattleType::QUEST_DUNGEON, index);
	case Ach_ChkStarChalDungeonByChapter:
		return GetStageStarCount(info, eBattleType::QUEST_CHAL_DUN, index);
	case Ach_ChkTotalStarByType:
		// Here the index names the battle type, so -1 stands in the place of the chapter.
		return GetStageStarCount(info, static_cast<eBattleType>(index), -1);
	case Ach_ChkStarByStageID:
		return StarsOfStage(info, index);
	case Ach_ClientChkMaxStarByType:
		return MostStars(info, index);
	case Ach_ChkSchoolAchieveCnt:
		return SchoolScore(info);
	case Ach_ChkUserMinRank:
		return info.UserData.Level;
	case Ach_ChkUnitHaveCntByGrade:
		// Units have to match the grade or rarity exactly, while the core kinds below accept this
		// value and higher ones.
		return CountUnits(info, [index](const UnitData& unit) { return unit.Grade == index; });
	case Ach_ChkUnitHaveCntByRarity:
		return CountUnits(info, [index](const UnitData& unit) { return unit.Rarity == index; });
	case Ach_ChkBookLv:
		return info.GetBookLevel();
	case Ach_ChkUnitAttrMinLvByAttr:
		return ElementLevels(info, index);
	case Ach_ChkUnitDispMinLvByDisp:
		return WeekdayLevels(info, index);
	case Ach_ClientChkCoreEquipMinCntByMinGrade:
		return MostCoresWorn(info, clearValue, [index](const ArtifactData& core) { return core.Grade >= index; });
	case Ach_ClientChkCoreEquipMinCntByMinRarity:
		return MostCoresWorn(info, clearValue, [index](const ArtifactData& core) { return core.Rarity >= index; });
	default:
		// An empty result is not the same as 0: it sends the caller to the stored value, while a 0
		// is a count of its own.
		return {};
	}
}

// Progress ------------------------------------------------------------------------------------------------------------

namespace
{
struct Step
{
	int step;
	int value;
};
} // namespace

/// Red dots ask this for hundreds of missions, so it looks up no row.
static Step StepOf(const GameInfo& info, int groupId)
{
	const AchieveStepData* known = info.AchieveStepList.Look(groupId);
	// A group without an entry has not begun, so it stands at step 1 with a value of 0.
	return known ? Step{ known->Step, known->Value } : Step{ 1, 0 };
}

int GetAchieveCurrentValue(
	const GameInfo& info, int groupId, int checkActionId, int clearValue, int achieveSlot, bool isTrueValue)
{
	const auto [step, value] = StepOf(info, groupId);
	// A count of the client's own wins over the stored value, whatever the slot and `isTrueValue`
	// say.
	if (const CheckActionRow* action = info.GameTable->FindCheckAction(checkActionId))
		if (const auto own = OwnCount(info, EnumFromName<eAchieve_CON_TYPE>(action->CAType), action->CAIndex, clearValue))
			return *own;
	if (isTrueValue || achieveSlot == step)
		return value;
	// With the group at step 3 and a value of 40, slot 3 shows 40, slot 2 its full clear value and
	// slot 4 shows 0. With `isTrueValue` all three give 40.
	return achieveSlot < step ? clearValue : 0;
}

int GetAchieveCurrentValue(const GameInfo& info, const AchieveRow& row, bool isTrueValue)
{
	return GetAchieveCurrentValue(info, row.GroupID, row.CkActionID, row.ClearValue, row.AchieveSlot, isTrueValue);
}

bool IsClearAchieve(const GameInfo& info, const AchieveRow& row)
{
	// The true value lets several slots be complete at once: at step 2 with a value of 50, slots
	// that need 30 and 50 both pass, while the display value of the second would be 0.
	return GetAchieveCurrentValue(info, row, true) >= row.ClearValue;
}

std::string GetAchieveDesc(const GameInfo& info, const AchieveRow& row)
{
	const CheckActionRow* action = info.GameTable->FindCheckAction(row.CkActionID);
	// The text receives the clear value first and the index of the check action second, 0 if there
	// is no such action.
	return info.Texts.GetText(row.Desc, row.ClearValue, action ? action->CAIndex : 0);
}

// Rewards -------------------------------------------------------------------------------------------------------------

std::vector<int> GetAchieveRewardIdList(const GameInfo& info, int groupId)
{
	const int current = StepOf(info, groupId).step;
	std::vector<int> ids;
	for (const AchieveRow& row : info.GameTable->Achieves)
	{
		if (row.GroupID != groupId || row.AchieveSlot < current || !IsClearAchieve(info, row))
			continue;
		// The first reward that does not fit ends the list instead of being skipped, so no later
		// one is taken ahead of it. This relies on the table keeping a group's rows in slot order.
		if (!IsCheckLimit(info, row.RewardType, row.RewardIndex, row.RewardValue, true))
			break;
		ids.push_back(row.ID);
	}
	return ids;
}

static bool IsClaimable(const GameInfo& info, const AchieveRow& row)
{
	// Finished slots can still pass IsClearAchieve, as the value may stay above their mark. The
	// test of the step keeps them from showing as claimable again.
	return row.AchieveSlot >= StepOf(info, row.GroupID).step && IsClearAchieve(info, row);
}

bool IsCheckAchieveProgressReward(const GameInfo& info, eAchieveType mainType, int subType)
{
	return info.GameTable->FindAchieve([&](const AchieveRow& row) {
		// A `subType` of 0 accepts all subtypes of the main type.
		return row.MainType == mainType && (subType == 0 || row.SubType == subType) && IsClaimable(info, row);
	}) != nullptr;
}

bool IsCheckAchieveProgressReward(const GameInfo& info, int groupId)
{
	return info.GameTable->FindAchieve([&](const AchieveRow& row) { return row.GroupID == groupId && IsClaimable(info, row); }) !=
		nullptr;
}

bool IsCheckAchieveGroupReward(const GameInfo& info, const AchieveGroupInfo* group)
{
	const auto missions = info.GetAchieveGroupDataList(group);
	return std::any_of(missions.begin(), missions.end(), [](const AchieveGroupData& mission) {
		// Here each mission carries its own mark for a taken reward, so the step of a group plays
		// no part.
		return !mission.bReward && mission.CurrentValue >= mission.TableData->ClearValue;
	});
}

SpareStamps CountSpareStamps(const GameInfo& info)
{
	const auto milestones =
		info.GameTable->FindAllAchieve(eAchieveType::Quest, static_cast<int>(eAchieveSubType::Quest_Progress));
	const AchieveStepData track = info.GetAchieveStepData(eAchieveType::Quest, eAchieveSubType::Quest_Progress);
	// Stamps are spare only once the step has passed the last milestone. The list has to be in
	// slot order, since its first and last entries are taken as the lowest and highest.
	if (milestones.empty() || milestones.back()->AchieveSlot >= track.Step)
		return {};
	// If the milestones run from 10 to 50, a value of 65 leaves 15 spare, enough for the first
	// mark of 10. A value of 120 would leave 70, but is capped at 50, one full round.
	const int all = milestones.back()->ClearValue, spare = std::min(track.Value - all, all);
	return { spare, spare >= milestones.front()->ClearValue };
}
