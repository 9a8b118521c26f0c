/*
 * Races the show against a time limit: any winner but index 0 is logged as overdue, and exceptions
 * are caught and logged.
 */
#include "game/battle/scene/flow/Perform.h"

#include "engine/core/Log.h"
#include "engine/task/Fault.h"

static constexpr float kPatience = 45; // seconds of game time

Task Perform(Task show, const char* what)
{
	try
	{
		First race(std::move(show), Seconds(kPatience));
		const size_t winner = co_await race;
		if (winner != 0)
			Log::Error(std::string("Battle: ") + what + " did not end");
	}
	catch (...)
	{
		LogFault(std::string("Battle: ") + what, nullptr, std::current_exception());
	}
}
