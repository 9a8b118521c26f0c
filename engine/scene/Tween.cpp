/*
 * Moves tweens along and shows their values. An activated tween enters the list of Tweens, whose
 * Run calls Advance on it each frame; Advance changes the factor, Show sends it through curve or
 * easing to Apply, and Finish ends a tween of style Once. Tweens also runs coroutines for
 * movements that have no component.
 */
#include "engine/scene/Tween.h"

#include "engine/task/Fault.h"

#include <algorithm>
#include <cmath>

void Tween::OnActivated()
{
	Tweens& tweens = GetWorld().Get<Tweens>();
	_waited = 0;
	_place = static_cast<std::uint32_t>(tweens._active.size());
	tweens._active.push_back(this);
}

void Tween::OnDeactivated()
{
	Tweens& tweens = GetWorld().Get<Tweens>();
	// Leaves a hole instead of erasing, since Run may be walking the list and the others rely on
	// their _place.
	tweens._active[_place] = nullptr;
	tweens._hasHoles = true;
}

void Tween::Play(int direction)
{
	_direction = direction;
	SetEnabled(true);
}

void Tween::ResetToBeginning()
{
	_waited = 0;
	SetFactor(_direction > 0 ? 0 : 1);
}

void Tween::Restart()
{
	// Set first, because ResetToBeginning picks the end to start from by the direction.
	_direction = 1;
	ResetToBeginning();
	SetEnabled(true);
}

void Tween::JumpToEnd()
{
	_factor = _direction > 0 ? 1 : 0;
	Show();
	Finish();
}

void Tween::SetFactor(float factor)
{
	_factor = Clamp01(factor);
	Show();
}

void Tween::SetUp(float seconds)
{
	// The tween may have been used before. Curve, easing, ignoreTimeScale and the finished list
	// stay as they were.
	duration = seconds;
	delay = 0;
	style = eTweenStyle::Once;
	_factor = 0;
	_waited = 0;
	_direction = 1;
}

void Tween::Launch()
{
	if (duration > 0)
		Play(1);
	else
		JumpToEnd();
}

void Tween::Show() { Apply(curve.IsEmpty() ? Ease(easing, _factor) : curve.At(_factor)); }

void Tween::Finish()
{
	// Switched off before the calls run, so that one of them can start the tween again.
	SetEnabled(false);
	finished.Run(*this);
}

void Tween::Advance(float seconds)
{
	if (_waited < delay)
	{
		_waited += seconds;
		// Only what goes beyond the delay counts: with delay 0.5, 0.4 waited and a frame of 0.2,
		// the tween moves on by 0.1.
		seconds = _waited - delay;
		if (seconds < 0)
			return;
	}
	_factor += duration > 0 ? static_cast<float>(_direction) * seconds / duration : static_cast<float>(_direction);
	// A factor of 0 is the start when playing forward, but the end when playing backward.
	if (_factor >= 0 && _factor < 1 && (_factor > 0 || _direction > 0))
	{
		Show();
		return;
	}
	switch (style)
	{
	case eTweenStyle::Once:
		_factor = Clamp01(_factor);
		Show();
		Finish();
		return;
	case eTweenStyle::Loop:
		// Keeps the overshoot: 1.25 becomes 0.25, and -0.25 on the way back becomes 0.75.
		_factor -= std::floor(_factor);
		break;
	case eTweenStyle::PingPong:
	{
		// Whatever the length of the frame: fold the way into there and back.
		const float way = std::fabs(std::fmod(_direction > 0 ? _factor : 1 - _factor, 2.0f));
		// Forward at 1.25 the way is 1.25, so it turns and stands at 0.75, going backward. At 2.5
		// two turns cancel out: 0.5, still forward.
		const bool turns = way >= 1;
		const float along = turns ? 2 - way : way;
		_factor = _direction > 0 ? along : 1 - along;
		_direction = turns ? -_direction : _direction;
		break;
	}
	}
	Show();
}

float RestartTweens(Object& root)
{
	float longest = 0;
	for (Tween* tween : root.FindAllInTree<Tween>(true))
	{
		tween->Restart();
		longest = std::max(longest, tween->duration);
	}
	return longest;
}

Tweens::Tweens(World& world) : _world(world) { world.Enter(ePhase::Tasks, *this); }

void Tweens::Run(ePhase)
{
	const std::size_t count = _active.size();
	for (std::size_t i = 0; i < count; ++i)
	{
		Tween* tween = _active[i];
		if (tween == nullptr)
			continue;
		try
		{
			tween->Advance(tween->ignoreTimeScale ? _world.RealFrameTime() : _world.FrameTime());
		}
		catch (...)
		{
			LogFault("A tween", tween, std::current_exception());
		}
	}
	if (!std::exchange(_hasHoles, false))
		return;
	// Closing the holes shifts the rest, so each place is numbered anew; else OnDeactivated would
	// clear the slot of another tween.
	std::erase(_active, nullptr);
	for (std::size_t i = 0; i < _active.size(); ++i)
		_active[i]->_place = static_cast<std::uint32_t>(i);
}

static Task Animate(World& world, Ref<Object> owner, float seconds, eEasing easing, std::function<void(float)> apply)
{
	for (float elapsed = 0; elapsed < seconds;)
	{
		co_await NextFrame();
		// The owner may have been destroyed during the wait, so this comes before apply.
		if (!owner)
			co_return;
		elapsed += world.FrameTime();
		apply(Ease(easing, std::min(elapsed / seconds, 1.0f)));
	}
	if (seconds <= 0)
		apply(1);
}

TaskHandle Tweens::Run(Object& owner, float seconds, eEasing easing, std::function<void(float)> apply)
{
	return _tasks.Start(Animate(_world, owner, seconds, easing, std::move(apply)));
}

TaskHandle Tweens::MoveTo(Object& object, const Vec3& point, float seconds, eEasing easing)
{
	const Ref<Object> moved = object;
	// The start is taken now, when MoveTo is called, and not at the first step.
	return Run(object, seconds, easing, [moved, from = object.Position(), point](float factor) {
		if (moved)
			moved->SetPosition(from + (point - from) * factor);
	});
}

TweenPosition& TweenPosition::Begin(Object& object, float duration, const Vec3& to)
{
	return BeginOn<TweenPosition>(object, duration, to);
}

TweenRotation& TweenRotation::Begin(Object& object, float duration, const Vec3& to)
{
	return BeginOn<TweenRotation>(object, duration, to);
}

TweenScale& TweenScale::Begin(Object& object, float duration, const Vec3& to)
{
	return BeginOn<TweenScale>(object, duration, to);
}
