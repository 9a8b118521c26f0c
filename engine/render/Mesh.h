#pragma once

#include "engine/asset/Model.h"
#include "engine/render/Bounds.h"
#include "engine/render/DeviceData.h"

#include <memory>

class Mesh;
using MeshPtr = std::shared_ptr<Mesh>;

/// A triangle mesh: out of a model, or made at run time, and the same ever after. Seen from the front, the corners
/// of a triangle run clockwise.
class Mesh
{
public:
	Mesh() = default;
	explicit Mesh(ModelMesh data);
	static MeshPtr Make(std::string name, std::vector<ModelVertex> vertices, std::vector<std::uint32_t> indices);

	static MeshPtr Quad(float width, float height);                  // upright, seen from behind it, looking along +z
	static MeshPtr Plane(float width, float depth, float tiles = 1); // flat on the ground
	static MeshPtr Box(const Vec3& size);
	static MeshPtr Sphere(float radius, int segments = 24);
	static MeshPtr Cylinder(float radius, float height, int segments = 24);

	const std::string& Name() const { return _data.name; }
	const ModelMesh& Data() const { return _data; }
	Bounds LocalBounds() const { return { _data.lowest, _data.highest }; }
	/// Some vertex is not white.
	bool HasColors() const { return _hasColors; }
	bool HasSkin() const;

	mutable DeviceDataPtr device;

private:
	void Measure();

	ModelMesh _data;
	bool _hasColors = false;
};
