/// What can be said on the command line.
#pragma once

#include <stdexcept>
#include <string>

class OptionError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

struct Options
{
	int frames = 0;            // ends after so many; 0: when the player ends it
	bool untilReady = false;   // ends when the title waits for the player's touch
	std::string scene;         // opened instead of the title
	std::string shot;          // PNG file of the last frame
	bool showsHelp = false;

	/// Throws an OptionError that says what would be right.
	static Options Parse(int count, char** words);
	static const char* Help();
};
