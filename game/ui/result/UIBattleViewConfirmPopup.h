/// Asks before the player pays gold to watch another's clear of a tower floor, and starts the replay.
#pragma once

#include "game/screens/FComponent.h"
#include "game/state/ResultData.h"
#include "game/state/TowerData.h"
#include "game/ui/common/widgets/PriceUnits.h"

class UIBattleViewConfirmPopup : public FComponent
{
	FIELDS(UIBattleViewConfirmPopup, kPriceUnit)
	OPERATIONS(UIBattleViewConfirmPopup, OnClick_Yes)

public:
	void SetData(const TowerRankingData& entry, int floorGroup);
	void Renewal() override;

private:
	void OnClick_Yes();

	UIPriceUnit* kPriceUnit = nullptr;
	TowerRankingData _entry;
	int _floorGroup = 0;
};

/// Without asking. Starts the battle when it has come.
void WatchTowerReplay(Referable& asker, const TowerRankingData& entry, int floorGroup);
