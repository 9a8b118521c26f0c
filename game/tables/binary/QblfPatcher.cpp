#include "game/tables/binary/QblfPatcher.h"

#include "engine/core/Clock.h"
#include "engine/core/Codecs.h"
#include "engine/core/Format.h"
#include "engine/core/Http.h"

#include <set>

namespace Qorbel::TableSystem
{

/// The server's names become file names and parts of addresses.
static bool HasPlainUniqueNames(const QblfManifest& manifest)
{
	std::set<std::string> seen;
	return std::ranges::all_of(manifest.tables, [&](const QblfManifest::TableEntry& entry) {
		const bool isPlain = !entry.name.empty() && entry.name[0] != '.' && Http::Escape(entry.name) == entry.name;
		return isPlain && seen.insert(entry.name).second;
	});
}

static std::optional<QblfKeyStore::Entries> PendingKeys(const QblfKeyFile& file, const QblfManifest& manifest)
{
	if (file.formatVersion != manifest.formatVersion || file.tables.size() != manifest.tables.size())
		return std::nullopt;
	QblfKeyStore::Entries pending;
	for (const QblfManifest::TableEntry& table : manifest.tables)
	{
		const QblfKeyFile::KeyEntry* entry = file.FindTable(table.name);
		if (!entry || entry->hash != table.hash)
			return std::nullopt;
		KeyMaterial material;
		try
		{
			material = { FromBase64(entry->key), FromBase64(entry->iv) };
		}
		catch (const CodecError&)
		{
			return std::nullopt;
		}
		if (material.key.size() != QblfSecurity::KEY_SIZE || material.iv.size() != QblfSecurity::IV_SIZE)
			return std::nullopt;
		pending[table.name] = { std::move(material), table.hash };
	}
	return pending;
}

TaskOf<bool> QblfPatcher::PatchTablesAsync(std::string cdnBaseUrl)
{
	const std::optional<std::string> text =
		co_await DownloadTextAsync(FreshAddress(cdnBaseUrl, QblfManifest::FILE_NAME), MANIFEST_TIMEOUT_SECONDS);
	const std::optional<QblfManifest> remote = QblfManifest::FromJson(text.value_or(""));
	if (!remote || remote->formatVersion != QblfFormat::FORMAT_VERSION || !HasPlainUniqueNames(*remote))
		co_return false;
	std::optional<QblfKeyStore::Entries> keys = co_await FetchAndValidateKeyFileAsync(cdnBaseUrl, *remote);
	if (!keys)
		co_return false;

	const Files& folder = _loader.Folder();
	const std::optional<QblfManifest> local = QblfManifest::FromJson(folder.Read(QblfManifest::FILE_NAME).value_or(""));
	std::vector<TaskOf<bool>> downloads;
	for (const QblfManifest::TableEntry& entry : remote->tables)
	{
		const QblfManifest::TableEntry* known = local ? local->FindTable(entry.name) : nullptr;
		if (!known || known->hash != entry.hash || !folder.Exists(QblfTableLoader::FileOf(entry.name)))
			downloads.push_back(DownloadAndCommitTableAsync(cdnBaseUrl, entry));
	}
	const auto results = co_await All(std::move(downloads));
	if (std::ranges::count(results, false) > 0)
		co_return false;

	try
	{
		folder.Write(QblfManifest::FILE_NAME, *text);
	}
	catch (const FileError&)
	{
		co_return false;
	}
	_loader.Keys().Replace(std::move(*keys));
	co_return true;
}

TaskOf<std::optional<QblfKeyStore::Entries>> QblfPatcher::FetchAndValidateKeyFileAsync(
	std::string cdnBaseUrl, QblfManifest remote)
{
	const std::optional<std::string> text =
		co_await DownloadTextAsync(FreshAddress(cdnBaseUrl, QblfKeyFile::FILE_NAME), MANIFEST_TIMEOUT_SECONDS);
	const std::optional<QblfKeyFile> file = QblfKeyFile::FromJson(text.value_or(""));
	co_return file ? PendingKeys(*file, remote) : std::nullopt;
}

TaskOf<bool> QblfPatcher::DownloadAndCommitTableAsync(std::string cdnBaseUrl, QblfManifest::TableEntry entry)
{
	const std::string file = QblfTableLoader::FileOf(entry.name);
	const std::string address = cdnBaseUrl + file + "?h=" + Http::Escape(entry.hash);
	std::optional<std::string> bytes = co_await DownloadTextAsync(address, TABLE_TIMEOUT_SECONDS);
	if (!bytes)
		co_return false;
	const auto commit = [folder = _loader.Folder(), file, hash = entry.hash, bytes = std::move(*bytes)] {
		if (QblfManifest::ComputeFileHash(bytes) != hash)
			return false;
		try
		{
			folder.Write(file, bytes); // one rename puts it in place, so a kill never loses the old table
			return true;
		}
		catch (const FileError&)
		{
			return false;
		}
	};
	co_return co_await InWorker(commit);
}

TaskOf<std::optional<std::string>> QblfPatcher::DownloadTextAsync(std::string url, int timeoutSeconds)
{
	Answer<HttpAnswer> answer;
	const HttpHandle request = _http.Get(
		std::move(url), [answer](const HttpAnswer& received) { answer.Set(received); }, timeoutSeconds);
	HttpAnswer received = co_await answer;
	co_return received.IsSuccess() ? std::optional(std::move(received.body)) : std::nullopt;
}

std::string QblfPatcher::FreshAddress(const std::string& cdnBaseUrl, const char* file) const
{
	return Format("{0}{1}?t={2}", cdnBaseUrl, file, _clock.UtcNow().Ticks());
}

} // namespace Qorbel::TableSystem
