#include "game/battle/scene/units/UnitEffects.h"

#include "game/base/Utility.h"
#include "game/battle/scene/units/BattleUnit.h"

Task UnitEffects::LoadEffect() { co_return; }

void UnitEffects::Play(eEffectTimingType, std::string_view, int, bool) const {}

void UnitEffects::UpdateBuffEffects()
{
	std::vector<Loop> loops;
	if (!_unit.IsDead())
		for (const BuffInfo& buff : _unit.shown.BuffMgr.BuffList())
			AddUnique(loops, Loop(buff.buffType, buff.casterTableID));
	ShowLoops(std::move(loops));
}

void UnitEffects::HideAllBuffEffect() { ShowLoops({}); }

void UnitEffects::ShowLoops(std::vector<Loop> loops) { _loops = std::move(loops); }

void UnitEffects::SetUnitBuffEffectLayer(eLayer) const {}

bool UnitEffects::IsProjectileInFlight() const { return false; }
