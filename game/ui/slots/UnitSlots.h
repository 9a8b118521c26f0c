/// Rows for a unit's relations and weapons, shared by the unit screen and the collection book.
#pragma once

#include "game/ui/slots/UIItemListSlot.h"

struct UnitWeaponRow;

/// One member of a relation, owned or not. Template: Slot/UnitLinkListSlot, 96 x 96.
class UIUnitLinkListSlot : public FSlot
{
	FIELDS(UIUnitLinkListSlot, kCharSlot, kLockObj, kEffObj, kNotHeldLabel)

public:
	void UpdateSlot(int unitTID, bool isHave);
	void EffectHide();

private:
	UIItemListSlot* kCharSlot = nullptr;
	Object *kLockObj = nullptr, *kEffObj = nullptr, *kNotHeldLabel = nullptr;
};

/// One weapon of a unit. Template: Slot/UnitWeaponListSlot, 96 x 96.
class UIUnitWeaponListSlot : public FSlot
{
	FIELDS(UIUnitWeaponListSlot, kFrmSpr, kIconTex, kSkillIconTex, kLockObj, kEquipObj, kSelObj)
	OPERATIONS(UIUnitWeaponListSlot, OnClick_Slot)

public:
	struct Marks
	{
		bool isEquip = false;
		bool isLock = false;
		bool isSelect = false;
	};

	/// A null row is the default weapon, which is never locked.
	void UpdateSlot(int index, const UnitWeaponRow* row, Marks marks, std::function<void(int index)> callback);

private:
	void OnClick_Slot() { Notify(_callBack, _index); }

	Sprite* kFrmSpr = nullptr;
	Picture *kIconTex = nullptr, *kSkillIconTex = nullptr;
	Object *kLockObj = nullptr, *kEquipObj = nullptr, *kSelObj = nullptr;
	int _index = 0;
	std::function<void(int)> _callBack;
};
