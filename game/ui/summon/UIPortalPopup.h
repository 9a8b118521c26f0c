/// The gacha screen: the open portals, the chosen one's pick-ups and pity gauges, and the summon buttons.
#pragma once

#include "game/screens/FList.h"
#include "game/ui/common/TakesPreset.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/summon/PortalSlots.h"
#include "game/ui/summon/RarityUnits.h"

class UIPortalListSlot : public FSlot
{
	FIELDS(UIPortalListSlot, kSelectObj, kUnSelectObj, kBannerSpr, kBannerLabel, kRemainTimeMark, kNoticeObj)
	OPERATIONS(UIPortalListSlot, OnClick_Slot)

public:
	void UpdateSlot(const PortalData& data, bool isSelect, std::function<void()> callBack);

private:
	void OnClick_Slot() { Notify(_callBack); }

	Object *kSelectObj = nullptr, *kUnSelectObj = nullptr, *kRemainTimeMark = nullptr, *kNoticeObj = nullptr;
	Sprite* kBannerSpr = nullptr;
	Label* kBannerLabel = nullptr;
	std::function<void()> _callBack;
};

/// How far a pity item has come, and what it brings. Template: Widget/PityGauge.
class UIPityGaugeUnit : public FUnit
{
	FIELDS(UIPityGaugeUnit, kPityDescLabel, kGaugeUnit, kGaugeEffectObj, kPitySlot)

public:
	/// Gives whether it is full. While it is, a tap on the reward's icon runs `take`.
	bool UpdateUnit(const ItemTbLRow& item, const std::string& desc, const RewardData& shown, std::function<void()> take);

private:
	Label* kPityDescLabel = nullptr;
	UIGaugeUnit* kGaugeUnit = nullptr;
	Object* kGaugeEffectObj = nullptr;
	UIItemListSlot* kPitySlot = nullptr;
};

class UIPortalPopup : public FComponent, public TakesPreset
{
	FIELDS(UIPortalPopup, kPortalSlotList, kPortalObj, kNoPortalObj, kCharTexture, kBGTexture, kRemainTimeObj, kRemainTimeLabel,
		kInfoTable, kPickUpLineList, kNameFrameSpr, kPortalNameLabel, kPortalDescLabel, kMileageLabel, kPityUnit, kSecondPityUnit,
		kPremiumObj, kPremiumSlotArr, kPortalButtonObj, kRewardButtonObj, kPortalButtonUnit, kTapShield)
	OPERATIONS(UIPortalPopup, OnClick_ProbInfoBtn, OnClick_LogBtn, OnClick_StoreBtn, OnClick_GetPickUpRwdBtn)

public:
	/// The portal to show; one that is not open shows the last that the player has chosen, or else the first.
	void SetData(int portalId) { _selectPortalId = portalId; }
	void SetPreset(int value) override { SetData(value); }

	// What the tutorial presses in the player's place
	void OnClick_TutorialSummon();
	void OnClick_TutorialHomeBtn();

	void InitData() override { _selectPortalId = -1; }
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;
	void OnFrame() override;

private:
	void Select(int portalId);
	void ShowPortal(const PortalData& portal);
	/// Gives whether its reward is due.
	bool ShowPity(const PortalData& portal);
	void ShowSecondPity(const PortalData& portal);
	void ShowRemainTime();

	void OnClick_ProbInfoBtn();
	void OnClick_LogBtn();
	void OnClick_StoreBtn();
	void OnClick_GetPickUpRwdBtn() { TakePityReward(_selectData->TableData->PityItemID); }
	void OpenRateUpSelect();
	void TakePityReward(int itemId);
	Task SendPityTake(const ItemTbLRow* item, int selectedId);

	FList* kPortalSlotList = nullptr;
	Object *kPortalObj = nullptr, *kNoPortalObj = nullptr, *kRemainTimeObj = nullptr, *kPremiumObj = nullptr;
	Picture *kCharTexture = nullptr, *kBGTexture = nullptr;
	Table* kInfoTable = nullptr;
	std::vector<UIPickUpLineUnit*> kPickUpLineList;
	Sprite* kNameFrameSpr = nullptr;
	Label *kRemainTimeLabel = nullptr, *kPortalNameLabel = nullptr, *kPortalDescLabel = nullptr, *kMileageLabel = nullptr;
	UIPityGaugeUnit *kPityUnit = nullptr, *kSecondPityUnit = nullptr;
	std::vector<UIPortalRateUpSelectUnitSlot*> kPremiumSlotArr;
	Object *kPortalButtonObj = nullptr, *kRewardButtonObj = nullptr, *kTapShield = nullptr;
	std::vector<UIPortalBtnUnit*> kPortalButtonUnit; // one draw, ten draws, all that is left of the letters

	std::vector<PortalRef> _portalDataList;
	PortalRef _selectData; // null while none is open
	int _selectPortalId = -1;
	float _sinceTick = 0;
	TaskSlot _look;
};
