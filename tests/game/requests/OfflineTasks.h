/// Fixture: an offline account with a task loop, for what waits.
#pragma once

#include "engine/task/Task.h"
#include "tests/support/model/OfflineTest.h"

struct OfflineTasks : OfflineTest
{
	TaskLoop loop;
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
		// Gives the task up to 100 frames, ten seconds of game time, before it counts as hanging.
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
	// Wraps a task with a result as a plain one, so both overloads share one loop. The result must
	// outlive the task.
	static Task Store(TaskOf<bool> task, bool& result) { result = co_await std::move(task); }
};
