/*
 * Serves requests for floating texts from three pools of widgets. Load makes them under roots of
 * their own, so that Show can hide them together. Each request takes the first free widget, which
 * frees itself when its time is up.
 */
#include "game/battle/scene/widgets/HUDResMgr.h"

#include "game/battle/scene/widgets/FloatingTexts.h"
#include "game/battle/scene/widgets/WidgetHost.h"

#include <algorithm>

static constexpr int kLoadCount = 25;
static constexpr float kShowDelay = 0.25f;

// Empty references are passed over; a text that still waits for its delay counts as busy.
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
		// A template that cannot be made leaves the pool short, and requests then find nothing.
		if (made == nullptr)
			return;
		made->SetName(name + "_" + std::to_string(i));
		// The widget stays active even when free; a text switches only its parts.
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

void HUDResMgr::ShowDamage(BattleUnit& unit, int damage, eBattleActionType dmgTextType, bool addDmg)
{
	if (!_hudShow)
		return;
	// The sum replaces the first number this unit holds; when it holds none, a new number starts
	// below.
	if (addDmg)
		for (const Ref<UIDamageText>& text : _listDamageText)
			if (text && text->Parent() == &unit)
				return text->ShowAddDamage(damage, dmgTextType);
	if (UIDamageText* text = FindFree(_listDamageText))
		text->ShowDamage(unit, damage, dmgTextType, { _random.Float(-1, 1), _random.Float(-1, 1) });
}

void HUDResMgr::ShowSkillTextEffect(BattleUnit& unit, std::string_view texName, std::string_view skillNameID)
{
	if (UISkillTextEffect* text = FindFree(_listSkillTextEffect); text && _hudShow)
		text->ShowSkillTextEffect(unit, texName, skillNameID);
}

void HUDResMgr::ShowBuffTextEffect(BattleUnit& unit, eBuffType buffType)
{
	// The delay is computed before the text takes the unit, so it does not count itself.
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
	// Free texts hold no unit and do not count: with two of his still held, the third waits 0.5
	// seconds.
	return kShowDelay * static_cast<float>(std::ranges::count_if(_listBuffTextEffect, isHis));
}
