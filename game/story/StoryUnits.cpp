/*
 * Shows the flat parts of a story: the picture, a colour layer, the eyelids, the talk box and a
 * character made of body and face. The base gives a unit one routine and one shake, each with its
 * own callback; ending either early still reports it, unless the unit is deactivated. The
 * background unit covers the view with its colour layer, swaps the picture and uncovers it again.
 * Stopping a command sets its end state directly, whatever point the routine had reached. Commands
 * are kept by pointer or reference, so they must outlive their display.
 */
#include "game/story/StoryUnits.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/WidgetTweens.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"

static constexpr float kPictureShakeFactor = 0.02f; // the picture shakes in metres, widgets in units
static constexpr float kPictureMargin = 1.05f;      // or a shake would show black edges
static constexpr float kEyesOpen = 1.1f;
static constexpr float kEyeRedrawStep = 0.03f;
static constexpr const char* kBoxOpen = "StoryPopupBOpen";
static constexpr const char* kBoxClose = "StoryPopupBClose";

/// Called as a copy: it may start what sets the callback anew.
static void Report(StoryDone& pending)
{
	if (const StoryDone done = std::exchange(pending, nullptr))
		done();
}

// Applies growing shares of the time and finally exactly 1: 0.1 seconds at 0.04 per frame give 0,
// 0.4, 0.8 and 1. With 0 seconds or less only the 1 is applied, and nothing is divided by zero.
// What the function captures by reference must live until the task ends.
Task Animate(float seconds, std::function<void(float)> apply)
{
	for (float time = 0; time < seconds; time += World::Current().FrameTime())
	{
		apply(time / seconds);
		co_await NextFrame();
	}
	apply(1);
}

// The base --------------------------------------------------------------------------------------------------------------

void VisualNovelUIBase::StopToken()
{
	// Cancelled before the report, or a routine started by the callback would be cancelled in its
	// place.
	_routine.Cancel();
	Report(_callback);
	// A detached shake is not part of the command being stopped, so it runs on.
	if (!_isShakeDetached)
		FinishShake();
}

void VisualNovelUIBase::StopAction(const StoryDone& done)
{
	StopToken();
	done();
}

void VisualNovelUIBase::OnDeactivated()
{
	// Dropped before FinishShake, which would otherwise report the shake and move the script on
	// from a unit that is no longer active.
	_callback = _shakeCallback = nullptr;
	_routine.Cancel();
	FinishShake();
}

void VisualNovelUIBase::Run(Task routine, StoryDone done)
{
	// Reports the previous command first; storing the new callback over it would lose that report.
	StopToken();
	_callback = std::move(done);
	_routine.Start(RunAndReport(std::move(routine)));
}

// A cancelled routine never gets to the report, so StopToken makes it instead. Report empties the
// callback, which keeps it from being called twice.
Task VisualNovelUIBase::RunAndReport(Task routine)
{
	co_await routine;
	Report(_callback);
}

void VisualNovelUIBase::StartShake(Object& target, const VN_Shake_BG& command, float strength, StoryDone done)
{
	FinishShake(); // or the new one would take a displaced position for its origin
	// A shake that the script waits for replaces the running routine; a detached one goes on
	// beside it.
	if (!command.IsDetached())
		StopToken();
	_isShakeDetached = command.IsDetached();
	_shakeTarget = target;
	_originPos = target.LocalPosition();
	_shakeCallback = std::move(done);
	_shake.Start(Shake(command.Time, strength));
}

Task VisualNovelUIBase::Shake(float seconds, float strength)
{
	co_await Animate(seconds, [&](float) {
		// Each offset is taken from the origin and not from the last position, so the target
		// cannot drift: a strength of 0.5 keeps it within 0.5 of its place.
		if (!_isDisPlayOther && _shakeTarget)
			_shakeTarget->SetLocalPosition(_originPos + Vec3(_random.InUnitCircle() * strength, 0));
	});
	FinishShake();
}

// May be called without a shake, and then changes nothing. The target is back in place before the
// report, so a shake started by the callback reads the true origin.
void VisualNovelUIBase::FinishShake()
{
	_shake.Cancel();
	if (_shakeTarget)
		_shakeTarget->SetLocalPosition(_originPos);
	_shakeTarget = nullptr;
	Report(_shakeCallback);
}

// The picture layer -----------------------------------------------------------------------------------------------------

void VisualNovelBGUnit::SetSize(SpriteRenderer& sprite) const
{
	if (!sprite.GetTexture())
		return;
	// The orthographic size is half the height of the view. The larger ratio wins, so the picture
	// covers the view and overhangs on one axis: with size 5, aspect 2 and a sprite of 16 by 9,
	// the width needs 20 / 16 = 1.25 and the height 10 / 9 = 1.11, which makes the scale 1.25 *
	// 1.05 = 1.3125.
	const float height = 2 * camera->orthographicSize;
	const float scale = kPictureMargin * std::max(height * camera->Aspect() / sprite.Size().x, height / sprite.Size().y);
	sprite.Owner().SetLocalScale({ scale, scale, 1 });
}

void VisualNovelBGUnit::OnScreenSizeChange()
{
	SetSize(*kMainSpriteRenderer);
	SetSize(*kSubSpriteRenderer);
}

// The resting state after a change: the picture is on the main sprite and the sub sprite is empty.
// Writing the whole tint also replaces the alpha that an interrupted fade has left. A null picture
// hides the layer.
void VisualNovelBGUnit::FinishLoadBG(const TexturePtr& picture, const Color& tint)
{
	kMainSpriteRenderer->SetTexture(picture);
	kMainSpriteRenderer->color = tint;
	kMainSpriteRenderer->Owner().SetActive(picture != nullptr);
	kSubSpriteRenderer->SetTexture(nullptr);
	kSubSpriteRenderer->Owner().SetActive(false);
	OnScreenSizeChange();
}

void VisualNovelBGUnit::SetColor(const Color& color)
{
	FinishLoadBG(ResourceMgr::Instance().LoadAsset<Texture>("Story/Background/White.png", eResourceLoadType::VN), color);
}

Task VisualNovelBGUnit::ChangeBG(const VN_BG_Load& command, TexturePtr picture)
{
	if (command.ChageType == eVNProduction::CROSS)
	{
		// The new picture waits on the sub sprite while the main one fades: at a share of 0.25 the
		// old picture still has an alpha of 0.75. FinishLoadBG then moves it to the main sprite,
		// ready for the next change.
		kSubSpriteRenderer->SetTexture(picture);
		kSubSpriteRenderer->Owner().SetActive(picture != nullptr);
		OnScreenSizeChange();
		co_await Animate(command.Time, [this](float share) { kMainSpriteRenderer->color.a = 1 - share; });
	}
	FinishLoadBG(picture);
}

Task VisualNovelBGUnit::FadeBG(const VN_BG_Load& command, TexturePtr picture)
{
	const bool isIn = command.LoadType == eBG_Load::FADE_IN;
	// Fading in needs the new picture in place first; fading out works on the one already shown.
	if (isIn)
		FinishLoadBG(picture);
	co_await Animate(command.Time, [&](float share) { kMainSpriteRenderer->color.a = isIn ? share : 1 - share; });
}

void VisualNovelBGUnit::SetShake(const VN_Shake_BG& command, StoryDone done)
{
	StartShake(Owner(), command, command.Power * kPictureShakeFactor, std::move(done));
}

void VisualNovelBGUnit::SetZAxis(float z)
{
	Owner().SetLocalPosition({ Owner().LocalPosition().x, Owner().LocalPosition().y, z });
}

// The effect layer ------------------------------------------------------------------------------------------------------

void VisualNovelEffectUnit::ResetUnit()
{
	StopToken();
	// StopToken spares a detached shake, so it is ended here. This must come before the position
	// is zeroed, because FinishShake writes the shake's origin back.
	FinishShake();
	Owner().SetLocalPosition(Vec3(0));
	kTexture->Owner().SetActive(false);
}

void VisualNovelEffectUnit::Show(const Color& color)
{
	const Vec2 screen = GetWorld().Get<UIKit>().ScreenSize();
	// Cutting off the fraction could leave a gap at the edge, hence the 2 extra units: 1333.3
	// becomes 1335.
	kTexture->SetSize(static_cast<int>(screen.x) + 2, static_cast<int>(screen.y) + 2);
	kTexture->SetColor(color);
	kTexture->SetFillAmount(1);
	kTexture->Owner().SetActive(true);
}

Task VisualNovelEffectUnit::Wipe(const VN_BG_Load& command, bool uncovers)
{
	// The alpha is forced to 1, whatever the command says, since the picture changes behind this
	// layer.
	Show({ command.BGColor.r, command.BGColor.g, command.BGColor.b, 1 });
	kTexture->SetInvert(command.ChageType == eVNProduction::REVERSE);
	// One wipe takes a quarter of the time: a command of 2 seconds covers for 0.5 and uncovers for
	// 0.5.
	co_await Animate(command.Time / 4, [&](float share) { kTexture->SetFillAmount(uncovers ? 1 - share : share); });
}

Task VisualNovelEffectUnit::Slide(const VN_BG_Load& command)
{
	Show(command.BGColor);
	const auto isFrom = [&](eVNProduction way) { return command.ChageType == way ? 1.0f : 0.0f; };
	// Starts two layer sizes away: for RIGHT_LEFT and a width of 1000, x runs from 2000 to 0 and
	// then on to -2000. For a kind that is none of the four the start is zero, and the layer
	// appears in place.
	const Vec3 start{ 2 * kTexture->Size().x * (isFrom(eVNProduction::RIGHT_LEFT) - isFrom(eVNProduction::LEFT_RIGHT)),
		2 * kTexture->Size().y * (isFrom(eVNProduction::UP_DOWN) - isFrom(eVNProduction::DOWN_UP)), 0 };
	co_await Animate(command.Time / 2, [&](float share) { Owner().SetLocalPosition(start * (1 - share)); });
	// Not awaited: the way out becomes this unit's own routine, so the caller can swap the picture
	// and complete the command while the cover is still leaving.
	Run(SlideOut(-start, command.Time / 2), nullptr);
}

Task VisualNovelEffectUnit::SlideOut(Vec3 end, float seconds)
{
	// The hiding sits in a destructor because a cancelled coroutine is destroyed without reaching
	// the lines after its co_await.
	struct Hider // also when a shake supersedes the slide
	{
		~Hider()
		{
			if (layer)
				layer->SetActive(false);
		}
		Ref<Object> layer;
	};
	const Hider hider{ kTexture->Owner() };
	co_await Animate(seconds, [&](float share) { Owner().SetLocalPosition(end * share); });
}

// Leaves the layer visible at the last alpha; ResetUnit takes it away.
Task VisualNovelEffectUnit::FadeColor(Color color, float fromAlpha, float toAlpha, float seconds)
{
	Show(color);
	co_await Animate(seconds, [&](float share) { kTexture->SetAlpha(Blend(fromAlpha, toAlpha, share)); });
}

void VisualNovelEffectUnit::SetShake(const VN_Shake_BG& command, StoryDone done)
{
	// Needed for a detached shake too, where StartShake would not do it: the slide-out and the
	// shake move the same object.
	StopToken();
	StartShake(Owner(), command, command.Power, std::move(done));
}

// The background --------------------------------------------------------------------------------------------------------

void UIStoryBGUnit::InitBGUnit(std::function<void()> clearAction)
{
	ReceiveSkip();
	_unitClearAction = std::move(clearAction);
	// Material and render target are made once and kept for later stories; only the callback is
	// renewed.
	if (_eyeEffectMat)
		return;
	_eyeEffectMat = std::make_shared<Material>("Shader/UI/Shaders/TransitionAlpha.shader");
	_eyeEffectMat->SetTexture("_MainTex", ResourceMgr::Instance().LoadAsset<Texture>(kEyeMaskAddress, eResourceLoadType::VN));
	_eyeEffectMat->SetColor("_Color", { 0, 0, 0, 1 });
	_renderTexture = std::make_shared<RenderTarget>(320, 180);
	kEyeEffectUITexture->SetTexture(_renderTexture);
}

void UIStoryBGUnit::ResetData()
{
	StopToken();
	_swap.Cancel();
	// Without a command to look at, FinishCommand cannot apply an earlier one again.
	_loadData = nullptr;
	_colorData = nullptr;
	kEffectUnit->ResetUnit();
	OpenEyes();
}

void UIStoryBGUnit::ReceiveSkip()
{
	ResetData();
	kBGUnit->FinishShake();
	kBGUnit->FinishLoadBG(nullptr);
	_bgSpriteDic.clear();
}

Task UIStoryBGUnit::AddBG(std::string path)
{
	if (_bgSpriteDic.contains(path))
		co_return;
	const TexturePtr picture = co_await ResourceMgr::Instance().LoadAssetAsync<Texture>(path, eResourceLoadType::VN);
	if (!picture)
		Log::Error("There is no background '" + path + "'.");
	// A missing picture is stored as null, so it is searched for and reported once until the
	// pictures are cleared.
	_bgSpriteDic[path] = picture;
}

TexturePtr UIStoryBGUnit::PictureOf(const VN_BG_Load& command) const
{
	const auto found = _bgSpriteDic.find(command.FullPath());
	return found != _bgSpriteDic.end() ? found->second : nullptr;
}

void UIStoryBGUnit::SetChangeBGData(const VN_BG_Load& command, const StoryDone& done)
{
	// Read beforehand, because ResetData opens the eyes.
	const bool areEyesClosed = _areEyesClosed;
	ResetData();
	if (areEyesClosed) // the place changes behind them
		kEyeEffectUITexture->Owner().SetActive(_areEyesClosed = true);
	// Stays set after the transition has run, since StopAction derives the end state from it.
	_loadData = &command;
	Run(Transition(command), done);
}

void UIStoryBGUnit::SetChangeBGData(const VN_BG_Color& command, const StoryDone& done)
{
	ResetData();
	_colorData = &command;
	const bool fades = command.Type == eVNProduction::FADE;
	// FADE rises to full cover over its time. Any other type gets 0 seconds and so stands at once,
	// with the alpha of its own colour.
	Run(kEffectUnit->FadeColor(command.FillColor, 0, fades ? 1 : command.FillColor.a, fades ? command.Time : 0), done);
}

// ROTATE, MOVE and COLOR cover the view first and change the picture behind the cover. Their swap
// has its own slot, so uncovering does not wait for it.
Task UIStoryBGUnit::Transition(const VN_BG_Load& command)
{
	switch (command.LoadType)
	{
	case eBG_Load::ADD: // only loads the picture, for a group that will show it
		break;
	case eBG_Load::CHANGE:
		co_await kBGUnit->ChangeBG(command, PictureOf(command));
		break;
	case eBG_Load::FADE_IN:
	case eBG_Load::FADE_OUT:
		co_await kBGUnit->FadeBG(command, PictureOf(command));
		break;
	case eBG_Load::ROTATE:
		co_await kEffectUnit->Wipe(command, false);
		_swap.Start(Swap(command));
		co_await kEffectUnit->Wipe(command, true);
		break;
	case eBG_Load::MOVE:
		co_await kEffectUnit->Slide(command);
		_swap.Start(Swap(command));
		break;
	case eBG_Load::COLOR:
		co_await kEffectUnit->FadeColor(command.FlashColor, 0, 1, command.Time / 2);
		_swap.Start(Swap(command)); // with the characters, who would else vanish in plain sight at the stop
		co_await kEffectUnit->FadeColor(command.FlashColor, 1, 0, command.Time / 2);
		break;
	}
}

Task UIStoryBGUnit::Swap(const VN_BG_Load& command)
{
	co_await kBGUnit->ChangeBG(command, PictureOf(command));
	_unitClearAction();
}

void UIStoryBGUnit::StopAction(const StoryDone& done)
{
	StopToken();
	// A swap left running could still change the picture after the end state has been set.
	_swap.Cancel();
	FinishCommand();
	done();
}

void UIStoryBGUnit::FinishCommand()
{
	// A slide-out belongs to a command that is already complete, and hides the layer by itself.
	if (!kEffectUnit->IsSlidingOut())
		kEffectUnit->ResetUnit();
	// The layer has just been hidden, so the colour passes to the picture sprite and stays
	// visible.
	if (_colorData != nullptr)
		kBGUnit->SetColor(_colorData->FillColor);
	if (_loadData == nullptr)
		return;
	switch (_loadData->LoadType)
	{
	case eBG_Load::ADD:
		break;
	case eBG_Load::FADE_OUT:
		kBGUnit->FinishLoadBG(nullptr);
		break;
	case eBG_Load::ROTATE:
	case eBG_Load::MOVE:
	case eBG_Load::COLOR:
		// The swap may have been cancelled before it came to the characters, so they are cleared
		// here as well.
		_unitClearAction();
		[[fallthrough]];
	case eBG_Load::CHANGE:
	case eBG_Load::FADE_IN:
		kBGUnit->FinishLoadBG(PictureOf(*_loadData));
		break;
	}
}

void UIStoryBGUnit::SetEyeEffectData(const VN_EYE_EFFECT& command, const StoryDone& done)
{
	Run(Blink(command.EffectType, command.Time), done);
}

void UIStoryBGUnit::OpenEyes()
{
	_areEyesClosed = false;
	kEyeEffectUITexture->Owner().SetActive(false);
}

Task UIStoryBGUnit::Blink(eEyeEffect kind, float seconds)
{
	kEyeEffectUITexture->Owner().SetActive(true);
	// ONCE opens and then closes, so 2 seconds become 1 for each half; OPEN or CLOSE alone takes
	// the full 2.
	const float each = kind == eEyeEffect::ONCE ? seconds / 2 : seconds;
	if (kind != eEyeEffect::CLOSE)
		co_await BlinkBG(true, each);
	if (kind != eEyeEffect::OPEN)
		co_await BlinkBG(false, each);
	else
		OpenEyes();
}

Task UIStoryBGUnit::BlinkBG(bool opens, float seconds)
{
	// Lies far enough from any real value to force the first drawing. Later ones are skipped until
	// the opening has moved by more than 0.03: after a drawing at 0, 0.022 is skipped and 0.033 is
	// drawn. The last share is drawn regardless, so the end state is exact.
	float drawn = -1;
	co_await Animate(seconds, [&](float share) {
		const float value = kEyesOpen * (opens ? share : 1 - share);
		if (share == 1 || std::abs(value - drawn) > kEyeRedrawStep)
			DrawEyes(drawn = value);
	});
}

void UIStoryBGUnit::DrawEyes(float opening)
{
	_eyeEffectMat->SetFloat("_Elapsed", opening);
	Renderer& renderer = GetWorld().Get<Renderer>();
	renderer.Clear(*_renderTexture);
	renderer.DrawOver(*_renderTexture, *_eyeEffectMat);
}

void UIStoryBGUnit::StopBlink(const VN_EYE_EFFECT& command, const StoryDone& done)
{
	if (command.EffectType == eEyeEffect::OPEN)
		OpenEyes();
	else
		DrawEyes(0);
	// Set before the callback runs, because the next background command reads it to keep the eyes
	// closed over its change.
	_areEyesClosed = command.EffectType != eEyeEffect::OPEN;
	// The base version on purpose: this class's own would run FinishCommand and apply the last
	// background command again.
	VisualNovelUIBase::StopAction(done);
}

void UIStoryBGUnit::SetShake(const VN_Shake_BG& command, const StoryDone& done)
{
	StopToken();
	// Picture and layer report separately, and the command is complete after the second report.
	const StoryDone both = CountDown(2, done);
	kBGUnit->SetShake(command, both);
	kEffectUnit->SetShake(command, both);
}

void UIStoryBGUnit::SetDisplayOther(bool isCovered)
{
	kBGUnit->SetDisplayOther(isCovered);
	kEffectUnit->SetDisplayOther(isCovered);
	if (isCovered && kEffectUnit->IsSlidingOut()) // or the rest of the layer would stand beside the popup
		kEffectUnit->ResetUnit();
}

// The talk box ----------------------------------------------------------------------------------------------------------

void UIStoryTalkUnit::InitData()
{
	StopToken();
	FinishShake();
	// Set directly, since SettingTalkBox would play the closing animation.
	_activeUnit = false;
	kTalkBoxAnimation->Stop();
	kTalkBoxAnimation->Show(kBoxClose, 1);
	SetActiveSkipButton(false);
	ResetTalkData();
}

void UIStoryTalkUnit::ResetTalkData()
{
	_talk = nullptr;
	kTalkLabel->SetText({});
	kNamePlate->SetActive(false);
	kHelpBtn->SetActive(false);
	ShowSign(false);
}

void UIStoryTalkUnit::SetData(const VN_Talk& talk, const StoryDone& done)
{
	ResetTalkData();
	_talk = &talk;
	Run(WriteTalkDescription(), done);
}

// Starts no routine and has no callback: the line stands complete even while the box is still
// opening.
void UIStoryTalkUnit::ShowWhole(const VN_Talk& talk)
{
	SettingTalkBox(true);
	_talk = &talk;
	FinishTalk();
}

Task UIStoryTalkUnit::WriteTalkDescription()
{
	// A copy, because the views below point into it over many frames.
	const std::string text = _talk->Desc;
	SettingTalkBox(true);
	while (IsPlayAnim())
		co_await NextFrame();
	ShowName();
	const float pace = GameInfo::Instance().GameConfig.VisualTextSpeed;
	float due = pace; // seconds to be spent on letters: between two frames of a slow machine there is time for several
	// At a pace of 0.05 and frames of 0.12 seconds, the first pass writes one letter and the next
	// two, with 0.02 carried over. A colour code uses up a letter's time, and a pace of 0 writes
	// the whole line in one pass.
	for (std::string_view left = text; !left.empty(); due += GetWorld().FrameTime())
	{
		for (; due >= pace && !left.empty(); due -= pace)
		{
			// Half a colour code must never show.
			if (const std::size_t close = left.find(']'); left.starts_with('[') && close != std::string_view::npos)
				left.remove_prefix(close + 1);
			else
				TakeVisibleCharacter(left);
		}
		// The rest of the word is there unseen, or it would begin on one line and end on the next.
		const std::string restOfWord = ShapedText::Strip(left.substr(0, left.find(' ')));
		// After "He" of "Hello world", "llo" follows with an alpha of 0. Its colour codes are
		// stripped, or they would make it visible.
		kTalkLabel->SetText(Format("{0}[FFFFFF00]{1}", std::string_view(text).substr(0, text.size() - left.size()), restOfWord));
		co_await NextFrame();
	}
	ShowSign(true);
}

// Beyond 0.3 to either side the plate moves there, otherwise to the middle: 0.5 gives x = 330 and
// 0.2 gives 0. Without a speaker it stands on the left.
void UIStoryTalkUnit::PlaceName(std::optional<float> speaker)
{
	constexpr float kAside = 0.3f;
	constexpr float kLeft = -398, kRight = 330; // where the glossary's button leaves room
	const Vec3 place = kNamePlate->LocalPosition();
	const float x = !speaker || *speaker < -kAside ? kLeft : *speaker > kAside ? kRight : 0;
	kNamePlate->SetLocalPosition({ x, place.y, place.z });
}

void UIStoryTalkUnit::ShowName()
{
	kNamePlate->SetActive(_talk != nullptr && !_talk->Name.empty());
	kNameLabel->SetText(_talk != nullptr ? _talk->Name : "");
}

// Needs a talk to be set. The glossary's button appears only here, when the line is whole, has
// terms and the box is open.
void UIStoryTalkUnit::FinishTalk()
{
	ShowName();
	kTalkLabel->SetText(_talk->Desc);
	kHelpBtn->SetActive(_activeUnit && !_talk->TermIdx.empty());
	ShowSign(true);
}

void UIStoryTalkUnit::StopAction(const StoryDone& done)
{
	if (_talk != nullptr)
		FinishTalk();
	VisualNovelUIBase::StopAction(done);
}

void UIStoryTalkUnit::SettingTalkBox(bool isOpen)
{
	// Asking for the present state plays nothing, so whoever waits on IsPlayAnim need not wait for
	// it.
	if (std::exchange(_activeUnit, isOpen) == isOpen)
		return;
	kHelpBtn->SetActive(false);
	kTalkBoxAnimation->Play(isOpen ? kBoxOpen : kBoxClose);
}

bool UIStoryTalkUnit::IsPlayAnim() const { return kTalkBoxAnimation->IsPlaying(); }

void UIStoryTalkUnit::SettingSkipButton(bool isAuto)
{
	_isAuto = isAuto;
	ShowSign(_isWhole);
}

// The automatic mode shows its button all the time; the touch button waits for the whole line.
void UIStoryTalkUnit::ShowSign(bool isWhole)
{
	_isWhole = isWhole;
	kAutoSkipButton->SetActive(_isAuto);
	kTouchSkipButton->SetActive(!_isAuto && isWhole);
}

void UIStoryTalkUnit::SetShake(const VN_Shake_BG& command, const StoryDone& done)
{
	StartShake(kTalkBoxAnimation->Owner(), command, command.Power, done);
}

// The flat character ----------------------------------------------------------------------------------------------------

void StroyCharUnit::Init()
{
	_bodyindex = _faceindex = -1;
	kBodyTex->SetTexture(nullptr);
	kFaceTex->SetTexture(nullptr);
}

// An index of -1 leaves that part as it is and counts as success. If the body fails, the face is
// not tried.
bool StroyCharUnit::Set(int body, int face) { return (body == -1 || SetBody(body)) && (face == -1 || SetFace(face)); }

// An index out of range changes neither the picture nor the remembered index: with three paths, 0
// to 2 are accepted.
bool StroyCharUnit::Choose(Picture& picture, const std::vector<std::string>& paths, int index, int& shown)
{
	if (index < 0 || index >= std::ssize(paths))
		return false;
	picture.SetPath(paths[static_cast<std::size_t>(shown = index)]);
	return true;
}

void StroyCharUnit::FadeIn(float duration)
{
	// Fades out in no time first, so that the tween has something to rise from.
	FadeOut(0);
	SetColor({ 1, 1, 1, 1 }, duration);
}

void StroyCharUnit::SetColor(const Color& color, float duration)
{
	for (Picture* picture : { kBodyTex, kFaceTex })
		TweenColor::Begin(picture->Owner(), duration, color);
}
