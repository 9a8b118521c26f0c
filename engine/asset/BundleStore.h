/// The cache of asset bundles on this device: downloads what is missing, keeps it, and hands out only what is whole.
///
/// A bundle is known by its name and the SHA-256 of its bytes. It is checked against that before anything reads it, and again
/// whenever its file has another size or time than at the last check, or a content of it could not be unpacked. So neither a
/// broken disk nor a killed download can harm: what is damaged counts as missing. What has arrived whole is never downloaded
/// again, and a download that broke off goes on where it stopped.
///
///     Shared/ui_common/1f3a…            checked when it was stored
///     Shared/ui_common/1f3a….checked    size, time and place of its file when it was found whole; packaged bundles have one, too
///     Shared/ui_common/1f3a….new        arrived, not yet checked
///     Shared/ui_common/1f3a….new.part   under way
#pragma once

#include "engine/asset/Bundle.h"
#include "engine/asset/Catalog.h"
#include "engine/asset/Download.h"
#include "engine/core/Http.h"

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

/// How long to go on with a bundle that does not come.
struct DownloadPatience
{
	int attempts = 3;
	double pause = 1;    // seconds before the second attempt; each later pause is twice as long
	double silence = 20; // a connection that brings nothing for so long counts as broken
};

class BundleStore
{
public:
	/// Without a folder nothing can be downloaded, and only packaged bundles are found.
	BundleStore(Http& http, const std::filesystem::path& folder, DownloadPatience patience = {});
	~BundleStore() { Close(); }
	/// Ends all downloads. What is here can still be read.
	void Close();

	/// Null when it is missing or damaged. May be called on any thread.
	std::shared_ptr<const Bundle> Find(const BundleInfo& bundle);
	/// Those that have to be downloaded, each once. Looks through them on all cores.
	std::vector<const BundleInfo*> Missing(const std::vector<const BundleInfo*>& bundles);
	/// What of missing bundles is still to come: parts may be here.
	uint64_t SizeOf(const std::vector<const BundleInfo*>& bundles) const;

	/// Fetches what is missing. `Poll` moves it on.
	[[nodiscard]] Download Fetch(const std::vector<const BundleInfo*>& bundles);
	/// Once a frame, after the requests have been polled.
	void Poll();
	bool IsIdle() const;
	/// For loads that must be over at once: moves everything on until the download is done.
	void Finish(const Download& download);

	void Remove(const BundleInfo& bundle);
	/// Deletes other versions of the same bundle.
	void RemoveOthers(const BundleInfo& bundle);
	/// Deletes everything that is not in the list. What is in use stays readable until it is let go.
	void RemoveAllBut(const std::vector<const BundleInfo*>& bundles);
	void RemoveAll() { RemoveAllBut({}); }

	/// Holds a folder for each bundle, named after it in small letters.
	std::filesystem::path Folder() const { return _files ? _files->Folder() : std::filesystem::path(); }

private:
	friend class BundleTransfer;

	static std::string PlaceOf(const BundleInfo& bundle);
	static std::string NoteOf(const BundleInfo& bundle);
	/// Bytes that an earlier download has left.
	uint64_t PartOf(const BundleInfo& bundle) const;
	std::shared_ptr<const Bundle> OpenWhole(const std::filesystem::path& path, const BundleInfo& bundle) const;
	/// Whether this version of its file was found whole, by this start of the game or an earlier one.
	bool WasChecked(const BundleInfo& bundle, const std::string& version) const;
	void NoteCheck(const BundleInfo& bundle, const std::string& version) const;
	/// Checks what has arrived and takes it in.
	std::shared_ptr<const Bundle> Adopt(const BundleInfo& bundle);
	void Delete(const std::string& place) const;
	void Forget(const std::string& place);

	Http& _http;
	std::optional<Files> _files;
	DownloadPatience _patience;
	std::vector<std::weak_ptr<BundleTransfer>> _transfers;

	std::mutex _mutex; // guards the open bundles
	std::map<std::string, std::shared_ptr<const Bundle>> _open;
};
