/*
 * Fills the popups that follow a growth step, and the table that splits a unit's stats by source.
 * SetData only stores its arguments and Renewal draws them, so SetData has to come first. The
 * level, grade and evolution popups hold the unit as the step has left it; they set back what the
 * step changed on a copy and have the widgets compare the two. The skill popup works from a stored
 * skill and its old level, and shows no stat changes.
 */
#include "game/ui/unit/GrowthResults.h"

#include "game/rules/Growth.h"
#include "game/rules/Pictures.h"
#include "game/rules/UnitStats.h"
#include "game/state/UnitStatSheet.h"
#include "game/ui/common/widgets/Fill.h"

void GrowthResultPopup::ShowPupil(const UnitRow* row, ePupilPose pose)
{
	ShowTexture(kPortraitTex, row ? GetPupilPicture(row->Icon, pose) : "");
	ShowText(kNameLabel, row ? Text(row->Name) : "");
}

void GrowthResultPopup::ShowChange(const UnitData& before)
{
	ShowPupil(before.TableData);
	kStatChanges->Show(before, *_selUnitData);
	// The star row is optional; a template without it shows the stat changes alone.
	if (kStarChange)
		kStarChange->Show(before, *_selUnitData);
}

void UIUnitLevelUpResultPopup::SetData(UnitRef unit, int beforeLevel)
{
	_selUnitData = std::move(unit);
	_beforeLevel = beforeLevel;
}

void UIUnitLevelUpResultPopup::Renewal()
{
	// A copy, so that setting back the level does not touch the player's unit.
	UnitData before = *_selUnitData;
	before.Level = _beforeLevel;
	ShowChange(before);
	kBeforeLevelLabel->SetText(Text("LvNow", _beforeLevel));
	kLevelLabel->SetText(std::to_string(_selUnitData->Level));
}

void UIUnitGradeUpResultPopup::Renewal()
{
	UnitData before = *_selUnitData;
	// The decrement runs before the call, so the cap is that of the old grade. A unit now at grade
	// 3 is compared with one of grade 2 at the level cap of grade 2, which takes for granted that
	// it stood at that cap.
	before.Level = GetUnitLevelCap(GameInfo::Instance(), --before.Grade);
	ShowChange(before);
}

// Evolution ----------------------------------------------------------------------------------------------------------

/// Null if the unit's latest evolution has opened none. The aura goes before the skills.
static const UnitSkillRow* FindOpenedSkill(const GameInfo& info, const UnitData& unit)
{
	// Equal, not "at least": at evolution 2 a skill that needs 2 counts as just opened, while one
	// that needs 1 was opened earlier.
	const auto hasOpened = [&unit](const UnitSkillRow* row) { return row && row->NeedEvolLv == unit.Evolution; };
	if (const UnitSkillRow* aura = unit.GetAuraSkill(info); hasOpened(aura))
		return aura;
	// Places without a skill are skipped. The others are looked up by their origin ID, so the
	// origin's row decides and is shown, even if another skill stands in its place.
	for (const UnitSkillData& skill : unit.SKillList)
		if (const UnitSkillRow* row = skill.TableID > 0 ? info.GameTable->FindUnitSkill(skill.OriginTableID) : nullptr;
			hasOpened(row))
			return row;
	return nullptr;
}

void UIUnitEvolutionResultPopup::Renewal()
{
	UnitData before = *_selUnitData;
	before.Evolution--;
	ShowChange(before);
	// ShowChange has already drawn the pupil in the default pose, so this has to follow it.
	ShowPupil(before.TableData, ePupilPose::Cheer);
	ShowOpenedSkill();
	ShowOpenedSocket();
	// Last, because the two calls above decide which of the entries are shown.
	kOpenedGrid->Reposition();
}

void UIUnitEvolutionResultPopup::ShowOpenedSkill()
{
	const UnitSkillRow* skill = FindOpenedSkill(GameInfo::Instance(), *_selUnitData);
	// Set before the early return, so that OnOpenAniEnd does not act on the value of an earlier
	// unit.
	_isOpenPassive = skill && skill->SkillBtnType == eActionBtnType::Passive;
	kSkillRoot->SetActive(skill != nullptr);
	if (!skill)
		return;
	kSkillSlot->UpdateSlot_SkillID(skill->ID);
	// The passive mark waits for the reveal. On a first Renewal it stays off until OnOpenAniEnd; a
	// Renewal after the reveal shows it at once.
	kSkillSlot->OnOffPassiveRoot(_isOpenPassive && IsRevealed());
	kSkillName->SetText(Text("UnitEvoResult_OpenSkill", Text(skill->Name)));
	kSkillBeforeLevel->SetText(Text("LvNow", 0));
	kSkillAfterLevel->SetText(Text("LvNow", 1));
}

void UIUnitEvolutionResultPopup::ShowOpenedSocket()
{
	const GameConfig& config = GameInfo::Instance().GameConfig;
	// The ring is tested first, so it wins if both sockets have the same level in the config. At
	// other levels the slot is still filled as a pendant, but its root is hidden.
	const bool isRing = _selUnitData->Evolution == config.UnitRingSlotEvoLevel;
	kEquipmentRoot->SetActive(isRing || _selUnitData->Evolution == config.UnitPendantSlotEvoLevel);
	kEquipmentSlot->UpdateSlot_Artifact(0, isRing ? eArtifactType::Ring : eArtifactType::Pendant, nullptr);
	kEquipmentName->SetText(Text("UnitEvoResult_OpenAccessory", Text(isRing ? "Artifact_Ring" : "Artifact_Pendant")));
}

void UIUnitEvolutionResultPopup::OnOpenAniEnd()
{
	RevealPopup::OnOpenAniEnd();
	kSkillSlot->OnOffPassiveRoot(_isOpenPassive);
}

// Skill --------------------------------------------------------------------------------------------------------------

void UIUnitSkillResultPopup::SetData(int beforeLevel, const UnitSkillData& skill, const UnitRow* owner)
{
	_beforeLevel = beforeLevel;
	_selSkillData = skill;
	_owner = owner;
}

void UIUnitSkillResultPopup::Renewal()
{
	ShowPupil(_owner);
	kSkillSlot->UpdateSlot(_selSkillData);
	ShowText(kSkillName, _selSkillData.TableData ? Text(_selSkillData.TableData->Name) : "");
	kSkillBeforeLevel->SetText(Text("LvNow", _beforeLevel));
	kSkillAfterLevel->SetText(Text("LvNow", _selSkillData.Level));
}

// Stats by source ----------------------------------------------------------------------------------------------------

void UIStatRowUnit::Fill(const std::function<void(Label&, eBattleStats)>& fill)
{
	// A label's place in the list is its stat's number, so the template has to keep the order of
	// eBattleStats.
	for (size_t i = 0; i < kStatLabelList.size(); i++)
		fill(*kStatLabelList[i], static_cast<eBattleStats>(i));
}

void UIUnitStatusDetailPopup::Renewal()
{
	using enum eStatSource;
	// In the order of the template's columns
	static constexpr eStatSource kSources[] = { Artifact, UniqueWeapon, Attribute, Disposition, SchoolDepartment, Arena, Relation,
		Book, eStatSource::Class };
	constexpr float kNarrowest = 72; // all of them fit, so that the player can add them up
	const UnitStats stats = UnitStatSheet(GameInfo::Instance()).Of(*_unitData);
	const BattleStats total = stats.Total();
	kTitleLabel->SetText(Text("UnitDetail_Title", Text(_unitData->TableData->Name)));
	ShowTexture(kFigureTex, GetPupilPicture(_unitData->TableData->Icon, ePupilPose::Offer));
	kHeadRow->Fill([](Label& cell, eBattleStats stat) { cell.SetText(Text(EnumText(stat))); });
	kTotalStatRow->Fill([&](Label& cell, eBattleStats stat) {
		cell.SetText(GetStatString(stat, StatOf(total, stat), false));
		// The total is highlighted where it exceeds the unit's own stat, that is, where the
		// sources add something.
		cell.SetColor(GetHexColor(StatOf(stats.own, stat) < StatOf(total, stat) ? "D2F25E" : "FFFFFF"));
	});
	kBaseStatRow->Fill(
		[&](Label& cell, eBattleStats stat) { cell.SetText(GetStatString(stat, StatOf(stats.own, stat), false)); });
	// Row i belongs to source i, so the template needs at least as many rows as kSources has
	// entries.
	for (size_t i = 0; i < std::size(kSources); i++)
	{
		bool isGiving = false;
		kSourceRowList[i]->Fill([&](Label& cell, eBattleStats stat) {
			const int bonus = StatOf(stats.From(kSources[i]), stat);
			// One positive stat is enough to keep the row. A row of dashes only is hidden below.
			isGiving |= bonus > 0;
			cell.SetText(bonus > 0 ? GetStatString(stat, bonus, true) : "–");
			cell.SetAlpha(bonus > 0 ? 1 : 0.3f);
		});
		kSourceRowList[i]->SetActive(isGiving);
	}
	const float width = kScrollView->GetPanel().BaseClipRegion().z;
	// Only shown columns share the width, so this must follow the loop that hides the others. A
	// view 720 wide gives eight columns 90 each; twelve would get 60, so 72 is used.
	kGrid->cell.x = std::max(kNarrowest, width / static_cast<float>(kGrid->ShownChildren().size()));
	kGrid->Reposition();
	// A later refresh keeps the player's place in the table.
	if (IsFromStart())
		kScrollView->ResetPosition();
}
