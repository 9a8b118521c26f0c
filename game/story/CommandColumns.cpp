// Which column of its record means what to each command.
#include "engine/core/Text.h"
#include "game/base/VectorText.h"
#include "game/story/VisualNovelInfo.h"

#include <algorithm>

using Col = eScenarioType;

// Next holds its column as a plain number, so the commands that set it themselves need the enum's
// value as an int.
static constexpr int kWaits = static_cast<int>(eSkip::TIME);
// Replaces a Time of zero for sounds that the story waits for.
static constexpr float kSoundFadeTime = 1;

void VisualNovelContents::SetData(const StoryRecord& record)
{
	// The columns that most commands share. Overrides call this first, because several of them go
	// on to use ActionType, Time or Next. VN_Talk reads a layout of its own and does not come
	// here.
	Num = record.Integer(Col::Num);
	ActionType = record.Type();
	Voice = record.Text(Col::Voice);
	Time = record.Decimal(Col::Time);
	Next = record.Integer(Col::Next);
	TermIdx = record.Terms(Col::TremIndex);
	TremLog = record.Terms(Col::TremLogOnly);
}

void VisualNovelContents::NameAsset(const std::string& path, const char* ending)
{
	// Without this check, an empty path would leave a bare ending such as ".png" among the
	// addresses.
	if (!path.empty())
		_addresses.push_back(path + ending);
}

void VisualNovelContents::GetAdressablePath(std::vector<std::string>& paths) const
{
	// Searches the whole list, so an address that an earlier command has added is not repeated
	// either. The order of first mention is kept.
	for (const std::string& address : _addresses)
		if (std::ranges::find(paths, address) == paths.end())
			paths.push_back(address);
}

// Words and flow --------------------------------------------------------------------------------------------------------

void VN_Talk::SetData(const StoryRecord& record)
{
	// Names and texts have one column for each language, side by side in the order of the enum:
	// language number 2 reads FirstName + 2 and FirstText + 2. A change to the enum's order would
	// show the wrong language.
	const int language = static_cast<int>(record.Language());
	Num = record.Integer(Col::Num);
	ActionType = record.Type();
	Name = record.Text(StoryRecord::FirstName + language);
	Desc = record.Text(StoryRecord::FirstText + language);
	FilePath = record.Text(StoryRecord::Portrait);
	Voice = record.Text(StoryRecord::TalkVoice);
	Time = record.Decimal(StoryRecord::TalkTime);
	Next = record.Integer(StoryRecord::TalkNext);
	TermIdx = record.Terms(StoryRecord::TalkTerms);
	TremLog = record.Terms(StoryRecord::TalkLogTerms);
	NameAsset(FilePath, ".png");
}

void VN_SelectTalk::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	SelectCount = record.Integer(Col::POS);
	const std::vector<std::string> labels = record.Names(Col::Value1);
	const std::vector<std::string> ends = record.Names(Col::Value2);
	// Checked before anything is stored, as the loop indexes both lists up to the count. Three
	// options with two ends throw; two options with three labels pass, and the third label is
	// ignored. A count of zero or less leaves both lists empty.
	if (SelectCount > std::ssize(labels) || SelectCount > std::ssize(ends))
		throw std::runtime_error("The choice " + std::to_string(Num) + " lists fewer branches than it has options.");
	for (std::size_t i = 0; static_cast<int>(i) < SelectCount; ++i)
	{
		SelectID.push_back(ParseInt(labels[i]));
		EndID.push_back(ParseInt(ends[i]));
	}
	LastID = record.Integer(Col::Value3);
}

void VN_Group::AddContents(std::unique_ptr<VisualNovelContents> command)
{
	// Dropping null here lets the group dereference its members without asking.
	if (command)
		GroupContentsList.push_back(std::move(command));
}

void VN_TalkSetting::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	Talkbox = ActionType == eVN_ActionType::TALK_IN;
	// Overrides the Next that the base has just read, so it must stay below that call. The
	// record's own value has no effect.
	Next = kWaits;
}

void VN_Set::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	Start = ActionType == eVN_ActionType::SHOW;
}

// Characters ------------------------------------------------------------------------------------------------------------

void CharacterCommand::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	CharName = record.Text(Col::Value1);
}

void VN_Char_Load::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	FilePath = record.Text(Col::Value2);
	TargetPos = { record.Decimal(Col::POS), record.Decimal(Col::Value5) };
	NameAsset(FilePath, ".prefab");
}

void VN_Char_Face::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	BlendString = record.Text(Col::Value2);
}

void VN_Char_Set::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	XAxis = record.Decimal(Col::POS);
	std::vector<std::string> states = record.Names(Col::Value2);
	// The record may list any number of states. Resizing pads a short list with empty names and
	// cuts a long one, so both reads below stay in range.
	states.resize(2);
	BodyAni = EnumFromName<eAnimation>(states[0]);
	BodyAniEnd = EnumFromName<eAnimation>(states[1]);
	BlendString = record.Text(Col::Value3);
	MoveType = record.Member<eVN_Char_Set_Type>(Col::Value5);
}

void VN_Char_Fade::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	XAxis = record.Decimal(Col::POS);
	FadeType = record.Member<eVNProduction>(Col::Value4);
}

void VN_Char_State::SetData(const StoryRecord& record)
{
	// Value1 is a list of names here, not a single character, hence the call to the plain base.
	VisualNovelContents::SetData(record);
	Talk = record.Names(Col::Value1);
	Listen = record.Names(Col::Value2);
	Stand = record.Names(Col::Value3);
	// Must match exactly; any other text means that the characters may change their depth.
	Fixed = record.Text(Col::Value5) == "FIXED";
}

void VN_Char_Rotation::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	Rotation = record.Decimal(Col::POS);
}

void VN_Char_Scale::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	Scale = record.Decimal(Col::POS);
}

void VN_Char_Move::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	XAxis = record.Decimal(Col::POS);
}

void VN_Char_Weapon::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	WeaponPathList = record.Names(Col::Value2);
	Show = record.Text(Col::Value3) == "SHOW";
	// No ending is added, so the paths in the record must already be complete addresses.
	for (const std::string& path : WeaponPathList)
		NameAsset(path);
}

void VN_Set_Weapon::SetData(const StoryRecord& record)
{
	// The base reads the weapons and names their assets, so only the bones are left. A plain
	// VN_Char_Weapon keeps its BoneList empty.
	VN_Char_Weapon::SetData(record);
	BoneList = record.Names(Col::Value4);
}

void VN_Char_YAxis::SetData(const StoryRecord& record)
{
	// No character is read, because the command shifts the root of the whole cast.
	VisualNovelContents::SetData(record);
	YAxis = record.Decimal(Col::POS);
}

void VN_Char_Emotion::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	EmotionName = record.Text(Col::Value2);
	// Upper and lower case are alike here. Any text other than "on", an empty one included,
	// switches the emotion off.
	EmotionActive = ToLower(record.Text(Col::Value3)) == "on";
}

// Background, light and camera ------------------------------------------------------------------------------------------

void VN_BG_Load::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	LoadType = record.Member<eBG_Load>(Col::Value1);
	FilePath = record.Text(Col::Value2);
	// Value4 changes its meaning with the load type: a colour for COLOR, a transition for the
	// others. The two fades do not read it, and ChageType stays NONE.
	if (LoadType == eBG_Load::COLOR)
		FlashColor = ChangeStringToColor(record.Text(Col::Value4));
	else if (LoadType != eBG_Load::FADE_IN && LoadType != eBG_Load::FADE_OUT)
		ChageType = record.Member<eVNProduction>(Col::Value4);
	BGColor = ChangeStringToColor(record.Text(Col::Value5));
	NameAsset(FilePath, ".png");
}

// A FilePath of "room" gives "room.png", and with "sky" in the voice column "room.png[sky]". The
// address named in SetData is the picture alone, without the sprite.
std::string VN_BG_Load::FullPath() const { return FilePath + (Voice.empty() ? ".png" : ".png[" + Voice + "]"); }

void VN_BG_Color::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	FillColor = ChangeStringToColor(record.Text(Col::Value3));
	Type = record.Member<eVNProduction>(Col::Value4);
}

void VN_EYE_EFFECT::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	EffectType = record.Member<eEyeEffect>(Col::Value1);
	// Always waits for its time, whatever the record says in Next.
	Next = kWaits;
	NameAsset(kEyeMaskAddress);
}

void VN_LightRot::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	TargetRot = ChangeStringToVector3(record.Text(Col::Value1));
}

static void ReadCamera(const std::vector<std::string>& numbers, Vec3& position, Vec3& rotation, float& fov)
{
	// Values are taken in whole blocks: three numbers set the position, six also the rotation,
	// seven also the field of view. With four numbers the last is ignored, and what is not reached
	// keeps its former value.
	const auto at = [&](std::size_t i) { return ParseFloat(numbers[i]); };
	if (numbers.size() >= 3)
		position = { at(0), at(1), at(2) };
	if (numbers.size() >= 6)
		rotation = { at(3), at(4), at(5) };
	if (numbers.size() >= 7)
		fov = at(6);
}

void VN_Camera::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	// Any text but "NONE" counts as a move. Without one the end values are not read and stay zero.
	Move = record.Text(Col::Value1) != "NONE";
	ReadCamera(record.Names(Col::Value2), StartPosition, StartRotation, StartFov);
	if (Move)
		ReadCamera(record.Names(Col::Value3), EndPosition, EndRotation, EndFov);
}

void VN_PostColor::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	Count = record.Integer(Col::POS);
	Tint = ChangeStringToColor(record.Text(Col::Value1));
}

// Sounds ----------------------------------------------------------------------------------------------------------------

void SoundCommand::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	// Has to follow the base call, which sets ActionType. The volume and the path below depend on
	// it.
	Play = ActionType == eVN_ActionType::BGM_PLAY || ActionType == eVN_ActionType::SE_PLAY;
	if (Play)
		Volume = record.Decimal(Col::POS);
	// Stopping music may name its sound too. For other types the path stays empty, and NameAsset
	// then adds nothing.
	if (Play || ActionType == eVN_ActionType::BGM_STOP)
		SoundPath = record.Text(Col::Value2);
	// A record with Time 0 that the story waits for gets a Time of 1; a detached one keeps its 0.
	// IsDetached looks at Next, which the base has already filled.
	if (Time == 0 && !IsDetached())
		Time = kSoundFadeTime;
	NameAsset(SoundPath);
}

void VN_BGM::SetData(const StoryRecord& record)
{
	SoundCommand::SetData(record);
	Type = record.Member<eVNProduction>(Col::Value1);
	Loop = ToLower(record.Text(Col::Value4)) == "loop";
	// The second entry is the volume under voices; the first is not used, since Volume comes from
	// POS. An empty column or a lone "0" leaves TalkVolume at 0, and any other single entry
	// throws.
	const std::vector<std::string> volumes = record.Names(Col::Value3);
	if (volumes.size() >= 2)
		TalkVolume = ParseFloat(volumes[1]);
	else if (!volumes.empty() && record.Text(Col::Value3) != "0")
		throw std::runtime_error("The music " + std::to_string(Num) + " has no volume for voices.");
}

void VN_SE::SetData(const StoryRecord& record)
{
	SoundCommand::SetData(record);
	// Only a starting sound can loop. Unlike the music's column, this one must be written in
	// capitals.
	Loop = Play && record.Text(Col::Value3) == "LOOP";
	Type = record.Member<eVNProduction>(Col::Value4);
}

// Effects and shakes ----------------------------------------------------------------------------------------------------

void VN_Effect::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	Play = ActionType == eVN_ActionType::EFF_PLAY;
	Obj_Name = record.Text(Col::Value1);
	// A stop needs the object's name alone, so the other columns are not read and no asset is
	// named.
	if (!Play)
		return;
	FilePath = record.Text(Col::Value2);
	Type = record.Member<eVNProduction>(Col::Value3);
	Position = ChangeStringToVector3(record.Text(Col::Value4));
	NameAsset(FilePath, ".prefab");
}

void VN_Shake_Char::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	Power = record.Decimal(Col::POS);
}

void VN_Shake_BG::SetData(const StoryRecord& record)
{
	VisualNovelContents::SetData(record);
	Power = record.Decimal(Col::POS);
	Target = record.Member<eVN_Shake_Target>(Col::Value1);
}

void VN_Shake_OnOff::SetData(const StoryRecord& record)
{
	CharacterCommand::SetData(record);
	On = ActionType == eVN_ActionType::CHAR_SHAKE_ON;
	Power = record.Decimal(Col::POS);
}
