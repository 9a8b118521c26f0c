/// The game's texts in the player's language, found by key.
///
///     FLocalizeString::Instance().GetText("Confirm")
///     FLocalizeString::Instance().GetText("Msg_Lack_Goods", 300)      fills {0}
///
/// A text that is missing shows its key in red, so that nobody overlooks it. The texts of the title screen are there from
/// the start; those of the game follow once the tables have been downloaded.
#pragma once

#include "engine/core/Format.h"
#include "engine/core/Math.h"
#include "game/base/Singleton.h"
#include "schema/AppEnums.h"
#include "schema/ScreenEnums.h"

#include <deque>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>

class GameTable;
class StringTable;
class TitleStringTable;
struct ArtifactsSetRow;
struct UnitSkillRow;

class FLocalizeString : public Singleton<FLocalizeString>
{
public:
	FLocalizeString();
	~FLocalizeString();

	eLANGUAGE Language() const { return _language; }
	void SetLanguage(eLANGUAGE language) { _language = language; }
	/// Remembers the language for the next start.
	void SaveLanguage() const;

	/// Starts anew with the texts of the title screen alone. False, and no texts at all, without the table.
	bool InitLocalize_Title(eLANGUAGE language, const TitleStringTable* table);
	/// Adds the texts of the game, which replace those of the title where keys are equal, and puts texts that refer to
	/// others together.
	void InitLocalize(eLANGUAGE language, const StringTable* table);
	/// Whence skills, options and units are taken that descriptions speak of. None: such places show a red mark.
	void UseTables(const GameTable* tables) { _tables = tables; }

	/// Good until the next load of texts; copy it to keep it. No key gives no text.
	const std::string& GetText(std::string_view key) const;
	/// Fills {0}, {1} and so on.
	template <class First, class... Rest>
	std::string GetText(std::string_view key, const First& first, const Rest&... rest) const
	{
		const FormatValue values[] = { FormatValue(first), FormatValue(rest)... };
		return FillText(key, values);
	}
	std::string FillText(std::string_view key, std::span<const FormatValue> values) const;
	/// For labels of layouts: empty when there is no such text.
	const std::string& GetText_Label(std::string_view key) const;
	/// The value in a colour with a meaning, such as red for what cannot be paid.
	std::string GetColoredText(eTextColor color, const FormatValue& value) const;

	// Descriptions. With the colour of the label that shows them, they keep it where they have none of their own.

	/// Fills places such as "[V1:3001]", the first value of battle option 3001.
	std::string GetText_SkillDesc(std::string_view key, std::optional<Color> label = {}) const;
	std::string GetText_UnitSkillDesc(const UnitSkillRow& skill, std::optional<Color> label = {}) const;
	std::string GetText_ArtifactsSetDesc(const ArtifactsSetRow& set) const;
	/// In a battle, fills "[U1]" with the name of the first tutorial unit and "[S2]" with that of its second skill.
	std::string GetText_Tutorial(std::string_view key, eSceneType scene, std::span<const int> tutorialUnits) const;

	/// Puts the texts in that a text refers to: "[&KEY]". Loading does it for all texts once.
	std::string CheckRefWord(std::string_view text) const;

	/// The name of a picture atlas in this language: "Common" is "Common-JPN" in Japanese, and Korean has the plain name.
	std::string GetAtlasName(std::string_view name) const;

private:
	struct Text
	{
		std::string key;
		std::string text;
	};

	template <class Rows>
	void Merge(const Rows& rows);
	const std::string* Find(std::string_view key) const;
	const std::string& Missing(std::string_view key) const;
	std::string Fill(const std::string& format, std::span<const FormatValue> values) const;
	std::string SkillValue(std::string_view code, std::string_view number) const;
	std::string AuraDescription(const UnitSkillRow& skill) const;
	std::string FillUnit(std::string text, int number, std::span<const int> tutorialUnits) const;

	eLANGUAGE _language = eLANGUAGE::KOR;
	std::deque<Text> _texts; // in the order of the sheets; never moved, because the index points into them
	std::unordered_map<std::string_view, Text*> _byKey;
	mutable std::unordered_map<std::string, std::string> _missing; // the red marks handed out so far
	const GameTable* _tables = nullptr;
};
