/*
 * Leads the title scene from its start to the login, and leaves the work to _checks, _patch and
 * _login, which call back for popups, state, film and sound. Init works once, while Begin may run
 * again: after a change of language, after a change on the patch server, or at a touch while the
 * state is still VersionCheck. Begin waits for the cut scene, asks for the language if needed,
 * checks the servers and then reads the content. ShowTitle sets _titlePopup, which most other
 * methods use without a test, so it has to come first.
 */
#include "game/title/TitleUIManager.h"

#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/core/AppMgr.h"
#include "game/core/AuthManager.h"
#include "game/core/Languages.h"
#include "game/screens/Widgets.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"
#include "game/title/UIAccountCodePopup.h"
#include "game/ui/common/UILanguageSelectPopup.h"

void TitleUIManager::OnSceneStart()
{
	AppMgr::Instance().SetSceneType(eSceneType::Title);
	FManager::OnSceneStart();
}

Task TitleUIManager::Init()
{
	if (_isTitleInit)
		co_return;
	// Set before the first wait, so that a second call during it returns at once.
	_isTitleInit = true;
	SetTitleState(eTitleStateType::Init);
	AppMgr::Instance().InitScreenResolution();
	co_await FManager::Init();

	SoundManager::Instance().Init();
	PlayMusic(ClipOf(eTitleSoundType::BGM));
	AuthManager::Instance().Init();
	GetWorld().Get<Host>().SetStaysAwake(true);

	ChooseLanguage();
	// Has to play before Begin starts, because HasSeenCutScene takes a cut scene that is not
	// playing for one that has ended.
	if (kTitleCutScene_AOS)
	{
		kTitleCutScene_AOS->Owner().SetActive(true);
		kTitleCutScene_AOS->Play();
	}
	StartTask(Begin());
}

/// One that has ended may stand at its beginning again.
bool TitleUIManager::HasSeenCutScene() const
{
	// The last tenth of a second counts as the end: one of 5 s is seen from 4.9 s on. Without a
	// cut scene there is nothing to wait for.
	return !kTitleCutScene_AOS || !kTitleCutScene_AOS->IsPlaying() ||
		kTitleCutScene_AOS->Time() >= kTitleCutScene_AOS->Duration() - 0.1f;
}

Task TitleUIManager::Begin()
{
	SetTitleState(eTitleStateType::VersionCheck);
	co_await ShowTitle();
	co_await Until([this] { return HasSeenCutScene(); });
	_titlePopup->InitGyro();
	// Passes at once unless _asksLanguage is set. It comes before the checks, so that their
	// messages are already in the chosen language.
	co_await AskLanguage();
	const bool isOpen = co_await _checks.Run();
	if (isOpen)
		co_await _patch.ReadContent();
}

// Language -----------------------------------------------------------------------------------------------------------

static void Remember(eLANGUAGE language)
{
	FSaveData::Instance().SetValue(eSAVETYPE::LANGUAGE, static_cast<int>(language));
	FSaveData::Instance().Save();
}

/// The player's choice, or that of the build, or else that of the device.
void TitleUIManager::ChooseLanguage()
{
	FSaveData& saved = FSaveData::Instance();
	// Stays for devices in English or in a language not listed below.
	eLANGUAGE language = eLANGUAGE::ENG;
	if (saved.HasKey(eSAVETYPE::LANGUAGE))
		language = static_cast<eLANGUAGE>(saved.GetValueToInteger(eSAVETYPE::LANGUAGE, 0));
	else
	{
		const eInitLanguage initial = AppMgr::Instance().ConfigData._initLanguage;
		_asksLanguage = initial == eInitLanguage::System;
		// The build's values lie one above those of eLANGUAGE, so 1 becomes language 0. System has
		// no counterpart there and must not get into this cast.
		if (initial != eInitLanguage::System)
			language = static_cast<eLANGUAGE>(static_cast<int>(initial) - 1);
		else
			switch (GetWorld().Get<Host>().GetDevice().language)
			{
			case eSystemLanguage::Korean:
				language = eLANGUAGE::KOR;
				break;
			case eSystemLanguage::Japanese:
				language = eLANGUAGE::JPN;
				break;
			case eSystemLanguage::Spanish:
				language = eLANGUAGE::ESP;
				break;
			case eSystemLanguage::ChineseSimplified:
				language = eLANGUAGE::CHS;
				break;
			// Chinese without a known script counts as traditional.
			case eSystemLanguage::Chinese:
			case eSystemLanguage::ChineseTraditional:
				language = eLANGUAGE::CHT;
				break;
			case eSystemLanguage::English:
			case eSystemLanguage::Other:
				break;
			}
		if (!_asksLanguage) // else the player is asked first
			Remember(language);
	}
	// Also done when the question is still to come, so that the popup itself has texts.
	InitLocalize_Title(language);
}

/// Whoever closes the question keeps the language of his device.
Task TitleUIManager::AskLanguage()
{
	// Taking the flag back keeps later runs of Begin from asking again; OnClick_Language sets it
	// anew.
	if (!std::exchange(_asksLanguage, false))
		co_return;
	co_await ShowUI<UILanguageSelectPopup>([present = FLocalizeString::Instance().Language()](UILanguageSelectPopup& popup) {
		popup.SetData(present, [](eLANGUAGE chosen) { InitLocalize_Title(chosen); });
	});
	// ShowUI is done once the popup stands, not once it is closed.
	co_await Until([this] { return !IsActiveUI<UILanguageSelectPopup>(); });
	// Saves whatever language is in force now, so a choice and a closed popup take the same way.
	Remember(FLocalizeString::Instance().Language());
}

// What is seen and heard ---------------------------------------------------------------------------------------------

Task TitleUIManager::ShowTitle()
{
	// Begin and the patch both call this, and a title that still stands is left alone.
	if (_titlePopup && IsActiveUI<UITitlePopup>())
		co_return;
	co_await ShowUI<UITitlePopup>();
	_titlePopup = GetActiveUI<UITitlePopup>();
	// Better to stop here than to go on with a null popup, which the callers would use at once.
	if (!_titlePopup)
		throw std::runtime_error("The title screen could not be shown.");
}

bool TitleUIManager::CheckNetwork() const { return GetWorld().Get<Host>().Reachability() != eReachability::None; }

void TitleUIManager::Ready_StartToTouch()
{
	// Takes back what TitleLogin showed when the login started.
	_titlePopup->HideTouchToLoading();
	_titlePopup->ShowTopBtns();
	_titlePopup->ShowTouchToStart();
}

void TitleUIManager::ShowFilm()
{
	if (!kVideoPlayerUnit)
		return;
	SoundManager::Instance().StopBgm(false);
	kVideoPlayerUnit->Show();
	// Nobody sees the scene behind it, and drawing that would slow the download down.
	if ((_behindFilm = Camera::FindMain(GetWorld())))
		_behindFilm->SetEnabled(false);
	PlayMusic(ResourceMgr::Instance().LoadResourceFromCache<AudioClip>(kVideoMusic));
}

Task TitleUIManager::WaitForSkip()
{
	if (!kVideoPlayerUnit)
		co_return;
	const Answer<> seen;
	// The callback holds a copy of the answer that is awaited below. It is set before the finish
	// display appears, so that an early touch is not lost.
	_titlePopup->SetCallback_VideoSkip([seen] { seen.Set(); });
	_titlePopup->EnableDownloadFinish();
	co_await seen;
	kVideoPlayerUnit->Pause();
	co_await Seconds(0.2f);
	_titlePopup->DisableDownloadFinish(true);
}

void TitleUIManager::HideFilm()
{
	// The patch calls this after errors too, when the film may never have started; the title music
	// then plays on undisturbed.
	if (!kVideoPlayerUnit || !kVideoPlayerUnit->IsActive())
		return;
	kVideoPlayerUnit->Hide();
	if (_behindFilm)
		_behindFilm->SetEnabled(true);
	PlayMusic(ClipOf(eTitleSoundType::BGM));
}

AudioClipPtr TitleUIManager::ClipOf(eTitleSoundType sound) const
{
	// The enum value is the place in kAudioClipList. A sound beyond the end of a short list gives
	// null, and PlayMusic then changes nothing.
	const auto index = static_cast<size_t>(sound);
	return index < kAudioClipList.size() ? ResourceMgr::Instance().LoadResourceFromCache<AudioClip>(kAudioClipList[index])
										 : nullptr;
}

void TitleUIManager::PlayMusic(const AudioClipPtr& clip) const
{
	if (clip)
		SoundManager::Instance().PlayBGMFadeIn(clip, kBGMFadeInDuration);
}

void TitleUIManager::PlaySound(eTitleSoundType titleSoundType, bool /*loop*/)
{
	SoundManager::Instance().PlaySnd(eSndType::SE, ClipOf(titleSoundType), eAudioMixerType::Master_SE_UI);
}

// Touches ------------------------------------------------------------------------------------------------------------

void TitleUIManager::OnEscape()
{
	// On the bare title the key does nothing.
	if (IsActiveUI<UIAccountCodePopup>() || IsActiveUI<UILanguageSelectPopup>())
		FManager::OnEscape();
}

void TitleUIManager::OnClick_Start()
{
	PlaySound(eTitleSoundType::TOUCH_START);
	StartLogin(Load_AutoLoginData());
}

void TitleUIManager::OnClick_Progress()
{
	// Without the consent the touch area stays, because GoOn will only show the terms again.
	if (FSaveData::Instance().GetValueToBoolean(eSAVETYPE::TERMSOFUSE, false))
		_titlePopup->HideTouchToStartProgress();
	// Asking clears the flag, so one change leads to one full run through Begin; otherwise the
	// patch goes on with what has arrived.
	if (_patch.TakeServerChange())
		StartTask(Begin());
	else
		_patch.GoOn();
}

void TitleUIManager::OnClick_Language()
{
	// Must be set before Begin runs, since AskLanguage takes it there.
	_asksLanguage = true;
	_titlePopup->HideTouchToStartProgress();
	StartTask(Begin()); // the content has texts of its own in each language
}

void TitleUIManager::OnClick_AccountConnect()
{
	// The patch is connecting. A second join would drop that one, which would be reported as a network error.
	if (_titleStateType == eTitleStateType::DravixReady && _patch.IsRunning())
		return;
	PlaySound(eTitleSoundType::UI_OPEN);
	StartTask(_login.ShowAccounts());
}

/// The account popup can be opened after a download, while the patch has not yet joined the login server.
bool TitleUIManager::CanLogIn() const
{
	// The last test covers the time after EnterGame has returned, when no login runs any more but
	// the next scene is still loading.
	return !_patch.IsRunning() && !_login.IsRunning() && !AppMgr::Instance().IsLoadingScene();
}

void TitleUIManager::StartLogin(std::optional<AccountLink> link)
{
	if (!CanLogIn())
		return;
	_titlePopup->HideTouchToStart();
	// The checks have not passed yet, so the touch repeats them. The link is dropped here, and a
	// later touch reads the saved login again.
	if (_titleStateType == eTitleStateType::VersionCheck)
		StartTask(Begin());
	else
		_login.Start(std::move(link));
}

void TitleUIManager::StartLoginWithNewAccount()
{
	// Unlike StartLogin, this does not repeat the checks; the call is simply ignored.
	if (!CanLogIn() || _titleStateType == eTitleStateType::VersionCheck)
		return;
	_titlePopup->HideTouchToStart();
	_login.StartAnew();
}

void TitleUIManager::OnSteamNetGetUserInfoFromAccountLink(const Reply& reply)
{
	// A failed link leaves a running login as it is.
	if (!reply)
		return;
	// Has to come first, because CanLogIn refuses while a login runs. OnClick_Start then reads the
	// saved login data afresh.
	_login.Cancel();
	OnClick_Start();
}
