#pragma once

#include "../../lobby/LobbyPlayer.h"

#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/ProductMessages.h"
#include "game/rules/Goods.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "tests/support/server/ScriptedServer.h"

/// Stands in the lobby.
struct Shopper : Player
{
	explicit Shopper(Account account = Account::Seasoned());
	/// Online, with an account that the server's script describes.
	explicit Shopper(ScriptedServer& server);

	/// From the title.
	void SignIn();
	/// Waits for the reward popup, skipping any cut-scene before it, and closes it.
	void TakeRewards(Line line = Line::current());
	int64_t Gems() { return GetHaveCount(Info(), eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::CASH)); }
	int64_t Gold() { return GetHaveCount(Info(), eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD)); }
	int64_t Items(int id) { return GetHaveCount(Info(), eREWARDTYPE::ITEM, id); }
	/// Two taps in quick succession, wherever the second lands.
	void DoubleTap(std::string_view path);
	void TapIn(Object& row, std::string_view name, Line line = Line::current());
};
