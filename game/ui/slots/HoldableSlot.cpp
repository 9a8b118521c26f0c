/*
 * Starts the hold ring on a press if the row has something to run, and on release stops only a
 * ring it started.
 */
#include "game/ui/slots/HoldableSlot.h"

#include "game/screens/CommonUIManager.h"

void HoldableSlot::OnPress_Start()
{
	_showsRing = _onHeld != nullptr;
	if (_showsRing)
		CommonUIManager::Instance().ShowHoldUnit(Owner(), [slot = Ref<HoldableSlot>(this)] {
			if (slot)
				Notify(slot->_onHeld);
		});
}

void HoldableSlot::OnPress_End()
{
	if (std::exchange(_showsRing, false) && !GetWorld().IsQuitting())
		CommonUIManager::Instance().StopHoldUnit();
}
