#include "game/battle/scene/widgets/HUDResMgr.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/FloatingTexts.h"
#include "game/battle/scene/widgets/UIHpBar.h"
#include "game/battle/scene/widgets/WidgetHost.h"

#include <algorithm>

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
	for (const Ref<UIBuffTextEffect>& text : _listBuffTextEffect)
		if (text)
			text->ForceHide();
}

/// The places of the HP bars that float over enemies.
static std::vector<Vec2> FloatingBars()
{
	std::vector<Vec2> places;
	if (WidgetHost* host = WidgetHost::Find())
		for (const UIHpBar* bar : host->HpBarRoot().FindAllInTree<UIHpBar>())
			places.emplace_back(bar->Owner().LocalPosition());
	return places;
}

/// Where a pupil stands on the screen.
struct Body
{
	Vec2 center, half;
};

/// Of those who stand before the enemy that they strike: its number belongs to it, and not on their faces.
static std::vector<Body> Attackers(const BattleUnit& unit, Object& probe)
{
	constexpr float kPupilsHeight = 1.6f, kSlimness = 0.25f;
	std::vector<Body> bodies;
	if (unit.IsPlayer())
		return bodies;
	for (const BattleUnit* pupil : unit.Stage().GetActiveUnits())
		if (pupil->IsPlayer() && pupil->IsActing() && !pupil->IsOnLayer(eLayer::HideUnit))
		{
			PlaceOverWorld(probe, pupil->Position());
			const Vec2 feet(probe.LocalPosition());
			PlaceOverWorld(probe, pupil->Position() + kUp * kPupilsHeight);
			const Vec2 head(probe.LocalPosition());
			const float height = std::abs(head.y - feet.y);
			bodies.push_back({ (feet + head) / 2.0f, { height * kSlimness, height / 2 } });
		}
	return bodies;
}

/// Of some random places, the first that no other number, no HP bar and no attacker needs, or else the one farthest from them:
/// quick blows come faster than numbers fade, and one on the whole team strikes neighbours.
static Vec2 FindPlace(Random& random, const std::vector<Ref<UIDamageText>>& texts, UIDamageText& added, BattleUnit& unit)
{
	constexpr int kDraws = 80;
	const Vec2 room(150, 76);    // of a number with its word, on the screen
	const Vec2 barRoom(130, 62); // of a bar and a number that rises
	const Vec2 rise(0, 26);
	const bool isSmallEnemy = !unit.IsPlayer() && !unit.IsBoss;
	const float highest = isSmallEnemy ? 2.6f : 1; // also above the unit's own bar
	const float widest = isSmallEnemy ? 1.35f : 1;
	constexpr float kUnderSwitches = 165;
	constexpr float kOnAttacker = 0.75f; // it can still be read there, which it can't on another number
	const std::vector<Vec2> bars = FloatingBars();
	const std::vector<Body> attackers = Attackers(unit, added.Owner());
	Vec2 best(0);
	float farthest = -1;
	for (int draw = 0; draw < kDraws && farthest < 1; draw++)
	{
		const Vec2 scatter(random.Float(-widest, widest), random.Float(-1, highest));
		const Vec2 place = added.PlaceFor(unit, scatter);
		float nearest = place.y < kUnderSwitches ? 100.0f : kUnderSwitches / place.y - 1;
		for (const Vec2& bar : bars)
		{
			const Vec2 apart = abs(place + rise - bar) / barRoom;
			nearest = std::min(nearest, std::max(apart.x, apart.y));
		}
		for (const Body& body : attackers)
		{
			const Vec2 apart = abs(place + rise / 2.0f - body.center) / (body.half + room / 2.0f);
			nearest = std::min(nearest, Blend(kOnAttacker, 1.0f, std::max(apart.x, apart.y)));
		}
		for (const Ref<UIDamageText>& text : texts)
			if (text && !text->IsHide())
			{
				const Vec2 apart = abs(place - text->Place()) / room;
				nearest = std::min(nearest, std::max(apart.x, apart.y));
			}
		if (nearest > farthest)
			std::tie(best, farthest) = std::pair(scatter, nearest);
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
		text->ShowDamage(unit, damage, dmgTextType, FindPlace(_random, _listDamageText, *text, unit));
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
