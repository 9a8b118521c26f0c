/// The tree that the game and patch servers read. Files that are right already are left alone; what no longer belongs to
/// the tree is deleted.
#pragma once

#include "engine/core/Files.h"

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

class Tree
{
public:
	void Add(const std::string& path, std::string content) { _contents[path] = std::move(content); }
	/// A file that lies elsewhere. It takes no room of its own where the disk allows that.
	void AddFile(const std::string& path, std::filesystem::path file) { _files[path] = std::move(file); }

	/// Gives the number of files that it had to write. Catalogs come last: who reads one finds all that it names.
	size_t WriteTo(const Files& target) const;
	/// Whether all files of such a list are there.
	static bool IsWhole(const Files& target, std::string_view list);
	/// The paths of all files, with "|" in between.
	std::string List() const;

private:
	std::map<std::string, std::string> _contents;
	std::map<std::string, std::filesystem::path> _files;
};
