/// The roguelite's start screen and its card choice. The client keeps no state of a run, so each asks the server when it opens;
/// offline there is no run.
#pragma once

#include "engine/widget/Grid.h"
#include "game/screens/Screen.h"
#include "game/ui/slots/HoldableSlot.h"

class UIRougeliteStartResetPopup : public FComponent
{
	FIELDS(UIRougeliteStartResetPopup, kEndTimeLabel, kResetBtn)
	OPERATIONS(UIRougeliteStartResetPopup, OnClick_SelectBtn, OnClick_ResetBtn)

public:
	Task WaitShowCheck() override;
	void Renewal() override;

private:
	void OnClick_SelectBtn() { Manager().ShowUI(eScreen::RogueliteSelectCardPopup); }
	void OnClick_ResetBtn();
	Task Reset();

	Label* kEndTimeLabel = nullptr;
	Object* kResetBtn = nullptr;
	DateTime _endTime; // not set without a run
};

class UIRogueliteCardSlot : public FSlot
{
	FIELDS(UIRogueliteCardSlot, kIconTex, kRareSpr, kRareLabel, kNameLabel, kDescLabel)
	OPERATIONS(UIRogueliteCardSlot, OnClick_Slot)

public:
	void UpdateSlot(const RogueliteCardRow& card, std::function<void()> onPick);

private:
	void OnClick_Slot() { Notify(_onPick); }

	Picture* kIconTex = nullptr;
	Sprite* kRareSpr = nullptr;
	Label *kRareLabel = nullptr, *kNameLabel = nullptr, *kDescLabel = nullptr;
	std::function<void()> _onPick;
};

class UIRogueliteSelectCardPopup : public FComponent
{
	FIELDS(UIRogueliteSelectCardPopup, kGrid, kCardList, kEmptyObj)

public:
	Task WaitShowCheck() override;
	void Renewal() override;

private:
	Task Pick(const RogueliteCardRow& card);

	Grid* kGrid = nullptr;
	std::vector<UIRogueliteCardSlot*> kCardList;
	Object* kEmptyObj = nullptr;
	std::vector<const RogueliteCardRow*> _offer;
};
