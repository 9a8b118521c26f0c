#include "engine/core/Device.h"

#include "engine/core/Codecs.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <limits>
#include <memory>
#include <string>

#include <ifaddrs.h>
#include <net/if.h>
#include <unistd.h>

namespace
{

std::string HostLocale()
{
	for (const char* name : { "LC_ALL", "LC_MESSAGES", "LANG" })
		if (const char* value = std::getenv(name); value && *value)
			return value;
	return "en_US";
}

/// The smaller offset of winter and summer, on whichever half of the earth. The system's own mark for summer time does
/// not help: Ireland sets it in winter, and some places move their clocks by half an hour only.
int StandardOffsetMinutes()
{
	const std::time_t now = std::time(nullptr);
	long offset = std::numeric_limits<long>::max();
	for (int month = 0; month < 12; ++month) // summer time lasts up to eight months, so two dates may both fall into it
	{
		const std::time_t time = now + month * 30 * 86400;
		std::tm local{};
		localtime_r(&time, &local);
		offset = std::min(offset, local.tm_gmtoff);
	}
	return static_cast<int>(offset / 60);
}

} // namespace

eSystemLanguage LanguageOfLocale(std::string_view locale)
{
	const std::string text = ToLower(locale);
	const std::string_view language = std::string_view(text).substr(0, text.find_first_of("_-.@"));
	if (language == "zh")
	{
		// The script, where it is named, says more than the country.
		const auto has = [&](std::string_view part) { return text.find(part, 2) != std::string::npos; };
		if (has("hans"))
			return eSystemLanguage::ChineseSimplified;
		if (has("hant") || has("tw") || has("hk") || has("mo"))
			return eSystemLanguage::ChineseTraditional;
		return has("cn") || has("sg") ? eSystemLanguage::ChineseSimplified : eSystemLanguage::Chinese;
	}
	if (language == "en" || language == "c" || language == "posix" || language.empty())
		return eSystemLanguage::English;
	if (language == "ko")
		return eSystemLanguage::Korean;
	if (language == "ja")
		return eSystemLanguage::Japanese;
	return language == "es" ? eSystemLanguage::Spanish : eSystemLanguage::Other;
}

Device Device::FromHost()
{
	Device device;
	const std::string locale = HostLocale();
	device.language = LanguageOfLocale(locale);
	if (const size_t mark = locale.find_first_of("_-"); mark != std::string::npos && mark + 2 < locale.size())
		device.region = locale.substr(mark + 1, 2);

	const long pages = ::sysconf(_SC_PHYS_PAGES), pageSize = ::sysconf(_SC_PAGESIZE);
	if (pages > 0 && pageSize > 0)
		device.memoryMegabytes = static_cast<int>(static_cast<int64_t>(pages) / 1024 * pageSize / 1024);

	// The machine's own id is not to be handed out. Its digest is no secret either: every user of the machine can make it.
	std::string machine;
	if (std::ifstream("/etc/machine-id") >> machine)
		device.uniqueId = Md5("dravix:" + machine);

	device.utcOffsetMinutes = StandardOffsetMinutes();
	return device;
}

eReachability ReadReachability()
{
	ifaddrs* first = nullptr;
	if (::getifaddrs(&first) != 0)
		return eReachability::LocalNetwork; // nobody knows, so nobody is told that there is none
	const std::unique_ptr<ifaddrs, decltype(&::freeifaddrs)> list(first, &::freeifaddrs);
	for (const ifaddrs* card = first; card; card = card->ifa_next)
	{
		const int family = card->ifa_addr ? card->ifa_addr->sa_family : AF_UNSPEC;
		const unsigned wanted = IFF_UP | IFF_RUNNING;
		if ((family == AF_INET || family == AF_INET6) && (card->ifa_flags & (wanted | IFF_LOOPBACK)) == wanted)
			return eReachability::LocalNetwork;
	}
	return eReachability::None;
}
