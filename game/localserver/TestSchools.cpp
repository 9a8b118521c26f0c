/*
 * Makes up schools, members, chat lines and raid figures from random draws, and derives the totals
 * that a school keeps about its members. A school gets its members first, since raid ranking and
 * department levels are both computed from MemberList. The info passed in is const, yet each draw
 * moves its shared Random on, so the order of the draws affects what comes out.
 * MakeMySchoolMemberData draws nothing and describes the player from the real state. SetSchoolDtmt
 * can be run again whenever levels have changed.
 */
#include "game/localserver/TestSchools.h"

#include "engine/core/Format.h"
#include "game/rules/RandomPicks.h"
#include "game/state/DepartmentData.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

SchoolData MakeTestSchoolData(const GameInfo& info, eLANGUAGE language, const std::string& findString)
{
	Random& random = info.Random;
	SchoolData school;
	school.SchoolUID = random.Range(1, 20000);
	school.CreateTime = GetCurrentServerTime(info);
	school.SchoolLevel = random.Range(1, 10);
	school.SchoolMark.SetDefaultMark(info);
	school.Language = language;
	// The search text becomes part of the name, and the tag then repeats the name, so the school
	// matches what was searched for. With UID 57, "abc" gives "abc_57" for both; without a text
	// they are "RandomName_57" and "Tag_57".
	school.SchoolName =
		findString.empty() ? Format("RandomName_{0}", school.SchoolUID) : Format("{0}_{1}", findString, school.SchoolUID);
	school.SchoolTag = findString.empty() ? Format("Tag_{0}", school.SchoolUID) : school.SchoolName;
	school.JoinType = static_cast<eJoinCondiType>(random.Range(0, 2));
	school.RankLimit = random.Range(1, 15);
	school.IntroDesc = "테스트 소개글";
	school.NoticeDesc = "테스트 공지 사항";

	using enum eSchoolMemberType;
	school.NowMember = random.Range(1, 5);
	// The first member is the president and the second the vice president, so a school of one has
	// just a president.
	for (int i = 0; i < school.NowMember; i++)
		school.MemberList.push_back(MakeTestSchoolMemberData(info, i == 0 ? President : i == 1 ? VicePresident : Member));
	SetSchoolRaidInfo(info, school);
	SetSchoolDtmt(school);
	return school;
}

// Draws among the marks of one group, and gives 0 if the tables have none for it.
static int DrawUserMark(const GameInfo& info, eREWARDTYPE group)
{
	const UserMarkRow* mark =
		PickOne(info.Random, info.GameTable->FindAllUserMark([group](const UserMarkRow& row) { return row.GroupID == group; }));
	return mark ? mark->ID : 0;
}

SchoolMemberData MakeTestSchoolMemberData(const GameInfo& info, eSchoolMemberType type)
{
	Random& random = info.Random;
	const DateTime now = GetCurrentServerTime(info);
	SchoolMemberData member;
	member.MemberType = type;
	member.SchoolExp = random.Range(0, 1000);
	member.UserUID = random.Range(1, 10000); // 0 is the offline player
	member.UserMarkID = DrawUserMark(info, eREWARDTYPE::USERMARK);
	member.UserMainCharID = DrawUserMark(info, eREWARDTYPE::UNIT);
	member.UserLevel = random.Range(1, info.GameConfig.AccountMaxLevel);
	member.UserName = Format("Name_{0}", member.UserUID);
	// The two ranges meet at 10 days ago, so nobody has logged in last before joining.
	member.JoinTime = now.AddDays(random.Range(-100, -10));
	member.LastLoginTime = now.AddDays(random.Range(-10, -1));
	for (int& level : member.DepartmentLevels)
		level = random.Range(1, 10);
	return member;
}

SchoolMemberData MakeMySchoolMemberData(const GameInfo& info, eSchoolMemberType type)
{
	const UserData& user = info.UserData;
	SchoolMemberData me;
	me.MemberType = type;
	me.UserUID = user.UUID;
	me.UserMarkID = user.UserMarkID;
	me.UserMainCharID = user.UserMainCharID;
	me.UserLevel = user.Level;
	me.UserName = user.NickName;
	me.JoinTime = me.LastLoginTime = GetCurrentServerTime(info);
	// Stops at the shorter of the two lists. Levels are matched by position, so DepartmentList has
	// to keep the order that DepartmentLevels uses.
	for (size_t i = 0; i < std::min(info.DepartmentList.size(), me.DepartmentLevels.size()); i++)
		me.DepartmentLevels[i] = info.DepartmentList[i]->Level;
	return me;
}

SchoolChatMemberData MakeTestSchoolChatMemberData(const SchoolMemberData& member)
{
	SchoolChatMemberData sender;
	sender.GetMemberChatData(member);
	return sender;
}

// Expects ChatType to be set already and fills in what that type needs. A line that is neither
// SYSTEM nor CLUB_EVENT may be turned into an emoticon here, so its type can differ from the one
// asked for.
static void FillTestLine(const GameInfo& info, const SchoolData& school, SchoolChatData& line)
{
	Random& random = info.Random;
	const auto drawValue = [&random](int low, int high) { return static_cast<eChatValueIDType>(random.Range(low, high)); };
	if (line.ChatType == eSchoolChatType::SYSTEM)
		line.ValueID = drawValue(1, 10);
	else if (line.ChatType == eSchoolChatType::CLUB_EVENT)
	{
		line.ValueID = drawValue(1, 5);
		// Takes hearts from the front of the member list and shuffles them afterwards, so they do
		// not show in member order. The player is left out, which can make the hearts fewer than
		// the number drawn.
		const auto fans = static_cast<size_t>(random.Range(0, static_cast<int>(school.MemberList.size())));
		for (const SchoolMemberData& member : std::span(school.MemberList).first(fans))
			if (member.UserUID != info.UserData.UUID)
				line.HeartMemberList.push_back(MakeTestSchoolChatMemberData(member));
		random.Shuffle(line.HeartMemberList);
		line.Text = std::to_string(random.Range(1, 30));
	}
	else if (random.Range(0, 2) == 1)
	{
		line.ChatType = eSchoolChatType::EMOTICON;
		line.ValueID = drawValue(21, 31);
	}
	else
		line.Text = "안녕하세요";
}

void MakeTestSchoolChatData(const GameInfo& info, SchoolData& school, eSchoolChatType type)
{
	for (const SchoolMemberData& member : school.MemberList)
	{
		SchoolChatData& line = school.SchoolChatList.emplace_back();
		// Taken after the line was added, so the first one gets 1 and a line added to four gets 5.
		// Hearts are matched to lines by this number.
		line.ChatUID = static_cast<int>(school.SchoolChatList.size());
		line.ChatType = type;
		line.MemberData = MakeTestSchoolChatMemberData(member);
		line.SendTime = GetCurrentServerTime(info);
		FillTestLine(info, school, line);
	}
}

void SetSchoolDtmt(SchoolData& school)
{
	// Starting from zero makes repeated calls harmless. Two members at levels 3 and 7 give a total
	// of 10 and a top level of 7.
	school.DepartmentTopLevel = school.DepartmentTotalLevel = {};
	for (const SchoolMemberData& member : school.MemberList)
		for (size_t i = 0; i < member.DepartmentLevels.size(); i++)
		{
			school.DepartmentTotalLevel[i] += member.DepartmentLevels[i];
			school.DepartmentTopLevel[i] = std::max(school.DepartmentTopLevel[i], member.DepartmentLevels[i]);
		}
}

void SetSchoolRaidInfo(const GameInfo& info, SchoolData& school, int damageBound)
{
	// Discards the former ranking and draws anew for each member, so that the total is the sum of
	// the entries.
	school.RaidNowTotalDmg = 0;
	school.RankingList.clear();
	for (const SchoolMemberData& member : school.MemberList)
	{
		SchoolRaidUserData& entry = school.RankingList.emplace_back(member);
		entry.RaidDmg = info.Random.Range(1, damageBound);
		school.RaidNowTotalDmg += entry.RaidDmg;
	}
	SortRaidRanking(school);
}

void SetSchoolRaidInfo(const GameInfo& info, SchoolData& school)
{
	// Splits 5,000,000 among the members: with four, each draws up to 1,250,000, so the school's
	// total stays within that sum. An empty school counts as one, which avoids a division by zero.
	SetSchoolRaidInfo(info, school, 5'000'000 / std::max(1, static_cast<int>(school.MemberList.size())));
}

void SortRaidRanking(SchoolData& school)
{
	// Highest damage first. Members with equal damage keep the order they had.
	std::ranges::stable_sort(school.RankingList, std::greater(), &SchoolRaidUserData::RaidDmg);
}
