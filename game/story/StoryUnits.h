/// The flat parts of a story's stage: the background with its transitions, and the talk box.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Class.h"
#include "engine/scene/Object.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/story/Commands.h"

#include <map>
#include <optional>

/// Calls `apply` each frame with the share of the game time that has passed: 0 at once, and 1 last.
Task Animate(float seconds, std::function<void(float share)> apply);

/// Runs one routine at a time. One that is superseded or stopped still reports its completion.
class VisualNovelUIBase : public Component
{
public:
	virtual void StopAction(const StoryDone& done);
	/// While a popup covers the story, shakes stand still.
	virtual void SetDisplayOther(bool isCovered) { _isDisPlayOther = isCovered; }
	/// Ends the routine and a shake that the story waits for, and reports them.
	void StopToken();
	/// Puts the shaken object back.
	void FinishShake();

protected:
	void Run(Task routine, StoryDone done);
	/// A detached shake lets the routine run on, and outlasts stops.
	void StartShake(Object& target, const VN_Shake_BG& command, float strength, StoryDone done);
	bool IsRunning() const { return _routine.IsRunning(); }
	void OnDeactivated() override;

private:
	Task RunAndReport(Task routine);
	Task Shake(float seconds, float strength);

	TaskSlot _routine;
	StoryDone _callback;
	TaskSlot _shake;
	StoryDone _shakeCallback;
	Ref<Object> _shakeTarget;
	Vec3 _originPos{ 0 };
	bool _isShakeDetached = false;
	bool _isDisPlayOther = false;
	Random _random = Random::FromDevice();
};

/// The picture behind the characters, in the world. Behind it the camera clears to black.
class VisualNovelBGUnit : public VisualNovelUIBase
{
	FIELDS(VisualNovelBGUnit, kMainSpriteRenderer, kSubSpriteRenderer, camera)

public:
	/// Shows it at once; null leaves black.
	void FinishLoadBG(const TexturePtr& picture, const Color& tint = {});
	void SetColor(const Color& color);
	/// With CROSS the old picture fades out above the new one.
	Task ChangeBG(const VN_BG_Load& command, TexturePtr picture);
	Task FadeBG(const VN_BG_Load& command, TexturePtr picture);
	void SetShake(const VN_Shake_BG& command, StoryDone done);
	void SetZAxis(float z);
	void OnScreenSizeChange();

private:
	/// Scales it to cover the view.
	void SetSize(SpriteRenderer& sprite) const;

	SpriteRenderer* kMainSpriteRenderer = nullptr;
	SpriteRenderer* kSubSpriteRenderer = nullptr;
	Camera* camera = nullptr;
};

/// A full-screen layer over the characters, for wipes, slides, flashes and fills.
class VisualNovelEffectUnit : public VisualNovelUIBase
{
	FIELDS(VisualNovelEffectUnit, kTexture)

public:
	void ResetUnit();
	Task Wipe(const VN_BG_Load& command, bool uncovers);
	/// Ends halfway, when all is covered; the layer slides on by itself.
	Task Slide(const VN_BG_Load& command);
	bool IsSlidingOut() const { return IsRunning(); }
	Task FadeColor(Color color, float fromAlpha, float toAlpha, float seconds);
	void SetShake(const VN_Shake_BG& command, StoryDone done);

private:
	void Show(const Color& color);
	Task SlideOut(Vec3 end, float seconds);

	ImageWidget* kTexture = nullptr;
};

class UIStoryBGUnit : public VisualNovelUIBase
{
	FIELDS(UIStoryBGUnit, kBGUnit, kEffectUnit, kEyeEffectUITexture)

public:
	/// For a new story. `clearAction` hides the characters while a transition covers them.
	void InitBGUnit(std::function<void()> clearAction);
	/// Leaves black, with nothing running or cached.
	void ReceiveSkip();
	Task AddBG(std::string path);

	void SetChangeBGData(const VN_BG_Load& command, const StoryDone& done);
	void SetChangeBGData(const VN_BG_Color& command, const StoryDone& done);
	void StopAction(const StoryDone& done) override;
	void SetEyeEffectData(const VN_EYE_EFFECT& command, const StoryDone& done);
	void StopBlink(const VN_EYE_EFFECT& command, const StoryDone& done);
	/// Closed eyes stay closed until another command begins, or the stage would flash up behind them.
	void OpenEyes();
	void SetShake(const VN_Shake_BG& command, const StoryDone& done);

	void SetDisplayOther(bool isCovered) override;
	void SetZAxis(float z) { kBGUnit->SetZAxis(z); }
	void OnScreenSizeChangeCallback() { kBGUnit->OnScreenSizeChange(); }

private:
	void ResetData();
	/// Shows the end state of the command that was started last.
	void FinishCommand();
	TexturePtr PictureOf(const VN_BG_Load& command) const;
	Task Transition(const VN_BG_Load& command);
	Task Swap(const VN_BG_Load& command);
	Task Blink(eEyeEffect kind, float seconds);
	Task BlinkBG(bool opens, float seconds);
	void DrawEyes(float opening);

	VisualNovelBGUnit* kBGUnit = nullptr;
	VisualNovelEffectUnit* kEffectUnit = nullptr;
	Picture* kEyeEffectUITexture = nullptr;
	bool _areEyesClosed = false;
	std::map<std::string, TexturePtr> _bgSpriteDic;
	const VN_BG_Load* _loadData = nullptr;
	const VN_BG_Color* _colorData = nullptr;
	std::function<void()> _unitClearAction;
	std::shared_ptr<Material> _eyeEffectMat;
	RenderTargetPtr _renderTexture;
	TaskSlot _swap; // a cross-fade goes on while the wipe uncovers it
};

class UIStoryTalkUnit : public VisualNovelUIBase
{
	FIELDS(UIStoryTalkUnit, kTalkLabel, kNameLabel, kNamePlate, kHelpBtn, kTalkBoxAnimation, kAutoSkipButton, kTouchSkipButton,
		kBottomRoot)

public:
	/// Closed and empty.
	void InitData();
	void ResetTalkData();
	/// Opens the box and types the line; `done` comes when all of it shows.
	void SetData(const VN_Talk& talk, const StoryDone& done);
	/// Without typing, as long as the player has to answer it.
	void ShowWhole(const VN_Talk& talk);
	/// Puts the name below who speaks, so many metres to the right of the middle, or to the left for a voice from elsewhere.
	void PlaceName(std::optional<float> speaker);
	void StopAction(const StoryDone& done) override;
	void SettingTalkBox(bool isOpen);
	bool IsPlayAnim() const;
	void SettingSkipButton(bool isAuto);
	void SetActiveSkipButton(bool isShown) { kBottomRoot->SetActive(isShown); }
	void SetShake(const VN_Shake_BG& command, const StoryDone& done);

private:
	Task WriteTalkDescription();
	void ShowName();
	void FinishTalk();
	/// A line that is still being typed doesn't ask for a tap yet.
	void ShowSign(bool isWhole);

	Label* kTalkLabel = nullptr;
	Label* kNameLabel = nullptr;
	Object* kNamePlate = nullptr;
	Object* kHelpBtn = nullptr;
	ClipPlayer* kTalkBoxAnimation = nullptr;
	Object* kAutoSkipButton = nullptr;
	Object* kTouchSkipButton = nullptr;
	Object* kBottomRoot = nullptr;
	const VN_Talk* _talk = nullptr; // while the box is about it
	bool _activeUnit = false, _isAuto = false, _isWhole = false;
};

/// A flat character of a body picture and a face picture, for figures that have no model.
class StroyCharUnit : public Component
{
	FIELDS(StroyCharUnit, kBodyTex, kFaceTex, BodyList, FaceList)

public:
	void Init();
	/// -1 leaves that one as it is. False for a picture that the list lacks.
	bool Set(int body, int face);
	bool SetBody(int index) { return Choose(*kBodyTex, BodyList, index, _bodyindex); }
	bool SetFace(int index) { return Choose(*kFaceTex, FaceList, index, _faceindex); }
	void FadeIn(float duration);
	void FadeOut(float duration) { SetColor({ 0, 0, 0, 0 }, duration); }
	void SetColor(const Color& color, float duration);

private:
	static bool Choose(Picture& picture, const std::vector<std::string>& paths, int index, int& shown);

	Picture* kBodyTex = nullptr;
	Picture* kFaceTex = nullptr;
	std::vector<std::string> BodyList; // addresses
	std::vector<std::string> FaceList;
	int _bodyindex = -1;
	int _faceindex = -1;
};
