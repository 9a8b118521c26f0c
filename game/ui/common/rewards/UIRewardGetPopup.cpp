/*
 * Presents rewards as revealing rows, taken from the shared notes or handed in by SetRewards.
 * InitComponent settles the list and looks for a core to wear, Renewal draws both, and
 * OnOpenAniEnd makes the rows and the wear button usable.
 */
#include "game/ui/common/rewards/UIRewardGetPopup.h"

#include "game/rules/ArtifactPlans.h"
#include "game/rules/Names.h"
#include "game/rules/Rewards.h"
#include "game/rules/SummonRules.h"
#include "game/ui/common/info/CoreInfoPopups.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/widgets/Fill.h"

void UIRewardGetPopup::InitData()
{
	RevealPopup::InitData();
	_titleText = "GetReward_Desc";
	_descText.clear();
	_givenTitle.reset();
}

void UIRewardGetPopup::SetRewards(std::string title, std::vector<RewardData> rewards)
{
	_givenTitle = std::move(title);
	_rewardList = std::move(rewards);
}

/// The first core that somebody lacks. Null without any.
static ArtifactRef FindWearable(const GameInfo& info, const std::vector<RewardData>& rewards)
{
	for (const RewardData& reward : rewards)
	{
		const ArtifactRef core = reward.Type == eREWARDTYPE::ARTIFACT ? info.GetArtifactData(reward.UID) : nullptr;
		if (core && FindUnitToWear(info, *core))
			return core;
	}
	return nullptr;
}

void UIRewardGetPopup::InitComponent()
{
	// A given title marks a given list. Otherwise the notes are emptied as they are read, so the
	// next popup won't show these rewards again.
	if (!_givenTitle)
		_rewardList = GetMergeRewardList(std::exchange(GameInfo::Notes().RewardList, {}));
	_wearable = OffersUse(*this) ? FindWearable(GameInfo::Instance(), _rewardList) : nullptr;
}

void UIRewardGetPopup::Renewal()
{
	kTitleLabel->SetText(_givenTitle ? *_givenTitle : Text(_titleText));
	const GameInfo& info = GameInfo::Instance();
	SetLabel_IsNullOrEmpty(kDescLabel, _descText);
	// News replaces any description. A single reward is named only if there is neither a
	// description nor a core to wear, because visible words would hide the wear button.
	if (const std::string news = GetJoinNews(info, _rewardList); !news.empty())
		ShowText(kDescLabel, news);
	else if (_rewardList.size() == 1 && _descText.empty() && !_wearable)
		ShowText(kDescLabel, GetRewardName(info, _rewardList[0].Type, _rewardList[0].Index));
	constexpr size_t kRoomBesideHost = 4;
	// Hidden from the fifth reward on, to make room for the rows.
	Owner().FindChild("Host")->SetActive(_rewardList.size() <= kRoomBesideHost);
	GrowRows(kRewardList, _rewardList.size(), [this](UIItemListSlot& row, size_t i) {
		row.UpdateSlot_RewardData(static_cast<int>(i), _rewardList[i]);
		// Rows can't be tapped until the reveal is over; OnOpenAniEnd enables them without another
		// Renewal.
		row.SetButtonEnable(IsRevealed());
	});
	ArrangeRows();
	ShowWearButton();
}

/// Words take its place.
void UIRewardGetPopup::ShowWearButton() { kWearBtn->SetActive(_wearable && IsRevealed() && !kDescLabel->Owner().IsActiveSelf()); }

void UIRewardGetPopup::OnClick_Wear()
{
	CloseUI();
	ShowToWear(_wearable);
}

void UIRewardGetPopup::OnOpenAniEnd()
{
	// Must come first, as ShowWearButton depends on IsRevealed.
	RevealPopup::OnOpenAniEnd();
	for (UIItemListSlot* row : kRewardList)
		row->SetButtonEnable(true);
	ShowWearButton();
}
