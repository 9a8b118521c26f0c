/// The root of a piece that hangs on a character's bone: a weapon, a prop, a costume part. Knows its bone and slot, and
/// dims, fades and pins the piece. Spring bones serve as its cloth.
#pragma once

#include "engine/animation/SpringBones.h"
#include "engine/render/Material.h"

enum class eAttachSlot
{
	COSTUME,
	HAIR,
	FACE,
	BACK,
	WEAPON,
	PROP,
};
ENUM_NAMES(eAttachSlot, COSTUME, HAIR, FACE, BACK, WEAPON, PROP)

class AttachObject : public Component
{
public:
	FIELDS(AttachObject, kBoneName, kWeaponName, kSlotType, kInitTrans, effects, kMeshName)

	std::string kBoneName;
	std::string kWeaponName; // renames the piece; a prop with one replaces the bone of that name
	eAttachSlot kSlotType = eAttachSlot::COSTUME;
	bool kInitTrans = false;          // sits exactly on its bone instead of at the template's own pose
	std::vector<Ref<Object>> effects; // shown only on a fully awakened weapon
	std::string kMeshName;            // renames its first renderer

	/// Builds the model and collects its materials. Once; first activation does it otherwise.
	void Prepare();
	/// The object's name without "(Clone)" and "prf_".
	std::string GetModelName() const;

	const std::vector<MaterialPtr>& ListMtrl() const { return _materials; }
	/// Both relative to the base colours as they were loaded.
	void MultiplyShaderColor(float mult) const { Multiply(Vec4(Vec3(mult), 1)); }
	void SetOriginalAlphaRatio(float ratio) const { Multiply({ 1, 1, 1, ratio }); }
	void SetShaderFloat(std::string_view property, float value) const;
	void RestoreOriginalSurfaceType() const;
	/// White for a bad index or property.
	Color GetShaderColor(std::string_view property, int materialIndex) const;
	void EnableRenderer() const;

	bool IsClothWeapon() const { return Owner().FindInTree<SpringBones>(true) != nullptr; }
	void SetClothCollider(const std::vector<SpringCollider*>& colliders) const;
	void EnableCloth(bool enable) const;

	/// True pins it at its present world pose, whatever its bone does.
	void SetHold(bool hold);

protected:
	void OnCreated() override { Prepare(); }
	void OnLateFrame() override;

private:
	void Multiply(const Vec4& factor) const;

	std::vector<MaterialPtr> _materials;
	std::vector<Vec4> _originalBaseColors; // of the materials that have one
	std::vector<float> _originalSurfaceTypes;
	bool _isPrepared = false;
	bool _isHeld = false;
	Vec3 _worldPos{ 0 };
	Quat _worldRot;
	Vec3 _localPos{ 0 }; // on its bone, for when it is picked up again
	Quat _localRot;
};
