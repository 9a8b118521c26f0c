/// The cards of the last summon, which turn over one after the other, and the button to summon again. In the tutorial the
/// player redraws or accepts them.
#pragma once

#include "game/rules/Growth.h"
#include "game/screens/FComponent.h"
#include "game/ui/summon/PortalSlots.h"

/// One card. Template: Slot/PortalResultSlot.
class UIPortalResultSlot : public FSlot
{
	FIELDS(UIPortalResultSlot, kCardObj, kFrontObj, kBackTex, kBGSpr, kUnitTex, kWeaponTex, kBottomBGObj, kNameLabel, kRareUnit,
		kUnitIconTex, kLineObj, kResultEffects, kMileageObj, kMileageLabel, kNewObj, kFlashSpr)
	OPERATIONS(UIPortalResultSlot, OnClickSlot)

public:
	/// `duplicate` is the owned weapon that turned into the drawn mileage.
	void UpdateSlot(const RewardData& drawn, const std::optional<RewardData>& duplicate);
	/// 0 is face down and 1 face up.
	void Turn(float share);

private:
	void OnClickSlot();

	Object *kCardObj = nullptr, *kFrontObj = nullptr, *kBottomBGObj = nullptr, *kLineObj = nullptr;
	Object *kMileageObj = nullptr, *kNewObj = nullptr;
	Picture *kBackTex = nullptr, *kUnitTex = nullptr, *kWeaponTex = nullptr, *kUnitIconTex = nullptr;
	Sprite *kBGSpr = nullptr, *kFlashSpr = nullptr;
	Label *kNameLabel = nullptr, *kMileageLabel = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	std::vector<Object*> kResultEffects; // by rarity, from 0
	RewardData _rewardData;
};

class UIPortalSummonResultPopup : public FComponent
{
	FIELDS(UIPortalSummonResultPopup, kPortalResultOneSlot, kPortalResultTenSlotArr, kSeveralObj, kGuestTex, kRevealBtn,
		kEarnedObj, kEarnedLabel, kPityObj, kPityLabel, kPityGauge, kCopyBtn, kCopyLabel, kCloseBtn, kReBtn, kTutorialObj)
	OPERATIONS(
		UIPortalSummonResultPopup, OnClick_Reveal, OnClick_CopyBtn, OnClick_Earned, OnClick_TutorialRe, OnClick_TutorialConfirm)

public:
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;
	void CloseUI() override;

protected:
	void OnLateFrame() override;

private:
	void ShowBars();
	int CountForMore(const PortalData& portal) const;
	void ShowGuest();
	void ExplainCopies();
	void ShowPity();
	void OnClick_Reveal();
	void OnClick_CopyBtn();
	void OnClick_Earned();
	void OnClick_TutorialRe();
	void DrawAgain();
	void OnClick_TutorialConfirm();

	UIPortalResultSlot* kPortalResultOneSlot = nullptr;
	std::vector<UIPortalResultSlot*> kPortalResultTenSlotArr;
	Object* kSeveralObj = nullptr; // holds these
	Picture* kGuestTex = nullptr;
	Object* kRevealBtn = nullptr; // covers all while the cards turn
	Label *kCopyLabel = nullptr, *kEarnedLabel = nullptr, *kPityLabel = nullptr;
	UIGaugeUnit* kPityGauge = nullptr;
	Object *kCopyBtn = nullptr, *kPityObj = nullptr, *kEarnedObj = nullptr, *kCloseBtn = nullptr, *kTutorialObj = nullptr;
	UIPortalBtnUnit* kReBtn = nullptr;

	PortalResultData _resultData; // a copy: summoning again empties the original, also when that is refused
	GrowthStep _copyUse;          // whom a copy can raise, if anybody
	std::vector<UIPortalResultSlot*> _cards;
	size_t _heardCards = 0;
	double _turnedAt = 0; // when the last card moved
};
