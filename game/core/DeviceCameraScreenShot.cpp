/*
 * Puts a live camera picture behind the scene with a second camera and a background. CamStart
 * changes how the main camera clears and opens the back camera, OnFrame keeps the picture moving,
 * and CamEnd stops it and restores the scene through Reset. _picture is null until a camera has
 * been opened, so the methods that use it test it first.
 */
#include "game/core/DeviceCameraScreenShot.h"

#include "engine/render/Renderer.h"

void DeviceCameraScreenShot::OnSceneStart()
{
	// Must be read before Reset, which writes the remembered mode back to the main camera.
	if (const Camera* main = Camera::FindMain(GetWorld()))
		_originClearFlag = main->clearMode;
	Reset();
}

void DeviceCameraScreenShot::Reset()
{
	if (Camera* main = Camera::FindMain(GetWorld()))
		main->clearMode = _originClearFlag;
	deviceCamera->Owner().SetActive(false);
	background->Owner().SetActive(false);
	_picture.reset();
	_isFrontCam = false;
}

void DeviceCameraScreenShot::CamStart()
{
	if (onDeviceCamStart)
		onDeviceCamStart();
	if (Camera* main = Camera::FindMain(GetWorld()))
		main->clearMode = eClearMode::Depth; // what lies behind shows through
	deviceCamera->Owner().SetActive(true);
	background->Owner().SetActive(true);
	Show(false);
}

void DeviceCameraScreenShot::CamEnd()
{
	if (_picture)
		_picture->Stop();
	if (onDeviceCamEnd)
		onDeviceCamEnd();
	// The background lets go of the texture before Reset destroys the picture it came from.
	background->SetTexture(nullptr);
	Reset();
}

void DeviceCameraScreenShot::Show(bool front)
{
	DeviceCameras& cameras = GetWorld().Get<DeviceCameras>();
	const Renderer& renderer = GetWorld().Get<Renderer>();
	for (const CameraDevice& camera : cameras.List())
		if (camera.isFrontFacing == front)
			_picture = cameras.Open(camera, renderer.ScreenWidth(), renderer.ScreenHeight());
	// Nothing was opened now or earlier, so the background keeps no picture to show.
	if (!_picture)
		return;
	_picture->Play();
	background->SetFlip(front ? eFlip::Horizontal : eFlip::None);
	background->SetTexture(_picture->GetTexture());
}

void DeviceCameraScreenShot::OnClick_SwitchCamra()
{
	if (!_picture)
		return;
	_picture->Stop();
	_isFrontCam = !_isFrontCam;
	Show(_isFrontCam);
}

void DeviceCameraScreenShot::SetBackCamActive(bool active)
{
	if (_picture)
		active ? _picture->Play() : _picture->Stop();
}

void DeviceCameraScreenShot::OnFrame()
{
	if (_picture)
		_picture->Update(GetWorld().RealTime());
}
