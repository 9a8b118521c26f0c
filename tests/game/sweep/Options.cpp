/*
 * Opens the option popup on five tabs and the web view on two folders. Tab and Page build the
 * visits, so the list names only what differs.
 */
#include "Sweep.h"

#include "game/ui/lobby/options/UIOptionPopup.h"
#include "game/ui/lobby/web/UIWebViewPopup.h"

static ScreenVisit Tab(eOptionTabType tab)
{
	// The tab is captured by value, as the popup is filled after this function has returned.
	return Visit<UIOptionPopup>([tab](auto& popup) { popup.SetData(tab); }).As(EnumText(tab));
}

static ScreenVisit Page(const std::string& state, const std::string& folder)
{
	// The page is always the English one, whatever language the game runs in.
	return Visit<UIWebViewPopup>([folder](auto& popup) { popup.SetData(folder + "en"); }).As(state).Then([](Player& player) {
		// The waiting sign has to go first; the half second after it leaves the page time to
		// appear.
		player.WaitUntil([&player] { return !player.Sees("kWaitObj"); }, "the page");
		player.Wait(0.5f);
	});
}

static const Visits visits = {
	Tab(eOptionTabType::Graphics),
	Tab(eOptionTabType::Sound),
	Tab(eOptionTabType::Noti),
	Tab(eOptionTabType::Language),
	Tab(eOptionTabType::CrossGamesStore),
	Page("News", "Web/news/"),
	Page("Missing", "Web/nothing/"),
};
