#pragma once

#include "engine/scene/Class.h"
#include "engine/scene/Object.h"

/// Stretches the widget or the panel's clip rectangle on its object between the edges of another one, and follows it.
/// Each edge stands at a share of the other's width or height plus some units: left="0 20" right="1 -20".
class EdgeAnchor : public Component
{
	FIELDS(EdgeAnchor, stretchTo, left, right, bottom, top, horizontal, vertical, isSafe, once)

public:
	/// Takes the place that it should have now.
	void Pin();

	Object* stretchTo = nullptr; // a widget or panel; null: the parent, or the screen where that is neither
	Vec2 left{ 0, 0 };
	Vec2 right{ 1, 0 };
	Vec2 bottom{ 0, 0 };
	Vec2 top{ 1, 0 };
	bool horizontal = true; // which edges it moves
	bool vertical = true;
	bool isSafe = false; // keeps clear of a notch, where it is stretched to the screen
	bool once = false;   // only when it is shown and when the screen's size changes

private:
	void OnActivated() override;
	void OnDeactivated() override;
	void OnLateFrame() override;

	Rect TargetRect() const;
	/// Where its edges should stand now.
	Rect Place() const;

	Rect _last;
};
