#include "game/title/TitleUIManager.h"

#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/core/AppMgr.h"
#include "game/core/AuthManager.h"
#include "game/core/Languages.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Widgets.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"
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
	_isTitleInit = true;
	SetTitleState(eTitleStateType::Init);
	AppMgr::Instance().InitScreenResolution();
	co_await FManager::Init();

	SoundManager::Instance().Init();
	PlayMusic(ClipOf(eTitleSoundType::BGM));
	AuthManager::Instance().Init();
	GetWorld().Get<Host>().SetStaysAwake(true);

	ChooseLanguage();
	if (kTitleCutScene_AOS)
	{
		kTitleCutScene_AOS->Owner().SetActive(true);
		kTitleCutScene_AOS->Play();
	}
	StartTask(VersionCheck());
}

static void Remember(eLANGUAGE language)
{
	FSaveData::Instance().SetValue(eSAVETYPE::LANGUAGE, static_cast<int>(language));
	FSaveData::Instance().Save();
}

/// The player's choice, or that of the build, or else that of the device.
void TitleUIManager::ChooseLanguage()
{
	FSaveData& saved = FSaveData::Instance();
	eLANGUAGE language = eLANGUAGE::ENG;
	if (saved.HasKey(eSAVETYPE::LANGUAGE))
		language = static_cast<eLANGUAGE>(saved.GetValueToInteger(eSAVETYPE::LANGUAGE, 0));
	else
	{
		const eInitLanguage initial = AppMgr::Instance().ConfigData._initLanguage;
		_isFirstStart = initial == eInitLanguage::System;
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
			case eSystemLanguage::Chinese:
			case eSystemLanguage::ChineseTraditional:
				language = eLANGUAGE::CHT;
				break;
			case eSystemLanguage::English:
			case eSystemLanguage::Other:
				break;
			}
		if (!_isFirstStart) // else the player is asked first
			Remember(language);
	}
	InitLocalize_Title(language);
}

/// Only at the very first start. Whoever closes the question keeps the language of his device.
Task TitleUIManager::AskLanguage()
{
	if (!std::exchange(_isFirstStart, false))
		co_return;
	co_await ShowUI<UILanguageSelectPopup>([present = FLocalizeString::Instance().Language()](UILanguageSelectPopup& popup) {
		popup.SetData(present, [](eLANGUAGE chosen) { InitLocalize_Title(chosen); });
	});
	co_await Until([this] { return !IsActiveUI<UILanguageSelectPopup>(); });
	Remember(FLocalizeString::Instance().Language());
}

Task TitleUIManager::ShowTitle()
{
	if (_titlePopup && IsActiveUI<UITitlePopup>())
		co_return;
	co_await ShowUI<UITitlePopup>();
	_titlePopup = GetActiveUI<UITitlePopup>();
	if (!_titlePopup)
		throw std::runtime_error("The title screen could not be shown.");
}

bool TitleUIManager::CheckNetwork() const { return GetWorld().Get<Host>().Reachability() != eReachability::None; }

// Sounds -------------------------------------------------------------------------------------------------------------

AudioClipPtr TitleUIManager::ClipOf(eTitleSoundType sound) const
{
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

void TitleUIManager::OnClick_Start()
{
	PlaySound(eTitleSoundType::TOUCH_START);
	StartLogin(Load_AutoLoginData());
}

void TitleUIManager::OnClick_Progress()
{
	if (FSaveData::Instance().GetValueToBoolean(eSAVETYPE::TERMSOFUSE, false))
		_titlePopup->HideTouchToStartProgress();
	if (std::exchange(_isServerChanged, false))
		StartTask(VersionCheck());
	else
		NextTermsOfUse();
}
