/// Shows a screen and waits until the player has closed it, or until its scene is gone.
///
///     co_await ShowUntilClosed<UIMailPopup>();
///     Task page = ShowUntilClosed<UIWebViewPopup>([url](UIWebViewPopup& popup) { popup.SetData(url); });
///     co_await page;
///
/// GCC 12 destroys a lambda with captures twice when it is made within a co_await, so the task gets a name first.
#pragma once

#include "engine/task/Task.h"
#include "game/screens/FManager.h"

template <class Screen>
Task ShowUntilClosed(std::function<void(Screen&)> setData = [](Screen&) {})
{
	const TaskHandle opening = FManager::Instance().ShowUI<Screen>(std::move(setData));
	co_await opening;
	co_await Until([] { return !FManager::Find() || !FManager::Find()->IsActiveUI<Screen>(); });
}
