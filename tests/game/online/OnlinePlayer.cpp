/*
 * Drives a game through its title and lobby by what is on the screen. Both constructors pass a
 * configuration to Player, and differ in who waits for the network: SocketServers does it while
 * serving, and for other servers a task here does it in every frame. The steps build on each
 * other, as SignIn is PassChecks, a touch on the start button and WaitForLobby.
 */
#include "OnlinePlayer.h"

#include "../lobby/LobbyPlayer.h"

#include "game/core/AppMgr.h"
#include "game/title/TitleUIManager.h"
#include "game/ui/lobby/options/UIOptionPopup.h"

static PlayerSetup SetupFor(std::function<void(Config&)> lead, NetMgrOnline* link)
{
	// The caller's settings come first, so the tutorial and the language are fixed whatever it has
	// set.
	const auto configure = [lead = std::move(lead)](Config& config) {
		lead(config);
		config.TutorialFlag = false;
		// The two enumerations are one apart, so the value is shifted by one.
		config._initLanguage = static_cast<eInitLanguage>(static_cast<int>(eLANGUAGE::ENG) + 1);
	};
	return { .servers = { .configure = configure, .link = link } };
}

// The cast is to a reference, so a link of another type throws here instead of giving null.
static NetMgrOnline& Link() { return dynamic_cast<NetMgrOnline&>(*GameConnection::Current().Link()); }

OnlinePlayer::OnlinePlayer(SocketServers& servers, NetMgrOnline* link)
	: Player(SetupFor([&servers](Config& config) { servers.Configure(config); }, link))
{
	// The account has to be known before the script starts to serve.
	servers.account = "{'user_': {'uuid_': 77, 'nick_': 'Tester', 'expLv_': {'lv_': 1}, 'unitSCnt_': 50, 'atftSCnt_': 50}}";
	servers.Serve(Link());
}

// Has no end of its own: it runs for as long as the slot that holds it.
static Task WaitForAnswers()
{
	while (true)
	{
		co_await NextFrame();
		Link().FinishTransfers();
	}
}

OnlinePlayer::OnlinePlayer(std::function<void(Config&)> configure) : Player(SetupFor(std::move(configure), nullptr))
{
	_waiting.Start(WaitForAnswers());
}

void OnlinePlayer::PassChecks(Line line)
{
	// The condition also acts: it accepts the law popup whenever that can be tapped, and a message
	// ends the wait just as a connected title does.
	const auto isPassed = [this] {
		if (CanTap("LawPopup/OkBtn"))
			Tap("LawPopup/OkBtn");
		return CanTap("TitlePopup/kBtnStart") || SeesMessage();
	};
	WaitUntil(isPassed, "the title to connect", line);
}

void OnlinePlayer::SignIn(Line line)
{
	PassChecks(line);
	Tap("TitlePopup/kBtnStart", line);
	WaitForLobby(line);
}

void OnlinePlayer::WaitForLobby(Line line)
{
	WaitUntil([this] { return Screen<UIMainPopup>() != nullptr; }, "the lobby", line);
	DismissPopups(*this);
}

void OnlinePlayer::Acknowledge(const std::string& text, Line line)
{
	WaitUntil([this] { return SeesMessage(); }, "the message \"" + text + "\"", line);
	// The label is compared with the text after ShapedText::Strip, not with the raw text.
	EXPECT_EQ(Read("SystemMessageUnit/kTextLabel"), ShapedText::Strip(text));
	Tap("SystemMessageUnit/kOkBtn", line);
}

void OnlinePlayer::WaitForTitle(Line line)
{
	WaitUntil([] { return TitleUIManager::Instance() && !AppMgr::Instance().IsLoadingScene(); }, "the title", line);
}

void OnlinePlayer::OpenAccountTab()
{
	Open<UIOptionPopup>();
	Tap("OptionPopup/kAccountBtn");
}
