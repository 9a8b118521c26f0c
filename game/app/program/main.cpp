/*
 * Starts the program and decides what may touch the data folder, and when. A link is left for the
 * running game and ends the run before the lock is taken; otherwise the folder is locked, then
 * checked for faults and for a damaged save, and after that the device's id is read and the game
 * runs on a Desktop. A shortcut puts a temporary folder in place of the player's own. The exit
 * code is 0 after a normal end, help or a link, and 1 after a failure or a refused question.
 */
#include "game/app/program/Desktop.h"

#include "engine/core/Files.h"
#include "game/app/StartFault.h"
#include "game/base/DeviceId.h"
#include "game/core/DeepLinks.h"

#include <cstdlib>
#include <exception>
#include <filesystem>
#include <iostream>
#include <optional>

#include <sys/stat.h>

static std::filesystem::path DataFolder()
{
	// A variable that is set but empty counts as not set.
	const char* chosen = std::getenv("DRAVIX_DATA");
	return chosen != nullptr && *chosen != '\0' ? std::filesystem::path(chosen) : Files::UserFolder("dravix");
}

/// For a run that saves nothing.
class PassingFolder
{
public:
	PassingFolder()
	{
		// mkdtemp writes the chosen name over the six X in place, so it needs a buffer of our own
		// that can be changed.
		std::string name = std::filesystem::temp_directory_path() / "dravix-XXXXXX";
		if (::mkdtemp(name.data()) == nullptr)
			throw std::runtime_error("No folder could be made in " + std::filesystem::temp_directory_path().string() + ".");
		path = name;
	}
	~PassingFolder()
	{
		// With an error code, remove_all reports a failure without throwing, which a destructor
		// must not do.
		std::error_code ignored;
		std::filesystem::remove_all(path, ignored);
	}
	// A copy would remove the folder while the other object still uses it.
	PassingFolder(const PassingFolder&) = delete;
	PassingFolder& operator=(const PassingFolder&) = delete;

	std::filesystem::path path;
};

/// A run that ends by itself has nobody to close a box.
static bool HasPlayer(const Options& options) { return options.frames == 0 && options.until.empty(); }

static int Fail(const std::string& why, const Options& options)
{
	std::cerr << why << "\n";
	if (HasPlayer(options))
		Window::ShowMessageBox("Dravix", why);
	return 1;
}

int main(int count, char** words)
{
	// Stands outside the try block because the last handler still asks it for HasPlayer, and
	// because Desktop keeps a reference to it.
	Options options;
	try
	{
		options = Options::Parse(count, words);
		if (options.showsHelp)
		{
			std::cout << Options::Help();
			return 0;
		}
		const std::filesystem::path content = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "game";
		// Declared before the lock, the desktop and the game, so it is destroyed after them and
		// the folder goes last.
		std::optional<PassingFolder> passing;
		if (options.shortcut.IsSet())
			passing.emplace();
		const std::filesystem::path data = passing ? passing->path : std::filesystem::absolute(DataFolder());
		if (!options.link.empty()) // before the lock, which the running game holds
		{
			umask(S_IRWXG | S_IRWXO); // the link holds an authorization code
			DeepLinks::Leave(Files(data), options.link);
			return 0;
		}
		const FolderLock lock(data);
		if (const std::string fault = FindStartFault(lock, data, content, Device::FromHost().language); !fault.empty())
			return Fail(fault, options);
		if (const auto question = AskAboutDamagedSave(data, Device::FromHost().language))
		{
			std::cerr << question->text << "\n";
			if (!HasPlayer(options) || !Window::AskInMessageBox("Dravix", question->text, question->yes, question->no))
				return 1;
		}
		Device device = Device::FromHost();
		// ReadDeviceId writes to the data folder, so it has to wait for the lock and for the
		// player's answer about a damaged save.
		device.uniqueId = ReadDeviceId(data, device.uniqueId);
		Desktop desktop(device, options);
		ServerRoute servers;
		if (passing)
			servers.configure = [](Config& config) { config._network = false; };
		Game game({ desktop, content, data, Random::FromDevice(), std::move(servers) });
		desktop.Run(game);
		return 0;
	}
	catch (const OptionError& error)
	{
		std::cerr << error.what() << "\n";
		return 1;
	}
	catch (const std::exception& error)
	{
		return Fail(error.what(), options);
	}
}
