/*
 * Finds bundles in the package or the cache folder, checks them against their hash, and downloads
 * those that are absent. Fetch makes or joins a BundleTransfer for each missing bundle, and Poll
 * moves it on: first the request, then a check on another thread, where Adopt renames the file
 * into place and enters it among the open bundles. The store keeps only weak pointers to
 * transfers, so they live as long as a Download holds them. The open bundles are guarded by a
 * mutex and the work on one bundle by CheckLock, but the list of transfers has no lock and belongs
 * to one thread.
 */
#include "engine/asset/BundleStore.h"

#include "engine/core/Codecs.h"
#include "engine/core/Log.h"
#include "engine/core/Parallel.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <condition_variable>
#include <future>
#include <set>

namespace
{

constexpr int kSideBySide = 4;

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

eDownloadFault FaultOf(const HttpAnswer& answer)
{
	switch (answer.result)
	{
	case eHttpResult::Success:
		return eDownloadFault::None;
	case eHttpResult::ConnectionError:
		return eDownloadFault::NoConnection;
	case eHttpResult::ProtocolError:
		// The server is there but unwell; a moment later it may have recovered.
		return answer.code >= 500 ? eDownloadFault::NoConnection : eDownloadFault::Missing;
	// More bytes than the catalog announced cannot be the wanted bundle, so another attempt may
	// help; any other failure to take in the data is put down to storage.
	case eHttpResult::DataProcessingError:
		return answer.isTooLong ? eDownloadFault::Damaged : eDownloadFault::NoRoom;
	}
	return eDownloadFault::NoConnection;
}

/// The packaged bundles that this program has found whole. A player starts one game, but a test program starts hundreds, each
/// with an empty cache, and each would read everything again.
class WholeFiles
{
public:
	// Takes a lock because Missing checks several bundles at once.
	bool Knows(const std::string& hash, const std::string& version)
	{
		const std::lock_guard lock(_mutex);
		return _files.contains({ hash, version });
	}
	void Remember(const std::string& hash, const std::string& version)
	{
		const std::lock_guard lock(_mutex);
		_files.emplace(hash, version);
	}

private:
	std::mutex _mutex;
	std::set<std::pair<std::string, std::string>> _files;
};
// Shared by all stores of the process. An entry counts only for the same hash together with the
// same size, time and path.
WholeFiles packagedFiles;

/// A lock on one bundle of one store. Whoever wants a bundle that another thread is hashing waits, instead of hashing it too.
class CheckLock
{
public:
	CheckLock(const BundleStore& store, const std::string& place) : _key(&store, place)
	{
		std::unique_lock lock(_mutex);
		// The predicate claims the key itself: insert reports true only to the thread that put it
		// in, so test and claim are one step. A thread that asks for a key it already holds would
		// wait forever, which is why Find and Adopt call Delete, and not Forget, while they hold
		// one.
		_released.wait(lock, [this] { return _held.insert(_key).second; });
	}
	~CheckLock()
	{
		const std::lock_guard lock(_mutex);
		_held.erase(_key);
		// All keys share one condition, so waking a single waiter might pick one that waits for
		// another bundle.
		_released.notify_all();
	}
	CheckLock(const CheckLock&) = delete;
	CheckLock& operator=(const CheckLock&) = delete;

private:
	using Key = std::pair<const BundleStore*, std::string>;

	Key _key;
	inline static std::mutex _mutex;
	inline static std::condition_variable _released;
	inline static std::set<Key> _held;
};

} // namespace

/// One bundle on its way, shared by all downloads that want it.
class BundleTransfer
{
public:
	BundleTransfer(BundleStore& store, const BundleInfo& bundle)
		: _store(store), _bundle(bundle), _there(store.PartOf(bundle)), _size(bundle.size - _there)
	{
	}

	const BundleInfo& What() const { return _bundle; }
	bool IsDone() const { return _state == Done || _state == Failed; }
	bool IsWorking() const { return _state == Receiving || _state == Checking; }
	eDownloadFault Fault() const { return _state == Failed ? _fault : eDownloadFault::None; }
	const std::string& Error() const { return _error; }
	/// What an earlier run has left is not counted.
	uint64_t Size() const { return _size; }
	uint64_t Received() const
	{
		if (_state == Done || _state == Checking)
			return _size;
		const uint64_t received = _request.Received();
		// With 300 bytes there at the beginning, a count of 450 gives 150. A count below 300 gives
		// 0 instead of wrapping round.
		return received > _there ? std::min(received - _there, _size) : 0;
	}

	void Advance(bool mayStart)
	{
		// These are separate steps and no else chain: a transfer whose answer is there goes from
		// Receiving to Checking, and perhaps further, in a single call.
		if (_state == Waiting && mayStart && Now() >= _notBefore)
			TryStart();
		if (_state == Receiving)
			Receive();
		if (_state == Checking && _check.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
		{
			// get() empties the future, so the result can be fetched once only; the state changes
			// right after it either way.
			if (_check.get())
				_state = Done;
			else
				TryAgain(eDownloadFault::Damaged, "What arrived is damaged");
		}
	}

	/// The check runs in the store, which is about to go.
	void Abandon()
	{
		if (_check.valid())
			_check.wait();
		_request.Cancel();
		// A finished transfer keeps its outcome. The others must fail, or a Download that still
		// holds them would never be done.
		if (!IsDone())
			Fail(eDownloadFault::NoConnection, "The download was ended");
	}

private:
	enum eState
	{
		Waiting,
		Receiving,
		Checking,
		Done,
		Failed
	};

	void TryStart()
	{
		try
		{
			Start();
		}
		catch (const FileError& error)
		{
			Fail(eDownloadFault::NoRoom, error.what());
		}
	}

	void Start()
	{
		if (!_bundle.packaged.empty())
			return Fail(eDownloadFault::Damaged, "It came with the game, and is missing or damaged");
		if (!_store._files)
			return Fail(eDownloadFault::NoRoom, "There is no folder for downloads");
		const std::string place = BundleStore::PlaceOf(_bundle) + ".new";
		if (_store._files->Exists(place)) // the last run ended between arrival and check
			return StartCheck();
		std::error_code error;
		const auto space = std::filesystem::space(_store._files->Folder(), error);
		const uint64_t there = _store._files->SizeOf(place + ".part").value_or(0);
		// A part already occupies its room: with 300 of 1000 bytes there, 700 free bytes are
		// enough. If the free space cannot be told, the download is tried all the same.
		if (!error && space.available + there < _bundle.size)
			return Fail(eDownloadFault::NoRoom, "There is no room left on this device");

		// Must be gone before the next request, or Receive would take the last failure for the
		// result of this attempt.
		_answer.reset();
		HttpRequest request;
		request.url = _bundle.url;
		request.silence = _store._patience.silence;
		request.file = _store._files->PathOf(place);
		request.fileLimit = _bundle.size;
		// The callback only puts the answer aside. Receive acts on it during Advance, so an answer
		// that comes in between changes no state.
		_request = _store._http.Send(request, [this](const HttpAnswer& answer) { _answer = answer; });
		_state = Receiving;
	}

	void Receive()
	{
		if (!_answer)
			return;
		if (_answer->IsSuccess())
			return StartCheck();
		// A part that cannot be continued would stand in the way of every later attempt.
		if (_answer->result == eHttpResult::DataProcessingError)
			_store.Delete(BundleStore::PlaceOf(_bundle) + ".new.part");
		TryAgain(FaultOf(*_answer), _answer->error);
	}

	void StartCheck()
	{
		_state = Checking;
		// Hashing would hold up the caller of Poll. The launch policy matters: a deferred task
		// would never be reported as ready, and the transfer would stay in Checking for good.
		_check = std::async(std::launch::async, [this] { return _store.Adopt(_bundle); });
	}

	void TryAgain(eDownloadFault fault, const std::string& error)
	{
		// With the default patience, the second attempt comes 1 second after the first failure,
		// the third 2 seconds after the second, and the third failure is final. A missing file is
		// not asked for again.
		++_attempts;
		if (fault == eDownloadFault::Missing || _attempts >= _store._patience.attempts)
			return Fail(fault, error);
		_state = Waiting;
		_notBefore = Now() + _store._patience.pause * (1 << (_attempts - 1));
	}

	void Fail(eDownloadFault fault, const std::string& error)
	{
		_state = Failed;
		_fault = fault;
		_error = error;
		Log::Warning("The bundle " + _bundle.name + " could not be downloaded: " + error + ".");
	}

	BundleStore& _store;
	BundleInfo _bundle;
	// The order counts: the constructor computes _size from _there, and members are initialized as
	// they are declared.
	uint64_t _there, _size;
	eState _state = Waiting;
	HttpHandle _request;
	std::optional<HttpAnswer> _answer;
	// Comes from std::async, so its destructor waits for a running check. Being declared after
	// _bundle, it is destroyed first, and the check never reads a bundle that is gone.
	std::future<std::shared_ptr<const Bundle>> _check;
	double _notBefore = 0;
	int _attempts = 0;
	eDownloadFault _fault = eDownloadFault::None;
	std::string _error;
};

// Downloads ----------------------------------------------------------------------------------------------------------

Download::Download(std::vector<std::shared_ptr<BundleTransfer>> transfers) : _transfers(std::move(transfers)) {}

// A download of nothing is done at once: all_of holds for an empty list, so it is a success as
// well, with a progress of 1.
bool Download::IsDone() const
{
	return std::all_of(_transfers.begin(), _transfers.end(), [](const auto& transfer) { return transfer->IsDone(); });
}

bool Download::IsSuccess() const { return IsDone() && Fault() == eDownloadFault::None; }

uint64_t Download::Received() const
{
	uint64_t sum = 0;
	for (const auto& transfer : _transfers)
		sum += transfer->Received();
	return sum;
}

uint64_t Download::Total() const
{
	uint64_t sum = 0;
	for (const auto& transfer : _transfers)
		sum += transfer->Size();
	return sum;
}

float Download::Progress() const
{
	const uint64_t total = Total();
	return total == 0 ? 1.0f : static_cast<float>(static_cast<double>(Received()) / static_cast<double>(total));
}

// Reports the first failed transfer in the list, possibly while others are still on their way.
// Error walks in the same order, so both speak of the same bundle unless another fails in between.
eDownloadFault Download::Fault() const
{
	for (const auto& transfer : _transfers)
		if (transfer->Fault() != eDownloadFault::None)
			return transfer->Fault();
	return eDownloadFault::None;
}

std::string Download::Error() const
{
	for (const auto& transfer : _transfers)
		if (transfer->Fault() != eDownloadFault::None)
			return transfer->Error();
	return {};
}

// The store ----------------------------------------------------------------------------------------------------------

BundleStore::BundleStore(Http& http, const std::filesystem::path& folder, DownloadPatience patience)
	: _http(http), _patience(patience)
{
	if (!folder.empty())
		_files.emplace(folder);
}

void BundleStore::Close()
{
	for (const auto& transfer : _transfers)
		if (const auto alive = transfer.lock())
			alive->Abandon();
}

std::string BundleStore::PlaceOf(const BundleInfo& bundle) { return ToLower(bundle.name) + "/" + bundle.hash; }

std::string BundleStore::NoteOf(const BundleInfo& bundle) { return PlaceOf(bundle) + ".checked"; }

bool BundleStore::WasChecked(const BundleInfo& bundle, const std::string& version) const
{
	// This way a packaged bundle is hashed once per process even without a cache folder to keep
	// notes in.
	if (!bundle.packaged.empty() && packagedFiles.Knows(bundle.hash, version))
		return true;
	try
	{
		const auto checked = _files ? _files->Read(NoteOf(bundle)) : std::nullopt;
		// NoteCheck appends, so the note may hold several versions, and the wanted one can stand
		// anywhere in it.
		return checked && checked->find(version) != std::string::npos;
	}
	catch (const FileError&) // then it is checked again, and if the disk is broken, that says so
	{
		return false;
	}
}

void BundleStore::NoteCheck(const BundleInfo& bundle, const std::string& version) const
{
	if (!bundle.packaged.empty())
		packagedFiles.Remember(bundle.hash, version);
	try
	{
		if (_files)
			_files->Append(NoteOf(bundle), version);
	}
	catch (const FileError& error)
	{
		Log::Warning("The next start checks the bundle " + bundle.name + " again: " + error.what());
	}
}

// Null means that there was no file to open; damage is thrown as an AssetError. Find and Adopt
// turn both into null for their callers.
std::shared_ptr<const Bundle> BundleStore::OpenWhole(const std::filesystem::path& path, const BundleInfo& bundle) const
{
	auto file = MappedFile::Open(path);
	if (!file)
		return nullptr;
	// A cached file of 81234 bytes with the time 500 gives "81234 500 " and a line break. The path
	// is filled in for packaged bundles only, so what Adopt notes for the ".new" file does not
	// depend on the name it has at that moment.
	const std::string version =
		std::to_string(file->View().size()) + " " + std::to_string(file->Time()) + " " + bundle.packaged.string() + "\n";
	if (!WasChecked(bundle, version))
	{
		if (Sha256(file->View()) != bundle.hash)
			throw AssetError("The bundle " + bundle.name + " is damaged.");
		file->ReleasePages(); // most of them are not needed again
		NoteCheck(bundle, version);
	}
	try
	{
		// A broken disk changes neither size nor time. The next start then finds the damage.
		const auto forgetCheck = [note = _files ? _files->PathOf(NoteOf(bundle)) : std::filesystem::path()] {
			// The lambda holds a copy of the path and not the store, because the bundle is shared
			// and may outlive it. The error code keeps remove from throwing.
			std::error_code none;
			std::filesystem::remove(note, none);
		};
		return Bundle::FromMapped(std::move(*file), forgetCheck);
	}
	catch (const AssetError& error)
	{
		throw AssetError(bundle.name + ": " + error.what());
	}
}

std::shared_ptr<const Bundle> BundleStore::Find(const BundleInfo& bundle)
{
	const std::string place = PlaceOf(bundle);
	// Taken before the look at the open bundles: a thread that had to wait here then finds what
	// the other one has opened, and does not hash it again.
	const CheckLock checking(*this, place);
	{
		const std::lock_guard lock(_mutex);
		if (const auto open = _open.find(place); open != _open.end())
			return open->second;
	}
	const bool isPackaged = !bundle.packaged.empty();
	if (!isPackaged && !_files)
		return nullptr;
	std::shared_ptr<const Bundle> found;
	try
	{
		found = OpenWhole(isPackaged ? bundle.packaged : _files->PathOf(place), bundle);
	}
	catch (const std::exception& error)
	{
		Log::Exception(error, "Opening a bundle");
		// Otherwise the damaged file would be hashed and refused at every search. A packaged file
		// does not belong to the cache and stays.
		if (!isPackaged)
			Delete(place);
	}
	if (found)
	{
		const std::lock_guard lock(_mutex);
		_open[place] = found;
	}
	return found;
}

std::vector<const BundleInfo*> BundleStore::Missing(const std::vector<const BundleInfo*>& bundles)
{
	std::vector<const BundleInfo*> each;
	{
		// Held only while the list is sifted. Find takes the same mutex, so holding it during the
		// parallel search would lock up.
		const std::lock_guard lock(_mutex);
		std::set<std::string> seen;
		for (const BundleInfo* bundle : bundles)
			if (const std::string place = PlaceOf(*bundle); !_open.contains(place) && seen.insert(place).second)
				each.push_back(bundle);
	}
	// Not vector<bool>: its elements share bytes, and the threads write neighbouring ones at the
	// same time.
	std::vector<char> isHere(each.size());
	ForEachInParallel(each.size(), [&](size_t i) { isHere[i] = Find(*each[i]) != nullptr; });
	std::vector<const BundleInfo*> missing;
	for (size_t i = 0; i < each.size(); ++i)
		if (!isHere[i])
			missing.push_back(each[i]);
	return missing;
}

uint64_t BundleStore::PartOf(const BundleInfo& bundle) const
{
	// For an unknown size of 0, the limit below would wrap round to the largest number.
	if (!_files || bundle.size == 0)
		return 0;
	const std::string place = (_files->Folder() / PlaceOf(bundle)).string();
	for (const char* ending : { ".new", ".new.part" })
	{
		std::error_code none;
		const uint64_t part = std::filesystem::file_size(place + ending, none);
		if (!none)
			return std::min(part, bundle.size - 1); // never all: whoever asks whether there is something to do must hear of it
	}
	return 0;
}

uint64_t BundleStore::SizeOf(const std::vector<const BundleInfo*>& bundles) const
{
	uint64_t sum = 0;
	// Cannot wrap round, since PartOf stays below the size, or is 0 when the size is 0.
	for (const BundleInfo* bundle : bundles)
		sum += bundle->size - PartOf(*bundle);
	return sum;
}

Download BundleStore::Fetch(const std::vector<const BundleInfo*>& bundles)
{
	std::vector<std::shared_ptr<BundleTransfer>> transfers;
	for (const BundleInfo* bundle : Missing(bundles))
	{
		std::shared_ptr<BundleTransfer> transfer;
		// Joining a transfer keeps two requests from writing the same file. A finished one is not
		// joined, so fetching again after a failure begins with fresh attempts.
		for (const auto& other : _transfers)
			if (const auto alive = other.lock(); alive && !alive->IsDone() && PlaceOf(alive->What()) == PlaceOf(*bundle))
				transfer = alive;
		if (!transfer)
		{
			transfer = std::make_shared<BundleTransfer>(*this, *bundle);
			_transfers.push_back(transfer);
		}
		transfers.push_back(std::move(transfer));
	}
	return Download(std::move(transfers));
}

void BundleStore::Poll()
{
	std::erase_if(_transfers, [](const auto& transfer) { return transfer.expired(); });
	// Everything at work is counted before anything may start, or a transfer early in the list
	// could take a place that a later one still holds.
	int working = 0;
	for (const auto& transfer : _transfers)
		if (const auto alive = transfer.lock())
			working += alive->IsWorking();
	for (const auto& transfer : _transfers)
		if (const auto alive = transfer.lock(); alive && !alive->IsDone())
		{
			const bool wasWorking = alive->IsWorking();
			alive->Advance(working < kSideBySide);
			// The difference is 1, 0 or -1, so a place that becomes free here can go to the next
			// transfer in the same round.
			working += alive->IsWorking() - wasWorking;
		}
}

bool BundleStore::IsIdle() const
{
	return std::all_of(_transfers.begin(), _transfers.end(), [](const auto& transfer) {
		const auto alive = transfer.lock();
		return !alive || alive->IsDone();
	});
}

void BundleStore::Finish(const Download& download)
{
	// The first Poll starts what is waiting before the requests are polled. The loop blocks
	// through the pauses between attempts, too, and moves other downloads along.
	for (Poll(); !download.IsDone(); Poll())
		_http.Poll(0.005);
}

std::shared_ptr<const Bundle> BundleStore::Adopt(const BundleInfo& bundle)
{
	const std::string place = PlaceOf(bundle);
	const CheckLock checking(*this, place);
	try
	{
		auto whole = OpenWhole(_files->PathOf(place + ".new"), bundle);
		// The final name is given only after the hash was right. If the program ends before that,
		// the ".new" file remains, and the next Start checks it without another download.
		if (!whole || !_files->Rename(place + ".new", place))
			return nullptr;
		const std::lock_guard lock(_mutex);
		return _open[place] = whole;
	}
	catch (const std::exception& error)
	{
		Log::Exception(error, "Checking a download");
		Delete(place + ".new");
		// Advance takes null for damage and tries again, so no exception has to travel through the
		// future.
		return nullptr;
	}
}

void BundleStore::Delete(const std::string& place) const
{
	try
	{
		_files->Delete(place);
	}
	catch (const FileError& error) // it only takes up room: nobody reads it unchecked
	{
		Log::Exception(error, "Cleaning up bundles");
	}
}

void BundleStore::Forget(const std::string& place)
{
	// A thread that is checking the file would enter it as present after it is gone.
	const CheckLock checking(*this, place);
	{
		const std::lock_guard lock(_mutex);
		_open.erase(place);
	}
	Delete(place);
}

void BundleStore::Remove(const BundleInfo& bundle)
{
	if (_files)
		Forget(PlaceOf(bundle));
}

void BundleStore::RemoveOthers(const BundleInfo& bundle)
{
	if (!_files)
		return;
	const std::string folder = ToLower(bundle.name);
	// The prefix also spares the note and the unfinished files of this version, whose names begin
	// with the same hash.
	for (const FileEntry& entry : _files->List(folder))
		if (!entry.name.starts_with(bundle.hash))
			Forget(folder + "/" + entry.name);
}

void BundleStore::RemoveAllBut(const std::vector<const BundleInfo*>& bundles)
{
	if (!_files)
		return;
	std::set<std::string> kept;
	for (const BundleInfo* bundle : bundles)
		kept.insert(PlaceOf(*bundle));
	for (const FileEntry& folder : _files->List())
	{
		bool isEmpty = true;
		for (const FileEntry& entry : _files->List(folder.name))
		{
			// In the folder "ui.a", the entry "1f3a.new.part" is cut to "ui.a/1f3a". The search
			// for the dot begins at the slash, so a dot in the folder's name does not count;
			// without a dot, the whole place is compared.
			const std::string place = folder.name + "/" + entry.name;
			// A part of a wanted bundle is wanted as well.
			if (kept.contains(place.substr(0, place.find('.', folder.name.size()))))
				isEmpty = false;
			else
				Forget(place);
		}
		if (isEmpty)
			Delete(folder.name);
	}
}
