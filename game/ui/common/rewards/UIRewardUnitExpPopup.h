/// The experience that units have gained: shows GameInfo::ExpList, and empties it when closed.
#pragma once

#include "game/state/GameInfo.h"
#include "game/ui/common/rewards/RevealPopup.h"
#include "game/ui/result/ResultSlots.h"

class UIRewardUnitExpPopup : public RevealPopup
{
	FIELDS(UIRewardUnitExpPopup, kPupilTex, kUnitSlot)

public:
	void SetData(std::string_view titleKey, std::function<void()> callBack);
	void Renewal() override;

private:
	Picture* kPupilTex = nullptr;
	std::vector<UIBattleResultUnitSlot*> kUnitSlot;
	std::vector<ExpData> _expList;
};
