/// The end of a battle: the stage-end request of its mode, the victory or defeat sequence, and the result screen.
#pragma once

#include "game/requests/Request.h"
#include "schema/ScreenNameEnums.h"

class BattleManager;
class BattleUnit;

class BattleEnding
{
public:
	explicit BattleEnding(BattleManager& battle) : _battle(battle) {}

	Task End(bool cleared);

private:
	void StopFigures() const;
	Request RequestWinLose(bool cleared, int clearTime) const;
	Request RequestTowerEnd(bool cleared, int clearTime) const;
	Task LoseEffect() const;
	Task ShowWinEffect();
	BattleUnit& ShowcaseUnit() const;
	Task MoveCameraToWinners() const;
	void ShowResult(eScreen screen) const;
	void LeaveForLobby() const;

	BattleManager& _battle;
	TaskSlot _banner;
};
