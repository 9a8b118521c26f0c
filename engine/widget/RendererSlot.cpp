#include "engine/widget/RendererSlot.h"

#include "engine/render/Drawable.h"

static bool HasSlot(const Object& object)
{
	const RendererSlot* slot = object.Find<RendererSlot>();
	return slot != nullptr && slot->IsActive();
}

void RendererSlot::OnDrawn()
{
	// Each time anew: models change their clothes, and effects come and go.
	Owner().Visit([this](Object& object) {
		if (!object.IsActive() || (&object != &Owner() && HasSlot(object)))
			return false;
		for (const auto& component : object.Components())
			if (Drawable* drawable = dynamic_cast<Drawable*>(component.get()))
				drawable->DrawAt(DrawQueue());
		return true;
	});
}
