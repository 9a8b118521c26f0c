/// Callbacks for toggles and tabs that care about the player's taps alone: changes from code pass unasked.
#pragma once

#include "game/screens/FTab.h"

/// The callback gets the state that the player asks for; false refuses it.
inline void OnToggleTap(FToggle& toggle, std::function<bool(bool isOn)> onTap)
{
	toggle.EventCallBack = [onTap = std::move(onTap)](int index, SelectEvent cause) {
		return cause != SelectEvent::Click || onTap(index == FToggle::ON);
	};
}

inline void OnTabTap(FTab& tabs, std::function<bool(int index)> onTap)
{
	tabs.EventCallBack = [onTap = std::move(onTap)](
							 int index, SelectEvent cause) { return cause != SelectEvent::Click || onTap(index); };
}
