/// A button that knows a tap from a long press, a charged press and a swipe. Templates name what each sets off.
#pragma once

#include "engine/widget/Button.h"

class UIButtonPressing : public Button
{
public:
	FIELDS(UIButtonPressing, pressStart, pressing, chargeStart, chargeEnd, pressed, pressEnd, gestureUp, gestureSide, touchEnd,
		pressingTime, chargeTime, maxChargeCount, pressOnClick)

	enum eSelectDirection
	{
		None,
		Up,
		Right,
		Left,
		Down,
	};

	CallList pressStart;  // the finger is down, and charging has begun
	CallList pressing;    // it has stayed long enough for a long press
	CallList chargeStart; // and long enough to be charged
	CallList chargeEnd;   // let go when charged
	CallList pressed;     // let go otherwise
	CallList pressEnd;    // after that
	CallList gestureUp;   // swiped up or down
	CallList gestureSide; // swiped left or right
	CallList touchEnd;    // let go in any way, before all others

	float pressingTime = 0.2f; // 0: no long press
	float chargeTime = 0.8f;   // 0: no charging
	int maxChargeCount = 1;
	bool pressOnClick = true; // the press itself clicks already

	bool lockCharge = false;
	int pressingCount = 0; // steps of the last charge
	double deltaTime = 0;  // seconds between the last two releases
	eSelectDirection selecteDirection() const { return _direction; }
	void Init();

protected:
	void OnPress(const UITouch& touch, bool isDown) override;
	void OnClick(const UITouch& touch) override;
	void OnDragOut(const UITouch& touch) override;
	void OnFrame() override;
	void OnDeactivated() override;

private:
	Task WaitForLongPress();
	Task WaitForCharge();
	void CheckSwipe();
	void Release();

	bool _isDown = false;
	bool _isReleased = false; // handled in the next frame
	bool _isUsed = false;     // as a long press, a charge or a swipe: letting go is no tap
	eSelectDirection _direction = None;
	Vec2 _start{ 0 };
	double _pressedAt = 0;
	double _releasedAt = -1;
	TaskSlot _longPress, _charge;
};
