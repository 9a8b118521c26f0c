// Figures between widgets. The 2D kit is drawn pixel by pixel, which suits its own flat edges, but not a figure's. So figures
// get a picture of their own, with smooth edges, and the widgets are drawn around it. Where a CPU draws, all figures have one,
// for it can afford a finer picture of them, but not of a whole scene.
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

bool OgrePainter::HasFineFigures() const { return _antialiasing.FigureScale(_renderer.ActiveQuality(), _height, true) > 1; }

RenderTarget& OgrePainter::KeepFine(FinePicture& picture, const Vec2& size)
{
	const RenderTargetPtr before = picture.color;
	Keep(picture.color, RoundToInt(size.x), RoundToInt(size.y));
	if (picture.color != before)
	{
		Keep(picture.depth, RoundToInt(size.x), RoundToInt(size.y), false, ePixelFormat::Depth)->SetSmooth(false);
		_gpu.SetDepth(*picture.color, *picture.depth);
	}
	return *picture.color;
}

/// Solid figures that stand in a scene, as in a battle. Transparent things are drawn with the scene, around them.
void OgrePainter::TakeFineFigures()
{
	_fineFigures.clear();
	if (_camera->isOrthographic || _camera->Target() != nullptr || _canvas.isForFigures || !HasFineFigures())
		return;
	if (_gpu.ErasesAlpha()) // their picture would have no alpha to be put into the scene by
		return;
	const auto isFigure = [](const DrawItem& item) {
		return item.owner != nullptr && item.queue <= 2500 && (item.skin != nullptr || HasOutline(item));
	};
	std::ranges::copy_if(_list.items, std::back_inserter(_fineFigures), isFigure);
	std::erase_if(_list.items, isFigure);
}

/// A transparent backdrop, as behind a skill's show, has to be there before the figures' edges blend into it. It is what lies
/// behind all of them and has a sorting order below 0.
void OgrePainter::PaintBackdrop()
{
	const float farthest = std::ranges::max(_fineFigures, {}, &DrawItem::distance).distance;
	const auto first = std::ranges::find_if(_list.items, [](const DrawItem& item) { return item.queue > 2500; });
	const auto last = std::find_if(_list.items.rbegin(), std::reverse_iterator(first),
		[&](const DrawItem& item) { return item.order < 0 && item.distance > farthest; });
	std::for_each(first, last.base(), [&](const DrawItem& item) { PaintWithOutline(item); });
	_list.items.erase(first, last.base());
}

void OgrePainter::PaintFineFigures()
{
	if (_fineFigures.empty())
		return;
	PaintBackdrop();
	_gpu.StartWork();
	const Canvas canvas = _canvas;
	RenderTarget& picture = KeepFine(_finePicture, _pictureSize * FigureScale(true));
	Aim({ &picture });
	const Vec4 part = StartFigures(_fineFigures);
	for (const DrawItem& item : _fineFigures)
		PaintItem(item);
	_gpu.StartWork();
	for (const DrawItem& item : _fineFigures)
		if (HasOutline(item))
			PaintItem(item, eItemPass::Outline);
	_gpu.SetScissor({ -1, -1, 1, 1 });
	const std::uint32_t indexCount = CoverFigures();
	Aim(canvas);
	if (indexCount == 0)
		return;

	_gpu.SetScissor(_gpu.IsUpsideDown() ? Turned(part) : part); // beyond it the picture has not been cleared
	SurfaceProgram& program = _surfaces.Program(PictureShader(), WholePicture, "SHRINK DEPTH");
	_gpu.Use(*program.gpu);
	for (std::size_t unit = 0; unit < program.properties.size(); ++unit)
		_gpu.SetPicture(static_cast<int>(unit), program.properties[unit] == 0 ? picture : *_finePicture.depth);
	Whole(program, { .target = eBlend::OneMinusSourceAlpha, .cull = eCull::None }, _grid, indexCount);
	_gpu.SetScissor({ -1, -1, 1, 1 });
}

/// Fills the grid with those cells of the picture in which figures stand: far fewer than lie between the outermost ones.
std::uint32_t OgrePainter::CoverFigures()
{
	constexpr int columns = 40, rows = 24;
	bool isCovered[rows][columns] = {};
	const auto cell = [](float place, int count) {
		return std::clamp(static_cast<int>((place * 0.5f + 0.5f) * static_cast<float>(count)), 0, count - 1);
	};
	for (const DrawItem& item : _fineFigures)
	{
		const Vec4 part = PartOf({ &item, 1 }), upright = _isUpsideDown ? Turned(part) : part;
		if (part.x < part.z && part.y < part.w)
			for (int row = cell(upright.y, rows); row <= cell(upright.w, rows); ++row)
				std::fill(&isCovered[row][cell(upright.x, columns)], &isCovered[row][cell(upright.z, columns)] + 1, true);
	}
	std::vector<CanvasVertex> vertices;
	std::vector<std::uint32_t> indices;
	for (int row = 0; row < rows; ++row)
		for (int column = 0; column < columns; ++column)
		{
			const int first = column;
			while (column < columns && isCovered[row][column])
				++column;
			if (column == first)
				continue;
			const auto corner = static_cast<std::uint32_t>(vertices.size());
			for (const Vec2& spot : { Vec2(first, row), Vec2(first, row + 1), Vec2(column, row + 1), Vec2(column, row) })
			{
				const Vec2 share = spot / Vec2(columns, rows);
				vertices.push_back({ Vec3(share * 2.0f - 1.0f, 0), Vec2(share.x, 1 - share.y) });
			}
			for (const std::uint32_t step : { 0, 1, 2, 0, 2, 3 })
				indices.push_back(corner + step);
		}
	if (!indices.empty())
		_gpu.SetDynamicGeometry(_grid, vertices, indices);
	return static_cast<std::uint32_t>(indices.size());
}
