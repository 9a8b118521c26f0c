/// The two JSON files beside published binary tables, and the keys that the last patch took from them.
#pragma once

#include "game/tables/binary/QblfFormat.h"

#include <map>
#include <mutex>
#include <optional>
#include <vector>

namespace Qorbel::TableSystem
{

/// Which tables there are.
struct QblfManifest
{
	static constexpr const char* FILE_NAME = "TableManifest.json";

	struct TableEntry
	{
		std::string name; // of the file, without ".qblf"
		std::string hash;
		int64_t size = 0;
	};

	/// Null for text that cannot be read or lists no table.
	static std::optional<QblfManifest> FromJson(std::string_view json);
	std::string ToJson(bool prettyPrint) const;
	const TableEntry* FindTable(std::string_view tableName) const;
	/// MD5 in lower-case hexadecimal.
	static std::string ComputeFileHash(std::string_view bytes);

	int32_t formatVersion = 0;
	std::vector<TableEntry> tables;
};

/// Their keys. It is never written to the player's disk.
struct QblfKeyFile
{
	static constexpr const char* FILE_NAME = "TableKeys.json";

	struct KeyEntry
	{
		std::string name;
		std::string key; // Base64
		std::string iv;  // Base64
		std::string hash;
	};

	/// Null for text that cannot be read or lists no table.
	static std::optional<QblfKeyFile> FromJson(std::string_view json);
	std::string ToJson(bool prettyPrint) const;
	const KeyEntry* FindTable(std::string_view tableName) const;

	int32_t formatVersion = 0;
	std::vector<KeyEntry> tables;
};

/// Key and expected file hash of each table. Safe to use from several threads.
class QblfKeyStore
{
public:
	struct Entry
	{
		KeyMaterial material;
		std::string hash; // empty: files are not checked
	};
	using Entries = std::map<std::string, Entry, std::less<>>;

	/// `fixed` serves every table that has no key of its own.
	explicit QblfKeyStore(KeyMaterial fixed) : _fixed(std::move(fixed)) {}

	/// Does nothing without a name, a key or an IV.
	void Set(const std::string& tableName, KeyMaterial material, std::string hash = {});
	/// Replaces all entries at once, so that no load in between finds its key missing.
	void Replace(Entries entries);
	void Clear() { Replace({}); }

	KeyMaterial Resolve(std::string_view tableName) const;
	std::optional<std::string> TryGetExpectedHash(std::string_view tableName) const;

private:
	const KeyMaterial _fixed;
	mutable std::mutex _lock;
	Entries _store;
};

} // namespace Qorbel::TableSystem
