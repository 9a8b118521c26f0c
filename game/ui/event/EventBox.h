/// An event's box gacha: a series of boxes with a fixed stock of prizes, which the server keeps.
#pragma once

#include "game/state/AchieveData.h"
#include "game/ui/shop/BuyPopups.h"

using EventRef = std::shared_ptr<const EventData>;

/// False, with the notice, once the event is over.
bool CheckEventTime(const EventData& event);

/// One prize of a box, with what is left of it and its chance in percent.
struct BoxPrize
{
	const EventRewardRow* row;
	int remain;
	float rate;
};
/// The current box. Only prizes in stock have a chance.
std::vector<BoxPrize> GetCurrentBox(const EventData& event);
/// Any box, counted from 1, before its first draw.
std::vector<BoxPrize> GetFreshBox(const EventData& event, int step);
/// Once its special prize is drawn; a box without one must be empty.
bool CanLeaveBox(const EventData& event);

class UIEventGachaListSlot : public FSlot
{
	FIELDS(UIEventGachaListSlot, kItemListSlot, kNameLabel, kRemainLabel, kRateLabel, kSpecialObj, kDimSpr)

public:
	void UpdateSlot(int index, const BoxPrize& prize);

private:
	UIItemListSlot* kItemListSlot = nullptr;
	Label *kNameLabel = nullptr, *kRemainLabel = nullptr, *kRateLabel = nullptr;
	Object *kSpecialObj = nullptr, *kDimSpr = nullptr;
};

/// The event hub's first tab.
class EventBoxTab : public FUnit
{
	FIELDS(EventBoxTab, kGachaCounterLabel, kGachaSkipOffObj, kGachaSkipOnObj, kGachaFList, kCounter, kMultiCurCntLabel,
		kGachaBtn, kPriceUnit)
	OPERATIONS(EventBoxTab, OnClick_Count, OnClick_Gacha, OnClick_Next, OnClick_GachaRewardList)

public:
	void Connect();
	void SetData(EventRef event);
	/// Gives its list, for the hub to redraw.
	FList& Renewal();

private:
	void RefreshGachaCount();
	void OnClick_Count(int step);
	void OnClick_Gacha();
	Task Draw();
	void OnClick_Next();
	Task OnCallBack_NextStep();
	void OnClick_GachaRewardList();

	Label *kGachaCounterLabel = nullptr, *kMultiCurCntLabel = nullptr;
	Object *kGachaSkipOffObj = nullptr, *kGachaSkipOnObj = nullptr, *kGachaBtn = nullptr;
	FList* kGachaFList = nullptr;
	CounterButtons* kCounter = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;

	EventRef _data;
	std::vector<BoxPrize> _prizes;
	int _curCnt = 1;
	TaskSlot _drawing;
};

/// Pages through all boxes.
class UIEventGachaRewardListPopup : public FComponent
{
	FIELDS(UIEventGachaRewardListPopup, kPrevBtn, kNextBtn, kGachaCounterLabel, kGachaFList)
	OPERATIONS(UIEventGachaRewardListPopup, OnClick_Turn)

public:
	void SetData(EventRef event);
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	void OnClick_Turn(int step);

	Button *kPrevBtn = nullptr, *kNextBtn = nullptr;
	Label* kGachaCounterLabel = nullptr;
	FList* kGachaFList = nullptr;
	EventRef _data;
	int _step = 1;
	std::vector<BoxPrize> _prizes;
};
