/// The lobby's main screen: the menu that leads to every other screen, around the characters on their 3D theme.
///
/// Its object also carries MainNotices, MainLocks and LobbyCharacterTouch. LobbyEntrySequence.h has what it shows on entering.
#pragma once

#include "engine/widget/Panel.h"
#include "game/screens/FComponent.h"
#include "game/ui/common/UIBannerRollingUnit.h"
#include "game/ui/lobby/main/LobbyCharacterTouch.h"
#include "game/ui/lobby/main/MainPanels.h"

class Grid;

class UIMainPopup : public FComponent
{
	FIELDS(UIMainPopup, kAccountPanel, kBannerUnit, kSideGrid, kSurprisePackageBtn, kSurprisePackageNoticeObj,
		kSurprisePackageRemainTimeLabel, kPassBtn, kEventBtn, kBondStoryBtn, kMenuPanel, kBlockObj, fFadeOutValue, reviewAddress)
	OPERATIONS(UIMainPopup, OnClick_Menu, OnClick_UIToggle, OnClick_BlockBtn, OnClick_BGChange, OnClick_Attendance,
		OnClick_Notice, OnClick_Shop, OnClick_Event, OnClick_BondStory)

public:
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;
	bool IsBackButton() override { return false; }

	/// Starts the entry sequence, and ends a run that is still going.
	TaskHandle CheckLobbyEntry(bool isPlayVoice);
	/// Dims the menu and the top bar, or brings them back.
	void SetFade(bool isFadeIn);
	LobbyCharacterTouch& Characters() const { return *Owner().Find<LobbyCharacterTouch>(); }

	/// Opens a screen that needs no data from here, unless it is locked.
	void OnClick_Menu(eScreen screen);
	void OnClick_BGChange();
	/// Unless the player has hidden it.
	bool IsMenuShown() const { return _isMenuShown; }
	/// Brings the hidden menu back.
	void OnClick_BlockBtn();

protected:
	void OnActivated() override;
	void OnDeactivated() override;

private:
	bool CanClick() const { return _isMenuShown && !IsPlayAnimtion(); }
	void OnClick_UIToggle();
	void OnClick_Attendance();
	void OnClick_Notice();
	void OnClick_Shop();
	void OnClick_Event();
	void OnClick_BondStory();
	Task UIToggleActive();
	void SetSurprisePackageTimer();
	Task TimerTask();
	void ShowSideButton(Object& button, bool isShown);

	MainAccountPanel* kAccountPanel = nullptr;
	UIBannerRollingUnit* kBannerUnit = nullptr;
	Grid* kSideGrid = nullptr;
	Object* kSurprisePackageBtn = nullptr;
	Object* kSurprisePackageNoticeObj = nullptr;
	Label* kSurprisePackageRemainTimeLabel = nullptr;
	Object* kPassBtn = nullptr;
	Object* kEventBtn = nullptr;
	Object* kBondStoryBtn = nullptr;
	Panel* kMenuPanel = nullptr;
	Object* kBlockObj = nullptr; // catches the touch that brings a hidden menu back
	float fFadeOutValue = 0;
	std::string reviewAddress;

	bool _isMenuShown = true;
	TaskSlot _lobbyCheck;
	TaskSlot _toggle;
};
