/// Shows what the last answers gave, each kind once: takes GameInfo::RewardList and empties it.
///
///     Manager().ShowUI<UIRewardGetPopup>([](UIRewardGetPopup& popup) { popup.SetData("BuyEnd"); });
#pragma once

#include "game/ui/common/rewards/RevealPopup.h"
#include "game/ui/slots/UIItemListSlot.h"

class UIRewardGetPopup : public RevealPopup
{
	FIELDS(UIRewardGetPopup, kDescLabel, kRewardList, kWearBtn)
	OPERATIONS(UIRewardGetPopup, OnClick_Wear)

public:
	// All optional, and forgotten at the next showing. See also SetCallBack.
	void SetData(std::string titleKey) { _titleText = std::move(titleKey); }
	void SetDesc(std::string key) { _descText = std::move(key); }
	/// For the model, which brings its own list and a title in the player's language.
	void SetRewards(std::string title, std::vector<RewardData> rewards);

	void InitData() override;
	void InitComponent() override;
	void Renewal() override;
	void OnOpenAniEnd() override;

private:
	void OnClick_Wear();
	void ShowWearButton();

	Label* kDescLabel = nullptr;
	Object* kWearBtn = nullptr; // leads a new core to somebody who lacks one
	std::vector<UIItemListSlot*> kRewardList;
	std::vector<RewardData> _rewardList;
	ArtifactRef _wearable;
	std::string _titleText, _descText;
	std::optional<std::string> _givenTitle;
};
