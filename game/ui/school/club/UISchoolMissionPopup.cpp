/*
 * Shows the school's missions and, above them, the player's own reward track, which is measured in
 * school points. Both draw on the shared school data, and each redraw copies and filters the
 * missions again. Officers claim all finished missions with one tap, sent one after the other. The
 * personal steps go out together in a single request, whichever of them was tapped.
 */
#include "game/ui/school/club/UISchoolMissionPopup.h"

#include "game/base/Formats.h"
#include "game/base/Utility.h"
#include "game/requests/SchoolRequests.h"
#include "game/rules/Achievements.h"
#include "game/rules/Goods.h"
#include "game/screens/Screen.h"
#include "game/state/AchieveData.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/school/SchoolCommon.h"

/// Those whose reward still waits.
static std::vector<SchoolAchieveGroupData> ListComplete(const GameInfo& info)
{
	std::vector<SchoolAchieveGroupData> complete = info.SchoolData->SchoolAchieveGroupList;
	// Works on a copy, so the shared list stays whole. The check for a missing table row must come
	// before the goal is read from it.
	std::erase_if(complete, [](const SchoolAchieveGroupData& mission) {
		return mission.bReward || !mission.TableData || mission.CurrentValue < mission.TableData->ClearValue;
	});
	return complete;
}

void UISchoolMissionListSlot::UpdateSlot(int index, const SchoolAchieveGroupData& mission)
{
	_data = mission;
	// A negative goal becomes 0, because clamp needs its upper bound to be no lower than the lower
	// one. Progress of 70 towards 50 then shows as 50.
	const int goal = std::max(mission.TableData->ClearValue, 0);
	const int done = std::clamp(mission.CurrentValue, 0, goal);
	kNumberLabel->SetText(Format("{0:00}", index + 1));
	kDescLabel->SetText(Text(mission.TableData->Desc, goal));
	// The product is taken in 64 bits so that large counts cannot overflow; 30 of 40 gives 75. A
	// goal of 0 skips the division.
	kGaugeUnit->InitGaugeUnit(
		Division(static_cast<float>(done), static_cast<float>(goal)), ToPercent0(goal > 0 ? int64_t{ done } * 100 / goal : 0));
	kGaugeLabel->SetText("(" + ToCount(done) + ")");
	// Exactly one of the three shows: move while unfinished, claim when finished, and the clear
	// mark once the reward is taken.
	kMoveBtn->SetActive(done < goal);
	kGetBtn->SetActive(done >= goal && !mission.bReward);
	kClearObj->SetActive(done >= goal && mission.bReward);
	// The wording depends on the whole school's waiting missions and not on this row, since a tap
	// claims them all.
	kGetBtn->FindInTree<Label>(true)->SetKey(ListComplete(GameInfo::Instance()).size() > 1 ? "UI_ClaimAll" : "UI_Claim");
}

void UISchoolMissionListSlot::OnClick_MoveBtn()
{
	FManager::Instance().HideUI<UISchoolMissionPopup>(false);
	// Outside the lobby there is no manager to move with, and the tap just closes the page.
	if (LobbyUIManager* lobby = LobbyUIManager::Instance())
		lobby->DirectMoveUI(_data.TableData->AcquisitionID);
}

static int GetOwnPoints(const GameInfo& info)
{
	const SchoolMemberData* me = info.SchoolData->FindMember(info.UserData.UUID);
	// A player who is not in the member list counts as having 0 points.
	return me ? me->SchoolAchvPT : 0;
}

/// One by one, as the server takes them.
static Task Claim(std::vector<SchoolAchieveGroupData> missions)
{
	const GameInfo& info = GameInfo::Instance();
	// The gain is the difference between the member data before and after, so it relies on the
	// answers having updated that data. A claim that stops early still reports what came in.
	const int before = GetOwnPoints(info);
	for (const SchoolAchieveGroupData& mission : missions)
	{
		const Reply reply = co_await Send_ReqSchoolClubAchvRwdTake(mission);
		if (!reply)
			break;
	}
	if (const int gained = GetOwnPoints(info) - before; gained > 0)
		ShowToast(Format("{0} +{1}", Text("School_MyPoints"), gained));
}

void UISchoolMissionListSlot::OnClick_GetBtn()
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsOfficer(MySchoolGrade(info)))
		return ShowSchoolToast("OnAck_SchoolMissionGetBtn");
	// The manager runs the task, so the claims do not depend on this row.
	FManager::Instance().StartTask(Claim(ListComplete(info)));
}

void UISchoolMissionPopup::OnAwake()
{
	// The list reads its rows by index from the filtered copy, which therefore has to be rebuilt
	// before the list is refreshed.
	kMissionFList->Connect([this] { return _achieveDataList.size(); },
		[this](UISchoolMissionListSlot& row, int index) { row.UpdateSlot(index, _achieveDataList[static_cast<size_t>(index)]); });
	_personalAchieveList = GameInfo::Instance().GameTable->FindAllAchieve(
		eAchieveType::School, static_cast<int>(eAchieveSubType::School_CooperationRwd));
}

/// A school that was founded or joined offline has no missions until they are asked for.
Task UISchoolMissionPopup::WaitShowCheck()
{
	const GameInfo& info = GameInfo::Instance();
	if (info.UserData.IsJoin() && info.SchoolData->SchoolAchieveGroupList.empty())
		co_await Send_ReqSchoolAchiveInfo(true);
}

void UISchoolMissionPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	_achieveDataList = info.SchoolData->SchoolAchieveGroupList;
	// Rows read the goal and text from the table without a check, so missions without a table row
	// must be dropped here.
	std::erase_if(_achieveDataList, [](const auto& mission) { return mission.CurrentValue == -1 || !mission.TableData; });
	kEmptyObj->SetActive(_achieveDataList.empty());

	const int points = GetOwnPoints(info);
	// The highest threshold is the full length of the gauge.
	const int most = GetMaxIntValue(_personalAchieveList, [](const AchieveRow* row) { return row->ClearValue; });
	const auto shareOf = [most](int value) { return Division(static_cast<float>(value), static_cast<float>(most)); };
	kRewardLabel->SetText(Text("Common_Count", std::min(points, most), most));
	kGaugeUnit->InitGaugeUnit(shareOf(points));
	const auto length = static_cast<float>(kGaugeUnit->kGaugeSpr->Width());
	GrowRows(kRewardList, _personalAchieveList.size(), [&](UIProgressRewardListSlot& step, size_t i) {
		step.UpdateSlot(*_personalAchieveList[i], [this](UIProgressRewardListSlot&) { OnCallback_GetReward(); });
		// Places each step at its share of the gauge: with thresholds of 100, 300 and 500 on a
		// width of 300, the middle one sits at 180.
		step.Owner().SetLocalPosition({ std::round(shareOf(_personalAchieveList[i]->ClearValue) * length), 0, 0 });
	});
	// Only the first draw after opening uses the full refresh; later ones, such as after a claim,
	// leave the list where it is.
	if (std::exchange(_bInit, false))
		kMissionFList->RefreshAllItem();
	else
		kMissionFList->RefreshNotMoveAllItem();
}

void UISchoolMissionPopup::OnCallback_GetReward()
{
	const GameInfo& info = GameInfo::Instance();
	const int firstUnclaimed = info.GetAchieveStepData(eAchieveType::School, eAchieveSubType::School_CooperationRwd).Step;
	std::vector<int> ids;
	for (const AchieveRow* row : _personalAchieveList)
	{
		// With step 3 as the first unclaimed and everything up to 4 cleared, this collects 3 and
		// 4.
		if (row->AchieveSlot < firstUnclaimed || !IsClearAchieve(info, *row))
			continue;
		// One reward that does not fit stops the whole claim, including the steps already
		// collected.
		if (!IsCheckLimit(info, row->RewardType, row->RewardIndex, row->RewardValue, true))
			return;
		ids.push_back(row->ID);
	}
	if (!ids.empty())
		Send_ReqSchoolClubMemberAchvRwdTake(ids).Then(*this, [](const Reply& reply) {
			if (reply)
				ShowGrantedRewards();
		});
}
