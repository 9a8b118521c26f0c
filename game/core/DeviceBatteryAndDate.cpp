/*
 * Adds up frame time and, every 30 seconds of it, writes the time and the battery's state into
 * whichever widgets are set.
 */
#include "game/core/DeviceBatteryAndDate.h"

#include "engine/core/Format.h"
#include "game/core/Host.h"

static constexpr float kPeriod = 30;

void DeviceBatteryAndDate::OnFrame()
{
	_time += GetWorld().FrameTime();
	if (_time < kPeriod)
		return;
	_time = 0;
	Refresh();
}

void DeviceBatteryAndDate::Refresh()
{
	const Host& host = GetWorld().Get<Host>();
	const DateTime now = host.GetClock().LocalNow();
	if (kTimeLabel)
		kTimeLabel->SetText(Format("{0:D2}:{1:D2}", now.Hour(), now.Minute()));
	// Without a gauge the battery is not read at all, and the charging sprite stays as it was.
	if (!kBatteryGauge)
		return;
	const Battery battery = host.ReadBattery();
	kBatteryGauge->SetFillAmount(battery.level);
	kBatteryGauge->SetColor(battery.isCharging ? Color{ 0, 1, 0 } : Color());
	if (kChargingSprite)
		kChargingSprite->Owner().SetActive(battery.isCharging);
}
