/*
 * Makes up the clubs, members and raid results around the offline player from numbered texts and
 * table rows. A club's number seeds its random sequence, and a made-up person's uid is the number
 * of his name. That lets TranslateClub look the names up again in another language, and
 * NameOldClub find people whose number has no name. MakeUpClub draws its members one by one, each
 * avoiding those already in, and derives the raid and the department totals from the finished
 * list.
 */
#include "game/localserver/MadeUpClubs.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"
#include "game/rules/Levels.h"
#include "game/rules/MadeUpTexts.h"
#include "game/rules/RandomPicks.h"
#include "game/state/DepartmentData.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

using enum eSchoolMemberType;

// Members -------------------------------------------------------------------------------------------------------------

/// Empty if nobody has this number.
static const std::string& NameOf(const GameInfo& info, int64_t person)
{
	return info.Texts.GetText_Label(NumberedKey("Club_Member", static_cast<int>(person)));
}

/// With every record that names somebody: members, applicants, the raid's ranking and the chat.
template <class Use>
static void ForEachPerson(SchoolData& school, const Use& use)
{
	// The lists hold different record types, so `use` has to be generic.
	std::ranges::for_each(school.MemberList, use);
	std::ranges::for_each(school.JoinWaitMemberList, use);
	std::ranges::for_each(school.RankingList, use);
	for (SchoolChatData& line : school.SchoolChatList)
	{
		use(line.MemberData);
		std::ranges::for_each(line.HeartMemberList, use);
	}
}

bool TranslateClub(GameInfo& info)
{
	SchoolData& school = *info.SchoolData;
	bool isChanged = false;
	// Must run before the names change: such a line is recognized by its text being equal to the
	// name still stored with it.
	for (SchoolChatData& line : school.SchoolChatList)
		if (const std::string& name = NameOf(info, line.MemberData.UserUID);
			line.ChatType == eSchoolChatType::SYSTEM && line.Text == line.MemberData.UserName && !name.empty())
			line.Text = name; // who has come or gone
	ForEachPerson(school, [&](auto& person) {
		const std::string& name = NameOf(info, person.UserUID);
		// The player keeps the name he chose, and people without a numbered name keep theirs.
		if (name.empty() || person.UserUID == info.UserData.UUID || person.UserName == name)
			return;
		person.UserName = name;
		isChanged = true;
	});
	return isChanged;
}

static int DrawUserMark(const GameInfo& info, Random& random, eREWARDTYPE group)
{
	const UserMarkRow* mark =
		PickOne(random, info.GameTable->FindAllUserMark([group](const UserMarkRow& row) { return row.GroupID == group; }));
	return mark ? mark->ID : 0;
}

/// A number whose name nobody here has; 0 if there is none left.
static int DrawPerson(const GameInfo& info, Random& random, const SchoolData& school)
{
	std::vector<int> strangers;
	for (int person = 1; person <= CountTexts(info, "Club_Member"); person++)
	{
		const std::string& name = info.Texts.GetText(NumberedKey("Club_Member", person));
		// The name is compared as well as the number, for somebody may bear the same name under
		// another uid.
		const auto isSame = [&](const SchoolMemberData& member) { return member.UserUID == person || member.UserName == name; };
		if (std::ranges::none_of(school.MemberList, isSame) && std::ranges::none_of(school.JoinWaitMemberList, isSame))
			strangers.push_back(person);
	}
	return strangers.empty() ? 0 : strangers[static_cast<size_t>(random.Range(0, static_cast<int>(strangers.size())))];
}

std::optional<SchoolMemberData> MakeUpMember(
	const GameInfo& info, Random& random, const SchoolData& school, eSchoolMemberType type)
{
	constexpr int kLevelsBelow = 8, kLevelsAbove = 12; // friends of about the player's level: his raids matter among theirs
	const int person = DrawPerson(info, random, school);
	if (person == 0)
		return {};
	const DateTime now = GetCurrentServerTime(info);
	SchoolMemberData member;
	member.MemberType = type;
	member.SchoolExp = random.Range(0, 1000);
	member.UserUID = person; // 0 is the offline player
	member.UserMarkID = DrawUserMark(info, random, eREWARDTYPE::USERMARK);
	member.UserMainCharID = DrawUserMark(info, random, eREWARDTYPE::UNIT);
	// At player level 20 the draw gives 8 to 32; a club with a limit of 15 raises the lower end to
	// 15. The limit must not exceed AccountMaxLevel, because std::clamp needs its bounds in order.
	member.UserLevel = std::clamp(info.UserData.Level + random.IntInclusive(-kLevelsBelow, kLevelsAbove),
		std::max(school.RankLimit, 1), info.GameConfig.AccountMaxLevel);
	member.UserName = info.Texts.GetText(NumberedKey("Club_Member", person));
	// At most 100 days back, while MakeUpClub founds its clubs at least that long ago, so nobody
	// joins one before it exists.
	member.JoinTime = now.AddDays(random.Range(-100, -10));
	member.LastLoginTime = now.AddMinutes(random.Range(-20 * 60, -5));
	for (int& level : member.DepartmentLevels)
		level = random.Range(1, 5);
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
	// Stops at the shorter of the two; levels without a department keep their default.
	for (size_t i = 0; i < std::min(info.DepartmentList.size(), me.DepartmentLevels.size()); i++)
		me.DepartmentLevels[i] = info.DepartmentList[i]->Level;
	return me;
}

void SetSchoolDtmt(SchoolData& school)
{
	// Starts from zero, so it can be called again after any change of members. Levels 3 and 5 in
	// one department give a total of 8 and a top of 5.
	school.DepartmentTopLevel = school.DepartmentTotalLevel = {};
	for (const SchoolMemberData& member : school.MemberList)
		for (size_t i = 0; i < member.DepartmentLevels.size(); i++)
		{
			school.DepartmentTotalLevel[i] += member.DepartmentLevels[i];
			school.DepartmentTopLevel[i] = std::max(school.DepartmentTopLevel[i], member.DepartmentLevels[i]);
		}
}

// Clubs ---------------------------------------------------------------------------------------------------------------

/// There are fewer frames than clubs, so each club has a picture of its own in it.
static SchoolMarkData MakeUpEmblem(const GameInfo& info, Random& random, int number)
{
	constexpr int kFrames = 1, kCharacters = 3;
	const auto listGroup = [&info](int group) {
		return info.GameClientTable->FindAllSchoolEmblem([group](const SchoolEmblemRow& row) { return row.GroupID == group; });
	};
	SchoolMarkData emblem;
	emblem.SetDefaultMark(info);
	if (const SchoolEmblemRow* frame = PickOne(random, listGroup(kFrames)))
		emblem.FrameID = frame->TableID;
	const auto characters = listGroup(kCharacters);
	// Without pictures the default mark stays, with the frame if one was found.
	if (characters.empty())
		return emblem;
	emblem.ShowCustom = true;
	// Goes by the number, not by chance: with 10 pictures, club 13 gets the one at index 3, and
	// only clubs whose numbers differ by a multiple of 10 share one.
	emblem.CustomImageID = characters[static_cast<size_t>(number) % characters.size()]->TableID;
	emblem.CustomPosX = emblem.CustomPosY = 0.15f; // about the middle of small and large pictures
	emblem.CustomScale = 1;
	return emblem;
}

SchoolData MakeUpClub(const GameInfo& info, eLANGUAGE language, int number)
{
	// Every draw takes the next value of this sequence. Adding, removing or moving one changes
	// whatever is drawn after it, and so the people of the clubs.
	Random random(static_cast<uint64_t>(number));
	SchoolData school;
	school.SchoolUID = number;
	school.CreateTime = GetCurrentServerTime(info).AddDays(random.Range(-400, -100));
	school.SchoolLevel = random.Range(1, 10);
	school.SchoolExp = GetExpFromLevel(info, info.GameConfig.SchoolLevelUpGroup, school.SchoolLevel);
	school.SchoolMark = MakeUpEmblem(info, random, number);
	school.Language = language;
	school.SchoolName = info.Texts.GetText(NumberedKey("Club_Name", number));
	school.SchoolTag = info.Texts.GetText(NumberedKey("Club_Tag", number));
	school.JoinType = static_cast<eJoinCondiType>(random.Range(0, 2));
	// Has to be set before the members are drawn, since MakeUpMember keeps their levels at or
	// above it.
	school.RankLimit = random.Range(1, 15);
	school.IntroDesc = DrawMadeUpText(info, random, "Club_Intro");
	school.NoticeDesc = DrawMadeUpText(info, random, "Club_Notice");
	for (int members = random.Range(4, 10); members > 0; members--)
	{
		// The first to come is the president and the second his deputy.
		const eSchoolMemberType type = school.MemberList.empty() ? President
			: school.MemberList.size() == 1                      ? VicePresident
																 : Member;
		// When no names are left the club stays smaller than drawn, so NowMember is taken from the
		// list.
		if (const auto member = MakeUpMember(info, random, school, type))
			school.MemberList.push_back(*member);
	}
	school.NowMember = static_cast<int>(school.MemberList.size());
	// The last to draw, because the number of its draws depends on the hour and the members'
	// level; earlier, it would shift the rest of the club.
	SetSchoolRaidInfo(info, random, school);
	SetSchoolDtmt(school);
	return school;
}

std::vector<SchoolData> FindMadeUpClubs(const GameInfo& info, eLANGUAGE language, std::string_view text)
{
	std::vector<int> found;
	for (int number = 1; number <= CountTexts(info, "Club_Name"); number++)
		if (ContainsIgnoreCase(info.Texts.GetText(NumberedKey("Club_Name", number)), text) ||
			ContainsIgnoreCase(info.Texts.GetText(NumberedKey("Club_Tag", number)), text))
			found.push_back(number);
	// Uses the shared generator, so that repeated searches can offer different clubs. Only the
	// numbers that remain after the cut are built into clubs.
	info.Random.Shuffle(found);
	// A negative setting counts as 0; cast to size_t it would become a huge limit.
	found.resize(std::min(found.size(), static_cast<size_t>(std::max(info.GameConfig.SchoolSuggestRndNumber, 0))));
	std::vector<SchoolData> clubs;
	for (const int number : found)
		clubs.push_back(MakeUpClub(info, language, number));
	return clubs;
}

// The raid ------------------------------------------------------------------------------------------------------------

/// About what the player's own best team would deal at that level: 130 thousand at 16, 770 thousand at 46.
int DrawRaidDamage(Random& random, const SchoolMemberData& member)
{
	// Level 16 gives 16 * 7800 / 100 = 1248, times a percentage from 50 up to 140. Dividing before
	// that last factor keeps the product smaller in an int.
	return member.UserLevel * (3'000 + 300 * member.UserLevel) / 100 * random.Range(50, 140);
}

void SetSchoolRaidInfo(const GameInfo& info, Random& random, SchoolData& school)
{
	const int hour = GetCurrentServerTime(info).Hour();
	school.RaidNowTotalDmg = 0;
	school.RankingList.clear();
	for (const SchoolMemberData& member : school.MemberList)
		if (member.UserUID != info.UserData.UUID && random.Range(0, 24) < hour)
			school.RaidNowTotalDmg += school.RankingList.emplace_back(member).RaidDmg = DrawRaidDamage(random, member);
	SortRaidRanking(school);
}

void SortRaidRanking(SchoolData& school)
{
	// Stable, so equal damage keeps the order it had.
	std::ranges::stable_sort(school.RankingList, std::greater(), &SchoolRaidUserData::RaidDmg);
}

// Old accounts --------------------------------------------------------------------------------------------------------

void NameOldClub(GameInfo& info)
{
	SchoolData& school = *info.SchoolData;
	if (!info.UserData.IsJoin())
		return;
	// Only ever raised; experience beyond the level's threshold stays.
	school.SchoolExp = std::max(school.SchoolExp, GetExpFromLevel(info, info.GameConfig.SchoolLevelUpGroup, school.SchoolLevel));
	const auto rename = [&](const SchoolMemberData& member) {
		// Copied because `member` is itself one of the records rewritten below. Compared with
		// member.UserUID, the later records of the same person would no longer match.
		const int64_t old = member.UserUID;
		if (old == info.UserData.UUID || !NameOf(info, old).empty())
			return;
		// All his records change together, so the ranking and the chat still point to the same
		// person. With no name left he stays as he is.
		if (const int person = DrawPerson(info, info.Random, school))
			ForEachPerson(school, [&](auto& each) {
				if (each.UserUID == old)
				{
					each.UserUID = person;
					each.UserName = NameOf(info, person);
				}
			});
	};
	std::ranges::for_each(school.MemberList, rename);
	std::ranges::for_each(school.JoinWaitMemberList, rename);
	// A club 12 whose name ends in "_12" still has its numbered name. Once renamed it no longer
	// matches, and later logins leave it alone.
	if (!school.SchoolName.ends_with(Format("_{0}", school.SchoolUID)))
		return; // founded by the player, or named
	// Only the texts of this club are used; the uid, the people and the level stay the player's
	// own.
	const SchoolData named = MakeUpClub(info, school.Language, info.Random.Range(1, CountTexts(info, "Club_Name") + 1));
	school.SchoolName = named.SchoolName;
	school.SchoolTag = named.SchoolTag;
	school.IntroDesc = named.IntroDesc;
	school.NoticeDesc = named.NoticeDesc;
}
