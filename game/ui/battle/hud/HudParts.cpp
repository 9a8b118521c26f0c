/*
 * Fills the turn bar and the skill buttons from the battle's units. GetTurnOrder sorts the living,
 * ShowTurnSlots deals them out to the slots, and each UITurnUnit changes its portrait at once or
 * with a swap. The skill buttons combine a fighter's skills with the cool-times and blocks of the
 * shown status.
 */
#include "game/ui/battle/hud/HudParts.h"

#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/rules/BattleRules.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/skills/UIActionBtnUnit.h"
#include "game/ui/common/widgets/Fill.h"

std::string GetBattleUnitIcon(const Fighter& unit)
{
	// Only the table that matches IsBoss is read.
	return GetBattleUnitIconTexture(unit.IsBoss ? unit.BossTableData->Icon : unit.UnitTableData->Icon);
}

const std::string& GetFighterName(const Fighter& unit)
{
	return Text(unit.IsBoss ? unit.BossTableData->Name : unit.UnitTableData->Name);
}

void UITurnUnit::UpdateUnit(const BattleUnit& unit, bool animate)
{
	// A repeated call leaves a running swap alone. Without animation the slot is redrawn even for
	// the same unit.
	if (animate && _unit == &unit.GetFighter())
		return;
	// Set before the swap starts, so that BattleUnitID already names the newcomer while the old
	// portrait leaves.
	_unit = &unit.GetFighter();
	if (animate)
		return void(_updateCr.Start(Swap()));
	// A swap still under way would otherwise play its clip over the portrait set here.
	_updateCr.Cancel();
	SetUnitInfo();
	kTurnOrderAnim->Stop();
	kTurnOrderAnim->Show("Turn_Default_In", 1);
}

Task UITurnUnit::Swap()
{
	kTurnOrderAnim->Play("Turn_Default_Out");
	co_await Seconds(kTurnOrderAnim->Length("Turn_Default_Out"));
	SetUnitInfo();
	kTurnOrderAnim->Play("Turn_Default_In");
}

void UITurnUnit::SetUnitInfo()
{
	kFrmSpr->SetSprite(_unit->IsPlayer() ? "frm_Turn_Ally" : "frm_Turn_Enemy");
	kFrameSpr->SetSprite(_unit->IsPlayer() ? "frm_BattleIico" : "frm_BattleIico_Enemy");
	kUnitIconTex->SetTexture(LoadTexture(GetBattleUnitIcon(*_unit)));
}

std::vector<BattleUnit*> GetTurnOrder()
{
	struct Rank
	{
		// Carries the shown speed under the member names that SortBattleInfo compares.
		explicit Rank(const BattleUnit* unit)
			: CurrentSpd(unit->shown.CurrentSpd), UnitType(unit->UnitType), PosIndex(unit->PosIndex)
		{
		}
		float CurrentSpd;
		eBattleUnitType UnitType;
		int PosIndex;
	};
	UnitList order = BattleManager::Instance().Units().ActiveUnitList();
	std::erase_if(order, [](const BattleUnit* unit) { return unit->IsDead(); });
	// Stable, so that units of equal rank keep their order in the list.
	std::ranges::stable_sort(order, [](const BattleUnit* a, const BattleUnit* b) { return SortBattleInfo(Rank(a), Rank(b)); });
	return order;
}

void ShowTurnSlots(
	const std::vector<UITurnUnit*>& slots, const BattleUnit* current, std::span<BattleUnit* const> order, bool animate)
{
	for (size_t i = 0; i < slots.size(); i++)
	{
		// For an order of A, B, C, D the slots after the first show A, B and C. Slots beyond that,
		// and the first when there is no current unit, are hidden.
		const BattleUnit* unit = i == 0 ? current : i < order.size() ? order[i - 1] : nullptr;
		SetActive(slots[i], unit != nullptr);
		if (unit != nullptr)
			slots[i]->UpdateUnit(*unit, animate);
	}
}

void InitSkillButton(UIActionBtnUnit& button, const BattleUnit& unit, size_t skillIndex)
{
	using enum eBuffType;
	// A copy, so that the shown cool-time isn't written into the fighter's own skill.
	BattleUnitSkillParameter skill = unit.GetFighter().SkillParList[skillIndex];
	skill.Skill_Cur_CoolTime = unit.shown.coolTimes.at(skillIndex);
	const BuffBase& buffs = unit.shown.BuffMgr;
	// ElecShock blocks active and passive skills alike.
	button.InitSlot(&skill, buffs.HasBuff({ ActiveSkillBlock, ElecShock }), buffs.HasBuff({ PassiveSkillBlock, ElecShock }));
}

void ShowSkillButtons(const std::vector<UIActionBtnUnit*>& buttons, const BattleUnit* unit)
{
	FillRows(buttons, unit ? unit->GetFighter().SkillParList.size() : 0,
		[unit](UIActionBtnUnit& button, size_t i) { InitSkillButton(button, *unit, i); });
}
