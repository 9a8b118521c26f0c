/// The bar of a toast or a notice. It covers no more of the screen than its line of text needs, and stands where it covers
/// least of what the player might tap or read next.
#pragma once

#include "engine/widget/Label.h"

enum class eBarSide
{
	Lower, // as low as there is room
	Upper,
};

/// Writes the text, and fits the widget below which the label stands to it. Clips move what is above that widget: its own
/// place is chosen here.
void ShowOnBar(Label& label, const std::string& text, eBarSide side = eBarSide::Lower);
