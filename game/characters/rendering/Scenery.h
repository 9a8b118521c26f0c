/// Components that dress a scene: a trigger volume that animates the scenery, and a camera that shares the main one's lens.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"

/// When the first ally walks into the box collider on its object, plays a clip; then recolours meshes and switches effects.
class EnvironmentOnTrigger : public Component
{
public:
	struct sChangeMaterialObject
	{
		FIELDS(sChangeMaterialObject, Mesh, Color, Emission)

		Ref<Drawable> Mesh; // a ClipPlayer on its object is played, too
		::Color Color;
		float Emission = 0;
	};

	FIELDS(EnvironmentOnTrigger, Ani, AniClip, ChangeMtrlObjects, Effects, On)

	Ref<ClipPlayer> Ani;
	std::string AniClip; // one of its clips
	std::vector<sChangeMaterialObject> ChangeMtrlObjects;
	std::vector<Ref<Object>> Effects;
	bool On = false; // what becomes of the effects

protected:
	void OnCreated() override;
	void OnTriggerEnter(Collider& other) override;

private:
	void OnTrigger();
	void SetEffects(bool isActive) const;
};

/// Keeps the lens of the camera on its object equal to the main camera's.
class UnitCamera : public Component
{
	COMPONENT(UnitCamera)

	void OnLateFrame() override;

	Ref<Camera> _mainCamera;
};
