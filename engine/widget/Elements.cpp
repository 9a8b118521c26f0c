// The names by which templates call the widgets.

#include "engine/scene/Template.h"
#include "engine/widget/Appear.h"
#include "engine/widget/TouchArea.h"

// Lists the names that templates may use and, for each, the component classes that make up such an
// object, given as text. Elements with a common first component differ in the second: "button" and
// "slider" both put "Sprite" first. A renamed class needs its new name here too.
static const TemplateElement elements[] = {
	{ "root", { "UIRoot" } },
	{ "panel", { "Panel" } },
	{ "label", { "Label" } },
	{ "sprite", { "Sprite" } },
	{ "picture", { "Picture" } },
	{ "masked", { "MaskedPicture" } },
	{ "blur", { "Blur" } },
	{ "touch", { "TouchArea" } },
	{ "catcher", { "TouchArea", "Button" } }, // swallows taps, or calls something for them
	{ "button", { "Sprite", "Button" } },
	{ "toggle", { "Sprite", "Toggle" } },
	{ "progress", { "Sprite", "ProgressBar" } },
	{ "slider", { "Sprite", "Slider" } },
	{ "scrollbar", { "Sprite", "ScrollBar" } },
	{ "input", { "Sprite", "InputField" } },
	{ "dropdown", { "Sprite", "DropDown" } },
	{ "scroll", { "Panel", "ScrollView" } },
	{ "drag", { "TouchArea", "DragSurface" } },
	{ "grid", { "Grid" } },
	{ "table", { "Table" } },
	{ "renderers", { "RendererSlot" } },
	{ "web", { "WebPage" } },
};
