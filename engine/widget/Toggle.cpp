/*
 * Switches a value on and off and lets a spring carry the marks and the knob after it. Clicks and
 * code both go through Set, which changes the value at once, while OnFrame moves only the picture
 * until the spring rests.
 */
#include "engine/widget/Toggle.h"

#include "engine/scene/World.h"

void Toggle::OnLoaded()
{
	if (Widget* own = Owner().Find<Widget>())
		own->SetTouchable(true);
}

void Toggle::OnCreated() { OnLoaded(); }

void Toggle::OnActivated()
{
	// A screen opens with its switches in place.
	_shown = { value ? 1.0f : 0.0f };
	Show(_shown.value);
	ShowPage();
}

void Toggle::ShowPage()
{
	if (page != nullptr)
		page->SetActive(value);
}

void Toggle::Set(bool on, bool silently)
{
	if (on == value || (mayChange && !mayChange(on)))
		return;
	// The others go off before this one goes on, and their mayChange is not asked.
	if (on && group != 0)
		for (Toggle* other : GetWorld().FindAll<Toggle>())
			if (other != this && other->group == group && other->value)
			{
				other->value = false;
				other->ShowPage();
				if (!silently)
					other->changed.Run(*other, 0);
			}
	value = on;
	ShowPage();
	if (!IsActive())
		OnActivated();
	if (!silently)
		changed.Run(*this, on ? 1 : 0);
}

void Toggle::OnClick(const UITouch& touch)
{
	if (touch.IsMainButton() && (group == 0 || !value || canBeNone))
		Set(!value);
}

void Toggle::OnFrame()
{
	const float goal = value ? 1 : 0;
	if (_shown.value == goal && _shown.speed == 0)
		return;
	_shown.Follow(goal, GetWorld().RealFrameTime(), 26, 0.7f);
	Show(_shown.value);
}

void Toggle::Show(float share)
{
	if (mark != nullptr)
		mark->SetAlpha(Clamp01(share));
	if (unmark != nullptr)
		unmark->SetAlpha(1 - Clamp01(share));
	if (knob == nullptr)
		return;
	Vec3 position = knob->LocalPosition();
	// The first call notes where the knob stands when off; later calls count from there, so travel
	// does not add up.
	if (!std::exchange(_hasStart, true))
		_knobStart = position.x;
	position.x = _knobStart + travel * share;
	knob->SetLocalPosition(position);
}
