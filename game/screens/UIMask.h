/// Darkens everything but a hole, so that the player looks at one thing. It has the widget's colour, and catches no touches
/// unless the template says so.
#pragma once

#include "engine/widget/Widget.h"

class UIMask : public Widget
{
	COMPONENT(UIMask)

public:
	/// The picture fills the hole: it is opaque where it stays dark. None: no hole. The place is that of the hole's middle, in
	/// the widget's own space.
	void SetMask(TexturePtr hole, const Vec2& size = Vec2(0), const Vec2& place = Vec2(0));
	const Rect& Hole() const { return _place; }

private:
	void Fill(WidgetGeometry& geometry, const Color& tint) override;

	TexturePtr _hole;
	Rect _place;
};
