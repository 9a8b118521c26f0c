/// Fixture: an offline account with a task loop, and ports that stand in for the screens.
#pragma once

#include "game/requests/flows/FlowPorts.h"
#include "tests/support/model/OfflineTest.h"
#include "tests/support/server/RecordingRequestPorts.h"

struct RecordingFlowPorts : FlowPorts
{
	explicit RecordingFlowPorts(RecordingRequestPorts& stack) : screens(stack) {}

	RecordingRequestPorts& screens;
	std::vector<ScreenRequest> shown;
	std::vector<eGachaScene> cutScenes;
	std::vector<std::string> ordered;

	Task ShowScreen(ScreenRequest request) override
	{
		// The new screen replaces whatever was open and stays open after this task ends. A test
		// closes it by clearing the open list, which lets a waiting flow go on.
		screens.open = { request.Screen() };
		shown.push_back(std::move(request));
		co_return;
	}
	void PlayGacha(eGachaScene scene) override { cutScenes.push_back(scene); }
	TaskOf<bool> BuyProductID(std::string productId) override
	{
		ordered.push_back(productId);
		// Records the order and reports failure, so no store purchase ever completes here.
		co_return false;
	}
	std::string GetProductPrice(const std::string&) const override { return {}; }
	void LogUniqueEvent(eAnalyticsLogEvent, int) override {}
};

struct FlowTest : OfflineTest
{
	TaskLoop loop;
	RecordingRequestPorts screens;
	RecordingFlowPorts flows{ screens };
	// Declared last and so destroyed first, while the loop and ports that its tasks use still
	// exist.
	TaskScope tasks;

	void Step(int frames = 2)
	{
		for (int i = 0; i < frames; i++)
		{
			loop.BeginFrame(0.1, 0.1);
			loop.RunTasks();
		}
	}
	void Finish(Task task)
	{
		tasks.Start(std::move(task));
		// Stops as soon as the task is done; 100 frames is the limit after which it counts as
		// hanging.
		for (int frame = 0; frame < 100 && !tasks.IsEmpty(); frame++)
			Step(1);
		ASSERT_TRUE(tasks.IsEmpty()) << "It hangs.";
	}
	bool Finish(TaskOf<bool> task)
	{
		bool result = false;
		Finish(Store(std::move(task), result));
		return result;
	}

private:
	static Task Store(TaskOf<bool> task, bool& result) { result = co_await std::move(task); }
};
