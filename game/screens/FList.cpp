/*
 * Shows a list through a small pool of row copies that are moved and refilled as the view scrolls.
 * Connecting stores the two callbacks and builds the pool; a refresh then sets the scroll bounds
 * and fills the rows. From then on, the late-frame step compares the scroll offset with the index
 * each row holds and refills those that differ. Bounds, places and focus agree because they all go
 * through StartOf.
 */
#include "game/screens/FList.h"

#include "engine/scene/Tween.h"
#include "engine/widget/Button.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"

#include <algorithm>
#include <cmath>

// Building -----------------------------------------------------------------------------------------------------------

void FList::ConnectRows(CountItems count, FillRow fill)
{
	_count = std::move(count);
	_fill = std::move(fill);
	for (const auto& [arrow, operation] :
		{ std::pair{ upArrow, "OnClick_MoveFirst" }, std::pair{ downArrow, "OnClick_MoveLast" } })
		if (Button* button = arrow ? arrow->Find<Button>() : nullptr; button && button->click.IsEmpty())
			button->click.Add(*this, operation);
	Build();
}

void FList::Build()
{
	_screen = GetWorld().Get<UIKit>().ScreenSize();
	// Must run before ViewSize is read below: it may change the clip region, and with it the
	// number of rows needed.
	StretchToBottom();
	for (const Row& row : _rows)
		row.object->DestroyNow();
	_rows.clear();

	kRow->SetActive(false);
	const Vec2 size = itemSize != Vec2(0) ? itemSize : Vec2(Widget::BoundsOf(*kRow, *kRow, true).Size());
	// At least 1 each way, because the line and column counts divide by it.
	_cell = glm::max(size * Vec2(kRow->LocalScale()) + padding, Vec2(1));
	_axis = View().movement == eMovement::Horizontal ? 0 : 1;
	const Vec2 view = GetPanel().ViewSize();
	_perLine = ItemsPerLine(std::max(1, static_cast<int>(view[1 - _axis] / _cell[1 - _axis])));
	constexpr int kFewestExtraLines = 2; // one at each end is cut off while the list scrolls
	// A view of 360 with lines of 100 fits 3; with 3 extra that makes 6 lines, or 12 rows at 2 per
	// line.
	const int lines = std::max(1, static_cast<int>(view[_axis] / SmallestLine())) + std::max(extraLines, kFewestExtraLines);
	for (int i = 0; i < lines * _perLine; i++)
		_rows.push_back({ &kRow->Clone() });

	if (!_extent)
	{
		_extent = &Owner().AddChild("Extent").Add<TouchArea>();
		_extent->SetDepth(-1000);
	}
}

void FList::StretchToBottom()
{
	const UIRoot* root = bottomFixing ? Owner().FindAbove<UIRoot>() : nullptr;
	if (!root)
		return;
	Panel& panel = GetPanel();
	const Vec4 region = panel.BaseClipRegion();
	const float rest = Owner().LocalPosition().y + panel.ClipOffset().y;
	const float top = rest + region.y + region.w / 2;
	// Only the lower edge moves. With an active height of 720, top at 200 and a blank of 20, this
	// gives 360 + 200 - 20 = 540, so the list ends at -340, 20 above -360.
	const float height = static_cast<float>(root->ActiveHeight()) / 2 + top - static_cast<float>(bottomBlank);
	panel.SetBaseClipRegion({ region.x, top - rest - height / 2, region.z, height });
}

void FList::OnActivated()
{
	const auto fit = [this] {
		if (!_fill)
			return;
		const int perLine = _perLine;
		const int first = LineAt(std::max(Scrolled(), 0.0f)) * perLine;
		Build();
		RefreshNotMoveAllItem(); // a window that changes its shape must not lose the player's place
		if (_perLine != perLine)
			SpringSetFocus(first, 0, true);
	};
	UIKit& kit = GetWorld().Get<UIKit>();
	kit.onScreenResized.Add(*this, fit);
	if (kit.ScreenSize() != _screen) // it has changed while another page hid the list
		fit();
}

void FList::OnDeactivated() { GetWorld().Get<UIKit>().onScreenResized.Remove(*this); }

// Showing ------------------------------------------------------------------------------------------------------------

void FList::RefreshAllItem()
{
	UpdateExtent();
	View().ResetPosition();
	ShowRows(true);
}

void FList::RefreshNotMoveAllItem()
{
	UpdateExtent();
	const ScrollView& view = View();
	if (!view.IsDragging() && view.Momentum() == Vec2(0)) // else it comes back by itself, and must not stop under the finger
		View().RestrictWithinBounds(true);
	ShowRows(true);
}

void FList::UpdateExtent()
{
	if (!_extent) // not connected yet
		return;
	// Has to precede ContentsSize, whose StartOf may depend on what is measured here.
	MeasureLines();
	const Vec4 region = GetPanel().BaseClipRegion();
	Vec2 size(region.z, region.w);
	size[_axis] = ContentsSize();
	Vec2 middle(region.x, region.y);
	// Lines up the content's start with the view's. For a view of 360 and content of 1000, the
	// middle moves down 320, so the top stays at 180.
	middle[_axis] += (_axis == 1 ? region.w - size.y : size.x - region.z) / 2;
	_extent->SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
	_extent->Owner().SetLocalPosition({ middle, 0 });
	View().SetContentBounds({ Vec3(middle - size / 2.0f, 0), Vec3(middle + size / 2.0f, 0) });
}

float FList::Scrolled() const
{
	const Vec2& offset = GetPanel().ClipOffset();
	return _axis == 1 ? -offset.y : offset.x;
}

/// Every frame, after whatever has scrolled the list.
void FList::OnLateFrame()
{
	if (_fill)
		ShowRows(false);
}

void FList::ShowRows(bool isAnew)
{
	const int count = TotalItemCount();
	const int rows = static_cast<int>(_rows.size());
	const int first = std::max(LineAt(std::max(Scrolled(), 0.0f)) * _perLine, 0);
	for (int index = first; index < first + rows; index++)
	{
		// With 12 rows and first going from 8 to 10, only rows 8 and 9 are refilled, now with
		// items 20 and 21.
		Row& row = _rows[static_cast<size_t>(index % rows)];
		if (index >= count)
		{
			// Forgets the item, so the row is filled again if the list grows back.
			row.index = -1;
			row.object->SetActive(false);
		}
		else if (isAnew || row.index != index)
			Show(row, index);
	}
	UpdateArrows();
}

void FList::Show(Row& row, int index)
{
	row.index = index;
	row.object->SetName(std::to_string(index));
	row.object->SetLocalPosition({ PlaceOf(index), row.object->LocalPosition().z });
	_fill(*row.object, index);
	row.object->SetActive(true);
}

Vec2 FList::PlaceOf(int index) const
{
	const Vec4 region = GetPanel().BaseClipRegion();
	const int line = index / _perLine;
	const float along = (StartOf(line) + StartOf(line + 1)) / 2;
	const float across = (static_cast<float>(index % _perLine) - static_cast<float>(_perLine - 1) / 2) * _cell[1 - _axis];
	return _axis == 1 ? Vec2(region.x + across, region.y + region.w / 2 - along)
					  : Vec2(region.x - region.z / 2 + along, region.y - across);
}

Object* FList::FindRow(int index) const
{
	for (const Row& row : _rows)
		if (row.index == index)
			return row.object;
	return nullptr;
}

void FList::UpdateArrows()
{
	const auto update = [](Object* arrow, bool isSeen) {
		// Runs every frame, so an unchanged arrow is left alone; otherwise its tweens would keep
		// restarting.
		if (!arrow || arrow->IsActiveSelf() == isSeen)
			return;
		arrow->SetActive(isSeen);
		if (isSeen)
			RestartTweens(*arrow);
	};
	const float quarter = _cell[_axis] / 4;
	update(upArrow, IsScroll() && Scrolled() > quarter);
	update(downArrow, IsScroll() && Scrolled() + ViewSize() < ContentsSize() - quarter);
}

// Scrolling ----------------------------------------------------------------------------------------------------------

void FList::SpringSetFocus(int index, float ratio, bool isImmediate)
{
	Panel& panel = GetPanel();
	View().StopMomentum();
	SpringPanel::Stop(panel);
	const int line = std::clamp(index / _perLine, 0, std::max(LineCount() - 1, 0));
	const float soft = panel.Clipping() == eClipping::Soft ? panel.ClipSoftness()[_axis] : 0;
	const float lineSize = StartOf(line + 1) - StartOf(line);
	// Keeps the line clear of the soft edges. For a line from 500 to 600, a view of 360 and
	// softness 10, ratio 0 gives 490 and ratio 1 gives 250.
	const float wanted = StartOf(line) - soft - ratio * (ViewSize() - 2 * soft - lineSize);
	// Never below -soft, so the clamp stays valid when the content is shorter than the view.
	const float last = std::max(ContentsSize() - ViewSize() + soft, -soft);
	const float place = std::floor(std::clamp(wanted, -soft, last));

	Vec2 goal = Vec2(Owner().LocalPosition()) + panel.ClipOffset();
	goal[_axis] += _axis == 1 ? place : -place;
	if (!isImmediate)
	{
		SpringPanel::Begin(panel, goal);
		return;
	}
	panel.ScrollTo(goal);
	View().UpdateBars();
	ShowRows(false);
}
