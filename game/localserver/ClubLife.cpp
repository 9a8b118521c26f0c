/*
 * Plays the life of the other club members from elapsed time alone. LetClubLive is the way in:
 * without a club it answers a waiting application, with one it lets somebody react to the player's
 * chat and then runs one Deed for each half hour since `lastDeed`. The deeds change the shared
 * SchoolData, that is chat, raid ranking and experience, and report to the Ledger, which moves the
 * club missions. LetOfficersClaim then takes a finished mission, and the last one claimed brings a
 * new set.
 */
#include "game/localserver/ClubLife.h"

#include "game/base/FLocalizeString.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/MadeUpClubs.h"
#include "game/rules/Levels.h"
#include "game/rules/MadeUpTexts.h"
#include "game/rules/RandomPicks.h"
#include "game/state/ClubAcceptance.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

#include <numeric>

// Chat ----------------------------------------------------------------------------------------------------------------

void PostClubLine(GameInfo& info, const SchoolMemberData& sender, eSchoolChatType type, const std::string& text,
	eChatValueIDType value, const DateTime& time)
{
	auto& chat = info.SchoolData->SchoolChatList;
	SchoolChatData line;
	line.ChatUID = chat.empty() ? 1 : chat.back().ChatUID + 1;
	line.ChatType = type;
	line.MemberData.GetMemberChatData(sender);
	line.SendTime = time;
	line.Text = text;
	line.ValueID = value;

	// News is one kind, and words and system lines together are the other, so busy talk can't push
	// out the news.
	const bool isEvent = type == eSchoolChatType::CLUB_EVENT;
	const auto isSameKind = [isEvent](const SchoolChatData& other) {
		return (other.ChatType == eSchoolChatType::CLUB_EVENT) == isEvent;
	};
	const int limit = isEvent ? info.GameConfig.SchoolChatEventMaxCnt : info.GameConfig.SchoolChatNormalMaxCnt;
	// Counted before the new line is added: at a limit of 50 the 51st line removes the oldest of
	// its kind. The limit is at least 1, since with 0 and no such line there would be nothing to
	// find, and erasing end() is undefined.
	if (std::ranges::count_if(chat, isSameKind) >= std::max(limit, 1))
		chat.erase(std::ranges::find_if(chat, isSameKind));
	chat.push_back(std::move(line));
}

void PostClubNotice(GameInfo& info, const SchoolMemberData& about, eChatValueIDType text)
{
	// The member's name goes in as the text, and the value ID selects the sentence around it.
	PostClubLine(info, about, eSchoolChatType::SYSTEM, about.UserName, text, GetCurrentServerTime(info));
}

/// To the player, from somebody who is always there.
static void SayOneOf(GameInfo& info, std::string_view stem)
{
	const auto& members = info.SchoolData->MemberList;
	// The first member who isn't the player speaks, so it is the same one as long as the list
	// keeps its order. In a club of one nobody says anything.
	const auto host =
		std::ranges::find_if(members, [me = info.UserData.UUID](const SchoolMemberData& member) { return member.UserUID != me; });
	if (host != members.end())
		PostClubLine(info, *host, eSchoolChatType::CHAR, DrawMadeUpText(info, info.Random, stem), eChatValueIDType::NONE,
			GetCurrentServerTime(info));
}

void GreetPlayer(GameInfo& info) { SayOneOf(info, "Club_Hello"); }

void JoinClub(GameInfo& info, const SchoolData& club)
{
	SchoolData& school = *info.SchoolData;
	school.SetData(club);
	// Added after the club's data has been taken over. NowMember is then counted anew, so that it
	// includes him.
	school.MemberList.push_back(MakeMySchoolMemberData(info, eSchoolMemberType::Member));
	school.NowMember = static_cast<int>(school.MemberList.size());
	SetSchoolDtmt(school);
	info.UserData.SchoolUID = school.SchoolUID;
	// AnswerApplication takes the front of this list whenever the player has no club, so an old
	// entry could bring him into a club long after he applied.
	info.JoinReqSchoolUIDList.clear();
	PostClubNotice(info, school.MemberList.back(), eChatValueIDType::ChatType_1);
	GreetPlayer(info);
}

// Missions ------------------------------------------------------------------------------------------------------------

void AddClubMissions(GameInfo& info)
{
	constexpr int kGroup = 1;
	auto& missions = info.SchoolData->SchoolAchieveGroupList;
	// Rows and missions go by the same index, and the loop starts behind those already there: 3
	// missions and 5 rows add rows 3 and 4, and a full list stays as it is. So this may be called
	// at any time.
	const auto rows = info.GameTable->FindAllSchoolAchieve([](const SchoolAchieveRow& row) { return row.GroupID == kGroup; });
	for (size_t i = missions.size(); i < rows.size(); i++)
		missions.emplace_back().SetPktData(kGroup, static_cast<int>(i), *rows[i], rows[i]->ClearValue, false);
}

void ClaimClubMission(GameInfo& info, SchoolAchieveGroupData& mission)
{
	// Set before the test below, or the last mission would still look unclaimed and no new set
	// would begin.
	mission.bReward = true;
	if (SchoolMemberData* me = info.SchoolData->MyMemberData(info))
		me->SchoolAchvPT++;
	auto& missions = info.SchoolData->SchoolAchieveGroupList;
	if (!std::ranges::all_of(missions, &SchoolAchieveGroupData::bReward))
		return;
	// `mission` refers into this list, so neither this method nor its caller may use it from here
	// on.
	missions.clear();
	AddClubMissions(info);
}

/// The player claims for the club if he may. Else somebody who may does so.
static void LetOfficersClaim(GameInfo& info)
{
	SchoolData& school = *info.SchoolData;
	// Acts for the others only while the player is a plain member. With a higher rank the choice
	// is his, and finished missions wait for him.
	const SchoolMemberData* me = school.FindMember(info.UserData.UUID);
	if (!me || me->MemberType != eSchoolMemberType::Member)
		return;
	// Takes the first finished mission, one per call. Claimed ones are passed over, as they stay
	// in the list until the whole set is done.
	const auto reached = std::ranges::find_if(school.SchoolAchieveGroupList, [](const SchoolAchieveGroupData& mission) {
		return !mission.bReward && mission.TableData && mission.CurrentValue >= mission.TableData->ClearValue;
	});
	if (reached != school.SchoolAchieveGroupList.end())
		ClaimClubMission(info, *reached);
}

// The raid ------------------------------------------------------------------------------------------------------------

bool EnterRaidResult(SchoolData& school, const SchoolMemberData& member, int damage)
{
	const auto ranked = std::ranges::find(school.RankingList, member.UserUID, &SchoolRaidUserData::UserUID);
	SchoolRaidUserData& entry = ranked == school.RankingList.end() ? school.RankingList.emplace_back(member) : *ranked;
	// An equal result is no improvement. A newcomer's entry stays in the ranking even then.
	if (damage <= entry.RaidDmg)
		return false;
	// The total is the sum of the best results, so it grows by the difference: a best of 300
	// beaten by 500 adds 200.
	school.RaidNowTotalDmg += damage - std::exchange(entry.RaidDmg, damage);
	// Sorting moves the entries, so `entry` may be somebody else's afterwards.
	SortRaidRanking(school);
	return true;
}

// What members do -----------------------------------------------------------------------------------------------------

namespace
{

// One act of one member at one moment. It keeps references, so it is meant to be made and used in
// a single statement. The moment is when the act took place, which may be long before now when
// hours are caught up on.
class Deed
{
public:
	Deed(GameInfo& info, Ledger& ledger, Random& random, SchoolMemberData& member, const DateTime& time)
		: _info(info), _ledger(ledger), _random(random), _school(*info.SchoolData), _member(member), _time(time)
	{
	}

	void Do()
	{
		static constexpr struct
		{
			int weight;
			void (Deed::*act)();
		} kDeeds[] = { { 5, &Deed::TellNews }, { 5, &Deed::WinLesson }, { 4, &Deed::GiveHeart }, { 3, &Deed::Raid },
			{ 3, &Deed::Donate }, { 2, &Deed::Talk } };
		static constexpr int kSum =
			std::accumulate(std::begin(kDeeds), std::end(kDeeds), 0, [](int sum, const auto& deed) { return sum + deed.weight; });
		// Each deed owns as many numbers as its weight, out of 22. Drawing 11 leaves 6 after
		// TellNews and 1 after WinLesson, and GiveHeart's 4 takes it below zero, so 10 to 13 mean
		// a heart.
		int drawn = _random.Range(0, kSum);
		for (const auto& deed : kDeeds)
			if ((drawn -= deed.weight) < 0)
				return (this->*deed.act)();
	}

	void TellNews()
	{
		using enum eChatValueIDType;
		static constexpr eChatValueIDType kAboutPupils[] = { ChatType_5, ChatType_5, ChatType_6, ChatType_7, ChatType_8 };
		static constexpr eChatValueIDType kAboutCores[] = { ChatType_9, ChatType_10, ChatType_11 };
		const auto pick = [this](const auto& list) { return list[_random.Range(0, static_cast<int>(std::size(list)))]; };
		// One piece of news in four is about an artifact, the others about a pupil who has a place
		// in the book. The line carries the row's ID as its text.
		if (_random.Range(0, 4) == 0)
		{
			const auto& cores = _info.GameTable->Artifactss;
			Post(eSchoolChatType::CLUB_EVENT, std::to_string(pick(cores).ID), pick(kAboutCores));
		}
		else if (const UnitRow* pupil =
					 PickOne(_random, _info.GameTable->FindAllUnit([](const UnitRow& row) { return row.BookIdx > 0; })))
			Post(eSchoolChatType::CLUB_EVENT, std::to_string(pupil->ID), pick(kAboutPupils));
	}

private:
	void Post(eSchoolChatType type, const std::string& text, eChatValueIDType value)
	{
		PostClubLine(_info, _member, type, text, value, _time);
	}

	void WinLesson() { _ledger.CheckClubMissions(eAchieve_CON_TYPE::Ach_ClearStageByType, 1, kLesson); }

	/// For the latest news of somebody else.
	void GiveHeart()
	{
		auto& chat = _school.SchoolChatList;
		// Searched from the newest line back, leaving out the member's own news and what he has
		// already liked, so nobody gives two hearts to one line.
		const auto news = std::find_if(chat.rbegin(), chat.rend(), [this](const SchoolChatData& line) {
			return line.ChatType == eSchoolChatType::CLUB_EVENT && line.MemberData.UserUID != _member.UserUID &&
				std::ranges::count(line.HeartMemberList, _member.UserUID, &SchoolChatMemberData::UserUID) == 0;
		});
		// If the line found is full, the deed ends without a heart or mission progress; older news
		// isn't tried.
		if (news == chat.rend() || std::ssize(news->HeartMemberList) >= _info.GameConfig.SchClubChatHeartMaxCnt)
			return;
		news->HeartMemberList.emplace_back().GetMemberChatData(_member);
		_ledger.CheckClubMissions(eAchieve_CON_TYPE::Ach_UseTicketByType, 1, static_cast<int>(eTICKETTYPE::SCHOOL_HEART));
	}

	void Raid()
	{
		// The player's ranking stands still from the end of the season until he has seen it.
		const bool isRanked = _info.ServerData.SchoolRaidEndTime >= _time;
		// Compared with the time of the deed, so raids caught up on from before the end still
		// count. After it no damage is drawn, but the ticket below counts for the missions all the
		// same.
		if (isRanked && EnterRaidResult(_school, _member, DrawRaidDamage(_random, _member)))
			Post(eSchoolChatType::CLUB_EVENT, {}, eChatValueIDType::ChatType_2);
		_ledger.CheckClubMissions(eAchieve_CON_TYPE::Ach_UseTicketByType, 1, static_cast<int>(eTICKETTYPE::SCHOOL_RAID));
	}

	void Donate()
	{
		constexpr int kExp = 100; // as for the player's smallest gift
		_member.SchoolExp += kExp;
		_school.SchoolExp += kExp;
		// The level follows from the experience and has to be worked out again after each change.
		_school.SchoolLevel = GetCurrentLevel(_info, _info.GameConfig.SchoolLevelUpGroup, _school.SchoolExp);
		_ledger.CheckClubMissions(eAchieve_CON_TYPE::Ach_PurchaseByMainType, 1, static_cast<int>(eStoreMainType::School));
	}

	void Talk()
	{
		constexpr size_t kRemembered = 30;
		const std::string words = DrawMadeUpText(_info, _random, "Club_Words");
		const auto& chat = _school.SchoolChatList;
		// Words found among the last 30 lines are dropped, and the deed passes in silence. The min
		// is needed because a span can't give more elements than it has.
		if (std::ranges::count(std::span(chat).last(std::min(chat.size(), kRemembered)), words, &SchoolChatData::Text) == 0)
			Post(eSchoolChatType::CHAR, words, eChatValueIDType::NONE);
	}

	static constexpr int kLesson = static_cast<int>(eBattleType::QUEST_CAMPAIGN);

	GameInfo& _info;
	Ledger& _ledger;
	Random& _random;
	SchoolData& _school;
	SchoolMemberData& _member;
	DateTime _time;
};

} // namespace

/// Soon after the player has come, or he would have nothing to like for hours.
static bool TellFirstNews(GameInfo& info, Ledger& ledger)
{
	constexpr int kNews = 3;
	SchoolData& school = *info.SchoolData;
	const DateTime now = GetCurrentServerTime(info);
	const SchoolMemberData* me = school.FindMember(info.UserData.UUID);
	const auto isFresh = [me](const SchoolChatData& line) {
		return line.ChatType == eSchoolChatType::CLUB_EVENT && me->JoinTime < line.SendTime;
	};
	// Any news later than the joining ends this for good. `me` must be tested first, as isFresh
	// reads it. At the very moment of joining it waits, since lines sent then wouldn't be later
	// than JoinTime and would be told again.
	if (!me || now <= me->JoinTime || std::ranges::any_of(school.SchoolChatList, isFresh))
		return false;
	Random random(static_cast<uint64_t>(now.Ticks()));
	int told = 0;
	for (SchoolMemberData& member : school.MemberList)
		if (&member != me && told++ < kNews)
		{
			member.LastLoginTime = now;
			Deed(info, ledger, random, member, now).TellNews();
		}
	return told > 0;
}

/// The player's words don't stay the last ones.
static bool AnswerPlayer(GameInfo& info)
{
	constexpr double kSecondsToType = 12;
	const std::vector<SchoolChatData>& chat = info.SchoolData->SchoolChatList;
	// Only the player's own words at the very end of the chat get an answer, which then is the
	// last line itself and so stops a second one. Without another member nobody could speak, yet
	// this would report true on every call.
	if (chat.empty() || chat.back().ChatType != eSchoolChatType::CHAR || chat.back().MemberData.UserUID != info.UserData.UUID ||
		GetCurrentServerTime(info) < chat.back().SendTime.AddSeconds(kSecondsToType) || info.SchoolData->MemberList.size() < 2)
		return false;
	// Refers into the chat, so it must not be read after SayOneOf has added a line.
	const std::string& words = chat.back().Text;
	SayOneOf(info, words.ends_with("?") || words.ends_with("？") ? "Club_Reply" : "Club_Answer");
	return true;
}

static bool AnswerApplication(GameInfo& info, DateTime& lastDeed)
{
	constexpr double kMinutes = 10;
	const DateTime now = GetCurrentServerTime(info);
	// Without an application the clock is held at now, so the ten minutes begin with the first
	// one: applied for at 12:00, answered from 12:10 on. A time in the future, as after the clock
	// was set back, starts the wait anew.
	if (info.JoinReqSchoolUIDList.empty() || !lastDeed.IsSet() || lastDeed > now)
		lastDeed = now;
	if (lastDeed.AddMinutes(kMinutes) > now)
		return false;
	lastDeed = now;
	// Copied, because JoinClub empties the list. The first application wins, and the others lapse
	// with it.
	const int64_t club = info.JoinReqSchoolUIDList.front();
	// A later search may have replaced the list; then the language of the player's texts has to
	// do.
	const auto found = std::ranges::find(info.SearchSchoolList, club, &SchoolData::SchoolUID);
	const eLANGUAGE language = found == info.SearchSchoolList.end() ? info.Texts.Language() : found->Language;
	JoinClub(info, MakeUpClub(info, language, static_cast<int>(club)));
	NoteClubAcceptance(info);
	return true;
}

bool LetClubLive(GameInfo& info, Ledger& ledger, DateTime& lastDeed)
{
	constexpr double kMinutes = 30, kDaysToTell = 2; // who was away for a month need not read all of it
	const DateTime now = GetCurrentServerTime(info);
	if (!info.UserData.IsJoin())
		return AnswerApplication(info, lastDeed);
	if (!lastDeed.IsSet() || lastDeed > now)
		lastDeed = now;
	// Before any deed, since the Ledger moves only missions that are in the list.
	AddClubMissions(info);
	// Two days at half an hour each make 96 deeds at most.
	lastDeed = std::max(lastDeed, now.AddDays(-kDaysToTell));
	bool hasHappened = AnswerPlayer(info) || TellFirstNews(info, ledger);
	// Moves on in whole steps and keeps the rest: after 75 minutes two deeds happen, and 15
	// minutes count towards the third.
	for (; lastDeed.AddMinutes(kMinutes) <= now; hasHappened = true)
	{
		lastDeed = lastDeed.AddMinutes(kMinutes);
		std::vector<SchoolMemberData*> others;
		for (SchoolMemberData& member : info.SchoolData->MemberList)
			if (member.UserUID != info.UserData.UUID)
				others.push_back(&member);
		// The time still moves on, so no arrears pile up while the player is alone.
		if (others.empty())
			continue;
		Random random(static_cast<uint64_t>(lastDeed.Ticks())); // what others do must not change what the player draws
		SchoolMemberData& member = *others[static_cast<size_t>(random.Range(0, static_cast<int>(others.size())))];
		member.LastLoginTime = lastDeed;
		Deed(info, ledger, random, member, lastDeed).Do();
		// After each deed rather than after the loop, so that a new set of missions can begin in
		// between and later deeds count for it.
		LetOfficersClaim(info);
	}
	return hasHappened;
}
