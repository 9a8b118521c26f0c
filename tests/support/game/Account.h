/// A prepared account, on top of what a new player is given:
///
///     Account().Level(20).Goods(eGOODSTYPE::GOLD, 0).Unit(7, 10).Item(101001, 3).ClearedChapters(1)
#pragma once

#include "schema/ItemEnums.h"

#include <cstdint>
#include <functional>
#include <vector>

class GameInfo;

class Account
{
public:
	/// Some weeks into the game: every pupil, some of every item, two chapters cleared. Screens have something to show.
	static Account Seasoned();

	Account& Level(int level);
	Account& Goods(eGOODSTYPE kind, int64_t amount);
	Account& Tickets(eTICKETTYPE kind, int64_t amount);
	Account& Unit(int tableId, int level = 1);
	Account& Item(int tableId, int count);
	/// Every stage of the story up to that chapter, with three stars.
	Account& ClearedChapters(int last);
	/// Anything else.
	Account& With(std::function<void(GameInfo&)> change);

	/// Has the offline server create it, past the tutorial, and logs in. The tables must be loaded.
	void Create(GameInfo& info) const;
	/// To the account that this device has.
	static void LogIn();

private:
	std::vector<std::function<void(GameInfo&)>> _changes;
};
