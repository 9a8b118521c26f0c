/// The tower's rows: floors, the buffs that floors unlock, and places in a ranking.
#pragma once

#include "game/state/TowerData.h"
#include "game/ui/arena/RankingSlot.h"
#include "game/ui/slots/UIItemListSlot.h"

inline constexpr int kTopFloor = 50;

/// A landing of the zigzag staircase. The list begins with the top floor, so each row's stairs lead to the row above.
class UITowerFloorListSlot : public FSlot
{
	FIELDS(UITowerFloorListSlot, kRootPos, kLeftStairSpr, kRightStairSpr, kFloorSpr, kFloorLabel, kRewardSlot, kGetSpr, kSelSpr,
		kBuffTex, kLockObj)
	OPERATIONS(UITowerFloorListSlot, OnClick_Slot)

public:
	void UpdateSlot(int index, int selectedIndex, int topFloor, const StageRow& stage, std::function<void(int index)> callback);

private:
	void OnClick_Slot() { Notify(_callBack, _index); }

	Sprite *kRootPos = nullptr, *kLeftStairSpr = nullptr, *kRightStairSpr = nullptr, *kFloorSpr = nullptr;
	Label* kFloorLabel = nullptr;
	UIItemListSlot* kRewardSlot = nullptr;
	Object *kGetSpr = nullptr, *kSelSpr = nullptr, *kLockObj = nullptr;
	Picture* kBuffTex = nullptr;
	int _index = 0;
	std::function<void(int)> _callBack;
};

class UITowerFloorBuffSlot : public FSlot
{
	FIELDS(UITowerFloorBuffSlot, kBuffTex, kFloorLabel, kOnObj, kOffObj)
	OPERATIONS(UITowerFloorBuffSlot, OnClick_Slot)

public:
	void UpdateSlot(const TowerEffectRow& buff, int topFloor);

private:
	void OnClick_Slot();

	Picture* kBuffTex = nullptr;
	Label* kFloorLabel = nullptr;
	Object *kOnObj = nullptr, *kOffObj = nullptr;
	const TowerEffectRow* _tableData = nullptr;
};

/// Templates: Slot/TowerRankingListSlot, and Slot/TowerMiniRankingSlot without the optional parts.
class UITowerRankingListSlot : public RankingSlot
{
	FIELDS(UITowerRankingListSlot, kTurnLabel, kPowerLabel, kFloorLabel, kViewObj, kViewCountLabel)
	OPERATIONS(UITowerRankingListSlot, OnClick_BattleView)

public:
	void UpdateSlot(int index, const TowerRankingData& entry);

private:
	void OnClick_BattleView();

	Label* kTurnLabel = nullptr;
	Optional<Label> kPowerLabel, kFloorLabel, kViewCountLabel;
	Optional<Object> kViewObj;
	TowerRankingData _data;
};
