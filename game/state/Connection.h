/// The way to the servers, as far as the player's state has a say in it: it begins with the game and ends at the title.
/// The requests put theirs in place; without it the game plays alone, which suits tests.
#pragma once

#include "game/base/Singleton.h"

class Connection : public Singleton<Connection>
{
public:
	Connection() = default;
	virtual ~Connection() = default;

	/// Prepares the network, or the server inside the program.
	virtual void Start(bool /*isOnline*/) {}
	/// Forgets what was asked and not answered, with the sign that shows the player waiting.
	virtual void DropRequests() {}
	/// Leaves the servers as a log-out does. Only called when playing online.
	virtual void LogOut() {}
	/// Writes the offline account to the settings.
	virtual void SaveLocalData() {}
};
