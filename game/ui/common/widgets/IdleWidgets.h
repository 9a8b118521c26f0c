/// Two widgets that templates may place but no screen drives: a package button's deferred action, and an on-screen joystick.
#pragma once

#include "engine/widget/Label.h"
#include "game/ui/framework/FUnit.h"

class UISpecialPackageBtnUnit : public FUnit
{
	FIELDS(UISpecialPackageBtnUnit, kEndTimeLabel)

public:
	bool Rendering = false;
	/// Runs once, at the first fixed step in which the button is not Rendering.
	std::function<void()> DisableAction;
	Label* kEndTimeLabel = nullptr;

private:
	void OnFixedStep() override;
};

/// It follows where the pointer is. Nothing starts its control, so the thumb rests and the direction stays zero.
class VirtualJoystick : public Component
{
	FIELDS(VirtualJoystick, sprBg, sprThumb)

public:
	void Init();
	const Vec2& TouchPos() const { return _touchPos; }
	Vec3 RawDir() const { return { _dir, 0 }; }
	/// On the ground.
	Vec3 Dir() const;

private:
	void OnFrame() override;

	Object *sprBg = nullptr, *sprThumb = nullptr;
	Vec2 _dir{ 0 }, _touchPos{ 0 };
};
