/// The hub of the collection book, and the two tables that explain its bonuses.
#pragma once

#include "game/screens/Screen.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/widgets/StatUnits.h"

/// The four collections with their progress, the book level, and what it adds to every unit.
class UIBookPopup : public FComponent
{
	FIELDS(UIBookPopup, kBookLevel, kTotalProgress, kHPLabel, kATKLabel, kCharacter_Gauge, kCharacter_Notice, kWeapon_Gauge,
		kWeapon_Notice, kRelation_Gauge, kRelation_Notice, kRecord_Gauge)
	OPERATIONS(UIBookPopup, OnClick_Open)

public:
	void ReEnable() override;
	void Renewal() override;

private:
	void OnClick_Open(eScreen screen) { Manager().ShowUI(screen); }

	Label *kBookLevel = nullptr, *kHPLabel = nullptr, *kATKLabel = nullptr;
	UIGaugeUnit *kTotalProgress = nullptr, *kCharacter_Gauge = nullptr, *kWeapon_Gauge = nullptr, *kRelation_Gauge = nullptr;
	UIGaugeUnit* kRecord_Gauge = nullptr;
	Object *kCharacter_Notice = nullptr, *kWeapon_Notice = nullptr, *kRelation_Notice = nullptr;
};

/// One band of ten percent with its bonuses; the last of the table reaches up to 100%. Template: Slot/BookBonusListSlot.
class UIBookBonusListSlot : public FSlot
{
	FIELDS(UIBookBonusListSlot, kNowObj, kProgressLabel, kStatLabelList)

public:
	void UpdateSlot(int band, bool isLast, std::span<const ArtifactOptData> options, int currentBand);

private:
	Object* kNowObj = nullptr;
	Label* kProgressLabel = nullptr;
	std::vector<UITwoLabelUnit*> kStatLabelList;
};

/// The bonus by how much has been collected.
class UIBookBonusPopup : public FComponent
{
	FIELDS(UIBookBonusPopup, kBonusSlotList)

public:
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	FList* kBonusSlotList = nullptr;
	int _band = 0;
};

/// The bonus of each class by how many of its max-level rewards have been taken.
class UIBookMaxBonusPopup : public FComponent
{
	FIELDS(UIBookMaxBonusPopup, kMainTab, kBonusSlotList)

public:
	static void Open(eClassType type);

	void SetData(eClassType type) { _tabType = type; }
	void InitComponent() override { kMainTab->SetTab(static_cast<int>(_tabType) - 1, SelectEvent::Enable); }
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	FTab* kMainTab = nullptr;
	FList* kBonusSlotList = nullptr;

	eClassType _tabType = eClassType::Class_ATK;
	std::vector<const UnitClassStatRow*> _statList;
	int _band = 0;
};
