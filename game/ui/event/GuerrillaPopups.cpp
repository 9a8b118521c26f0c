/*
 * Fills one popup with campaigns and timed missions on two tabs, and another with a login
 * calendar. Renewal of the first rebuilds both lists, shows the one of `_tabType` and starts
 * TimerTask, which updates the campaign rows every second. The calendar needs SetData before
 * Renewal, and Renewal before PlayStampAnimation, since it finds the cell to stamp. Its CloseUI
 * does nothing until the stamp is done.
 */
#include "game/ui/event/GuerrillaPopups.h"

#include "game/base/Application.h"
#include "game/requests/LobbyChecks.h"
#include "game/rules/Notices.h"
#include "game/rules/Pictures.h"
#include "game/rules/TimeTexts.h"
#include "game/services/ResourceMgr.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/bonus/EventSlots.h"
#include "game/ui/shop/Products.h"

std::vector<const GuerrillaCampRow*> GetListedCampaigns(const GameInfo& info)
{
	constexpr int kFarthestDays = 999;
	const DateTime now = GetCurrentServerTime(info);
	return info.GameTable->FindAllGuerrillaCamp([&](const GuerrillaCampRow& row) {
		const CheckTimeRow* period = info.GameTable->FindCheckTime(row.CkTimeID);
		// A running campaign has a negative distance to its start and passes; one that starts in
		// 30 days is listed too, one in 1200 days is not. Rows without a period are dropped.
		return period && (ParseTableTime(period->StartTime, true) - now).Days() <= kFarthestDays &&
			ParseTableTime(period->EndTime, false) >= now;
	});
}

std::vector<HotTimeData> GetOpenHotTimeMissions(const GameInfo& info)
{
	std::vector<HotTimeData> open;
	// Each group gives at most one mission, the first in list order that fits. At step 2, enabled
	// slots 1, 2 and 3 in that order leave slot 2.
	for (const HotTimeData& mission : info.ServerData.HotTimeList)
		if (mission.IsEnable(GetCurrentServerTime(info)) && mission.SlotIdx >= info.GetAchieveStepData(mission.GroupID).Step &&
			std::ranges::count(open, mission.GroupID, &HotTimeData::GroupID) == 0)
			open.push_back(mission);
	return open;
}

void UIGuerrillaEventPopup::OnAwake()
{
	kMainTab->EventCallBack = [this](int index, SelectEvent cause) {
		// The tab is stored for changes from code too, but only a tap renews the popup. A tap on
		// the present tab is refused.
		const bool isChange = std::exchange(_tabType, static_cast<eTabType>(index)) != static_cast<eTabType>(index);
		if (cause == SelectEvent::Click && isChange)
			RenewalFromStart();
		return cause != SelectEvent::Click || isChange;
	};
	kCampaignFList->Connect([this] { return _campsList.size(); },
		[this](UIGuerrillaCampaignListSlot& slot, int index) { slot.UpdateSlot(*_campsList[static_cast<size_t>(index)]); });
	kMissionFList->Connect([this] { return _hotTimeList.size(); },
		[this](UIHotTimeMissionListSlot& slot, int index) { slot.UpdateSlot(_hotTimeList[static_cast<size_t>(index)]); });
}

Task UIGuerrillaEventPopup::WaitShowCheck() { co_await ServerHotTimeMissionCheck(); }

void UIGuerrillaEventPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIGuerrillaEventPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const bool isCampaign = _tabType == eTabType::Campaign;
	_campsList = GetListedCampaigns(info);
	_hotTimeList = GetOpenHotTimeMissions(info);
	SetActive(kCampaignFList, isCampaign);
	SetActive(kMissionFList, !isCampaign);
	FList& list = isCampaign ? *kCampaignFList : *kMissionFList;
	Refresh(list);
	const char* none = isCampaign ? "Popup_GuerrillaEvent_NoneCamp" : "Popup_GuerrillaEvent_NoneMission";
	ShowChip(kNoneLabel, list.TotalItemCount() == 0 ? Text(none) : "");
	const HotTimeNotice notice = IsShowHotTimeNotice(info);
	kHotTimeNoticeObj->SetActive(notice.isActive);
	kMissionNoticeObj->SetActive(notice.isClaimable);
	_timer.Start(TimerTask());
}

Task UIGuerrillaEventPopup::TimerTask()
{
	for (;;)
	{
		co_await RealSeconds(1);
		for (int i = 0; i < kCampaignFList->TotalItemCount(); i++)
			if (const Object* row = kCampaignFList->FindRow(i))
				row->Find<UIGuerrillaCampaignListSlot>()->RefreshTimer();
	}
}

// The calendar -------------------------------------------------------------------------------------------------------

void UIGuerrillaLoginPopup::SetData(const GuerrillaLoginData& data, bool isShowStamp, std::function<void()> onClose)
{
	// A stamp still under way would otherwise set `_isEndStampAnim` in the middle of the new
	// calendar.
	_stamping.Cancel();
	_tableData = data.TableData;
	_callBack = std::move(onClose);
	_isEndStampAnim = !isShowStamp;
	_loginBonusDataList = GameInfo::Instance().GameTable->FindAllRandom(_tableData->RewardGroup);
	// With 7 rewards and 3 days to come, today is day 4.
	_loginBonusCnt = static_cast<int>(_loginBonusDataList.size()) - data.GroupCnt; // the server counts the days to come
}

void UIGuerrillaLoginPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const std::string name = Format("GuerrillaLogin_{0}", _tableData->ID);
	const TexturePtr titled =
		ResourceMgr::Instance().LoadAsset<Texture>(GetLoginRewardTexture(info, name, true), Application::Instance().ResType());
	// Without a titled picture the plain one is used, and the label gives the name instead.
	kBGTex->SetTexture(titled ? titled : LoadTexture(GetLoginRewardTexture(info, name, false)));
	SetLabel_IsNullOrEmpty(kTitleLabel.Get(), titled ? "" : name);
	ShowChip(kRemainLabel, GetRemainTime_TableID(info, _tableData->CkTimeID));
	kLoginCaptionObj->SetActive(_tableData->LoginType == eGuerrillaLoginType::Reward);

	// The loop below sets it only if a cell matches, so the cell of an earlier calendar must not
	// stay.
	_today = nullptr;
	const int days = static_cast<int>(_loginBonusDataList.size());
	for (DayUI* layout : kDayList)
	{
		layout->SetActive(layout->DayType == _tableData->UIType);
		if (layout->DayType != _tableData->UIType)
			continue;
		GrowRows(layout->kLoginBonusSlotList, static_cast<size_t>(std::min(days, layout->DayType)),
			[&](UIGuerrillaLoginSlot& cell, size_t i) {
				const RandomRow& reward = *_loginBonusDataList[i];
				// Value counts down to the last day: of 7 days, Value 7 is day 1 and Value 1 is
				// day 7.
				cell.UpdateSlot(_isEndStampAnim, reward, days - reward.Value + 1, _loginBonusCnt);
				if (cell.LoginDay == _loginBonusCnt)
					_today = cell;
			});
		layout->Owner().Find<Grid>()->Reposition();
	}
}

Task UIGuerrillaLoginPopup::PlayStampAnimation()
{
	if (!_isEndStampAnim && _today)
	{
		_today->ShowStamp();
		co_await Seconds(1);
	}
	_isEndStampAnim = true;
}

void UIGuerrillaLoginPopup::CloseUI()
{
	if (!_isEndStampAnim)
		return;
	// The callback takes the place of closing and is emptied before it runs, so a CloseUI from
	// within it goes on to the base class.
	if (_callBack)
		Notify(std::exchange(_callBack, {}));
	else
		FComponent::CloseUI();
}
