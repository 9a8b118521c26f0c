/// A battle unit's side of the effect manager: the effects of records, and the loops that show its buffs.
#pragma once

#include "engine/scene/Layers.h"
#include "engine/task/Task.h"
#include "game/battle/model/BuffBase.h"
#include "schema/AnimationEnums.h"

#include <string_view>

class BattleUnit;

class UnitEffects
{
public:
	explicit UnitEffects(BattleUnit& unit) : _unit(unit) {}

	Task LoadEffect();
	/// The row of that timing and name for `typeId`, else the common one. Without `overlap` no second copy on the unit.
	void Play(eEffectTimingType timing, std::string_view type, int typeId, bool overlap) const;
	/// Starts and stops loops until they match the shown buffs; a dead unit has none.
	void UpdateBuffEffects();
	void HideAllBuffEffect();
	void SetUnitBuffEffectLayer(eLayer layer) const;
	bool IsProjectileInFlight() const;

private:
	using Loop = std::pair<eBuffType, int>; // with the caster's table id, which selects the variant

	void ShowLoops(std::vector<Loop> loops);

	BattleUnit& _unit;
	std::vector<Loop> _loops;
};
