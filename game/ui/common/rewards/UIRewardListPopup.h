/// What a stage or a box can give, with drop rates or amounts.
#pragma once

#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/state/RewardData.h"
#include "game/state/SelectionData.h"
#include "game/ui/slots/UIItemListSlot.h"

// Pairs a reward's icon with its name in a row; the popup below holds the rewards and hands them
// to the rows by index. One of its setters has to run before InitComponent, which reads the kind
// and the list.
class UIRewardInfoListSlot : public FSlot
{
	FIELDS(UIRewardInfoListSlot, kItemSlot, kNameLabel)

public:
	void UpdateSlot(int index, const RewardInfoData& reward, bool isShowRate);

private:
	UIItemListSlot* kItemSlot = nullptr;
	Label* kNameLabel = nullptr;
};

class UIRewardListPopup : public FComponent
{
	FIELDS(UIRewardListPopup, kRateToggle, kItemFList, kEmpty)

public:
	void SetStageData(int stageId);
	void SetRandomTableData(const RewardData& box);

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	FToggle* kRateToggle = nullptr; // on shows amounts
	FList* kItemFList = nullptr;
	Object* kEmpty = nullptr;
	// Kind of the whole list: decides the title and whether rates can be shown.
	eREWARDTYPE _rewardType = eREWARDTYPE::RANDOM;
	std::vector<RewardInfoData> _rewardInfoList;
	bool _showsAmounts = false;
};
