#pragma once

#include "engine/render/Drawable.h"
#include "engine/render/Mesh.h"

enum class eMeshShape
{
	None,
	Quad,
	Plane,
	Box,
	Sphere,
	Cylinder,
};
ENUM_NAMES(eMeshShape, None, Quad, Plane, Box, Sphere, Cylinder)

/// Null for None.
MeshPtr MakeShape(eMeshShape shape, const Vec3& size, float tiles = 1);

/// Draws a mesh without a skin at the place of its object: one that code gives it, or a simple shape that a template describes.
class MeshRenderer : public Drawable
{
public:
	FIELDS(MeshRenderer, shape, size, shader, color, picture, tiles)

	eMeshShape shape = eMeshShape::None;
	Vec3 size{ 1 }; // from side to side
	std::string shader = "Lit";
	Color color;
	std::string picture; // its address
	float tiles = 1;     // how often a plane repeats its picture

	Bounds WorldBounds() const override;
	void Draw(DrawList& list) override;
	const MeshPtr& GetMesh() const { return _mesh; }
	void SetMesh(MeshPtr mesh);
	/// Clips may change the colour.
	void OnFieldsAnimated() override;

protected:
	void OnLoaded() override;
	void OnCloned(const Component& original) override;

private:
	MeshPtr _mesh;
};
