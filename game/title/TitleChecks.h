/// The two files of the patch server that tell which game server and which content belong to this build, and whether the game
/// is open.
#pragma once

#include "engine/task/Task.h"

#include <string>
#include <string_view>

class TitleUIManager;

class TitleChecks
{
public:
	explicit TitleChecks(TitleUIManager& title) : _title(title) {}

	/// Whether the game may go on. If not, the player has been told why, and his next touch checks again.
	TaskOf<bool> Run();

private:
	TaskOf<bool> ReadVersions();
	TaskOf<bool> CheckServer();
	TaskOf<std::string> ReadServerFile(std::string path);
	void ReadServerValues(std::string_view text);
	bool IsUpdateNeeded();
	bool IsUnderMaintenance();
	void ShowServerError();
	void LetRestart();

	TitleUIManager& _title;
	struct ServerFile
	{
		int storeVersion = 0;
		bool isOpen = false;
		bool isLetIn = false; // this device may enter while the server is closed
		std::string storeUrl;
		std::string maintenanceStart, maintenanceEnd, maintenanceType;
	} _server;
};
