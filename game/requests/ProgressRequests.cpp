/*
 * Sends the player's claims and resets for achievements, passes, events and the tutorial, and
 * writes the answers into GameInfo. Each sender looks at offline play first: there the local
 * server does the work and its code goes into a request that is handed back through
 * `Request::Ended`. Online the arguments are packed into a message and queued, and the `RecvAck`
 * handler of the answer updates the state later. Reward claims need more than their products
 * applied, so missions and pass steps are also moved forward on the client, with checks against
 * counting them twice.
 */
#include "game/requests/ProgressRequests.h"

#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/ShopRecords.h"
#include "game/requests/GameConnection.h"
#include "game/requests/Sending.h"
#include "game/state/MissionClaims.h"

#include <algorithm>

// Achievements --------------------------------------------------------------------------------------------------------

Request Send_ReqGetAchieveInfo(const std::vector<int>& addGroupID)
{
	// Offline there is nothing to fetch. The request ends as a success with result 0, so callers
	// go on as after an answer.
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketGlobal::ReqGetAchieveInfo, { .ids_ = TIDsOf(addGroupID) });
}

Request Send_ReqAchieveReset(int groupID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ResetProgressQuest(groupID));
	return Enqueue(&PacketGlobal::ReqAchieveReset, TIDsOf({ groupID }));
}

void RecvAckGetAchieveInfo(const PktMsgAchieve& pkt) { Info().SetAchieveData(pkt, true); }
void RecvAckAchieveReset(const PktMsgAchieve& pkt) { Info().SetAchieveData(pkt, true); }

Request Send_ReqAchieveRwdTake(const std::vector<int>& idList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqAchieveRwdTake(idList));
	return Enqueue(&PacketGlobal::ReqAchieveRwdTake, { .ids_ = TIDsOf(idList) });
}

Request Send_ReqHotTimeRwdTake(const std::vector<HotTimeData>& hotTimeList)
{
	if (IsOffline())
		return Request::Ended();
	// Mission claims use the same message id as achievement claims. While either kind is queued,
	// the other ends as a Duplicate and is not sent, and both answers arrive in
	// `RecvAckAchieveRwdTake`.
	PktMsgAchieveRwdReq claim;
	for (const HotTimeData& mission : hotTimeList)
		claim.hotMissionInfo_.infos_.push_back(
			{ static_cast<uint32_t>(mission.GroupID), static_cast<uint32_t>(mission.SlotIdx) });
	return Enqueue(&PacketGlobal::ReqAchieveRwdTake, claim);
}

/// A notice may have brought the mission's new state before the answer.
static bool IsClaimable(const GameInfo& info, const AchieveRow& row)
{
	// Types below StepRepeat need no check. From there on the chain must still stand at this very
	// row, which is compared by address, so `row` has to come from the game table. With a slot of
	// 3, a chain at step 3 is claimable, but one that a notice has moved to step 4 is not, and is
	// not advanced a second time.
	const AchieveStepData* chain = info.AchieveStepList.Look(row.GroupID);
	return row.ResetType < eAchieveResetType::StepRepeat || (chain && chain->TableData == &row && chain->Step <= row.AchieveSlot);
}

void RecvAckAchieveRwdTake(const PktMsgAchieveRwdAck& pkt)
{
	GameInfo& info = Info();
	// Ids without a table row are skipped. This loop has to run before the pack is applied, or it
	// would mark missions on top of the newer state from the pack.
	for (const uint32_t id : pkt.ids_.tids_)
		if (const AchieveRow* row = info.GameTable->FindAchieve(static_cast<int>(id)); row && IsClaimable(info, *row))
			MarkClaimed(info, *row);
	info.SetPktMsgProductPack(pkt.product_, true); // whatever it says of these missions counts
	// An empty list leaves level and experience alone. Otherwise the first entry holds the new
	// totals, not the gain, so they are assigned and not added.
	if (!pkt.userExp_.infos_.empty())
	{
		info.UserData.Level = pkt.userExp_.infos_.front().exp_.lv_;
		info.UserData.Exp = static_cast<int>(pkt.userExp_.infos_.front().exp_.exp_);
	}
}

// Passes --------------------------------------------------------------------------------------------------------------

Request Send_ReqPassReset(const std::vector<int>& tableIDList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqPassReset(tableIDList));
	return Enqueue(&PacketGlobal::ReqPassReset, TIDsOf(tableIDList));
}

void RecvAckPassReset(const PktMsgAchieve& pkt) { Info().SetAchieveData(pkt, true); }

Request Send_ReqPassExpUp(int passTID, int value)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqPassExpUp(passTID, value));
	PktMsgTIDVals bought;
	bought.infos_.push_back({ static_cast<uint32_t>(passTID), static_cast<uint32_t>(value) });
	return Enqueue(&PacketGlobal::ReqPassExpUp, bought);
}

void RecvAckPassExpUp(const PktMsgPassExpUp& pkt)
{
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
	Info().SetPktPass(pkt.pass_, true);
}

Request Send_ReqPassRwdTake(const PassData& data, int step)
{
	PktMsgPassRwdReq claim;
	claim.tid_ = data.TableID;
	// The normal track never claims less than it has taken. With `step` 5, a normal step of 8 and
	// the premium track open, the claim is 8 and 5, so premium rewards can be caught up alone.
	// With the premium track closed its claim is 0.
	claim.rwdLvB_ = std::max(step, data.NormalRewardStep);
	claim.rwdLvP_ = data.IsPremiumOpen ? step : 0;
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqPassRwdTake(data.TableID, claim.rwdLvB_, claim.rwdLvP_));
	const Request request = Enqueue(&PacketGlobal::ReqPassRwdTake, claim);
	// The answer need not repeat the steps, which are those of the claim. If they have changed, it has.
	request.Then(
		GameConnection::Current(), [claim, normal = data.NormalRewardStep, premium = data.PremiumRewardStep](const Reply& reply) {
			// Looked up again by id, because `data` is the caller's and may be gone by now; the
			// old steps were copied for the same reason. A failed reply gives null here and
			// changes nothing.
			PassData* pass = reply ? Info().PassList.Look(claim.tid_) : nullptr;
			if (!pass || pass->NormalRewardStep != normal || pass->PremiumRewardStep != premium)
				return;
			// With old steps 3 and 0 and a claim of 5 and 0, the pass ends at 5 and 0. The maximum
			// keeps a premium step of 4 from falling to 0 when that track was closed at the claim.
			pass->NormalRewardStep = std::max<int>(normal, claim.rwdLvB_);
			pass->PremiumRewardStep = std::max<int>(premium, claim.rwdLvP_);
		});
	return request;
}

// Applies the products only. The reward steps are left to the callback in `Send_ReqPassRwdTake`,
// which runs after this.
void RecvAckPassRwdTake(const PktMsgPassRwdAck& pkt) { Info().SetPktMsgProductPack(pkt.product_, true); }

// Events --------------------------------------------------------------------------------------------------------------

Request Send_ReqEventReset(const std::vector<int>& tidList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqEventReset(tidList));
	return Enqueue(&PacketLobby::ReqEventReset, TIDsOf(tidList));
}

void RecvAckEventReset(const PktMsgEventResetAck& pkt)
{
	Info().SetPktMsgEventRwd(pkt.event_, true);
	Info().SetAchieveData(pkt.eventAch_, true);
}

Request Send_ReqEventRwdTake(int eventId, int count)
{
	if (IsOffline())
		return Request::Ended();
	// The count travels in one byte, so it must not exceed 255.
	return Enqueue(
		&PacketLobby::ReqEventRwdTake, { .tid_ = static_cast<uint32_t>(eventId), .cnt_ = static_cast<uint8_t>(count) });
}

void RecvAckEventRwdTake(const PktMsgEventRwdTakeAck& pkt)
{
	GameInfo& info = Info();
	info.ApplyPktMsgMaterItem(pkt.ack_.consume_);
	info.SetPktMsgProductPack(pkt.ack_.product_, true);
	info.SetPktMsgEventRwd(pkt.rwd_, true);
}

Request Send_ReqEventRwdReset(int eventId)
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketLobby::ReqEventRwdReset, eventId);
}

void RecvAckEventRwdReset(const PktMsgEventRwd& pkt) { Info().SetPktMsgEventRwd(pkt, true); }

// Tutorial ------------------------------------------------------------------------------------------------------------

Request Send_ReqSetTutorialVal(eTutorialStep type)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSetTutorialVal(type));
	return Enqueue(&PacketGlobal::ReqSetTutorialVal, static_cast<uint64_t>(type));
}

// Changes memory only and sends nothing. The answer to `Send_ReqSetTutorialVal` takes the same way
// in, so online the step moves when the server has answered, not when the request is sent.
void SetTutorialStep(eTutorialStep step) { Info().UserData.TutorialStep = step; }
void ClearDecks() { Info().DeckDataList.clear(); }
void RecvAckSetTutorialVal(uint64_t tutoVal) { SetTutorialStep(static_cast<eTutorialStep>(tutoVal)); }
