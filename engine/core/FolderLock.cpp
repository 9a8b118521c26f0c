#include "engine/core/FolderLock.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

FolderLock::FolderLock(const std::filesystem::path& folder)
{
	std::error_code ignored;
	std::filesystem::create_directories(folder, ignored);
	if (::access(folder.c_str(), W_OK | X_OK) != 0)
		return;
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
