/// Base of rows that can be tapped and long-pressed.
#pragma once

#include "game/screens/FSlot.h"

#include <functional>

/// Calls a row's stored callback, if it has one. Through a copy: the callback usually fills the row anew, which replaces it.
template <class... Parameters, class... Arguments>
void Notify(std::function<void(Parameters...)> callback, Arguments&&... arguments)
{
	if (callback)
		callback(std::forward<Arguments>(arguments)...);
}

/// The template gives it a HoldButton with hold="OnPress_Start" released="OnPress_End". The hold ring fills, then `_onHeld` runs.
class HoldableSlot : public FSlot
{
	COMPONENT(HoldableSlot)
	OPERATIONS(HoldableSlot, OnPress_Start, OnPress_End)

protected:
	std::function<void()> _onHeld; // without it there is no ring

private:
	void OnPress_Start();
	void OnPress_End();

	bool _showsRing = false;
};
