/// Widgets that give a 3D renderer a place in the UI's draw order, between the widgets of lower and higher depth.
#pragma once

#include "engine/widget/RendererSlot.h"

/// For the mesh renderer on its object; without one it disables itself.
class UIKitRendererWidget : public RendererSlot
{
	COMPONENT(UIKitRendererWidget)

	void OnActivated() override;
};

/// For a 2D skeletal renderer. The render queue goes to the renderer and not to its materials, so it may swap them freely.
class UIKitSkeletalRendererWidget : public RendererSlot
{
	COMPONENT(UIKitSkeletalRendererWidget)
};

class UIParticleWidget : public RendererSlot
{
	COMPONENT(UIParticleWidget)
};

/// Gives every renderer of a model a widget: meshes take consecutive depths from `depth`, effects and particles depth 1,
/// and particles with trails are hidden. The model must already hang below a panel.
void AddRendererWidgets(Object& model, int depth);
