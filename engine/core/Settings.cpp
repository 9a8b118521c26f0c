#include "engine/core/Settings.h"

#include "engine/core/Log.h"

#include <filesystem>
#include <memory>

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{

struct Finalize
{
	void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finalize>;

Statement Prepare(sqlite3* file, const char* sql)
{
	sqlite3_stmt* statement = nullptr;
	sqlite3_prepare_v2(file, sql, -1, &statement, nullptr);
	return Statement(statement);
}

bool Run(sqlite3* file, const char* sql) { return sqlite3_exec(file, sql, nullptr, nullptr, nullptr) == SQLITE_OK; }

ino_t InodeOf(const std::string& file)
{
	struct stat status = {};
	return ::stat(file.c_str(), &status) == 0 ? status.st_ino : 0;
}

bool IsBlank(const std::string& file)
{
	struct stat status = {};
	return ::stat(file.c_str(), &status) != 0 || status.st_size == 0;
}

bool SyncFile(const std::string& name)
{
	const int file = ::open(name.c_str(), O_RDONLY | O_CLOEXEC);
	const bool isSynced = file >= 0 && ::fsync(file) == 0;
	::close(file);
	return isSynced;
}

bool BindText(const Statement& statement, int place, std::string_view text)
{
	return sqlite3_bind_text64(statement.get(), place, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8) == SQLITE_OK;
}

std::string ColumnText(const Statement& statement, int column)
{
	const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement.get(), column));
	return text ? std::string(text, static_cast<size_t>(sqlite3_column_bytes(statement.get(), column))) : std::string();
}

} // namespace

Settings::Settings() = default;

Settings::Settings(const std::string& file) : _name(file)
{
	std::error_code ignored;
	if (const fs::path folder = fs::path(file).parent_path(); !folder.empty())
		fs::create_directories(folder, ignored);
	for (int attempt = 0;; attempt++)
	{
		const bool isBlank = IsBlank(file), isOpen = Open();
		// Without room nothing can be read, which says nothing about the file.
		const bool isLost = isOpen || isBlank ? HasLostAll() : IsDamaged(sqlite3_errcode(_file));
		const bool isLast = attempt == 2; // the copy may be damaged, too: then everything starts anew
		_isLoaded = isOpen && (isLast || !isLost);
		if (!isLost || isLast)
			break;
		PutAside();
		fs::rename(CopyOf(file), file, ignored);
		Log::Error("The settings file was damaged. It is now " + _setAside + ", and " +
			(ignored ? "all settings start anew." : "its last good copy takes its place."));
	}
	if (_isLoaded)
		return;
	Log::Error("The settings in " + file +
		" cannot be used and will not be saved: " + (_file ? sqlite3_errmsg(_file) : "no memory") + ".");
	Close();
	_values.clear();
}

eSettingsFile Settings::Examine(const std::string& file)
{
	Settings settings;
	settings._name = file;
	// A blank file is left so until the player knows that there is a copy.
	if (IsBlank(file) && settings.HasLostAll())
		return eSettingsFile::Damaged;
	if (settings.Open())
		return settings.HasLostAll() ? eSettingsFile::Damaged : eSettingsFile::Usable;
	return settings.IsDamaged(sqlite3_errcode(settings._file)) ? eSettingsFile::Damaged : eSettingsFile::Unusable;
}

Settings::~Settings()
{
	Save();
	Close();
}

void Settings::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void Settings::SetFloat(std::string_view key, float value) { Set(key, value); }

void Settings::SetInt(std::string_view key, int value) { Set(key, value); }

bool Settings::Has(std::string_view key) const { return _values.contains(key); }

void Settings::Close()
{
	sqlite3_close(_file);
	_file = nullptr;
}

bool Settings::Open()
{
	Close();
	_values.clear();
	_isInconsistent = false;
	if (sqlite3_open_v2(_name.c_str(), &_file, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr) !=
		SQLITE_OK)
		return false;
	_inode = InodeOf(_name);
	sqlite3_busy_timeout(_file, 2000);
	// FULL waits for the disk at every commit: without it the last saves could be lost with the power.
	return Run(_file, "PRAGMA journal_mode = WAL") && Run(_file, "PRAGMA synchronous = FULL") &&
		Run(_file, "CREATE TABLE IF NOT EXISTS settings (key TEXT PRIMARY KEY, value) WITHOUT ROWID") &&
		Run(_file, "DELETE FROM settings WHERE 0") && Load(); // fails now if saving would fail later
}

/// Only these say that the content is bad; a full disk or a missing right is no reason to throw settings away.
bool Settings::IsDamaged(int error) const
{
	error &= 0xFF;
	// Our statements are right, so a general error means a wrong format number or schema. A wrong version in the header makes
	// the database read-only although its file is not.
	const bool isWritable =
		::access(_name.c_str(), W_OK) == 0 && ::access((fs::path(_name).parent_path() / ".").c_str(), W_OK) == 0;
	return _isInconsistent || error == SQLITE_CORRUPT || error == SQLITE_NOTADB || error == SQLITE_ERROR ||
		(error == SQLITE_READONLY && isWritable);
}

/// Some tools that clean up, and some crashes of a file system, leave an empty file.
bool Settings::HasLostAll() const { return _values.empty() && InodeOf(CopyOf(_name)) != 0; }

bool Settings::Load()
{
	// A damaged page may hide anywhere, also where no setting is read from. The quick check does not see keys out of order, with
	// which half a list cannot be found.
	const Statement check = Prepare(_file, "PRAGMA integrity_check(1)");
	if (!check || sqlite3_step(check.get()) != SQLITE_ROW)
		return false;
	if (ColumnText(check, 0) != "ok")
	{
		Log::Warning("The settings file is inconsistent: " + ColumnText(check, 0));
		_isInconsistent = true;
		return false;
	}

	const Statement rows = Prepare(_file, "SELECT key, value FROM settings");
	if (!rows)
		return false;
	int state = SQLITE_ROW;
	while ((state = sqlite3_step(rows.get())) == SQLITE_ROW)
	{
		Value& value = _values[ColumnText(rows, 0)];
		switch (sqlite3_column_type(rows.get(), 1))
		{
		case SQLITE_INTEGER:
			value = sqlite3_column_int(rows.get(), 1);
			break;
		case SQLITE_FLOAT:
			value = static_cast<float>(sqlite3_column_double(rows.get(), 1));
			break;
		default:
			value = ColumnText(rows, 1);
			break;
		}
	}
	return state == SQLITE_DONE;
}

void Settings::PutAside()
{
	Close();
	std::error_code error;
	std::string free;
	for (int number = 1; number < 1000 && (free.empty() || fs::exists(free, error)); number++)
		free = _name + ".damaged" + std::to_string(number);
	fs::rename(_name, free, error);
	// These belong to the damaged file and would spoil the new one.
	for (const char* ending : { "-wal", "-shm" })
	{
		std::error_code ignored;
		fs::rename(_name + ending, free + ending, ignored);
	}
	if (_setAside.empty())
		_setAside = free;
}

std::string Settings::Folder() const { return fs::path(_name).parent_path(); }

int Settings::GetInt(std::string_view key, int missing) const
{
	const auto found = _values.find(key);
	const int* value = found == _values.end() ? nullptr : std::get_if<int>(&found->second);
	return value ? *value : missing;
}

float Settings::GetFloat(std::string_view key, float missing) const
{
	const auto found = _values.find(key);
	const float* value = found == _values.end() ? nullptr : std::get_if<float>(&found->second);
	return value ? *value : missing;
}

std::string Settings::GetText(std::string_view key, std::string_view missing) const
{
	const auto found = _values.find(key);
	const std::string* value = found == _values.end() ? nullptr : std::get_if<std::string>(&found->second);
	return value ? *value : std::string(missing);
}

void Settings::Set(std::string_view key, Value value)
{
	const auto found = _values.find(key);
	if (found != _values.end() && found->second == value)
		return;
	if (found != _values.end())
		found->second = std::move(value);
	else
		_values.emplace(key, std::move(value));
	_changed.emplace(key);
}

void Settings::Delete(std::string_view key)
{
	const auto found = _values.find(key);
	if (found == _values.end())
		return;
	_values.erase(found);
	_changed.emplace(key);
}

void Settings::DeleteAll()
{
	for (const auto& [key, value] : _values)
		_changed.insert(key);
	_values.clear();
}

bool Settings::WriteChanges()
{
	const Statement put = Prepare(_file, "INSERT OR REPLACE INTO settings (key, value) VALUES (?1, ?2)");
	const Statement remove = Prepare(_file, "DELETE FROM settings WHERE key = ?1");
	if (!put || !remove)
		return false;
	for (const std::string& key : _changed)
	{
		const auto found = _values.find(key);
		const Statement& statement = found == _values.end() ? remove : put;
		sqlite3_reset(statement.get());
		bool bound = BindText(statement, 1, key);
		if (found != _values.end())
		{
			if (const int* number = std::get_if<int>(&found->second))
				bound = bound && sqlite3_bind_int(put.get(), 2, *number) == SQLITE_OK;
			else if (const float* decimal = std::get_if<float>(&found->second))
				bound = bound && sqlite3_bind_double(put.get(), 2, *decimal) == SQLITE_OK;
			else
				bound = bound && BindText(put, 2, std::get<std::string>(found->second));
		}
		if (!bound || sqlite3_step(statement.get()) != SQLITE_DONE)
			return false;
	}
	return true;
}

bool Settings::Save()
{
	if (_name.empty() || (_changed.empty() && !_isBehind))
		return true;
	if (!_isLoaded)
		return false; // said so when it was opened
	int error = _file && IsInPlace() ? Commit() : SQLITE_OK;
	if (IsDamaged(error))
	{
		PutAside();
		Log::Error("The settings file was damaged while in use. It is now " + _setAside + ", and is written anew.");
	}
	if (!_file || !IsInPlace())
		error = WriteAnew();
	_isBehind = error != SQLITE_OK;
	return !_isBehind;
}

int Settings::Commit()
{
	if (Run(_file, "BEGIN IMMEDIATE") && WriteChanges() && Run(_file, "COMMIT"))
	{
		_changed.clear();
		return SQLITE_OK;
	}
	const int error = sqlite3_errcode(_file); // before the rollback sets its own
	Log::Error(std::string("The settings could not be saved: ") + sqlite3_errmsg(_file) + ".");
	Run(_file, "ROLLBACK");
	return error == SQLITE_OK ? SQLITE_IOERR : error;
}

/// SQLite goes on writing to a file that was deleted or replaced under its hands.
bool Settings::IsInPlace() const { return InodeOf(_name) == _inode; }

/// Memory has everything, so a file that is lost while the game runs costs nothing.
int Settings::WriteAnew()
{
	std::map<std::string, Value, std::less<>> values = std::move(_values);
	const bool isOpen = Open();
	for (const auto* each : { &_values, &values })
		for (const auto& [key, value] : *each)
			_changed.insert(key);
	_values = std::move(values);
	if (isOpen)
		return Commit();
	Close();
	return SQLITE_CANTOPEN;
}

bool Settings::KeepCopy()
{
	if (!_file || _values.empty() || !Save())
		return false;
	const std::string copy = CopyOf(_name), draft = copy + ".new";
	std::error_code error;
	fs::remove(draft, error);
	// Reads every row, so a damaged file never replaces a good copy.
	const Statement write = Prepare(_file, "VACUUM INTO ?1");
	const bool isWritten = write && BindText(write, 1, draft) && sqlite3_step(write.get()) == SQLITE_DONE && SyncFile(draft);
	if (isWritten)
		fs::rename(draft, copy, error);
	if (isWritten && !error)
		return true;
	Log::Warning("The settings could not be copied to " + copy + ".");
	fs::remove(draft, error);
	return false;
}
