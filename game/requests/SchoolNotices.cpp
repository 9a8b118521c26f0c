// Notices of what changed in the player's school. Each is applied even when its change counter shows that one was missed.
#include "game/ports/ScreenPort.h"
#include "game/protocol/PktMsgType.h"
#include "game/protocol/SchoolMessages.h"
#include "game/protocol/SchoolRecords.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/Sending.h"
#include "game/rules/Words.h"
#include "game/state/ClubAcceptance.h"
#include "game/state/SchoolData.h"

// Serves the player's own edit as well, since RecvAckSchoolClubInfoUpdate passes its answer here.
void RecvNotiSchoolInfoUpdate(const PktMsgSchool& pkt)
{
	// Calling front() on an empty list would be undefined, so a notice without a club changes
	// nothing, not even the counter.
	if (pkt.clubs_.empty())
		return;
	// Notices pass false as the last argument, where the answers to the reads pass true.
	School().SetRefreshCount(Info(), pkt.clubs_.front().upClub_, false);
	School().SetPktClubData(Info(), pkt.clubs_.front());
}

void RecvNotiSchoolClubNameChange(const PktMsgNotiSch::NameChange& pkt)
{
	School().SetRefreshCount(Info(), pkt.upClub_, false);
	// An empty string means unchanged. A notice with an empty name and the tag "ABC" replaces the
	// tag and keeps the name.
	if (!pkt.name_.str_.empty())
		School().SchoolName = ToPrintable(pkt.name_.str_);
	if (!pkt.tag_.str_.empty())
		School().SchoolTag = ToPrintable(pkt.tag_.str_);
}

void RecvNotiSchoolEffChange(const PktMsgNotiSch::EffChange& pkt)
{
	School().SetRefreshCount(Info(), pkt.upClub_, false);
	School().SetPktDtmtInfoUpdate(pkt.dtmt_);
}

void RecvNotiSchoolProdChange(const PktMsgNotiSch::ProdChange& pkt)
{
	SchoolData& school = School();
	// This notice touches both the school and its members, so it moves two counters: the school's
	// here and the members' below.
	school.SetRefreshCount(Info(), pkt.upClub_, false);
	school.SchoolLevel = pkt.expLv_.lv_;
	school.SchoolExp = static_cast<int>(pkt.expLv_.exp_);
	school.ManagementGoods = pkt.goods_;
	school.SetRefreshMermberCount(Info(), pkt.upMem_, false);
	// The points are assigned as new totals, not added. A donor who is not in the member list is
	// skipped.
	for (const auto& donor : pkt.mems_)
		if (SchoolMemberData* member = school.FindMember(donor.uuid_))
			member->SchoolExp = static_cast<int>(donor.pt_);
}

void RecvNotiSchoolSetActOptChange(const PktMsgSchActOpt& pkt)
{
	// These options have a counter of their own, apart from the school's. The true below marks a
	// notice; the answer to a read passes false.
	School().SetRefreshActOptCount(Info(), pkt.upActOpt_, false);
	School().SetPktMsgSchActOpt(Info(), pkt, true);
}

void RecvNotiSchoolRaidInfo(const PktMsgNotiSch::RaidInfo& pkt)
{
	School().SetRefreshCount(Info(), pkt.upClub_, false);
	School().SetRefreshMermberCount(Info(), pkt.upMem_, false);
	School().SetPktRaidData(Info(), pkt);
}

// Missions ------------------------------------------------------------------------------------------------------------

void RecvNotiSchoolAchvChange(const PktMsgNotiSch::AchvChange& pkt)
{
	School().SetRefreshAchieveCount(Info(), pkt.upAchv_, false);
	std::vector<SchoolAchieveGroupData>& missions = School().SchoolAchieveGroupList;
	for (const auto& change : pkt.infos_)
	{
		// The position comes from the server and may lie beyond a list that is shorter or not yet
		// filled.
		if (change.valPosIdx_ >= missions.size())
			continue;
		SchoolAchieveGroupData& mission = missions[change.valPosIdx_];
		// The position alone is not enough, because the list may hold another mission there, so
		// GID must match too. The server sends what is still missing: with a ClearValue of 100 and
		// a val_ of 30, CurrentValue becomes 70.
		if (mission.GID == change.gid_ && mission.TableData)
			mission.CurrentValue = mission.TableData->ClearValue - change.val_;
	}
}

void RecvNotiSchoolAchvRwd(const PktMsgNotiSch::AchvRwd& pkt)
{
	// Whoever claimed the reward may come through here twice, by the answer and by the notice.
	// Points and reward flags are assigned rather than added, so the second pass does not count
	// them again.
	SchoolData& school = School();
	school.SetRefreshMermberCount(Info(), pkt.upMem_, false);
	school.SetRefreshAchieveCount(Info(), pkt.rstAchv_.upAchv_, false);
	// Groups in the record replace the mission data, and the reward bits are then not looked at.
	// Without groups, each mission of the named group reads its own bit of rwd_, picked by its
	// Index.
	if (!pkt.rstAchv_.groups_.empty())
		school.SetPktSchoolAchiveData(Info(), pkt.rstAchv_);
	else
		for (SchoolAchieveGroupData& mission : school.SchoolAchieveGroupList)
			if (mission.GID == pkt.gid_)
				mission.bReward = PktMsgType::IsOnBitIdx_Func(pkt.rwd_, mission.Index);
	for (const auto& earner : pkt.infos_)
		if (SchoolMemberData* member = school.FindMember(earner.uuid_))
			member->SchoolAchvPT = static_cast<int>(earner.achvPT_);
}

// Members -------------------------------------------------------------------------------------------------------------

void TellOfMembership()
{
	const GameInfo& info = Info();
	if (!Screens().IsActiveUI(eScreen::SchoolPopup))
		return; // the lobby's main screen tells him
	// He is being told now, so the note that OnApplicationAccepted made is withdrawn. With the
	// popup closed the note stays.
	ForgetClubAcceptance(info);
	Screens().ShowMessage(info.Texts.GetText("NoticeTitle"), info.Texts.GetText("School_JoinApproved_Desc"),
		[] { Screens().HideAll(eScreen::MainPopup); });
}

// Takes a member-change notice that reaches a player without a school as his acceptance. It keeps
// the school's uid and raises the refresh flag, but leaves the members in the notice aside. Search
// results and other applications have no use any more.
static void OnApplicationAccepted(GameInfo& info, int64_t schoolUID)
{
	info.UserData.SchoolUID = schoolUID;
	info.SearchSchoolList.clear();
	info.JoinReqSchoolUIDList.clear();
	info.IsRefreshSchoolData = true;
	// Must come before TellOfMembership, which takes the note back if it can show the message at
	// once.
	NoteClubAcceptance(info);
	TellOfMembership();
}

/// Closes the screens of a school that the player has lost unasked. False if none is open.
static bool ReturnToMap(std::string_view titleKey, std::string_view textKey)
{
	if (!IsScene(eSceneType::Lobby) || !Screens().IsActiveUI(eScreen::SchoolPopup))
		return false;
	const GameInfo& info = Info();
	Screens().HideAll(eScreen::SchoolPopup);
	Screens().ShowMessage(info.Texts.GetText(titleKey), info.Texts.GetText(textKey, info.UserData.NickName), {});
	return true;
}

static void OnMembershipEnded()
{
	// Read before ExitSchool ends the membership. When the second notice of the same departure
	// arrives, this is false and nobody is told again.
	const bool wasMember = Info().UserData.IsJoin();
	School().ExitSchool(Info());
	// The call must stay the first operand, because it also ends the waiting request. Behind
	// `!wasMember` it could be skipped, and the request would go on waiting. If a request was in
	// flight, no message of expulsion is shown.
	if (CompleteByNotice(SchoolC2S::ReqSchoolClubOut) || !wasMember)
		return;
	// Expelled. With the flag, the school screen tells the player when it next opens.
	Info().IsDropClup = !ReturnToMap("School_SchoolExile", "Tbl_SchoolChatSystem_Desc_3");
}

/// Others come and go while the player's own request is under way, and that says nothing about its outcome.
static void CompleteMemberRequest(const PktMsgNotiSch::MemChange& pkt)
{
	// The targets are the uids that EnqueueAboutMember stored with the request; they are empty
	// while no such request is in flight.
	const auto targetOf = [](uint16_t requestId) { return Queue().AwaitedTarget(AnswerOf(requestId)); };
	const auto uidOf = [](const PktMsgSchool::Mem& member) { return member.user_.base_.uuid_; };
	const std::optional<uint64_t> leaving = targetOf(SchoolC2S::ReqSchoolClubOut);
	const std::optional<uint64_t> joining = targetOf(SchoolC2S::ReqSchoolClubJoinAccept);
	// If the player is expelling user 7 and user 9 leaves meanwhile, outs_ holds 9 and the request
	// keeps waiting for 7.
	if (leaving && std::ranges::count(pkt.outs_.uids_, *leaving) > 0)
		CompleteByNotice(SchoolC2S::ReqSchoolClubOut);
	else if (joining && std::ranges::count(pkt.mems_, *joining, uidOf) > 0)
		CompleteByNotice(SchoolC2S::ReqSchoolClubJoinAccept);
}

void RecvNotiSchoolMemChange(const PktMsgNotiSch::MemChange& pkt)
{
	GameInfo& info = Info();
	// Whoever leaves may hear of it twice, as a member and by a notice of his own, in either order.
	if (std::ranges::count(pkt.outs_.uids_, static_cast<uint64_t>(info.UserData.UUID)) > 0)
		return OnMembershipEnded();
	// Must follow the check for the player's own uid. A second notice of his departure finds him
	// without a school, and would otherwise pass for an acceptance.
	if (!info.UserData.IsJoin())
		return OnApplicationAccepted(info, pkt.clubID_);
	SchoolData& school = *info.SchoolData;
	school.SetRefreshCount(info, pkt.upClub_, false);
	school.SetRefreshMermberCount(info, pkt.upMem_, false);
	for (const int64_t uid : pkt.outs_.uids_)
		EraseFirst(school.MemberList, uid, &SchoolMemberData::UserUID);
	for (const PktMsgSchool::Mem& changed : pkt.mems_)
	{
		// A known member is overwritten in place and an unknown one is appended, so a repeated
		// notice creates no duplicates.
		SchoolMemberData* member = school.FindMember(changed.user_.base_.uuid_);
		(member ? *member : school.MemberList.emplace_back()).SetPktMemberData(info, changed);
		// Whoever is a member no longer waits for admission. If the answer to the acceptance has
		// already removed him, this does nothing.
		ForgetApplicant(changed.user_.base_.uuid_);
	}
	// The count is the server's own, not the length of MemberList.
	school.NowMember = pkt.memCnt_;
	school.SetPktDtmtInfoUpdate(pkt.dtmt_);
	// Comes last, so that the requester finds the member list already changed when his request
	// ends.
	CompleteMemberRequest(pkt);
}

void RecvNotiSchoolClubOut(uint64_t) { OnMembershipEnded(); }

void RecvNotiSchoolClubDisband()
{
	const bool wasMember = Info().UserData.IsJoin();
	School().ExitSchool(Info());
	// As in OnMembershipEnded, the request has to be completed first, whatever wasMember says.
	// Here the result of ReturnToMap is ignored: with no school screen open, no message is shown
	// and no flag is left.
	if (!CompleteByNotice(SchoolC2S::ReqSchoolClubOut) && wasMember)
		ReturnToMap("NoticeTitle", "OnAck_SchoolTestMessage_12");
}

void RecvNotiSchoolClubMemberGradeSet(const PktMsgUIDVals& pkt) { School().SetPktMemberGradeSet(pkt); }
