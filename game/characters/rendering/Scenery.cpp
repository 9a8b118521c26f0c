/*
 * Runs a scenery change once: the player entering the volume disables it and starts a clip, and a
 * timer then recolours the meshes and switches the effects. The collider's enabled flag is what
 * marks the volume as spent. A separate component copies the main camera's lens to its own camera.
 */
#include "game/characters/rendering/Scenery.h"

#include "engine/scene/Physics.h"
#include "engine/scene/Timers.h"
#include "engine/scene/World.h"

static ClipPlayer* PlayerOf(const Ref<Drawable>& mesh) { return mesh ? mesh->Owner().Find<ClipPlayer>() : nullptr; }

void EnvironmentOnTrigger::OnCreated()
{
	// The meshes' own clips must wait for OnTrigger, which plays them.
	for (const sChangeMaterialObject& change : ChangeMtrlObjects)
		if (ClipPlayer* player = PlayerOf(change.Mesh))
			player->playsAtOnce = false;
	SetEffects(false);
	BoxCollider& volume = Owner().GetOrAdd<BoxCollider>();
	volume.isTrigger = true;
	volume.SetEnabled(true);
}

void EnvironmentOnTrigger::OnTriggerEnter(Collider& other)
{
	constexpr float kPause = 0.1f; // after the clip
	BoxCollider& volume = Owner().GetOrAdd<BoxCollider>();
	if (other.Owner().Tag() != "Player" || !volume.IsEnabled())
		return;
	// Disabled before the wait, so that entering again cannot start a second run.
	volume.SetEnabled(false);
	// Without a clip that plays, the length is 0 and the change follows after 0.1 seconds.
	const float length = Ani && Ani->Play(AniClip) ? Ani->Length(AniClip) : 0;
	GetWorld().Get<Timers>().CallLater(*this, length + kPause, [this] { OnTrigger(); });
}

void EnvironmentOnTrigger::OnTrigger()
{
	for (const sChangeMaterialObject& change : ChangeMtrlObjects)
	{
		if (ClipPlayer* player = PlayerOf(change.Mesh))
			player->Play();
		const MaterialPtr material = change.Mesh ? change.Mesh->OwnMaterial() : nullptr;
		if (material && material->Has("_Color"))
			material->SetColor("_Color", change.Color);
		if (material && material->Has("_Emission_power"))
			material->SetFloat("_Emission_power", change.Emission);
	}
	SetEffects(On);
}

void EnvironmentOnTrigger::SetEffects(bool isActive) const
{
	for (const Ref<Object>& effect : Effects)
		if (effect)
			effect->SetActive(isActive);
}

void UnitCamera::OnLateFrame()
{
	if (!_mainCamera)
		_mainCamera = Camera::FindMain(GetWorld());
	Camera* camera = Owner().Find<Camera>();
	if (!_mainCamera || !camera)
		return;
	camera->fieldOfView = _mainCamera->fieldOfView;
	camera->nearClip = _mainCamera->nearClip;
	camera->farClip = _mainCamera->farClip;
}
