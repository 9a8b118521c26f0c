/// The preparation screen before every battle, and the editor of the arena's defence team: both teams, the deck picker and the
/// start area. Edits go to a copy of the deck, and are dropped when the screen closes without a start or a save.
#pragma once

#include "game/screens/FComponent.h"
#include "game/ui/team/TeamPanels.h"
#include "game/ui/team/UIUnitSelectUnit.h"

class UIBattleDetailPopup : public FComponent
{
	FIELDS(UIBattleDetailPopup, kBGTex, kAllyRoot, kEnemyRoot, kDefenceRoot, kUnitSelectUnit, kStartRoot)
	OPERATIONS(UIBattleDetailPopup, OnClick_RecommendBtn)

public:
	/// Any mode with a stage: also tower, raid and tactics.
	void SetStageData(int stageTableID, std::vector<int> challList = {});
	/// An attack and a revenge are against `ArenaInfoData.MatchTeamInfo`.
	void SetArenaData(eBattleSettingType settingType);
	void UpdateChallenge(std::vector<int> selChallList);
	const BattlePlan& Plan() const { return *_plan; }

	// For the tutorial
	void OnClick_TutorialFirstUnitSlot(int slotIndex) { OnCallback_CharacterChange(slotIndex); }
	void OnClick_TutorialFirstUnitSelect(int slotIndex);
	void OnClick_StartBtn();

	void InitData() override;
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	void ResetPicker();
	void OnCallback_CharacterChange(int slot);
	void OnCallback_MoveUnit(int from, int to);
	void OnCallback_ChangeDeckUnit(int addUnitIndex);
	void OnRematched();
	void OnClick_RecommendBtn();

	Picture* kBGTex = nullptr;
	AllyTeamPanel* kAllyRoot = nullptr;
	EnemyTeamPanel* kEnemyRoot = nullptr;
	Object* kDefenceRoot = nullptr;
	UIUnitSelectUnit* kUnitSelectUnit = nullptr;
	BattleStartPanel* kStartRoot = nullptr;
	PlanRef _plan;
};

/// Opens the preparation of another battle. The way back from it leads to what is shown now.
TaskHandle OpenPreparation(std::function<void(UIBattleDetailPopup&)> fill);
