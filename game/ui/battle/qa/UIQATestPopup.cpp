/*
 * Lets a tester look into a running battle and change it. OnAwake lists the buff types and
 * connects the four lists; InitComponent takes the switches and units from the battle and clears
 * the choice. A tap on a row stores a buff, target or caster and redraws the lists, so the marks
 * follow the members. Accepting a buff gathers the choice and the typed texts into an order, which
 * CheckQABuffOrder must pass before it is applied.
 */
#include "game/ui/battle/qa/UIQATestPopup.h"

#include "engine/core/Text.h"
#include "game/base/Application.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/rules/Pictures.h"
#include "game/ui/battle/hud/HudParts.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/HoldableSlot.h"

static constexpr std::string_view kNoTarget = "TargetID를 선택해 주세요.";

static void ToastText(std::string_view text) { ShowToast(std::string(text)); }

// The checks run in order and the first failure answers, so the null tests have to stay ahead of
// the comparison of sides, which reads both fighters.
std::string_view CheckQABuffOrder(const QABuffOrder& order)
{
	if (order.target == nullptr)
		return kNoTarget;
	if (order.caster == nullptr)
		return "CasterID를 선택해 주세요.";
	if (order.type == eBuffType::NONE)
		return "Buff/Debuff를 선택해 주세요.";
	const bool protects = order.type == eBuffType::AllyProtection;
	const bool provokes = order.type == eBuffType::Provocation;
	const bool isSameSide = order.target->IsPlayer() == order.caster->IsPlayer();
	// Protection needs two different units of one side, provocation two units of opposite sides;
	// other buffs may go from a unit to itself.
	if ((protects || provokes) && order.target == order.caster)
		return "서로 다른 BattleID를 선택해주세요.";
	if (protects && !isSameSide)
		return "Target, Caster 같은 UnitType으로 선택해주세요.";
	if (provokes && isSameSide)
		return "Target, Caster 서로 다른 UnitType으로 선택해주세요.";
	// Only tests that the text is a number; the parsed value is dropped, and OnClick_AcceptBuffBtn
	// parses the text again.
	if (int turns = 0; !TryParseInt(order.turns, turns))
		return "BuffTurn을 입력해주세요.";
	if (float value = 0; !TryParseFloat(order.value, value))
		return "BuffValue을 입력해주세요.";
	return {};
}

void UIQATestListSlot::UpdateSlot(const std::string& title, const Color& color, bool isSelected, std::function<void()> select)
{
	kTitleLabel->SetText(title);
	kBG->SetColor(color);
	kCheckObj->SetActive(isSelected);
	_callback = std::move(select);
}

void UIQATestListSlot::OnClick_Slot() { Notify(_callback); }

void UnitStatInfoComp::UpdateSlot(const BattleUnit& figure)
{
	const Fighter& unit = figure.GetFighter();
	ShowTexture(kTex, GetBattleUnitIcon(unit));
	kInfo->SetText(
		Format("{0} / Lv. {1}\nTableID : {2}\nUUID : {3}", figure.Owner().Name(), unit.Level, unit.TableId, unit.BattleUnitID));
	kStat->SetText(Format(
		"HP : {0} / {1}\nATK : {2}\nDEF : {3}\nSPD : {4}\nC.RATE : {5}\nC.DMG : {6}\nC.RES : {7}\nC.ACC : {8}\nC.EVD : {9}",
		unit.GetHP(), unit.GetMaxHp(), unit.GetAtk(), unit.GetDef(), unit.CurrentSpd, unit.GetCriRate(), unit.GetCriDmg(),
		unit.GetCriRes(), unit.GetACC(), unit.GetEVD()));
}

void UIQATestPopup::OnAwake()
{
	// The range follows the order of eBuffType from HealTurn to Absorb, both included, and
	// _BUFF_MAX_ is left out of it.
	for (int type = static_cast<int>(eBuffType::HealTurn); type <= static_cast<int>(eBuffType::Absorb); type++)
		if (static_cast<eBuffType>(type) != eBuffType::_BUFF_MAX_)
			_buffList.push_back(static_cast<eBuffType>(type));
	kBuffList->Connect([this] { return _buffList.size(); },
		[this](UIQATestListSlot& row, int i) {
			const eBuffType type = _buffList[static_cast<size_t>(i)];
			row.UpdateSlot(Format("{0}\n{1}", EnumText(type), Text(EnumText(type))), GetHexColor("28304A"),
				type == _selectBuffType, [this, type] {
					_selectBuffType = type;
					Renewal();
				});
		});
	kStatList->Connect([this] { return _activeBattleUnitList.size(); },
		[this](UnitStatInfoComp& row, int i) { row.UpdateSlot(*_activeBattleUnitList[static_cast<size_t>(i)]); });
	ConnectUnits(*kTargetList, _selectTarget);
	ConnectUnits(*kCasterList, _selectCaster);
}

// The callbacks keep a reference to the pointer they fill, so pass a member, as OnAwake does with
// _selectTarget and _selectCaster; a local would be gone by the first tap.
void UIQATestPopup::ConnectUnits(FList& list, BattleUnit*& selected)
{
	list.Connect([this] { return _activeBattleUnitList.size(); },
		[this, &selected](UIQATestListSlot& row, int i) {
			BattleUnit* unit = _activeBattleUnitList[static_cast<size_t>(i)];
			const Color side = GetHexColor(unit->IsPlayer() ? "2971A8" : "A83A29");
			row.UpdateSlot(std::to_string(unit->BattleUnitID), side, unit == selected, [this, &selected, unit] {
				selected = unit;
				Renewal();
			});
		});
}

void UIQATestPopup::InitComponent()
{
	BattleManager& battle = BattleManager::Instance();
	// Without a model the toggles show the defaults of QASwitches.
	const QASwitches switches = battle.HasModel() ? battle.Model().Field().QA : QASwitches();
	kEnableDmgToggle->Set(switches.isEnableDmg, true);
	kRandomDmgToggle->Set(switches.isRandomDmg, true);
	kSkillCoolTimeToggle->Set(switches.isEnableSkillCoolTime, true);
	kNotCalcCriticalToggle->Set(switches.isNotCalcCritical, true);
	kSuperDmgToggle->Set(switches.isSuperDmg, true);

	_activeBattleUnitList = battle.Units().ActiveUnitList();
	// The stats, targets and casters share this vector, so sorting it by ID gives all three lists
	// the same order.
	std::ranges::sort(_activeBattleUnitList, {}, &BattleUnit::BattleUnitID);
	_selectBuffType = eBuffType::NONE;
	// The choice is dropped before the lists are refreshed, as it may point to units that are not
	// in the new list.
	_selectTarget = _selectCaster = nullptr;
	for (FList* list : { kStatList, kBuffList, kTargetList, kCasterList })
		list->RefreshAllItem();
}

void UIQATestPopup::Renewal()
{
	for (FList* list : { kStatList, kBuffList, kTargetList, kCasterList })
		list->RefreshNotMoveAllItem();
}

void UIQATestPopup::OnCallback_Toggle()
{
	// Sends all five switches whichever toggle was touched, so the battle gets a whole set. The
	// designated initialisers have to keep the order in which QASwitches declares its fields.
	BattleManager::Instance().SetQASwitches({
		.isEnableDmg = kEnableDmgToggle->Value(),
		.isRandomDmg = kRandomDmgToggle->Value(),
		.isEnableSkillCoolTime = kSkillCoolTimeToggle->Value(),
		.isNotCalcCritical = kNotCalcCriticalToggle->Value(),
		.isSuperDmg = kSuperDmgToggle->Value(),
	});
}

void UIQATestPopup::OnClick_AcceptBuffBtn()
{
	const QABuffOrder order{ _selectTarget ? &_selectTarget->GetFighter() : nullptr,
		_selectCaster ? &_selectCaster->GetFighter() : nullptr, _selectBuffType, kBuffTurnInputField->Value(),
		kBuffValueInputField->Value() };
	// Has to come before the call below: past it neither selection is null and both texts parse as
	// numbers.
	if (const std::string_view fault = CheckQABuffOrder(order); !fault.empty())
		return ToastText(fault);
	BattleManager::Instance().QATestAddBuff(
		*_selectTarget, *_selectCaster, order.type, ParseFloat(order.value), ParseInt(order.turns));
	ToastText(Format("{0} 적용되었습니다.", Text(EnumText(order.type))));
	Renewal();
}

void UIQATestPopup::ClearBuffs(bool isDeBuff)
{
	if (_selectTarget == nullptr)
		return ToastText(kNoTarget);
	BattleManager::Instance().QATestClearBuff(*_selectTarget, isDeBuff);
	ToastText(isDeBuff ? "Clear DeBuff" : "Clear Buff");
	Renewal();
}

void UIQATestPopup::OnClick_MaxRelationSkillGauge()
{
	BattleManager& battle = BattleManager::Instance();
	// The test for a current unit also guards the dereference below.
	if (!Application::Instance().IsQA || battle.CurrentUnit() == nullptr)
		return;
	// The units come from the current unit's RelationUnitIDList and the gauge value from
	// BattleConfig; the tester's chosen target plays no part.
	battle.SetUnitRelationSkillGauge(
		true, battle.CurrentUnit()->GetFighter().RelationUnitIDList, 0, GameInfo::Instance().BattleConfig.RelationGauge);
	ToastText("적용 되었습니다.");
}

void UIQATestPopup::OnClick_WinBtn()
{
	// The panel closes before the verdict, so it does not stay open over what follows.
	CloseUI();
	BattleManager::Instance().QATestWin();
}

void UIQATestPopup::OnClick_LoseBtn()
{
	CloseUI();
	BattleManager::Instance().QATestLose();
}
