/// Sells storage for units or artifacts: the player climbs rungs of a price ladder, and pays in one of two currencies.
#pragma once

#include "game/screens/Screen.h"
#include "game/ui/common/widgets/PriceUnits.h"

/// Opens the popup, or says that this storage cannot grow any further.
void OfferMoreSlots(eSlotType type);

class UISlotBuyPopup : public FComponent
{
	FIELDS(UISlotBuyPopup, kDescLabel, kIconSpr, kHaveCntLabel, kSelectCntLabel, kCostUnit_1, kCostUnit_2, kMinusBtn, kPlusBtn)
	OPERATIONS(UISlotBuyPopup, OnClick_Count, OnClick_CostBtn)

public:
	void SetData(eSlotType type) { _slotType = type; }
	void InitComponent() override;
	void Renewal() override;

private:
	bool IsForUnits() const { return _slotType != eSlotType::ARTIFACT; }
	void OnClick_Count(int step);
	void OnClick_CostBtn(int priceIndex);
	Task Buy(int size, int priceIndex);

	Label *kDescLabel = nullptr, *kHaveCntLabel = nullptr, *kSelectCntLabel = nullptr;
	Sprite* kIconSpr = nullptr;
	UIPriceUnit *kCostUnit_1 = nullptr, *kCostUnit_2 = nullptr;
	Button *kMinusBtn = nullptr, *kPlusBtn = nullptr;

	eSlotType _slotType = eSlotType::UNIT;
	int _groupID = 0;
	int _curCount = 0;
	std::vector<const SelectCostRow*> _rungs;
	int _selectCount = 1;
};
