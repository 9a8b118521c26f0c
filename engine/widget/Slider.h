#pragma once

#include "engine/scene/Call.h"
#include "engine/widget/Image.h"
#include "engine/widget/UIEvents.h"

enum class eBarDirection
{
	LeftToRight,
	RightToLeft,
	BottomToTop,
	TopToBottom,
};
ENUM_NAMES(eBarDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

/// Shows a share of something by the length of a bar.
class ProgressBar : public Component
{
public:
	FIELDS(ProgressBar, value, steps, foreground, thumb, direction, padding, changed)

	float Value() const { return value; }
	/// 0 to 1, taken to the nearest step. Calls `changed` unless it is to be silent.
	void SetValue(float newValue, bool silently = false);
	/// Number of values that it can take; below 2 it takes any.
	int Steps() const { return steps; }
	void SetSteps(int newSteps);
	/// The lowest value that can be chosen. It stands at the bar's start; 1 leaves nothing to choose, and no thumb.
	void SetLeast(float newLeast);

	CallList changed; // gets the value
	/// Filled images show a part of themselves; others are put into the widget on this object, as long as the value says.
	ImageWidget* foreground = nullptr;
	Object* thumb = nullptr; // stands at the end of the bar
	eBarDirection direction = eBarDirection::LeftToRight;
	float padding = 0; // between the widget's edge and the bar

protected:
	void OnLoaded() override;
	void OnActivated() override;
	void OnLateFrame() override;
	virtual void Show();

	bool IsAcross() const { return direction <= eBarDirection::RightToLeft; }
	bool IsReversed() const { return direction == eBarDirection::RightToLeft || direction == eBarDirection::TopToBottom; }
	/// The full bar, in this object's space.
	Rect Track() const;
	void PutForeground(const Rect& place);
	float RoundToStep(float share) const;
	float Least() const { return _least; }

	float value = 0;
	int steps = 0;

private:
	Rect _shownTrack;
	float _least = 0;
};

/// A progress bar that can be dragged.
class Slider : public ProgressBar, public TouchListener
{
public:
	COMPONENT(Slider)

	CallList released; // the finger has let go of it
	bool IsDragged() const { return _isDragged; }

protected:
	void OnLoaded() override;
	void OnActivated() override;
	void OnDeactivated() override { _isDragged = false; }
	void OnPress(const UITouch& touch, bool isDown) override;
	bool WantsDrag(const UITouch& /*touch*/) override { return true; }
	void OnDrag(const UITouch& touch) override;
	/// Share of the track at a pixel.
	virtual float ShareAt(const Vec2& pixel) const;

private:
	bool _isDragged = false;
};

/// Shows which part of a list is visible, and scrolls it.
class ScrollBar : public Slider
{
public:
	FIELDS(ScrollBar, barSize)

	/// The visible share of the content.
	void SetBarSize(float newSize);

protected:
	void Show() override;
	void OnPress(const UITouch& touch, bool isDown) override;
	float ShareAt(const Vec2& pixel) const override;

private:
	float BarLength() const;

	float barSize = 1;
	float _grip = 0; // where on the bar the finger holds it
};
