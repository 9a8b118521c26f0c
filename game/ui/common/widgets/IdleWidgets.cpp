/*
 * Clears and runs a package button's pending action, and records each frame whether the pointer is
 * in the joystick's area.
 */
#include "game/ui/common/widgets/IdleWidgets.h"

#include "engine/device/Input.h"
#include "engine/render/Renderer.h"
#include "game/base/Utility.h"

void UISpecialPackageBtnUnit::OnFixedStep()
{
	// Emptied before the call, so an action that sets a new one keeps it.
	if (!Rendering && DisableAction)
		std::exchange(DisableAction, nullptr)();
}

void VirtualJoystick::Init()
{
	sprBg->SetLocalPosition(Vec3(0));
	sprThumb->SetLocalPosition(Vec3(0));
	_dir = _touchPos = Vec2(0);
	_isInArea = false;
}

Vec3 VirtualJoystick::Dir() const { return Get3DDirFrom2DDir(_dir); }

void VirtualJoystick::OnFrame()
{
	_touchPos = GetWorld().Get<Input>().PointerPosition();
	_isInArea = IsInJoystickArea(_touchPos, GetWorld().Get<Renderer>().ScreenSize());
}
