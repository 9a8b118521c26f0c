/*
 * Signs a player in and out through the real screens against socket servers that run inside the
 * test. Each test first sets what a server will answer, refuse or push, then taps through the
 * screens and waits for a text, a screen or a state. What the client sent is checked afterwards in
 * the list of received requests. Answers stay in place until they are replaced, so the order of
 * set-up and taps decides what a tap meets.
 */
#include "OnlinePlayer.h"

#include "engine/core/Codecs.h"
#include "game/base/AutoLogin.h"
#include "game/core/AuthManager.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/state/MailData.h"
#include "game/title/TitleUIManager.h"
#include "game/title/UIAccountCodePopup.h"
#include "game/ui/account/UIContinueCodePopup.h"
#include "game/ui/lobby/mail/UIMailPopup.h"

struct Accounts : testing::Test
{
	SocketServers servers;
	std::string log;
	// Declared after the text it appends to, so the subscription ends before that text is
	// destroyed. It also precedes the player, so lines logged while the player is being made are
	// caught too.
	LogSubscription listening = Log::Subscribe([this](const LogLine& line) { log += line.text; });
	OnlinePlayer player{ servers };

	/// Whether the latest such request holds these words.
	bool HasSent(uint16_t request, std::string_view words) const
	{
		// Searches from the back, because a request such as the login is sent several times in a
		// test and an older one could match by chance.
		const auto last =
			std::find_if(servers.received.rbegin(), servers.received.rend(), [&](auto& each) { return each.id == request; });
		return last != servers.received.rend() && last->arguments.find(words) != std::string::npos;
	}
	void Confirm()
	{
		player.Tap("MessagePopup/kYesBtn");
		player.Settle();
	}
	void TypeUserID(const std::string& id)
	{
		player.Type("InputFieldPopup/kInput", id);
		// In this popup the button named kLossBtn is the one that submits the ID.
		player.Tap("InputFieldPopup/kLossBtn");
	}
	void EnterCode(const std::string& code, const std::string& password)
	{
		player.Type("kAccountInput", code);
		player.Type("kPasswordInput", password);
		player.Tap("ApplyBtn");
	}
};

TEST_F(Accounts, AGuestSignsInOverTlsTakesAMailLosesTheLineComesBackAndLogsOut)
{
	const auto gold = [](int total) { return "{'infos_': [{'val_': " + std::to_string(total) + "}]}"; };
	player.SignIn();
	EXPECT_TRUE(HasSent(GlobalC2S::ReqLogOnCreditKey, R"({"uuid_":77,"key_":4711})"));
	servers.Push(GlobalS2C::NotiAddMail,
		"{'totalCnt_': {'vals_': [1]}, 'infos_': [{'mailUID_': 21, 'endTM_': {'tm_': 20300101000000000}, 'prod_': {'tp_': 1, "
		"'val_': 500}}]}");
	// The answer does three things at once: it deletes mail 21, sets the mail count to 0 and gives
	// the new total of 500 gold. The checks below need the first and the last.
	servers.Answer(LobbyC2S::ReqMailTakeProduct,
		"{'dels_': {'uids_': [21]}, 'mails_': {'totalCnt_': {'vals_': [0]}}, "
		"'product_': {'log_': [{'goods_': [{'val_': 500}]}], 'totalGoods_': [{'goods_': " +
			gold(500) + "}]}}");
	player.Wait(0.2f);
	player.Open<UIMailPopup>();
	player.Tap("MailPopup/GetBtn");
	player.WaitUntil([&] { return player.Info().UserData.Goods[0] == 500; }, "the gold");
	EXPECT_TRUE(player.Info().MailList.empty());
	player.WaitForLobby();

	// The server drops the session while the client still believes in it, so the test waits for
	// the client to notice before it opens a screen that needs the line.
	servers[eServerType::LOBBY].ForgetSession();
	player.WaitUntil([&] { return !player.Info().IsConnect; }, "the loss");
	player.OpenAccountTab();
	EXPECT_TRUE(HasSent(GlobalC2S::ReqReConnectUserInfo, R"("uuid_":77)"));

	player.Tap("LogoutBtn");
	Confirm();
	// The typed ID must match exactly; one trailing space is enough to refuse the logout.
	TypeUserID("77 ");
	player.WaitForText(Text("Msg_MainOption_AccountDelectCode_Failed"));
	TypeUserID("77");
	player.WaitForTitle();
	EXPECT_FALSE(player.Info().HasAccount());
	player.PassChecks();
	EXPECT_EQ(servers[eServerType::LOBBY].Comments(), std::vector<uint8_t>{ 110 });
}

TEST_F(Accounts, ACodeAndItsPasswordTakeAnAccountOver)
{
	player.PassChecks();
	player.Tap("kAccountConnectBtn");
	// Each row breaks one rule: a code of 8 characters instead of 9, a password of 5 where 6 to 12
	// are allowed, and a code with an underscore.
	const std::tuple<const char*, const char*, std::string> refused[] = {
		{ "ABCD1234", "x", Text("Msg_MainOption_LinkCodeCharNumber") },
		{ "ABCD12345", "short", Text("Msg_MainOption_PasswardCharNember", 6, 12) },
		{ "ABCD_2345", "secret", Text("Msg_MainOption_CanNotPassward") },
	};
	for (const auto& [code, password, toast] : refused)
	{
		EnterCode(code, password);
		player.WaitForText(toast);
	}
	servers.Refuse(GlobalC2S::ReqGetUserInfoFromAccountLink, 110043);
	EnterCode("ABCD12345", "mistaken");
	player.Acknowledge(Text("Msg_Not_Detecting_Account"));
	// The three malformed entries never reached the server, so the well-formed but mistaken one is
	// the first request counted.
	EXPECT_EQ(servers.CountOf(GlobalC2S::ReqGetUserInfoFromAccountLink), 1);

	servers.Answer(GlobalC2S::ReqGetUserInfoFromAccountLink, "{'uuid_': 77}");
	player.Tap("kAccountConnectBtn");
	player.Tap("kAutoLoginBtn");
	// The spaces around the code don't stop the sign-in.
	EnterCode(" ABCD12345 ", "opensesame");
	player.WaitForLobby();
	EXPECT_TRUE(HasSent(LoginC2S::ReqAccountAuthLogin, R"("uuid_":77)"));

	// The reply has two parts, the code and the MD5 of the password. The client can thus tell that
	// the typed password is the current one without asking the server.
	servers.Answer(GlobalC2S::ReqAccountCode, "{'str_': 'ABCD12345'}|{'str_': '" + Md5("opensesame") + "'}");
	player.OpenAccountTab();
	player.Tap("CodeBtn");
	EXPECT_EQ(player.Read("ContinueCodePopup/kAccountLabel"), "ABCD12345");
	for (const auto& [password, toast] :
		{ std::pair{ "opensesame", "Msg_Continue_SamePassward" }, std::pair{ "swordfish", "Msg_MainOption_PasswardSave" } })
	{
		player.Type("ContinueCodePopup/kPasswordInput", password);
		player.Tap("ContinueCodePopup/YesBtn");
		player.WaitForText(Text(toast));
	}
	// Two passwords were typed but only the changed one was sent; the unchanged one was turned
	// down on the client.
	EXPECT_EQ(servers.CountOf(GlobalC2S::ReqAccountSetPassword), 1);

	player.Info().MoveToTitle();
	player.WaitForTitle();
	player.SignIn();
	// Signing in again must use the password just set. The latest request would still hold the old
	// one if the change had not been stored.
	EXPECT_TRUE(HasSent(GlobalC2S::ReqGetUserInfoFromAccountLink, "swordfish"));
	EXPECT_TRUE(Secrets::IsSealed(FSaveData::Instance().Store().GetText("User_AccountPW")));
	// Covers the whole test, with both passwords and the key from the guest's first sign-in.
	for (const char* secret : { "opensesame", "swordfish", "4711" })
		EXPECT_EQ(log.find(secret), std::string::npos) << secret;
}

TEST_F(Accounts, AProviderFindsTheAccountAndANewUserForgetsIt)
{
	servers.Answer(GlobalC2S::ReqGetUserInfoFromAccountLink, "{'uuid_': 77}");
	player.PassChecks();
	player.Tap("kAccountConnectBtn");
	// Switched on so that the next start signs in through the provider by itself, which the second
	// half of the test depends on.
	player.Tap("kAutoLoginBtn");
	player.Tap("GoogleBtn");
	player.WaitForLobby();
	EXPECT_TRUE(HasSent(GlobalC2S::ReqGetUserInfoFromAccountLink, AuthManager::Instance().GoogleUserID()));

	// The link is gone when the remembered sign-in is tried again. The player gets the message and
	// then the account popup, from which a new user is asked for with an ID of 0.
	servers.Refuse(GlobalC2S::ReqGetUserInfoFromAccountLink, 110047);
	player.Info().MoveToTitle();
	player.WaitForTitle();
	player.Tap("TitlePopup/kBtnStart");
	player.Acknowledge(Text("Msg_Not_Detecting_Account"));
	player.WaitFor("AccountCodePopup/kGoogleSprObj");
	player.Tap("NewUserBtn");
	player.Tap("MessagePopup/kYesBtn");
	player.WaitForLobby();
	EXPECT_TRUE(HasSent(LoginC2S::ReqAccountAuthLogin, R"("uuid_":0)"));
}

TEST_F(Accounts, AGuestKeepsHisAccountThroughErrorsAndUntilANewOneIsMade)
{
	player.SignIn();
	player.Info().MoveToTitle();
	player.WaitForTitle();
	player.PassChecks();
	servers.Refuse(LoginC2S::ReqAccountAuthLogin, 120001);
	// Built before the tap because both refused logins must show this same text.
	const std::string message = Text("Msg_Login_TryAgain", LoginErrorText(120001));
	player.Tap("TitlePopup/kBtnStart");
	player.Acknowledge(message);
	player.Settle();
	// A failed login alone must not offer a new account, since one careless tap there could cost
	// the guest his old one.
	EXPECT_FALSE(player.Screen<UIAccountCodePopup>()) << "no way to a new account that he has not looked for";

	player.Tap("kAccountConnectBtn");
	player.Tap("NewUserBtn");
	player.WaitForText(Text("ManageAccount_NewAccount_Loss"));
	player.Tap("MessagePopup/kLossBtn");
	player.Acknowledge(message);
	// The request for a new account did go out, but it was refused, so the stored ID must stay
	// untouched.
	EXPECT_TRUE(HasSent(LoginC2S::ReqAccountAuthLogin, R"("uuid_":0)"));

	// Login works from here on. The last check expects 77 again, proving that the failed attempt
	// with 0 overwrote nothing.
	servers.On(LoginC2S::ReqAccountAuthLogin, [this] {
		servers.Push(LoginS2C::AckLoginAndUserInfo, servers.account);
		servers.Push(LoginS2C::NotiUserLoginChangeData);
	});
	player.Tap("TitlePopup/kBtnStart");
	player.WaitForLobby();
	EXPECT_TRUE(HasSent(LoginC2S::ReqAccountAuthLogin, R"("uuid_":77)"));
}

TEST_F(Accounts, APCStoreSignsInLikeATouch)
{
	servers.Answer(GlobalC2S::ReqGetUserInfoFromAccountLink, "{'uuid_': 77}");
	player.PassChecks();
	const AccountLink link{ eAccountType::STEAM, "store-user", "" };
	// In this state the first call only starts the checks and drops the sign-in, so a second call
	// is needed once they have passed.
	TitleUIManager::Instance()->SetTitleState(eTitleStateType::VersionCheck); // as after a failed check
	TitleUIManager::Instance()->StartLoginWithAccount(link);
	player.PassChecks();
	EXPECT_EQ(servers.CountOf(GlobalC2S::ReqGetUserInfoFromAccountLink), 0) << "the checks come first";
	TitleUIManager::Instance()->StartLoginWithAccount(link);
	player.WaitForLobby();
	EXPECT_TRUE(HasSent(GlobalC2S::ReqGetUserInfoFromAccountLink, link.linkId));

	player.Info().MoveToTitle();
	player.WaitForTitle();
	player.PassChecks();
	// A refused lookup leaves the title waiting for a touch and sends no login. The successful one
	// below does, which makes two logins in the whole test.
	TitleUIManager::Instance()->OnSteamNetGetUserInfoFromAccountLink({ .end = eRequestEnd::Refused, .result = 110043 });
	EXPECT_TRUE(TitleUIManager::Instance()->IsWaitingForTouch());
	TitleUIManager::Instance()->OnSteamNetGetUserInfoFromAccountLink({});
	player.WaitForLobby();
	EXPECT_EQ(servers.CountOf(LoginC2S::ReqAccountAuthLogin), 2);
}

TEST_F(Accounts, LinksComeAndGoButTheLastStaysAndDeletionNeedsTheServersYes)
{
	const auto caption = [](const char* provider, const char* state) { return Text(provider, Text(state)); };
	// With a single link on the list, tapping it is refused, because the last link can't be
	// removed.
	servers.Answer(GlobalC2S::ReqLinkAccountList, "{'infos_': [{'type_': 14}]}");
	player.SignIn();
	player.OpenAccountTab();
	player.Tap("GoogleBtn/kAccountBtnList");
	player.WaitForText(Text("ManageAccount_DisconnectNotAvailable"));
	player.Tap("MessagePopup/kOkBtn");

	servers.Refuse(GlobalC2S::ReqAddLinkAccountAuth, 1002);
	player.Tap("AppleBtn/kAccountBtnList");
	player.WaitForText(Text("MainOption_Already_Linked_Desc", "APPLE"));
	EXPECT_EQ(AuthManager::Instance().AppleUserID(), "");
	player.Tap("MessagePopup/kOkBtn");
	// The second link makes the first one removable, so this must come before the Google button is
	// tapped again.
	servers.Answer(GlobalC2S::ReqAddLinkAccountAuth, "{'type_': 11}");
	player.Tap("AppleBtn/kAccountBtnList");
	player.WaitForText(caption("ManageAccount_Apple", "ManageAccount_ConnectingComplete"));

	// Stored by hand so that unlinking has a remembered sign-in to clear.
	Save_AutoLoginData({ eAccountType::GOOGLE, "ann", "" }, true);
	player.Tap("GoogleBtn/kAccountBtnList");
	Confirm();
	player.WaitForText(caption("ManageAccount_Google", "ManageAccount_DisconnectSuccess_msg"));
	EXPECT_EQ(player.Read("GoogleBtn/kAccountLabel"), caption("ManageAccount_Google", "ManageAccount_Connecting"));
	EXPECT_FALSE(Load_AutoLoginData()) << "The next start would sign in with a link that is gone.";

	servers.Answer(GlobalC2S::ReqAccountRwdTake, "{'userRwdFlag_': 4}");
	EXPECT_FALSE(player.Sees("kAccountCodeRwdBtn"));
	player.Tap("kAccountLinkRwdBtn");
	player.WaitUntil([&] { return !player.Sees("kAccountLinkRwdBtn"); }, "the reward to be taken");

	// The refusal has to come first, because the accepted deletion ends the account and returns to
	// the title.
	for (const bool isRefused : { true, false })
	{
		isRefused ? servers.Refuse(GlobalC2S::ReqAccountDelete, 110002) : servers.Answer(GlobalC2S::ReqAccountDelete, "{}");
		player.Tap("DeleteAccountBtn");
		player.Tap("MessagePopup/kLossBtn");
		TypeUserID("77");
		// A refusal leaves the account as it is and gives no state to wait for, so a fixed second
		// lets the answer arrive.
		player.Wait(1);
		EXPECT_EQ(player.Info().HasAccount(), isRefused);
	}
	player.WaitForTitle();
}
