#pragma once

#include "engine/widget/Widget.h"

/// Gives 3D models and particles a render queue between widgets: whatever draws on this object or below it comes after the
/// widgets of lower depth and before those of higher depth. Of several slots above a renderer the nearest counts, so the parts of
/// a model may have depths of their own.
class RendererSlot : public Widget
{
	COMPONENT(RendererSlot)

public:
	RendererSlot() { size = Vec2(0); } // lists do not make room for effects

private:
	void Fill(WidgetGeometry& /*geometry*/, const Color& /*tint*/) override {}
	bool IsBarrier() const override { return true; }
	void OnDrawn() override;
};
