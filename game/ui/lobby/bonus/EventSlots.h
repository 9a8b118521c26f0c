/// Rows of the limited-time event screen: a campaign's bonus, and a hot-time mission.
#pragma once

#include "game/state/ServerData.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"
#include "game/ui/slots/UIItemListSlot.h"

struct GuerrillaCampRow;

/// Template: Slot/GuerrillaCampaignListSlot.
class UIGuerrillaCampaignListSlot : public FSlot
{
	FIELDS(UIGuerrillaCampaignListSlot, kCampaignUnit, kDescLabel, kStartLabel, kEndLabel)

public:
	void UpdateSlot(const GuerrillaCampRow& campaign);
	/// The owner calls it every second.
	void RefreshTimer();

private:
	void ShowPeriod(std::string_view start, std::string_view end, const Color& color);

	UIGuerrillaCampaignUnit* kCampaignUnit = nullptr;
	Label *kDescLabel = nullptr, *kStartLabel = nullptr, *kEndLabel = nullptr;
	DateTime _startTime, _endTime;
};

/// Claims its own reward. Template: Slot/HotTimeMissionListSlot.
class UIHotTimeMissionListSlot : public FSlot
{
	FIELDS(UIHotTimeMissionListSlot, kDescLabel, kGaugeUnit, kItemSlot, kRemainTimeLabel, kGetBtn, kReceivableObj)
	OPERATIONS(UIHotTimeMissionListSlot, OnClick_Get)

public:
	void UpdateSlot(const HotTimeData& mission);

private:
	Task OnClick_Get();

	Label *kDescLabel = nullptr, *kRemainTimeLabel = nullptr;
	UIGaugeUnit* kGaugeUnit = nullptr;
	UIItemListSlot* kItemSlot = nullptr;
	Button* kGetBtn = nullptr;
	Object* kReceivableObj = nullptr;
	HotTimeData _data;
};
