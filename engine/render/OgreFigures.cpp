// Figures between widgets. The 2D kit is drawn pixel by pixel, which suits its own flat edges, but not a figure's. So figures
// get a picture of their own, with smooth edges, and the widgets are drawn around it.
#include "engine/render/OgrePainter.h"

#include <algorithm>

/// The part of the picture (left, bottom, right and top, from -1 to 1) that they cover, with some pixels to spare.
Vec4 OgrePainter::PartOf(std::span<const DrawItem> items) const
{
	Vec4 part(1, 1, -1, -1);
	for (const DrawItem& item : items)
	{
		const Bounds bounds = item.owner->WorldBounds();
		for (int corner = 0; corner < 8; ++corner)
		{
			const Vec3 share(corner & 1, corner >> 1 & 1, corner >> 2);
			const Vec2 seen(_viewProjection * Vec4(glm::mix(bounds.lowest, bounds.highest, share), 1));
			part = Vec4(glm::min(Vec2(part), seen), glm::max(Vec2(part.z, part.w), seen));
		}
	}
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
		if (std::ranges::any_of(run, [](const DrawItem& item) { return item.skin != nullptr; }))
			_figureRuns.push_back({ run, PartOf(run) });
		first = last;
	}
	if (_figureRuns.empty())
		return;

	const Canvas canvas = _canvas;
	_figurePictures.resize(std::max(_figurePictures.size(), _figureRuns.size()));
	for (std::size_t i = 0; i < _figureRuns.size(); ++i)
	{
		const RenderTarget& picture = *Keep(_figurePictures[i], RoundToInt(_pictureSize.x), RoundToInt(_pictureSize.y), true,
			ePixelFormat::Rgba8, _antialiasing.Samples(quality));
		Aim({ &picture });
		_gpu.Clear(true, true, { 0, 0, 0, 0 });
		for (const DrawItem& item : _figureRuns[i].items)
			PaintWithOutline(item);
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
	RenderTarget& picture = *_figurePictures[static_cast<std::size_t>(&run - _figureRuns.data())];
	GpuState state = kPlain;
	state.target = eBlend::OneMinusSourceAlpha;
	picture.SetSmooth(false);
	_gpu.SetScissor(run.part);
	Cover(_renderer.ActiveQuality().samples > picture.Samples() ? "SOFT_EDGES" : "", picture, nullptr, {}, state);
	_gpu.SetScissor({ -1, -1, 1, 1 });
}
