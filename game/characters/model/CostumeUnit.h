/// Loads a character's weapons and props and hangs them on its bones. Lives beside the model's AniEvent. A weapon or bone
/// that is missing is logged, and the character stands without that piece.
#pragma once

#include "game/characters/model/AttachObject.h"
#include "schema/UnitEnums.h"

/// The player wants full models rather than "_LOD1" ones.
bool UsesFullModels();
/// The address of a template, given without ending: its "_LOD1" variant when `reduced` and there is one. Empty when there
/// is neither.
std::string FindModelTemplate(const std::string& path, bool reduced);
/// "{bundle}/Weapon/Prefab/{stem}_{slot}", without ending.
std::string WeaponPath(std::string_view bundleName, std::string_view stem, eWeaponModel slot);
/// The templates of the pieces that a character holds, at the player's level of detail and in slot order.
std::vector<std::string> FindWeaponTemplates(std::string_view bundleName, std::string_view stem);

class CostumeUnit : public Component
{
public:
	/// Each of these replaces the pieces of its kind; the new ones take the model's layer.
	void SetWeaponAttachTableData(std::string_view bundleName, std::string_view stem, bool wake = false, bool show = true);
	/// By whole addresses; a bone name overrides the one of the piece at the same index.
	void SetWeaponAttachStoryUnit(const std::vector<std::string>& paths, const std::vector<std::string>& boneNames, bool show);
	/// Those of weapon index 0 when the weapon has none of its own.
	void SetPropAttachObjects(const std::string& bundleName, int tableID, int weaponIndex);
	void RemoveAttachItem(eAttachSlot slot);

	/// Weapons and other pieces, without the props.
	std::vector<AttachObject*> AttachObjList() const;
	std::vector<AttachObject*> PropObjList() const;
	AttachObject* GetAttachObject(eAttachSlot slot) const;
	void ShowAttachedObject(bool show) const;
	/// False pins the weapons where they are in the world; true lets them follow their bones again.
	void HoldAttachObject(bool hold) const;

private:
	/// Null if the template has no AttachObject.
	AttachObject* Create(const std::string& address);
	bool Hang(AttachObject& piece, const std::string& boneName) const;
	void AttachItem(const std::string& address, const std::string& boneName, bool wake, bool show);
	void PropItem(const std::string& address);

	std::vector<Ref<AttachObject>> _attached;
	std::vector<Ref<AttachObject>> _props;
};
