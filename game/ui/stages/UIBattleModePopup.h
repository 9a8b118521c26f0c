/// The battle mode menu: a card for each mode, with its lock, red dot and campaign badge.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/screens/Screen.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"
#include "game/ui/slots/HoldableSlot.h"

class UIBattleModeBtnUnit : public FUnit
{
	FIELDS(UIBattleModeBtnUnit, kLockObj, kLockLabel, kNoticeObj, kNewEffObj)
	OPERATIONS(UIBattleModeBtnUnit, OnClickModeBtn)

public:
	struct Marks
	{
		std::string lock; // what unlocks it; empty if it is open
		bool isNotice = false;
		bool isNewStage = false;
	};

	void SetUnit(eBattleModeType mode, const Marks& marks, std::function<void(eBattleModeType)> callback);
	/// Also while it is locked: the menu says why.
	void OnClickModeBtn();

private:
	Object *kLockObj = nullptr, *kNoticeObj = nullptr;
	Label* kLockLabel = nullptr;
	Optional<Object> kNewEffObj;
	eBattleModeType _modeType{};
	std::function<void(eBattleModeType)> _callback;
};

class UIBattleModePopup : public FComponent
{
	FIELDS(UIBattleModePopup, kScrollView, kModeBtnList, kCampaignList)
	OPERATIONS(UIBattleModePopup, OnClick_RoguelitePreview)

public:
	void Renewal() override;
	void ReEnable() override;
	void OnClick_TutorialModeBtn(eBattleModeType mode) { kModeBtnList.at(static_cast<size_t>(mode))->OnClickModeBtn(); }

private:
	void FitLastRow();
	void OnClickModeBtnCallback(eBattleModeType mode);
	void OnClick_RoguelitePreview() { Manager().ShowUI(eScreen::RougeliteStartResetPopup); }

	ScrollView* kScrollView = nullptr;
	std::vector<UIBattleModeBtnUnit*> kModeBtnList;      // by eBattleModeType
	std::vector<UIGuerrillaCampaignUnit*> kCampaignList; // story, dungeon, weekday dungeon
};
