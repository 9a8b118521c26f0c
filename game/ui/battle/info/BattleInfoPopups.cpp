/*
 * Fills the battle's explanatory popups from the game tables and the battle configuration. The
 * boss card gets its row in SetData, draws the figure into a shared render target in
 * InitComponent, writes its texts in Renewal and removes the figure when it is deactivated. The
 * glossary sorts the status effects into two lists, and the attribute popup turns rates into
 * percentages. None of them changes battle data.
 */
#include "game/ui/battle/info/BattleInfoPopups.h"

#include "game/base/Formats.h"
#include "game/characters/stage/RenderTargetChar.h"
#include "game/rules/BattleOptions.h"
#include "game/rules/Pictures.h"
#include "game/rules/UnitSkills.h"
#include "game/ui/common/widgets/Fill.h"

// Rows of any other group are listed as debuffs.
static constexpr int kBuffGroup = 1;

void UIBossDetailPopup::SetData(int bossId) { _bossTableData = GameInfo::Instance().GameTable->FindBoss(bossId); }

void UIBossDetailPopup::InitComponent()
{
	// SetData only stores the result of the search, so a missing row is caught here, before
	// Renewal dereferences it.
	if (_bossTableData == nullptr)
		throw std::runtime_error("There is no such boss.");
	RenderTargetChar& studio = RenderTargetChar::Instance();
	studio.InitRenderTargetBoss(*_bossTableData);
	// The picture shows the studio's target itself, so the figure has to stay there while the card
	// is open; OnDeactivated takes it away.
	kBossTex->SetTexture(studio.Target());
}

void UIBossDetailPopup::Renewal()
{
	const BossRow& boss = *_bossTableData;
	kUnitAttributeSpr->SetSprite(GetUnitAttributeTypeSprName_Slot(static_cast<int>(boss.AttributeType)));
	kDispositionSpr->SetSprite(GetUnitDispositionSprName_Slot(static_cast<int>(boss.Disposition)));
	kDispositionLabel->SetText(Text(EnumText(static_cast<eUnitDispositionType>(boss.Disposition))));
	kClassSpr->SetSprite(GetUnitClassTypeSprName(static_cast<eClassType>(boss.ClassType)));
	kClassLabel->SetText(Text(EnumText(static_cast<eClassType>(boss.ClassType))));
	kNameLabel->SetText(Text(boss.Name));
	kBossInfoLabel->SetText(Text(boss.Desc));

	const std::vector<UnitSkillData> skills = GetBossSkillList(GameInfo::Instance(), boss, 1);
	FillRows(kSkillSlotList, skills.size(), [&](UISkillSlot& slot, size_t i) { slot.UpdateSlot(skills[i]); });
	const std::vector<eBuffType> weaknesses = GetBossWeakDebuffList(boss);
	// The whole section goes off for a boss without weaknesses, so no heading stands over an empty
	// row.
	kWeakDebuffObj->SetActive(!weaknesses.empty());
	ShowBuffs(kWeakDebuffSlotList, weaknesses);
}

void UIBossDetailPopup::OnDeactivated()
{
	if (GetWorld().IsQuitting())
		return;
	// Find may give null, and the card then closes without a studio to tidy up. While the world is
	// quitting, the studio isn't touched at all.
	if (RenderTargetChar* studio = RenderTargetChar::Find())
		studio->DestroyUnit();
}

void UIBossWarningPopup::SetBossName(const std::string& name)
{
	// The second label repeats the first, so both must get the same text.
	kNameLabel->SetText(name);
	kNameLabelEff->SetText(name);
}

void UIBuffInfoListPopup::Renewal()
{
	std::vector<eBuffType> buffs, debuffs;
	for (const StatusEffectInfoRow& row : GameInfo::Instance().GameClientTable->StatusEffectInfos)
		(row.Group == kBuffGroup ? buffs : debuffs).push_back(EnumFromName<eBuffType>(row.BuffType));
	GrowRows(kBuffInfoList, buffs.size(), [&](UIBuffInfoListSlot& row, size_t i) { row.UpdateSlot(buffs[i]); });
	GrowRows(kDebuffInfoList, debuffs.size(), [&](UIBuffInfoListSlot& row, size_t i) { row.UpdateSlot(debuffs[i]); });
	// The grids are laid out after the rows are filled, so that newly added rows get their places
	// too.
	kBuffGrid->Reposition();
	kDebuffGrid->Reposition();
	// Another renewal of the open popup leaves the player's scroll position as it is.
	if (IsFromStart())
		kScrollView->ResetPosition();
}

/// 0.075 is "7.5".
static std::string Percent(float rate) { return FormatNumber(rate * 100, "0.#"); }

/// By how many percent fewer debuffs land on a team of one element.
static float DebuffGuard(const GameInfo& info)
{
	float guard = 0;
	for (const int id : info.BattleConfig.Attr_Equal_All_BoList)
		if (const BattleOptionRow* option = info.GameTable->FindBattleOption(id))
			guard += option->BOFuncValue3;
	return guard;
}

void UIAttrDispInfoPopup::Renewal()
{
	using enum eUnitAttributeType;
	const GameInfo& info = GameInfo::Instance();
	// One pair stands as the example for each case, and other rows are passed over. Rates are
	// factors around 1: 1.25 becomes 25 and 0.75 becomes -25 before formatting. A pair without a
	// row leaves its labels as they were.
	for (const UnitAttributeRow& row : info.GameTable->UnitAttributes)
	{
		if (row.MyAttributeType == Destruction && row.OtherAttributeType == Technique)
		{
			kBuffAccLabel->SetText(ToPercent0((row.AttrAccRate - 1) * 100, true));
			kBuffDmgLabel->SetText(ToPercent0((row.AttrAtkDmgRate - 1) * 100, true));
		}
		else if (row.MyAttributeType == Destruction && row.OtherAttributeType == Agility)
		{
			kDeBuffAccLabel->SetText(ToPercent0((row.AttrAccRate - 1) * 100));
			kDeBuffDmgLabel->SetText(ToPercent0((row.AttrAtkDmgRate - 1) * 100));
		}
		else if (row.MyAttributeType == Balance && row.OtherAttributeType == Balance)
			kBalanceDmgLabel->SetText(Text("Hud_Damage") + " " + ToPercent0((row.AttrAtkDmgRate - 1) * 100, true));
	}
	const BattleConfig& config = info.BattleConfig;
	// These values are fractions that are added, not factors, so Percent multiplies by 100 without
	// first taking off 1.
	kDispositionSkillSameLabel->SetText(Text("UnitDisposition_Cond_Same", Percent(config.DpEqualStat)));
	kDispositionSkillOtherLabel->SetText(Text("UnitDisposition_Cond_Other", Percent(config.DpNotEqualStat)));
	kAttrCond_Balance_2_Label->SetText(Text("UnitType_Cond_Balance_2", Percent(config.Attr_Balance_Equal_2)));
	kAttrCond_Balance_3_Label->SetText(Text("UnitType_Cond_Balance_3", Percent(config.Attr_Balance_GreaterEqual_3)));
	kAttrCondSameLabel->SetText(Text("UnitType_Cond_Same", Percent(config.Attr_Equal_All_Stats), DebuffGuard(info)));
	kAttrAllDiffLabel->SetText(Text("UnitType_Cond_Other", Percent(config.Attr_NotEqual_All_Stats)));
}
