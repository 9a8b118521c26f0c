/*
 * Collects the reward rows of the player's login group by day, shows one week of seven days at a
 * time, and stamps today's. InitComponent builds _rewardsByDay and picks the week, then Renewal
 * fills the slots from that map. PlayStampAnimation starts when the opening animation has ended
 * and searches those filled slots. While _isEndStampAnim is false, tab clicks and closing are
 * refused; the end of the stamping sets it to true.
 */
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"

#include "game/ui/common/widgets/Fill.h"

static constexpr int kWeek = 7;

// Days and weeks both count from 1: day 7 gives (7 - 1) / 7 + 1 = 1, day 8 gives 2. A day below 1
// is taken as day 1.
static int GetLoginWeek(int day) { return (std::max(day, 1) - 1) / kWeek + 1; }
static int Today() { return GameInfo::Instance().UserData.LoginBonusGroupCnt; }

void UIGuerrillaLoginSlot::UpdateSlot(bool isEndStampAnim, const RandomRow& reward, int day, int loginBonusCnt)
{
	ShowDay(isEndStampAnim, { reward.ProductType, reward.ProductIndex, reward.ProductValue }, day, loginBonusCnt);
}

void UIGuerrillaLoginSlot::ShowDay(bool isEndStampAnim, const RewardData& reward, int day, int today)
{
	LoginDay = day;
	kDayLabel->SetText(Text("LoginBonus_Day", day));
	kItemSlot->UpdateSlot_RewardData(0, reward);
	kStampObj->SetActive(day == today && isEndStampAnim);
	kGetObj->SetActive(day < today);
}

/// A stamp lands by its Appear component.
void UIGuerrillaLoginSlot::ShowStamp() { kStampObj->SetActive(true); }

void UILoginBonusSlot::UpdateSlot(bool isEndStampAnim, const LoginRewardRow& reward, const LoginRewardRow* bonus)
{
	const bool isToday = reward.LoginCnt == Today();
	ShowDay(isEndStampAnim, { reward.RewardType, reward.RewardIndex, reward.RewardValue }, reward.LoginCnt, Today());
	Owner().SetLocalScale(isToday ? Vec3(1) : Vec3(0.9f, 0.9f, 1));
	kDaySpr->SetSprite(isToday ? "frmLoginbonusToDay" : "frmLoginbonusDay");
	if (!kBonusItemSlot)
		return;
	kBonusItemSlot->SetActive(bonus != nullptr);
	kBonusStampObj->SetActive(bonus && isToday && isEndStampAnim);
	if (bonus)
		kBonusItemSlot->UpdateSlot(0, bonus->RewardType, bonus->RewardIndex, bonus->RewardValue);
}

void UILoginBonusSlot::ShowBonusStamp()
{
	if (HasBonus())
		kBonusStampObj->SetActive(true);
}

void UIDailyLoginBonusPopup::OnAwake()
{
	kWeekTab->EventCallBack = [this](int index, SelectEvent cause) {
		// Only a click redraws. Any other cause is accepted without a Renewal.
		if (cause != SelectEvent::Click)
			return true;
		if (!_isEndStampAnim)
			return false;
		_selWeek = index + 1;
		PlayAnimtion("TAP_DailyLoginBonusPopup");
		Renewal();
		return true;
	};
}

void UIDailyLoginBonusPopup::InitComponent()
{
	// Each group counts its days from 1, so only the player's own is shown.
	const GameInfo& info = GameInfo::Instance();
	const LoginRewardRow* first = info.GameTable->FindLoginReward(info.UserData.LoginBonusGroupID);
	_rewardsByDay.clear();
	for (const LoginRewardRow& row : info.GameTable->LoginRewards)
	{
		// If the player's group has no rows, the group of the table's first row is shown instead.
		first = first ? first : &row;
		if (row.LoginGroupID == first->LoginGroupID)
			_rewardsByDay[row.LoginCnt].push_back(&row);
	}
	// The map is sorted, so its last key is the latest day: day 28 gives 4 weeks.
	const int weeks = _rewardsByDay.empty() ? 1 : GetLoginWeek(_rewardsByDay.rbegin()->first);
	int week = 0;
	// With a single week every tab is hidden.
	for (Object* tab : kWeekTab->Owner().Children())
		tab->SetActive(week++ < weeks && weeks > 1);
	// A day past the end of the calendar opens the last week.
	_selWeek = std::min(GetLoginWeek(Today()), weeks);
	kWeekTab->SetTab(_selWeek - 1);
}

void UIDailyLoginBonusPopup::Renewal()
{
	kTitleLabel->SetKey("LoginReward_Title_1");
	kDescLabel->SetKey("LoginReward_Desc_1");
	for (int tab = 0; tab < std::ssize(kWeekTab->Owner().Children()); tab++)
		kWeekTab->SetTabLabel(tab, Text("LoginBonus_Week", tab + 1));
	// Week 2 starts from 7, and the increment below makes its first slot day 8.
	int day = (_selWeek - 1) * kWeek;
	for (UILoginBonusSlot* slot : kLoginBonusSlotList)
	{
		const auto found = _rewardsByDay.find(++day);
		slot->SetActive(found != _rewardsByDay.end());
		if (found != _rewardsByDay.end())
			slot->UpdateSlot(_isEndStampAnim, *found->second.front(), found->second.size() > 1 ? found->second[1] : nullptr);
	}
}

Task UIDailyLoginBonusPopup::PlayStampAnimation()
{
	// LoginDay was written when the slot was filled. If today is not among them, there is neither
	// stamp nor wait.
	const auto today = std::ranges::find(kLoginBonusSlotList, Today(), &UILoginBonusSlot::LoginDay);
	if (!_isEndStampAnim && today != kLoginBonusSlotList.end())
	{
		(*today)->ShowStamp();
		if ((*today)->HasBonus())
		{
			co_await Seconds(0.2f);
			(*today)->ShowBonusStamp();
		}
		co_await Seconds(1);
	}
	// Set even when nothing was stamped, or the popup could not be closed.
	_isEndStampAnim = true;
}

void UIDailyLoginBonusPopup::CloseUI()
{
	if (_isEndStampAnim)
		FComponent::CloseUI();
}
