/*
 * Gathers the widgets that a panel draws, orders them by depth, and takes them over or gives them
 * back as the panel comes and goes. The list is made late: setting _orderIsOld is enough, and
 * Widgets() collects again when next asked. Refresh needs that list first, then brings the poses
 * up to date and draws. Changes to the clip region are announced through onClipMoved.
 */
#include "engine/widget/Panel.h"

#include "engine/render/Renderer.h"
#include "engine/widget/Pose.h"
#include "engine/widget/UIKit.h"

#include <algorithm>

Panel::~Panel() = default;

void Panel::SetDepth(int newDepth)
{
	if (depth == newDepth)
		return;
	depth = newDepth;
	GetWorld().Get<UIKit>()._panelOrderIsOld = true;
}

// Multiplies the widgets above up to the next panel, whose own result covers the rest. An alpha of
// 0.5 below a widget of 0.8 and a panel of 0.5 gives 0.2, with no fade or tint.
float Panel::FinalAlpha() const
{
	const UIKit& kit = GetWorld().Get<UIKit>();
	float final = alpha * _fade;
	for (const Object* object = Owner().Parent(); object != nullptr; object = object->Parent())
	{
		if (const Widget* above = object->Find<Widget>())
			final *= above->Alpha() * above->Tint().a;
		if (const Panel* above = kit.PanelOn(*object))
			return final * above->FinalAlpha();
	}
	return final;
}

void Panel::SetClipping(eClipping newClipping)
{
	clipping = newClipping;
	onClipMoved.Raise(*this);
}

void Panel::SetBaseClipRegion(const Vec4& region)
{
	if (BaseClipRegion() == region)
		return;
	clipCenter = { region.x, region.y };
	clipSize = { region.z, region.w };
	onClipMoved.Raise(*this);
}

void Panel::SetClipOffset(const Vec2& offset)
{
	if (clipOffset == offset)
		return;
	clipOffset = offset;
	onClipMoved.Raise(*this);
}

Vec4 Panel::FinalClipRegion() const
{
	if (clipping != eClipping::None)
		return { clipCenter + clipOffset, clipSize };
	const UIKit& kit = GetWorld().Get<UIKit>();
	// Without clipping the region is the whole screen in units, around 0: 1920 pixels at 1.5 per
	// unit are 1280.
	return { 0, 0, kit.ScreenSize() / kit.PixelsPerUnit() };
}

Vec2 Panel::ViewSize() const
{
	const Vec4 region = FinalClipRegion();
	return { region.z, region.w };
}

void Panel::ScrollTo(const Vec2& position)
{
	const Vec3 before = Owner().LocalPosition();
	Owner().SetLocalPosition({ position, before.z });
	// The clip moves against the panel, so the window stays put while its content scrolls: 100 up
	// makes the offset 100 less.
	SetClipOffset(clipOffset - (position - Vec2(before)));
}

void Panel::Refresh()
{
	Widgets();
	for (Widget* widget : _widgets)
		widget->UpdatePose();
	int queue = _firstQueue;
	Draw(queue);
}

const std::vector<Widget*>& Panel::Widgets()
{
	if (_orderIsOld)
		Collect();
	return _widgets;
}

void Panel::OnLoaded()
{
	GetWorld().Get<UIKit>()._panelOrderIsOld = true;
	onClipMoved.Raise(*this);
}

void Panel::OnCloned(const Component& /*original*/) { GetWorld().Get<UIKit>()._panelOrderIsOld = true; }

void Panel::OnActivated()
{
	GetWorld().Get<UIKit>().Enter(*this);
	_orderIsOld = true;
	// A panel that comes late takes over the widgets below it.
	Owner().Visit([](Object& object) {
		if (Widget* widget = object.IsActive() ? object.Find<Widget>() : nullptr;
			widget != nullptr && widget->GetPanel() != nullptr)
			widget->UpdatePose();
		return object.IsActive();
	});
}

void Panel::OnDeactivated()
{
	// Brings the list up to date first, so that widgets added since the last frame are released
	// too.
	Widgets();
	GetWorld().Get<UIKit>().Leave(*this);
	// The list is emptied before the loop, since OnActivated may look for a panel again while it
	// runs.
	for (Widget* widget : std::exchange(_widgets, {}))
	{
		if (widget->_panel != this)
			continue;
		widget->_panel = nullptr;
		widget->_queue = Widget::kNoQueue;
		// Where only this component goes, the next panel above draws them.
		if (Owner().IsActive())
			widget->OnActivated();
	}
	_batches.clear();
	_orderIsOld = true;
}

void Panel::Collect()
{
	_orderIsOld = false;
	_isOld = _alphaIsOld = true;
	_widgets.clear();
	CollectBelow(Owner());
	// Stable, so widgets of equal depth keep the order of the object tree.
	std::stable_sort(_widgets.begin(), _widgets.end(), [](const Widget* a, const Widget* b) { return a->depth < b->depth; });
}

void Panel::CollectBelow(Object& object)
{
	// Objects below another panel belong to that one. The owner is exempt, as the panel found
	// there is this one.
	if (&object != &Owner() && GetWorld().Get<UIKit>().PanelOn(object) != nullptr)
		return;
	for (const auto& component : object.Components())
		if (Widget* widget = component->IsActive() ? dynamic_cast<Widget*>(component.get()) : nullptr)
			_widgets.push_back(widget);
	for (Object* child : object.Children())
		if (child->IsActive())
			CollectBelow(*child);
}
