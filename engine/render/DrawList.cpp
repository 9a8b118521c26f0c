/*
 * Collects the draw items of one camera and puts them in drawing order. Begin has to come first:
 * it empties the lists and takes over the camera's place, axes and queue range, on which the other
 * methods depend. The specialised Add methods turn meshes, skins, loose triangles and canvas calls
 * into items, which all pass through the filter in Add. Sort comes when everything is in.
 */
#include "engine/render/DrawList.h"

#include "engine/render/CanvasCallData.h"
#include "engine/render/SkinnedRenderer.h"

#include <algorithm>

void DrawList::Begin(const Camera& camera)
{
	items.clear();
	vertices.clear();
	indices.clear();
	const Quat rotation = camera.Owner().Rotation();
	eye = camera.Owner().Position();
	right = rotation * kRight;
	up = rotation * kUp;
	forward = rotation * kForward;
	_firstQueue = camera.firstQueue;
	_lastQueue = camera.lastQueue;
}

static bool IsBefore(const DrawItem& a, const DrawItem& b)
{
	if (a.queue != b.queue)
		return a.queue < b.queue;
	if (a.order != b.order)
		return a.order < b.order;
	// The 2D kit's calls keep the order in which they were made.
	if (a.canvas != nullptr || b.canvas != nullptr)
		return false;
	// Blending needs what lies behind to be there already. Of two items at 5 and 10, queue 3000
	// draws the one at 10 first, queue 2000 the one at 5.
	return a.queue > 2500 ? a.distance > b.distance : a.distance < b.distance;
}

void DrawList::Sort() { std::stable_sort(items.begin(), items.end(), &IsBefore); }

void DrawList::Add(const DrawItem& item)
{
	// Both ends of the range count. Items without indices, such as an empty canvas call, are
	// dropped here, so callers need not check.
	if (item.queue >= _firstQueue && item.queue <= _lastQueue && item.indexCount > 0)
		items.push_back(item);
}

void DrawList::AddMesh(const Drawable& owner, const Mesh& mesh, const Mat4& matrix)
{
	// Half the diagonal of this box is added for the far end: a box of 6 by 0 by 8 with its middle
	// 10 ahead gives 10 + 5 = 15.
	const Bounds bounds = mesh.LocalBounds().Moved(matrix);
	const float distance = DistanceTo(bounds.Center());
	// Solid meshes go by their far end: a sky dome has its middle near the camera, and drawn first it would all be overdrawn.
	const float farEnd = distance + glm::length(bounds.Size()) * 0.5f;
	// SharedMaterial gives null beyond the last slot, so a part without a material is simply not
	// drawn.
	const auto& parts = mesh.Data().parts;
	for (std::size_t part = 0; part < parts.size(); ++part)
		if (const Material* material = owner.SharedMaterial(part).get())
			Add({ .owner = &owner,
				.material = material,
				.mesh = &mesh,
				.firstIndex = parts[part].firstIndex,
				.indexCount = parts[part].indexCount,
				.matrix = matrix,
				.queue = owner.QueueOf(*material),
				.order = owner.sortingOrder,
				.distance = owner.QueueOf(*material) > 2500 ? distance : farEnd });
}

void DrawList::AddSkin(SkinnedRenderer& owner, const Mesh& mesh)
{
	// Measured to the object's position, not to the middle of its bounds. Unlike AddMesh, this
	// sets both mesh and skin and leaves the matrix at identity.
	const float distance = DistanceTo(owner.Owner().Position());
	const auto& parts = mesh.Data().parts;
	for (std::size_t part = 0; part < parts.size(); ++part)
		if (const Material* material = owner.SharedMaterial(part).get())
			Add({ .owner = &owner,
				.material = material,
				.mesh = &mesh,
				.skin = &owner,
				.firstIndex = parts[part].firstIndex,
				.indexCount = parts[part].indexCount,
				.queue = owner.QueueOf(*material),
				.order = owner.sortingOrder,
				.distance = distance });
}

void DrawList::AddLoose(const Drawable& owner, const Material& material, std::span<const CanvasVertex> newVertices,
	std::span<const std::uint32_t> newIndices, const Vec3& center)
{
	// Both sizes must be taken before the lists grow. The caller's indices count from 0: with 8
	// vertices already here, 0 1 2 become 8 9 10.
	const auto base = static_cast<std::uint32_t>(vertices.size());
	const auto first = static_cast<std::uint32_t>(indices.size());
	vertices.insert(vertices.end(), newVertices.begin(), newVertices.end());
	for (const std::uint32_t index : newIndices)
		indices.push_back(base + index);
	Add({ .owner = &owner,
		.material = &material,
		.firstIndex = first,
		.indexCount = static_cast<std::uint32_t>(newIndices.size()),
		.queue = owner.QueueOf(material),
		.order = owner.sortingOrder,
		.distance = DistanceTo(center) });
}

void DrawList::AddSquares(
	const Drawable& owner, const Material& material, std::span<const CanvasVertex> newVertices, const Vec3& center)
{
	// A square that starts at vertex 8 gives the triangles 8 9 10 and 8 10 11. So the vertices
	// must run around each square, and their number must be a multiple of four, or the last
	// indices would point past the end.
	auto corner = static_cast<std::uint32_t>(vertices.size());
	const auto first = static_cast<std::uint32_t>(indices.size());
	vertices.insert(vertices.end(), newVertices.begin(), newVertices.end());
	for (; corner < vertices.size(); corner += 4)
		for (const std::uint32_t step : { 0, 1, 2, 0, 2, 3 })
			indices.push_back(corner + step);
	Add({ .owner = &owner,
		.material = &material,
		.firstIndex = first,
		.indexCount = static_cast<std::uint32_t>(indices.size()) - first,
		.queue = owner.QueueOf(material),
		.order = owner.sortingOrder,
		.distance = DistanceTo(center) });
}

void DrawList::AddCanvas(const CanvasCallData& call)
{
	// The order stays 0: in the same queue, a renderer with sortingOrder -1 comes before the call
	// and one with 1 after it.
	Add({ .canvas = &call,
		.indexCount = static_cast<std::uint32_t>(call.indices.size()),
		.matrix = call.matrix,
		.queue = call.queue });
}
