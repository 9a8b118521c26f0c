/// What the player sees of the title: the logo, how far the start has got, and the place to touch. The manager of the title
/// says what is shown when; the buttons call it back.
#pragma once

#include "engine/render/ParticleSystem.h"
#include "engine/widget/Slider.h"
#include "game/screens/FComponent.h"
#include "game/ui/lobby/scenery/GyroController.h"

#include <functional>
#include <string>
#include <vector>

class UITitlePopup : public FComponent
{
	FIELDS(UITitlePopup, kTouchtoStartBGSpr, kBtnStart, kBtnProgress, kLoadingBarBGSpr, kLoadingBarSpr, kLoadingLabel, kVerLabel,
		kDownloadLoopObj, kDownloadFinishObj, kVideoSkipBtn, kRightTopObj, kCacheClearBtn, kAccountConnectBtn, kTouchToLoadingObj,
		kQALabel, kGyroController)
	OPERATIONS(UITitlePopup, OnClick_StartBtn, OnClick_Progress, OnClick_RePatch, OnClick_AccountConnectBtn, OnClick_VideoSkip,
		OnClick_QALeft, OnClick_QARight, QACommnad_Clear)

public:
	void InitComponent() override;
	bool IsBackButton() override { return false; }

	bool IsTouchWanted() const { return kTouchtoStartBGSpr->IsActive(); }
	void ShowTouchToStart();
	void HideTouchToStart();
	/// The touch goes on with what is still to be done: terms, or a patch that ended early.
	void ShowTouchToStartProgress();
	void HideTouchToStartProgress();
	void ShowTopBtns() { SetTopBtns(true); }
	void ShowTouchToLoading() { kTouchToLoadingObj->SetActive(true); }
	void HideTouchToLoading() { kTouchToLoadingObj->SetActive(false); }
	void ShowLoadingLabel(const std::string& text);
	void HideLoadingLabel();
	void ShowLoadingBar();
	void HideLoadingBar();
	void SetLoadingBarValue(const std::string& text, float fill);
	void SetVisibleDownloadLoopObj(bool isVisible);
	/// Everything is here, and the film runs on until the player touches the screen.
	void EnableDownloadFinish();
	void DisableDownloadFinish(bool isReadyToPlay);
	/// Runs with the next touch, once.
	void SetCallback_VideoSkip(std::function<void()> callback) { _callbackVideoSkip = std::move(callback); }
	/// Everything in the background begins to move.
	void InitGyro();

protected:
	void OnAwake() override;

private:
	void SetTopBtns(bool isShown);
	void OnClick_StartBtn();
	void OnClick_Progress();
	/// Deletes what was downloaded, and starts over.
	void OnClick_RePatch();
	Task RePatch();
	void OnClick_AccountConnectBtn();
	void OnClick_VideoSkip();

	// Support asks players for the id of their device: a certain order of touches shows it.
	void OnClick_QALeft() { AddQACommand(false); }
	void OnClick_QARight() { AddQACommand(true); }
	void AddQACommand(bool isRight);
	void QACommnad_Clear();

	Object* kTouchtoStartBGSpr = nullptr;
	Object* kBtnStart = nullptr;
	Object* kBtnProgress = nullptr;
	Object* kLoadingBarBGSpr = nullptr;
	ProgressBar* kLoadingBarSpr = nullptr;
	Label* kLoadingLabel = nullptr;
	Label* kVerLabel = nullptr;
	Object* kDownloadLoopObj = nullptr;
	Object* kDownloadFinishObj = nullptr;
	Object* kVideoSkipBtn = nullptr;
	Object* kRightTopObj = nullptr;
	Object* kCacheClearBtn = nullptr;
	Object* kAccountConnectBtn = nullptr;
	Object* kTouchToLoadingObj = nullptr;
	Label* kQALabel = nullptr;
	Optional<GyroController> kGyroController;
	std::function<void()> _callbackVideoSkip;
	std::vector<bool> _qaCommands;
};
