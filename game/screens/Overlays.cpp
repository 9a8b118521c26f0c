/*
 * Shows, times and hides the overlays. Fades and timed closings run as coroutines in a TaskSlot,
 * which the waiting sign and the block cancel once they are no longer wanted. The block's look is
 * derived: Show, Hide and Hold only change flags and counts, and Update works out from them what
 * is on.
 */
#include "game/screens/Overlays.h"

#include "engine/device/Input.h"
#include "engine/widget/Panel.h"
#include "game/screens/MessageBar.h"
#include "game/state/GameInfo.h"

#include <algorithm>

/// Something that is about to show already counts as being there, so it starts almost unseen instead of switched off.
static constexpr float kUnseen = 0.001f;

static Task FadeInWidget(Widget& widget, float speed)
{
	// speed is alpha per second: 0.5 takes about two seconds, 1 about one. The loop ends before it
	// sets 1, so that is done after it.
	for (float alpha = kUnseen; alpha < 1; alpha += World::Current().FrameTime() * speed)
	{
		widget.SetAlpha(alpha);
		co_await NextFrame();
	}
	widget.SetAlpha(1);
}

// Waiting for the server ---------------------------------------------------------------------------------------------

void UIWaitUnit::Show()
{
	SetActive(true);
	_fade.Start(FadeIn());
}

Task UIWaitUnit::FadeIn()
{
	kRootWidget->SetAlpha(kUnseen);
	// The unit is active from the start but next to unseen for two seconds; a Hide in that time
	// cancels the task before the sign appears.
	kLoadingObj->SetActive(false);
	co_await Seconds(2);
	kLoadingObj->SetActive(true);
	co_await FadeInWidget(*kRootWidget, 0.5f);
}

void UIWaitUnit::Hide()
{
	_fade.Cancel();
	SetActive(false);
}

// The block ----------------------------------------------------------------------------------------------------------

void UIBlockUnit::Show(eBlockType type)
{
	_isShown = true;
	_type = type;
	Update();
}

void UIBlockUnit::Hide()
{
	// A Hide during the lock is lost, not put off: after unlocking, the block stays until the next
	// Hide.
	if (_isHideLock)
		return;
	_isShown = false;
	Update();
}

std::shared_ptr<void> UIBlockUnit::Hold(eBlockType type)
{
	// The enum's number is the index, so eBlockType must stay within 0 to 2. The pointer returned
	// owns nothing: its deleter takes one off the count when the last copy goes, whatever the hide
	// lock says.
	++_holders[static_cast<size_t>(type)];
	Update();
	// The game may end before those who hold it do.
	return { this, [unit = Ref(this), type](void*) {
				if (!unit)
					return;
				--unit->_holders[static_cast<size_t>(type)];
				unit->Update();
			} };
}

void UIBlockUnit::Update()
{
	const auto isWanted = [this](
							  eBlockType type) { return (_isShown && _type == type) || _holders[static_cast<size_t>(type)] > 0; };
	// One look at a time: if someone holds Black while Show asked for Wait, only black is on, and
	// Wait fades in once the hold ends.
	const bool isBlack = isWanted(eBlockType::Black);
	const bool isWait = !isBlack && isWanted(eBlockType::Wait);
	const bool isNone = !isBlack && !isWait && isWanted(eBlockType::None);
	// Must come before the SetActive calls below, since it reads whether the wait look was already
	// on. A second wish for Wait then leaves a running fade or a finished sign as it is, instead
	// of starting from unseen again.
	if (!isWait)
		_fade.Cancel();
	else if (!_fade.IsRunning() && !kWaitWidget->Owner().IsActiveSelf())
		_fade.Start(FadeIn());
	kNoneWidget->Owner().SetActive(isNone);
	kBlackWidget->Owner().SetActive(isBlack);
	kWaitWidget->Owner().SetActive(isWait);
	SetActive(isNone || isBlack || isWait);
}

Task UIBlockUnit::FadeIn()
{
	kWaitWidget->SetAlpha(kUnseen);
	co_await Seconds(0.5f);
	co_await FadeInWidget(*kWaitWidget, 1);
}

// Messages -----------------------------------------------------------------------------------------------------------

void UINotifyUnit::Show(const std::string& text)
{
	SetActive(true);
	ShowOnBar(*kTextLabel, text, eBarSide::Upper);
	_hide.Start(AutoHide());
}

Task UINotifyUnit::AutoHide()
{
	co_await RealSeconds(GameInfo::Instance().GameConfig.MessageNotifyDuration);
	SetActive(false);
}

void UISystemMessageToastUnit::Show(const std::string& text)
{
	SetActive(true);
	ShowOnBar(*kTextLabel, text);
	Anim().Play("IN_CommonToastPopup");
	_hide.Start(AutoHide());
}

Task UISystemMessageToastUnit::AutoHide()
{
	co_await RealSeconds(GameInfo::Instance().GameConfig.MessageToastDuration);
	Anim().Play("OUT_CommonToastPopup");
	co_await Until([this] { return !Anim().IsPlaying(); });
	SetActive(false);
}

void UISystemMessageUnit::ShowConfirm(
	const std::string& title, const std::string& mainText, const std::string& btnText, Callback callBackYes)
{
	kOkLabel->SetText(btnText);
	Show(title, mainText, false, std::move(callBackYes), {});
}

void UISystemMessageUnit::ShowYesNo(const std::string& title, const std::string& mainText, const std::string& strYes,
	const std::string& strNo, Callback callBackYes, Callback callBackNo)
{
	kYesLabel->SetText(strYes);
	kNoLabel->SetText(strNo);
	Show(title, mainText, true, std::move(callBackYes), std::move(callBackNo));
}

void UISystemMessageUnit::Show(const std::string& title, const std::string& mainText, bool isQuestion, Callback yes, Callback no)
{
	_callBackYes = std::move(yes);
	_callBackNo = std::move(no);
	kTitleLabel->SetText(title);
	kTextLabel->SetText(mainText);
	kOkBtn->SetActive(!isQuestion);
	kYesBtn->SetActive(isQuestion);
	kNoBtn->SetActive(isQuestion);
	SetActive(true);
}

/// Where nothing follows a no, the back key says it as well.
void UISystemMessageUnit::OnFrame()
{
	// A notice has its no-button off, so the back key does not close it; a question with a
	// callback for no needs a button.
	if (kNoBtn->IsActiveSelf() && !_callBackNo && GetWorld().Get<Input>().WentDown(eKey::Back))
		StartTask(SayNo());
}

/// A frame later, so that the key reaches no screen below.
Task UISystemMessageUnit::SayNo()
{
	co_await NextFrame();
	OnClick_No();
}

// chosen refers to _callBackYes or _callBackNo, and a Show from inside the callback overwrites
// both.
void UISystemMessageUnit::Close(const Callback& chosen)
{
	// Hidden first, and called as a copy: the callback may show the next message.
	const Callback callback = chosen;
	SetActive(false);
	if (callback)
		callback();
}

void UIErrorMessageUnit::Show(const std::string& mainText)
{
	SetActive(true);
	ShowScrollText(*kText, mainText, *kScrollView, *kScrollArrow);
}

void ShowScrollText(Label& label, const std::string& text, ScrollView& view, Object& arrow)
{
	label.SetText(text);
	// A text exactly as high as the view still counts as short and is centred without an arrow.
	const bool isLonger = static_cast<float>(label.Height()) > view.GetPanel().ViewSize().y;
	view.contentPivot = isLonger ? ePivot::Top : ePivot::Center;
	arrow.SetActive(isLonger);
	view.InvalidateBounds();
	view.ResetPosition();
}
