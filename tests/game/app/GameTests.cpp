/*
 * Runs the whole game through a Player, who opens popups, types, taps and waits as a person would,
 * and checks what then appears, sounds or is reported. Some tests look at the game itself: its
 * texts, its missing content, its sounds and what a restart keeps. The others test the tools: the
 * reasons a Player gives for a failed tap, and the flaws that Inspect finds in a popup. Both kinds
 * share one simple question popup as their subject.
 */
#include "engine/widget/Button.h"
#include "engine/widget/UIKit.h"
#include "game/base/UISounds.h"
#include "game/core/SceneParts.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Widgets.h"
#include "game/services/SoundManager.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/common/UIMessagePopup.h"
#include "tests/support/game/Inspection.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

// A function of two arguments, so that EXPECT_PRED2 can print the whole text and the words sought
// when they are not found.
static bool HasWords(const std::string& text, const char* words) { return text.find(words) != std::string::npos; }

static UIMessagePopup& OpenQuestion(Player& player)
{
	return player.Open<UIMessagePopup>([](UIMessagePopup& popup) {
		popup.SetData("Break", "Go outside?");
		popup.SetYesNoButton("Yes", "No", {});
	});
}

TEST(Game, SkillDescriptionsAreFilledFromTheTables)
{
	Player player({ .account = Account() });
	// With an empty table the loop below would pass without having checked anything.
	ASSERT_FALSE(player.Info().GameTable->UnitSkills.empty());
	for (const UnitSkillRow& skill : player.Info().GameTable->UnitSkills)
		ASSERT_FALSE(HasWords(player.Info().Texts.GetText_UnitSkillDesc(skill), "[Err")) << "skill " << skill.ID;
}

TEST(Game, WhatIsMissingIsAnError)
{
	Player player({ .account = Account() });
	// The errors are announced before they are caused. The seven names match the seven calls below
	// one by one, each through a different way of asking for content.
	for (const char* name :
		{ "No_Text", "No_Filled_Text", "No_Label_Text", "no_sprite", "No/Picture.png", "987654", "No/Tune.ogg" })
		ExpectError(name);
	Text("No_Text");
	Text("No_Filled_Text", 3);
	OpenQuestion(player);
	player.Find("MessagePopup/kTextLabel")->Find<Label>()->SetKey("No_Label_Text");
	player.Find("MessagePopup/kYesBtn")->Find<Sprite>()->SetSprite("no_sprite");
	player.GetWorld().Get<UIKit>().LoadPicture("No/Picture.png");
	UISounds::Instance().PlayUISnd(987654);
	SoundManager::Instance().PlayBattleBgm("No/Tune.ogg", false);
	player.Wait(0.2f);
}

TEST(Game, EachSoundOfAFigureIsHeard)
{
	Player player({ .account = Account() });
	SoundManager& sounds = SoundManager::Instance();
	const std::string names[] = { "heal", "cast", "bell" };
	for (const std::string& name : names) // all in one frame, as a figure is loaded
		sounds.AddAudioClipDic(name, "Sound/Fx/Battle/Common/" + name + ".ogg", eAudioMixerType::Master_SE_Battle_Common);
	// Half a second lets the clips arrive before they are played. They were requested together,
	// and none may be lost to another.
	player.Wait(0.5f);
	for (const std::string& name : names)
	{
		sounds.PlaySnd(eSndType::SE, name);
		EXPECT_TRUE(player.HasHeard("Common/" + name));
	}
}

TEST(Game, AnAccountAndItsLanguageOutliveARestart)
{
	Player player({ .account = Account::Seasoned(), .language = eLANGUAGE::ESP });
	// Read before the restart, since Info() describes the new run afterwards.
	const size_t units = player.Info().UnitList.size();
	const int level = player.Info().UserData.Level;
	player.Restart();
	EXPECT_EQ(player.Info().Texts.Language(), eLANGUAGE::ESP);
	EXPECT_EQ(player.Info().UnitList.size(), units);
	EXPECT_EQ(player.Info().UserData.Level, level);
}

TEST(Player, TypesAndTaps)
{
	Player player({ .account = Account() });
	std::string answer;
	player.Open<UIInputFieldPopup>([&](UIInputFieldPopup& popup) {
		popup.SetData({ .title = "Name", .maxLength = 12 }, [&](const std::string& text) { answer = text; });
	});
	player.Type("kInput", "Wrong");
	// The second text replaces the first: the answer must be this name alone, without "Wrong"
	// before it.
	player.Type("kInput", "미나");
	player.TapText(Text("Confirm"));
	EXPECT_EQ(answer, "미나");
	player.PressBack();
	player.WaitUntilGone<UIInputFieldPopup>();
}

TEST(Player, SaysWhyHeCannotTap)
{
	Player player({ .account = Account() });
	OpenQuestion(player);
	// Each tap below is meant to fail, and the Player keeps trying until his patience is over, so
	// it is cut short.
	player.patience = 1;
	// Turns the exception into its text. A tap that succeeds yields "tapped", which contains none
	// of the words expected, so the check fails then as well.
	const auto failure = [&](const char* path) -> std::string {
		try
		{
			player.Tap(path);
			return "tapped";
		}
		catch (const std::runtime_error& error)
		{
			return error.what();
		}
	};
	EXPECT_PRED2(HasWords, failure("MessagePopup/kOkBtn"), "not on the screen");
	// The same message also lists what can be read on the screen, which shows where the Player was
	// instead.
	EXPECT_PRED2(HasWords, failure("MessagePopup/kOkBtn"), "kTextLabel: Go outside?");
	player.Find("MessagePopup/kYesBtn")->Find<Button>()->SetEnabled(false);
	EXPECT_PRED2(HasWords, failure("MessagePopup/kYesBtn"), "it is disabled");
	// The confirmation opens above the question, so the No button is still there and enabled but
	// can't be reached, and the message names what lies over it.
	CommonUIManager::Instance().ShowSystemConfirm("The bell rings.");
	player.Wait(0.5f);
	EXPECT_PRED2(HasWords, failure("MessagePopup/kNoBtn"), "SystemMessageUnit");
	EXPECT_PRED2(HasWords, failure("MessagePopup/kNoBtn"), "covers it");
}

TEST(Inspection, FindsEachKindOfFlaw)
{
	struct Case
	{
		const char* flaw;
		// A plain function pointer is enough because the lambdas capture nothing. Each gets the
		// popup's text and both buttons and spoils only what its case needs.
		void (*spoil)(Label& text, Object& yes, Object& no);
	};
	const Case cases[] = {
		{ "shows a raw key", [](Label& text, Object&, Object&) { text.SetText("Msg_Lack_Goods"); } },
		{ "shows a placeholder", [](Label& text, Object&, Object&) { text.SetText("Pay {0}?"); } },
		{ "shows a placeholder", [](Label& text, Object&, Object&) { text.SetText("Deals [V1:3001] damage"); } },
		{ "has shrunk", [](Label&, Object& yes, Object&) { yes.FindInTree<Label>()->SetText(std::string(90, 'm')); } },
		{ "is cut off",
			[](Label& text, Object&, Object&) {
				// Clamping keeps the label's size, so 900 letters can't all be shown.
				text.SetOverflow(eOverflow::Clamp);
				text.SetText(std::string(900, 'm'));
			} },
		{ "runs out of",
			[](Label&, Object& yes, Object&) {
				// Here the label grows with its text instead of shrinking it, so even 20 letters
				// are wider than the button, while the shrinking case above needs 90.
				yes.FindInTree<Label>()->SetOverflow(eOverflow::ResizeFreely);
				yes.FindInTree<Label>()->SetText(std::string(20, 'm'));
			} },
		{ "off the screen",
			[](Label&, Object& yes, Object&) {
				yes.SetLocalPosition({ 640, 0, 0 });
			} },
		{ "covers it", [](Label&, Object& yes, Object& no) { yes.SetLocalPosition(no.LocalPosition()); } },
	};
	Player player({ .account = Account() });
	for (const Case& c : cases)
	{
		// A fresh scene for each case keeps the flaw of one from showing up in the next.
		player.OpenScene("Blank");
		Object& popup = OpenQuestion(player).Owner();
		// The popup must have no flaws before it is spoiled, or the flaw found later might not
		// come from the change.
		ASSERT_EQ(Inspect(popup), kNoFlaws);
		c.spoil(*player.Find("MessagePopup/kTextLabel")->Find<Label>(), *player.Find("MessagePopup/kYesBtn"),
			*player.Find("MessagePopup/kNoBtn"));
		// One frame lets the layout take up the change before it is inspected.
		player.Step();
		EXPECT_PRED2(HasWords, testing::PrintToString(Inspect(popup)), c.flaw);
	}
}
