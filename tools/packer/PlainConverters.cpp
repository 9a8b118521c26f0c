// What goes into the game as it is, after a look at whether it is whole.

#include "tools/packer/Converter.h"

#include "engine/core/Text.h"

#include <algorithm>

#include <nlohmann/json.hpp>
#include <pugixml.hpp>

namespace
{

bool IsOneOf(std::string_view ending, std::initializer_list<std::string_view> endings)
{
	return std::find(endings.begin(), endings.end(), ending) != endings.end();
}

class TextConverter : public Converter
{
public:
	std::string JobOf(std::string_view path) const override
	{
		// The job is named by the whole path with its ending, so two different files do not share
		// a job, and Convert can take the first file as the only one.
		const bool isText = IsOneOf(EndingOf(path),
			{ ".txt", ".html", ".css", ".atlas", ".json", ".xml", ".prefab", ".scene", ".data", ".material", ".shader", ".csv",
				".srt", ".anim", ".controller", ".timeline" });
		return isText ? std::string(path) : std::string();
	}
	std::string Version() const override { return "text 1"; }

	Converted Convert(const Job& job, Faults& faults) const override
	{
		const SourceFile& file = *job.files.front();
		std::string text = file.Read();
		// This goes before the checks, because the test for '<' below looks at the very first
		// byte.
		if (text.starts_with("\xEF\xBB\xBF")) // the mark that some editors write at the start
			text.erase(0, 3);
		CheckUtf8(file, text, faults);
		// The content decides as well as the ending: a .txt or .html that begins with '<' must be
		// well-formed XML too. A .xml or .scene is parsed whatever it begins with, and a .prefab
		// is left out even if it begins with '<'.
		if (!file.path.ends_with(".prefab") && (text.starts_with('<') || IsOneOf(EndingOf(file.path), { ".xml", ".scene" })))
		{
			pugi::xml_document document;
			if (const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size()); !result)
				faults.Add({ file.path, Faults::LineAt(text, result.offset) },
					std::string(result.description()) + ". Close what is open before this place.");
		}
		if (file.path.ends_with(".json"))
			CheckJson(file, text, faults);
		// Must be collected before the next line moves the text away. Faults found above do not
		// hold the text back; it is returned all the same.
		std::vector<std::string> mentions = QuotedWords(text);
		return { { { job.name, std::move(text) } }, std::move(mentions) };
	}

private:
	static void CheckJson(const SourceFile& file, const std::string& text, Faults& faults)
	{
		try
		{
			// The parsed value is not used; parsing is done for the exception that broken JSON
			// throws.
			[[maybe_unused]] const nlohmann::json whole = nlohmann::json::parse(text);
		}
		catch (const nlohmann::json::parse_error& error)
		{
			// What follows the last ": " of the library's message is kept. That drops the error
			// number and the position, which the fault gives as a line of its own.
			const std::string_view what = error.what();
			faults.Add({ file.path, Faults::LineAt(text, error.byte) },
				"This is no JSON: " + std::string(what.substr(what.rfind(": ") + 2)) + ".");
		}
	}
};

class PlainConverter : public Converter
{
public:
	std::string JobOf(std::string_view path) const override
	{
		return IsOneOf(EndingOf(path), { ".ogg", ".ogv", ".ttf", ".otf", ".ttc", ".bytes" }) ? std::string(path) : std::string();
	}
	std::string Version() const override { return "plain 1"; }

	Converted Convert(const Job& job, Faults& faults) const override
	{
		const SourceFile& file = *job.files.front();
		std::string bytes = file.Read();
		// Ogg sound and film begin with the same four bytes, so this tells Ogg from other formats,
		// but not a sound from a film. Files with the other endings pass without a look.
		if (file.path.ends_with(".ogg") && !bytes.starts_with("OggS"))
			faults.Add({ file.path }, "This is no Ogg sound. Export it as Ogg Vorbis.");
		if (file.path.ends_with(".ogv") && !bytes.starts_with("OggS"))
			faults.Add({ file.path }, "This is no Ogg film. Export it as Ogg Theora.");
		return { { { job.name, std::move(bytes) } }, {} };
	}
};

} // namespace

std::unique_ptr<Converter> MakeTextConverter() { return std::make_unique<TextConverter>(); }
std::unique_ptr<Converter> MakePlainConverter() { return std::make_unique<PlainConverter>(); }
