/*
 * Two helpers for lists in a scroll view, both hooked to it from activation to deactivation. One
 * waits for the end of a drag, picks the child nearest to where the list is heading and scrolls it
 * to the middle. The other follows the moving clip region and shifts children by whole list
 * lengths, so that a few of them serve many indices. There a child's position alone tells its
 * index.
 */
#include "engine/widget/Carousel.h"

#include "engine/scene/World.h"
#include "engine/widget/Pose.h"

#include <algorithm>
#include <cmath>

void CenterOnChild::OnActivated()
{
	if (ScrollView* view = Owner().FindAbove<ScrollView>())
		view->onDragFinished.Add(*this, [this] { Recenter(); });
}

void CenterOnChild::OnDeactivated()
{
	if (ScrollView* view = Owner().FindAbove<ScrollView>())
		view->onDragFinished.Remove(*this);
}

static std::vector<Object*> ActiveChildren(const Object& object)
{
	std::vector<Object*> shown;
	for (Object* child : object.Children())
		if (child->IsActive())
			shown.push_back(child);
	return shown;
}

Vec2 CenterOnChild::MiddleOf(const Object& child) const { return Vec2(PoseIn(child, View().Owner())[3]); }

Vec2 CenterOnChild::MiddleOfView() const { return Vec2(View().GetPanel().FinalClipRegion()); }

// Counts active children only; -1 if none was centred yet or the centred one is hidden.
int CenterOnChild::CenteredIndex() const
{
	const std::vector<Object*> children = ActiveChildren(Owner());
	const auto place = std::find(children.begin(), children.end(), _centered.Get());
	return place != children.end() ? static_cast<int>(place - children.begin()) : -1;
}

void CenterOnChild::CenterOn(Object& child, bool isInstant)
{
	ScrollView& view = View();
	// The list moves by what the child lacks: with the view's middle at 100 and the child at 300
	// it goes 200 back.
	Vec2 way = MiddleOfView() - MiddleOf(child);
	if (view.movement == eMovement::Horizontal)
		way.y = 0;
	else if (view.movement == eMovement::Vertical)
		way.x = 0;
	view.StopMomentum();
	const Vec2 place(view.Owner().LocalPosition());
	if (isInstant)
		view.GetPanel().ScrollTo(glm::round(place + way));
	else
		SpringPanel::Begin(view.GetPanel(), glm::round(place + way), strength);
	if (_centered == &child)
		return;
	_centered = child;
	centered.Run(*this, CenteredIndex());
}

void CenterOnChild::Recenter()
{
	// Where the list would run to by itself, but one item at a time.
	const Vec2 run = View().Momentum() * 0.12f;
	// The run is taken off the middle instead of added to each child: a momentum of -500 gives
	// -60, so a child now 60 beyond the middle is the nearest.
	const Vec2 middle = MiddleOfView() - run;
	Object* nearest = nullptr;
	for (Object* child : ActiveChildren(Owner()))
		if (nearest == nullptr || glm::distance(MiddleOf(*child), middle) < glm::distance(MiddleOf(*nearest), middle))
			nearest = child;
	if (nearest != nullptr)
		CenterOn(*nearest);
}

void WrapContent::OnActivated()
{
	if (ScrollView* view = Owner().FindAbove<ScrollView>())
		view->GetPanel().onClipMoved.Add(*this, [this](Panel&) { Wrap(); });
}

void WrapContent::OnDeactivated()
{
	if (ScrollView* view = Owner().FindAbove<ScrollView>())
		view->GetPanel().onClipMoved.Remove(*this);
}

void WrapContent::OnSceneStart() { Restart(); }

void WrapContent::Restart()
{
	const ScrollView* view = Owner().FindAbove<ScrollView>();
	const bool isAcross = view != nullptr && view->movement == eMovement::Horizontal;
	int index = 0;
	for (Object* child : Owner().Children())
	{
		const float place = static_cast<float>(index * itemSize);
		child->SetLocalPosition(isAcross ? Vec3(place, 0, 0) : Vec3(0, -place, 0));
		FillChild(*child, index++);
	}
	Wrap();
}

int WrapContent::IndexOf(const Object& child) const
{
	const ScrollView* view = Owner().FindAbove<ScrollView>();
	const Vec3& place = child.LocalPosition();
	// Undoes the placing in Restart: in a vertical list with itemSize 100, y = -300 is index 3.
	// Needs a scroll view above.
	return RoundToInt((view->movement == eMovement::Horizontal ? place.x : -place.y) / static_cast<float>(itemSize));
}

void WrapContent::FillChild(Object& child, int index)
{
	const bool isInside = (first == 0 && last == 0) || (index >= first && index <= last);
	child.SetActive(isInside);
	if (isInside && fill)
		fill(child, index);
}

void WrapContent::Wrap()
{
	ScrollView* view = Owner().FindAbove<ScrollView>();
	if (view == nullptr || Owner().ChildCount() == 0)
		return;
	const int axis = view->movement == eMovement::Horizontal ? 0 : 1;
	const float whole = static_cast<float>(itemSize) * static_cast<float>(Owner().ChildCount());
	const Mat4 pose = PoseIn(Owner(), view->Owner());
	const float middle = view->GetPanel().FinalClipRegion()[axis] - pose[3][axis];
	for (Object* child : std::vector<Object*>(Owner().Children()))
	{
		Vec3 place = child->LocalPosition();
		// Whole list lengths to the place nearest the middle: five items of 100 make 500, so with
		// the middle at 320 a child at 0 gets round(0.64) = 1 and goes to 500.
		const float rounds = std::round((middle - place[axis]) / whole);
		if (rounds == 0)
			continue;
		const float before = place[axis];
		place[axis] += rounds * whole;
		child->SetLocalPosition(place);
		// IndexOf reads the position, so the child has to be moved before its index can be checked
		// against the limits.
		const int index = IndexOf(*child);
		if ((first != 0 || last != 0) && (index < first || index > last))
		{
			// Beyond the end there is nothing: it stays where it can be seen.
			place[axis] = before;
			child->SetLocalPosition(place);
			continue;
		}
		FillChild(*child, index);
		view->InvalidateBounds();
	}
}
