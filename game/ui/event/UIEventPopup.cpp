/*
 * Fills the event hub's pages and answers the taps on them. An event must be set before
 * InitComponent or Renewal runs, since both dereference `_data`; WaitShowCheck hides the popup
 * when there is none. InitComponent loads what depends on the event alone. Renewal draws what the
 * tabs share, then lets ShowTab fill the chosen page and name the list to refresh. The lists'
 * callbacks read the member vectors when they are called, so a vector is filled before its list is
 * refreshed. `_isRefreshScroll` carries a fresh opening or a change of tab over to the next
 * Renewal.
 */
#include "game/ui/event/UIEventPopup.h"

#include "game/rules/Achievements.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Names.h"
#include "game/rules/Notices.h"
#include "game/rules/Pictures.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnLock.h"
#include "game/state/Cells.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/mission/GoalSlots.h"
#include "game/ui/mission/UIProgressRewardListSlot.h"
#include "game/ui/shop/ShopSlots.h"
#include "game/ui/shop/Shopping.h"
#include "game/ui/story/ScenarioMgr.h"

// The types, parted by slashes, go with the numbers by position: for types "A/B" and the numbers 3
// and 5, A is checked against 3, then B against 5. The first condition that fails gives the text,
// together with the time left until the part opens anyway.
std::string GetStoryLock(const GameInfo& info, std::string_view types, std::string_view values, std::string_view openTime)
{
	const DateTime opens = ParseTableTime(openTime, true);
	// Once the time has passed, the conditions are not looked at. At exactly the opening time they
	// still count.
	if (GetCurrentServerTime(info) > opens)
		return {};
	const std::vector<int> numbers = NumbersIn(values);
	int place = 0;
	for (const std::string_view type : Split(types, '/'))
		if (const int value = ValueAt(numbers, place++); !IsCheckUnLock(info, type, value))
			return Text("OnAck_EventStoryPart_Desc", GetUnLockString(info, type, value, true),
				GetRemainTime(info, eTimeFormatStyle::MaxMinute, opens, false));
	return {};
}

void UIEventPopup::OnAwake()
{
	kMainTab->EventCallBack = std::bind_front(&UIEventPopup::OnCallBack_MainTab, this);
	kBoxTab->Connect();
	kMissionFList->Connect([this] { return _dailyDataList.size(); },
		[this](UIEventMissionListSlot& slot, int index) {
			// A copy, because the slot keeps the callback while ShowMissions replaces
			// `_dailyDataList`. The callback's span points to this copy.
			const AchieveGroupData mission = _dailyDataList[static_cast<size_t>(index)];
			slot.UpdateSlot(mission, [this, mission](const AchieveRow&) { ClaimMissions({ &mission, 1 }); });
		});
	kUseFList->Connect([this] { return _useAchieveList.size(); },
		[this](UIProgressRewardListSlot& slot, int index) {
			slot.UpdateSlot(*_useAchieveList[static_cast<size_t>(index)],
				[this](UIProgressRewardListSlot& tapped) { OnCallback_GetUseReward(*tapped.AchiveData); });
		});
	kShopFList->Connect([this] { return _showTableList.size(); },
		[this](UIShopSmallListSlot& slot, int index) {
			slot.UpdateSlot(index, *_showTableList[static_cast<size_t>(index)],
				[this](int, const StoreRow& row) { OnCallBack_BuyProduct(row); });
		});
}

void UIEventPopup::InitData() { SetData(FindRunningEvent(GameInfo::Instance()), eTabType::Gacha); }

Task UIEventPopup::WaitShowCheck()
{
	if (_data)
		co_return;
	ShowTimeOutMessage(GameInfo::Instance());
	Manager().HideUI(*this, false);
}

void UIEventPopup::SetData(EventRef event, eTabType tab)
{
	_data = std::move(event);
	// Without NetFlag the box tab is hidden, so a request for it leads to the missions. Any other
	// tab stays as asked.
	_tabType = tab == eTabType::Gacha && !GameInfo::Instance().NetFlag ? eTabType::Mission : tab;
}

void UIEventPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	ShowBoxTab(info.NetFlag); // nobody can draw from it without a server
	kBoxTab->SetData(_data);
	_useAchieveList =
		info.GameTable->FindAllAchieve([this](const AchieveRow& row) { return row.GroupID == _data->TableData->AchieveID2; });
	for (Picture* picture : kTabBGTex)
		ShowTexture(picture, GetEventTexture(Format("S/BN_Evtb_S_{0}", _data->EventID)));
	ShowTexture(kStoryFirstTex, GetEventTexture(Format("L/BN_Evc_L_{0}", _data->EventID)));
	// The first row that gives a weapon supplies the large picture. Without such a row, or if its
	// weapon is not in the table, the texture name is empty.
	const auto prize = std::ranges::find(_useAchieveList, eREWARDTYPE::UNITWEAPON, &AchieveRow::RewardType);
	const UnitWeaponRow* weapon =
		prize == _useAchieveList.end() ? nullptr : info.GameTable->FindUnitWeapon((*prize)->RewardIndex);
	ShowTexture(kUseWeaponTex, weapon ? GetWeaponTexture(weapon->LargeIcon) : "");
	_isRefreshScroll = true;
}

/// The other tabs stand in its place where it is missing.
void UIEventPopup::ShowBoxTab(bool isShown)
{
	constexpr float kTabWidth = 158;
	// The tabs move by a relative step, so they may move only when the visibility really changes.
	// Hiding a visible box tab shifts them by -158, hiding it again does nothing, and showing it
	// brings them back by 158.
	if (kGachaTabObj->IsActiveSelf() != isShown)
		kMainTab->Owner().SetLocalPosition(kMainTab->Owner().LocalPosition() + Vec3(isShown ? kTabWidth : -kTabWidth, 0, 0));
	kGachaTabObj->SetActive(isShown);
	kGachaCycleLabel->Owner().SetActive(isShown);
}

void UIEventPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

bool UIEventPopup::OnCallBack_MainTab(int index, SelectEvent cause)
{
	// Only a click changes the page. Any other cause is accepted without touching `_tabType` or
	// drawing anew.
	if (cause != SelectEvent::Click)
		return true;
	// The time is checked first, so even a tap on the open tab notices that the event is over.
	if (!CheckEventTime(*_data) || static_cast<eTabType>(index) == _tabType)
		return false;
	// Both fields are set before Renewal, which reads them and clears the flag.
	_tabType = static_cast<eTabType>(index);
	_isRefreshScroll = true;
	Renewal();
	PlayAnimtion("TAP_EventPopup");
	return true;
}

void UIEventPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	kMainTab->SetTab(static_cast<int>(_tabType));
	const EventNotice notice = IsShowEventNotice(info);
	kMissionNoticeObj->SetActive(notice.hasGroupReward);
	kUseNoticeObj->SetActive(notice.hasProgressReward);
	kShopNoticeObj->SetActive(notice.hasCoinsToSpend);
	// The box and the story have scenes of their own, the other three tabs share one: event 12
	// shows "L/BN_Evb_L_12" on its shop page and "L/BN_Evs_L_12" on its story page.
	const char* scene = _tabType == eTabType::Gacha ? "Evc" : _tabType == eTabType::Story ? "Evs" : "Evb";
	ShowTexture(kBGTex, GetEventTexture(Format("L/BN_{0}_L_{1}", scene, _data->EventID)));
	kEventNameLabel->SetKey(Format("Event_Story_Name_{0}", _data->EventID));
	const std::string left = GetRemainTime(info, eTimeFormatStyle::MaxMinute, _data->EndTime, false);
	ShowChip(kRemainTimeLabel, left.empty() ? Text("Event_NoEnd") : left);
	kGachaCycleLabel->SetText(Text("Event_Stage_Progress", _data->ResetCount));
	// A page's index is the number of its tab, so kPageList must keep the order of eTabType.
	for (size_t i = 0; i < kPageList.size(); i++)
		kPageList[i]->SetActive(i == static_cast<size_t>(_tabType));
	// ShowTab has to run before the refresh, as it fills the vector that the list counts and
	// reads. The story has no list and gives null.
	if (FList* list = ShowTab())
		_isRefreshScroll ? list->RefreshAllItem() : list->RefreshNotMoveAllItem();
	// Cleared only now, because ShowShelf reads it inside ShowTab.
	_isRefreshScroll = false;
}

FList* UIEventPopup::ShowTab()
{
	const GameInfo& info = GameInfo::Instance();
	switch (_tabType)
	{
	case eTabType::Gacha:
		return &kBoxTab->Renewal();
	case eTabType::Mission:
		ShowMissions();
		return kMissionFList;
	case eTabType::Use:
		// The gauge ends at the last row's clear value. Without rows it is left as it was.
		if (const AchieveRow* last = _useAchieveList.empty() ? nullptr : _useAchieveList.back())
			ShowProgress(*kUseGaugeUnit, GetAchieveCurrentValue(info, *last, true), last->ClearValue);
		return kUseFList;
	case eTabType::Story:
		ShowStory();
		break;
	case eTabType::Shop:
		ShowShelf();
		kShopEmptyObj->SetActive(_showTableList.empty());
		kBuyAllBtn->SetActive(!GetRemainder(info, _showTableList).rows.empty());
		return kShopFList;
	}
	return nullptr;
}

/// What is left stands first, or nobody would find what the rest of the coins buys. Nothing moves while the player is shopping.
void UIEventPopup::ShowShelf()
{
	const GameInfo& info = GameInfo::Instance();
	std::vector<const StoreRow*> shelf = GetShelf(info, eStoreMainType::Etc, eStoreSubType::Etc_Event);
	// The same rows in any order count as the same shelf. Take A, B, C with A sold out, shown as
	// B, C, A. When B sells out too, the order stays until the tab is opened again, and then
	// becomes C, A, B. A row that joins or leaves sorts the shelf at once.
	if (!_isRefreshScroll && std::ranges::is_permutation(shelf, _showTableList))
		return;
	// Stable, so the rows keep the order of GetShelf within both halves.
	std::ranges::stable_partition(shelf, [&info](const StoreRow* row) { return !IsSoldOut(info, *row); });
	_showTableList = std::move(shelf);
}

// Missions, spent coins and the shop ---------------------------------------------------------------------------------

void UIEventPopup::ShowMissions()
{
	const GameInfo& info = GameInfo::Instance();
	_dailyDataList = info.GetAchieveGroupDataList(info.GetAchieveGroupInfo(_data->TableData->AchieveID1).get());
	// Counts the missions whose reward has been taken, not those merely fulfilled: two taken out
	// of five give 2 and 5.
	kMissionCountLabel->SetText(GetCurrentMaxString(
		info, std::ranges::count(_dailyDataList, true, &AchieveGroupData::bReward), std::ssize(_dailyDataList)));
	kMissionRemainTimeLabel->SetText(Text("Event_Mission_NoticeDesc", GetTimeLeft(GetTomorrowTime(info))));
	const bool isWaiting = std::ranges::any_of(_dailyDataList, IsClaimable);
	kAllGetBtn->SetEnabled(isWaiting);
	kReceiveObj->SetActive(isWaiting);
}

void UIEventPopup::ClaimMissions(std::span<const AchieveGroupData> missions)
{
	// The ids are gathered before the task is created, so the task does not depend on the span,
	// whose list may be replaced in the meantime.
	StartTask(ClaimAchieves(GetClaimableIds(GameInfo::Instance(), missions)));
}

void UIEventPopup::OnCallback_GetUseReward(const AchieveRow& row)
{
	// The tapped row only names its group: the ids are asked for the group as a whole.
	if (CheckEventTime(*_data))
		StartTask(ClaimAchieves(GetAchieveRewardIdList(GameInfo::Instance(), row.GroupID)));
}

void UIEventPopup::OnCallBack_BuyProduct(const StoreRow& row)
{
	// While one purchase runs, further taps are ignored, so that a second popup cannot replace the
	// task of the first.
	if (!_buying.IsRunning() && CheckEventTime(*_data))
		_buying.Start(ShowShopBuyPopup(row, ShowPurchase));
}

void UIEventPopup::OnClick_BuyAll()
{
	// The remainder is worked out anew at the tap, from the rows on the shelf.
	if (CheckEventTime(*_data))
		OfferRemainder(GetRemainder(GameInfo::Instance(), _showTableList));
}

// The story ----------------------------------------------------------------------------------------------------------

std::string UIEventPopup::StoryLock(bool isFirst) const
{
	const GameInfo& info = GameInfo::Instance();
	const EventStoryRow* row = _data->StoryTableData;
	// An event without a story row counts as locked, since this text is not empty. PlayStory
	// relies on that when it dereferences the row.
	if (!row)
		return Text("ReadyMsg");
	return isFirst ? GetStoryLock(info, row->UnLockType1, row->UnLockValue1, row->OpenTime1)
				   : GetStoryLock(info, row->UnLockType2, row->UnLockValue2, row->OpenTime2);
}

void UIEventPopup::ShowStory()
{
	kStoryTitleLabel->SetKey(Format("Event_Story_Name_{0}", _data->EventID));
	kStoryDescLabel->SetKey(Format("Event_Story_Desc_{0}", _data->EventID));
	kStoryFirstLockObj->SetActive(!StoryLock(true).empty());
	kStorySecondLockObj->SetActive(!StoryLock(false).empty());
	const EventStoryRow* row = _data->StoryTableData;
	kStoryFirstReadObj->SetActive(row && ScenarioMgr::Instance().HasReadEventStory(row->StoryID1.Str()));
	kStorySecondReadObj->SetActive(row && ScenarioMgr::Instance().HasReadEventStory(row->StoryID2.Str()));
}

void UIEventPopup::PlayStory(bool isFirst)
{
	// Asked again at the tap, because a part may have opened since the page was drawn.
	if (const std::string lock = StoryLock(isFirst); !lock.empty())
		return ShowToast(lock);
	const EventStoryRow& row = *_data->StoryTableData;
	ScenarioMgr::Instance().ShowEventVisualNovel((isFirst ? row.StoryID1 : row.StoryID2).Str());
}
