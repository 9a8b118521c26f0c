#include "engine/widget/Slider.h"

#include "engine/scene/World.h"
#include "engine/widget/Pose.h"

#include <algorithm>
#include <cmath>

constexpr float kShortestBar = 28;

void ProgressBar::OnLoaded()
{
	Measure();
	value = RoundToStep(value);
	Show();
}

void ProgressBar::OnCreated()
{
	Measure();
	Show();
}

void ProgressBar::Measure()
{
	if (_track.width > 0)
		return;
	const Widget* whole = foreground != nullptr ? foreground : Owner().Find<Widget>();
	if (whole == nullptr)
		return;
	const Bounds bounds = whole->BoundsIn(Owner());
	_track = { bounds.lowest.x, bounds.lowest.y, bounds.Size().x, bounds.Size().y };
}

Rect ProgressBar::Track() const
{
	return _track;
}

float ProgressBar::RoundToStep(float share) const
{
	const float last = static_cast<float>(steps - 1);
	return steps < 2 ? Clamp01(share) : std::round(Clamp01(share) * last) / last;
}

void ProgressBar::SetValue(float newValue, bool silently)
{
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

void ProgressBar::Show()
{
	if (foreground != nullptr && foreground->Type() == eImageType::Filled)
		foreground->SetFillAmount(value);
	else if (foreground != nullptr)
	{
		foreground->SetSize(RoundToInt(IsAcross() ? _track.width * value : _track.width),
			RoundToInt(IsAcross() ? _track.height : _track.height * value));
		foreground->SetTint({ 1, 1, 1, value > 0 ? 1.0f : 0.0f });
	}
	if (thumb == nullptr)
		return;
	const float share = IsReversed() ? 1 - value : value;
	Vec3 position = thumb->LocalPosition();
	if (IsAcross())
		position.x = std::round(_track.x + _track.width * share);
	else
		position.y = std::round(_track.y + _track.height * share);
	thumb->SetLocalPosition(position);
}

void Slider::OnLoaded()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
	ProgressBar::OnLoaded();
}

void Slider::OnCreated()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
	ProgressBar::OnCreated();
}

void Slider::OnPress(const UITouch& touch, bool isDown)
{
	if (!touch.IsMainButton())
		return;
	_isDragged = isDown;
	if (isDown)
		SetValue(ShareAt(touch.position));
	else
		released.Run(*this, Value());
}

void Slider::OnDrag(const UITouch& touch)
{
	SetValue(ShareAt(touch.position));
}

float Slider::ShareAt(const Vec2& pixel) const
{
	const Vec2 point = GetWorld().Get<UIEvents>().PointOn(Owner(), pixel);
	const Rect track = Track();
	const float share = IsAcross() ? (point.x - track.x) / track.width : (point.y - track.y) / track.height;
	return IsReversed() ? 1 - share : share;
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
	foreground->SetSize(RoundToInt(bar.width), RoundToInt(bar.height));
	const Vec2 place = Vec2(bar.x, bar.y) + bar.Size() * PlaceOf(foreground->Pivot());
	if (&foreground->Owner() != &Owner())
		foreground->Owner().SetLocalPosition({ place, 0 });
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
	Slider::OnPress(touch, isDown);
}

float ScrollBar::ShareAt(const Vec2& pixel) const
{
	const Vec2 point = GetWorld().Get<UIEvents>().PointOn(Owner(), pixel);
	const Rect track = Track();
	const float room = (IsAcross() ? track.width : track.height) - BarLength();
	const float start = (IsAcross() ? point.x - track.x : point.y - track.y) - _grip;
	const float share = room > 0 ? start / room : 0;
	return IsReversed() ? 1 - share : share;
}
