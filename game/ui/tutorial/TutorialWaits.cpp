#include "game/ui/tutorial/TutorialScript.h"

#include "game/base/Application.h"
#include "game/screens/CommonUIManager.h"

static constexpr float kScreenPatience = 8;
static constexpr double kLongestFrame = 0.1; // a stall of the machine does not use up the patience

static bool IsMessageOpen()
{
	const FManager* screens = FManager::Find();
	return screens && (screens->IsActiveUI(eScreen::MessagePopup) || screens->IsActiveUI(eScreen::ErrorMessagePopup));
}

/// Something loads, waits for a server or shows above the screens. That ends in its own time.
static bool IsBusy() { return Application::Instance().IsLoadingScene() || CommonUIManager::Instance().IsShowCommonUI(); }

Task WaitTutorial_Predicate(std::function<bool()> isDone, float patience, std::string what)
{
	for (double waited = 0; !isDone();)
	{
		if (waited > patience)
			throw TutorialLost("waited in vain for " + what);
		const bool isIdle = !IsBusy() && !IsMessageOpen();
		// Held from frame to frame, so that IsBusy sees only the blocks of others.
		const auto block = IsMessageOpen() ? nullptr : CommonUIManager::Instance().HoldBlock();
		const double before = World::Current().RealTime();
		co_await NextFrame();
		if (isIdle)
			waited += std::min(World::Current().RealTime() - before, kLongestFrame);
	}
}

Task WaitTutorial_ShowUI(eScreen screen)
{
	const auto isShown = [screen] {
		const FComponent* shown = FManager::Instance().GetActiveUI(screen);
		return shown && shown->Owner().IsActive() && !shown->IsPlayAnimtion();
	};
	return WaitTutorial_Predicate(isShown, kScreenPatience, std::string(EnumName(screen)));
}

Task WaitTutorial_Delay(float seconds)
{
	const auto block = CommonUIManager::Instance().HoldBlock();
	co_await Seconds(seconds);
}

Task WaitTutorial_Rest()
{
	const auto isAtRest = [] {
		const FComponent* top = FManager::Instance().GetLastActiveUI();
		return !IsBusy() && !IsMessageOpen() && !(top && top->IsPlayAnimtion());
	};
	return WaitTutorial_Predicate(isAtRest, kScreenPatience, "the screen to stand still");
}

Task WaitTutorial_Unblocked(std::function<bool()> isDone)
{
	co_await Until([&isDone] { return isDone(); });
}

Task WaitTutorial_HideUI(eScreen screen)
{
	return WaitTutorial_Unblocked([screen] { return !FManager::Instance().IsActiveUI(screen); });
}

Task WaitTutorial_Messages()
{
	return WaitTutorial_Unblocked([] { return !IsMessageOpen() && !IsBusy(); });
}
