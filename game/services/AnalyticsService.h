/// The cloud service behind AnalyticsManager: analytics events, crash reports and push topics.
#pragma once

#include "engine/task/Task.h"

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <variant>
#include <vector>

struct AnalyticsEvent
{
	std::string name;
	std::vector<std::pair<std::string, std::variant<int64_t, std::string>>> parameters = {};

	bool operator==(const AnalyticsEvent&) const = default;
};

class AnalyticsService
{
public:
	virtual ~AnalyticsService() = default;

	/// False if the device lacks what the service needs.
	virtual TaskOf<bool> CheckAndFixDependencies() = 0;
	/// Turns on the collection of events and the reporting of uncaught exceptions. `onToken` runs for each new push token.
	virtual void Start(std::function<void()> onToken) = 0;
	virtual void Send(const AnalyticsEvent& event) = 0;
	/// False if the request has failed.
	virtual TaskOf<bool> SetSubscribed(std::string topic, bool isSubscribed) = 0;
};

/// The stand-in of builds without such a service. It sends nothing anywhere: events stay in the log, topics in memory.
class LocalAnalytics : public AnalyticsService
{
public:
	std::set<std::string> topics;

	TaskOf<bool> CheckAndFixDependencies() override { co_return true; }
	void Start(std::function<void()> /*onToken*/) override {} // nobody pushes, so there is no token
	void Send(const AnalyticsEvent& event) override;
	TaskOf<bool> SetSubscribed(std::string topic, bool isSubscribed) override;
};
