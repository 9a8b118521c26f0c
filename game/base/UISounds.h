/// The short sounds of buttons and screens, by their number in the sound table. The sound manager puts itself in place.
#pragma once

#include "game/base/Singleton.h"

class UISounds : public Singleton<UISounds>
{
public:
	UISounds() = default;
	virtual ~UISounds() = default;
	/// Numbers below 1 are silence.
	virtual void PlayUISnd(int id) = 0;
};
