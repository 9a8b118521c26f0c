/*
 * Finds objects by path and works out whether they can be seen and tapped, by asking UIEvents for
 * pixels and for the object at a spot. WhyOutOfReach joins the steps: TargetOf picks the widget to
 * touch, AimAt the pixel, and the hit test there has to give that widget's own object.
 * DescribeScreen uses the same checks, so what it lists as within reach passes the test that a tap
 * has to pass.
 */
#include "tests/support/game/Sight.h"

#include "engine/render/Renderer.h"
#include "engine/widget/Button.h"
#include "engine/widget/Label.h"
#include "engine/widget/Panel.h"
#include "engine/widget/ScrollView.h"
#include "game/screens/FComponent.h"

#include <algorithm>

static UIEvents& EventsOf(const Widget& widget) { return widget.GetWorld().Get<UIEvents>(); }

/// From the top, and within a line from the left.
template <class T, class WidgetOf>
static void SortForReading(std::vector<T*>& things, WidgetOf widgetOf)
{
	if (things.size() < 2)
		return;
	// Places are worked out once, before the sort. As y points upwards it is negated: a center at
	// 900 gives -900 and comes before one at 300. Rounding lets y of 300.2 and 299.8 share a line,
	// where x decides. A thing without a widget gets { 0, 0 } and so follows all that lie above
	// the bottom edge.
	std::map<const T*, std::pair<int, int>> places;
	for (T* thing : things)
		if (const Widget* widget = widgetOf(*thing))
		{
			const Vec2 center = EventsOf(*widget).PixelsOf(*widget).Center();
			places[thing] = { -static_cast<int>(std::round(center.y)), static_cast<int>(center.x) };
		}
	std::ranges::stable_sort(things, {}, [&](const T* thing) { return places[thing]; });
}

// A matching name uses up one part of the path for the objects below it; any other name hands the
// path on unchanged, which is how objects in between are skipped. For "MessagePopup/kYesBtn", the
// children of MessagePopup are searched for "kYesBtn". An inactive object hides its whole branch.
static void Collect(Object& from, std::string_view path, std::vector<Object*>& found)
{
	if (!from.IsActive())
		return;
	const size_t slash = path.find('/');
	std::string_view name = from.Name();
	// A copy of a copy carries the suffix twice, so it is removed until none is left.
	while (name.ends_with("(Clone)"))
		name.remove_suffix(7);
	if (name == path.substr(0, slash))
	{
		if (slash == std::string_view::npos)
			found.push_back(&from);
		else
			path.remove_prefix(slash + 1);
	}
	for (Object* child : from.Children())
		Collect(*child, path, found);
}

std::vector<Object*> FindObjects(World& world, std::string_view path)
{
	std::vector<Object*> found;
	// The names of the roots are not compared; a path starts at their children or deeper.
	for (const Object* root : world.Roots())
		for (Object* object : root->Children())
			Collect(*object, path, found);
	SortForReading(found, [](Object& object) { return object.FindInTree<Widget>(); });
	return found;
}

// Judges by the center alone, carried from pixels into the panel's own coordinates. A widget
// without a panel counts as scrolled out.
static bool IsScrolledOut(const Widget& widget)
{
	const Panel* panel = widget.GetPanel();
	const UIEvents& events = EventsOf(widget);
	return panel == nullptr || !panel->Shows(events.PointOn(panel->Owner(), events.PixelsOf(widget).Center()));
}

bool IsSeen(const Widget& widget)
{
	if (!widget.IsActive() || widget.FinalAlpha() < 0.05f || widget.GetPanel() == nullptr)
		return false;
	// The middle of a long text lies far below its view, and it is read all the same.
	return widget.Size().y > widget.GetPanel()->ViewSize().y || !IsScrolledOut(widget);
}

std::vector<Label*> SeenLabels(World& world, const Object* root)
{
	std::vector<Label*> labels = root ? root->FindAllInTree<Label>() : world.FindAll<Label>();
	std::erase_if(labels, [](const Label* label) { return label->Text().empty() || !IsSeen(*label); });
	SortForReading(labels, [](Label& label) { return &label; });
	return labels;
}

Widget* TargetOf(Object& object)
{
	for (Widget* widget : object.FindAllInTree<Widget>())
		if (widget->IsTouchable())
			return widget;
	for (Object* above = object.Parent(); above != nullptr; above = above->Parent())
		if (Widget* widget = above->Find<Widget>(); widget != nullptr && widget->IsTouchable())
			return widget;
	return nullptr;
}

Vec2 AimAt(const Widget& target)
{
	const UIEvents& events = EventsOf(target);
	const Rect area = events.PixelsOf(target);
	const Vec2 screen = target.GetWorld().Get<Renderer>().ScreenSize();
	// Large means more than a quarter of the screen: at 1280 x 720 that is over 230400 pixels, so
	// 640 x 400 is large and 640 x 300 is not. A small target is aimed at in the middle even when
	// covered, so that WhyOutOfReach can name the cover.
	const bool isLarge = area.width * area.height > screen.x * screen.y / 4;
	if (!isLarge || events.ObjectAt(area.Center()) == &target.Owner())
		return area.Center();
	// The spots are shares of the whole screen, not of the target; the hit test rejects those that
	// miss it. The middle comes first, the edges last.
	for (const float y : { 0.5f, 0.25f, 0.75f, 0.03f, 0.97f })
		for (const float x : { 0.5f, 0.25f, 0.75f, 0.03f, 0.97f })
			if (const Vec2 spot = screen * Vec2(x, y); events.ObjectAt(spot) == &target.Owner())
				return spot;
	return area.Center();
}

std::string WhyOutOfReach(Object& object)
{
	const Widget* target = TargetOf(object);
	if (target == nullptr)
		return "it has nothing to touch";
	const UIEvents& events = EventsOf(*target);
	if (events.IsBlocked())
		return "the input is blocked";
	const Vec2 spot = AimAt(*target);
	const Vec2 screen = object.GetWorld().Get<Renderer>().ScreenSize();
	// Comes before the hit test, so that a spot outside the screen gets its own reason.
	if (!Rect{ 0, 0, screen.x, screen.y }.Contains(spot))
		return "it is off the screen";
	if (const Object* above = events.ObjectAt(spot); above != &target->Owner())
		return above == nullptr || IsScrolledOut(*target) ? "it is scrolled out of view" : "'" + above->Path() + "' covers it";
	// The finger would land on the target here, but a disabled listener keeps it from counting. A
	// disabled HoldButton alone does not.
	for (const auto& component : target->Owner().Components())
		if (!component->IsEnabled() && dynamic_cast<const TouchListener*>(component.get()) != nullptr &&
			dynamic_cast<const HoldButton*>(component.get()) == nullptr)
			return "it is disabled";
	return {};
}

static std::string Shortened(std::string text)
{
	// Counts bytes of UTF-8. If a character of three bytes starts at byte 69, bytes 70 and 71
	// continue it and the cut moves to 72.
	size_t end = 70;
	while (end < text.size() && (text[end] & 0xC0) == 0x80) // not in the middle of a character
		++end;
	std::ranges::replace(text, '\n', ' ');
	return end < text.size() ? text.substr(0, end) + "..." : text;
}

std::string DescribeScreen(World& world)
{
	std::string text = "Scene '" + world.SceneName() + "' after " + std::to_string(static_cast<int>(world.RealTime())) + " s.";
	text += "\n  Screens:";
	for (const FComponent* screen : world.FindAll<FComponent>())
		text += " " + screen->Class().Name();
	text += "\n  Within reach:";
	for (Widget* widget : world.FindAll<Widget>())
		if (widget->IsTouchable() && widget->Owner().Find<TouchListener>() != nullptr && WhyOutOfReach(widget->Owner()).empty())
			text += " " + widget->Owner().Name();
	text += "\n  Texts:";
	for (const Label* label : SeenLabels(world))
		text += "\n    " + label->Owner().Parent()->Name() + "/" + label->Owner().Name() + ": " + Shortened(label->PlainText());
	return text;
}
