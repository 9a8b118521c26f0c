/// One reward box on the way to a total, such as a chapter's stars. Template: Slot/ProgressRewardListSlot, 96 x 124.
#pragma once

#include "game/ui/slots/UIItemListSlot.h"

struct AchieveRow;

class UIProgressRewardListSlot : public FSlot
{
	FIELDS(UIProgressRewardListSlot, kItemListSlot, kNeedLabel, kEffectObj, kCheckObj)

public:
	using Callback = std::function<void(UIProgressRewardListSlot&)>;

	const AchieveRow* AchiveData = nullptr;
	bool IsRewarded = false;

	/// A tap calls back only while the reward waits; otherwise it explains the reward.
	void UpdateSlot(const AchieveRow& row, Callback callBack);

private:
	UIItemListSlot* kItemListSlot = nullptr;
	Label* kNeedLabel = nullptr;
	Object *kEffectObj = nullptr, *kCheckObj = nullptr;
};
