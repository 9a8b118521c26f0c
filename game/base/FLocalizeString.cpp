/*
 * Holds the texts of the chosen language by key and builds what the screens show from them.
 * InitLocalize_Title starts afresh with the few texts of the title; InitLocalize later adds the
 * main table on top and resolves references between texts. Lookups go through Find, and what is
 * missing comes back as a visible red mark. Descriptions of skills, artifact sets and tutorials
 * then fill their places with values and names from the game's tables. Korean texts get their
 * particles last, because these depend on the word before them.
 */
#include "game/base/FLocalizeString.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "game/base/FSaveData.h"
#include "game/base/KoreanParticles.h"
#include "game/base/Utility.h"
#include "game/tables/GameTable.h"
#include "game/tables/StringTable.h"
#include "game/tables/TitleStringTable.h"
#include "schema/UnitEnums.h"

#include <cmath>

// Texts that refer to each other in a circle have to end somewhere, in depth as well as in size.
static constexpr size_t kDeepestReference = 10000;
// CheckRefWord counts its steps towards this too, so that references which add no text also come
// to an end.
static constexpr size_t kLongestText = 1 << 20;

static const std::string kNoText;

FLocalizeString::FLocalizeString() = default;
FLocalizeString::~FLocalizeString() = default;

/// A red mark in place of what cannot be shown.
static std::string RedMark(std::string_view what, std::string_view value)
{
	return std::string("[FF0000]").append(what).append(value).append("[-]");
}

static std::string MissingMark(std::string_view key) { return "[c]" + RedMark("[E]", key) + "[/c]"; }

// Loading ------------------------------------------------------------------------------------------------------------

template <class Row>
static TableText Row::*ColumnOf(eLANGUAGE language)
{
	// Gives a pointer to the member that holds the language's text, so that Merge chooses the
	// column once for the whole table. Anything without a column of its own falls back to English.
	switch (language)
	{
	case eLANGUAGE::KOR:
		return &Row::Text_KOR;
	case eLANGUAGE::JPN:
		return &Row::Text_JPN;
	case eLANGUAGE::CHS:
		return &Row::Text_CHS;
	case eLANGUAGE::CHT:
		return &Row::Text_CHT;
	case eLANGUAGE::ESP:
		return &Row::Text_ESP;
	case eLANGUAGE::ENG:
	case eLANGUAGE::_MAX_:
		break;
	}
	return &Row::Text_ENG;
}

template <class Rows>
void FLocalizeString::Merge(const Rows& rows)
{
	const auto column = ColumnOf<std::remove_cvref_t<decltype(rows[0])>>(_language);
	for (const auto& row : rows)
	{
		// A key that is already known gets the new text in its old place; this is how the main
		// table replaces a text of the title. _byKey points into _texts, so entries must not move
		// while they are listed.
		const auto found = _byKey.find(row.ID);
		Text& text = found != _byKey.end() ? *found->second : _texts.emplace_back(Text{ row.ID.Str(), {} });
		text.text = (row.*column).View();
		_byKey.emplace(text.key, &text);
	}
}

bool FLocalizeString::InitLocalize_Title(eLANGUAGE language, const TitleStringTable* table)
{
	// The index points into _texts, so both are emptied together.
	_byKey.clear();
	_texts.clear();
	_missing.clear();
	_language = language;
	if (table)
		Merge(table->Strings);
	return table != nullptr;
}

void FLocalizeString::InitLocalize(eLANGUAGE language, const StringTable* table)
{
	// The texts of the title stay. Marks of missing keys are dropped, since the main table may now
	// have those keys.
	_missing.clear();
	_language = language;
	if (table)
		Merge(table->Strings);
	// Runs after the merge, when a reference can find its target wherever it stands in the table.
	// Texts resolved earlier in this loop are found in their finished form by later ones.
	for (Text& text : _texts)
		if (text.text.find("[&") != std::string::npos)
			text.text = CheckRefWord(text.text);
}

void FLocalizeString::SaveLanguage() const
{
	FSaveData& saved = FSaveData::Instance();
	// Saved as a number, so the order of eLANGUAGE must not change.
	saved.SetValue(eSAVETYPE::LANGUAGE, static_cast<int>(_language));
	saved.Save();
}

/// Cuts off the text up to the next reference and the reference itself. False when there is none.
static bool TakeReference(std::string_view& text, std::string_view& before, std::string_view& key)
{
	for (size_t start = text.find("[&"); start != std::string_view::npos; start = text.find("[&", start + 1))
	{
		// A reference has to close on its own line; otherwise the search goes on behind its start.
		// In "Hi [&Name]!" the start is 3 and the end 9, which gives "Hi " before, the key "Name"
		// and "!" as the rest.
		const size_t end = text.find_first_of("]\n", start + 2);
		if (end == std::string_view::npos || text[end] == '\n')
			continue;
		before = text.substr(0, start);
		key = text.substr(start + 2, end - start - 2);
		text.remove_prefix(end + 1);
		return true;
	}
	return false;
}

// Walks the texts with a list of its own instead of calling itself: a chain of references may be very long.
std::string FLocalizeString::CheckRefWord(std::string_view text) const
{
	std::string out;
	std::vector<std::string_view> open{ text }; // what is left of each text, the innermost last
	for (size_t steps = 0; !open.empty(); steps++)
	{
		// This is a reference into the list, so TakeReference moves the stored text forward. It
		// must not be used after the push_back below, which may move the list.
		std::string_view& rest = open.back();
		std::string_view before, key;
		// Depth alone does not stop a text that names itself twice, since its steps would double
		// with each level. The text built so far is kept and marked.
		if (out.size() + steps > kLongestText)
			return out + MissingMark("ERROR");
		if (!TakeReference(rest, before, key))
		{
			out += rest;
			open.pop_back();
			continue;
		}
		out += before;
		// GetText gives an empty text for an empty key alone, so the first branch below answers
		// "[&]". Unknown keys come back as a mark and are added like any other text.
		const std::string& found = GetText(key);
		if (found.empty())
			out += RedMark("[ErrStr]", key);
		else if (found.find("[&") == std::string::npos)
			out += found;
		else if (open.size() > kDeepestReference)
			out += MissingMark("ERROR");
		else
			open.push_back(found);
	}
	return out;
}

// Looking up ---------------------------------------------------------------------------------------------------------

const std::string* FLocalizeString::Find(std::string_view key) const
{
	// A row with an empty text in this language counts as missing.
	const auto found = _byKey.find(key);
	return found == _byKey.end() || found->second->text.empty() ? nullptr : &found->second->text;
}

const std::string& FLocalizeString::Missing(std::string_view key) const
{
	// The mark is stored so that a reference to it can be handed out, and so that each key is
	// logged once until the next loading.
	const auto [mark, isNew] = _missing.try_emplace(std::string(key), MissingMark(key));
	if (isNew && !_texts.empty()) // with no texts at all, the fault is not this key's
		Log::Error("There is no text '" + std::string(key) + "'.");
	return mark->second;
}

const std::string& FLocalizeString::GetText(std::string_view key) const
{
	// An empty key means that no text is wanted: no mark and no log entry.
	if (key.empty())
		return kNoText;
	const std::string* found = Find(key);
	return found ? *found : Missing(key);
}

const std::string& FLocalizeString::GetText_Label(std::string_view key) const
{
	// Unlike GetText, this leaves a missing text blank and does not log it.
	const std::string* found = Find(key);
	return found ? *found : kNoText;
}

std::string FLocalizeString::FillText(std::string_view key, std::span<const FormatValue> values) const
{
	const std::string* found = Find(key);
	return found ? Fill(*found, values) : Missing(key);
}

/// A text that a translator broke is shown as it stands: better an odd text than none.
std::string FLocalizeString::Fill(const std::string& format, std::span<const FormatValue> values) const
{
	std::string out;
	try
	{
		// The values go in before the particles are chosen, because a Korean particle depends on
		// the sound that ends the word before it.
		FormatTo(out, format, values);
		return _language == eLANGUAGE::KOR ? ChooseParticles(std::move(out)) : out;
	}
	catch (const FormatError& error)
	{
		Log::Error(error.what());
		return format;
	}
}

std::string FLocalizeString::GetColoredText(eTextColor color, const FormatValue& value) const
{
	// The name of the colour is itself the key of a text with a place for the value. Without a
	// colour the value is written plainly.
	if (color != eTextColor::NONE)
		return FillText(EnumName(color), { &value, 1 });
	std::string text;
	value.AppendTo(text, {});
	return text;
}

std::string FLocalizeString::GetAtlasName(std::string_view name) const
{
	// Korean uses the plain name; other languages add theirs, so "Title" becomes "Title-JPN" in
	// Japanese.
	const std::string base(GetStringFirstIndexOf(name, '-'));
	return _language == eLANGUAGE::KOR ? base : base + "-" + std::string(EnumName(_language));
}

// Descriptions -------------------------------------------------------------------------------------------------------

/// Calls `use(code, number)` for each place such as "[V1:3001]" and puts what it gives there.
template <class Use>
static std::string FillPlaces(std::string_view text, const Use& use)
{
	std::string out;
	size_t done = 0;
	for (size_t start = text.find('['); start != std::string_view::npos; start = text.find('[', start + 1))
	{
		// A code is made of capitals and digits and ends at a colon. Colour tags such as
		// "[FF0000]" or "[-]" have no colon there and stay as they are.
		const size_t colon = text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789", start + 1);
		if (colon == std::string_view::npos || text[colon] != ':' || colon == start + 1)
			continue;
		const size_t end = text.find_first_of("]\n", colon);
		if (end == std::string_view::npos || text[end] == '\n')
			continue;
		// Copies what lies between the last place and this one. In "Deals [V1:3001]%" the place
		// runs from 6 to 14, the code is "V1" and the number "3001"; done becomes 15, and "%"
		// follows at the end. What `use` gives is not searched again.
		out += text.substr(done, start - done);
		out += use(text.substr(start + 1, colon - start - 1), text.substr(colon + 1, end - colon - 1));
		start = end;
		done = end + 1;
	}
	return out.append(text.substr(done));
}

static std::string HexOf(const Color& color)
{
	// Clamping keeps every part within two digits: red 1, green 0.2 and blue 0 give "FF3300".
	const auto part = [](float value) { return RoundToInt(Clamp01(value) * 255); };
	return Format("{0:X2}{1:X2}{2:X2}", part(color.r), part(color.g), part(color.b));
}

std::string FLocalizeString::SkillValue(std::string_view code, std::string_view number) const
{
	int id = 0;
	if (!TryParseInt(number, id))
		return RedMark("[ErrStr_ID_Format]", number);

	// The sign is dropped, so the words around the number have to say whether it raises or lowers:
	// -1250 shows as "1,250". An id without a row, or a lookup before the tables are there, gives
	// a red mark.
	const auto show = [id](const auto* row, auto field) {
		return row ? FormatNumber(std::abs(static_cast<float>(row->*field)), "#,##0.#") : RedMark("[ErrStr]", std::to_string(id));
	};
	const UnitSkillRow* skill = _tables ? _tables->FindUnitSkill(id) : nullptr;
	const BattleOptionRow* option = _tables ? _tables->FindBattleOption(id) : nullptr;
	// "A" and "AD" take the number as the id of a skill; the other codes take it as the id of a
	// battle option.
	if (code == "A")
		return show(skill, &UnitSkillRow::SkillAtkCnt);
	if (code == "AD")
		return show(skill, &UnitSkillRow::SkillAddAtkCnt);
	if (code == "R")
		return show(option, &BattleOptionRow::BOFuncRate);
	if (code == "V1")
		return show(option, &BattleOptionRow::BOFuncValue1);
	if (code == "V2")
		return show(option, &BattleOptionRow::BOFuncValue2);
	if (code == "V3")
		return show(option, &BattleOptionRow::BOFuncValue3);
	return RedMark("[ErrStr_Type]", code);
}

std::string FLocalizeString::GetText_SkillDesc(std::string_view key, std::optional<Color> label) const
{
	const std::string text =
		FillPlaces(GetText(key), [this](std::string_view code, std::string_view number) { return SkillValue(code, number); });
	return label ? "[c][" + HexOf(*label) + "]" + text + "[-][/c]" : "[c]" + text + "[/c]";
}

std::string FLocalizeString::GetText_UnitSkillDesc(const UnitSkillRow& skill, std::optional<Color> label) const
{
	// Auras are not given the label's colour.
	const bool isAura = skill.SkillBtnType == eActionBtnType::Aura;
	return isAura ? AuraDescription(skill) : GetText_SkillDesc(skill.Desc, label);
}

/// An aura tells its value and three words: whom it helps, in what, and where.
std::string FLocalizeString::AuraDescription(const UnitSkillRow& skill) const
{
	std::vector<std::string_view> parts = Split(skill.AuraInfo, ',');
	// Missing parts become empty and surplus ones are dropped, so the four accesses below stay in
	// range. With "10,1,2,3" the value is 10 and the words are Aura_Info_1, Aura_Info_2 and
	// Aura_Info_3.
	parts.resize(4);
	const auto word = [&](size_t i) -> const std::string& { return GetText("Aura_Info_" + std::string(parts[i])); };
	return GetText(skill.Desc, GetText("AuraValue", SafeParse(parts[0])), word(1), word(2), word(3));
}

std::string FLocalizeString::GetText_ArtifactsSetDesc(const ArtifactsSetRow& set) const
{
	const std::string format = GetText_SkillDesc(set.Desc);
	// Without types the text is not formatted at all, so braces in it would stay.
	if (set.SetOptType.empty())
		return format;

	std::vector<std::string_view> values = Split(set.SetOptValue, '/');
	const std::vector<std::string_view> types = Split(set.SetOptType, '/');
	// Values belong to types by position; this gives every type a value, if need be an empty one,
	// and drops values without a type.
	values.resize(types.size());
	std::vector<std::string> texts;
	for (size_t i = 0; i < types.size(); i++)
	{
		// The types from HP to SPD are plain amounts, so 125 stays "125"; for any other type it
		// becomes "12.5".
		int type = 0, value = 0;
		if (!TryParseInt(types[i], type) || !TryParseInt(values[i], value))
			texts.push_back(RedMark("[ErrStr_ID_Format]", values[i]));
		else if (type >= static_cast<int>(eArtifactsOptType::HP) && type <= static_cast<int>(eArtifactsOptType::SPD))
			texts.push_back(std::to_string(value));
		else // a percentage in tenths
			texts.push_back(FormatNumber(static_cast<float>(value) * 0.1f, "F1"));
	}
	return Fill(format, std::vector<FormatValue>(texts.begin(), texts.end()));
}

/// The numbers of places such as "[U1]", in the order of the text.
static std::vector<int> NumbersOf(std::string_view text, std::string_view start)
{
	std::vector<int> numbers;
	for (size_t at = text.find(start); at != std::string_view::npos; at = text.find(start, at + 1))
	{
		// Counts a place only if digits alone stand before the bracket: "[U12]" gives 12, while
		// "[Up]" is passed over. A number that occurs twice is listed twice.
		const size_t first = at + start.size();
		const size_t end = text.find_first_not_of("0123456789", first);
		int number = 0;
		if (end != std::string_view::npos && text[end] == ']' && TryParseInt(text.substr(first, end - first), number))
			numbers.push_back(number);
	}
	return numbers;
}

std::string FLocalizeString::GetText_Tutorial(std::string_view key, eSceneType scene, std::span<const int> tutorialUnits) const
{
	std::string text = GetText(key);
	// The numbers are gathered once before the loop, so it may replace the text as it goes.
	// FillUnit relies on this test for _tables and does not repeat it.
	if (scene == eSceneType::Stage && _tables)
		for (const int number : NumbersOf(text, "[U"))
			text = FillUnit(std::move(text), number, tutorialUnits);
	return _language == eLANGUAGE::KOR ? ChooseParticles(std::move(text)) : text;
}

/// A number that names no unit or skill stays in the text as it is.
std::string FLocalizeString::FillUnit(std::string text, int number, std::span<const int> tutorialUnits) const
{
	// Places count from 1: with the units 101 and 102, "[U2]" names unit 102.
	const bool isListed = number >= 1 && number <= static_cast<int>(tutorialUnits.size());
	const UnitRow* unit = isListed ? _tables->FindUnit(tutorialUnits[static_cast<size_t>(number - 1)]) : nullptr;
	if (!unit)
		return text;
	text = Replace(text, Format("[U{0}]", number), GetText(unit->Name));
	// Skills belong to the unit that the text names first: afterwards no place for a skill is left.
	const int skills[] = { unit->SkillID1, unit->SkillID2, unit->SkillID3, unit->SkillID4 };
	// "[S3]" becomes the name of the skill in SkillID3. A slot outside 1 to 4, or one without a
	// skill, is left for a later unit to fill.
	for (const int slot : NumbersOf(text, "[S"))
		if (const UnitSkillRow* skill = slot >= 1 && slot <= 4 ? _tables->FindUnitSkill(skills[slot - 1]) : nullptr)
			text = Replace(text, Format("[S{0}]", slot), GetText(skill->Name));
	return text;
}
