/*
 * Signs a player in through Apple's page and keeps the tokens. Authorize stores a random state,
 * Register announces it to the game's server and opens the browser, and OnDeepLinkActivated takes
 * the code from the returning link to PerformCodeExchange, which saves the result. With a saved
 * sign-in, the entries go straight to Succeed or first through Refresh. A filled _state marks a
 * pending authorization, and _step holds the request that the callbacks wait for. Succeed and Fail
 * take the callbacks out before they call them.
 */
#include "game/core/apple/AppleAuth.h"

#include "engine/core/Codecs.h"
#include "engine/core/JsonLimits.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "engine/device/Input.h"
#include "game/base/DeviceId.h"
#include "game/core/DeepLinks.h"
#include "game/core/Host.h"

#include <nlohmann/json.hpp>

#include <charconv>

using Json = nlohmann::json;

static constexpr const char* TempKey = "oauth.temp"; // the pending authorization, in case the game is ended meanwhile
static constexpr double kRequestSeconds = 30;
static constexpr const char* kUnreadable = "The answer cannot be read."; // a parser's own text may quote a token

// Sixteen bytes give 32 hex digits, which need no escaping in an address and cannot clash with the
// '|' in the stored text.
static std::string RandomId() { return Hex(SecretBytes(16)); }

/// Null for anything but an object.
static Json ObjectOf(std::string_view text)
{
	// The limits are checked before the parser sees the text. Told not to throw, it marks broken
	// text as discarded, which is no object either and so becomes null.
	Json json = JsonOverLimit(text).empty() ? Json::parse(text, nullptr, false) : Json();
	return json.is_object() ? json : Json();
}

static std::string TextAt(const Json& json, const char* pointer)
{
	const Json::json_pointer path(pointer);
	return json.contains(path) && json.at(path).is_string() ? json.at(path).get<std::string>() : "";
}

static std::string Unescape(std::string_view text)
{
	std::string plain;
	for (size_t i = 0; i < text.size(); i++)
	{
		unsigned byte = 0;
		const char* digits = text.data() + i + 1;
		// Both digits must be there and be hexadecimal: "%41" becomes "A", while "%4G" and a "%4"
		// at the end stay as they are.
		const bool isEscape =
			text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
		plain += isEscape ? static_cast<char>(byte) : text[i];
		i += isEscape ? 2 : 0;
	}
	return plain;
}

std::map<std::string, std::string> ParseQueryString(std::string_view url)
{
	std::map<std::string, std::string> values;
	// Each round starts on a separator; at the last pair `end` is npos, which takes the rest and
	// then ends the loop. From "?state=ab&code=" comes state "ab" and no code, since empty values
	// are left out. Of a repeated name the first value stays.
	for (size_t start = url.find_first_of("?#"); start < url.size();)
	{
		const size_t end = url.find_first_of("&#", start + 1);
		const std::string_view pair = url.substr(start + 1, end - start - 1);
		if (const size_t sign = pair.find('='); sign != std::string_view::npos && sign + 1 < pair.size())
			values.emplace(pair.substr(0, sign), Unescape(pair.substr(sign + 1)));
		start = end;
	}
	return values;
}

/// Empty on success.
static std::string GetError(const HttpAnswer& answer, std::string_view url)
{
	// A successful status can still carry an error in its JSON. A body that is no object counts as
	// no error.
	if (answer.IsSuccess())
		return TextAt(ObjectOf(answer.body), "/error");
	std::string error = answer.error;
	if (error == "Cannot resolve destination host" || error == "Cannot connect to destination host")
	{
		// Cuts the address down to its host, without scheme, port and path.
		url.remove_prefix(std::min(url.find("//") + 2, url.size()));
		error.append(": ").append(url.substr(0, url.find_first_of(":/")));
	}
	else if (!answer.body.empty())
		error += ": " + answer.body;
	return error.ends_with('.') ? error : error + ".";
}

// The members are built in the order of their declaration: _settings takes over the parameter
// first, so the store after it must read _settings, and _savedAuth needs that store.
AppleAuth::AppleAuth(World& world, Settings& store, AppleAuthSettings settings)
	: _world(world), _store(store), _settings(std::move(settings)),
	  _savedStore(store, _settings, world.Get<Host>().GetDevice().uniqueId), _savedAuth(_savedStore.GetInstance())
{
	// Sealed with the device's id of an older version.
	if (const std::string oldId = OldDeviceId(store); !_savedAuth && !oldId.empty())
		if ((_savedAuth = Apple::SavedAuthStore(store, _settings, oldId).GetInstance()))
			_savedStore.Save(*_savedAuth);
	// The handler stays with DeepLinks, so it tests its Ref before each use.
	world.Get<DeepLinks>().onLink = [self = Ref<AppleAuth>(this)](const std::string& link) {
		if (self)
			self->OnDeepLinkActivated(link);
	};
}

DateTime AppleAuth::UtcNow() const { return _world.Get<Host>().GetClock().UtcNow(); }

// Requests -----------------------------------------------------------------------------------------------------------

TaskOf<std::string> AppleAuth::Post(std::string url, Form form)
{
	// The callback writes into this local. It is declared before the handle and so outlives it, as
	// locals are destroyed in reverse order.
	std::optional<HttpAnswer> answer;
	const HttpHandle running = _http.Post(
		url, Http::FormBody(form), "application/x-www-form-urlencoded", [&answer](const HttpAnswer& came) { answer = came; },
		kRequestSeconds);
	while (!answer)
	{
		co_await NextFrame();
		_http.Poll();
	}
	// The type matters: callers pass on the text of a runtime_error, but replace that of other
	// exceptions by kUnreadable.
	if (const std::string error = GetError(*answer, url); !error.empty())
		throw std::runtime_error(error);
	co_return std::move(answer->body);
}

TaskOf<std::string> AppleAuth::PostToApple(std::string path, Form form)
{
	// The client secret is made for each request from the current time.
	form.insert(form.begin(),
		{ { "client_id", _settings.ClientId }, { "client_secret", AppleJWT::CreateClientSecret(_settings, UtcNow()) } });
	std::string url = _settings.AppleServer + path;
	co_return co_await Post(std::move(url), std::move(form));
}

// Entries ------------------------------------------------------------------------------------------------------------

void AppleAuth::Begin(UserCallback onUser, TokenCallback onTokens)
{
	// The callbacks of an earlier request are dropped here without a call.
	Cancel();
	_callbackU = std::move(onUser);
	_callbackT = std::move(onTokens);
	// Tokens belong to the client id that asked for them. After a change of id the saved sign-in
	// goes, and the entry continues with Authorize.
	if (_savedAuth && _savedAuth->ClientId != _settings.ClientId)
		SignOut(false);
}

void AppleAuth::SignIn(Done done)
{
	const auto answer = [done = std::move(done)](const Apple::UserInfo* user, const std::string& error) {
		done(user ? SignInAnswer{ true, {}, user->Id, user->Name } : SignInAnswer{ false, error, {}, {} });
	};
	SignIn(answer, false);
}

void AppleAuth::SignIn(UserCallback callback, bool caching, const std::string& nonce)
{
	Begin(std::move(callback), {});
	if (!nonce.empty() || !_savedAuth)
		return Authorize(nonce);
	// The callback then runs before SignIn returns, so the caller must be ready for it.
	if (caching || !_savedAuth->TokenResponse.Expired(UtcNow()))
		return Succeed();
	// A failed refresh, whatever its cause, is not reported here: the saved sign-in goes and the
	// browser opens. GetTokenResponse passes the error on instead and keeps the sign-in.
	_step.Start(Refresh([this](const Apple::TokenResponse* tokens, const std::string&) {
		if (tokens)
			return Succeed();
		SignOut(false);
		Authorize({});
	}));
}

void AppleAuth::GetTokenResponse(TokenCallback callback, const std::string& nonce)
{
	Begin({}, std::move(callback));
	if (!nonce.empty() || !_savedAuth)
		return Authorize(nonce);
	if (!_savedAuth->TokenResponse.Expired(UtcNow()))
		return Succeed();
	_step.Start(
		Refresh([this](const Apple::TokenResponse* tokens, const std::string& error) { tokens ? Succeed() : Fail(error); }));
}

template <class Record>
static auto CallbackOf(Answer<Record> answer)
{
	// Turns the pair of record and error into one answer, so that an error is thrown where the
	// answer is awaited.
	return [answer](const Record* record, const std::string& error) {
		record ? answer.Set(*record) : answer.SetError(std::make_exception_ptr(std::runtime_error(error)));
	};
}

TaskOf<Apple::UserInfo> AppleAuth::SignInAsync(bool caching, std::string nonce)
{
	const Answer<Apple::UserInfo> user;
	SignIn(CallbackOf(user), caching, nonce);
	co_return co_await user;
}

TaskOf<Apple::TokenResponse> AppleAuth::GetTokenResponseAsync(std::string nonce)
{
	const Answer<Apple::TokenResponse> tokens;
	GetTokenResponse(CallbackOf(tokens), nonce);
	co_return co_await tokens;
}

void AppleAuth::TryResume(UserCallback onUser, TokenCallback onTokens)
{
	// Authorize wrote this as state|redirect. The parts are views into `pending`, which must live
	// as long as they do.
	const std::string pending = _store.GetText(TempKey);
	const std::vector<std::string_view> parts = Split(pending, '|');
	const std::string& link = _world.Get<DeepLinks>().LaunchUrl();
	if (parts.size() != 2 || !link.starts_with(parts[1]))
		return;
	Begin(std::move(onUser), std::move(onTokens));
	// Set after Begin, whose Cancel would clear it; the link is then checked against it as in an
	// unbroken run.
	_state = parts[0];
	OnDeepLinkActivated(link);
}

void AppleAuth::Cancel()
{
	EndAuthorization();
	_step.Cancel();
	_callbackU = {};
	_callbackT = {};
}

void AppleAuth::Succeed()
{
	// Copies: a callback may sign out, or in again.
	const Apple::SavedAuth saved = *_savedAuth;
	// Both callbacks are taken out before either runs. If the first one signs in again, its new
	// callbacks are not called with this old result.
	const UserCallback onUser = std::exchange(_callbackU, {});
	if (const TokenCallback onTokens = std::exchange(_callbackT, {}))
		onTokens(&saved.TokenResponse, {});
	if (onUser)
		onUser(&saved.UserInfo, {});
}

void AppleAuth::Fail(const std::string& error)
{
	// Stops the watch and clears the state, so a link that comes later is ignored.
	EndAuthorization();
	const TokenCallback onTokens = std::exchange(_callbackT, {});
	if (const UserCallback onUser = std::exchange(_callbackU, {}))
		onUser(nullptr, error);
	if (onTokens)
		onTokens(nullptr, error);
}

// Through the browser ------------------------------------------------------------------------------------------------

void AppleAuth::Authorize(std::string nonce)
{
	// The state must be on the disk before the browser opens, since TryResume needs it if the game
	// ends meanwhile.
	_state = RandomId();
	_store.SetText(TempKey, _state + "|" + RedirectUri());
	_store.Save();
	if (!_settings.ManualCancellation)
		_cancelWatch.Start(WatchForCancel());
	// Apple gets the hash of the nonce, while the caller keeps the plain text to compare. Without
	// a nonce a random one is hashed, and not kept.
	_step.Start(Register(_settings.AppleServer + "/auth/authorize?client_id=" + Http::Escape(_settings.ClientId) +
		"&nonce=" + Sha256(nonce.empty() ? RandomId() : nonce) + "&redirect_uri=" + Http::Escape(ServerRedirect()) +
		"&response_mode=form_post&response_type=code&scope=" + Http::Escape(Join(_settings.AccessScopes, " ")) +
		"&state=" + _state));
}

void AppleAuth::EndAuthorization()
{
	_cancelWatch.Cancel();
	// Cancel comes here at every Begin; without a pending authorization the store is not written.
	if (std::exchange(_state, {}).empty())
		return;
	_store.Delete(TempKey);
	_store.Save();
}

Task AppleAuth::Register(std::string authorizationUrl)
{
	const Form form{ { "state", _state }, { "redirectUri", RedirectUri() }, { "clientName", "Dravix" } };
	const std::string url = _settings.OAuthServer + "/api/oauth/init";
	std::string error;
	try
	{
		co_await Post(url, form);
		// An empty state means that the authorization ended during the request: no browser may
		// open any more, and there is nothing left to report.
		if (_state.empty() || _world.Get<Host>().OpenAddress(authorizationUrl))
			co_return;
		error = "No browser could be opened.";
	}
	catch (const std::runtime_error& failure)
	{
		error = failure.what();
	}
	Fail(error);
}

/// The browser does not tell when it is closed. A player who comes back without a deep link has given up.
Task AppleAuth::WatchForCancel()
{
	constexpr double kOpeningSeconds = 3; // the focus may flicker while the browser opens
	constexpr float kLinkSeconds = 1;     // the link may come after the focus
	const double start = _world.RealTime();
	const Input& input = _world.Get<Input>();
	// A return within the first three seconds counts as flicker: back after 2 seconds, the loop
	// waits for the next loss of focus; back after 10, it goes on.
	do
	{
		co_await Until([&input] { return !input.HasFocus(); });
		co_await Until([&input] { return input.HasFocus(); });
	} while (_world.RealTime() - start < kOpeningSeconds);
	// A link that arrives in this second cancels the watch through EndAuthorization, so Fail is
	// not reached.
	co_await RealSeconds(kLinkSeconds);
	Fail("User cancelled.");
}

void AppleAuth::OnDeepLinkActivated(std::string link)
{
	link = Replace(Replace(Replace(link, "%20", ""), " ", ""), ":///", ":/");
	if (_state.empty() || !link.starts_with(RedirectUri()))
		return;
	std::map<std::string, std::string> query = ParseQueryString(link);
	if (query.contains("error"))
		return Fail(query["error"]);
	// A foreign state or a missing code leaves the authorization pending, so the right link can
	// still come. A missing state reads as empty and never matches, as _state is filled here.
	if (query["state"] != _state || !query.contains("code"))
		return;
	// The state serves once: the same link coming again finds none and is ignored. The callbacks
	// stay for the exchange.
	EndAuthorization();
	_step.Start(PerformCodeExchange(query["code"]));
}

/// The game's server wraps Apple's code, and at the first consent the user's name, in Base64 of JSON.
static Json Unwrap(const std::string& code)
{
	try
	{
		// The user is JSON inside a JSON string and has to be parsed a second time, or the paths
		// to the names would find nothing. Bad Base64 gives null, which ends as "Code expected."
		Json wrapped = ObjectOf(FromBase64(code));
		if (const std::string user = TextAt(wrapped, "/user"); !user.empty()) // passed on as Apple posted it
			wrapped["user"] = ObjectOf(user);
		return wrapped;
	}
	catch (const CodecError&)
	{
		return {};
	}
}

Task AppleAuth::PerformCodeExchange(std::string code)
{
	const Json wrapped = Unwrap(code);
	code = TextAt(wrapped, "/code");
	if (code.empty())
		co_return Fail("Code expected.");
	// OAuth wants the same redirect address here as in the authorization request.
	const Form form{ { "code", code }, { "grant_type", "authorization_code" }, { "redirect_uri", ServerRedirect() } };
	const std::string path = "/auth/token";
	// Built apart from _savedAuth, so that a failed exchange leaves an earlier sign-in as it was.
	Apple::SavedAuth auth{ _settings.ClientId, {}, {} };
	std::string error;
	try
	{
		const std::string body = co_await PostToApple(path, form);
		auth.TokenResponse = Apple::TokenResponse::Parse(body, UtcNow());
		auth.UserInfo = Apple::UserInfo::FromIdToken(auth.TokenResponse.IdToken);
	}
	catch (const std::runtime_error& failure)
	{
		error = failure.what();
	}
	catch (const std::exception&)
	{
		error = kUnreadable;
	}
	if (!error.empty())
		co_return Fail(error);

	Apple::UserInfo& user = auth.UserInfo;
	// Without a user in the link these stay empty. Trim removes the joining space if one name is
	// missing.
	user.FirstName = TextAt(wrapped, "/user/name/firstName");
	user.LastName = TextAt(wrapped, "/user/name/lastName");
	user.Name = Trim(user.FirstName + " " + user.LastName);
	// Succeed reads _savedAuth, so it has to be filled first.
	_savedStore.Save(_savedAuth.emplace(std::move(auth)));
	Succeed();
}

// The saved sign-in --------------------------------------------------------------------------------------------------

void AppleAuth::RefreshAccessToken(TokenCallback callback)
{
	if (!_savedAuth)
		throw std::logic_error("Initial authorization is required.");
	// Apart from _step, so that a new sign-in or Cancel does not stop it.
	_others.Start(Refresh(std::move(callback)));
}

Task AppleAuth::Refresh(TokenCallback callback)
{
	// A copy, because the saved sign-in may be gone or replaced by the time the answer comes.
	const std::string refreshToken = _savedAuth->TokenResponse.RefreshToken;
	const Form form{ { "grant_type", "refresh_token" }, { "refresh_token", refreshToken } };
	const std::string path = "/auth/token";
	Apple::TokenResponse tokens;
	std::string error;
	try
	{
		const std::string body = co_await PostToApple(path, form);
		tokens = Apple::TokenResponse::Parse(body, UtcNow());
		// Comparing the tokens also catches a new sign-in; otherwise the answer for the old one
		// would overwrite it.
		if (!_savedAuth || _savedAuth->TokenResponse.RefreshToken != refreshToken)
			error = "The player has signed out meanwhile.";
	}
	catch (const std::runtime_error& failure)
	{
		error = failure.what();
	}
	catch (const std::exception&)
	{
		error = kUnreadable;
	}
	if (!error.empty())
		co_return callback(nullptr, error);
	tokens.RefreshToken = refreshToken; // Apple does not repeat it
	// Stored before the callback, which may call Succeed and so read _savedAuth. The pointer it
	// gets is to a local, valid during the call.
	_savedAuth->TokenResponse = tokens;
	_savedStore.Save(*_savedAuth);
	callback(&tokens, {});
}

void AppleAuth::SignOut(bool revokeAccessToken)
{
	if (!_savedAuth)
		return;
	// Revoke takes the token by value: its task has its own copy when the saved sign-in is reset
	// below.
	if (const std::string& token = _savedAuth->TokenResponse.AccessToken; revokeAccessToken && !token.empty())
		_others.Start(Revoke(token));
	_savedStore.Delete();
	_savedAuth.reset();
}

Task AppleAuth::Revoke(std::string accessToken)
{
	const Form form{ { "token", accessToken } };
	const std::string path = "/auth/revoke";
	try
	{
		co_await PostToApple(path, form);
	}
	catch (const std::runtime_error&) // the token is forgotten here, and expires by itself
	{
	}
}
