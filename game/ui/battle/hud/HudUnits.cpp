/*
 * Runs three small HUD widgets that are told what to show by their callers. The skill name banner
 * sets its texts, faces and colours, then restarts itself and hides when its clip is over. The
 * relation button derives its icon, gauge and effects from one gauge value, and dims when the
 * skill can't be used. The hint bubble counts down in real time and then plays its exit clip.
 */
#include "game/ui/battle/hud/HudUnits.h"

#include "engine/render/ParticleSystem.h"
#include "game/base/Formats.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/rules/Pictures.h"
#include "game/ui/battle/hud/HudParts.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/MaskTextureData.h"
#include "game/ui/slots/HoldableSlot.h"

static constexpr float kRelationSelectScale = 1.3f;
static constexpr std::string_view kChargingIcon = "100001";

std::string WithoutBracketedTags(std::string_view text)
{
	std::string rest;
	for (;;)
	{
		const size_t open = text.find('[');
		// With no opening bracket the search starts at npos and finds nothing either, so one test
		// covers both. An unclosed tag stays as text: "A[1]B[2" becomes "AB[2".
		const size_t close = text.find(']', open);
		if (close == std::string_view::npos)
			return rest.append(text);
		rest.append(text.substr(0, open));
		text.remove_prefix(close + 1);
	}
}

// The skill name banner ---------------------------------------------------------------------------------------------------

/// Says why somebody acts out of turn.
static std::string TitleOf(const BattleUnit& actor)
{
	const std::string& name = GetFighterName(actor.GetFighter());
	const BattleUnit* current = BattleManager::Instance().CurrentUnit();
	// The unit whose turn it is gets its plain name, as does anyone while there is no current
	// unit.
	if (!current || current == &actor)
		return name;
	return Text(current->IsPlayer() == actor.IsPlayer() ? "Hud_JoinsIn" : "Hud_StrikesBack", name);
}

void UISkillNameUnit::Show(const BattleUnit& owner, eBattleAction action)
{
	const Fighter& unit = owner.GetFighter();
	// A boss is shown with its own face and colour even for a relation action.
	const bool isRelation = action == eBattleAction::Skill_Relation && !unit.IsBoss;
	const BattleUnitSkillParameter* skill = unit.GetUnitSkillParameter(action);
	// Outside relation skills, a skill of another action type leaves the label empty rather than
	// naming the wrong skill.
	const bool isNamed = skill && skill->Skill_TableData && (isRelation || skill->ActionType == action);
	kSkillNameLabel->SetText(isNamed ? WithoutBracketedTags(Text(skill->Skill_TableData->Name)) : "");
	kUnitNameLabel->SetText(isRelation ? Text("CTbl_Guide_SubGroupName_106") : TitleOf(owner));

	// Clears the faces of the last use, which may have shown more of them.
	for (const Picture* icon : kRelationIconList)
		icon->Owner().Parent()->SetActive(false);
	if (!isRelation)
		SetMaskTexture(0, unit);
	// A partner who isn't found leaves a gap at that index; the others don't move up.
	for (size_t i = 0; isRelation && i < unit.RelationUnitIDList.size(); i++)
		if (const Fighter* partner = BattleManager::Instance().Model().Field().FindPartner(unit, unit.RelationUnitIDList[i]))
			SetMaskTexture(i, *partner);

	// Colours are set before the restart below, so that the new particles start with them.
	const SkillNameColor color = isRelation ? relationColor : ColorOf(unit);
	kGradationSpr->SetGradient(color.TopColor, color.BottomColor);
	for (ParticleSystem* particles : Owner().FindAllInTree<ParticleSystem>(true))
		particles->startColor = color.TopColor;
	SetActive(false); // restarts clip and particles
	SetActive(true);
	_hideCr.Start(HideLater());
}

SkillNameColor UISkillNameUnit::ColorOf(const Fighter& unit) const
{
	if (const cUnitSkillColorInfo* own = GameInfo::Instance().UnitSkillColorInfo.FindUnit(unit.TableId, unit.IsBoss))
		return { own->TopColor, own->BottomColor };
	// The list needs at least one entry, since size() - 1 wraps around when it is empty. A rarity
	// beyond the list takes the last colour.
	const size_t last = colorList.size() - 1;
	return colorList[unit.IsBoss ? last : std::min(static_cast<size_t>(unit.UnitTableData->Rarity), last)];
}

void UISkillNameUnit::SetMaskTexture(size_t index, const Fighter& unit) const
{
	if (index >= kRelationIconList.size())
		return;
	ShowMasked(*kRelationIconList[index], GetBattleUnitIcon(unit), "Mask_Pause_Dia");
	Object& frame = *kRelationIconList[index]->Owner().Parent();
	frame.SetActive(true);
	frame.Find<Sprite>()->SetSprite(unit.IsPlayer() ? "frm_TurnAlly" : "frm_TurnEnemy");
}

float UISkillNameUnit::LeftHalf() const
{
	float reach = 0;
	for (const Picture* icon : kRelationIconList)
		if (const Object& frame = *icon->Owner().Parent(); frame.IsActiveSelf())
			reach = std::max(reach, static_cast<float>(frame.Find<Sprite>()->Width()) / 2 - frame.LocalPosition().x);
	return reach;
}

Task UISkillNameUnit::HideLater()
{
	co_await Seconds(Owner().Find<ClipPlayer>()->Length());
	SetActive(false);
}

void UISkillNameUnit::Hide()
{
	// Otherwise the wait of this showing could hide the next one early.
	_hideCr.Cancel();
	SetActive(false);
}

// The relation skill button -----------------------------------------------------------------------------------------------

void UIRelationSkillBtnUnit::Init(std::function<void()> press, std::function<void()> longPress)
{
	// Must be read before SetSelect enlarges the button, or deselecting would return to the
	// enlarged size.
	_originScale = Owner().LocalScale();
	_pressCallback = std::move(press);
	_longPressCallback = std::move(longPress);
}

void UIRelationSkillBtnUnit::SetSkillUnit(float curVal, const BattleUnit& ownerUnit)
{
	const auto& skill = ownerUnit.GetFighter().RelationSkillPar;
	_skillIcon = skill && skill->Skill_TableData ? std::string(skill->Skill_TableData->Icon) : std::string(kChargingIcon);
	// Also under the dimming: otherwise the gauge of the last unit would show through.
	SetGauge(curVal);
	const bool isUsable = BattleManager::Instance().CheckActiveRelationSkill(ownerUnit);
	kDimdObj->SetActive(!isUsable);
	// Has to follow SetGauge, which switches these on according to the gauge.
	if (!isUsable)
		Hide(kActiveEff, kGaugeLabel, kMaxGaugeObj);
}

void UIRelationSkillBtnUnit::SetGauge(float curVal)
{
	// The global SetActive needs its :: below, because the member of the same name hides it.
	const float ratio = Clamp01(curVal / GameInfo::Instance().BattleConfig.RelationGauge);
	const bool isFull = ratio >= 1;
	::SetActive(kGaugeLabel, !isFull);
	::SetActive(kGaugeCoolTimeSpr, !isFull);
	kMaxGaugeObj->SetActive(isFull);
	kActiveEff->SetActive(isFull);
	// Until the gauge is full the charging icon stands in for the skill's own.
	kIconTex->SetTexture(LoadTexture(GetSkillIconTexture(isFull ? std::string_view(_skillIcon) : kChargingIcon)));
	// Cut off, not rounded: 199 of 200 reads 99.
	kGaugeLabel->SetText(ToPercent0(static_cast<int>(ratio * 100)));
	kGaugeCoolTimeSpr->SetFillAmount(ratio);
}

void UIRelationSkillBtnUnit::SetSelect(bool isActive)
{
	::SetActive(kSelectTweenScale, isActive);
	// The selected size is fixed and not a multiple of the original scale.
	Owner().SetLocalScale(isActive ? Vec3(kRelationSelectScale) : _originScale);
	if (isActive)
		kSelectTweenScale->Restart();
}

void UIRelationSkillBtnUnit::OnClick_ActionBtn() { Notify(_pressCallback); }
void UIRelationSkillBtnUnit::OnPress_ing() { Notify(_longPressCallback); }

// The hint bubble ---------------------------------------------------------------------------------------------------------

void UIPlayBtnDescUnit::Show(std::string_view strKey)
{
	kDescLabel->SetText(Text(strKey));
	SetActive(true);
	kDescUnitAnim->Play("IN_SkipCameraDescriptionUnit");
	_hideCr.Start(HideLater());
}

Task UIPlayBtnDescUnit::HideLater()
{
	float left = GameInfo::Instance().GameConfig.MessageToastDuration;
	// The countdown lives in the suspended task, so the reference to it stays valid between
	// checks.
	co_await Until([this, &left] {
		if (Owner().FindAbove<Panel>()->FinalAlpha() > 0) // a cut-scene hides it with the whole HUD
			left -= GetWorld().RealFrameTime();           // a faster battle makes nobody read faster
		return left <= 0;
	});
	// Only the clip takes the bubble away; the object stays active until Hide.
	kDescUnitAnim->Play("OUT_SkipCameraDescriptionUnit");
}
