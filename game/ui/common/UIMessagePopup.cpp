/*
 * Shows a message with optional buttons or a countdown. InitData clears what the last message
 * left, so it has to run before the setters, which store the texts and callbacks; InitComponent
 * then starts the timer if there is a duration. Every way out that is handled here goes through
 * Choose, which closes the popup and runs one callback at most.
 */
#include "game/ui/common/UIMessagePopup.h"

#include "game/screens/FManager.h"
#include "game/screens/Widgets.h"
#include "game/screens/WindowShade.h"

#include <cmath>

void UIMessagePopup::InitData()
{
	_closed = _ok = _yes = _no = nullptr;
	for (Button* button : { kOkBtn, kYesBtn, kLossBtn, kNoBtn })
		SetActive(button, false);
	SetClosesBeside(false); // a notice may be shown only once
}

void UIMessagePopup::SetClosesBeside(bool isOn) { Owner().FindChild("Shade")->Find<WindowShade>()->SetCloses(isOn); }

void UIMessagePopup::SetData(const std::string& title, const std::string& text, Callback closed)
{
	SetDataTimer(title, text, 0, std::move(closed));
}

void UIMessagePopup::SetDataTimer(const std::string& title, const std::string& text, float duration, Callback closed)
{
	kTitleLabel->SetText(title);
	kTextLabel->SetText(text);
	// Kept apart from the label, because the countdown rewrites the label in each frame with the
	// seconds below the text.
	_text = text;
	_duration = duration;
	_closed = std::move(closed);
}

void UIMessagePopup::SetConfirmButton(const std::string& text, Callback ok)
{
	_ok = std::move(ok);
	SetButtonText(*kOkBtn, text);
	SetActive(kOkBtn, true);
}

void UIMessagePopup::SetYesNoButton(const std::string& yesText, const std::string& noText, Callback yes, Callback no)
{
	_yes = std::move(yes);
	_no = std::move(no);
	SetButtonText(*kYesBtn, yesText);
	SetButtonText(*kNoBtn, noText);
	SetActive(kYesBtn, true);
	SetActive(kNoBtn, true);
	SetClosesBeside(true); // which leaves the question, as the back key does
}

void UIMessagePopup::SetLossButton(const std::string& yesText, const std::string& noText, Callback yes)
{
	// Takes over the callbacks, the second button and the closing beside it, then swaps the normal
	// yes button for the red one.
	SetYesNoButton("", noText, std::move(yes));
	SetActive(kYesBtn, false);
	SetButtonText(*kLossBtn, yesText);
	SetActive(kLossBtn, true);
}

void UIMessagePopup::InitComponent()
{
	_timer.Cancel();
	if (_duration > 0)
		_timer.Start(CountDown(_duration));
}

Task UIMessagePopup::CountDown(float seconds)
{
	for (; seconds > 0; seconds -= GetWorld().FrameTime())
	{
		// Rounded to the nearest second: 3 is shown until 2.5 seconds are left, and 0 during the
		// last half second.
		kTextLabel->SetText(_text + "\n" + std::to_string(std::lrint(seconds)));
		co_await NextFrame();
		// Without this test a popup that was hidden would still count to the end and run
		// `_closed`.
		if (!Manager().IsActiveUI<UIMessagePopup>()) // HideUI and HideAll do not go through CloseUI
			co_return;
	}
	CloseUI();
}

/// Closed first, and called as a copy: what was chosen may open the next message.
void UIMessagePopup::Choose(const Callback& chosen)
{
	// `chosen` refers to a member of this popup, which InitData empties.
	const Callback callback = chosen;
	_timer.Cancel();
	// The base method, because the popup's own CloseUI would come back here with `_closed`.
	FComponent::CloseUI();
	if (callback)
		callback();
}

// Leaving a question this way runs `_closed`, not the callback of the no button.
void UIMessagePopup::CloseUI() { Choose(_closed); }
