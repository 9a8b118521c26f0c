/// Reminds the player, while the game rests, that stamina or arena tickets have refilled or that the departments of his
/// school have finished their work.
#pragma once

#include "engine/scene/Singleton.h"
#include "game/base/Session.h"

class LocalPushNotiManager : public MonoSingleton<LocalPushNotiManager>
{
public:
	/// Gets everything ready, and clears what an earlier run has left.
	void InitLocalPushNotification();
	/// Plans the reminders that apply now, in place of all earlier ones.
	void SubscribeLocalPush(const ReminderFacts& facts);
	void RemoveAllLocalPushNotifications();

	/// Keeps the reminders true until the player is back.
	void OnRest() { _rest.Start(KeepReminders()); }
	void OnResume();

	void AddLocalPush(const char* titleKey, const char* textKey, int minutes);
	/// So many minutes from now, but in the morning if the player wants to sleep.
	DateTime GetSafeFireTime(int minutes) const;

protected:
	void OnCreated() override;

private:
	Task KeepReminders();

	TaskSlot _rest;
};
