#include "game/ui/autobattle/TeamBeforeRun.h"

#include "game/requests/StageRequests.h"
#include "game/state/GameInfo.h"

#include <optional>

static std::optional<DeckData> s_team;

void RememberTeam(const DeckData& team) { s_team = team; }

void BringTeamBack()
{
	const std::optional<DeckData> team = std::exchange(s_team, std::nullopt);
	const DeckRef deck = team ? GameInfo::Instance().GetDeckData(team->DeckID) : nullptr;
	if (deck && deck->UnitUIDList != team->UnitUIDList)
		Send_ReqSetUnitDeck(*team);
}
