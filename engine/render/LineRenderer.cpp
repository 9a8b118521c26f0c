/*
 * Draws lines and trails as flat ribbons that turn towards the camera. Both Draw methods list
 * points in world space, with width and colour blended from start to end. AddRibbon makes two
 * vertices of each and passes them to the DrawList, whose eye must already be set. A trail gathers
 * its marks in OnLateFrame, newest first, and drops them by age.
 */
#include "engine/render/LineRenderer.h"

#include "engine/render/Ribbon.h"
#include "engine/scene/World.h"

#include <algorithm>

void AddRibbon(DrawList& list, const Drawable& owner, const Material& material, const std::vector<RibbonPoint>& points)
{
	if (points.size() < 2)
		return;
	std::vector<CanvasVertex> vertices;
	std::vector<std::uint32_t> indices;
	vertices.reserve(points.size() * 2);
	for (std::size_t i = 0; i < points.size(); ++i)
	{
		const RibbonPoint& point = points[i];
		// From the previous point to the next, so that a corner gets a middle direction; the two
		// ends use their only neighbour.
		const Vec3 along = points[std::min(i + 1, points.size() - 1)].position - points[i > 0 ? i - 1 : 0].position;
		// At right angles to both the line and the view towards the point, which turns the flat
		// side to the camera.
		const Vec3 side = Normalized(glm::cross(along, point.position - list.eye)) * (point.width * 0.5f);
		// At least two points are certain here, so the divisor is not 0. Five points give 0, 0.25,
		// 0.5, 0.75 and 1.
		const float share = static_cast<float>(i) / static_cast<float>(points.size() - 1);
		vertices.push_back({ point.position - side, { share, 0 }, point.color });
		vertices.push_back({ point.position + side, { share, 1 }, point.color });
		if (i == 0)
			continue;
		// Joins this pair of vertices to the one before: for i = 1 the triangles are 0 1 2 and 2 1
		// 3.
		const auto corner = static_cast<std::uint32_t>(i * 2);
		for (const std::uint32_t index : { corner - 2, corner - 1, corner, corner, corner - 1, corner + 1 })
			indices.push_back(index);
	}
	list.AddLoose(owner, material, vertices, indices, points[points.size() / 2].position);
}

// Draw uses SharedMaterial() without a check, which relies on this never giving null.
MaterialPtr LineRenderer::MakeMaterial() const { return std::make_shared<Material>("Sprite", Owner().Name()); }

MaterialPtr TrailRenderer::MakeMaterial() const { return std::make_shared<Material>("Sprite", Owner().Name()); }

Bounds LineRenderer::WorldBounds() const
{
	Bounds bounds;
	for (const Vec3& point : points)
		bounds.Add(inWorld ? point : Owner().ToWorld(point));
	const Vec3 margin(std::max(startWidth, endWidth));
	// A line without points still gets valid bounds, namely the object's position.
	return bounds.IsEmpty() ? Bounds{ Owner().Position(), Owner().Position() }
							: Bounds{ bounds.lowest - margin, bounds.highest + margin };
}

void LineRenderer::Draw(DrawList& list)
{
	std::vector<RibbonPoint> ribbon;
	// A closed line repeats its first point at the end: 4 points give a count of 5, and i = 4
	// wraps round to point 0. Two points stay open.
	const std::size_t count = points.size() + (isClosed && points.size() > 2 ? 1 : 0);
	for (std::size_t i = 0; i < count; ++i)
	{
		const Vec3& point = points[i % points.size()];
		const float share = count > 1 ? static_cast<float>(i) / static_cast<float>(count - 1) : 0;
		ribbon.push_back({ inWorld ? point : Owner().ToWorld(point), Blend(startWidth, endWidth, share),
			PackColor(Blend(startColor, endColor, share)) });
	}
	AddRibbon(list, *this, *SharedMaterial(), ribbon);
}

void TrailRenderer::OnActivated()
{
	// Enters the trail into the renderer's list.
	Drawable::OnActivated();
	Clear();
}

void TrailRenderer::OnLateFrame()
{
	const float passed = GetWorld().FrameTime();
	for (Mark& mark : _marks)
		mark.age += passed;
	// New marks go in at the front and all age alike, so the oldest is at the back and checking
	// there is enough.
	while (!_marks.empty() && _marks.back().age > seconds)
		_marks.pop_back();
	const Vec3 here = Owner().Position();
	// Small steps add up until they reach shortestStep: at 0.1, an object that moves straight on
	// by 0.04 a frame leaves a mark every third frame.
	if (isEmitting && (_marks.empty() || glm::distance(_marks.front().position, here) >= shortestStep))
		_marks.insert(_marks.begin(), { here, 0 });
}

Bounds TrailRenderer::WorldBounds() const
{
	Bounds bounds{ Owner().Position(), Owner().Position() };
	for (const Mark& mark : _marks)
		bounds.Add(mark.position);
	const Vec3 margin(std::max(startWidth, endWidth));
	return { bounds.lowest - margin, bounds.highest + margin };
}

void TrailRenderer::Draw(DrawList& list)
{
	std::vector<RibbonPoint> ribbon;
	// The newest mark may lag behind the object, so the ribbon begins at the object itself while
	// it emits.
	if (isEmitting && !_marks.empty())
		ribbon.push_back({ Owner().Position(), startWidth, PackColor(startColor) });
	for (const Mark& mark : _marks)
	{
		// The lower limit prevents a division by 0. A mark of age 1 with 4 seconds to live has a
		// share of 0.25.
		const float share = mark.age / std::max(seconds, 0.001f);
		ribbon.push_back({ mark.position, Blend(startWidth, endWidth, share), PackColor(Blend(startColor, endColor, share)) });
	}
	AddRibbon(list, *this, *SharedMaterial(), ribbon);
}
