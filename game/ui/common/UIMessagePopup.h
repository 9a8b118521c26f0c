/// A notice, a question, or a message that closes by itself.
#pragma once

#include "engine/widget/Button.h"
#include "game/screens/FComponent.h"

#include <functional>

class UIMessagePopup : public FComponent
{
	FIELDS(UIMessagePopup, kTextLabel, kOkBtn, kYesBtn, kLossBtn, kNoBtn)
	OPERATIONS(UIMessagePopup, OnClickOk, OnClickYes, OnClickNo)

public:
	using Callback = std::function<void()>;

	/// `closed` runs when the player leaves it without pressing one of its buttons.
	void SetData(const std::string& title, const std::string& text, Callback closed = {});
	/// Counts down below the text, and closes at the end.
	void SetDataTimer(const std::string& title, const std::string& text, float duration, Callback closed = {});
	void SetConfirmButton(const std::string& text, Callback ok = {});
	void SetYesNoButton(const std::string& yesText, const std::string& noText, Callback yes, Callback no = {});
	/// The same in red, for what cannot be undone.
	void SetLossButton(const std::string& yesText, const std::string& noText, Callback yes);

	void InitData() override;
	void InitComponent() override;
	void CloseUI() override;

private:
	void OnClickOk() { Choose(_ok); }
	void OnClickYes() { Choose(_yes); }
	void OnClickNo() { Choose(_no); }
	void SetClosesBeside(bool isOn);
	void Choose(const Callback& chosen);
	Task CountDown(float seconds);

	Label* kTextLabel = nullptr;
	Button* kOkBtn = nullptr;
	Button* kYesBtn = nullptr;
	Button* kLossBtn = nullptr;
	Button* kNoBtn = nullptr;
	Callback _closed, _ok, _yes, _no;
	std::string _text;
	float _duration = 0;
	TaskSlot _timer;
};
