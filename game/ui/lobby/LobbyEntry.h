/// The screens that greet the player in the lobby, and the guarded ways into arena, tower and web pages.
#pragma once

#include "engine/task/Task.h"
#include "schema/AppEnums.h"

class GameInfo;

/// The login bonuses of running campaigns and then the daily one, each after the player has closed the one before.
Task ShowDailyUI(bool isShowStamp);
/// False if there is nothing to advertise. `focusId` is the banner to begin with, or -1.
TaskOf<bool> ShowBannerUI(int focusId);

// Unless it is closed to the player or its season is being settled; then they say so.

void ShowArenaUI();
void ShowTowerUI();

void ShowWebViewPopup(eWebURLType type);
