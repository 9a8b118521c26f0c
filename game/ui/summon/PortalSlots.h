/// The rows and widgets that the portal screens share.
#pragma once

#include "game/rules/SummonRules.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/slots/UIItemListSlot.h"

/// The gauge that each draw fills a little. Null for a gate without one.
const ItemTbLRow* FindPityGauge(const GameInfo& info, const PortalData& portal);
/// What a full one brings.
std::string DescribePity(const GameInfo& info, const PortalData& portal, const ItemTbLRow& gauge);

/// "30/150", and the gauge as full as that.
void ShowProgress(UIGaugeUnit& gauge, int64_t count, int needed);

/// The summon button for one draw, or for several at once: shows the price, and checks and summons at a tap. Template:
/// Button/Summon.
class UIPortalBtnUnit : public FUnit
{
	FIELDS(UIPortalBtnUnit, kDescLb, kGoodsUnit, kFreeObj)
	OPERATIONS(UIPortalBtnUnit, OnClick_Slot)

public:
	void UpdateSlot(std::shared_ptr<const PortalData> data, int count);

private:
	void OnClick_Slot();
	Task Summon();

	Label* kDescLb = nullptr;
	UIGoodsUnit* kGoodsUnit = nullptr;
	Object* kFreeObj = nullptr; // instead of the price, for the tutorial's gift
	std::shared_ptr<const PortalData> _portalData;
	std::optional<SummonCost> _cost; // as it is shown
	int _count = 0;
};

/// One of the places for the units that the player wants more often. Template: Slot/RateUpUnitSlot.
class UIPortalRateUpSelectUnitSlot : public FSlot
{
	FIELDS(UIPortalRateUpSelectUnitSlot, kEmptyObj, kItemSlot, kRateLabel)
	OPERATIONS(UIPortalRateUpSelectUnitSlot, OnClickSlot)

public:
	/// Null shows an empty place. The rate is per mille, and hidden at 0.
	void SetSlot(const UnitRow* unit, float rate, std::function<void()> callback);

private:
	void OnClickSlot() { Notify(_clickCallback); }

	Object* kEmptyObj = nullptr;
	UIItemListSlot* kItemSlot = nullptr;
	Label* kRateLabel = nullptr;
	std::function<void()> _clickCallback;
};
