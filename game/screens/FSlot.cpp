/*
 * Numbers a row's widgets upwards from BaseDepth, starting with the second one found.
 */
#include "game/screens/FSlot.h"

#include "engine/widget/Widget.h"

void FSlot::SetAutoDepth()
{
	const std::vector<Widget*> widgets = Owner().FindAllInTree<Widget>(true);
	for (size_t i = 1; i < widgets.size(); i++)
		widgets[i]->SetDepth(BaseDepth + static_cast<int>(i) - 1);
}
