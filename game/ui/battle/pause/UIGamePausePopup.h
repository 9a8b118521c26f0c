/// The pause screen of a battle: both sides' units with their skills and buffs, and the way out. The battle stands still while
/// it is open, so its clips and its figure run on real time.
#pragma once

#include "engine/widget/Grid.h"
#include "game/battle/scene/widgets/UIHpBar.h"
#include "game/characters/stage/LobbyUnitManager.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/UIRareUnit.h"
#include "game/ui/common/skills/ToolTips.h"
#include "game/ui/common/skills/UIActionBtnUnit.h"
#include "game/ui/common/skills/UISkillInfoUnit.h"
#include "game/ui/team/TeamSlots.h"

/// A buff that stands on a unit, with its turns and its value. Template: Slot/BuffEffectInfoSlot.
class UIBuffEffectInfoSlot : public FSlot
{
	FIELDS(UIBuffEffectInfoSlot, kBuffTexIcon, kBuffNameLabel, kBuffTurnLabel, kBuffDescLabel)

public:
	void UpdateSlot(const BuffInfo& buff);

private:
	Picture* kBuffTexIcon = nullptr;
	Label *kBuffNameLabel = nullptr, *kBuffTurnLabel = nullptr, *kBuffDescLabel = nullptr;
};

// What is shown follows from three members: _showsEnemies picks the list, _selectUnitIdx the unit
// in it and _selectAction the skill. A handler changes them first and then redraws.
class UIGamePausePopup : public FComponent
{
	FIELDS(UIGamePausePopup, kUnitTypeToggle, kUnitList, kNameLabel, kRareUnit, kRareSpr, kRareLabel, kDispositionSpr, kClassSpr,
		kAttriSpr, kHpBar, kHpLabel, kAllyBGObj, kEnemyBGObj, kSkillBuffTab, kLobbyUnit, kWeakDebuffObj, kWeakDebuffLabel,
		kWeakDebuffToolTip, kSkillRootObj, kUnitSkillGrid, kUnitSkillSlotList, kSkillInfo, kBuffNoneObj, kBuffInfoRoot,
		kBuffInfoListInstance, kBuffCntLabel, kDeffCntLabel, kStageIntoBtn, kStarGoal)
	OPERATIONS(UIGamePausePopup, OnClick_ToLobby, OnClick_BuffInfo, OnClick_WeakDebuff, OnClick_StageIntoBtn)

public:
	// Builds both unit lists anew, so they hold the units as they stood when the screen opened.
	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	// The values are the tab numbers that kSkillBuffTab takes and reports, so their order has to
	// match its tabs: 0 for skills, 1 for buffs.
	enum eSkillBuffTabType
	{
		Skill,
		Buff,
	};

	void OnClick_ToLobby();
	void OnClick_BuffInfo();
	void OnClick_WeakDebuff();
	void OnClick_StageIntoBtn();
	// Side 1 is the enemies, and any other value the allies.
	bool OnCallBack_ChangeUnitTypeToggle(int side, SelectEvent cause);
	// Returns false only for a click on the tab that is already open.
	bool OnCallBack_SkillBuffTabSelect(int tab, SelectEvent cause);
	void OnCallBack_ClickUnitSlot(int index);
	void OnCallback_ClickActionBtn(const BattleUnitSkillParameter& skill);

	const std::vector<BattleUnit*>& Page() const { return _showsEnemies ? _activeEnemyUnitList : _activeAllyUnitList; }
	// Needs a page with at least one unit and an index inside it. Neither is checked, so test
	// Page().empty() before a call that may meet an empty page.
	const BattleUnit& SelectedUnit() const { return *Page()[static_cast<size_t>(_selectUnitIdx)]; }
	// Also resets the skill to the unit's first and starts loading its figure, but redraws no
	// panel; the handlers call RenewalFromStart after it.
	void ChangeCharacter(int index);
	// Runs as a coroutine held in _figure, so it can outlast the call that started it.
	Task ShowFigure(const Fighter& unit);
	void ShowStarGoal(const StageRow* stage);
	void SetUnitInfoUI(const BattleUnit& unit) const;
	void SetSkillUI(const BattleUnit& unit) const;
	void SetBuffUI(const BattleUnit& unit) const;
	void SetHpBar(const BattleUnit& unit) const;

	FTab *kUnitTypeToggle = nullptr, *kSkillBuffTab = nullptr;
	FList *kUnitList = nullptr, *kBuffInfoListInstance = nullptr;
	Label *kNameLabel = nullptr, *kRareLabel = nullptr, *kHpLabel = nullptr, *kWeakDebuffLabel = nullptr;
	Label *kBuffCntLabel = nullptr, *kDeffCntLabel = nullptr;
	Sprite *kRareSpr = nullptr, *kDispositionSpr = nullptr, *kClassSpr = nullptr, *kAttriSpr = nullptr;
	Object *kAllyBGObj = nullptr, *kEnemyBGObj = nullptr, *kWeakDebuffObj = nullptr, *kStageIntoBtn = nullptr;
	Object *kSkillRootObj = nullptr, *kBuffInfoRoot = nullptr, *kBuffNoneObj = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	UIHpBar* kHpBar = nullptr;
	LobbyUnitController* kLobbyUnit = nullptr;
	UIWeakDebuffToolTipUnit* kWeakDebuffToolTip = nullptr;
	Grid* kUnitSkillGrid = nullptr;
	std::vector<UIActionBtnUnit*> kUnitSkillSlotList;
	UISkillInfoUnit* kSkillInfo = nullptr;
	UIBattleDetailMissionSlot* kStarGoal = nullptr; // the last one, which asks for most

	std::vector<BattleUnit*> _activeAllyUnitList, _activeEnemyUnitList; // figures live as long as the scene
	bool _showsEnemies = false;
	// Index into Page(), not into the battle's units; it goes back to 0 whenever the side changes.
	int _selectUnitIdx = 0;
	// NONE for a unit without skills; SetSkillUI then hides the skill text and does not look a
	// skill up for it.
	eBattleAction _selectAction = eBattleAction::Skill_1;
	TaskSlot _figure;
};
