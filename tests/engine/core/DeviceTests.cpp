/*
 * Checks what the game is told about the machine it runs on: the language, taken from a locale
 * name, and the facts gathered by Device::FromHost. The last test changes the time zone of the
 * whole process and has to put it back.
 */
#include "engine/core/Device.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <string>

TEST(Device, LanguageOfTheSystem)
{
	struct Case
	{
		const char* locale;
		eSystemLanguage expected;
	};
	// Both separators are accepted. For Chinese the script or the region decides, and without
	// either it stays plain Chinese. No locale, or the neutral "C", counts as English.
	const Case cases[] = {
		{ "ko_KR.UTF-8", eSystemLanguage::Korean },
		{ "ja", eSystemLanguage::Japanese },
		{ "es-MX", eSystemLanguage::Spanish },
		{ "zh_CN.UTF-8", eSystemLanguage::ChineseSimplified },
		{ "zh-Hans-HK", eSystemLanguage::ChineseSimplified },
		{ "zh_TW", eSystemLanguage::ChineseTraditional },
		{ "zh", eSystemLanguage::Chinese },
		{ "C.UTF-8", eSystemLanguage::English },
		{ "", eSystemLanguage::English },
		{ "fr_FR", eSystemLanguage::Other },
	};
	for (const Case& c : cases)
		EXPECT_EQ(LanguageOfLocale(c.locale), c.expected) << c.locale;
}

TEST(Device, HostKeepsThePhoneAroundItsOwnFacts)
{
	const Device host = Device::FromHost();
	EXPECT_EQ(host.system, eOperatingSystem::Android);
	EXPECT_GT(host.memoryMegabytes, 100);
	EXPECT_EQ(host.uniqueId.size(), 32u);
	// A second call has to give the same id, so it cannot be made up anew each time.
	EXPECT_EQ(host.uniqueId, Device::FromHost().uniqueId);
	EXPECT_EQ(host.region.size(), 2u);
	EXPECT_LE(std::abs(host.utcOffsetMinutes), 14 * 60);
}

TEST(Device, OffsetWithoutSummerTime)
{
	struct Case
	{
		const char* zone;
		int minutes;
	};
	// The expected minutes hold all year round, so the test gives the same result in summer and in
	// winter. Lord Howe is 10 hours and 30 minutes ahead, and its summer time adds only half an
	// hour, so taking off a fixed hour would fail.
	const Case cases[] = {
		{ "Asia/Seoul", 540 },
		{ "Europe/Berlin", 60 },
		{ "America/New_York", -300 },
		{ "Europe/Dublin", 0 },
		{ "Australia/Lord_Howe", 630 },
	};
	const char* zone = std::getenv("TZ");
	// Copied, because setenv may invalidate what getenv returned. Afterwards `zone` only tells
	// whether TZ was set at all.
	const std::string old = zone ? zone : "";
	for (const Case& c : cases)
	{
		::setenv("TZ", c.zone, 1);
		::tzset();
		EXPECT_EQ(Device::FromHost().utcOffsetMinutes, c.minutes) << c.zone;
	}
	// An unset TZ must be unset again: an empty one would mean UTC, not the zone of the machine.
	zone ? ::setenv("TZ", old.c_str(), 1) : ::unsetenv("TZ");
	::tzset();
}
