/*
 * Turns touches into the looks and calls of a button. Presses, hovers and drags set flags, and
 * OnFrame moves tint and scale towards the state these give; switching on or off sets tint, grey
 * and sprite at once in ShowEnabled. The hold button works by a task instead: a press starts Wait,
 * and letting go, dragging out or deactivation ends it through End.
 */
#include "engine/widget/Button.h"

#include "engine/scene/World.h"
#include "engine/widget/Image.h"

#include <algorithm>

constexpr float kFadeTime = 0.08f; // seconds from one state's colour to the next

Widget* Button::Target() const { return target != nullptr ? target : Owner().Find<Widget>(); }

void Button::SetEnabled(bool enabled)
{
	if (enabled == IsEnabled())
		return;
	Component::SetEnabled(enabled);
	ShowEnabled();
}

void Button::OnLoaded()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
	if (disabled)
		Component::SetEnabled(false);
	ShowEnabled();
}

void Button::OnCreated()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
}

void Button::OnActivated() { Rest(); }

void Button::OnDeactivated()
{
	_isPressed = _isHovered = false;
	Rest();
}

// Ends a press animation at once. The size goes back only if OnFrame had changed it, since
// otherwise _restScale may be out of date.
void Button::Rest()
{
	if (std::exchange(_isScaled, false))
		Owner().SetLocalScale(_restScale);
	_scale = { 1 };
	ShowEnabled();
}

void Button::ShowEnabled()
{
	Widget* shown = Target();
	if (shown == nullptr)
		return;
	_shown = IsEnabled() ? Color() : disabledColor;
	shown->SetTint(_shown);
	shown->SetGrey(!IsEnabled());
	ShowSprite(IsEnabled() ? std::string() : disabledSprite);
}

// _normalSprite holds a name only while another sprite is on show. The first change fills it, so
// going from pressed to disabled doesn't take the pressed sprite for the normal one; an empty
// `other` puts it back and clears it.
void Button::ShowSprite(const std::string& other)
{
	Sprite* sprite = dynamic_cast<Sprite*>(Target());
	if (sprite == nullptr || (other.empty() && _normalSprite.empty()))
		return;
	if (other.empty())
		sprite->SetSprite(std::exchange(_normalSprite, {}));
	else
	{
		if (_normalSprite.empty())
			_normalSprite = sprite->SpriteName();
		sprite->SetSprite(other);
	}
}

void Button::OnPress(const UITouch& touch, bool isDown)
{
	if (!touch.IsMainButton())
		return;
	_isPressed = isDown;
	_isOut = false;
	ShowSprite(isDown ? pressedSprite : std::string());
}

void Button::OnClick(const UITouch& touch)
{
	if (touch.IsMainButton())
		click.Run(*this);
}

/// Moves the colour and the size towards those of the state. In real time: menus also work while the game stands still.
void Button::OnFrame()
{
	const Color goal = IsPressed() ? pressedColor : _isHovered ? hoverColor : Color();
	const float scale = IsPressed() ? pressedScale : 1;
	const float seconds = GetWorld().RealFrameTime();
	if (_shown != goal)
	{
		const float step = seconds / kFadeTime;
		const auto towards = [&](float from, float to) {
			return from < to ? std::min(from + step, to) : std::max(from - step, to);
		};
		_shown = { towards(_shown.r, goal.r), towards(_shown.g, goal.g), towards(_shown.b, goal.b), towards(_shown.a, goal.a) };
		if (Widget* shown = Target())
			shown->SetTint(_shown);
	}
	if (_scale.value == scale && _scale.speed == 0)
		return;
	// Taken once as a movement starts, not in its middle, where the object's scale already
	// contains the spring's.
	if (!std::exchange(_isScaled, true))
		_restScale = Owner().LocalScale();
	const bool isMoving = _scale.Follow(scale, seconds);
	Owner().SetLocalScale(_restScale * Vec3(_scale.value, _scale.value, 1));
	if (!isMoving && scale == 1)
		_isScaled = false;
}

void HoldButton::OnPress(const UITouch& touch, bool isDown)
{
	if (isDown && touch.IsMainButton())
		_waiting.Start(Wait());
	else
		End();
}

Task HoldButton::Wait()
{
	// With delay 0.8 and ringTime 0.25 it waits 0.55 seconds, then fills the ring during the last
	// 0.25.
	co_await RealSeconds(std::max(delay - ringTime, 0.0f));
	for (float time = 0; ring != nullptr && time < ringTime; time += GetWorld().RealFrameTime())
	{
		ShowRing(time / ringTime);
		co_await NextFrame();
	}
	if (ring == nullptr)
		co_await RealSeconds(std::min(ringTime, delay));
	ShowRing(0);

	_isHeld = true;
	GetWorld().Get<UIEvents>().SpendClick(Owner());
	hold.Run(*this);
	// Goes on until End cancels the task. With repeat 0.5 the pauses are 0.5, 0.45, 0.405 and so
	// on, but not below 0.1.
	for (float pause = repeat; repeat > 0; pause = std::max(pause * 0.9f, repeat / 5))
	{
		co_await RealSeconds(pause);
		hold.Run(*this);
	}
}

void HoldButton::End()
{
	_waiting.Cancel();
	ShowRing(0);
	if (std::exchange(_isHeld, false))
		released.Run(*this);
}

void HoldButton::ShowRing(float amount)
{
	if (ring != nullptr)
		ring->SetFillAmount(amount);
}
