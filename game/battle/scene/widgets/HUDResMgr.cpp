#include "game/battle/scene/widgets/HUDResMgr.h"

#include "engine/widget/UIRoot.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/FloatingTexts.h"
#include "game/battle/scene/widgets/UIHpBar.h"
#include "game/battle/scene/widgets/WidgetHost.h"

#include <algorithm>
#include <cfloat>

static constexpr int kLoadCount = 25;
static constexpr float kShowDelay = 0.25f;

template <class T>
static T* FindFree(const std::vector<Ref<T>>& pool)
{
	const auto found = std::ranges::find_if(pool, [](const Ref<T>& text) { return text && text->IsHide(); });
	return found != pool.end() ? found->Get() : nullptr;
}

template <class T>
void HUDResMgr::LoadPool(std::vector<Ref<T>>& pool, Object& parent, const std::string& name)
{
	Object& root = parent.AddChild(name + "Root");
	root.SetLayer(parent.Layer());
	_effectRootObj.emplace_back(&root);
	pool.clear();
	for (int i = 0; i < kLoadCount; i++)
	{
		Object* made = CreateWidget("UI/" + name, root);
		if (made == nullptr)
			return;
		made->SetName(name + "_" + std::to_string(i));
		made->SetActive(true);
		pool.emplace_back(made->Find<T>());
	}
}

void HUDResMgr::Load()
{
	WidgetHost* host = WidgetHost::Find();
	if (host == nullptr)
		return;
	LoadPool(_listDamageText, host->TextRoot(), "DamageText");
	LoadPool(_listSkillTextEffect, host->TextRoot(), "SkillTextEffect");
	LoadPool(_listBuffTextEffect, host->TextRoot(), "BuffTextEffect");
}

void HUDResMgr::Show(bool show)
{
	_hudShow = show;
	for (const Ref<Object>& root : _effectRootObj)
		if (root)
			root->SetActive(show);
}

void HUDResMgr::HideAll()
{
	const auto hide = [](const auto& pool) {
		for (const auto& text : pool)
			if (text)
				text->ForceHide();
	};
	hide(_listDamageText);
	hide(_listSkillTextEffect);
	hide(_listBuffTextEffect);
}

static constexpr float kRise = 46; // of a number, until it has faded
static constexpr float kUnderSwitches = 165;

/// What a number should not cover, on the screen.
struct Obstacle
{
	Vec2 center, half;
	float legible = 0; // how well the number could still be read in its middle, from 0 to 1

	/// From `legible` to 1 for a text that just doesn't touch it.
	float Clearance(const Rect& text) const
	{
		const Vec2 apart = abs(text.Center() - center) / (text.Size() / 2.0f + half);
		return Blend(legible, 1.0f, std::min(std::max(apart.x, apart.y), 1.0f));
	}
	/// For one that stands still while the number rises.
	static Obstacle Still(const Vec2& center, const Vec2& half, float legible)
	{
		return { center - Vec2(0, kRise / 2), half + Vec2(0, kRise / 2), legible };
	}
};

/// Pupils who stand before the enemy that they strike: its number belongs to it, and not on their faces.
static void AddAttackers(std::vector<Obstacle>& obstacles, const BattleUnit& unit, Object& probe)
{
	constexpr float kPupilsHeight = 1.6f, kSlimness = 0.25f, kLegible = 0.75f;
	if (unit.IsPlayer())
		return;
	for (const BattleUnit* pupil : unit.Stage().GetActiveUnits())
		if (pupil->IsPlayer() && pupil->IsActing() && !pupil->IsOnLayer(eLayer::HideUnit))
		{
			PlaceOverWorld(probe, pupil->Position());
			const Vec2 feet(probe.LocalPosition());
			PlaceOverWorld(probe, pupil->Position() + kUp * kPupilsHeight);
			const Vec2 head(probe.LocalPosition());
			const float height = std::abs(head.y - feet.y);
			obstacles.push_back(Obstacle::Still((feet + head) / 2.0f, { height * kSlimness, height / 2 }, kLegible));
		}
}

/// For a text over that unit, whose own texts float around `origin`.
static std::vector<Obstacle> ObstaclesFor(const UIDamageText& added, const std::vector<Ref<UIDamageText>>& texts,
	const BattleUnit& unit, const Vec2& origin, Object& probe)
{
	std::vector<Obstacle> obstacles;
	for (const Ref<UIDamageText>& text : texts)
		if (text && text.Get() != &added && !text->IsHide())
		{
			// Those that have risen already are reached by the new one, which they have to leave room for below them, too.
			const Rect room = text->Room();
			const float risen = text->Risen();
			constexpr Vec2 kGap{ 10, 4 };
			const Vec2 start = text->Parent() == &unit ? origin + text->Shift() : text->Place() - Vec2(0, risen);
			obstacles.push_back({ start + room.Center() + Vec2(0, risen / 2), (room.Size() + Vec2(0, risen)) / 2.0f + kGap });
		}
	if (WidgetHost* host = WidgetHost::Find())
		for (const UIHpBar* bar : host->HpBarRoot().FindAllInTree<UIHpBar>())
			obstacles.push_back(Obstacle::Still(Vec2(bar->Owner().LocalPosition()), { 55, 13 }, 0.5f));
	if (unit.HpBarGo) // from where the names of its buffs rise, which often follow a number
	{
		PlaceOverWorld(probe, unit.HpBarGo->Position() + kUp * 0.3f);
		const Vec3& start = probe.LocalPosition();
		obstacles.push_back(Obstacle::Still({ start.x, std::min(start.y, kUnderSwitches) + 70 }, { 65, 60 }, 0.6f));
	}
	AddAttackers(obstacles, unit, probe);
	return obstacles;
}

/// The shift of a text that has been written, over that unit. Of some random places it is the first that no other number, no HP
/// bar and no attacker needs, or else the one farthest from them: quick blows come faster than numbers fade, and one on the
/// whole team strikes neighbours. Where it is crowded, it looks further and further away.
static Vec2 FindPlace(Random& random, const std::vector<Ref<UIDamageText>>& texts, UIDamageText& added, BattleUnit& unit)
{
	constexpr int kDraws = 160, kNearDraws = 40;
	constexpr float kFarthest = 2.4f;
	const bool isSmallEnemy = !unit.IsPlayer() && !unit.IsBoss;
	const float highest = isSmallEnemy ? 2.6f : 1; // also above the unit's own bar
	const float widest = isSmallEnemy ? 1.35f : 1;
	const auto [origin, right, up] = added.AreaOver(unit);
	const std::vector<Obstacle> obstacles = ObstaclesFor(added, texts, unit, origin, added.Owner());
	const Rect room = added.Room();
	const UIRoot* root = added.Owner().FindAbove<UIRoot>();
	const Vec2 screen = root != nullptr ? Vec2(root->ActiveWidth(), root->ActiveHeight()) / 2.0f : Vec2(FLT_MAX);
	const bool isInView =
		std::abs(origin.x) < screen.x && std::abs(origin.y) < screen.y; // else the camera is about to turn to it
	Vec2 best(0);
	float farthest = -1;
	for (int draw = 0; draw < kDraws && farthest < 1; draw++)
	{
		const float further = static_cast<float>(std::max(draw - kNearDraws, 0)) / (kDraws - kNearDraws);
		const Vec2 scatter(random.Float(-widest, widest), random.Float(-1, highest));
		const Vec2 shift = (right * scatter.x + up * scatter.y) * Blend(1.0f, kFarthest, further);
		const Vec2 place = origin + shift;
		const Rect text{ place.x + room.x, place.y + room.y, room.width, room.height };
		float free = place.y < kUnderSwitches ? 1 : kUnderSwitches / place.y - 1;
		for (const Obstacle& obstacle : obstacles)
			free = std::min(free, obstacle.Clearance(text));
		const Vec2 edge = abs(text.Center()) + text.Size() / 2.0f;
		if (isInView && (edge.x > screen.x || edge.y > screen.y))
			free = 0;
		if (free > farthest)
			std::tie(best, farthest) = std::pair(shift, free);
	}
	return best;
}

void HUDResMgr::ShowDamage(BattleUnit& unit, int damage, eBattleActionType dmgTextType, bool addDmg)
{
	if (!_hudShow)
		return;
	if (addDmg)
		for (const Ref<UIDamageText>& text : _listDamageText)
			if (text && text->Parent() == &unit && text->IsDamage())
				return text->ShowAddDamage(damage, dmgTextType);
	if (UIDamageText* text = FindFree(_listDamageText))
	{
		text->Write(damage, dmgTextType);
		text->Show(unit, FindPlace(_random, _listDamageText, *text, unit));
	}
}

void HUDResMgr::ShowSkillTextEffect(BattleUnit& unit, std::string_view texName, std::string_view skillNameID)
{
	if (UISkillTextEffect* text = FindFree(_listSkillTextEffect); text && _hudShow)
		text->ShowSkillTextEffect(unit, texName, skillNameID);
}

void HUDResMgr::ShowBuffTextEffect(BattleUnit& unit, eBuffType buffType)
{
	if (UIBuffTextEffect* text = FindFree(_listBuffTextEffect); text && _hudShow)
		text->ShowBuffTextEffect(unit, buffType, BuffTextDelay(unit));
}

void HUDResMgr::ShowBuffTextEffect(BattleUnit& unit, std::string_view strID)
{
	if (UIBuffTextEffect* text = FindFree(_listBuffTextEffect); text && _hudShow)
		text->ShowBuffTextEffect(unit, strID, BuffTextDelay(unit));
}

float HUDResMgr::BuffTextDelay(const BattleUnit& unit) const
{
	const auto isHis = [&unit](const Ref<UIBuffTextEffect>& text) { return text && text->Parent() == &unit; };
	return kShowDelay * static_cast<float>(std::ranges::count_if(_listBuffTextEffect, isHis));
}
