/// Base of the widget units from which screens are built: a gauge, a price, a row of stars. Whoever owns one fills it by
/// calling what it offers.
#pragma once

#include "engine/scene/Class.h"
#include "engine/scene/Object.h"

class FUnit : public Component
{
public:
	void SetActive(bool active) { Owner().SetActive(active); }
};
