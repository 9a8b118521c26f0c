/// What the overlay manager shows above all screens: waiting signs, the block, and messages. They are there from the start.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/task/Task.h"
#include "engine/widget/Label.h"
#include "engine/widget/ScrollView.h"
#include "game/screens/FUnit.h"
#include "schema/ScreenEnums.h"

#include <array>
#include <functional>
#include <memory>
#include <string>

/// The game waits for the server. Most answers come before the player would notice, so the sign takes its time.
class UIWaitUnit : public FUnit
{
	FIELDS(UIWaitUnit, kRootWidget, kLoadingObj)

public:
	void Show();
	void Hide();

private:
	Task FadeIn();

	Widget* kRootWidget = nullptr;
	Object* kLoadingObj = nullptr;
	TaskSlot _fade;
};

/// Keeps fingers off the screens. Some show and hide it; others hold it for as long as they work, and then nobody else can
/// take it away.
class UIBlockUnit : public FUnit
{
	FIELDS(UIBlockUnit, kNoneWidget, kBlackWidget, kWaitWidget)

public:
	void Show(eBlockType type);
	/// Nothing while it is locked.
	void Hide();
	void SetHideLock(bool isLock) { _isHideLock = isLock; }
	[[nodiscard]] std::shared_ptr<void> Hold(eBlockType type);

private:
	/// In the darkest of the looks that somebody wants.
	void Update();
	Task FadeIn();

	static constexpr int kTypes = 3;
	Widget* kNoneWidget = nullptr;
	Widget* kBlackWidget = nullptr;
	Widget* kWaitWidget = nullptr;
	std::array<int, kTypes> _holders{};
	bool _isShown = false;
	eBlockType _type = eBlockType::None;
	bool _isHideLock = false;
	TaskSlot _fade;
};

/// News from the school and the server, at the upper edge.
class UINotifyUnit : public FUnit
{
	FIELDS(UINotifyUnit, kTextLabel)

public:
	void Show(const std::string& text);

private:
	Task AutoHide();

	Label* kTextLabel = nullptr;
	TaskSlot _hide;
};

/// One line that goes by itself.
class UISystemMessageToastUnit : public FUnit
{
	FIELDS(UISystemMessageToastUnit, kTextLabel)

public:
	void Show(const std::string& text);

private:
	Task AutoHide();
	ClipPlayer& Anim() const { return *Owner().Find<ClipPlayer>(); }

	Label* kTextLabel = nullptr;
	TaskSlot _hide;
};

/// A question or a notice above everything, for errors and for the time before screens can be loaded.
class UISystemMessageUnit : public FUnit
{
	FIELDS(UISystemMessageUnit, kTitleLabel, kTextLabel, kOkBtn, kOkLabel, kYesBtn, kYesLabel, kNoBtn, kNoLabel)
	OPERATIONS(UISystemMessageUnit, OnClick_Yes, OnClick_No)

public:
	using Callback = std::function<void()>;
	void ShowConfirm(const std::string& title, const std::string& mainText, const std::string& btnText, Callback callBackYes);
	void ShowYesNo(const std::string& title, const std::string& mainText, const std::string& strYes, const std::string& strNo,
		Callback callBackYes, Callback callBackNo);

private:
	void OnFrame() override;
	void Show(const std::string& title, const std::string& mainText, bool isQuestion, Callback yes, Callback no);
	Task SayNo();
	void OnClick_Yes() { Close(_callBackYes); }
	void OnClick_No() { Close(_callBackNo); }
	void Close(const Callback& chosen);

	Label* kTitleLabel = nullptr;
	Label* kTextLabel = nullptr;
	Object* kOkBtn = nullptr;
	Label* kOkLabel = nullptr;
	Object* kYesBtn = nullptr;
	Label* kYesLabel = nullptr;
	Object* kNoBtn = nullptr;
	Label* kNoLabel = nullptr;
	Callback _callBackYes, _callBackNo;
};

/// An error with all that is known about it, for testers.
class UIErrorMessageUnit : public FUnit
{
	FIELDS(UIErrorMessageUnit, kText, kScrollView, kScrollArrow)
	OPERATIONS(UIErrorMessageUnit, OnClick_OK)

public:
	void Show(const std::string& mainText);

private:
	void OnClick_OK() { SetActive(false); }

	Label* kText = nullptr;
	ScrollView* kScrollView = nullptr;
	Object* kScrollArrow = nullptr;
};

/// Shows a text of any length in a scrolling area: short ones in the middle, long ones from their first line, with an arrow
/// that says there is more.
void ShowScrollText(Label& label, const std::string& text, ScrollView& view, Object& arrow);
