/*
 * Turns an error into one log line, led by the owner's name where there is one.
 */
#include "engine/task/Fault.h"

#include "engine/core/Log.h"
#include "engine/task/TaskOwner.h"

static std::string Describe(const std::exception_ptr& error)
{
	try
	{
		// An exception_ptr shows its content only when thrown again; it must not be null.
		std::rethrow_exception(error);
	}
	catch (const std::exception& exception)
	{
		return exception.what();
	}
	catch (...)
	{
		return "an unknown error";
	}
}

void LogFault(std::string_view what, const TaskOwner* owner, const std::exception_ptr& error)
{
	std::string text;
	if (owner != nullptr)
		text = owner->FaultName() + ": ";
	Log::Error(text + std::string(what) + " failed: " + Describe(error));
}
