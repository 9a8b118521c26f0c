/// The connection of a game that has no server to talk to: nothing is ever pending, and starting it is an error.
#pragma once

#include "engine/core/Log.h"
#include "game/state/Connection.h"

class NoConnection : public Connection
{
public:
	void Start(bool /*isOnline*/) override { Log::Error("This game has no server to connect to."); }
	void DropRequests() override {}
	void LogOut() override {}
	void SaveLocalData() override {}
};
