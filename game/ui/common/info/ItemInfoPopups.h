/// The popups that explain an item, a unit's piece, a currency or a bonus.
#pragma once

#include "game/rules/Places.h"
#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/ui/slots/UIItemListSlot.h"

/// An item or a piece, and where to get it. Over a growth screen it also leads there, and to merging, recruiting or using it.
class UIItemInfoPopup : public FComponent
{
	FIELDS(UIItemInfoPopup, kItemSlot, kViewSpr, kValueLabel, kItemNameLabel, kItemDescLabel, kFList, kNoPlaceObj, kButtonRoot,
		kMergeBtn, kRecruitBtn, kUseItemBtn)
	OPERATIONS(UIItemInfoPopup, OnClick_Merge, OnClick_RecruitBtn, OnClick_UseItem)

public:
	void SetData(eREWARDTYPE type, int rewardIndex);

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	// Null for the other kind, and for a missing row
	const ItemTbLRow* Item() const;
	const PortalFragmentRow* Piece() const;
	const UnitRow* UnitOfPiece() const;

	void OnCallBack_ItemSlot();
	void OnClick_Merge();
	void OnClick_RecruitBtn();
	void OnClick_UseItem();

	UIItemListSlot* kItemSlot = nullptr;
	Label *kValueLabel = nullptr, *kItemNameLabel = nullptr, *kItemDescLabel = nullptr;
	FList* kFList = nullptr;
	Object *kViewSpr = nullptr, *kNoPlaceObj = nullptr, *kButtonRoot = nullptr;
	Object *kMergeBtn = nullptr, *kRecruitBtn = nullptr, *kUseItemBtn = nullptr;
	eREWARDTYPE _rewardType = eREWARDTYPE::NONE;
	int _rewardIndex = 0;
	std::vector<AcquisitionPlace> _acquisitionList;
	bool _leadsToPlaces = false;
	bool _isShowBottomUI = false;
};

/// Goods, tickets, school rewards and account options: an icon and a description.
class UIItemSimpleInfoPopup : public FComponent
{
	FIELDS(UIItemSimpleInfoPopup, kItemSlot, kItemDescLabel)

public:
	/// An `aoValue` above 0 replaces an account option's own value.
	void SetData(eREWARDTYPE type, int rewardIndex, float aoValue);
	void Renewal() override;

private:
	std::string Description() const;

	UIItemListSlot* kItemSlot = nullptr;
	Label* kItemDescLabel = nullptr;
	eREWARDTYPE _rewardType = eREWARDTYPE::NONE;
	int _rewardIndex = 0;
	float _aoValue = 0;
};
