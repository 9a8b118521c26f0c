#pragma once

#include "engine/widget/Widget.h"

/// A place between widgets for 3D models and particles: whatever draws below this object comes after the widgets of lower
/// depth and before those of higher depth.
class RendererSlot : public Widget
{
	COMPONENT(RendererSlot)

public:
	/// After renderers were added deep below; direct children are noticed.
	void Refresh();

private:
	void Fill(WidgetGeometry& /*geometry*/, const Color& /*tint*/) override {}
	bool IsBarrier() const override { return true; }
	void OnQueueChanged(int /*queue*/) override { Refresh(); }
	void OnLateFrame() override;

	std::size_t _children = 0;
};
