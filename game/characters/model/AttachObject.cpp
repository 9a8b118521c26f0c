/*
 * Keeps the look and the pose of one hanging piece. Prepare gathers the materials of the skinned
 * and then the mesh renderers and records their starting colours and surface types; the shader
 * methods work on that list and those records, so they change nothing before it has run. Holding
 * is separate: SetHold stores the poses and OnLateFrame writes the world pose back each frame.
 */
#include "game/characters/model/AttachObject.h"

#include "engine/animation/FigureView.h"
#include "engine/core/Text.h"
#include "game/characters/events/ModelMaterials.h"

void AttachObject::Prepare()
{
	// The flag is set before the work, so a second call returns at once. Running again would list
	// the materials twice and take dimmed colours for original ones.
	if (std::exchange(_isPrepared, true))
		return;
	for (FigureView* view : Owner().FindAllInTree<FigureView>(true))
		view->Build();
	const auto collect = [&](Drawable* renderer) {
		renderer->isDynamicallyOccluded = renderer->receivesShadows = renderer->usesLightProbes = false;
		for (const MaterialPtr& material : renderer->OwnMaterials())
			if (material != nullptr)
				_materials.push_back(material);
	};
	std::ranges::for_each(Owner().FindAllInTree<SkinnedRenderer>(true), collect);
	std::ranges::for_each(Owner().FindAllInTree<MeshRenderer>(true), collect);
	for (const MaterialPtr& material : _materials)
	{
		if (material->Has("_BaseColor"))
			_originalBaseColors.push_back(material->GetVector("_BaseColor"));
		// One entry for each material, in the same order, so that RestoreOriginalSurfaceType can
		// pair them by index.
		_originalSurfaceTypes.push_back(material->GetFloat(PropertyNameFor(*material, "_SurfaceType")));
	}
	if (!kWeaponName.empty())
		Owner().SetName(kWeaponName);
	Owner().SetLayer(eLayer::Attachment);
	if (Drawable* first = Owner().FindInTree<Drawable>(true); first != nullptr && !kMeshName.empty())
		first->Owner().SetName(kMeshName);
}

std::string AttachObject::GetModelName() const { return Replace(Replace(Owner().Name(), "(Clone)", ""), "prf_", ""); }

void AttachObject::Multiply(const Vec4& factor) const
{
	for (std::size_t i = 0; i < _originalBaseColors.size(); ++i)
		if (const Vec4 color = _originalBaseColors[i] * factor; _materials[i]->Has("_BaseColor"))
			_materials[i]->SetColor("_BaseColor", { color.x, color.y, color.z, color.w });
}

static void SetFloatOn(Material& material, std::string_view property, float value)
{
	if (const std::string_view name = PropertyNameFor(material, property); material.Has(name))
		material.SetFloat(name, value);
}

void AttachObject::SetShaderFloat(std::string_view property, float value) const
{
	for (const MaterialPtr& material : _materials)
		SetFloatOn(*material, property, value);
}

void AttachObject::RestoreOriginalSurfaceType() const
{
	for (std::size_t i = 0; i < _materials.size(); ++i)
		SetFloatOn(*_materials[i], "_SurfaceType", _originalSurfaceTypes[i]);
}

Color AttachObject::GetShaderColor(std::string_view property, int index) const
{
	if (index < 0 || index >= std::ssize(_materials) || !_materials[index]->Has(property))
		return {};
	return _materials[index]->GetColor(property);
}

void AttachObject::EnableRenderer() const
{
	for (SkinnedRenderer* renderer : Owner().FindAllInTree<SkinnedRenderer>(true))
		renderer->SetEnabled(true);
}

void AttachObject::SetClothCollider(const std::vector<SpringCollider*>& colliders) const
{
	for (SpringBones* cloth : Owner().FindAllInTree<SpringBones>(true))
		cloth->colliders.insert(cloth->colliders.end(), colliders.begin(), colliders.end());
}

void AttachObject::EnableCloth(bool enable) const
{
	for (SpringBones* cloth : Owner().FindAllInTree<SpringBones>(true))
		cloth->SetEnabled(enable);
}

void AttachObject::SetHold(bool hold)
{
	Object& piece = Owner();
	if (hold && !_isHeld)
	{
		// Taken only on the change to held. A repeated hold moves the pin to the present world
		// pose but keeps this pose on the bone for the release.
		_localPos = piece.LocalPosition();
		_localRot = piece.LocalRotation();
	}
	else if (!hold && _isHeld)
		piece.SetLocalPose(_localPos, _localRot, piece.LocalScale());
	_worldPos = piece.Position();
	_worldRot = piece.Rotation();
	_isHeld = hold;
}

void AttachObject::OnLateFrame()
{
	if (!_isHeld)
		return;
	// The piece is still a child of its bone, which carries it along, so the world pose has to be
	// written again.
	Owner().SetPosition(_worldPos);
	Owner().SetRotation(_worldRot);
}
