/// The player's profile: picture, nickname, user id, level and records. The nickname is changed here, at a price.
#pragma once

#include "game/screens/FComponent.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/slots/UIUserIconListSlot.h"

// Declares the popup that shows the profile and leads to the icon editor, the account effects and
// the change of nickname. Renewal, the one method declared public here, refills the widgets with
// the help of ShowLevel and ShowRecords. A rename passes from OnClick_EditName through
// OnCallBack_NameChange to ChangeName, and _selectCostIndex ties its first step to its last.
class UIUserProfilePopup : public FComponent
{
	FIELDS(UIUserProfilePopup, kProfileIcon, kPortraitTex, kRankLabel, kNickNameLabel, kUIDLabel, kCopyBtn, kArenaObj,
		kRankGaugeUnit, kUserMarkNotice, kCampaignNormalLabel, kArenaRankLabel, kBookScoreLabel, kSchoolNameLabel,
		kTopRankCountObj, kTopRankCountLabel, kTowerObj, kTowerLabel)
	OPERATIONS(UIUserProfilePopup, OnClick_UUID_Copy, OnClick_EditName, OnClickEditUserMarkBtn, OnClick_AccountEffect)

public:
	void Renewal() override;

private:
	void ShowLevel();
	void ShowRecords();
	void OnClick_UUID_Copy();
	void OnClick_EditName();
	void OnClickEditUserMarkBtn();
	void OnClick_AccountEffect();
	// Receives the typed name; one that equals the present name or fails the word check ends here,
	// without a request.
	void OnCallBack_NameChange(const std::string& name);
	Task ChangeName(std::string name);

	UIUserIconListSlot* kProfileIcon = nullptr;
	Picture* kPortraitTex = nullptr;
	Label* kRankLabel = nullptr;
	Label* kNickNameLabel = nullptr;
	Label* kUIDLabel = nullptr;
	Object* kCopyBtn = nullptr;
	Object* kArenaObj = nullptr;
	UIGaugeUnit* kRankGaugeUnit = nullptr;
	Object* kUserMarkNotice = nullptr;
	Label* kCampaignNormalLabel = nullptr;
	Label* kArenaRankLabel = nullptr;
	Label* kBookScoreLabel = nullptr;
	Label* kSchoolNameLabel = nullptr;
	Object* kTopRankCountObj = nullptr;
	Label* kTopRankCountLabel = nullptr;
	Object* kTowerObj = nullptr;
	Label* kTowerLabel = nullptr;
	int _selectCostIndex = 0;
	// Holds the running ChangeName, which starts only once the player has confirmed.
	TaskSlot _renaming;
};
