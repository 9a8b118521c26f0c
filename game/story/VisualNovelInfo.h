/// Parses a packed story script: raw DEFLATE around UTF-32LE text, records between U+2225, columns between "|".
/// Writers never see that form; the packer compiles it from their text (docs/story.md).
#pragma once

#include "game/story/Commands.h"

#include <string_view>

inline constexpr std::string_view kRecordSeparator = "\xE2\x88\xA5";

/// What a script is read with: a talk keeps the language and the terms of that moment.
struct ScriptContext
{
	eLANGUAGE language = eLANGUAGE::ENG;
	const std::vector<TermParam>* glossary = nullptr;
};

/// The columns of one record. Every accessor throws when the record is too short.
class StoryRecord
{
public:
	/// A talk record's own layout: a name and a text for each language, then the rest.
	enum eTalkColumn
	{
		FirstName = 2,
		FirstText = 8,
		Portrait = 14,
		TalkVoice,
		TalkTime,
		TalkNext,
		TalkTerms,
		TalkLogTerms,
		TalkColumnCount,
	};
	struct Column
	{
		Column(eScenarioType named) : index(static_cast<std::size_t>(named)) {}
		Column(int number) : index(static_cast<std::size_t>(number)) {}
		std::size_t index;
	};

	StoryRecord(std::string_view text, const ScriptContext& context);

	eLANGUAGE Language() const { return _context.language; }
	/// Throws for a name that is no command.
	eVN_ActionType Type() const;
	std::string Text(Column column) const;
	/// Strict: throws for anything else.
	int Integer(Column column) const;
	/// Lenient: 0 for anything else.
	float Decimal(Column column) const;
	/// Comma-separated and trimmed; none for an empty column.
	std::vector<std::string> Names(Column column) const;
	/// A group without a term gives an empty entry.
	std::vector<TermParam> Terms(Column column) const;
	template <class E>
	E Member(Column column) const
	{
		return EnumFromName<E>(Text(column));
	}

private:
	std::vector<std::string_view> _columns;
	const ScriptContext& _context;
};

class VisualNovelInfo
{
public:
	/// Throws when the script is damaged. The titles are in the player's language already.
	VisualNovelInfo(std::string_view packed, const ScriptContext& context);

	static std::string ConvertString(std::string_view packed);
	/// Null for the types without a command.
	static std::unique_ptr<VisualNovelContents> SelectType(eVN_ActionType type);
	/// The assets that the top-level commands name, each once.
	std::vector<std::string> GetAllAdressablePath() const;
	/// The place in Data of the first command with that number, or -1.
	int IndexOfNum(int num) const;
	/// Whether it is an option of a choice, which the player says himself.
	bool IsAnswer(const VN_Talk& talk) const;

	std::string MainTitle;
	std::string SubTitle;
	std::string Summary;
	bool IsBrief = false;       // over before a question could be read, so it is skipped without one
	bool LeadsToBattle = false; // and then the button says so
	StoryCommands Data;
};

/// The inverse of ConvertString.
std::string PackScript(std::string_view text);
