/*
 * Decides whether and where the tutorial plays, and runs its steps. The entry points check a step
 * and hand it to TutorialRunner, which keeps one chain in its task slot. RunSteps records each
 * step and passes its row and script to RunStep, then follows NextID until a script or a missing
 * row ends the chain. A step that throws ends up in Run, which logs it and, within the first
 * tutorial, moves on to the next chapter. The battle joins in through Team and the Takes methods,
 * which compare the current step with fixed ones.
 */
#include "game/ui/tutorial/Tutorial.h"

#include "engine/task/Fault.h"
#include "game/base/Application.h"
#include "game/requests/ProgressRequests.h"
#include "game/rules/StageProgress.h"
#include "game/rules/SummonRules.h"
#include "game/rules/UnLock.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/ScreenOpened.h"
#include "game/screens/UITutorialUnit.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/battle/info/UIDravixPlayGuidePopup.h"
#include "game/ui/lobby/ContentNews.h"
#include "game/ui/tutorial/BattleWaits.h"
#include "game/ui/tutorial/TutorialRunner.h"
#include "game/ui/tutorial/TutorialScript.h"

using enum eTutorialStep;

/// Where the lobby can take the first tutorial up, and its end.
static constexpr eTutorialStep kChapters[] = { Lobby_11001, Lobby_13001, Lobby_14001, Lobby_15001, FirstTutorial_End };

static bool IsSwitchedOn() { return Application::Instance().ConfigData.TutorialFlag; }

// The end marker counts as having no row, so a chain that reaches it stops in RunSteps, and
// CanPlayTutorial refuses it.
static const TutorialRow* FindRow(eTutorialStep step)
{
	return step == FirstTutorial_End ? nullptr : GameInfo::Instance().GameClientTable->FindTutorial(step);
}

// State --------------------------------------------------------------------------------------------------------------

bool CheckTutorial(const GameInfo& info, eTutorialStep step) { return IsSwitchedOn() && info.UserData.TutorialStep == step; }

const std::vector<int>& GetTutorialBattleUnitTID(const GameInfo& info)
{
	return Application::Instance().IsReview ? info.GameConfig.Tutorial_Review_Unit_TableIDList
											: info.GameConfig.Tutorial_Unit_TableIDList;
}

eTutorialStep GetTutorialResumeStep(const GameInfo& info)
{
	// The last chapter not beyond the stored step wins, so kChapters must stay in ascending order.
	// Lobby_13004 resumes at Lobby_13001; Battle_12001 falls back to Lobby_11001, or goes on to
	// Lobby_13001 if the first stage is already cleared.
	eTutorialStep chapter = Lobby_11001;
	for (const eTutorialStep first : kChapters)
		if (first <= info.UserData.TutorialStep)
			chapter = first;
	const StageRow* lesson = FindFirstCampaignStage(info);
	if (chapter == Lobby_11001 && lesson && IsStageClear(info, lesson))
		return Lobby_13001;
	return chapter == Lobby_14001 && HasBoughtTutorialGacha(info) ? Lobby_15001 : chapter;
}

// Entry points -------------------------------------------------------------------------------------------------------

void InstallTutorial()
{
	TutorialRunner::Instance();
	ScreenOpened() = [](eScreen screen) { IntroduceContent(GameInfo::Instance(), EnumName(screen)); };
}

bool CanPlayTutorial(eTutorialStep step)
{
	// A content's step would pass for the end of the first tutorial, since its number is higher.
	return IsSwitchedOn() && FindRow(step) && !(step > FirstTutorial_End && IsTutorial(GameInfo::Instance()));
}

bool PlayTutorial(eTutorialStep step)
{
	if (!CanPlayTutorial(step))
		return false;
	TutorialRunner::Instance().Play(step);
	return true;
}

bool ResumeTutorial()
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsTutorial(info))
		return false;
	TutorialRunner& runner = TutorialRunner::Instance();
	const eTutorialStep chapter = GetTutorialResumeStep(info);
	// When the step is already a chapter's first, as after GoHome, nothing needs storing.
	// Otherwise the chapter is stored first, and only if no chain is running, since PlayChapter
	// would replace it.
	if (chapter == info.UserData.TutorialStep)
		return PlayTutorial(chapter);
	if (!runner.IsPlaying())
		runner.PlayChapter(chapter);
	return true;
}

// One step -----------------------------------------------------------------------------------------------------------

/// Never ends if the server does not take the step: the player is then sent to the title.
static Task StoreStep(eTutorialStep step)
{
	std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock();
	const Reply stored = co_await Send_ReqSetTutorialVal(step);
	block.reset();
	if (stored)
		co_return;
	co_await WaitTutorial_Messages();
	CommonUIManager::Instance().ShowSystemConfirm(Text("Msg_Network_Unstable"), [] { GameInfo::Mutable().MoveToTitle(); });
	// Nothing sets this answer, so code after a StoreStep runs only once the step is stored. The
	// waiting task ends when its slot is cancelled, as OnLeaveScene does.
	const Answer<> never;
	co_await never;
}

static Task ShowBattleGuide()
{
	const Answer<> closed;
	const auto setData = [closed](UIDravixPlayGuidePopup& guide) {
		guide.SetTutorial(true);
		guide.SetData([closed] { closed.Set(); });
	};
	const TaskHandle opening = FManager::Instance().ShowUI<UIDravixPlayGuidePopup>(setData);
	co_await opening;
	// If the popup did not open, nobody would call the closing callback, and the wait would never
	// end.
	if (FManager::Instance().IsActiveUI<UIDravixPlayGuidePopup>())
		co_await closed;
}

/// Ends when the player has dismissed the row's guide.
static Task ShowTutorial(const TutorialRow& row)
{
	// RunSteps has already set the current step in memory, so a row that names its own step sends
	// nothing.
	if (row.SendPacket > Start && row.SendPacket != GameInfo::Instance().UserData.TutorialStep)
		co_await StoreStep(row.SendPacket);
	if (row.PopupType == eTutorialPopupType::DravixPlayGuidePopup)
		co_return co_await ShowBattleGuide();
	if (row.TouchType == eTutorialTouchType::None)
		co_return;
	co_await WaitTutorial_Rest();
	const Answer<> tap;
	CommonUIManager::Instance().ShowTutorial(row, [tap] { tap.Set(); });
	co_await tap;
}

// A step without an entry gets the default script: it shows its guide and goes on to the next row.
static const StepScript& ScriptOf(eTutorialStep step)
{
	static const StepScript kGuideOnly;
	for (const std::span<const StepScript> scripts : { BattleScripts(), LobbyScripts(), ContentScripts() })
		if (const auto found = std::ranges::find(scripts, step, &StepScript::step); found != scripts.end())
			return *found;
	return kGuideOnly;
}

// An exception in any part skips the rest, so `event` is logged only after `complete` has
// succeeded.
static Task RunStep(const StepScript& script, const TutorialRow& row)
{
	if (script.entryEvent)
		AnalyticsManager::Instance().LogEvent(*script.entryEvent, "", true);
	if (script.enter)
		script.enter(row);
	if (script.before)
		co_await script.before(row);
	if (script.showsGuide)
		co_await ShowTutorial(row);
	if (script.complete)
		script.complete(row);
	if (script.event)
		AnalyticsManager::Instance().LogEvent(*script.event, "", true);
	if (script.after)
		co_await script.after(row);
}

// The runner ---------------------------------------------------------------------------------------------------------

void TutorialRunner::OnCreated()
{
	MonoSingleton::OnCreated();
	KeepAcrossScenes();
}

// Resetting `_step` matters as well as cancelling: IsBossFinale reads it, and an old Battle_10011
// would make the next battle stand still.
void TutorialRunner::OnLeaveScene(eSceneType)
{
	_script.Cancel();
	_step = Start;
	HideGuide();
}

void TutorialRunner::HideGuide()
{
	if (UITutorialUnit* guide = GetWorld().FindFirst<UITutorialUnit>())
		guide->SetActive(false);
}

void TutorialRunner::Play(eTutorialStep step)
{
	// The new chain replaces the waiting one, whose overlay would otherwise stay on the screen.
	HideGuide();
	_script.Start(Run(step));
}

// Unlike Play, this leaves an overlay alone; its caller makes sure that nothing is playing.
void TutorialRunner::PlayChapter(eTutorialStep step) { _script.Start(StoreAndRun(step)); }

Task TutorialRunner::StoreAndRun(eTutorialStep step)
{
	co_await StoreStep(step);
	co_await Run(step);
}

Task TutorialRunner::Run(eTutorialStep first)
{
	try
	{
		co_await RunSteps(first);
		co_return;
	}
	catch (const TutorialLost& lost)
	{
		Log::Warning("The tutorial gives up at " + EnumText(_step) + ": " + lost.what() + ".");
	}
	catch (...)
	{
		LogFault("The tutorial's step " + EnumText(_step), this, std::current_exception());
	}
	// C++ allows no co_await inside a catch handler, so the recovery stands after the try block,
	// which success leaves by co_return. Later contents have higher steps and simply end here.
	if (_step < FirstTutorial_End)
		co_await GiveUpChapter();
}

Task TutorialRunner::RunSteps(eTutorialStep step)
{
	while (const TutorialRow* row = FindRow(step))
	{
		// Set before the script runs, so that a failure is logged and given up under the right
		// step.
		SetTutorialStep(_step = step);
		if (step == End)
			co_return;
		const StepScript& script = ScriptOf(step);
		co_await RunStep(script, *row);
		if (!script.startsNext)
			co_return;
		step = row->NextID;
	}
}

/// On to the next chapter: the same one again might fail for ever. The summon's units are a gift, so they are given unseen.
Task TutorialRunner::GiveUpChapter()
{
	const GameInfo& info = GameInfo::Instance();
	// Finds the first chapter strictly after the failed step: Battle_10005 gives Lobby_11001, and
	// Lobby_13004 gives Lobby_14001. Run calls this only below FirstTutorial_End, the last entry,
	// so there is always one to dereference.
	const eTutorialStep next = *std::ranges::upper_bound(kChapters, _step);
	if (next == Lobby_15001 && !HasBoughtTutorialGacha(info))
	{
		StartTutorialGacha(info);
		co_await BuyTutorialGacha();
	}
	co_await StoreStep(next);
	// Comes last, because a change of scenes cancels this very task.
	FManager::Instance().ReturnToLobby();
}

// The battle's port --------------------------------------------------------------------------------------------------

std::vector<int> TutorialRunner::Team() const
{
	const GameInfo& info = GameInfo::Instance();
	return CheckTutorial(info, Battle_10001) ? GetTutorialBattleUnitTID(info) : std::vector<int>();
}

// True only if the step really starts; with the tutorial switched off or the row missing it is
// false.
bool TutorialRunner::PlayIfAt(eTutorialStep current, eTutorialStep played)
{
	return CheckTutorial(GameInfo::Instance(), current) && PlayTutorial(played);
}

bool TutorialRunner::TakesBattleStart() { return PlayIfAt(Battle_10001, Battle_10001) || PlayIfAt(Battle_12001, Battle_12001); }

/// The battle stands still for the last step, which makes the boss's choice itself. A boss who has only just recovered from a
/// blow would strike back before that step has begun.
bool TutorialRunner::IsBossFinale() const { return _step == Battle_10011 || (_step == Battle_10010 && IsBossSkillDue()); }

// The finale is tested first and starts no step. Otherwise Battle_10005 leads to Battle_10006,
// after which the stored step no longer matches and later turn starts are not taken here.
bool TutorialRunner::TakesTurnStart() { return IsBossFinale() || PlayIfAt(Battle_10005, Battle_10006); }

bool TutorialRunner::TakesChoice() { return IsBossFinale(); }
