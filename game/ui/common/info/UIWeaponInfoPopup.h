/// The card of one weapon, with a link to its page in the collection book.
#pragma once

#include "game/ui/common/skills/UISkillInfoUnit.h"

class UIWeaponInfoPopup : public FComponent
{
	FIELDS(UIWeaponInfoPopup, kWeaponInfoUnit)
	OPERATIONS(UIWeaponInfoPopup, OnClick_BookBtn)

public:
	/// The callback runs before the book opens.
	void SetData(const UnitWeaponRow& weapon, std::function<void()> callback = {});
	void Renewal() override { kWeaponInfoUnit->UpdateSlot(_unitWeaponData); }

private:
	void OnClick_BookBtn();

	UIWeaponInfoUnit* kWeaponInfoUnit = nullptr;
	const UnitWeaponRow* _unitWeaponData = nullptr;
	std::function<void()> _callback;
};
