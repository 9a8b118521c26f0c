/*
 * Builds a game with just enough tables and texts to run against the scripted server, and drives
 * it in simulated time. The constructor prepares the title scene; SignIn logs in through gate and
 * login server, then fills the account with the state that tests count on. Pass moves the frames,
 * and Finish repeats it until a request has an outcome.
 */
#include "OnlineGame.h"

#include "game/protocol/UnitRecords.h"
#include "game/state/DepartmentData.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/SchoolData.h"

KeyTexts::KeyTexts()
{
	for (const char* text :
		{ "Msg_Network_Unstable", "Msg_Network_Unstable_Delay", "Msg_Network_TimeOut", "Msg_Network_BrokenAnswer",
			"Msg_Offline_NotForSale", "Msg_Network_AccountBlock", "Msg_Network_EmbargoWord {0}", "Msg_Network_Disconnect",
			"Msg_Network_DisconnectRemainTime", "Msg_InvalidUser_Account", "Msg_ServerError_Default {0}",
			"Msg_Data_Update_Required", "Msg_Continue_SamePassward", "OnAck_VersionErrToApp {2}.{3}",
			"Msg_Network_ServerConnectionFailed", "Sys_Msg_1008", "Sys_Msg_110014", "Sys_Msg_110017", "Sys_Msg_110048",
			"Sys_Msg_200006", "Sys_Msg_200007", "Sys_Msg_111404", "Sys_Msg_111467", "NoticeTitle", "School_JoinApproved_Desc",
			"School_SchoolExile", "Tbl_SchoolChatSystem_Desc_3 {0}", "Day", "Hour", "Min", "Sec", "Now" })
	{
		// The key is the text up to its first space, so "Sys_Msg_1008" is its own key and
		// "Msg_ServerError_Default {0}" loses its placeholder. A deque leaves its strings in place
		// as it grows, which keeps the pointers given to the table valid.
		const std::string& key = _keys.emplace_back(text, std::strcspn(text, " "));
		table.Strings.Add({ key.c_str(), text, text, text, text, text, text });
	}
	InitLocalize(eLANGUAGE::ENG, &table);
}

OnlineGame::OnlineGame()
{
	Platform::CreateStart(Device(), [] {});
	ports.app.SetSceneType(eSceneType::Title);
	ports.app.ServerAddr = "gate.test";
	ports.app.ServerPort = 2;
	info.GameTable = tables;
	info.DoInitGame(true);

	// SignIn builds its units from row 7 and its artifact from row 3, so these IDs must match the
	// ones there.
	tables->Units.Add({ .ID = 7 });
	tables->Stages.Add({ .ID = 40 });
	tables->Artifactss.Add({ .ID = 3, .Parts = static_cast<eArtifactType>(1) });
	tables->ItemTbLs.Add({ .ID = 6, .Type = static_cast<decltype(ItemTbLRow::Type)>(eITEMTYPE::Pity_Material) });
	tables->PortalSummons.Add({ .ID = 2, .FixRewardValue = 10 });
	tables->UnitWeapons.Add({ .ID = 9, .PortalSummonFlag = "2" });
	tables->UnitRelations.Add({ .ID = 1, .RewardValue = 30 });
	tables->Stores.Add({ .ID = 50, .AOS_ID = "gems" });
	info.GameConfig.TowerFloorRankList = { 0, 10 };
}

void OnlineGame::Pass(float seconds)
{
	for (int frame = 0; frame < seconds * 10; frame++)
	{
		loop.BeginFrame(0.1, 0.1);
		loop.RunTasks();
	}
}

Reply OnlineGame::Finish(const Request& request)
{
	for (int second = 0; second < 40 && !request.Outcome(); second++)
		Pass();
	// One more second after the outcome lets the pump finish too.
	Pass();
	EXPECT_TRUE(request.Outcome()) << "The request never ended.";
	// Without an outcome there is nothing to dereference, so the caller gets a dropped reply and
	// the test goes on to report the failure.
	return request.Outcome() ? *request.Outcome() : Reply{ .end = eRequestEnd::Dropped };
}

void OnlineGame::LogIn()
{
	EXPECT_TRUE(Finish(SvrConnect_Gate()));
	EXPECT_TRUE(Finish(SvrConnect_Login()));
	EXPECT_TRUE(Finish(Send_ReqAccountAuthLogin()));
}

void OnlineGame::SignIn()
{
	LogIn();
	// Gives whatever the login set going five seconds to run before the records are cleared, so
	// tests see only their own traffic.
	Pass(5);
	ports.app.SetSceneType(eSceneType::Lobby);
	server.received.clear();
	screens.calls.clear();

	for (const int64_t uid : { 1, 2 })
		info.UnitList.Add(UnitData(info, 7)).UnitUID = uid;
	info.ArtifactList.Add().SetPktData(info, { .uid_ = 11, .unit_ = 1, .tid_ = 3 });
	// Comes after both the units and the artifact exist, as it ties artifact 11 to unit 1.
	info.UpdateEquipArtifacts();
	for (const int item : { 5, 6 })
		info.ItemList.Add(ItemData(info, item)).Count = 10;
	info.UserData.Goods[0] = 100;
	info.MailList.Add({ .MailUID = 21 });
	info.DeckDataList.Add({ .DeckID = 0, .UnitUIDList = { 1 } });
	info.DepartmentSlotList.Add({ .DepartmentType = eDepartmentType::Physical, .SlotNum = 1, .UIDList = { 1, 0, 2, 0 } });
	info.UserData.SchoolUID = info.SchoolData->SchoolUID = 9;
	info.SchoolData->RefreshCount = 3;
	info.SchoolData->MemberList = { { .UserUID = 77 }, { .UserUID = 78 } };
	info.SchoolData->JoinWaitMemberList = { { .UserUID = 79 } };
	// Cleared last, so a flag found set later comes from the test's own steps.
	info.IsRefreshSchoolData = info.IsServerTableChange = false;
}

Texts OnlineGame::TakeSent()
{
	Texts names;
	// The exchange empties the server's record while the names are read, so the next call starts
	// afresh.
	for (const ScriptedServer::Received& message : std::exchange(server.received, {}))
		names.push_back(MessageName(message.id));
	return names;
}
