/*
 * Builds triangle meshes from model data or from simple shapes. Flat shapes gather their faces in
 * a FaceList, round ones turn an outline about the upright axis, and both hand vertices and
 * indices to Make. The constructor then makes sure that there is a part to draw and measures the
 * bounds and the use of colours, which the accessors afterwards just return.
 */
#include "engine/render/Mesh.h"

#include <cmath>

Mesh::Mesh(ModelMesh data) : _data(std::move(data))
{
	// Data without parts, as Make passes it, gets a single one that spans all indices.
	if (_data.parts.empty())
		_data.parts.push_back({ 0, static_cast<std::uint32_t>(_data.indices.size()), 0 });
	Measure();
}

bool Mesh::HasSkin() const { return !_data.bones.empty(); }

MeshPtr Mesh::Make(std::string name, std::vector<ModelVertex> vertices, std::vector<std::uint32_t> indices)
{
	ModelMesh data;
	data.name = std::move(name);
	data.vertices = std::move(vertices);
	data.indices = std::move(indices);
	return std::make_shared<Mesh>(std::move(data));
}

void Mesh::Measure()
{
	Bounds bounds;
	_hasColors = false;
	for (const ModelVertex& vertex : _data.vertices)
	{
		bounds.Add(vertex.position);
		_hasColors |= vertex.color != 0xffffffff;
	}
	// An empty mesh gets a box of no size at the origin in place of the empty bounds.
	_data.lowest = bounds.IsEmpty() ? Vec3(0) : bounds.lowest;
	_data.highest = bounds.IsEmpty() ? Vec3(0) : bounds.highest;
}

/// Collects four-cornered faces, and shares nothing between them, so that edges stay sharp.
struct FaceList
{
	std::vector<ModelVertex> vertices;
	std::vector<std::uint32_t> indices;

	/// From the corner at uv (0, 1), with one side along `across` and the other along `upwards`. Seen from the front,
	/// `across` runs to the right.
	void Add(const Vec3& corner, const Vec3& across, const Vec3& upwards, float tiles = 1)
	{
		// The order of the factors makes the normal face the viewer: across +x and upwards +y give
		// -z, towards somebody looking along +z.
		const Vec3 normal = Normalized(glm::cross(upwards, across));
		const auto first = static_cast<std::uint32_t>(vertices.size());
		vertices.push_back({ corner, normal, { 0, tiles } });
		vertices.push_back({ corner + upwards, normal, { 0, 0 } });
		vertices.push_back({ corner + upwards + across, normal, { tiles, 0 } });
		vertices.push_back({ corner + across, normal, { tiles, tiles } });
		// Lower left, upper left, upper right, then lower left, upper right, lower right: both
		// triangles run clockwise from the front.
		for (const std::uint32_t corners : { 0, 1, 2, 0, 2, 3 })
			indices.push_back(first + corners);
	}
};

MeshPtr Mesh::Quad(float width, float height)
{
	FaceList faces;
	faces.Add({ -width / 2, -height / 2, 0 }, { width, 0, 0 }, { 0, height, 0 });
	return Make("Quad", std::move(faces.vertices), std::move(faces.indices));
}

MeshPtr Mesh::Plane(float width, float depth, float tiles)
{
	FaceList faces;
	faces.Add({ -width / 2, 0, -depth / 2 }, { width, 0, 0 }, { 0, 0, depth }, tiles);
	return Make("Plane", std::move(faces.vertices), std::move(faces.indices));
}

MeshPtr Mesh::Box(const Vec3& size)
{
	const Vec3 x(size.x, 0, 0), y(0, size.y, 0), z(0, 0, size.z), low = size * -0.5f, high = size * 0.5f;
	FaceList faces;
	// Front, right, back, left, top and bottom. Each starts at its own lower left corner as seen
	// from outside, so that every normal points outwards.
	faces.Add(low, x, y);
	faces.Add(low + x, z, y);
	faces.Add(high - y, -x, y);
	faces.Add(low + z, -z, y);
	faces.Add(low + y, x, z);
	faces.Add(low + z, x, -z);
	return Make("Box", std::move(faces.vertices), std::move(faces.indices));
}

/// A surface of revolution: one ring of vertices for each point of the outline, from the top down.
static MeshPtr Turn(std::string name, const std::vector<ModelVertex>& outline, int segments)
{
	std::vector<ModelVertex> vertices;
	std::vector<std::uint32_t> indices;
	// One column more than segments: the first and last lie in the same place, but carry u 1 and
	// 0, so the picture closes without running backwards in the last segment. segments must be
	// above 0, as the share divides by it.
	const auto columns = static_cast<std::uint32_t>(segments + 1);
	for (std::size_t ring = 0; ring < outline.size(); ++ring)
		for (int segment = 0; segment <= segments; ++segment)
		{
			const float share = static_cast<float>(segment) / static_cast<float>(segments);
			const Quat turn = AxisAngle(kUp, 360 * share);
			vertices.push_back({ turn * outline[ring].position, turn * outline[ring].normal, { 1 - share, outline[ring].uv.y } });
		}
	for (std::uint32_t ring = 0; ring + 1 < outline.size(); ++ring)
		for (std::uint32_t segment = 0; segment + 1 < columns; ++segment)
		{
			// Adding columns leads to the same column one ring down. With 24 segments, ring 2 and
			// segment 3 give corner 53, with 78 below it, and the triangles 53, 78, 54 and 54, 78,
			// 79.
			const std::uint32_t corner = ring * columns + segment;
			for (const std::uint32_t index :
				{ corner, corner + columns, corner + 1, corner + 1, corner + columns, corner + columns + 1 })
				indices.push_back(index);
		}
	return Mesh::Make(std::move(name), std::move(vertices), std::move(indices));
}

MeshPtr Mesh::Sphere(float radius, int segments)
{
	std::vector<ModelVertex> outline;
	// At least two steps, for with one there would be just the two poles and no body. 24 segments
	// give 12 steps and so 13 rings.
	const int rings = std::max(segments / 2, 2);
	for (int ring = 0; ring <= rings; ++ring)
	{
		const float share = static_cast<float>(ring) / static_cast<float>(rings);
		// Runs from straight up at share 0 through the equator at 0.5 to straight down at 1, which
		// is the order from the top down that Turn expects.
		const Vec3 normal(0, std::cos(kPi * share), std::sin(kPi * share));
		outline.push_back({ normal * radius, normal, { 0, share } });
	}
	return Turn("Sphere", outline, segments);
}

MeshPtr Mesh::Cylinder(float radius, float height, int segments)
{
	const float top = height / 2;
	// Each rim appears twice, once with the normal of the cap and once with that of the side,
	// which keeps the edge sharp. The strips between such twins have no area.
	const std::vector<ModelVertex> outline{
		{ { 0, top, 0 }, kUp, { 0, 0 } },
		{ { 0, top, radius }, kUp, { 0, 0 } },
		{ { 0, top, radius }, kForward, { 0, 0 } },
		{ { 0, -top, radius }, kForward, { 0, 1 } },
		{ { 0, -top, radius }, -kUp, { 0, 1 } },
		{ { 0, -top, 0 }, -kUp, { 0, 1 } },
	};
	return Turn("Cylinder", outline, segments);
}
