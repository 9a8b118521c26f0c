/// For developers: a page in each of the layouts, filled from the sample's tables. The showcase opens them.
#pragma once

#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/skills/UISkillInfoUnit.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"

/// In the order of the showcase's menu.
void OpenLayoutSample(int index);

// Unlike the three pages below it has no FList, and so it has no OnAwake either: Renewal alone
// fills it.
class UIFigureSample : public FComponent
{
	FIELDS(UIFigureSample, kFigureTex, kNameLabel, kStars, kAttributeSpr, kStatList, kSkillList, kPriceUnit, kUnitList)

public:
	void Renewal() override;

private:
	Picture* kFigureTex = nullptr;
	Label* kNameLabel = nullptr;
	UIRareUnit* kStars = nullptr;
	Sprite* kAttributeSpr = nullptr;
	std::vector<UIStatsUnit*> kStatList;
	std::vector<UISkillSlot*> kSkillList;
	std::vector<UICharListSlot*> kUnitList;
	UIPriceUnit* kPriceUnit = nullptr;
	// Starts at 0 for a new page. It is left out of FIELDS, as the page's own state and not one of
	// its widgets.
	int _selected = 0;
};

// The list, the large picture and the two slot rows belong to one page, and _selected is the state
// they share between calls of Renewal.
class UIDetailSample : public FComponent
{
	FIELDS(UIDetailSample, kList, kHeroTex, kHeroTitleLabel, kHeroLineLabel, kEnemyList, kDropList, kPriceUnit)

public:
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	FList* kList = nullptr;
	Picture* kHeroTex = nullptr;
	Label *kHeroTitleLabel = nullptr, *kHeroLineLabel = nullptr;
	std::vector<UICharListSlot*> kEnemyList;
	std::vector<UIItemListSlot*> kDropList;
	UIPriceUnit* kPriceUnit = nullptr;
	int _selected = 0;
};

class UIGridSample : public FComponent
{
	FIELDS(UIGridSample, kTab, kList, kEmpty, kCountLabel)

public:
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	FTab* kTab = nullptr;
	FList* kList = nullptr;
	Object* kEmpty = nullptr;
	Label* kCountLabel = nullptr;
	// Held by value, so the page owns these entries. Like _selected in the pages above, they are
	// not named in FIELDS.
	std::vector<RewardData> _things;
};

class UICardsSample : public FComponent
{
	FIELDS(UICardsSample, kList)

public:
	// Nothing on this page lies outside the list, so refreshing the list is all there is to renew.
	// kList is dereferenced here and must be set by then.
	void Renewal() override { Refresh(*kList); }

protected:
	void OnAwake() override;

private:
	FList* kList = nullptr;
};
