/// What the HUD, its guide and the pause screen fill alike: the turn bar and the skill buttons, from the units' shown status.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/widget/Image.h"
#include "game/battle/model/Fighter.h"

class BattleUnit;
class UIActionBtnUnit;

/// The address of its small portrait.
std::string GetBattleUnitIcon(const Fighter& unit);
const std::string& GetFighterName(const Fighter& unit);

/// One portrait of the turn bar. Template: Battle/Hud/TurnUnit.
class UITurnUnit : public Component
{
	FIELDS(UITurnUnit, kTurnOrderAnim, kFrmSpr, kUnitIconTex, kFrameSpr)

public:
	void UpdateUnit(const BattleUnit& unit, bool animate);
	/// Of the unit that it shows or is changing to.
	int64_t BattleUnitID() const { return _unit ? _unit->BattleUnitID : 0; }

private:
	Task Swap();
	void SetUnitInfo();

	ClipPlayer* kTurnOrderAnim = nullptr;
	Sprite *kFrmSpr = nullptr, *kFrameSpr = nullptr;
	Picture* kUnitIconTex = nullptr;
	const Fighter* _unit = nullptr; // fighters live as long as the battle
	TaskSlot _updateCr;
};

/// The living units of the round in the order of their shown gauges.
std::vector<BattleUnit*> GetTurnOrder();
/// The first slot shows `current`, the others who follows. The last of the order is left out: it is usually `current` itself.
void ShowTurnSlots(
	const std::vector<UITurnUnit*>& slots, const BattleUnit* current, std::span<BattleUnit* const> order, bool animate);

/// Fills a button with the unit's skill of that index, with its shown cool-time and blocks.
void InitSkillButton(UIActionBtnUnit& button, const BattleUnit& unit, size_t skillIndex);
/// The unit's skills in order, as far as there are buttons; the other buttons are hidden, for null all of them.
void ShowSkillButtons(const std::vector<UIActionBtnUnit*>& buttons, const BattleUnit* unit);
