/*
 * Reports messages that found no handler or could not be read, by name in the log, and tells the
 * listener about the broken ones.
 */
#include "game/requests/ServerLink.h"

#include "engine/core/Log.h"
#include "game/protocol/MessageInfo.h"

std::string MessageName(uint16_t messageId)
{
	const MessageInfo* message = FindMessage(messageId);
	return message ? std::string(message->name) : std::to_string(messageId);
}

void ServerLink::OnNotHandled(uint16_t messageId) { Log::Warning(MessageName(messageId) + " has no handler."); }

void ServerLink::OnBrokenMessage(uint16_t messageId, const std::string& problem)
{
	Log::Warning(MessageName(messageId) + " was dropped: " + problem);
	// Goes to the object given to `Listen`, so that call has to come first.
	Events().DoOnBrokenMessage(messageId);
}
