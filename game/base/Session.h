/// What the application asks of the player's state when scenes change, the game rests or it ends. The client state puts
/// itself in place.
#pragma once

#include "engine/core/DateTime.h"
#include "game/base/Singleton.h"
#include "schema/StageEnums.h"

#include <vector>

class GameTable;

/// Decides which reminders the player gets while the game rests.
struct ReminderFacts
{
	const GameTable* tables = nullptr;
	int missingEnergy = 0; // tickets up to the maximum
	int missingArena = 0;
	DateTime serverTime;
	std::vector<DateTime> departmentEnds; // of the school's departments at work
	DateTime nextEnergy;                  // when the first missing one comes
	DateTime nextArena;
};

class Session : public Singleton<Session>
{
public:
	Session() = default;
	virtual ~Session() = default;

	/// The battle that is being prepared.
	virtual eBattleType NextBattle() const = 0;
	/// Forgets which screen the lobby was to open.
	virtual void ResetLobbyOpenUI() = 0;
	/// Whether a server has been joined, and has not ended the session since.
	virtual bool IsConnected() const = 0;
	/// Ends the connection to the servers as a log-out does.
	virtual void Disconnect() = 0;
	/// Drops the player's state and the connection, and changes to the title.
	virtual void MoveToTitle() = 0;

	/// To the settings, what only this device knows of the player.
	virtual void SaveAccount() = 0;
	virtual ReminderFacts Reminders() const = 0;
};
