/*
 * Gives the renderers in a model's tree widgets with depths. Effects share one depth and the
 * others count up from the given one, while a particle system with a trail material has its object
 * switched off instead.
 */
#include "game/characters/rendering/RendererWidgets.h"

#include "engine/render/ParticleSystem.h"

static constexpr int kEffectDepth = 1;

void UIKitRendererWidget::OnActivated()
{
	RendererSlot::OnActivated();
	if (Owner().Find<Drawable>() == nullptr)
		SetEnabled(false);
}

void AddRendererWidgets(Object& model, int depth)
{
	for (Drawable* renderer : model.FindAllInTree<Drawable>(true))
	{
		Object& object = renderer->Owner();
		if (const auto* particles = dynamic_cast<ParticleSystem*>(renderer))
		{
			renderer->sortingOrder = 0;
			if (particles->TrailMaterial() != nullptr)
				object.SetActive(false);
			else
				object.GetOrAdd<UIParticleWidget>().SetDepth(kEffectDepth);
			continue;
		}
		const bool isEffect = Contains(MaskOf(eLayer::Effect, eLayer::BoneEffect), object.Layer());
		// Effects use up no depth: from 5, a body, an effect and a second body part get 5, 1 and
		// 6.
		object.GetOrAdd<UIKitRendererWidget>().SetDepth(isEffect ? kEffectDepth : depth++);
	}
}
