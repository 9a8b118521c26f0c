/*
 * Starts and ends battles, and writes the server's answers into the shared GameInfo. Each Send
 * function first asks whether the game is offline: then the request ends at once, mostly with the
 * result of a local procedure, and otherwise a message is queued whose answer arrives in the
 * matching RecvAck function. Answers that end a battle call BeginBattleResult for the result
 * record and fill it in. The order of steps there matters, because some values compare the state
 * before the answer with the state after it.
 */
#include "game/requests/StageRequests.h"

#include "game/base/FSaveData.h"
#include "game/protocol/RewardRecords.h"
#include "game/protocol/StageMessages.h"
#include "game/protocol/StageRecords.h"
#include "game/requests/Sending.h"
#include "game/state/ProgressData.h"
#include "game/state/TowerData.h"

#include <algorithm>
#include <climits>

static constexpr int kStarsByMissions = 2; // the StarType of challenge stages

Request Send_ReqGetStageInfo()
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketStage::ReqGetStageInfo);
}

void RecvAckGetStageInfo(const PktMsgStageInfoPack& pkt)
{
	GameInfo& info = Info();
	info.SetPktMsgStageClear(pkt.clear_, false);
	info.SetPktMsgUnitDeck(pkt.deck_, false);
	info.TacticsAnalysisData->SetPktMsgTacticsUserInfo(pkt.stageInfo_.tactics_);
	info.TowerData->SetPktMsgTowerUserInfo(pkt.stageInfo_.tower_);
}

Request Send_ReqSetUnitDeck(const DeckData& changeDeck)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSetUnitDeck(changeDeck));
	return Enqueue(&PacketStage::ReqSetUnitDeck, { .infos_ = { changeDeck.GetPktData() } });
}

void RecvAckSetUnitDeck(const PktMsgUnitDeck& pkt) { Info().SetPktMsgUnitDeck(pkt, true); }

// Ordinary stages -----------------------------------------------------------------------------------------------------

Request Send_ReqStageStart(int stageid, int multiple, const DeckData& deckdata, bool autoBattleFlag)
{
	// Stored before the branch, so the stage is remembered offline and online alike, even when the
	// start is refused afterwards.
	Info().Settings.SetValue(eSAVETYPE::LAST_STAGE_ID, stageid);
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqStageStart(stageid, multiple, deckdata, autoBattleFlag));
	PktMsgStageGameStartReq start;
	start.tid_ = stageid;
	start.mulVal_ = multiple;
	// The ids are copied in deck order with their zeros, so a unit keeps its place in the deck.
	start.units_.uids_.assign(deckdata.UnitUIDList.begin(), deckdata.UnitUIDList.end());
	start.optVal_.bits_ = deckdata.DeckAutoSkill.GetAutoData();
	if (autoBattleFlag)
		start.DoOnOptFlag(PktMsgStageGameStartReq::OPT_IDX::AUTO_BATTLE);
	return Enqueue(&PacketStage::ReqStageStart, start);
}

void RecvAckStageStart(const PktMsgStageGameStartAck& pkt)
{
	GameInfo& info = Info();
	// Emptied at the start, so that rewards of an earlier battle do not mix with those of this
	// one.
	info.RewardList.clear();
	info.SetPktMsgUnitDeck(pkt.deck_, true);
}

Request Send_ReqStageEnd(int stageid, bool bclear, int clearTime, int starCnt)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqStageEnd(stageid, bclear, clearTime, starCnt));
	// A win and a loss are different messages: a win sends the stars and no time, a loss the time
	// and no stars. The stage id is used by the local procedure alone, as the server's answer
	// names the stage itself.
	if (bclear)
		return Enqueue(&PacketStage::ReqStageEnd, { .starCnt_ = static_cast<uint8_t>(starCnt) });
	return Enqueue(&PacketStage::ReqStageEndFail, { .playTime_Ms_ = static_cast<uint32_t>(clearTime) });
}

// The server sends the new totals, not the gain, so they overwrite level and experience, and
// `shown` gets the values from both sides of the change. A user at level 10 with 50 points who
// receives 11 and 20 is recorded as 10/50 before and 11/20 after. An empty list leaves the user
// alone and makes both sides equal.
static void ApplyUserExp(UserData& user, const PktMsgTgtExp& gained, ExpData& shown)
{
	shown.BeforeLv = user.Level;
	shown.BeforeExp = user.Exp;
	if (!gained.infos_.empty())
	{
		user.Level = gained.infos_.front().exp_.lv_;
		user.Exp = static_cast<int>(gained.infos_.front().exp_.exp_);
	}
	shown.AfterLv = user.Level;
	shown.AfterExp = user.Exp;
}

/// Only the units of the deck gain, and each of them is shown.
static void ApplyUnitExp(GameInfo& info, const DeckData& deck, const PktMsgTgtExp& gained, std::vector<ExpData>& shown)
{
	for (const int64_t uid : deck.UnitUIDList)
	{
		// An empty place in the deck has the id 0. It gets no entry in the result, and neither
		// does a unit that is no longer in the list.
		UnitData* unit = uid == 0 ? nullptr : info.UnitList.Look(uid);
		if (!unit)
			continue;
		// The old values are taken here, before the loop overwrites them. A unit that the answer
		// does not mention keeps its entry, with equal values before and after. The reference
		// stays valid because nothing else is appended until the next unit.
		ExpData& change = shown.emplace_back(ExpData{ eEXPType::UNIT, uid, unit->Level, unit->Exp });
		for (const PktMsgTgtExp::Piece& piece : gained.infos_)
			if (static_cast<int64_t>(piece.tgt_) == uid)
			{
				unit->Level = piece.exp_.lv_;
				unit->Exp = static_cast<int>(piece.exp_.exp_);
			}
		change.AfterLv = unit->Level;
		change.AfterExp = unit->Exp;
	}
}

// For challenge stages the stars are the number of missions selected for the battle, so three
// selected missions give 3. For other stages they come from the stored clear, or are 0 without
// one. RecvAckStageEnd therefore has to store the new clear before it asks.
static int StarsOf(const GameInfo& info, const StageRow& stage)
{
	if (static_cast<int>(stage.StarType) == kStarsByMissions)
		return static_cast<int>(info.BattleOrder.SelectChallengeMissionList.size());
	const StageClearData* clear = info.StageClearList.Look(stage.ID);
	return clear ? clear->StarCnt : 0;
}

void RecvAckStageEnd(const PktMsgStageGameResultAck& pkt)
{
	GameInfo& info = Info();
	BattleResultData& result = BeginBattleResult(info, static_cast<int>(pkt.tid_));
	result.bStageClear = true;
	info.SetPktMsgProductPack(pkt.rwd_.rwd_, true);
	result.IsFirstClear = !info.StageClearList.Look(result.StageID); // before this clear is in the list
	info.SetPktMsgStageClear(pkt.clear_, true);
	ApplyUserExp(info.UserData, pkt.rwd_.userExp_, result.UserExpData);
	// Without a table row the stars and the units' experience are not filled in, but the rewards,
	// the clear and the user's experience have been applied already.
	if (const StageRow* stage = info.GameTable->FindStage(result.StageID))
	{
		result.StarCount = StarsOf(info, *stage);
		if (const DeckRef deck = info.GetDeckData(static_cast<int>(stage->DeckID)))
			ApplyUnitExp(info, *deck, pkt.rwd_.units_, result.UnitExpDataList);
	}

	// The season ended before the floor was won, so the floor ends like any other stage. The answer names no turns.
	if (info.BattleOrder.BattleType == eBattleType::QUEST_ARENA_TOWER)
		info.TowerResultData = { .bWinLose = true, .StageID = result.StageID };

	AutoBattleData& series = info.AutoBattleData;
	// Comes last, because the series takes the finished result. With an AutoBattleCount of 5, a
	// battle at CurrentCount 4 is still added and one at 5 is not.
	if (series.CurrentCount < series.AutoBattleCount)
		series.AddResult(info, result);
}

void RecvAckStageEndFail()
{
	// The answer names no stage, so the result begins with id 0 and is not marked as cleared.
	BeginBattleResult(Info(), 0);
	// A lost tower battle ends here too, so the tower result is reset along with it.
	if (IsScene(eSceneType::Stage))
		Info().TowerResultData.Init();
}

// Tactics analysis ----------------------------------------------------------------------------------------------------

Request Send_ReqTacticsStageStart()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqTacticsStageStart());
	return Enqueue(&PacketStage::ReqTacticsStageStart);
}

void RecvAckTacticsStageStart() {}

Request Send_ReqTacticsStageEnd(int64_t totalDmg)
{
	// The local procedure takes an int, so the damage is capped first: 3,000,000,000 becomes
	// 2,147,483,647 instead of turning negative.
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqRTacticsStageEnd(static_cast<int>(std::min<int64_t>(totalDmg, INT_MAX))));
	GameInfo& info = Info();
	// The server is sent the rank alone, not the damage, so the rank is worked out here.
	if (const int rank = TacticsAnalysisData::GetRank(info, totalDmg); rank != 0)
		return Enqueue(&PacketStage::ReqTacticsStageEnd, { .rwdRank_ = static_cast<uint8_t>(rank) });
	// The server knows no rank 0, but the battle has to end.
	BeginBattleResult(info, info.BattleOrder.SelectStageTableId);
	// No answer will follow to set these, so the rank and rewards of an earlier battle are cleared
	// by hand.
	info.TacticsAnalysisData->RwdRank = 0;
	info.RewardList.clear();
	return Request::Ended();
}

void RecvAckTacticsStageEnd(const PktMsgTacticsStageEndAck& pkt)
{
	GameInfo& info = Info();
	// The stage comes from the battle order and not from the answer, so the selection has to stay
	// unchanged until the answer is here.
	BeginBattleResult(info, info.BattleOrder.SelectStageTableId);
	info.TacticsAnalysisData->RwdRank = pkt.rwdRank_;
	info.TacticsAnalysisData->SetPktMsgTacticsUserInfo(pkt.info_);
	info.SetPktMsgProductPack(pkt.rwd_.rwd_, true);
}

// Roguelite. The client keeps no state of a run: the answers reach the requester as they came. ---------------------------

Request Send_ReqGetRogueliteUserInfo()
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketStage::ReqGetRogueliteUserInfo);
}

Request Send_ReqRogueliteReset()
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	return Enqueue(&PacketStage::ReqRogueliteReset);
}

Request Send_ReqSetRogueliteDisposition(int idx)
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	// The index travels as the start supply, so the answer arrives in
	// RecvAckSetRogueliteStartSupply.
	return Enqueue(&PacketStage::ReqSetRogueliteStartSupply, idx);
}

Request Send_ReqSetRogueliteCard(int tid)
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	return Enqueue(&PacketStage::ReqSetRogueliteCard, tid);
}

void RecvAckGetRogueliteUserInfo(const PktMsgRoguelite&) {}
void RecvAckRogueliteReset(const PktMsgRogueliteResetAck&) {}
void RecvAckSetRogueliteStartSupply(const PktMsgRogueliteStartSupplyAck&) {}
void RecvAckSetRogueliteCard(const PktMsgRogueliteCardSelectAck&) {}

Request Send_ReqRogueliteStageStart(int tid)
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	return Enqueue(&PacketStage::ReqRogueliteStageStart, { .tid_ = static_cast<uint32_t>(tid) });
}

void RecvAckRogueliteStageStart(const PktMsgRogueliteStageStart&) {}

Request Send_ReqRogueliteStageEnd(bool isClear)
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	return Enqueue(&PacketStage::ReqRogueliteStageEnd, { .isClear_ = isClear });
}

void RecvAckRogueliteStageEnd(const PktMsgRogueliteStageEndAck& pkt)
{
	Info().SetPktMsgProductPack(pkt.rwd_.rwd_, true);
	// Won and lost runs share this answer, and its flag tells them apart. Ordinary stages have a
	// separate answer for a loss.
	BeginBattleResult(Info(), static_cast<int>(pkt.tid_)).bStageClear = pkt.isClear_;
}
