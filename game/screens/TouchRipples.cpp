/*
 * Each touch that begins takes a switched-off ring from a pool, places it under the finger,
 * restarts its tweens and switches it off a second later.
 */
#include "game/screens/TouchRipples.h"

#include "engine/device/Input.h"
#include "engine/scene/Timers.h"
#include "engine/scene/Tween.h"
#include "engine/widget/UIEvents.h"

void TouchRipples::OnCreated()
{
	kRipple->SetActive(false);
	_pool.push_back(kRipple);
	while (static_cast<int>(_pool.size()) < kPoolSize)
		_pool.push_back(&kRipple->Clone());
}

void TouchRipples::OnFrame()
{
	for (const Touch& touch : GetWorld().Get<Input>().Touches())
		if (touch.phase == eTouchPhase::Began)
			ShowAt(touch.position);
}

/// In turn, so that each has the longest rest.
Object& TouchRipples::Resting()
{
	_next = (_next + 1) % _pool.size();
	if (!_pool[_next]->IsActiveSelf())
		return *_pool[_next];
	// The one whose turn it is still shows, so the pool grows. From 10 rings the new one gets
	// index 10, and the next touch goes on with (10 + 1) % 11 = 0.
	_next = _pool.size();
	return *_pool.emplace_back(&kRipple->Clone());
}

void TouchRipples::ShowAt(const Vec2& pixel)
{
	Object& ripple = Resting();
	ripple.SetLocalPosition({ GetWorld().Get<UIEvents>().PointOn(Owner(), pixel), 0 });
	RestartTweens(ripple);
	ripple.SetActive(true);
	GetWorld().Get<Timers>().CallLater(
		*this, 1, [&ripple] { ripple.SetActive(false); }, eClock::Real);
}
