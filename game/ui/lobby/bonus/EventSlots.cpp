/*
 * Fills the rows of two lists. The campaign row parses its period once in UpdateSlot, so
 * RefreshTimer can be called again at will to renew texts and colour against the server's clock.
 * The mission row keeps a copy of its mission, and OnClick_Get claims with that copy after
 * checking time and limit.
 */
#include "game/ui/lobby/bonus/EventSlots.h"

#include "game/requests/ProgressRequests.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Achievements.h"
#include "game/rules/Goods.h"
#include "game/rules/Pictures.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/CommonUIManager.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"

#include <cstring>

void UIGuerrillaCampaignListSlot::UpdateSlot(const GuerrillaCampRow& campaign)
{
	const GameInfo& info = GameInfo::Instance();
	const AccountOptionRow* option = info.GameTable->FindAccountOption(campaign.AOTID);
	// Without an option row the icon is hidden and the description stays blank.
	kCampaignUnit->SetActive(option != nullptr);
	if (option)
		kCampaignUnit->SetGuerrillaCampaignSpriteName(static_cast<int>(EnumFromName<eAccountOptionType>(option->Type)));
	kDescLabel->SetText(option ? GetAccountOptionDesc(info, *option, campaign.AOValue) : "");
	const CheckTimeRow* period = info.GameTable->FindCheckTime(campaign.CkTimeID);
	_startTime = period ? ParseTableTime(period->StartTime, true) : DateTime();
	_endTime = period ? ParseTableTime(period->EndTime, false) : DateTime();
	RefreshTimer();
}

void UIGuerrillaCampaignListSlot::RefreshTimer()
{
	using enum eTimeFormatStyle;
	const GameInfo& info = GameInfo::Instance();
	const DateTime now = GetCurrentServerTime(info);
	// Both comparisons are strict, so the very first and the very last moment of the period count
	// as in progress.
	if (now > _endTime)
		ShowPeriod(Text("Popup_GuerrillaEvent_CampEnded"), Text("Popup_GuerrillaEvent_CampEnded"), GetHexColor("FF0000"));
	else if (now < _startTime)
		ShowPeriod(GetRemainTime(info, MaxMinute, _startTime, true),
			TimeStringFormat(info, MaxSeconds, _endTime - _startTime + TimeSpan::FromSeconds(1)), GetHexColor("FFFFFF"));
	else
	{
		const std::string left = GetRemainTime(info, MaxSeconds, _endTime, true);
		ShowPeriod(Text("Popup_GuerrillaEvent_CampInProgress"), left.empty() ? Text("Popup_GuerrillaEvent_CampNoEnd") : left,
			GetHexColor("05D0DE"));
	}
}

void UIGuerrillaCampaignListSlot::ShowPeriod(std::string_view start, std::string_view end, const Color& color)
{
	kStartLabel->SetText(start);
	kEndLabel->SetText(end);
	kStartLabel->SetColor(color);
	kEndLabel->SetColor(color);
}

/// A text of its own, or that of the missions that count the same deed: a server may ask for any.
static std::string DescKey(const GameInfo& info, const CheckActionRow& action)
{
	// Tried in order: the text for this type and index, then the description of the first
	// achievement found with the same action, then a key made from the type by swapping its first
	// three letters, so that AchStage would become AchieveStage.
	const std::string own = Format("{0}_{1}_Desc", action.CAType.View(), action.CAIndex);
	if (!info.Texts.GetText_Label(own).empty())
		return own;
	const AchieveRow* alike = info.GameTable->FindAchieve([&](const AchieveRow& row) { return row.CkActionID == action.ID; });
	return std::string(alike ? alike->Desc.View() : std::string(action.CAType.View()).replace(0, std::strlen("Ach"), "Achieve"));
}

void UIHotTimeMissionListSlot::UpdateSlot(const HotTimeData& mission)
{
	const GameInfo& info = GameInfo::Instance();
	_data = mission;
	const CheckActionRow* action = info.GameTable->FindCheckAction(mission.CkActionID);
	kDescLabel->SetText(action ? Text(DescKey(info, *action), mission.ClearValue, action->CAIndex) : std::string());
	// Never negative, because clamp needs its upper bound at or above the lower one.
	const int goal = std::max(mission.ClearValue, 0);
	// Progress beyond the goal is cut: 12 of 10 is shown as 10 of 10 with a full gauge.
	const int done =
		std::clamp(GetAchieveCurrentValue(info, mission.GroupID, mission.CkActionID, goal, mission.SlotIdx, true), 0, goal);
	// A goal of 0 leaves the gauge empty instead of dividing by zero, although the mission then
	// counts as done.
	kGaugeUnit->InitGaugeUnit(
		goal > 0 ? static_cast<float>(done) / static_cast<float>(goal) : 0, Text("Common_Count", done, goal));
	kItemSlot->UpdateSlot(0, mission.RewardType, mission.RewardIndex, mission.RewardValue);
	kRemainTimeLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxMinute, mission.EndTime, true));
	kGetBtn->SetEnabled(done >= goal);
	kReceivableObj->SetActive(done >= goal);
}

Task UIHotTimeMissionListSlot::OnClick_Get()
{
	const GameInfo& info = GameInfo::Instance();
	// Checked at the tap, since the mission may have run out while the row was on screen. This and
	// the limit check come before the request, so a refusal sends nothing.
	if (!_data.IsEnable(GetCurrentServerTime(info)))
		co_return ShowTimeOutMessage(info);
	if (!IsCheckLimit(info, _data.RewardType, _data.RewardIndex, _data.RewardValue, true))
		co_return;
	// Held in a local, so it lasts over the wait for the reply and is let go on either way out.
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Request claim = Send_ReqHotTimeRwdTake({ _data });
	const Reply reply = co_await claim;
	// After a failed reply no reward popup is shown.
	if (!reply)
		co_return;
	FManager::Instance().ShowUI<UIRewardGetPopup>();
}
