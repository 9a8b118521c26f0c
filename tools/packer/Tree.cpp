/*
 * Brings a target folder in line with a set of paths, each standing for a file on disk or for
 * content held in memory. WriteTo places the files, then writes the contents, and deletes last, so
 * that nothing old goes before the new is there. List and IsWhole belong together: one writes the
 * paths down, the other asks whether they all exist.
 */
#include "tools/packer/Tree.h"

#include "engine/core/Text.h"

#include <set>

namespace
{

bool IsSameFile(const std::filesystem::path& a, const std::filesystem::path& b)
{
	std::error_code error;
	if (std::filesystem::equivalent(a, b, error) && !error)
		return true;
	// Sizes come first, so that the bytes are compared only when the lengths match. The error is
	// tested too, because file_size returns a number even when it fails.
	const auto size = std::filesystem::file_size(a, error);
	if (error || std::filesystem::file_size(b, error) != size || error)
		return false;
	const auto one = MappedFile::Open(a), other = MappedFile::Open(b);
	return one && other && one->View() == other->View();
}

/// Links or copies, so that the new file appears whole or not at all.
void Place(const std::filesystem::path& file, const std::filesystem::path& place)
{
	std::filesystem::create_directories(place.parent_path());
	const std::filesystem::path fresh = place.string() + ".new";
	// A leftover from a broken run would make both the link and the copy fail.
	std::filesystem::remove(fresh);
	std::error_code error;
	std::filesystem::create_hard_link(file, fresh, error);
	if (error)
		std::filesystem::copy_file(file, fresh);
	std::filesystem::rename(fresh, place);
	std::filesystem::remove(fresh); // renaming one link over another of the same file leaves both
}

void DeleteOthers(const Files& target, const std::string& folder, const std::set<std::string>& wanted)
{
	for (const FileEntry& entry : target.List(folder))
	{
		const std::string path = folder + "/" + entry.name;
		const auto next = wanted.lower_bound(path);
		const bool isWanted = next != wanted.end() && (*next == path || next->starts_with(path + "/"));
		// Asks from path + "/" because "packaged/a-b" sorts between "packaged/a" and
		// "packaged/a/x", and would hide that the folder is still needed.
		if (entry.isFolder && wanted.lower_bound(path + "/") != wanted.end() &&
			wanted.lower_bound(path + "/")->starts_with(path + "/"))
			DeleteOthers(target, path, wanted);
		else if (!isWanted)
			target.Delete(path);
	}
}

} // namespace

size_t Tree::WriteTo(const Files& target) const
{
	size_t count = 0;
	std::set<std::string> wanted;
	for (const auto& [path, file] : _files)
	{
		// Noted before the comparison, or a file that is already right would be deleted below.
		wanted.insert(path);
		if (IsSameFile(file, target.PathOf(path)))
			continue;
		Place(file, target.PathOf(path));
		++count;
	}
	for (const auto& [path, content] : _contents)
	{
		wanted.insert(path);
		if (target.Read(path) == content)
			continue;
		target.Write(path, content);
		++count;
	}
	for (const char* folder : { "packaged", "patch" })
		DeleteOthers(target, folder, wanted);
	return count;
}

std::string Tree::List() const
{
	std::vector<std::string> paths;
	for (const auto& [path, _] : _files)
		paths.push_back(path);
	for (const auto& [path, _] : _contents)
		paths.push_back(path);
	return Join(paths, "|");
}

bool Tree::IsWhole(const Files& target, std::string_view list)
{
	// An empty list does not count as whole. For the rest, a path has to exist; its content is not
	// compared.
	bool isWhole = !list.empty();
	ForEachPiece(list, '|', [&](std::string_view path) { isWhole = isWhole && target.Exists(path); });
	return isWhole;
}
