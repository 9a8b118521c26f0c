/*
 * Keeps the weapon to show; the book button closes the card, runs the callback, then opens the
 * weapon's page.
 */
#include "game/ui/common/info/UIWeaponInfoPopup.h"

#include "game/ui/book/BookDetailPopups.h"

void UIWeaponInfoPopup::SetData(const UnitWeaponRow& weapon, std::function<void()> callback)
{
	_unitWeaponData = &weapon;
	_callback = std::move(callback);
}

void UIWeaponInfoPopup::OnClick_BookBtn()
{
	CloseUI();
	Notify(_callback);
	UIBookWeaponDetailPopup::Open(_unitWeaponData->ID, {});
}
