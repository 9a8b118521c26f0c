/*
 * Feeds face shaders through material vectors and keeps shared passes in the renderer's list. Both
 * head components write their axes through WriteHeadAxes; SetSDFShadowProperty works out a light
 * term instead. RenderFeature finds its pass by name and event or adds it, holds it while active,
 * and takes it out when its last holder goes.
 */
#include "game/characters/rendering/FaceShading.h"

#include <algorithm>

static void WriteHeadAxes(Drawable* renderer, const Vec3& forward, const Vec3& right)
{
	if (renderer == nullptr)
		return;
	for (const MaterialPtr& material : renderer->OwnMaterials())
		if (material != nullptr)
		{
			material->SetVector("_HeadForward", Vec4(forward, 0));
			material->SetVector("_HeadRight", Vec4(right, 0));
		}
}

void HeadTowards::Init(Object* target)
{
	targetTr = target;
	if (target != nullptr)
		SetHeadDirection();
}

void HeadTowards::SetHeadDirection() const
{
	// A face turned towards the target looks against the target's forward axis, hence the minus.
	if (targetTr)
		WriteHeadAxes(Owner().Find<Drawable>(), -targetTr->Forward(), targetTr->Right());
	else
		WriteHeadAxes(Owner().Find<Drawable>(), Owner().Forward(), Owner().Right());
}

void Shader_HeadTowards::OnLateFrame()
{
	for (const Ref<Drawable>& face : faces)
		WriteHeadAxes(face.Get(), Owner().Forward(), Owner().Right());
}

void SetSDFShadowProperty::Init(Light& light, Object* head)
{
	mainLight = light;
	_isInit = true;
	if (!headTr)
		headTr = head;
}

void SetSDFShadowProperty::UpdateSDF() const
{
	Drawable* renderer = Owner().Find<Drawable>();
	// Once Init has been called, a missing head stops the update; before that, the owner stands in
	// for it.
	if (!mainLight || renderer == nullptr || (_isInit && !headTr))
		return;
	const auto flat = [](const Vec3& way) { return Normalized(Vec2(way.x, way.z)); };
	const Quat head = (headTr ? *headTr : Owner()).Rotation();
	// Negated, it points from the face to the light. Only x and z count: a light straight ahead
	// gives (1, 0), one exactly to the left (0, 1).
	const Vec2 light = flat(-mainLight->Owner().Forward());
	const Vec4 term(glm::dot(light, flat(head * forward)), glm::dot(light, flat(head * left)), 0, 0);
	// After Init only materials with the shadow map keyword are written, otherwise all of them.
	for (const MaterialPtr& material : renderer->OwnMaterials())
		if (material != nullptr && (!_isInit || material->HasKeyword("_SDFSHADOWMAP")))
			material->SetVector("_LdotFL", term);
}

void RenderFeature::OnActivated()
{
	auto& passes = GetWorld().Get<Renderer>().extraPasses;
	const ExtraPass own = MakePass();
	const auto known =
		std::ranges::find_if(passes, [&](const auto& pass) { return pass->pass == own.pass && pass->event == own.event; });
	_pass = known != passes.end() ? *known : passes.emplace_back(std::make_shared<ExtraPass>(own));
}

void RenderFeature::OnDeactivated()
{
	if (_pass.use_count() == 2) // the renderer's list and this component: nobody else needs it
		std::erase(GetWorld().Get<Renderer>().extraPasses, _pass);
	// Letting go lowers the count, so that the last remaining holder finds 2 and removes the pass.
	_pass = nullptr;
}

void RenderFrontHairShadowMaskFeature::OnActivated()
{
	RenderFeature::OnActivated();
	GetWorld().Get<Renderer>().SetGlobalKeyword("_HAIRSHADOWMASK", true);
}

void RenderFrontHairShadowMaskFeature::OnDeactivated()
{
	// The base comes first: while its own pass is still listed, the search below would find it and
	// leave the keyword on.
	RenderFeature::OnDeactivated();
	Renderer& renderer = GetWorld().Get<Renderer>();
	const bool isNeeded = std::ranges::any_of(renderer.extraPasses, [](const auto& pass) { return pass->pass == kPass; });
	renderer.SetGlobalKeyword("_HAIRSHADOWMASK", isNeeded);
}
