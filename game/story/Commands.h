/// The commands of a story script, one class for each kind of record. A command only holds its columns: starting and
/// stopping it asks the StoryStage, which calls `done` when the work is over. `done` is a flag: it may be called twice.
#pragma once

#include "engine/core/Math.h"
#include "engine/task/Task.h"
#include "schema/AnimationEnums.h"
#include "schema/AppEnums.h"
#include "schema/StoryEnums.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class StoryRecord;
class StoryStage;

using StoryDone = std::function<void()>;
/// Calls `done` with the last of `count` calls, and with every later one.
StoryDone CountDown(std::size_t count, StoryDone done);
/// Calls `done` once: when it is called itself, or when everybody who could do so has let go of it. So no story waits for a
/// command that another has cut short.
StoryDone ReportOnce(StoryDone done);

/// A glossary entry in one language.
struct TermParam
{
	int Group = 0;
	std::string Title;
	std::string Desc;
};

class VisualNovelContents
{
public:
	virtual ~VisualNovelContents() = default;

	/// Throws when a column is missing or an integer is malformed.
	virtual void SetData(const StoryRecord& record);
	/// Before the story starts. Members of a group are not asked.
	virtual Task LoadResource(StoryStage& /*stage*/) const { co_return; }
	virtual void StartAction(StoryStage& /*stage*/, const StoryDone& done) const { done(); }
	/// Jumps to the end state. Every command is stopped once, also one that has finished.
	virtual void StopAction(StoryStage& /*stage*/, const StoryDone& done) const { done(); }
	/// Adds the addresses that it names and the list lacks.
	void GetAdressablePath(std::vector<std::string>& paths) const;

	/// The story goes on without waiting for its time.
	bool IsDetached() const { return Next == static_cast<int>(eSkip::NONE); }

	int Num = 0;
	eVN_ActionType ActionType = eVN_ActionType::SHOW;
	std::string Voice;
	float Time = 0;
	int Next = 0; // an eSkip; other numbers act as TIME
	std::vector<TermParam> TermIdx;
	std::vector<TermParam> TremLog; // offered in the backlog only

protected:
	void NameAsset(const std::string& path, const char* ending = "");

private:
	std::vector<std::string> _addresses;
};

using StoryCommands = std::vector<std::unique_ptr<VisualNovelContents>>;

// Words and flow --------------------------------------------------------------------------------------------------------

struct VN_Talk : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	std::string Name;
	std::string Desc;
	std::string FilePath; // the backlog's portrait
};

struct VN_SelectTalk : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	int SelectCount = 0;
	std::vector<int> SelectID; // each option's label, a talk record; its branch follows it
	std::vector<int> EndID;    // each branch's last record
	int LastID = 0;            // where all branches go on
};

/// Its members run side by side.
struct VN_Group : VisualNovelContents
{
	void SetData(const StoryRecord& /*record*/) override {} // its record has no columns of its own
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	void AddContents(std::unique_ptr<VisualNovelContents> command);
	StoryCommands GroupContentsList;
};

struct VN_TalkSetting : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	bool Talkbox = false;
};

struct VN_Set : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	bool Start = false;
};

struct VN_Delay : VisualNovelContents
{
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
};

// Characters ------------------------------------------------------------------------------------------------------------

/// Acts on the character that Value1 names.
struct CharacterCommand : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	std::string CharName;
};

/// One that takes time, and whose stop finishes the character's move, turn, scale, shake and fade.
struct CharacterMotion : CharacterCommand
{
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
};

struct VN_Char_Load : CharacterCommand
{
	void SetData(const StoryRecord& record) override;
	Task LoadResource(StoryStage& stage) const override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	std::string FilePath;
	Vec2 TargetPos{ 0 };
};

struct VN_Char_Face : CharacterCommand
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	std::string BlendString;
};

struct VN_Char_Set : CharacterMotion
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	float XAxis = 0;
	eAnimation BodyAni = eAnimation::None;
	eAnimation BodyAniEnd = eAnimation::None;
	std::string BlendString;
	eVN_Char_Set_Type MoveType = eVN_Char_Set_Type::NONE;
};

struct VN_Char_Fade : CharacterCommand
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	float XAxis = 0;
	eVNProduction FadeType = eVNProduction::NONE;
};

struct VN_Char_State : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	std::vector<std::string> Talk;
	std::vector<std::string> Listen;
	std::vector<std::string> Stand;
	bool Fixed = false; // nobody steps in front
};

struct VN_Char_Rotation : CharacterMotion
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	float Rotation = 0;
};

struct VN_Char_Scale : CharacterMotion
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	float Scale = 0;
};

struct VN_Char_Move : CharacterMotion
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	float XAxis = 0;
};

struct VN_Char_Weapon : CharacterCommand
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	std::vector<std::string> WeaponPathList;
	std::vector<std::string> BoneList; // empty: the weapons' own
	bool Show = false;
};

struct VN_Set_Weapon : VN_Char_Weapon
{
	void SetData(const StoryRecord& record) override;
};

struct VN_Char_YAxis : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	float YAxis = 0;
};

struct VN_Char_Emotion : CharacterCommand
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	std::string EmotionName;
	bool EmotionActive = false;
};

// Background, light and camera ------------------------------------------------------------------------------------------

enum class eBG_Load
{
	ADD,
	CHANGE,
	FADE_IN,
	FADE_OUT,
	ROTATE,
	MOVE,
	COLOR,
};
ENUM_NAMES(eBG_Load, ADD, CHANGE, FADE_IN, FADE_OUT, ROTATE, MOVE, COLOR)

enum class eEyeEffect
{
	OPEN,
	CLOSE,
	ONCE,
};
ENUM_NAMES(eEyeEffect, OPEN, CLOSE, ONCE)

inline constexpr const char* kEyeMaskAddress = "UI/UITexture/Mask/EyeblinkEffect.png";

struct VN_BG_Load : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	Task LoadResource(StoryStage& stage) const override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	/// With the name of a sprite inside the picture, which stands in the voice column.
	std::string FullPath() const;
	eBG_Load LoadType = eBG_Load::ADD;
	std::string FilePath;
	eVNProduction ChageType = eVNProduction::NONE;
	Color FlashColor;
	Color BGColor; // of a wipe or slide
};

struct VN_BG_Color : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	Color FillColor;
	eVNProduction Type = eVNProduction::NONE;
};

struct VN_EYE_EFFECT : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	eEyeEffect EffectType = eEyeEffect::OPEN;
};

struct VN_LightRot : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	Vec3 TargetRot{ 0 };
};

/// Scripts may carry it; the stage is flat, so it changes nothing.
struct VN_Camera : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	bool Move = false;
	Vec3 StartPosition{ 0 }, StartRotation{ 0 }, EndPosition{ 0 }, EndRotation{ 0 };
	float StartFov = 0, EndFov = 0;
};

/// Likewise without effect.
struct VN_PostColor : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	int Count = 0;
	Color Tint;
};

// Sounds ----------------------------------------------------------------------------------------------------------------

struct SoundCommand : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	bool Play = false;
	float Volume = 0;
	eVNProduction Type = eVNProduction::NONE;
	std::string SoundPath;
	bool Loop = false;
};

struct VN_BGM : SoundCommand
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	float TalkVolume = 0;
};

struct VN_SE : SoundCommand
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
};

// Effects and shakes ----------------------------------------------------------------------------------------------------

struct VN_Effect : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	Task LoadResource(StoryStage& stage) const override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	bool Play = false;
	std::string Obj_Name;
	std::string FilePath;
	eVNProduction Type = eVNProduction::NONE;
	Vec3 Position{ 0 };
};

struct VN_Shake_Char : CharacterMotion
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	float Power = 0;
};

struct VN_Shake_BG : VisualNovelContents
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	void StopAction(StoryStage& stage, const StoryDone& done) const override;
	float Power = 0;
	eVN_Shake_Target Target = eVN_Shake_Target::NONE;
};

struct VN_Shake_OnOff : CharacterCommand
{
	void SetData(const StoryRecord& record) override;
	void StartAction(StoryStage& stage, const StoryDone& done) const override;
	bool On = false;
	float Power = 0;
};
