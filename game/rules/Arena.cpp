/*
 * Judges the player's arena tier, what a fight is worth in points and whether the defence team may
 * fight, and finishes recorded battles for playback. The score rules read the tier and score in
 * ArenaInfoData and the ArenaPvPs table, whose rows must rise by ReqScore. The ban checks build on
 * one another: the tier decides whether bans apply, then each unit is looked up in the season's
 * list. MakeArenaReplay copies a recording, sets its outcome, closes it and then fills in both
 * teams.
 */
#include "game/rules/Arena.h"

#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/Decks.h"
#include "game/rules/Pictures.h"
#include "game/rules/Store.h"
#include "game/state/ArenaData.h"
#include "game/state/GameInfo.h"
#include "game/state/ReplayData.h"
#include "game/state/ServerTime.h"

#include <climits>

// Stops at the first tier that asks for more than the score and takes the one before it. With
// thresholds of 0, 1000 and 1200, a score of 1100 stops at the third row and gives the second. A
// score below the first threshold still gives the first row.
const ArenaPvPRow* GetCurrentArenaTierData(const GameInfo& info, int score)
{
	const auto& tiers = info.GameTable->ArenaPvPs;
	if (tiers.empty())
		return nullptr;
	size_t next = 0;
	while (next < tiers.size() && tiers[next].ReqScore <= score)
		next++;
	return &tiers[next == 0 ? 0 : next - 1];
}

const ArenaPvPRow* GetCurrentArenaTier(const GameInfo& info)
{
	const ArenaPvPRow* tier = info.GameTable->FindArenaPvP(info.ArenaInfoData->Tier);
	return tier ? tier : GetCurrentArenaTierData(info, info.ArenaInfoData->Score);
}

std::string GetArenaTierName(const GameInfo& info, int tierId)
{
	const ArenaPvPRow* tier = info.GameTable->FindArenaPvP(std::max(tierId, 1));
	if (!tier)
		return {};
	const std::string& name = info.Texts.GetText(Format("ArenaTierType_{0}", tier->TierMain));
	return tier->TierSub >= 1 ? info.Texts.GetText("Option_Info_ArenaTier", name, tier->TierSub) : name;
}

Color GetArenaTierColor(eArenaTier tier)
{
	switch (tier)
	{
	case eArenaTier::Bronze:
		return GetHexColor("F7C091");
	case eArenaTier::Silver:
		return GetHexColor("CACDD7");
	case eArenaTier::Gold:
		return GetHexColor("E7D183");
	case eArenaTier::Platinum:
		return GetHexColor("79EBE5");
	case eArenaTier::None:
		break;
	}
	return GetHexColor("FFFFFF");
}

// An opponent who is ahead makes a win worth more and a loss cost less. With a base of 20 and a
// gap of 100, one who leads by 300 gives 23 for a win and 17 for a loss. The tier's rate comes
// after the limits, so the result may lie outside them.
int GetArenaResultScore(const GameInfo& info, bool isWin, float opponentScore)
{
	const GameConfig& config = info.GameConfig;
	const float lead =
		(opponentScore - static_cast<float>(info.ArenaInfoData->Score)) / static_cast<float>(config.ArenaPvPGetArenaPTGap);
	float points = static_cast<float>(config.ArenaPvPGetArenaPTBase) + (isWin ? lead : -lead);
	points = std::min(points, static_cast<float>(config.ArenaPvPGetArenaPTMax));
	points = std::max(points, static_cast<float>(config.ArenaPvPGetArenaPTMin));
	if (const ArenaPvPRow* tier = GetCurrentArenaTier(info))
		points *= tier->ScoreRate;
	// Fractions go against the player: at a rate of 1.1, a win of 23 becomes 25.3 and gives 25,
	// while a loss of 17 becomes 18.7 and costs 19.
	if (isWin)
		return FloorToInt(points);
	const auto& tiers = info.GameTable->ArenaPvPs; // nobody falls below the lowest one
	return std::min(CeilToInt(points), tiers.empty() ? INT_MAX : std::max(info.ArenaInfoData->Score - tiers[0].ReqScore, 0));
}

bool IsCheckArenaSeason(const GameInfo& info)
{
	const DateTime end = info.ServerData.ArenaSeasonEndTime, entered = info.ArenaInfoData->UserEndTime;
	// A player with no end time stored passes. One whose stored end differs from the current
	// season's fails even while that season runs.
	if (GetCurrentServerTime(info) <= end && (!entered.IsSet() || entered == end))
		return true;
	ShowTimeOutMessage(info);
	return false;
}

// Teams ---------------------------------------------------------------------------------------------------------------

bool MayAskForRematch(const GameInfo& info, const ArenaBattleLogInfoData& record)
{
	return !record.UserInfoData.bWinFlag && record.RevengeUUID > 0 && record.RevengeTime >= GetCurrentServerTime(info);
}

bool IsArenaBanFlag(const GameInfo& info) { return info.ArenaInfoData->Tier >= info.GameConfig.ArenaBanUnitTierMin; }

bool IsArenaBanUnit(const GameInfo& info, int unitTableId)
{
	return std::ranges::count(info.ServerData.BanUnitIDList, unitTableId) > 0;
}

bool HasArenaBanUnit(const GameInfo& info, const DeckData& deck)
{
	return IsArenaBanFlag(info) && std::ranges::any_of(GetDeckUnits(info, deck), [&info](const UnitData* unit) {
		return IsArenaBanUnit(info, unit->TableID);
	});
}

int GetDefencePower(const GameInfo& info)
{
	DeckData deck = GetDeckListByMaxCnt(info, info.GameConfig.ArenaDefDeckID, info.GameConfig.ArenaPvPUnitCnt);
	// A banned unit's id becomes 0 instead of being erased, so the others keep their positions in
	// the deck.
	for (const UnitData* unit : GetDeckUnits(info, deck))
		if (IsArenaBanFlag(info) && IsArenaBanUnit(info, unit->TableID))
			std::ranges::replace(deck.UnitUIDList, unit->UnitUID, 0);
	return GetDeckPower(info, &deck);
}

bool IsCheckArenaDefTeam(const GameInfo& info, const std::function<void()>& changeTeam)
{
	const DeckData deck = GetDeckListByMaxCnt(info, info.GameConfig.ArenaDefDeckID, info.GameConfig.ArenaPvPUnitCnt);
	if (HasArenaBanUnit(info, deck))
		Screens().ShowMessage(info.Texts.GetText("NoticeTitle"), info.Texts.GetText("OnAck_DefenceBanChar"), changeTeam);
	else if (GetDeckUnits(info, deck).empty())
	{
		// An empty std::function throws when called, and the parameter is empty by default.
		if (changeTeam) // first: a new screen closes the toasts
			changeTeam();
		Screens().ShowToast(info.Texts.GetText("Arena_DefenceTeam_Err_None"));
	}
	else
		return true;
	return false;
}

// Closing a replay twice changes nothing more: the padding, the final action and its flag are
// added only where they are absent.
void CloseArenaReplay(ReplayData& replay)
{
	// Records are shared between copies of a replay, so the last one is replaced, not changed.
	auto& records = replay.listBattleActionData;
	constexpr size_t kBeforeTurns = 2; // the starts of battle and round
	while (records.size() <= kBeforeTurns)
		records.push_back(std::make_shared<const BattleActionData>()); // ended before the first turn did: the replay needs one
	BattleActionData last = *records.back();
	if (last.ActionList.empty())
		last.ActionList.emplace_back();
	// That of whose turn it is; counters and joins have groups of their own.
	auto& actions = last.ActionList.front().QuestUnitActionList;
	if (actions.empty() || actions.back().CheckTimingType != eBOCheckTimingType::eBOTiming_TurnEnded)
		actions.emplace_back().CheckTimingType = eBOCheckTimingType::eBOTiming_TurnEnded;
	// A win that was recorded stays; any other flag gives way to IsWinFlag, which must therefore
	// be set before the call.
	if (actions.back().BattleEndFlag != eBattleEndFlag::BattleWin)
		actions.back().BattleEndFlag = replay.IsWinFlag ? eBattleEndFlag::BattleWin : eBattleEndFlag::BattleLose;
	records.back() = std::make_shared<BattleActionData>(std::move(last));
}

std::shared_ptr<ReplayData> MakeArenaReplay(const GameInfo& info, const ReplayData& recorded, std::span<const int64_t> allyUIDs)
{
	const ArenaResultData& result = *info.ArenaResultData;
	const int teamSize = std::max(info.GameConfig.ArenaPvPUnitCnt, 0);
	std::shared_ptr<ReplayData> replay = recorded.Clone();
	replay->IsWinFlag = result.bWinLose;
	CloseArenaReplay(*replay);
	replay->ArenaBeforeTier = result.BeforeTier;
	replay->ArenaBeforeScore = result.BeforeScore;
	replay->ArenaAfterTier = result.AfterTier;
	replay->ArenaAfterScore = result.AfterScore;
	// One entry for each position, so a unit that is no longer in the list leaves a default entry
	// and the others keep their places. Ids beyond the team size are ignored.
	replay->AllyUnitInfo.assign(static_cast<size_t>(teamSize), {});
	for (size_t place = 0; place < std::min(allyUIDs.size(), replay->AllyUnitInfo.size()); place++)
		if (const UnitData* unit = info.UnitList.Look(allyUIDs[place]))
			replay->AllyUnitInfo[place] = ArenaUnitInfoData(info, *unit, static_cast<int>(place));
	// Without a matched team the replay keeps the enemies that came with the recording.
	if (info.ArenaInfoData->MatchTeamInfo)
		replay->EnemyUnitInfo = info.ArenaInfoData->MatchTeamInfo->CopyForBattle();
	for (ArenaUnitInfoData& unit : replay->EnemyUnitInfo.EnemyInfoList)
		unit.SetBattlePower(info);
	// The power is that of the stored attack deck as it stands at this call, not a sum over
	// allyUIDs.
	const DeckData deck = GetDeckListByMaxCnt(info, info.GameConfig.ArenaAtkDeckID, teamSize);
	replay->ArenaTeamPower = GetDeckPower(info, &deck);
	return replay;
}
