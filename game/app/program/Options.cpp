#include "game/app/program/Options.h"

#include "engine/core/Text.h"

#include <string_view>

const char* Options::Help()
{
	return "dravix [--frames N] [--until picture|touch|battle] [--scene NAME] [--shot FILE] [--sound FILE] [--link URL]\n"
		   "  --frames N    ends after N frames\n"
		   "  --until WHAT  says so and ends when the title is seen, when it waits for a touch, or when a battle has begun\n"
		   "  --scene NAME  opens another scene than the title\n"
		   "  --shot FILE   saves the last frame as a PNG file\n"
		   "  --sound FILE  records what is heard as a WAV file, in the game's own time\n"
		   "  --link URL    hands a link from the browser to the running game, and ends\n"
		   "Settings and downloads are kept in the folder DRAVIX_DATA, or else in the user's own data folder.\n";
}

Options Options::Parse(int count, char** words)
{
	Options options;
	for (int i = 1; i < count; i++)
	{
		const std::string_view word = words[i];
		if (word == "--help" || word == "-h")
		{
			options.showsHelp = true;
			return options;
		}
		if (word != "--frames" && word != "--scene" && word != "--shot" && word != "--until" && word != "--sound" &&
			word != "--link")
			throw OptionError("Unknown option '" + std::string(word) + "'.\n" + Help());
		if (++i == count)
			throw OptionError(std::string(word) + " needs a value.\n" + Help());
		if (word == "--scene")
			options.scene = words[i];
		else if (word == "--link")
			options.link = words[i];
		else if (word == "--shot")
			options.shot = words[i];
		else if (word == "--sound")
			options.sound = words[i];
		else if (word == "--until")
		{
			options.until = words[i];
			if (options.until != "picture" && options.until != "touch" && options.until != "battle")
				throw OptionError("--until needs 'picture', 'touch' or 'battle', not '" + options.until + "'.\n" + Help());
		}
		else if (!TryParseInt(words[i], options.frames) || options.frames <= 0)
			throw OptionError("--frames needs a number above 0, not '" + std::string(words[i]) + "'.\n" + Help());
	}
	return options;
}
