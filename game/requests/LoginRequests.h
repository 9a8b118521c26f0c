/// Signing in: gate server, login server, then the account. The lobby server follows by itself.
///
///	if (!co_await SvrConnect_Gate() || !co_await SvrConnect_Login())
///		co_return; // the player has been told
///	... the player touches the screen ...
///	const Reply login = co_await Send_ReqAccountAuthLogin();
///	if (const auto* account = login.Record<PktMsgDetailUser>()) // online only
///		info.SetPktMsgDetailUser(*account);
#pragma once

#include "game/requests/Request.h"

/// Joins the gate server and has it name a login server.
Request SvrConnect_Gate();
/// Joins that login server. Offline it logs in to the local account.
Request SvrConnect_Login();
/// Online the record is a `PktMsgDetailUser`, which the caller applies at once, in a callback: the server's notice of what
/// changed since the last login may arrive in the same frame.
Request Send_ReqAccountAuthLogin();
/// The keep-alive. Sent outside the queue, and only while that is empty.
void Send_ReqPing();
