/// What a stage or a box can give, with drop rates or amounts.
#pragma once

#include "game/state/RewardData.h"
#include "game/state/SelectionData.h"
#include "game/ui/framework/FList.h"
#include "game/ui/framework/FTab.h"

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
	eREWARDTYPE _rewardType = eREWARDTYPE::RANDOM;
	std::vector<RewardInfoData> _rewardInfoList;
	bool _showsAmounts = false;
};
