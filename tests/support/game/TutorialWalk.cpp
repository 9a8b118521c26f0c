/*
 * Walks the tutorial by polling: each round waits until the goal is reached, a guide is waiting or
 * the top screen has a known button, then makes one tap and asks again. A guide goes before the
 * button table, and both count as absent while the common UI is blocked. The two narrower walks at
 * the end only hand a different goal to the same loop.
 */
#include "tests/support/game/TutorialWalk.h"

#include "engine/render/Renderer.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/UITutorialUnit.h"
#include "game/ui/tutorial/TutorialRunner.h"
#include "tests/support/game/Sight.h"

static constexpr float kSecondsToRead = 0.55f;
// Turns an endless round into a failed test: after 300 taps without reaching the goal the next
// move fails.
static constexpr int kMostMoves = 300;
static constexpr float kPatience = 90; // enemies' turns and a victory pass without a tap

using enum eScreen;

/// By the screen on top.
static constexpr std::pair<eScreen, const char*> kObviousButtons[] = {
	{ LanguageSelectPopup, "LanguageSelectPopup/ApplyBtn" },
	{ LawPopup, "LawPopup/OkBtn" },
	{ TitlePopup, "TitlePopup/kBtnStart" },
	{ MessagePopup, "MessagePopup/kYesBtn" },
	{ StoryPopup, "StoryPopup/SkipBtn" },
	{ StorySkipPopup, "StorySkipPopup/ConfirmBtn" },
	{ DravixPlayGuidePopup, "DravixPlayGuidePopup/CloseBtn" },
	{ DravixPlayPopup, "kActionBtnRoot/kActionBtnUnitList" },
	{ UserRankUpPopup, "UserRankUpPopup/CloseBtn" },
	{ GuideStageFailedPopup, "GuideStageFailedPopup/OkBtn" },
	{ LobbyEditPopup, "LobbyEditPopup/Shelf/CloseBtn" },
	{ DailyLoginBonusPopup, "DailyLoginBonusPopup/CloseBtn" },
	{ WebViewPopup, "WebViewPopup/CloseBtn" },
	{ BannerPopup, "BannerPopup/CloseBtn" },
	{ UnitLevelUpResultPopup, "UnitLevelUpResultPopup/Shade" },
	{ PortalPopup, "DirectorCommonUnit/kSkipBtn" },
	{ PortalPopup, "DirectorCommonUnit/kTapToNextBtn" },
	{ PortalPopup, "PortalEffectUnit/kTouchBGBtn" },
	{ PortalSummonResultPopup, "TutorialConfirmBtn" },
	{ ContentsOpenPopup, "ContentsOpenPopup/kLookBtn" },
};

std::optional<eTutorialStep> ShownTutorialStep(Player& player)
{
	const bool isShown = player.GetWorld().FindFirst<UITutorialUnit>() && !CommonUIManager::Instance().IsBlocked();
	return isShown ? std::optional(TutorialRunner::Instance().Step()) : std::nullopt;
}

static const char* FindObviousButton(Player& player)
{
	// Without a manager or an active screen there is no top, so no row matches and the caller
	// keeps waiting.
	const FComponent* top = FManager::Find() ? FManager::Find()->GetLastActiveUI() : nullptr;
	// The first row that can be tapped wins, so the order counts where a screen has several: on
	// PortalPopup the skip button is tried before the other two.
	for (const auto& [screen, path] : kObviousButtons)
		if (top && top->Screen() == screen && !CommonUIManager::Instance().IsBlocked() && player.CanTap(path))
			return path;
	return nullptr;
}

/// At once: a button that closes by itself may be gone if he waited for it to stand still.
static void TapNow(Player& player, std::string_view path)
{
	// Taps the first match within reach, at a position given as a fraction of the screen. If none
	// is in reach nothing happens, and the next move looks again.
	for (Object* object : FindObjects(player.GetWorld(), path))
		if (WhyOutOfReach(*object).empty())
			return player.TapAt(AimAt(*TargetOf(*object)) / player.GetWorld().Get<Renderer>().ScreenSize());
}

void FollowTutorial(
	Player& player, const std::function<bool()>& isDone, const std::function<void(eTutorialStep)>& onGuide, Player::Line line)
{
	// The longer patience holds only for this walk; the old value is put back at the end.
	const float patience = std::exchange(player.patience, kPatience);
	const auto hasMove = [&] { return isDone() || ShownTutorialStep(player) || FindObviousButton(player); };
	// The wait comes before the goal is asked, so a goal that is already met ends the walk without
	// a tap.
	for (int move = 0; player.WaitUntil(hasMove, "the tutorial to point somewhere", line), !isDone(); move++)
	{
		if (move == kMostMoves)
			player.Fail("The tutorial goes round in circles.", line);
		if (const std::optional<eTutorialStep> step = ShownTutorialStep(player))
		{
			player.Wait(kSecondsToRead);
			if (onGuide)
				onGuide(*step);
			player.Tap("TutorialUnit/kTouchArea", line);
		}
		else
		{
			// hasMove found this button and no frame has passed since, so the path is still there.
			TapNow(player, FindObviousButton(player));
			player.Wait(0.3f);
		}
	}
	player.patience = patience;
}

void FollowTutorialTo(Player& player, eTutorialStep step, Player::Line line)
{
	// An empty optional equals no step, so a guide that is blocked or not yet shown does not end
	// the walk.
	FollowTutorial(
		player, [&] { return ShownTutorialStep(player) == step; }, {}, line);
}

void PlayFirstTutorial(Player& player, const std::function<void(eTutorialStep)>& onGuide, Player::Line line)
{
	const auto isOver = [&] {
		// Both are needed: the saved step may have reached the end while the runner is still
		// playing.
		return player.Info().UserData.TutorialStep >= eTutorialStep::FirstTutorial_End && !TutorialRunner::Instance().IsPlaying();
	};
	FollowTutorial(player, isOver, onGuide, line);
}
