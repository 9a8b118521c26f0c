/// An exclusive lock on a data folder, so that two copies of the program never write to one, and no other user looks into it. It
/// ends with the process, however that ends.
#pragma once

#include <filesystem>

enum class eFolderLock
{
	Held,
	HeldByAnother,
	NotWritable,
};

class FolderLock
{
public:
	/// Makes the folder if it is missing, and closes it to other users.
	explicit FolderLock(const std::filesystem::path& folder);
	~FolderLock();
	FolderLock(const FolderLock&) = delete;
	FolderLock& operator=(const FolderLock&) = delete;

	eFolderLock State() const { return _state; }

private:
	int _file = -1;
	eFolderLock _state = eFolderLock::NotWritable;
};
