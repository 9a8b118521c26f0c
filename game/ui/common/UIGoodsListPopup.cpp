/*
 * Fills both grids on each renewal and then renews the ticket times every second while the popup
 * is active.
 */
#include "game/ui/common/UIGoodsListPopup.h"

#include "schema/ItemEnums.h"

void UIGoodsListPopup::Renewal()
{
	kTicketGrid->UpdateSlot(static_cast<int>(eREWARDTYPE::TICKET));
	kGoodsGrid->UpdateSlot(static_cast<int>(eREWARDTYPE::GOODS));
	kTable->Reposition();
	if (IsFromStart())
		kScrollView->ResetPosition();
	_timer.Start(TimerTask());
}

/// Real time: tickets come back while the game stands still, too.
Task UIGoodsListPopup::TimerTask()
{
	while (Owner().IsActive())
	{
		kTicketGrid->RefreshTimer();
		co_await RealSeconds(1);
	}
}

void UIGoodsListPopup::CloseUI()
{
	// Closing is ignored during an animation, and the callback stays for the next try.
	if (IsPlayAnimtion())
		return;
	FComponent::CloseUI();
	// Emptied before the call, so it runs once.
	if (const auto callBack = std::exchange(_callBack, nullptr))
		callBack();
}
