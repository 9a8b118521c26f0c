/*
 * Prepares, runs and takes down the things that a story's commands act on. LoadStage empties the
 * stage and fills it from the script, BeginStage takes over time scale and sounds, and EndStage
 * gives them back. The stored time scale doubles as the mark that a story is under way. Commands
 * bring a callback, which is called at once, after a delay, or by the unit that does the work.
 * Cameras and sky follow the screen's activation instead, so they are swapped even if no story
 * begins.
 */
#include "game/story/StoryStage.h"

#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/widget/UIKit.h"
#include "game/base/Application.h"
#include "game/characters/Spawn.h"
#include "game/characters/model/StoryUnit.h"
#include "game/services/ResourceMgr.h"
#include "game/story/VisualNovelInfo.h"

// Life ------------------------------------------------------------------------------------------------------------------

Task StoryStage::LoadStage(const VisualNovelInfo& script)
{
	// Must precede the loading, since it also drops the background's pictures and the effects.
	ClearStage();
	Background().InitBGUnit([this] { kCast->ClearAllUnit(); });
	for (const auto& command : script.Data)
		co_await command->LoadResource(*this);
	for (const std::string& address : script.GetAllAdressablePath())
		if (address.ends_with(".ogg"))
			co_await ResourceMgr::Instance().LoadAssetAsync<AudioClip>(address, Application::Instance().ResType());
		else if (address.find("/Weapon/") != std::string::npos && address.ends_with(".prefab"))
			co_await PreloadFigure(address);
	// The depth depends on the characters, so it is asked for only after they have been loaded.
	Background().SetZAxis(kCast->BackDepth());
}

void StoryStage::ClearStage()
{
	// The pending callback is dropped and not called, or the script would go on while its stage is
	// cleared.
	_delayTimeToken.Cancel();
	_delayCallback = nullptr;
	kCast->Clear();
	Background().ReceiveSkip();
	kTalkUnit->InitData();
	for (const auto& [name, effect] : std::exchange(_effectDic, {}))
		if (effect)
			effect->Destroy();
}

void StoryStage::BeginStage()
{
	_isStoryPlaying = false;
	// Stored before SetOtherPopupActive, which does nothing without it and sets the time scale to
	// 1.
	_sceneTimeScale = GetWorld().TimeScale();
	_sound.Begin();
	SetOtherPopupActive(false);
}

void StoryStage::EndStage(bool resumesMusic)
{
	if (!_sceneTimeScale)
		return;
	// Emptied in the same step, so a second call returns early and a popup that closes later
	// leaves the scene's time alone.
	GetWorld().SetTimeScale(*std::exchange(_sceneTimeScale, std::nullopt));
	_isStoryPlaying = false;
	_sound.ResetSound(resumesMusic);
	if (!Owner().IsDestroyed() && !GetWorld().IsChangingScene())
		ClearStage();
}

void StoryStage::SetOtherPopupActive(bool isCovered)
{
	if (!_sceneTimeScale) // a popup has outlasted the story
		return;
	// Uncovering gives 1, not the scene's own scale; that returns with EndStage.
	GetWorld().SetTimeScale(isCovered ? 0 : 1);
	_isDisplayOther = isCovered;
	Background().SetDisplayOther(isCovered);
	kTalkUnit->SetDisplayOther(isCovered);
	kCast->SetDisplayOther(isCovered);
	_sound.SetPaused(isCovered);
}

void StoryStage::OnActivated()
{
	// Only cameras that are active, draw straight to the screen and come before the story's own
	// are switched off. Just these are remembered, so OnDeactivated wakes none that was off
	// already.
	for (Camera* camera : GetWorld().FindAll<Camera>())
		if (camera != kCamera && camera->IsActive() && camera->order < kCamera->order && !camera->Target() && !camera->isOverlay)
		{
			camera->SetEnabled(false);
			_sceneCameras.emplace_back(camera);
		}
	Renderer& renderer = GetWorld().Get<Renderer>();
	_sceneSky = std::exchange(renderer.sky, {});
	renderer.sky.ambient = ambient;
	ScreenSizeChanged();
}

void StoryStage::OnDeactivated()
{
	EndStage(!Owner().IsDestroyed() && !GetWorld().IsChangingScene());
	for (const Ref<Camera>& camera : std::exchange(_sceneCameras, {}))
		if (camera)
			camera->SetEnabled(true);
	GetWorld().Get<Renderer>().sky = _sceneSky;
}

void StoryStage::OnLateFrame()
{
	if (kCamera->Aspect() != _aspect || std::abs(kWorld->Scale().x - 1) > 0.001f)
		ScreenSizeChanged();
}

void StoryStage::ScreenSizeChanged()
{
	_aspect = kCamera->Aspect();
	// Cancels the scale of the screen above it: at an owner scale of 0.01 the local scale is 100,
	// and the world is back at 1.
	kWorld->SetLocalScale(Vec3(1 / Owner().Scale().x));
	Background().OnScreenSizeChangeCallback();
	kCast->OnScreenSizeChangeCallback();
}

// Commands --------------------------------------------------------------------------------------------------------------

void StoryStage::SetDelay(const VisualNovelContents& command, const StoryDone& done)
{
	_delayTimeToken.Cancel();
	// The new callback is stored before the old one is called, because that call may lead to
	// further commands.
	if (const StoryDone pending = std::exchange(_delayCallback, done))
		pending();
	_delayTimeToken.Start(Delay(command.IsDetached() ? 0 : command.Time));
}

Task StoryStage::Delay(float seconds)
{
	if (seconds > 0)
		co_await Seconds(seconds);
	std::exchange(_delayCallback, nullptr)();
}

void StoryStage::SetTalkBoxData(const VN_TalkSetting& command, const StoryDone& done)
{
	kTalkUnit->SettingTalkBox(command.Talkbox);
	StartRoutine(AwaitTalkBox(done));
}

// Takes the callback by value, since the routine outlives the command's call.
Task StoryStage::AwaitTalkBox(StoryDone done)
{
	while (kTalkUnit->IsPlayAnim())
		co_await NextFrame();
	done();
}

void StoryStage::SetBG_LoadData(const VN_BG_Load& command, const StoryDone& done)
{
	if (_isStoryPlaying)
	{
		// ADD merely provides a picture for later, so ambience and talk box stay as they are.
		if (command.LoadType != eBG_Load::ADD)
			_sound.EnterPlace(command.FilePath);
		Background().SetChangeBGData(command, done);
	}
	else
		done();
	if (command.LoadType != eBG_Load::ADD)
		kTalkUnit->SettingTalkBox(false);
}

void StoryStage::SetBG_LoadData(const VN_BG_Color& command, const StoryDone& done)
{
	if (_isStoryPlaying)
		Background().SetChangeBGData(command, done);
	else
		done();
	kTalkUnit->SettingTalkBox(false);
}

Task StoryStage::LoadEffect(std::string name, std::string path)
{
	if (path.empty() || _effectDic.contains(name))
		co_return;
	const std::string address = path + ".prefab";
	Object* effect = co_await ResourceMgr::Instance().CreateAssetAsync(address, eResourceLoadType::VN, kEffectRoot);
	if (effect == nullptr)
	{
		Log::Error("There is no effect '" + address + "'.");
		co_return;
	}
	effect->SetActive(false);
	effect->SetName(name);
	ChangeLayer(*effect, kEffectRoot->Layer());
	_effectDic[name] = effect;
}

void StoryStage::SetEffectData(const VN_Effect& command, const StoryDone& done)
{
	const auto found = _effectDic.find(command.Obj_Name);
	if (found == _effectDic.end() || !found->second)
		return done();
	Object& effect = *found->second;
	effect.SetActive(false); // so that it starts anew
	if (command.Play)
	{
		// SCREEN_UP replaces the height alone: on a screen 1080 units high, y becomes 360.
		Vec3 place = command.Position;
		if (command.Type == eVNProduction::SCREEN_UP)
			place.y = GetWorld().Get<UIKit>().ScreenSize().y / 3;
		effect.SetLocalPosition(place);
		effect.SetActive(true);
	}
	SetDelay(command, done);
}

void StoryStage::StartShake_BG(const VN_Shake_BG& command, const StoryDone& done)
{
	switch (command.Target)
	{
	case eVN_Shake_Target::NONE:
		return done();
	case eVN_Shake_Target::BG:
		return Background().SetShake(command, done);
	case eVN_Shake_Target::TALK:
		return kTalkUnit->SetShake(command, done);
	case eVN_Shake_Target::ALL:
		break;
	}
	// All parts share one countdown: with three characters shown, five reports must arrive before
	// the command is done.
	const std::vector<StoryUnit*> units = kCast->ShownUnits();
	const StoryDone one = CountDown(units.size() + 2, done);
	for (StoryUnit* unit : units)
		unit->PlayShake(command.Time, false, command.Power, one);
	Background().SetShake(command, one);
	kTalkUnit->SetShake(command, one);
}
