/// Reads settings from JSON. Only the generated Settings.cpp includes this.
///
/// Members of enumerations are written by name, colours as "#RRGGBB" or "#RRGGBBAA", vectors as [x, y, z], and curves as
/// a list of [time, value, slope before, slope after].
#pragma once

#include "engine/core/Curve.h"
#include "engine/core/JsonLimits.h"
#include "engine/core/Suggest.h"
#include "game/tables/SettingsError.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <array>
#include <limits>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <vector>

// Each setting goes through operator(), which picks a Read by the setting's type. A bad value adds
// a Fault instead of throwing, so one run reports all faults. Each nested object gets a reader of
// its own that adds to the same list.
class SettingsReader
{
public:
	using Json = nlohmann::json;

	struct Fault
	{
		std::string path; // of the setting: "InitMailList[0].kRewardType"
		std::string text;
	};

	// Keeps references to `in` and `faults`, so both must outlive the reader. The path goes in
	// front of names as it is: empty at the top, else ending in ".".
	SettingsReader(const Json& in, std::string path, std::vector<Fault>& faults)
		: _in(in), _path(std::move(path)), _faults(faults)
	{
	}

	// Not inlined: hundreds of settings share a dozen types.
	[[gnu::noinline]] void operator()(const char* name, auto& setting)
	{
		// Noted even if the file lacks it, for FindStrangers also offers these names as
		// suggestions.
		_asked.insert(name);
		// A setting that the file leaves out is no fault and keeps the value it had.
		if (const auto found = _in.find(name); found != _in.end())
			Read(*found, _path + name, setting);
	}

	/// After all settings were asked for: what else the file names.
	void FindStrangers()
	{
		// Before Fields has run, this would report good settings as strangers.
		for (const auto& [name, value] : _in.items())
			if (!_asked.contains(name))
				_faults.push_back({ _path + name,
					"There is no such setting. " + Suggest(name, { _asked.begin(), _asked.end() }, "Write one of: ") });
	}

private:
	void Wrong(const std::string& path, const std::string& wanted, const Json& value)
	{
		_faults.push_back({ path, "Must be " + wanted + ", not " + value.dump().substr(0, 60) + "." });
	}

	void Read(const Json& value, const std::string& path, bool& out)
	{
		value.is_boolean() ? void(out = value.get<bool>()) : Wrong(path, "true or false", value);
	}
	void Read(const Json& value, const std::string& path, float& out)
	{
		// Whole numbers pass too: 3 is read as 3.0.
		value.is_number() ? void(out = value.get<float>()) : Wrong(path, "a number", value);
	}
	void Read(const Json& value, const std::string& path, std::string& out)
	{
		value.is_string() ? void(out = value.get<std::string>()) : Wrong(path, "a text", value);
	}

	// For bool the plain overload above wins, as it does over a template that matches equally
	// well.
	template <std::integral T>
	void Read(const Json& value, const std::string& path, T& out)
	{
		const int64_t number = value.is_number_integer() ? value.get<int64_t>() : 0;
		// Compared before narrowing: for a uint8_t, 300 is a fault and does not become 44. 3.0 is
		// refused too, as the parser holds it as a float.
		if (!value.is_number_integer() || number < static_cast<int64_t>(std::numeric_limits<T>::min()) ||
			number > static_cast<int64_t>(std::numeric_limits<T>::max()))
			return Wrong(path, "a whole number that fits", value);
		out = static_cast<T>(number);
	}

	template <NamedEnum E>
	void Read(const Json& value, const std::string& path, E& out)
	{
		if (value.is_string() && TryEnumFromName(value.get<std::string>(), out))
			return;
		std::string names;
		for (const EnumEntry& entry : MembersOf<E>())
			names += (names.empty() ? "" : ", ") + std::string(entry.name);
		Wrong(path, "one of " + names, value);
	}

	void Read(const Json& value, const std::string& path, Color& out)
	{
		if (!value.is_string() || !Color::TryFromHex(value.get<std::string>(), out))
			Wrong(path, "a colour such as \"#FF8000\"", value);
	}
	void Read(const Json& value, const std::string& path, Vec2& out) { ReadVector(value, path, out); }
	void Read(const Json& value, const std::string& path, Vec3& out) { ReadVector(value, path, out); }
	template <class Vector>
	void ReadVector(const Json& value, const std::string& path, Vector& out)
	{
		// The count must match exactly: [1, 2] for a Vec3 is a fault, and `out` keeps its old
		// value.
		if (!IsNumbers(value, static_cast<size_t>(Vector::length())))
			return Wrong(path, std::to_string(Vector::length()) + " numbers in brackets", value);
		for (int i = 0; i < Vector::length(); ++i)
			out[i] = value[static_cast<size_t>(i)].template get<float>();
	}

	void Read(const Json& value, const std::string& path, Curve& out)
	{
		// All keys are checked before the first is converted, so a curve is never half replaced.
		// An empty list passes and gives a curve without keys.
		if (!value.is_array() || !std::all_of(value.begin(), value.end(), [](const Json& key) { return IsNumbers(key, 4); }))
			return Wrong(path, "a list of [time, value, slope before, slope after]", value);
		std::vector<CurveKey> keys;
		for (const Json& key : value)
			keys.push_back({ key[0].get<float>(), key[1].get<float>(), key[2].get<float>(), key[3].get<float>() });
		out = Curve(std::move(keys));
	}
	static bool IsNumbers(const Json& value, size_t count)
	{
		return value.is_array() && value.size() == count &&
			std::all_of(value.begin(), value.end(), [](const Json& item) { return item.is_number(); });
	}

	template <class T>
	void Read(const Json& value, const std::string& path, std::vector<T>& out)
	{
		if (!value.is_array())
			return Wrong(path, "a list", value);
		// The file's list replaces the default one and is not merged with it. Items start as T(),
		// so what an item leaves out comes from there.
		out.assign(value.size(), T());
		ReadItems(value, path, out);
	}
	template <class T, size_t N>
	void Read(const Json& value, const std::string& path, std::array<T, N>& out)
	{
		// Unlike a vector, the array is not reset: what an item leaves out keeps the default of
		// that place.
		if (!value.is_array() || value.size() != N)
			return Wrong(path, "a list of " + std::to_string(N), value);
		ReadItems(value, path, out);
	}
	void ReadItems(const Json& value, const std::string& path, auto& out)
	{
		for (size_t i = 0; i < out.size(); ++i)
			Read(value[i], path + "[" + std::to_string(i) + "]", out[i]);
	}

	template <class Record>
	requires requires(Record& record, SettingsReader& reader) { Record::Fields(reader, record); }
	void Read(const Json& value, const std::string& path, Record& out)
	{
		if (!value.is_object())
			return Wrong(path, "an object", value);
		// A new reader, for names are checked object by object. With path "List[2]", its setting
		// "x" is reported as "List[2].x".
		SettingsReader reader(value, path + ".", _faults);
		Record::Fields(reader, out);
		reader.FindStrangers();
	}

	const Json& _in;
	std::string _path;
	std::vector<Fault>& _faults;
	std::set<std::string, std::less<>> _asked;
};

inline std::string LineAt(std::string_view json, size_t position)
{
	return std::to_string(1 + std::count(json.begin(), json.begin() + static_cast<std::ptrdiff_t>(position), '\n'));
}

/// The line of each setting, by its path.
inline std::map<std::string, std::string> LinesOfSettings(const std::string& json)
{
	struct Owner
	{
		std::string path;
		int next; // place in a list; -1: not one
	};
	// `owners` holds the objects and lists that are open, innermost last. A name given twice keeps
	// its last line, as the parser keeps its last value.
	std::map<std::string, std::string> lines;
	std::vector<Owner> owners;
	std::string path;
	std::istringstream in(json);
	using enum nlohmann::json::parse_event_t;
	const auto follow = [&](int, nlohmann::json::parse_event_t event, const nlohmann::json& name) {
		// Within a list, a plain value or the start of an object or list is one item. Ends must
		// not count: at array_end the list itself is still on top and would gain an item.
		const bool isItem =
			event != key && event != object_end && event != array_end && !owners.empty() && owners.back().next >= 0;
		// The top object's path is empty, so names directly in it get no dot.
		if (event == key)
			path = owners.back().path + (owners.size() > 1 ? "." : "") + name.get<std::string>();
		else if (isItem)
			path = owners.back().path + "[" + std::to_string(owners.back().next++) + "]";
		if (event == key || isItem)
			lines[path] = LineAt(json, static_cast<size_t>(in.tellg()));
		// `path` is still that of the key or item just met, which is the one that opens here.
		// Later paths are built from the owner, so a stale `path` after an end does no harm.
		if (event == object_start || event == array_start)
			owners.push_back({ path, event == array_start ? 0 : -1 });
		else if (event == object_end || event == array_end)
			owners.pop_back();
		// False would make the parser discard the value.
		return true;
	};
	// Parsed only for the events. The stream tells how far the parser has read, and the last
	// `true` allows comments, as in ReadSettings.
	[[maybe_unused]] const auto whole = nlohmann::json::parse(in, follow, true, true);
	return lines;
}

// Writes good settings as it goes, so after a SettingsError `settings` may be partly filled.
template <class Settings>
void ReadSettings(std::string_view json, const std::string& file, Settings& settings)
{
	if (const std::string excess = JsonOverLimit(json); !excess.empty())
		throw SettingsError(file + ": It " + excess + ".");
	nlohmann::json in;
	try
	{
		in = nlohmann::json::parse(json, nullptr, true, true);
	}
	catch (const nlohmann::json::parse_error& error)
	{
		// The parser's message begins with its own error number and position, up to the first ":
		// "; only the rest is kept. The byte it names can lie behind the end, hence the min.
		const std::string what = error.what();
		throw SettingsError(file + ":" + LineAt(json, std::min(error.byte, json.size())) +
			": This is no JSON: " + what.substr(what.find(": ") + 2) + ".");
	}
	if (!in.is_object())
		throw SettingsError(file + ": Settings need a JSON object.");
	std::vector<SettingsReader::Fault> faults;
	SettingsReader reader(in, "", faults);
	Settings::Fields(reader, settings);
	reader.FindStrangers();
	if (faults.empty())
		return;
	// Parses a second time, but only when there are faults. Faults arise only for what the file
	// names, so at() finds each path as long as both sides build paths alike.
	const std::map<std::string, std::string> lines = LinesOfSettings(std::string(json));
	std::string text;
	for (const SettingsReader::Fault& fault : faults)
		text += (text.empty() ? "" : "\n") + file + ":" + lines.at(fault.path) + ": " + fault.path + ": " + fault.text;
	throw SettingsError(text);
}
