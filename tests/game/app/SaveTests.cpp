/*
 * Checks what a player meets when progress cannot be written or the save file is damaged. The
 * first test sends a request while a FullDisk lives and follows the message until saving works
 * again. The second spoils one data folder step by step and asks after each step what would be
 * offered at the start; its steps build on one another, so their order matters.
 */
#include "game/app/StartFault.h"
#include "game/requests/ProgressRequests.h"
#include "tests/support/FullDisk.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

#include <fstream>

namespace fs = std::filesystem;

TEST(Saves, NothingIsAnsweredThatCannotBeSavedAndThePlayerReadsWhy)
{
	ExpectError("could not be saved");
	Player player({ .account = Account().With([](GameInfo& info) { info.UserData.TutorialStep = eTutorialStep::Lobby_11001; }) });
	// Declared outside the block, because the answer comes only after the FullDisk is gone.
	Request request;
	{
		const FullDisk full;
		request = Send_ReqSetTutorialVal(eTutorialStep::Lobby_13001);
		// The button tries again: a second failure has to bring the message back and still leave
		// the request unanswered.
		for (int attempt = 0; attempt < 2; attempt++)
		{
			player.WaitForText("Your progress cannot be saved.");
			player.TakePicture("save-failed");
			EXPECT_EQ(request.Outcome(), nullptr);
			player.Tap("SystemMessageUnit/kOkBtn");
			player.Wait(0.5f);
		}
	}
	player.Tap("SystemMessageUnit/kOkBtn");
	player.WaitForText(Text("Msg_Save_Works"));
	player.Wait(0.1f);
	ASSERT_NE(request.Outcome(), nullptr);
	EXPECT_TRUE(*request.Outcome());
	player.Restart();
	EXPECT_EQ(player.Info().UserData.TutorialStep, eTutorialStep::Lobby_13001);
}

TEST(Saves, ADamagedAccountIsOfferedBackAndNeverReplacedUnasked)
{
	ExpectError("its last good copy takes its place");
	const TempFolder folder;
	const fs::path save = folder / "settings.db";
	// Opening with both in and out keeps the content, where out alone would empty the file. Only
	// the first byte is overwritten.
	const auto spoil = [&] { std::fstream(save, std::ios::in | std::ios::out).seekp(0).put('?'); };
	const auto ask = [&] { return AskAboutDamagedSave(folder.Path(), eSystemLanguage::Other); };
	{
		const Player player({ .account = Account().Goods(eGOODSTYPE::GOLD, 4711), .data = folder.Path() });
	}
	EXPECT_FALSE(ask());
	spoil();
	ASSERT_TRUE(ask());
	EXPECT_EQ(ask()->yes, "Play on");
	const auto findFault = [&] {
		const FolderLock lock(folder.Path());
		return FindStartFault(lock, folder.Path(), DRAVIX_BUILD_DIR "/game", eSystemLanguage::Other);
	};
	// A damaged file with a good copy beside it does not count as a fault that prevents the start.
	EXPECT_EQ(findFault(), "");
	{
		const FullDisk full;
		EXPECT_TRUE(findFault().starts_with("The game cannot write")) << "the copy is sound, but cannot be opened now";
	}
	{
		Player player({ .data = folder.Path() });
		player.Tap("kBtnStart");
		player.WaitFor("MainPopup");
		EXPECT_EQ(player.Info().UserData.Goods[0], 4711);
		EXPECT_TRUE(fs::exists(save.string() + ".damaged1"));
	}
	spoil();
	// Without the copy there is nothing to play on from, so the same question now offers a new
	// game.
	fs::remove(Settings::CopyOf(save));
	ASSERT_TRUE(ask());
	EXPECT_EQ(ask()->yes, "New game");
	EXPECT_FALSE(fs::exists(save.string() + ".damaged2")) << "not before the player has answered";

	// A folder in the file's place cannot be opened as a file, which brings the fault without a
	// FullDisk.
	fs::remove(save);
	fs::create_directory(save);
	EXPECT_TRUE(findFault().starts_with("The game cannot write to its data folder"));
}
