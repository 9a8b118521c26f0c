/*
 * Checks the string table of the game, and the skills and letters that take their words from it.
 * CheckTexts walks the strings, compares each language with English and sends the pieces between
 * brackets to TextCheck; then CheckSkills and CheckLetters start from the game tables and look up
 * the text that a row leads to. ForEachPlace finds the brackets for both the strings and the
 * skills. A reference that leads nowhere is added as a fault, while texts that disagree with each
 * other or with their skill give a warning.
 */
#include "tools/packer/GameChecks.h"

#include "engine/core/Format.h"
#include "engine/core/Suggest.h"
#include "engine/core/Text.h"
#include "schema/ItemEnums.h"

#include <algorithm>
#include <set>

namespace
{

/// Places in descriptions that the game fills with a cell: "[V3:70202]" shows BOFuncValue3 of battle option 70202.
constexpr struct
{
	std::string_view code;
	bool isSkill; // else a battle option
} kCodes[] = { { "A", true }, { "AD", true }, { "R", false }, { "V1", false }, { "V2", false }, { "V3", false } };

constexpr struct
{
	const char* column;
	TableText StringRow::*text;
} kTextColumns[] = { { "Text_KOR", &StringRow::Text_KOR }, { "Text_JPN", &StringRow::Text_JPN },
	{ "Text_ENG", &StringRow::Text_ENG }, { "Text_CHS", &StringRow::Text_CHS }, { "Text_CHT", &StringRow::Text_CHT },
	{ "Text_ESP", &StringRow::Text_ESP } };

class TextCheck
{
public:
	explicit TextCheck(const Sheets& sheets) : _sheets(sheets) {}

	/// What is wrong with the place, such as "&DefDown" or "V3:70202". Empty for anything else between brackets.
	std::string Inspect(std::string_view place) const
	{
		// A leading "&" marks a borrowed text: "&DefDown" looks up the key "DefDown" and does not
		// reach the test for codes.
		if (place.starts_with('&'))
			return InspectWord(place.substr(1));
		const size_t colon = place.find(':');
		const std::string_view code = place.substr(0, colon);
		// A code is made of capitals and digits alone, so "[b:5]" passes as ordinary text, while
		// "[X:5]" goes on and is reported as an unknown code.
		const bool isCode =
			!code.empty() && code.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789") == std::string_view::npos;
		if (colon == std::string_view::npos || !isCode)
			return {};
		const auto known = std::ranges::find(kCodes, code, [](const auto& each) { return each.code; });
		if (known == std::end(kCodes))
			return Format("[{0}] shows nothing. Write one of: A, AD, R, V1, V2, V3.", place);
		int id = 0;
		const bool isNumber = TryParseInt(place.substr(colon + 1), id);
		// A number that does not parse and a row that does not exist end in the same message. For
		// "V3:70202" the code sends 70202 to the battle options; "A:70202" would ask the skills.
		if (isNumber &&
			(known->isSkill ? _sheets.Game().FindUnitSkill(id) != nullptr : _sheets.Game().FindBattleOption(id) != nullptr))
			return {};
		return Format("[{0}] speaks of a row that {1} does not have. Correct its number.", place,
			known->isSkill ? "UnitSkill" : "BattleOption");
	}

private:
	std::string InspectWord(std::string_view key) const
	{
		if (_sheets.Texts().FindString(key))
			return {};
		std::vector<std::string> keys;
		for (const StringRow& row : _sheets.Texts().Strings)
			keys.push_back(row.ID.Str());
		return Format("[&{0}] borrows a text that does not exist. {1}", key, Suggest(key, keys, "There are: "));
	}

	// Held by reference: the sheets must outlive the check.
	const Sheets& _sheets;
};

/// The pieces between brackets of one line.
template <class Use>
void ForEachPlace(std::string_view text, const Use& use)
{
	// A place must close before another bracket opens or the line ends. In "[a [V3:1]" the first
	// bracket meets a second one and is dropped, and the search from the next character then finds
	// "V3:1".
	for (size_t open = text.find('['); open != std::string_view::npos; open = text.find('[', open + 1))
		if (const size_t end = text.find_first_of("[]\n", open + 1); end != std::string_view::npos && text[end] == ']')
			use(text.substr(open + 1, end - open - 1));
}

/// All values that a text shows, such as "{0}" and "[V3:70202]".
std::set<std::string> ValuesIn(std::string_view text)
{
	std::set<std::string> values;
	ForEachPlace(text, [&](std::string_view place) {
		// A borrowed word such as "[&DefDown]" has no colon and does not count as a value, so the
		// languages may differ in it.
		if (place.find(':') != std::string_view::npos)
			values.insert(Format("[{0}]", place));
	});
	// Cut at the colon, so that "{0:N0}" and "{0}" both count as "{0}"; the closing brace is put
	// back.
	for (size_t open = text.find('{'); open != std::string_view::npos; open = text.find('{', open + 1))
		values.insert(std::string(text.substr(open, text.find_first_of(":}", open) - open)) + "}");
	return values;
}

/// A translation that has lost a number, or speaks of another, promises something else.
void CheckTranslations(const Sheets& sheets, const StringRow& row, Faults& faults)
{
	const std::set<std::string> expected = ValuesIn(row.Text_ENG);
	for (const auto& [column, text] : kTextColumns)
	{
		std::vector<std::string> different;
		// Needs both sides sorted, which std::set gives. If English has {0} and [V3:70202], and
		// the translation has {0} and [V3:70203], both bracketed values land in the list and {0}
		// does not. English compared with itself leaves the list empty.
		std::ranges::set_symmetric_difference(expected, ValuesIn(row.*text), std::back_inserter(different));
		if (!different.empty())
			faults.Warn(sheets.PlaceOf(&row),
				Format("{0} and Text_ENG do not show the same values. Only one of them has {1}.", column, Join(different, ", ")));
	}
}

/// How likely, how long and how strong an effect is, a player reads in the skill's text alone.
void CheckEffects(const Sheets& sheets, const UnitSkillRow& skill, const StringRow& text, Faults& faults)
{
	const std::set<std::string> told = ValuesIn(text.Text_ENG);
	for (const std::string_view id : Split(skill.BOList, '/'))
	{
		int number = 0;
		const BattleOptionRow* option = TryParseInt(id, number) ? sheets.Game().FindBattleOption(number) : nullptr;
		if (!option ||
			(!option->BOFuncType.View().starts_with("eBOFunc_AddBuff/") &&
				!option->BOFuncType.View().starts_with("eBOFunc_AddDeBuff/")))
			continue;
		// A value of zero need not be told. If only BOFuncRate is set, option 70202 calls for
		// "[R:70202]" and nothing else.
		const std::pair<const char*, bool> values[] = { { "R", option->BOFuncRate != 0 }, { "V2", option->BOFuncValue2 != 0 },
			{ "V3", option->BOFuncValue3 != 0 } };
		for (const auto& [code, matters] : values)
			if (const std::string place = Format("[{0}:{1}]", code, id); matters && !told.contains(place))
				faults.Warn(
					sheets.PlaceOf(&text), Format("Skill {0} does not tell a value of its effect. Add {1}.", skill.ID, place));
	}
}

/// The value of another skill is shown where a description was copied, and its numbers were not.
void CheckSkills(const Sheets& sheets, Faults& faults)
{
	for (const UnitSkillRow& skill : sheets.Game().UnitSkills)
	{
		const StringRow* text = sheets.Texts().FindString(skill.Desc);
		if (!text)
			continue;
		const std::string own = std::to_string(skill.ID);
		const std::vector<std::string_view> options = Split(skill.BOList, '/');
		CheckEffects(sheets, skill, *text, faults);
		for (const auto& language : kTextColumns)
			ForEachPlace(text->*language.text, [&](std::string_view place) {
				const size_t colon = place.find(':');
				const auto code = std::ranges::find(kCodes, place.substr(0, colon), [](const auto& each) { return each.code; });
				// The test for the colon is needed because a bare "[A]" leaves the whole piece as
				// its code, which would match.
				if (colon == std::string_view::npos || code == std::end(kCodes))
					return;
				const std::string_view id = place.substr(colon + 1);
				// Numbers are compared as text. For skill 501 with the BOList "70202/70203",
				// "[V3:70203]" passes, while "[V3:70300]" and "[A:502]" give warnings.
				if (code->isSkill ? id != own : std::ranges::count(options, id) == 0)
					faults.Warn(sheets.PlaceOf(text),
						Format("[{0}] shows a value of another skill. This text describes skill {1}: write {2}.", place, own,
							code->isSkill ? own : "a number of its BOList, " + skill.BOList.Str()));
			});
	}
}

/// What a letter says goes by its kind, or by a number of its own.
void CheckLetters(const Sheets& sheets, Faults& faults)
{
	// In GuerrillaMail, a row of the kind StringNumber finds its text by MailMsgID: 12 gives
	// "Mail_Reward_Msg_SN_12". In the other two sheets the same kind keeps the key made from its
	// name.
	for (const char* sheet : { "GuerrillaMail", "GuerrillaLogin", "LoginReward" })
		for (const CsvRow& row : sheets.Csv(GameTable::Info).Rows(sheet))
		{
			const auto kind = row.Number<eMailType>("SendMailTypeID");
			const EnumEntry* member = IndexOf<eMailType>().FindValue(static_cast<int64_t>(kind));
			// Without a member the key stays unfinished and is not looked up; such a row gets the
			// fault about its number instead.
			std::string text = "Mail_Reward_Msg_" + std::string(member ? member->name : "");
			if (!member)
			{
				std::vector<std::string> known;
				for (const EnumEntry& each : IndexOf<eMailType>().Entries())
					known.push_back(Format("{0} ({1})", each.value, each.name));
				faults.Add(
					sheets.PlaceOf(row), "SendMailTypeID: There is no such letter. Write one of: " + Join(known, ", ") + ".");
			}
			else if (kind == eMailType::StringNumber && std::string_view(sheet) == "GuerrillaMail")
				text = "Mail_Reward_Msg_SN_" + row.Text("MailMsgID");
			if (member && !sheets.Texts().FindString(text))
				faults.Add(sheets.PlaceOf(row),
					Format("SendMailTypeID: There is no text '{0}', which this letter would say. Add it to "
						   "StringTable.",
						text));
		}
}

} // namespace

void CheckTexts(const CheckedContent& content, Faults& faults)
{
	const TextCheck check(content.sheets);
	std::set<std::string> blurred; // sheets with lost letters: one warning is enough for all their texts
	for (const StringRow& row : content.sheets.Texts().Strings)
	{
		CheckTranslations(content.sheets, row, faults);
		for (const auto& language : kTextColumns)
		{
			const std::string_view text = row.*language.text;
			ForEachPlace(text, [&](std::string_view place) {
				if (std::string fault = check.Inspect(place); !fault.empty())
					faults.Add(content.sheets.PlaceOf(&row), std::move(fault)); // the same one in six languages is one fault
			});
			// Programs that do not know a letter write a question mark.
			if (text.find("??") != std::string_view::npos && row.Text_ENG.View().find("??") == std::string_view::npos)
				if (const Place place = content.sheets.PlaceOf(&row); blurred.insert(place.file).second)
					faults.Warn(place,
						"Some letters have become question marks, here and perhaps below. Save the sheet as UTF-8, and write "
						"them again.");
		}
	}
	CheckSkills(content.sheets, faults);
	CheckLetters(content.sheets, faults);
}
