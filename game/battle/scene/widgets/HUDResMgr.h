/// The floating texts of a battle: damage numbers, buff names and skill names over the figures. Three fixed pools are made by
/// Load; a request that finds no free text, as every one does before Load or without a HUD, is dropped.
#pragma once

#include "engine/core/Random.h"
#include "engine/scene/Singleton.h"
#include "schema/BattleEnums.h"

#include <string_view>

class BattleUnit;
class UIBuffTextEffect;
class UIDamageText;
class UISkillTextEffect;

class HUDResMgr : public MonoSingleton<HUDResMgr>
{
	COMPONENT(HUDResMgr)

public:
	/// Once a battle, after the HUD has opened.
	void Load();
	/// While off, all texts are hidden and new ones are dropped.
	void Show(bool show);
	/// Frees the buff texts, also those that still wait for their turn.
	void HideAll();

	/// With `addDmg` it is added to a number that the unit is showing.
	void ShowDamage(BattleUnit& unit, int damage, eBattleActionType dmgTextType, bool addDmg = false);
	void ShowSkillTextEffect(BattleUnit& unit, std::string_view texName, std::string_view skillNameID);
	/// The texts of one unit follow each other at short intervals.
	void ShowBuffTextEffect(BattleUnit& unit, eBuffType buffType);
	void ShowBuffTextEffect(BattleUnit& unit, std::string_view strID);

private:
	template <class T>
	void LoadPool(std::vector<Ref<T>>& pool, Object& parent, const std::string& name);
	float BuffTextDelay(const BattleUnit& unit) const;

	std::vector<Ref<UIDamageText>> _listDamageText;
	std::vector<Ref<UISkillTextEffect>> _listSkillTextEffect;
	std::vector<Ref<UIBuffTextEffect>> _listBuffTextEffect;
	std::vector<Ref<Object>> _effectRootObj;
	bool _hudShow = true;
	Random _random = Random::FromDevice();
};
