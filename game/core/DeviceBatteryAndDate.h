/// A status line for screens that hide the device's own: the time, and how full the battery is.
#pragma once

#include "engine/scene/Class.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"

class DeviceBatteryAndDate : public Component
{
public:
	FIELDS(DeviceBatteryAndDate, kTimeLabel, kBatteryGauge, kChargingSprite)

	Optional<Label> kTimeLabel;
	Optional<Sprite> kBatteryGauge; // green while charging
	Optional<Sprite> kChargingSprite;

protected:
	void OnFrame() override;

private:
	void Refresh();

	float _time = 0;
};
