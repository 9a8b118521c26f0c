/*
 * Shows one skill with its frame, passive mark, slot number, level and evolution lock. The other
 * fills go through UpdateSlot, which stores SkillData and hides the optional parts, and then add
 * their own details from SkillData. These additions must therefore come after it. A tap goes to
 * the callback or else opens the detail popup for SkillData.
 */
#include "game/ui/slots/UISkillSlot.h"

#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"
#include "game/ui/common/widgets/Fill.h"

std::string_view GetSkillFrameSprName(bool hasCutScene) { return hasCutScene ? "frm_CutSceneSkillico" : "frmSkillico"; }

// Id 1203 gives "SkillSlotNumber3", while 1200 gives an empty name.
std::string GetSkillNumberSprName(int skillId) { return skillId % 10 > 0 ? Format("SkillSlotNumber{0}", skillId % 10) : ""; }

void UISkillSlot::SetCallBack(std::function<void(UISkillSlot&)> callback) { _callback = std::move(callback); }

void UISkillSlot::UpdateSlot(const UnitSkillData& skill)
{
	SkillData = skill;
	Hide(kTex, kfrmSpr, kLevelLabel, kEvolRoot, kPassiveRoot, kOriginSkillTex, kSelSpr, kSlotNumSpr.Get());
	const UnitSkillRow* row = skill.TableData;
	// SkillData is already replaced at this point, so without a row the slot stays blank and
	// callers must check TableData.
	if (!row)
		return;
	if (row->SkillBtnType != eActionBtnType::Aura)
		ShowSprite(kfrmSpr, GetSkillFrameSprName(row->SkillCutFlag >= 1));
	ShowTexture(kTex, GetSkillIconTexture(row->Icon));
	OnOffPassiveRoot(row->SkillBtnType == eActionBtnType::Passive);
	// Rewinds the animations under the passive mark, so a refilled slot does not keep their
	// earlier progress.
	for (Tween* tween : kPassiveRoot->FindAllInTree<Tween>(true))
		tween->SetFactor(0);
	if (!FindRelationOfSkill(skill.TableID))
		ShowSprite(kSlotNumSpr.Get(), GetSkillNumberSprName(skill.TableID));
}

void UISkillSlot::UpdateSlot_SkillID(int skillID)
{
	// Also shows a slot again that an earlier id below 1 had hidden.
	SetActive(skillID >= 1);
	if (skillID >= 1)
		UpdateSlot(UnitSkillData(GameInfo::Instance(), skillID, 0, 1));
}

void UISkillSlot::UpdateSlot_Aura(int evo, int skillID)
{
	UpdateSlot_SkillID(skillID);
	// The id is checked too, because an id below 1 leaves SkillData from the previous fill in
	// place.
	if (skillID < 1 || !SkillData.TableData)
		return;
	ShowNeededEvolution(evo);
	const std::string_view aura = SkillData.TableData->AuraInfo;
	// Takes the part before the first comma, or the whole text if there is none: "12.5,3" gives
	// 12.5. If that is no number, the label stays hidden.
	if (float value = 0; TryParseFloat(aura.substr(0, aura.find(',')), value))
		ShowText(kLevelLabel, Text("AuraValue", value));
}

void UISkillSlot::UpdateSlot_WeaponSkill(const UnitSkillData& skill, int evo, int equipWeaponID, bool isShowLevel)
{
	// Starts from the original id, so the weapon's change is applied to the base skill and not to
	// one already replaced.
	UpdateSlot(UnitSkillData(GameInfo::Instance(), skill.OriginTableID, equipWeaponID, skill.Level));
	ShowOriginSkill();
	const bool isLocked = ShowNeededEvolution(evo);
	// A locked skill counts as level 0: level 2 of 5 shows 0 and 5.
	if (isShowLevel)
		ShowText(kLevelLabel, Text("SkillLevelNowMax", isLocked ? 0 : SkillData.Level, SkillData.MaxLevel));
}

bool UISkillSlot::ShowNeededEvolution(int evo)
{
	const int needed = SkillData.TableData ? SkillData.TableData->NeedEvolLv : 0;
	// A needed evolution of 0 means no condition. With 3 needed, evolution 2 is locked and 3 is
	// open.
	const bool isLocked = needed > 0 && evo < needed;
	kEvolRoot->SetActive(isLocked);
	kEvolLabel->SetText(std::to_string(needed));
	return isLocked;
}

void UISkillSlot::ShowOriginSkill()
{
	// Equal ids mean that no weapon replaced the skill.
	if (SkillData.OriginTableID == SkillData.TableID)
		return;
	if (const UnitSkillRow* origin = GameInfo::Instance().GameTable->FindUnitSkill(SkillData.OriginTableID))
		ShowTexture(kOriginSkillTex, GetSkillIconTexture(origin->Icon));
}

void UISkillSlot::OnClick_Slot()
{
	if (_callback)
		Notify(_callback, *this);
	else
		UISkillDetailPopup::Open(SkillData);
}
