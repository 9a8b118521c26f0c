/// The forge for units' exclusive weapons: those not owned yet, by the owner's disposition and attribute.
#pragma once

#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/common/skills/UISkillInfoUnit.h"
#include "game/ui/slots/UIItemListSlot.h"

/// The rarest and newest first. The attribute NONE takes all.
std::vector<const UnitWeaponRow*> GetForgeWeaponList(
	const GameInfo& info, eUnitDispositionType disposition, eUnitAttributeType attribute, const FilterData& filter);

/// A craftable weapon and its owner. Template: Slot/WeaponForgeListSlot, 384 x 112.
class UIWeaponForgeListSlot : public FSlot
{
	// FIELDS and OPERATIONS name these members as they are spelled here, so a renamed member has
	// to be changed in the macro as well.
	FIELDS(UIWeaponForgeListSlot, kWeaponNameLabel, kWeaponTexture, kWeaponFrameSpr, kUnitTexture, kUnitNameLabel, kUnitAttriSpr,
		kSelectObj)
	OPERATIONS(UIWeaponForgeListSlot, OnClickBtn)

public:
	// The index given here is stored with the callback and handed back to it on a tap, so it
	// should be the row's place in the list that the callback reads.
	void UpdateSlot(int index, const UnitWeaponRow& weapon, bool isSelect, std::function<void(int index)> callback);

private:
	void OnClickBtn() { Notify(_callback, _index); }

	Label *kWeaponNameLabel = nullptr, *kUnitNameLabel = nullptr;
	Picture *kWeaponTexture = nullptr, *kUnitTexture = nullptr;
	Sprite *kWeaponFrameSpr = nullptr, *kUnitAttriSpr = nullptr;
	Object* kSelectObj = nullptr;
	int _index = 0;
	std::function<void(int)> _callback;
};

class UIWeaponForgePopup : public FComponent
{
	FIELDS(UIWeaponForgePopup, kDispTab, kAttriTab, kFilterToggle, kWeaponFList, kNoWeaponObj, kWeaponRoot, kRareSpr, kRareLabel,
		kWeaponInfoUnit, kMaterialGrid, kFragmentSlot, kItemSlotList, kCostUnit, kCreateEffectList)
	OPERATIONS(UIWeaponForgePopup, OnClick_CreateBtn)

public:
	/// Opens at that weapon's tabs, with it selected.
	void SetData(int weaponID);

	// Opened without data, the popup takes the same path as with a weapon, only with id 0.
	void InitData() override { SetData(0); }
	void InitComponent() override;
	void Renewal() override;
	// True for as long as the task held in _creation runs.
	bool IsRevealing() const override { return _creation.IsRunning(); }

private:
	void OnAwake() override;
	bool ChangeTab(bool isOther, std::string_view clip);
	void OnCallBack_WeaponForgeListSlot(int index);
	void OpenFilter();
	void SetWeaponInfo();
	void OnClick_CreateBtn();
	// The row comes in as a parameter, so the coroutine keeps working on the weapon it was started
	// with even if the selection changes while it is suspended.
	Task Create(const UnitWeaponRow* weapon);
	Task ShowCreateEffect(eRarityType rarity);
	void HideEffect();

	FTab *kDispTab = nullptr, *kAttriTab = nullptr;
	FToggle* kFilterToggle = nullptr;
	FList* kWeaponFList = nullptr;
	Object *kNoWeaponObj = nullptr, *kWeaponRoot = nullptr;
	Sprite* kRareSpr = nullptr;
	Label* kRareLabel = nullptr;
	UIWeaponInfoUnit* kWeaponInfoUnit = nullptr;
	Grid* kMaterialGrid = nullptr;
	UIItemListSlot* kFragmentSlot = nullptr;
	std::vector<UIItemListSlot*> kItemSlotList;
	UIGoodsUnit* kCostUnit = nullptr;
	std::vector<Object*> kCreateEffectList; // by rarity

	// Pointers to table rows that the popup does not own, of the same type as GetForgeWeaponList
	// returns.
	std::vector<const UnitWeaponRow*> _weaponDataList;
	// A position and not an id: it has a meaning only for the present contents of _weaponDataList.
	int _selIndex = 0;
	int _firstShowWeaponID = 0;
	bool _isRefreshScroll = false;
	eUnitDispositionType _selectDispType = eUnitDispositionType::Mon;
	// NONE takes all attributes, so the first list is narrowed by disposition alone.
	eUnitAttributeType _selectAttriType = eUnitAttributeType::NONE;
	TaskSlot _creation;
};
