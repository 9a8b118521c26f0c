#pragma once

#include "engine/render/Camera.h"
#include "engine/render/Canvas.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

#include <span>
#include <vector>

class CanvasCallData;
class Drawable;
class SkinnedRenderer;

/// One draw call: some triangles with one material.
struct DrawItem
{
	const Drawable* owner = nullptr;
	const Material* material = nullptr;
	// Where the triangles are: exactly one of these, or else the list's own vertices.
	const Mesh* mesh = nullptr;
	SkinnedRenderer* skin = nullptr;
	const CanvasCallData* canvas = nullptr;

	std::uint32_t firstIndex = 0;
	std::uint32_t indexCount = 0;
	Mat4 matrix{ 1 };
	int queue = 2000;
	int order = 0;
	float distance = 0; // along the view direction; for a solid mesh, to its far end
};

/// The render queue of one camera, in the order of drawing. Renderers add themselves; whoever makes its triangles
/// anew for each camera (particles, ribbons) puts them into the list's own vertices.
class DrawList
{
public:
	void Begin(const Camera& camera);
	/// Low queues first, then low sorting orders; solid things from near to far, others from far to near.
	void Sort();

	void AddMesh(const Drawable& owner, const Mesh& mesh, const Mat4& matrix);
	void AddSkin(SkinnedRenderer& owner, const Mesh& mesh);
	void AddLoose(const Drawable& owner, const Material& material, std::span<const CanvasVertex> vertices,
		std::span<const std::uint32_t> indices, const Vec3& center);
	/// The same for rows of squares, four vertices each, which is what most loose geometry is.
	void AddSquares(const Drawable& owner, const Material& material, std::span<const CanvasVertex> vertices, const Vec3& center);
	void AddCanvas(const CanvasCallData& call);
	void Add(const DrawItem& item);

	// The camera's own axes and place, for everything that faces it.
	Vec3 eye{ 0 };
	Vec3 right{ 1, 0, 0 };
	Vec3 up{ 0, 1, 0 };
	Vec3 forward{ 0, 0, 1 };

	std::vector<DrawItem> items;
	std::vector<CanvasVertex> vertices;
	std::vector<std::uint32_t> indices;

private:
	float DistanceTo(const Vec3& point) const { return glm::dot(point - eye, forward); }

	int _firstQueue = 0;
	int _lastQueue = 0;
};
