/*
 * Turns the words of the command line into an Options value, or throws an OptionError whose text
 * is ready to print. Parse looks up every option name in two small tables that lead to the field
 * it fills, and takes the word after it as the value. The checks of the moment to stop at and of
 * the scene come after the loop, on the finished values.
 */
#include "game/app/program/Options.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <string_view>
#include <utility>

const char* Options::Help()
{
	return "dravix [--frames N] [--until picture|touch|battle] [--scene NAME] [--shot FILE] [--sound FILE] [--link URL]\n"
		   "       [--story NAME | --stage ID | --open SCREEN]\n"
		   "  --frames N    ends after N frames\n"
		   "  --until WHAT  says so and ends when the title is seen, when it waits for a touch, or when a battle has begun\n"
		   "  --scene NAME  opens a scene for developers instead of the title\n"
		   "  --shot FILE   saves the last frame as a PNG file\n"
		   "  --sound FILE  records what is heard as a WAV file, in the game's own time\n"
		   "  --story NAME  plays a story at once, such as Story_101003\n"
		   "  --stage ID    fights a lesson at once, with the newest pupils\n"
		   "  --open SCREEN opens a screen at once, such as ShopPopup, or PortalPopup:5 for portal 5\n"
		   "                These three play on a rich account that is not saved.\n"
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
		// The pointers lead into the local options, so a found row can be filled without a branch
		// for each name. A new option needs a row here and, by hand, a line in Help.
		const std::pair<const char*, std::string*> texts[] = {
			{ "--scene", &options.scene },
			{ "--link", &options.link },
			{ "--shot", &options.shot },
			{ "--sound", &options.sound },
			{ "--until", &options.until },
			{ "--story", &options.shortcut.story },
			{ "--open", &options.shortcut.screen },
		};
		const std::pair<const char*, int*> numbers[] = { { "--frames", &options.frames },
			{ "--stage", &options.shortcut.stage } };
		const auto text = std::ranges::find(texts, word, &std::pair<const char*, std::string*>::first);
		const auto number = std::ranges::find(numbers, word, &std::pair<const char*, int*>::first);
		if (text == std::end(texts) && number == std::end(numbers))
			throw OptionError("Unknown option '" + std::string(word) + "'.\n" + Help());
		// Steps on to the value, so that the loop does not take it for an option. An option given
		// twice keeps its last value.
		if (++i == count)
			throw OptionError(std::string(word) + " needs a value.\n" + Help());
		// Numbers have to be above 0 because a field of 0 means "not given": frames = 0 runs until
		// the player ends the game.
		if (text != std::end(texts))
			*text->second = words[i];
		else if (!TryParseInt(words[i], *number->second) || *number->second <= 0)
			throw OptionError(std::string(word) + " needs a number above 0, not '" + words[i] + "'.\n" + Help());
	}
	// HasReached in Desktop.cpp treats any other word that is not empty like "touch", so a
	// misspelt moment has to be stopped here.
	if (!options.until.empty() && options.until != "picture" && options.until != "touch" && options.until != "battle")
		throw OptionError("--until needs 'picture', 'touch' or 'battle', not '" + options.until + "'.\n" + Help());
	for (const auto& [scene, shortcut] : { std::pair("Lobby", "--open SCREEN"), std::pair("GameScene", "--stage ID"),
			 std::pair("VisualNovelScene", "--story NAME") })
		if (options.scene == scene)
			throw OptionError(options.scene + " shows nothing without an account. Use " + shortcut + " instead.");
	return options;
}
