/// What a story's commands act on: cast, background, talk box, effects and sound. The screen that derives from it runs the
/// script and answers for its flow.
///
/// The stage brings its own camera, light and ambient colour, and switches the scene's cameras off while it is shown. So a
/// story plays over the lobby or a battle as well as in a scene of its own.
#pragma once

#include "engine/render/Renderer.h"
#include "game/screens/FComponent.h"
#include "game/story/StoryCast.h"
#include "game/story/StorySound.h"
#include "game/story/StoryUnits.h"

#include <optional>

class VisualNovelInfo;

class StoryStage : public FComponent
{
	FIELDS(StoryStage, kWorld, kCamera, kCast, kBGUnitRoot, kTalkUnit, kEffectRoot, ambient)

public:
	StoryCast& Cast() const { return *kCast; }
	UIStoryBGUnit& Background() const { return *kBGUnitRoot; }
	StorySound& Sound() { return _sound; }

	/// Completes after the command's time, or at once if it is detached. A new delay completes the pending one.
	void SetDelay(const VisualNovelContents& command, const StoryDone& done);
	void SetTalkBoxData(const VN_TalkSetting& command, const StoryDone& done);
	/// Before SHOW these change nothing.
	void SetBG_LoadData(const VN_BG_Load& command, const StoryDone& done);
	void SetBG_LoadData(const VN_BG_Color& command, const StoryDone& done);
	Task LoadEffect(std::string name, std::string path);
	void SetEffectData(const VN_Effect& command, const StoryDone& done);
	void StartShake_BG(const VN_Shake_BG& command, const StoryDone& done);

	virtual bool SpeedMode() const = 0;
	virtual void SetTalkData(const VN_Talk& talk, const StoryDone& done) = 0;
	virtual void StopTalkUnit(const StoryDone& done) = 0;
	virtual void StartSelectTalk(const VN_SelectTalk& choice, const StoryDone& done) = 0;
	virtual void StopSelectTalk(const VN_SelectTalk& choice, const StoryDone& done) = 0;
	virtual void SetStoryStateData(const VN_Set& set, const StoryDone& done) = 0;
	virtual void StopSetStoryState(const VN_Set& set, const StoryDone& done) = 0;

protected:
	/// Creates all that the script will show, so that no frame has to load.
	Task LoadStage(const VisualNovelInfo& script);
	/// Takes over the time scale and the sounds.
	void BeginStage();
	/// Gives them back, and leaves no figure, effect or routine. Does nothing the second time.
	void EndStage(bool resumesMusic);
	/// Stops the story's time and sounds while a popup covers it.
	void SetOtherPopupActive(bool isCovered);

	void OnActivated() override;
	void OnDeactivated() override;
	void OnLateFrame() override;

	UIStoryTalkUnit* kTalkUnit = nullptr;
	bool _isStoryPlaying = false;
	bool _isDisplayOther = false;

private:
	void ClearStage();
	void ScreenSizeChanged();
	Task Delay(float seconds);
	Task AwaitTalkBox(StoryDone done);

	Object* kWorld = nullptr; // in metres, although it hangs below the screen
	Camera* kCamera = nullptr;
	StoryCast* kCast = nullptr;
	UIStoryBGUnit* kBGUnitRoot = nullptr;
	Object* kEffectRoot = nullptr;
	Color ambient;

	StorySound _sound;
	std::map<std::string, Ref<Object>> _effectDic;
	StoryDone _delayCallback;
	TaskSlot _delayTimeToken;
	std::optional<float> _sceneTimeScale; // set between BeginStage and EndStage
	std::vector<Ref<Camera>> _sceneCameras;
	Sky _sceneSky;
	float _aspect = 0;
};
