/// A tall card with a picture, for modes, chapters and places. Template: Layout/Card.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/ui/slots/HoldableSlot.h"

class UICardUnit : public FSlot
{
	FIELDS(UICardUnit, kPictureTex, kNameLabel, kLineLabel, kLockObj, kLockLabel, kNoticeObj)
	OPERATIONS(UICardUnit, OnClick_Card)

public:
	struct Card
	{
		std::string picture; // its address
		std::string name;
		std::string line = {};
		std::string lock = {}; // what unlocks it; empty if it is open
		bool hasNotice = false;
		std::function<void()> onClick = {}; // also while it is locked
	};

	void UpdateSlot(const Card& card);

private:
	void OnClick_Card() { Notify(_onClick); }

	Picture* kPictureTex = nullptr;
	Label *kNameLabel = nullptr, *kLineLabel = nullptr, *kLockLabel = nullptr;
	Object *kLockObj = nullptr, *kNoticeObj = nullptr;
	std::function<void()> _onClick;
};
