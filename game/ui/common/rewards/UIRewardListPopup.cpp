/*
 * Lists what a stage or a random table can give. A setter stores the rewards and their kind,
 * InitComponent resets the toggle and rebuilds the rows, and Renewal sets the title and redraws
 * the rows. The rows read _rewardInfoList through callbacks connected in OnAwake, so a setter by
 * itself changes nothing on screen.
 */
#include "game/ui/common/rewards/UIRewardListPopup.h"

#include "game/rules/Names.h"
#include "game/rules/Rewards.h"
#include "game/rules/StageDrops.h"

void UIRewardInfoListSlot::UpdateSlot(int index, const RewardInfoData& reward, bool isShowRate)
{
	kItemSlot->UpdateSlot_RewardInfo(index, reward, isShowRate);
	kNameLabel->SetText(GetRewardName(GameInfo::Instance(), static_cast<eREWARDTYPE>(reward.Type), reward.Index));
}

void UIRewardListPopup::SetStageData(int stageId)
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow* stage = info.GameTable->FindStage(stageId);
	// Stage drops count as random, so the toggle is shown and the rows start with rates.
	_rewardType = eREWARDTYPE::RANDOM;
	// An unknown stage leaves the list empty, which makes InitComponent show kEmpty.
	_rewardInfoList = stage ? GetStageDropList(info, *stage) : std::vector<RewardInfoData>();
}

void UIRewardListPopup::SetRandomTableData(const RewardData& box)
{
	_rewardType = box.Type;
	_rewardInfoList = GetRewardInfoList(GameInfo::Instance().GameTable->FindAllRandom(box.Index), box.Type);
}

void UIRewardListPopup::OnAwake()
{
	kItemFList->Connect([this] { return _rewardInfoList.size(); },
		[this](UIRewardInfoListSlot& row, int index) {
			// Nothing in a package or a choice is left to chance, so those show amounts.
			const bool showsRate = _rewardType == eREWARDTYPE::RANDOM && !_showsAmounts;
			row.UpdateSlot(index, _rewardInfoList[static_cast<size_t>(index)], showsRate);
		});
	kRateToggle->EventCallBack = [this](int state, SelectEvent cause) {
		_showsAmounts = state == FToggle::ON;
		// For any other cause only the flag changes; InitComponent refreshes the rows itself after
		// it has set the toggle.
		if (cause == SelectEvent::Click)
			kItemFList->RefreshNotMoveAllItem();
		return true;
	};
}

void UIRewardListPopup::InitComponent()
{
	kRateToggle->SetActive(_rewardType == eREWARDTYPE::RANDOM);
	kRateToggle->SetToggle(false);
	_showsAmounts = false;
	// Must follow the reset of _showsAmounts, which the rows read.
	kItemFList->RefreshAllItem();
	kEmpty->SetActive(_rewardInfoList.empty());
}

void UIRewardListPopup::Renewal()
{
	using enum eREWARDTYPE;
	kTitleLabel->SetKey(_rewardType == SELECT ? "RewardInfoTitle_Select"
			: _rewardType == PACKAGE          ? "RewardInfoTitle_Package"
											  : "RewardInfoTitle");
	kItemFList->RefreshNotMoveAllItem();
}
