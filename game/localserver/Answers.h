/// Base of the offline server's families of answers.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

class GameInfo;
class Ledger;
class LocalAccount;

/// Results of the offline server.
namespace LocalResult
{
inline constexpr int kSuccess = 0;
inline constexpr int kMissing = 1;      // a row or record that the request needs; nothing was granted or taken
inline constexpr int kNoCandidate = -1; // a portal has nothing of the rarity that was drawn
inline constexpr int kWrongPortal = -2; // it gives neither units nor weapons
} // namespace LocalResult

class Answers
{
public:
	Answers(GameInfo& info, LocalAccount& account, Ledger& ledger) : _info(info), _account(account), _ledger(ledger) {}

protected:
	/// How every answer that changed the account ends: it is on the disk before any screen can show it.
	int Commit();

	GameInfo& _info;
	LocalAccount& _account;
	Ledger& _ledger;
};
