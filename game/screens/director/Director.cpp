/*
 * Runs a timeline cut-scene from start to end. Init adapts the cameras and binds the sound once;
 * Play starts the timeline and a task, EndDirector, that watches the time, repeats the loop
 * section and calls End. Taps, StopDirector and ForceQuit lead to the same End, which lets only
 * the first call through until the next Play. The lenses of the virtual cameras are widened for
 * each play and put back by End, so they do not grow from one play to the next.
 */
#include "game/screens/director/Director.h"

#include "engine/core/Text.h"
#include "engine/device/Input.h"
#include "engine/widget/Panel.h"
#include "game/core/AppMgr.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/FManager.h"
#include "game/services/SoundManager.h"

static constexpr float kFramesPerSecond = 60;

// Registered during static initialization, so the lock holds without any director having been
// made.
[[maybe_unused]] static const bool kLocksBackKey = (FManager::BackKeyLocks().push_back([] { return Director::IsPlaying; }), true);

void BindAudioTracks(TimelinePlayer& player)
{
	using enum eAudioMixerType;
	static constexpr std::pair<eAudioMixerType, eSndType> kSources[] = { { Master_SE_Battle_Character, eSndType::SE },
		{ Master_SE_UI, eSndType::SE }, { Master_SE_Battle_Ambience, eSndType::SE }, { Master_SE_Battle_Common, eSndType::SE },
		{ Master_Voice, eSndType::Voice }, { Master_BGM_Battle, eSndType::BGM } };
	for (const TimelinePlayer::Output& output : player.Outputs())
		for (const auto& [mixer, type] : kSources)
			if (output.kind == "audio" && EqualsIgnoreCase(output.track, EnumName(mixer)))
				if (AudioSource* source = SoundManager::Instance().GetAudioSource(type, type == eSndType::Voice ? NONE : mixer))
					player.Bind(output.track, *source);
}

float ScreenFieldOfViewRatio()
{
	const AppMgr* app = AppMgr::Find();
	return app != nullptr ? std::max(app->FieldOfViewRatio, 1.0f) : 1;
}

static void RunOnce(std::function<void()>& callback)
{
	// Emptied before the call, so a callback that sets a new one or comes back here neither loses
	// it nor runs twice.
	if (const std::function<void()> taken = std::exchange(callback, nullptr))
		taken();
}

void Director::OnLoaded()
{
	for (sVirtualCameraInfo& info : m_listVirtualCamInfo)
		if (info.vCam)
		{
			// Taken before any Play widens the lens; End goes back to these values.
			info.originalVitualCameraLocalPos = info.vCam->Owner().LocalPosition();
			info.originalVitualCameraLocalRot = info.vCam->Owner().LocalRotation();
			info.originalFieldOfView = info.vCam->fieldOfView;
		}
}

Task Director::Init()
{
	if (_isInit)
		co_return;
	if (Camera* uiCamera = Camera::FindForLayer(GetWorld(), static_cast<int>(eLayer::UI)))
	{
		const CommonUIManager* overlays = CommonUIManager::Find();
		for (Camera* camera : Owner().FindAllInTree<Camera>(true))
		{
			// Multiplied in place and not restored by End, which is why _isInit must keep this to
			// one pass: at a ratio of 1.2, 60 becomes 72, and a second pass would make it 86.4.
			camera->fieldOfView *= ScreenFieldOfViewRatio();
			// One that is no overlay draws by itself, after all scenery: stacked, it would draw twice.
			for (Camera* above : { uiCamera, overlays != nullptr ? overlays->GetCommonOverlayCamera() : nullptr })
				if (above != nullptr && above->isOverlay && !camera->isOverlay)
					camera->AddToStack(*above);
		}
	}
	if (Player() != nullptr)
		BindAudioTracks(*Player());
	_isInit = true;
}

void Director::Play()
{
	TimelinePlayer* player = Player();
	if (player != nullptr && player->IsPlaying() && !_isEnd)
		return;
	Owner().SetActive(true);
	if (player != nullptr)
	{
		player->speed = 1;
		player->Play();
		// Timelines that loop or hold their last frame do not lock the back key.
		IsPlaying |= player->wrap == eTimelineWrap::None;
	}
	// PrevFOV takes the widened value, so OnLateFrame can tell its own work from the timeline's.
	// At a ratio of 1.25, a lens of 40 becomes 50 in both.
	for (sVirtualCameraInfo& info : m_listVirtualCamInfo)
		if (info.vCam)
			info.PrevFOV = info.vCam->fieldOfView *= ScreenFieldOfViewRatio();
	_isPause = _isEnd = false;
	_loopSection = loopEndTime > 0;

	const eSceneType scene = Application::Instance().SceneType;
	if (PauseGameBGM && scene != eSceneType::Title && scene != eSceneType::Lobby)
		SoundManager::Instance().PauseBgm();
	if (ChangeAllLayerToDirector)
		ChangeLayer(Owner(), eLayer::Director);
	RunOnce(_onStart);
	// Frame 90 is 1.5 seconds. The start callback has already run by then.
	if (StartFrame > 0)
		SetTime(StartFrame / kFramesPerSecond);
	_directorCr.Start(EndDirector());
}

Task Director::EndDirector()
{
	while (!_isEnd)
	{
		co_await FixedStep();
		if (_loopSection && GetTime() >= loopEndTime)
		{
			RunOnce(_onEndLoopOnce);
			// Asked again because the callback may have called EndLoop. The jump goes straight to
			// the player, since SetTime refuses to go back.
			if (_loopSection)
				Player()->SetTime(loopStartTime);
		}
		// A player that plays once stops and rewinds at its end. Without a timeline nothing ever starts: that ends, too.
		else if (GetTime() >= GetDuration() || (GetTime() <= 0 && !Player()->IsPlaying() && !_isPause))
			End();
	}
}

void Director::OnFrame()
{
	if (_isEnd || !GetWorld().Get<Input>().PointerWentDown())
		return;
	// A tap before the section begins leaves the loop in place.
	if (GetTime() >= loopStartTime)
		EndLoop();
	if (forceQuit)
		ForceQuit();
}

void Director::OnLateFrame()
{
	if (_isEnd || Player() == nullptr || !Player()->IsPlaying())
		return;
	// A value the timeline has not touched still equals PrevFOV and is left alone, or it would
	// widen with every frame. If the timeline writes 30 at a ratio of 1.25, it becomes 37.5 once.
	for (sVirtualCameraInfo& info : m_listVirtualCamInfo)
		if (info.vCam && info.vCam->fieldOfView != info.PrevFOV) // the timeline has animated the lens
			info.PrevFOV = info.vCam->fieldOfView *= ScreenFieldOfViewRatio();
}

void Director::End()
{
	if (std::exchange(_isEnd, true))
		return;
	IsPlaying = false;
	for (const sVirtualCameraInfo& info : m_listVirtualCamInfo)
		if (info.vCam)
		{
			info.vCam->Owner().SetLocalPosition(info.originalVitualCameraLocalPos);
			info.vCam->Owner().SetLocalRotation(info.originalVitualCameraLocalRot);
			info.vCam->fieldOfView = info.originalFieldOfView;
		}
	if (Player() == nullptr || Player()->wrap == eTimelineWrap::None)
		Hide();
	SoundManager::Instance().StopSnd(eSndType::Voice, eAudioMixerType::NONE);
	SoundManager::Instance().StopSnd(eSndType::SE, eAudioMixerType::NONE);
	// Last, so the callback finds the cameras restored, the back key free and the sounds stopped.
	RunOnce(_onEnd);
}

void Director::StopDirector()
{
	// The watcher goes first, so it cannot act on a play that is being ended.
	_directorCr.Cancel();
	End();
}

void Director::ForceQuit()
{
	if (Player() != nullptr)
		Player()->Stop();
	StopDirector();
}

void Director::SetTime(float seconds) const
{
	if (Player() != nullptr && GetTime() <= seconds)
		Player()->SetTime(seconds);
}

void Director::SetLoop(float start, float end)
{
	loopStartTime = start;
	loopEndTime = end;
	_loopSection = true;
}

void Director::EndLoop()
{
	// Clearing the flag stops the jumps back, and the play goes on from the end of the section.
	// Without a loop nothing moves.
	if (std::exchange(_loopSection, false))
		SetTime(loopEndTime);
}

void Director::ActiveCanvas(bool show) const
{
	if (const Panel* canvas = Owner().FindInTree<Panel>(true))
		canvas->Owner().SetActive(show);
}

void Director::SetPaused(bool paused)
{
	if (Player() == nullptr)
		return;
	ActiveCanvas(!paused);
	// Tells EndDirector that a play held at time zero has not finished.
	_isPause = paused;
	Player()->speed = paused ? 0 : 1;
}
