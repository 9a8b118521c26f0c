/*
 * Drives the HTTP client against a small server on this machine, against local files and against a
 * name lookup that hangs. The tests turn the client themselves by calling Poll until a handle
 * stops running. Server functions run on the server's own thread, so the variables they share with
 * a test are changed between requests or are atomic. The later tests are about lifetimes: dropped,
 * detached and replaced handles, and a client destroyed from its own callback.
 */
#include "engine/core/Http.h"

#include "LocalServer.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <atomic>
#include <fstream>
#include <optional>
#include <semaphore>
#include <sstream>

#include <dlfcn.h>
#include <netdb.h>

/// A name server that does not answer, for hosts of that name alone, until the test lets it.
static std::counting_semaphore<> nameServer{ 0 };

// Takes the place of the C library's function for the whole test program because it has the same
// name. Hosts other than slow.test are passed on to the real one.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* hints, addrinfo** found)
{
	// Waits for a permit for at most 20 seconds: with one the host is unknown, without one the
	// lookup fails for the time being.
	if (host != nullptr && std::string_view(host) == "slow.test")
		return nameServer.try_acquire_for(std::chrono::seconds(20)) ? EAI_NONAME : EAI_AGAIN;
	// RTLD_NEXT finds the definition that comes after this one; calling getaddrinfo by its name
	// would end up here again. The static is set up once, even if several threads get here
	// together.
	static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
	return real(host, port, hints, found);
}

namespace
{

std::string Content(const std::filesystem::path& path)
{
	// A file that cannot be opened also gives an empty text, so an empty result alone does not
	// prove that the file exists.
	std::stringstream text;
	text << std::ifstream(path).rdbuf();
	return text.str();
}

HttpAnswer Await(Http& http, HttpRequest request)
{
	HttpAnswer answer;
	// The handle has to live through the loop, since a destroyed handle drops its request without
	// an answer. The answer is declared before it and so outlives the callback that writes to it.
	const HttpHandle handle = http.Send(std::move(request), [&](const HttpAnswer& received) { answer = received; });
	while (handle.IsRunning())
		http.Poll(0.1);
	return answer;
}

} // namespace

TEST(Http, Answers)
{
	// The path is compared with its query, so "/hello" alone would be a missing page.
	const LocalServer server([](const LocalServer::Request& request) -> std::string {
		if (request.path == "/hello?t=5")
			return LocalServer::Answer("200 OK", "hi");
		if (request.path == "/echo")
			return LocalServer::Answer("200 OK", request.method + " " + request.Header("Content-Type") + " " + request.body);
		if (request.path == "/away")
			return LocalServer::Answer("302 Found", "", "Location: /hello?t=5\r\n");
		if (request.path == "/trap")
			return LocalServer::Answer("302 Found", "", "Location: file:///etc/passwd\r\n");
		if (request.path == "/long")
			return LocalServer::Answer("200 OK", std::string(5000, 'x'));
		// An empty answer lacks "Connection: close", so the server keeps the connection open and
		// silent. The two timeout cases depend on that.
		if (request.path == "/never")
			return {};
		return LocalServer::Answer("404 Not Found", "nothing here");
	});
	struct Case
	{
		const char* name;
		HttpRequest request;
		eHttpResult result;
		int code;
		std::string body, error;
	};
	const auto to = [&](const char* path) { return HttpRequest{ .url = server.Address() + path }; };
	// The copy for silent is taken before slow gets its time limit, so each of the two has a
	// single limit that can end it.
	HttpRequest post = to("/echo"), slow = to("/never"), silent = slow, tooLong = to("/long"), sly = to("/echo");
	post.body = Http::FormBody({ { "name", "a b&c" }, { "id", "한" } });
	post.contentType = "application/x-www-form-urlencoded";
	slow.timeLimit = 0.05;
	silent.silence = 0.05;
	// One byte less than the body of 5000.
	tooLong.sizeLimit = 4999;
	// If the line break got through, the server would see a Content-Type of "z". The expected "GET
	// " ends in two spaces because both the type and the body are empty.
	sly.headers = { "X: y\r\nContent-Type: z" };
	// A code of 0 means that no status line arrived. The answer that is too long keeps its 200,
	// since the status came before the limit was hit, but its body is thrown away.
	const Case cases[] = {
		{ "a page", to("/hello?t=5"), eHttpResult::Success, 200, "hi", "" },
		{ "a form", post, eHttpResult::Success, 200, "POST application/x-www-form-urlencoded name=a%20b%26c&id=%ED%95%9C", "" },
		{ "a redirect", to("/away"), eHttpResult::Success, 200, "hi", "" },
		{ "a missing page", to("/none"), eHttpResult::ProtocolError, 404, "nothing here", "HTTP/1.1 404 Not Found" },
		{ "no answer in time", slow, eHttpResult::ConnectionError, 0, "", "Request timeout" },
		{ "not a single byte", silent, eHttpResult::ConnectionError, 0, "", "Request timeout" },
		{ "nobody listens", { .url = "http://127.0.0.1:1/" }, eHttpResult::ConnectionError, 0, "",
			"Cannot connect to destination host" },
		{ "no such host", { .url = "http://nowhere.invalid/" }, eHttpResult::ConnectionError, 0, "",
			"Cannot resolve destination host" },
		{ "no address", { .url = "" }, eHttpResult::ConnectionError, 0, "", "Malformed URL" },
		{ "longer than allowed", tooLong, eHttpResult::DataProcessingError, 200, "",
			"The answer is longer than the allowed 4999 bytes" },
		{ "headers cannot be smuggled in", sly, eHttpResult::Success, 200, "GET  ", "" },
	};
	// One client serves all cases, so a failed request must not disturb those after it.
	Http http;
	for (const Case& c : cases)
	{
		const HttpAnswer answer = Await(http, c.request);
		EXPECT_EQ(EnumText(answer.result), EnumText(c.result)) << c.name;
		EXPECT_EQ(answer.code, c.code) << c.name;
		EXPECT_EQ(answer.body, c.body) << c.name;
		EXPECT_EQ(answer.error, c.error) << c.name;
	}
	// Stands apart from the table because the wording of its error is left open; what matters is
	// that it fails and that no content of the file comes through.
	const HttpAnswer trapped = Await(http, to("/trap"));
	EXPECT_FALSE(trapped.IsSuccess()) << "a server must not send us to files of this machine";
	EXPECT_EQ(trapped.body, "");
	EXPECT_TRUE(http.IsIdle());
}

TEST(Http, FilesOnThisMachine)
{
	const TempFolder folder;
	std::ofstream(folder / "my file.json") << "{}";
	std::ofstream(folder / "empty").flush();
	Http http;
	const std::string root = "file://" + folder.Path().string() + "/";
	// The space in the name has to survive being turned into an address, and the query must not be
	// taken for a part of the file name.
	const HttpAnswer found = Await(http, { .url = Http::AddressOf(folder / "my file.json") + "?t=638712" });
	EXPECT_TRUE(found.IsSuccess()) << found.error;
	EXPECT_EQ(found.code, 200);
	EXPECT_EQ(found.body, "{}");
	EXPECT_TRUE(Await(http, { .url = root + "empty" }).IsSuccess());
	const HttpAnswer missing = Await(http, { .url = root + "none" });
	EXPECT_EQ(missing.result, eHttpResult::ProtocolError);
	EXPECT_EQ(missing.code, 404) << "like a web server";
}

TEST(Http, BrokenDownloadGoesOnWhereItStopped)
{
	const std::string whole(300000, 'a'), changed(200000, 'b');
	std::string served = whole, tag = "\"one\"";
	// The number of bytes withheld from the end of the next answer. With 100000 of 300000
	// withheld, 200000 bytes of the body arrive.
	size_t breakAfter = 100000;
	std::vector<std::string> ranges;
	const LocalServer server([&](const LocalServer::Request& request) {
		ranges.push_back(request.Header("Range"));
		// A range is honoured only if the client's If-Range still names the current tag. Otherwise
		// the whole content is sent from the start with a 200.
		const bool resumes = !request.Header("Range").empty() && request.Header("If-Range") == tag;
		// In "bytes=200000-" the number starts after six characters, and stoul stops at the dash.
		const size_t from = resumes ? std::stoul(request.Header("Range").substr(6)) : 0;
		const std::string size = std::to_string(served.size());
		// Content-Length is worked out before the cut, so the client can tell that bytes are
		// missing.
		std::string answer = LocalServer::Answer(resumes ? "206 Partial Content" : "200 OK", served.substr(from),
			"ETag: " + tag + "\r\n" +
				(resumes ? "Content-Range: bytes " + std::to_string(from) + "-" + std::to_string(served.size() - 1) + "/" + size +
							"\r\n"
						 : ""));
		// The exchange puts breakAfter back to 0, so a break hits one answer and the next try gets
		// through.
		return answer.substr(0, answer.size() - std::exchange(breakAfter, 0));
	});
	const TempFolder folder;
	// The cache folder does not exist yet; the download has to make it.
	const HttpRequest request{ .url = server.Address() + "/bundle", .file = folder / "cache/bundle" };
	Http http;

	EXPECT_EQ(Await(http, request).result, eHttpResult::ConnectionError);
	EXPECT_FALSE(std::filesystem::exists(request.file)) << "half a file does not get the name";
	float progress = 0;
	uint64_t total = 0;
	{
		// Await would drop the handle, and it is still needed after the end for its progress and
		// total.
		const HttpHandle handle =
			http.Send(request, [](const HttpAnswer& answer) { EXPECT_TRUE(answer.IsSuccess()) << answer.error; });
		while (handle.IsRunning())
			http.Poll(0.1);
		progress = handle.Progress();
		total = handle.Total();
	}
	// The first try asks for no range and the second goes on after the 200000 bytes it has. The
	// total below still counts the whole file, not just the 100000 bytes of the second answer.
	EXPECT_EQ(ranges, (std::vector<std::string>{ "", "bytes=200000-" }));
	EXPECT_EQ(progress, 1);
	EXPECT_EQ(total, whole.size());
	EXPECT_EQ(Content(request.file), whole);

	// The server gets a new version between two tries: the old part must not be mixed into it.
	breakAfter = 100000;
	EXPECT_FALSE(Await(http, request).IsSuccess());
	EXPECT_EQ(Content(request.file), whole) << "the old file stays until the new one is whole";
	// The part on disk belongs to tag "one", so the server refuses the range and sends all of the
	// new content. Length and letters both differ, so a mixture of the two could not pass.
	served = changed;
	tag = "\"two\"";
	EXPECT_TRUE(Await(http, request).IsSuccess());
	EXPECT_EQ(Content(request.file), changed);

	// And one that is empty.
	breakAfter = 100000;
	EXPECT_FALSE(Await(http, request).IsSuccess());
	// Nothing is left to send, yet the 100000 bytes kept from the broken try must not survive in
	// the result.
	served.clear();
	tag = "\"three\"";
	EXPECT_TRUE(Await(http, request).IsSuccess());
	EXPECT_EQ(Content(request.file), "");
	EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder / "cache"), {}), 1) << "nothing else is left";
}

TEST(Http, DownloadStartedAgainHalfWay)
{
	std::string whole;
	// Each number is the offset at which it stands, so a piece that is lost, doubled or put in the
	// wrong place changes the content.
	while (whole.size() < 3'000'000)
		whole += std::to_string(whole.size()) + " ";
	std::atomic<size_t> stop = 0; // the server holds back what follows, so no download ends before its time
	const LocalServer server([&](const LocalServer::Request& request) {
		const std::string range = request.Header("Range");
		// A resumed download starts at most where the previous stop was, and the stops only grow.
		// So from does not pass stop, and the subtraction below cannot wrap around.
		const size_t from = range.empty() ? 0 : std::stoul(range.substr(6));
		const std::string place = "Content-Range: bytes " + std::to_string(from) + "-/*\r\n";
		// Content-Length promises everything up to the end while the body stops at stop. Until the
		// last round "Connection: close" is left out, which makes LocalServer hold the connection
		// open and the download stay unfinished.
		return std::string(range.empty() ? "HTTP/1.1 200 OK" : "HTTP/1.1 206 Partial Content") +
			"\r\nContent-Length: " + std::to_string(whole.size() - from) + "\r\nETag: \"x\"\r\n" + place +
			(stop == whole.size() ? "Connection: close\r\n\r\n" : "\r\n") + whole.substr(from, stop - from);
	});
	const TempFolder folder;
	const HttpRequest request{ .url = server.Address() + "/bundle", .file = folder / "bundle" };
	Http http;
	HttpHandle handle;
	int calls = 0;
	// Adds one for a success and nothing for a failure. The replaced requests must not call it at
	// all, hence one call in the end.
	const auto count = [&](const HttpAnswer& answer) { calls += answer.IsSuccess(); };
	for (const size_t next : std::initializer_list<size_t>{ 1000, 500'000, 1'000'000, whole.size() })
	{
		stop = next;
		handle = http.Send(request, count); // the old request ends only after the new one was made
		// stop is an offset in the whole file, so Received has to include the part taken over from
		// the request before.
		while (handle.IsRunning() && handle.Received() < stop)
			http.Poll(0.1);
	}
	// The last byte may have arrived before the request has ended, so wait for the end as well.
	while (handle.IsRunning())
		http.Poll(0.1);
	EXPECT_EQ(calls, 1);
	// Compared outside the macro, so a failure does not print megabytes of text.
	EXPECT_TRUE(Content(request.file) == whole);
}

TEST(Http, ALongFrameIsNotTheServersSilence)
{
	const LocalServer server([](const LocalServer::Request&) { return std::string(); });
	Http http;
	HttpRequest request{ .url = server.Address() + "/" };
	request.silence = 0.3;
	const HttpHandle handle = http.Send(request, [](const HttpAnswer&) {});
	// Longer than the 0.3 seconds of allowed silence, but spent without polling. The client must
	// not blame the server for time in which it did not listen itself.
	std::this_thread::sleep_for(std::chrono::milliseconds(350)); // any longer time does as well
	http.Poll();
	EXPECT_TRUE(handle.IsRunning());
}

TEST(Http, NobodyWaitsForANameServer)
{
	const auto start = std::chrono::steady_clock::now();
	{
		Http http;
		// Three ways to leave a stuck lookup: cancelling it, running out of time, and dropping the
		// handle and the client at the end of the block.
		HttpHandle cancelled = http.Get("http://slow.test/", [](const HttpAnswer&) {});
		const HttpHandle impatient = http.Get(
			"http://slow.test/", [](const HttpAnswer&) {}, 0.1);
		const HttpHandle left = http.Get("http://slow.test/", [](const HttpAnswer&) {});
		http.Poll();
		cancelled.Cancel();
		while (impatient.IsRunning())
			http.Poll(0.01);
	}
	// The lookup would hold on for 20 seconds, so staying under 15 shows that nobody waited for
	// it.
	EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(15));
	// One permit for each request, so that no lookup sits out its 20 seconds.
	nameServer.release(3);
}

TEST(Http, DestroyedHandleNeverCallsBack)
{
	const LocalServer server([](const LocalServer::Request&) { return LocalServer::Answer("200 OK", "x"); });
	Http http;
	int calls = 0;
	const auto count = [&](const HttpAnswer&) { calls++; };
	{
		const HttpHandle dropped = http.Get(server.Address() + "/", count);
		http.Poll();
	}
	// Detach lets the request go on without its handle, which would otherwise end it at the end of
	// this statement.
	http.Get(server.Address() + "/", count).Detach();
	// Declared outside the callback, which assigns to both: the handle of the new request must
	// outlive the call that made it.
	HttpHandle chained, self;
	self = http.Get(server.Address() + "/", [&](const HttpAnswer&) {
		calls += 10;
		self.Cancel(); // ends the request that is just calling
		chained = http.Get(server.Address() + "/", [&](const HttpAnswer&) { calls += 100; });
	});
	while (!http.IsIdle())
		http.Poll(0.1);
	// 1 from the detached request, 10 from the one that cancels itself and 100 from the chained
	// one. A call from the dropped request would make it 112.
	EXPECT_EQ(calls, 111);
}

TEST(Http, MayBeDestroyedByACallback)
{
	const TempFolder folder;
	std::ofstream(folder / "file") << "x";
	// An optional lets the callback destroy the client while its Poll is still on the stack.
	auto http = std::make_optional<Http>();
	int calls = 0;
	std::vector<HttpHandle> handles;
	for (int i = 0; i < 3; i++)
		handles.push_back(http->Get("file://" + (folder / "file").string(), [&](const HttpAnswer&) {
			calls++;
			http.reset();
		}));
	while (http)
		http->Poll();
	EXPECT_EQ(calls, 1) << "the others ended in the same moment, and end quietly";
	// The handles outlive the client here and must still be able to answer.
	for (const HttpHandle& handle : handles)
		EXPECT_FALSE(handle.IsRunning());
}
