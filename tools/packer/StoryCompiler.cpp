/*
 * Translates story scripts, written one command to a line, into the packed records that the game
 * plays. ReadStatements cuts a file into statements, Declare takes out the speakers and faces that
 * all stories share, and a Script turns the remaining statements into numbered records, following
 * groups, choices and loaded figures on the way. CompileStories does this for all sources in two
 * passes. The converter uses it for the packed result and drops the faults, while CheckStories
 * uses it for the faults, with knowledge of files, terms and models, and drops the result.
 */
#include "tools/packer/StoryCompiler.h"

#include "engine/asset/ModelFile.h"
#include "engine/core/Suggest.h"
#include "engine/core/Text.h"
#include "game/story/VisualNovelInfo.h"
#include "game/tables/Scenario_TremTable.h"
#include "tools/packer/FigureCheck.h"
#include "tools/packer/Sheets.h"
#include "tools/packer/TemplateCheck.h"

#include <algorithm>
#include <array>

namespace
{

using Col = eScenarioType;
using Type = eVN_ActionType;

// The position of a code here is also the position of its text in Statement::texts, and those
// texts are copied in this order into the columns of a talk record.
constexpr std::array<std::string_view, 6> kLanguages = { "ko", "ja", "en", "zh", "tw", "es" }; // in the order of eLANGUAGE
constexpr std::size_t kMostOptions = 4;                                                        // rows of the story screen
constexpr std::size_t kColumnCount = 13;
constexpr const char* kPoseSeconds = "0.15";
// Stands where a height would stand, so it must be something that can never be a number. Direct
// looks for it before it uses a height.
constexpr const char* kManyHeights = "?"; // of a figure after a choice, if they depend on the branch

// Reading ---------------------------------------------------------------------------------------------------------------

/// A line that is not indented, with the translations below it.
struct Statement
{
	Place place;
	std::string word;
	std::vector<std::string> loose;           // arguments without a name
	std::map<std::string, std::string> named; // key=value
	std::array<std::string, kLanguages.size()> texts;
};

/// Blanks separate words, except between quotes.
std::vector<std::string> WordsOf(std::string_view line)
{
	// There is always at least one word, so callers may take the front. Quotes are dropped, but
	// blanks between them stay: FACE Smile "FaceSmile 100, MouthSmile 80" gives three words.
	std::vector<std::string> words(1);
	bool isQuoted = false;
	for (const char letter : line)
		if (letter == '"')
			isQuoted = !isQuoted;
		else if (isQuoted || (letter != ' ' && letter != '\t'))
			words.back() += letter;
		else if (!words.back().empty())
			words.emplace_back();
	return words;
}

std::vector<Statement> ReadStatements(const StorySource& source, Faults& faults)
{
	std::vector<Statement> statements;
	std::string_view text = source.text;
	// Skips the UTF-8 byte order mark, which would otherwise become part of the first command's
	// word.
	if (text.starts_with("\xEF\xBB\xBF"))
		text.remove_prefix(3);
	Place place{ source.path, 0 };
	for (const std::string_view raw : Split(text, '\n'))
	{
		// Counted before anything is skipped, so blank lines and comments count too and faults
		// name the line that an editor shows.
		++place.line;
		const std::string_view line = Trim(raw);
		if (line.empty() || line.starts_with('#'))
			continue;
		// Reading goes on after this and the other faults, so one run reports as much as it can
		// find.
		if (ToValidUtf8(line) != line)
			faults.Add(place, "There is a character that is no UTF-8. Save the file as UTF-8.");
		// Neither sign can be escaped in a packed script, so one inside a text would cut a record
		// or a column in two.
		if (line.find('|') != std::string_view::npos || line.find(kRecordSeparator) != std::string_view::npos)
			faults.Add(place, "'|' and '\xE2\x88\xA5' separate a packed script's columns and records. Use another sign.");
		// The indentation is looked up in the raw line, because `line` has already lost it.
		if (raw.front() == ' ' || raw.front() == '\t')
		{
			// The text is cut straight from the line and not taken from WordsOf, so quotes and
			// equals signs stay in it as written.
			const std::string_view code = line.substr(0, line.find(' '));
			const auto language = std::ranges::find(kLanguages, code);
			if (language == kLanguages.end() || statements.empty())
				faults.Add(place,
					"An indented line is a text of the command above it, and '" + std::string(code) + "' is no language. " +
						Suggest(code, { kLanguages.begin(), kLanguages.end() }, "There are: "));
			else
				statements.back().texts[static_cast<std::size_t>(language - kLanguages.begin())] = Trim(line.substr(code.size()));
			continue;
		}
		const std::vector<std::string> words = WordsOf(line);
		Statement& statement = statements.emplace_back(Statement{ .place = place, .word = words.front() });
		// The first equals sign separates key and value, so a=b=c gives the key a and the value
		// b=c. If a key is repeated, the last value counts.
		for (const std::string& word : std::span(words).subspan(1))
			if (const std::size_t equals = word.find('='); equals != std::string::npos)
				statement.named[word.substr(0, equals)] = word.substr(equals + 1);
			else
				statement.loose.push_back(word);
	}
	return statements;
}

// The commands' arguments -----------------------------------------------------------------------------------------------

enum class eValue
{
	Word,
	Number,
	Whole,
	Numbers,
	Choice, // one of `detail`
	File,   // `detail` is the ending that the game adds
	Files,
	Figure,
	Figures, // or ALL
	Effect,
	States,
	Face,
	Terms,
};

// Describes one argument: how it is written, how it is checked, and into which column of the
// record it goes.
struct Argument
{
	std::string_view key;
	int column;
	eValue kind;
	const char* fallback = nullptr; // null: it must be given
	std::string_view detail = {};
};

/// The required arguments come first, and may be written without their keys.
struct Grammar
{
	std::vector<Argument> arguments;
	// What the game waits for after the command, if the line does not say it with next=.
	eSkip next = eSkip::TIME;
};

constexpr int At(Col column) { return static_cast<int>(column); }

// The one place that says what each command takes. The order within a list is the order of
// arguments without keys and has nothing to do with their columns: CHAR_FADE takes who, how and x,
// which go to Value1, Value4 and POS.
Grammar GrammarOf(Type type)
{
	using enum eValue;
	constexpr int pos = At(Col::POS), v1 = At(Col::Value1), v2 = At(Col::Value2), v3 = At(Col::Value3), v4 = At(Col::Value4),
				  v5 = At(Col::Value5);
	const Argument who{ "who", v1, Figure };
	const Argument power{ "power", pos, Number };
	const Argument shown{ "state", v3, Choice, "SHOW", "SHOW HIDE" };
	const Argument sound{ "sound", v2, File };
	const Argument volume{ "volume", pos, Number, "1" };
	// clang-format off
	switch (type)
	{
	case Type::CHAR_LOAD: // out of sight, until another command brings it on
		return { { { "who", v1, Word }, { "model", v2, File, nullptr, ".prefab" }, { "x", pos, Number, "9" }, { "y", v5, Number, "0" } } };
	case Type::CHAR_FACE_LOAD: return { { who, { "face", v2, Face } } };
	case Type::CHAR_SET:
		return { { who, { "x", pos, Number }, { "body", v2, States, "" }, { "face", v3, Face, "" },
			{ "how", v5, Choice, "NONE", "NONE LEFT RIGHT BLANK ROTATION HEIGHT" } } };
	case Type::CHAR_FADE: return { { who, { "how", v4, Choice, nullptr, "FADE_IN FADE_OUT" }, { "x", pos, Number, "0" } } };
	case Type::CHAR_STATE:
		return { { { "talk", v1, Figures, "" }, { "listen", v2, Figures, "" }, { "stand", v3, Figures, "" }, { "order", v5, Choice, "", "FIXED" } } };
	case Type::CHAR_ROT: return { { who, { "yaw", pos, Number } } };
	case Type::CHAR_SCALE: return { { who, { "scale", pos, Number } } };
	case Type::CHAR_WEAPON: return { { who, { "weapons", v2, Files }, shown } };
	case Type::SET_WEAPON: return { { who, { "weapons", v2, Files }, { "bones", v4, Word }, shown } };
	case Type::CHAR_YAXIS: return { { { "y", pos, Number } } };
	case Type::MOVE_TO: return { { who, { "x", pos, Number } } };
	case Type::CHAR_EMOTION: return { { who, { "mark", v2, Word }, { "state", v3, Choice, "on", "on off" } } };
	case Type::EYE_EFFECT: return { { { "how", v1, Choice, nullptr, "OPEN CLOSE ONCE" } } };
	case Type::EFF_PLAY:
		return { { { "name", v1, Word }, { "effect", v2, File, nullptr, ".prefab" }, { "at", v4, Numbers, "0,0,0" }, { "how", v3, Choice, "", "SCREEN_UP" } } };
	case Type::EFF_STOP: return { { { "name", v1, Effect } } };
	case Type::BG_COLOR: return { { { "color", v3, Numbers }, { "how", v4, Choice, "", "FADE" } } };
	case Type::BG_LOAD:
		return { { { "how", v1, Choice, nullptr, "ADD CHANGE FADE_IN FADE_OUT ROTATE MOVE COLOR" }, { "picture", v2, File, "", ".png" },
			{ "way", v4, Choice, "", "CROSS REVERSE RIGHT_LEFT LEFT_RIGHT UP_DOWN DOWN_UP" }, { "flash", v4, Numbers, "" },
			{ "color", v5, Numbers, "0.04,0.05,0.09" }, { "sprite", At(Col::Voice), Word, "" } } };
	case Type::BG_INGAME_CAMERA: return { { { "from", v2, Numbers }, { "to", v3, Numbers, "" }, { "how", v1, Choice, "NONE", "NONE MOVE" } } };
	case Type::POST_COLOR: return { { { "color", v1, Numbers }, { "count", pos, Whole, "1" } } };
	case Type::LIGHT_ROT: return { { { "angles", v1, Numbers } } };
	case Type::BGM_PLAY:
		return { { sound, volume, { "how", v1, Choice, "FADE_IN", "NONE FADE_IN FADE_OUT" }, { "volumes", v3, Numbers, "1,1" },
			{ "repeat", v4, Choice, "LOOP", "LOOP ONCE" } }, eSkip::NONE };
	case Type::BGM_STOP: return { { { "how", v1, Choice, "FADE_OUT", "NONE FADE_OUT" } }, eSkip::NONE };
	case Type::SE_PLAY:
		return { { sound, volume, { "how", v4, Choice, "", "FADE_IN" }, { "repeat", v3, Choice, "ONCE", "LOOP ONCE" } }, eSkip::NONE };
	case Type::SE_STOP: return { { { "how", v4, Choice, "", "FADE_OUT" } }, eSkip::NONE };
	case Type::CHAR_SHAKE: case Type::CHAR_SHAKE_ON: return { { who, power } };
	case Type::CHAR_SHAKE_OFF: return { { who } };
	case Type::SHAKE_BG: return { { { "what", v1, Choice, nullptr, "BG TALK ALL" }, power } };
	// The one command that has to be given its time. ReadArguments therefore does not add the
	// optional one to it.
	case Type::DELAY: return { { { "time", At(Col::Time), Number } } };
	case Type::CHAR_TALK: case Type::CHAR_TALK_S: // its columns only carry the values to the talk record
		return { { { "who", v1, Word, "" }, { "face", v3, Face, "" }, { "body", v2, States, "" }, { "voice", At(Col::Voice), File, "" } }, eSkip::TOUCH };
	// Written as one word with commas, such as a,b. OpenChoice splits it, and Branch checks the
	// names as they come.
	case Type::SEL_TALK: return { { { "branches", v1, Word } } };
	// These have no arguments of their own, but still take the common ones that ReadArguments
	// adds.
	case Type::SHOW: case Type::CLOSE: case Type::TALK_IN: case Type::TALK_OUT: case Type::GROUP_START: case Type::GROUP_END: case Type::NONE:
		break;
	}
	// clang-format on
	return {};
}

// Compiling -------------------------------------------------------------------------------------------------------------

/// What all scripts share.
struct Company
{
	// The whole statement is kept, because its texts are the speaker's name in each language and
	// its second loose word is the portrait.
	std::map<std::string, Statement> speakers;
	std::map<std::string, std::string> faces;
};

template <class Map>
std::vector<std::string> KeysOf(const Map& map)
{
	// In sorted order, since the maps are sorted.
	std::vector<std::string> keys;
	for (const auto& [key, value] : map)
		keys.push_back(key);
	return keys;
}

template <class E>
std::vector<std::string> NamesOf()
{
	std::vector<std::string> names;
	for (const EnumEntry& member : MembersOf<E>())
		names.emplace_back(member.name);
	return names;
}

void CheckTexts(const Statement& statement, Faults& faults)
{
	// One fault for each missing language, so a translator sees all gaps at once.
	for (std::size_t i = 0; i < kLanguages.size(); ++i)
		if (statement.texts[i].empty())
			faults.Add(statement.place,
				"The text in '" + std::string(kLanguages[i]) + "' is missing. Add an indented line that begins with it.");
}

// Compiles one story. Commands run in file order, since what is allowed depends on what came
// before: which figures are loaded, and whether a group or a choice is open. An object serves for
// one script only, because records and state are not reset.
class Script
{
public:
	Script(const Company& company, const StoryWorld& world, Faults& faults) : _company(company), _world(world), _faults(faults) {}

	// `statements` must not be empty, since its front is read below; CompileStories keeps only
	// scripts that have some.
	std::string Compile(const std::vector<Statement>& statements)
	{
		for (const Statement& statement : statements)
		{
			_place = statement.place;
			// BRANCH and JOIN are words of the script language alone. They become several records
			// or complete an earlier one, so they are taken before the commands that the game
			// knows.
			if (statement.word == "BRANCH")
				Branch(statement);
			else if (statement.word == "JOIN")
				Join();
			else if (Type type{}; TryEnumFromName(statement.word, type))
				Command(type, statement);
			else
				Fault("Unknown command '" + statement.word + "'. " + Suggest(statement.word, NamesOf<Type>(), "There are: "));
		}
		// What is still open at the end is reported where it began, not at the last line.
		if (_choice)
			_faults.Add(_choice->place, "This choice never ends. Write JOIN after its last branch.");
		if (_group)
			_faults.Add(*_group, "This group never ends. Write GROUP_END after its last command.");
		if (statements.front().word != "SHOW")
			_faults.Add(statements.front().place, "Nothing is seen before SHOW. Begin the story with it.");
		std::vector<std::string> lines;
		for (const Record& record : _records)
			lines.push_back(::Join(record, "|"));
		// Packs even after faults. It is up to the caller whether the result is used.
		return PackScript(::Join(lines, kRecordSeparator));
	}

private:
	using Record = std::vector<std::string>;
	struct Choice
	{
		Place place;
		// The index of the SEL_TALK record, counted from 0, unlike the record numbers. Join fills
		// in that record's columns.
		std::size_t record;
		std::vector<std::string> names;
		std::vector<std::string> labels, ends; // record numbers, in the order of the names
		// Index of the branch that is being read; empty between SEL_TALK and its first BRANCH.
		std::optional<std::size_t> open;
		// `before` holds the heights at the moment of choice, to which each branch returns.
		// `after` gathers those at the branches' ends.
		std::map<std::string, std::string> before, after; // heights of the figures
	};

	void Fault(const std::string& text) { _faults.Add(_place, text); }

	static Record Blank(Type type, eSkip next = eSkip::NONE)
	{
		Record record(kColumnCount);
		record[At(Col::TYPE)] = EnumText(type);
		record[At(Col::Next)] = std::to_string(static_cast<int>(next));
		return record;
	}

	/// Gives its number. They begin at 1, because groups count as 0.
	std::string Emit(Record record)
	{
		// The number is one more than the index in _records. Returning the front works because Num
		// is the first column.
		record[At(Col::Num)] = std::to_string(_records.size() + 1);
		return _records.emplace_back(std::move(record)).front();
	}

	void Command(Type type, const Statement& statement)
	{
		// Such a command would belong to no branch, so the game would have no way to it through
		// the choice's labels.
		if (_choice && !_choice->open && type != Type::NONE)
			Fault("Nothing may stand between a choice and its first BRANCH. Move this line.");
		Record record = ReadArguments(type, statement);
		// A copy, because `record` is moved away at the end.
		const std::string name = record[At(Col::Value1)];
		if (_group && type == Type::CHAR_TALK)
			Fault("A group does not wait until a line is read. Move this one behind GROUP_END.");
		if (type == Type::GROUP_START && statement.named.contains("next"))
			Fault("A group waits for its members alone, never for a touch. Leave 'next' out.");
		// Talk emits its own records in another layout, so the one filled here serves only to
		// carry the checked values.
		if (type == Type::CHAR_TALK || type == Type::CHAR_TALK_S)
			return Talk(type, record, statement);
		if (std::ranges::any_of(statement.texts, [](const std::string& text) { return !text.empty(); }))
			Fault(statement.word + " has no text. Put the indented lines below a CHAR_TALK.");
		if (type == Type::CHAR_LOAD)
		{
			// The figure's y is kept as its height, which Direct needs later to change a pose
			// without moving the figure up or down.
			Load("figure", name, record[At(Col::Value5)], _figures);
			_models[name] = record[At(Col::Value2)];
		}
		else if (type == Type::CHAR_EMOTION)
			CheckMark(name, record[At(Col::Value2)]);
		else if (type == Type::EFF_PLAY)
			Load("effect", name, {}, _effects);
		else if (type == Type::BG_LOAD && !record[At(Col::Value2)].empty())
			Load("picture", record[At(Col::Value2)], {}, _pictures);
		else if (type == Type::BG_LOAD && name != "FADE_OUT")
			Fault("BG_LOAD needs 'picture'. Add picture=…");
		else if (type == Type::CHAR_SET && record[At(Col::Value5)] == "HEIGHT")
			_figures[name] = record[At(Col::POS)];
		else if (type == Type::BGM_PLAY && Split(record[At(Col::Value3)], ',').size() != 2)
			Fault("'volumes' needs two numbers, for music and for voices, such as 1,1.");
		else if (type == Type::GROUP_START && std::exchange(_group, _place))
			Fault("Groups cannot lie inside each other. End the first one with GROUP_END.");
		else if (type == Type::GROUP_END && !std::exchange(_group, std::nullopt))
			Fault("No group is open. Delete this line, or add its GROUP_START.");
		else if (type == Type::SEL_TALK)
			OpenChoice(name);
		// Comes after OpenChoice, which has noted the current number of records as the index of
		// the choice: exactly the place this record now takes.
		Emit(std::move(record));
	}

	void CheckMark(const std::string& who, const std::string& mark)
	{
		const auto model = _models.find(who);
		// Without a way to look up marks, or for a figure that was never loaded, nothing can be
		// said. The unknown figure has already been reported by its argument.
		if (!_world.marksOf || model == _models.end())
			return;
		// An empty list means that the marks could not be told, not that there are none, so
		// nothing is reported then.
		if (const std::vector<std::string> marks = _world.marksOf(model->second); !marks.empty())
			Expect("mark", mark, marks);
	}

	/// The game loads nothing for the members of a group.
	void Load(
		const std::string& kind, const std::string& name, const std::string& value, std::map<std::string, std::string>& loaded)
	{
		// Only the first use counts as loading. It is stored even after the fault, so the same
		// name is reported once and not in each later line.
		if (_group && !loaded.contains(name))
			Fault("A group cannot load the " + kind + " '" + name + "'. Use it once before the group.");
		loaded[name] = value;
	}

	Record ReadArguments(Type type, const Statement& statement)
	{
		Grammar grammar = GrammarOf(type);
		// Taken before the common arguments are added. Words without a key can fill only the
		// command's own arguments; time, next, terms and logTerms always need theirs.
		const std::size_t ownCount = grammar.arguments.size();
		if (type != Type::DELAY)
			grammar.arguments.push_back({ "time", At(Col::Time), eValue::Number, "0" });
		grammar.arguments.push_back({ "next", At(Col::Next), eValue::Choice, "", "NONE TIME TOUCH" });
		grammar.arguments.push_back({ "terms", At(Col::TremIndex), eValue::Terms, "" });
		grammar.arguments.push_back({ "logTerms", At(Col::TremLogOnly), eValue::Terms, "" });
		if (statement.loose.size() > ownCount)
			Fault("'" + statement.loose[ownCount] + "' is one word too many for " + statement.word + ". Write it as key=value.");

		// Starts with the command's own `next`, which stays if the line gives none.
		Record record = Blank(type, grammar.next);
		std::vector<std::string> keys;
		for (const Argument& argument : grammar.arguments)
		{
			const std::size_t index = keys.size();
			const std::string& key = keys.emplace_back(argument.key);
			std::string value = argument.fallback != nullptr ? argument.fallback : "";
			// A named value wins over position and fallback. An empty one, as in x=, replaces the
			// fallback too, so the column stays as Blank left it.
			if (const auto named = statement.named.find(key); named != statement.named.end())
				value = named->second;
			else if (index < statement.loose.size() && index < ownCount)
				value = statement.loose[index];
			// For CHAR_FADE kai FADE_IN this puts kai into Value1, FADE_IN into Value4, and the
			// fallbacks 0 into POS and Time.
			if (!value.empty())
				record[static_cast<std::size_t>(argument.column)] = Checked(argument, value);
			else if (argument.fallback == nullptr)
				Fault(statement.word + " needs '" + key + "'. Add " + key + "=…");
		}
		// Checked after the loop, when `keys` holds every key of the command, the common ones
		// included.
		for (const auto& [key, value] : statement.named)
			if (std::ranges::find(keys, key) == keys.end())
				Fault(statement.word + " has no '" + key + "'. " + Suggest(key, keys));
		// Scripts write the name, such as TOUCH, but the record holds the number of that member.
		if (eSkip next{}; TryEnumFromName(record[At(Col::Next)], next))
			record[At(Col::Next)] = std::to_string(static_cast<int>(next));
		return record;
	}

	void Expect(const std::string& kind, const std::string& name, const std::vector<std::string>& known, const char* cure = "")
	{
		if (std::ranges::find(known, name) == known.end())
			Fault("Unknown " + kind + " '" + name + "'. " + cure + Suggest(name, known, "There are: "));
	}

	/// What goes into the column.
	std::string Checked(const Argument& argument, const std::string& value)
	{
		const eValue kind = argument.kind;
		// A single word is the name of a declared face and is replaced by its blend shapes.
		// Anything with a blank is taken as blend shapes already and goes into the column as
		// written.
		if (kind == eValue::Face && value.find(' ') == std::string::npos) // else blend shapes with their weights
		{
			Expect("face", value, KeysOf(_company.faces));
			return _company.faces.contains(value) ? _company.faces.at(value) : value;
		}
		const bool isList = kind == eValue::Numbers || kind == eValue::Files || kind == eValue::Figures ||
			kind == eValue::States || kind == eValue::Terms;
		// Lists are checked item by item, so a fault names the one that is wrong, but the column
		// gets the value in one piece.
		for (const std::string_view item : isList ? Split(value, ',') : std::vector<std::string_view>{ value })
			CheckItem(argument, std::string(item));
		return value;
	}

	void CheckItem(const Argument& argument, const std::string& item)
	{
		const std::string key(argument.key);
		float number = 0;
		int whole = 0;
		switch (argument.kind)
		{
		case eValue::Word:
		case eValue::Face:
			break;
		case eValue::Number:
		case eValue::Numbers:
			if (!TryParseFloat(item, number))
				Fault("'" + key + "' takes numbers such as 0.5, not '" + item + "'.");
			break;
		case eValue::Whole:
		case eValue::Terms:
			if (!TryParseInt(item, whole))
				Fault("'" + key + "' takes whole numbers, not '" + item + "'.");
			else if (argument.kind == eValue::Terms && _world.hasTerm && !_world.hasTerm(whole))
				Fault("The glossary has no term " + item + ". Add it to tables/Scenario_TremTable, or mend the number.");
			break;
		case eValue::Choice:
		{
			const std::vector<std::string_view> choices = Split(argument.detail, ' ');
			Expect(key, item, { choices.begin(), choices.end() });
			break;
		}
		case eValue::File:
		case eValue::Files:
			// The ending is added only for the lookup. The record keeps the address without it.
			if (const std::string address = item + std::string(argument.detail); _world.hasFile && !_world.hasFile(address))
				Fault("Unknown " + key + ": there is no file '" + address + "'. Add it, or mend the address.");
			break;
		case eValue::Figure:
		case eValue::Figures:
			// ALL is a word for everybody in the lists of CHAR_STATE, but not where a single
			// figure is needed.
			if (argument.kind == eValue::Figure || item != "ALL")
				Expect("figure", item, KeysOf(_figures), "Load it first with CHAR_LOAD. ");
			break;
		case eValue::Effect:
			Expect("effect", item, KeysOf(_effects), "Start it first with EFF_PLAY. ");
			break;
		case eValue::States:
			// The names come from the enum itself, so a new animation is known here without a
			// change.
			Expect("animation", item, NamesOf<eAnimation>());
			break;
		}
	}

	// Talk

	/// The speaker steps into the light, and takes the pose and face that the line asks for.
	void Direct(const std::string& who, const Record& line)
	{
		const auto figure = _figures.find(who);
		Record state = Blank(Type::CHAR_STATE);
		// A loaded speaker goes into the talking column and ALL into the listening one. For a
		// voice without a figure, ALL goes into the standing column, so nobody is shown as the
		// speaker.
		if (figure != _figures.end())
			state[At(Col::Value1)] = who;
		state[At(figure != _figures.end() ? Col::Value2 : Col::Value3)] = "ALL";
		// Without a body or face there is no pose record, and the figure keeps the look it has.
		if (!line[At(Col::Value2)].empty() || !line[At(Col::Value3)].empty())
		{
			Expect("figure", who, KeysOf(_figures), "Only a loaded figure has a body and a face. ");
			Record pose = Blank(Type::CHAR_SET); // HEIGHT is the one way to pose a figure wherever it stands
			// HEIGHT sets the figure's height as well, so the known one is written again.
			// Otherwise a figure that was lifted would drop when it speaks.
			pose[At(Col::POS)] = figure != _figures.end() ? figure->second : "";
			if (pose[At(Col::POS)] == kManyHeights)
				Fault(
					"The branches above leave " + who + " at different heights. Write CHAR_SET " + who + " 0 how=HEIGHT first.");
			pose[At(Col::Value5)] = "HEIGHT";
			pose[At(Col::Time)] = kPoseSeconds;
			// Both commands keep figure, body and face in the same three columns, so they can be
			// copied one to one.
			for (const Col column : { Col::Value1, Col::Value2, Col::Value3 })
				pose[static_cast<std::size_t>(column)] = line[static_cast<std::size_t>(column)];
			// The pose comes before the state, and both come before the talk record that Talk
			// emits afterwards.
			Emit(std::move(pose));
		}
		Emit(std::move(state));
	}

	void Talk(Type type, const Record& line, const Statement& statement)
	{
		const std::string& who = line[At(Col::Value1)];
		// CHAR_TALK_S is neither directed nor held to have a text in every language.
		if (type == Type::CHAR_TALK)
		{
			CheckTexts(statement, _faults);
			Direct(who, line);
		}
		Record record = TalkRecord(type, statement);
		if (!who.empty())
			Expect("speaker", who, KeysOf(_company.speakers), "Add a SPEAKER. ");
		// An unknown speaker has been reported already; name and portrait then stay empty.
		if (const auto speaker = _company.speakers.find(who); speaker != _company.speakers.end())
		{
			std::ranges::copy(speaker->second.texts, record.begin() + StoryRecord::FirstName);
			record[StoryRecord::Portrait] = speaker->second.loose.size() > 1 ? speaker->second.loose[1] : "";
		}
		record[StoryRecord::TalkVoice] = line[At(Col::Voice)];
		record[StoryRecord::TalkTime] = line[At(Col::Time)];
		record[StoryRecord::TalkNext] = line[At(Col::Next)];
		record[StoryRecord::TalkTerms] = line[At(Col::TremIndex)];
		// Unless logTerms is written, the log gets the same terms as the line. Writing logTerms=
		// with nothing behind it leaves the log without any.
		record[StoryRecord::TalkLogTerms] = line[At(statement.named.contains("logTerms") ? Col::TremLogOnly : Col::TremIndex)];
		Emit(std::move(record));
	}

	static Record TalkRecord(Type type, const Statement& statement)
	{
		// A talk record has its own set of columns, since it carries names and texts in all
		// languages. Only Num and TYPE are addressed as in the others.
		Record record(StoryRecord::TalkColumnCount);
		record[At(Col::TYPE)] = EnumText(type);
		// Stays for the label of a branch, while Talk overwrites it with the value from the line.
		record[StoryRecord::TalkNext] = "0";
		std::ranges::copy(statement.texts, record.begin() + StoryRecord::FirstText);
		return record;
	}

	// Choices

	void OpenChoice(const std::string& branches)
	{
		// The choice that is already open stays as it is, so its branches can still be matched.
		if (_choice || _group)
			return Fault("A choice cannot lie inside a branch or a group. Move it behind their end.");
		const std::vector<std::string_view> names = Split(branches, ',');
		if (names.size() > kMostOptions)
			Fault("A choice has at most " + std::to_string(kMostOptions) + " branches. Leave some out.");
		// The SEL_TALK record is not emitted yet, so the current size is the index it will get.
		// Labels and ends are made as long as the names and filled by position, whatever order the
		// branches are written in.
		_choice = Choice{ _place, _records.size(), { names.begin(), names.end() }, Record(names.size()), Record(names.size()), {},
			_figures, {} };
	}

	/// A branch ends with a record of its own, because its last command may be a group or be dropped.
	void EndBranch()
	{
		if (_group)
			Fault("A group is still open here. End it with GROUP_END.");
		// Nothing is open when the first BRANCH calls this, so no end is written then.
		if (_choice->open)
			_choice->ends[*_choice->open] = Emit(Blank(Type::DELAY));
		// Whoever was lifted in this branch still stands on the ground in the next one.
		for (auto& [who, height] : _figures)
		{
			// The first branch to end sets the figure's height, and a later one with another
			// height makes it unknown. If kai starts at 0, is lifted to 0.5 in one branch and left
			// alone in the next, 0.5 meets 0 and becomes "?".
			if (_choice->open)
				if (const auto [other, isNew] = _choice->after.try_emplace(who, height); !isNew && other->second != height)
					other->second = kManyHeights;
			// A figure that was first loaded inside a branch has no height from before and keeps
			// its own.
			if (const auto before = _choice->before.find(who); before != _choice->before.end())
				height = before->second;
		}
	}

	void Branch(const Statement& statement)
	{
		if (!_choice)
			return Fault("No choice is open. Write SEL_TALK with the names of its branches first.");
		// Ends the branch above first, so its closing record comes before this one's label.
		EndBranch();
		CheckTexts(statement, _faults);
		const std::string name = statement.loose.empty() ? "" : statement.loose.front();
		Expect("branch", name, _choice->names);
		const auto found = std::ranges::find(_choice->names, name);
		// An unknown name opens the first branch all the same. Otherwise each command below it
		// would be reported as standing before any BRANCH.
		_choice->open = found != _choice->names.end() ? static_cast<std::size_t>(found - _choice->names.begin()) : 0;
		if (found == _choice->names.end())
			return;
		// A filled label means that this name was used before, as labels start empty.
		if (!_choice->labels[*_choice->open].empty())
			Fault("There are two branches '" + name + "'. Rename one of them.");
		// The label is the number of a talk record that holds the option's text in all languages.
		_choice->labels[*_choice->open] = Emit(TalkRecord(Type::CHAR_TALK, statement));
	}

	void Join()
	{
		if (!_choice)
			return Fault("No choice is open. Delete this line.");
		// Must run while the choice is still open, since it writes the last branch's end and
		// heights into it.
		EndBranch();
		const Choice choice = *std::exchange(_choice, std::nullopt);
		// From here on the figures have the heights on which the branches agreed, or the sign that
		// they did not.
		for (const auto& [who, height] : choice.after)
			_figures[who] = height;
		// Reported at the SEL_TALK line, where the name was promised.
		for (std::size_t i = 0; i < choice.names.size(); ++i)
			if (choice.labels[i].empty())
				_faults.Add(choice.place, "Unknown branch '" + choice.names[i] + "'. Write BRANCH " + choice.names[i] + ".");
		// The common record behind all branches, where the story goes on. It is emitted before the
		// reference below is taken, because adding a record may move the others in memory.
		const std::string last = Emit(Blank(Type::DELAY));
		Record& record = _records[choice.record];
		// Only now are all numbers known. If SEL_TALK is record 5, branch a runs from 6 to 9 and b
		// from 10 to 12, then POS is 2, Value1 is "6,10", Value2 is "9,12" and Value3 is 13.
		record[At(Col::POS)] = std::to_string(choice.names.size());
		record[At(Col::Value1)] = ::Join(choice.labels, ",");
		record[At(Col::Value2)] = ::Join(choice.ends, ",");
		record[At(Col::Value3)] = last;
	}

	const Company& _company;
	const StoryWorld& _world;
	Faults& _faults;
	Place _place;
	std::vector<Record> _records;
	std::map<std::string, std::string> _figures; // each with its height
	std::map<std::string, std::string> _models;  // of the figures
	std::map<std::string, std::string> _effects, _pictures;
	std::optional<Choice> _choice;
	// Where the open group began; empty outside a group.
	std::optional<Place> _group;
};

/// True for a SPEAKER or FACE, which it takes in.
bool Declare(const Statement& statement, Company& company, const StoryWorld& world, Faults& faults)
{
	// A wrongly written FACE or SPEAKER is reported but still counts as taken in, so it is not
	// reported a second time as an unknown command. A repeated face replaces the first one, while
	// a repeated speaker is a fault.
	if (statement.word == "FACE" && statement.loose.size() == 2)
		company.faces[statement.loose[0]] = statement.loose[1];
	else if (statement.word == "FACE")
		faults.Add(statement.place, "Write a name and its blend shapes: FACE Smile \"FaceSmile 100, MouthSmile 80\".");
	else if (statement.word != "SPEAKER")
		return false;
	else if (statement.loose.empty() || !company.speakers.emplace(statement.loose[0], statement).second)
		faults.Add(statement.place, "Give this speaker a name that no other has: SPEAKER kai Icon/Char/MainSlot/106_kai.");
	else if (statement.loose.size() > 1 && world.hasFile && !world.hasFile(statement.loose[1] + ".png"))
		faults.Add(statement.place, "There is no portrait '" + statement.loose[1] + ".png'. Add it, or mend the address.");
	else
		CheckTexts(statement, faults);
	return true;
}

bool IsStory(std::string_view path) { return path.ends_with(".story"); }

class StoryConverter : public Converter
{
public:
	// All stories form a single job, because a speaker or face declared in one file is used by the
	// others.
	std::string JobOf(std::string_view path) const override { return IsStory(path) ? "Story" : ""; }
	std::string Version() const override { return "story 2"; }

	Converted Convert(const Job& job, Faults& /*faults*/) const override
	{
		std::vector<StorySource> sources;
		for (const SourceFile* file : job.files)
			sources.push_back({ file->path, file->Read() });
		Faults ignored; // CheckStories reports them; with no result, every table that names a story would be blamed as well
		// Compiles with an empty world, so files, terms and marks are not looked up here.
		return { CompileStories(sources, {}, ignored), {} };
	}
};

} // namespace

std::unique_ptr<Converter> MakeStoryConverter() { return std::make_unique<StoryConverter>(); }

std::map<std::string, std::string> CompileStories(
	const std::vector<StorySource>& sources, const StoryWorld& world, Faults& faults)
{
	Company company;
	std::map<std::string, std::vector<Statement>> scripts;
	for (const StorySource& source : sources)
	{
		std::vector<Statement> statements = ReadStatements(source, faults);
		// Declarations of all files are collected before any script is compiled, so a story may
		// use a speaker from a file that is read later.
		std::erase_if(statements, [&](const Statement& statement) { return Declare(statement, company, world, faults); });
		// Only the file's name counts, not its folder: story/a/Opening.story and
		// story/b/Opening.story would both become Opening.txt. A file with nothing but
		// declarations gives no script and cannot clash.
		const std::string address = std::string(WithoutEnding(source.path.substr(source.path.rfind('/') + 1))) + ".txt";
		if (!statements.empty() && !scripts.emplace(address, std::move(statements)).second)
			faults.Add({ source.path }, "Another story has this name. Rename one of them.");
	}
	std::map<std::string, std::string> packed;
	for (const auto& [address, statements] : scripts)
		packed[address] = Script(company, world, faults).Compile(statements);
	return packed;
}

/// The signs of feeling above a figure, which are parts of its model. Empty if that cannot be told.
static std::vector<std::string> MarksOf(const PackedAssets& assets, const std::string& figure)
{
	std::vector<std::string> marks;
	const std::string prefab = figure + ".prefab";
	// Follows the prefab to the models it names in quotes, and takes the nodes whose names begin
	// with "em", in upper or lower case. A missing prefab gives no words and so no marks.
	for (const std::string& word : assets.has(prefab) ? QuotedWords(assets.read(prefab)) : std::vector<std::string>())
		if (word.ends_with(".model") && assets.has(word))
			for (const ModelNode& node : ReadModel(AssetBytes(assets.read(word))).nodes)
				if (ToLower(node.name).starts_with("em"))
					marks.push_back(node.name);
	return marks;
}

void CheckStories(const std::vector<SourceFile>& sources, const KnownContent& known, const Sheets* sheets,
	const PackedAssets& assets, Faults& faults)
{
	std::vector<StorySource> stories;
	for (const SourceFile& file : sources)
		if (IsStory(file.path))
			stories.push_back({ file.path, file.Read() });
	std::set<int> terms;
	if (!stories.empty() && sheets)
		for (const CsvRow& row : sheets->Csv(Scenario_TremTable::Info).Rows("Trem"))
			terms.insert(row.Number<int>("Group"));
	// Reading a model takes effort and many lines ask about the same figure, so each figure is
	// looked up once for all stories.
	std::map<std::string, std::vector<std::string>> marks;
	const auto marksOf = [&](const std::string& figure) {
		const auto [known, isNew] = marks.try_emplace(figure);
		if (isNew)
			known->second = MarksOf(assets, figure);
		return known->second;
	};
	const auto hasFile = [&](const std::string& address) {
		// While pictures are missing from the known content, any .png counts as there, or every
		// picture would be reported.
		return known.files.contains(address) || (known.missesPictures && address.ends_with(".png"));
	};
	// The packed scripts are dropped here; the call is made for the faults alone.
	CompileStories(stories, { hasFile, [&](int group) { return terms.contains(group); }, marksOf }, faults);
}
