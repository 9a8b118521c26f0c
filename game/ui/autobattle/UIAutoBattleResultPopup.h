/// The summary of a run of repeated battles. Closing it ends the run, and returns to the mode's screen in the lobby.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/state/RewardData.h"
#include "game/state/UnitData.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/slots/UIItemListSlot.h"

class UIAutoBattleResultPopup : public FComponent
{
	FIELDS(UIAutoBattleResultPopup, kCountLabel, kTicketLabel, kAPGoodsUnit, kAPItemRoot, kAPItemListSlot, kUserEXPLabel,
		kUnitEXPLabel, kGoldLabel, kMaxLevelUnitCount, kMaxLevelUnitFList, kRewardFList, kRewardEmptyLabel)

public:
	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	Label *kCountLabel = nullptr, *kTicketLabel = nullptr, *kMaxLevelUnitCount = nullptr;
	Label *kUserEXPLabel = nullptr, *kUnitEXPLabel = nullptr, *kGoldLabel = nullptr;
	UIGoodsUnit* kAPGoodsUnit = nullptr;
	Object *kAPItemRoot = nullptr, *kRewardEmptyLabel = nullptr;
	UIItemListSlot* kAPItemListSlot = nullptr;
	FList *kMaxLevelUnitFList = nullptr, *kRewardFList = nullptr;
	std::vector<RewardData> _sortedList;
};
