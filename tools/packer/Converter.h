/// Converters turn what people edit into what the game loads: a drawing into pixels, a folder of sprites into an atlas.
///
/// Each is a class of its own, entered in AllConverters. A result is kept until one of its files, its settings or the
/// version of its converter changes.
#pragma once

#include "tools/packer/Faults.h"
#include "tools/packer/Packing.h"

#include "engine/core/Files.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// One file below a content folder.
struct SourceFile
{
	std::string path; // as part of an address: "Icon/Item/1.svg"
	std::filesystem::path place;
	std::string hash;

	/// Throws a FileError when it cannot be read.
	std::string Read() const;
};

/// Files that are made into one result together.
struct Job
{
	std::string name;                     // the address without its ending
	std::vector<const SourceFile*> files; // by path
	std::string settings;
};

struct Converted
{
	std::map<std::string, std::string> assets; // contents by address
	/// Words that may be addresses of other assets: the bundles of those that are will be there as well.
	std::vector<std::string> mentions;
	bool usedInPlace = false; // the game reads them where they lie in the file, so they are not packed
};

class Converter
{
public:
	virtual ~Converter() = default;

	/// The name of the job that a file belongs to; empty when this is nothing for this converter.
	virtual std::string JobOf(std::string_view path) const = 0;
	/// Whatever else decides how the file is converted, as a text.
	virtual std::string SettingsOf(std::string_view /*path*/, const Packing& /*packing*/) const { return {}; }
	/// Has to change whenever the results do.
	virtual std::string Version() const = 0;
	/// Called on several threads at once.
	virtual Converted Convert(const Job& job, Faults& faults) const = 0;
};

/// The first that takes a file gets it.
std::vector<std::unique_ptr<Converter>> AllConverters();

std::unique_ptr<Converter> MakeAtlasConverter();
std::unique_ptr<Converter> MakePictureConverter();
std::unique_ptr<Converter> MakeModelConverter();
std::unique_ptr<Converter> MakeTableConverter();
std::unique_ptr<Converter> MakeSettingsConverter();
std::unique_ptr<Converter> MakeStoryConverter();
std::unique_ptr<Converter> MakeTextConverter();
std::unique_ptr<Converter> MakePlainConverter();

/// Names the first letter that is no UTF-8.
void CheckUtf8(const SourceFile& file, const std::string& text, Faults& faults);

std::string_view WithoutEnding(std::string_view path);
std::string_view EndingOf(std::string_view path);
/// All that stands between quotes in an XML or JSON text.
std::vector<std::string> QuotedWords(std::string_view text);
