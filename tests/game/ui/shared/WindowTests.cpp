/*
 * Checks what a tap next to a popup does: it closes the upper window, counts as a refusal for a
 * question, and leaves a notice or typed text alone. A popup that has just appeared ignores such
 * taps for a moment, so timing decides the outcome of these tests.
 */
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/lobby/guide/UIGuidePopup.h"
#include "game/ui/lobby/mail/UIMailPopup.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

static constexpr Vec2 kBeside{ 0.03f, 0.5f };

class Windows : public testing::Test
{
protected:
	// Waits out the moment in which a new window ignores taps, then reports whether the tap
	// changed the top screen.
	bool ClosesBeside()
	{
		const eScreen top = player.TopScreen();
		player.Wait(1);
		player.TapAt(kBeside);
		player.Settle();
		return player.TopScreen() != top;
	}

	Player player{ { .account = Account::Seasoned() } };
};

TEST_F(Windows, ATapBesideClosesOnlyTheUpperOne)
{
	player.Open<UIMailPopup>();
	player.Open<UIGuidePopup>();
	player.Wait(1);
	player.TapAt(kBeside);
	player.WaitUntilGone<UIGuidePopup>();
	player.TapAt(kBeside); // the second half of a double tap
	player.Settle();
	// An assertion, because the next check would say nothing if another screen were on top.
	ASSERT_EQ(player.TopScreen(), eScreen::MailPopup);
	EXPECT_TRUE(ClosesBeside());
}

TEST_F(Windows, TheSecondTapOfADoubleTapDoesNotCloseWhatTheFirstHasOpened)
{
	player.Open<UIMailPopup>();
	player.TapAt(kBeside);
	player.Settle();
	EXPECT_EQ(player.TopScreen(), eScreen::MailPopup);
}

TEST_F(Windows, ATapBesideAQuestionIsANoAndANoticeWaits)
{
	bool isAgreed = false, isRefused = false;
	AskConfirm(
		"", "", [&] { isAgreed = true; }, [&] { isRefused = true; });
	player.WaitFor<UIMessagePopup>();
	EXPECT_TRUE(ClosesBeside());
	EXPECT_TRUE(isRefused);
	AskLoss("", "", [&] { isAgreed = true; });
	player.WaitFor<UIMessagePopup>();
	EXPECT_TRUE(ClosesBeside());
	EXPECT_FALSE(isAgreed);
	ShowMessage("", "");
	player.WaitFor<UIMessagePopup>();
	EXPECT_FALSE(ClosesBeside());
}

TEST_F(Windows, WhatIsTypedIsNotLost)
{
	player.Open<UIInputFieldPopup>(
		[](UIInputFieldPopup& popup) { popup.SetData({ .title = "", .maxLength = 16 }, [](const std::string&) {}); });
	player.Type("kInput", "Hana");
	EXPECT_FALSE(ClosesBeside()) << "This tap ends the typing.";
	EXPECT_FALSE(ClosesBeside());
	player.Type("kInput", "");
	ClosesBeside();
	// The first tap after emptying the field may just end the typing or already close the popup.
	// Both are accepted, and a second tap is made only if the popup is still there.
	EXPECT_TRUE(player.Screen<UIInputFieldPopup>() == nullptr || ClosesBeside());
}
