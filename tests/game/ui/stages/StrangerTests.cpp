// Names of other players, as the servers hand them on, where arena and tower show them.
#include "game/protocol/ValueRecords.h"
#include "game/ui/arena/ArenaPopups.h"
#include "game/ui/arena/UIArenaPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "game/ui/tower/TowerPopups.h"
#include "tests/support/game/Inspection.h"
#include "tests/support/game/NastyTexts.h"
#include "tests/support/game/Player.h"
#include "tests/support/game/Rivals.h"

#include <gtest/gtest.h>

// One text goes into all three name fields of a user record, and that record is then written into
// the ranked rivals, the attack log and the tower ranking. A round therefore shows a single kind
// of text wherever these screens print a name, and the trace says which one failed.
TEST(Strangers, AreNamedWithoutHarm)
{
	Player player({ .account = Account::Seasoned() });
	GameInfo& info = player.Info();
	ArenaInfoData& arena = *info.ArenaInfoData;
	arena.Tier = info.GameConfig.ArenaMaxTier;
	arena.ArenaRankingList = MakeRivals(info, 5);
	OpenTowerSeason(info, 19);
	FillTowerRanking(info, 0, 5);
	AddDefenceRecords(info);
	FillDeck(info, info.GameConfig.ArenaDefDeckID);
	for (const auto& [name, text] : NastyTexts())
	{
		SCOPED_TRACE(name);
		PktMsgComUser::Piece user;
		user.nick_.str_ = user.sch_.str_ = user.schTag_.str_ = text;
		for (ArenaMatchUserInfoData& rival : arena.ArenaRankingList)
			rival.SetPktUser(info, user);
		for (ArenaBattleLogInfoData& attack : arena.ArenaLogDataList)
			attack.UserInfoData.SetPktUser(info, user);
		for (TowerRankingData& climber : info.TowerData->TowerRankingDic[0])
			climber.UserInfo.SetPktMsg(info, user);
		// Taken only after the rivals have been renamed, so that the opponent in the battle
		// details carries this round's text as well.
		arena.MatchTeamInfo = arena.ArenaRankingList.front();

		const auto check = [&](FComponent& screen) {
			Flaws flaws = Inspect(screen.Owner());
			std::erase_if(flaws, [](const std::string& flaw) { // longer than any name that the servers take
				return flaw.find("has shrunk") != std::string::npos || flaw.find("is cut off") != std::string::npos;
			});
			EXPECT_EQ(flaws, kNoFlaws);
			// Every screen is closed before the next one opens. The next round thus opens its
			// screens anew, after the data has been given the next text.
			player.PressBack();
			player.Settle();
		};
		check(player.Open<UIArenaPopup>());
		check(player.Open<UIArenaRankingPopup>());
		check(player.Open<UITowerRankingPopup>());
		check(player.Open<UIBattleDetailPopup>([](auto& screen) { screen.SetArenaData(eBattleSettingType::ARENA_ATTACK); }));
	}
}
