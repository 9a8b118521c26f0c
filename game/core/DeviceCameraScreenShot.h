/// Shows the live picture of the device's camera behind the scene, so that a character seems to stand in the player's room.
#pragma once

#include "engine/render/Camera.h"
#include "engine/scene/Class.h"
#include "engine/widget/Image.h"
#include "game/core/DeviceCameras.h"

#include <functional>

class DeviceCameraScreenShot : public Component
{
public:
	FIELDS(DeviceCameraScreenShot, deviceCamera, background)
	OPERATIONS(DeviceCameraScreenShot, CamStart, CamEnd, OnClick_SwitchCamra)

	Camera* deviceCamera = nullptr; // draws the background first; in perspective, or the main one covers it
	Picture* background = nullptr;

	std::function<void()> onDeviceCamStart;
	std::function<void()> onDeviceCamEnd;

	void CamStart();
	void CamEnd();
	/// From the back camera to the front one, whose picture is a mirror, and back.
	void OnClick_SwitchCamra();
	/// The picture stands still meanwhile.
	void SetBackCamActive(bool active);
	bool IsCamAvailable() const { return _picture != nullptr; }

protected:
	void OnSceneStart() override;
	void OnFrame() override;

private:
	void Reset();
	/// Starts the last camera of that side; without one, the old picture stays.
	void Show(bool front);

	std::unique_ptr<CameraPicture> _picture;
	bool _isFrontCam = false;
	eClearMode _originClearFlag = eClearMode::Sky;
};
