/*
 * Carries the player's actions in departments, the school raid and the school chat to the server,
 * and applies the answers and chat notices to GameInfo and its SchoolData. Offline the local
 * server does the work and its code ends the request. Messages name a department slot by type and
 * number while the client's list has a key made of both, so `PlaceOf` and `FindSlot` translate
 * between the two. A raid runs in order: the start brings the rewards, and the end opens the
 * battle result that shows them.
 */
#include "game/requests/SchoolActivityRequests.h"

#include "game/protocol/ChattingMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/RewardRecords.h"
#include "game/protocol/SchoolMessages.h"
#include "game/protocol/SchoolRecords.h"
#include "game/protocol/StageRecords.h"
#include "game/requests/Sending.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/state/ServerTime.h"

#include <algorithm>

// Departments ---------------------------------------------------------------------------------------------------------

static PktMsgDepartment::Slot::Info PlaceOf(eDepartmentType type, int slot)
{
	return { .tp_ = static_cast<uint8_t>(type), .slot_ = static_cast<uint8_t>(slot) };
}

static DepartmentSlotData* FindSlot(const PktMsgDepartment::Slot::Info& place)
{
	// Null for a slot that is not in the list, so callers have to check.
	return Info().DepartmentSlotList.Look(DepartmentSlotData::KeyOf(static_cast<eDepartmentType>(place.tp_), place.slot_));
}

Request Send_ReqDepartmentSlotOpen(const SchoolDepartmentSlotRow& tabledata)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqDepartmentSlotOpen(tabledata));
	const auto type = static_cast<eDepartmentType>(tabledata.Type);
	// The message takes a slot number that goes with the type, not the id of the table row, so the
	// id is converted first.
	return Enqueue(&PacketLobby::ReqDepartmentSlotOpen, PlaceOf(type, GameInfo::GetServerDepartmentSlotID(type, tabledata.ID)));
}

void RecvAckDepartmentSlotOpen(const PktMsgDepartmentSlotOpenAck& pkt)
{
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
	// A slot that is listed already is left as it is, so an answer cannot add it twice.
	if (!FindSlot(pkt.slot_.info_))
		Info().DepartmentSlotList.Add().SetPktMsgDepartmentSlot(pkt.slot_);
}

Request Send_ReqDepartmentStart(const std::vector<DepartmentSlotData>& slotList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqDepartmentStart(slotList));
	PktMsgDepartmentSlotStartReq start;
	for (const DepartmentSlotData& slot : slotList)
	{
		PktMsgDepartmentSlotStartReq::Piece& dispatch = start.infos_.emplace_back();
		dispatch.slotInfo_ = PlaceOf(slot.DepartmentType, slot.SlotNum);
		dispatch.playID_ = slot.DepartmentPlayID;
		dispatch.units_ = UIDsOf(slot.UIDList);
		// Zeros are places without a unit and are not sent: a line-up of 11, 0, 12 goes out as 11,
		// 12. The caller's list keeps its gaps.
		std::erase(dispatch.units_.uids_, 0u);
	}
	return Enqueue(&PacketLobby::ReqDepartmentSlotStart, start);
}

void RecvAckDepartmentSlotStart(const PktMsgDepartmentSlotStartAck& pkt)
{
	for (const PktMsgDepartment::Slot& dispatch : pkt.slots_)
	{
		DepartmentSlotData* started = FindSlot(dispatch.info_);
		if (!started)
			continue;
		// Asked while the slot still holds its former state, which is why the new play id is
		// passed separately. `FreeFromOtherSlots` comes last, when the slot has the units of the
		// answer.
		started->IsLongest = IsLongestWork(Info(), *started, dispatch.playID_);
		started->SetPktMsgDepartmentSlot(dispatch);
		FreeFromOtherSlots(Info(), *started);
	}
}

void ClearIdleLineUp(int slotTableId)
{
	// Online this changes memory only and tells the server nothing. Offline no request follows
	// that would save it, so the save is made here, even if the slot was not found.
	if (DepartmentSlotData* slot = Info().DepartmentSlotList.Look(slotTableId))
		slot->UIDList.clear();
	if (IsOffline())
		Local().SaveLocalData();
}

bool ChooseIdleWorkLevel(int level)
{
	const bool isAnySet = SetIdleWorkLevel(Info(), level);
	if (IsOffline())
		Local().SaveLocalData();
	return isAnySet;
}

Request Send_ReqDepartmentSlotEnd(const std::vector<DepartmentSlotData>& slotList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqDepartmentSlotEnd(slotList));
	PktMsgDepartmentSlotEndReq end;
	for (const DepartmentSlotData& slot : slotList)
		end.slotInfos_.push_back(PlaceOf(slot.DepartmentType, slot.SlotNum));
	return Enqueue(&PacketLobby::ReqDepartmentSlotEnd, end);
}

void RecvAckDepartmentSlotEnd(const PktMsgDepartmentSlotEndAck& pkt)
{
	GameInfo& info = Info();
	info.SetDepartmentData(pkt.slot_, true);
	// Works on the department data that was just stored, so it has to follow `SetDepartmentData`.
	FollowDepartmentLevels(info);
	info.SetPktMsgProductPack(pkt.rwd_, true);
	// The list describes this answer alone. It is cleared even if no unit gained anything, or the
	// gains of an earlier one would remain.
	info.ExpList.clear();
	for (const PktMsgTgtExp::Piece& gained : pkt.units_.infos_)
		if (UnitData* unit = info.UnitList.Look(gained.tgt_))
		{
			const int level = gained.exp_.lv_;
			const int exp = static_cast<int>(gained.exp_.exp_);
			// Holds the values before and after, so it must be added before the unit is
			// overwritten. A unit at level 4 with 80 points that the answer puts at level 5 with
			// 10 gives 4, 80, 5, 10.
			info.ExpList.push_back({ eEXPType::UNIT, unit->UnitUID, unit->Level, unit->Exp, level, exp });
			unit->Level = level;
			unit->Exp = exp;
		}
}

// Raid ----------------------------------------------------------------------------------------------------------------

Request Send_ReqSchoolRaidInfo(bool force)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSendRaidInfoData());
	return Enqueue(&PacketSchool::ReqGetSchoolRaidInfo, ChangesSince(Info().SchoolData->RefreshCount, force));
}

void RecvAckGetSchoolRaidInfo(const PktMsgGetSchRaidInfoAck& pkt)
{
	Info().SchoolData->SetPktRaidInfoData(Info(), pkt.info_);
	Info().SetPktMsgProductPack(pkt.rwd_, true);
}

Request Send_ReqRaidGameStart()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSendRaidGameStart());
	return Enqueue(&PacketSchool::ReqSchoolRaidStart);
}

void RecvAckSchoolRaidStart(const PktMsgSchRaidStartAck& pkt)
{
	Info().SetPktMsgProductPack(pkt.rwd_, true); // for the result, whose own answer names none
	Info().SchoolData->RaidRewardTime = TimeParse(pkt.mem_.rwdTM_);
}

Request Send_ReqRaidGameEnd(int damage)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSendRaidGameEnd(static_cast<float>(damage)));
	// The server is sent points, while the offline server above gets the plain damage. At a rate
	// of 0.5, damage of 1001 gives 500.5 and is sent as 500. Negative values are raised to 0
	// first, because converting a negative float to an unsigned integer is undefined.
	const float points = static_cast<float>(damage) * Info().GameConfig.SchoolRaidPointRate;
	return Enqueue(&PacketSchool::ReqSchoolRaidEnd, { .pt_ = static_cast<uint32_t>(std::max(points, 0.0f)) });
}

void RecvAckSchoolRaidEnd(const PktMsgSchRaidEndAck& pkt)
{
	GameInfo& info = Info();
	info.SchoolData->SetPktRaidEndData(info, pkt);
	// The stage is read from the battle order, so its selection has to stay unchanged until this
	// answer is in.
	BeginBattleResult(info, info.BattleOrder.SelectStageTableId);
}

// Chat ----------------------------------------------------------------------------------------------------------------

Request Send_ReqGetSchoolChatInfos()
{
	if (IsOffline())
		return Request::Ended();
	PktMsgChatClubGet held;
	// Finds how far each kind of line is known. Chat 5, event 7 and chat 9 give 9 for chat and 7
	// for events; a following event numbered 8 would be reported as 9. The list must be in rising
	// order, because the event position is that of the last event met, not of the highest.
	for (const SchoolChatData& line : Info().SchoolData->SchoolChatList)
	{
		// Events and other lines share one numbering: an event counts from the last other line on.
		const uint32_t position = std::max<uint32_t>(line.ChatUID, held.pos_);
		(line.ChatType == eSchoolChatType::CLUB_EVENT ? held.evtPos_ : held.pos_) = position;
	}
	return Enqueue(&PacketChatting::ReqGetChatClubInfo, held);
}

void RecvAckGetChatClubInfo(const PktMsgChatClubPack& pkt) { Info().SchoolData->SetPktSchoolChatPack(Info(), pkt); }

// The notice brings the same pack as the answer, so new lines enter the chat by one path.
void RecvNotiChatMessageClub(const PktMsgChatClubPack& pkt) { RecvAckGetChatClubInfo(pkt); }

Request Send_ReqSendChatData(eSchoolChatType type, const std::string& text, int emoteId)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSendChatData(type, text, emoteId));
	return Enqueue(&PacketChatting::ReqChatMessageClub,
		{ .tpStr_ = { text }, .tpVal_ = static_cast<uint32_t>(emoteId), .tp_ = static_cast<uint8_t>(type) });
}

// The player's own line enters the chat here, once the server has answered, and not when it is
// sent.
void RecvAckChatMessageClub(const PktMsgComChat& pkt) { Info().SchoolData->SetPktSchoolChatMessage(Info(), pkt); }

Request Send_ReqChatClubEvtChk(const SchoolChatData& data)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqPressHeartBtn(data));
	// The event is named by its chat number alone.
	return Enqueue(&PacketChatting::ReqChatClubEvtChk, { .evtPos_ = static_cast<uint32_t>(data.ChatUID) });
}

void RecvAckChatClubEvtChk(const PktMsgChatClubEvtChkAck& pkt)
{
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
	Info().SchoolData->SetPktSchoolChatEventAck(pkt);
}

// Updates the chat event only. Goods are settled in the answer to the player's own request, above.
void RecvNotiChatClubEvtChk(const PktMsgActionTgt& pkt) { Info().SchoolData->SetPktSchoolEventActionNoti(pkt); }
