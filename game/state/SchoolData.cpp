/*
 * Copies the server's records of the player's school into SchoolData: the school itself, members,
 * missions, boosts, raid ranking and chat. Members are found by UserUID, and chat takes ranks and
 * hearts from the member list, so members have to be set before the chat that refers to them. Raid
 * records and chat packs are merged into their lists first and sorted at the end. The refresh
 * counters tell whether the held data is still in step with the server or has to be fetched again.
 */
#include "game/state/SchoolData.h"

#include "game/protocol/SchoolRecords.h"
#include "game/protocol/StageRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/rules/Names.h"
#include "game/rules/Words.h"
#include "game/state/DepartmentData.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"

#include <algorithm>

// Fits whatever has a UserUID: members, lines of the raid ranking and the people who gave a heart.
static auto IsOf(int64_t userUid)
{
	return [userUid](const auto& user) { return user.UserUID == userUid; };
}

// The school itself ---------------------------------------------------------------------------------------------------

int SchoolData::MaxMember(const GameInfo& info) const
{
	// A level without a row in the table leaves room for one member.
	const SchoolLevelRow* row = info.GameTable->FindSchoolLevel(SchoolLevel);
	return row ? row->MaxMember : 1;
}

void SchoolData::SetData(const SchoolData& other) { *this = other; }

// The account's school is emptied in place, so references to it stay good, but pointers that
// FindMember gave into its member list do not.
void SchoolData::ExitSchool(GameInfo& info)
{
	*info.SchoolData = {};
	info.UserData.SchoolUID = 0;
}

static void Follow(GameInfo& info, int& held, int count, bool isForce)
{
	// One step ahead means that nothing was missed: 5 held and 6 received gives 6. With 8
	// received, 5 stays and a refresh is requested; the same or a lower count does that too. The
	// subtraction is done in 64 bits so that it cannot overflow. isForce takes the count as it is.
	if (isForce || static_cast<int64_t>(count) - held == 1)
		held = count;
	else
		info.IsRefreshSchoolData = true;
}

void SchoolData::SetRefreshCount(GameInfo& info, int count, bool isForce) { Follow(info, RefreshCount, count, isForce); }
void SchoolData::SetRefreshMermberCount(GameInfo& info, int count, bool isForce)
{
	Follow(info, RefreshMemberCount, count, isForce);
}
void SchoolData::SetRefreshAchieveCount(GameInfo& info, int count, bool isForce)
{
	Follow(info, RefreshAchieveCount, count, isForce);
}
void SchoolData::SetRefreshActOptCount(GameInfo& info, int count, bool isForce)
{
	Follow(info, RefreshActOptCount, count, isForce);
}

// Sets only what the club record carries; members, missions, boosts, ranking and chat stay as they
// are.
void SchoolData::SetPktClubData(const GameInfo& info, const PktMsgSchool::Club& club)
{
	const PktMsgComSch::Club& com = club.com_;
	SchoolUID = com.id_;
	CreateTime = TimeParse_Hour(com.make_);
	SchoolLevel = com.expLv_.lv_;
	SchoolExp = static_cast<int>(com.expLv_.exp_);
	ManagementGoods = com.goods_;
	SchoolName = ToPrintable(com.name_.str_);
	SchoolTag = ToPrintable(com.tag_.str_);
	NoticeDesc = ToPrintable(com.noti_.str_);
	IntroDesc = ToPrintable(com.intro_.str_);
	Language = static_cast<eLANGUAGE>(com.opt_.lang_);
	JoinType = static_cast<eJoinCondiType>(com.opt_.open_);
	RankLimit = com.opt_.rank_;
	SchoolMark.SetPktData(info, com.emb_);
	NowMember = club.memCnt_;
	JoinWaitMemberCount = club.tryJoinCnt_;
	SetPktDtmtInfoUpdate(com.dtmt_);
	// The raid totals also come with raid packets, which use the same setter.
	SetPktRaidScoreData(com.raid_);
}

void SchoolData::SetPktDtmtInfoUpdate(const PktMsgComSch::Club::Dtmt& departments)
{
	// The size of DepartmentTopLevel bounds both arrays, so DepartmentTotalLevel must not be
	// shorter.
	for (size_t i = 0; i < DepartmentTopLevel.size(); i++)
	{
		DepartmentTopLevel[i] = departments.GetDtmtTopLv(i);
		DepartmentTotalLevel[i] = departments.GetDtmtTotalLvs(i);
	}
}

// Members -------------------------------------------------------------------------------------------------------------

SchoolMemberData* SchoolData::FindMember(int64_t userUid)
{
	// The pointer leads into MemberList and holds only until that list is filled anew. It is null
	// for someone who is not in it.
	const auto found = std::find_if(MemberList.begin(), MemberList.end(), IsOf(userUid));
	return found == MemberList.end() ? nullptr : &*found;
}

// Not a mere lookup: the player's own entry is overwritten from the account, which may be newer
// than the last member list. Null while the player is not in the list.
SchoolMemberData* SchoolData::MyMemberData(const GameInfo& info)
{
	SchoolMemberData* me = FindMember(info.UserData.UUID);
	if (!me)
		return nullptr;
	me->UserMainCharID = info.UserData.UserMainCharID;
	me->UserMarkID = info.UserData.UserMarkID;
	me->UserName = info.UserData.NickName;
	me->UserLevel = info.UserData.Level;
	// The two lists get their lengths from different places, so only the departments that both
	// have are copied.
	for (size_t i = 0; i < std::min(info.DepartmentList.size(), me->DepartmentLevels.size()); i++)
		me->DepartmentLevels[i] = info.DepartmentList[i]->Level;
	me->LastLoginTime = GetCurrentServerTime(info);
	return me;
}

void SchoolData::SetPktMemberData(const GameInfo& info, const PktMsgSchool& school)
{
	// A packet without members leaves the present list alone instead of emptying it.
	if (school.mems_.empty())
		return;
	MemberList.assign(school.mems_.size(), {});
	for (size_t i = 0; i < MemberList.size(); i++)
		MemberList[i].SetPktMemberData(info, school.mems_[i]);
}

void SchoolData::SetPktMemberGradeSet(const PktMsgUIDVals& grades)
{
	// Grades of users who are not in the list are skipped.
	for (const PktMsgUIDVals::Piece& piece : grades.infos_)
		if (SchoolMemberData* member = FindMember(static_cast<int64_t>(piece.uid_)))
			member->MemberType = static_cast<eSchoolMemberType>(static_cast<int32_t>(piece.val_));
}

void SchoolMemberData::SetPktMemberData(const GameInfo& info, const PktMsgSchool::Mem& member)
{
	MemberType = static_cast<eSchoolMemberType>(member.com_.grade_);
	SchoolExp = static_cast<int>(member.com_.pt_);
	UserUID = static_cast<int64_t>(member.user_.base_.uuid_);
	UserLevel = member.user_.base_.lv_;
	// GetMark2 gives the mark and GetMark1 the main character; raid and chat records are read the
	// same way.
	UserMarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, member.user_.base_.GetMark2());
	UserMainCharID = GetUserMarkID(info, eREWARDTYPE::UNIT, member.user_.base_.GetMark1());
	UserName = ToPrintable(member.user_.nick_.str_);
	JoinTime = TimeParse(member.com_.joinTM_);
	LastLoginTime = TimeParse(member.conTM_);
	for (size_t i = 0; i < DepartmentLevels.size(); i++)
		DepartmentLevels[i] = member.com_.GetDtmtLv(i);
	SchoolAchvPT = static_cast<int>(member.com_.achv_);
}

// Missions and boosts -------------------------------------------------------------------------------------------------

void SchoolData::SetPktSchoolAchiveData(const GameInfo& info, const PktMsgSchAchv& missions)
{
	// As with members, an empty packet changes nothing; any other replaces the whole list.
	if (missions.groups_.empty())
		return;
	SchoolAchieveGroupList.clear();
	for (const PktMsgSchAchv::Group& group : missions.groups_)
	{
		// Values have no row id: the first value belongs to the first row of the group, and so on.
		// The order in which the table returns its rows therefore matters.
		const auto rows =
			info.GameTable->FindAllSchoolAchieve([&group](const SchoolAchieveRow& row) { return row.GroupID == group.gid_; });
		// One record carries so many missions; the server can say nothing about more.
		for (size_t i = 0; i < std::min(rows.size(), group.vals_.size()); i++)
			SchoolAchieveGroupList.emplace_back().SetPktData(
				group.gid_, static_cast<int>(i), *rows[i], group.vals_[i], group.IsOnRwd(static_cast<int>(i)));
	}
}

// `missing` is what is left to do, not what is done: with a ClearValue of 10 and 3 missing,
// CurrentValue is 7. The value kClosed is a marker and gives -1.
void SchoolAchieveGroupData::SetPktData(int groupId, int index, const SchoolAchieveRow& row, int missing, bool taken)
{
	static constexpr int kClosed = 0xFFFF;
	TableData = &row;
	GID = groupId;
	Index = index;
	CurrentValue = missing == kClosed ? -1 : row.ClearValue - missing;
	bReward = taken;
}

void SchoolData::SetPktMsgSchActOpt(const GameInfo& info, const PktMsgSchActOpt& options, bool isUpdate)
{
	// A full packet replaces the list. An update keeps the options it does not mention, overwrites
	// those with the same TableID and appends the rest.
	if (!isUpdate)
		SchoolAccountOptionList.clear();
	for (const PktMsgSchActOpt::Piece& piece : options.infos_)
	{
		const auto found = std::find_if(SchoolAccountOptionList.begin(), SchoolAccountOptionList.end(),
			[&piece](const auto& option) { return option.TableID == static_cast<int>(piece.tid_); });
		SchoolAccountOptionData& option =
			found == SchoolAccountOptionList.end() ? SchoolAccountOptionList.emplace_back() : *found;
		option.SetPktMsgSchActOptData(info, piece);
	}
}

void SchoolAccountOptionData::SetPktMsgSchActOptData(const GameInfo& info, const PktMsgSchActOpt::Piece& option)
{
	TableID = static_cast<int>(option.tid_);
	EndTime = TimeParse(option.endTM_.tm_);
	// The members are replaced, not merged, also when the option was known before.
	MemberUIDList.assign(option.mems_.uids_.begin(), option.mems_.uids_.end());
	TableData = info.GameTable->FindAccountOption(TableID);
}

// Raid ----------------------------------------------------------------------------------------------------------------

void SchoolData::SetPktRaidScoreData(const PktMsgComSch::Club::Raid& raid)
{
	RaidNowTotalDmg = static_cast<int>(raid.totalPT_);
	RaidPrevTotalDmg = static_cast<int>(raid.oldPT_);
}

/// The member's line, which is made when there is none.
static SchoolRaidUserData& LineOf(
	const GameInfo& info, std::vector<SchoolRaidUserData>& ranking, const PktMsgSchRaidRec::Piece& piece, bool& isNew)
{
	// The returned line is valid only until the next call, because adding a line may move the
	// others.
	const auto found = std::find_if(ranking.begin(), ranking.end(), IsOf(static_cast<int64_t>(piece.uuid_)));
	// Tells the caller that the line already carries the damage of this piece, so that adding it
	// once more would count it twice.
	isNew = found == ranking.end();
	if (!isNew)
		return *found;
	ranking.emplace_back().SetPktRaidUserData(info, piece);
	return ranking.back();
}

void SchoolData::SetPktRaidEndData(const GameInfo& info, const PktMsgSchRaidEndAck& result)
{
	// The totals are taken even when the result has no lines for the ranking.
	SetPktRaidScoreData(result.raid_);
	if (result.rec_.infos_.empty())
		return;
	for (const PktMsgSchRaidRec::Piece& piece : result.rec_.infos_)
	{
		bool isNew = false;
		// The damage replaces what the line had, unlike in SetPktRaidInfoData, which adds it up.
		// For a new line this only sets the same value again.
		LineOf(info, RankingList, piece, isNew).RaidDmg = static_cast<int>(piece.pt_);
	}
	SortRanking();
}

void SchoolData::SetPktRaidData(const GameInfo& info, const PktMsgNotiSch::RaidInfo& raid)
{
	// Without a club in the packet the current total ends at 0, while the previous total stays.
	// With several clubs the last one counts.
	RaidNowTotalDmg = 0;
	for (const PktMsgComSch::Club::Raid& club : raid.clubs_)
		SetPktRaidScoreData(club);
	// Of the members only the player matters here, for the time of the reward.
	for (const PktMsgNotiSch::RaidInfo::Mem& member : raid.mems_)
		if (static_cast<int64_t>(member.uuid_) == info.UserData.UUID)
			RaidRewardTime = TimeParse(member.raid_.rwdTM_);
}

void SchoolData::SetPktRaidInfoData(const GameInfo& info, const PktMsgSchRaidInfo& raid)
{
	RaidRewardTime = TimeParse(raid.mem_.rwdTM_);
	SetPktRaidScoreData(raid.club_);
	RankingList.clear();
	for (const PktMsgSchRaidRec& record : raid.rec_)
	{
		// An empty record overrides the total that was just taken from raid.club_.
		if (record.infos_.empty())
			RaidNowTotalDmg = 0;
		for (const PktMsgSchRaidRec::Piece& piece : record.infos_)
		{
			bool isNew = false;
			SchoolRaidUserData& line = LineOf(info, RankingList, piece, isNew);
			// A member may appear in several records, and the damage is summed: 300 and 200 give
			// 500. A new line already has its first part. The sum is unsigned, so that passing the
			// range of int wraps instead of being undefined.
			if (!isNew)
				line.RaidDmg = static_cast<int>(static_cast<uint32_t>(line.RaidDmg) + piece.pt_);
		}
	}
	SortRanking();
}

void SchoolData::SortRanking()
{
	// Highest damage first; members with equal damage keep their order.
	std::stable_sort(RankingList.begin(), RankingList.end(), [](const auto& a, const auto& b) { return a.RaidDmg > b.RaidDmg; });
}

SchoolRaidUserData::SchoolRaidUserData(const SchoolMemberData& member)
	: UserUID(member.UserUID), UserMarkID(member.UserMarkID), UserMainCharID(member.UserMainCharID), UserName(member.UserName)
{
}

void SchoolRaidUserData::SetPktRaidUserData(const GameInfo& info, const PktMsgSchRaidRec::Piece& record)
{
	UserUID = static_cast<int64_t>(record.uuid_);
	UserMarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, record.GetMark2());
	UserMainCharID = GetUserMarkID(info, eREWARDTYPE::UNIT, record.GetMark1());
	UserName = ToPrintable(record.nick_.str_);
	RaidDmg = static_cast<int>(record.pt_);
}

// Chat ----------------------------------------------------------------------------------------------------------------

void SchoolChatMemberData::GetMemberChatData(const SchoolMemberData& member)
{
	*this = { member.MemberType, member.UserUID, member.UserMarkID, member.UserMainCharID, member.UserName };
}

void SchoolChatData::SetPktMsgComChatPiece(const GameInfo& info, const PktMsgComChat::Piece& line)
{
	ChatUID = static_cast<int>(line.pos_);
	ChatType = static_cast<eSchoolChatType>(line.tp_);
	// Members of the player's own school, also when this is the chat of another record.
	const SchoolMemberData* sender = info.SchoolData->FindMember(static_cast<int64_t>(line.uuid_));
	// Only the rank depends on the member list. Name and marks come with the line itself, so a
	// sender who is not in the list is still shown, with the rank None.
	MemberData.MemberType = sender ? sender->MemberType : eSchoolMemberType::None;
	MemberData.UserUID = static_cast<int64_t>(line.uuid_);
	MemberData.UserMarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, line.GetMark2());
	MemberData.UserMainCharID = GetUserMarkID(info, eREWARDTYPE::UNIT, line.GetMark1());
	MemberData.UserName = ToPrintable(line.name_.str_);
	SendTime = TimeParse(line.tm_.tm_);
	Text = ToPrintable(line.tpStr_.str_);
	ValueID = static_cast<eChatValueIDType>(line.tpVal_);
}

void SchoolData::AddChat(SchoolChatData chat)
{
	// Number and type together identify a line, so a message and an event may share a number. When
	// the same line comes again, the one already held stays, hearts included.
	const auto isSame = [&chat](
							const SchoolChatData& old) { return old.ChatUID == chat.ChatUID && old.ChatType == chat.ChatType; };
	if (std::none_of(SchoolChatList.begin(), SchoolChatList.end(), isSame))
		SchoolChatList.push_back(std::move(chat));
}

void SchoolData::SetPktSchoolChatMessage(const GameInfo& info, const PktMsgComChat& chat)
{
	// Wraps the lines into a pack without events, so both ways share the merging, sorting and
	// trimming.
	SetPktSchoolChatPack(info, { chat, {} });
}

void SchoolData::SetPktSchoolChatPack(const GameInfo& info, const PktMsgChatClubPack& chat)
{
	for (const PktMsgComChat::Piece& piece : chat.com_.infos_)
	{
		SchoolChatData line;
		line.SetPktMsgComChatPiece(info, piece);
		AddChat(std::move(line));
	}
	for (const PktMsgChatClub::Evt& piece : chat.club_.evts_)
	{
		SchoolChatData event;
		event.SetPktMsgComChatPiece(info, piece.com_);
		// Hearts are kept only for users found in this school's member list; others are dropped.
		for (const uint64_t uid : piece.chkUser_.uids_)
			if (const SchoolMemberData* member = FindMember(static_cast<int64_t>(uid)))
				event.HeartMemberList.emplace_back().GetMemberChatData(*member);
		AddChat(std::move(event));
	}
	// Sorted once after all lines are in, which also trims the list.
	SortSchoolChat(info);
}

/// Drops the oldest lines for which the test holds, until at most `limit` of them are left.
static void Trim(std::vector<SchoolChatData>& chat, int limit, const auto& isCounted)
{
	// With 53 counted lines and a limit of 50, tooMany is 3 and the first three counted lines go.
	// Below the limit it is not positive and nothing is erased. The list must already be sorted
	// oldest first.
	auto tooMany = std::count_if(chat.begin(), chat.end(), isCounted) - limit;
	// tooMany goes down only for counted lines, since && stops before it for the others.
	std::erase_if(chat, [&](const SchoolChatData& line) { return isCounted(line) && tooMany-- > 0; });
}

void SchoolData::SortSchoolChat(const GameInfo& info)
{
	// Has to come before the trimming, which drops from the front. ChatUID decides between lines
	// sent at the same time.
	std::stable_sort(SchoolChatList.begin(), SchoolChatList.end(), [](const SchoolChatData& a, const SchoolChatData& b) {
		return a.SendTime != b.SendTime ? a.SendTime < b.SendTime : a.ChatUID < b.ChatUID;
	});
	const auto isEvent = [](const SchoolChatData& line) { return line.ChatType == eSchoolChatType::CLUB_EVENT; };
	// Messages and events have separate limits, so that many messages cannot push out the events.
	Trim(SchoolChatList, info.GameConfig.SchoolChatNormalMaxCnt, [&](const SchoolChatData& line) { return !isEvent(line); });
	Trim(SchoolChatList, info.GameConfig.SchoolChatEventMaxCnt, isEvent);
}

void SchoolData::SetPktSchoolEventActionNoti(const PktMsgActionTgt& action)
{
	// The action's value is the number of the event; the type is compared too, because a message
	// may have the same number.
	const auto event = std::find_if(SchoolChatList.begin(), SchoolChatList.end(), [&action](const SchoolChatData& line) {
		return line.ChatType == eSchoolChatType::CLUB_EVENT && line.ChatUID == static_cast<int32_t>(action.val_);
	});
	const SchoolMemberData* member = FindMember(static_cast<int64_t>(action.uuid_));
	// Nothing happens when the event is not held, perhaps because it was trimmed, or when the user
	// is not in the member list.
	if (event == SchoolChatList.end() || !member)
		return;
	auto& hearts = event->HeartMemberList;
	// One heart per user: a repeated notice adds none. The chat needs no new sorting, as neither
	// time nor number changes.
	if (std::none_of(hearts.begin(), hearts.end(), IsOf(member->UserUID)))
		hearts.emplace_back().GetMemberChatData(*member);
}

// The answer carries the same action as the notice, so when both arrive the heart is still added
// once.
void SchoolData::SetPktSchoolChatEventAck(const PktMsgChatClubEvtChkAck& answer) { SetPktSchoolEventActionNoti(answer.info_); }
