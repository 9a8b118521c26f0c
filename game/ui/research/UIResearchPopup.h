/// The research hub: a card each for the forge, the weapon forge, attribute research and disposition research.
#pragma once

#include "game/ui/common/widgets/UICardUnit.h"
#include "game/ui/framework/Screen.h"

class UIResearchPopup : public FComponent
{
	FIELDS(UIResearchPopup, kForgeObj, kWeaponForgeObj, kAttrObj, kDispObj)

public:
	void Renewal() override;

private:
	UICardUnit *kForgeObj = nullptr, *kWeaponForgeObj = nullptr, *kAttrObj = nullptr, *kDispObj = nullptr;
};
