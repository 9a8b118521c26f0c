/// The read-only card of a unit: from the table, owned, a stage's monster, or another player's.
#pragma once

#include "engine/widget/Grid.h"
#include "game/screens/FComponent.h"
#include "game/state/ArenaData.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UISkillSlot.h"

// Needs one of the SetData methods before it is filled. They share no state but _card, and the
// last call wins.
class UIUnitInfoPopup : public FComponent
{
	FIELDS(UIUnitInfoPopup, kFigureTex, kGlowSpr, kRareUnit, kRareSpr, kRareLabel, kAttributeSpr, kAttributeLabel, kClassSpr,
		kClassLabel, kDispositionSpr, kDispositionLabel, kPowerLabel, kDescLabel, kCharSlot, kStatsList, kSkillList, kAuraSlot,
		kPlaceHeading, kPlaceList, kBottomGrid, kSellBtn, kLevelUpBtn)
	OPERATIONS(UIUnitInfoPopup, OnClick_BookBtn, OnClick_SellBtn, OnClick_LevelUpBtn)

public:
	void SetData_UnitTableData(const UnitRow& row, int level);
	// The monster's id may have no unit row; the popup then fails to open instead of showing a
	// blank card.
	void SetData_Monster(const StageMonsterRow& monster);
	// The one source that sets Card::owned, on which selling and levelling up depend.
	void SetData_Unit(UnitRef unit);
	void SetData_Arena(const ArenaUnitInfoData& unit);
	/// Where power says nothing about how hard an enemy is to beat.
	void SetBattlePowerType(bool isInvalid) { _card.isPowerInvalid = isInvalid; }

	// Must run before SetData, whose card it would otherwise wipe. Without a new card,
	// InitComponent throws.
	void InitData() override { _card = {}; }
	void InitComponent() override;
	void Renewal() override;

private:
	// All that Renewal needs to know about the unit, whatever its source.
	struct Card
	{
		const UnitRow* row = nullptr;
		// Empty for units that are not the player's. The sell and level-up handlers dereference it
		// and rely on their buttons being hidden then.
		UnitRef owned = {};
		int level = 1, grade = 0, evolution = 0, weaponId = 0;
		std::vector<UnitSkillData> skills = {};
		// Both are indexed by eBattleStats.
		BattleStats stats = {}, bonuses = {}; // the totals include the bonuses
		int power = 0;
		// Each SetData method resets this with the rest of the card, so SetBattlePowerType has to
		// be called after it.
		bool isPowerInvalid = false;
	};

	/// Gives a unit that nobody has trained its skills and its power.
	void CompleteUntrained();
	void ShowKinds(const UnitRow& row);
	void OnCallBack_Acquisition(const AcquisitionPlace& place);
	void OnClick_BookBtn();
	void OnClick_SellBtn();
	void OnClick_LevelUpBtn();

	Picture* kFigureTex = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	Sprite *kGlowSpr = nullptr, *kRareSpr = nullptr, *kAttributeSpr = nullptr, *kClassSpr = nullptr, *kDispositionSpr = nullptr;
	Label *kRareLabel = nullptr, *kAttributeLabel = nullptr, *kClassLabel = nullptr, *kDispositionLabel = nullptr;
	Label *kPowerLabel = nullptr, *kDescLabel = nullptr;
	UICharListSlot* kCharSlot = nullptr;
	// The position of a line is the eBattleStats value it shows.
	std::vector<UIStatsUnit*> kStatsList;
	std::vector<UISkillSlot*> kSkillList;
	UISkillSlot* kAuraSlot = nullptr;
	std::vector<UIPlaceQuickMoveSlot*> kPlaceList;
	Grid* kBottomGrid = nullptr;
	Object *kPlaceHeading = nullptr, *kSellBtn = nullptr, *kLevelUpBtn = nullptr;
	Card _card;
	bool _isShowBottomUI = false;
};
