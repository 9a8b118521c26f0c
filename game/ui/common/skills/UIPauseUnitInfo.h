/// One fighter on the pause screen: portrait, side, HP and the first buffs. Template: Widget/PauseUnitInfo, 260 x 108.
#pragma once

#include "game/ui/common/skills/BuffIcons.h"

#include <functional>

class Fighter;

class UIPauseUnitInfo : public FUnit
{
	FIELDS(UIPauseUnitInfo, kSelRoot, kUnitTypeSpr, kUnitIconTex, kUnitNameLabel, kHpGauge, kHpLabel, kBuffIconList)
	OPERATIONS(UIPauseUnitInfo, OnClick_Slot)

public:
	using OnClickPauseUnitInfo = std::function<void(int index)>;

	void UpdateSlot(int index, const Fighter& unit, int selIdx, OnClickPauseUnitInfo callback);

private:
	void OnClick_Slot();

	Object* kSelRoot = nullptr;
	Sprite* kUnitTypeSpr = nullptr;
	Picture* kUnitIconTex = nullptr;
	Label *kUnitNameLabel = nullptr, *kHpLabel = nullptr;
	Sprite* kHpGauge = nullptr;
	std::vector<UIBuffIconBoss*> kBuffIconList;
	int _index = 0;
	OnClickPauseUnitInfo _callback;
};
