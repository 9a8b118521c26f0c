/*
 * Answers the application mostly by passing each question on to the shared GameInfo or to the
 * single Connection, and keeps nothing of its own but the reference to the former. Only the
 * reminders take work here: ticket shortfalls, refill times and the ends of department work are
 * gathered into one value.
 */
#include "game/state/GameSession.h"

#include "game/rules/Levels.h"
#include "game/state/Connection.h"
#include "game/state/DepartmentData.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

#include <algorithm>

eBattleType GameSession::NextBattle() const { return _info.BattleOrder.BattleType; }
void GameSession::ResetLobbyOpenUI() { _info.ResetLobbyOpenUI(); }
void GameSession::MoveToTitle() { _info.MoveToTitle(); }
void GameSession::SaveAccount() { _info.SaveAccount(); }

bool GameSession::IsConnected() const { return Connection::Instance().IsUp(); }

void GameSession::Disconnect()
{
	if (_info.NetFlag)
		Connection::Instance().LogOut();
}

static int Missing(const GameInfo& info, eTICKETTYPE type)
{
	const int64_t missing = GetMaxTicket(info, type) - info.UserData.Ticket[static_cast<size_t>(type)];
	// Holding more than the maximum counts as nothing missing: 12 of 10 gives 0, 3 of 10 gives 7.
	// The upper bound also makes the narrowing to int lossless.
	return static_cast<int>(std::clamp<int64_t>(missing, 0, 1'000'000));
}

ReminderFacts GameSession::Reminders() const
{
	ReminderFacts facts;
	// Borrowed from the shared pointer, so the facts must not be used after the table is released.
	facts.tables = _info.GameTable.get();
	facts.missingEnergy = Missing(_info, eTICKETTYPE::AP);
	facts.missingArena = Missing(_info, eTICKETTYPE::ARENA_BATTLE);
	facts.serverTime = GetCurrentServerTime(_info);
	facts.nextEnergy = _info.UserData.TicketRemainTime[static_cast<size_t>(eTICKETTYPE::AP)];
	facts.nextArena = _info.UserData.TicketRemainTime[static_cast<size_t>(eTICKETTYPE::ARENA_BATTLE)];
	// Slots without an end time have nothing to wait for and add no entry.
	for (const DepartmentSlotRef& slot : _info.DepartmentSlotList)
		if (slot->EndTime.IsSet())
			facts.departmentEnds.push_back(slot->EndTime);
	return facts;
}
