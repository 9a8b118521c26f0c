#pragma once

#include "engine/render/Bounds.h"
#include "engine/render/Material.h"
#include "engine/scene/Object.h"

#include <vector>

class Camera;
class DrawList;

/// Base of all renderers, the components that draw something of their object.
class Drawable : public Component
{
public:
	FIELDS(Drawable, sortingOrder, lightLayers, castsShadow, receivesShadows, usesLightProbes, isDynamicallyOccluded)

	/// In the world, as it stands now.
	virtual Bounds WorldBounds() const = 0;

	// One material for each part of the mesh, in its order.

	std::size_t MaterialCount() const;
	/// Shared with others: a change shows on all of them. Null when there is no such slot.
	MaterialPtr SharedMaterial(std::size_t slot = 0) const;
	const std::vector<MaterialPtr>& SharedMaterials() const { return Materials(); }
	void SetSharedMaterials(std::vector<MaterialPtr> materials);
	void SetSharedMaterial(MaterialPtr material, std::size_t slot = 0);
	/// This renderer's own, made on first use.
	MaterialPtr OwnMaterial(std::size_t slot = 0);
	std::vector<MaterialPtr> OwnMaterials();

	/// Overrides the render queue of its materials for this frame: between the widgets of a screen.
	void DrawAt(int queue);
	int QueueOf(const Material& material) const;

	int sortingOrder = 0;     // among materials of the same queue, low before high
	unsigned lightLayers = 1; // lights shine on it that share a bit
	bool castsShadow = true;
	bool receivesShadows = true;
	// Models say these two, but ambient light is the same everywhere and there is no occlusion culling, so there is nothing
	// to switch off yet.
	bool usesLightProbes = true;
	bool isDynamicallyOccluded = true;

	// For the renderer

	virtual void Draw(DrawList& list) = 0;

protected:
	void OnActivated() override;
	void OnDeactivated() override;
	void OnCloned(const Component& original) override;

	/// The picture that a template names; null when it names none.
	TexturePtr LoadPicture(const std::string& address) const;
	/// What it is drawn with until somebody gives it something else.
	virtual MaterialPtr MakeMaterial() const { return nullptr; }

private:
	std::vector<MaterialPtr>& Materials() const;

	mutable std::vector<MaterialPtr> _materials;
	int _queue = 0;
	std::uint64_t _queueFrame = 0; // the frame that it counts for
};
