/*
 * Turns an event's reward rows into boxes of BoxPrize and lets the player draw from the current
 * one or leave it. GetBox does the sums for both kinds of box; its caller supplies the stock. The
 * tab and the popup need SetData before Renewal, which refills `_prizes` for a list that was
 * connected to that vector beforehand. Draws and resets are checked here first, then sent to the
 * server, and the stock is read back from the event's data.
 */
#include "game/ui/event/EventBox.h"

#include "game/base/Formats.h"
#include "game/base/Utility.h"
#include "game/requests/ProgressRequests.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Store.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/mission/GoalSlots.h"

bool CheckEventTime(const EventData& event)
{
	const GameInfo& info = GameInfo::Instance();
	// The end time itself still counts as running; the start is not looked at.
	const bool isRunning = event.EndTime >= GetCurrentServerTime(info);
	if (!isRunning)
		ShowTimeOutMessage(info);
	return isRunning;
}

static std::vector<BoxPrize> GetBox(const EventData& event, int step, const std::function<int(const EventRewardRow&)>& stockOf)
{
	std::vector<BoxPrize> prizes;
	float total = 0;
	for (const EventRewardRow* row : event.RewardTableList)
		if (row->RewardStep == step)
		{
			const int stock = stockOf(*row);
			// A prize out of stock stays in the list with weight 0. Weights of 10, 30 and 60 with
			// the last one gone add up to 40 and give 25, 75 and 0 percent.
			total += prizes.emplace_back(BoxPrize{ row, stock, stock > 0 ? static_cast<float>(row->RewardRate) : 0 }).rate;
		}
	for (BoxPrize& prize : prizes)
		prize.rate = Division(prize.rate, total) * 100;
	return prizes;
}

std::vector<BoxPrize> GetCurrentBox(const EventData& event)
{
	return GetBox(event, event.CurrentStep(), [&event](const EventRewardRow& row) {
		// Slots count from 1. Slot 0 turns into a huge index, so like a slot past the end it has
		// no stock.
		const auto place = static_cast<size_t>(row.Slot - 1);
		return place < event.RewardValues.size() ? event.RewardValues[place] : 0;
	});
}

std::vector<BoxPrize> GetFreshBox(const EventData& event, int step) { return GetBox(event, step, &EventRewardRow::RewardCnt); }

bool CanLeaveBox(const EventData& event)
{
	// The first prize with a ResetFlag decides alone, even if others are still in stock.
	for (const BoxPrize& prize : GetCurrentBox(event))
		if (prize.row->ResetFlag > 0)
			return prize.remain < 1;
	return event.GetRemainCount() < 1;
}

void UIEventGachaListSlot::UpdateSlot(int index, const BoxPrize& prize)
{
	const GameInfo& info = GameInfo::Instance();
	const EventRewardRow& row = *prize.row;
	kItemListSlot->UpdateSlot(index, row.RewardType, row.RewardIndex, row.RewardValue);
	kNameLabel->SetText(GetRewardName(info, row.RewardType, row.RewardIndex));
	kRateLabel->SetText(ToPercent(prize.rate));
	kRemainLabel->SetText(GetCurrentMaxString(info, prize.remain, row.RewardCnt, prize.remain < 1));
	kSpecialObj->SetActive(row.ResetFlag > 0);
	kDimSpr->SetActive(prize.remain < 1);
}

static void ConnectPrizes(FList& list, const std::vector<BoxPrize>& prizes)
{
	// The list keeps a reference, so the vector has to outlive it and be refilled in place; a
	// temporary would dangle.
	list.Connect([&prizes] { return prizes.size(); },
		[&prizes](UIEventGachaListSlot& slot, int index) { slot.UpdateSlot(index, prizes[static_cast<size_t>(index)]); });
}

// The tab ------------------------------------------------------------------------------------------------------------

void EventBoxTab::Connect() { ConnectPrizes(*kGachaFList, _prizes); }

void EventBoxTab::SetData(EventRef event)
{
	_data = std::move(event);
	_curCnt = 1;
}

FList& EventBoxTab::Renewal()
{
	_prizes = GetCurrentBox(*_data);
	int full = 0;
	for (const BoxPrize& prize : _prizes)
		full += prize.row->RewardCnt;
	kGachaCounterLabel->SetText(Text("Event_Gacha_Progress", _data->ResetCount, _data->GetRemainCount(), full));
	kGachaSkipOnObj->SetActive(CanLeaveBox(*_data));
	kGachaSkipOffObj->SetActive(!CanLeaveBox(*_data));
	RefreshGachaCount();
	return *kGachaFList;
}

void EventBoxTab::RefreshGachaCount()
{
	const GameInfo& info = GameInfo::Instance();
	const int itemId = _data->TableData->EvtItemID;
	// The smallest limit wins: with 100 allowed, 37 left and 12 items held it is 12. With no items
	// it is 0, yet the count stays at 1, so the button and the price still show one draw.
	const auto most = static_cast<int>(
		std::min<int64_t>({ info.GameConfig.MaxSelCnt, _data->GetRemainCount(), GetHaveCount(info, eREWARDTYPE::ITEM, itemId) }));
	_curCnt = std::clamp(_curCnt, 1, std::max(most, 1));
	kMultiCurCntLabel->SetText(ToCount(_curCnt));
	kCounter->SetRange(_curCnt, most);
	kGachaBtn->FindChild("Label")->Find<Label>()->SetText(Text("Event_Gacha_Btn", _curCnt));
	kPriceUnit->UpdateSlot(eREWARDTYPE::ITEM, itemId, _curCnt);
}

void EventBoxTab::OnClick_Count(int step)
{
	// The sum may leave the range, as RefreshGachaCount clamps it: 5 plus 10 with at most 12 gives
	// 12.
	_curCnt += step;
	RefreshGachaCount();
}

void EventBoxTab::OnClick_Gacha()
{
	const GameInfo& info = GameInfo::Instance();
	// A second tap during a draw is dropped, so that requests don't overlap.
	if (_drawing.IsRunning() || !CheckEventTime(*_data))
		return;
	if (_data->GetRemainCount() < 1)
		ShowToast(Text("OnAck_EventGacha_GachaError"));
	else if (IsCheckItem(info, _data->TableData->EvtItemID, _curCnt, true))
		_drawing.Start(Draw());
}

Task EventBoxTab::Draw()
{
	// By the stock, for a common prize may be of the same kind as the special one.
	const auto specialsLeft = [this] {
		int left = 0;
		for (const BoxPrize& prize : GetCurrentBox(*_data))
			left += prize.row->ResetFlag != 0 ? prize.remain : 0;
		return left;
	};
	// Read before the request, to be compared with the stock after the reply: 1 before and 0 after
	// means that a special prize came out.
	const int before = specialsLeft();
	const Reply reply = co_await Send_ReqEventRwdTake(_data->EventID, _curCnt);
	if (!reply)
		co_return;
	const std::string line = specialsLeft() < before ? "OnAck_EventGachaStop" : "";
	co_await PlayBoxOpening();
	co_await ShowClaimedRewards(line);
}

void EventBoxTab::OnClick_Next()
{
	if (!CheckEventTime(*_data))
		return;
	if (!CanLeaveBox(*_data))
		return ShowToast(Text("OnAck_EventGacha_ChangeError"));
	// The popup may answer after the tab is gone, so the tab is held by a Ref and tested.
	const auto next = [tab = Ref<EventBoxTab>(this)] {
		if (tab)
			tab->StartTask(tab->OnCallBack_NextStep());
	};
	if (_data->GetRemainCount() < 1)
		return next();
	FManager::Instance().ShowUI<UIMessagePopup>([next](UIMessagePopup& popup) {
		popup.SetData(Text("NoticeTitle"), Text("Event_Gacha_ChangeDesc"));
		popup.SetLossButton(Text("Event_Gacha_ProgressChange"), Text("Cancel"), next);
	});
}

Task EventBoxTab::OnCallBack_NextStep() { co_await Send_ReqEventRwdReset(_data->EventID); }

void EventBoxTab::OnClick_GachaRewardList()
{
	FManager::Instance().ShowUI<UIEventGachaRewardListPopup>(
		[event = _data](UIEventGachaRewardListPopup& popup) { popup.SetData(event); });
}

// All boxes ----------------------------------------------------------------------------------------------------------

void UIEventGachaRewardListPopup::OnAwake() { ConnectPrizes(*kGachaFList, _prizes); }

void UIEventGachaRewardListPopup::SetData(EventRef event)
{
	_data = std::move(event);
	_step = _data->CurrentStep();
}

void UIEventGachaRewardListPopup::Renewal()
{
	// OnClick_Turn adds its step unchecked; the limits are kept here. A MaxStep of 0 still gives
	// box 1.
	_step = std::clamp(_step, 1, std::max(_data->MaxStep, 1));
	_prizes = GetFreshBox(*_data, _step);
	kPrevBtn->SetEnabled(_step > 1);
	kNextBtn->SetEnabled(_step < _data->MaxStep);
	kGachaCounterLabel->SetText(Text("Event_Gacha_RewardListDesc", _step));
	Refresh(*kGachaFList);
}

void UIEventGachaRewardListPopup::OnClick_Turn(int step)
{
	_step += step;
	RenewalFromStart();
}
