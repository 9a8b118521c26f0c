/// What the game asks about the device it runs on. One plain record, handed to whoever needs it and replaceable as a
/// whole; as it stands it describes an Android phone, because the game's rules for quality and layout expect one.
#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/Math.h"

#include <string>

enum class eOperatingSystem
{
	Android,
	IPhone,
	Windows,
	Other
};
ENUM_NAMES(eOperatingSystem, Android, IPhone, Windows, Other)

enum class eReachability
{
	None,
	Carrier,
	LocalNetwork
};
ENUM_NAMES(eReachability, None, Carrier, LocalNetwork)

enum class eSystemLanguage
{
	English,
	Korean,
	Japanese,
	Spanish,
	Chinese, // without saying which script
	ChineseSimplified,
	ChineseTraditional,
	Other
};
ENUM_NAMES(eSystemLanguage, English, Korean, Japanese, Spanish, Chinese, ChineseSimplified, ChineseTraditional, Other)

struct Device
{
	eOperatingSystem system = eOperatingSystem::Android;
	std::string systemName = "Android OS 14";
	std::string model = "Dravix Phone";
	std::string uniqueId = "0123456789abcdef0123456789abcdef"; // stays the same for the life of the installation
	std::string networkAddress = "020000000000";               // of the first network card

	int memoryMegabytes = 8192;
	std::string graphicsName = "Adreno (TM) 740";
	bool hasComputeShaders = true;

	int screenWidth = 1280; // native size in pixels, lying on its side
	int screenHeight = 720;
	Vec4 notch{ 0 }; // what it and round corners take of the screen: from the left, bottom, right and top
	bool hasGyroscope = true;

	float batteryLevel = 1; // 0 to 1
	bool isCharging = false;
	eReachability reachability = eReachability::LocalNetwork;

	eSystemLanguage language = eSystemLanguage::English;
	std::string region = "US"; // two letters
	int utcOffsetMinutes = 0;  // without summer time

	/// The same phone with the id, size of memory, language, region and time zone of the machine this runs on.
	static Device FromHost();
};

/// Reads a locale such as "zh_TW.UTF-8" or "ko-KR".
eSystemLanguage LanguageOfLocale(std::string_view locale);
/// Whether this machine has any network at present.
eReachability ReadReachability();
