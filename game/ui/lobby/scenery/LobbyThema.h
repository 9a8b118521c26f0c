/// The root of a lobby theme: a 3D backdrop with its camera pose, the characters' standing places, its light and its haze.
#pragma once

#include "engine/render/Light.h"
#include "engine/render/ShadowProjector.h"
#include "game/core/Scenery.h"

class LobbyThema : public Scenery
{
public:
	FIELDS(LobbyThema, kMainLight, kCameraTarget, kCharPosList, DrawTargetObject, kCameraClippingFar)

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
	void OnActivated() override { ShowSky(); }
	void OnDeactivated() override { RestoreSky(); } // the character stages of pages are lit by the other one

private:
	float kCameraClippingFar = 0; // 0: the default
};
