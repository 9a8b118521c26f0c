/// The research hub: a card each for the forge, the weapon forge, attribute research and disposition research.
#pragma once

#include "game/screens/Screen.h"
#include "game/ui/common/widgets/UICardUnit.h"

class UIResearchPopup : public FComponent
{
	FIELDS(UIResearchPopup, kForgeObj, kWeaponForgeObj, kAttrObj, kDispObj)

public:
	void Renewal() override;
	/// Opens the screen of a card, unless it is locked.
	void OnClick_Entry(eScreen screen);

private:
	void ShowEntry(UICardUnit& card, eScreen screen, std::string_view nameKey);

	UICardUnit *kForgeObj = nullptr, *kWeaponForgeObj = nullptr, *kAttrObj = nullptr, *kDispObj = nullptr;
};
