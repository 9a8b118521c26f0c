/// Brings the binary tables on disk up to those of a content server, and their keys into the loader's key store.
#pragma once

#include "game/tables/binary/QblfTableLoader.h"

class Clock;
class Http;

namespace Qorbel::TableSystem
{

class QblfPatcher
{
public:
	static constexpr int MANIFEST_TIMEOUT_SECONDS = 30;
	static constexpr int TABLE_TIMEOUT_SECONDS = 120;

	/// Whoever owns `http` polls it.
	QblfPatcher(const QblfTableLoader& loader, Http& http, const Clock& clock) : _loader(loader), _http(http), _clock(clock) {}

	/// True when every table is current. After false some files may be new already, but manifest and keys are the old ones:
	/// the next patch fetches those files again. `cdnBaseUrl` ends with "/". One patch at a time.
	TaskOf<bool> PatchTablesAsync(std::string cdnBaseUrl);

private:
	TaskOf<std::optional<QblfKeyStore::Entries>> FetchAndValidateKeyFileAsync(std::string cdnBaseUrl, QblfManifest remote);
	TaskOf<bool> DownloadAndCommitTableAsync(std::string cdnBaseUrl, QblfManifest::TableEntry entry);
	TaskOf<std::optional<std::string>> DownloadTextAsync(std::string url, int timeoutSeconds);
	/// An address that no cache has seen.
	std::string FreshAddress(const std::string& cdnBaseUrl, const char* file) const;

	const QblfTableLoader& _loader;
	Http& _http;
	const Clock& _clock;
};

} // namespace Qorbel::TableSystem
