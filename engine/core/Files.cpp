/*
 * Reads, writes and lists files below one folder. Each public call that takes a path sends it
 * through PathOf, which follows links and throws if the result lies elsewhere; the work is then
 * done on the resolved path. Reading goes through a memory mapping, which Read copies into a
 * string. Write goes through a fresh file that is renamed over the old one, while Append changes
 * the file in place. A missing file is an ordinary result for the reading calls, other failures to
 * open or map it throw a FileError.
 */
#include "engine/core/Files.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <utility>

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

// The default argument takes errno at the moment of the call, so nothing that could change errno
// may come between the failed call and this one. Calls that report through an error_code pass its
// value instead.
[[noreturn]] void Fail(const std::string& what, const std::filesystem::path& path, int error = errno)
{
	throw FileError("Cannot " + what + " " + path.string() + ": " + std::strerror(error) + ".");
}

/// An open file that closes itself.
class OpenFile
{
public:
	OpenFile(const std::filesystem::path& path, int flags) : _file(::open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
	OpenFile(const OpenFile&) = delete;
	OpenFile& operator=(const OpenFile&) = delete;
	~OpenFile()
	{
		if (_file >= 0)
			::close(_file);
	}
	explicit operator bool() const { return _file >= 0; }
	int Number() const { return _file; }

	bool Write(std::string_view content) const
	{
		while (!content.empty())
		{
			// The system may take only a part: if 10 of 25 bytes are written, the loop goes on
			// with the other 15.
			const ssize_t written = ::write(_file, content.data(), content.size());
			// A signal came before anything was written; nothing is lost, so the same bytes are
			// tried again.
			if (written < 0 && errno == EINTR)
				continue;
			if (written < 0)
				return false;
			content.remove_prefix(static_cast<size_t>(written));
		}
		return true;
	}

private:
	int _file;
};

void MakeFolderFor(const std::filesystem::path& path)
{
	std::error_code error;
	// A folder that exists already is no error. The last part of the path is the file's own name
	// and is not made.
	std::filesystem::create_directories(path.parent_path(), error);
	if (error)
		Fail("make the folder of", path, error.value());
}

/// The path with its links followed: one inside a folder may point outside. Empty if that cannot be done.
std::filesystem::path Resolve(const std::filesystem::path& path)
{
	// What does not exist is no error, but what another thread deletes at this very moment is: then look again.
	for (int attempt = 0; attempt < 10; ++attempt)
	{
		std::error_code error;
		const std::filesystem::path resolved = std::filesystem::weakly_canonical(path, error);
		if (!error)
			return resolved;
		// Other errors, such as links that lead in a circle, do not pass by waiting. The empty
		// path then makes PathOf refuse.
		if (error != std::errc::no_such_file_or_directory)
			break;
	}
	return {};
}

} // namespace

// The source is left with a null pointer, so that only one of the two objects unmaps the memory.
MappedFile::MappedFile(MappedFile&& other) noexcept
	: _data(std::exchange(other._data, nullptr)), _size(std::exchange(other._size, 0)), _time(other._time)
{
}

MappedFile& MappedFile::operator=(MappedFile&& other) noexcept
{
	// The old mapping moves into `other`, which unmaps it when it is destroyed. Assigning an
	// object to itself changes nothing.
	std::swap(_data, other._data);
	std::swap(_size, other._size);
	std::swap(_time, other._time);
	return *this;
}

MappedFile::~MappedFile()
{
	if (_data)
		::munmap(const_cast<char*>(_data), _size);
}

std::optional<MappedFile> MappedFile::Open(const std::filesystem::path& path)
{
	const OpenFile file(path, O_RDONLY);
	struct stat state
	{
	};
	// ENOTDIR means that a plain file stands where the path needs a folder, so nothing can exist
	// below it either.
	if (!file && (errno == ENOENT || errno == ENOTDIR))
		return std::nullopt;
	if (!file || ::fstat(file.Number(), &state) != 0)
		Fail("read", path);
	// A folder can be opened for reading too, but it has no content to map and counts as no file.
	if (!S_ISREG(state.st_mode))
		return std::nullopt;
	MappedFile mapped;
	mapped._time = int64_t(state.st_mtim.tv_sec) * 1'000'000'000 + state.st_mtim.tv_nsec;
	// mmap refuses a length of zero. The data pointer stays null, which the destructor takes as
	// nothing to unmap.
	if (state.st_size == 0) // nothing to map, but a file all the same
		return mapped;
	// The mapping outlasts the descriptor, which is closed when this function returns.
	void* data = ::mmap(nullptr, static_cast<size_t>(state.st_size), PROT_READ, MAP_PRIVATE, file.Number(), 0);
	if (data == MAP_FAILED)
		Fail("map", path);
	mapped._data = static_cast<const char*>(data);
	mapped._size = static_cast<size_t>(state.st_size);
	return mapped;
}

void MappedFile::ReleasePages() const
{
	if (_data)
		::madvise(const_cast<char*>(_data), _size, MADV_DONTNEED);
}

Files::Files(const std::filesystem::path& folder)
{
	std::error_code error;
	std::filesystem::create_directories(folder, error);
	// PathOf compares resolved paths with this one, so links in the folder's own path must be
	// followed here too. A success clears an error left by the line above.
	_folder = std::filesystem::canonical(folder, error);
	if (error)
		Fail("use the folder", folder, error.value());
}

std::filesystem::path Files::UserFolder(std::string_view name)
{
	// A relative XDG_DATA_HOME is passed over. With no HOME either, the path starts at the working
	// directory.
	if (const char* data = std::getenv("XDG_DATA_HOME"); data && data[0] == '/')
		return std::filesystem::path(data) / name;
	const char* home = std::getenv("HOME");
	return std::filesystem::path(home && home[0] ? home : ".") / ".local/share" / name;
}

std::filesystem::path Files::PathOf(std::string_view path) const
{
	// Joining with an absolute path would drop the folder in front, and a zero byte would end the
	// name early in the system calls.
	const bool odd = path.starts_with('/') || path.find('\0') != std::string_view::npos;
	const std::filesystem::path full = odd ? std::filesystem::path() : Resolve(_folder / path);
	// Compares whole parts, not characters: for the folder /data/game, "../game2/x" becomes
	// /data/game2/x and differs at "game2". An empty path from Resolve differs at the first part.
	const auto [end, _] = std::mismatch(_folder.begin(), _folder.end(), full.begin(), full.end());
	if (odd || end != _folder.end())
		throw FileError("The path '" + std::string(path) + "' leads out of the data folder.");
	return full;
}

bool Files::Exists(std::string_view path) const
{
	std::error_code error;
	return std::filesystem::exists(PathOf(path), error);
}

std::optional<uint64_t> Files::SizeOf(std::string_view path) const
{
	std::error_code error;
	const std::filesystem::path full = PathOf(path);
	if (!std::filesystem::is_regular_file(full, error))
		return std::nullopt;
	// The file may vanish after the check above; that also gives nullopt.
	const uint64_t size = std::filesystem::file_size(full, error);
	return error ? std::nullopt : std::optional(size);
}

std::optional<std::string> Files::Read(std::string_view path) const
{
	const auto mapped = Map(path);
	return mapped ? std::optional<std::string>(mapped->View()) : std::nullopt;
}

std::optional<MappedFile> Files::Map(std::string_view path) const { return MappedFile::Open(PathOf(path)); }

void Files::Write(std::string_view path, std::string_view content) const
{
	const std::filesystem::path full = PathOf(path);
	MakeFolderFor(full);
	static std::atomic<unsigned> count{ 0 }; // two threads may write the same file
	// Lies beside the target, since a rename cannot cross file systems. The process id and the
	// counter keep names apart: "a.txt.new4711-0", then "a.txt.new4711-1".
	const std::filesystem::path fresh = full.string() + ".new" + std::to_string(::getpid()) + "-" + std::to_string(count++);
	bool done = false;
	{
		const OpenFile file(fresh, O_WRONLY | O_CREAT | O_TRUNC);
		// The content must be on the disk before the name is, or a power cut leaves an empty file under the old name.
		done = file && file.Write(content) && ::fsync(file.Number()) == 0;
	}
	if (!done || ::rename(fresh.c_str(), full.c_str()) != 0)
	{
		// Kept before unlink, which may set errno itself.
		const int error = errno;
		::unlink(fresh.c_str());
		Fail("write", full, error);
	}
	// Syncing the folder makes the rename itself last through a power cut. The new content is in
	// place by now, so a failure here is not reported.
	const OpenFile folder(full.parent_path(), O_RDONLY | O_DIRECTORY);
	if (folder)
		::fsync(folder.Number());
}

void Files::Append(std::string_view path, std::string_view content) const
{
	const std::filesystem::path full = PathOf(path);
	MakeFolderFor(full);
	// O_APPEND puts each write at the present end of the file. Unlike Write, a failure midway
	// leaves the part already written.
	const OpenFile file(full, O_WRONLY | O_CREAT | O_APPEND);
	if (!file || !file.Write(content))
		Fail("write", full);
}

bool Files::Rename(std::string_view from, std::string_view to) const
{
	const std::filesystem::path source = PathOf(from), target = PathOf(to);
	// Checked before the target's folder is made, so that a missing source leaves no empty folders
	// behind.
	if (!Exists(from))
		return false;
	MakeFolderFor(target);
	if (::rename(source.c_str(), target.c_str()) != 0)
		Fail("rename", source);
	return true;
}

bool Files::Delete(std::string_view path) const
{
	const std::filesystem::path full = PathOf(path);
	// An empty path or "." resolves to the folder itself, and remove_all would empty it
	// completely.
	if (full == _folder)
		throw FileError("The data folder itself is not deleted.");
	std::error_code error;
	const auto count = std::filesystem::remove_all(full, error);
	if (error)
		Fail("delete", full, error.value());
	return count > 0;
}

std::vector<FileEntry> Files::List(std::string_view folder) const
{
	std::vector<FileEntry> entries;
	std::error_code error;
	// A missing folder sets the error at once and gives an empty list; an error on the way ends it
	// with the entries found so far.
	for (std::filesystem::directory_iterator at(PathOf(folder), error), end; !error && at != end; at.increment(error))
	{
		std::error_code unreadable; // a file may vanish while we look
		const bool isFolder = at->is_directory(unreadable);
		const uint64_t size = isFolder ? 0 : at->file_size(unreadable);
		// An entry whose kind or size cannot be read is left out, and the listing goes on.
		if (!unreadable)
			entries.push_back({ at->path().filename().string(), isFolder, size });
	}
	std::sort(entries.begin(), entries.end(), [](const FileEntry& a, const FileEntry& b) { return a.name < b.name; });
	return entries;
}
