/// What was decided when the game was built: its versions, servers, limits and the fonts of each language.
///
/// Comes from the built-in file "System/Config"; a value that the file leaves out keeps the default written here.
#pragma once

#include "schema/AppEnums.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct Config
{
	/// Throws a std::runtime_error that names the value and what may stand there.
	static Config Read(std::string_view json);

	// The gate servers, one for each eServerSelectType
	std::vector<std::string> ServerAddr{ "127.0.0.1", "127.0.0.1", "----", "----", "----" };
	std::vector<uint16_t> ServerPort{ 60008, 50008, 0, 0, 0 };
	eServerSelectType _serverSelectType = eServerSelectType::InternalTest;

	// Versions
	std::string _version; // "1.2.3"
	int _storeVersion = 0;
	int _serverversionmain = 0; // of the protocol, sent with every login
	int _serverversionsub = 0;
	std::string _dateVersion;
	std::string _svnRevision;
	bool _debugBuild = false; // shows the longer version text, with the date

	// Content
	std::string _patchServerAddr; // of the patch server; scrambled when there is a key
	std::string _patchServerKey;
	bool _updateBundle = false; // content comes from the patch server, not from the files beside the program
	eResPlatform _resLoadPlatformType = eResPlatform::ios;

	// Play
	bool _network = true;             // false: the built-in offline server answers everything
	float _disconnectWaitTime = 1200; // seconds that a pause may last before the player has to log in again
	bool TutorialFlag = false;
	bool _newworkTestUUID = false; // logs in as the test account below instead of the player's own
	int64_t _testAccountUUID = 0;
	std::string _testDeviceUniqueIdentifier;

	// Languages
	eInitLanguage _initLanguage = eInitLanguage::System;
	// One for each eLANGUAGE: the font, and what is added to the size of every text
	std::vector<std::string> _listLocalizeFont{ "Font/KOR", "Font/JPN", "Font/ENG", "Font/CHT", "Font/CHT", "Font/ENG" };
	std::vector<int> _listLocalizeFontSize{ 0, 0, 0, 0, 0, 0 };

	// The loudest that each channel gets, in decibels
	float _masterMaxVolume = -1;
	float _bgmMaxVolume = -4;
	float _seMaxVolume = -8;
	float _voiceMaxVolume = -5;

	/// The gate server in use. A selection without a server throws.
	const std::string& GetSelSvrTypeAddr() const { return ServerAddr.at(static_cast<size_t>(_serverSelectType)); }
	uint16_t GetSelSvrTypePort() const { return ServerPort.at(static_cast<size_t>(_serverSelectType)); }
	/// "1.0.10" is 1010.
	int GetVersion() const;
	/// The base address of patches and content.
	std::string GetPatchAddress() const;
};

/// Scrambles, and unscrambles, with a repeated key: it hides an address from a casual look and protects nothing.
std::string EncryptDecrypt(std::string_view bytes, std::string_view key);
