/*
 * Passes events to an exchangeable service and moves the device between push topics. Nothing goes
 * out until Initialize has found the service available. An update leaves all known topics, joins
 * the wanted ones, and then saves the options and time zone it started from as copies; later
 * checks compare against these to see whether another update is needed. A flag keeps two updates
 * from running at once, and failures are tried again after a pause.
 */
#include "game/services/AnalyticsManager.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/core/Host.h"
#include "game/core/Notifications.h"
#include "game/services/AnalyticsService.h"
#include "game/state/GameInfo.h"

#include <algorithm>

using enum eSAVETYPE;

static constexpr int kAttempts = 3;
// So many topic requests run at the same time.
static constexpr size_t kBatch = 5;
static constexpr std::array kLanguageCodes{ "ko", "jp", "en", "zhs", "zht", "es" }; // by eLANGUAGE

/// Each of the player's options, where set means off, with its copy from the last update that succeeded.
static constexpr std::pair<eSAVETYPE, eSAVETYPE> kPushFlags[] = { { PUSH_ENABLE, CLOUD_PUSH_ENABLE },
	{ PUSH_ANNOUNCE, CLOUD_PUSH_ANNOUNCE }, { PUSH_NIGHT, CLOUD_PUSH_NIGHT } };

// An option that was never saved reads as false, which means that pushes are on.
static bool IsSet(eSAVETYPE flag) { return FSaveData::Instance().GetValueToBoolean(flag, false); }

// Starts with a local service, so Initialize has one to ask even if SetService was not called.
AnalyticsManager::AnalyticsManager() : _service(std::make_unique<LocalAnalytics>()) {}

// Defined here because the header only declares AnalyticsService, and unique_ptr needs the full
// type to delete it.
AnalyticsManager::~AnalyticsManager() = default;

void AnalyticsManager::SetService(std::unique_ptr<AnalyticsService> service) { _service = std::move(service); }

void AnalyticsManager::OnCreated()
{
	MonoSingleton::OnCreated();
	KeepAcrossScenes();
}

Task AnalyticsManager::Initialize()
{
	if (_bInitialized)
		co_return;
	const bool isAvailable = co_await _service->CheckAndFixDependencies();
	// Two callers may both have been waiting above; the exchange lets only the first go on, so the
	// service is started once.
	if (!isAvailable || std::exchange(_bInitialized, true))
		co_return;
	_service->Start([this] { ReSubscribeFCM(); });
	// Spreads the load of everybody who starts the game when a maintenance ends.
	StartTask(UpdateAfter(GameInfo::Instance().Random.Float(1, 15), false));
}

// Events -------------------------------------------------------------------------------------------------------------

/// False if it was noted before. The setting counts, not the list in memory: the title sends some of these before the login
/// has read that list, and a change of accounts deletes only the setting.
static bool NoteAsSent(const GameInfo& info, int64_t index)
{
	std::vector<int64_t>& sent = GameInfo::Notes().FCMAnalysticIndexList;
	try
	{
		sent = info.Settings.GetValueToLongList(FCM_Analystic_Flag);
	}
	catch (const NumberError& error)
	{
		// The list in memory is used instead, and the save below replaces the damaged setting with
		// it.
		Log::Warning(std::string("The list of sent analytics events is damaged: ") + error.what());
	}
	if (std::ranges::find(sent, index) != sent.end())
		return false;
	// `sent` is a reference, so this updates the list in memory along with the setting.
	sent.push_back(index);
	info.Settings.SetValueWithLongList(FCM_Analystic_Flag, sent);
	return true;
}

void AnalyticsManager::LogEvent(eAnalyticsLogEvent logEvent, std::string_view addValue, bool isUnique)
{
	if (!_bInitialized)
		return;
	std::string name(EnumName(logEvent));
	if (!addValue.empty())
		name.append("_").append(addValue);
	if (isUnique)
	{
		const GameInfo& info = GameInfo::Instance();
		const AnalyticsIdxRow* row = info.GameClientTable->FindAnalyticsIdx(std::string_view(name));
		// The row is looked up first, so a name that the sheet lacks is neither noted nor sent. A
		// known one is noted before it is sent.
		if (!row || !NoteAsSent(info, row->Index))
			return;
	}
	LogEvent({ name });
}

void AnalyticsManager::LogEvent(const AnalyticsEvent& event)
{
	if (_bInitialized)
		_service->Send(event);
}

void AnalyticsManager::StageClearLogEvent(const StageRow& stage)
{
	LogEvent({ "BATTLE_CLEAR", { { "Battle_Type", EnumText(stage.Type) }, { "Stage_ID", int64_t{ stage.ID } } } });
}

void AnalyticsManager::StageClearLogEvent(int stageID) { LogEvent({ "STAGE_CLEAR_" + std::to_string(stageID) }); }

// Push topics --------------------------------------------------------------------------------------------------------

static std::vector<std::string> AllTopics()
{
	// TryUpdate leaves exactly these, so a topic newly added to WantedTopics must be added here
	// too, or the device would never leave it.
	std::vector<std::string> topics{ "gmt_all" };
	for (int hour = -12; hour <= 14; hour++)
		topics.push_back("gmt_" + std::to_string(hour));
	for (const char* code : kLanguageCodes)
		topics.push_back(std::string("lang_") + code);
	topics.insert(topics.end(), { "store_galaxy", "store_google", "store_apple", "noti", "dev" });
	return topics;
}

static std::vector<std::string> WantedTopics(int zoneHour)
{
	// Set means off: either option leaves the device in no topic at all.
	if (IsSet(PUSH_ENABLE) || IsSet(PUSH_ANNOUNCE))
		return {};
	const auto language = static_cast<size_t>(FLocalizeString::Instance().Language());
	std::vector<std::string> topics{ std::string("lang_") + (language < kLanguageCodes.size() ? kLanguageCodes[language] : ""),
		"store_galaxy" };
	if (Application::Instance().ServerType != eDravixServerType::LIVE)
		topics.push_back("dev");
	// Whoever wants to sleep is in the topic of his zone, which gets its pushes by day.
	topics.push_back(IsSet(PUSH_NIGHT) ? "gmt_" + std::to_string(zoneHour) : "gmt_all");
	return topics;
}

// Whole hours, cut towards zero: 330 minutes give 5, and -210 give -3.
int AnalyticsManager::ZoneHour() const { return GetWorld().Get<Host>().GetDevice().utcOffsetMinutes / 60; }

// True if an option or the zone differs from its saved copy, or if a copy is missing, as on the
// first start. The language has no copy, so a change of it needs a forced update.
bool AnalyticsManager::CheckNeedSubscribeNew() const
{
	FSaveData& saved = FSaveData::Instance();
	const auto differs = [&](const auto& flag) { return !saved.HasKey(flag.second) || IsSet(flag.first) != IsSet(flag.second); };
	return std::ranges::any_of(kPushFlags, differs) || !saved.HasKey(CLOUD_PUSH_TIME) ||
		saved.GetValueToInteger(CLOUD_PUSH_TIME, -99) != ZoneHour();
}

void AnalyticsManager::ReSubscribeFCM()
{
	if (_bInitialized)
		StartTask(UpdateAfter(0, true));
}

Task AnalyticsManager::UpdateAfter(float seconds, bool forceUpdate)
{
	if (seconds > 0)
		co_await Seconds(seconds);
	const eResult result = co_await UpdateFcmSubscriptions(forceUpdate);
	if (result == eResult::Fail)
		Log::Warning("The push topics could not be updated.");
}

TaskOf<AnalyticsManager::eResult> AnalyticsManager::UpdateFcmSubscriptions(bool forceUpdate)
{
	if (!_bInitialized)
		co_return eResult::None;
	// Also a success when nothing has changed, unless the update is forced.
	if (_bTryUpdate || !(forceUpdate || CheckNeedSubscribeNew()))
		co_return eResult::Success;
	// Clears the flag on every way out, an exception included; otherwise no later update would
	// run. The manager may be destroyed during a wait, hence the Ref.
	struct Running
	{
		Ref<AnalyticsManager> manager;
		~Running()
		{
			if (manager)
				manager->_bTryUpdate = false;
		}
	} const running{ this };
	_bTryUpdate = true;
	for (int attempt = 1;; attempt++)
	{
		const bool isDone = co_await TryUpdate();
		// The third failure returns at once; after the earlier ones it waits between 2.1 and 7
		// seconds.
		if (isDone || attempt == kAttempts)
			co_return isDone ? eResult::Success : eResult::Fail;
		co_await Seconds(2 + GameInfo::Instance().Random.Float(0.1f, 5));
	}
}

TaskOf<bool> AnalyticsManager::TryUpdate()
{
	// Leaving comes first, since the full list also contains the topics to be joined; the other
	// order would undo the joins.
	const bool hasLeft = co_await SetSubscribed(AllTopics(), false);
	if (!hasLeft)
		co_return false;
	const bool hasJoined = co_await SetSubscribed(WantedTopics(ZoneHour()), true);
	if (!hasJoined)
		co_return false;
	FSaveData& saved = FSaveData::Instance();
	// Reached only when both steps succeeded, so a failed update leaves the old copies as they
	// were.
	for (const auto& [option, copy] : kPushFlags)
		saved.SetValue(copy, IsSet(option));
	saved.SetValue(CLOUD_PUSH_TIME, ZoneHour());
	co_return true;
}

// Works in groups of five: the 39 topics of AllTopics make seven full batches and one of four. A
// failure stops before the next batch, and what is already changed stays so. An empty list
// succeeds at once.
TaskOf<bool> AnalyticsManager::SetSubscribed(std::vector<std::string> topics, bool isSubscribed)
{
	for (size_t first = 0; first < topics.size(); first += kBatch)
	{
		std::vector<TaskOf<bool>> batch;
		for (size_t i = first; i < std::min(first + kBatch, topics.size()); i++)
			batch.push_back(_service->SetSubscribed(topics[i], isSubscribed));
		const std::vector<bool> results = co_await All(std::move(batch));
		if (std::ranges::count(results, false) > 0)
			co_return false;
	}
	co_return true;
}

// The device's permission --------------------------------------------------------------------------------------------

TaskOf<bool> AnalyticsManager::GetMobileDeviceNotificationAllow() const { co_return GetWorld().Get<Notifications>().IsAllowed(); }

void AnalyticsManager::CheckAllow_OpenOptionUI() const
{
	if (Notifications& notifications = GetWorld().Get<Notifications>(); !notifications.IsAllowed())
		notifications.OpenSystemSettings();
}
