#pragma once

#include "engine/render/Drawable.h"
#include "engine/render/Mesh.h"

/// Draws a stiff mesh at the place of its object.
class MeshRenderer : public Drawable
{
public:
	COMPONENT(MeshRenderer)

	Bounds WorldBounds() const override;
	void Draw(DrawList& list) override;
	const MeshPtr& GetMesh() const { return _mesh; }
	void SetMesh(MeshPtr mesh) { _mesh = std::move(mesh); }

protected:
	void OnCloned(const Component& original) override;

private:
	MeshPtr _mesh;
};
