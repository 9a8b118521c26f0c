/*
 * Reports a port that is missing, and frees the default instance that a holder owns.
 */
#include "game/base/Singleton.h"

#include "engine/core/Log.h"

#include <cstring>
#include <stdexcept>
#include <string>
#include <utility>

void FailOnMissingPort(const std::type_info& port)
{
	// The global class Session is "7Session" here; skipping the digits leaves "Session".
	const char* mangled = port.name(); // the length of the name, then the name
	const std::string message =
		"Nobody has put the port " + std::string(mangled + std::strspn(mangled, "0123456789")) + " in place.";
	Log::Error(message);
	throw std::logic_error(message);
}

void MadeInstance::Hold(void* made, void (*drop)(void*))
{
	Drop();
	_made = made;
	_drop = drop;
}

void MadeInstance::Drop()
{
	// The pointer is cleared before the call, so a destructor that comes back here deletes nothing
	// twice.
	if (void* made = std::exchange(_made, nullptr))
		_drop(made);
}
