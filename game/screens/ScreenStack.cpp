/*
 * Keeps the open screens in the order of their opening, and derives from it their depths and which
 * of them are visible. It doesn't own them: a reference to a destroyed screen reads as none, so
 * the walks test each one. Walks that switch screens on or off go over a copy, since hooks that
 * run then may push or drop others.
 */
#include "game/screens/ScreenStack.h"

static constexpr int kLowestDepth = 100;
static constexpr int kDepthGap = 10; // between a screen and the next one above it

/// A line that goes by itself, and lets touches through: the player is on the screen below it.
static bool IsToast(const FComponent& screen) { return screen.Class().Name().starts_with("UIMessageToast"); }

void ScreenStack::Push(FComponent& screen)
{
	// First, so that the last entry is a living screen whose depth can be built on. The first
	// screen gets 100 + 10 = 110.
	std::erase_if(_screens, [](const Ref<FComponent>& shown) { return !shown; });
	const FComponent* top = _screens.empty() ? nullptr : _screens.back().Get();
	screen.SetPanelDepth((top ? top->GetPanelDepth() : kLowestDepth) + kDepthGap);
	_screens.emplace_back(screen);
}

void ScreenStack::Drop(const FComponent& screen)
{
	std::erase_if(_screens, [&](const Ref<FComponent>& shown) { return !shown || shown == &screen; });
}

FComponent* ScreenStack::Find(const ClassInfo& type) const
{
	for (const Ref<FComponent>& screen : _screens)
		if (screen && &screen->Class() == &type)
			return screen.Get();
	return nullptr;
}

FComponent* ScreenStack::Top(const FComponent* ignored) const
{
	for (auto screen = _screens.rbegin(); screen != _screens.rend(); ++screen)
		if (*screen && !IsToast(**screen) && (!ignored || &(*screen)->Class() != &ignored->Class()))
			return screen->Get();
	return nullptr;
}

void ScreenStack::HideBelow(const FComponent& page)
{
	// Set once the walk has passed the page. A page that isn't in the list hides nothing.
	bool isBelow = false;
	for (const Ref<FComponent>& screen : FromTop())
		if (screen == &page)
			isBelow = true;
		else if (isBelow && screen)
			screen->Owner().SetActive(false);
}

void ScreenStack::ShowFromTop(const FComponent* page, bool isReturning)
{
	for (const Ref<FComponent>& screen : FromTop())
	{
		if (!screen || screen == page)
			continue;
		screen->Owner().SetActive(true);
		// Tested again, as switching it on or ReEnable may have destroyed it.
		if (screen && isReturning)
			screen->ReEnable();
		if (screen && screen->UIType == eUIType::Panel)
			return;
	}
}

void ScreenStack::SpreadDepths()
{
	int last = kLowestDepth;
	for (const Ref<FComponent>& screen : _screens)
		if (screen)
		{
			// Read back rather than counted, so that the next one starts from the depth the screen
			// reports.
			screen->SetPanelDepth(last + kDepthGap);
			last = screen->GetPanelDepth();
		}
}

void ScreenStack::Clear() { _screens.clear(); }

std::vector<Ref<FComponent>> ScreenStack::FromTop() const { return { _screens.rbegin(), _screens.rend() }; }

std::vector<Ref<FComponent>> ScreenStack::FromBottom() const { return _screens; }
