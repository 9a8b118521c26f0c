#include "engine/widget/RendererSlot.h"

#include "engine/render/Drawable.h"

void RendererSlot::Refresh()
{
	_children = Owner().ChildCount();
	for (Drawable* drawable : Owner().FindAllInTree<Drawable>(true))
		for (const MaterialPtr& material : drawable->OwnMaterials())
			if (material != nullptr)
				material->SetQueue(DrawQueue());
}

void RendererSlot::OnLateFrame()
{
	if (_children != Owner().ChildCount())
		Refresh();
}
