// What each command asks of the stage.
#include "game/story/Commands.h"

#include "game/story/StoryStage.h"

using Stage = StoryStage;
using Done = const StoryDone&;

StoryDone CountDown(std::size_t count, StoryDone done)
{
	// The counter is shared because a std::function is copied freely, and all copies must count
	// together. With a count of 2, the first call leaves 1 and the second reaches 0 and calls
	// `done`.
	return [left = std::make_shared<std::ptrdiff_t>(count), done = std::move(done)] {
		// The counter is signed so that further calls go below zero and still pass the test. An
		// unsigned one would wrap round to a huge number.
		if (--*left <= 0)
			done();
	};
}

StoryDone ReportOnce(StoryDone done)
{
	struct Report
	{
		explicit Report(StoryDone done) : _done(std::move(done)) {}
		// Runs when the last copy of the returned function is gone, which is how a command that
		// was dropped without reporting still counts as over.
		~Report() { Send(); }
		// A copy would hold `done` a second time and report again from its own destructor.
		Report(const Report&) = delete;
		Report& operator=(const Report&) = delete;
		void Send()
		{
			// Empties the member before calling, so neither a call from inside `done` nor the
			// destructor can send it again. An empty `done` is skipped.
			if (const StoryDone waiting = std::exchange(_done, nullptr))
				waiting();
		}

	private:
		StoryDone _done;
	};
	// The function owns the report through a shared pointer, so copying it does not end the report
	// early.
	return [report = std::make_shared<Report>(std::move(done))] { report->Send(); };
}

// Words and flow --------------------------------------------------------------------------------------------------------

void VN_Talk::StartAction(Stage& stage, Done done) const { stage.SetTalkData(*this, done); }
void VN_Talk::StopAction(Stage& stage, Done done) const { stage.StopTalkUnit(done); }
void VN_SelectTalk::StartAction(Stage& stage, Done done) const { stage.StartSelectTalk(*this, done); }
void VN_SelectTalk::StopAction(Stage& stage, Done done) const { stage.StopSelectTalk(*this, done); }
// This command and VN_Delay have no stop of their own; the base reports at once.
void VN_TalkSetting::StartAction(Stage& stage, Done done) const { stage.SetTalkBoxData(*this, done); }
void VN_Set::StartAction(Stage& stage, Done done) const { stage.SetStoryStateData(*this, done); }
void VN_Set::StopAction(Stage& stage, Done done) const { stage.StopSetStoryState(*this, done); }
void VN_Delay::StartAction(Stage& stage, Done done) const { stage.SetDelay(*this, done); }

/// Each member counts once, however often it reports. The group itself counts too, so that an empty one completes.
static void AskAll(const StoryCommands& members, void (VisualNovelContents::*action)(Stage&, Done) const, Stage& stage, Done done)
{
	// Two members make a count of three. The extra one is given after the loop, so `done` cannot
	// come before every member has been asked, even if all of them finish immediately.
	const StoryDone one = CountDown(members.size() + 1, done);
	// Each member gets a ReportOnce of its own. With a shared one, the first report would use up
	// those of the others. The pointer calls the member's own override, so nested groups work as
	// well.
	for (const auto& member : members)
		(*member.*action)(stage, ReportOnce(one));
	one();
}

void VN_Group::StartAction(Stage& stage, Done done) const
{
	AskAll(GroupContentsList, &VisualNovelContents::StartAction, stage, done);
}

void VN_Group::StopAction(Stage& stage, Done done) const
{
	AskAll(GroupContentsList, &VisualNovelContents::StopAction, stage, done);
}

// Characters ------------------------------------------------------------------------------------------------------------

Task VN_Char_Load::LoadResource(Stage& stage) const { return stage.Cast().LoadStoryUnit(CharName, FilePath); }
// The cast takes over `done` for these commands and also calls it when the character is unknown.
void VN_Char_Face::StartAction(Stage& stage, Done done) const { stage.Cast().SetUnitFaceBlend(*this, done); }
void VN_Char_Fade::StartAction(Stage& stage, Done done) const { stage.Cast().SetUnitFadeData(*this, done); }
void VN_Char_Rotation::StartAction(Stage& stage, Done done) const { stage.Cast().SetUnitRotData(*this, done); }
void VN_Char_Scale::StartAction(Stage& stage, Done done) const { stage.Cast().SetUnitScaleData(*this, done); }
void VN_Char_Move::StartAction(Stage& stage, Done done) const { stage.Cast().SetCharMoveData(*this, done); }
void VN_Char_Weapon::StartAction(Stage& stage, Done done) const { stage.Cast().SetUnitWeaponData(*this, done); }
void VN_Char_Emotion::StartAction(Stage& stage, Done done) const { stage.Cast().SetCharEmotionData(*this, done); }

void VN_Char_Load::StartAction(Stage& stage, Done done) const
{
	// False means that the character was never loaded. There is nothing to wait for then, so the
	// command is over at once.
	if (stage.Cast().SetUnitLoadData(*this))
		stage.SetDelay(*this, done);
	else
		done();
}

void VN_Char_Set::StartAction(Stage& stage, Done done) const
{
	// Two reports are needed, one from the face and one from the delay, and the slower decides.
	// For an unknown character neither arrives, so `done` is called directly: a single call of the
	// counter would leave it at 1.
	const StoryDone faceAndTime = CountDown(2, done);
	if (stage.Cast().SetUnitData(*this, faceAndTime))
		stage.SetDelay(*this, faceAndTime);
	else
		done();
}

void VN_Char_State::StartAction(Stage& stage, Done done) const
{
	// Reports nothing itself; the command lasts as long as its delay.
	stage.Cast().SetUnitStateData(*this);
	stage.SetDelay(*this, done);
}

void VN_Char_YAxis::StartAction(Stage& stage, Done done) const
{
	stage.Cast().SetCharYAxisData(*this);
	stage.SetDelay(*this, done);
}

void CharacterMotion::StopAction(Stage& stage, Done done) const
{
	// An unknown name is ignored, so `done` follows in any case.
	stage.Cast().StopUnitAction(CharName);
	done();
}

void VN_Char_Face::StopAction(Stage& stage, Done done) const
{
	// Ends only the blend of the face. The character's other motions belong to other commands and
	// go on.
	stage.Cast().StopUnitFaceBlend(CharName);
	done();
}

void VN_Char_Fade::StopAction(Stage& stage, Done done) const
{
	stage.Cast().StopUnitFade(CharName);
	done();
}

// Background and light --------------------------------------------------------------------------------------------------

Task VN_BG_Load::LoadResource(Stage& stage) const
{
	// Without a file, FullPath would still yield ".png" and ask for a picture that has no name.
	if (!FilePath.empty())
		co_await stage.Background().AddBG(FullPath());
}

void VN_BG_Load::StartAction(Stage& stage, Done done) const { stage.SetBG_LoadData(*this, done); }
void VN_BG_Load::StopAction(Stage& stage, Done done) const { stage.Background().StopAction(done); }
void VN_BG_Color::StartAction(Stage& stage, Done done) const { stage.SetBG_LoadData(*this, done); }
void VN_BG_Color::StopAction(Stage& stage, Done done) const { stage.Background().StopAction(done); }
void VN_EYE_EFFECT::StartAction(Stage& stage, Done done) const { stage.Background().SetEyeEffectData(*this, done); }
void VN_EYE_EFFECT::StopAction(Stage& stage, Done done) const { stage.Background().StopBlink(*this, done); }
void VN_LightRot::StartAction(Stage& stage, Done done) const { stage.Cast().StartLightRot(*this, done); }
void VN_LightRot::StopAction(Stage& stage, Done done) const { stage.Cast().StopLightRot(*this, done); }

// Sounds ----------------------------------------------------------------------------------------------------------------

/// One that nobody waits for leaves the stage's delay alone: it would complete the command beside it in a group.
static void AwaitSound(const SoundCommand& command, bool isHeard, Stage& stage, Done done)
{
	if (isHeard && !command.IsDetached())
		stage.SetDelay(command, done);
	else
		done();
}

// The music is set while the arguments are evaluated, and the result tells whether to wait. There
// is no stop for it, so skipping this command leaves the music as the start has set it.
void VN_BGM::StartAction(Stage& stage, Done done) const { AwaitSound(*this, stage.Sound().SetBGMData(*this), stage, done); }

void VN_SE::StartAction(Stage& stage, Done done) const
{
	// In speed mode the first half is false, so the sound is not even started and the command is
	// over immediately.
	AwaitSound(*this, !stage.SpeedMode() && stage.Sound().SetSEData(*this), stage, done);
}

void VN_SE::StopAction(Stage& stage, Done done) const
{
	stage.Sound().StopSE(*this);
	done();
}

// Effects and shakes ----------------------------------------------------------------------------------------------------

Task VN_Effect::LoadResource(Stage& stage) const { return stage.LoadEffect(Obj_Name, FilePath); }
void VN_Effect::StartAction(Stage& stage, Done done) const { stage.SetEffectData(*this, done); }
void VN_Shake_Char::StartAction(Stage& stage, Done done) const { stage.Cast().StartShake_Char(*this, done); }
void VN_Shake_OnOff::StartAction(Stage& stage, Done done) const { stage.Cast().StartShake_OnOff(*this, done); }
void VN_Shake_BG::StartAction(Stage& stage, Done done) const { stage.StartShake_BG(*this, done); }

void VN_Shake_BG::StopAction(Stage& stage, Done done) const
{
	stage.StopTalkUnit(done);
	// A shake that the story did not wait for may run beside later commands, so stopping it leaves
	// the characters' motions alone.
	if (!IsDetached())
		stage.Cast().StopAllUnitAction();
}
