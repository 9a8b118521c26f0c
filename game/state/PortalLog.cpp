// The summons that this device remembers, as JSON in the settings.
#include "game/base/FSaveData.h"
#include "game/state/GameInfo.h"
#include "game/state/PortalData.h"
#include "game/state/ServerTime.h"

#include <nlohmann/json.hpp>

// Keys stay in the order in which they are written here.
using Json = nlohmann::ordered_json;

std::string PortalLogSaveListData::ToJson() const
{
	Json list = Json::array();
	for (const PortalLogSaveData& log : LogList)
		list.push_back({ { "PortalID", log.PortalID }, { "LogTime", log.LogTime }, { "RewardList", log.RewardList } });
	// Text that is not valid UTF-8 gets replacement characters; by default dump would throw on it.
	// The indent of -1 puts everything on one line.
	return Json{ { "LogList", std::move(list) } }.dump(-1, ' ', false, Json::error_handler_t::replace);
}

PortalLogSaveListData PortalLogSaveListData::FromJson(std::string_view json)
{
	PortalLogSaveListData logs;
	try
	{
		const Json saved = Json::parse(json);
		// A missing LogList makes `at` throw. Within an entry a missing field only takes its
		// default, but a field of the wrong type throws as well.
		for (const Json& log : saved.at("LogList"))
			logs.LogList.push_back(
				{ log.value("PortalID", 0), log.value("LogTime", ""), log.value("RewardList", std::vector<std::string>()) });
	}
	catch (const Json::exception&)
	{
		// One bad entry costs the whole list: those read before it are dropped too.
		return {};
	}
	return logs;
}

PortalLogData::PortalLogData(const PortalLogSaveListData::PortalLogSaveData& saved) : PortalID(saved.PortalID)
{
	DateTime::TryParse(saved.LogTime, LogTime);
	for (const std::string& reward : saved.RewardList)
		RewardList.emplace_back(reward);
}

void GameInfo::SavePortalSummonLog(int portalId, std::vector<std::string> rewards)
{
	static constexpr size_t kMostLogs = 30;
	// The log lives only as text in the settings, so each summon reads all of it, adds one entry
	// and writes it back. If the text is damaged, the new log starts with this summon alone.
	auto logs = PortalLogSaveListData::FromJson(Settings.GetValueToString(eSAVETYPE::PORTAL_SUMMON_LOGS));
	logs.LogList.push_back({ portalId, GetCurrentServerTime(*this).ToText(), std::move(rewards) });
	// One entry is added per call, so removing one is enough: 30 become 31, and the front one, the
	// oldest, goes.
	if (logs.LogList.size() > kMostLogs)
		logs.LogList.erase(logs.LogList.begin());
	Settings.SetValue(eSAVETYPE::PORTAL_SUMMON_LOGS, logs.ToJson());
}
