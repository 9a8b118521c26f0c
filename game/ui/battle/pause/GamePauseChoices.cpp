// What the player chooses while the battle is paused.
#include "game/ui/battle/pause/UIGamePausePopup.h"

#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/rules/Names.h"
#include "game/rules/Stages.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/tower/TowerPopups.h"

bool UIGamePausePopup::OnCallBack_ChangeUnitTypeToggle(int side, SelectEvent cause)
{
	// Only a click goes further; any other change is accepted as it is, and InitComponent, which
	// calls SetTab itself, selects the unit on its own.
	if (cause != SelectEvent::Click)
		return true;
	_showsEnemies = side == 1;
	// The old index may lie past the end of the other side's list, and SelectedUnit does not check
	// it, so it goes back to 0 before anything is drawn.
	ChangeCharacter(0);
	kUnitList->RefreshAllItem();
	RenewalFromStart();
	PlayAnimtion("TAP_GamePausePopup_AllyEnermyToggle", true);
	return true;
}

bool UIGamePausePopup::OnCallBack_SkillBuffTabSelect(int tab, SelectEvent cause)
{
	// Equal sides mean that the clicked tab is already open: skills shown and Skill clicked, or
	// skills hidden and Buff clicked. Such a click returns before anything is redrawn or a clip
	// plays.
	if (cause == SelectEvent::Click && kSkillRootObj->IsActiveSelf() == (tab == Skill))
		return false;
	kSkillRootObj->SetActive(tab == Skill);
	kBuffInfoRoot->SetActive(tab == Buff);
	if (cause != SelectEvent::Click)
		return true;
	RenewalFromStart();
	PlayAnimtion("TAP_GamePausePopup_Tab", true);
	return true;
}

void UIGamePausePopup::OnCallBack_ClickUnitSlot(int index)
{
	if (index == _selectUnitIdx)
		return;
	ChangeCharacter(index);
	RenewalFromStart();
	PlayAnimtion("TAP_GamePausePopup_UnitChange", true);
}

void UIGamePausePopup::OnCallback_ClickActionBtn(const BattleUnitSkillParameter& skill)
{
	// Stores the new action and compares the old one in a single step, so a click on the skill
	// already shown changes nothing.
	if (std::exchange(_selectAction, skill.ActionType) == skill.ActionType)
		return;
	SetSkillUI(SelectedUnit());
	PlayAnimtion("TAP_GamePausePopup_Skill", true);
}

void UIGamePausePopup::OnClick_BuffInfo() { Manager().ShowUI(eScreen::BuffInfoListPopup); }

void UIGamePausePopup::OnClick_WeakDebuff() { kWeakDebuffToolTip->Show(SelectedUnit().ShownFighter()); }

void UIGamePausePopup::OnClick_StageIntoBtn() { ShowTowerBattleInfo(BattleManager::Instance().Stage()->ID); }

/// With what is lost and what comes back.
static std::string GetLeaveQuestion(const GameInfo& info, eBattleType type)
{
	using enum eBattleType;
	if (type == QUEST_SCHOOL_RAID)
		return Text("Game_Exit_RaidMsg");
	if (type == QUEST_ARENA_BATTLE)
		return Text("Game_Exit_PVPMsg");
	const StageRow* stage = BattleManager::Instance().Stage();
	// A stage cost of 10 with a multiple index of 3 asks about 30. Without a stage the cost is 0,
	// so the branch below that reads stage->CostTicket runs only when there is one.
	const int cost = stage ? GetStageCost(info, *stage) * info.BattleOrder.SelectMultipleIndex : 0;
	return cost > 0 ? Text("Game_Exit_AskMsg", GetTicketName(info, stage->CostTicket) + " " + ToCount(cost))
					: Text("Game_Exit_FreeMsg");
}

void UIGamePausePopup::OnClick_ToLobby()
{
	using enum eBattleType;
	const GameInfo& info = GameInfo::Instance();
	const eBattleType type = BattleManager::Instance().BattleType();
	// This case comes before the questions, as a replay would otherwise get the arena's question.
	if (type == QUEST_ARENA_BATTLE && info.BattleOrder.IsReplay)
	{
		BattleManager::Instance().ForceBattleEnd();
		BattleManager::Instance().Speed().Release();
		GameInfo::Notes().SetLobbyOpenUI(type, nullptr);
		return Application::Instance().LoadScene(eSceneType::Lobby);
	}
	const auto leave = [] { BattleManager::Instance().PauseGoToLobby(); };
	if (type == QUEST_TACTICS_ANALYSIS || type == QUEST_PREVIEW)
		return leave();
	const std::string question = GetLeaveQuestion(info, type);
	const bool costsTheTry = type == QUEST_ARENA_BATTLE || type == QUEST_SCHOOL_RAID;
	costsTheTry ? AskLoss(Text("Game_Exit"), question, leave) : AskConfirm(Text("Game_Exit"), question, leave);
}
