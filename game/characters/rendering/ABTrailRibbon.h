/// A trail swept by the segment between two moving points, such as the base and the tip of a blade. Its mesh lies in world
/// space, and its material is a particle material unless another is set.
#pragma once

#include "engine/core/Curve.h"
#include "engine/render/Canvas.h"
#include "engine/render/Drawable.h"

#include <deque>

enum class eTrailUVMode
{
	Stretch, // V runs from 0 at the oldest sample to 1 at the newest
	TileByDistance,
};
ENUM_NAMES(eTrailUVMode, Stretch, TileByDistance)

class ABTrailRibbon : public Drawable
{
public:
	FIELDS(ABTrailRibbon, pointA, pointB, lifetime, minSegmentDistance, maxSamples, colorOverLifetime, widthOverLifetime,
		baseWidthAdd, uvMode, tileVPerMeter, picture, renderInGameView)

	void ClearTrail();

	Bounds WorldBounds() const override { return _bounds; }
	void Draw(DrawList& list) override;

	Ref<Object> pointA;
	Ref<Object> pointB;
	float lifetime = 0.6f;
	float minSegmentDistance = 0.02f; // that the midpoint must move for a new sample
	int maxSamples = 256;
	Gradient colorOverLifetime{ Color{ 1, 1, 1, 1 }, Color{ 1, 1, 1, 0 } };
	Curve widthOverLifetime = Curve::Linear(0, 1, 1, 0); // factor on baseWidthAdd
	float baseWidthAdd = 0;                              // extra length of the segment, half at each end
	eTrailUVMode uvMode = eTrailUVMode::Stretch;
	float tileVPerMeter = 1;
	std::string picture;
	bool renderInGameView = true;

protected:
	void OnActivated() override;
	void OnLateFrame() override;
	MaterialPtr MakeMaterial() const override;

private:
	struct Slice
	{
		Vec3 a;
		Vec3 b;
		double time;
		float v;

		Vec3 Middle() const { return (a + b) * 0.5f; }
	};

	void AddSlice(Slice slice);
	void RebuildMesh(double now);

	std::deque<Slice> _slices;
	std::vector<CanvasVertex> _vertices;
	std::vector<std::uint32_t> _indices;
	Bounds _bounds;
};
