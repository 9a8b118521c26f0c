/*
 * Checks JSON settings against fixed tables of known keys and the kind of value each takes. Both
 * entry points go through Check, which reports every bad entry and returns the parsed object only
 * if there was none. CheckVersionFile wants no more than the faults, while CheckServerFile goes on
 * to hand out the content version.
 */
#include "tools/packer/ServerFiles.h"

#include "engine/core/DateTime.h"
#include "engine/core/Suggest.h"

#include <map>

#include <nlohmann/json.hpp>

namespace
{

enum class eKeyValue
{
	Text,
	Number,
	Switch,
	TextList,
	Time
};
using Keys = std::map<std::string, eKeyValue>;

// A key that is absent from the file is no fault, but one that is absent from this table is. A new
// key must be entered here before a file may use it.
const Keys kVersionKeys = { { "version-internal", eKeyValue::Text }, { "version-qa", eKeyValue::Text },
	{ "version-review", eKeyValue::Text }, { "version-review-dmm", eKeyValue::Text }, { "version-live", eKeyValue::Text } };

const Keys kServerKeys = { { "galaxy_store_version", eKeyValue::Number }, { "galaxy_server", eKeyValue::Switch },
	{ "galaxy_bundle_version", eKeyValue::Text }, { "galaxy_update_url", eKeyValue::Text },
	{ "android_store_version", eKeyValue::Number }, { "android_server", eKeyValue::Switch },
	{ "android_bundle_version", eKeyValue::Text }, { "android_update_url", eKeyValue::Text }, { "qa_build", eKeyValue::Switch },
	{ "review_build", eKeyValue::Switch }, { "tutorial_flag", eKeyValue::Switch }, { "serveraddr", eKeyValue::Text },
	{ "serverport", eKeyValue::Number }, { "ignoreui", eKeyValue::TextList }, { "nocheckdid", eKeyValue::TextList },
	{ "maintenance-starttime", eKeyValue::Time }, { "maintenance-endtime", eKeyValue::Time },
	{ "maintenance-type", eKeyValue::Text } };

/// What is expected instead; empty when the value is right.
std::string WhatIsWanted(const nlohmann::json& value, eKeyValue kind)
{
	// Only there because TryParse needs somewhere to write; the time itself is not used.
	DateTime time;
	switch (kind)
	{
	case eKeyValue::Text:
		return value.is_string() ? "" : "a text in quotes";
	case eKeyValue::Number:
		return value.is_number_integer() ? "" : "a whole number";
	case eKeyValue::Switch:
		return value.is_boolean() ? "" : "true or false";
	case eKeyValue::TextList:
		// An empty list is right as well, since all_of is true for it.
		return value.is_array() && std::all_of(value.begin(), value.end(), [](const auto& item) { return item.is_string(); })
			? ""
			: "a list of texts";
	case eKeyValue::Time:
		return value.is_string() && DateTime::TryParse(value.get<std::string>(), time)
			? ""
			: "a date and time, such as \"2026-01-31 09:00:00\"";
	}
	return {};
}

nlohmann::json Check(const SourceFile& file, const Keys& keys, Faults& faults)
{
	const std::string text = file.Read();
	// With exceptions switched off, broken JSON gives a discarded value. That is no object either,
	// so the one test below catches it together with lists and bare values.
	const nlohmann::json root = nlohmann::json::parse(text, nullptr, false);
	if (!root.is_object())
	{
		faults.Add({ file.path }, "This is no JSON object. Write { \"key\": value, … }.");
		return nullptr;
	}
	std::vector<std::string> names;
	for (const auto& [name, _] : keys)
		names.push_back(name);
	bool isGood = true;
	for (const auto& [name, value] : root.items())
	{
		const auto key = keys.find(name);
		const std::string fault =
			key == keys.end() ? "Nobody reads '" + name + "'. " + Suggest(name, names) : WhatIsWanted(value, key->second);
		if (fault.empty())
			continue;
		isGood = false;
		// The parsed value does not know its line, so the quoted name is searched for in the raw
		// text.
		faults.Add({ file.path, Faults::LineAt(text, text.find('"' + name + '"')) },
			key == keys.end() ? fault : "'" + name + "' is " + value.dump() + ". Write " + fault + ".");
	}
	// Null stands for any fault at all, so callers need not count the faults.
	return isGood ? root : nullptr;
}

} // namespace

void CheckVersionFile(const SourceFile& file, Faults& faults) { Check(file, kVersionKeys, faults); }

std::optional<std::string> CheckServerFile(const SourceFile& file, Faults& faults)
{
	const nlohmann::json root = Check(file, kServerKeys, faults);
	if (root.is_null())
		return std::nullopt;
	// The default covers a missing key. Check has already refused a value that is no string, for
	// which value() would throw.
	const std::string version = root.value("galaxy_bundle_version", "");
	// Digits with single dots between them pass, such as "0.0.1"; "v1" and "1..2" do not.
	if (version.empty() || version.find_first_not_of("0123456789.") != std::string::npos ||
		version.find("..") != std::string::npos)
	{
		faults.Add(
			{ file.path }, "The content version 'galaxy_bundle_version' is missing or odd. Write something like \"0.0.1\".");
		return std::nullopt;
	}
	return version;
}
