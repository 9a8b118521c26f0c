/*
 * Switches the parts of the title screen on and off as the manager asks, and passes touches back
 * to it. The place to touch is one background with two buttons, of which at most one is on: start,
 * or progress. The background also serves as state, since IsTouchWanted reads whether it is
 * active. Deleting the downloaded content and showing the device id are handled here without the
 * manager.
 */
#include "game/title/UITitlePopup.h"

#include "engine/asset/Assets.h"
#include "engine/core/Codecs.h"
#include "game/base/Platform.h"
#include "game/core/AppMgr.h"
#include "game/core/LocalPushNotiManager.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Widgets.h"
#include "game/services/AddressableMgr.h"
#include "game/title/TitleUIManager.h"

static const std::vector<bool> kShowsDevice = { false, false, true, true, false, true, false, true }; // left, or right

void UITitlePopup::OnAwake()
{
	// Whatever the start shows later begins hidden, so that nothing can be touched before the
	// manager allows it.
	for (Object* object : { kRightTopObj, kTouchtoStartBGSpr, kBtnStart, kBtnProgress, kLoadingBarBGSpr, kDownloadLoopObj,
			 kDownloadFinishObj, kVideoSkipBtn, kCacheClearBtn, kAccountConnectBtn, kTouchToLoadingObj, &kLoadingLabel->Owner() })
		object->SetActive(false);
	LocalPushNotiManager::Instance().InitLocalPushNotification();
}

void UITitlePopup::InitComponent()
{
	const Config& config = AppMgr::Instance().ConfigData;
	// Version A, date version B and revision C give "ver A/B - C" in a debug build and "ver A - C"
	// in others; an empty revision drops the last part.
	std::string version = "ver " + config._version;
	if (config._debugBuild)
		version += "/" + config._dateVersion;
	if (!config._svnRevision.empty())
		version += " - " + config._svnRevision;
	kVerLabel->SetText(version);
	kQALabel->SetText("");
}

// What the manager shows ---------------------------------------------------------------------------------------------

void UITitlePopup::ShowTouchToStart()
{
	kTouchtoStartBGSpr->SetActive(true);
	kBtnStart->SetActive(true);
	kRightTopObj->SetActive(true);
	kBtnProgress->SetActive(false);
}

// Clears the start button, too, since HideTouchToStartProgress switches off the background and
// both buttons.
void UITitlePopup::HideTouchToStart()
{
	HideTouchToStartProgress();
	kRightTopObj->SetActive(false);
	SetTopBtns(false);
}

// Unlike ShowTouchToStart, this leaves kRightTopObj as it is.
void UITitlePopup::ShowTouchToStartProgress()
{
	kTouchtoStartBGSpr->SetActive(true);
	kBtnProgress->SetActive(true);
	kBtnStart->SetActive(false);
}

void UITitlePopup::HideTouchToStartProgress()
{
	kTouchtoStartBGSpr->SetActive(false);
	kBtnProgress->SetActive(false);
	kBtnStart->SetActive(false);
}

void UITitlePopup::SetTopBtns(bool isShown)
{
	kCacheClearBtn->SetActive(isShown);
	kAccountConnectBtn->SetActive(isShown && AppMgr::Instance().ConfigData._network); // offline there is nobody to sign in to
}

void UITitlePopup::ShowLoadingLabel(const std::string& text)
{
	::SetActive(kLoadingLabel, true);
	kLoadingLabel->SetText(text);
}

void UITitlePopup::HideLoadingLabel() { ::SetActive(kLoadingLabel, false); }

void UITitlePopup::ShowLoadingBar()
{
	kLoadingBarBGSpr->SetActive(true);
	// Clears the text and fill of an earlier run, which would show until the first progress
	// arrives.
	SetLoadingBarValue("", 0);
}

// The label stays on, because SetLoadingBarValue has switched it on; HideLoadingLabel has to be
// called as well.
void UITitlePopup::HideLoadingBar() { kLoadingBarBGSpr->SetActive(false); }

void UITitlePopup::SetLoadingBarValue(const std::string& text, float fill)
{
	ShowLoadingLabel(text);
	kLoadingBarSpr->SetValue(fill);
}

void UITitlePopup::SetVisibleDownloadLoopObj(bool isVisible) { kDownloadLoopObj->SetActive(isVisible); }

void UITitlePopup::EnableDownloadFinish()
{
	kDownloadFinishObj->SetActive(true);
	kRightTopObj->SetActive(true);
	kVideoSkipBtn->SetActive(true);
	// Clearing the cache and changing the account are not offered while the film runs on.
	SetTopBtns(false);
}

void UITitlePopup::DisableDownloadFinish(bool isReadyToPlay)
{
	kDownloadFinishObj->SetActive(false);
	kVideoSkipBtn->SetActive(false);
	kRightTopObj->SetActive(true);
	// The two buttons come back only if the game is ready to play; otherwise they stay hidden
	// until ShowTopBtns.
	SetTopBtns(isReadyToPlay);
}

void UITitlePopup::InitGyro()
{
	if (kGyroController)
		kGyroController->SetEnable(true);
	// Reaches the particle systems of the whole world, not just those of this popup.
	for (ParticleSystem* effect : GetWorld().FindAll<ParticleSystem>())
		effect->Play(false);
}

// Touches ------------------------------------------------------------------------------------------------------------

void UITitlePopup::OnClick_StartBtn()
{
	if (TitleUIManager* title = TitleUIManager::Instance())
		title->OnClick_Start();
}

void UITitlePopup::OnClick_Progress()
{
	TitleUIManager* title = TitleUIManager::Instance();
	if (!title)
		return;
	// The sound belongs to this button: UILawPopup calls the manager's OnClick_Progress as well,
	// and does without it.
	title->PlaySound(eTitleSoundType::TOUCH_START);
	title->OnClick_Progress();
}

void UITitlePopup::OnClick_RePatch()
{
	CommonUIManager::Instance().ShowSystemYesNo(
		Text("NoticeTitle"), Text("ManageAccount_ClearCacheData_Desc"), [this] { StartTask(RePatch()); }, {});
}

Task UITitlePopup::RePatch()
{
	{
		const auto block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
		// Loaded content is released before its files are deleted, so the order matters. The block
		// covers both and ends with this scope, before the scene is loaded anew.
		co_await AddressableMgr::Instance().Release();
		GetWorld().Get<Assets>().ClearWholeCache();
		co_await NextFrame();
	}
	AppMgr::Instance().LoadScene(eSceneType::Title);
}

void UITitlePopup::OnClick_AccountConnectBtn()
{
	if (TitleUIManager* title = TitleUIManager::Instance())
		title->OnClick_AccountConnect();
}

void UITitlePopup::OnClick_VideoSkip()
{
	// The member is emptied before the call, so a second touch does nothing, and a callback that
	// sets a new one does not lose it.
	if (const auto callback = std::exchange(_callbackVideoSkip, nullptr))
		callback();
}

void UITitlePopup::AddQACommand(bool isRight)
{
	_qaCommands.push_back(isRight);
	// The whole list must match from its first touch: one wrong touch spoils it until
	// QACommnad_Clear empties it.
	if (_qaCommands == kShowsDevice)
		kQALabel->SetText(Sha256(Platform::Inst().GetDeviceUniqueID())); // as the list of devices that are let in names it
}

void UITitlePopup::QACommnad_Clear()
{
	_qaCommands.clear();
	kQALabel->SetText("");
}
