/*
 * Checks that touches, keys and text arriving between two frames reach the game in order, spread
 * over as many frames as they need. Events go straight into Input, and each World::Step() makes
 * the next part of them visible. The last two tests concern real windows and depend on the
 * environment: at most one of them runs, the other is skipped.
 */
#include "engine/device/Input.h"
#include "engine/core/FolderLock.h"
#include "engine/core/Format.h"
#include "engine/device/Window.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fstream>

#include <sys/wait.h>
#include <unistd.h>

TEST(Inputs, EveryPhaseOfATouchHasItsFrame)
{
	World world;
	Input& input = world.Get<Input>();
	// All of it between two frames, as after a hiccup.
	input.Press(0, { 10, 10 });
	input.Move(0, { 30, 10 });
	input.Release(0, { 40, 10 });
	input.Press(0, { 5, 5 });

	struct Case
	{
		eTouchPhase phase;
		float x;
	};
	// Press and move share the first frame, so the touch begins at 30 and not at 10. The release
	// gets the second frame and the new press the third. Nothing is left for the fourth, so the
	// finger rests.
	const Case cases[] = { { eTouchPhase::Began, 30 }, { eTouchPhase::Ended, 40 }, { eTouchPhase::Began, 5 },
		{ eTouchPhase::Stationary, 5 } };
	for (const Case& c : cases)
	{
		world.Step(0.02f);
		ASSERT_EQ(input.Touches().size(), 1u);
		EXPECT_EQ(input.Touches()[0].phase, c.phase);
		EXPECT_EQ(input.PointerPosition().x, c.x);
	}
	input.SetFocus(false);
	world.Step(0.02f);
	EXPECT_EQ(input.Touches()[0].phase, eTouchPhase::Cancelled) << "nothing stays pressed in another window";
	world.Step(0.02f);
	EXPECT_TRUE(input.Touches().empty());
}

TEST(Inputs, SecondFingersCanBeIgnored)
{
	World world;
	Input& input = world.Get<Input>();
	for (const bool allowed : { true, false })
	{
		input.SetMultiTouch(allowed);
		input.Press(0, Vec2(0));
		input.Press(1, Vec2(0));
		world.Step(0.02f);
		EXPECT_EQ(input.Touches().size(), allowed ? 2u : 1u);
		input.Release(0, Vec2(0));
		input.Release(1, Vec2(0));
		// One step shows the lifted fingers as ended and the next removes them, so the second
		// round starts without touches.
		world.Step(0.02f);
		world.Step(0.02f);
	}
}

TEST(Inputs, TheFirstFingerIsAlwaysNumberZero)
{
	Fingers fingers;
	EXPECT_EQ(fingers.NumberOf(17), 0);
	EXPECT_EQ(fingers.NumberOf(18), 1);
	EXPECT_EQ(fingers.NumberOf(17), 0);
	// This frees number 0 while 18 keeps 1, so the next unknown finger gets the lowest free
	// number, 0.
	fingers.Lift(17);
	EXPECT_EQ(fingers.NumberOf(18), 1) << "the second stays the second";
	EXPECT_EQ(fingers.NumberOf(19), 0);
}

TEST(Inputs, KeysAndText)
{
	World world;
	Input& input = world.Get<Input>();
	// Both come before one step, but a frame shows only one of them: down after the first step, up
	// after the second.
	input.KeyDown(eKey::Back);
	input.KeyUp(eKey::Back);
	input.Compose("ㅎ");
	world.Step(0.02f);
	EXPECT_TRUE(input.WentDown(eKey::Back));
	EXPECT_EQ(input.Composition(), "ㅎ");
	input.Type("한");
	world.Step(0.02f);
	EXPECT_TRUE(input.WentUp(eKey::Back));
	EXPECT_FALSE(input.IsDown(eKey::Back));
	EXPECT_EQ(input.Typed(), "한");
	EXPECT_EQ(input.Composition(), "");
}

TEST(Inputs, TextNeverOvertakesTheKeysThatEditIt)
{
	World world;
	Input& input = world.Get<Input>();
	// In the right order, teh loses two letters, t gains he, and the last Backspace leaves th. If
	// the text came first, tehhe would lose three letters and end as te.
	std::string line = "teh";
	for (int i = 0; i < 2; ++i)
	{
		input.KeyDown(eKey::Backspace);
		input.KeyUp(eKey::Backspace);
	}
	input.Type("he");
	input.KeyDown(eKey::Backspace);
	// Three presses, two releases and one text need at most six frames, even if each takes its
	// own.
	for (int frame = 0; frame < 8; ++frame)
	{
		world.Step(0.5f);
		line += input.Typed(); // as a field does: text first, then the keys
		if (input.WentDown(eKey::Backspace))
			line.pop_back();
	}
	EXPECT_EQ(line, "th");
}

TEST(Windows, SayHowToGoOnWithoutADisplay)
{
	if (std::getenv("DISPLAY") != nullptr || std::getenv("WAYLAND_DISPLAY") != nullptr)
		GTEST_SKIP() << "There is a display.";
	try
	{
		Window window({});
		FAIL() << "a window without a display";
	}
	catch (const WindowError& error)
	{
		EXPECT_NE(std::string(error.what()).find("xvfb-run"), std::string::npos) << error.what();
	}
}

TEST(Windows, ABoxEndsWithItsGame)
{
	if (std::getenv("DISPLAY") == nullptr)
		GTEST_SKIP() << "There is no display.";
	const TempFolder folder;
	const pid_t game = fork();
	if (game == 0)
	{
		const FolderLock lock(folder.Path());
		Window::AskInMessageBox("Dravix", "게임", "네", "아니요");
		_exit(0);
	}
	// Linux lists the children of a process here. The box runs as a child of the game, so the list
	// stays empty until it has started.
	const std::string children = Format("/proc/{0}/task/{0}/children", game);
	for (std::string box; box.empty();) // until it is shown
		std::ifstream(children) >> box;
	// SIGKILL cannot be caught, so the game has no chance to close the box itself.
	kill(game, SIGKILL);
	waitpid(game, nullptr, 0);
	const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
	// Each turn tries with a new lock object, which is gone again before the next turn.
	while (FolderLock(folder.Path()).State() != eFolderLock::Held)
		ASSERT_LT(std::chrono::steady_clock::now(), limit) << "The next start would be told that the game is running.";
}
