/// Gyro parallax: tilting the device slides 2D layers, or moves the lobby's background camera. On a desktop the hovering
/// mouse stands in for the tilt. Holding still, or pushing against a limit, brings the view back after a moment.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

#include <optional>
#include <vector>

enum class eGyroType
{
	SpriteMovement,
	CameraRotation,
};
ENUM_NAMES(eGyroType, SpriteMovement, CameraRotation)

/// Decides when the view returns to its origin. Vectors hold the horizontal axis in x and the vertical one in y.
class GyroReturn
{
public:
	/// `rate` is the filtered movement; `push` is -1 or 1 on an axis where it presses against a limit, else 0.
	bool IsReadyToReturn(const Vec2& rate, const Vec2& push, float seconds);

private:
	float _delay = 0;
	Vec2 _lock{ 0 }; // the push that has lasted too long
	Vec2 _lastPush{ 0 };
};

class GyroController : public Component
{
public:
	struct Gyro2DTargetData
	{
		FIELDS(Gyro2DTargetData, target, movementSpeed, returnSpeed)

		Ref<Object> target;
		Vec2 movementSpeed{ 0 }; // local units for a radian
		float returnSpeed = 1;
		Vec3 origin{ 0 };
	};

	FIELDS(GyroController, gyroType, maxHorizontalPos, maxVerticalPos, layers, horizontalRotEnable, verticalRotEnable,
		cameraSpeed, cameraReturnSpeed, baseCameraSpeed)

	/// The first time that it is switched on, it takes the present pose as its origin.
	void SetEnable(bool isEnabled);
	void ResetPosition();

protected:
	void OnFrame() override;
	void OnDeactivated() override { ResetPosition(); }

private:
	Vec2 ReadRate(float seconds);
	Vec2 Clamped(const Vec2& value) const;
	Vec2 PushAt(const Vec2& value, const Vec2& rate) const;
	void MoveLayers(const Vec2& rate, float seconds);
	void MoveCamera(const Vec2& rate, float seconds);

	eGyroType gyroType = eGyroType::SpriteMovement;
	// Both bounds of an axis: the first layer's local position, or the camera's distance from its origin in metres or degrees
	Vec2 maxHorizontalPos{ 0 };
	Vec2 maxVerticalPos{ 0 };
	std::vector<Gyro2DTargetData> layers; // the first is the one that is limited
	bool horizontalRotEnable = false;     // the camera turns on that axis instead of sliding
	bool verticalRotEnable = false;
	Vec2 cameraSpeed{ 1 };
	Vec2 cameraReturnSpeed{ 1 };
	float baseCameraSpeed = 5;

	Ref<Object> _camera;
	Vec3 _originPos{ 0 };
	Vec3 _originRot{ 0 };
	Vec2 _target{ 0 }; // of the camera, from its origin
	Vec2 _offset{ 0 };
	Vec2 _filteredRate{ 0 };
	std::optional<Vec2> _lastPointer;
	GyroReturn _return;
	bool _isEnabled = false;
	bool _hasOrigin = false;
};
