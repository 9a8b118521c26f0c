/// The player's settings: whole numbers, decimals and texts by exact key, kept in one SQLite file.
///
/// Changes are in force at once and reach the file with `Save`. Whatever happens to the machine, nothing that a `Save`
/// confirmed is lost. Without a file the settings live in memory only, for tests. For one thread, the main one.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;

class Settings
{
public:
	/// In memory only.
	Settings();
	/// A damaged file is renamed, reported to the log, and replaced by an empty one.
	explicit Settings(const std::string& file);
	/// Saves what is left to save.
	~Settings();
	Settings(const Settings&) = delete;
	Settings& operator=(const Settings&) = delete;

	bool Has(std::string_view key) const;
	/// The stored value, or `missing` when there is none of this kind. Reading never stores anything.
	int GetInt(std::string_view key, int missing = 0) const;
	float GetFloat(std::string_view key, float missing = 0) const;
	std::string GetText(std::string_view key, std::string_view missing = {}) const;

	void SetInt(std::string_view key, int value);
	void SetFloat(std::string_view key, float value);
	void SetText(std::string_view key, std::string_view value);
	void Delete(std::string_view key);
	void DeleteAll();

	/// True once everything is safe on the disk. After a failure the changes wait for the next try.
	bool Save();

	/// Where a damaged file was put when these settings were opened; empty when nothing was wrong.
	const std::string& SetAside() const { return _setAside; }

private:
	using Value = std::variant<int, float, std::string>;

	void Set(std::string_view key, Value value);
	bool Open(const std::string& file);
	bool Load();
	void PutAside(const std::string& file);
	bool WriteChanges();
	void Close();

	std::map<std::string, Value, std::less<>> _values;
	std::set<std::string, std::less<>> _changed; // keys whose value in the file is old
	sqlite3* _file = nullptr;
	std::string _setAside;
	bool _onDisk = false; // false: in memory only, where saving has nothing to do
	bool _damaged = false;
};
