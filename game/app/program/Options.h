/// What can be said on the command line.
#pragma once

#include "game/app/Shortcut.h"

#include <stdexcept>
#include <string>

class OptionError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

struct Options
{
	int frames = 0;    // ends after so many; 0: when the player ends it
	std::string until; // "picture": ends when the title is seen, "touch": when it waits for the player
	std::string scene; // opened instead of the title
	std::string shot;  // PNG file of the last frame
	std::string sound; // WAV file of all that is heard
	std::string link;  // a deep link, to be handed to the running game
	Shortcut shortcut; // on an account of its own, which is not saved
	bool showsHelp = false;

	/// Throws an OptionError that says what would be right.
	static Options Parse(int count, char** words);
	static const char* Help();
};
