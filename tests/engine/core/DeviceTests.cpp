#include "engine/core/Device.h"

#include <gtest/gtest.h>

TEST(Device, LanguageOfTheSystem)
{
	struct Case
	{
		const char* locale;
		eSystemLanguage expected;
	};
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
	EXPECT_EQ(host.uniqueId, Device::FromHost().uniqueId);
	EXPECT_EQ(host.region.size(), 2u);
	EXPECT_LE(std::abs(host.utcOffsetMinutes), 14 * 60);
}
