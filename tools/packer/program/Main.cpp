// Packs the content of the game. See Packer.h for what it makes.

#include "tools/packer/Packer.h"

#include <chrono>
#include <cstdio>

int main(int count, char** words)
{
	if (count < 3)
	{
		std::fprintf(stderr, "packer TARGET FOLDER… packs content folders. FOLDER=PREFIX puts PREFIX before its addresses.\n");
		return 2;
	}
	try
	{
		const auto start = std::chrono::steady_clock::now();
		std::vector<ContentFolder> folders;
		for (int i = 2; i < count; ++i)
		{
			const std::string_view folder = words[i];
			const size_t equals = folder.find('=');
			folders.push_back(
				{ folder.substr(0, equals), equals == std::string_view::npos ? "" : std::string(folder.substr(equals + 1)) });
		}
		Packer packer(std::move(folders), words[1]);
		const bool isGood = packer.Run();
		std::fputs((packer.Warnings() + packer.Problems().ToText()).c_str(), stderr);
		const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
		std::fprintf(isGood ? stdout : stderr, "%s (%.2f s)\n", packer.Summary().c_str(), seconds);
		return isGood ? 0 : 1;
	}
	catch (const std::exception& error)
	{
		std::fprintf(stderr, "The content cannot be packed: %s\n", error.what());
		return 1;
	}
}

// A drawing with letters in it wakes the font library, which keeps its settings to the end.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }
