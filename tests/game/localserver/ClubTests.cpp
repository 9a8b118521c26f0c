// Clubs without a server: made-up people with names of their own, who live on while time passes.
#include "engine/core/Text.h"
#include "game/localserver/ClubLife.h"
#include "game/localserver/MadeUpClubs.h"
#include "game/rules/Levels.h"
#include "game/rules/Notices.h"
#include "game/state/ClubAcceptance.h"
#include "game/state/ServerTime.h"
#include "tests/support/model/OfflineTest.h"

#include <set>

// Tests of a club whose other members are made up. A test founds a club of its own or joins one
// from the search, lets hours pass and looks at what the others have done meanwhile. School() and
// Me() ask for the current state on each call and need a club, as they follow pointers without a
// check.
struct OfflineClub : OfflineTest
{
	SchoolData& School() { return *Info().SchoolData; }
	const SchoolMemberData& Me() { return *School().FindMember(Info().UserData.UUID); }

	void Found() { Server().Proc_ReqSchoolCreate({}, "Bells", "B", eLANGUAGE::ENG, eJoinCondiType::Public, 1, "", ""); }
	void Join()
	{
		// The search fills the list that the next line reads; at() throws if nothing was found.
		Server().Proc_ReqSchoolClubSearch(eLANGUAGE::ENG, "");
		EXPECT_EQ(Server().Proc_ReqSchoolJoinNow(Info().SearchSchoolList.at(0).SchoolUID), 0);
	}
	/// The game runs on.
	void Pass(int hours)
	{
		// Hour by hour, because the club is to live through many small steps here, unlike after
		// one long jump of the clock.
		for (; hours > 0; hours--)
		{
			clock.Advance(3600);
			Server().Proc_PassTime();
		}
	}
};

TEST_F(OfflineClub, IsFoundAgainWithTheSamePeople)
{
	const auto people = [](const SchoolData& school) {
		std::string names;
		for (const SchoolMemberData& member : school.MemberList)
			names += member.UserName + ",";
		return names;
	};
	Server().Proc_ReqSchoolClubSearch(eLANGUAGE::ENG, "");
	// A copy, since the next search replaces the list.
	const SchoolData first = Info().SearchSchoolList.at(0);
	// Without its first letter the name still has to match, so the search looks inside names.
	Server().Proc_ReqSchoolClubSearch(eLANGUAGE::ENG, first.SchoolName.substr(1));
	ASSERT_EQ(Info().SearchSchoolList.size(), 1u);
	EXPECT_EQ(people(Info().SearchSchoolList[0]), people(first));
	Server().Proc_ReqSchoolClubSearch(eLANGUAGE::ENG, "no such club");
	EXPECT_TRUE(Info().SearchSchoolList.empty());
}

TEST_F(OfflineClub, AnswersAnApplicationAlsoAfterARestart)
{
	Server().Proc_ReqSchoolClubSearch(eLANGUAGE::ENG, "");
	const SchoolData asked = Info().SearchSchoolList.at(0);
	Server().Proc_ReqSchoolJoin(asked.SchoolUID);
	// No time has passed yet, so there must be no answer. The restart then shows that the open
	// application is saved.
	Server().Proc_PassTime();
	EXPECT_FALSE(Info().UserData.IsJoin());
	Restart();
	EXPECT_FALSE(IsClubAcceptanceUntold(Info()));
	clock.Advance(3600);
	Server().Proc_PassTime();
	EXPECT_TRUE(IsClubAcceptanceUntold(Info()));
	EXPECT_EQ(School().SchoolName, asked.SchoolName);
	// The number grows by one, the player himself; he is not put in somebody's place.
	EXPECT_EQ(School().NowMember, asked.NowMember + 1);
	// Leaving and waiting as long as before must not bring him back, which would happen if the
	// answered application were kept.
	Server().Proc_ReqSchoolClubOut(Me().UserUID);
	clock.Advance(3600);
	Server().Proc_PassTime();
	EXPECT_FALSE(Info().UserData.IsJoin()) << "answered once";
}

TEST_F(OfflineClub, KeepsItsLevelWhenSomebodyGives)
{
	Join();
	// Level 7 with no experience is a pair that does not agree. A gift that worked out the level
	// from its 100 points alone must not pull the club down.
	const int level = School().SchoolLevel = 7;
	School().SchoolExp = 0; // as clubs once were
	Server().SaveLocalData();
	Restart();
	Stock().AddReward(eREWARDTYPE::SCHOOL, static_cast<int>(eSCHOOLRWDTYPE::SCHOOL_EXP), 100);
	EXPECT_EQ(School().SchoolLevel, level);
}

TEST_F(OfflineClub, NumberedPeopleOfOldAccountsGetNames)
{
	Found();
	// One member and the club get names of the numbered kind, then loading has to replace them.
	SchoolMemberData& old = School().MemberList[1];
	old.UserUID = 7388;
	old.UserName = "Name_7388";
	School().SchoolName = Format("RandomName_{0}", School().SchoolUID);
	School().IntroDesc = "test";
	Server().SaveLocalData();
	Restart();
	std::set<std::string> names;
	for (const SchoolMemberData& member : School().MemberList)
	{
		EXPECT_FALSE(member.UserName.starts_with("Name_"));
		names.insert(member.UserName);
	}
	// A set keeps equal names once, so equal sizes mean that no two members share a name.
	EXPECT_EQ(names.size(), School().MemberList.size());
	EXPECT_EQ(School().SchoolName.find('_'), std::string::npos);
	EXPECT_NE(School().IntroDesc, "test");
}

TEST_F(OfflineClub, NamesOfOtherClubsAreTaken)
{
	Found();
	Server().Proc_ReqSchoolClubSearch(eLANGUAGE::ENG, "");
	const SchoolData other = Info().SearchSchoolList.front();
	const int64_t gems = Goods(eGOODSTYPE::CASH);
	EXPECT_NE(Server().Proc_ReqSchoolClubNameChange(other.SchoolName, "", 0), 0);
	// The tag is refused in small letters too, so the comparison ignores case.
	EXPECT_NE(Server().Proc_ReqSchoolClubNameChange("", ToLower(other.SchoolTag), 0), 0);
	// A refused change must cost nothing.
	EXPECT_EQ(Goods(eGOODSTYPE::CASH), gems);
	EXPECT_EQ(Server().Proc_ReqSchoolClubNameChange("NobodyElse", "NOBODY", 0), 0);
}

TEST_F(OfflineClub, OnlyThoseWhomTheClubWantsApply)
{
	Found();
	// Above the player's own level, so that applicants who merely resemble him would be caught.
	School().RankLimit = Info().UserData.Level + 5;
	Server().Proc_ReqGetSchoolClubJoinTryList();
	EXPECT_FALSE(School().JoinWaitMemberList.empty());
	for (const SchoolMemberData& applicant : School().JoinWaitMemberList)
		EXPECT_GE(applicant.UserLevel, School().RankLimit);
	// Applicants from the first request would otherwise still stand here and hide whether a
	// private club gets new ones.
	School().JoinWaitMemberList.clear();
	School().JoinType = eJoinCondiType::Private;
	Server().Proc_ReqGetSchoolClubJoinTryList();
	EXPECT_TRUE(School().JoinWaitMemberList.empty());
}

TEST_F(OfflineClub, PeopleAreCalledInThePlayersLanguage)
{
	Found();
	Pass(24);
	Server().Proc_ReqGetSchoolClubJoinTryList();
	// Gathers the names from every list that shows people. Of the chat texts only system lines are
	// taken, and the player's own name is left out because it is the same in any language.
	const auto names = [this] {
		std::set<std::string> all;
		for (const SchoolMemberData& member : School().MemberList)
			all.insert(member.UserName);
		for (const SchoolMemberData& applicant : School().JoinWaitMemberList)
			all.insert(applicant.UserName);
		for (const SchoolRaidUserData& line : School().RankingList)
			all.insert(line.UserName);
		for (const SchoolChatData& line : School().SchoolChatList)
		{
			all.insert(line.MemberData.UserName);
			if (line.ChatType == eSchoolChatType::SYSTEM)
				all.insert(line.Text);
		}
		all.erase(Info().UserData.NickName);
		return all;
	};
	const std::set<std::string> english = names();
	game->texts.InitLocalize(eLANGUAGE::KOR, SampleTable<StringTable>().get());
	Server().Proc_PassTime();
	// As many names as before means that different people did not fall together in the other
	// language.
	EXPECT_EQ(names().size(), english.size());
	for (const std::string& name : names())
		EXPECT_FALSE(english.contains(name)) << name;
	Restart(); // in English again
	// The same set again: the names belong to the people and are not drawn anew at each start.
	EXPECT_EQ(names(), english);
}

TEST_F(OfflineClub, RankingHoldsThePlayerByHisOwnBattlesOnly)
{
	Found();
	// Having no line in the ranking counts as 0, so the player is also right when he is not
	// listed.
	const auto mine = [&] {
		const auto line = std::ranges::find(School().RankingList, Me().UserUID, &SchoolRaidUserData::UserUID);
		return line == School().RankingList.end() ? 0 : line->RaidDmg;
	};
	EXPECT_EQ(mine(), 0);
	Server().Proc_ReqSendRaidGameEnd(155'010);
	Server().Proc_ReqSendRaidGameEnd(1000);
	// The better battle stands: neither the sum of 156,010 nor the last result of 1000.
	EXPECT_EQ(mine(), 155'010);
	// The season has ended, but nothing has asked for the new one yet. The late result must not
	// raise the old line; the request for the raid data then begins the new season.
	clock.Advance(kDay + 1);
	Server().Proc_ReqSendRaidGameEnd(900'000);
	EXPECT_EQ(mine(), 155'010) << "a late result does not count";
	Server().Proc_ReqSendRaidInfoData();
	EXPECT_EQ(mine(), 0) << "a new season";
	int sum = 0;
	for (const SchoolRaidUserData& line : School().RankingList)
		sum += line.RaidDmg;
	EXPECT_EQ(School().RaidNowTotalDmg, sum);
}

TEST_F(OfflineClub, ByARaidsEndEverybodyHasFought)
{
	Join();
	// With an empty ranking, all damage of the day has to come from the members while time passes.
	School().RankingList.clear(); // as soon after midnight
	School().RaidNowTotalDmg = 0;
	int least = 0;
	// Each member is expected to do at least 2000 for each of his levels, so one of level 10 adds
	// 20,000. The player is left out, as he does not fight here.
	for (const SchoolMemberData& member : School().MemberList)
		least += member.UserUID != Info().UserData.UUID ? member.UserLevel * 2000 : 0;
	ASSERT_GT(least, 0);
	clock.Advance(kDay);
	Server().Proc_ReqSendRaidInfoData();
	EXPECT_GE(School().RaidPrevTotalDmg, least);
}

TEST_F(OfflineClub, RaidPaysByDamage)
{
	Found();
	const auto whole = Tables().FindAllRandom(Info().GameConfig.SchoolRaidUserRwd);
	const int perLevel = Info().BattleConfig.SchoolRaidBossHP;
	// A fifth of the prize for each level of the boss that is beaten, up to the whole prize at
	// five. Forty levels pay no more than five, and a single point of damage pays nothing.
	const std::pair<int, float> cases[] = { { 0, 0.0f }, { 1, 0.0f }, { perLevel, 0.2f }, { 5 * perLevel, 1.0f },
		{ 40 * perLevel, 1.0f } };
	for (const auto& [damage, share] : cases)
	{
		const int64_t before = Goods(eGOODSTYPE::SCHOOL);
		Server().Proc_ReqSendRaidGameEnd(static_cast<float>(damage));
		EXPECT_EQ(Goods(eGOODSTYPE::SCHOOL) - before, RoundToInt(share * static_cast<float>(whole[0]->ProductValue))) << damage;
		EXPECT_EQ(Info().RewardList.empty(), share == 0) << damage;
	}
}

TEST_F(OfflineClub, MembersTellNewsUntilTheHeartsRewardIsEarned)
{
	Found();
	EXPECT_FALSE(IsShowChatHeartNotice(Info()));
	const AchieveRow& reward = *Info().GameTable->FindAchieve(70270);
	int days = 0;
	const auto given = [&] {
		const AchieveStepData* step = Info().AchieveStepList.Look(reward.GroupID);
		// There is no step before the first heart, which counts as 0.
		return step ? step->Value : 0;
	};
	// Five days are a limit for the loop only, so that a club without news fails the check below
	// instead of running on.
	for (; given() < reward.ClearValue && days < 5; days++)
	{
		Pass(24);
		EXPECT_TRUE(IsShowChatHeartNotice(Info()));
		// The size is asked again in each round and the line is copied, as pressing a heart may
		// change the list.
		for (size_t i = 0; i < School().SchoolChatList.size() && given() < reward.ClearValue; i++)
			if (const SchoolChatData line = School().SchoolChatList[i]; line.ChatType == eSchoolChatType::CLUB_EVENT)
				Server().Proc_ReqPressHeartBtn(line);
	}
	EXPECT_LE(days, 2);
	const int64_t coins = Goods(eGOODSTYPE::SCHOOL);
	Server().Proc_ReqAchieveRwdTake(std::array{ reward.ID });
	EXPECT_EQ(Goods(eGOODSTYPE::SCHOOL), coins + reward.RewardValue);
}

TEST_F(OfflineClub, MissionsGrowWithWhatMembersAndThePlayerDo)
{
	Found();
	Pass(1);
	// A reference, so the counters read below are always the current ones; progress() makes copies
	// for comparing over time.
	const auto& missions = School().SchoolAchieveGroupList;
	ASSERT_EQ(missions.size(), Tables().SchoolAchieves.size());
	const struct
	{
		const char* what;
		size_t mission;
		std::function<void()> act;
	} deeds[] = { { "a heart", 0,
					  [&] {
						  // A heart needs a line to be given to, so news is posted first.
						  PostClubLine(Info(), School().MemberList[1], eSchoolChatType::CLUB_EVENT, "",
							  eChatValueIDType::ChatType_2, clock.LocalNow());
						  Server().Proc_ReqPressHeartBtn(School().SchoolChatList.back());
					  } },
		{ "a gift", 1, [&] { Server().Proc_Purchase(Product(400001), 1, {}); } },
		{ "a raid", 2, [&] { Server().Proc_ReqSendRaidGameStart(); } } };
	for (const auto& deed : deeds)
	{
		const int before = missions[deed.mission].CurrentValue;
		deed.act();
		EXPECT_EQ(missions[deed.mission].CurrentValue, before + 1) << deed.what;
		EXPECT_NE(Server().Proc_ReqSchoolClubAchvRwdTake(missions[deed.mission]), 0) << "not complete";
	}
	const auto progress = [this] {
		std::vector<int> done;
		for (const SchoolAchieveGroupData& mission : School().SchoolAchieveGroupList)
			done.push_back(mission.CurrentValue);
		return done;
	};
	const std::vector<int> before = progress();
	Server().Proc_Purchase(Product(400101), 1, {}); // an emoticon for the chat
	EXPECT_EQ(progress(), before) << "it is no gift to the club";
	// The player does nothing in these two days, so whatever is added is the members' work.
	Pass(48);
	const std::vector<int> after = progress();
	for (size_t i = 0; i < after.size(); i++)
		EXPECT_GT(after[i], before[i]) << "nobody helps with mission " << i;
	ExpectSurvivesCrash();
	EXPECT_EQ(progress(), after);
}

TEST_F(OfflineClub, APlainMemberEarnsPointsAndTheLastRewardTakesAllOfItsRound)
{
	Join();
	Pass(24 * 30);
	const int points = Me().SchoolAchvPT;
	// Thirty days with 30 points are at least one point a day on average.
	EXPECT_GE(points, 30);
	Restart();
	EXPECT_EQ(Me().SchoolAchvPT, points);
	School().FindMember(Me().UserUID)->SchoolAchvPT = 61;
	Server().Proc_ReqSchoolClubMemberAchvRwdTake(std::array{ 70167, 70168, 70169 });
	// From 61 points 1 is left: the last reward takes 60, the whole round, and keeps what was
	// beyond it.
	EXPECT_EQ(Me().SchoolAchvPT, 1);
}

TEST_F(OfflineClub, ANewMemberHasNewsToLikeAndIsAnswered)
{
	Join();
	// Five seconds after joining there has to be news already, so he need not wait for the first
	// heart.
	clock.Advance(5);
	Server().Proc_PassTime();
	EXPECT_TRUE(IsShowChatHeartNotice(Info())) << "somebody's news are newer than he is";
	Server().Proc_ReqSendChatData(eSchoolChatType::CHAR, "Anybody here?", 0);
	Server().Proc_PassTime();
	EXPECT_EQ(School().SchoolChatList.back().Text, "Anybody here?") << "it takes a while to type";
	clock.Advance(15);
	Server().Proc_PassTime();
	// The last line is now somebody else's, so the player got an answer within 15 seconds.
	EXPECT_NE(School().SchoolChatList.back().MemberData.UserUID, Info().UserData.UUID);
}

TEST_F(OfflineClub, AMonthAwayIsToldInAFewLines)
{
	Found();
	clock.Advance(30 * kDay);
	Restart();
	EXPECT_GT(School().SchoolChatList.size(), 10u);
	// The lines must not stop soon after the player left; the newest is at most a day old.
	EXPECT_GE(School().SchoolChatList.back().SendTime, GetCurrentServerTime(Info()).AddDays(-1));
	for (size_t i = 1; i < School().SchoolChatList.size(); i++)
		EXPECT_LE(School().SchoolChatList[i - 1].SendTime, School().SchoolChatList[i].SendTime);
}
