/*
 * Leads a player through the game's guided lessons and checks that the guides point at their
 * targets, that gifts come exactly once, and that defeats, restarts and refused requests leave
 * nobody stuck. A test names a step or a condition, FollowTutorial or FollowTutorialTo taps its
 * way there, and the test then inspects or disturbs what is on screen. Tests that hand in an
 * account call SwitchOn themselves, while a player without one begins with the first tutorial. The
 * runner, the battle and the windows are reached through singletons, so a test can set a state
 * directly instead of playing up to it.
 */
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/widget/Label.h"
#include "engine/widget/UIEvents.h"
#include "game/base/Application.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/ProductMessages.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/UnLock.h"
#include "game/screens/CommonUIManager.h"
#include "game/services/AnalyticsManager.h"
#include "game/state/ProgressData.h"
#include "game/state/TowerData.h"
#include "game/ui/battle/hud/HudParts.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/lobby/banner/UIBannerPopup.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/story/StoryPopups.h"
#include "game/ui/story/UIStoryPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "game/ui/tutorial/Tutorial.h"
#include "game/ui/tutorial/TutorialRunner.h"
#include "tests/support/game/Inspection.h"
#include "tests/support/game/OnlineSetup.h"
#include "tests/support/game/Rivals.h"
#include "tests/support/game/Sight.h"
#include "tests/support/game/TutorialWalk.h"
#include "tests/support/server/ScriptedServer.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

using enum eTutorialStep;

// These are the amounts that a new account holds and gains, used for exact sums: 2 starting units
// and 10 from the first summon make 12.
static constexpr size_t kStarterUnits = 2, kSummonedUnits = 10;
static constexpr int kFirstLesson = 101001, kGin = 21;
static constexpr int64_t kStarterCash = 1500;

static const TutorialRow& RowOf(eTutorialStep step) { return *GameInfo::Instance().GameClientTable->FindTutorial(step); }
static eScreen TopScreen() { return FManager::Instance().GetLastActiveUI()->Screen(); }
static bool IsIdle() { return !TutorialRunner::Instance().IsPlaying(); }
// Without this flag PlayTutorial refuses to start a lesson. It is set after the player exists, and
// again after a restart where further lessons are expected.
static void SwitchOn() { Application::Instance().ConfigData.TutorialFlag = true; }

// Compares exact values and not minimums, so a gift that was lost shows as well as one that was
// given twice. Experience must be that of a single victory in the first lesson, and the gems those
// of the start plus one first-victory prize.
static void ExpectEveryGiftOnce(const GameInfo& info)
{
	const StageRow& lesson = *info.GameTable->FindStage(kFirstLesson);
	const int prize = info.GameTable->FindRandom(lesson.FirstDropID)->ProductValue; // in gems
	EXPECT_TRUE(info.StageClearList.Look(kFirstLesson));
	EXPECT_EQ(info.UserData.Exp, lesson.UserExp);
	EXPECT_EQ(GetHaveCount(info, eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::CASH)), kStarterCash + prize);
	EXPECT_EQ(info.UnitList.size(), kStarterUnits + kSummonedUnits);
}

/// The hole has found its target, the text leaves it and the guide's face free, and neither the back key nor a tap beside it does
/// anything.
static void CheckGuide(Player& player, eTutorialStep step, const std::string& shape)
{
	SCOPED_TRACE(EnumText(step) + " at " + shape);
	player.TakePicture("tutorial/" + shape + "/" + std::to_string(static_cast<int>(step)));
	// A square bracket in the shown text would be a placeholder that was not replaced by a name.
	EXPECT_EQ(player.Read("TutorialUnit/kDescLabel").find('['), std::string::npos);
	const Object* hole = player.Find("TutorialUnit/kTouchEffect");
	// Steps whose mask goes beyond a plain background must have a hole, and the others must have
	// none. The assertion leaves just this function when it fails, and the walk goes on to the
	// next step.
	ASSERT_EQ(hole != nullptr, RowOf(step).Mask > eTutorialMaskType::BG);

	UIEvents& events = player.GetWorld().Get<UIEvents>();
	// The box is measured in screen pixels, as are the face and the target below, so the three can
	// be compared whatever the shape of the screen.
	const Rect box = events.PixelsOf(*player.Find("TutorialUnit/kMessageBoxObj")->Find<Widget>());
	if (const Object* guide = player.Find("TutorialUnit/kCharObj"))
	{
		const Object* head = guide->FindBelow("Bip001 Head");
		ASSERT_NE(head, nullptr);
		// The guide is a model in space, so the position of her head is projected by the camera
		// that draws her layer.
		const Vec3 face = Camera::FindForLayer(player.GetWorld(), guide->Layer())->WorldToScreen(head->Position());
		EXPECT_FALSE(box.Contains(Vec2(face))) << "the text covers the guide's face";
	}

	const eScreen top = TopScreen();
	player.PressBack();
	if (hole != nullptr)
	{
		EXPECT_FALSE(box.Contains(events.PixelsOf(*hole->Find<Widget>()).Center())) << "the text covers the target";
		// Where the step asks for a tap on the target, a tap in the corner must change nothing.
		// Other kinds of steps are left alone here, because a tap elsewhere might count as their
		// answer and move the tutorial on.
		if (RowOf(step).TouchType == eTutorialTouchType::Mask_Click)
			player.TapAt({ 0.04f, 0.94f }); // where pages have their way back
	}
	EXPECT_EQ(ShownTutorialStep(player), step);
	EXPECT_EQ(TopScreen(), top);
}

struct ScreenShape
{
	const char* name;
	int width, height;
};

// Runs the tests below once for each screen shape. The device has to be passed when the player is
// created, since the layout depends on its size.
class Shapes : public testing::TestWithParam<ScreenShape>
{
protected:
	static Device GetDevice()
	{
		Device device;
		device.screenWidth = GetParam().width;
		device.screenHeight = GetParam().height;
		return device;
	}
};

// The name of a shape becomes part of the test's name and also the folder of its pictures, so the
// runs don't overwrite each other's.
INSTANTIATE_TEST_SUITE_P(Tutorial, Shapes,
	testing::Values(ScreenShape{ "16x9", 1280, 720 }, ScreenShape{ "4x3", 1024, 768 }, ScreenShape{ "21x9", 1680, 720 }),
	[](const auto& shape) { return shape.param.name; });

// The steps seen are compared with those of the table that wait for a touch, in the same order, so
// a step that is skipped, repeated or out of turn fails. Each event whose key starts with
// TUTORIAL_ must also have been reported exactly once.
TEST_P(Shapes, ANewcomerIsLedToTheFreeLobby)
{
	Player player({ .device = GetDevice() });
	player.Await(AnalyticsManager::Instance().Initialize()); // offline, nobody else does
	std::vector<eTutorialStep> seen;
	PlayFirstTutorial(player, [&](eTutorialStep step) {
		seen.push_back(step);
		CheckGuide(player, step, GetParam().name);
	});

	const GameInfo& info = player.Info();
	std::vector<eTutorialStep> guides;
	for (const TutorialRow& row : info.GameClientTable->Tutorials)
		if (row.ID < FirstTutorial_End && row.TouchType != eTutorialTouchType::None)
			guides.push_back(row.ID);
	EXPECT_EQ(seen, guides);
	ExpectEveryGiftOnce(info);
	EXPECT_NE(LobbyUIManager::Instance()->GetFirstModel(), nullptr);
	for (const AnalyticsIdxRow& event : info.GameClientTable->AnalyticsIdxs)
	{
		if (std::string_view(event.Key).starts_with("TUTORIAL_"))
		{
			EXPECT_EQ(std::ranges::count(info.FCMAnalysticIndexList, event.Index), 1) << std::string_view(event.Key);
		}
	}
	player.Wait(5);
	EXPECT_EQ(TopScreen(), eScreen::MainPopup) << "nothing comes between the player and where the guide has sent him";
}

TEST_P(Shapes, ContentsIntroduceThemselves)
{
	// Pairs the content that is announced with the screen or button on which its lesson ends. The
	// two are equal where the lesson stays on the screen it has opened.
	static constexpr std::pair<const char*, const char*> kContentAndEnd[] = { { "DungeonChapterPopup", "DungeonStageListPopup" },
		{ "ForgePopup", "ForgePopup" }, { "DispositionDungeonPopup", "DispositionStageListPopup" },
		{ "AttributeLevelUpPopup", "AttributeLevelUpPopup" }, { "SchoolPopup", "SchoolPopup" }, { "ArenaPopup", "kArenaSaveBtn" },
		{ "DispositionLevelUpPopup", "DispositionLevelUpDetailPopup" }, { "TowerPopup", "TowerPopup" },
		{ "WeaponForgePopup", "WeaponForgePopup" }, { "TacticsAnalysisPopup", "BattleDetailPopup" },
		{ "ChallengeContentsOpen", "CampaignStageListPopup" } };
	Player player({ .account = Account::Seasoned(), .scene = "Lobby", .device = GetDevice() });
	SwitchOn();
	GameInfo& info = player.Info();
	OpenTowerSeason(info, 0);
	// Follows one lesson until it is over, checks that it has reached its last step and returns to
	// the lobby, so that the next one starts from the same place.
	const auto follow = [&](const char* end) {
		// Before a lesson starts the runner is idle too. Without this flag the walk would end at
		// once and the lesson would pass unseen.
		bool hasBegun = false;
		const auto check = [&](eTutorialStep step) {
			hasBegun = true;
			CheckGuide(player, step, GetParam().name);
		};
		const auto isOver = [&] {
			hasBegun |= player.Sees(end); // there the arena and the tower need no finger
			// One guide may follow directly on another, so idleness is asked for again after the
			// screen has settled.
			if (hasBegun && IsIdle())
				player.Settle(); // the arena's own guide takes over
			return hasBegun && IsIdle();
		};
		FollowTutorial(player, isOver, check);
		player.Settle();
		// The last step of a lesson names FirstTutorial_End as its next. Any other value means
		// that the lesson stopped halfway, even if the right screen happens to be open.
		EXPECT_EQ(RowOf(TutorialRunner::Instance().Step()).NextID, FirstTutorial_End) << "it broke off before " << end;
		EXPECT_TRUE(player.Sees(end)) << end;
		FManager::Instance().HideAll(eScreen::MainPopup);
		player.Settle();
	};
	for (const auto& [content, end] : kContentAndEnd)
	{
		SCOPED_TRACE(content);
		info.ContentsOpenList = { info.GameClientTable->FindContentOpenCond(content) };
		player.Screen<UIMainPopup>()->CheckLobbyEntry(false);
		follow(end);
	}

	OpenTowerSeason(info, 0);
	// Empties the end times of the player's arena and tower, so both screens meet him as if for a
	// new season, and their guides have to work in that state too.
	info.ArenaInfoData->UserEndTime = info.TowerData->UserEndTime = {};
	player.Tap("ArenaBtn");
	follow("kArenaSaveBtn");
	info.ContentsOpenList = { info.GameClientTable->FindContentOpenCond("TowerPopup") };
	player.Screen<UIMainPopup>()->CheckLobbyEntry(false);
	follow("TowerPopup");
	EXPECT_EQ(TutorialRunner::Instance().Step(), Contents_51201) << "the tower's own greeting";
}

// Goes through the same step three times with a tap in a different place, and counts the cores
// before each. A core may be made by the aimed tap alone, though the lesson ends in each case.
TEST(Tutorial, TheWorkshopsLessonMakesACoreOnlyForATapOnItsButton)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	SwitchOn();
	GameInfo& info = player.Info();
	enum
	{
		Beside,
		OnTheWords, // which lie over other buttons
		Aimed
	};
	for (const int where : { Beside, OnTheWords, Aimed })
	{
		const bool isAimed = where == Aimed;
		const size_t cores = info.ArtifactList.size();
		info.ContentsOpenList = { info.GameClientTable->FindContentOpenCond("ForgePopup") };
		player.Screen<UIMainPopup>()->CheckLobbyEntry(false);
		FollowTutorialTo(player, Contents_50403);
		player.Wait(1);
		const Widget& target = *player.Find(isAimed ? "ForgePopup/CreateBtn" : "TutorialUnit/kMessageBoxObj")->Find<Widget>();
		const Vec2 place = player.GetWorld().Get<UIEvents>().PixelsOf(target).Center();
		// TapAt takes shares of the screen from 0 to 1, so the pixel position is divided by the
		// screen's size.
		player.TapAt(where == Beside ? Vec2(0.5f, 0.9f) : place / player.GetWorld().Get<Renderer>().ScreenSize());
		player.WaitUntil(IsIdle, "the end of the lesson");
		player.Wait(5);
		// A tap on the words must not reach a button underneath them, which could lead away from
		// the workshop.
		EXPECT_TRUE(where != OnTheWords || TopScreen() == eScreen::ForgePopup) << EnumText(TopScreen());
		EXPECT_EQ(info.ArtifactList.size() > cores, isAimed);
		FManager::Instance().HideAll(eScreen::MainPopup);
		player.Settle();
	}
}

// Four new contents are announced in one window. Closing it starts nothing, and the lessons stay
// owed across a restart until the player opens the screens himself.
TEST(Tutorial, WhoeverClosesTheNewsStaysThereAndHasTheLessonAtHisFirstVisit)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	SwitchOn();
	for (const char* content : { "DungeonChapterPopup", "WeaponForgePopup", "ForgePopup", "ChallengeContentsOpen" })
		player.Info().ContentsOpenList.push_back(player.Info().GameClientTable->FindContentOpenCond(content));
	player.Screen<UIMainPopup>()->CheckLobbyEntry(false);
	player.WaitFor("ContentsOpenPopup");
	player.Settle();
	player.TakePicture("tutorial/news");
	player.Wait(0.5f); // an earlier tap would be meant for what was there before
	player.TapAt({ 0.04f, 0.5f });
	player.WaitUntilGone<UIContentsOpenPopup>();
	player.Wait(2);
	EXPECT_EQ(TopScreen(), eScreen::MainPopup) << "one window names them all, and leads nowhere by itself";
	EXPECT_TRUE(IsIdle());

	player.Restart();
	player.OpenScene("Lobby");
	SwitchOn();
	// Opens a screen, notes whether a lesson started there, plays it to its end and goes back to
	// the lobby. If no lesson runs, FollowTutorial has nothing to do and the answer is false.
	const auto visit = [&](eScreen screen) {
		LobbyUIManager::Instance()->DirectMoveUI(screen);
		player.WaitUntil([screen] { return TopScreen() == screen; }, EnumName(screen));
		player.Wait(1);
		const bool hasLesson = !IsIdle();
		FollowTutorial(player, IsIdle);
		player.Settle();
		FManager::Instance().HideAll(eScreen::MainPopup);
		player.Settle();
		return hasLesson;
	};
	// The whole round is made twice: each of the three screens gives its lesson at the first visit
	// and stays silent at the second.
	for (const bool isFirst : { true, false })
		for (const eScreen screen : { eScreen::ForgePopup, eScreen::WeaponForgePopup, eScreen::DungeonChapterPopup })
			EXPECT_EQ(visit(screen), isFirst) << EnumName(screen);
	EXPECT_FALSE(visit(eScreen::AttributeLevelUpPopup)) << "he has known it for long";
	player.Info().LastCampaignStageTableID = kFirstLesson; // of a chapter that is done
	EXPECT_FALSE(visit(eScreen::CampaignStageListPopup)) << "only the challenges are new there";
	// The challenges share a screen with the campaign, so opening it is not enough. Their lesson
	// has to begin with the tab.
	LobbyUIManager::Instance()->DirectMoveUI(eScreen::CampaignStageListPopup);
	player.Tap("ChallengeTab");
	FollowTutorialTo(player, Contents_50103);
}

TEST(Tutorial, WhatARankUpOpensWaitsUntilThePlayerComesHome)
{
	// Places the account just below the next rank, so one victory is enough to gain it and to open
	// new content.
	const auto almostThird = [](GameInfo& info) { info.UserData.Exp = 100; };
	Player player({ .account = Account().Level(2).Unit(7, 40).With(almostThird), .scene = "Lobby" });
	SwitchOn();
	player.Tap("BattleBtn");
	player.TapText(Text("QUEST_CAMPAIGN"));
	for (const char* button : { "kStageFList/0/StartBtn", "kAutoSetBtn", "kStageStartBtn" })
		player.Tap(button);
	// The battle is fought by the strong unit of level 40 itself. What the new rank has opened
	// must not cover the result, whose button for the next lesson stays free until the player goes
	// home.
	FollowTutorial(player, [&] { return player.CanTap("BattleResultPopup/kNextBtn"); });
	EXPECT_TRUE(IsIdle()) << "nobody stands between the player and the next lesson";
	player.Tap("BattleResultPopup/LobbyBtn");
	int taps = 0;
	FollowTutorial(
		player, [&] { return player.Sees("DungeonStageListPopup"); }, [&](eTutorialStep) { taps++; });
	// At home a single tap on a guide has to be enough to reach the new content.
	EXPECT_EQ(taps, 1);
}

TEST(Tutorial, AStorysWindowsCloseByATapBesideAsAlways)
{
	Player player;
	FollowTutorial(player, [&] { return player.Screen<UIStoryPopup>() != nullptr; });
	// Taps the story forward until the help button is there. The limit of 20 turns a story without
	// one into a failure at the next tap instead of an endless loop.
	for (int tap = 0; tap < 20 && !player.CanTap("kHelpBtn"); tap++)
		player.TapAt({ 0.5f, 0.3f });
	player.Tap("kHelpBtn");
	player.WaitFor("StoryWordPopup");
	player.Wait(1);
	player.TapAt({ 0.03f, 0.5f });
	player.WaitUntilGone<UIStoryWordPopup>();
}

// While the guide to the controls is open no unit may have its turn, even after three seconds. The
// battle has to begin once the guide is answered, which reaching Battle_12003 confirms.
TEST(Tutorial, TheSecondBattleWaitsBehindTheHudGuide)
{
	Player player({ .account = Account().With([](GameInfo& info) { info.UserData.TutorialStep = Lobby_11001; }) });
	SwitchOn();
	player.OpenScene("Lobby");
	FollowTutorial(player, [&] { return player.Sees("DravixPlayGuidePopup"); });
	player.Wait(3);
	player.TakePicture("tutorial/hud-guide");
	EXPECT_FALSE(player.Sees("kSwitchesObj")) << "explains buttons that this battle hasn't got";
	EXPECT_EQ(BattleManager::Instance().CurrentUnit(), nullptr);
	FollowTutorialTo(player, Battle_12003);
}

// The last guide is shown while the buttons under it stay usable. The tap goes to the real
// position of a lobby button, and its screen has to open as if nobody were speaking.
TEST(Tutorial, ItsLastWordsPointAtAGiftAndHoldNobodyBack)
{
	for (const auto& [button, opened] : { std::pair("MissionBtn", "MissionPopup/kGetBtn"), std::pair("CharBtn", "UnitPopup") })
	{
		Player player;
		FollowTutorialTo(player, Lobby_15007);
		player.Wait(1);
		const Vec2 screen = player.GetWorld().Get<Renderer>().ScreenSize();
		// AimAt gives pixels, which are turned into shares of the screen for TapAt.
		player.TapAt(AimAt(*TargetOf(*player.Find(button))) / screen);
		player.WaitFor(opened);
	}
}

// The guide is placed in the lobby as one of its residents. While she speaks in a lesson the
// resident must be hidden, and afterwards she has to be back.
TEST(Tutorial, TheGuideNeverStandsBesideHerself)
{
	constexpr int kYoru = 54;
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	SwitchOn();
	LobbyUIManager& lobby = *LobbyUIManager::Instance();
	LobbyThemaData thema = lobby.GetCurrentThemaData();
	// Changes a copy of the current arrangement, which takes effect when it is handed back to the
	// lobby.
	thema.PosList.front().TID = kYoru;
	lobby.ChangeLobbyUnit(thema);
	const auto isThere = [&lobby] { return lobby.FindModel(kYoru) && lobby.FindModel(kYoru)->Owner().IsActive(); };
	player.WaitUntil(isThere, "Yoru in the lobby");
	ASSERT_TRUE(PlayTutorial(Lobby_15006));
	player.WaitUntil([&] { return !isThere(); }, "Yoru as the guide alone");
	FollowTutorial(player, IsIdle);
	player.WaitUntil(isThere, "Yoru back at her place");
}

TEST(Tutorial, TheFirstBattleKeepsItsTurnOrder)
{
	Player player;
	for (const eTutorialStep step : { Battle_10004, Battle_10005 })
	{
		FollowTutorialTo(player, step);
		player.Settle();
		// Entry 1 is the unit after the current one in the turn display. Its id is noted now,
		// because the display has moved on by the time the promise is checked.
		const int64_t promised = player.Find("kTurnOrder")->FindAllInTree<UITurnUnit>().at(1)->BattleUnitID();
		FollowTutorialTo(player, step == Battle_10004 ? Battle_10005 : Battle_10007);
		EXPECT_EQ(BattleManager::Instance().CurrentUnit()->BattleUnitID, promised) << "after " << EnumText(step);
	}
}

// Goes through the ending once untouched and once cut short by a tap. Both ways the boss must use
// Skill_3, the pupils must fall in full view, and the next chapter has to follow without a result
// or a message of defeat.
TEST(Tutorial, TheFirstBattleEndsInTheBossSkill)
{
	for (const bool isSkipped : { false, true })
	{
		SCOPED_TRACE(isSkipped);
		Player player;
		FollowTutorialTo(player, Battle_10011);
		player.Wait(5); // the boss waits for the reader
		player.Tap("TutorialUnit/kTouchArea");
		// One step is enough for the boss to take the chosen action, and the checks below look at
		// the turn before it is played out.
		player.Step(); // the boss takes up what was chosen for him
		BattleManager& battle = BattleManager::Instance();
		EXPECT_TRUE(battle.Model().Field().CurrentUnit->IsBoss);
		EXPECT_EQ(battle.Model().CommittedAction(), eBattleAction::Skill_3);
		player.Wait(1.6f); // from now on a tap leads to the blow
		if (isSkipped)
			player.TapAt({ 0.5f, 0.5f });
		const auto isDown = [](const BattleUnit* pupil) { return pupil->GetHP() < 1; };
		player.WaitUntil([&] { return std::ranges::all_of(battle.Units().AllyUnitList(), isDown); }, "the last blow");
		const Object* white = player.Find("kWhiteTex");
		EXPECT_TRUE(!white || white->Find<Widget>()->Alpha() == 0) << "it hides the blow";
		for (int picture = 0; picture < 4; picture++)
		{
			player.TakePicture((isSkipped ? "tutorial/finale-skipped-" : "tutorial/finale-") + std::to_string(picture));
			player.Wait(0.3f);
		}
		bool isLost = false;
		FollowTutorial(player, [&] {
			// The windows could come and go between two checks, so having seen one of them once is
			// remembered to the end of the walk.
			isLost |= player.Sees("BattleResultPopup") || player.Sees("MessagePopup");
			return ShownTutorialStep(player) == Lobby_11001;
		});
		EXPECT_FALSE(isLost) << "he wakes up before the defeat";
	}
}

// Plays the free part of the battle so that the boss comes to his last turn straight from a blow.
// He must wait without a chosen action until the guide is answered, and then use the skill of the
// finale.
TEST(Tutorial, ABossWhoHasJustRecoveredFromABlowLeavesHisLastTurnToTheFinale)
{
	Player player;
	player.patience = 90;
	FollowTutorialTo(player, Battle_10010);
	player.Wait(0.6f);
	player.Tap("TutorialUnit/kTouchArea");
	BattleManager& battle = BattleManager::Instance();
	// A condition that also acts: each time it is asked, it gives the player's waiting unit an
	// order. It checks IsWaitingForChoice first, so no order is given during an animation or the
	// opponent's turn.
	const auto fight = [&] {
		if (battle.IsWaitingForChoice() && battle.CurrentUnit()->IsPlayer())
		{
			BattleUnit& unit = *battle.CurrentUnit();
			const bool isGin = unit.GetFighter().TableId == kGin; // whose skill is the last blow before the boss's turn
			battle.EVENT_QuestAction(isGin ? eBattleAction::Skill_2 : eBattleAction::Skill_1, unit, nullptr);
		}
		return ShownTutorialStep(player) == Battle_10011;
	};
	player.WaitUntil(fight, "the boss's last turn");
	player.Wait(1);
	EXPECT_EQ(battle.Model().CommittedAction(), eBattleAction::NONE);
	player.Tap("TutorialUnit/kTouchArea");
	player.Step();
	EXPECT_EQ(battle.Model().CommittedAction(), eBattleAction::Skill_3);
}

TEST(Tutorial, TheReviewTeamPlaysTheFirstBattleToo)
{
	Player player;
	FollowTutorial(player, [&] { return player.CanTap("TitlePopup/kBtnStart"); });
	// The flag is set on the title screen, before the game is entered. The first battle then has
	// to show eight guides before Lobby_11001, so it isn't left out for this kind of build.
	Application::Instance().IsReview = true;
	int guides = 0;
	FollowTutorial(
		player, [&] { return ShownTutorialStep(player) == Lobby_11001; }, [&](eTutorialStep) { guides++; });
	EXPECT_EQ(guides, 8);
}

// Languages ----------------------------------------------------------------------------------------------------------

static constexpr eLANGUAGE kLanguages[] = { eLANGUAGE::KOR, eLANGUAGE::JPN, eLANGUAGE::ENG, eLANGUAGE::CHS, eLANGUAGE::CHT,
	eLANGUAGE::ESP };

// Shows the rows one after another in the same box instead of playing through the script. A label
// may shrink its print to make a text fit, so the printed size must equal the intended one.
TEST(Tutorial, EveryTextFitsItsBoxInEveryLanguage)
{
	Player player;
	FollowTutorialTo(player, Battle_10001); // only in a battle are the names of pupils and skills filled in
	for (const eLANGUAGE language : kLanguages)
	{
		player.SetLanguage(language);
		for (const TutorialRow& row : player.Info().GameClientTable->Tutorials)
		{
			// Rows without words have no box to measure.
			if (std::string_view(row.Desc).empty())
				continue;
			SCOPED_TRACE(EnumText(row.ID) + " in " + EnumText(language));
			CommonUIManager::Instance().ShowTutorial(row, [] {});
			EXPECT_EQ(Inspect(*player.Find("TutorialUnit/kMessageBoxObj")), kNoFlaws);
			const Label& label = *player.Find("TutorialUnit/kDescLabel")->Find<Label>();
			EXPECT_EQ(label.PrintedFontSize(), label.FontSize());
		}
	}
}

// Checks the result screen, the question before confirming and the message about a refused summon.
// Both questions are answered with no, so the summon stays open and the next language finds the
// same screen.
TEST(Tutorial, TheFirstSummonReadsWellInEveryLanguage)
{
	Player player({ .account = Account().With([](GameInfo& info) { info.UserData.TutorialStep = Lobby_14001; }) });
	SwitchOn();
	player.OpenScene("Lobby");
	FollowTutorialTo(player, Lobby_14003);
	EXPECT_EQ(player.Read("SummonTen/kFreeObj"), Text("ChargeFree"));
	EXPECT_FALSE(player.Sees("SummonTen/kGoodsUnit"));
	FollowTutorial(player, [&] { return player.CanTap("TutorialConfirmBtn"); });
	for (const eLANGUAGE language : kLanguages)
	{
		SCOPED_TRACE(EnumText(language));
		player.SetLanguage(language);
		player.Settle();
		EXPECT_EQ(Inspect(*player.Find("kTutorialObj")), kNoFlaws);
		player.Tap("TutorialConfirmBtn");
		player.Settle();
		EXPECT_EQ(Inspect(*player.Find("MessagePopup")), kNoFlaws);
		player.Tap("MessagePopup/kNoBtn");
		player.Settle();
		// No server refuses anything here, so the message is called up directly with empty
		// answers.
		CommonUIManager::Instance().ShowSystemYesNo(
			Text("NoticeTitle"), Text("Tutorial_GachaRefused"), [] {}, [] {});
		player.Settle();
		EXPECT_EQ(Inspect(*player.Find("SystemMessageUnit")), kNoFlaws);
		player.Tap("SystemMessageUnit/kNoBtn");
	}
}

// After each window that is opened and closed again, the bars with the ways home must still be
// missing and the back key must have no effect. Only then is the summon confirmed, and it must add
// exactly ten units.
TEST(Tutorial, OnlyItsButtonsLeadAwayFromTheFirstSummon)
{
	Player player({ .account = Account().With([](GameInfo& info) { info.UserData.TutorialStep = Lobby_14001; }) });
	SwitchOn();
	player.OpenScene("Lobby");
	const size_t units = player.Info().UnitList.size();
	FollowTutorial(player, [&] { return player.CanTap("TutorialConfirmBtn"); });
	for (const auto& [opened, left] : { std::pair{ "TutorialConfirmBtn", "MessagePopup/kNoBtn" },
			 std::pair{ "kPortalResultTenSlotArr", "UnitInfoPopup/CloseBtn" } })
	{
		player.Tap(opened);
		player.Tap(left);
		player.Settle();
		for (const char* bar : { "BackHomeUnit", "TopBarUnit" })
			EXPECT_FALSE(player.Sees(std::string("PortalSummonResultPopup/") + bar)) << bar << " after " << opened;
		player.PressBack();
		player.Settle();
		EXPECT_EQ(TopScreen(), eScreen::PortalSummonResultPopup) << "the back key after " << opened;
	}
	FollowTutorialTo(player, Lobby_15001);
	EXPECT_EQ(player.Info().UnitList.size(), units + kSummonedUnits);
}

// Nobody gets stuck --------------------------------------------------------------------------------------------------

TEST(Tutorial, GoesOnAfterLostBattles)
{
	Player player;
	for (const eTutorialStep freePlay : { Battle_10010, Battle_12004 })
	{
		// Goes to the steps from which the player fights freely, one in each battle, and loses
		// there. The tutorial has to lead on to Lobby_13001 regardless.
		FollowTutorialTo(player, freePlay);
		player.Wait(0.6f);
		player.Tap("TutorialUnit/kTouchArea");
		BattleManager::Instance().WinLoseCheck(false);
		if (freePlay == Battle_10010)
			player.Tap("MessagePopup/kOkBtn"); // that battle has no result
	}
	FollowTutorialTo(player, Lobby_13001);
}

enum class eQuit
{
	Shown,
	Tapped,
};
using Quits = std::map<eTutorialStep, eQuit>;

// Tells where the tutorial takes up again after a restart at the given step. The pairs are in
// rising order and the first limit above the step decides: Battle_12003 lies below Battle_12006
// and resumes at Lobby_11001. Lobby_13005 resumes at Lobby_13001 if it was just shown, but at
// Lobby_14001 once it was tapped, because its own limit is then no longer above it.
static eTutorialStep ResumeOf(eTutorialStep step, eQuit quit)
{
	const bool isTapped = quit == eQuit::Tapped;
	const std::pair<eTutorialStep, eTutorialStep> firstPastAndResume[] = { { Battle_10011, Battle_10001 },
		{ Battle_12006, Lobby_11001 }, { isTapped ? Lobby_13005 : Lobby_13006, Lobby_13001 },
		{ isTapped ? Lobby_14004 : Lobby_14005, Lobby_14001 } };
	for (const auto& [firstPast, resume] : firstPastAndResume)
		if (step < firstPast)
			return resume;
	return Lobby_15001;
}

/// Plays the whole tutorial, and quits once at each of these guides, and at the last.
static void PlayWithRestarts(Player& player, const Quits& quits)
{
	// A map is sorted by step, so the quits come in the order of the script and one walk can reach
	// them all.
	for (const auto& [step, quit] : quits)
	{
		FollowTutorialTo(player, step);
		if (quit == eQuit::Tapped)
		{
			// A guide doesn't take a tap in its first moments, so a tap without this pause might
			// be lost and the quit would count as Shown.
			player.Wait(0.6f);
			player.Tap("TutorialUnit/kTouchArea");
		}
		player.Restart();
		FollowTutorial(player, [&] { return ShownTutorialStep(player).has_value(); });
		ASSERT_EQ(ShownTutorialStep(player), ResumeOf(step, quit)) << "after " << EnumText(step);
	}
	FollowTutorialTo(player, Lobby_15007);
	// After the last guide the tutorial counts as done. The restart must lead from the title to
	// the lobby without another guide, and the gifts are counted after the whole series of
	// restarts.
	player.Restart();
	player.Tap("kBtnStart");
	player.WaitFor("MainPopup");
	ExpectEveryGiftOnce(player.Info());
}

TEST(Tutorial, RestartsLoseNothingAndGiveNothingTwice)
{
	using enum eQuit;
	Player player;
	// Picks steps on both sides of the limits in ResumeOf. Battle_12007 for one is past the second
	// battle's limit, so it must resume at Lobby_13001 and not fight the battle again.
	PlayWithRestarts(player,
		{ { Battle_10003, Tapped }, { Battle_10011, Shown }, { Battle_12003, Shown }, { Battle_12007, Shown },
			{ Lobby_13004, Tapped }, { Lobby_13005, Tapped }, { Lobby_14003, Tapped }, { Lobby_14005, Shown },
			{ Lobby_15004, Tapped } });
}

/// Some eighty restarts take minutes: run it with --gtest_also_run_disabled_tests after a change to the script.
class EveryStep : public testing::TestWithParam<eQuit>
{
};

INSTANTIATE_TEST_SUITE_P(Tutorial, EveryStep, testing::Values(eQuit::Shown, eQuit::Tapped));

TEST_P(EveryStep, DISABLED_SurvivesARestart)
{
	Player player;
	FollowTutorialTo(player, Battle_10001);
	// A restart passes over the last step of a chapter whose prize is won, so the two runs share those steps.
	const std::set<eTutorialStep> spared =
		GetParam() == eQuit::Shown ? std::set{ Battle_12007 } : std::set{ Battle_12006, Lobby_13007, Lobby_14005 };
	Quits quits;
	// Takes the steps that wait for a touch and leaves out the spared ones. Lobby_15007 stays
	// outside both limits, since PlayWithRestarts quits there at its end anyway.
	for (const TutorialRow& row : player.Info().GameClientTable->Tutorials)
		if (row.ID < (GetParam() == eQuit::Shown ? Lobby_15007 : Lobby_15006) && row.TouchType != eTutorialTouchType::None &&
			!spared.contains(row.ID))
			quits[row.ID] = GetParam();
	PlayWithRestarts(player, quits);
}

// The listed screens don't open, so the guides for them have no target. The tutorial must still
// get through, give its summon and be saved as finished, which is read after the restart.
TEST(Tutorial, GoesOnWithoutScreensThatNeverOpen)
{
	const auto atLobby = [](GameInfo& info) { info.UserData.TutorialStep = Lobby_11001; };
	Player player({ .account = Account().With(atLobby) });
	SwitchOn();
	Application::Instance().IgnoreUIList = { "UICampaignStageListPopup", "UIUnitLevelUpResultPopup", "UIPortalPopup",
		"UILobbyEditPopup", "UIBattleModePopup" };
	player.OpenScene("Lobby");
	PlayFirstTutorial(player);
	EXPECT_EQ(player.Info().UnitList.size(), kStarterUnits + kSummonedUnits);

	player.Restart();
	EXPECT_EQ(player.Info().UserData.TutorialStep, FirstTutorial_End);
}

// The account is new and the content is locked, yet its lesson can be started. When it breaks off,
// the back button must react, which it couldn't under a cover left by the guide.
TEST(Tutorial, AContentThatStaysLockedLeavesNoBlock)
{
	Player player({ .account = Account(), .scene = "Lobby" });
	SwitchOn();
	ASSERT_TRUE(PlayTutorial(Contents_50001));
	FollowTutorial(player, IsIdle);
	player.Tap("BattleModePopup/BackBtn");
	player.WaitFor<UIMainPopup>();
}

// The first refusal comes from the missing switch and the second from the unfinished first
// tutorial, which holds back the other lessons. The two causes are tested in this order, because
// the switch would hide the second one.
TEST(Tutorial, ContentsWaitUntilTheFirstTutorialIsOver)
{
	Player player({ .account = Account().With([](GameInfo& info) { info.UserData.TutorialStep = Lobby_13001; }) });
	EXPECT_FALSE(PlayTutorial(Lobby_13001)) << "switched off";
	SwitchOn();
	EXPECT_FALSE(PlayTutorial(Contents_Open_GoToLobby));
	EXPECT_TRUE(IsTutorial(player.Info()));
}

/// Stands in the lobby of a server that refuses one request, at a step of the tutorial.
struct RefusedPlayer : Player
{
	RefusedPlayer(ScriptedServer& server, eTutorialStep step) : Player(OnlineSetup(server))
	{
		// The error must be allowed before it occurs. The number is the one with which both tests
		// below let the server refuse.
		AllowErrors("110048");
		SignInToLobby(*this);
		Settle();
		SwitchOn();
		// The step is written after the sign-in, so that it replaces what the server has sent.
		// Going back to the main screen afterwards lets the tutorial begin from there.
		Info().UserData.TutorialStep = step;
		FManager::Instance().HideAll(eScreen::MainPopup);
	}

	/// Reads the request queue's own messages, up to this one.
	void ReadUpTo(std::string text)
	{
		// Looks for the text first and closes other messages only while it is missing, so the
		// message asked for stays open for the caller.
		const auto isThere = [&] {
			if (SeesText(text))
				return true;
			for (const char* button : { "MessagePopup/kOkBtn", "ErrorMessagePopup/CloseBtn", "SystemMessageUnit/kOkBtn" })
				if (CanTap(button) && !ReadAll(*Find(button)).empty()) // else it is still fading in, and has not been read
					Tap(button);
			return false;
		};
		WaitUntil(isThere, text);
	}
};

// Waits until the server has received the step and refused it. Confirming the message has to end
// at the title with the runner idle, so that no guide is left lying over it.
TEST(Tutorial, AStepThatTheServerRefusesLeadsToTheTitle)
{
	ScriptedServer server;
	server.Refuse(GlobalC2S::ReqSetTutorialVal, 110048);
	RefusedPlayer player(server, Lobby_15001);
	FollowTutorial(player, [&] { return server.CountOf(GlobalC2S::ReqSetTutorialVal) > 0; });
	player.ReadUpTo(Text("Msg_Network_Unstable"));
	player.Tap("SystemMessageUnit/kOkBtn");
	player.WaitUntil([&] { return player.CanTap("TitlePopup/kBtnStart"); }, "the title");
	EXPECT_TRUE(IsIdle());
}

TEST(Tutorial, ARefusedSummonMayBeTriedAgainOrLeft)
{
	ScriptedServer server;
	server.Refuse(ProductC2S::ReqStorePurchase, 110048);
	RefusedPlayer player(server, Lobby_14001);
	FollowTutorial(player, [&] { return server.CountOf(ProductC2S::ReqStorePurchase) > 0; });
	// The order matters: yes sends the request a second time, which is refused as well and brings
	// the question back, and no gives up. That makes two requests, and the tutorial must then go
	// on to Lobby_14005 without the units.
	for (const char* answer : { "SystemMessageUnit/kYesBtn", "SystemMessageUnit/kNoBtn" })
	{
		player.ReadUpTo(Text("Tutorial_GachaRefused"));
		player.Tap(answer);
		player.Wait(1);
	}
	EXPECT_EQ(server.CountOf(ProductC2S::ReqStorePurchase), 2);
	FollowTutorialTo(player, Lobby_14005);
}
