// The whole campaign by taps, with what the game gives a new account and nothing else.
#include "Monkey.h"

#include "engine/asset/Assets.h"
#include "engine/render/Renderer.h"
#include "game/base/Application.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/StageProgress.h"
#include "game/screens/FList.h"
#include "game/state/MailData.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/tutorial/TutorialRunner.h"
#include "tests/support/game/Sight.h"
#include "tests/support/game/TutorialWalk.h"
#include "tests/support/model/StrongestTeam.h"

static constexpr int kLastLesson = 103006; // later chapters are for teams that have been raised for some evenings
static constexpr std::string_view kLobby = "MainPopup/BattleBtn", kResult = "BattleResultPopup/StatisticsBtn";

/// What an impatient player taps whenever he can, by the screen on top.
static constexpr std::pair<eScreen, const char*> kWaysOn[] = {
	{ eScreen::StoryPopup, "StoryPopup/SkipBtn" },
	{ eScreen::StorySkipPopup, "StorySkipPopup/ConfirmBtn" },
	{ eScreen::MessagePopup, "MessagePopup/kYesBtn" },
	{ eScreen::BattleResultPopup, "BattleResultPopup/kBlockBtn" },
	{ eScreen::UserRankUpPopup, "UserRankUpPopup/CloseBtn" },
	{ eScreen::GuideStageFailedPopup, "GuideStageFailedPopup/OkBtn" },
	{ eScreen::UnitLevelUpResultPopup, "UnitLevelUpResultPopup/Shade" },
	{ eScreen::ContentsOpenPopup, "ContentsOpenPopup/kLaterBtn" },
	{ eScreen::MailPopup, "DirectorCommonUnit/kSkipBtn" },
	{ eScreen::PortalPopup, "DirectorCommonUnit/kSkipBtn" },
};

namespace
{

/// Reads the account where a person would read the screen, but changes it only by taps.
class Coach : public Player
{
public:
	using Player::Player;

	void TakeMail()
	{
		if (Info().MailList.empty())
			return;
		Tap("kMailBtn");
		Tap("kGetAllBtn");
		GetTo({ "RewardGetPopup" });
		GoHome();
	}

	void SummonTen()
	{
		Tap("PortalBtn");
		Tap("SummonTen/kPortalButtonUnit");
		GetTo({ "PortalSummonResultPopup/kCloseBtn" });
		GoHome();
	}

	/// Feeds the team with whatever the auto-fill picks.
	void Train()
	{
		Tap("CharBtn");
		Tap("UpgradeTab");
		Wait(0.3f);
		if (!Info().IsAutoSelectMaterialItem)
			Tap("kAutoSelectItemToggle");
		for (const UnitRef& unit : Team())
		{
			Tap(RowOf("UnitPopup/kUnitFList", unit));
			// They are disabled at the highest level, and without materials.
			for (const char* button : { "kAutoFillBtn", "kIncreaseBtn", "HideMaterialBtn" })
			{
				GetTo({ "UnitPopup/UpgradeTab" });
				if (CanTap(button))
					Tap(button);
			}
		}
		GoHome();
	}

	/// From the lobby, with his best pupils. A replay counts three times.
	void Begin(const StageRow& stage)
	{
		Tap(kLobby);
		TapText(Text("QUEST_CAMPAIGN"));
		ChooseChapter(stage.Chapter);
		Tap(*Row("kStageFList", stage.Section - 1).FindChild("StartBtn"));
		StartWithTheBest();
	}

	void StartWithTheBest()
	{
		GetTo({ "BattleDetailPopup/kSelectClearBtn" });
		Tap("kSelectClearBtn");
		for (const UnitRef& unit : Team())
			Tap(RowOf("BattleDetailPopup/kUnitFList", unit));
		while (CanTap("kMultiplePlusBtn"))
			Tap("kMultiplePlusBtn");
		Tap("kStageStartBtn");
	}

	/// Ends on the result's buttons, or in the lobby if the game has led him there to show something new.
	void Fight()
	{
		GetTo({ "DravixPlayPopup/kAutoBtn" });
		if (BattleManager::Instance().AutoType() != eBattleAutoType::FULL)
			ChooseBattleOptions();
		HurryUntil([] { return BattleManager::Instance().IsGameEnded(); }, "the battle's end");
		GetTo({ kResult, kLobby });
	}

	void GoHome()
	{
		if (CanTap(kResult))
			Tap("BattleResultPopup/LobbyBtn");
		GetTo({ kLobby });
	}

	std::vector<UnitRef> Team() { return FindStrongestTeam(Info(), *Info().GameTable->FindStage(kLastLesson)); }

private:
	/// Skips, closes or follows whatever the game puts in the way, until one of the buttons has been free for a moment.
	void GetTo(std::initializer_list<std::string_view> buttons, Line line = Line::current())
	{
		const bool isHomeward = std::ranges::count(buttons, kLobby) > 0;
		int free = 0;
		const auto isThere = [&] {
			const bool isFree = !TutorialRunner::Instance().IsPlaying() &&
				std::ranges::any_of(buttons, [this](std::string_view button) { return CanTap(button); });
			free = isFree ? free + 1 : 0;
			if (!isFree)
				ClearTheWay(isHomeward);
			return free == 2;
		};
		HurryUntil(isThere, *buttons.begin(), line);
	}

	/// Waits at three frames a second, as the slowest machine would. At thirty the campaign costs minutes under the sanitizers.
	void HurryUntil(const std::function<bool()>& happened, std::string_view what, Line line = Line::current())
	{
		constexpr int kMostFrames = 1500;
		for (int frames = 0; !happened(); frames++)
		{
			if (frames == kMostFrames)
				Fail("Waited in vain for " + std::string(what) + ".", line);
			GetWorld().Get<Assets>().FinishTransfers();
			// Shorter frames during a round's camera path, which long ones would cross in a few steps.
			const BattleManager* battle = BattleManager::Find();
			GetWorld().Step(battle && battle->GetQuestState() == eBattleState::RoundDirection ? 1.0f / 8 : 1.0f / 3);
		}
	}

	void ClearTheWay(bool isHomeward)
	{
		const FComponent* top = FManager::Find() ? FManager::Find()->GetLastActiveUI() : nullptr;
		if (!top || Application::Instance().IsLoadingScene())
			return;
		if (ShownTutorialStep(*this))
			return FollowTutorial(*this, [] { return !TutorialRunner::Instance().IsPlaying(); });
		for (const auto& [screen, button] : kWaysOn)
			if (top->Screen() == screen && CanTap(button)) // at once: Tap would wait for a button that closes by itself
				return TapAt(AimAt(*TargetOf(*Find(button))) / GetWorld().Get<Renderer>().ScreenSize());
		if (isHomeward && !BattleManager::Find() && top->Screen() != eScreen::MainPopup)
			PressBack();
	}

	/// Automatic play, fast and without cut-scenes. The game remembers them for later battles.
	void ChooseBattleOptions()
	{
		WaitUntil([] { return BattleManager::Instance().IsWaitingForChoice(); }, "a pupil's turn");
		Tap("BattleSpeedBtn");
		Tap("CutSceneBtn");
		for (int taps = 0; taps < 2 && BattleManager::Instance().AutoType() != eBattleAutoType::FULL; taps++)
			Tap("kAutoBtn");
	}

	void ChooseChapter(int number)
	{
		const StageChapterRow& chapter = *Info().GameClientTable->FindStageChapter(eBattleType::QUEST_CAMPAIGN, number);
		Settle();
		if (const int shown = std::stoi(Read("CampaignStageListPopup/kEpisodeNumLabel")); shown != chapter.Episode)
		{
			Tap("EpisodeBtn");
			Settle();
			Drag("kEpisodeSlotList", { shown < chapter.Episode ? -400 : 400, 0 });
			Wait(1);
			PressBack();
			Settle();
		}
		if (Read("kChapterTitleLabel") != Text(chapter.Name))
			TapText(Text(chapter.Name));
		Settle();
	}

	Object& RowOf(std::string_view list, const UnitRef& unit)
	{
		for (int index = 0;; index++) // Row fails at the end of the list
			if (Object& row = Row(list, index); row.Find<UICharListSlot>()->Unit == unit)
				return row;
	}
};

} // namespace

TEST(Playthrough, FromTheFirstStartToTheThirdGuardian)
{
	constexpr int kMostDefeats = 4; // more would be a grind
	Coach coach({ .seed = static_cast<uint64_t>(Setting("DRAVIX_SEED", 1)) });
	PlayFirstTutorial(coach);
	coach.GoHome();
	coach.TakeMail();
	coach.SummonTen();
	coach.Train();

	const GameInfo& info = coach.Info();
	int defeats = 0;
	for (const StageRow* stage = GetLastClearFocusStageTable(info, eBattleType::QUEST_CAMPAIGN, -1);
		 stage && stage->ID <= kLastLesson;)
	{
		if (coach.CanTap("kNextBtn"))
			coach.Tap("kNextBtn");
		else
			coach.Begin(*stage);
		coach.Fight();
		ASSERT_EQ(info.BattleOrder.SelectStageTableId, stage->ID);

		const bool isWon = IsStageClear(info, stage);
		ASSERT_LE(defeats += !isWon, kMostDefeats) << "at stage " << stage->ID;
		if (isWon)
			stage = info.GameTable->FindStage(stage->NextStage);
		if (stage && (!isWon || stage->Section == 1))
		{
			coach.Sleep(TimeSpan::FromHours(24));
			coach.GoHome();
			if (!isWon)
			{
				coach.Begin(*info.GameTable->FindStage(stage->LimitStage));
				coach.Fight();
				coach.GoHome();
			}
			coach.TakeMail();
			coach.Train();
		}
	}

	coach.Restart();
	coach.Tap("kBtnStart");
	coach.WaitFor("MainPopup");
	EXPECT_TRUE(IsStageClear(coach.Info(), coach.Info().GameTable->FindStage(kLastLesson)));
	EXPECT_EQ(AccountFaults(coach.Info()), std::vector<std::string>());
}
