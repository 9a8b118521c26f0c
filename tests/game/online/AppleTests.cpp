// The Apple client against a local server that plays both Apple and the game's OAuth server.
#include "game/core/apple/AppleAuth.h"

#include "WebServer.h"

#include "engine/core/Codecs.h"
#include "engine/core/Text.h"
#include "engine/device/Input.h"
#include "game/core/DeepLinks.h"
#include "game/core/Host.h"
#include "tests/support/Errors.h"
#include "tests/support/TempFolder.h"
#include "tests/support/net/TestCertificate.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <openssl/pem.h>

#include <chrono>
#include <thread>

namespace
{
// Takes the place of the platform's browser: it remembers the address it was told to open, and
// shows nothing.
struct Browser : Host
{
	using Host::Host;
	std::string page;
	// The comma operator stores the address first and then gives true, so the caller is told that
	// a browser has opened.
	bool Browse(const std::string& address) override { return page = address, true; }
};

// A test drives one sign-in by hand: OpenBrowser starts it and gives its state, ComeBack leaves
// the link that a real browser would send, and Outcome waits for what the callback has noted. The
// server's canned answers and the clock decide the rest.
struct AppleSignIn : testing::Test
{
	const std::shared_ptr<ManualClock> clock = std::make_shared<ManualClock>(DateTime(2026, 3, 6));
	WebServer server;
	TempFolder folder;
	Settings store;
	AppleAuthSettings settings{
		.ClientId = "test.client", .TeamId = "TEAM", .PrivateKeyId = "KEY", .PrivateKey = TestCertificate::Make().key
	};
	World world;
	// The world owns this object once the constructor has put it there. The raw pointer stays for
	// reading the page, and must not be deleted.
	Browser* browser = new Browser(world, {}, clock);
	// Optional, so that a test can build it anew on the same store, as a restart of the game
	// would. Being declared after the world, the store and the settings, it is destroyed before
	// them.
	std::optional<AppleAuth> apple;
	std::optional<std::string> outcome; // the user's id and name, or the error

	AppleSignIn()
	{
		world.Put<Host>(std::unique_ptr<Host>(browser));
		world.Get<DeepLinks>().Watch(folder.Path());
		// One server plays both roles, so its address, less the last character, goes into both
		// settings. This has to happen before the client is built from them.
		settings.OAuthServer = settings.AppleServer = server.Address().substr(0, server.Address().size() - 1);
		server.Put("api/oauth/init", "{}");
		server.Put("auth/revoke", "");
		PutTokens("first");
		apple.emplace(world, store, settings);
	}
	// The access token names the answer it came in, and the refresh token is made from it: "first"
	// brings "again-first". A test can thus tell which answer a token was taken from.
	void PutTokens(const std::string& access)
	{
		// The claims stand in the middle one of three parts divided by dots. Their `sub` is the id
		// that the tests expect in the outcome.
		const std::string id = "e30." + Base64Url(R"({"sub": "001.ann", "email_verified": "true"})") + ".c2ln";
		server.Put("auth/token",
			nlohmann::json{
				{ "access_token", access }, { "expires_in", 3600 }, { "id_token", id }, { "refresh_token", "again-" + access } }
				.dump());
	}
	/// Stepped time stands still. The limit is only reached by a test that fails.
	void WaitFor(const std::function<bool()>& happened)
	{
		// Steps of zero seconds let tasks and sockets get on without using up any of the game's
		// own time limits. The yield gives the server's side a chance to run.
		for (const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(30); !happened();
			 std::this_thread::yield())
		{
			// A fatal assertion leaves only this function, not the test. Callers therefore go on
			// after a failed wait and must cope with a condition that never came true.
			ASSERT_LT(std::chrono::steady_clock::now(), limit);
			world.Step(0);
		}
	}
	void Pass(float seconds)
	{
		// Counts in frames of a tenth of a second: Pass(0.5f) steps five of them, and Pass(1) ten.
		for (int frame = 0; frame < seconds * 10; frame++)
			world.Step(0.1f);
	}
	AppleAuth::UserCallback Note()
	{
		// An outcome left from an earlier sign-in would end the next wait at once.
		outcome.reset();
		return [this](const Apple::UserInfo* user, const std::string& error) {
			// A null user means failure, and then the error is kept. The space is there even
			// without a name, hence the "001.ann " in several tests.
			outcome = user ? user->Id + " " + user->Name : error;
		};
	}
	/// Gives the state of the authorization.
	std::string OpenBrowser()
	{
		// The page of an earlier sign-in would satisfy the wait below before the new one has
		// opened.
		browser->page.clear();
		// A saved sign-in can succeed without any browser, so it has to go first.
		apple->SignOut();
		apple->SignIn(Note(), false);
		// A sign-in that fails early opens no page but does set the outcome. The page is then
		// empty, and so is the state that is returned.
		WaitFor([this] { return !browser->page.empty() || outcome; });
		return ParseQueryString(browser->page)["state"];
	}
	void ComeBack(const std::string& query)
	{
		// The link goes into the folder that DeepLinks was told to watch. The frames after it give
		// the game time to find the link and act on it.
		DeepLinks::Leave(Files(folder.Path()), "dravix:///oauth2/apple?" + query);
		Pass(0.3f);
	}
	std::string Outcome()
	{
		WaitFor([this] { return outcome.has_value(); });
		// After a wait that failed there is no value, and the empty text makes the caller's
		// comparison fail instead of reading an empty optional.
		return outcome.value_or("");
	}
	// A posted form is written like the query of an address, so a question mark in front lets the
	// same parser read it.
	std::map<std::string, std::string> Posted(const std::string& path) { return ParseQueryString("?" + server.Posted(path)); }
};

// Base64 may contain plus, slash and equals signs, which a query could misread, so the text is
// escaped on top.
std::string Code(const std::string& json) { return "&code=" + Http::Escape(Base64(json)); }

// The token carries its signature as two bare numbers, while OpenSSL's verification expects them
// in DER form. The function rebuilds that form and checks it over everything before the last dot.
bool IsSignedBy(const std::string& pemKey, std::string_view token)
{
	const std::string_view text = token.substr(0, token.rfind('.'));
	// Skips the dot itself. The signature has to decode to 64 bytes, since the first 32 are read
	// as r and the next 32 as s.
	const std::string raw = FromBase64Url(token.substr(text.size() + 1));
	const auto* bytes = reinterpret_cast<const unsigned char*>(raw.data());
	const std::unique_ptr<ECDSA_SIG, decltype(&ECDSA_SIG_free)> pair(ECDSA_SIG_new(), ECDSA_SIG_free);
	// On success the pair takes over both numbers and frees them with itself, so they have no
	// owner of their own here.
	ECDSA_SIG_set0(pair.get(), BN_bin2bn(bytes, 32, nullptr), BN_bin2bn(bytes + 32, 32, nullptr));
	// Two 32-byte numbers need at most 72 bytes in DER: 33 each with a leading zero, 2 of header
	// each, and 2 around both. Encoding moves `end` forward, so `der` still marks the start.
	unsigned char der[80], *end = der;
	const int size = i2d_ECDSA_SIG(pair.get(), &end);
	// With -1 the length is found by the closing zero. The BIO reads the text in place, so the key
	// must outlive it.
	const std::unique_ptr<BIO, decltype(&BIO_free)> pem(BIO_new_mem_buf(pemKey.data(), -1), BIO_free);
	const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
		PEM_read_bio_PrivateKey(pem.get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
	const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> check(EVP_MD_CTX_new(), EVP_MD_CTX_free);
	// Only 1 means success, as OpenSSL reports failures with zero or a negative number. A private
	// key also holds its public half, which is what verifies.
	return EVP_DigestVerifyInit(check.get(), nullptr, EVP_sha256(), nullptr, key.get()) == 1 &&
		EVP_DigestVerify(check.get(), der, size, reinterpret_cast<const unsigned char*>(text.data()), text.size()) == 1;
}
} // namespace

TEST_F(AppleSignIn, ExchangesTheCodeAndKeepsTheTokensEncrypted)
{
	const std::string state = OpenBrowser();
	EXPECT_EQ(Posted("api/oauth/init")["state"], state);
	EXPECT_EQ(ParseQueryString(browser->page)["scope"], "name email");
	// Of these three links only the middle one may count. The first has a state that was not given
	// out, and the third repeats one that is already used up; a single token request proves that
	// neither was exchanged.
	ComeBack("state=forged" + Code(R"({"code": "evil"})"));
	ComeBack("state=" + state + Code(R"({"code": "c0de", "user": {"name": {"firstName": "Ann", "lastName": "Lee"}}})"));
	ComeBack("state=" + state + Code(R"({"code": "twice"})"));
	EXPECT_EQ(Outcome(), "001.ann Ann Lee");
	EXPECT_EQ(server.Requests("auth/token"), 1);
	EXPECT_FALSE(store.Has("oauth.temp"));

	std::map<std::string, std::string> form = Posted("auth/token");
	EXPECT_EQ(form["code"], "c0de");
	const std::string secret = form["client_secret"];
	EXPECT_TRUE(IsSignedBy(settings.PrivateKey, secret));
	// The claims are the middle part of the token, between its two dots.
	const auto claims = nlohmann::json::parse(FromBase64Url(Split(secret, '.').at(1)));
	EXPECT_EQ(claims.at("exp").get<int64_t>() - clock->UtcNow().ToUnixSeconds(), 15773400);
	EXPECT_EQ(claims.at("sub"), "test.client");

	// The text is decoded before the search, because Base64 would hide the refresh token even if
	// it were kept in plain form.
	EXPECT_EQ(FromBase64(store.GetText(Md5("SavedAuth:test.client"))).find("again-first"), std::string::npos);
	EXPECT_EQ(Apple::SavedAuthStore(store, settings, Device().uniqueId).GetInstance(), apple->SavedAuth());
	EXPECT_FALSE(Apple::SavedAuthStore(store, settings, "another device").GetInstance());

	// An older version had another id, and has left what it kept with that.
	const auto saved = apple->SavedAuth();
	Apple::SavedAuthStore(store, settings, "old id").Save(*saved);
	store.SetText("Device_OldID", "old id");
	// A new client has to find the entry by the old id. The last check then opens it with the
	// present id, which shows that it was saved again for this device.
	apple.emplace(world, store, settings);
	EXPECT_EQ(apple->SavedAuth(), saved);
	EXPECT_EQ(Apple::SavedAuthStore(store, settings, Device().uniqueId).GetInstance(), saved);
}

TEST_F(AppleSignIn, ASavedSignInIsRefreshedWhenItHasExpiredAndCanBeRevoked)
{
	ComeBack("state=" + OpenBrowser() + Code(R"({"code": "c0de"})"));
	EXPECT_EQ(Outcome(), "001.ann ");
	PutTokens("second");
	// The new client has nothing but the store to take the sign-in from, and the server now
	// answers with other tokens.
	apple.emplace(world, store, settings);
	// The token lasts 3600 seconds. After 3590 it is still used; one second later, with 9 left, it
	// is already replaced, so the refresh comes a little before the end.
	for (const auto& [seconds, token] : { std::pair{ 3590, "first" }, std::pair{ 1, "second" } })
	{
		clock->Advance(seconds);
		apple->SignIn(Note(), false);
		EXPECT_EQ(Outcome(), "001.ann ");
		EXPECT_EQ(apple->SavedAuth()->TokenResponse.AccessToken, token);
	}
	// The second answer offered "again-second", but a refresh keeps the refresh token of the
	// original sign-in.
	EXPECT_EQ(apple->SavedAuth()->TokenResponse.RefreshToken, "again-first");

	apple->SignOut(true);
	// The revocation is sent in the background, so it is awaited before the store is examined
	// through a fresh client.
	WaitFor([this] { return Posted("auth/revoke")["token"] == "second"; });
	EXPECT_FALSE(AppleAuth(world, store, settings).SavedAuth());
	EXPECT_THROW(apple->RefreshAccessToken({}), std::logic_error);
}

TEST_F(AppleSignIn, EveryFailureReachesTheCaller)
{
	const std::string good = Code(R"({"code": "c0de"})");
	const struct
	{
		// `tokens` is the server's answer to the exchange. It is empty for the first three cases,
		// whose fault already lies in the link.
		std::string query, tokens, error;
	} cases[] = {
		{ "&error=access_denied", "", "access_denied" },
		{ Code("{}"), "", "Code expected." },
		{ "&code=!", "", "Code expected." },
		{ good, R"({"error": "invalid_grant"})", "invalid_grant" },
		{ good, R"({"id_token": "none"})", "The answer cannot be read." },
		{ good, "<html>", "The answer cannot be read." },
	};
	for (const auto& each : cases)
	{
		server.Put("auth/token", each.tokens);
		// Every case signs out and gets a state of its own, so nothing carries over from the one
		// before.
		ComeBack("state=" + OpenBrowser() + each.query);
		EXPECT_EQ(Outcome(), each.error);
		EXPECT_FALSE(apple->SavedAuth());
	}
	// Nobody is expected to listen on port 1. The sign-in fails before a page opens, which is why
	// OpenBrowser also stops waiting on an outcome.
	settings.OAuthServer = "http://127.0.0.1:1";
	apple.emplace(world, store, settings);
	OpenBrowser();
	EXPECT_EQ(Outcome(), "Cannot connect to destination host: 127.0.0.1.");
}

TEST_F(AppleSignIn, ComingBackWithoutALinkCancelsUnlessItIsAtOnce)
{
	OpenBrowser();
	// Both rounds belong to the same sign-in, and their order matters. The first loss of focus
	// follows the opening of the browser directly and must not cancel; the second comes later and
	// must.
	for (const bool isAtOnce : { true, false })
	{
		world.Get<Input>().SetFocus(false);
		Pass(1);
		world.Get<Input>().SetFocus(true);
		Pass(0.5f);
		// Half a second after the return it is still too early to tell, as a link may yet arrive.
		// The cancellation is due within the two seconds that follow.
		EXPECT_FALSE(outcome);
		Pass(2);
		EXPECT_EQ(outcome.has_value(), !isAtOnce);
	}
	EXPECT_EQ(outcome, "User cancelled.");
}

TEST_F(AppleSignIn, IsResumedByTheLinkThatStartsTheGame)
{
	// The link lies in the folder before watching starts anew, as it does when the link itself
	// launches the game. It is also written with one slash here, where ComeBack writes three.
	DeepLinks::Leave(Files(folder.Path()), "dravix:/oauth2/apple?state=" + OpenBrowser() + Code(R"({"code": "c0de"})"));
	world.Get<DeepLinks>().Watch(folder.Path());
	// The client that opened the browser is replaced, so the state it waited for has to be known
	// from outside that object.
	apple.emplace(world, store, settings).TryResume(Note(), {});
	EXPECT_EQ(Outcome(), "001.ann ");
}

TEST(AppleSettings, AKeyThatOthersCanReadIsNotUsed)
{
	using std::filesystem::perms;
	const TempFolder folder;
	const std::filesystem::path file = folder.Path() / "apple.json";
	Files(folder.Path()).Write("apple.json", R"({"ClientId": "a", "PrivateKey": "b", "OAuthServer": "https://c.example"})");
	// The same file is loaded twice, and only its permissions differ: readable by the owner alone
	// it is taken, readable by others it is refused.
	std::filesystem::permissions(file, perms::owner_read);
	EXPECT_EQ(AppleAuthSettings::Load(file).value().ClientId, "a");
	std::filesystem::permissions(file, perms::owner_read | perms::others_read);
	ExpectError("only its owner may read it");
	EXPECT_FALSE(AppleAuthSettings::Load(file));
}

TEST(AppleSettings, TokensNeverLeaveTheMachineInTheClear)
{
	const TempFolder folder;
	const std::filesystem::path file = folder.Path() / "apple.json";
	// Tells whether Load accepts settings in which one server address is replaced, or added where
	// the basic settings have none.
	const auto isTaken = [&](const char* name, const char* server) {
		nlohmann::json json{ { "ClientId", "a" }, { "PrivateKey", "b" }, { "OAuthServer", "https://c.example" } };
		json[name] = server;
		Files(folder.Path()).Write("apple.json", json.dump());
		// Set anew after each writing, because Load also refuses a file that others can read, and
		// that would hide what is tested here.
		std::filesystem::permissions(file, std::filesystem::perms::owner_read);
		return AppleAuthSettings::Load(file).has_value();
	};
	// Plain http is accepted as long as the address stays on this machine.
	EXPECT_TRUE(isTaken("OAuthServer", "http://127.0.0.1:8080"));
	ExpectError("without https");
	// What stands before the @ is a user name and password, so the host is c.example and not
	// 127.0.0.1. A check that compared only the beginning would be fooled.
	EXPECT_FALSE(isTaken("OAuthServer", "http://127.0.0.1:80@c.example"));
	ExpectError("without https");
	EXPECT_FALSE(isTaken("AppleServer", "http://c.example"));
}
