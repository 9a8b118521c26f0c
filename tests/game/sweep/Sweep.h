/// The sweep opens every screen class that is linked, so a screen that opens without data needs nothing here. Any other
/// gets a line in the file of its feature, beside this one:
///
///     static const Visits visits = {
///         Visit<UIMessageToastPopup>([](auto& toast) { toast.SetData(Text("Msg_Network_Unstable")); }),
///         Visit<UIInventoryPopup>().As("Weapons").Then([](Player& player) { player.Tap("WeaponTab"); }),
///     };
#pragma once

#include "game/screens/Widgets.h"
#include "tests/support/game/Player.h"

struct ScreenVisit
{
	using Act = std::function<void(Player&)>;

	/// Names a further state of the screen, where it has several lines.
	ScreenVisit& As(std::string name) { return state = std::move(name), *this; }
	/// For a screen that needs the manager or the objects of its own scene.
	ScreenVisit& InScene(std::string name) { return scene = std::move(name), *this; }
	/// For a screen that fills the picture by itself, with a place and with figures.
	ScreenVisit& WithItsOwnPlace() { return hasPlace = true, *this; }
	/// Runs each time before the screen opens: gives the account what the screen is about.
	ScreenVisit& Given(Act act) { return prepare = std::move(act), *this; }
	/// Runs once it is open: chooses a tab, say.
	ScreenVisit& Then(Act act) { return use = std::move(act), *this; }

	const ClassInfo* type = nullptr;
	std::function<void()> show;
	std::string state;
	std::string scene = PlayerSetup().scene;
	bool hasPlace = false;
	Act prepare;
	Act use;
};

template <class T>
ScreenVisit Visit(std::function<void(T&)> setData = [](T&) {})
{
	return { &ClassInfo::Of<T>(), [setData] { FManager::Instance().ShowUI<T>(setData); } };
}

struct Visits
{
	Visits(std::initializer_list<ScreenVisit> visits);
};

/// Those that are listed, and a plain one for every other screen.
std::vector<ScreenVisit> AllVisits();
/// Where pictures are taken, the screen opens before a battle that has just been won, as for the player.
void WinABattle(Player& player);
std::string NameOf(const ScreenVisit& visit);
