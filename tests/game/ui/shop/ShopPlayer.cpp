/*
 * Brings a player to the lobby, either offline with a given account or online through the title,
 * and supplies the taps and waits the shop's tests share. Online, the server's account and the
 * configuration are set before the base Player starts; SignIn then takes the same path as after a
 * restart.
 */
#include "ShopPlayer.h"

#include "engine/render/Renderer.h"
#include "game/core/AppMgr.h"
#include "tests/support/game/Sight.h"

Shopper::Shopper(Account account) : Player({ .account = std::move(account), .scene = "Lobby" }) { DismissPopups(*this); }

static PlayerSetup Online(ScriptedServer& server)
{
	server.account =
		"{'user_': {'uuid_': 77, 'nick_': 'Tester', 'tutoVal_': 49999, 'expLv_': {'lv_': 1}, 'unitSCnt_': 50, 'atftSCnt_': 50}}";
	const auto configure = [](Config& config) {
		// eInitLanguage runs one ahead of eLANGUAGE, hence the + 1.
		config._network = true;
		config.TutorialFlag = false;
		config._initLanguage = static_cast<eInitLanguage>(static_cast<int>(eLANGUAGE::ENG) + 1);
	};
	return { .servers = { .configure = configure, .link = &server } };
}

Shopper::Shopper(ScriptedServer& server) : Player(Online(server)) { SignIn(); }

void Shopper::SignIn()
{
	// The law popup may or may not appear, so it is accepted during the wait.
	const auto isReady = [this] {
		if (CanTap("LawPopup/OkBtn"))
			Tap("LawPopup/OkBtn");
		return CanTap("TitlePopup/kBtnStart");
	};
	WaitUntil(isReady, "the title to connect");
	Tap("TitlePopup/kBtnStart");
	WaitUntil([this] { return Screen<UIMainPopup>() != nullptr; }, "the lobby");
	DismissPopups(*this);
}

void Shopper::TakeRewards(Line line)
{
	WaitFor<UIRewardGetPopup>(line);
	const auto isGone = [this] {
		if (Screen<UIRewardGetPopup>())
			TapAt({ 0.5f, 0.04f });
		return !Screen<UIRewardGetPopup>();
	};
	WaitUntil(isGone, "the rewards to close", line);
	Settle(line);
}

void Shopper::DoubleTap(std::string_view path)
{
	WaitUntil([&] { return CanTap(path); }, path);
	Wait(0.5f);
	// Worked out once, since the first tap may cover or remove the button.
	const Vec2 place = AimAt(*Find(path)->Find<Widget>()) / GetWorld().Get<Renderer>().ScreenSize();
	TapAt(place);
	TapAt(place);
}

void Shopper::TapIn(Object& row, std::string_view name, Line line)
{
	for (Widget* widget : row.FindAllInTree<Widget>())
		if (widget->Owner().Name() == name)
			return Tap(widget->Owner(), line);
	Fail("The row shows no " + std::string(name) + ".", line);
}
