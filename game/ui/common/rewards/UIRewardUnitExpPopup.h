/// The experience that units have gained: shows GameInfo::ExpList, and empties it when closed.
#pragma once

#include "game/state/GameInfo.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/rewards/RevealPopup.h"
#include "game/ui/slots/UICharListSlot.h"

/// An owned unit with its experience gauge. Template: Slot/BattleResultUnitSlot.
class UIBattleResultUnitSlot : public FSlot
{
	FIELDS(UIBattleResultUnitSlot, kCharListSlot, kExpGaugeUnit, kLevelUpOb)

public:
	/// As it is after the gain.
	void UpdateSlot(int index, const ExpData& gain, bool isShowLevelUp);

private:
	UICharListSlot* kCharListSlot = nullptr;
	UIGaugeUnit* kExpGaugeUnit = nullptr;
	Object* kLevelUpOb = nullptr;
};

class UIRewardUnitExpPopup : public RevealPopup
{
	FIELDS(UIRewardUnitExpPopup, kUnitSlot)

public:
	void SetData(std::string_view titleKey, std::function<void()> callBack);
	void Renewal() override;

private:
	std::vector<UIBattleResultUnitSlot*> kUnitSlot;
	std::vector<ExpData> _expList;
};
