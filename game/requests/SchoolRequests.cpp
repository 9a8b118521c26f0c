/*
 * Sends the requests about the player's school and applies their answers to the shared game state.
 * Offline, a sender returns a request that has already ended, mostly with the local server's
 * result; online, it queues a message whose answer later reaches the matching handler. The reads
 * send the change counter that the client holds, and their handlers compare it with the one that
 * comes back to decide whether to apply the record. Accepting and removing a member are different:
 * their answers do little, and the member-change notice completes them.
 */
#include "game/requests/SchoolRequests.h"

#include "game/base/Utility.h"
#include "game/protocol/RewardRecords.h"
#include "game/protocol/SchoolMessages.h"
#include "game/protocol/SchoolRecords.h"
#include "game/requests/Sending.h"

// Reading the school --------------------------------------------------------------------------------------------------

Request Send_ReqGetSchoolClubInfo(bool force)
{
	// Offline, this read and those of members and options end at once without a result; the one of
	// missions gets an answer from the local server.
	if (IsOffline())
		return Request::Ended();
	// Sends the counter of the data already held, so that an unchanged school need not be sent
	// again. `force` asks for it regardless.
	return Enqueue(&PacketSchool::ReqGetSchoolClubInfo, ChangesSince(School().RefreshCount, force));
}

Request Send_ReqGetSchoolClubMemberInfo(bool force)
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketSchool::ReqGetSchoolClubMemberInfo, ChangesSince(School().RefreshMemberCount, force));
}

Request Send_ReqSchoolAchiveInfo(bool force)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolAchiveInfo());
	return Enqueue(&PacketSchool::ReqGetSchoolClubAchvInfo, ChangesSince(School().RefreshAchieveCount, force));
}

Request Send_ReqGetSchoolClubActOptInfo(bool force)
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketSchool::ReqGetSchoolClubActOptInfo, ChangesSince(School().RefreshActOptCount, force));
}

static void TakeClub(const PktMsgSchool::Club& club)
{
	School().SetRefreshCount(Info(), club.upClub_, true);
	School().SetPktClubData(Info(), club);
	// Copied after the club record has been applied, since before that the school may still hold
	// its previous uid.
	Info().UserData.SchoolUID = School().SchoolUID;
}

// Shared by the read and by the founding of a school, which brings its first members along.
static void TakeMembers(const PktMsgSchool& school)
{
	School().SetRefreshMermberCount(Info(), school.upMem_, true);
	School().SetPktMemberData(Info(), school);
}

static void TakeMissions(const PktMsgSchAchv& missions)
{
	School().SetRefreshAchieveCount(Info(), missions.upAchv_, true);
	School().SetPktSchoolAchiveData(Info(), missions);
}

// An answer that carries the client's own counter may leave out what has not changed. But a server may also begin to count at
// 0, which is the counter of a client that holds nothing yet.

void RecvAckGetSchoolClubInfo(const PktMsgSchool& pkt)
{
	// Without a club there is neither a counter to compare nor data to take, so the school stays
	// as it is.
	if (pkt.clubs_.empty())
		return;
	const PktMsgSchool::Club& club = pkt.clubs_.front();
	// A client without a school has uid 0 and counter 0. If the server also counts from 0, the
	// counters are equal although nothing has been loaded, and the test of the uid lets the club
	// through.
	if (School().SchoolUID == 0 || static_cast<int>(club.upClub_) != School().RefreshCount)
		TakeClub(club);
}

void RecvAckGetSchoolClubMemberInfo(const PktMsgSchool& pkt)
{
	// Members in the record are reason enough to apply it, even with equal counters such as 0 and
	// 0. An empty list is applied only if the counter differs.
	if (!pkt.mems_.empty() || static_cast<int>(pkt.upMem_) != School().RefreshMemberCount)
		TakeMembers(pkt);
}

void RecvAckGetSchoolClubAchvInfo(const PktMsgSchAchv& pkt)
{
	if (!pkt.groups_.empty() || static_cast<int>(pkt.upAchv_) != School().RefreshAchieveCount)
		TakeMissions(pkt);
}

void RecvAckGetSchoolClubActOptInfo(const PktMsgSchActOpt& pkt)
{
	// The same rule as for members and missions, turned round: no data and an equal counter mean
	// that nothing has changed.
	if (pkt.infos_.empty() && static_cast<int>(pkt.upActOpt_) == School().RefreshActOptCount)
		return;
	School().SetRefreshActOptCount(Info(), pkt.upActOpt_, true);
	// The false tells the answer to a read from the notice of a change, which passes true.
	School().SetPktMsgSchActOpt(Info(), pkt, false);
}

// Finding and founding one --------------------------------------------------------------------------------------------

Request Send_ReqSchoolClubSearch(eLANGUAGE lang, const std::string& findString)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolClubSearch(lang, findString));
	return Enqueue(&PacketSchool::ReqSchoolClubSearch, { .text_ = { findString }, .lang_ = static_cast<uint8_t>(lang) });
}

void RecvAckSchoolClubSearch(const PktMsgSchClubSearchAck& pkt)
{
	GameInfo& info = Info();
	// Each search replaces the results of the one before.
	info.SearchSchoolList.clear();
	for (const PktMsgSchool::Club& club : pkt.clubs_)
	{
		// Every school found gets a SchoolData of its own, so the player's own school is not
		// touched.
		SchoolData& found = info.SearchSchoolList.emplace_back();
		found.SetRefreshCount(info, club.upClub_, false);
		found.SetPktClubData(info, club);
	}
	// The server's list of pending applications replaces the client's, so applications that are
	// gone disappear here.
	info.JoinReqSchoolUIDList.assign(pkt.tryClubs_.begin(), pkt.tryClubs_.end());
}

Request Send_ReqSchoolClubNameSameChk(const std::string& name, const std::string& tag, int selCost)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolClubNameSameChk(name, tag));
	return Enqueue(&PacketSchool::ReqSchoolClubNameSameChk, { { name }, { tag }, static_cast<uint8_t>(selCost) });
}

// There is nothing to store. A name or tag that is taken arrives as an error notice, which
// ActionOf in ServerErrors.cpp hands to the requester without a message.
void RecvAckSchoolClubNameSameChk(const PktMsgSchClubNameTagChk&) {}

// Builds what founding and editing have in common. The uid, name and tag are left unset:
// Send_ReqSchoolCreate adds name and tag, Send_ReqSchoolClubInfoUpdate the uid.
static PktMsgComSch::Club ClubOf(const SchoolMarkData& mark, eLANGUAGE lang, eJoinCondiType joinType, int rankLimit,
	const std::string& intro, const std::string& notice)
{
	PktMsgComSch::Club club;
	club.emb_ = mark.GetPktData();
	// These values travel as single bytes, so a rankLimit above 255 would wrap: 256 would arrive
	// as 0.
	club.opt_ = {
		.lang_ = static_cast<uint8_t>(lang), .open_ = static_cast<uint8_t>(joinType), .rank_ = static_cast<uint8_t>(rankLimit)
	};
	club.intro_.str_ = intro;
	club.noti_.str_ = notice;
	return club;
}

Request Send_ReqSchoolCreate(const SchoolMarkData& markData, const std::string& name, const std::string& tag, eLANGUAGE lang,
	eJoinCondiType joinType, int rankLimit, const std::string& intro, const std::string& notice)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolCreate(markData, name, tag, lang, joinType, rankLimit, intro, notice));
	PktMsgComSch::Club club = ClubOf(markData, lang, joinType, rankLimit, intro, notice);
	club.name_.str_ = name;
	club.tag_.str_ = tag;
	return Enqueue(&PacketSchool::ReqSchoolClubCreate, club);
}

void RecvAckSchoolClubCreate(const PktMsgSchClubCreateAck& pkt)
{
	// Takes over what the founding has cost, then fills the school from the same answer, so that
	// no read has to follow.
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
	if (!pkt.sch_.clubs_.empty())
		TakeClub(pkt.sch_.clubs_.front());
	TakeMembers(pkt.sch_);
	TakeMissions(pkt.schAchv_);
	Info().SetAchieveData(pkt.achv_, true);
}

// Joining and leaving -------------------------------------------------------------------------------------------------

Request Send_ReqSchoolJoinNow(int64_t schoolUID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolJoinNow(schoolUID));
	// Online, joining at once and applying are the same message. The two senders differ in the
	// offline call.
	return Enqueue(&PacketSchool::ReqSchoolClubJoinTry, schoolUID);
}

Request Send_ReqSchoolJoin(int64_t schoolUID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolJoin(schoolUID));
	return Enqueue(&PacketSchool::ReqSchoolClubJoinTry, schoolUID);
}

// Notes the application, once even if the answer repeats. Membership itself comes with
// RecvNotiSchoolMemChange.
void RecvAckSchoolClubJoinTry(const PktMsgClubUserID& pkt) { AddUnique<int64_t>(Info().JoinReqSchoolUIDList, pkt.clubID_); }

// Withdrawing one's own application and refusing someone else's are one message; they differ in
// whose uid it names. The school travels in val_.
static Request CancelApplication(uint64_t schoolUID, uint64_t applicantUID)
{
	return Enqueue(&PacketSchool::ReqSchoolClubJoinCancel, { .uuid_ = applicantUID, .val_ = schoolUID });
}

Request Send_ReqSchoolJoinCancel(int64_t schoolUID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolJoinCancel(schoolUID));
	return CancelApplication(schoolUID, Info().UserData.UUID);
}

Request Send_ReqSchoolJoinRefuse(int64_t schoolUID, int64_t joinUserUID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolJoinRefuse(joinUserUID));
	return CancelApplication(schoolUID, joinUserUID);
}

void ForgetApplication(int64_t schoolUID) { std::erase(Info().JoinReqSchoolUIDList, schoolUID); }
// Does nothing if the user is not on the list, so an answer and a notice may both call it, in
// either order.
void ForgetApplicant(int64_t userUID) { EraseFirst(School().JoinWaitMemberList, userUID, &SchoolMemberData::UserUID); }

void RecvAckSchoolClubJoinCancel(const PktMsgClubUserID& pkt)
{
	// The answer does not say whether it was a withdrawal or a refusal, so the school decides. For
	// a member of school 50, an answer about 50 takes the applicant off the waiting list; one
	// about school 60 takes 60 off the player's own applications.
	if (pkt.clubID_ == School().SchoolUID)
		ForgetApplicant(pkt.uuid_);
	else
		ForgetApplication(pkt.clubID_);
}

Request Send_ReqGetSchoolClubJoinTryList()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqGetSchoolClubJoinTryList());
	return Enqueue(&PacketSchool::ReqGetSchoolClubJoinTryList);
}

void RecvAckGetSchoolClubJoinTryList(const PktMsgSchool& pkt)
{
	// The answer is the whole list. Without the clearing, a second read would show each applicant
	// twice.
	School().JoinWaitMemberList.clear();
	for (const PktMsgSchool::Mem& applicant : pkt.mems_)
		School().JoinWaitMemberList.emplace_back().SetPktMemberData(Info(), applicant);
}

// These two end with the notice that changes the member list, not with their answers.

/// Only a member-change notice that names this user completes the request.
static Request EnqueueAboutMember(void (PacketSchool::*send)(uint64_t), int64_t userUID)
{
	OutgoingMessage message = Serialize(send, static_cast<uint64_t>(userUID));
	// CompleteMemberRequest looks for this uid in the notice. Without it, the arrival or departure
	// of someone else could not be told from the outcome of this request.
	message.target = static_cast<uint64_t>(userUID);
	return Queue().AddProtocolData(std::move(message));
}

Request Send_ReqSchoolClubJoinAccept(int64_t joinUserUID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolJoinApply(joinUserUID));
	return EnqueueAboutMember(&PacketSchool::ReqSchoolClubJoinAccept, joinUserUID);
}

Request Send_ReqSchoolClubOut(int64_t targetUserUID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolClubOut(targetUserUID));
	return EnqueueAboutMember(&PacketSchool::ReqSchoolClubOut, targetUserUID);
}

// Takes the applicant off the waiting list only. He enters MemberList with the notice, which also
// ends the request.
void RecvAckSchoolClubJoinAccept(const PktMsgClubUserID& pkt) { ForgetApplicant(pkt.uuid_); }
// The departure is applied by the notice, whether the player leaves or expels someone.
void RecvAckSchoolClubOut(const PktMsgClubUserID&) {}

// Managing it ---------------------------------------------------------------------------------------------------------

Request Send_ReqSchoolClubMemberGradeSet(int64_t userUID, eSchoolMemberType changeType)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolClubMemberGradeSet(userUID, changeType));
	// The record is a general pair of uid and value; here the value is the new grade.
	return Enqueue(&PacketSchool::ReqSchoolClubMemberGradeSet,
		{ .uuid_ = static_cast<uint64_t>(userUID), .val_ = static_cast<uint64_t>(changeType) });
}

// The notice of a changed grade carries the same record and is applied in the same way.
void RecvAckSchoolClubMemberGradeSet(const PktMsgUIDVals& pkt) { School().SetPktMemberGradeSet(pkt); }

Request Send_ReqSchoolClubInfoUpdate(const SchoolMarkData& markData, eLANGUAGE lang, eJoinCondiType joinType, int rankLimit,
	const std::string& intro, const std::string& notice)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolClubInfoUpdate(markData, lang, joinType, rankLimit, intro, notice));
	PktMsgComSch::Club club = ClubOf(markData, lang, joinType, rankLimit, intro, notice);
	// Names the school to be edited. Name and tag stay empty, as they have a request of their own,
	// Send_ReqSchoolClubNameChange.
	club.id_ = School().SchoolUID;
	return Enqueue(&PacketSchool::ReqSchoolClubInfoUpdate, club);
}

void RecvAckSchoolClubInfoUpdate(const PktMsgSchool& pkt) { RecvNotiSchoolInfoUpdate(pkt); }

Request Send_ReqSchoolClubNameChange(const std::string& changeName, const std::string& changeTag, int selectCostIndex)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolClubNameChange(changeName, changeTag, selectCostIndex));
	return Enqueue(
		&PacketSchool::ReqSchoolClubNameChange, { { changeName }, { changeTag }, static_cast<uint8_t>(selectCostIndex) });
}

/// The new name comes as a notice, to all members alike.
void RecvAckSchoolClubNameChange(const PktMsgSchClubNameChange& pkt) { Info().ApplyPktMsgMaterItemGoods(pkt.consume_); }

// Missions ------------------------------------------------------------------------------------------------------------

Request Send_ReqSchoolClubAchvRwdTake(const SchoolAchieveGroupData& data)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolClubAchvRwdTake(data));
	PktMsgSchClubAchvRwdReq claim;
	// The group comes from the mission's table row, or from the mission's own GID if it has no
	// row.
	claim.gid_ = data.TableData ? data.TableData->GroupID : data.GID;
	// The message could hold several missions of a group; this claims one.
	claim.idxs_.vals_.push_back(data.Index);
	return Enqueue(&PacketSchool::ReqSchoolClubAchvRwdTake, claim);
}

/// All members hear of it by a notice. It may come later, or leave out whoever has just been told.
void RecvAckSchoolClubAchvRwdTake(const PktMsgSchClubAchvRwdAck& pkt)
{
	// A gid_ of 0 means that the answer brings no reward record, and the missions then wait for
	// the notice.
	if (pkt.rwd_.gid_ != 0)
		RecvNotiSchoolAchvRwd(pkt.rwd_);
}

Request Send_ReqSchoolClubMemberAchvRwdTake(const std::vector<int>& idList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqSchoolClubMemberAchvRwdTake(idList));
	return Enqueue(&PacketSchool::ReqSchoolClubMemberAchvRwdTake, { .ids_ = TIDsOf(idList) });
}

void RecvAckSchoolClubMemberAchvRwdTake(const PktMsgSchMemAchvRwdAck& pkt)
{
	// The pointer is null while the player is missing from the member list. The points are skipped
	// then, but the rewards below are still added. memAchv_ is the new total, not an increase.
	if (SchoolMemberData* player = School().MyMemberData(Info()))
		player->SchoolAchvPT = static_cast<int>(pkt.memAchv_);
	Info().SetPktMsgProductPack(pkt.ack_.product_, true);
}
