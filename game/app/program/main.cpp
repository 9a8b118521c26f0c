#include "game/app/program/Desktop.h"

#include "engine/core/Files.h"

#include <cstdlib>
#include <exception>
#include <filesystem>
#include <iostream>

static std::filesystem::path DataFolder()
{
	const char* chosen = std::getenv("DRAVIX_DATA");
	return chosen != nullptr && *chosen != '\0' ? std::filesystem::path(chosen) : Files::UserFolder("dravix");
}

int main(int count, char** words)
{
	try
	{
		const Options options = Options::Parse(count, words);
		if (options.showsHelp)
		{
			std::cout << Options::Help();
			return 0;
		}
		const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
		const Files data(DataFolder());
		Desktop desktop;
		Game game({ desktop, program / "game", data.Folder(), Random::FromDevice() });
		desktop.Run(game, options);
		return 0;
	}
	catch (const std::exception& error)
	{
		std::cerr << error.what() << "\n";
		return 1;
	}
}
