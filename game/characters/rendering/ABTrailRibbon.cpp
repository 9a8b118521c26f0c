/*
 * Samples two moving points into a queue of slices, oldest first, and builds a strip with two
 * vertices per slice from it. The strip is rebuilt in each late frame while both points exist,
 * because color and width depend on the age of every slice; Draw only hands over the last one
 * built. Activation empties it all, so a reused trail does not stretch from its old place to the
 * new one.
 */
#include "game/characters/rendering/ABTrailRibbon.h"

#include "engine/render/Ribbon.h"
#include "engine/scene/World.h"

MaterialPtr ABTrailRibbon::MakeMaterial() const
{
	const MaterialPtr material = std::make_shared<Material>("Particle", "Trail");
	const TexturePtr texture = LoadPicture(picture);
	material->SetTexture("_MainTex", texture != nullptr ? texture : Texture::White());
	return material;
}

void ABTrailRibbon::ClearTrail()
{
	_slices.clear();
	_vertices.clear();
	_indices.clear();
	_bounds = {};
}

void ABTrailRibbon::OnActivated()
{
	Drawable::OnActivated();
	ClearTrail();
}

void ABTrailRibbon::OnLateFrame()
{
	if (!pointA || !pointB)
		return;
	const double now = GetWorld().GameTime();
	const Slice slice{ pointA->Position(), pointB->Position(), now, 0 };
	if (_slices.empty() || glm::distance(_slices.back().Middle(), slice.Middle()) >= minSegmentDistance)
		AddSlice(slice);
	while (!_slices.empty() && now - _slices.front().time > lifetime)
		_slices.pop_front();
	RebuildMesh(now);
}

void ABTrailRibbon::AddSlice(Slice slice)
{
	if (!_slices.empty() && std::ssize(_slices) >= maxSamples)
		_slices.pop_front();
	// V adds up the midpoint's path, so dropping old slices does not shift the texture on the
	// rest. With tileVPerMeter 2, a slice 0.5 m after one at V 3 gets 4.
	if (!_slices.empty())
		slice.v = _slices.back().v + glm::distance(_slices.back().Middle(), slice.Middle()) * tileVPerMeter;
	_slices.push_back(slice);
}

void ABTrailRibbon::RebuildMesh(double now)
{
	_vertices.clear();
	_indices.clear();
	_bounds = {};
	if (_slices.size() < 2)
		return;
	for (const Slice& slice : _slices)
	{
		const auto first = static_cast<std::uint32_t>(_vertices.size());
		const float age = lifetime > 0 ? Clamp01(static_cast<float>(now - slice.time) / lifetime) : 1;
		// With baseWidthAdd 0.4 and the curve at 0.5, each end moves out by 0.1.
		const Vec3 extra = Normalized(slice.b - slice.a) * (widthOverLifetime.At(age) * baseWidthAdd / 2);
		// Half of `first` is the slice's index: three slices get 0, 0.5 and 1. The return above
		// for fewer than two keeps the divisor from being 0.
		const float share = static_cast<float>(first / 2) / static_cast<float>(_slices.size() - 1);
		const float v = uvMode == eTrailUVMode::Stretch ? share : slice.v;
		const std::uint32_t color = PackColor(colorOverLifetime.At(age));
		_vertices.push_back({ slice.a - extra, { 0, v }, color });
		_vertices.push_back({ slice.b + extra, { 1, v }, color });
		// Two triangles join this pair of vertices to the previous one: for `first` 2 they are 0,
		// 2, 1 and 2, 3, 1.
		if (first > 0)
			_indices.insert(_indices.end(), { first - 2, first, first - 1, first, first + 1, first - 1 });
	}
	for (const CanvasVertex& vertex : _vertices)
		_bounds.Add(vertex.position);
}

void ABTrailRibbon::Draw(DrawList& list)
{
	if (renderInGameView && !_indices.empty())
		list.AddLoose(*this, *SharedMaterial(), _vertices, _indices, _bounds.Center());
}
