/*
 * Runs the lobby checks to completion against an offline account, and reads from each result
 * whether the check found something to do. The tests move the clock or spoil one piece of state,
 * run the check, then look at what it refreshed. The last test follows the post-login sync through
 * to the title screen's callback.
 */
#include "OfflineTasks.h"
#include "game/requests/LobbyChecks.h"

using LobbyChecks = OfflineTasks;

TEST_F(LobbyChecks, TheLoginBonusIsDueTwoSecondsAfterMidnight)
{
	EXPECT_TRUE(Finish(LoginBonusCheck()));
	clock.SetUtc(DateTime(2027, 3, 2, 0, 0, 1));
	EXPECT_FALSE(Finish(LoginBonusCheck()));
	clock.Advance(1);
	EXPECT_TRUE(Finish(LoginBonusCheck()));
	EXPECT_EQ(Info().UserData.LoginBonusGroupCnt, 2);
}

TEST_F(LobbyChecks, ChecksAskOnlyForWhatIsStale)
{
	EXPECT_FALSE(Finish(UserMarkCheck()));
	Info().UserData.UserMainCharID = -4;
	EXPECT_TRUE(Finish(UserMarkCheck()));
	EXPECT_TRUE(Info().GameTable->FindUserMark(Info().UserData.UserMainCharID));

	EXPECT_TRUE(Finish(PassCheck()));
	Info().PassList[0]->Exp = 300;
	// Being asked again must not reset progress, so the 300 set above has to survive the second
	// run.
	EXPECT_TRUE(Finish(PassCheck()));
	EXPECT_EQ(Info().PassList[0]->Exp, 300);

	Info().MailList[0]->RemainTime = clock.LocalNow().AddSeconds(-1);
	EXPECT_TRUE(Finish(MailCheck()));
	EXPECT_EQ(Info().MailMaxCount, std::ssize(Info().MailList));
	EXPECT_GT(Info().MailList[0]->RemainTime, clock.LocalNow());

	Info().IsServerTableChange = true;
	// The limit is still a minute ahead, so the guerrilla check below has nothing to fetch.
	Info().GuerrilaLimitList = { clock.LocalNow().AddMinutes(1) };
	EXPECT_FALSE(Finish(ServerTableChangeCheck()));
	EXPECT_FALSE(Info().IsServerTableChange);
	EXPECT_FALSE(Finish(GuerrillaMailCheck()));
}

TEST_F(LobbyChecks, ThePostLoginSyncReadsTheSchoolAndHandsOverToTheTitle)
{
	Server().Proc_ReqSchoolCreate({}, "Bells", "B", eLANGUAGE::ENG, eJoinCondiType::Public, 1, "", "");
	ports.app.SceneType = eSceneType::Title;
	Finish(CheckRecvNotiUserLoginChangeData());
	EXPECT_FALSE(Info().SchoolData->SchoolAchieveGroupList.empty());
	EXPECT_EQ(ports.screens.calls, std::vector<std::string>{ "OnPost_LoginSuccess" });

	ports.screens.calls.clear();
	tasks.Start(CheckRecvNotiUserLoginChangeData());
	Info().Release(); // back to the title while it waits
	// Thirty frames are three seconds, in which the waiting task must end without calling the
	// title.
	Step(30);
	EXPECT_TRUE(tasks.IsEmpty());
	EXPECT_TRUE(ports.screens.calls.empty());
}
