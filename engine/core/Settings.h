/// The player's settings: whole numbers, decimals and texts by exact key, kept in one SQLite file.
///
/// Changes are in force at once and reach the file with `Save`. Whatever happens to the machine, nothing that a `Save`
/// confirmed is lost. Without a file the settings live in memory only, for tests. For one thread, the main one.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;

/// What there is to know about a settings file before it is opened.
enum class eSettingsFile
{
	Usable,
	Damaged,  // or emptied, while its copy has something
	Unusable, // this time: no room, no right, or no file at all but a folder
};

class Settings
{
public:
	/// In memory only.
	Settings();
	/// A damaged file is renamed, reported to the log, and replaced by its last good copy, or by an empty one.
	explicit Settings(const std::string& file);
	/// Changes nothing in the file, so that the player can be asked first.
	static eSettingsFile Examine(const std::string& file);
	/// Where `KeepCopy` puts the copy.
	static std::string CopyOf(const std::string& file) { return file + ".copy"; }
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

	/// True once everything is safe on the disk. After a failure the changes wait for the next try. A file that was damaged or
	/// removed meanwhile is written anew.
	bool Save();
	/// True from a failed `Save` to the next one that succeeds.
	bool IsBehind() const { return _isBehind; }
	/// Copies what was saved to a file beside it, which replaces a damaged one at the next start.
	bool KeepCopy();

	/// What a player has to make room in.
	std::string Folder() const;
	/// Where a damaged file was put when these settings were opened; empty when nothing was wrong.
	const std::string& SetAside() const { return _setAside; }

private:
	using Value = std::variant<int, float, std::string>;

	void Set(std::string_view key, Value value);
	bool Open();
	bool Load();
	bool IsDamaged(int error) const;
	bool HasLostAll() const;
	bool IsInPlace() const;
	void PutAside();
	bool WriteChanges();
	int Commit(); // these two give SQLite's code
	int WriteAnew();
	void Close();

	std::map<std::string, Value, std::less<>> _values;
	std::set<std::string, std::less<>> _changed; // keys whose value in the file is old
	sqlite3* _file = nullptr;
	std::string _name; // empty: in memory only, where saving has nothing to do
	std::string _setAside;
	uint64_t _inode = 0;
	bool _isLoaded = false; // or saving would replace what could not be read
	bool _isInconsistent = false;
	bool _isBehind = false;
};
