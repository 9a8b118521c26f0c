// Figures between widgets. The 2D kit is drawn pixel by pixel, which suits its own flat edges, but not a figure's. So figures
// get a picture of their own, with smooth edges, and the widgets are drawn around it.
#include "engine/render/OgrePainter.h"

#include <algorithm>

/// The part of the picture that they cover, with some pixels to spare.
Vec4 OgrePainter::PartOf(std::span<const DrawItem> items) const
{
	constexpr Vec4 all(-1, -1, 1, 1);
	Vec4 part(1, 1, -1, -1);
	const auto add = [&](const Vec3& point) {
		const Vec4 seen = _viewProjection * Vec4(point, 1);
		const Vec2 place = Vec2(seen) / std::max(seen.w, 0.001f);
		part = seen.w > 0 ? Vec4(glm::min(Vec2(part), place), glm::max(Vec2(part.z, part.w), place)) : all;
	};
	for (const DrawItem& item : items)
	{
		if (item.owner == nullptr)
			return all;
		const Bounds bounds = item.owner->WorldBounds();
		for (int corner = 0; corner < 8; ++corner)
			add(glm::mix(bounds.lowest, bounds.highest, Vec3(corner & 1, corner >> 1 & 1, corner >> 2)));
	}
	if (part.x > part.z)
		return Vec4(0);
	const Vec2 spare = 16.0f / _pictureSize;
	return glm::clamp(part + Vec4(-spare, spare), Vec4(-1), Vec4(1));
}

/// Before the camera's own picture is begun, for software rendering pays for each change of the target.
void OgrePainter::PaintFigures()
{
	_figureRuns.clear();
	const Quality& quality = _renderer.ActiveQuality();
	if (!_camera->isOrthographic || quality.samples <= 1 || _canvas.area != Vec4(0, 0, 1, 1))
		return;
	const auto isWidget = [](const DrawItem& item) { return item.canvas != nullptr || item.owner == nullptr; };
	const auto end = _list.items.end();
	// Solid figures share a picture with the transparent ones behind them, which would cover them otherwise.
	for (auto first = _list.items.begin(); first != end;)
	{
		first = std::find_if_not(first, end, isWidget);
		const auto last = std::find_if(first, end, isWidget);
		const std::span<const DrawItem> run(first, last);
		if (std::ranges::any_of(run, [](const DrawItem& item) { return item.skin != nullptr || item.mesh != nullptr; }))
			_figureRuns.push_back({ run });
		first = last;
	}
	if (_figureRuns.empty())
		return;

	const Canvas canvas = _canvas;
	const Vec2 size = _pictureSize * FigureScale(false);
	_figurePictures.resize(std::max(_figurePictures.size(), _figureRuns.size()));
	for (std::size_t i = 0; i < _figureRuns.size(); ++i)
	{
		const RenderTarget& picture = *Keep(_figurePictures[i], RoundToInt(size.x), RoundToInt(size.y), true, ePixelFormat::Rgba8,
			_antialiasing.Samples(quality));
		Aim({ &picture });
		_figureRuns[i].part = StartFigures(_figureRuns[i].items);
		for (const DrawItem& item : _figureRuns[i].items)
			PaintWithOutline(item);
		_gpu.SetScissor({ -1, -1, 1, 1 });
		_gpu.FinishTarget(picture);
	}
	Aim(canvas);
}

/// Null for what is drawn without a picture of its own.
const OgrePainter::FigureRun* OgrePainter::FiguresWith(const DrawItem& item) const
{
	const auto run = std::ranges::find_if(_figureRuns,
		[&](const FigureRun& each) { return &item >= each.items.data() && &item < each.items.data() + each.items.size(); });
	return run != _figureRuns.end() ? &*run : nullptr;
}

void OgrePainter::PutFigures(const FigureRun& run)
{
	PutFigures(*_figurePictures[static_cast<std::size_t>(&run - _figureRuns.data())], run.part, FigureScale(false) > 1);
}

/// A guest draws only figures, so they can have a finer picture than the scene.
void OgrePainter::PaintGuest(Camera& guest, const Vec2& size)
{
	const RenderTarget& picture = *Keep(_guestPicture, RoundToInt(size.x), RoundToInt(size.y), true);
	PaintCamera(guest, { .target = &picture, .isForFigures = true }, false);
	_gpu.SetScissor({ -1, -1, 1, 1 });
	_gpu.FinishTarget(picture);
}

/// A part of the picture upside down, as textures are.
static Vec4 Turned(const Vec4& part) { return { part.x, -part.w, part.z, -part.y }; }

/// Clears no more than they need, for software rendering pays for every pixel, and gives that part.
Vec4 OgrePainter::StartFigures(std::span<const DrawItem> items)
{
	const Vec4 part = PartOf(items);
	const Vec4 upright = _isUpsideDown ? Turned(part) : part;
	// A little more, for whoever shrinks the picture looks beyond the edge. Clearing keeps to the viewport, not to the scissor.
	const Vec2 beyond = 8.0f / _pictureSize;
	const Vec4 all = glm::clamp(upright + Vec4(-beyond, beyond), Vec4(-1), Vec4(1));
	_gpu.SetTarget(_canvas.target, Vec4(all.x + 1, all.y + 1, all.z - all.x, all.w - all.y) * 0.5f);
	_gpu.Clear(true, true, { 0, 0, 0, 0 });
	_gpu.SetTarget(_canvas.target);
	_gpu.SetScissor(part);
	return upright;
}

void OgrePainter::PutFigures(RenderTarget& picture, const Vec4& part, bool isFine)
{
	GpuState state = kPlain;
	state.target = eBlend::OneMinusSourceAlpha;
	picture.SetSmooth(isFine);
	_gpu.SetScissor(_gpu.IsUpsideDown() ? Turned(part) : part);
	const bool softensEdges = _renderer.ActiveQuality().samples > picture.Samples();
	Cover(isFine ? "SHRINK" : softensEdges ? "SOFT_EDGES" : "", picture, nullptr, {}, state);
	_gpu.SetScissor({ -1, -1, 1, 1 });
}
