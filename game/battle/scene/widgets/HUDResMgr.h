/// The floating texts of a battle: damage numbers, buff names and skill names over the figures. Three fixed pools are made by
/// Load; a request that finds no free text, as every one does before Load or without a HUD, is dropped. A cut-scene has no
/// texts: what it has done to each figure is said after it.
#pragma once

#include "engine/scene/Singleton.h"
#include "game/battle/scene/widgets/TextColumns.h"
#include "schema/BattleEnums.h"

#include <functional>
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
	/// While off, all texts are hidden, and new ones wait.
	void Show(bool show);
	/// Frees all texts, also those that still wait.
	void HideAll();

	/// Added to a number of its kind that the unit is showing: blows come faster than numbers fade.
	void ShowDamage(BattleUnit& unit, int damage, eBattleActionType dmgTextType);
	void ShowSkillTextEffect(BattleUnit& unit, std::string_view texName, std::string_view skillNameID);
	/// The texts of one unit follow each other at short intervals. What it is already showing is not said twice.
	void ShowBuffTextEffect(BattleUnit& unit, eBuffType buffType);
	void ShowBuffTextEffect(BattleUnit& unit, std::string_view strID);
	/// Nothing else that has happened to the unit matters then.
	void ShowKnockOut(BattleUnit& unit);

protected:
	void OnLateFrame() override;

private:
	/// Whether the texts are off: then `show` is called for the unit once they are on.
	bool IsPutOff(BattleUnit& unit, std::function<void(BattleUnit&)> show);
	template <class T>
	void LoadPool(std::vector<Ref<T>>& pool, Object& parent, const std::string& name);
	float BuffTextDelay(const BattleUnit& unit) const;
	/// Null if the unit shows that text already, or none is free.
	UIBuffTextEffect* FindTextFor(const BattleUnit& unit, std::string_view strID) const;

	std::vector<Ref<UIDamageText>> _listDamageText;
	std::vector<Ref<UISkillTextEffect>> _listSkillTextEffect;
	std::vector<Ref<UIBuffTextEffect>> _listBuffTextEffect;
	std::vector<Ref<Object>> _effectRootObj;
	bool _hudShow = true;
	std::vector<std::pair<Ref<BattleUnit>, std::function<void(BattleUnit&)>>> _putOff;
	TextColumns _columns;
};
