#pragma once

#include "engine/render/Camera.h"
#include "engine/widget/Widget.h"

enum class eAnchorSide
{
	BottomLeft,
	Left,
	TopLeft,
	Top,
	TopRight,
	Right,
	BottomRight,
	Bottom,
	Center,
};
ENUM_NAMES(eAnchorSide, BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center)

/// Pins its object to a side or corner of the screen, of a panel or of a widget: when it starts, whenever it is shown
/// again, and when the screen's size changes. In between it costs nothing.
class UIAnchor : public Component
{
	FIELDS(UIAnchor, uiCamera, container, side, runOnlyOnce, relativeOffset, pixelOffset, widgetContainer)

public:
	Camera* uiCamera = nullptr;  // its picture is the reference without a container; null: the one that draws the object's layer
	Object* container = nullptr; // its widget, its panel, or all widgets below it
	eAnchorSide side = eAnchorSide::Center;
	bool runOnlyOnce = true;
	Vec2 relativeOffset{ 0 };          // shares of the reference's width and height
	Vec2 pixelOffset{ 0 };             // in its units
	Widget* widgetContainer = nullptr; // older screens name the container this way

	void Update_Resize();

private:
	void OnCreated() override { runOnlyOnce = true; }
	void OnActivated() override;
	void OnSceneStart() override;
	void OnDeactivated() override;

	void FindPlace();
	void ScreenSizeChanged();
	void PinToCamera(Vec2 point);
	void MoveTo(const Vec3& point);
	Vec2 PointOf(const Rect& rect) const;

	bool _hasStarted = false;
};
