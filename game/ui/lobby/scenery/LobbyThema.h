/// The root of a lobby theme: a 3D backdrop with its camera pose, the characters' standing places, its light and its haze.
#pragma once

#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShadowProjector.h"

class LobbyThema : public Component
{
public:
	FIELDS(
		LobbyThema, kMainLight, kCameraTarget, kCharPosList, DrawTargetObject, kCameraClippingFar, ambient, fog, fogStart, fogEnd)

	/// Leaves it inactive, at its parent's origin.
	void Init(int themaId);
	/// Both do nothing for a theme without a GyroController.
	void EnableGyro(bool isOn) const;
	void ResetPosition() const;

	int ThemaID = 0;
	Light* kMainLight = nullptr; // of the characters
	Object* kCameraTarget = nullptr;
	std::vector<Object*> kCharPosList;
	Ref<ShadowProjector> DrawTargetObject;

protected:
	void OnActivated() override;
	void OnDeactivated() override { GetWorld().Get<Renderer>().sky = _skyBefore; }

private:
	float kCameraClippingFar = 0; // 0: the default
	Color ambient, fog;
	float fogStart = 0;
	float fogEnd = 0;
	Sky _skyBefore; // the character stages of pages are lit by it
};
