/*
 * Passes a unit's effects to the shared EffectManager and keeps its buff loops in step with the
 * shown buffs. UpdateBuffEffects builds the wanted list, and ShowLoops compares it with _loops, so
 * that just the differences are stopped or started. The change of layer walks _loops too.
 */
#include "game/battle/scene/units/UnitEffects.h"

#include "game/battle/scene/directors/DravixSkillCutScene.h"
#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/units/BattleUnit.h"

static constexpr eEffectTimingType kLoop = eEffectTimingType::BuffType;

Task UnitEffects::LoadEffect() { return EffectManager::Instance().LoadEffectList(_unit.GetBattleEffectType(), _unit.TableId); }

void UnitEffects::Play(eEffectTimingType timing, std::string_view type, int typeId, bool overlap) const
{
	// A cut-scene brings effects and sounds of its own for the targets in its slots.
	const DravixSkillCutScene* cutScene = _unit.Owner().FindAbove<DravixSkillCutScene>();
	EffectManager::Instance().Play(_unit, timing, type, typeId,
		{ .ignoreEffect = cutScene && cutScene->kIgnoreEffect,
			.ignoreSnd = cutScene && cutScene->kIgnoreSnd,
			.overlab = overlap });
}

void UnitEffects::UpdateBuffEffects()
{
	std::vector<Loop> loops;
	// The first buff of a type decides the variant: if casters 11 and 12 both gave the same type,
	// in that order, one loop for 11 is wanted. For a dead unit the list stays empty, which stops
	// all loops.
	if (!_unit.IsDead())
		for (const BuffInfo& buff : _unit.shown.BuffMgr.BuffList())
			if (std::ranges::count(loops, buff.buffType, &Loop::first) == 0)
				loops.emplace_back(buff.buffType, buff.casterTableID);
	ShowLoops(std::move(loops));
}

void UnitEffects::HideAllBuffEffect() { ShowLoops({}); }

// A caster without a variant of its own plays the common row, 0: so each loop is addressed under both IDs.

void UnitEffects::ShowLoops(std::vector<Loop> loops)
{
	if (loops == _loops)
		return;
	EffectManager& effects = EffectManager::Instance();
	// Stops must come before starts. When the caster of a type changes from 11 to 12, ending the
	// old loop also stops row 0, which the new loop may be playing.
	for (const Loop& loop : _loops)
		if (std::ranges::count(loops, loop) == 0)
			for (const int typeId : { loop.second, 0 })
				effects.StopBuffTypeEffect(_unit, kLoop, EnumName(loop.first), typeId);
	for (const Loop& loop : loops)
		if (std::ranges::count(_loops, loop) == 0)
			effects.PlayBuffTypeEffect(_unit, kLoop, EnumName(loop.first), loop.second);
	_loops = std::move(loops);
	// New loops must not show on a hidden unit. The call comes after _loops is replaced, because
	// it reads that list.
	if (!_unit.IsDrawn())
		SetUnitBuffEffectLayer(eLayer::HideUnit);
}

void UnitEffects::SetUnitBuffEffectLayer(eLayer layer) const
{
	for (const Loop& loop : _loops)
		for (const int typeId : { loop.second, 0 })
			EffectManager::Instance().ChangeLayerBuffTypeEffect(
				static_cast<int>(layer), _unit, kLoop, EnumName(loop.first), typeId);
}

bool UnitEffects::IsProjectileInFlight() const { return !EffectManager::Instance().IsShowProjectile(); }
