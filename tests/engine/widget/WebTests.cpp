/*
 * Loads web pages from a server within the test and lets a page widget lay them out in a scroll
 * view. Loading goes on while the world is stepped, so the tests step it in a loop until a counter
 * fed by onFinished, or the height of the page, shows that an answer has arrived. The height
 * serves as the main measure: it grows when style sheets and pictures follow the text. Further
 * tests cover links, history, redirects, places within a page, and pages built to be endless or
 * enormous. The last one resolves addresses without any server.
 */
#include "../core/LocalServer.h"
#include "Screen.h"
#include "engine/core/Codecs.h"
#include "engine/core/Log.h"
#include "engine/render/JpegFile.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/WebPage.h"
#include "tests/support/Errors.h"

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <functional>
#include <thread>

// The style sheet has a relative address and the bell one from the root, so a page at
// /news/today.html asks for /news/look.css and /bell.png.
static const char* const kNotice =
	R"(<!DOCTYPE html><html><head><title>Notice</title><link rel="stylesheet" href="look.css"><script>alert("no")</script></head><body>
<h1>The bell rings again</h1>
<p>Lessons begin on <b>Monday</b>, after the <i>third</i> stroke. 월요일에 수업이 시작됩니다. 月曜日から授業が始まります。</p>
<p class="link"><a href="terms.html">Read the terms</a></p>
<ul><li>Bring your hammer</li><li>Feed the puddings</li></ul> <ol start="3"><li>Third</li><li>Fourth</li></ol>
<table><tr><th>Pupil</th><th>Grade</th></tr><tr><td>Akane</td><td>6</td></tr></table>
<img src="/bell.png" width="64" height="64"> <img src="file:///etc/hostname">
<div class="note">Closed <s>never</s> on <u>holidays</u>.</div>
</body></html>)";

/// A page in a scroll view of 900 to 600.
struct Browser
{
	explicit Browser(Window* window = nullptr) : screen(window)
	{
		// The clip region is centred on the view, so its top left corner is at (-450, 300). The
		// page hangs there by the same corner and grows downwards.
		panel.SetClipping(eClipping::Hard);
		panel.SetBaseClipRegion({ 0, 0, 900, 600 });
		page.SetPivot(ePivot::TopLeft);
		page.onFinished.Add(page, [this](bool isThere) { ++(isThere ? finished : failed); });
	}
	// Steps the world until the condition holds. 30,000 rounds with 2 ms of sleep give the server
	// at least a minute, after which the last look at the condition decides. The world's own clock
	// gains 1/60 s a round and so runs ahead of real time.
	bool Wait(const std::function<bool()>& condition)
	{
		for (int i = 0; i < 30'000 && !condition(); ++i, std::this_thread::sleep_for(std::chrono::milliseconds(2)))
			screen.world.Step(1.0f / 60);
		return condition();
	}

	// Members are built in the order they are declared: the frame needs the screen, and the panel,
	// view and page need the frame.
	Screen screen;
	Object& frame = screen.root.Owner().AddChild("view");
	Panel& panel = frame.Add<Panel>();
	ScrollView& view = frame.Add<ScrollView>();
	WebPage& page = screen.Add<WebPage>("page", { -450, 300 }, 900, 0, &frame);
	int finished = 0, failed = 0;
};

TEST(WebPages, ShowAndFollowLinks)
{
	LocalServer server([](const LocalServer::Request& request) {
		if (request.path == "/news/today.html")
			return LocalServer::Answer("200 OK", kNotice);
		if (request.path == "/news/look.css")
			return LocalServer::Answer("200 OK",
				".link { margin: 0; padding: 20px 0; height: 40px; background: url(/bell.png) } .note { background: #28304c "
				"url(/bell.png) no-repeat 380px 4px; border: 2px solid #d6f54a; padding: 8px; margin: 12px 0 }");
		if (request.path == "/news/terms.html")
			return LocalServer::Answer("200 OK", "<p>Be kind.</p>");
		if (request.path == "/bell.png")
			return LocalServer::Answer("200 OK", Texture::StandIn()->ToPng());
		return LocalServer::Answer("404 Not Found", "");
	});

	// The test also runs without a display. Then the window is null and no screenshot is taken,
	// while the checks stay the same.
	const std::unique_ptr<Window> window =
		std::getenv("DISPLAY") != nullptr ? std::make_unique<Window>(WindowSettings{ .waitsForScreen = false }) : nullptr;
	Browser browser(window.get());
	// The names are bound by position, so they must follow the order of Browser's members, and a
	// member added there needs a name here.
	auto& [screen, frame, panel, view, page, finished, failed] = browser;
	const auto wait = [&](const auto& condition) { return browser.Wait(condition); };

	page.Load(server.Address() + "/news/today.html");
	ASSERT_TRUE(wait([&] { return finished == 1; }));
	// Taken as soon as the text is there. Under the style sheet the link's paragraph alone is 20 +
	// 40 + 20 = 80 high, so the page must grow clearly once its files are in.
	const float bare = page.Size().y;
	ASSERT_TRUE(wait([&] { return page.Size().y > bare + 70; })) << "its style sheet and picture follow";
	screen.Run(0.2f);
	if (window != nullptr)
		screen.Shoot("web");
	EXPECT_GT(page.Size().y, 500);
	EXPECT_FALSE(page.CanGoBack());

	// Taps 49 points from 290 down to -286, 30 to the right of the page's left edge. The step of
	// 12 must stay smaller than the height of the link, or the taps could pass over it. Once the
	// terms are shown, the remaining taps find no link there.
	for (int y = 290; y > -290; y -= 12) // the link is somewhere on the way
	{
		screen.input.Tap(screen.Pixel({ -420, y }));
		screen.Run(0.04f);
	}
	ASSERT_TRUE(wait([&] { return finished == 2; }));
	EXPECT_EQ(page.Address(), server.Address() + "/news/terms.html");
	EXPECT_LT(page.Size().y, 100);
	EXPECT_FALSE(view.CanMoveVertically());

	page.Load(server.Address() + "/gone.html");
	ASSERT_TRUE(wait([&] { return failed == 1; }));
	EXPECT_EQ(page.Address(), server.Address() + "/news/terms.html") << "the page that could be had stays";
	// One step back leads to the first page and leaves nothing behind it. Had the address that
	// failed entered the history, there would still be something to go back to.
	page.GoBack();
	ASSERT_TRUE(wait([&] { return finished == 3; }));
	EXPECT_FALSE(page.CanGoBack());
}

static std::string Repeat(std::string_view text, int count)
{
	std::string all;
	for (int i = 0; i < count; ++i)
		all += text;
	return all;
}

// The pages refer to each other in a ring, nest without closing their tags, or claim enormous
// sizes. Each must still finish and have some height, and all of them together must take less than
// a minute.
TEST(WebPages, NeitherEndNorFillNorFreezeTheGame)
{
	// The head of a picture with 16384 x 16384 points: a gigabyte.
	const std::string huge =
		std::string("\x89PNG\r\n\x1A\n\0\0\0\x0DIHDR\0\0\x40\0\0\0\x40\0\x08\x06\0\0\0", 29) + std::string(64, '\0');
	// The name is also the path under which the server offers the page. The two spans of
	// 20,000,000 would make 400,000,000,000,000 cells if they were taken at their word.
	const std::pair<const char*, std::string> pages[] = {
		{ "sheets", R"(<link rel="stylesheet" href="a.css"><style>@import url(b.css);</style>)" },
		{ "tables", Repeat("<table><tr><td>", 40) },
		{ "elements", Repeat("<div>", 20'000) },
		{ "boxes", Repeat("<div style='display: table'><b style='display: table-cell'>", 40) },
		{ "choices", Repeat("<div><select></div></select>", 20'000) },
		{ "fields", Repeat("<table><tr><td><textarea></table></textarea>", 40) },
		{ "rules", "<style>" + Repeat("@media all{", 50'000) + "</style>" },
		{ "hidden", Repeat("<div><!-- > --><p title='</div>'><svg><b></svg>", 20'000) },
		{ "wide", R"(<table><tr><td colspan="20000000" rowspan="20000000">)" },
		{ "picture", R"(<img src="huge.png">)" },
	};
	LocalServer server([&](const LocalServer::Request& request) {
		// The head is built with its length of 29 given, because it contains zero bytes, at the
		// first of which a plain string would end.
		if (request.path == "/huge.png")
			return LocalServer::Answer("200 OK", huge);
		// Each sheet imports the other, so a loader that follows imports without remembering them
		// would never be done.
		if (request.path == "/a.css" || request.path == "/b.css")
			return LocalServer::Answer("200 OK", request.path == "/a.css" ? "@import url(b.css);" : "@import url(a.css);");
		for (const auto& [name, html] : pages)
			if (request.path == std::string("/") + name)
				return LocalServer::Answer("200 OK", html + "<p>The end</p>");
		return LocalServer::Answer("404 Not Found", "");
	});
	std::string log;
	const LogSubscription lines = Log::Subscribe([&](const LogLine& line) { log += line.text; });
	Screen screen;
	WebPage& page = screen.Add<WebPage>("page", { 0, 0 }, 900, 0);
	int finished = 0;
	// Adds 1 for a page that arrived and 0 for one that failed, so a failure does not end the wait
	// below.
	page.onFinished.Add(page, [&](bool isThere) { finished += isThere; });
	const auto start = std::chrono::steady_clock::now();
	for (const auto& [name, html] : pages)
	{
		page.Load(server.Address() + "/" + name);
		// Read after Load but before the next step, so only an answer delivered while stepping
		// ends the loop.
		const int before = finished;
		while (finished == before)
			screen.world.Step(1.0f / 60);
		EXPECT_GT(page.Size().y, 20) << name;
		// Fifty rounds of 2 ms give sheets and pictures about a tenth of a second before the next
		// page replaces this one.
		for (int i = 0; i < 50; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(2))) // its files follow
			screen.world.Step(1.0f / 60);
	}
	// Waits for the log to say that the picture was refused. If that never comes, the loop gives
	// up after 60 s and the check below fails, so one check covers both the time and the message.
	while (log.find("huge.png is left out") == std::string::npos &&
		std::chrono::steady_clock::now() - start < std::chrono::seconds(60))
		screen.world.Step(1.0f / 60);
	EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(60));
}

/// 16 to 8 pixels, red and blue.
static const char* const kPhoto =
	"/9j/4AAQSkZJRgABAQAAAQABAAD/2wBDABALDA4MChAODQ4SERATGCgaGBYWGDEjJR0oOjM9PDkzODdASFxOQERXRTc4UG1RV19iZ2hnPk1xeXBkeFxlZ2P/2w"
	"BDARESEhgVGC8aGi9jQjhCY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2P/wAARCAAIABADASIAAhEBAxEB/8QAFQAB"
	"AQAAAAAAAAAAAAAAAAAAAAX/xAAUEAEAAAAAAAAAAAAAAAAAAAAA/8QAFAEBAAAAAAAAAAAAAAAAAAAABf/EABkRAAIDAQAAAAAAAAAAAAAAAABDBYHBBv/aAA"
	"wDAQACEQMRAD8Aio4FOdbWjM8u8P/Z";

TEST(WebPages, ComeFromOrdinaryServers)
{
	const std::string photo = FromBase64(kPhoto);
	// Taken literally, the style would cut the page to the height of the view and hide the rest.
	// The sixty lines are there to show that it does not.
	std::string html = "<style>html, body { height: 100%; overflow: hidden }</style><img src=photo.jpg style='display: block'>";
	for (int line = 0; line < 60; line++)
		html += "<p>One more line</p>";
	html += "<p id=end>The end</p>";
	std::atomic<int> pages = 0;
	LocalServer server([&](const LocalServer::Request& request) {
		// The answer has to change the page's address too. From /en the photo would resolve to
		// /photo.jpg, for which this server sends the page's text, while from /en/ it is
		// /en/photo.jpg.
		if (request.path == "/en")
			return LocalServer::Answer("301 Moved Permanently", "", "Location: /en/\r\n");
		if (request.path == "/en/photo.jpg")
			return LocalServer::Answer("200 OK", photo);
		// Counts what is neither the redirect nor the photo, and so reveals whether the page was
		// fetched a second time.
		pages++;
		return LocalServer::Answer("200 OK", html);
	});

	Browser browser;
	WebPage& page = browser.page;
	page.Load(server.Address() + "/en");
	ASSERT_TRUE(browser.Wait([&] { return browser.finished == 1; }));
	EXPECT_EQ(page.Address(), server.Address() + "/en/");
	const float bare = page.Size().y;
	EXPECT_GT(bare, 1500) << "A page that forbids scrolling scrolls here.";
	ASSERT_TRUE(browser.Wait([&] { return page.Size().y > bare; })) << "The photo lies beside the page.";

	// Only the part after # is new, so the view scrolls to the element with that id, close to the
	// bottom, and the server is not asked again.
	page.Load(page.Address() + "#end");
	browser.screen.Run(0.1f);
	EXPECT_GT(browser.view.DragAmount().y, 0.9f);
	EXPECT_EQ(pages, 1) << "The link leads to a place within the page.";

	// A picture may be a page by itself. The address must come without the #end here, or the file
	// name would be added to the fragment instead of the path.
	page.Load(page.Address() + "photo.jpg");
	ASSERT_TRUE(browser.Wait([&] { return browser.finished == 2; }));
	EXPECT_LT(page.Size().y, 100);

	const TexturePtr read = ReadJpeg(photo, "photo.jpg");
	ASSERT_EQ(read->Size(), Vec2(16, 8));
	// Both points lie well away from the border between red and blue at x = 8, where the
	// compression may blend the colours.
	EXPECT_GT(read->Pixel(2, 4).r, 0.9f);
	EXPECT_GT(read->Pixel(13, 4).b, 0.9f);
	EXPECT_EQ(CountJpegPixels(photo), 16u * 8);
	ExpectError("broken.jpg");
	EXPECT_EQ(ReadJpeg(photo.substr(0, 60), "broken.jpg")->Size(), Texture::StandIn()->Size());
}

TEST(WebPages, KnowFlexibleBoxes)
{
	LocalServer server([](const LocalServer::Request&) {
		return LocalServer::Answer("200 OK", "<div style='display: flex; padding: 200px 0'><p>One</p><p>Two</p></div>");
	});
	Browser browser;
	browser.page.Load(server.Address());
	ASSERT_TRUE(browser.Wait([&] { return browser.finished == 1; }));
	// The padding gives 200 + 200 = 400, so anything above that is the height of the paragraphs
	// inside the flexible box.
	EXPECT_GT(browser.page.Size().y, 400);
}

TEST(WebPages, ResolveTheirLinks)
{
	struct Case
	{
		const char* page;
		const char* link;
		const char* expected;
	};
	// A relative link replaces what follows the last slash of the page's path. Steps up stop at
	// the root, so three of them from /news/ still give /bell.png. A slash inside a query is no
	// part of the path: ?day=1/2 with ?day=3 gives /news/?day=3. A bare host gets a slash before
	// the link is added.
	const Case cases[] = {
		{ "https://a.b/news/today.html", "terms.html", "https://a.b/news/terms.html" },
		{ "https://a.b/news/today.html", "/bell.png", "https://a.b/bell.png" },
		{ "https://a.b/news/today.html", "../bell.png", "https://a.b/bell.png" },
		{ "https://a.b/news/today.html", "../../../bell.png", "https://a.b/bell.png" },
		{ "https://a.b/news/today.html", "//c.d/x", "https://c.d/x" },
		{ "https://a.b/news/today.html", "http://c.d/x", "http://c.d/x" },
		{ "https://a.b/news/today.html", "mailto:head@a.b", "mailto:head@a.b" },
		{ "https://a.b/news/?day=1/2", "?day=3", "https://a.b/news/?day=3" },
		{ "https://a.b", "x?to=http://c.d", "https://a.b/x?to=http://c.d" },
		{ "file:///home/me/index.html", "a/b.png", "file:///home/me/a/b.png" },
	};
	for (const Case& c : cases)
		EXPECT_EQ(PageLayout::Resolve(c.page, c.link), c.expected) << c.page << " " << c.link;
}
