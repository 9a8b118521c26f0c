/*
 * Keeps an object's size and place tied to the edges of another rectangle. TargetRect finds that
 * rectangle in the parent's space, Place sets the four edges within it, and Pin writes the result
 * to a widget's size and position or to a panel's clip region. Pin runs at activation and when the
 * screen is resized; unless `once` is set, OnLateFrame also compares Place with the last result
 * and pins on a change.
 */
#include "engine/widget/EdgeAnchor.h"

#include "engine/widget/Panel.h"
#include "engine/widget/Pose.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"

void EdgeAnchor::OnActivated()
{
	GetWorld().Get<UIKit>().onScreenResized.Add(*this, [this] { Pin(); });
	Pin();
}

void EdgeAnchor::OnDeactivated() { GetWorld().Get<UIKit>().onScreenResized.Remove(*this); }

void EdgeAnchor::OnLateFrame()
{
	if (!once && Place() != _last)
		Pin();
}

/// In the space of the object's parent.
Rect EdgeAnchor::TargetRect() const
{
	const Object* parent = Owner().Parent();
	if (parent == nullptr)
		return {};
	const UIKit& kit = GetWorld().Get<UIKit>();
	Rect rect;
	const Object* space = stretchTo != nullptr ? stretchTo : parent;
	// A widget's bounds are the answer at once; the safe margins below concern only panels and the
	// screen.
	if (const Widget* widget = space->Find<Widget>())
		return RectOf(widget->BoundsIn(*parent));
	const Panel* panel = space->Find<Panel>();
	if (panel != nullptr)
	{
		const Vec4 region = panel->FinalClipRegion();
		// The region is a middle and a size, the rectangle a lower left corner and a size: middle
		// 10 and width 200 start at -90.
		rect = { region.x - region.z / 2, region.y - region.w / 2, region.z, region.w };
	}
	else
	{
		const UIRoot* root = Owner().FindAbove<UIRoot>();
		const Vec2 size = kit.ScreenSize() / kit.PixelsPerUnit();
		rect = { -size.x / 2, -size.y / 2, size.x, size.y };
		space = root != nullptr ? &root->Owner() : nullptr;
	}
	// A panel that cuts nothing off is as large as the screen, so it lies under the notch, too.
	if (isSafe && (panel == nullptr || panel->Clipping() == eClipping::None))
	{
		const Vec4 margin = kit.SafeMargins() / kit.PixelsPerUnit();
		rect = { rect.x + margin.x, rect.y + margin.y, rect.width - margin.x - margin.z, rect.height - margin.y - margin.w };
	}
	if (space == nullptr)
		return rect;
	// The parent mostly stands below the stretchTo: then the way up is exact, and its inverse is a shift.
	const Mat4 pose = parent->IsBelow(*space) ? InverseOf(PoseIn(*parent, *space)) : PoseIn(*space, *parent);
	Bounds bounds;
	bounds.Add(Vec3(pose * Vec4(rect.x, rect.y, 0, 1)));
	bounds.Add(Vec3(pose * Vec4(rect.Right(), rect.Top(), 0, 1)));
	return RectOf(bounds);
}

Rect EdgeAnchor::Place() const
{
	const Rect rect = TargetRect();
	// `place` is a share of the length and an offset: from -480 with length 960, share 1 and
	// offset -20 give 460.
	const auto edge = [](float start, float length, const Vec2& place) { return std::round(start + length * place.x + place.y); };
	const float x0 = edge(rect.x, rect.width, left);
	// Crossed edges give width 0, not a negative one.
	const float x1 = std::max(edge(rect.x, rect.width, right), x0);
	const float y0 = edge(rect.y, rect.height, bottom);
	const float y1 = std::max(edge(rect.y, rect.height, top), y0);
	return { x0, y0, x1 - x0, y1 - y0 };
}

void EdgeAnchor::Pin()
{
	const Rect place = _last = Place();
	Vec3 position = Owner().LocalPosition();
	if (Widget* widget = Owner().Find<Widget>())
	{
		const Vec2 pivot = PlaceOf(widget->Pivot());
		widget->SetSize(horizontal ? static_cast<int>(place.width) : widget->Width(),
			vertical ? static_cast<int>(place.height) : widget->Height());
		// The position is that of the pivot: a place from 100 with width 200 and pivot 0.5 gives
		// 200.
		if (horizontal)
			position.x = place.x + place.width * pivot.x;
		if (vertical)
			position.y = place.y + place.height * pivot.y;
		if (position != Owner().LocalPosition())
			Owner().SetLocalPosition(position);
	}
	else if (Panel* panel = Owner().Find<Panel>())
	{
		Vec4 region = panel->BaseClipRegion();
		// The clip region counts from the panel's position plus its clip offset, so both come off;
		// the object itself doesn't move.
		const Vec2 offset = Vec2(position) + panel->ClipOffset();
		if (horizontal)
			region = { place.Center().x - offset.x, region.y, place.width, region.w };
		if (vertical)
			region = { region.x, place.Center().y - offset.y, region.z, place.height };
		panel->SetBaseClipRegion(region);
	}
}
