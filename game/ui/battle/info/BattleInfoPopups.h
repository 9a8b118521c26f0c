/// Popups that explain a battle: a boss's card and its warning banner, the buff glossary, and the attribute and weekday bonuses.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/ScrollView.h"
#include "game/ui/common/skills/BuffIcons.h"
#include "game/ui/slots/UISkillSlot.h"

struct BossRow;

// SetData has to come before InitComponent, and InitComponent before Renewal, which uses the row
// without a check.
class UIBossDetailPopup : public FComponent
{
	FIELDS(UIBossDetailPopup, kBossTex, kUnitAttributeSpr, kNameLabel, kBossInfoLabel, kClassSpr, kClassLabel, kDispositionSpr,
		kDispositionLabel, kSkillSlotList, kWeakDebuffObj, kWeakDebuffSlotList)

public:
	// Only looks up the row. An unknown id shows no effect until InitComponent.
	void SetData(int bossId);
	/// Throws, which closes it, for a boss without a row.
	void InitComponent() override;
	void Renewal() override;

protected:
	// Clears the boss out of the shared studio, so the figure doesn't outlive the card.
	void OnDeactivated() override;

private:
	Picture* kBossTex = nullptr;
	Sprite *kUnitAttributeSpr = nullptr, *kClassSpr = nullptr, *kDispositionSpr = nullptr;
	Label *kNameLabel = nullptr, *kBossInfoLabel = nullptr, *kClassLabel = nullptr, *kDispositionLabel = nullptr;
	std::vector<UISkillSlot*> kSkillSlotList;
	Object* kWeakDebuffObj = nullptr;
	std::vector<UIBuffUnit*> kWeakDebuffSlotList;
	// Points into the game table and is not owned, so the table must outlive the popup.
	const BossRow* _bossTableData = nullptr;
};

/// The banner of a boss's entrance; whoever opens it closes it.
class UIBossWarningPopup : public FComponent
{
	FIELDS(UIBossWarningPopup, kNameLabel, kNameLabelEff)

public:
	void SetBossName(const std::string& name);
	// Keeps the back key from closing the banner, as its end belongs to the battle's flow.
	bool IsBackButton() override { return false; }

private:
	Label *kNameLabel = nullptr, *kNameLabelEff = nullptr;
};

// Reads the whole status effect table on each renewal and keeps no copy, so it needs no data from
// its opener.
class UIBuffInfoListPopup : public FComponent
{
	FIELDS(UIBuffInfoListPopup, kScrollView, kBuffGrid, kDebuffGrid, kBuffInfoList, kDebuffInfoList)

public:
	void Renewal() override;

private:
	ScrollView* kScrollView = nullptr;
	Grid *kBuffGrid = nullptr, *kDebuffGrid = nullptr;
	// The rows are reused from one renewal to the next; buffs and debuffs each have a list and a
	// grid of their own.
	std::vector<UIBuffInfoListSlot*> kBuffInfoList, kDebuffInfoList;
};

// Needs no set-up call: its numbers come from the attribute table, the battle options and the
// battle configuration.
class UIAttrDispInfoPopup : public FComponent
{
	FIELDS(UIAttrDispInfoPopup, kBuffAccLabel, kBuffDmgLabel, kDeBuffAccLabel, kDeBuffDmgLabel, kBalanceDmgLabel,
		kDispositionSkillSameLabel, kDispositionSkillOtherLabel, kAttrCond_Balance_2_Label, kAttrCond_Balance_3_Label,
		kAttrCondSameLabel, kAttrAllDiffLabel)

public:
	void Renewal() override;

private:
	// The first two show an advantage, the other two a disadvantage, each as accuracy and damage.
	Label *kBuffAccLabel = nullptr, *kBuffDmgLabel = nullptr, *kDeBuffAccLabel = nullptr, *kDeBuffDmgLabel = nullptr;
	Label* kBalanceDmgLabel = nullptr; // Balance against Balance
	Label *kDispositionSkillSameLabel = nullptr, *kDispositionSkillOtherLabel = nullptr;
	Label *kAttrCond_Balance_2_Label = nullptr, *kAttrCond_Balance_3_Label = nullptr;
	Label *kAttrCondSameLabel = nullptr, *kAttrAllDiffLabel = nullptr;
};
