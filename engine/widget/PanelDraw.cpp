// How a panel batches its widgets into draw calls.

#include "engine/render/Renderer.h"
#include "engine/task/Fault.h"
#include "engine/widget/Panel.h"
#include "engine/widget/Pose.h"
#include "engine/widget/UIKit.h"

#include <algorithm>

// A piece looks this far back for a call that it may join.
constexpr std::size_t kMostLookback = 24;

// The steps build on each other: shared alphas need the collected widgets, batches need filled
// geometry, and numbers need the finished batches. Clip, pose and alpha are set on the calls at
// each draw, apart from the geometry, so a change of these alone builds no batches.
void Panel::Draw(int& queue)
{
	if (_orderIsOld)
		Collect();
	if (_alphaIsOld)
		UpdateSharedAlpha();
	if ((_isOld || _hasMoving) && FillChanged())
	{
		++_contentVersion;
		MakeBatches();
		UpdateCalls();
	}
	NumberCalls(queue);

	const CanvasClip clip = DrawnClip();
	const Mat4 pose = DrawnPose();
	const float finalAlpha = FinalAlpha();
	for (DrawnBatch& drawn : _batches)
		if (drawn.call != nullptr)
		{
			drawn.call->SetClip(clip);
			drawn.call->SetMatrix(pose);
			drawn.call->SetAlpha(finalAlpha);
			drawn.call->SetLayer(Owner().Layer());
			drawn.call->SetVisible(finalAlpha > 0.001f);
		}
		else
			drawn.batch.members.front().widget->OnDrawn();
}

// Multiplies the alphas of the widgets above each widget, up to and including one on the panel's
// own object: below untinted parents of 0.5 and 0.8 the share is 0.4. The widget's own alpha is
// left out because FillChanged hands it to Fill. SendGeometry applies the share to finished
// vertices, so a new share needs no new Fill.
void Panel::UpdateSharedAlpha()
{
	_alphaIsOld = false;
	for (Widget* widget : _widgets)
	{
		float shared = 1;
		for (const Object* object = &widget->Owner(); object != nullptr && object != &Owner();)
		{
			object = object->Parent();
			if (const Widget* above = object != nullptr ? object->Find<Widget>() : nullptr)
				shared *= above->alpha * above->_tint.a;
		}
		if (shared == widget->_sharedAlpha)
			continue;
		widget->_sharedAlpha = shared;
		widget->NewVersion();
	}
}

static void TakeColor(WidgetGeometry& geometry)
{
	for (WidgetPiece& piece : geometry.Pieces())
	{
		if (piece.effect == eCanvasEffect::Picture)
			piece.effect = eCanvasEffect::Grey;
		for (CanvasVertex& vertex : piece.vertices)
		{
			const std::uint32_t c = vertex.color;
			// The weights add up to 256, so the shift keeps the result within a byte: white stays
			// 255, and a full lowest byte alone gives 255 * 77 >> 8 = 76. The multiplication below
			// copies that byte into all three colour channels, and the alpha in the top byte
			// stays.
			const std::uint32_t light = ((c & 255) * 77 + (c >> 8 & 255) * 151 + (c >> 16 & 255) * 28) >> 8;
			vertex.color = light * 0x010101u | (c & 0xff000000u);
		}
	}
}

/// False when everything still looks as it did.
bool Panel::FillChanged()
{
	const UIKit& kit = GetWorld().Get<UIKit>();
	const std::uint64_t frame = GetWorld().FrameCount();
	// The panel's own flag counts as a change by itself, even when no widget below turns out to
	// need filling.
	bool changed = std::exchange(_isOld, false);
	_hasMoving = false;
	for (Widget* widget : _widgets)
	{
		// The first frame without movement needs a new version although the geometry is the same:
		// SendGeometry puts text on whole pixels only at rest, so the vertices must go out once
		// more.
		if (widget->_isMoving && widget->_movedInFrame != frame)
		{
			widget->_isMoving = false;
			widget->NewVersion();
			changed = true;
		}
		_hasMoving |= widget->_isMoving;

		// Glyphs are painted for the size at which they are seen. While something grows or shrinks they are stretched.
		const float scale = kit.PixelsPerUnit() * glm::length(Vec3(widget->_pose[1]));
		if (scale != widget->_pixelScale && !widget->_isMoving)
		{
			// A pressed button is a little smaller; that is not worth new glyphs.
			const bool isClose = std::abs(scale / widget->_pixelScale - 1) < 0.06f && widget->_queue != Widget::kNoQueue;
			// A button pressed to 0.95 of its size keeps its glyphs, one at 0.9 gets new ones. The
			// exact unscaled size is taken however close it is, so glyphs painted for 0.95 do not
			// stay stretched once the widget is back at full size.
			if (!isClose || scale == kit.PixelsPerUnit())
			{
				widget->_pixelScale = scale;
				widget->_isOld |= widget->NeedsPixelScale();
			}
		}
		// The flag falls before Fill runs, so a widget whose Fill throws stays empty until
		// something marks it old again, instead of failing in each frame.
		if (!std::exchange(widget->_isOld, false))
			continue;
		widget->_geometry.Clear();
		try
		{
			widget->Fill(
				widget->_geometry, Color{ widget->color.r, widget->color.g, widget->color.b, widget->alpha } * widget->_tint);
		}
		catch (...)
		{
			// One widget less is better than no screen.
			LogFault("Drawing", widget, std::current_exception());
			widget->_geometry.Clear();
		}
		if (widget->grey)
			TakeColor(widget->_geometry);
		widget->NewVersion();
		changed = true;
	}
	return changed;
}

// Boxes the vertices in the widget's space first and then boxes the four turned corners, so the
// area may be larger than the piece but covers it as long as it is flat: a square of 10 turned by
// 45 degrees gives about 14.1 each way. Without vertices the result would be meaningless, which is
// why AddPiece skips such pieces.
static Rect AreaOf(const WidgetPiece& piece, const Mat4& pose)
{
	Vec2 lowest(1e9f);
	Vec2 highest(-1e9f);
	for (const CanvasVertex& vertex : piece.vertices)
	{
		lowest = glm::min(lowest, Vec2(vertex.position));
		highest = glm::max(highest, Vec2(vertex.position));
	}
	Vec2 corners[] = { lowest, { highest.x, lowest.y }, highest, { lowest.x, highest.y } };
	lowest = Vec2(1e9f);
	highest = Vec2(-1e9f);
	for (const Vec2& corner : corners)
	{
		const Vec2 point(pose * Vec4(corner, 0, 1));
		lowest = glm::min(lowest, point);
		highest = glm::max(highest, point);
	}
	return { lowest.x, lowest.y, highest.x - lowest.x, highest.y - lowest.y };
}

void Panel::MakeBatches()
{
	_nextCount = 0;
	for (Widget* widget : _widgets)
	{
		if (widget->IsBarrier())
		{
			if (_nextCount == _next.size())
				_next.emplace_back();
			Batch& batch = _next[_nextCount++];
			// UpdateCalls swaps earlier batches into this list to reuse their memory, so a slot
			// may hold old members and must be emptied first.
			batch = {};
			batch.isBarrier = true;
			batch.members.push_back({ widget, 0, widget->_version, {} });
		}
		const std::uint32_t count = static_cast<std::uint32_t>(widget->_geometry.Pieces().size());
		for (std::uint32_t piece = 0; piece < count; ++piece)
			AddPiece(*widget, piece);
	}
}

void Panel::AddPiece(Widget& widget, std::uint32_t index)
{
	const WidgetPiece& piece = widget._geometry.Pieces()[index];
	if (piece.vertices.empty())
		return;
	const Rect area = AreaOf(piece, widget._pose);
	Batch& batch = BatchFor(piece, area);
	batch.members.push_back({ &widget, index, widget._version, area });
	// Right and top are taken before x and y move, because they depend on them. A batch from 0 to
	// 10 joined by a piece from -5 to 3 keeps its right end at 10 and becomes 15 wide.
	const float right = std::max(batch.area.Right(), area.Right());
	const float top = std::max(batch.area.Top(), area.Top());
	batch.area.x = std::min(batch.area.x, area.x);
	batch.area.y = std::min(batch.area.y, area.y);
	batch.area.width = right - batch.area.x;
	batch.area.height = top - batch.area.y;
}

/// An earlier call with the same picture will do as long as nothing in between lies under this piece.
Panel::Batch& Panel::BatchFor(const WidgetPiece& piece, const Rect& area)
{
	const std::size_t oldest = _nextCount - std::min(_nextCount, kMostLookback);
	// Goes from the newest batch to older ones. With a text batch followed by a picture batch, a
	// new text piece joins the first unless it overlaps the picture, which it would then wrongly
	// lie under. A barrier ends the search, since what is drawn there must stay between the
	// widgets around it.
	for (std::size_t i = _nextCount; i-- > oldest;)
	{
		Batch& batch = _next[i];
		if (batch.isBarrier)
			break;
		// This comes before the overlap test because members of one batch are drawn in the order
		// they were added, so overlapping pieces may share it.
		if (batch.texture == piece.texture && batch.mask == piece.mask && batch.effect == piece.effect)
			return batch;
		// The area of the whole batch is a cheap first test; it may span gaps, so the members
		// decide.
		if (batch.area.Overlaps(area) && std::any_of(batch.members.begin(), batch.members.end(), [&](const Member& member) {
				return member.area.Overlaps(area);
			}))
			break;
	}
	if (_nextCount == _next.size())
		_next.emplace_back();
	Batch& batch = _next[_nextCount++];
	batch.texture = piece.texture;
	batch.mask = piece.mask;
	batch.effect = piece.effect;
	batch.isBarrier = false;
	batch.area = area;
	batch.members.clear();
	return batch;
}

void Panel::UpdateCalls()
{
	_batches.resize(_nextCount);
	for (std::size_t i = 0; i < _nextCount; ++i)
	{
		DrawnBatch& drawn = _batches[i];
		Batch& next = _next[i];
		if (next.isBarrier)
			drawn.call.reset();
		else
		{
			const bool isNew = drawn.call == nullptr;
			if (isNew)
				drawn.call = GetWorld().Get<UIKit>().GetRenderer().MakeCanvasCall();
			if (isNew || drawn.batch.texture != next.texture || drawn.batch.mask != next.mask ||
				drawn.batch.effect != next.effect)
				drawn.call->SetPicture(next.texture, next.effect, next.mask);
			// Members are equal when widget, piece and version agree; their areas are not
			// compared. Batches are matched by index, so one inserted early makes the later ones
			// send their geometry again.
			if (isNew || drawn.batch.members != next.members)
			{
				// The swap must come first, because SendGeometry reads the members from the drawn
				// batch.
				std::swap(drawn.batch, next);
				SendGeometry(drawn);
				continue;
			}
		}
		std::swap(drawn.batch, next);
	}
	_firstQueue = -1; // every widget needs its number again
}

static std::uint32_t Fade(std::uint32_t color, float alpha)
{
	// The half rounds to the nearest step: 255 at an alpha of 0.5 becomes 128. The limit below
	// keeps an alpha above 1 from running over the top byte and turning the colour transparent.
	const auto faded = static_cast<std::uint32_t>(static_cast<float>(color >> 24) * alpha + 0.5f);
	return (color & 0xffffff) | std::min(faded, 255u) << 24;
}

void Panel::SendGeometry(DrawnBatch& drawn)
{
	// Both buffers are shared by all panels, so two calls must not run at once. The indices are
	// never cleared: their pattern is the same for all quads, and the list just grows to the
	// largest batch so far.
	static std::vector<CanvasVertex> vertices;
	static std::vector<std::uint32_t> indices;
	vertices.clear();
	const float perUnit = GetWorld().Get<UIKit>().PixelsPerUnit();
	for (const Member& member : drawn.batch.members)
	{
		const Widget& widget = *member.widget;
		Mat4 pose = widget._pose;
		const bool isText = drawn.batch.effect == eCanvasEffect::Text;
		// With 2 pixels per unit, a text at 10.3 moves to 10.5, which is pixel 21. Moving text is
		// left alone, as it would go in jerks.
		if (isText && !widget._isMoving && pose[0][1] == 0 && pose[1][0] == 0)
			for (int axis = 0; axis < 2; ++axis)
				pose[3][axis] = std::round(pose[3][axis] * perUnit) / perUnit;

		// Each vertex is a copy: the widget's geometry stays in its own space and can be placed
		// again without a new Fill.
		for (CanvasVertex vertex : widget._geometry.Pieces()[member.piece].vertices)
		{
			vertex.position = Vec3(pose * Vec4(vertex.position, 1));
			if (widget._sharedAlpha != 1)
				vertex.color = Fade(vertex.color, widget._sharedAlpha);
			vertices.push_back(vertex);
		}
	}
	while (indices.size() < vertices.size() / 4 * 6)
	{
		const auto corner = static_cast<std::uint32_t>(indices.size() / 6 * 4);
		for (const std::uint32_t offset : { 0, 1, 2, 0, 2, 3 })
			indices.push_back(corner + offset);
	}
	drawn.call->SetGeometry(vertices, { indices.data(), vertices.size() / 4 * 6 });
}

void Panel::NumberCalls(int& queue)
{
	const int first = queue;
	// Barriers take a number too, and the count must rise before the early return, or the next
	// panel would get numbers already in use. With 4 batches from 3000, the next panel begins at
	// 3004.
	queue += static_cast<int>(_batches.size());
	if (_firstQueue == first)
		return;
	_firstQueue = first;
	int number = first;
	for (DrawnBatch& drawn : _batches)
	{
		if (drawn.call != nullptr)
			drawn.call->SetQueue(number);
		for (const Member& member : drawn.batch.members)
			member.widget->_queue = number;
		++number;
	}
}

static void CutTo(CanvasClip& clip, const CanvasClip& outer)
{
	if (!outer.enabled)
		return;
	if (!clip.enabled)
	{
		clip = outer;
		return;
	}
	// Both clips must be in the same space. Cutting 0 to 100 with 50 to 200 leaves 50 to 100, so
	// centre 75 and size 50. If the two do not meet, the size becomes 0, never negative.
	for (int axis = 0; axis < 2; ++axis)
	{
		const float low = clip.center[axis] - clip.size[axis] / 2;
		const float high = clip.center[axis] + clip.size[axis] / 2;
		const float outerLow = outer.center[axis] - outer.size[axis] / 2;
		const float outerHigh = outer.center[axis] + outer.size[axis] / 2;
		if (outerLow <= low && outerHigh >= high)
			continue;
		const float cutLow = std::max(low, outerLow);
		const float cutHigh = std::max(std::min(high, outerHigh), cutLow);
		clip.center[axis] = (cutLow + cutHigh) / 2;
		clip.size[axis] = cutHigh - cutLow;
		clip.softness[axis] = std::max(clip.softness[axis], outer.softness[axis]);
	}
}

/// Its clip rectangle, cut with those of the panels above.
CanvasClip Panel::DrawnClip() const
{
	CanvasClip clip;
	if (clipping != eClipping::None)
		clip = { true, clipCenter + clipOffset, clipSize, clipping == eClipping::Soft ? clipSoftness : Vec2(0) };

	const UIKit& kit = GetWorld().Get<UIKit>();
	for (const Object* object = Owner().Parent(); object != nullptr; object = object->Parent())
		if (const Panel* above = kit.PanelOn(*object))
		{
			// The nearest panel above has already been cut by those over it, so the walk ends
			// here, also when it reports no clipping.
			CanvasClip outer = above->DrawnClip();
			if (!outer.enabled)
				return clip;
			const Mat4 inward = InverseOf(PoseIn(Owner(), *object));
			outer.center = Vec2(inward * Vec4(outer.center, 0, 1));
			// The lengths of the axes give the scale: seen from a panel at half size, an outer
			// width of 300 is 600.
			outer.size *= Vec2(glm::length(Vec3(inward[0])), glm::length(Vec3(inward[1])));
			outer.softness *= Vec2(glm::length(Vec3(inward[0])), glm::length(Vec3(inward[1])));
			CutTo(clip, outer);
			return clip;
		}
	return clip;
}

bool Panel::Shows(const Vec2& point) const
{
	const CanvasClip clip = DrawnClip();
	return !clip.enabled || glm::all(glm::lessThanEqual(glm::abs(point - clip.center) * 2.0f, clip.size));
}

/// At rest, whole units fall on whole pixels.
Mat4 Panel::DrawnPose()
{
	Mat4 pose = Owner().WorldMatrix();
	// In the first frame after a move the exact pose is used, and snapping begins once two calls
	// in a row see the same matrix.
	const bool isMoving = std::exchange(_lastPose, pose) != pose;
	if (isMoving || pose[0][1] != 0 || pose[1][0] != 0)
		return pose;
	const Vec2 screen = GetWorld().Get<UIKit>().ScreenSize();
	for (int axis = 0; axis < 2; ++axis)
	{
		// Both axes use the height, as a world unit is half the screen's height. At 1920 by 1080,
		// an x of 0.1001 is pixel 1014.054; rounded to 1014 it goes back to 0.1.
		const float pixel = pose[3][axis] * screen.y / 2 + screen[axis] / 2;
		pose[3][axis] = (std::round(pixel) - screen[axis] / 2) * 2 / screen.y;
	}
	return pose;
}
