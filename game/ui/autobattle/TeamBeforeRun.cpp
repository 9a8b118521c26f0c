/*
 * Keeps one team as a line of numbers in the settings store: the deck's ID, its units, then its
 * auto-skill bytes. RememberTeam writes the line; BringTeamBack reads it in the same order and
 * deletes it.
 */
#include "game/ui/autobattle/TeamBeforeRun.h"

#include "game/base/FSaveData.h"
#include "game/requests/StageRequests.h"
#include "game/state/GameInfo.h"

#include <sstream>

/// On the disk, since a run may also end with the game. Another account does not inherit it: see FSaveData::ChangeAccount.
static constexpr std::string_view kTeam = "TeamBeforeRun";

void RememberTeam(const DeckData& team)
{
	std::ostringstream text;
	text << team.DeckID;
	for (const int64_t unit : team.UnitUIDList)
		text << ' ' << unit;
	// Widened to int, as a stream would write a uint8_t as a character.
	for (const int byte : team.DeckAutoSkill.GetAutoData())
		text << ' ' << byte;
	GameInfo::Instance().Settings.Store().SetText(kTeam, text.str());
}

void BringTeamBack()
{
	const GameInfo& info = GameInfo::Instance();
	Settings& store = info.Settings.Store();
	if (!store.Has(kTeam))
		return;
	std::istringstream text(store.GetText(kTeam));
	// Deleted before anything is checked, so a team that cannot be restored is not tried again.
	store.Delete(kTeam);
	DeckData team;
	text >> team.DeckID;
	bool isWhole = true;
	for (int64_t& unit : team.UnitUIDList)
	{
		text >> unit;
		// Zero is an empty place. One missing unit rules out the whole team.
		isWhole = isWhole && (unit == 0 || info.GetUnitData(unit));
	}
	std::vector<uint8_t> bytes;
	for (int byte = 0; text >> byte;)
		bytes.push_back(static_cast<uint8_t>(byte));
	team.DeckAutoSkill.SetAutoData(bytes);
	const DeckRef deck = info.GetDeckData(team.DeckID);
	if (isWhole && deck && deck->UnitUIDList != team.UnitUIDList)
		Send_ReqSetUnitDeck(team);
}
