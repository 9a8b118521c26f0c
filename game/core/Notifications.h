/// Messages that the device shows to the player while he does something else, each at its time.
///
/// They wait in the running game: once it has ended, none comes any more. By itself this class only keeps a list of what
/// it would have shown; DesktopNotifications shows them.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/scene/World.h"

#include <string>
#include <string_view>
#include <vector>

struct sd_bus;

/// A kind of notification, which the player can mute on his device.
struct NotificationChannel
{
	std::string id;
	std::string name;
	std::string description;
	int importance = 3; // 4 also rings
};

struct Notification
{
	std::string title;
	std::string text;
	std::string smallIcon;
	std::string largeIcon;
	DateTime fireTime; // by the player's own clock
	std::string channel;
};

class Notifications : public Service
{
public:
	explicit Notifications(World& world);

	/// Asks the player for leave to notify him, where the device wants that.
	virtual void AskPermission() {}
	/// A desktop has no permission for each application, and so no page of settings for one.
	virtual bool IsAllowed() const { return true; }
	virtual void OpenSystemSettings() {}
	void Register(NotificationChannel channel) { _channels.push_back(std::move(channel)); }
	void Schedule(Notification notification) { _scheduled.push_back(std::move(notification)); }
	/// Takes back what is to come and what still shows.
	void CancelAll();

	const std::vector<Notification>& Scheduled() const { return _scheduled; }
	const std::vector<Notification>& Shown() const { return _shown; }

	void Run(ePhase phase) override;

protected:
	virtual void Show(const Notification& /*notification*/, const NotificationChannel& /*channel*/) {}
	virtual void TakeBack() {}

private:
	NotificationChannel ChannelOf(const Notification& notification) const;

	World& _world;
	std::vector<NotificationChannel> _channels;
	std::vector<Notification> _scheduled;
	std::vector<Notification> _shown;
};

/// Shows them through the desktop's own notification service. Without one, the list alone remains.
class DesktopNotifications : public Notifications
{
public:
	explicit DesktopNotifications(World& world);
	~DesktopNotifications() override;

	void Run(ePhase phase) override;

protected:
	void Show(const Notification& notification, const NotificationChannel& channel) override;
	void TakeBack() override;

private:
	sd_bus* _bus = nullptr;
	std::vector<uint32_t> _ids; // that the service gave to those that show
};
