#include "game/screens/MessageBar.h"

#include "engine/scene/Layers.h"
#include "engine/widget/Panel.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/TouchArea.h"
#include "engine/widget/UIKit.h"
#include "game/screens/FManager.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

static bool IsTappable(const Widget& widget)
{
	const auto isControl = [](const auto& component) {
		return dynamic_cast<const TouchListener*>(component.get()) && !dynamic_cast<const DragSurface*>(component.get()) &&
			!dynamic_cast<const ScrollView*>(component.get());
	};
	return widget.IsTouchable() && std::ranges::any_of(widget.Owner().Components(), isControl);
}

/// It is still to be seen, but what lies below it is what the player goes on with.
static bool IsClosing(const Panel& panel)
{
	const FComponent* screen = panel.Owner().FindAbove<FComponent>();
	return screen && FManager::Find() && !FManager::Find()->IsActiveUI(screen->Screen());
}

/// In pixels: buttons and texts of the screens, down to the first backdrop.
static std::vector<Rect> PlacesInUse(World& world, const Panel* ownPanel)
{
	constexpr float kFaint = 0.1f;
	const UIEvents& events = world.Get<UIEvents>();
	const Vec2 screen = world.Get<UIKit>().ScreenSize();
	std::vector<Rect> places;
	for (Panel* panel : world.Get<UIKit>().Panels() | std::views::reverse)
	{
		if (panel == ownPanel || panel->Owner().Layer() != static_cast<int>(eLayer::UI) || IsClosing(*panel))
			continue;
		for (const Widget* widget : panel->Widgets() | std::views::reverse)
		{
			const auto* label = dynamic_cast<const Label*>(widget);
			const bool isText = label && !label->Text().empty();
			if ((!isText && !widget->IsTouchable()) || widget->FinalAlpha() < kFaint)
				continue;
			const Rect area = isText ? events.PixelsOf(*label, label->PrintedRect()) : events.PixelsOf(*widget);
			const bool isBackdrop = area.x <= 0 && area.y <= 0 && area.Right() >= screen.x && area.Top() >= screen.y;
			if (isBackdrop && dynamic_cast<const TouchArea*>(widget))
				continue; // holds back taps for a moment: what lies below it is seen, and tapped next
			if (isBackdrop && widget->IsTouchable())
				return places;
			if ((isText || IsTappable(*widget)) && panel->Shows(events.PointOn(panel->Owner(), area.Center())))
				places.push_back(area);
		}
	}
	return places;
}

static float ShareCovered(const Rect& area, const Rect& bar)
{
	const float width = std::min(area.Right(), bar.Right()) - std::max(area.x, bar.x);
	const float height = std::min(area.Top(), bar.Top()) - std::max(area.y, bar.y);
	return width > 0 && height > 0 ? width * height / (area.width * area.height) : 0;
}

/// In units from the middle of the screen: always in its middle, where the player looks for it, and near its side unless too much
/// would be covered there.
static float FindHeight(const Widget& bar, eBarSide side)
{
	constexpr float kEdge = 80, kStep = 8, kGap = 4;
	constexpr float kWayCost = 0.0005f; // of a unit, against the share of a button that is covered
	World& world = bar.GetWorld();
	const UIKit& kit = world.Get<UIKit>();
	const std::vector<Rect> inUse = PlacesInUse(world, bar.Owner().FindAbove<Panel>());
	const float pixels = kit.PixelsPerUnit();
	const Vec2 middle = kit.ScreenSize() / 2.0f, size = (bar.Size() + Vec2(2 * kGap)) * pixels;
	const float end = middle.y / pixels - kEdge, inward = side == eBarSide::Lower ? 1.0f : -1.0f;
	float best = 0, leastCost = std::numeric_limits<float>::max();
	for (float way = 0; way <= 2 * end; way += kStep)
	{
		const float height = inward * (way - end);
		const Vec2 corner = middle + Vec2(0, height * pixels) - size / 2.0f;
		float cost = way * kWayCost;
		for (const Rect& area : inUse)
			cost += ShareCovered(area, { corner.x, corner.y, size.x, size.y });
		if (cost < leastCost)
			best = height, leastCost = cost;
	}
	return best;
}

void ShowOnBar(Label& label, const std::string& text, eBarSide side)
{
	constexpr int kMargins = 110;
	label.SetText(text);
	Object& bar = *label.Owner().Parent();
	Widget& widget = *bar.Find<Widget>();
	widget.SetWidth(static_cast<int>(label.PrintedSize().x) + kMargins);
	bar.SetLocalPosition(Vec3(0, FindHeight(widget, side), 0));
}
