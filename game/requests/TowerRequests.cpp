/*
 * Handles the tower's season reset, its rankings, won floors and replays, with TowerData as the
 * shared store. For a won floor, TowerClear compares the run with the rankings that the client
 * already holds, and decides what is sent along. It can judge just by what earlier ranking answers
 * have stored. Won floors and fetched replays both leave their outcome in TowerResultData.
 */
#include "game/requests/TowerRequests.h"

#include "game/protocol/RewardRecords.h"
#include "game/protocol/StageMessages.h"
#include "game/protocol/StageRecords.h"
#include "game/requests/Sending.h"
#include "game/state/ReplayData.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"

#include <algorithm>
#include <stdexcept>

// The stamp kept for this floor group. Ranking and replay requests both send it, so that both
// refer to the same state of the list.
static PktMsgComGetTMReq RankingStamp(int floorGroup) { return { .tm_ = Info().TowerData->RankingStamps[floorGroup] }; }

Request Send_ReqTowerReset()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqTowerReset());
	return Enqueue(&PacketStage::ReqTowerReset);
}

void RecvAckTowerReset(const PktMsgTowerResetAck& pkt)
{
	Info().SetPktMsgProductPack(pkt.product_, true);
	Info().TowerData->SetPktMsgTowerResetAck(pkt);
}

Request Send_ReqTowerRankingList(int floorGroup)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqTowerRankingList(floorGroup));
	return Enqueue(&PacketStage::ReqGetTowerRankingList,
		{ .com_ = RankingStamp(floorGroup), .floorGroup_ = static_cast<uint8_t>(floorGroup) });
}

void RecvAckTowerRankingList(const PktMsgGetTowerRankingListAck& pkt)
{
	Info().TowerData->SetPktMsgGetTowerRankingListAck(Info(), pkt);
}

void RecvNotiTowerRankChange(uint8_t) {}

/// The client decides whether a run enters a ranking, and whether its replay goes with it.
static PktMsgTowerStageEndReq TowerClear(GameInfo& info, const std::vector<uint8_t>& replay, int floor, int turns)
{
	PktMsgTowerStageEndReq clear;
	// For example, 300 turns are sent as 255, while cutting them to one byte would give 44.
	clear.clearTurn_ = std::min(turns, 255); // one byte: more turns must not wrap round to a record
	// A floor with a ranking of its own is judged by that one and named in `rankFloor_`. Any other
	// floor is judged by the overall ranking, group 0, and the choice of limit below then relies
	// on `rankFloor_` being 0.
	const std::vector<TowerRankingData>* ranking = info.TowerData->GetRankingList(info, floor);
	if (ranking)
		clear.rankFloor_ = floor;
	else
		ranking = info.TowerData->GetRankingList(info, 0);

	const DateTime now = GetCurrentServerTime(info);
	// Without a ranking to compare with, or while at least one of the limit times is still ahead,
	// the win is sent with no claim to a rank and no replay.
	if (!ranking || std::ranges::any_of(info.TowerRankLimitList, [&](const DateTime& until) { return now < until; }))
		return clear;

	// Finds the first entry that this run beats, so the list has to be in order of rank. If the
	// third entry is the first one beaten, the place is 3. If none is beaten, the search stops at
	// the end and the place is one past the last: 41 in a list of 40, which still counts when the
	// limit is 50.
	const auto beaten = std::ranges::find_if(
		*ranking, [&](const TowerRankingData& entry) { return entry.IsCheckRankedLower(floor, turns, now); });
	const auto place = beaten - ranking->begin() + 1;
	const GameConfig& config = info.GameConfig;
	clear.isRankReflash_ = place <= (clear.rankFloor_ != 0 ? config.TowerFloorRankCnt : config.TowerTopRankCnt);
	// The replay has to pass a place limit of its own and the size limit. One that is too large is
	// left out, and the run still enters the ranking.
	if (clear.isRankReflash_ && place <= config.TowerReplayRank && std::ssize(replay) <= GetLargestTowerReplay(info))
		clear.replayData_.bits_ = replay;
	return clear;
}

int GetLargestTowerReplay(const GameInfo& info)
{
	// A configured limit of 100,000 would thus give 65,535.
	return std::min<int>(info.GameConfig.TowerReplaySizeLimit, UINT16_MAX); // no list on the wire is longer
}

Request Send_ReqTowerStageEnd(const std::vector<uint8_t>& replayData, int clearFloor, int clearTurn)
{
	if (IsOffline())
	{
		// The same size limit as online. A replay that is too large is replaced by an empty one,
		// so the win itself is not lost.
		const bool isKept = std::ssize(replayData) <= GetLargestTowerReplay(Info());
		return Request::Ended(Local().Proc_ReqTowerStageEnd(isKept ? replayData : std::vector<uint8_t>(), clearFloor, clearTurn));
	}
	return Enqueue(&PacketStage::ReqTowerStageEnd, TowerClear(Info(), replayData, clearFloor, clearTurn));
}

void RecvAckTowerStageEnd(const PktMsgTowerStageEndAck& pkt)
{
	GameInfo& info = Info();
	info.TowerResultData = { .bWinLose = true, .ClearTurn = pkt.clearTurn_, .StageID = static_cast<int>(pkt.stageInfo_.tid_) };
	// The answer names the stage but not its floor, so the floor is read from the table. Without a
	// row it keeps its default.
	if (const StageRow* stage = info.GameTable->FindStage(info.TowerResultData.StageID))
		info.TowerResultData.ClearFloor = stage->Section;
	info.SetPktMsgProductPack(pkt.stageInfo_.rwd_.rwd_, true);
	info.TowerData->SetPktMsgTowerUserInfo(pkt.info_);
	info.SetAccountModData(pkt.specialMod_, true);
}

Request Send_ReqGetTowerReplayInfo(const TowerRankingData& rankData, int floor)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqGetTowerReplayInfo(rankData.UserInfo.UID));
	PktMsgGetTowerReplayInfoReq wanted;
	wanted.com_ = RankingStamp(floor);
	wanted.uuid_ = rankData.UserInfo.UID;
	wanted.floorGroup_ = floor;
	return Enqueue(&PacketStage::ReqGetTowerReplayInfo, wanted);
}

void RecvAckGetTowerReplayInfo(const PktMsgTowerReplayInfoAck& pkt)
{
	GameInfo& info = Info();
	info.ApplyPktMsgMaterItemGoods(pkt.consume_); // the server has charged, whatever the other player uploaded
	const std::shared_ptr<ReplayData> replay = ReplayData::FromBytes(info, pkt.replayData_.bits_);
	// Thrown before the fields below are set, so a damaged replay leaves the previous replay and
	// result in place. The payment above remains booked.
	if (!replay)
		throw std::invalid_argument("The replay is damaged.");
	info.TowerReplayData = replay;
	// The replay itself tells the outcome, so a recorded defeat is shown as one.
	info.TowerResultData = { .bWinLose = replay->IsWinFlag, .ClearTurn = replay->ClearTurn, .StageID = replay->StageTableID };
}
