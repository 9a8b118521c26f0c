// Questions about the account.
#include "game/state/AchieveData.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"

#include <algorithm>

// By key --------------------------------------------------------------------------------------------------------------

std::shared_ptr<const MailData> GameInfo::GetMailData(uint64_t uid) const { return MailList.Find(static_cast<int64_t>(uid)); }
ItemRef GameInfo::GetItemData(int tableId) const { return ItemList.Find(tableId); }
// A uid of 0 stands for no unit and is answered without a search.
UnitRef GameInfo::GetUnitData(int64_t uid) const { return uid == 0 ? nullptr : UnitList.Find(uid); }
DeckRef GameInfo::GetDeckData(int64_t deckId) const { return DeckDataList.Find(deckId); }
ArtifactRef GameInfo::GetArtifactData(int64_t uid) const { return ArtifactList.Find(uid); }
AchieveGroupRef GameInfo::GetAchieveGroupInfo(int groupId) const { return AchieveGroupInfoList.Find(groupId); }

// Missions ------------------------------------------------------------------------------------------------------------

static const AchieveRow* FindMission(const GameInfo& info, eAchieveType mainType, eAchieveSubType subType)
{
	return info.GameTable->FindAchieve(mainType, static_cast<int>(subType));
}

AchieveGroupRef GameInfo::GetAchieveGroupInfo(eAchieveType mainType, eAchieveSubType subType) const
{
	const AchieveRow* row = FindMission(*this, mainType, subType);
	// Null has two causes that the caller cannot tell apart: the tables have no such mission, or
	// the player does not hold its group.
	return row ? GetAchieveGroupInfo(row->GroupID) : nullptr;
}

std::vector<AchieveGroupData> GameInfo::GetAchieveGroupDataList(const AchieveGroupInfo* group) const
{
	std::vector<AchieveGroupData> missions;
	if (!group)
		return missions;
	// Leaves out closed missions, those without a table row and those above the player's level.
	// The row is tested before its LevelLimit is read, and the sorting below relies on that test
	// too, as it reads the row unchecked.
	for (const AchieveGroupData& mission : group->AchieveGroupList)
		if (mission.CurrentValue != AchieveGroupData::kClosed && mission.TableData &&
			mission.TableData->LevelLimit <= UserData.Level)
			missions.push_back(mission);
	// What can be claimed, what is still to do, what is done
	std::ranges::stable_sort(missions, {}, [](const AchieveGroupData& mission) {
		const bool isReached = mission.CurrentValue >= mission.TableData->ClearValue;
		// With a ClearValue of 10, an unclaimed mission at 10 sorts as 0, one at 4 as 1, and a
		// claimed one as 2 whatever its value. Within each of these AchieveSlot decides, and equal
		// slots keep the order of the group.
		return std::pair(mission.bReward ? 2 : isReached ? 0 : 1, mission.TableData->AchieveSlot);
	});
	return missions;
}

AchieveStepData GameInfo::GetAchieveStepData(int groupId) const
{
	const AchieveStepData* step = AchieveStepList.Look(groupId);
	// A group without a stored step is answered with a new first step that is not put in the list.
	// Either way the caller gets a copy, so changing it does not change the account;
	// AddAchieveStepData is for that.
	return step ? *step : AchieveStepData(*this, groupId, 1);
}

AchieveStepData GameInfo::GetAchieveStepData(eAchieveType mainType, eAchieveSubType subType) const
{
	const AchieveRow* row = FindMission(*this, mainType, subType);
	// An unknown mission asks for group 0, so the caller gets a step here too and has no null to
	// test for.
	return GetAchieveStepData(row ? row->GroupID : 0);
}

AchieveStepData& GameInfo::AddAchieveStepData(int groupId)
{
	AchieveStepData* step = AchieveStepList.Look(groupId);
	// Here the new first step is stored, and changes made through the returned reference last.
	return step ? *step : AchieveStepList.Add(AchieveStepData(*this, groupId, 1));
}

// Training and boosts -------------------------------------------------------------------------------------------------

int GameInfo::GetAttrLevel(eUnitAttributeType type, eAttributeOptSlot slot) const
{
	const AttributeLevelData* levels = AttributeLevelList.Look(static_cast<int>(type));
	int sum = 0;
	// `_MAX_` asks for the sum over all slots. With levels 3, 2 and then zeros, it gives 5, while
	// the slot at index 1 gives 2. An attribute without an entry never enters the loop and gives
	// 0.
	for (size_t i = 0; levels && i < levels->LevelArr.size(); i++)
		if (slot == eAttributeOptSlot::_MAX_ || static_cast<size_t>(slot) == i)
			sum += levels->LevelArr[i];
	return sum;
}

int GameInfo::GetDispLevel(eUnitDispositionType type, eDispositionOptSlot slot) const
{
	const DispositionLevelData* levels = DispositionLevelList.Look(static_cast<int>(type));
	const auto index = static_cast<size_t>(slot);
	// Unlike GetAttrLevel this makes no sums: a slot outside the array gives 0, as does a type
	// without an entry.
	return levels && index < levels->LevelArr.size() ? levels->LevelArr[index] : 0;
}

std::vector<std::shared_ptr<const AccountBuffData>> GameInfo::GetEnableAccountBuff() const
{
	// Read once, so that all buffs are measured against the same moment. A buff that ends exactly
	// now is already over.
	const DateTime now = GetCurrentServerTime(*this);
	std::vector<std::shared_ptr<const AccountBuffData>> running;
	for (const auto& buff : AccountBuffList)
		if (buff->EndTime > now)
			running.push_back(buff);
	return running;
}

// Where the lobby goes on ---------------------------------------------------------------------------------------------

static eMoveToUI ScreenAfter(eBattleType battle, size_t previewed)
{
	switch (battle)
	{
	case eBattleType::QUEST_CAMPAIGN:
	case eBattleType::QUEST_CHAL_CAM:
		return eMoveToUI::CampaignStageList;
	case eBattleType::QUEST_DUNGEON:
	case eBattleType::QUEST_CHAL_DUN:
		return eMoveToUI::DungeonStageList;
	case eBattleType::QUEST_DISPOSITION:
		return eMoveToUI::DispositionStageList;
	case eBattleType::QUEST_ARENA_BATTLE:
		return eMoveToUI::Arena;
	case eBattleType::QUEST_ARENA_TOWER:
		return eMoveToUI::Tower;
	case eBattleType::QUEST_ROGUELITE:
		return eMoveToUI::Roguelite;
	case eBattleType::QUEST_SCHOOL_RAID:
		return eMoveToUI::SchoolRaid;
	case eBattleType::QUEST_TACTICS_ANALYSIS:
		return eMoveToUI::Tactics;
	case eBattleType::QUEST_PREVIEW:
		// A preview of two or more skills returns to the relation screen, and one of fewer to the
		// page of the single unit.
		return previewed < 2 ? eMoveToUI::BookUnitDetail : eMoveToUI::BookRelation;
	default:
		return eMoveToUI::NONE;
	}
}

void ScreenNotes::SetLobbyOpenUI(eBattleType battleType, const StageRow* stage)
{
	// The arena has no stage to come back to. After a first victory the list shows what has just opened.
	if (stage && battleType != eBattleType::QUEST_ARENA_BATTLE)
	{
		const bool isFirst = BattleResultData.bStageClear && BattleResultData.IsFirstClear;
		// If stage 101 leads to 102, the first victory opens the list at 102, and a defeat or a
		// repeated victory at 101. A stage with NextStage 0 is the last of its line and points to
		// itself.
		LobbyOpenStageTableID = isFirst && stage->NextStage != 0 ? stage->NextStage : stage->ID;
	}
	// Set in every case. Where the stage was passed over above, LobbyOpenStageTableID keeps its
	// earlier value.
	LobbyOpenUI = ScreenAfter(battleType, SkillPreviewTIDList.size());
}
