#include "tests/support/game/Inspection.h"

#include "engine/render/Renderer.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "engine/widget/ScrollView.h"
#include "tests/support/game/Sight.h"

#include <algorithm>
#include <cctype>

static constexpr int kSmallestFont = 15;
static constexpr float kSlack = 2; // pixels: outlines and rounding

static bool IsWithin(const Rect& inner, const Rect& outer)
{
	return inner.x >= outer.x - kSlack && inner.y >= outer.y - kSlack && inner.Right() <= outer.Right() + kSlack &&
		inner.Top() <= outer.Top() + kSlack;
}

static Rect PixelsOf(const Widget& widget) { return widget.GetWorld().Get<UIEvents>().PixelsOf(widget); }

static Rect WholeScreen(const Widget& widget)
{
	const Vec2 size = widget.GetWorld().Get<Renderer>().ScreenSize();
	return { 0, 0, size.x, size.y };
}

/// What a panel clips may reach beyond its box and the screen: the player scrolls to it.
static bool IsClipped(const Widget& widget)
{
	for (const Object* above = &widget.Owner(); above != nullptr; above = above->Parent())
		if (const Panel* panel = above->Find<Panel>(); panel != nullptr && panel->Clipping() != eClipping::None)
			return true;
	return false;
}

/// Keys join their words with "_", and no language does.
static bool HasRawKey(const std::string& text)
{
	const auto isLetter = [](char c) { return c > 0 && std::isalnum(c) != 0; };
	for (size_t at = text.find('_', 1); at != std::string::npos; at = text.find('_', at + 1))
		if (isLetter(text[at - 1]) && isLetter(text[at + 1]))
			return true;
	return false;
}

/// "{0}", "[V1:3001]", "[&Key]", and the marks for what could not be filled in.
static bool HasPlaceholder(const std::string& text)
{
	const auto isDigit = [&](size_t at) { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
	for (size_t at = 0; at + 1 < text.size(); ++at)
		if ((text[at] == '{' && isDigit(at + 1)) ||
			(text[at] == '[' && text[at + 1] >= 'A' && text[at + 1] <= 'Z' && isDigit(at + 2)))
			return true;
	return std::ranges::any_of(std::array{ "[E]", "[Err", "[&", "[-]", "[c]", "[/c]" },
		[&](const char* mark) { return text.find(mark) != std::string::npos; });
}

/// A label that grows with its text has the picture that it stands on for a box.
static const Widget* BoxOfGrowing(const Label& label)
{
	if (label.Overflow() != eOverflow::ResizeFreely && label.Overflow() != eOverflow::ResizeHeight)
		return nullptr;
	const Rect area = PixelsOf(label);
	const Vec2 pivot = Vec2(area.x, area.y) + PlaceOf(label.Pivot()) * Vec2(area.width, area.height);
	const Widget* box = nullptr;
	for (const Widget* below : label.GetPanel()->Widgets())
	{
		if (below == &label)
			break;
		if (dynamic_cast<const ImageWidget*>(below) != nullptr && IsSeen(*below) && PixelsOf(*below).Contains(pivot))
			box = below;
	}
	return box;
}

static std::string FlawOf(const Label& label)
{
	const bool isByPlayers = label.IsPlain();
	if (!isByPlayers && HasRawKey(label.PlainText()))
		return "shows a raw key";
	if (!isByPlayers && HasPlaceholder(label.PlainText()))
		return "shows a placeholder";
	if (!label.IsComplete() && !(isByPlayers && label.Overflow() == eOverflow::Ellipsis))
		return "is cut off";
	if (label.PrintedFontSize() < std::min(kSmallestFont, label.FontSize()))
		return "has shrunk to size " + std::to_string(label.PrintedFontSize());
	if (label.PrintedSize().x > label.Size().x + kSlack)
		return "runs out of its label";
	if (const Widget* box = BoxOfGrowing(label); box != nullptr && !IsWithin(PixelsOf(label), PixelsOf(*box)))
		return "runs out of '" + box->Owner().Name() + "'";
	if (!IsClipped(label) && !IsWithin(PixelsOf(label), WholeScreen(label)))
		return "reaches off the screen";
	return {};
}

static bool IsTappable(const Widget& widget)
{
	const auto isControl = [](const auto& component) {
		return dynamic_cast<const TouchListener*>(component.get()) != nullptr &&
			dynamic_cast<const DragSurface*>(component.get()) == nullptr &&
			dynamic_cast<const ScrollView*>(component.get()) == nullptr;
	};
	return widget.IsTouchable() && std::ranges::any_of(widget.Owner().Components(), isControl);
}

static bool IsBelow(const Object* object, const Object& tree)
{
	while (object != nullptr && object != &tree)
		object = object->Parent();
	return object != nullptr;
}

static std::string FlawOfControl(const Widget& control)
{
	const Rect area = PixelsOf(control), screen = WholeScreen(control);
	const bool isBackdrop = IsWithin(screen, area); // it takes the taps that nothing above it wants
	if (isBackdrop || (IsClipped(control) && !IsSeen(control)))
		return {};
	if (!IsClipped(control) && !IsWithin(area, screen))
		return "reaches off the screen";
	const std::string why = WhyOutOfReach(control.Owner());
	const Object* hit = control.GetWorld().Get<UIEvents>().ObjectAt(AimAt(control));
	if (why.empty() || IsBelow(hit, control.Owner())) // disabled, or a row with a button in its middle
		return {};
	return "cannot be tapped: " + why;
}

static Rect SharedBy(const Rect& a, const Rect& b)
{
	const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
	return { x, y, std::min(a.Right(), b.Right()) - x, std::min(a.Top(), b.Top()) - y };
}

/// Whether its panel does not clip it there.
static bool IsSeenAt(const Widget& widget, const Vec2& pixel)
{
	const Panel* panel = widget.GetPanel();
	return IsSeen(widget) && panel->Shows(widget.GetWorld().Get<UIEvents>().PointOn(panel->Owner(), pixel));
}

/// The scroll view by which the player can move it; null if it stands still.
static const ScrollView* MoverOf(const Widget& widget)
{
	const ScrollView* view = widget.Owner().FindAbove<ScrollView>();
	return view != nullptr && (view->CanMoveHorizontally() || view->CanMoveVertically()) ? view : nullptr;
}

/// A finger on what they share takes the upper one, whichever was meant. A button may lie in a row, and all on a
/// backdrop; and what scrolls can be moved from under what does not.
static bool Collide(const Widget& a, const Widget& b)
{
	const Rect first = PixelsOf(a), second = PixelsOf(b), shared = SharedBy(first, second);
	return shared.width > kSlack && shared.height > kSlack && !IsWithin(WholeScreen(a), first) &&
		!IsWithin(WholeScreen(b), second) && !IsBelow(&a.Owner(), b.Owner()) && !IsBelow(&b.Owner(), a.Owner()) &&
		MoverOf(a) == MoverOf(b) && IsSeenAt(a, shared.Center()) && IsSeenAt(b, shared.Center());
}

/// Of the letters alone, since a label's box may be much larger.
static Rect PrintOf(const Label& label)
{
	const Rect pixels = PixelsOf(label), box = label.LocalRect(), print = label.PrintedRect();
	const float scale = box.width > 0 ? pixels.width / box.width : 1;
	return { pixels.x + (print.x - box.x) * scale, pixels.y + (print.y - box.y) * scale, print.width * scale,
		print.height * scale };
}

/// A window's picture covers what stands on the page below it.
static bool IsCovered(const Label& lower, const Label& upper, const Vec2& pixel)
{
	bool isAbove = lower.GetPanel() != upper.GetPanel();
	for (const Widget* widget : upper.GetPanel()->Widgets())
	{
		if (widget == &upper)
			break;
		if (isAbove && dynamic_cast<const ImageWidget*>(widget) != nullptr && IsSeen(*widget) &&
			PixelsOf(*widget).Contains(pixel))
			return true;
		isAbove |= widget == &lower;
	}
	return false;
}

/// Nobody reads letters through letters. The same ones twice are an effect.
static bool AreMixed(const Label& a, const Label& b)
{
	const Rect first = PrintOf(a), second = PrintOf(b), shared = SharedBy(first, second);
	return shared.width > 2 * kSlack && shared.height > std::min(first.height, second.height) / 2 && a.Text() != b.Text() &&
		MoverOf(a) == MoverOf(b) && IsSeenAt(a, shared.Center()) && IsSeenAt(b, shared.Center()) &&
		!IsCovered(a, b, shared.Center()) && !IsCovered(b, a, shared.Center());
}

Flaws Inspect(Object& screen)
{
	Flaws flaws;
	const std::vector<Label*> labels = SeenLabels(screen.GetWorld(), &screen);
	for (size_t i = 0; i < labels.size(); ++i)
	{
		const std::string text = ": \"" + labels[i]->PlainText().substr(0, 200) + "\"";
		if (const std::string flaw = FlawOf(*labels[i]); !flaw.empty())
			flaws.push_back(labels[i]->Owner().Path() + " " + flaw + text);
		for (size_t other = i + 1; other < labels.size(); ++other)
			if (AreMixed(*labels[i], *labels[other]))
				flaws.push_back(labels[i]->Owner().Path() + " is printed on " + labels[other]->Owner().Path() + text);
	}
	std::vector<Widget*> controls = screen.FindAllInTree<Widget>();
	std::erase_if(controls, [](const Widget* widget) { return !IsTappable(*widget); });
	for (size_t i = 0; i < controls.size(); ++i)
	{
		if (const std::string flaw = FlawOfControl(*controls[i]); !flaw.empty())
			flaws.push_back(controls[i]->Owner().Path() + " " + flaw);
		for (size_t other = i + 1; other < controls.size(); ++other)
			if (Collide(*controls[i], *controls[other]))
				flaws.push_back(controls[i]->Owner().Path() + " and " + controls[other]->Owner().Path() + " lie on each other");
	}
	return flaws;
}
