/// Answers the application about the player's state: when scenes change, when the game rests, and when it ends.
#pragma once

#include "game/base/Session.h"

class GameInfo;

class GameSession : public Session
{
public:
	explicit GameSession(GameInfo& info) : _info(info) {}

	eBattleType NextBattle() const override;
	void ResetLobbyOpenUI() override;
	bool IsConnected() const override;
	void Disconnect() override;
	void MoveToTitle() override;
	void SaveAccount() override;
	ReminderFacts Reminders() const override;

private:
	GameInfo& _info;
};
