#include "game/title/TitleChecks.h"

#include "engine/asset/Assets.h"
#include "engine/core/Codecs.h"
#include "engine/core/JsonLimits.h"
#include "engine/core/Log.h"
#include "engine/core/SecureAddress.h"
#include "engine/core/Text.h"
#include "game/base/DeviceId.h"
#include "game/base/FSaveData.h"
#include "game/base/Platform.h"
#include "game/core/AppMgr.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Widgets.h"
#include "game/services/AnalyticsManager.h"
#include "game/title/TitleUIManager.h"

#include <nlohmann/json.hpp>

static constexpr const char* kWebSite = "https://dravix.example/";
static constexpr std::string_view kBetaEnd = "Msg_BetaEnd_WaitOpen_Desc";

// Versions -----------------------------------------------------------------------------------------------------------

/// The first of them that names this build decides; a build that nobody names is live.
static eDravixServerType ServerTypeOf(const nlohmann::json& versions, const std::string& version)
{
	static constexpr std::pair<const char*, eDravixServerType> kKeys[] = {
		{ "version-internal", eDravixServerType::INTERNAL },
		{ "version-qa", eDravixServerType::QA },
		{ "version-review", eDravixServerType::REVIEW },
		{ "version-review-dmm", eDravixServerType::REVIEW2 },
	};
	for (const auto& [key, type] : kKeys)
		if (versions.value(key, std::string()) == version)
			return type;
	return eDravixServerType::LIVE;
}

TaskOf<bool> TitleChecks::Run()
{
	AppMgr& app = AppMgr::Instance();
	if (!app.ConfigData._network)
		co_return true;
	if (app.ConfigData._serverSelectType == eServerSelectType::Custom)
	{
		_title.SetTitleState(eTitleStateType::ServerCheck);
		const auto custom = static_cast<size_t>(eServerSelectType::Custom);
		app.ServerType = eDravixServerType::INTERNAL;
		app.IsQA = app.IsReview = false;
		app.ServerAddr = app.ConfigData.ServerAddr.at(custom);
		app.ServerPort = app.ConfigData.ServerPort.at(custom);
		app.BundleVersion = "0.0.1";
		co_return true;
	}
	const bool hasVersions = co_await ReadVersions();
	co_await AnalyticsManager::Instance().Initialize();
	if (hasVersions)
		co_return co_await CheckServer();
	ShowServerError();
	co_return false;
}

TaskOf<bool> TitleChecks::ReadVersions()
{
	try
	{
		AppMgr& app = AppMgr::Instance();
		const auto versions = nlohmann::json::parse(co_await ReadServerFile("version.json"));
		app.ServerType = ServerTypeOf(versions, app.ConfigData._version);
		co_return true;
	}
	catch (const std::exception& error)
	{
		Log::Warning(std::string("version.json: ") + error.what());
	}
	co_return false;
}

/// Throws when it does not arrive. The ticks keep caches on the way from answering.
TaskOf<std::string> TitleChecks::ReadServerFile(std::string path)
{
	// These files name the game server that gets the player's account, so nobody on the way may change them.
	if (const std::string server = AppMgr::Instance().GetPath(); !server.starts_with("file:") && !IsSecureAddress(server))
		throw std::runtime_error("The patch server " + server + " needs https.");
	const std::string ticks = std::to_string(_title.GetWorld().Get<Host>().GetClock().LocalNow().Ticks());
	HttpAnswer answer = co_await _title.GetWorld().Get<Assets>().Get(AppMgr::Instance().GetPath() + path + "?t=" + ticks);
	if (!answer.IsSuccess())
		throw std::runtime_error(answer.error);
	if (const std::string excess = JsonOverLimit(answer.body); !excess.empty())
		throw std::runtime_error("It " + excess + ".");
	co_return std::move(answer.body);
}

// Servers ------------------------------------------------------------------------------------------------------------

TaskOf<bool> TitleChecks::CheckServer()
{
	_title.SetTitleState(eTitleStateType::ServerCheck);
	try
	{
		ReadServerValues(co_await ReadServerFile("/" + ToLower(EnumName(AppMgr::Instance().ServerType)) + "/server.json"));
		co_return !IsUpdateNeeded() && !IsUnderMaintenance();
	}
	catch (const std::exception& error)
	{
		Log::Warning(std::string("server.json: ") + error.what());
	}
	ShowServerError();
	co_return false;
}

/// The list names devices by the digest of their id, since everybody may read it and a guest has no other password. Ids as they
/// are still count.
static bool IsLetIn(const std::vector<std::string>& list)
{
	const std::string ids[] = { Platform::Inst().GetDeviceUniqueID(), OldDeviceId(FSaveData::Instance().Store()) };
	return std::ranges::any_of(ids, [&list](const std::string& id) {
		return !id.empty() && (std::ranges::count(list, id) != 0 || std::ranges::count(list, Sha256(id)) != 0);
	});
}

/// All or nothing: a file that is wrong in one place changes nothing.
void TitleChecks::ReadServerValues(std::string_view text)
{
	const auto json = nlohmann::json::parse(text);
	const auto textOf = [&json](const char* key) { return json.value(key, std::string()); };
	const auto listOf = [&json](const char* key) { return json.value(key, std::vector<std::string>()); };

	ServerFile server;
	server.storeVersion = json.value("galaxy_store_version", 0);
	server.isOpen = json.value("galaxy_server", false);
	server.storeUrl = textOf("galaxy_update_url");
	server.maintenanceStart = textOf("maintenance-starttime");
	server.maintenanceEnd = textOf("maintenance-endtime");
	server.maintenanceType = textOf("maintenance-type");
	server.isLetIn = IsLetIn(listOf("nocheckdid"));
	const std::string bundleVersion = textOf("galaxy_bundle_version"), address = textOf("serveraddr");
	const bool isQA = json.value("qa_build", false), isReview = json.value("review_build", false);
	const bool hasTutorial = json.value("tutorial_flag", false);
	const int port = json.value("serverport", 0);
	std::vector<std::string> ignored = listOf("ignoreui");

	AppMgr& app = AppMgr::Instance();
	_server = std::move(server);
	app.BundleVersion = bundleVersion;
	app.IsQA = isQA;
	app.IsReview = isReview;
	app.ConfigData.TutorialFlag = hasTutorial;
	app.ServerAddr = address;
	app.ServerPort = port;
	app.IgnoreUIList = std::move(ignored);
}

bool TitleChecks::IsUpdateNeeded()
{
	if (_server.storeVersion == AppMgr::Instance().ConfigData._storeVersion)
		return false;
	CommonUIManager::Instance().ShowSystemConfirm(Text("Msg_UpdateNotice_Desc"), [this] {
		_title.GetWorld().Get<Host>().OpenAddress(_server.storeUrl);
		IsUpdateNeeded(); // for whoever comes back without it: there is nothing else to do here
	});
	return true;
}

bool TitleChecks::IsUnderMaintenance()
{
	if (_server.isOpen || _server.isLetIn)
		return false;
	// With the summer time of these days, which the device's offset leaves out.
	const Clock& clock = _title.GetWorld().Get<Host>().GetClock();
	const double offset = std::round((clock.LocalNow() - clock.UtcNow()).TotalMinutes());
	const auto localTime = [offset](const std::string& text) {
		DateTime time;
		if (DateTime::TryParse(text, time))
			time = time + TimeSpan::FromMinutes(offset);
		return time.ToText("yyyy/MM/dd HH:mm:ss");
	};
	const std::string& type = _server.maintenanceType;
	if (type.empty())
		throw std::runtime_error("The server is closed, and maintenance-type is missing.");
	if (type == kBetaEnd)
	{
		CommonUIManager::Instance().ShowSystemConfirm(Text(type, localTime(_server.maintenanceEnd)), [this] {
			LetRestart();
			_title.GetWorld().Get<Host>().OpenAddress(kWebSite);
		});
		return true;
	}
	const std::string key = "Msg_" + type + "_Desc";
	CommonUIManager::Instance().ShowSystemConfirm(type.find("NoTime") != std::string::npos
			? Text(key)
			: Text(key, localTime(_server.maintenanceStart), localTime(_server.maintenanceEnd)));
	LetRestart();
	return true;
}

// What the player can do about it ------------------------------------------------------------------------------------

/// Asked only now: what comes from this machine needs no network.
void TitleChecks::ShowServerError()
{
	const char* key = _title.CheckNetwork() ? "Msg_Network_ServerConnectionFailed" : "Msg_Network_Disconnected";
	CommonUIManager::Instance().ShowSystemConfirm(Text(key));
	LetRestart();
}

/// The next touch checks everything again.
void TitleChecks::LetRestart()
{
	_title.SetTitleState(eTitleStateType::VersionCheck);
	_title.Popup().ShowTouchToStart();
}
