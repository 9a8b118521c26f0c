/*
 * Bars that show a value from 0 to 1, and turn touches back into one. SetValue rounds, stores,
 * shows and then reports; presses and drags go through it with the result of ShareAt, which undoes
 * the geometry of Show. ScrollBar replaces both: its bar keeps its length and moves along the
 * track.
 */
#include "engine/widget/Slider.h"

#include "engine/scene/World.h"

#include <algorithm>
#include <cmath>

constexpr float kShortestBar = 28;

void ProgressBar::OnLoaded()
{
	// A loaded value may lie between two steps. It is corrected without a call of `changed`.
	value = RoundToStep(value);
	Show();
}

void ProgressBar::OnActivated() { Show(); }

void ProgressBar::OnLateFrame()
{
	// Its widget may be stretched with the screen.
	if (Track() != _shownTrack)
	{
		_shownTrack = Track();
		Show();
	}
}

Rect ProgressBar::Track() const
{
	const Widget* own = Owner().Find<Widget>();
	const Rect whole = own != nullptr ? own->LocalRect() : Rect();
	return { whole.x + padding, whole.y + padding, whole.width - 2 * padding, whole.height - 2 * padding };
}

void ProgressBar::PutForeground(const Rect& place)
{
	foreground->SetSize(RoundToInt(place.width), RoundToInt(place.height));
	// A foreground on this very object is only resized: moving it would move the whole bar.
	if (&foreground->Owner() == &Owner())
		return;
	const Vec2 position = Vec2(place.x, place.y) + foreground->Size() * PlaceOf(foreground->Pivot());
	foreground->Owner().SetLocalPosition({ position, foreground->Owner().LocalPosition().z });
}

float ProgressBar::RoundToStep(float share) const
{
	// With 5 steps, 0.6 becomes round(0.6 * 4) / 4 = 0.5.
	const float last = static_cast<float>(steps - 1);
	return steps < 2 ? Clamp01(share) : std::round(Clamp01(share) * last) / last;
}

void ProgressBar::SetValue(float newValue, bool silently)
{
	// Rounded before the comparison, so a drag within one step reports nothing.
	newValue = RoundToStep(newValue);
	if (newValue == value)
		return;
	value = newValue;
	Show();
	if (!silently)
		changed.Run(*this, value);
}

void ProgressBar::SetSteps(int newSteps)
{
	steps = newSteps;
	SetValue(value);
}

void ProgressBar::SetLeast(float newLeast)
{
	_least = Clamp01(newLeast);
	if (thumb != nullptr)
		thumb->SetActive(_least < 1);
	Show();
}

void ProgressBar::Show()
{
	const Rect track = Track();
	// With a least of 0.2, a value of 0.6 fills (0.6 - 0.2) / 0.8 = half of the bar. A least of 1
	// would divide by zero, and shows a full bar.
	const float fill = _least < 1 ? Clamp01((value - _least) / (1 - _least)) : 1;
	const float share = IsReversed() ? 1 - fill : fill;
	if (foreground != nullptr && foreground->Type() == eImageType::Filled)
		foreground->SetFillAmount(fill);
	else if (foreground != nullptr)
	{
		Rect bar = track;
		(IsAcross() ? bar.width : bar.height) *= fill;
		// A reversed bar ends at the far edge: on a track of 200, a fill of 0.25 is 50 long and
		// starts at 150.
		if (IsReversed())
			(IsAcross() ? bar.x : bar.y) += (IsAcross() ? track.width : track.height) * share;
		PutForeground(bar);
		foreground->SetTint({ 1, 1, 1, fill > 0 ? 1.0f : 0.0f });
	}
	if (thumb == nullptr)
		return;
	Vec3 position = thumb->LocalPosition();
	if (IsAcross())
		position.x = std::round(track.x + track.width * share);
	else
		position.y = std::round(track.y + track.height * share);
	thumb->SetLocalPosition(position);
}

void Slider::OnLoaded()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
	ProgressBar::OnLoaded();
}

void Slider::OnActivated()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
	ProgressBar::OnActivated();
}

void Slider::OnPress(const UITouch& touch, bool isDown)
{
	if (!touch.IsMainButton())
		return;
	// Set before the handlers run, so that they see the current state in IsDragged.
	_isDragged = isDown;
	if (isDown)
		SetValue(ShareAt(touch.position));
	else
		released.Run(*this, Value());
}

void Slider::OnDrag(const UITouch& touch) { SetValue(ShareAt(touch.position)); }

float Slider::ShareAt(const Vec2& pixel) const
{
	const Vec2 point = GetWorld().Get<UIEvents>().PointOn(Owner(), pixel);
	const Rect track = Track();
	const float share = IsAcross() ? (point.x - track.x) / track.width : (point.y - track.y) / track.height;
	// The inverse of the fill in Show: the middle of the track gives 0.2 + 0.8 * 0.5 = 0.6 for a
	// least of 0.2.
	return Least() + (1 - Least()) * Clamp01(IsReversed() ? 1 - share : share);
}

void ScrollBar::SetBarSize(float newSize)
{
	newSize = Clamp01(newSize);
	if (barSize == newSize)
		return;
	barSize = newSize;
	Show();
}

float ScrollBar::BarLength() const
{
	const float whole = IsAcross() ? Track().width : Track().height;
	// On a track shorter than kShortestBar the bar takes all of it; std::clamp must not get a
	// lower bound above the upper one.
	return std::clamp(whole * barSize, std::min(kShortestBar, whole), whole);
}

void ScrollBar::Show()
{
	if (foreground == nullptr)
		return;
	const Rect track = Track();
	const float share = IsReversed() ? 1 - Value() : Value();
	Rect bar = track;
	(IsAcross() ? bar.width : bar.height) = std::round(BarLength());
	(IsAcross() ? bar.x : bar.y) += std::round((IsAcross() ? track.width - bar.width : track.height - bar.height) * share);
	PutForeground(bar);
}

void ScrollBar::OnPress(const UITouch& touch, bool isDown)
{
	if (isDown && foreground != nullptr)
	{
		// Held where the finger is; beside the bar, by its middle.
		const Vec2 point = GetWorld().Get<UIEvents>().PointOn(foreground->Owner(), touch.position);
		const Rect bar = foreground->LocalRect();
		_grip = bar.Contains(point) ? (IsAcross() ? point.x - bar.x : point.y - bar.y) : BarLength() / 2;
	}
	// Comes last, since it calls ShareAt, which needs the new grip.
	Slider::OnPress(touch, isDown);
}

float ScrollBar::ShareAt(const Vec2& pixel) const
{
	const Vec2 point = GetWorld().Get<UIEvents>().PointOn(Owner(), pixel);
	const Rect track = Track();
	// The bar's start can travel this far. If the bar fills the track there is no room, and the
	// division is left out. SetValue clamps what lies beyond the ends.
	const float room = (IsAcross() ? track.width : track.height) - BarLength();
	const float start = (IsAcross() ? point.x - track.x : point.y - track.y) - _grip;
	const float share = room > 0 ? start / room : 0;
	return IsReversed() ? 1 - share : share;
}
