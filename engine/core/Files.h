/// Files in one folder. Whatever a path says, nothing outside that folder is ever read or written: paths come from
/// manifests and servers as well.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

class FileError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

/// A memory-mapped file, read only. It stays readable after the file was replaced or deleted.
class MappedFile
{
public:
	MappedFile() = default;
	MappedFile(MappedFile&& other) noexcept;
	MappedFile& operator=(MappedFile&& other) noexcept;
	~MappedFile();

	/// Nullopt when there is no such file.
	static std::optional<MappedFile> Open(const std::filesystem::path& path);

	std::string_view View() const { return { _data, _size }; }
	/// When it was last written to, in nanoseconds since 1970.
	int64_t Time() const { return _time; }
	/// Gives the memory of what was read so far back. Whoever reads it again gets it from the disk.
	void ReleasePages() const;

private:
	const char* _data = nullptr;
	size_t _size = 0;
	int64_t _time = 0;
};

struct FileEntry
{
	std::string name;
	bool isFolder = false;
	uint64_t size = 0;
};

class Files
{
public:
	/// Makes the folder when it is missing.
	explicit Files(const std::filesystem::path& folder);

	/// Where programs keep their data for this user: "~/.local/share/NAME" unless the system says otherwise.
	static std::filesystem::path UserFolder(std::string_view name);

	const std::filesystem::path& Folder() const { return _folder; }
	/// The full path of a file in the folder. Throws a FileError for a path that leads out of it.
	std::filesystem::path PathOf(std::string_view path) const;

	bool Exists(std::string_view path) const;
	/// Bytes in the file; nullopt when there is no such file.
	std::optional<uint64_t> SizeOf(std::string_view path) const;
	/// Nullopt when there is no such file.
	std::optional<std::string> Read(std::string_view path) const;
	std::optional<MappedFile> Map(std::string_view path) const;

	/// Replaces the whole file or leaves it as it was, whatever happens in between. Makes missing folders.
	void Write(std::string_view path, std::string_view content) const;
	void Append(std::string_view path, std::string_view content) const;
	/// Replaces a file that has the new name. False when there is nothing to rename.
	bool Rename(std::string_view from, std::string_view to) const;
	/// Deletes a file, or a folder with all that it holds. False when there was nothing.
	bool Delete(std::string_view path) const;

	/// Names in a folder, sorted; empty when there is no such folder.
	std::vector<FileEntry> List(std::string_view folder = {}) const;

private:
	std::filesystem::path _folder;
};
