/*
 * Drives coroutine tasks frame by frame without a world and checks when they run, end and release
 * what they hold. Loop plays the frame, Trace collects words in the order they happen, and Guard
 * adds one when a coroutine's locals are destroyed. In these tests the loop and trace are declared
 * before the scope or slot, so they are still there when its destructor cancels tasks and guards
 * write.
 */
#include "engine/task/Task.h"

#include <gtest/gtest.h>

#include <limits>
#include <thread>

/// What a world does with its tasks in a frame.
struct Loop : TaskLoop
{
	void Step(float seconds)
	{
		BeginFrame(seconds, seconds);
		RunTasks();
		RunEndOfFrame();
	}
};

struct Trace
{
	std::string text;
	void operator()(const char* word) { text += text.empty() ? word : std::string(" ") + word; }
};

/// Writes a word when it is destroyed, as a guard would give something back.
struct Guard
{
	Trace& trace;
	const char* word;
	~Guard() { trace(word); }
};

TEST(Tasks, RunAtOnceUpToTheFirstWait)
{
	Loop loop;
	Trace trace;
	TaskScope scope;
	const auto work = [](Trace& out) -> Task {
		out("start");
		co_await NextFrame();
		out("frame");
		co_await Seconds(0.1f);
		out("later");
	};
	const TaskHandle handle = scope.Start(work(trace));
	EXPECT_EQ(trace.text, "start");
	loop.Step(0.05f);
	EXPECT_EQ(trace.text, "start frame");
	loop.Step(0.05f);
	EXPECT_TRUE(handle.IsRunning());
	// The wait of 0.1 s began in the first step; the last one leaves room for rounding in the sum
	// of the floats.
	loop.Step(0.05f);
	loop.Step(0.05f);
	EXPECT_EQ(trace.text, "start frame later");
	EXPECT_EQ(handle.End(), eTaskEnd::Done);
}

TEST(Tasks, AWaitThatIsNoNumberHoldsNobodyUp)
{
	Loop loop;
	TaskScope scope;
	const auto wait = [](float seconds) -> Task { co_await Seconds(seconds); };
	// A comparison with NaN is false, so a plain test for "enough time has passed" would never let
	// this task go on.
	const TaskHandle none = scope.Start(wait(std::numeric_limits<float>::quiet_NaN()));
	const TaskHandle negative = scope.Start(wait(-1));
	const TaskHandle plain = scope.Start(wait(0.01f));
	loop.Step(0.02f);
	for (const TaskHandle& handle : { none, negative, plain })
		EXPECT_EQ(handle.End(), eTaskEnd::Done);
}

TEST(Tasks, CancellingReleasesGuardsOfEverythingAwaited)
{
	Loop loop;
	Trace trace;
	const auto inner = [](Trace& out) -> Task {
		Guard guard{ out, "inner released" };
		co_await Until([] { return false; });
		out("never");
	};
	const auto outer = [&](Trace& out) -> Task {
		Guard guard{ out, "outer released" };
		co_await inner(out);
		out("never");
	};
	// Declared outside the block, so that it can still be asked after the scope's destructor has
	// cancelled the task.
	TaskHandle handle;
	{
		TaskScope scope;
		handle = scope.Start(outer(trace));
		loop.Step(0.02f);
	}
	EXPECT_EQ(trace.text, "inner released outer released");
	EXPECT_EQ(handle.End(), eTaskEnd::Cancelled);
}

TEST(Tasks, MayStopThemselves)
{
	Loop loop;
	Trace trace;
	TaskSlot slot;
	const auto work = [&](Trace& out) -> Task {
		Guard guard{ out, "released" };
		co_await NextFrame();
		// Cancelling from inside can't destroy the running coroutine. It goes on to its next
		// co_await, and only then is the guard released.
		slot.Cancel();
		out("still here");
		co_await NextFrame();
		out("never");
	};
	slot.Start(work(trace));
	loop.Step(0.02f);
	loop.Step(0.02f);
	EXPECT_EQ(trace.text, "still here released");
}

TEST(Tasks, AwaitSeveral)
{
	Loop loop;
	Trace trace;
	TaskScope scope;
	const auto wait = [](float seconds, int result) -> TaskOf<int> {
		if (seconds > 0)
			co_await Seconds(seconds);
		co_return result;
	};
	const auto fail = []() -> TaskOf<int> {
		co_await NextFrame();
		throw std::runtime_error("no");
	};
	// Captures live in the lambda and not in the coroutine, so work has to exist until the task
	// ends; the loop below waits for that.
	const auto work = [&]() -> Task {
		std::vector<TaskOf<int>> tasks;
		tasks.push_back(wait(0.3f, 1));
		tasks.push_back(wait(0, 2));
		tasks.push_back(wait(0.1f, 3));
		// Results come in the order of the tasks, not of their ends: 1 takes longest and is still
		// first.
		for (const int result : co_await All(std::move(tasks)))
			trace(std::to_string(result).c_str());
		// First gives the index, counted from 0, of whichever ended first: 0.1 s beats 0.5 s, so
		// 1.
		trace(co_await First(Seconds(0.5f), wait(0.1f, 0), Until([] { return false; })) == 1 ? "second won" : "wrong");
		try
		{
			std::vector<TaskOf<int>> failing;
			failing.push_back(wait(9, 1));
			failing.push_back(fail());
			co_await All(std::move(failing));
		}
		catch (const std::runtime_error& error)
		{
			trace(error.what());
		}
		trace(co_await InWorker([] { return std::string("worker"); }) == "worker" ? "worker" : "wrong");
		Answer<int> answer;
		// Set before anyone waits; the await must still receive the 7.
		answer.Set(7);
		trace(co_await answer == 7 ? "answer" : "wrong");
	};
	const TaskHandle handle = scope.Start(work());
	while (handle.IsRunning())
	{
		loop.Step(0.02f);
		std::this_thread::yield(); // the worker needs its turn, too
	}
	EXPECT_EQ(trace.text, "1 2 3 second won no worker answer");
}
