/// A school in full swing, written straight into the state: for tests, the sweep and the benchmark.
#pragma once

#include "game/rules/Levels.h"
#include "game/rules/School.h"
#include "game/state/GameInfo.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"

// JoinLivelySchool counts its further members on from kVice, so kMember must stay kVice + 1 to
// mean the first of them, Juniper.
inline constexpr int64_t kVice = 501, kMember = 502; // uids; further members follow them

// Everything but the name, the grade and the times follows from the uid, so the same uid gives the
// same member again. For 501, 501 % 12 is 9: picture 5021, 2700 for the second field, 47 for the
// sixth, and a last time 405 minutes ago.
inline SchoolMemberData MakeMember(const GameInfo& info, int64_t uid, std::string name, eSchoolMemberType grade)
{
	constexpr int kPictures[] = { 5001, 5002, 5003, 5007, 5012, 5013, 5015, 5018, 5019, 5021, 5049, 5054 };
	// The uid must not be negative, or the remainder would index before the array.
	const int number = static_cast<int>(uid % std::ssize(kPictures));
	const DateTime now = GetCurrentServerTime(info);
	return { grade, 300 * number, uid, 0, kPictures[number], 20 + 3 * number, std::move(name), now.AddDays(-9),
		now.AddMinutes(-45 * number), { 1 + number % 5, 2 + number % 3, 1 + number % 4, 1 }, 35 };
}

// The speaker must already be in the school, since the result of FindMember is dereferenced. Use
// the returned line before the next call, which may move the list's elements.
inline SchoolChatData& Say(GameInfo& info, int64_t uid, eSchoolChatType type, std::string text, int value = 0)
{
	auto& chat = info.SchoolData->SchoolChatList;
	// Chat uids start at 1 and go on from the last line, so they rise in the order of the calls.
	SchoolChatData line{ chat.empty() ? 1 : chat.back().ChatUID + 1, type, {}, GetCurrentServerTime(info).AddMinutes(-5),
		std::move(text), static_cast<eChatValueIDType>(value), {} };
	line.MemberData.GetMemberChatData(*info.SchoolData->FindMember(uid));
	return chat.emplace_back(std::move(line));
}

/// The player is its president.
inline void JoinLivelySchool(GameInfo& info)
{
	using enum eSchoolMemberType;
	using enum eSchoolChatType;
	const int64_t me = info.UserData.UUID;
	// Replaces the whole state of the school, chat included, so a second call starts afresh
	// instead of adding to the first.
	SchoolData& school = *info.SchoolData = {};
	info.UserData.SchoolUID = school.SchoolUID = 12;
	school.SchoolName = "BellRingers";
	school.SchoolTag = "BELL";
	school.Language = eLANGUAGE::ENG;
	school.SchoolLevel = 3;
	school.SchoolExp = GetExpFromLevel(info, info.GameConfig.SchoolLevelUpGroup, 3) + 700;
	school.RankLimit = 10;
	school.IntroDesc = "We raid after class, and there is always tea.";
	school.NoticeDesc = "Raid at eight tonight! Bring your best team, and leave the last pudding for whoever comes late.";
	school.SchoolMark = { true, 102, 305, 0.1875f, 0.26f, 0, 1 };
	school.DepartmentTopLevel = { 5, 4, 4, 1 };
	school.DepartmentTotalLevel = { 17, 18, 14, 6 };
	school.MemberList = { MakeMember(info, me, info.UserData.NickName, President),
		MakeMember(info, kVice, "Marigold", VicePresident) };
	// The president and the vice are already in, so the size is 2 at first: 501 + 2 - 1 gives
	// Juniper 502, and Saffron ends up with 505.
	for (const char* name : { "Juniper", "Tomo", "Wren", "Saffron" })
		school.MemberList.push_back(MakeMember(info, kVice + std::ssize(school.MemberList) - 1, name, Member));
	school.NowMember = static_cast<int>(school.MemberList.size());
	school.JoinWaitMemberList = { MakeMember(info, 601, "Newt", None), MakeMember(info, 602, "Pepper", None) };
	// Evaluated from right to left: the damage falls, goes into the new ranking entry, and is
	// added to the total. The six members get 138,700 down to 32,200, together 512,700. An eighth
	// member would fall below zero.
	for (int damage = 160'000; const SchoolMemberData& member : school.MemberList)
		school.RaidNowTotalDmg += school.RankingList.emplace_back(member).RaidDmg = damage -= 21'300;
	school.RaidPrevTotalDmg = 912'400;
	for (int index = 0; const SchoolAchieveRow& row : info.GameTable->SchoolAchieves)
	{
		// The progress passed is 0 for the first two rows, then 4, 6, 8 and so on; the last
		// argument is true for the first row alone.
		school.SchoolAchieveGroupList.emplace_back().SetPktData(row.GroupID, index, row, index < 2 ? 0 : 2 * index, index == 0);
		index++;
	}
	for (const eDepartmentType type : { eDepartmentType::Membership, eDepartmentType::Physical })
	{
		const int option = GetSchoolBoostOptionID(info, type);
		school.SchoolAccountOptionList.push_back(
			{ option, GetCurrentServerTime(info).AddDays(20), { kVice, kMember }, info.GameTable->FindAccountOption(option) });
	}
	Say(info, kMember, SYSTEM, "Juniper", 1);
	Say(info, kMember, CHAR, "Hello everybody! Is the raid boss weak to anything this week, or do we just hit it very hard?");
	Say(info, me, CHAR, "Very hard.");
	// Say returns the line that it has just added, so the heart of Saffron, the last in
	// MemberList, lands on this one.
	Say(info, kVice, CLUB_EVENT, "1", 5).HeartMemberList.emplace_back().GetMemberChatData(school.MemberList.back());
	Say(info, kMember, EMOTICON, "", 2);
}

/// Every department at level 4; sports with one slot running and one finished, research with one idle.
inline void OpenDepartments(GameInfo& info)
{
	using enum eDepartmentType;
	const DateTime now = GetCurrentServerTime(info);
	// Takes a place in UnitList, not a uid. The slots below use places 0 to 4, so the account
	// needs at least five pupils.
	const auto uid = [&info](size_t place) { return info.UnitList[place]->UnitUID; };
	for (DepartmentData& department : info.DepartmentList.Mutable())
		department.Level = 4;
	// Emptied first, so that calling this again does not double the slots.
	info.DepartmentSlotList.clear();
	info.DepartmentSlotList.Add({ Physical, 1, { uid(0), uid(1) }, now.AddMinutes(95), 4, 101 });
	// An end that lies one minute back is what makes this slot a finished one; the one above still
	// has 95 minutes to go.
	info.DepartmentSlotList.Add({ Physical, 2, { uid(2), uid(3), uid(4) }, now.AddMinutes(-1), 12, 102 });
	info.DepartmentSlotList.Add({ Research, 1, {}, {}, 0, 201 });
}
