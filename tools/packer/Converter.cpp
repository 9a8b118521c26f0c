/*
 * Lists the converters in their order of precedence and gives them shared helpers for reading
 * sources, checking their encoding, taking paths apart and collecting quoted words.
 */
#include "tools/packer/Converter.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <set>

std::string SourceFile::Read() const
{
	const auto file = MappedFile::Open(place);
	if (!file)
		throw FileError("The file has vanished.");
	// Copied, because the mapping ends with this method.
	return std::string(file->View());
}

std::vector<std::unique_ptr<Converter>> AllConverters()
{
	std::vector<std::unique_ptr<Converter>> all;
	all.push_back(MakeAtlasConverter());
	all.push_back(MakePictureConverter());
	all.push_back(MakeModelConverter());
	all.push_back(MakeTableConverter());
	all.push_back(MakeSettingsConverter());
	all.push_back(MakeStoryConverter());
	all.push_back(MakeTextConverter());
	all.push_back(MakePlainConverter());
	return all;
}

void CheckUtf8(const SourceFile& file, const std::string& text, Faults& faults)
{
	const std::string valid = ToValidUtf8(text);
	if (valid == text)
		return;
	// The repaired copy equals the text up to the first bad byte, so the first difference gives
	// its position.
	const auto at = static_cast<size_t>(std::mismatch(text.begin(), text.end(), valid.begin(), valid.end()).first - text.begin());
	faults.Add({ file.path, Faults::LineAt(text, at) }, "There is a character that is no UTF-8. Save the file as UTF-8.");
}

// The ending includes its dot: "Icon/1.png" gives ".png". A dot in a folder's name does not count,
// so "a.b/c" has none.
std::string_view EndingOf(std::string_view path)
{
	const size_t dot = path.rfind('.');
	return dot == std::string_view::npos || path.find('/', dot) != std::string_view::npos ? std::string_view() : path.substr(dot);
}

std::string_view WithoutEnding(std::string_view path) { return path.substr(0, path.size() - EndingOf(path).size()); }

std::vector<std::string> QuotedWords(std::string_view text)
{
	// The set drops repeats and sorts the words.
	std::set<std::string> words;
	for (size_t open = text.find('"'); open != std::string_view::npos; open = text.find('"', open))
	{
		const size_t close = text.find('"', open + 1);
		if (close == std::string_view::npos)
			break;
		words.emplace(text.substr(open + 1, close - open - 1));
		// Skips the closing quote, or the text between two words would be taken for a word.
		open = close + 1;
	}
	return { words.begin(), words.end() };
}
