/*
 * Sets up the root of a lobby theme and passes gyro calls on to the GyroController, if the theme
 * has one.
 */
#include "game/ui/lobby/scenery/LobbyThema.h"

#include "engine/render/Camera.h"
#include "game/core/ObjectTools.h"
#include "game/ui/lobby/scenery/GyroController.h"

static constexpr float kDefaultFarClip = 300;

void LobbyThema::Init(int themaId)
{
	ThemaID = themaId;
	InitTransform(Owner(), true);
	Owner().SetActive(false);
	// Each Init overwrites the main camera's far clip, though the theme itself is still inactive;
	// a setting of 0 or less selects 300.
	if (Camera* camera = Camera::FindMain(GetWorld()))
		camera->farClip = kCameraClippingFar > 0 ? kCameraClippingFar : kDefaultFarClip;
}

void LobbyThema::EnableGyro(bool isOn) const
{
	if (GyroController* gyro = Owner().Find<GyroController>())
		gyro->SetEnable(isOn);
}

void LobbyThema::ResetPosition() const
{
	if (GyroController* gyro = Owner().Find<GyroController>())
		gyro->ResetPosition();
}
