/// Signing in: gate server, login server, then the account. The lobby server follows by itself.
///
///	if (!co_await SvrConnect_Gate() || !co_await SvrConnect_Login())
///		co_return; // the player has been told
///	... the player touches the screen ...
///	const Reply login = co_await Send_ReqAccountAuthLogin();
///
/// Offline that is all. Online the lobby is joined next and the rest of the account is read, which ends in
/// `ScreenPort::OnPost_LoginSuccess`.
#pragma once

#include "game/requests/Request.h"

/// Joins the gate server and has it name a login server.
Request SvrConnect_Gate();
/// Joins that login server. Offline it logs in to the local account.
Request SvrConnect_Login();
/// Loads the account into GameInfo. The caller must not apply the answer's record again: the server's notice of what changed
/// since the last login may have arrived in the same frame.
/// As the account that this device knows, or as a new one.
Request Send_ReqAccountAuthLogin(bool wantsNewAccount = false);

// Moves between servers. The server grants one with a notice, which starts the join.

void SvrConnect_LoginToLobby();
void SvrConnect_LobbyToBattle();
void SvrConnect_BattleToLobby();

/// Signs in to a lobby that was joined again after a loss, ahead of all other requests.
Request Send_ReqReConnectUserInfo();
/// The keep-alive. Sent outside the queue, and only while that is empty.
void Send_ReqPing();
