/// Presents one of three pupils at a time, with arrows to step through them. No flow opens it yet, and its entries
/// have neither texts nor voices.
#pragma once

#include "game/screens/FComponent.h"

class UILoadTipPopup : public FComponent
{
	FIELDS(UILoadTipPopup, kPortraitList, kNameLabel, kCvLabel, kIllustLabel, kTalkLabel, kTextList)
	OPERATIONS(UILoadTipPopup, OnClick_Arrow_LBtn, OnClick_Arrow_RBtn, OnClick_CvPlayBtn)

public:
	void InitData() override { _charid = 1; }
	void Renewal() override;
	bool IsBackButton() override { return false; }

private:
	void Step(int step);
	void OnClick_Arrow_LBtn() { Step(-1); }
	void OnClick_Arrow_RBtn() { Step(1); }
	void OnClick_CvPlayBtn() {}

	std::vector<Object*> kPortraitList;
	Label *kNameLabel = nullptr, *kCvLabel = nullptr, *kIllustLabel = nullptr, *kTalkLabel = nullptr, *kTextList = nullptr;
	int _charid = 1; // counts from 1
};
