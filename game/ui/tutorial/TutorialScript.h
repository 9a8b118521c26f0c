/// What the tutorial's steps do, as tables of StepScript, and the waits that they are made of.
///
/// The overlay catches the player's tap, so a step presses the real button in his place.
#pragma once

#include "engine/task/Task.h"
#include "game/screens/FManager.h"
#include "game/state/GameInfo.h"

#include <span>
#include <stdexcept>

/// The parts of a step in the order in which they run; each may be missing. A row without a script only shows its guide.
struct StepScript
{
	using Work = std::function<void(const TutorialRow& row)>;
	using Wait = std::function<Task(const TutorialRow& row)>;

	eTutorialStep step{};
	std::optional<eAnalyticsLogEvent> entryEvent = {};
	Work enter = {};
	Wait before = {};
	bool showsGuide = true;
	Work complete = {};
	std::optional<eAnalyticsLogEvent> event = {};
	Wait after = {};
	bool startsNext = true; // false at the end of a chain, and where a battle or a screen starts the next step
};

std::span<const StepScript> BattleScripts();
std::span<const StepScript> LobbyScripts();
std::span<const StepScript> ContentScripts();

/// A screen, unit or state that a step counts on has not come. The runner gives up the chapter.
struct TutorialLost : std::runtime_error
{
	using std::runtime_error::runtime_error;
};

/// Throws TutorialLost if it is not open.
template <class T>
T& TutorialScreen()
{
	T* screen = FManager::Instance().GetActiveUI<T>();
	if (screen == nullptr)
		throw TutorialLost(ClassInfo::Of<T>().Name() + " is not open");
	return *screen;
}

// Waits that block the input. They lift the block while a message wants an answer, and throw TutorialLost after a while.

Task WaitTutorial_Predicate(std::function<bool()> isDone, float patience, std::string what);
/// Until it is open and its opening animation has ended.
Task WaitTutorial_ShowUI(eScreen screen);
/// In game time.
Task WaitTutorial_Delay(float seconds);
/// Until no scene loads and the top screen stands still, so that a hole finds its place and a button takes its press.
Task WaitTutorial_Rest();

// Waits during which the player plays on. A change of scenes ends them.

Task WaitTutorial_Unblocked(std::function<bool()> isDone);
Task WaitTutorial_HideUI(eScreen screen);
/// Until the player has read what the request queue says about a failure. That may take him to the title.
Task WaitTutorial_Messages();

/// As a step's `after`.
inline StepScript::Wait UntilShown(eScreen screen)
{
	return [screen](const TutorialRow&) { return WaitTutorial_ShowUI(screen); };
}

/// Presses the entry of the lobby's menu that leads to this screen.
StepScript::Work PressMenu(eScreen screen);
StepScript::Work PressMode(eBattleModeType mode);
/// Where the guide only points: the tap that has ended her words also presses the button that it has hit. False if it hit none.
bool PressTapped();

/// Null if the tables have none.
const StageRow* FindFirstCampaignStage(const GameInfo& info);
bool HasBoughtTutorialGacha(const GameInfo& info);
/// Buys the units in PortalResultData. After a refusal the player may try again.
Task BuyTutorialGacha();
