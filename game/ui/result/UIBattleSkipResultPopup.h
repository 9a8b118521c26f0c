/// The result of an instant clear: experience and rewards, without a battle. Empties `RewardList`.
#pragma once

#include "game/ui/common/rewards/RevealPopup.h"
#include "game/ui/result/ResultSlots.h"

class UIBattleSkipResultPopup : public RevealPopup
{
	FIELDS(UIBattleSkipResultPopup, kUserEXPRoot, kUserRankLabel, kUserRankUpObj, kUserGetExpLabel, kUserExpGaugeUnit,
		kUnitExpGrid, kUnitExpUnitSlot, kRewardList)

public:
	/// `closed` runs when the player has closed it, after the rank-up popup has been opened.
	void SetData(std::function<void()> closed);
	void InitComponent() override;

private:
	void SetUserExp(const ExpData& gain);

	Object *kUserEXPRoot = nullptr, *kUserRankUpObj = nullptr;
	Label *kUserRankLabel = nullptr, *kUserGetExpLabel = nullptr;
	UIGaugeUnit* kUserExpGaugeUnit = nullptr;
	Grid* kUnitExpGrid = nullptr;
	std::vector<UIBattleResultUnitSlot*> kUnitExpUnitSlot;
	std::vector<UIItemListSlot*> kRewardList;
};
