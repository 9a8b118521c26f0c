#include "game/ui/lobby/main/UIMainPopup.h"

#include "game/base/FSaveData.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnLock.h"
#include "game/screens/Bars.h"
#include "game/services/SoundManager.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/DoubleTap.h"
#include "game/ui/lobby/ContentNews.h"
#include "game/ui/lobby/LobbyEntry.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/lobby/buffs/AccountBuffs.h"
#include "game/ui/lobby/main/LobbyEntrySequence.h"
#include "game/ui/lobby/main/LobbyNews.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/shop/OfferPopups.h"
#include "game/ui/shop/UIShopPopup.h"
#include "game/ui/tutorial/TutorialRunner.h"

static constexpr double kAfterMidnight = 3; // seconds, so that the day's bonus is due everywhere

// Life ---------------------------------------------------------------------------------------------------------------

void UIMainPopup::InitComponent()
{
	_toggle.Cancel();
	_isMenuShown = true;
	kBlockObj->SetActive(false);
	Characters().StopCharacterVoice();
	Characters().StopCharacterAnim();
	for (Object* button : { kPassBtn, kEventBtn })
		ShowSideButton(*button, false);
	GameInfo::Mutable().RefreshBookReleaseTimeNum();
	if (const LobbyUIManager* lobby = LobbyUIManager::Instance())
		SoundManager::Instance().PlayUIBgmByTID(lobby->GetCurrentBGMID());
}

void UIMainPopup::Renewal()
{
	kAccountPanel->Renewal();
	Owner().FindInTree<UIAccountBuffBar>(true)->Renewal();
	Owner().Find<MainNotices>()->Renewal();
	Owner().Find<MainLocks>()->Renewal();
	kBannerUnit->Init(GetLobbyBannerList(GameInfo::Instance(), eBannerType::Lobby_Rolling));
	ShowSideButton(*kBondStoryBtn, FindNewBondStory(GameInfo::Instance()) != nullptr);
	SetSurprisePackageTimer();
}

void UIMainPopup::ReEnable()
{
	FComponent::ReEnable();
	StartTask(IgnoreSecondTap()); // the options lie under a page's home button, the profile under its way back
	if (!_isMenuShown)
		TopBarUnit()->PlayAnimation(true);
	InitComponent();
	Renewal();
	CheckLobbyEntry(false);
}

/// Not in InitComponent: after a cut scene the screens come back without it.
void UIMainPopup::OnActivated()
{
	StartRoutine(TimerTask());
	if (LobbyUIManager* lobby = LobbyUIManager::Instance())
		lobby->SetActiveBG(true);
}

void UIMainPopup::OnDeactivated()
{
	if (LobbyUIManager* lobby = LobbyUIManager::Instance(); lobby && !GetWorld().IsQuitting())
		lobby->SetActiveBG(false);
}

/// They take turns, also after a restart, or the player would hear the same sentence at every return.
static DravixUnit* FindGreeter(const LobbyUIManager& lobby)
{
	std::vector<int> pupils;
	for (const LobbyUnitPosData& place : lobby.GetCurrentThemaData().PosList)
		if (place.TID != 0)
			pupils.push_back(place.TID);
	if (pupils.empty())
		return lobby.GetFirstModel();
	const GameInfo& info = GameInfo::Instance();
	const std::string lastKey = "LobbyGreeter." + std::to_string(info.UserData.UUID);
	const auto last = std::ranges::find(pupils, info.Settings.Store().GetInt(lastKey, 0));
	const int next = last == pupils.end() || last + 1 == pupils.end() ? pupils.front() : *(last + 1);
	info.Settings.Store().SetInt(lastKey, next);
	DravixUnit* greeter = lobby.FindModel(next);
	return greeter ? greeter : lobby.GetFirstModel();
}

/// The greeting first, and at later turns what he also says to a touch, or few pupils would soon repeat themselves.
static int NextGreeting(int unitId)
{
	const GameInfo& info = GameInfo::Instance();
	const std::string lastKey = Format("LobbyGreeting.{0}.{1}", info.UserData.UUID, unitId);
	const int last = info.Settings.Store().GetInt(lastKey, LobbyCharacterTouch::kLastTouchLine);
	int next = last < LobbyCharacterTouch::kLastTouchLine ? last + 1 : LobbyCharacterTouch::kGreeting;
	if (next == LobbyCharacterTouch::kFirstTouchLine) // which is about being touched
		next++;
	info.Settings.Store().SetInt(lastKey, next);
	return next;
}

TaskHandle UIMainPopup::CheckLobbyEntry(bool isPlayVoice)
{
	LobbyEntrySteps steps;
	steps.checked = [this](bool isShowPass, bool isEvent) {
		ShowSideButton(*kPassBtn, isShowPass);
		ShowSideButton(*kEventBtn, isEvent);
		Renewal(); // the checks may have brought mail, missions or another portrait
	};
	steps.isScreenAtRest = [this] { return !IsPlayAnimtion(); };
	if (isPlayVoice)
		steps.greet = [this] {
			const LobbyUIManager* lobby = LobbyUIManager::Instance();
			if (DravixUnit* greeter = lobby ? FindGreeter(*lobby) : nullptr)
				Characters().PlayCharacterVoice(*greeter, NextGreeting(greeter->TableId));
		};
	steps.reviewAddress = reviewAddress;
	return _lobbyCheck.Start(RunLobbyEntry(std::move(steps)));
}

void UIMainPopup::ShowSideButton(Object& button, bool isShown)
{
	button.SetActive(isShown);
	kSideGrid->RepositionLater();
}

void UIMainPopup::SetSurprisePackageTimer()
{
	const GameInfo& info = GameInfo::Instance();
	const DateTime end = info.UserData.SuddenPackageBuyEndTime;
	const bool isOffered = GetCurrentServerTime(info) < end;
	ShowSideButton(*kSurprisePackageBtn, isOffered);
	kSurprisePackageNoticeObj->SetActive(IsSurpriseUnseen(info));
	if (isOffered)
		kSurprisePackageRemainTimeLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxSeconds, end, true));
}

Task UIMainPopup::TimerTask()
{
	const GameInfo& info = GameInfo::Instance();
	DateTime midnight = GetTomorrowTime(info);
	while (true)
	{
		co_await RealSeconds(1);
		SetSurprisePackageTimer();
		// A new day greets whoever stands here as if he had just come in. He may have slept meanwhile, and the machine with him.
		const bool isInView = _isMenuShown && Manager().GetLastActiveUI() == this && !_lobbyCheck.IsRunning();
		if (isInView && GetCurrentServerTime(info) > midnight.AddSeconds(kAfterMidnight))
		{
			midnight = GetTomorrowTime(info);
			CheckLobbyEntry(false);
		}
		else if (isInView && !TutorialRunner::Instance().IsPlaying())
			TellOfClub(info);
	}
}

// The menu as a whole ------------------------------------------------------------------------------------------------

void UIMainPopup::SetFade(bool isFadeIn)
{
	const float alpha = isFadeIn ? 1 : fFadeOutValue;
	kMenuPanel->SetAlpha(alpha);
	TopBarUnit()->SetAlpha(alpha);
	if (isFadeIn)
		StartTask(IgnoreSecondTap()); // the way to battle lies under the editor's OK
}

void UIMainPopup::OnClick_UIToggle()
{
	if (!CanClick())
		return;
	PlayAnimtion("OUT_MainPopup");
	TopBarUnit()->PlayAnimation(false);
	_isMenuShown = false;
	kBlockObj->SetActive(true);
}

void UIMainPopup::OnClick_BlockBtn()
{
	if (!_isMenuShown && !IsPlayAnimtion())
		_toggle.Start(UIToggleActive());
}

Task UIMainPopup::UIToggleActive()
{
	PlayAnimtion("IN_MainPopup");
	TopBarUnit()->PlayAnimation(true);
	co_await Until([this] { return !IsPlayAnimtion(); });
	_isMenuShown = true;
	kBlockObj->SetActive(false);
}

// Its entries --------------------------------------------------------------------------------------------------------

void UIMainPopup::OnClick_Menu(eScreen screen)
{
	if (!CanClick())
		return;
	// The routing knows the locks, the arena's seasons and the tabs to begin with.
	if (LobbyUIManager* lobby = LobbyUIManager::Instance(); lobby && LobbyUIManager::IsDestination(screen))
		lobby->DirectMoveUI(screen);
	else
		Manager().ShowUI(screen);
}

void UIMainPopup::OnClick_BGChange()
{
	if (!CanClick())
		return;
	Characters().StopCharacterVoice();
	Manager().ShowUI(eScreen::LobbyEditPopup);
}

void UIMainPopup::OnClick_Attendance() { _lobbyCheck.Start(ShowAttendance()); }

void UIMainPopup::OnClick_Notice()
{
	ShowWebViewPopup(eWebURLType::NoticeLobby);
	StartTask(MarkNoticesAsSeen(GameInfo::Instance()));
}

void UIMainPopup::OnClick_Shop()
{
	if (!CanClick())
		return;
	const StoreRow* free = FindFreeProduct(GameInfo::Instance()); // the button's red dot speaks of it
	const eStoreSubType tab = free ? free->StoreSubType : eStoreSubType::Shop_Special;
	Manager().ShowUI<UIShopPopup>([tab](UIShopPopup& shop) { shop.SetData(tab); });
}

void UIMainPopup::OnClick_Event() { ShowRunningEvent(GameInfo::Instance()); }

void UIMainPopup::OnClick_BondStory()
{
	const GameInfo& info = GameInfo::Instance();
	if (const RelationRef bond = FindNewBondStory(info))
		OfferBondStory(info, bond);
}
