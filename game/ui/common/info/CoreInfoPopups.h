/// The popups that explain an owned artifact (core), and what a forging reward will give.
#pragma once

#include "engine/widget/Grid.h"
#include "game/screens/FComponent.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/slots/UIItemListSlot.h"

/// Icon, name and bonus of an artifact set. Template: Widget/CoreSet.
class UICoreSetUnit : public FUnit
{
	FIELDS(UICoreSetUnit, kSetOptSpr, kSetOptNameLabel, kSetOptDescLabel)

public:
	/// Hidden for an unknown set.
	void ShowSet(int setId);
	void Show(std::string_view sprite, std::string_view name, std::string_view description);

private:
	Sprite* kSetOptSpr = nullptr;
	Label *kSetOptNameLabel = nullptr, *kSetOptDescLabel = nullptr;
};

/// Over a growth screen it also leads to the wearer, or to somebody who could wear it, to selling and to levelling up.
class UICoreInfoPopup : public FComponent
{
	FIELDS(UICoreInfoPopup, kItemSlot, kRareUnit, kRareSpr, kRareLabel, kEquipObj, kMainOpt, kSubOpt, kAboutLabel, kSetUnit,
		kBottomGrid, kEquipBtn, kWearBtn, kUnEquipCampaignUnit, kLevelUpCampaignUnit)
	OPERATIONS(UICoreInfoPopup, OnClick_EquipBtn, OnClick_WearBtn, OnClick_SellBtn, OnClick_LevelUpBtn)

public:
	void SetData(ArtifactRef core) { _artifactData = std::move(core); }

	void InitComponent() override;
	void Renewal() override;

private:
	void OnClick_EquipBtn();
	void OnClick_WearBtn();
	void OnClick_SellBtn();
	void OnClick_LevelUpBtn();

	UIItemListSlot* kItemSlot = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	Sprite* kRareSpr = nullptr;
	Label *kRareLabel = nullptr, *kAboutLabel = nullptr;
	Object *kEquipObj = nullptr, *kEquipBtn = nullptr, *kWearBtn = nullptr;
	UITwoLabelUnit* kMainOpt = nullptr;
	std::vector<UITwoLabelUnit*> kSubOpt;
	UICoreSetUnit* kSetUnit = nullptr;
	Grid* kBottomGrid = nullptr;
	UIGuerrillaCampaignUnit *kUnEquipCampaignUnit = nullptr, *kLevelUpCampaignUnit = nullptr;
	ArtifactRef _artifactData;
};

/// The cores of somebody who can put it on, with this one chosen.
void ShowToWear(const ArtifactRef& core);

class UICoreCreateInfoPopup : public FComponent
{
	FIELDS(UICoreCreateInfoPopup, kItemSlot, kGradeLabel, kRangeObj, kMinRareSpr, kMinRareLabel, kMaxRareSpr, kMaxRareLabel,
		kSetUnit, kNoSetLabel)

public:
	void SetData(const ArtifactsCreateRow& row) { _artifactsCreateData = &row; }
	void Renewal() override;

private:
	void ShowCondition(const ArtifactsCreateRow& row);

	UIItemListSlot* kItemSlot = nullptr;
	Label *kGradeLabel = nullptr, *kMinRareLabel = nullptr, *kMaxRareLabel = nullptr, *kNoSetLabel = nullptr;
	Object* kRangeObj = nullptr;
	Sprite *kMinRareSpr = nullptr, *kMaxRareSpr = nullptr;
	UICoreSetUnit* kSetUnit = nullptr;
	const ArtifactsCreateRow* _artifactsCreateData = nullptr;
};
