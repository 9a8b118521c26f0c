/*
 * Draws the school map and keeps its work slots up to date. Renewal rebuilds the whole screen from
 * GameInfo, and each building caches its own slots. While the screen is active, a task calls
 * ShowWork every second, which only refreshes states, countdowns and the two bulk buttons. Those
 * buttons collect their slots anew on each click and hand them to the requests.
 */
#include "game/ui/school/UISchoolPopup.h"

#include "game/base/Formats.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/rules/Notices.h"
#include "game/rules/School.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/Screen.h"
#include "game/ui/common/Messages.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/school/departments/DepartmentPopups.h"
#include "game/ui/school/members/UISchoolClubJoinCreatePopup.h"

using enum eDepartmentState;

void UISchoolDepartmentActivityUnit::UpdateSlot(const DepartmentSlotData* data, bool canOpen)
{
	const GameInfo& info = GameInfo::Instance();
	const eDepartmentState state = GetDepartmentState(info, data);
	::SetActive(kTimeLabel, state == Progress || state == Complete);
	kFinishSpr->SetActive(state == Complete);
	kPlusSpr->SetActive(state == Wait);
	// A locked slot shows either the lock or the sign that it can be opened, depending on
	// `canOpen`.
	kLockSpr->SetActive(state == Lock && !canOpen);
	kOpenObj->SetActive(state == Lock && canOpen);
	// `data` may be null, so its end time is read only for work in progress.
	kTimeLabel->SetText(state == Progress ? GetRemainTime(info, eTimeFormatStyle::MaxSeconds, data->EndTime, false) : "00:00:00");
	kTimeLabel->SetColor(state == Complete ? finishColor : Color());
}

void UISchoolMapSlot::UpdateSlot_Department(const DepartmentData& data)
{
	const GameInfo& info = GameInfo::Instance();
	// Set before the filters below, which read it through `this`.
	_type = data.DepartmentType;
	_slotList = info.DepartmentSlotList.Items();
	std::erase_if(_slotList, [this](const DepartmentSlotRef& slot) { return slot->DepartmentType != _type; });
	const auto isReached = [&](const SchoolDepartmentSlotRow& row) {
		return row.Type == static_cast<int>(_type) && row.ReqDepartmentLv <= data.Level;
	};
	// If the rows require levels 1, 5 and 10, a department at level 6 has reached two.
	_reachedCount = info.GameTable->FindAllSchoolDepartmentSlot(isReached).size();
	kLevelLabel->SetText(ToCount(data.Level));
	RefreshActivity();
	const SchoolAccountOptionData* boost = GetSchoolAccountOption(info, GetSchoolBoostOptionID(info, _type));
	kBoostObj->SetActive(boost != nullptr);
	if (boost)
		kBoostLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxMinute, boost->EndTime, true));
}

void UISchoolMapSlot::RefreshActivity()
{
	// Without a club no further slot can be opened, but those already opened still show their
	// state.
	const size_t openCount = GameInfo::Instance().UserData.IsJoin() ? _reachedCount : 0;
	// Opened slots come first, then those that may be opened, then the locked ones. With two
	// opened and three reached, the third shows as ready to open and the fourth as locked.
	for (size_t i = 0; i < kActivityList.size(); i++)
		kActivityList[i]->UpdateSlot(i < _slotList.size() ? _slotList[i].get() : nullptr, i < openCount);
	kNoticeObj->SetActive(std::ranges::any_of(_slotList,
		[](const DepartmentSlotRef& slot) { return GetDepartmentState(GameInfo::Instance(), slot.get()) == Complete; }));
}

void UISchoolMapSlot::OnClick_Slot()
{
	// The type is copied into the callback, which therefore does not depend on this slot.
	FManager::Instance().ShowUI<UISchoolDepartmentPopup>([type = _type](UISchoolDepartmentPopup& page) { page.SetData(type); });
}

// The map -------------------------------------------------------------------------------------------------------------

Task UISchoolPopup::WaitShowCheck() { return ReadSchoolOrClose(*this); }

void UISchoolPopup::ReEnable()
{
	FComponent::ReEnable();
	// InitComponent covers the first opening; this covers a return to the screen.
	CheckDropClub();
	Renewal();
}

void UISchoolPopup::CheckDropClub()
{
	const GameInfo& info = GameInfo::Instance();
	// Reading the flag also clears it, so the message appears once for each time it is set.
	if (std::exchange(GameInfo::Notes().IsDropClup, false))
		ShowMessage(Text("School_SchoolExile"), Text("Tbl_SchoolChatSystem_Desc_3", info.UserData.NickName));
}

void UISchoolPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const SchoolData& school = *info.SchoolData;
	const bool isJoined = info.UserData.IsJoin();
	kLock->SetActive(!isJoined);
	kBGSpr->SetActive(isJoined);
	const bool hasWork = isJoined || !info.DepartmentSlotList.empty(); // the houses are still his after he has left a club
	kWorkObj->SetActive(hasWork);
	kFindClubBtn->SetActive(!hasWork);
	if (isJoined)
	{
		kRankLabel->SetText(std::to_string(school.SchoolLevel));
		kNameLabel->SetText(ToPrintable(school.SchoolName));
		kSchoolMarkSlot->UpdateSlot(school.SchoolMark);
		ShowLevelGauge(*kSchoolGaugeUnit, info.GameConfig.SchoolLevelUpGroup, school.SchoolLevel, school.SchoolExp);
	}
	kSchoolNoticeObj->SetActive(IsShowClubNotice(info));
	// The list starts at enum value 1, so index 0 is the department with value 1. The order in the
	// template must match the enum.
	for (size_t i = 0; i < kMapListSlot.size(); i++)
		kMapListSlot[i]->UpdateSlot_Department(GetDepartment(info, static_cast<eDepartmentType>(i + 1)));
	kTimeSetBtn->SetEnabled(std::ranges::any_of(info.DepartmentList, // else there is nothing to choose
		[](const auto& department) { return department->Level > 1; }));
	ShowWork();
	// OnDeactivated cancels the timer, so it must not be started while the screen is inactive.
	if (IsActive())
		_timer.Start(RefreshEverySecond());
}

Task UISchoolPopup::RefreshEverySecond()
{
	// Has no end of its own; it runs until `_timer` is cancelled.
	for (;;)
	{
		co_await RealSeconds(1);
		ShowWork();
	}
}

void UISchoolPopup::ShowWork()
{
	const GameInfo& info = GameInfo::Instance();
	// Works on the slots that each building cached at the last Renewal. A slot added to GameInfo
	// since then appears only after another one.
	for (UISchoolMapSlot* building : kMapListSlot)
		building->RefreshActivity();
	// Work finishes by the clock and not by a request, so the buttons must be checked every second
	// too.
	kAllCompleteBtn->SetEnabled(std::ranges::any_of(info.DepartmentSlotList,
		[&info](const DepartmentSlotRef& slot) { return GetDepartmentState(info, slot.get()) == Complete; }));
	// A free slot counts only if it still names at least one unit, that is, if UIDList has an
	// entry other than zero.
	kAllRestartBtn->SetEnabled(std::ranges::any_of(info.DepartmentSlotList, [&info](const DepartmentSlotRef& slot) {
		return GetDepartmentState(info, slot.get()) == Wait && std::ranges::any_of(slot->UIDList, std::identity());
	}));
}

void UISchoolPopup::OnClick_ClubInfo()
{
	Manager().ShowUI(GameInfo::Instance().UserData.IsJoin() ? eScreen::SchoolClubPopup : eScreen::SchoolClubJoinCreatePopup);
}

void UISchoolPopup::OnClick_FindClub()
{
	Manager().ShowUI<UISchoolClubJoinCreatePopup>(
		[](UISchoolClubJoinCreatePopup& page) { page.SetFirstTab(UISchoolClubJoinCreatePopup::eTabType::Join); });
}

void UISchoolPopup::OnClick_Planning() { Manager().ShowUI(eScreen::SchoolPlanningPopup); }

void UISchoolPopup::OnClick_TimeSet() { Manager().ShowUI(eScreen::SchoolDepartmentTimeSetPopup); }

void UISchoolPopup::OnClick_AllComplete()
{
	const GameInfo& info = GameInfo::Instance();
	// Copies, so that the collecting task owns its slots and does not depend on the shared list.
	std::vector<DepartmentSlotData> finished;
	for (const DepartmentSlotRef& slot : info.DepartmentSlotList)
		if (GetDepartmentState(info, slot.get()) == Complete)
			finished.push_back(*slot);
	// The button's state can be up to a second old, so the click checks for itself.
	if (finished.empty())
		return ShowSchoolToast("OnAck_School_NoCompleteSlot");
	_collecting.Start(EndDepartmentWork(std::move(finished)));
}

void UISchoolPopup::OnClick_AllRestart()
{
	std::vector<DepartmentSlotData> slots = GetRestartableSlots(GameInfo::Instance());
	if (slots.empty())
		return ShowSchoolToast("OnAck_School_AllStartFail");
	// Must run before the request, which sends `slots` as this call leaves them. The result is
	// kept by value until the reply and selects the toast.
	const bool hasOthers = ReplaceTheCapped(GameInfo::Instance(), slots);
	Send_ReqDepartmentStart(slots).Then(*this, [hasOthers](const Reply& reply) {
		if (reply)
			ShowSchoolToast(hasOthers ? "School_OthersStart" : "OnAck_School_AllStartSuccess");
	});
}
