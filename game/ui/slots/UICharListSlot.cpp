/*
 * Draws one portrait place from whatever the caller has: a table row, an owned unit, plain
 * numbers, a stage monster or a boss. Each fill passes through Init, which wipes the former
 * content, and then shows only the parts it has data for. The fuller fills build on the simpler
 * ones and add stars, level and leader mark on top. Table rows are kept by address, so they must
 * stay alive while the slot refers to them.
 */
#include "game/ui/slots/UICharListSlot.h"

#include "game/rules/Pictures.h"
#include "game/rules/UnitSkills.h"
#include "game/state/ArenaData.h"
#include "game/ui/common/widgets/Fill.h"

// Rarities other than epic and legend, boss included, share the plain backdrop.
std::string_view GetUnitBackSprName(eRarityType rarity)
{
	return rarity == eRarityType::Rarity_Epic  ? "Charfrm_BG_4"
		: rarity == eRarityType::Rarity_Legend ? "Charfrm_BG_5"
											   : "Charfrm_BG_1";
}

void UICharListSlot::OnClick_CharListSlot() { Notify(_clickCallback, *this); }

void UICharListSlot::SetCallBack(OnClickSlotCallBack callback) { _clickCallback = std::move(callback); }

// Leaves the unit picture alone, because each fill puts its own texture there right after.
void UICharListSlot::Init(int index)
{
	Index = index;
	Unit = nullptr;
	TableData = nullptr;
	BossTableData = nullptr;
	StageMonsterTableData = nullptr;
	_clickCallback = nullptr;
	_onHeld = nullptr;
	kCharBGSpr->SetSprite("Charfrm_BG_1");
	// Undoes SetDispositionColor, so a reused slot does not keep the former tint.
	kDispositionSpr->SetColor({});
	Hide(kFrameSpr, kAttributeTypeSpr, kDispositionSpr, kRareUnit, kLeaderSkillSpr, kLevelLb, kSelSpr, kBanObj, kNumberObj,
		kLockSpr, kWarningSpr, kDimdSpr, kNewSpr, kRecommendSpr);
}

void UICharListSlot::UpdateSlot(int index, const UnitRow* row)
{
	if (!row)
		return UpdateNoneSlot(index, false);
	Init(index);
	TableData = row;
	ShowSprite(kFrameSpr, Format("Charfrm_{0}", static_cast<int>(row->Rarity)));
	ShowSprite(kCharBGSpr, GetUnitBackSprName(row->Rarity));
	ShowTexture(kUnitIconTex, GetUnitIconTexture(row));
	ShowSprite(kAttributeTypeSpr, GetUnitAttributeTypeSprName_Slot(static_cast<int>(row->AttributeType)));
	ShowSprite(kDispositionSpr, GetUnitDispositionSprName_Slot(static_cast<int>(row->Disposition)));
}

void UICharListSlot::UpdateSlot_UnitData(int index, UnitRef data, eBattleType battleType)
{
	UpdateSlot(index, data ? data->TableData : nullptr);
	if (!data)
		return;
	// Must follow the fill, which clears Unit, and precede SetLeaderSkill, which reads Unit when
	// in a battle.
	Unit = data;
	SetGradeUnit(data->Grade, data->Evolution);
	SetLevel(data->Level);
	SetLeaderSkill(battleType);
}

void UICharListSlot::UpdateSlot_TID(int index, int unitTID, int lv, int grade, int evo)
{
	UpdateSlot(index, GameInfo::Instance().GameTable->FindUnit(unitTID));
	SetGradeUnit(grade, evo);
	SetLevel(lv);
	if (index == 0)
		SetLeaderSkill(eBattleType::QUEST_NONE);
}

void UICharListSlot::UpdateSlot_Arena(int index, const ArenaUnitInfoData& unit)
{
	UpdateSlot_TID(index, unit.UnitTableID, unit.Level, unit.Grade, unit.Evol);
}

void UICharListSlot::UpdateSlot_StageMonster(int index, const StageMonsterRow& monster)
{
	if (monster.IsBoss < 1)
		UpdateSlot_TID(index, monster.MonsterID, monster.Level, monster.Grade, monster.Evol);
	else
		UpdateSlot_Boss(index, GameInfo::Instance().GameTable->FindBoss(monster.MonsterID));
	// Must follow the fill, because Init clears it.
	StageMonsterTableData = &monster;
	// Needed for a boss, whose fill sets neither stars nor level; a plain monster just gets the
	// same values again.
	SetGradeUnit(monster.Grade, monster.Evol);
	SetLevel(monster.Level);
}

void UICharListSlot::UpdateSlot_Boss(int index, const BossRow* boss)
{
	if (!boss)
		return UpdateNoneSlot(index, false);
	Init(index);
	BossTableData = boss;
	ShowSprite(kFrameSpr, "Charfrm_Boss");
	ShowTexture(kUnitIconTex, GetBossIconTexture(boss));
	ShowSprite(kAttributeTypeSpr, GetUnitAttributeTypeSprName_Slot(static_cast<int>(boss->AttributeType)));
}

void UICharListSlot::UpdateNoneSlot(int index, bool isCanSelected)
{
	Init(index);
	ShowTexture(kUnitIconTex, GetUnitIconTexture(isCanSelected ? "None" : "None_SelectImpossible"));
}

void UICharListSlot::SetGradeUnit(int grade, int evol)
{
	kRareUnit->SetActive(true);
	kRareUnit->UpdateSlot_Small(grade, evol, false);
}

void UICharListSlot::SetLevel(int lv)
{
	// A level below 1 leaves the label as it is, which after Init means hidden.
	if (lv >= 1)
		ShowText(kLevelLb, std::to_string(lv));
}

void UICharListSlot::SetLeaderSkill(eBattleType battleType)
{
	const GameInfo& info = GameInfo::Instance();
	const bool isInBattle = battleType != eBattleType::QUEST_NONE;
	const UnitSkillRow* aura = nullptr;
	// In a battle only an owned unit can supply the aura; outside one the table row is enough, so
	// units filled by table id show theirs too.
	if (isInBattle && Unit)
		aura = Unit->GetAuraSkill(info);
	else if (!isInBattle && TableData && TableData->SkillAuraID > 0)
		aura = info.GameTable->FindUnitSkill(TableData->SkillAuraID);
	if (!aura)
		return Hide(kLeaderSkillSpr);
	const bool works = !isInBattle || GetAuraSkillActive(info, aura->ID, battleType);
	ShowSprite(kLeaderSkillSpr, works ? aura->Icon.View() : "leader_none");
}

void UICharListSlot::SetNumber(bool isActive, int num)
{
	kNumberObj->SetActive(isActive);
	// Pads to two digits: 7 reads "07".
	kNumberLabel->SetText(Format("{0:D2}", num));
}

void UICharListSlot::SetPressCallBack(OnClickSlotCallBack callback)
{
	_onHeld = nullptr;
	// Wrapped only if there is something to call; otherwise _onHeld would look set while holding
	// an empty function.
	if (callback)
		_onHeld = [this, callback] { callback(*this); };
}
