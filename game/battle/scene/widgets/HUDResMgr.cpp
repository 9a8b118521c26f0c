#include "game/battle/scene/widgets/HUDResMgr.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/FloatingTexts.h"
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

bool HUDResMgr::IsPutOff(BattleUnit& unit, std::function<void(BattleUnit&)> show)
{
	if (!_hudShow)
		_putOff.emplace_back(&unit, std::move(show));
	return !_hudShow;
}

void HUDResMgr::HideAll()
{
	_putOff.clear();
	const auto hide = [](const auto& pool) {
		for (const auto& text : pool)
			if (text)
				text->ForceHide();
	};
	hide(_listDamageText);
	hide(_listSkillTextEffect);
	hide(_listBuffTextEffect);
}

void HUDResMgr::OnLateFrame()
{
	if (_hudShow)
		for (const auto& [unit, show] : std::exchange(_putOff, {}))
			if (unit)
				show(*unit);
	std::vector<FloatingText*> texts;
	const auto collect = [&texts](const auto& pool) {
		for (const auto& text : pool)
			if (text && text->Parent() != nullptr)
			{
				if (text->Parent()->IsOnLayer(eLayer::HideUnit)) // by the next turn's camera: it would float over nobody
					text->ForceHide();
				else
					texts.push_back(text.Get());
			}
	};
	collect(_listDamageText);
	collect(_listSkillTextEffect);
	collect(_listBuffTextEffect);
	_columns.Arrange(texts);
}

void HUDResMgr::ShowDamage(BattleUnit& unit, int damage, eBattleActionType dmgTextType)
{
	if (IsPutOff(unit, [=, this](BattleUnit& hit) { ShowDamage(hit, damage, dmgTextType); }))
		return;
	for (const Ref<UIDamageText>& text : _listDamageText)
		if (text && text->Parent() == &unit && text->Add(damage, dmgTextType))
			return;
	if (UIDamageText* text = FindFree(_listDamageText))
		text->Show(unit, damage, dmgTextType);
}

void HUDResMgr::ShowSkillTextEffect(BattleUnit& unit, std::string_view texName, std::string_view skillNameID)
{
	if (UISkillTextEffect* text = FindFree(_listSkillTextEffect); text && _hudShow)
		text->ShowSkillTextEffect(unit, texName, skillNameID);
}

void HUDResMgr::ShowBuffTextEffect(BattleUnit& unit, eBuffType buffType)
{
	if (IsPutOff(unit, [=, this](BattleUnit& changed) { ShowBuffTextEffect(changed, buffType); }))
		return;
	if (UIBuffTextEffect* text = FindTextFor(unit, EnumText(buffType)))
		text->ShowBuffTextEffect(unit, buffType, BuffTextDelay(unit));
}

void HUDResMgr::ShowBuffTextEffect(BattleUnit& unit, std::string_view strID)
{
	if (IsPutOff(unit, [this, id = std::string(strID)](BattleUnit& changed) { ShowBuffTextEffect(changed, id); }))
		return;
	if (UIBuffTextEffect* text = FindTextFor(unit, strID))
		text->ShowBuffTextEffect(unit, strID, BuffTextDelay(unit));
}

void HUDResMgr::ShowKnockOut(BattleUnit& unit)
{
	if (IsPutOff(unit, [this](BattleUnit& fallen) { ShowKnockOut(fallen); }))
		return;
	for (const Ref<UIBuffTextEffect>& text : _listBuffTextEffect)
		if (text && text->Parent() == &unit)
			text->ForceHide();
	ShowBuffTextEffect(unit, "Hud_KnockedOut");
}

UIBuffTextEffect* HUDResMgr::FindTextFor(const BattleUnit& unit, std::string_view strID) const
{
	const auto says = [&](const Ref<UIBuffTextEffect>& text) { return text && text->Says(unit, strID); };
	return std::ranges::any_of(_listBuffTextEffect, says) ? nullptr : FindFree(_listBuffTextEffect);
}

float HUDResMgr::BuffTextDelay(const BattleUnit& unit) const
{
	const auto isHis = [&unit](const Ref<UIBuffTextEffect>& text) { return text && text->Parent() == &unit; };
	return kShowDelay * static_cast<float>(std::ranges::count_if(_listBuffTextEffect, isHis));
}
