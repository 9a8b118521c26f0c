/// Merges items into better ones: the items of one fusion group at the left, the chosen one's recipes at the right.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/common/widgets/CounterButtons.h"
#include "game/ui/slots/UIItemListSlot.h"

// A row of the left list. It only reports a tap; the popup decides what is chosen and redraws the
// mark.
class UIMergeItemListSlot : public FSlot
{
	FIELDS(UIMergeItemListSlot, kTargetItemSlot, kTargetItemCountLabel, kSelSpr)
	OPERATIONS(UIMergeItemListSlot, OnClick_Slot)

public:
	void UpdateSlot(int index, const ItemTbLRow& targetItem, bool isSelect, std::function<void(const ItemTbLRow&)> callback);

private:
	void OnClick_Slot() { Notify(_callBack, *_targetItem); }

	UIItemListSlot* kTargetItemSlot = nullptr;
	Label* kTargetItemCountLabel = nullptr;
	Object* kSelSpr = nullptr;
	// Null until the first UpdateSlot, and dereferenced by a tap. It refers to the caller's row,
	// which must outlive the slot's use of it.
	const ItemTbLRow* _targetItem = nullptr;
	std::function<void(const ItemTbLRow&)> _callBack;
};

/// One recipe with a count to choose. It sends the request itself.
class UIMergeExchangeListSlot : public FSlot
{
	FIELDS(UIMergeExchangeListSlot, kNeedItemSlot, kTargetItemSlot, kSelectCntLabel, kCounter, kExchangeBtn, kGoodsUnit)
	OPERATIONS(UIMergeExchangeListSlot, OnClick_Count, OnClick_MergeBtn)

public:
	void UpdateSlot(const ItemTbLRow& target, const ItemReqListRow& recipe, bool isFromStart);

private:
	// Brings the count back into range and redraws what depends on it. Must follow every change of
	// _selectCnt.
	void RefreshCount();
	// The step may be negative or overshoot, since RefreshCount clamps the sum.
	void OnClick_Count(int step);
	Task OnClick_MergeBtn();

	UIItemListSlot *kNeedItemSlot = nullptr, *kTargetItemSlot = nullptr;
	Label* kSelectCntLabel = nullptr;
	CounterButtons* kCounter = nullptr;
	Button* kExchangeBtn = nullptr;
	UIGoodsUnit* kGoodsUnit = nullptr;
	const ItemTbLRow* _targetItemTable = nullptr;
	const ItemReqListRow* _recipe = nullptr;
	int _selectCnt = 1;
};

// SetData must come before the popup is filled, because Renewal dereferences the chosen item.
class UIItemMergePopup : public FComponent
{
	FIELDS(UIItemMergePopup, kTargetFList, kMergeFList, kEmpty)

public:
	// Keeps the address of the item, not a copy.
	void SetData(const ItemTbLRow& selectItem);

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	void Choose(const ItemTbLRow& item);

	FList *kTargetFList = nullptr, *kMergeFList = nullptr;
	Object* kEmpty = nullptr;
	const ItemTbLRow* _targetItem = nullptr;
	// Indexed by the rows of kTargetFList. Holds at least the item itself if that has no group.
	std::vector<const ItemTbLRow*> _targetItemList;
	// Belongs to _targetItem and is rebuilt by Renewal, sorted by level.
	std::vector<const ItemReqListRow*> _reqItemList;
};
