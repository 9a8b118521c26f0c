/*
 * Fills the cards of the research hub and opens the screen behind a tapped card. Renewal passes
 * each card to ShowEntry, which works out its lock and notice anew, and the tap leads to
 * OnClick_Entry.
 */
#include "game/ui/research/UIResearchPopup.h"

#include "game/rules/Notices.h"
#include "game/rules/UnLock.h"
#include "game/ui/lobby/ContentNews.h"

void UIResearchPopup::ShowEntry(UICardUnit& card, eScreen screen, std::string_view nameKey)
{
	// The screen's enum name builds the picture path and the text key, and is also the key for
	// lock and visit checks, so renaming a screen affects all of them.
	card.UpdateSlot({ .picture = Format("Icon/GameMode/{0}.png", EnumName(screen)),
		.name = Text(nameKey),
		.line = Text(Format("Research_{0}_Line", EnumName(screen))),
		.lock = GetContentLockText(GameInfo::Instance(), EnumName(screen)),
		.hasNotice = IsUnvisited(GameInfo::Instance(), EnumName(screen)) ||
			(screen == eScreen::AttributeLevelUpPopup && IsShowElementNotice(GameInfo::Instance())) ||
			(screen == eScreen::DispositionLevelUpPopup && IsShowRoadNotice(GameInfo::Instance())),
		.onClick = [this, screen] { OnClick_Entry(screen); } });
}

void UIResearchPopup::Renewal()
{
	ShowEntry(*kForgeObj, eScreen::ForgePopup, "UI_Workshop");
	ShowEntry(*kWeaponForgeObj, eScreen::WeaponForgePopup, "Research_WeaponForge");
	ShowEntry(*kAttrObj, eScreen::AttributeLevelUpPopup, "Content_Element");
	ShowEntry(*kDispObj, eScreen::DispositionLevelUpPopup, "Content_Weekday");
}

void UIResearchPopup::OnClick_Entry(eScreen screen)
{
	// Asked again at the tap, since the card itself stays clickable when locked.
	if (IsCheckContentOpen(GameInfo::Instance(), EnumName(screen), true))
		Manager().ShowUI(screen);
}
