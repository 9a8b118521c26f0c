/// One tab of a list of tabs: shop, market, missions, inventory. Template: Slot/TabListSlot, 240 x 64.
#pragma once

#include "engine/widget/Label.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"
#include "game/ui/slots/HoldableSlot.h"

#include <span>

struct AchieveRow;

class UITabListSlot : public FSlot
{
	FIELDS(UITabListSlot, kUnSelect, kUnSelectLabel, kUnSelectAddLabel, kSelect, kSelectLabel, kSelectAddLabel, kNoticeSpr,
		kTimeLimitSpr, kCampaignUnit)
	OPERATIONS(UITabListSlot, OnClick_Slot)

public:
	using OnClickSlotCallBack = std::function<void(UITabListSlot&)>;

	int Index = 0;
	int MainType = 0;
	int SubType = 0;

	void Init() { Index = MainType = SubType = 0; }
	/// A tab with any name. Every fill clears the marks.
	void UpdateSlot(int mainType, int subType, std::string_view name, bool isSelect, OnClickSlotCallBack callback);
	void UpdateSlot_Store(int mainType, int subType, bool isSelect, OnClickSlotCallBack callback);
	/// `playingMission` adds how many of the rows have been rewarded.
	void UpdateSlot_Achieve(
		int mainType, std::span<const AchieveRow* const> rows, bool isSelect, bool playingMission, OnClickSlotCallBack callback);
	void UpdateSlot_Inventory(int mainType, bool isSelect, OnClickSlotCallBack callback);

	void SetNotice(bool isOn) { kNoticeSpr->SetActive(isOn); }
	void SetTimeLimit(bool isOn) { kTimeLimitSpr->SetActive(isOn); }
	void SetCampaign(int type, int condi) { kCampaignUnit->SetUnit(type, condi); }

private:
	void OnClick_Slot() { Notify(_callBack, *this); }

	Object *kUnSelect = nullptr, *kSelect = nullptr, *kNoticeSpr = nullptr, *kTimeLimitSpr = nullptr;
	Label *kUnSelectLabel = nullptr, *kSelectLabel = nullptr;
	Optional<Label> kUnSelectAddLabel, kSelectAddLabel;
	UIGuerrillaCampaignUnit* kCampaignUnit = nullptr;
	OnClickSlotCallBack _callBack;
};
