/*
 * Checks that a broken installation is reported for what it is. Install builds a folder of links
 * to the packed game, and Spoil replaces single files in it with altered copies, so the packed
 * content itself stays whole. The first test asks FindStartFault directly about one obstacle after
 * another. The second starts the game on damaged content and waits for the message about missing
 * content on its title screen.
 */
#include "game/app/StartFault.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

namespace fs = std::filesystem;

/// Links to the packed content, of which a test replaces single files.
static fs::path Install(const TempFolder& folder)
{
	const fs::path packed = DRAVIX_BUILD_DIR "/game";
	for (const char* part : { "packaged", "patch" })
		for (const fs::directory_entry& entry : fs::recursive_directory_iterator(packed / part))
		{
			// Keeps the place within the content: patch/x below the packed folder becomes
			// game/patch/x below the test's own.
			const fs::path link = folder / "game" / entry.path().lexically_relative(packed);
			fs::create_directories(link.parent_path());
			if (!entry.is_directory())
				fs::create_symlink(entry, link);
		}
	return folder / "game";
}

static void Spoil(const fs::path& file, const std::function<void(std::string&)>& change)
{
	// The bytes are copied before the file goes. Removing it takes away only the link, and the
	// changed copy is written as a file of its own in its place.
	std::string bytes(MappedFile::Open(file)->View());
	change(bytes);
	fs::remove(file);
	Files(file.parent_path()).Write(file.filename().string(), bytes);
}

TEST(Installation, WhatKeepsTheGameFromStartingIsNamed)
{
	const TempFolder folder;
	const fs::path content = Install(folder), data = folder / "data", unusable = data / "lock/data";
	const auto fault = [&](const FolderLock& lock, const fs::path& from) {
		return FindStartFault(lock, data, from, eSystemLanguage::Other);
	};
	// Held until the test ends, so that a second lock on the same folder stands for a second game.
	const FolderLock lock(data);
	EXPECT_EQ(fault(lock, content), "");
	EXPECT_EQ(fault(FolderLock(data), content), "The game is already running.");
	EXPECT_TRUE(fault(FolderLock(unusable), content).starts_with("The game cannot write"));
	EXPECT_TRUE(fault(lock, folder / "nothing").starts_with("Files of the game"));
	Files(data).Write("content", "a file where the downloads' folder should be");
	EXPECT_TRUE(fault(lock, content).starts_with("The game cannot write"));
	// Each obstacle is cleared before the next is set up, so the answer can only be about the
	// newest one.
	fs::remove(data / "content");
	// A folder stands where a file is expected, and the message has to end with its name.
	fs::create_directory(data / "device.key");
	EXPECT_TRUE(fault(lock, content).ends_with("device.key"));
	fs::remove(data / "device.key");
	// Comes last because the halved bundle is not restored.
	Spoil(content / "packaged/Resources.bundle", [](std::string& bytes) { bytes.resize(bytes.size() / 2); });
	EXPECT_TRUE(fault(lock, content).starts_with("Files of the game"));
}

TEST(Installation, DamageIsNotBlamedOnTheNetwork)
{
	// Changes one bit in the middle and leaves the size alone, so only a look at the contents can
	// notice it.
	const auto flipBit = [](std::string& bytes) { bytes[bytes.size() / 2] ^= 1; };
	const std::pair<const char*, std::function<void(const fs::path&)>> cases[] = {
		{ "no patch folder", [](const fs::path& content) { fs::remove_all(content / "patch"); } },
		{ "a bit in the tables",
			[&](const fs::path& content) { Spoil(content / "packaged/AssetBundles/Android/system", flipBit); } },
		{ "a bit in a bundle",
			[&](const fs::path& content) {
				// The listing is finished before the first file is spoiled, as Spoil removes and
				// writes files in the very folder being listed.
				for (const fs::path& file : std::vector<fs::path>(fs::directory_iterator(content / "packaged/Addressables"), {}))
					if (file.filename().string().starts_with("SoundFxVoice"))
						Spoil(file, flipBit);
			} },
	};
	AllowErrors("bundle");
	for (const auto& [name, spoil] : cases)
	{
		SCOPED_TRACE(name);
		// Declared before the player, so the folder outlives the game that reads from it.
		const TempFolder folder;
		PlayerSetup setup{ .content = Install(folder) };
		spoil(setup.content);
		Player player(setup);
		player.Tap("LanguageSelectPopup/ApplyBtn");
		player.WaitUntil(
			[&] {
				// The law popup may come up at some point during the wait, so it is looked for in
				// each round and tapped away when it can be.
				if (player.CanTap("LawPopup/OkBtn"))
					player.Tap("LawPopup/OkBtn");
				return player.SeesText(Text("Msg_Title_ContentMissing"));
			},
			"the message");
	}
}
