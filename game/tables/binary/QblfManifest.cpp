#include "game/tables/binary/QblfManifest.h"

#include "engine/core/Codecs.h"
#include "engine/core/JsonLimits.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace Qorbel::TableSystem
{

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(QblfManifest::TableEntry, name, hash, size)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(QblfManifest, formatVersion, tables)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(QblfKeyFile::KeyEntry, name, key, iv, hash)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(QblfKeyFile, formatVersion, tables)

template <class Record>
static std::optional<Record> Parse(std::string_view json)
{
	if (!JsonOverLimit(json).empty())
		return std::nullopt;
	try
	{
		Record record = nlohmann::json::parse(json).get<Record>();
		return record.tables.empty() ? std::nullopt : std::optional(std::move(record));
	}
	catch (const nlohmann::json::exception&)
	{
		return std::nullopt;
	}
}

template <class Entry>
static const Entry* FindByName(const std::vector<Entry>& entries, std::string_view name)
{
	const auto found = std::ranges::find(entries, name, &Entry::name);
	return found != entries.end() ? &*found : nullptr;
}

std::optional<QblfManifest> QblfManifest::FromJson(std::string_view json) { return Parse<QblfManifest>(json); }
std::string QblfManifest::ToJson(bool prettyPrint) const { return nlohmann::json(*this).dump(prettyPrint ? 2 : -1); }
const QblfManifest::TableEntry* QblfManifest::FindTable(std::string_view tableName) const
{
	return FindByName(tables, tableName);
}
std::string QblfManifest::ComputeFileHash(std::string_view bytes) { return Md5(bytes); }

std::optional<QblfKeyFile> QblfKeyFile::FromJson(std::string_view json) { return Parse<QblfKeyFile>(json); }
std::string QblfKeyFile::ToJson(bool prettyPrint) const { return nlohmann::json(*this).dump(prettyPrint ? 2 : -1); }
const QblfKeyFile::KeyEntry* QblfKeyFile::FindTable(std::string_view tableName) const { return FindByName(tables, tableName); }

void QblfKeyStore::Set(const std::string& tableName, KeyMaterial material, std::string hash)
{
	if (tableName.empty() || material.key.empty() || material.iv.empty())
		return;
	const std::lock_guard lock(_lock);
	_store[tableName] = { std::move(material), std::move(hash) };
}

void QblfKeyStore::Replace(Entries entries)
{
	const std::lock_guard lock(_lock);
	_store.swap(entries);
}

KeyMaterial QblfKeyStore::Resolve(std::string_view tableName) const
{
	const std::lock_guard lock(_lock);
	const auto found = _store.find(tableName);
	return found != _store.end() ? found->second.material : _fixed;
}

std::optional<std::string> QblfKeyStore::TryGetExpectedHash(std::string_view tableName) const
{
	const std::lock_guard lock(_lock);
	const auto found = _store.find(tableName);
	return found != _store.end() && !found->second.hash.empty() ? std::optional(found->second.hash) : std::nullopt;
}

} // namespace Qorbel::TableSystem
