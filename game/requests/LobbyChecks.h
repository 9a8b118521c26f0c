/// Lobby-entry checks: each compares the account with the tables and the clock, and asks the server for what is missing or stale.
///
/// They open no screen; the caller decides what to show from the result. Every wait ends on any outcome of its request, and
/// showing a failure is left to the request.
#pragma once

#include "engine/task/Task.h"

/// The post-login sync, once after the lobby server was joined. At the title it ends by going on to the lobby.
Task CheckRecvNotiUserLoginChangeData();
/// Reads the school again if it is stale. Stays stale when that fails.
Task SchoolInfoCheck();

/// Replaces a portrait or frame that the player may not use. True if it did.
TaskOf<bool> UserMarkCheck();
/// Begins the seasons of running passes. True if any pass runs.
TaskOf<bool> PassCheck();
/// True if a new day's bonus was posted.
TaskOf<bool> LoginBonusCheck();
/// Begins running events. True if any event runs.
TaskOf<bool> EventCheck();

// True if they asked the server

TaskOf<bool> GuerrillaMailCheck();
TaskOf<bool> ServerTableChangeCheck();
TaskOf<bool> ServerHotTimeMissionCheck();
TaskOf<bool> MailCheck();
/// True if a surprise package was opened; that is left to chance.
TaskOf<bool> SurprisePackageCheck();
