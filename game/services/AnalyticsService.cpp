/*
 * Writes each event to the log as one line and keeps the topics in a set in memory.
 */
#include "game/services/AnalyticsService.h"

#include "engine/core/Log.h"

void LocalAnalytics::Send(const AnalyticsEvent& event)
{
	std::string line = "Analytics: " + event.name;
	for (const auto& [name, value] : event.parameters)
	{
		// The variant holds a number or a text: "Analytics: buy count=3 item=sword".
		const auto* number = std::get_if<int64_t>(&value);
		line += " " + name + "=" + (number ? std::to_string(*number) : std::get<std::string>(value));
	}
	Log::Info(line);
}

TaskOf<bool> LocalAnalytics::SetSubscribed(std::string topic, bool isSubscribed)
{
	if (isSubscribed)
		topics.insert(topic);
	else
		topics.erase(topic);
	co_return true;
}
