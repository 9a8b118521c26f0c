// The names by which templates call the widgets.

#include "engine/scene/Template.h"

static const TemplateElement elements[] = {
	{ "root", { "UIRoot" } },
	{ "panel", { "Panel" } },
	{ "label", { "Label" } },
	{ "sprite", { "Sprite" } },
	{ "picture", { "Picture" } },
	{ "masked", { "MaskedPicture" } },
	{ "blur", { "Blur" } },
};
