/*
 * Fills the rows for a unit's relations and for its weapons. Each update sets the state objects
 * both ways, on or off, so a row can be refilled for another unit or weapon.
 */
#include "game/ui/slots/UnitSlots.h"

#include "game/rules/Pictures.h"
#include "game/ui/common/widgets/Fill.h"

void UIUnitLinkListSlot::UpdateSlot(int unitTID, bool isHave)
{
	kCharSlot->UpdateSlot(0, eREWARDTYPE::UNIT, unitTID, 0);
	kLockObj->SetActive(!isHave);
	kNotHeldLabel->SetActive(!isHave);
	kEffObj->SetActive(isHave);
}

// Leaves the lock as it is. Call it after UpdateSlot, which sets both of these again.
void UIUnitLinkListSlot::EffectHide() { Hide(kNotHeldLabel, kEffObj); }

void UIUnitWeaponListSlot::UpdateSlot(int index, const UnitWeaponRow* row, Marks marks, std::function<void(int)> callback)
{
	_index = index;
	_callBack = std::move(callback);
	kFrmSpr->SetSprite(Format("Charfrm_{0}", row ? static_cast<int>(row->Rarity) : 1));
	ShowTexture(kIconTex, GetWeaponTexture(row ? row->Icon.Str() : "Weapon_Default.png"));
	const UnitSkillRow* skill = row ? GameInfo::Instance().GameTable->FindUnitSkill(row->SkillID) : nullptr;
	// Toggles the icon's parent, so whatever surrounds the icon goes with it.
	kSkillIconTex->Owner().Parent()->SetActive(skill != nullptr);
	if (skill)
		ShowTexture(kSkillIconTex, GetSkillIconTexture(skill->Icon));
	kLockObj->SetActive(row && marks.isLock);
	kEquipObj->SetActive(marks.isEquip);
	kSelObj->SetActive(marks.isSelect);
}
