/*
 * Edits how a deck fights by itself, on a copy that goes to the server when saved. Each unit row
 * gets a reference to its settings inside _editDeckData, and the skill switches write straight
 * through it, then have the unit's skills drawn again. The two target priorities are edited in a
 * second popup on values of its own, which return through its callback on saving. Because rows
 * point into the copy, its settings list must not be replaced while they are in use.
 */
#include "game/ui/autobattle/AutoSkillPopups.h"

#include "game/requests/StageRequests.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"

using enum eAutoBattleTargetType;

// The rows of the target popup appear in this order. Default is left out, so it cannot be picked
// there.
static constexpr eAutoBattleTargetType kTargetList[] = { AttackTypeFirst, DefenseTypeFirst, SupportTypeFirst, AdvantageElement,
	HighestMaxHp, LowestCurrentHp, HighestTurnGauge, BossFirst };

// The text key is made from the value, so a new target also needs a text under its key.
static std::string CaptionOf(eAutoBattleTargetType type) { return Text(Format("BattleAI_AtkPrio_{0}", EnumText(type))); }

// Skills ------------------------------------------------------------------------------------------------------------------

void UIAutoBattleSkillSlot::UpdateSlot(int index, UnitRef unit, UnitAutoSkillData& settings, std::function<void()> callBack)
{
	_index = index;
	_unitData = std::move(unit);
	_autoSkillData = &settings;
	_callBack = std::move(callBack);
	kSkillSlot->UpdateSlot_WeaponSkill(
		_unitData->SKillList[static_cast<size_t>(index)], _unitData->Evolution, _unitData->EquipWeaponTID, false);
	// The state's number is the index of the look to show, so the enum and the lists must keep the
	// same order. State 1 shows look 1 and hides 0 and 2.
	const auto show = [&](const std::vector<Object*>& looks, eIconType which) {
		const auto state = static_cast<size_t>(GetAutoSkillState(*_unitData, settings, index, which));
		for (size_t look = 0; look < looks.size(); look++)
			looks[look]->SetActive(look == state);
	};
	show(kRoundStartObjList, eIconType::RoundStart);
	show(kFirstObjList, eIconType::First);
	show(kNotUseObjList, eIconType::NotUse);
}

// A locked switch ignores the tap. Otherwise the settings change first and the callback then
// redraws all skills of the unit, so switches affected by this one are shown correctly too.
void UIAutoBattleSkillSlot::Toggle(eIconType which)
{
	if (GetAutoSkillState(*_unitData, *_autoSkillData, _index, which) == eAutoBattleSkillState::Lock)
		return;
	ToggleAutoSkill(*_autoSkillData, _index, which);
	Notify(_callBack);
}

void UIAutoBattleSetupSlot::UpdateSlot(int index, UnitRef unit, UnitAutoSkillData& settings, eBattleType battleType)
{
	_unitData = unit;
	_unitAutoSkillData = &settings;
	kNoneObj->SetActive(!unit);
	kActiveObj->SetActive(unit != nullptr);
	// Must come before the rest, since RefreshSkill and the speed need a unit.
	if (!unit)
		return;
	kCharSlot->UpdateSlot_UnitData(index, unit, battleType);
	kCharSlot->SetCallBack([unit](UICharListSlot&) {
		FManager::Instance().ShowUI<UIUnitInfoPopup>([unit](UIUnitInfoPopup& popup) { popup.SetData_Unit(unit); });
	});
	kSpdLabel->SetText(std::to_string(unit->GetTotalStats(GameInfo::Instance(), eBattleStats::SPD)));
	RefreshSkill();
}

// A skill with TableID 0 is an empty place and its row is hidden. Rows are not closed up, so a
// row's index remains the skill's index in the settings.
void UIAutoBattleSetupSlot::RefreshSkill()
{
	FillRows(kSkillSettingList, _unitData->SKillList.size(), [this](UIAutoBattleSkillSlot& row, size_t i) {
		if (_unitData->SKillList[i].TableID > 0)
			row.UpdateSlot(static_cast<int>(i), _unitData, *_unitAutoSkillData, [this] { RefreshSkill(); });
		else
			row.SetActive(false);
	});
}

void AutoTargetCaptions::Show(eAutoBattleTargetType first, eAutoBattleTargetType second)
{
	for (const auto& [label, type] : { std::pair(kFirstTargetLabel, first), std::pair(kSecondTargetLabel, second) })
	{
		label->SetText(CaptionOf(type));
		label->SetColor(type == Default ? DefaultColor : NormalColor);
	}
}

void UIAutoBattleSetupPopup::OnAwake()
{
	// Tab indices are used as eIconType values, so the tabs must be in that order. A click on the
	// open tab is refused, and a change made by code only stores the type without drawing.
	kIconTab->EventCallBack = [this](int index, SelectEvent cause) {
		const auto type = static_cast<eIconType>(index);
		if (cause == SelectEvent::Click && type == _iconDescType)
			return false;
		_iconDescType = type;
		if (cause == SelectEvent::Click)
			Renewal();
		return true;
	};
}

void UIAutoBattleSetupPopup::SetData(PlanRef plan)
{
	_plan = std::move(plan);
	// Has to happen before InitComponent, which hands references into this copy to the rows.
	_editDeckData.Copy(_plan->deck);
}

void UIAutoBattleSetupPopup::InitComponent()
{
	auto& settings = _editDeckData.DeckAutoSkill.UnitAutoSkillList;
	// One index serves for the row, the settings and the unit's place in the plan. A place without
	// a unit still gets its row, shown as empty.
	FillRows(kUnitSlotList, settings.size(), [&](UIAutoBattleSetupSlot& row, size_t i) {
		const int slot = static_cast<int>(i);
		row.UpdateSlot(slot, _plan->UnitAt(GameInfo::Instance(), slot), settings[i], _plan->battleType);
	});
	kIconTab->SetTab(static_cast<int>(eIconType::RoundStart));
}

void UIAutoBattleSetupPopup::Renewal()
{
	kTargets->Show(_editDeckData.DeckAutoSkill.FirstTarget, _editDeckData.DeckAutoSkill.SecondTarget);
	kIconDescLabel->SetText(Text(Format("BattleAI_SkillUsage_{0}_Desc", EnumText(_iconDescType))));
}

void UIAutoBattleSetupPopup::OnClick_TargetSetting()
{
	// Called from the other popup, when this one may already be gone, hence the Ref.
	const auto take = [self = Ref<UIAutoBattleSetupPopup>(this)](eAutoBattleTargetType first, eAutoBattleTargetType second) {
		if (!self)
			return;
		self->_editDeckData.DeckAutoSkill.FirstTarget = first;
		self->_editDeckData.DeckAutoSkill.SecondTarget = second;
		self->Renewal();
	};
	Manager().ShowUI<UIAutoBattleTargetPopup>([now = _editDeckData.DeckAutoSkill, take](UIAutoBattleTargetPopup& popup) {
		popup.SetData(now.FirstTarget, now.SecondTarget, take);
	});
}

void UIAutoBattleSetupPopup::OnClick_Save()
{
	// If nothing differs from the plan, it closes without a request.
	if (_editDeckData.Compare(_plan->deck))
		return CloseUI();
	// Plan and deck are captured by value, so the reply writes exactly what was sent into the plan
	// it came from, even if the popup's own copy has changed since. On failure the plan stays as
	// it was and the popup remains open with the edits.
	Send_ReqSetUnitDeck(_editDeckData).Then(*this, [this, plan = _plan, saved = _editDeckData](const Reply& reply) {
		if (!reply)
			return;
		plan->deck.Copy(saved);
		CloseUI();
	});
}

// Targets -----------------------------------------------------------------------------------------------------------------

void UIAutoBattleTargetSlot::UpdateSlot(
	eAutoBattleTargetType type, eAutoBattleTargetType first, eAutoBattleTargetType second, std::function<void()> callBack)
{
	_callBack = std::move(callBack);
	// Being either priority marks the row as chosen, and the number then tells which of the two it
	// is.
	const bool isChosen = type == first || type == second;
	kNameLabel->SetText(CaptionOf(type));
	kNameLabel->SetColor(GetHexColor(isChosen ? "05D0DE" : "FFFFFF"));
	kBGSpr->SetSprite(isChosen ? "btnSquareBkSelected" : "btnSquareBk");
	::SetActive(kNumSpr, isChosen);
	kNumLabel->SetText(type == first ? "1st" : "2nd");
}

void UIAutoBattleTargetPopup::SetData(eAutoBattleTargetType first, eAutoBattleTargetType second, Chosen callBack)
{
	_firstTarget = first;
	_secondTarget = second;
	_callBack = std::move(callBack);
}

void UIAutoBattleTargetPopup::Renewal()
{
	kTargets->Show(_firstTarget, _secondTarget);
	GrowRows(kTargetSlotList, std::size(kTargetList), [this](UIAutoBattleTargetSlot& row, size_t i) {
		row.UpdateSlot(kTargetList[i], _firstTarget, _secondTarget, [this, i] { OnCallBack_SelectTarget(kTargetList[i]); });
	});
	// Laid out last, once the rows have been filled.
	kTargetListGrid->Reposition();
}

void UIAutoBattleTargetPopup::OnCallBack_SelectTarget(eAutoBattleTargetType type)
{
	// Changes the two priorities in place. False means the target was not taken, so there is
	// nothing to redraw and the toast says why.
	if (ToggleAutoTarget(_firstTarget, _secondTarget, type))
		Renewal();
	else
		ShowToast(Text("Msg_BattleAI_AtkPrio_AllSet"));
}

void UIAutoBattleTargetPopup::OnClick_Save()
{
	// Closes first, so the callback redraws the setup popup after this one has been told to close.
	CloseUI();
	Notify(_callBack, _firstTarget, _secondTarget);
}
