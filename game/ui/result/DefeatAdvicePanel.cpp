/*
 * Compares the deck's power with that of the stage's enemies after a loss and offers one of two
 * ways back to the lobby. Show stores the plan's stage row, which the button handlers dereference,
 * so it has to run before a button is pressed. GoToTraining adds its own note and then takes the
 * same path as GoToPreparation: fill in the ScreenNotes first, load the lobby scene last.
 */
#include "game/ui/result/DefeatAdvicePanel.h"

#include "engine/widget/UIKit.h"
#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/base/Formats.h"
#include "game/battle/model/TeamAdvice.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/Decks.h"
#include "game/ui/stages/StageWidgets.h"

void DefeatAdvicePanel::Show(const BattlePlan& plan, const TeamAdvice& advice)
{
	using enum TeamAdvice::eCure;
	const GameInfo& info = GameInfo::Instance();
	const int own = GetDeckPower(info, &plan.deck), suggested = GetStageEnemies(info, plan).power;
	kSuggestedLabel->SetText(ToCount(suggested));
	kOwnLabel->SetText(ToCount(own));
	const std::string badLuck = advice.cure == Skills ? "" : DescribeBadLuck(plan);
	// With 900 of a suggested 1000, the figure is "close" if bad luck was found and "bad" if not;
	// for the Skills cure badLuck is left empty, so a shortfall is "bad".
	kOwnLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor(own >= suggested ? "good" : badLuck.empty() ? "bad" : "close"));
	FSaveData& saved = FSaveData::Instance();
	// The next try begins as the advice says, unless the player has taken over since.
	if (advice.cure == Skills && saved.GetValueToInteger(eSAVETYPE::BATTLE_AUTO, 0) == static_cast<int>(eBattleAutoType::SEMI))
		saved.SetValue(eSAVETYPE::BATTLE_AUTO, static_cast<int>(eBattleAutoType::FULL));
	kElementLabel->SetText(badLuck.empty() ? advice.text : badLuck);
	_stage = plan.Row();
	const bool isForPreparation = advice.cure == Team || advice.cure == Skills;
	kTeamBtn->SetActive(isForPreparation);
	kTrainBtn->SetActive(!isForPreparation);
}

void GoToTraining(const StageRow& stage)
{
	GameInfo::Notes().IsTeamToBeTrained = true;
	GoToPreparation(stage);
}

void GoToPreparation(const StageRow& stage)
{
	ScreenNotes& notes = GameInfo::Notes();
	notes.SetLobbyOpenUI(stage.Type, &stage);
	notes.LobbyOpenStageTableID = stage.ID;
	notes.IsLobbyStagePrepared = true;
	Application::Instance().LoadScene(eSceneType::Lobby);
}
