/*
 * Lists visits to the campaign, dungeon, arena and tower screens. The functions above the list
 * bring the account to the moment a screen is about: a full ranking, a found opponent, a battle
 * won or lost, a season under way. They build on one another, so the order of their calls matters
 * where a later one overwrites what an earlier one wrote. Result screens also wait for their
 * buttons before the visit ends.
 */
#include "Sweep.h"

#include "game/state/TowerData.h"
#include "game/ui/arena/ArenaMatching.h"
#include "game/ui/arena/ArenaPopups.h"
#include "game/ui/arena/UIArenaPopup.h"
#include "game/ui/arena/UIArenaSchoolBattleResultPopup.h"
#include "game/ui/stages/CampaignPopups.h"
#include "game/ui/stages/DungeonPopups.h"
#include "game/ui/stages/UIBattleModePopup.h"
#include "game/ui/stages/UIDungeonChallengeDetailPopup.h"
#include "game/ui/tower/TowerPopups.h"
#include "game/ui/tower/UITowerPopup.h"
#include "tests/support/game/Rivals.h"

// Replaces the whole reward list, so rewards from an earlier step don't add up with these.
static void GiveRewards(Player& player)
{
	player.Info().RewardList = { { eREWARDTYPE::GOODS, 0, 1200 }, { eREWARDTYPE::ITEM, 106001, 3 },
		{ eREWARDTYPE::ITEM, 101001, 2 } };
}

// Puts the player second among 200 rivals, at the highest tier, with defence records and a filled
// defence deck.
static void ReachTheTop(Player& player)
{
	GameInfo& info = player.Info();
	// Read from the config, so it stays the highest tier when that changes.
	info.ArenaInfoData->Tier = info.GameConfig.ArenaMaxTier;
	info.ArenaInfoData->Score = 1497;
	info.ArenaInfoData->TopRankCount = 2;
	info.ArenaInfoData->ArenaRankingList = MakeRivals(info, 200);
	// Place 1 counts from 0, so the player stands second, in keeping with the TopRankCount of 2
	// above. It has to follow the line that makes the list, which would replace it.
	info.ArenaInfoData->ArenaRankingList[1].UserUID = info.UserData.UUID;
	info.ServerData.BanUnitIDList = { 7, 19, 18 };
	AddDefenceRecords(info);
	FillDeck(info, info.GameConfig.ArenaDefDeckID);
}

static void FindOpponent(Player& player)
{
	// The player's own defence deck is filled as well, not only the rival's side.
	FillDeck(player.Info(), player.Info().GameConfig.ArenaDefDeckID);
	// Asks for a single rival and takes it from the front of the list.
	player.Info().ArenaInfoData->MatchTeamInfo = MakeRivals(player.Info(), 1).front();
}

// Prepares a won match: the score goes from 140 to 152, a gain of 12. The battle itself comes
// first, and the result is then written over.
static void WinInTheArena(Player& player)
{
	WinABattle(player);
	GiveRewards(player);
	ArenaResultData& result = *player.Info().ArenaResultData;
	result.bWinLose = true;
	result.BeforeTier = 3;
	result.BeforeScore = 140;
	result.AfterScore = 152;
}

// Starts from a won match and turns round what differs: no rewards, bWinLose false, and a score
// that falls from 140 to 131, a loss of 9.
static void LoseInTheArena(Player& player)
{
	WinInTheArena(player);
	// Needed before the loop, which writes into the rivals of the match found here.
	FindOpponent(player);
	for (ArenaUnitInfoData& rival : player.Info().ArenaInfoData->MatchTeamInfo->EnemyInfoList)
		rival.BattleStats.fill(9999);
	// Has to come after WinInTheArena, which has put rewards into the list.
	player.Info().RewardList.clear();
	player.Info().ArenaResultData->bWinLose = false;
	player.Info().ArenaResultData->AfterScore = 131;
}

static void WinInTheTower(Player& player)
{
	WinABattle(player);
	GiveRewards(player);
	// The whole result is replaced, and fields not named here take their defaults. The floor is
	// the same 7 that the Tower visit below hands to the popup.
	player.Info().TowerResultData = { .bWinLose = true, .ClearTurn = 14, .ClearFloor = 7, .StageID = 501007 };
}

// Returns the act and doesn't run it, so one function serves visits at different floors.
static ScreenVisit::Act InTheTower(int floor)
{
	return [floor](Player& player) {
		player.Sleep(TimeSpan::FromDays(20)); // others need their time to get up there
		OpenTowerSeason(player.Info(), floor);
		FillTowerRanking(player.Info(), 0, 12); // for the window that does not ask for it
		// As many as were filled in by the line above.
		player.Info().TowerData->ViewCount = 12;
	};
}

static void WaitForButtons(Player& player)
{
	// The button's object shows first, and the half second after it lets the screen come to rest.
	player.WaitFor("kBackLobbyObj");
	player.Wait(0.5f);
}

static const Visits visits = {
	Visit<UIBattleModePopup>(),
	Visit<UIBattleModePopup>().As("Locked").Given([](Player& player) { player.Info().UserData.Level = 3; }),
	Visit<UICampaignStageListPopup>(),
	Visit<UICampaignStageListPopup>().As("Cleared").Given(
		[](Player& player) { player.Info().LastCampaignStageTableID = 101001; }),
	Visit<UICampaignStageListPopup>().As("Challenge").Given([](Player& player) {
		// Differs from the visit above only in the stage that was cleared last.
		player.Info().LastCampaignStageTableID = 602001;
	}),
	Visit<UICampaignEpisodeListPopup>([](auto& picker) { picker.SetData(1, {}); }),
	Visit<UIDungeonChallengeDetailPopup>([](auto& popup) {
		popup.SetData(601001, { 1, 2, 3 });
	}),
	Visit<UIDungeonChallengeDetailPopup>([](auto& popup) {
		popup.SetData(701001, { 2, 4 });
	}).As("Dungeon"),

	Visit<UIArenaPopup>(),
	Visit<UIArenaPopup>().As("Defended").Given([](Player& player) {
		// Only the defence deck is filled, which sets this visit apart from the plain one.
		FillDeck(player.Info(), player.Info().GameConfig.ArenaDefDeckID);
	}),
	Visit<UIArenaPopup>().As("Top").Given(ReachTheTop),
	Visit<UIArenaRankingPopup>().Given(ReachTheTop),
	Visit<UIArenaMatchingPopup>().Given(FindOpponent),
	// Its pause begins anew, or the shortest would be over before the sweep looks.
	Visit<UIArenaMatchingWaitPopup>().Then([](Player& player) { player.Screen<UIArenaMatchingWaitPopup>()->InitComponent(); }),
	Visit<UIArenaTierUpDownPopup>([](auto& popup) {
		const GameTable& tables = *GameInfo::Instance().GameTable;
		// Shows a rise from tier 5 to tier 6, with the score going from 294 to 306. Both rows are
		// followed unchecked and must be in the table.
		popup.SetTierData(*tables.FindArenaPvP(5), *tables.FindArenaPvP(6), 294, 306);
	}),
	Visit<UIArenaNewSeasonPopup>([](auto& popup) { popup.SetData(1497, 16, 4); }),
	Visit<UIArenaSchoolBattleResultPopup>().Given(WinInTheArena).Then(WaitForButtons),
	Visit<UIArenaSchoolBattleResultPopup>().As("Lost").Given(LoseInTheArena).Then(WaitForButtons),
	Visit<UIArenaSchoolBattleResultPopup>([](auto& popup) { popup.SetData(true, 7); })
		.As("Tower")
		.Given(WinInTheTower)
		.Then(WaitForButtons),

	Visit<UITowerPopup>().Given(InTheTower(6)),
	Visit<UITowerPopup>().As("Ranking").Given(InTheTower(19)),
	Visit<UITowerRankingPopup>().Given(InTheTower(19)),
	Visit<UITowerRewardPopup>(),
	Visit<UITowerRewardPopup>().As("Floors").Then([](Player& player) { player.Tap("FloorTab"); }),
	Visit<UITowerBattleInfoPopup>([](auto& popup) { popup.SetData(StageInfoData(GameInfo::Instance(), 501010)); }),
	Visit<UITowerNewSeasonPopup>([](auto& popup) { popup.SetData(2, 43); }).Given([](Player& player) {
		// The rewards come from the account, while the numbers in the popup's callback are handed
		// over directly.
		GiveRewards(player);
		player.Info().TowerData->Floor = 21; // where the new climb begins
	}),
};
