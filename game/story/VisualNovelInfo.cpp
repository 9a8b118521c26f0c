/*
 * Unpacks a story script into command objects, packs text back into that form, and answers
 * questions about the finished list. The constructor cuts the unpacked text into records, lets
 * SelectType make an object for each type, and has that object fill itself from the StoryRecord.
 * The result goes into the open group if there is one, otherwise into Data. A StoryRecord only
 * borrows the text and the context, so it must not outlive either. The queries at the end walk the
 * top level of Data and don't descend into groups themselves.
 */
#include "game/story/VisualNovelInfo.h"

#include "engine/core/Codecs.h"
#include "engine/core/Text.h"
#include "game/base/ByteReader.h"

#include <algorithm>

static constexpr std::size_t kLargestScript = 16 << 20;
static constexpr int kDeepestGroup = 16; // groups start, stop and die recursively

// Records ---------------------------------------------------------------------------------------------------------------

StoryRecord::StoryRecord(std::string_view text, const ScriptContext& context) : _columns(Split(text, '|')), _context(context) {}

std::string StoryRecord::Text(Column column) const
{
	// A negative column number has become a huge index through the cast in Column, so it ends here
	// too.
	if (column.index >= _columns.size())
		throw std::runtime_error(
			"The record '" + std::string(_columns.front()) + "' has no column " + std::to_string(column.index) + ".");
	return std::string(_columns[column.index]);
}

eVN_ActionType StoryRecord::Type() const
{
	eVN_ActionType type{};
	if (!TryEnumFromName(Text(eScenarioType::TYPE), type))
		throw std::runtime_error("There is no command '" + Text(eScenarioType::TYPE) + "'.");
	return type;
}

int StoryRecord::Integer(Column column) const { return ParseInt(Text(column)); }

float StoryRecord::Decimal(Column column) const
{
	const float value = ParseFloat(Text(column));
	// Infinity and NaN become 0 as well, so that they can't spread through later arithmetic.
	return std::isfinite(value) ? value : 0;
}

std::vector<std::string> StoryRecord::Names(Column column) const
{
	std::vector<std::string> names;
	if (const std::string text = Text(column); !text.empty())
		ForEachPiece(text, ',', [&](std::string_view name) { names.emplace_back(Trim(name)); });
	return names;
}

std::vector<TermParam> StoryRecord::Terms(Column column) const
{
	std::vector<TermParam> terms;
	for (const std::string& number : Names(column))
	{
		const int group = ParseInt(number);
		// The entry is added before the search, so the result keeps the order and length of the
		// column: "3,99" without a group 99 gives two entries, the second one empty. Without a
		// glossary all entries stay empty.
		TermParam& term = terms.emplace_back();
		if (_context.glossary == nullptr)
			continue;
		if (const auto found = std::ranges::find(*_context.glossary, group, &TermParam::Group); found != _context.glossary->end())
			term = *found;
	}
	return terms;
}

// The script ------------------------------------------------------------------------------------------------------------

std::string VisualNovelInfo::ConvertString(std::string_view packed) { return FromUtf32Bytes(Inflate(packed, kLargestScript)); }

std::string PackScript(std::string_view text)
{
	std::string bytes;
	// TakeCharacter has to shorten the view that it is given, as nothing else ends this loop.
	while (!text.empty())
		AppendBytes(bytes, TakeCharacter(text));
	return Deflate(bytes);
}

VisualNovelInfo::VisualNovelInfo(std::string_view packed, const ScriptContext& context)
{
	const std::string text = ConvertString(packed);
	VN_Group* openGroup = nullptr;
	int depth = 0;
	// The separator takes three bytes: in "A∥B" the first record ends at 1 and the next starts at
	// 4. The last search gives npos, for which substr takes the rest, and the loop stops before
	// the wrapped start is used.
	for (std::size_t start = 0, end = 0; end != std::string::npos; start = end + kRecordSeparator.size())
	{
		end = text.find(kRecordSeparator, start);
		const StoryRecord record(std::string_view(text).substr(start, end - start), context);
		const eVN_ActionType type = record.Type();
		if (type == eVN_ActionType::GROUP_END) // it closes the outer groups too
		{
			openGroup = nullptr;
			depth = 0;
		}
		std::unique_ptr<VisualNovelContents> command = SelectType(type);
		// Known types without a command are dropped here, whereas an unknown name has already
		// thrown in Type().
		if (!command)
			continue;
		command->SetData(record);
		// Taken before the move below empties `command`. The object itself stays where it is, so
		// the pointer remains good under its new owner.
		auto* group = dynamic_cast<VN_Group*>(command.get());
		if (openGroup != nullptr)
			openGroup->AddContents(std::move(command));
		else
			Data.push_back(std::move(command));
		if (group == nullptr)
			continue;
		// Only now, since a nested group must first be added to the one around it. Start, a,
		// start, b, end, c gives a group of a and an inner group with b, and then c beside the
		// outer group.
		openGroup = group;
		if (++depth > kDeepestGroup)
			throw std::runtime_error("Too many groups lie inside each other.");
	}
}

std::unique_ptr<VisualNovelContents> VisualNovelInfo::SelectType(eVN_ActionType type)
{
	using enum eVN_ActionType;
	using std::make_unique;
	// clang-format off
	switch (type)
	{
	// Types that share a class get identical objects here; only the record passed to SetData can
	// tell them apart.
	case SHOW: case CLOSE: return make_unique<VN_Set>();
	case CHAR_LOAD: return make_unique<VN_Char_Load>();
	case CHAR_FACE_LOAD: return make_unique<VN_Char_Face>();
	case CHAR_SET: return make_unique<VN_Char_Set>();
	case CHAR_FADE: return make_unique<VN_Char_Fade>();
	case CHAR_STATE: return make_unique<VN_Char_State>();
	case CHAR_ROT: return make_unique<VN_Char_Rotation>();
	case CHAR_SCALE: return make_unique<VN_Char_Scale>();
	case CHAR_WEAPON: return make_unique<VN_Char_Weapon>();
	case CHAR_TALK: return make_unique<VN_Talk>();
	case CHAR_YAXIS: return make_unique<VN_Char_YAxis>();
	case MOVE_TO: return make_unique<VN_Char_Move>();
	case EYE_EFFECT: return make_unique<VN_EYE_EFFECT>();
	case EFF_PLAY: case EFF_STOP: return make_unique<VN_Effect>();
	case BG_COLOR: return make_unique<VN_BG_Color>();
	case BG_LOAD: return make_unique<VN_BG_Load>();
	case BG_INGAME_CAMERA: return make_unique<VN_Camera>();
	case BGM_PLAY: case BGM_STOP: return make_unique<VN_BGM>();
	case SE_PLAY: case SE_STOP: return make_unique<VN_SE>();
	case CHAR_SHAKE: return make_unique<VN_Shake_Char>();
	case SHAKE_BG: return make_unique<VN_Shake_BG>();
	case TALK_IN: case TALK_OUT: return make_unique<VN_TalkSetting>();
	case POST_COLOR: return make_unique<VN_PostColor>();
	case CHAR_SHAKE_ON: case CHAR_SHAKE_OFF: return make_unique<VN_Shake_OnOff>();
	case SEL_TALK: return make_unique<VN_SelectTalk>();
	case DELAY: return make_unique<VN_Delay>();
	case SET_WEAPON: return make_unique<VN_Set_Weapon>();
	case LIGHT_ROT: return make_unique<VN_LightRot>();
	case GROUP_START: return make_unique<VN_Group>();
	case CHAR_EMOTION: return make_unique<VN_Char_Emotion>();
	case CHAR_TALK_S: case GROUP_END: case NONE: break;
	}
	// clang-format on
	return nullptr;
}

std::vector<std::string> VisualNovelInfo::GetAllAdressablePath() const
{
	std::vector<std::string> paths;
	for (const auto& command : Data)
		command->GetAdressablePath(paths);
	return paths;
}

int VisualNovelInfo::IndexOfNum(int num) const
{
	// A number that only a command inside a group has gives -1.
	const auto found = std::ranges::find_if(Data, [num](const auto& command) { return command->Num == num; });
	return found != Data.end() ? static_cast<int>(found - Data.begin()) : -1;
}

bool VisualNovelInfo::IsAnswer(const VN_Talk& talk) const
{
	return std::ranges::any_of(Data, [&talk](const auto& command) {
		const auto* choice = dynamic_cast<const VN_SelectTalk*>(command.get());
		return choice != nullptr && std::ranges::count(choice->SelectID, talk.Num) > 0;
	});
}
