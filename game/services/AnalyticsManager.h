/// Sends analytics events, and keeps the device's push topics in step with the player's options, language and time zone.
///
/// The title starts it when the game plays online. Until then, and offline, nothing is sent.
#pragma once

#include "engine/scene/Singleton.h"
#include "schema/ProgressEnums.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class AnalyticsService;
struct AnalyticsEvent;
struct StageRow;

class AnalyticsManager : public MonoSingleton<AnalyticsManager>
{
public:
	enum class eResult
	{
		None,
		Success,
		Fail,
	};

	AnalyticsManager();
	~AnalyticsManager() override;

	/// Before Initialize.
	void SetService(std::unique_ptr<AnalyticsService> service);
	Task Initialize();

	/// `addValue` is appended to the name. A unique event is sent once per account and device, and only if the sheet
	/// AnalyticsIdx has a row with the whole name.
	void LogEvent(eAnalyticsLogEvent logEvent, std::string_view addValue, bool isUnique);
	void LogEvent(const AnalyticsEvent& event);
	/// For a first clear.
	void StageClearLogEvent(const StageRow& stage);
	/// For every clear.
	void StageClearLogEvent(int stageID);

	/// After the push options or the language have changed.
	void ReSubscribeFCM();
	/// Succeeds at once while another update runs.
	TaskOf<eResult> UpdateFcmSubscriptions(bool forceUpdate);
	bool CheckNeedSubscribeNew() const;

	TaskOf<bool> GetMobileDeviceNotificationAllow() const;
	/// Opens the system's settings of this application, if they forbid its notifications.
	void CheckAllow_OpenOptionUI() const;

protected:
	void OnCreated() override;

private:
	Task UpdateAfter(float seconds, bool forceUpdate);
	TaskOf<bool> TryUpdate();
	TaskOf<bool> SetSubscribed(std::vector<std::string> topics, bool isSubscribed);
	int ZoneHour() const;

	std::unique_ptr<AnalyticsService> _service;
	bool _bInitialized = false;
	bool _bTryUpdate = false;
};
