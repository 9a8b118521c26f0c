#include "engine/core/FolderLock.h"

#include "engine/core/Log.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

/// Other users could read saved sign-ins, and with a lock on the settings file keep the game from saving.
static void CloseToOthers(const std::filesystem::path& folder)
{
	using std::filesystem::perms;
	std::error_code error;
	const perms rights = std::filesystem::status(folder, error).permissions();
	const bool isShared = (rights & perms::sticky_bit) != perms::none; // such as /tmp, which must stay open
	if (!error && !isShared && (rights & (perms::group_all | perms::others_all)) != perms::none)
		std::filesystem::permissions(folder, perms::owner_all, error);
	if (error || isShared)
		Log::Warning("Other users may read " + folder.string() + ".");
}

FolderLock::FolderLock(const std::filesystem::path& folder)
{
	std::error_code ignored;
	std::filesystem::create_directories(folder, ignored);
	if (::access(folder.c_str(), W_OK | X_OK) != 0)
		return;
	CloseToOthers(folder);
	_file = ::open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
	if (_file < 0)
		return;
	// A file system without locks is no reason to refuse the game.
	const bool isTaken = ::flock(_file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
	_state = isTaken ? eFolderLock::HeldByAnother : eFolderLock::Held;
}

FolderLock::~FolderLock()
{
	if (_file >= 0)
		::close(_file);
}
