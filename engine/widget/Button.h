#pragma once

#include "engine/scene/Call.h"
#include "engine/widget/Image.h"
#include "engine/widget/Spring.h"
#include "engine/widget/UIEvents.h"

/// Something to press. Its own widget, or another one, shows the state: hovered, pressed, switched off. Switching the
/// component off greys it, and taps end there.
class Button : public Component, public TouchListener
{
	FIELDS(Button, click, disabled, target, hoverColor, pressedColor, disabledColor, pressedScale, pressedSprite, disabledSprite)

public:
	/// Run in order at a click with the finger or the left button.
	CallList click;

	/// Also while its object is inactive.
	void SetEnabled(bool enabled);
	bool disabled = false; // only where a template says so: it starts switched off
	bool IsPressed() const { return _isPressed && !_isOut; }

	Widget* target = nullptr; // shows the states; null: the widget on the same object
	Color hoverColor{ 0.90f, 0.93f, 1, 1 };
	Color pressedColor{ 0.74f, 0.78f, 0.88f, 1 };
	Color disabledColor{ 0.75f, 0.75f, 0.8f, 0.55f };
	float pressedScale = 0.95f;
	std::string pressedSprite; // instead of the normal one; empty: the same
	std::string disabledSprite;

protected:
	void OnLoaded() override;
	void OnCreated() override;
	void OnActivated() override;
	void OnDeactivated() override;
	void OnFrame() override;
	void OnHover(bool isOver) override { _isHovered = isOver; }
	void OnPress(const UITouch& touch, bool isDown) override;
	void OnClick(const UITouch& touch) override;
	void OnDragOut(const UITouch& /*touch*/) override { _isOut = true; }
	void OnDragOver(const UITouch& /*touch*/) override { _isOut = false; }

private:
	Widget* Target() const;
	void ShowEnabled();
	void ShowSprite(const std::string& other);
	void Rest();

	std::string _normalSprite;
	Color _shown; // tint of the present moment
	Spring _scale{ 1 };
	Vec3 _restScale{ 1 }; // of the object, before it was pressed
	bool _isScaled = false;
	bool _isPressed = false;
	bool _isOut = false; // the finger left it while pressed
	bool _isHovered = false;
};

/// Notices a finger that stays: after the delay it calls `hold`, and letting go is no click then. With `repeat` it goes on
/// calling, faster and faster, for buttons that count up.
class HoldButton : public Component, public TouchListener
{
	FIELDS(HoldButton, hold, released, delay, repeat, ring, ringTime)

public:
	CallList hold;
	CallList released; // after a hold
	float delay = 0.8f;
	float repeat = 0;            // seconds; 0: only once
	ImageWidget* ring = nullptr; // fills up during the last part of the delay
	float ringTime = 0.25f;

private:
	void OnActivated() override { ShowRing(0); }
	void OnDeactivated() override { End(); }
	void OnPress(const UITouch& touch, bool isDown) override;
	void OnDragOut(const UITouch& /*touch*/) override { End(); }
	Task Wait();
	void End();
	void ShowRing(float amount);

	bool _isHeld = false;
	TaskSlot _waiting;
};
