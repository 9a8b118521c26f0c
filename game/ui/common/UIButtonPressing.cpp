/*
 * Sorts one touch into tap, long press, charge or swipe. OnPress starts a timer for each timed
 * kind, and OnFrame watches for a swipe or handles the release. Whichever kind comes first sets
 * _isUsed, which keeps the later click from counting as a tap.
 */
#include "game/ui/common/UIButtonPressing.h"

#include "engine/device/Input.h"
#include "game/base/Application.h"

#include <algorithm>

void UIButtonPressing::Init()
{
	// This also takes off lockCharge, so a lock does not outlast the press.
	lockCharge = _isDown = _isReleased = _isUsed = false;
	_direction = None;
	deltaTime = 0;
}

/// A hidden button gets no release, so its press ends here.
void UIButtonPressing::OnDeactivated()
{
	Button::OnDeactivated();
	_longPress.Cancel();
	_charge.Cancel();
	_isDown = _isReleased = _isUsed = false;
}

void UIButtonPressing::OnPress(const UITouch& touch, bool isDown)
{
	// Nothing new begins until the last release has been handled.
	if (_isReleased)
		return;
	Button::OnPress(touch, isDown);
	_start = touch.position;
	_isDown = isDown;
	const double now = GetWorld().GameTime();
	if (!isDown)
	{
		if (_releasedAt >= 0)
			deltaTime = now - _releasedAt;
		_releasedAt = _releasedAt >= 0 ? -1 : now;
		_longPress.Cancel();
		_charge.Cancel();
		_isReleased = true;
		return;
	}
	if (pressOnClick)
		OnClick(touch);
	if (!_isDown) // the click has hidden the button
		return;
	if (pressingTime > 0)
		_longPress.Start(WaitForLongPress());
	if (chargeTime > 0)
	{
		_pressedAt = now;
		pressingCount = 0;
		_charge.Start(WaitForCharge());
	}
}

Task UIButtonPressing::WaitForLongPress()
{
	co_await Seconds(pressingTime);
	_isUsed = true;
	pressing.Run(*this);
}

Task UIButtonPressing::WaitForCharge()
{
	pressStart.Run(*this);
	co_await Seconds(chargeTime);
	// A lock set during the wait stops the charge here.
	if (lockCharge)
		co_return;
	_isUsed = true;
	chargeStart.Run(*this);
}

/// Letting go is handled a frame later, so that a click comes first.
void UIButtonPressing::OnFrame()
{
	Button::OnFrame();
	if (_isReleased)
		Release();
	else if (_isDown)
		CheckSwipe();
}

void UIButtonPressing::CheckSwipe()
{
	const Vec2 way = GetWorld().Get<Input>().PointerPosition() - _start;
	const Widget* widget = Owner().Find<Widget>();
	// On a button 100 wide, the pointer must move more than 50.5 along one axis. A way of (60,
	// -20) is a swipe to the right.
	const float least = (widget ? static_cast<float>(widget->Width()) / 2 : 0) + 0.5f;
	const bool isAcross = std::abs(way.x) > std::abs(way.y);
	if (std::max(std::abs(way.x), std::abs(way.y)) <= least)
		return;
	_direction = isAcross ? (way.x < 0 ? Left : Right) : (way.y < 0 ? Down : Up);
	(isAcross ? gestureSide : gestureUp).Run(*this);
	// Init clears the direction, so handlers must read it during the call above.
	Init();
	_isUsed = true;
}

void UIButtonPressing::Release()
{
	// Cleared first, so that a click raised by a handler cannot enter here again.
	_isReleased = false;
	touchEnd.Run(*this);
	if (_isUsed)
	{
		if (lockCharge || maxChargeCount < 1)
			return Init();
		// With a chargeTime of 0.8, letting go after 2 seconds gives 2.5 steps, cut to 2 and then
		// limited to maxChargeCount. Half a second gives 0, so a mere long press goes on to
		// `pressed`.
		const double steps = chargeTime > 0 ? (GetWorld().GameTime() - _pressedAt) / chargeTime : 0;
		pressingCount = std::clamp(static_cast<int>(steps), 0, maxChargeCount);
		if (pressingCount > 0)
		{
			chargeEnd.Run(*this);
			return Init();
		}
	}
	pressed.Run(*this);
	pressEnd.Run(*this);
	Init();
}

void UIButtonPressing::OnClick(const UITouch& touch)
{
	if (!_isUsed)
		Button::OnClick(touch);
	else if (_isReleased)
		Release();
}

/// In the lobby, leaving the button ends the press, so that lists can be dragged by their rows.
void UIButtonPressing::OnDragOut(const UITouch& touch)
{
	Button::OnDragOut(touch);
	if (Application::Instance().SceneType != eSceneType::Lobby || !_isDown || !touch.under)
		return;
	_longPress.Cancel();
	_charge.Cancel();
	pressed.Run(*this);
	Init();
}
