/*
 * Plans notifications while the game rests and withdraws them when the player returns. OnRest
 * starts KeepReminders, which plans once and then compares the session's facts every second;
 * OnResume ends it. SubscribeLocalPush replaces whatever was planned: it turns the facts into
 * minutes, leaves out what is switched off or not waiting, and AddLocalPush schedules the rest at
 * a time that GetSafeFireTime allows.
 */
#include "game/core/LocalPushNotiManager.h"

#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/core/Host.h"
#include "game/core/Notifications.h"
#include "game/tables/GameTable.h"
#include "schema/ItemEnums.h"

#include <cmath>

using enum eSAVETYPE;

static constexpr const char* kChannel = "Test";
static constexpr int kFirstHour = 8; // of the day, in which nobody minds a notification
static constexpr int kLastHour = 20;

void LocalPushNotiManager::OnCreated()
{
	MonoSingleton::OnCreated();
	if (!IsDuplicate())
		KeepAcrossScenes();
}

void LocalPushNotiManager::InitLocalPushNotification()
{
	Notifications& notifications = GetWorld().Get<Notifications>();
	notifications.AskPermission();
	notifications.Register({ kChannel, "Test_Local_Notification", "Defailt Test Local Notification Channel", 4 });
	RemoveAllLocalPushNotifications();
}

void LocalPushNotiManager::RemoveAllLocalPushNotifications() { GetWorld().Get<Notifications>().CancelAll(); }

/// Battles may go on while the window is hidden, and spend what a reminder waits for.
Task LocalPushNotiManager::KeepReminders()
{
	ReminderFacts facts = Session::Instance().Reminders();
	SubscribeLocalPush(facts);
	while (true)
	{
		co_await RealSeconds(1);
		// Stores the new facts and gives back the old ones, so each look is compared with the one
		// a second earlier.
		const ReminderFacts before = std::exchange(facts, Session::Instance().Reminders());
		// Only a growing number of missing tickets puts the refill off and needs a new plan. When
		// the number falls, the planned times stay as they are.
		if (facts.missingEnergy > before.missingEnergy || facts.missingArena > before.missingArena)
			SubscribeLocalPush(facts);
	}
}

void LocalPushNotiManager::OnResume()
{
	// The task has to end as well, or it could plan new reminders while the player is playing.
	_rest.Cancel();
	RemoveAllLocalPushNotifications();
}

/// How long the missing tickets take to refill; 0 when there is nothing to wait for.
static int MinutesToRefill(const ReminderFacts& facts, eTICKETTYPE ticket, int missing, const DateTime& next)
{
	if (missing <= 0 || !facts.tables)
		return 0;
	const GoodsRow* goods = facts.tables->FindGoods(eREWARDTYPE::TICKET, static_cast<int>(ticket));
	// Without a row for the ticket this is 0, and so is the whole result, which means no reminder.
	const int minutes = goods ? std::max(goods->ChargeValue, 0) : 0;
	const double toNext = next.IsSet() ? std::ceil((next - facts.serverTime).TotalMinutes()) : minutes; // it is on its way
	// The next ticket takes what is left of its time, the others a full charge. With 3 missing, 6
	// minutes each and the next in 2.5, that is 2 * 6 + 3 = 15. The clamp counts an overdue ticket
	// as 0 and never lets the next one take longer than a full charge.
	return (missing - 1) * minutes + static_cast<int>(std::clamp(toNext, 0.0, static_cast<double>(minutes)));
}

/// When the last department at work is done; 0 when none works.
static int MinutesOfSchool(const ReminderFacts& facts)
{
	TimeSpan longest;
	for (const DateTime& end : facts.departmentEnds)
		if (end.IsSet())
			longest = std::max(longest, end - facts.serverTime);
	// The fraction is cut off and a minute added, so that the reminder does not come before the
	// work is done: 12.5 minutes become 13.
	return longest > TimeSpan() ? static_cast<int>(longest.TotalMinutes()) + 1 : 0;
}

// In the settings, "true" means that the player has switched the reminder off.
void LocalPushNotiManager::SubscribeLocalPush(const ReminderFacts& facts)
{
	RemoveAllLocalPushNotifications();
	const struct
	{
		eSAVETYPE isOff;
		const char* title;
		const char* text;
		int minutes;
	} reminders[] = {
		{ PUSH_ENERGY, "PUSH_ENERGY_TITLE", "PUSH_ENERGY_DESC",
			MinutesToRefill(facts, eTICKETTYPE::AP, facts.missingEnergy, facts.nextEnergy) },
		{ PUSH_ARENA, "PUSH_ARENA_TITLE", "PUSH_ARENA_DESC",
			MinutesToRefill(facts, eTICKETTYPE::ARENA_BATTLE, facts.missingArena, facts.nextArena) },
		{ PUSH_SCHOOL, "PUSH_SCHOOL_TITLE", "PUSH_SCHOOL_DESC", MinutesOfSchool(facts) },
	};
	FSaveData& saved = FSaveData::Instance();
	// The main switch. The old reminders are already cancelled here, so switching everything off
	// leaves none behind.
	if (saved.GetValueToBoolean(PUSH_ENABLE, false))
		return;
	for (const auto& reminder : reminders)
		if (!saved.GetValueToBoolean(reminder.isOff, false) && reminder.minutes > 0)
			AddLocalPush(reminder.title, reminder.text, reminder.minutes);
}

void LocalPushNotiManager::AddLocalPush(const char* titleKey, const char* textKey, int minutes)
{
	const FLocalizeString& texts = FLocalizeString::Instance();
	GetWorld().Get<Notifications>().Schedule(
		{ texts.GetText(titleKey), texts.GetText(textKey), "icon_0", "icon_1", GetSafeFireTime(minutes), kChannel });
}

DateTime LocalPushNotiManager::GetSafeFireTime(int minutes) const
{
	const DateTime fire = GetWorld().Get<Host>().GetClock().LocalNow().AddMinutes(minutes);
	const bool sleeps = FSaveData::Instance().GetValueToBoolean(PUSH_NIGHT, false);
	// The last hour counts in full: 20:59 is still allowed, 21:00 is not.
	if (!sleeps || (fire.Hour() >= kFirstHour && fire.Hour() <= kLastHour))
		return fire;
	// Late evening moves to the next morning, early morning stays on its own day. 22:30 becomes
	// 08:05 tomorrow, 03:00 becomes 08:05 today.
	const DateTime day = fire.Hour() > kLastHour ? fire.Date().AddDays(1) : fire.Date();
	return day.AddHours(kFirstHour).AddMinutes(5);
}
