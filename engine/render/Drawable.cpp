/*
 * Manages a renderer's material slots, its queue override for one frame and its place in the
 * renderer's list. Reading goes through Materials(), which puts the default from MakeMaterial into
 * an empty first slot, while the setters write to _materials directly. A material counts as this
 * renderer's own when its name and base name differ in length.
 */
#include "engine/render/Drawable.h"

#include "engine/render/Renderer.h"

#include <algorithm>

std::size_t Drawable::MaterialCount() const { return Materials().size(); }

void Drawable::SetSharedMaterials(std::vector<MaterialPtr> materials) { _materials = std::move(materials); }

std::vector<MaterialPtr>& Drawable::Materials() const
{
	// Only the first slot decides; later ones may be null. While MakeMaterial gives nothing, each
	// call tries again.
	if (!_materials.empty() && _materials.front() != nullptr)
		return _materials;
	if (MaterialPtr made = MakeMaterial())
	{
		_materials.resize(std::max<std::size_t>(_materials.size(), 1));
		_materials.front() = std::move(made);
	}
	return _materials;
}

// The condition runs first, so the default is in place before _materials is read.
MaterialPtr Drawable::SharedMaterial(std::size_t slot) const { return slot < Materials().size() ? _materials[slot] : nullptr; }

void Drawable::SetSharedMaterial(MaterialPtr material, std::size_t slot)
{
	// Slots skipped over become null: setting slot 2 of an empty list leaves 0 and 1 empty.
	if (slot >= _materials.size())
		_materials.resize(slot + 1);
	_materials[slot] = std::move(material);
}

MaterialPtr Drawable::OwnMaterial(std::size_t slot)
{
	if (slot >= Materials().size() || _materials[slot] == nullptr)
		return nullptr;
	// A reference, so that the new instance replaces the shared material in the slot.
	MaterialPtr& material = _materials[slot];
	// The name tells: somebody may hold on to an instance, and it is still the same one.
	if (material->BaseName().size() == material->Name().size())
		material = material->MakeInstance();
	return material;
}

std::vector<MaterialPtr> Drawable::OwnMaterials()
{
	for (std::size_t slot = 0; slot < MaterialCount(); ++slot)
		OwnMaterial(slot);
	return _materials;
}

void Drawable::DrawAt(int queue)
{
	_queue = queue;
	_queueFrame = GetWorld().FrameCount();
}

int Drawable::QueueOf(const Material& material) const
{
	// 0 means no override. The frame number lets an override lapse by itself, so DrawAt has to be
	// called again in each frame that needs it.
	return _queue != 0 && _queueFrame == GetWorld().FrameCount() ? _queue : material.Queue();
}

TexturePtr Drawable::LoadPicture(const std::string& address) const
{
	const Renderer& renderer = GetWorld().Get<Renderer>();
	return address.empty() || !renderer.loadPicture ? nullptr : renderer.loadPicture(address);
}

void Drawable::OnActivated() { GetWorld().Get<Renderer>()._drawables.push_back(this); }

void Drawable::OnDeactivated() { std::erase(GetWorld().Get<Renderer>()._drawables, this); }

void Drawable::OnCloned(const Component& original)
{
	_materials = static_cast<const Drawable&>(original)._materials;
	// Two objects with one "own" material would change each other.
	for (MaterialPtr& material : _materials)
		if (material != nullptr && material->BaseName().size() != material->Name().size())
			material = material->MakeInstance();
}
