/*
 * Fills one tab with its name, selected state and callback. The shop, mission and inventory fills
 * only build a text key from the tab's numbers and pass it to UpdateSlot, which also hides the
 * marks. Marks and extra labels must therefore be set afterwards.
 */
#include "game/ui/slots/UITabListSlot.h"

#include "game/state/AchieveData.h"
#include "game/ui/common/widgets/Fill.h"

void UITabListSlot::UpdateSlot(int mainType, int subType, std::string_view name, bool isSelect, OnClickSlotCallBack callback)
{
	// Each fill resets Index, so an owner that uses it must set it after the fill.
	Index = 0;
	MainType = mainType;
	SubType = subType;
	_callBack = std::move(callback);
	// Both looks get the name, since only one of the two is visible at a time.
	kSelectLabel->SetText(name);
	kUnSelectLabel->SetText(name);
	kSelect->SetActive(isSelect);
	kUnSelect->SetActive(!isSelect);
	Hide(kSelectAddLabel.Get(), kUnSelectAddLabel.Get(), kNoticeSpr, kTimeLimitSpr, kCampaignUnit);
}

void UITabListSlot::UpdateSlot_Store(int mainType, int subType, bool isSelect, OnClickSlotCallBack callback)
{
	UpdateSlot(mainType, subType, Text(Format("Store_Name_{0}_{1}", mainType, subType)), isSelect, std::move(callback));
}

void UITabListSlot::UpdateSlot_Achieve(
	int mainType, std::span<const AchieveRow* const> rows, bool isSelect, bool playingMission, OnClickSlotCallBack callback)
{
	// The first row speaks for the whole tab; without rows the sub type is 0.
	const int subType = rows.empty() ? 0 : rows.front()->SubType;
	UpdateSlot(mainType, subType, Text(Format("Ach_Name_{0}_{1}", mainType, subType)), isSelect, std::move(callback));
	if (!playingMission)
		return;
	const auto rewarded = std::ranges::count_if(rows, [](const AchieveRow* row) {
		return AchieveClearData(GameInfo::Instance(), *row).Status == AchieveClearData::eStatus::GetReward;
	});
	// Both looks get the tally, after UpdateSlot has hidden these labels. With 2 of 5 rows in the
	// GetReward state, the text receives 2 and 5.
	for (Label* label : { kSelectAddLabel.Get(), kUnSelectAddLabel.Get() })
		ShowText(label, Text("Mission_Done", rewarded, std::ssize(rows)));
}

void UITabListSlot::UpdateSlot_Inventory(int mainType, bool isSelect, OnClickSlotCallBack callback)
{
	UpdateSlot(mainType, 0, Text(Format("InventoryTabName_{0}", mainType)), isSelect, std::move(callback));
}
