/*
 * Opens at most one piece of news behind the day's own windows: the notice page if its hash has
 * changed, or else the first large banner the account has not seen. ShowNewsBehind plays the given
 * windows while the page is fetched, then compares the result with what the settings remember.
 * Page and banners are marked as seen before they open. Opening the board by hand goes through
 * MarkNoticesAsSeen, which stores the same hash, so an unchanged page does not open by itself
 * afterwards.
 */
#include "game/ui/lobby/main/LobbyNews.h"

#include "engine/asset/Assets.h"
#include "engine/core/Codecs.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "game/base/FSaveData.h"
#include "game/rules/Store.h"
#include "game/screens/ShowUntilClosed.h"
#include "game/ui/lobby/LobbyEntry.h"
#include "game/ui/lobby/web/UIWebViewPopup.h"

static std::string KeyOf(const GameInfo& info, std::string_view name) { return Format("{0}.{1}", name, info.UserData.UUID); }

/// Tells one state of the page from another. Empty if it cannot be had.
static TaskOf<std::string> ReadNotices(std::string address)
{
	if (address.empty()) // the server has none
		co_return "";
	const HttpAnswer page = co_await World::Current().Get<Assets>().Get(UIWebViewPopup::FullAddress(address));
	co_return page.IsSuccess() ? Sha256(page.body) : "";
}

static std::string NoticesKey(const GameInfo& info) { return KeyOf(info, "SeenNotices"); }

Task MarkNoticesAsSeen(const GameInfo& info)
{
	const std::string notices = co_await ReadNotices(info.GetWebURL(eWebURLType::NoticeLobby));
	// A failed download must not overwrite the mark, or the same page would count as news next
	// time.
	if (!notices.empty())
		info.Settings.Store().SetText(NoticesKey(info), notices);
}

bool IsMainScreenOnTop()
{
	const FComponent* top = FManager::Find() ? FManager::Find()->GetLastActiveUI() : nullptr;
	return top && top->Screen() == eScreen::MainPopup;
}

/// Null if the player has seen them all. Then none of them is new any more.
static const BannerRow* TakeNewBanner(const GameInfo& info)
{
	Settings& store = info.Settings.Store();
	const std::string key = KeyOf(info, "SeenBanners");
	std::string seen = store.GetText(key, "/");
	const BannerRow* newest = nullptr;
	for (const BannerRow* banner : GetLobbyBannerList(info))
		if (const std::string id = Format("/{0}/", banner->ID); seen.find(id) == std::string::npos)
		{
			// Slashes on both sides keep 1 from being found in 12. With 3 seen, "/3/" plus "7/"
			// gives "/3/7/".
			seen += id.substr(1);
			newest = newest ? newest : banner;
		}
	if (newest)
		store.SetText(key, seen);
	return newest;
}

/// What stands there when the player first comes to this device is none.
static void RememberOldNews(const GameInfo& info, const std::string& notices)
{
	Settings& store = info.Settings.Store();
	// The notices' key alone tells a first visit, and the banners are marked along with it.
	if (store.Has(NoticesKey(info)))
		return;
	store.SetText(NoticesKey(info), notices);
	TakeNewBanner(info);
}

static Task FetchNotices(std::string address, std::shared_ptr<std::string> notices)
{
	*notices = co_await ReadNotices(std::move(address));
}

Task ShowNewsBehind(Task daily)
{
	const GameInfo& info = GameInfo::Instance();
	const std::string address = info.GetWebURL(eWebURLType::NoticeLobby);
	const auto read = std::make_shared<std::string>();
	std::vector<Task> both;
	both.push_back(std::move(daily));
	both.push_back(FetchNotices(address, read));
	co_await All(std::move(both));
	const std::string notices = *read;
	// Comes before the level check, so that a beginner's first visit is on record long before he
	// reaches level 5.
	RememberOldNews(info, notices);
	constexpr int kBeginner = 5;                                 // the whole academy is news to him
	if (!IsMainScreenOnTop() || info.UserData.Level < kBeginner) // or he has gone on meanwhile
		co_return;
	Settings& store = info.Settings.Store();
	const bool isNews = !notices.empty() && store.GetText(NoticesKey(info)) != notices;
	if (isNews)
		store.SetText(NoticesKey(info), notices);
	// The banners are asked for only without a new page. An unseen one then waits for the next
	// call instead of being marked without having been shown.
	if (isNews)
	{
		Task page = ShowUntilClosed<UIWebViewPopup>([address](UIWebViewPopup& popup) { popup.SetData(address); });
		co_await page;
	}
	else if (const BannerRow* banner = TakeNewBanner(info))
	{
		co_await ShowBannerUI(banner->ID);
		co_await Until([] { return !FManager::Find() || !FManager::Find()->IsActiveUI(eScreen::BannerPopup); });
	}
}
