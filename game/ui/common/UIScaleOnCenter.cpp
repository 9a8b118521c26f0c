/*
 * Scales, fades and lifts the cards of a scrolling row by their distance from the middle. Init
 * finds the panel above and notes its resting place, from which MoveIndex works out where to
 * scroll; OnLateFrame then compares each card with the panel's offset and reports a new central
 * card. Without a panel both do nothing.
 */
#include "game/ui/common/UIScaleOnCenter.h"

#include "engine/widget/UIKit.h"

#include <algorithm>
#include <cmath>

void UIScaleOnCenter::Init(OnIndexChange callBack)
{
	_callBack = std::move(callBack);
	// Init sets both effects back to none, so SetDragAlpha and SetDragPosY have to be called after
	// it.
	SetDragAlpha(1, 0);
	SetDragPosY(0, 0);
	_panel = Owner().FindAbove<Panel>();
	if (_panel)
		_rest = Vec2(_panel->Owner().LocalPosition()) + _panel->ClipOffset();
}

void UIScaleOnCenter::SetDragAlpha(float startingAlpha, float increaseAlpha)
{
	_startingAlpha = startingAlpha;
	_increaseAlpha = increaseAlpha;
}

void UIScaleOnCenter::SetDragPosY(float startPosY, float endPosY)
{
	_startPosY = startPosY;
	_endPosY = endPosY;
}

void UIScaleOnCenter::MoveIndex(int index, bool isImmediate)
{
	if (!_panel)
		return;
	// A glide that is still under way would otherwise pull the panel away from the new goal.
	SpringPanel::Stop(*_panel);
	// With cells 200 wide, card 3 needs the panel 600 to the left of its rest.
	const Vec2 goal = _rest - Vec2(Owner().Find<Grid>()->cell.x * static_cast<float>(index), 0);
	if (isImmediate)
		_panel->ScrollTo(goal);
	else
		SpringPanel::Begin(*_panel, goal);
}

/// After whatever has scrolled the cards in this frame.
void UIScaleOnCenter::OnLateFrame()
{
	if (!_panel)
		return;
	const Grid& grid = *Owner().Find<Grid>();
	const int axis = grid.arrangement == eArrangement::Horizontal ? 0 : 1;
	// Two cells of 200 give 400. The lower bound of 1 keeps the division below from dividing by
	// zero.
	const float farthest = std::max(grid.cell[axis] * static_cast<float>(childsInvolved), 1.0f);
	const float halfScreen = GetWorld().Get<UIKit>().ScreenSize().x / 2;
	const Vec2 moved = _panel->ClipOffset();
	// A card at this distance or beyond cannot become the central one; if none is nearer, the
	// current one stays.
	float nearest = farthest;
	int center = _current;
	for (int i = 0; i < static_cast<int>(Owner().ChildCount()); i++)
	{
		Object& card = Owner().Child(static_cast<size_t>(i));
		Vec3 place = card.LocalPosition();
		// An end height of 0 or less leaves the cards at the height the grid gave them.
		if (_endPosY > 0)
		{
			place.y = _startPosY + (_endPosY - _startPosY) * Clamp01(std::abs(place.x - moved.x) / halfScreen);
			card.SetLocalPosition(place);
		}
		const float distance = std::abs(place[axis] - moved[axis]);
		const float closeness = std::max(1 - distance / farthest, 0.0f);
		// At 100 of 400 the closeness is 0.75, which with the default scales gives 0.95.
		card.SetLocalScale(startingScale + increaseScale * closeness);
		if (Widget* widget = card.Find<Widget>())
			widget->SetAlpha(_startingAlpha + closeness * _increaseAlpha);
		if (distance < nearest)
		{
			nearest = distance;
			center = i;
		}
	}
	// The new index is stored even without a callback. Since `_current` starts at 0, the first
	// card is not reported when it is in the middle from the beginning.
	if (std::exchange(_current, center) != center && _callBack)
		_callBack(center);
}
