/// The way to the servers, as far as the player's state has a say in it: it begins with the game and ends at the title.
/// The requests put theirs in place.
#pragma once

#include "game/base/Singleton.h"

class Connection : public Singleton<Connection>
{
public:
	Connection() = default;
	virtual ~Connection() = default;

	/// Prepares the network, or the server inside the program: GameInfo::NetFlag says which.
	virtual void Start() = 0;
	/// Whether a server has been joined, and has not ended the session since.
	virtual bool IsUp() const = 0;
	/// Forgets what was asked and not answered, with the sign that shows the player waiting.
	virtual void DropRequests() = 0;
	/// Leaves the servers as a log-out does. Only called when playing online.
	virtual void LogOut() = 0;
	/// Writes the offline account to the settings.
	virtual void SaveLocalData() = 0;
};
