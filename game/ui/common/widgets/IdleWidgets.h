/// Two widgets that templates may place but no screen drives: a package button's deferred action, and an on-screen joystick.
#pragma once

#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"

class UISpecialPackageBtnUnit : public FUnit
{
	FIELDS(UISpecialPackageBtnUnit, kEndTimeLabel)
	OPERATIONS(UISpecialPackageBtnUnit, OnClick_SpecialPackageBtn)

public:
	/// The button leads nowhere.
	void OnClick_SpecialPackageBtn() {}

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
	FIELDS(VirtualJoystick, sprBg, sprThumb, directionCount)

public:
	static constexpr float MAX_THUMB_RADIUS = 0.25f;
	static constexpr float MIN_MOVE_DISTANCE = 60;
	int directionCount = 64;

	void Init();
	/// Whether the pointer was in the stick's corner of the screen in the last frame.
	bool IsInArea() const { return _isInArea; }
	/// On the ground.
	Vec3 Dir() const;

private:
	void OnFrame() override;

	Object *sprBg = nullptr, *sprThumb = nullptr;
	Vec2 _dir{ 0 }, _touchPos{ 0 };
	bool _isInArea = false;
};
