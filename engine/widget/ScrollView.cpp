/*
 * Scrolls by moving the panel's object while its clip rectangle stays in place on the screen.
 * Drags move the content at once and are gathered until OnFrame turns them into a speed; after
 * release, or a turn of the wheel, OnFrame lets that speed run down and pulls the content back
 * inside its ends. Overshoot is the common measure for this: the way the content still has to go.
 * Scroll bars and content drive each other, with a flag to break the circle. SpringPanel moves the
 * same object towards a goal, so drags, the wheel and SetDragAmount stop it first.
 */
#include "engine/widget/ScrollView.h"

#include "engine/scene/World.h"
#include "engine/widget/Slider.h"
#include "engine/widget/UIKit.h"

#include <algorithm>
#include <cmath>

constexpr float kFriction = 3.2f; // share of its speed that a running list loses, by the second
constexpr float kPullBack = 11;   // strength of the ends
constexpr float kSlowest = 12;    // units a second
constexpr float kWheelStep = 110; // units for a notch

void ScrollView::OnActivated()
{
	for (ScrollBar* bar : { horizontalBar, verticalBar })
		if (bar != nullptr)
			bar->changed.Set([this] { BarMoved(); });
	InvalidateBounds();
	// After grids and tables had their turn: a template need not know where exactly its content must begin.
	UIKit& kit = GetWorld().Get<UIKit>();
	kit.AtLayout(*this, [this, &kit] { kit.AtLayout(*this, [this] { RestrictWithinBounds(true); }); });
}

void ScrollView::OnDeactivated()
{
	_isDragging = false;
	StopMomentum();
}

void ScrollView::SetContentBounds(const Bounds& bounds)
{
	_bounds = bounds;
	_hasGivenBounds = true;
}

// Given bounds win for good, also over InvalidateBounds. Otherwise the result is kept for one
// content version; while the panel waits to be redrawn its version rises with each call, so the
// widgets are measured each time. Empty bounds are never kept.
const Bounds& ScrollView::ContentBounds() const
{
	if (_hasGivenBounds)
		return _bounds;
	const std::uint32_t version = GetPanel().ContentVersion();
	if (_boundsVersion != version || _bounds.IsEmpty())
	{
		_boundsVersion = version;
		_bounds = Widget::BoundsOf(Owner(), Owner());
	}
	return _bounds;
}

Rect ScrollView::View() const
{
	const Panel& panel = GetPanel();
	const Vec4 region = panel.FinalClipRegion();
	const Vec2 soft = panel.Clipping() == eClipping::Soft ? panel.ClipSoftness() : Vec2(0);
	const Vec2 size = Vec2(region.z, region.w) - soft * 2.0f;
	return { region.x - size.x / 2, region.y - size.y / 2, size.x, size.y };
}

bool ScrollView::CanMoveHorizontally() const
{
	// Rounding keeps a stray fraction from making a list scroll: content of 300.4 in a view of 300
	// counts as fitting.
	return movement != eMovement::Vertical && std::round(ContentBounds().Size().x) > View().width;
}

bool ScrollView::CanMoveVertically() const
{
	return movement != eMovement::Horizontal && std::round(ContentBounds().Size().y) > View().height;
}

Vec2 ScrollView::Overshoot() const
{
	const Bounds& content = ContentBounds();
	if (content.IsEmpty())
		return Vec2(0);
	const Rect view = View();
	const Vec2 start(view.x, view.y);
	const Vec2 pivot = PlaceOf(contentPivot);
	Vec2 way(0);
	for (int axis = 0; axis < 2; ++axis)
	{
		// For a view from 0 to 200, content from 30 to 330 has low 30 and high 130 and must go
		// back by 30; content from -150 to 150 has high -50 and must go forward by 50. Content
		// from 10 to 110 fits, and with a pivot of 0.5 it moves by 40 to the middle.
		const float low = content.lowest[axis] - start[axis];
		const float high = content.highest[axis] - start[axis] - view.Size()[axis];
		if (high - low <= 0)
			way[axis] = -(low + (high - low) * pivot[axis]); // all of it fits: it has one place
		else if (low > 0)
			way[axis] = -low;
		else if (high < 0)
			way[axis] = -high;
	}
	return Allowed(way);
}

Vec2 ScrollView::Allowed(const Vec2& distance) const
{
	return { movement == eMovement::Vertical ? 0 : distance.x, movement == eMovement::Horizontal ? 0 : distance.y };
}

void ScrollView::MoveBy(const Vec2& distance)
{
	GetPanel().ScrollTo(Vec2(Owner().LocalPosition()) + distance);
	UpdateBars();
}

void ScrollView::StopMomentum()
{
	_speed = Vec2(0);
	_isMoving = false;
}

void ScrollView::RestrictWithinBounds(bool isInstant)
{
	StopMomentum();
	if (isInstant)
		MoveBy(Overshoot());
	else
		_isMoving = true;
}

void ScrollView::ResetPosition()
{
	InvalidateBounds();
	const Vec2 pivot = PlaceOf(contentPivot);
	// The pivot counts y from the bottom and the drag amount from the top, so y is turned round.
	SetDragAmount(pivot.x, 1 - pivot.y);
}

void ScrollView::SetDragAmount(float x, float y)
{
	StopMomentum();
	SpringPanel::Stop(GetPanel());
	const Bounds& content = ContentBounds();
	if (content.IsEmpty())
		return;
	const Rect view = View();
	const Vec2 room = glm::max(Vec2(content.Size()) - view.Size(), Vec2(0));
	// With the view at the start of content that is 300 longer, an x of 0.5 moves it by -150. The
	// second MoveBy below corrects amounts outside 0 to 1 and puts content that fits at its pivot.
	const Vec2 way(view.x - content.lowest.x - room.x * x, view.Top() - content.highest.y + room.y * y);
	MoveBy(Allowed(way));
	MoveBy(Overshoot());
	Owner().SetLocalPosition(glm::round(Owner().LocalPosition()));
	GetPanel().SetClipOffset(glm::round(GetPanel().ClipOffset()));
}

/// Panels rest on whole pixels, so at the end a part of one may be missing.
static float ShareOf(float moved, float room)
{
	// Also keeps the division below away from a room of zero or less.
	if (room <= 0.5f)
		return 0;
	return moved > room - 1 ? 1 : Clamp01(moved / room);
}

Vec2 ScrollView::DragAmount() const
{
	const Bounds& content = ContentBounds();
	const Rect view = View();
	const Vec2 room = Vec2(content.Size()) - view.Size();
	return { ShareOf(view.x - content.lowest.x, room.x), ShareOf(content.highest.y - view.Top(), room.y) };
}

void ScrollView::UpdateBars()
{
	if (_isUpdatingBars || (horizontalBar == nullptr && verticalBar == nullptr) || ContentBounds().IsEmpty())
		return;
	// Setting a bar's value may call BarMoved, which would move the content again while it is
	// being reported.
	_isUpdatingBars = true;
	const Vec2 amount = DragAmount();
	const Vec2 share = View().Size() / glm::max(Vec2(ContentBounds().Size()), Vec2(1));
	for (int axis = 0; axis < 2; ++axis)
		if (ScrollBar* bar = axis == 0 ? horizontalBar : verticalBar)
		{
			bar->SetValue(amount[axis], true);
			bar->SetBarSize(share[axis]);
			if (hidesBars)
				bar->Owner().SetActive(axis == 0 ? CanMoveHorizontally() : CanMoveVertically());
		}
	_isUpdatingBars = false;
}

void ScrollView::BarMoved()
{
	if (_isUpdatingBars)
		return;
	// Keeps the MoveBy calls inside SetDragAmount from writing back to the bar that is just being
	// moved. An axis without a bar keeps its present amount.
	_isUpdatingBars = true;
	const Vec2 now = DragAmount();
	SetDragAmount(
		horizontalBar != nullptr ? horizontalBar->Value() : now.x, verticalBar != nullptr ? verticalBar->Value() : now.y);
	_isUpdatingBars = false;
}

void ScrollView::OnPress(const UITouch& /*touch*/, bool isDown)
{
	if (isDown)
		StopMomentum();
}

bool ScrollView::WantsDrag(const UITouch& touch)
{
	if (!dragsWhenFitting && !CanMoveHorizontally() && !CanMoveVertically())
		return false;
	// A row of cards inside a page: each takes the drags along its own direction.
	const Vec2 way = glm::abs(touch.position - touch.start);
	// A drag of 30 across and 10 up goes to a horizontal list; equal distances go to a vertical
	// one.
	return movement == eMovement::Free || (movement == eMovement::Horizontal) == (way.x > way.y);
}

void ScrollView::OnDragStart(const UITouch& /*touch*/)
{
	SpringPanel::Stop(GetPanel());
	_isDragging = true;
	_speed = _dragged = Vec2(0);
	onDragStarted.Raise();
}

void ScrollView::OnDrag(const UITouch& touch)
{
	const Object* parent = Owner().Parent();
	const Object& space = parent != nullptr ? *parent : Owner();
	const UIEvents& events = GetWorld().Get<UIEvents>();
	// Measured in the parent's space, because that is where the local position counts.
	Vec2 way = Allowed(events.PointOn(space, touch.position) - events.PointOn(space, touch.position - touch.delta));
	const Vec2 overshoot = Overshoot();
	// Opposite signs mean that the drag leads further out. With an overshoot of -40, a drag of 9
	// is divided by 2 + 1 and moves 3; drags back inside keep their full length.
	for (int axis = 0; axis < 2; ++axis)
		if (overshoot[axis] * way[axis] < 0)
			way[axis] *= isElastic ? 1 / (2 + std::abs(overshoot[axis]) / 40) : 0;
	_dragged += way;
	MoveBy(way);
	if (!isElastic)
		MoveBy(Overshoot());
}

void ScrollView::OnDragEnd(const UITouch& /*touch*/)
{
	_isDragging = false;
	// Set even without momentum, since OnFrame must still bring back content that was dragged too
	// far.
	_isMoving = true;
	if (!hasMomentum)
		_speed = Vec2(0);
	onDragFinished.Raise();
}

bool ScrollView::OnWheel(const Vec2& notches)
{
	const bool isAcross = movement == eMovement::Horizontal;
	if (!(isAcross ? CanMoveHorizontally() : CanMoveVertically()))
		return false;
	SpringPanel::Stop(GetPanel());
	// A speed that fades by kFriction covers speed / kFriction in all, so the factor makes one
	// notch worth about 110 units, at 352 units a second to begin with.
	const float push = (notches.y != 0 ? notches.y : notches.x) * kWheelStep * kFriction;
	_speed += isAcross ? Vec2(push, 0) : Vec2(0, -push);
	_isMoving = true;
	return true;
}

/// Runs on real time: lists also move while the game stands still.
void ScrollView::OnFrame()
{
	const float seconds = GetWorld().RealFrameTime();
	if (seconds <= 0)
		return;
	// Emptying the gathered distance each frame lets a finger that rests bring the speed down, so
	// a late release does not throw the list.
	if (_isDragging)
	{
		// Smoothed, so that the last trembling of a finger does not decide where the list goes.
		_speed = glm::mix(_speed, std::exchange(_dragged, Vec2(0)) / seconds, std::min(seconds * 18, 1.0f));
		return;
	}
	if (!_isMoving)
		return;

	const Vec2 overshoot = Overshoot();
	Vec2 way(0);
	for (int axis = 0; axis < 2; ++axis)
	{
		// Beyond an end the speed dies much faster and the content goes back by a share of the
		// rest, about 17 percent in a sixtieth of a second. The exponentials make this independent
		// of the frame rate.
		const bool isOut = std::abs(overshoot[axis]) > 0.5f;
		way[axis] = _speed[axis] * seconds;
		_speed[axis] *= std::exp(-(isOut ? kPullBack * 2 : kFriction) * seconds);
		if (isOut)
			way[axis] += overshoot[axis] * (1 - std::exp(-kPullBack * seconds));
		else if (std::abs(_speed[axis]) < kSlowest)
			_speed[axis] = 0;
	}
	MoveBy(way);
	const Vec2 left = Overshoot();
	if (_speed != Vec2(0) || std::abs(left.x) > 0.5f || std::abs(left.y) > 0.5f)
		return;
	// Cleared before onStopped, so that a listener may start a new movement. The last step removes
	// what is left of the overshoot and ends on whole units.
	_isMoving = false;
	const Vec2 place(Owner().LocalPosition());
	MoveBy(glm::round(place + left) - place);
	onStopped.Raise();
}

void DragSurface::OnLoaded()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
}

SpringPanel& SpringPanel::Begin(Panel& panel, const Vec2& position, float strength)
{
	// A panel has one spring at most, so beginning again just gives it a new goal.
	SpringPanel& spring = panel.Owner().GetOrAdd<SpringPanel>();
	spring._goal = position;
	spring._strength = strength;
	spring._isMoving = true;
	spring.SetEnabled(true);
	return spring;
}

void SpringPanel::Stop(Panel& panel)
{
	if (SpringPanel* spring = panel.Owner().Find<SpringPanel>())
		spring->SetEnabled(false);
}

void SpringPanel::OnFrame()
{
	Panel& panel = *Owner().Find<Panel>();
	const Vec2 place(Owner().LocalPosition());
	const Vec2 next = glm::mix(place, _goal, 1 - std::exp(-_strength * GetWorld().RealFrameTime()));
	// The steps get ever smaller, so the last 0.3 units are taken at once and the goal is met
	// exactly.
	const bool isThere = glm::length(_goal - next) < 0.3f;
	panel.ScrollTo(isThere ? _goal : next);
	if (ScrollView* view = Owner().Find<ScrollView>())
		view->UpdateBars();
	if (!isThere)
		return;
	// Switched off before the calls run, so that one of them may begin the next spring without
	// having it stopped here.
	SetEnabled(false);
	finished.Run(*this);
}
