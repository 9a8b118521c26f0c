#pragma once

#include "engine/widget/Widget.h"

/// Invisible, but found by hit tests: it catches taps around a popup, or gives a list something to be dragged by.
class TouchArea : public Widget
{
	COMPONENT(TouchArea)

public:
	TouchArea() { touchable = true; }

private:
	void Fill(WidgetGeometry& /*geometry*/, const Color& /*tint*/) override {}
};
