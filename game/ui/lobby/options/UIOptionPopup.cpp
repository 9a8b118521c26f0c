/*
 * Runs the settings screen around one working copy, which is spread over the tabs' units and
 * widgets. OnAwake connects the units before LoadLocalData first fills them, since a sound unit
 * needs its channel to load. InitComponent loads the copy and settles which tab is open, and
 * Renewal shows that tab. OK goes through SaveLocalData, while Cancel loads the stored values
 * again.
 */
#include "game/ui/lobby/options/UIOptionPopup.h"

#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/core/Languages.h"
#include "game/requests/AccountRequests.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Screen.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/common/CloseEdited.h"
#include "game/ui/common/Messages.h"
#include "game/ui/story/ScenarioMgr.h"

using enum eOptionTabType;

void UIOptionPopup::OnAwake()
{
	using enum eSAVETYPE;
	static constexpr UIOptionSoundUnit::Channel kChannels[] = {
		{ eSndType::Master, Sound_Master_Flag, Sound_Master },
		{ eSndType::BGM, Sound_BGM_Flag, Sound_BGM },
		{ eSndType::SE, Sound_SE_Flag, Sound_SE },
		{ eSndType::Voice, Sound_Voice_Flag, Sound_Voice },
	};
	// Channels and sound units pair by index, so kSoundList must follow the order of kChannels.
	for (size_t i = 0; i < std::size(kChannels); i++)
		kSoundList.at(i)->Connect(kChannels[i]);
	kGraphicsRoot->Connect();
	kNotiRoot->Connect();
	kOptionMainTab->EventCallBack = [this](int index, SelectEvent cause) {
		const auto tab = static_cast<eOptionTabType>(index);
		// The cause is tested first, so only a click changes the open tab. A click on the tab
		// already open redraws nothing.
		if (cause == SelectEvent::Click && std::exchange(_selOptType, tab) != tab)
			Renewal();
		return true;
	};
}

/// For the account tab. After an error the popup opens with what is known.
Task UIOptionPopup::WaitShowCheck()
{
	const Reply links = co_await Send_ReqLinkAccountList();
	if (links && GameInfo::Instance().UserData.AccountCode.empty())
		co_await Send_ReqAccountCode();
}

bool UIOptionPopup::HasTab(eOptionTabType tab) const
{
	if (tab == Account)
		return static_cast<bool>(kAccountRoot);
	// For the store tab this also collects the links that its page draws later. The range test
	// relies on the order of eOptionTabType.
	return tab == CrossGamesStore ? kCrossRoot->SetCrossGameLinkTable() : tab >= Graphics && tab <= Language;
}

void UIOptionPopup::InitComponent()
{
	LoadLocalData();
	kAccountBtn->SetActive(HasTab(Account));
	kCrossGameBtn->SetActive(HasTab(CrossGamesStore));
	kOptionMainTab->Owner().Find<Grid>()->Reposition();
	// A tab asked for through SetData may not exist here, such as the store tab without a running
	// link.
	if (!HasTab(_selOptType))
		_selOptType = Graphics;
	kOptionMainTab->SetTab(static_cast<int>(_selOptType));
}

void UIOptionPopup::Renewal()
{
	kSoundRoot->SetActive(_selOptType == Sound);
	kNotiRoot->SetActive(_selOptType == Noti);
	kLanguageRoot->SetActive(_selOptType == Language);
	kBaseOKBtn->SetActive(_selOptType != CrossGamesStore);
	kBaseCancelBtn->SetActive(_selOptType != CrossGamesStore);
	// Only these pages need a redraw. The sound, notification and language tabs keep their state
	// in their widgets, which LoadLocalData sets.
	const std::pair<eOptionTabType, OptionPage*> pages[] = { { Graphics, kGraphicsRoot }, { Account, kAccountRoot.Get() },
		{ CrossGamesStore, kCrossRoot } };
	for (const auto& [tab, page] : pages)
	{
		SetActive(page, tab == _selOptType);
		if (page && tab == _selOptType)
			page->Renewal();
	}
}

/// A volume that was only tried must not outlive the popup.
void UIOptionPopup::OnDeactivated()
{
	if (!GetWorld().IsQuitting())
		for (UIOptionSoundUnit* channel : kSoundList)
			channel->Load();
}

// The working copy ----------------------------------------------------------------------------------------------------

void UIOptionPopup::LoadLocalData()
{
	kGraphicsRoot->Load();
	for (UIOptionSoundUnit* channel : kSoundList)
		channel->Load();
	kNotiRoot->Load();
	kLanguageTab->SetTab(static_cast<int>(FLocalizeString::Instance().Language()));
}

bool UIOptionPopup::HasChanges() const
{
	return kGraphicsRoot->HasChanges() || kNotiRoot->HasChanges() ||
		std::ranges::any_of(kSoundList, &UIOptionSoundUnit::HasChanges) ||
		kLanguageTab->kSelectTab != static_cast<int>(FLocalizeString::Instance().Language());
}

void UIOptionPopup::CloseUI() { CloseEdited(*this, HasChanges()); }

Task UIOptionPopup::SaveLocalData()
{
	// Held until the coroutine ends, so it also covers the waits for the language tables.
	const auto block = CommonUIManager::Instance().HoldBlock();
	kGraphicsRoot->Save();
	for (UIOptionSoundUnit* channel : kSoundList)
		channel->Save();
	bool changesTopics = kNotiRoot->Save();
	// The units have only set their values so far; this one call saves them together.
	FSaveData::Instance().Save();
	const auto language = static_cast<eLANGUAGE>(kLanguageTab->kSelectTab);
	if (language != FLocalizeString::Instance().Language())
	{
		co_await InitLocalize(language, true);
		FLocalizeString::Instance().SaveLanguage();
		co_await ScenarioMgr::Instance().LoadTable(language);
		changesTopics = true; // they carry the language
	}
	// Asked once at the end, so a change of both language and notifications subscribes only once.
	if (changesTopics)
		AnalyticsManager::Instance().ReSubscribeFCM();
}

Task UIOptionPopup::SaveAndTell()
{
	co_await SaveLocalData();
	co_await Until([] { return !FSaveData::Instance().Store().IsBehind(); }); // a full disk has a message of its own
	ShowToast(Text("MainOption_SaveDesc"));
}

Task UIOptionPopup::SaveAndGoToTitle()
{
	co_await SaveLocalData();
	GameInfo::Mutable().MoveToTitle();
}

void UIOptionPopup::OnClick_OkBtn()
{
	// A preset can change this too: from a stored character quality of 1, preset 0 asks first,
	// while preset 2 keeps 1 and saves at once.
	if (!kGraphicsRoot->ChangesCharacterQuality())
	{
		_saving.Start(SaveAndTell());
		return;
	}
	AskConfirm(
		Text("NoticeTitle"), Text("MainOption_SaveCharacterQuality_Desc"), [this] { _saving.Start(SaveAndGoToTitle()); },
		[this] { OnClick_CancelBtn(); });
}

void UIOptionPopup::OnClick_CancelBtn()
{
	LoadLocalData();
	// The graphics unit's Load changes only its values, so its bars need this redraw.
	Renewal();
}
