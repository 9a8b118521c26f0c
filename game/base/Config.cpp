/*
 * Reads the built-in configuration from JSON into a Config. A table pairs the name of each field
 * with a small function that fills it, and Read looks up every name of the JSON there. Names that
 * are not in the table are errors, while fields that the JSON leaves out keep their defaults.
 */
#include "game/base/Config.h"

#include "engine/core/Codecs.h"
#include "engine/core/Text.h"

#include <stdexcept>

#include <nlohmann/json.hpp>

using Json = nlohmann::json;

template <class Value>
static void ReadValue(const Json& json, Value& value)
{
	// Enums stand in the JSON by name, everything else in its natural JSON form.
	if constexpr (std::is_enum_v<Value>)
		value = ParseEnum<Value>(json.get<std::string>());
	else
		json.get_to(value);
}

// The field's own name becomes the JSON name, so renaming a field changes the file format. The
// lambda captures nothing, which lets it turn into a plain function pointer.
#define READ_CONFIG(config, field) { #field, [](Config& to, const Json& json) { ReadValue(json, to.field); } },

struct ConfigField
{
	std::string_view name;
	void (*read)(Config& to, const Json& json);
};

static constexpr ConfigField kFields[] = { FOR_EACH_WITH(READ_CONFIG, _, ServerAddr, ServerPort, _serverSelectType, _version,
	_storeVersion, _serverversionmain, _serverversionsub, _dateVersion, _svnRevision, _debugBuild, _patchServerAddr,
	_patchServerKey, _updateBundle, _resLoadPlatformType, _network, _disconnectWaitTime, TutorialFlag, _newworkTestUUID,
	_testAccountUUID, _testDeviceUniqueIdentifier, _initLanguage, _listLocalizeFont, _listLocalizeFontSize, _masterMaxVolume,
	_bgmMaxVolume, _seMaxVolume, _voiceMaxVolume) };

Config Config::Read(std::string_view json)
{
	Config config;
	// Remembers the value at hand for the error message. It is still empty if the JSON itself
	// cannot be parsed, and then the message names no value.
	std::string reading;
	try
	{
		const Json values = Json::parse(json);
		for (const auto& [name, value] : values.items())
		{
			reading = name;
			const auto* field =
			    std::find_if(std::begin(kFields), std::end(kFields), [&](const ConfigField& f) { return f.name == name; });
			if (field == std::end(kFields))
				throw std::runtime_error("There is no such value.");
			field->read(config, value);
		}
	}
	catch (const std::exception& error)
	{
		throw std::runtime_error("Configuration" + (reading.empty() ? "" : ", value '" + reading + "'") + ": " + error.what());
	}
	return config;
}

int Config::GetVersion() const { return ParseInt(Replace(_version, ".", "")); }

std::string Config::GetPatchAddress() const
{
	return _patchServerKey.empty() ? _patchServerAddr : EncryptDecrypt(FromBase64(_patchServerAddr), _patchServerKey);
}

std::string EncryptDecrypt(std::string_view bytes, std::string_view key)
{
	std::string out(bytes);
	for (size_t i = 0; i < out.size() && !key.empty(); i++)
		out[i] ^= key[i % key.size()];
	return out;
}
