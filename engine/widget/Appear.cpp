/*
 * Steps the fade and the spring scale frame by frame, then has Finish set the exact end values.
 */
#include "engine/widget/Appear.h"

#include "engine/scene/World.h"

constexpr float kAppearTime = 0.13f;

/// In real time: menus open while the game stands still, too.
void Appear::OnFrame()
{
	if (!_isMoving)
		return;
	const float seconds = GetWorld().RealFrameTime();
	_time += seconds;
	// Time starts at minus `after`: with 0.2 the object stays transparent at its start scale until
	// 0.2 seconds have passed.
	if (_time > 0)
		_isMoving = _scale.Follow(1, seconds, 24, 0.62f) || _time < kAppearTime;
	Show();
	if (!_isMoving)
		Finish();
}

void Appear::Show()
{
	const float share = Clamp01(_time / kAppearTime);
	if (Widget* widget = Owner().Find<Widget>())
		widget->SetTint({ 1, 1, 1, share });
	else if (Panel* panel = Owner().Find<Panel>())
		panel->SetFade(share);
	Owner().SetLocalScale(_restScale * Vec3(_scale.value, _scale.value, 1));
}

void Appear::Finish()
{
	_time = kAppearTime;
	_scale = { 1 };
	Show();
}
