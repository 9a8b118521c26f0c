/// Connects to the servers, signs the player in at a touch, and leaves for the lobby or the tutorial battle.
#pragma once

#include "game/base/AutoLogin.h"
#include "game/requests/Request.h"

#include <optional>
#include <string>

class TitleUIManager;

/// Joins the gate and then the login server. Offline there is nothing to join.
TaskOf<Reply> ConnectServer();
/// What the player reads about a refused login or link.
std::string LoginErrorText(int result);

class TitleLogin
{
public:
	explicit TitleLogin(TitleUIManager& title) : _title(title) {}

	/// Signs in, through that account if there is one.
	void Start(std::optional<AccountLink> link);
	/// Signs in as a new account. The old one is forgotten once the server has made it.
	void StartAnew();
	void Cancel() { _running.Cancel(); }
	bool IsRunning() const { return _running.IsRunning(); }
	/// The account is complete.
	void Finish() { _running.Start(EnterGame()); }
	/// Connects first where needed, and opens the screen for account codes.
	Task ShowAccounts();

private:
	Task Run(std::optional<AccountLink> link, bool wantsNewAccount);
	void Refuse(const Reply& reply);
	Task EnterGame();

	TitleUIManager& _title;
	TaskSlot _running; // from the touch until the scene ends or the login fails; it holds the input block
};
