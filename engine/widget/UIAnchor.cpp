/*
 * Works out a point on a reference rectangle and moves the object there. FindPlace settles the
 * container and the camera, then Update_Resize picks the rectangle: the camera's picture without a
 * container, otherwise a widget's bounds, a panel's region or the bounds of all widgets below.
 * After the start, a new screen size leads straight to Update_Resize.
 */
#include "engine/widget/UIAnchor.h"

#include "engine/widget/Panel.h"
#include "engine/widget/Pose.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"

void UIAnchor::OnActivated()
{
	UIKit& kit = GetWorld().Get<UIKit>();
	kit.onScreenResized.Add(*this, [this] { ScreenSizeChanged(); });
	ScreenSizeChanged();
	// What a task shows is drawn in this frame, but starts only in the next one.
	if (!_hasStarted)
		kit.AtLayout(*this, [this] { FindPlace(); });
}

void UIAnchor::OnDeactivated() { GetWorld().Get<UIKit>().onScreenResized.Remove(*this); }

void UIAnchor::OnSceneStart()
{
	FindPlace();
	_hasStarted = true;
}

void UIAnchor::FindPlace()
{
	if (container == nullptr && widgetContainer != nullptr)
		container = &std::exchange(widgetContainer, nullptr)->Owner();
	if (uiCamera == nullptr)
		uiCamera = Camera::FindForLayer(GetWorld(), Owner().Layer());
	Update_Resize();
}

void UIAnchor::ScreenSizeChanged()
{
	if (_hasStarted && runOnlyOnce)
		Update_Resize();
}

Vec2 UIAnchor::PointOf(const Rect& rect) const
{
	// Indexed by the value of `side`, so the order must match eAnchorSide.
	static constexpr ePivot places[] = { ePivot::BottomLeft, ePivot::Left, ePivot::TopLeft, ePivot::Top, ePivot::TopRight,
		ePivot::Right, ePivot::BottomRight, ePivot::Bottom, ePivot::Center };
	// The relative offset scales with the rectangle, the pixel offset does not: 0.1 of a width of
	// 200 shifts by 20.
	return Vec2(rect.x, rect.y) + rect.Size() * (PlaceOf(places[static_cast<int>(side)]) + relativeOffset) + pixelOffset;
}

static Vec2 ToWhole(const Vec2& point) { return { RoundToInt(point.x), RoundToInt(point.y) }; }

void UIAnchor::Update_Resize()
{
	const UIKit& kit = GetWorld().Get<UIKit>();
	// An object in the middle of an animation keeps its place, or the two would pull against each
	// other.
	if (kit.isAnimating && kit.isAnimating(Owner()))
		return;
	if (container == nullptr)
	{
		if (uiCamera != nullptr)
		{
			const Vec2 picture = uiCamera->PictureSize();
			const Vec4& part = uiCamera->viewport;
			PinToCamera(PointOf({ part.x * picture.x, part.y * picture.y, part.z * picture.x, part.w * picture.y }));
		}
		return;
	}

	const Widget* widget = container->Find<Widget>();
	const Panel* panel = widget == nullptr ? container->Find<Panel>() : nullptr;
	const Object* parent = container->Parent();
	// A panel's rectangle is measured in its own space, a widget's in that of its parent.
	const Object* space = panel != nullptr ? container : parent;
	Rect rect;
	if (widget != nullptr)
		rect = RectOf(widget->BoundsIn(parent != nullptr ? *parent : *container));
	else if (panel != nullptr && panel->Clipping() != eClipping::None)
	{
		// The region holds centre and size: (10, 0, 200, 100) becomes a rectangle from (-90, -50).
		const Vec4 region = panel->FinalClipRegion();
		rect = { region.x - region.z / 2, region.y - region.w / 2, region.z, region.w };
	}
	else if (panel != nullptr)
	{
		const UIRoot* root = Owner().FindAbove<UIRoot>();
		const Vec2 screen = kit.ScreenSize();
		// Scales the screen to the root's height: 1920 x 1080 at an active height of 720 gives
		// half = (640, 360). Without a root, units are pixels.
		const Vec2 half = screen * (root != nullptr ? static_cast<float>(root->ActiveHeight()) / screen.y * 0.5f : 0.5f);
		rect = { -half.x, -half.y, half.x * 2, half.y * 2 };
	}
	else
		rect = RectOf(Widget::BoundsOf(*container, parent != nullptr ? *parent : *container));

	const Vec3 point(ToWhole(PointOf(rect)), 0);
	const Vec3 inWorld = space != nullptr ? space->ToWorld(point) : point;
	MoveTo({ inWorld.x, inWorld.y, Owner().Position().z });
}

void UIAnchor::PinToCamera(Vec2 point)
{
	if (uiCamera->isOrthographic)
		point = ToWhole(point);
	// The object's own depth is kept, so pinning shifts it only across the picture.
	const float depth = uiCamera->WorldToScreen(Owner().Position()).z;
	const Vec3 inWorld = uiCamera->ScreenToWorld({ point, depth });
	const Object* parent = Owner().Parent();
	if (!uiCamera->isOrthographic || parent == nullptr)
	{
		MoveTo(inWorld);
		return;
	}
	const Vec3 local = parent->ToLocal(inWorld);
	// Rounded again in the parent's space, since a whole pixel need not be a whole unit there.
	const Vec3 place(ToWhole(local), local.z);
	const Vec3 way = place - Owner().LocalPosition();
	if (glm::dot(way, way) >= 1e-10f)
		Owner().SetLocalPosition(place);
}

void UIAnchor::MoveTo(const Vec3& point)
{
	// Compares squared lengths: shifts below 0.00001 units are not written.
	const Vec3 way = point - Owner().Position();
	if (glm::dot(way, way) >= 1e-10f)
		Owner().SetPosition(point);
}
