/*
 * Sends the arena requests and applies their answers to `ArenaInfoData` and the result data.
 * Offline the senders run the matching `Proc_` function of the local server and end with its
 * result, while online they enqueue a message for a handler further down. A match goes from the
 * enemy search, which fills `MatchTeamInfo`, over the game start to the end, which compares the
 * standing before and after. `IsMatchOpen` is set by an ordinary search and cleared by the start
 * of a match or of a season.
 */
#include "game/requests/ArenaRequests.h"

#include "game/protocol/ArenaRecords.h"
#include "game/protocol/RewardRecords.h"
#include "game/protocol/StageMessages.h"
#include "game/requests/GameConnection.h"
#include "game/requests/Sending.h"
#include "game/rules/Arena.h"
#include "game/rules/DummyOpponent.h"
#include "game/rules/Goods.h"

#include <algorithm>

Request Send_ReqGetArenaUserInfo()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqGetArenaUserInfo());
	// The time of the last update held here goes along with the request.
	return Enqueue(&PacketStage::ReqGetArenaUserInfo, { .tm_ = Info().ArenaInfoData->LastDefInfoUpdate });
}

void RecvAckGetArenaUserInfo(const PktMsgArenaInitInfo& pkt) { Info().ArenaInfoData->SetPktMsgArenaInitInfo(Info(), pkt); }

Request Send_ReqGetArenaRankingList()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqGetArenaRankingList());
	return Enqueue(&PacketStage::ReqGetArenaRankingList, { .tm_ = Info().ArenaInfoData->LastRankInfoUpdate });
}

void RecvAckGetArenaRankingList(const PktMsgRankUserUnitStatus& pkt) { Info().ArenaInfoData->SetPktRankingData(Info(), pkt); }

Request Send_ReqArenaSeasonStart()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqArenaSeasonStart());
	return Enqueue(&PacketStage::ReqArenaSeasonStart);
}

void RecvAckArenaSeasonStart(const PktMsgArenaSeasonStartAck& pkt)
{
	GameInfo& info = Info();
	info.ArenaInfoData->SetPktData(pkt.rec_);
	info.ArenaInfoData->IsMatchOpen = false; // the server has forgotten the last season's
	// The defence records belong to the season that has ended, so they go together with the open
	// match.
	info.ArenaInfoData->ArenaLogDataList.clear();
	info.SetPktMsgProductPack(pkt.product_, true);
}

void RecvNotiArenaScore(const PktMsgRankScore& pkt)
{
	// The notice carries just these three values, so the rest of the arena data stays as it is.
	ArenaInfoData& arena = *Info().ArenaInfoData;
	arena.Score = pkt.score_;
	arena.SeasonRank = pkt.rank_;
	arena.Tier = pkt.tier_;
}

// Defence records -----------------------------------------------------------------------------------------------------

Request Send_ReqArenaDefRecDelete(const std::vector<int>& getIdList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqArenaDefRecDelete(getIdList));
	return Enqueue(&PacketStage::ReqArenaDefRecDelete, { .vals_ = { getIdList.begin(), getIdList.end() } });
}

void RecvAckArenaDefRecDelete(const PktMsgArenaDefRecDel& pkt)
{
	GameInfo& info = Info();
	// The list shows the gains of this answer alone, so those of an earlier one are dropped first.
	info.RewardList.clear();
	// The answer carries totals, so what was gained is the difference.
	for (const PktMsgGoods::Piece& goods : pkt.goods_.infos_)
	{
		const int type = static_cast<int>(goods.type_);
		// Holding 500 and receiving a total of 620 gives a gain of 120. The subtraction comes
		// before the narrowing to int, so it is the difference that has to fit, not the totals. A
		// total that is equal or lower adds no reward.
		const auto gained = static_cast<int>(goods.val_ - GetHaveCount(info, eREWARDTYPE::GOODS, type));
		if (gained > 0)
			info.RewardList.emplace_back(eREWARDTYPE::GOODS, type, gained);
	}
	for (const int slot : pkt.dels_.vals_)
		EraseFirst(info.ArenaInfoData->ArenaLogDataList, slot, &ArenaBattleLogInfoData::SlotIdx);
	// The new totals may be stored only after the loop above has read the old ones, or the
	// differences would come out as 0.
	info.SetPktMsgGoods(pkt.goods_);
}

void RecvNotiArenaDefRecChange(const PktMsgArenaDefRecUpdate& pkt)
{
	ArenaInfoData& arena = *Info().ArenaInfoData;
	// Without `add_` the notice holds the complete list and replaces the old one. With it, the
	// records join those already here.
	if (!pkt.add_)
		arena.ArenaLogDataList.clear();
	arena.SetPktDefListData(Info(), pkt.defRec_);
}

void RecvAckArenaReportUser(const PktMsgArenaReportUser&) {}

// The match -----------------------------------------------------------------------------------------------------------

Request Send_ReqArenaEnemySearch(const ArenaBattleLogInfoData* revengeUserData, bool findRanker)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqArenaEnemySearch(revengeUserData));
	PktMsgArenaSearchEnemyReq search;
	// A revenge names the defence record and the player behind it. The choice of rankers matters
	// to an ordinary search alone, so it is left at its default for a revenge.
	if (revengeUserData)
	{
		search.defRecSlot_ = revengeUserData->SlotIdx;
		search.tgtUUID_ = revengeUserData->RevengeUUID;
	}
	else
		search.findInRanker_ = findRanker;
	return Enqueue(&PacketStage::ReqArenaEnemySearch, search);
}

void RecvAckArenaEnemySearch(const PktMsgArenaSearchEnemyAck& pkt)
{
	GameInfo& info = Info();
	ArenaInfoData& arena = *info.ArenaInfoData;
	info.ApplyPktMsgMaterItemGoods(pkt.consume_);
	info.IsFindArenaRankerOnly = pkt.findInRanker_;
	// If the server found nobody, a dummy takes the opponent's place. That can fail and leave
	// `MatchTeamInfo` empty, which is why it is tested again below.
	if (pkt.enemy_.infos_.empty())
		arena.MatchTeamInfo = CreateDummyMatchUserData(info);
	else
		arena.MatchTeamInfo.emplace().SetPktSearchEnemeyData(info, pkt.enemy_);
	// Slot 0 stands for an ordinary search. A revenge carries the slot of its record and leaves no
	// open match behind.
	arena.IsMatchOpen = pkt.defRecSlot_ == 0;

	if (pkt.defRecSlot_ == 0 || !arena.MatchTeamInfo)
		return;
	// The record is used up only if the opponent is the player it names. If somebody else was
	// delivered, it stays in the list.
	const auto avenged = std::ranges::find(arena.ArenaLogDataList, pkt.defRecSlot_, &ArenaBattleLogInfoData::SlotIdx);
	if (avenged != arena.ArenaLogDataList.end() && avenged->RevengeUUID == arena.MatchTeamInfo->UserUID)
		arena.ArenaLogDataList.erase(avenged);
}

Request Send_ReqArenaGameStart()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqArenaGameStart());
	return Enqueue(&PacketStage::ReqArenaGameStart);
}

void RecvAckArenaGameStart(const PktMsgArenaGameStartAck& pkt)
{
	// The match has begun, so the opponent that was found is no longer waiting to be fought.
	Info().ArenaInfoData->IsMatchOpen = false;
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
}

Request Send_ReqArenaEnd(bool winlose, int cleartime, const ReplayData& recorded, const std::vector<int64_t>& allyUIDs)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqArenaEnd(winlose, cleartime, recorded, allyUIDs));
	// Just the win flag goes to the server. The callback below holds copies of the replay and the
	// unit IDs, because the caller's references may be gone when the answer comes. A failed
	// request leaves the earlier replay in place.
	const Request request = Enqueue(&PacketStage::ReqArenaGameEnd, { .win_ = winlose });
	// The first callback, so the replay is there when the requester hears of the result.
	request.Then(GameConnection::Current(), [recorded, allyUIDs](const Reply& reply) {
		if (reply)
			Info().ArenaReplayData = MakeArenaReplay(Info(), recorded, allyUIDs);
	});
	return request;
}

/// A player has none before his first match, and a server may leave it to his score.
static int TierNow(const GameInfo& info)
{
	// No row for the current standing counts as tier 0.
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	return tier ? tier->TierID : 0;
}

void RecvAckArenaGameEnd(const PktMsgArenaGameEndAck& pkt)
{
	GameInfo& info = Info();
	ArenaInfoData& arena = *info.ArenaInfoData;
	ArenaResultData& result = *info.ArenaResultData;
	// The order matters from here on: score and tier are read, then `SetPktData` overwrites them,
	// then they are read again. With a score of 1200 and a record that says 1230, the result shows
	// 1200 before and 1230 after. Reading the old values any later would make both sides equal.
	result.Init();
	result.bWinLose = pkt.win_;
	result.BeforeScore = arena.Score;
	result.BeforeTier = TierNow(info);
	arena.SetPktData(pkt.rec_);
	result.AfterScore = arena.Score;
	result.AfterTier = TierNow(info);
	info.SetPktMsgProductPack(pkt.product_, true);
	// The opponent is copied into the result, which then does not depend on what a later search
	// puts into `MatchTeamInfo`.
	if (arena.MatchTeamInfo)
		result.CloneMatchData(*arena.MatchTeamInfo);
}
