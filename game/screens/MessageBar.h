/// The bar of a toast or a notice, which covers no more of the screen than its line of text needs.
#pragma once

#include "engine/widget/Label.h"

/// Writes the text, and fits the widget below which the label stands to it.
inline void ShowOnBar(Label& label, const std::string& text)
{
	constexpr int kMargins = 110;
	label.SetText(text);
	label.Owner().Parent()->Find<Widget>()->SetWidth(static_cast<int>(label.PrintedSize().x) + kMargins);
}
