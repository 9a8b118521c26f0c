/*
 * Keeps hashes and notes in one index file, and each result in a file named by its key. The
 * constructor reads the old index into `_before` and `notes`; a run fills `_now` and `_used`, from
 * several threads if need be, and saving writes a new index from `_now` and `notes`.
 */
#include "tools/packer/Memory.h"

#include "engine/core/Text.h"

namespace
{

constexpr const char* kIndex = ".made/index";
constexpr const char* kResults = ".made/results/";

} // namespace

Memory::Memory(const Files& target) : _target(target)
{
	// A line each: "source size time hash path", and "note key value".
	const std::string index = target.Read(kIndex).value_or("");
	// A line that does not fit is passed over, which costs only a new hash or a repeated check.
	ForEachPiece(index, '\n', [&](std::string_view line) {
		const std::vector<std::string_view> words = Split(line, '\t');
		if (words.size() == 5 && words[0] == "source")
		{
			int64_t time = 0;
			uint64_t size = 0;
			if (TryParseUnsignedLong(words[1], size) && TryParseLong(words[2], time))
				_before[std::string(words[4])] = { size, time, std::string(words[3]) };
		}
		else if (words.size() == 3 && words[0] == "note")
			notes[std::string(words[1])] = words[2];
	});
}

// Needs no lock: `_before` does not change after the constructor.
std::optional<std::string> Memory::HashOf(const std::string& path, uint64_t size, int64_t time) const
{
	const auto source = _before.find(path);
	const bool isSame = source != _before.end() && source->second.size == size && source->second.time == time;
	return isSame ? std::optional(source->second.hash) : std::nullopt;
}

void Memory::SetHash(const std::string& path, uint64_t size, int64_t time, const std::string& hash)
{
	const std::lock_guard lock(_mutex);
	_now[path] = { size, time, hash };
}

std::filesystem::path Memory::Result(std::string_view key)
{
	{
		// Asking is what marks a result as used. Has therefore protects it from Save as well.
		const std::lock_guard lock(_mutex);
		_used.emplace(key);
	}
	return _target.Folder() / (kResults + std::string(key));
}

void Memory::Write(std::string_view key, std::string_view content)
{
	Result(key);
	_target.Write(kResults + std::string(key), content);
}

void Memory::SaveResults() const
{
	std::string index;
	for (const auto& [path, source] : _now)
		index += "source\t" + std::to_string(source.size) + "\t" + std::to_string(source.time) + "\t" + source.hash + "\t" +
			path + "\n";
	// The constructor accepts a note only as three words, so keys and values must hold neither
	// tabs nor line ends.
	for (const auto& [key, value] : notes)
		index += "note\t" + key + "\t" + value + "\n";
	_target.Write(kIndex, index);
}

void Memory::Save() const
{
	SaveResults();
	for (const FileEntry& result : _target.List(kResults))
		if (!_used.contains(result.name))
			_target.Delete(kResults + result.name);
}
