/*
 * Keeps messages until their time on the local clock and then hands them to the device. In each
 * run the base class moves what is due from _scheduled to _shown and calls Show with the message's
 * channel; DesktopNotifications turns that into a call on the user's D-Bus. The service answers
 * later, while Run processes the bus, and the ids from those answers collect in _ids, which
 * TakeBack needs to close what still shows.
 */
#include "game/core/Notifications.h"

#include "engine/core/Log.h"
#include "game/core/Host.h"

#include <algorithm>
#include <cstring>

#include <systemd/sd-bus.h>

Notifications::Notifications(World& world) : _world(world) { world.Enter(ePhase::Tasks, *this); }

void Notifications::CancelAll()
{
	_scheduled.clear();
	_shown.clear();
	TakeBack();
}

void Notifications::Run(ePhase)
{
	if (_scheduled.empty())
		return;
	const DateTime now = _world.Get<Host>().GetClock().LocalNow();
	// Those still waiting move to the front, so that the due ones form a tail that can be erased
	// at once. Both parts keep the order of scheduling, not of fireTime. A time equal to now is
	// due.
	const auto due =
		std::stable_partition(_scheduled.begin(), _scheduled.end(), [&](const Notification& n) { return n.fireTime > now; });
	for (auto notification = due; notification != _scheduled.end(); ++notification)
	{
		// Show must come before the move, which leaves the entry without its texts.
		Show(*notification, ChannelOf(*notification));
		_shown.push_back(std::move(*notification));
	}
	_scheduled.erase(due, _scheduled.end());
}

NotificationChannel Notifications::ChannelOf(const Notification& notification) const
{
	const auto found = std::find_if(
		_channels.begin(), _channels.end(), [&](const NotificationChannel& c) { return c.id == notification.channel; });
	// An unknown channel gives the defaults: importance 3, hence urgency 0 on the desktop.
	return found != _channels.end() ? *found : NotificationChannel();
}

// The desktop --------------------------------------------------------------------------------------------------------

static constexpr const char* kService = "org.freedesktop.Notifications";
static constexpr const char* kPath = "/org/freedesktop/Notifications";
static constexpr const char* kInstalledName = "dravix"; // of the desktop entry and its icon

DesktopNotifications::DesktopNotifications(World& world) : Notifications(world)
{
	// sd-bus returns a negative errno, hence the sign change for strerror. After a failure Show
	// sends nothing, so _ids stays empty too.
	if (const int error = sd_bus_open_user(&_bus); error < 0)
		Log::Info(std::string("There is no notification service on this desktop: ") + std::strerror(-error));
}

DesktopNotifications::~DesktopNotifications() { sd_bus_flush_close_unref(_bus); }

// Nothing here waits for the service: what it answers is read in later frames.
void DesktopNotifications::Run(ePhase phase)
{
	Notifications::Run(phase);
	// A positive result means that there may be more to process; zero and errors both end the
	// loop.
	while (_bus && sd_bus_process(_bus, nullptr) > 0)
		continue;
}

void DesktopNotifications::Show(const Notification& notification, const NotificationChannel& channel)
{
	// Runs inside sd_bus_process. sd-bus takes a plain function pointer, so the lambda captures
	// nothing and gets _ids through the user data.
	const auto keepId = [](sd_bus_message* answer, void* ids, sd_bus_error*) {
		uint32_t id = 0;
		if (sd_bus_message_is_method_error(answer, nullptr))
			Log::Warning(std::string("The desktop did not show a notification: ") + sd_bus_message_get_error(answer)->message);
		else if (sd_bus_message_read(answer, "u", &id) >= 0)
			static_cast<std::vector<uint32_t>*>(ids)->push_back(id);
		return 0;
	};
	const int urgency = channel.importance >= 4 ? 1 : 0; // the highest one would stay until the player closes it
	// The message's own icons are resources of a phone's package.
	if (_bus)
		sd_bus_call_method_async(_bus, nullptr, kService, kPath, kService, "Notify", keepId, &_ids, "susssasa{sv}i", "Dravix", 0u,
			kInstalledName, notification.title.c_str(), notification.text.c_str(), 0, 2, "urgency", "y", urgency, "desktop-entry",
			"s", kInstalledName, -1);
}

void DesktopNotifications::TakeBack()
{
	for (const uint32_t id : _ids)
		sd_bus_call_method_async(_bus, nullptr, kService, kPath, kService, "CloseNotification", nullptr, nullptr, "u", id);
	_ids.clear();
}
