/// The book's lists of units and of weapons, with a tab for each weekday and a filter.
#pragma once

#include "game/screens/Screen.h"
#include "game/ui/common/SeenMarks.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/slots/UIItemListSlot.h"

class UIBookUnitListSlot : public FSlot
{
	FIELDS(UIBookUnitListSlot, kUnitSlot, kUnitNameLabel, kNumberLabel, kUnitClassSprite, kLockObj, kNewObj, kRewardNoticeObj,
		kLvMaxObj, kLvMaxClassSpr)

public:
	void UpdateSlot(const UnitRow& unit, std::function<void()> callback);

private:
	UIItemListSlot* kUnitSlot = nullptr;
	Label *kUnitNameLabel = nullptr, *kNumberLabel = nullptr;
	Sprite *kUnitClassSprite = nullptr, *kLvMaxClassSpr = nullptr;
	Object *kLockObj = nullptr, *kNewObj = nullptr, *kRewardNoticeObj = nullptr, *kLvMaxObj = nullptr;
};

class UIBookWeaponListSlot : public FSlot
{
	FIELDS(UIBookWeaponListSlot, kWeaponSlot, kWeaponNameLabel, kNumberLabel, kLockObj, kNewObj)

public:
	void UpdateSlot(const UnitWeaponRow& weapon, std::function<void()> callback);

private:
	UIItemListSlot* kWeaponSlot = nullptr;
	Label *kWeaponNameLabel = nullptr, *kNumberLabel = nullptr;
	Object *kLockObj = nullptr, *kNewObj = nullptr;
};

/// What the two lists share. Template: Layout/BookList.
class BookListPopup : public FComponent
{
	FIELDS(BookListPopup, kDispositionTab, kFilterToggle, kBookFList, kEmptyObj)

public:
	void InitComponent() override;
	void ReEnable() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	struct Kind
	{
		eREWARDTYPE type;
		UISortFilterPopup::eType filterType;
		FilterData& filter;
		std::vector<int64_t>& newMarks; // last until the player has seen them and leaves the list, or opens a page
	};

	virtual Kind GetKind() const = 0;
	/// Returns the ids of the rows.
	virtual std::vector<int> BuildList(eUnitDispositionType disposition) = 0;
	/// Whether the list has it, if no filter hides it.
	virtual bool IsReleased(int id) const = 0;

	void OnAwake() override;
	void OnFrame() override;
	void OnDeactivated() override;

	FList* kBookFList = nullptr;

private:
	void ClearNewMarks();
	void OpenFilter();

	FTab* kDispositionTab = nullptr;
	FToggle* kFilterToggle = nullptr;
	Object* kEmptyObj = nullptr;

	int _selectDispTab = 0;
	std::vector<int> _ids; // of the rows
	SeenMarks _seen;
};

class UIBookUnitPopup : public BookListPopup
{
	COMPONENT(UIBookUnitPopup)
	OPERATIONS(UIBookUnitPopup, OnClick_LvMaxInfo)

protected:
	Kind GetKind() const override;
	std::vector<int> BuildList(eUnitDispositionType disposition) override;
	bool IsReleased(int id) const override;
	void OnAwake() override;

private:
	void OnClick_LvMaxInfo();

	std::vector<const UnitRow*> _filteredList;
};

class UIBookWeaponPopup : public BookListPopup
{
	COMPONENT(UIBookWeaponPopup)

protected:
	Kind GetKind() const override;
	std::vector<int> BuildList(eUnitDispositionType disposition) override;
	bool IsReleased(int id) const override;
	void OnAwake() override;

private:
	std::vector<const UnitWeaponRow*> _filteredList;
};
