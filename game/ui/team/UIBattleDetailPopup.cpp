/*
 * Runs the preparation screen around one shared BattlePlan. SetStageData or SetArenaData has to
 * build it after InitData has cleared it and before InitComponent, which throws without one; the
 * ally, enemy, start and picker panels are then handed that same object. A change of the deck goes
 * into the plan first and then to OnCallback_ChangeDeckUnit, which redraws the team and the
 * picker. Renewal goes through it too, and redraws the enemy team and the start button as well.
 */
#include "game/ui/team/UIBattleDetailPopup.h"

#include "game/rules/DeckEditing.h"
#include "game/rules/Pictures.h"
#include "game/screens/Bars.h"
#include "game/ui/arena/ArenaMatching.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/team/BattleLaunch.h"
#include "game/ui/team/LinkSkillPopup.h"
#include "game/ui/team/UIBattleRecommendPopup.h"

void UIBattleDetailPopup::OnAwake()
{
	kEnemyRoot->Connect();
	kUnitSelectUnit->Connect();
	const auto cleared = [this] {
		// Rebuilds the picker's list of units. Renewal alone would redraw the list it already has.
		kUnitSelectUnit->RefreshUnit();
		Renewal();
	};
	kStartRoot->Connect({ .cleared = cleared, .rematched = [this] { OnRematched(); } });
}

void UIBattleDetailPopup::InitData() { _plan = nullptr; }

void UIBattleDetailPopup::SetStageData(int stageTableID, std::vector<int> challList)
{
	_plan = std::make_shared<BattlePlan>(MakeStagePlan(GameInfo::Instance(), stageTableID, std::move(challList)));
	RememberStage(GameInfo::Notes(), *_plan);
}

void UIBattleDetailPopup::SetArenaData(eBattleSettingType settingType)
{
	_plan = std::make_shared<BattlePlan>(MakeArenaPlan(GameInfo::Instance(), settingType));
}

void UIBattleDetailPopup::UpdateChallenge(std::vector<int> selChallList)
{
	// The panels hold the same plan, so the list is changed in place and only a redraw is needed.
	_plan->challenges = std::move(selChallList);
	Renewal();
}

void UIBattleDetailPopup::InitComponent()
{
	if (!_plan)
		throw std::runtime_error("The preparation screen was opened without a battle.");
	GameInfo::Notes().AutoBattleData.Reset();
	const StageRow* stage = _plan->Row();
	// A plan without a stage row takes the background of its battle type.
	ShowTexture(kBGTex, stage ? GetStageBGTexture(*stage) : GetBattleModeBGTexture(_plan->battleType));
	kEnemyRoot->ShowFirstPage();
	kStartRoot->SetData(_plan);
	ResetPicker();
}

void UIBattleDetailPopup::ResetPicker()
{
	kUnitSelectUnit->SetData(_plan, [this](int slot) { OnCallback_ChangeDeckUnit(slot); });
}

void UIBattleDetailPopup::Renewal()
{
	if (TopBar* bar = TopBarUnit())
		bar->ChangeTab(static_cast<int>(_plan->battleType), 0);
	kEnemyRoot->SetEnemyTeamInfo(_plan);
	OnCallback_ChangeDeckUnit(kNoSlot);
	kDefenceRoot->SetActive(_plan->setting == eBattleSettingType::ARENA_DEFENCE);
	kStartRoot->SetStartButton();
}

void UIBattleDetailPopup::ReEnable()
{
	FComponent::ReEnable();
	// Goes first, so that the picker and the panels are drawn from the plan as this check leaves
	// it.
	CheckEnableAllyUnit(GameInfo::Instance(), *_plan);
	ResetPicker();
	Renewal();
}

void UIBattleDetailPopup::CloseUI()
{
	// The picker opens this window on the screen's own plan, so it goes along with the screen.
	Manager().HideUI<UIUnitLinkSkillSelectPopup>(false);
	FComponent::CloseUI();
}

void UIBattleDetailPopup::OnCallback_CharacterChange(int slot)
{
	// 0 empties the slot. Nothing was added, so the redraw gets kNoSlot and plays no animation.
	_plan->deck.ChangeUnit(slot, 0);
	OnCallback_ChangeDeckUnit(kNoSlot);
}

void UIBattleDetailPopup::OnCallback_MoveUnit(int from, int to)
{
	SwapDeckUnits(_plan->deck, from, to);
	OnCallback_ChangeDeckUnit(to);
}

void UIBattleDetailPopup::OnCallback_ChangeDeckUnit(int addUnitIndex)
{
	kAllyRoot->SetAllyTeamInfo(_plan,
		{ .remove = [this](int slot) { OnCallback_CharacterChange(slot); },
			.move = [this](int from, int to) { OnCallback_MoveUnit(from, to); } });
	if (addUnitIndex != kNoSlot)
		kAllyRoot->PlayAdded(addUnitIndex);
	kUnitSelectUnit->UpdateUnit();
	if (auto* relations = Manager().GetActiveUI<UIUnitLinkSkillSelectPopup>())
		relations->RefreshScrollNotMove();
}

void UIBattleDetailPopup::OnRematched()
{
	// The waiting window may finish after this screen is gone, so the callback holds a Ref and
	// checks it.
	const auto show = [self = Ref<UIBattleDetailPopup>(this)] {
		if (!self)
			return;
		self->PlayAnimtion("TAP_BattleDetailPopup_ArenaRematching");
		self->Renewal();
	};
	Manager().ShowUI<UIArenaMatchingWaitPopup>([show](UIArenaMatchingWaitPopup& popup) { popup.SetData(show); });
}

void UIBattleDetailPopup::OnClick_RecommendBtn()
{
	const auto setTeam = [self = Ref<UIBattleDetailPopup>(this)](const std::vector<UnitRef>& team) {
		if (!self)
			return;
		// Overwrites the deck in the shared plan, so the full redraw has to come after it.
		SetDeckUnits(*self->_plan, team);
		self->Renewal();
	};
	Manager().ShowUI<UIBattleRecommendPopup>(
		[plan = _plan, setTeam](UIBattleRecommendPopup& popup) { popup.SetData(plan, setTeam); });
}

void UIBattleDetailPopup::OnClick_TutorialFirstUnitSelect(int slotIndex)
{
	kUnitSelectUnit->OnClick_TutorialFirstUnitSelect(slotIndex);
}
void UIBattleDetailPopup::OnClick_StartBtn() { kStartRoot->OnClick_StartBtn(); }

TaskHandle OpenPreparation(std::function<void(UIBattleDetailPopup&)> fill)
{
	FManager& manager = FManager::Instance();
	auto* other = manager.GetActiveUI<UIBattleDetailPopup>(); // from which the player has gone to train
	// Hidden only when some other screen is the last active one. If the preparation itself is, it
	// stays and goes straight to ShowUI.
	if (other && other != manager.GetLastActiveUI())
		manager.HideUI(*other, false);
	return manager.ShowUI<UIBattleDetailPopup>(std::move(fill));
}
