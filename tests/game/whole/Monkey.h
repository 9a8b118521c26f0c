/// Taps, drags, types and presses back at random, among whatever is within reach. The same seed gives the same play.
#pragma once

#include "tests/support/game/Player.h"

#include <deque>
#include <set>

class Monkey
{
public:
	Monkey(Player& player, uint64_t seed) : _player(player), _random(seed) {}

	void Act();
	/// As somebody who is lost: mostly the back key, else any button. Fails the test unless that leads to the bare lobby.
	void FindLobby();

	/// The last actions, for failure messages.
	std::string Trail() const;
	/// Classes of the screens that have been on top.
	const std::set<std::string>& Seen() const { return _seen; }
	/// Battles whose result screen he has seen.
	int Results() const { return _results; }

private:
	/// Its weight in the draw. What was touched least is likeliest, so that a long list does not take all taps.
	float Appeal(const Object& object);
	/// Null if nothing can be touched.
	Object* Choose();
	/// Left to himself he gives up every battle. This lets it play itself to its end, unless a popup that he closes leaves it.
	void WatchBattle();
	void Tap();
	/// Anywhere, if it is null.
	void Tap(Object* object);
	void Drag();
	void PressBack();
	void Note(std::string action);
	void Pause(float longest);
	void Wait(float seconds);
	void LongFrame(float seconds);
	Vec2 AnyPixel();

	Player& _player;
	Random _random;
	std::deque<std::string> _trail;
	std::map<std::string, int> _touches; // by the object's path
	std::set<std::string> _seen;
	Ref<FComponent> _lastResult;
	int _results = 0;
	std::vector<std::string_view> _errand;
	std::map<std::string, int> _errandTouches; // by the object's name
	int _eagerFor = 0;                         // actions for which he still follows the errand
	bool _isSmooth = false; // waits at 30 frames a second; else in long frames as on a slow machine, which costs far less
};

/// A number from the environment, for longer runs and other seeds.
int Setting(const char* name, int usual);

/// What is wrong with the account, whatever was played: nothing below zero, nothing twice, nothing worn or placed that is gone.
std::vector<std::string> AccountFaults(const GameInfo& info);
