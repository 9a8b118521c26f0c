/*
 * Goes from the battle menu through the lists of stages to the team's preparation, mostly by
 * tapping as a player would, and checks what opens, what is refused and what is remembered. A
 * chosen stage or challenge step ends up in the account's fields for the last choice, which the
 * tests read once the preparation is open. Rules that need no screen are called directly with
 * small tables of cases. Dungeons depend on the weekday, so the clock matters: some tests begin
 * late on a Friday and sleep past midnight.
 */
#include "game/rules/AccountOptions.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageNames.h"
#include "game/rules/StageProgress.h"
#include "game/state/AchieveData.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/stages/CampaignPopups.h"
#include "game/ui/stages/DispositionPopups.h"
#include "game/ui/stages/DungeonPopups.h"
#include "game/ui/stages/RoguelitePopups.h"
#include "game/ui/stages/UIBattleModePopup.h"
#include "game/ui/stages/UIDungeonChallengeDetailPopup.h"
#include "game/ui/stages/UITacticsAnalysisPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

using enum eBattleType;

static Account& Clear(Account&& account, std::vector<int> stages)
{
	// The result refers to the account passed in, so it has to be used within the same expression,
	// as the tests do when they build the player. The function given to the account holds its own
	// copy of the list and does not depend on this call's parameter.
	return account.With([stages](GameInfo& info) {
		for (const int id : stages)
			info.StageClearList.Add(StageClearData(info, id, 3));
	});
}

TEST(BattleModes, EveryCardLeadsToItsScreen)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	player.Tap("BattleBtn");
	const std::pair<const char*, eScreen> cards[] = { { "QUEST_CAMPAIGN", eScreen::CampaignStageListPopup },
		{ "QUEST_DUNGEON", eScreen::DungeonChapterPopup }, { "QUEST_DISPOSITION", eScreen::DispositionDungeonPopup },
		{ "QUEST_TACTICS_ANALYSIS", eScreen::TacticsAnalysisPopup }, { "QUEST_ARENA_TOWER", eScreen::TowerPopup } };
	for (const auto& [name, screen] : cards)
	{
		player.TapText(Text(name));
		player.Settle();
		EXPECT_EQ(player.TopScreen(), screen) << name;
		player.PressBack();
		// The menu has to be back before the next card is tapped, or the tap would meet the screen
		// that is closing.
		player.Settle();
	}
	EXPECT_FALSE(player.SeesText(Text("Roguelite_Title"))) << "without a server it would never open";
}

TEST(BattleModes, LockedCardsSayWhy)
{
	Player player({ .account = Account() });
	auto& menu = player.Open<UIBattleModePopup>();
	// Calls the handler itself, so the refusal is tested whatever the locked card does with a tap.
	menu.OnClick_TutorialModeBtn(eBattleModeType::DUNGEON);
	EXPECT_NE(player.Read("MessageToastPopup/kTextLabel").find('3'), std::string::npos);
	EXPECT_FALSE(player.Screen<UIDungeonChapterPopup>());
}

TEST(Campaign, ANewcomerCanOnlyBeginAtTheBeginning)
{
	Player player({ .account = Account() });
	auto& list = player.Open<UICampaignStageListPopup>();
	EXPECT_FALSE(player.Sees("kModeTabs"));
	// Rows count from 0, so this is the second chapter, and the message names the first as the one
	// to finish.
	player.Tap(player.Row("kChapterFList", 1));
	player.WaitForText(Text("OnAck_LockCampaignChapter", 1));
	// Lets the message go, so that the next one cannot be mistaken for it.
	player.Wait(4);
	player.Row("kStageFList", 1).Find<UICampaignStageListSlot>()->OnClick_StartBtn();
	player.WaitForText(Text("OnAck_LockCampaignStage"));
	player.Wait(4);

	player.Tap("EpisodeBtn");
	player.WaitFor<UICampaignEpisodeListPopup>();
	EXPECT_FALSE(player.Sees("kCurTitleLabel")) << "the title says it already";
	// Dragging merely looks at the second episode; the label for the current one stays on the
	// first. Going back then tries to take the second, which is locked, so the list keeps its
	// title.
	player.Drag("kEpisodeSlotList", { -400, 0 });
	player.WaitForText(Text("Episode_2_Name"));
	EXPECT_EQ(player.Read("kCurTitleLabel"), Text("Episode_1_Name"));
	player.PressBack();
	player.WaitForText(Text("OnAck_LockCampaignChapter", 2));
	EXPECT_EQ(player.Read("kEpisodeTitleLabel"), Text("Episode_1_Name"));

	player.Row("kStageFList", 0);
	list.OnClick_TutorialFirstStage(0);
	player.WaitFor<UIBattleDetailPopup>();
	EXPECT_EQ(player.Info().LastCampaignStageTableID, 101001);
}

TEST(Campaign, OpensOnTheLastStagePlayedOrTheNextToClear)
{
	Player player({ .account = Clear(Account::Seasoned(), { 201001 }) });
	// Every row gives the mode, the stage last played, the chapter and the stage that should open,
	// with 0 for none. With 201001 cleared, a last stage of 702003 does not count for dungeon
	// chapter 1, so the next to clear opens, 201002.
	const struct
	{
		eBattleType type;
		int lastPlayed, chapter, opens;
	} cases[] = {
		{ QUEST_CAMPAIGN, 0, -1, 103001 },
		{ QUEST_CAMPAIGN, 101004, -1, 101004 },
		{ QUEST_CAMPAIGN, 602001, -1, 602001 },
		{ QUEST_CAMPAIGN, 201001, -1, 103001 }, // of another mode
		{ QUEST_CAMPAIGN, 103006, -1, 103001 }, // still locked: another account has played it
		{ QUEST_DUNGEON, 201001, 1, 201001 },
		{ QUEST_DUNGEON, 201002, 1, 201002 },
		{ QUEST_DUNGEON, 702003, 1, 201002 }, // of another chapter
		{ QUEST_DUNGEON, 0, 2, 0 },
	};
	for (const auto& each : cases)
	{
		const StageRow* stage = GetOpeningStage(player.Info(), each.type, each.lastPlayed, each.chapter);
		EXPECT_EQ(stage ? stage->ID : 0, each.opens) << each.lastPlayed;
	}
}

TEST(Campaign, AnotherEpisodeAndOneClaimForAllBoxes)
{
	Player player({ .account = Account::Seasoned() });
	player.Open<UICampaignStageListPopup>();
	EXPECT_EQ(player.Read("kModeTabs/kLockLabel"), Text("Stage_Mode_Locked", "3-6"));
	player.Tap("EpisodeBtn");
	player.WaitFor<UICampaignEpisodeListPopup>();
	player.Drag("kGrid", { 400, 0 });
	player.WaitForText(Text("Episode_1_Name"));
	player.PressBack();
	player.WaitUntilGone<UICampaignEpisodeListPopup>();
	EXPECT_EQ(player.Read("kStarLabel"), "18/18");

	// One tap has to claim all the boxes that are ready, which shows in the step reached
	// afterwards.
	player.Tap(player.WaitFor("kBoxGrid").Child(0)); // any of them
	player.WaitFor<UIRewardGetPopup>();
	player.TakePicture("stars-claimed");
	EXPECT_EQ(player.Info().GetAchieveStepData(301).Step, 4);
}

TEST(Challenge, StoryStepsAreCumulativeAndDungeonStepsSingle)
{
	using Steps = std::vector<int>;
	// In the story a tap sets the highest step: 2 cuts one to five down to one and two, and
	// tapping 2 again changes nothing. In dungeons a tap switches a single step, so 2 joins 4, and
	// a second tap on 4 takes it out.
	EXPECT_EQ(TapChallengeStep(QUEST_CHAL_CAM, { 1, 2, 3, 4, 5 }, 2), (Steps{ 1, 2 }));
	EXPECT_EQ(TapChallengeStep(QUEST_CHAL_CAM, { 1, 2 }, 2), (Steps{ 1, 2 }));
	EXPECT_EQ(TapChallengeStep(QUEST_CHAL_DUN, { 4 }, 2), (Steps{ 4, 2 }));
	EXPECT_EQ(TapChallengeStep(QUEST_CHAL_DUN, { 4, 2 }, 4), (Steps{ 2 }));
	// Five steps are spread evenly from 0 to 1, so the middle gives 1 + 0.5 × 4 = 3.
	for (const auto& [value, step] : { std::pair{ 0.0f, 1 }, { 0.5f, 3 }, { 1.0f, 5 } })
	{
		EXPECT_EQ(GetSliderStep(value, 5), step);
	}
}

TEST(Challenge, TheStoryChoiceIsKeptOnlyWhenSaved)
{
	Player player({ .account = Account::Seasoned() });
	player.Info().LastCampaignStageTableID = 101001;
	player.Open<UICampaignStageListPopup>();
	player.Tap("ChallengeTab");
	player.Tap("kChallReadyBtn");
	player.Tap("AllBtn");
	EXPECT_TRUE(player.Sees("kWarningLabel"));
	player.Tap("ResetBtn");
	// A reset leaves the first step chosen, as the story has no challenge without one.
	EXPECT_EQ(player.Read("kCountLabel"), Text("Challenge_SelectStep", 1, 0));
	player.Tap("AllBtn");
	player.PressBack();
	player.WaitUntilGone<UIDungeonChallengeDetailPopup>();
	// All steps were chosen when the popup was left, but without saving, so the account still
	// holds the first alone.
	EXPECT_EQ(player.Info().LastChallengeMissionDic[601001], std::vector{ 1 });

	player.Tap("kChallReadyBtn");
	player.Tap("kSlider");
	player.Tap("SaveBtn");
	player.WaitFor<UIBattleDetailPopup>();
	EXPECT_EQ(player.Info().LastChallengeMissionDic[601001], (std::vector{ 1, 2, 3, 4, 5 }));
}

TEST(Dungeons, AskAtTheirCardAndAtTheStartWhetherToGoWithoutBonus)
{
	Player player({ .account = Account::Seasoned(), .now = DateTime(2026, 3, 6, 23, 50) }); // a Friday
	player.Open<UIDungeonChapterPopup>();
	player.TapText(Text("CTbl_StageChapter_Name_201"));
	player.WaitFor<UIDungeonStageListPopup>();
	player.PressBack();
	player.WaitUntilGone<UIDungeonStageListPopup>();
	// Takes the clock from 23:50 on Friday to 0:10 on Saturday while the list stays open. The card
	// that opened without a question before now has to ask, so the day must be looked up at the
	// tap.
	player.Sleep(TimeSpan::FromMinutes(20));
	player.TapText(Text("CTbl_StageChapter_Name_201"));
	player.WaitForText(Text("Msg_Ask_BonusDayOfWeek"));
	player.TakePicture("storeroom-question");
	// No has to leave the list as it was, so that the same card can be tapped again and answered
	// with yes.
	player.Tap("kNoBtn");
	player.TapText(Text("CTbl_StageChapter_Name_201"));
	player.Tap("kYesBtn");
	player.WaitFor<UIDungeonStageListPopup>();
	player.Tap("kReadyBtn");
	player.WaitFor<UIBattleDetailPopup>();
	player.Tap("kAutoSetBtn");
	player.Tap("kStageStartBtn");
	player.WaitForText(Text("Msg_Ask_BonusDayOfWeek"));
}

TEST(Dungeons, PayTheBonusThatTheirDayPromises)
{
	Player player({ .account = Account::Seasoned(), .now = DateTime(2026, 3, 6, 23, 50) }); // a Friday
	const StageRow& stage = *player.Info().GameTable->FindStage(201001);
	// The account may have a bonus of its own, so it is measured first and the day has to add
	// exactly 0.5 to it. An account with 0.1 would get 0.6.
	const float usual = GetAccountOptionValue(player.Info(), eAccountOptionType::AOUp_Stage_Gold, static_cast<int>(stage.Type));
	EXPECT_FLOAT_EQ(
		GetStageRewardBonus(player.Info(), eAccountOptionType::AOUp_Stage_Gold, stage, DateTime(2026, 3, 6)), usual + 0.5f);
}

TEST(Dungeons, OfferClearedStagesAsChallenges)
{
	Player player({ .account = Clear(Account::Seasoned(), { 202001, 202002, 202003 }) }); // on a Friday
	player.Open<UIDungeonChapterPopup>();
	player.TapText(Text("CTbl_StageChapter_Name_201"));
	player.WaitFor<UIDungeonStageListPopup>();
	player.PressBack();
	player.TapText(Text("CTbl_StageChapter_Name_202"));
	player.Tap("kYesBtn"); // its days are others
	player.WaitFor<UIDungeonStageListPopup>();

	EXPECT_TRUE(player.Sees("kModeTabs/kLockObj")) << "he stands on the hardest, whose challenge is still locked";
	player.TapText(Text("DungeonDifficulty1"));
	player.Tap("ChallengeTab");
	player.TakePicture("dungeon-challenge");
	player.Tap("kChallReadyBtn");
	// Chooses all nine. The tap on row 1, which is the second, then takes out step 2, and the
	// eight that remain are what gets saved.
	player.Tap("AllBtn");
	player.WaitFor("kAllSelectObj");
	EXPECT_FALSE(player.Sees("kEffectList"));
	player.Tap(player.Row("kChallengeFList", 1));
	EXPECT_FALSE(player.Sees("kAllSelectObj"));
	EXPECT_TRUE(player.Sees("kEffectList"));
	player.Tap("SaveBtn");
	player.WaitFor<UIBattleDetailPopup>();
	EXPECT_EQ(player.Info().LastChallengeMissionDic[702001], (std::vector{ 1, 3, 4, 5, 6, 7, 8, 9 }));

	// The emblems on the preparation lead back to the choice, which updates it in place.
	player.Tap("RewardTab");
	player.Tap("kChallengeUnit/kEmblemUnitList");
	player.WaitFor<UIDungeonChallengeDetailPopup>();
	EXPECT_EQ(player.Read("kCountLabel"), Text("Challenge_SelectStep", 8, 0));
	player.Tap("DungeonChallengeDetailPopup/ResetBtn");
	player.Tap("DungeonChallengeDetailPopup/SaveBtn");
	// Saving here returns to the preparation that is already open. A second one on top would show
	// below, where a single step back has to reach the list.
	player.WaitUntilGone<UIDungeonChallengeDetailPopup>();
	EXPECT_FALSE(player.Sees("kChallengeUnit/kSelectSpr"));
	player.PressBack();
	player.WaitUntilGone<UIBattleDetailPopup>();
	EXPECT_EQ(player.TopScreen(), eScreen::DungeonStageListPopup);

	player.Tap("NormalTab");
	player.Tap("kReadyBtn");
	player.WaitFor<UIBattleDetailPopup>();
	// The challenge was 702001, and the ordinary tab has to offer the stage of the same
	// difficulty, 202001, rather than the hardest again.
	EXPECT_EQ(player.Info().LastDungeonStageTableID, 202001) << "the difficulty stays";
}

TEST(Dungeons, AreChallengedAlsoOnTheWayFromALessonThatWasTooHard)
{
	Player player({ .account = Clear(Account::Seasoned(), { 202001, 202002, 202003 }) });
	// The preparation for a lesson is already open, and the dungeon list is laid over it, as when
	// a player leaves a hard lesson to grow stronger.
	player.Open<UIBattleDetailPopup>([](auto& preparation) { preparation.SetStageData(101006, {}); });
	player.Open<UIDungeonStageListPopup>([](auto& list) { list.SetData(2); });
	player.TapText(Text("DungeonDifficulty1"));
	player.Tap("ChallengeTab");
	player.Tap("kChallReadyBtn");
	player.Tap("DungeonChallengeDetailPopup/SaveBtn");
	// Asks for the top screen, since a preparation has existed underneath from the start. The one
	// that comes up has to hold the challenge, not the lesson.
	player.WaitUntil([&] { return player.TopScreen() == eScreen::BattleDetailPopup; }, "the challenge's preparation");
	EXPECT_EQ(player.WaitFor<UIBattleDetailPopup>().Plan().Row()->ID, 702001);
	player.PressBack();
	player.Settle();
	EXPECT_EQ(player.TopScreen(), eScreen::DungeonStageListPopup);
}

TEST(Dungeons, NameTheStageThatOpensTheirChallenge)
{
	// The third difficulty is left uncleared, which keeps the challenges locked.
	Player player({ .account = Clear(Account::Seasoned(), { 201001, 201002 }) });
	player.Open<UIDungeonStageListPopup>([](auto& list) { list.SetData(1); });
	player.TapText(Text("DungeonDifficulty1"));
	// The easiest challenge waits for the hardest ordinary stage. Further down, the hardest
	// challenge waits for the challenge one step below it, so the lock names a different kind of
	// stage.
	EXPECT_EQ(player.Read("kModeTabs/kLockLabel"), Text("Stage_Mode_Locked", GetDungeonName(player.Info(), 1, 3)));
	player.TapText(Text("DungeonDifficulty3"));
	const std::string before = Text("Challenge_Select_Title", GetDungeonName(player.Info(), 1, 2));
	EXPECT_EQ(player.Read("kModeTabs/kLockLabel"), Text("Stage_Mode_Locked", before));
}

TEST(WeekdayDungeons, LockedNodesCannotBeChosen)
{
	Player player({ .account = Clear(Account::Seasoned(), { 305001 }) });
	player.Open<UIDispositionDungeonPopup>();
	EXPECT_EQ(player.Read("kDescLabel"), Text("Disposition_DailyDesc", Text("CTbl_StageChapter_Name_305")));
	player.Tap("ResearchBtn");
	player.Settle();
	EXPECT_EQ(player.TopScreen(), eScreen::DispositionLevelUpPopup);
	player.PressBack();
	// This chapter's day is another, so it asks first; 305, the one the screen named for today,
	// opens without a question.
	player.TapText(Text("CTbl_StageChapter_Name_301"));
	player.WaitForText(Text("Msg_Ask_BonusDayOfWeek"));
	player.Tap("kNoBtn");
	player.TapText(Text("CTbl_StageChapter_Name_305"));
	player.WaitFor<UIDispositionStageListPopup>();
	// With 305001 cleared the second node is open and chosen, and the third is locked. Tapping it
	// must leave the choice on 2, while 1 can still be chosen for another run.
	player.TapText("3");
	EXPECT_EQ(player.Read("kStageLabel"), Text("StageName_Tag", 2));
	player.TapText("1");
	player.Tap("StartBtn");
	player.WaitFor<UIBattleDetailPopup>();
	EXPECT_EQ(player.Info().LastDispositionStageTableID, 305001);
}

TEST(Tactics, ASeasonThatEndsWhileOneLooksRefusesTheBattle)
{
	Player player({ .account = Account::Seasoned() });
	player.Open<UITacticsAnalysisPopup>();
	// Opened once while the season runs, to show that the button works before the refusal is
	// tested.
	player.Tap("ReadyBtn");
	player.WaitFor<UIBattleDetailPopup>();
	player.PressBack();
	player.WaitUntilGone<UIBattleDetailPopup>();
	// The season ends while the screen stays open. The remaining time has to turn into a dash by
	// itself, and the start button has to check the season again instead of relying on what held
	// when the screen opened.
	player.Sleep(TimeSpan::FromDays(1));
	player.WaitForText(Text("Tactics_RemainingTime", "-"));
	player.Tap("ReadyBtn");
	player.WaitForText(Text("OnAck_TimeRefreshDesc"));
	EXPECT_FALSE(player.Screen<UIBattleDetailPopup>());
}
