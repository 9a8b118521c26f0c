#include "game/battle/scene/widgets/TextColumns.h"

#include "engine/widget/UIRoot.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/FloatingTexts.h"
#include "game/battle/scene/widgets/UIHpBar.h"
#include "game/battle/scene/widgets/WidgetHost.h"

#include <algorithm>

static constexpr float kLineGap = 3;
static constexpr float kUnderSwitches = 76;
static constexpr float kBossBar = 108; // with its row of skills
static constexpr float kTextsOverTeam = 176;
static constexpr float kBesideTurns = 84;

namespace
{
/// All in the HUD's units.
struct Stack
{
	BattleUnit* unit;
	std::vector<FloatingText*> texts;
	Vec2 head{ 0 }; // of the figure
	Vec2 foot{ 0 }; // the middle of its lower edge
	float scale = 1;
	float reach = 0; // how far from there it still belongs to its figure
	Vec2 size{ 0 };

	Rect RoomAt(const Vec2& shift) const { return { foot.x + shift.x - size.x / 2, foot.y + shift.y, size.x, size.y }; }
};
} // namespace

static float SharedArea(const Rect& a, const Rect& b)
{
	const Vec2 shared(std::min(a.Right(), b.Right()) - std::max(a.x, b.x), std::min(a.Top(), b.Top()) - std::max(a.y, b.y));
	return shared.x > 0 && shared.y > 0 ? shared.x * shared.y : 0;
}

/// Numbers stand next to the head. A text that has a line keeps it, unless a number pushes it up; a new one takes the lowest
/// free.
static void ChooseLines(Stack& stack)
{
	std::ranges::stable_sort(stack.texts, {},
		[](const FloatingText* text) { return std::tuple(!text->IsNumber(), !text->line, text->line.value_or(0)); });
	struct Line
	{
		float bottom, top;
	};
	std::vector<Line> taken;
	for (FloatingText* text : stack.texts)
	{
		const Rect room = text->Room();
		const float height = room.height + kLineGap;
		float bottom = text->line.value_or(0);
		std::ranges::sort(taken, {}, &Line::bottom);
		for (const Line& line : taken)
			if (line.bottom < bottom + height && bottom < line.top)
				bottom = line.top;
		text->line = bottom;
		taken.push_back({ bottom, bottom + height });
		stack.size = glm::max(stack.size, Vec2(room.width, bottom + height) * stack.scale);
	}
}

/// Where many are hit at once, short columns stay over their heads.
static void Shorten(Stack& stack)
{
	if (std::ranges::any_of(stack.texts, &FloatingText::IsNumber))
		std::erase_if(stack.texts, [](FloatingText* text) {
			const bool isKept = text->Shorten();
			if (!isKept)
				text->ForceHide();
			return !isKept;
		});
}

/// Over the head and its HP bar, or below a bar that has no room above it. Where there is none over the head either, as with a
/// tall boss, it is over the chest.
static void FindFoot(Stack& stack, const std::vector<UIHpBar*>& bars, const Object& widget, const Rect& view, float& lift)
{
	constexpr float kFullSize = 200, kLeastScale = 0.72f; // for a figure that is seen so large, a metre
	constexpr float kHair = 0.12f;                        // of the body's height, which a text may cover
	const BattleUnit& unit = *stack.unit;
	const Vec3 top = unit.HpBarGo->Position();
	const Vec2 head = PlaceOnScreen(widget, top), feet = PlaceOnScreen(widget, unit.Position());
	const float height = std::abs(head.y - feet.y);
	stack.scale = std::clamp(height / std::max(top.y - unit.Position().y, 0.1f) / kFullSize, kLeastScale, 1.0f);
	stack.reach = height / 2;
	stack.head = head;
	ChooseLines(stack);
	for (const UIHpBar* bar : bars)
		if (const std::optional<Rect> room = bar->Room(); room && bar->OwnerUnit() == &unit)
			lift = (room->Top() + stack.size.y < view.Top() ? room->Top() : room->y - stack.size.y) - head.y;
	const float highest = view.Top() - stack.size.y;
	stack.foot = { head.x, std::min(head.y + lift, highest) };
	if (highest < head.y - height * kHair && unit.HitPosGo)
		stack.foot.y = std::min(PlaceOnScreen(widget, unit.HitPosGo->Position()).y, highest);
	const Vec2 lowest = Vec2(view.x, view.y) + Vec2(stack.size.x / 2, 0);
	if (feet.y < view.Top() && head.y > view.y && std::abs(head.x) < view.Right()) // else the camera is about to turn to it
		stack.foot = glm::clamp(stack.foot, lowest, glm::max(lowest, Vec2(-lowest.x, highest)));
}

/// The shortest way to a place that nothing else needs, or else to the one that hides least.
static Vec2 FindShift(const Stack& stack, const std::vector<Rect>& taken, const Rect& view)
{
	constexpr float kStep = 12;
	constexpr int kSteps = 10;
	const bool isInView = view.Contains(stack.foot);
	Vec2 best(0);
	float least = std::numeric_limits<float>::max();
	for (int up = -kSteps; up <= kSteps; up++)
		for (int right = -kSteps; right <= kSteps; right++)
		{
			const Vec2 shift = Vec2(right, up) * kStep;
			const Rect room = stack.RoomAt(shift);
			const float distance = glm::length(shift * Vec2(0.8f, up < 0 ? 2 : 1.2f));
			float cost = distance + std::max(distance - stack.reach, 0.0f) * 20;
			for (const Rect& other : taken)
				cost += SharedArea(room, other) * 3;
			if (isInView)
				cost += (room.width * room.height - SharedArea(room, view)) * 10;
			if (cost < least)
				std::tie(best, least) = std::pair(shift, cost);
		}
	return best;
}

TextColumns::Column& TextColumns::ColumnOf(BattleUnit& unit)
{
	const auto found = std::ranges::find(_columns, &unit, [](const Column& column) { return column.unit.Get(); });
	return found != _columns.end() ? *found : _columns.emplace_back(&unit);
}

void TextColumns::Arrange(const std::vector<FloatingText*>& texts)
{
	std::vector<Stack> stacks;
	for (FloatingText* text : texts)
		if (BattleUnit* unit = text->Parent(); unit->HpBarGo && text->IsShown())
		{
			auto stack = std::ranges::find(stacks, unit, &Stack::unit);
			if (stack == stacks.end())
				stack = stacks.insert(stack, Stack{ .unit = unit });
			stack->texts.push_back(text);
		}
	constexpr size_t kMany = 3;
	if (stacks.size() >= kMany)
		std::ranges::for_each(stacks, Shorten);
	std::erase_if(_columns, [&](const Column& column) {
		return std::ranges::none_of(stacks, [&](const Stack& stack) { return stack.unit == column.unit.Get(); });
	});
	WidgetHost* host = WidgetHost::Find();
	if (stacks.empty() || host == nullptr)
		return;

	const Object& widget = stacks.front().texts.front()->Owner();
	const UIRoot& root = *widget.FindAbove<UIRoot>();
	const Vec2 half = Vec2(root.ActiveWidth(), root.ActiveHeight()) / 2.0f;
	const std::vector<BattleUnit*> units = stacks.front().unit->Stage().GetActiveUnits();
	const auto bosses = std::ranges::count_if(units, [](const BattleUnit* unit) { return unit->IsBoss && !unit->IsDead(); });
	const float underBossBars = kBossBar * static_cast<float>(bosses) + 36;
	const float highest = half.y - std::max(underBossBars, kUnderSwitches), lowest = kTextsOverTeam - half.y;
	const Rect view{ kBesideTurns - half.x, lowest, 2 * (half.x - kBesideTurns), highest - lowest };

	const std::vector<UIHpBar*> bars = host->HpBarRoot().FindAllInTree<UIHpBar>();
	std::vector<Rect> taken;
	for (const UIHpBar* bar : bars)
		if (const std::optional<Rect> room = bar->Room())
			taken.push_back(*room);
	for (const BattleUnit* unit : units)
		if (const std::optional<Rect> head = HeadOnScreen(*unit, widget))
			taken.push_back(*head);

	for (Stack& stack : stacks)
		FindFoot(stack, bars, widget, view, ColumnOf(*stack.unit).lift);
	// Whoever stands nearest has the lowest column; the others move up from it.
	std::ranges::sort(stacks, {}, [](const Stack& stack) { return stack.foot.y; });
	constexpr float kSpeed = 12, kCut = 50; // shifts for each second; and how far a head goes in a frame when the camera cuts
	const float glide = std::min(1.0f, kSpeed * widget.GetWorld().FrameTime());
	for (const Stack& stack : stacks)
	{
		Column& column = ColumnOf(*stack.unit);
		const Vec2 wanted = FindShift(stack, taken, view);
		const bool isNew = !column.shift || glm::distance(std::exchange(column.head, stack.head), stack.head) > kCut;
		column.shift = isNew ? wanted : glm::mix(*column.shift, wanted, glide);
		taken.push_back(stack.RoomAt(*column.shift));
		for (FloatingText* text : stack.texts)
			text->Stand(stack.foot + *column.shift + Vec2(0, *text->line * stack.scale), stack.scale);
	}
}
