/*
 * Places the children of an object in equal cells or in a table fitted to their sizes.
 * RepositionLater gathers requests into one callback of the layout phase, while Reposition works
 * at once; both end in the subclass's Arrange with the children that take a place. Afterwards a
 * scroll view above renews its bounds and bars, and listeners are called.
 */
#include "engine/widget/Grid.h"

#include "engine/widget/ScrollView.h"
#include "engine/widget/UIKit.h"

#include <algorithm>
#include <cmath>

std::vector<Object*> Arrangement::ShownChildren() const
{
	std::vector<Object*> shown;
	for (Object* child : Owner().Children())
		if (withHidden || child->IsActiveSelf())
			shown.push_back(child);
	return shown;
}

Object* Arrangement::ChildAt(int index) const
{
	const std::vector<Object*> shown = ShownChildren();
	return index >= 0 && index < static_cast<int>(shown.size()) ? shown[static_cast<std::size_t>(index)] : nullptr;
}

void Arrangement::OnActivated()
{
	if (_isWaiting || !std::exchange(_wasShown, true))
	{
		// Cleared first, or RepositionLater would take the old request for one already queued and
		// return.
		_isWaiting = false;
		RepositionLater();
	}
}

void Arrangement::RepositionLater()
{
	if (std::exchange(_isWaiting, true) || !IsActive())
		return; // an inactive one remembers it until it is shown
	// A direct Reposition in the meantime clears _isWaiting, and this call then does nothing. If
	// the object was hidden meanwhile, the flag stays and OnActivated asks again.
	GetWorld().Get<UIKit>().AtLayout(*this, [this] {
		if (_isWaiting && IsActive())
			Reposition();
	});
}

void Arrangement::Reposition()
{
	_isWaiting = false;
	_wasShown = true;
	Arrange(ShownChildren());
	if (ScrollView* view = Owner().FindAbove<ScrollView>())
	{
		view->InvalidateBounds();
		view->UpdateBars();
	}
	onRepositioned.Raise();
}

void Arrangement::Place(Object& child, const Vec2& position)
{
	const Vec3 next(position, child.LocalPosition().z);
	if (child.LocalPosition() != next)
		child.SetLocalPosition(next);
}

void Grid::Arrange(const std::vector<Object*>& children)
{
	if (children.empty())
		return;
	const int count = static_cast<int>(children.size());
	const int line = perLine > 0 ? std::min(perLine, count) : count;
	// Rounded up: 7 children at 3 in a line make 3 lines.
	const int lines = (count + line - 1) / line;
	const bool isAcross = arrangement == eArrangement::Horizontal;
	const Vec2 cells(isAcross ? line : lines, isAcross ? lines : line);
	// Children stand in the middle of their cells; the pivot moves the whole block.
	const Vec2 place = PlaceOf(pivot);
	const Vec2 first(-(cells.x - 1) * place.x * cell.x, (cells.y - 1) * (1 - place.y) * cell.y);
	for (int i = 0; i < count; ++i)
	{
		// With 3 in a line, child 5 gets column 2 and row 1 when going across, otherwise column 1
		// and row 2.
		const int column = isAcross ? i % line : i / line;
		const int row = isAcross ? i / line : i % line;
		Place(*children[static_cast<std::size_t>(i)],
			first + Vec2(static_cast<float>(column) * cell.x, static_cast<float>(-row) * cell.y));
	}
}

void Table::Arrange(const std::vector<Object*>& children)
{
	if (children.empty())
		return;
	const std::size_t perRow = columns > 0 ? static_cast<std::size_t>(columns) : children.size();
	std::vector<Bounds> bounds;
	// No more columns than children, or padding would count for empty ones.
	std::vector<float> widths(std::min(perRow, children.size()));
	std::vector<float> heights((children.size() + perRow - 1) / perRow);
	for (std::size_t i = 0; i < children.size(); ++i)
	{
		Bounds own = Widget::BoundsOf(*children[i], Owner(), !children[i]->IsActive());
		if (own.IsEmpty())
			own.Add(children[i]->LocalPosition());
		bounds.push_back(own);
		widths[i % perRow] = std::max(widths[i % perRow], own.Size().x);
		heights[i / perRow] = std::max(heights[i / perRow], own.Size().y);
	}

	Vec2 whole = padding * Vec2(widths.size() - 1, heights.size() - 1);
	for (const float width : widths)
		whole.x += width;
	for (const float height : heights)
		whole.y += height;
	const Vec2 place = PlaceOf(pivot);
	const Vec2 corner(-whole.x * place.x, whole.y * (1 - place.y)); // upper left

	const Vec2 inCell = PlaceOf(cellPivot);
	// y is the lower edge of a row when going upwards and the upper edge otherwise. Heights 30 and
	// 20 with padding 10, from a corner at 0, put the rows' bottoms at -30 and -60, or upwards at
	// -60 and -20.
	float y = upwards ? corner.y - whole.y : corner.y;
	for (std::size_t row = 0; row < heights.size(); ++row)
	{
		const float bottom = upwards ? y : y - heights[row];
		float x = corner.x;
		for (std::size_t i = row * perRow; i < std::min((row + 1) * perRow, children.size()); ++i)
		{
			const Vec2 room(widths[i % perRow] - bounds[i].Size().x, heights[row] - bounds[i].Size().y);
			const Vec2 target = Vec2(x, bottom) + room * inCell;
			// Shifts the child by the way from its bounds' lowest corner to the target, since its
			// position may lie elsewhere in them. Rounding keeps it on whole units.
			Place(*children[i], glm::round(Vec2(children[i]->LocalPosition()) + target - Vec2(bounds[i].lowest)));
			x += widths[i % perRow] + padding.x;
		}
		y += (heights[row] + padding.y) * (upwards ? 1.0f : -1.0f);
	}
}
