// The names by which templates call the pieces of screens.

#include "engine/scene/Template.h"

static const TemplateElement elements[] = {
	{ "screen", { "Panel", "ClipPlayer" } },
	{ "tabs", { "FTab" } },
	{ "list", { "Panel", "ScrollView", "FList" } },
};
