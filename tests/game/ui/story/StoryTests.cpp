/*
 * Plays stories in their popup as a player would, by taps, keys and waiting, and checks what is
 * seen, heard and left behind. A test begins a story either by its id, through the director as the
 * game does, or from a few records written on the spot. It then taps its way to known words, and
 * many tests end by demanding that units, sounds, time scale and popup are back to normal. Tests
 * that compare with the lobby's music or return to its screens start in the lobby, the others in a
 * blank scene.
 */
#include "engine/asset/Assets.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "game/characters/events/AniEvent.h"
#include "game/characters/model/StoryUnit.h"
#include "game/screens/director/DirectorUIManager.h"
#include "game/services/AddressableMgr.h"
#include "game/services/SoundManager.h"
#include "game/state/BookData.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/story/ScenarioMgr.h"
#include "game/ui/story/StoryPopups.h"
#include "game/ui/story/UIStoryPopup.h"
#include "tests/support/game/Player.h"
#include "tests/support/game/Scripts.h"

#include <gtest/gtest.h>

static const std::string kStories[] = { "Story_101001", "Story_101002", "Story_101003", "Story_101004", "Story_101005",
	"Story_101006_Start", "Story_101006", "Story_102001", "Story_102002", "Story_102003", "Story_102004", "Story_102005",
	"Story_102006_Start", "Story_102006", "Story_103001", "Story_103002", "Story_103003", "Story_103004", "Story_103005",
	"Story_103006", "Story_104001", "Story_104002", "Story_104003", "Story_104004", "Story_104005", "Story_104006_Start",
	"Story_104006", "Story_105001", "Story_105002", "Story_105003", "Story_105004", "Story_105005", "Story_105006_Start",
	"Story_105006", "Relation_1", "Relation_2", "Relation_3", "Relation_4", "Relation_5", "Relation_6", "Relation_7", "Event_1_1",
	"Event_1_2" };

static AudioSource& SourceOf(eSndType type) { return *SoundManager::Instance().GetAudioSource(type, eAudioMixerType::NONE); }

// The blank scene and the stopped music give a silent start, so that ExpectNothingLeft can demand
// silence at the end. A derived fixture may choose another scene.
class Story : public testing::Test
{
protected:
	explicit Story(std::string scene = "Blank") : player({ .account = Account::Seasoned(), .scene = std::move(scene) }) {}

	// Keeps the handle of the director's task, by which ExpectNothingLeft sees whether the
	// scenario has really finished. A second call replaces the handle of the first.
	UIStoryPopup& Begin(const std::string& id)
	{
		DirectorUIManager& directors = DirectorUIManager::Instance();
		_play = directors.StartTask(directors.PlayScenario(id));
		return player.WaitFor<UIStoryPopup>();
	}
	// Opens the popup directly, without a director task, so _play says nothing about a story begun
	// this way. The lambda holds a share of the script for as long as the popup's setup may need
	// it.
	UIStoryPopup& Begin(const std::vector<Line>& lines)
	{
		const auto script = std::make_shared<VisualNovelInfo>(Packed(lines), ScriptContext());
		return player.Open<UIStoryPopup>([script](UIStoryPopup& popup) { popup.SetStoryData(script); });
	}
	bool IsOver() { return player.Screen<UIStoryPopup>() == nullptr; }
	void TapOn()
	{
		player.TapAt({ 0.04f, 0.1f });
		player.Wait(0.2f);
	}
	// Looks before it taps, so words that are already on screen cost no tap. After 200 taps it
	// gives up, but the failed assertion returns from this helper only, and the calling test goes
	// on.
	void TapUntil(const std::string& words)
	{
		for (int taps = 0; !player.SeesText(words); ++taps)
		{
			ASSERT_LT(taps, 200) << words;
			TapOn();
		}
	}

	/// Takes that option of the story's choice. Gives the numbers of the lines that others said, and how many options there were.
	std::pair<std::vector<int>, std::size_t> Read(const std::string& id, bool isAuto, std::size_t option)
	{
		UIStoryPopup& popup = Begin(id);
		if (isAuto != (player.Find("kAutoToggle")->Find<FToggle>()->State() == FToggle::ON)) // the last story's choice holds
			player.Tap("kAutoToggle");
		// Stays 0 for a story without a choice. It also marks the first choice as answered, so a
		// list that is still open on the next pass is not tapped again.
		std::size_t optionCount = 0;
		for (int steps = 0; !IsOver(); ++steps)
		{
			if (steps > 1000)
				player.Fail("The story does not end.");
			if (const auto rows = popup.Owner().FindAllInTree<UIStoryListSlot>(); !rows.empty() && optionCount == 0)
			{
				optionCount = rows.size();
				// Automatic play gets this tap too. It would otherwise pick an option by itself,
				// and both ways of reading could not be compared.
				player.Tap(rows.at(option)->Owner());
			}
			isAuto ? player.Wait(0.2f) : TapOn();
		}
		// The backlog is read before the next step, because ExpectNothingLeft requires the popup
		// to be gone. Answers are left out, so two courses count as different only if the others
		// say something different.
		std::vector<int> said;
		const auto script = ScenarioMgr::Instance().LoadScript(id);
		for (const VN_Talk* talk : popup.Backlog())
			if (!script->IsAnswer(*talk))
				said.push_back(talk->Num);
		player.Step();
		ExpectNothingLeft();
		return { said, optionCount };
	}

	// Settling and one more step come first, to let the popup and its units go. Callers must have
	// a story that is over or was just skipped, and a blank scene below it, since a lobby with its
	// music or a time scale other than 1 would fail here.
	void ExpectNothingLeft()
	{
		player.Settle();
		player.Step();
		EXPECT_FALSE(_play.IsRunning());
		EXPECT_EQ(player.GetWorld().TimeScale(), 1);
		EXPECT_TRUE(player.Find("StoryPopup") == nullptr);
		EXPECT_TRUE(FManager::Instance().Owner().FindAllInTree<StoryUnit>(true).empty());
		ASSERT_NE(Camera::FindMain(player.GetWorld()), nullptr);
		for (const eSndType type : { eSndType::BGM, eSndType::SE, eSndType::Voice })
		{
			EXPECT_FALSE(SourceOf(type).IsPaused());
			// A fade that was cut short would leave the source quieter than the player's own
			// setting.
			EXPECT_EQ(SourceOf(type).volume, SoundManager::Instance().GetVolume(type));
		}
		// A sound effect may still ring out, as long as it does not loop. Music and voice must
		// have stopped.
		EXPECT_FALSE(SourceOf(eSndType::BGM).IsPlaying() || SourceOf(eSndType::Voice).IsPlaying() || SourceOf(eSndType::SE).loop);
	}

	void SetUp() override { SoundManager::Instance().StopBgm(false); }

	Player player;

private:
	// Declared after the player, so it is destroyed before the player is.
	TaskHandle _play;
};

class EveryStory : public Story, public testing::WithParamInterface<std::string>
{
};

TEST_P(EveryStory, RunsToItsEndAlongEveryChoice)
{
	std::set<std::vector<int>> courses;
	// The count starts at 1 because the number of options is known only after the first reading.
	// With two options the story is read four times, by hand and automatically for each. Without a
	// choice the count drops to 0 and the loop ends after option 0.
	for (std::size_t option = 0, count = 1; option < count; ++option)
	{
		const auto [byHand, optionCount] = Read(GetParam(), false, option);
		count = optionCount;
		EXPECT_GE(byHand.size(), 3u);
		EXPECT_EQ(Read(GetParam(), true, option).first, byHand);
		EXPECT_TRUE(courses.insert(byHand).second) << "Option " << option << " tells the same as another.";
	}
}

// The story's id becomes the name of its test. It must therefore be unique and consist of letters,
// digits and underscores, as GoogleTest demands of such names.
INSTANTIATE_TEST_SUITE_P(Sample, EveryStory, testing::ValuesIn(kStories), [](const auto& story) { return story.param; });

TEST_F(Story, TheSamplesUseEveryCommand)
{
	std::set<std::string> used;
	for (const std::string& id : kStories)
	{
		const std::string text = VisualNovelInfo::ConvertString(*player.GetWorld().Get<Assets>().ReadFile(id + ".txt"));
		const std::string records = Replace(text, kRecordSeparator, "\n");
		// The command is the second column, as SHOW in "1|SHOW|". A record with fewer columns
		// makes at() throw and fails the test.
		for (const std::string_view record : Split(records, '\n'))
			used.emplace(Split(record, '|').at(1));
	}
	for (const EnumEntry& type : MembersOf<eVN_ActionType>())
	{
		EXPECT_TRUE(used.contains(std::string(type.name))) << type.name;
	}
}

TEST_F(Story, SkippingAtAnyKindOfCommandLeavesNothingBehind)
{
	std::set<std::string> seen;
	// Tells commands apart by class and action, and pictures also by the way they are loaded,
	// since a fade and a slide have different things to clean up.
	const auto kindOf = [](const VisualNovelContents& command) {
		const auto* picture = dynamic_cast<const VN_BG_Load*>(&command);
		return typeid(command).name() + EnumText(command.ActionType) + (picture != nullptr ? EnumText(picture->LoadType) : "");
	};
	// Plays a story again and again, each time skipping at the first command whose kind is new.
	// The story is done when all its top-level commands are of known kinds, or when a run reaches
	// the end without a new one, as it may if a branch is not taken.
	for (const std::string& id : kStories)
		for (bool hasSkipped = true; hasSkipped;)
		{
			const auto script = ScenarioMgr::Instance().LoadScript(id);
			if (std::ranges::all_of(script->Data, [&](const auto& command) { return seen.contains(kindOf(*command)); }))
				break;
			UIStoryPopup& popup = Begin(id);
			player.Find("kAutoToggle")->Find<FToggle>()->SetToggle(FToggle::ON);
			player.GetWorld().SetTimeScale(8); // not fast play, which never leaves a command half done
			for (hasSkipped = false; !IsOver() && !hasSkipped;)
			{
				// The insertion succeeds only for a new kind, so the same expression records the
				// kind and decides whether to skip here.
				hasSkipped = seen.insert(kindOf(*popup.CurrentCommand())).second;
				if (hasSkipped)
					popup.ScenarioEnd();
				player.Step();
			}
			SCOPED_TRACE(id + " " + kindOf(*popup.CurrentCommand()));
			ExpectNothingLeft();
		}
	// Guards against a loop that skips too little and passes all the same.
	EXPECT_GE(seen.size(), 38u);
}

TEST_F(Story, ATapFinishesTheLineAndTheNextGoesOn)
{
	const std::string first = "A long line with a [FF0000]red[-] word, which takes its time to be typed.";
	UIStoryPopup& popup = Begin({ { "SHOW" }, Talk(first), Talk("Second"), Talk("Third") });
	player.WaitForText("A long");
	EXPECT_FALSE(player.SeesText("typed."));
	// The first tap only completes the line. Five seconds later the backlog still has one entry,
	// so nothing moves on by itself, and it takes the second tap to reach the next line.
	TapOn();
	EXPECT_TRUE(player.SeesText("typed."));
	player.Wait(5);
	EXPECT_EQ(popup.Backlog().size(), 1u);
	TapOn();
	player.WaitForText("Second");

	EXPECT_FALSE(player.Sees("kSpeedToggle"));
	player.Tap("kAutoToggle");
	// By hand, these two taps would complete the second line and bring the third, making three
	// backlog entries.
	TapOn();
	TapOn();
	EXPECT_EQ(popup.Backlog().size(), 2u) << "Taps do nothing in automatic play.";
	player.WaitForText("Third");
}

TEST_F(Story, AutoAndFastHoldForTheNextOne)
{
	Begin("Story_101001");
	player.Tap("kAutoToggle");
	player.Tap("kSpeedToggle");
	player.WaitUntil([&] { return IsOver(); }, "the end");
	// Neither toggle is touched in this story, so its speed can only come from the choice made in
	// the one before.
	EXPECT_TRUE(Begin("Story_102001").SpeedMode());
}

TEST_F(Story, ALineDoesNotStandOverWhoeverComesNext)
{
	Begin({ { "SHOW" }, Talk("First"), { "DELAY", 2 }, Talk("Second") });
	player.WaitForText("First");
	player.Wait(0.5f);
	// Half a second without a tap shows that the line stays. It is the tap that clears it, while
	// the DELAY of two seconds still keeps the second line away.
	EXPECT_TRUE(player.SeesText("First"));
	TapOn();
	EXPECT_FALSE(player.SeesText("First"));
	player.WaitForText("Second");
}

TEST_F(Story, AutomaticPlayShowsWhichOptionItIsAboutToTake)
{
	UIStoryPopup& popup = Begin("Story_101001");
	player.Tap("kAutoToggle");
	player.WaitFor("kSelectButtonList");
	const auto rows = popup.Owner().FindAllInTree<UIStoryListSlot>();
	// A row shows that it is next by an active gauge. In automatic play the first row has it to
	// begin with, and a tap on another row moves it there.
	const auto isNext = [&](std::size_t option) { return rows.at(option)->Owner().FindBelow("kAutoGauge")->IsActive(); };
	player.Wait(0.5f);
	player.TakePicture("story-auto-choice");
	EXPECT_TRUE(isNext(0) && !isNext(1));
	player.Tap(rows.at(1)->Owner());
	EXPECT_TRUE(isNext(1) && !isNext(0));
	player.Tap("kAutoToggle"); // now it waits for him
	player.Step();
	EXPECT_FALSE(isNext(0) || isNext(1));
}

TEST_F(Story, TheQuestionStaysUntilItIsAnswered)
{
	Begin("Event_1_1"); // where a step aside clears the box before the choice
	TapUntil("Akane, put the spoon down.");
	EXPECT_TRUE(player.SeesText("smells wonderfully of vanilla"));
	player.TapText("Akane, put the spoon down.");
	EXPECT_FALSE(player.SeesText("smells wonderfully of vanilla"));
}

TEST_F(Story, TheBacklogHasWhatThePlayerAnswered)
{
	Begin("Story_104001");
	TapUntil("I never borrow anything.");
	player.TapText("I never borrow anything.");
	TapUntil("Then whose chair");
	player.Tap("LogBtn");
	const std::vector<std::string> log = player.ReadAll(player.WaitFor<UIStoryLogPopup>().Owner());
	const auto answer = std::ranges::find(log, "I never borrow anything.");
	// Also protects the look at the entry before the answer, which would be out of range at the
	// beginning of the log.
	ASSERT_TRUE(answer != log.begin() && answer != log.end());
	EXPECT_EQ(answer[-1], player.Info().UserData.NickName);
	EXPECT_EQ(std::ranges::count(log, "Only the whistle."), 0);
}

TEST_F(Story, ASlowMachineTypesAsFastAsAQuickOne)
{
	Begin({ { "SHOW" }, Talk("A long line, which takes its time to be typed.") });
	player.WaitForText("A l");
	// One long frame of 0.3 seconds has to type all the letters due in that time. Typing by frames
	// instead of by time would add too few.
	player.GetWorld().Step(0.3f);
	EXPECT_TRUE(player.SeesText("A long line"));
}

TEST_F(Story, NobodyVanishesBehindThePictureWhenHeSpeaks)
{
	Begin("Story_101006");
	for (int line = 0; line < 6; ++line)
	{
		// Two seconds let the line and its units come to rest, so that the materials are looked at
		// while somebody is speaking.
		player.Wait(2);
		for (StoryUnit* unit : FManager::Instance().Owner().FindAllInTree<StoryUnit>())
			for (const MaterialPtr& material : unit->GetAniEvent()->ListMtrl())
				EXPECT_GE(material->Queue(), 3000) << unit->Owner().Name() << ", line " << line;
		TapOn();
	}
}

TEST_F(Story, TheNameStandsBelowWhoeverSpeaks)
{
	Begin("Story_101001");
	TapUntil("cape on!");
	EXPECT_LT(player.Find("kNamePlate")->LocalPosition().x, 0) << "Kai stands on the left,";
	TapUntil("You sleep in it.");
	EXPECT_GT(player.Find("kNamePlate")->LocalPosition().x, 0) << "Toru on the right,";
	TapUntil("Boing!");
	EXPECT_EQ(player.Find("kNamePlate")->LocalPosition().x, 0) << "and the pudding between them.";
}

TEST_F(Story, CommandsWithNothingToDoHoldNobodyUp)
{
	Begin({ { "BG_LOAD||CHANGE|Story/Background/Yard" }, { "SHOW" }, { "BG_LOAD||ADD|Story/Background/Yard" }, { "GROUP_START" },
		{ "GROUP_END" }, { "SEL_TALK|2|99,2|99,2|1" }, { "CHAR_SET|0|nobody", 60 }, { "EFF_STOP||nothing", 60 },
		{ "SHAKE_BG|1|NONE", 60 }, Talk("Arrived") });
	// Three of the commands last 60 seconds but have no target or effect. Waiting for even one of
	// them would exceed these two seconds.
	player.patience = 2;
	player.WaitForText("Arrived");
}

TEST_F(Story, AGroupTakesAsLongAsItsLongestMember)
{
	Begin({ { "SHOW" }, Talk("Go"), { "GROUP_START" }, { "DELAY", 3 }, { "DELAY", 2 }, { "LIGHT_ROT||0,90,0", 1 },
		{ "SE_PLAY|1||Sound/Fx/Battle/Common/bell.ogg", 0, 0 }, { "GROUP_END" }, Talk("Done") });
	player.WaitForText("Go");
	player.Wait(0.5f);
	TapOn();
	player.Wait(1.5f);
	EXPECT_FALSE(player.SeesText("Done"));
	player.Wait(0.8f);
	EXPECT_TRUE(player.SeesText("Done"));
}

TEST_F(Story, ATapOnAFadingEffectSilencesIt)
{
	const UIStoryPopup& popup =
		Begin({ { "SHOW" }, { "SE_PLAY|1||Sound/BGM/lobby.ogg", 0, 0 }, { "SE_STOP|||||FADE_OUT", 3 }, Talk("Done") });
	// The fade is the only command here that was given a duration, so a time above zero means it
	// has begun.
	player.WaitUntil([&] { return popup.CurrentCommand()->Time > 0; }, "the fade");
	player.Wait(0.5f);
	// Half a second into a fade of three the sound must still be heard, or the silence after the
	// tap would prove nothing.
	EXPECT_TRUE(SourceOf(eSndType::SE).IsPlaying());
	TapOn();
	player.WaitForText("Done");
	EXPECT_FALSE(SourceOf(eSndType::SE).IsPlaying());
}

TEST_F(Story, EachPlaceIsHeardUntilTheStoryLeavesIt)
{
	const SoundManager& sounds = SoundManager::Instance();
	// Must be set before the story begins, because it is what the story has to bring back when it
	// closes.
	SoundManager::Instance().PlayAmbience("Sound/Fx/Battle/Ambience/Tower.ogg"); // of the scene below
	Begin(
		{ { "SHOW" }, { "BG_LOAD||CHANGE|Story/Background/Yard" }, Talk("Day"), { "BG_LOAD||FADE_IN|Story/Background/YardNight" },
			Talk("Night"), { "BG_LOAD||FADE_OUT" }, Talk("Nowhere"), { "CLOSE" } });
	// The ambience follows the picture: Yard has its own sound, YardNight another, and after a
	// fade-out without a new picture there is none.
	const std::pair<const char*, std::string> places[] = { { "Day", "Sound/Fx/Battle/Ambience/Yard.ogg" },
		{ "Night", "Sound/Fx/Battle/Ambience/YardNight.ogg" }, { "Nowhere", "" } };
	for (const auto& [words, address] : places)
	{
		TapUntil(words);
		EXPECT_EQ(sounds.Ambience(), address);
		EXPECT_TRUE(player.HasHeard(address));
	}
	TapOn();
	player.WaitUntilGone<UIStoryPopup>();
	EXPECT_EQ(sounds.Ambience(), "Sound/Fx/Battle/Ambience/Tower.ogg");
}

TEST_F(Story, ClosedEyesOpenForTheNextCommandButNotForTheEnd)
{
	const UIStoryPopup& popup = Begin({ { "SHOW" }, { "EYE_EFFECT||CLOSE", 0.5f }, { "DELAY", 1 }, { "EYE_EFFECT||CLOSE", 0.5f },
		{ "BG_LOAD||CHANGE|Story/Background/Yard", 1 }, { "EYE_EFFECT||CLOSE", 0.5f }, { "CLOSE" } });
	// Command numbers start at 1, so 3 is the DELAY, 5 the change of picture and 7 the CLOSE. The
	// story does not go back, so they must be asked for in rising order.
	const auto areClosedAt = [&](int num) {
		player.WaitUntil([&] { return popup.CurrentCommand()->Num == num; }, "the command after the eyes");
		return popup.Owner().FindBelow("kEyeEffectUITexture")->IsActive();
	};
	EXPECT_FALSE(areClosedAt(3));
	EXPECT_TRUE(areClosedAt(5)) << "nobody sees how the place behind them changes";
	EXPECT_TRUE(areClosedAt(7));
}

TEST_F(Story, PopupsPauseItUntilTheLastOneCloses)
{
	Begin("Story_101001");
	TapUntil("all by itself.");
	player.Tap("kHelpBtn");
	player.WaitFor<UIStoryWordPopup>();
	EXPECT_EQ(player.Read("StoryWordPopup/kNameLabel"), "The Old Bell");
	EXPECT_FALSE(player.Sees("kRightBtn"));
	EXPECT_EQ(player.GetWorld().TimeScale(), 0);
	player.PressBack();
	TapUntil("cape on!");

	player.Tap("LogBtn");
	player.WaitFor<UIStoryLogPopup>();
	player.Tap("kSoundBtn");
	EXPECT_FALSE(SourceOf(eSndType::Voice).IsPaused());
	player.Tap("kTermButton");
	player.WaitFor<UIStoryWordPopup>();
	player.PressBack();
	player.WaitUntilGone<UIStoryWordPopup>();
	// The word popup was opened from the log, which is still there. Closing the upper one must not
	// let the story run on, and only the log's own closing sets the time scale back to 1.
	EXPECT_EQ(player.GetWorld().TimeScale(), 0);
	player.PressBack();
	player.WaitUntilGone<UIStoryLogPopup>();
	EXPECT_EQ(player.GetWorld().TimeScale(), 1);

	player.Tap("SkipBtn");
	player.WaitForText("The Great Pudding Escape");
	player.Tap("ReadOnBtn");
	player.Tap("LogBtn");
	// Hides the log from outside instead of with the back key. The pause must end this way too, or
	// the story would stand still for good.
	FManager::Instance().HideUI(player.WaitFor<UIStoryLogPopup>());
	player.WaitUntil([&] { return player.GetWorld().TimeScale() == 1; }, "the story to go on without its popup");
	player.Tap("SkipBtn");
	player.Tap("StorySkipPopup/ConfirmBtn");
	ExpectNothingLeft();
}

TEST_F(Story, TheBackKeyAsksBeforeItSkips)
{
	Begin("Story_102002");
	player.PressBack();
	player.WaitFor<UIStorySkipPopup>();
	// The second press only dismisses the question. The story goes on until the question is
	// confirmed.
	player.PressBack();
	player.WaitUntilGone<UIStorySkipPopup>();
	EXPECT_FALSE(IsOver());
	player.PressBack();
	player.Tap("StorySkipPopup/ConfirmBtn");
	ExpectNothingLeft();
}

TEST_F(Story, NoPopupStopsALayerOnItsWayOut)
{
	Begin({ { "SHOW" }, { "BG_LOAD||MOVE|Story/Background/Yard||RIGHT_LEFT", 4 }, { "DELAY", 9 }, { "CLOSE" } });
	// Command 3 is the DELAY after the slide, at whose start the moving layer is still visible.
	// The log then stops the time, and the layer has to disappear nevertheless.
	player.WaitUntil([&] { return player.Screen<UIStoryPopup>()->CurrentCommand()->Num == 3; }, "the new place");
	const auto isCovered = [&] { return player.Sees("StoryPopup/kEffectUnit/kTexture"); };
	EXPECT_TRUE(isCovered());
	player.Tap("LogBtn");
	player.WaitFor<UIStoryLogPopup>();
	EXPECT_FALSE(isCovered());
}

// Starts in the lobby and leaves its music on, by an empty SetUp, because these tests need
// something for the story to interrupt and give back. ExpectNothingLeft does not fit here, as it
// demands silence.
class StoryInLobby : public Story
{
protected:
	StoryInLobby() : Story("Lobby") {}
	void SetUp() override {}
	void Skip()
	{
		player.Wait(1);
		player.Tap("StoryPopup/SkipBtn");
		player.Tap("StorySkipPopup/ConfirmBtn");
	}
};

TEST_F(StoryInLobby, AStageStoryGivesMusicAndSpeedBack)
{
	const AudioClipPtr music = SourceOf(eSndType::BGM).Clip();
	const Camera* camera = Camera::FindMain(player.GetWorld());
	// Twice the normal speed, so that giving back the old value can be told from a plain reset to
	// 1. The story itself has to run at 1.
	player.GetWorld().SetTimeScale(2);
	Begin("Story_101001");
	EXPECT_EQ(player.GetWorld().TimeScale(), 1);
	Skip();
	player.WaitFor("MainPopup");
	EXPECT_EQ(player.GetWorld().TimeScale(), 2);
	EXPECT_EQ(Camera::FindMain(player.GetWorld()), camera);
	EXPECT_TRUE(SourceOf(eSndType::BGM).IsPlaying());
	EXPECT_EQ(SourceOf(eSndType::BGM).Clip(), music);
}

TEST_F(StoryInLobby, ABondStoryHasItsOwnSceneAndPaysItsRewardOnce)
{
	// Looks the entry up anew at each use, rather than holding a reference through the changes of
	// scene.
	const auto relation = [&]() -> const RelationData& { return *player.Info().RelationList.Find(1); };
	ASSERT_TRUE(relation().IsCanGetReward());
	// The second round begins with the reward already taken: the story can be read again, and the
	// flag stays set.
	for (int time = 0; time < 2; ++time)
	{
		ScenarioMgr::Instance().ShowRelationVisualNovel(relation());
		player.WaitFor<UIStoryPopup>();
		EXPECT_NE(VisualNovelUIManager::Instance(), nullptr);
		player.Wait(3);
		EXPECT_TRUE(SourceOf(eSndType::BGM).IsPlaying()) << "The lobby's fade-out must not take the story's music with it.";
		Skip();
		player.WaitUntil([&] { return player.GetWorld().SceneName() == "Lobby"; }, "the lobby");
		player.Settle();
		EXPECT_TRUE(relation().Flag);
	}
}

TEST_F(StoryInLobby, AButtonLeadsToNewBondStoriesAndExplainsTheFirst)
{
	Application::Instance().ConfigData.TutorialFlag = true;
	// Goes to another screen and back, then waits four seconds to see that the main popup stays on
	// top. It needs a main popup whose buttons are free, which is why other popups are hidden
	// before its last use.
	const auto comeHome = [this] {
		player.Tap("MissionBtn");
		player.Settle();
		player.PressBack();
		player.WaitFor("MainPopup");
		player.Wait(4);
		EXPECT_EQ(player.TopScreen(), eScreen::MainPopup) << "no offer opens by itself";
	};
	comeHome();
	player.Tap("kBondStoryBtn");
	player.WaitForText(Text("Relation_1_Name"));
	// Declining does not use up the question, so the button asks again after the next return. Once
	// the story has been read, the button leads to BookRelationPopup instead.
	player.Tap("MessagePopup/kNoBtn");
	comeHome();
	player.Tap("kBondStoryBtn");
	player.Tap("MessagePopup/kYesBtn");
	player.WaitFor<UIStoryPopup>();
	Skip();
	player.WaitFor("RewardGetPopup");
	player.Settle();
	FManager::Instance().HideAll(eScreen::MainPopup);
	player.Settle();
	comeHome();
	player.Tap("kBondStoryBtn");
	player.WaitFor("BookRelationPopup");
}

TEST_F(StoryInLobby, AnEventStoryLeadsBackToItsPage)
{
	player.Tap("MainPopup/kEventBtn");
	player.Tap("StoryTab");
	player.Tap("StoryFirstBtn");
	const UIStoryPopup& popup = player.WaitFor<UIStoryPopup>();
	player.WaitForText("nobody eats anybody.");
	player.Wait(0.5f);
	player.GetWorld().Get<Input>().KeyDown(eKey::Space);
	// The step between press and release gives the game a frame in which the key is down.
	player.Step();
	player.GetWorld().Get<Input>().KeyUp(eKey::Space);
	player.WaitUntil([&] { return popup.Backlog().size() == 2; }, "the next line");

	player.Tap("kAutoToggle");
	player.Tap("kSpeedToggle");
	player.patience = 15; // less than automatic play takes
	player.WaitUntil([&] { return player.CanTap("StoryFirstBtn"); }, "the event's story page");
	player.Settle();
	player.PressBack();
	player.WaitUntil([&] { return player.CanTap("MainPopup/kEventBtn"); }, "the lobby");
}

TEST_F(StoryInLobby, AMissingOrDamagedScriptIsAMessage)
{
	const std::string packed = Packed({ { "SHOW" }, Talk("Hello") });
	// Half of the packed bytes are registered under the name of a script, so Torn is found but
	// cannot be unpacked, while nothing is registered here for Lost. Both must end in the same
	// message and leave the player in the lobby.
	AddressableMgr::Instance().AddDicAsset(
		"Torn.txt", eResourceLoadType::Lobby, std::make_shared<AssetBytes>(packed.substr(0, packed.size() / 2)));
	for (const char* id : { "Lost", "Torn" })
	{
		ExpectError(std::string("The story '") + id + "' cannot be read");
		ScenarioMgr::Instance().ShowEventVisualNovel(id);
		player.WaitForText(Text("Story_Unreadable"));
		player.Settle();
		player.PressBack();
		player.WaitUntilGone<UIMessagePopup>();
		EXPECT_EQ(player.GetWorld().SceneName(), "Lobby");
	}
}

using StoryPictures = StoryInLobby;

// The alias gives the picture tests a suite name of their own with the lobby's fixture, so they
// can be chosen or left out by a filter. Without drawing there is nothing to photograph, and the
// test is skipped.
TEST_F(StoryPictures, EveryStoryAtItsLines)
{
	if (!Player::Draws())
		GTEST_SKIP();
	for (const std::string& id : kStories)
	{
		UIStoryPopup& popup = Begin(id);
		for (std::size_t shown = 0; !IsOver();)
		{
			if (const auto rows = popup.Owner().FindAllInTree<UIStoryListSlot>(); !rows.empty())
			{
				player.Wait(0.3f);
				player.TakePicture("story-" + id + "-choice");
				player.Tap(rows.front()->Owner());
			}
			// Puts the present size of the backlog into shown and compares the old value with it,
			// so isNew holds just for the pass in which a line was added. Pictures are taken when
			// the new count is a multiple of three, such as 3, 6 and 9, after the tap has
			// completed the line.
			const bool isNew = std::exchange(shown, popup.Backlog().size()) != popup.Backlog().size();
			if (isNew)
				player.Wait(0.3f);
			TapOn();
			if (isNew && shown % 3 == 0 && !IsOver())
				player.TakePicture("story-" + id + "-" + std::to_string(shown));
		}
	}
}

TEST_F(StoryPictures, TransitionsHalfDone)
{
	const std::pair<const char*, const char*> transitions[] = {
		{ "wipe", "BG_LOAD||ROTATE|Story/Background/Tower|||0,0,0.2" },
		{ "slide", "BG_LOAD||MOVE|Story/Background/Tower||RIGHT_LEFT|0,0,0.2" },
		{ "cross", "BG_LOAD||CHANGE|Story/Background/Tower||CROSS" },
		{ "colour", "BG_COLOR||||1,0.8,0.8|FADE" },
		{ "eyes", "EYE_EFFECT||OPEN" },
	};
	for (const auto& [name, record] : transitions)
	{
		// The name is a plain character pointer, and the std::string makes this a comparison of
		// text rather than of addresses.
		const float seconds = name == std::string("wipe") ? 6 : 2;
		const UIStoryPopup& popup = Begin({ { "SHOW" }, { "BG_LOAD||CHANGE|Story/Background/Yard" },
			{ "CHAR_LOAD|0|kai|106_kai/106_kai" }, { record, seconds }, Talk("Done") });
		player.WaitUntil([&] { return popup.CurrentCommand()->Time > 0; }, "the transition");
		// Catches the change on its way: 0.7 seconds are about a third of the two that most of
		// these take, and about a ninth of the wipe's six.
		player.Wait(0.7f);
		player.TakePicture(std::string("story-transition-") + name);
		player.WaitForText("Done");
	}
}
