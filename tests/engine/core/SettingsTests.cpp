/*
 * Checks that settings keep their values whatever happens to their file: a normal close, a killed
 * process, damaged bytes, a full disk, or a file lost while it is open. The usual path is to write
 * through one Settings object, let it go out of scope so that it saves and closes, spoil the file,
 * and read it through a second object. A test that provokes error messages names them at its
 * start.
 */
#include "engine/core/Log.h"
#include "engine/core/Settings.h"

#include "tests/support/Errors.h"
#include "tests/support/FullDisk.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fstream>
#include <limits>

#include <sys/wait.h>
#include <unistd.h>

TEST(Settings, KeepTheirKinds)
{
	Settings settings;
	settings.SetInt("Volume", 7);
	settings.SetFloat("Speed", 2.4f);
	settings.SetText("Name", "한 'x'");
	EXPECT_EQ(settings.GetInt("Volume"), 7);
	EXPECT_EQ(settings.GetFloat("Speed"), 2.4f);
	EXPECT_EQ(settings.GetText("Name"), "한 'x'");
	EXPECT_EQ(settings.GetInt("volume", 3), 3) << "keys are exact";
	EXPECT_EQ(settings.GetInt("Name", 3), 3) << "a text is no number";
	EXPECT_FALSE(settings.Has("volume")) << "reading stores nothing";
	settings.Delete("Volume");
	EXPECT_FALSE(settings.Has("Volume"));
	settings.DeleteAll();
	EXPECT_FALSE(settings.Has("Name"));
	EXPECT_TRUE(settings.Save()) << "in memory there is nothing to go wrong";
}

TEST(Settings, SurviveTheProgram)
{
	const TempFolder folder;
	// The length is given because a string made from the literal alone would end at the zero byte.
	// All three bytes must come back.
	const std::string odd("a\0b", 3);
	{
		Settings settings(folder / "new/settings.db");
		settings.SetInt("Lowest", std::numeric_limits<int>::min());
		settings.SetFloat("Whole", 3);
		settings.SetText("Odd", odd);
		settings.SetText("Gone", "x");
		EXPECT_TRUE(settings.Save());
		// The text is already in the file at this point, so its deletion has to be saved as well
		// when the object closes.
		settings.Delete("Gone");
		settings.SetInt("Late", 1);
	}
	Settings settings(folder / "new/settings.db");
	EXPECT_EQ(settings.GetInt("Lowest"), std::numeric_limits<int>::min());
	EXPECT_EQ(settings.GetFloat("Whole"), 3) << "a whole decimal is still a decimal";
	EXPECT_EQ(settings.GetText("Odd"), odd);
	EXPECT_EQ(settings.GetInt("Late"), 1) << "closing saves";
	EXPECT_FALSE(settings.Has("Gone"));
	EXPECT_TRUE(settings.SetAside().empty());
}

TEST(Settings, KilledProgramLosesNothingThatWasSaved)
{
	const TempFolder folder;
	const std::filesystem::path file = folder / "settings.db";
	int confirmed[2];
	// The child sends each number through this pipe after its Save() has succeeded, which tells
	// the parent what the file must hold at least.
	ASSERT_EQ(::pipe(confirmed), 0);
	const pid_t child = ::fork();
	if (child == 0)
	{
		Settings settings(file);
		for (int i = 1;; i++)
		{
			// Both values change before a single Save(), so a file in which they differ would show
			// a save that was only half done.
			settings.SetInt("First", i);
			settings.SetText("Second", std::to_string(i));
			if (!settings.Save() || ::write(confirmed[1], &i, sizeof i) != sizeof i)
				::_exit(1);
		}
	}
	int last = 0;
	while (last < 50 && ::read(confirmed[0], &last, sizeof last) == sizeof last)
		;
	::kill(child, SIGKILL);
	::waitpid(child, nullptr, 0);
	::close(confirmed[1]);
	// Takes the numbers the child still wrote before it died. The parent's own write end had to be
	// closed first, since read() reports the end of a pipe only when no writer is left.
	while (::read(confirmed[0], &last, sizeof last) == sizeof last)
		;
	::close(confirmed[0]);

	const Settings settings(file);
	EXPECT_GE(last, 50);
	// The child may die between a save and its report. The file can then be one round ahead of
	// last, but not behind it.
	EXPECT_GE(settings.GetInt("First"), last);
	EXPECT_EQ(settings.GetText("Second"), std::to_string(settings.GetInt("First"))) << "changes saved together stay together";
}

TEST(Settings, DamagedFileIsSetAside)
{
	ExpectError("The settings file was damaged");
	const TempFolder folder;
	const std::filesystem::path file = folder / "settings.db";
	// The texts alone make 2000 * 50 = 100000 bytes, so the range spoiled further down, from 40960
	// to 49151, lies well inside the file.
	const auto fill = [&] {
		Settings settings(file);
		for (int i = 0; i < 2000; i++)
			settings.SetText("Key" + std::to_string(i), std::string(50, 'x'));
	};
	// Opening for reading and writing keeps the rest of the file. A plain output stream would
	// empty it first.
	const auto spoil = [&](std::streamoff from, int size) {
		std::fstream(file, std::ios::in | std::ios::out | std::ios::binary)
			.seekp(from)
			.write(std::string(static_cast<size_t>(size), '?').data(), size);
	};

	fill();
	spoil(0, 100);
	// Round 1 meets a file without a readable header, round 2 one with a whole header and broken
	// contents. The file set aside in round 1 is still there, so the second gets the next number
	// instead of overwriting it.
	for (int round = 1; round <= 2; round++)
	{
		testing::internal::CaptureStderr();
		{
			Settings settings(file);
			EXPECT_FALSE(settings.Has("Key5"));
			EXPECT_EQ(settings.SetAside(), file.string() + ".damaged" + std::to_string(round));
			EXPECT_TRUE(std::filesystem::exists(settings.SetAside()));
			settings.SetInt("New", 1);
			EXPECT_TRUE(settings.Save());
		}
		EXPECT_NE(testing::internal::GetCapturedStderr().find("[error]"), std::string::npos);
		EXPECT_EQ(Settings(file).GetInt("New"), 1);
		fill();
		spoil(40960, 8192); // this time only in the middle
	}
}

TEST(Settings, NoDamagedHeaderByteKeepsThemFromBeingSaved)
{
	ExpectError("The settings file was damaged");
	const TempFolder folder;
	for (const int place : { 16, 18, 19, 20, 47, 59 }) // page size, versions, reserved space, format, encoding
	{
		const std::filesystem::path file = folder.Path() / (std::to_string(place) + ".db");
		// The temporary object dies at the end of this statement, which saves and closes the file
		// before the next line damages it.
		Settings(file).SetInt("Old", 1);
		// At 16, for instance, the '?' (0x3F) becomes the high byte of the page size, and no
		// number from 0x3F00 to 0x3FFF is a power of two, as SQLite demands.
		std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(place).put('?');
		{
			Settings settings(file);
			settings.SetInt("New", 2);
			EXPECT_TRUE(settings.Save()) << "byte " << place;
		}
		EXPECT_EQ(Settings(file).GetInt("New"), 2) << "byte " << place;
	}
}

TEST(Settings, AnUnusableFileIsReportedAndNotReplaced)
{
	ExpectError("will not be saved");
	const TempFolder folder;
	testing::internal::CaptureStderr();
	Settings settings(folder.Path()); // a folder
	settings.SetInt("A", 1);
	EXPECT_EQ(settings.GetInt("A"), 1) << "the game goes on";
	EXPECT_FALSE(settings.Save()) << "but is not told that this was saved";
	EXPECT_NE(testing::internal::GetCapturedStderr().find("will not be saved"), std::string::npos);
	// The folder must still stand under its own name, neither moved aside like a damaged file nor
	// replaced by a new one.
	EXPECT_TRUE(std::filesystem::is_directory(folder.Path()));
}

TEST(Settings, TheLastGoodCopyTakesThePlaceOfALostFile)
{
	ExpectError("its last good copy takes its place");
	struct Case
	{
		const char* name;
		void (*lose)(const std::filesystem::path& file);
	};
	const Case cases[] = {
		{ "a damaged header", [](const auto& file) { std::fstream(file, std::ios::in | std::ios::out).seekp(0).put('?'); } },
		{ "cut off", [](const auto& file) { std::filesystem::resize_file(file, 5000); } },
		{ "emptied", [](const auto& file) { std::filesystem::resize_file(file, 0); } },
		{ "removed", [](const auto& file) { std::filesystem::remove(file); } },
		{ "one wrong bit in a key",
			[](const auto& file) {
				// Reading through the buffer iterators sets no end-of-file flag on the stream, so
				// seekp and put still work afterwards.
				std::fstream out(file, std::ios::in | std::ios::out | std::ios::binary);
				const std::string bytes(std::istreambuf_iterator<char>(out), {});
				// 'P' is 0x50 and becomes 0x70, which is 'p'. Header and lengths stay right, so
				// only a look at the contents can find this damage.
				out.seekp(static_cast<std::streamoff>(bytes.find("Pupil500"))).put('P' ^ 0x20);
			} },
	};
	for (const Case& c : cases)
	{
		const TempFolder folder;
		const std::filesystem::path file = folder / "settings.db";
		{
			Settings settings(file);
			for (int i = 0; i < 1000; i++)
				settings.SetInt("Pupil" + std::to_string(i), i);
			// The copy is taken before Late is set and so lags one change behind the file. That is
			// why the checks below ask for Pupil999 and not for Late.
			EXPECT_TRUE(settings.KeepCopy());
			settings.SetInt("Late", 1);
		}
		EXPECT_EQ(Settings::Examine(file), eSettingsFile::Usable);
		c.lose(file);
		// False for the removed file: Examine must report the loss without creating the file
		// again.
		const bool isThere = std::filesystem::exists(file);
		EXPECT_EQ(Settings::Examine(file), eSettingsFile::Damaged) << c.name;
		EXPECT_EQ(std::filesystem::exists(file), isThere) << c.name << ": nothing changes before the player knows";
		Settings settings(file);
		EXPECT_EQ(settings.GetInt("Pupil999"), 999) << c.name;
		EXPECT_TRUE(std::filesystem::exists(settings.SetAside())) << c.name;
		settings.SetInt("New", 1);
		EXPECT_TRUE(settings.Save()) << c.name;
		EXPECT_EQ(Settings::Examine(file), eSettingsFile::Usable) << c.name;
	}
}

TEST(Settings, AFullDiskIsNoDamage)
{
	ExpectError("will not be saved");
	const TempFolder folder;
	const std::filesystem::path file = folder / "settings.db";
	{
		Settings settings(file);
		settings.SetInt("Pupils", 14);
		EXPECT_TRUE(settings.KeepCopy());
		// Now the copy holds 14 and the file 24. If a full disk were taken for damage, the copy
		// would replace the file and 14 would come back at the end.
		settings.SetInt("Pupils", 24);
	}
	{
		const FullDisk full;
		EXPECT_EQ(Settings::Examine(file), eSettingsFile::Unusable);
		EXPECT_EQ(Settings(file).SetAside(), "");
	}
	EXPECT_EQ(Settings(file).GetInt("Pupils"), 24);
}

TEST(Settings, AFileLostInUseIsWrittenAnewFromMemory)
{
	AllowErrors("The settings");
	const std::pair<const char*, void (*)(const std::string&)> losses[] = {
		{ "removed", [](const std::string& file) { std::filesystem::remove(file); } },
		{ "replaced",
			[](const std::string& file) {
				// The temporary object closes its file before the rename. The settings under test
				// still have the old file open, which no longer has a name.
				Settings(file + "2").SetInt("Foreign", 1);
				std::filesystem::rename(file + "2", file);
			} },
		{ "damaged",
			[](const std::string& file) {
				// The texts take 1000 * 4000 = 4000000 bytes, so this overwrites the front of the
				// file in place while it is open, and leaves the tail.
				std::fstream(file, std::ios::in | std::ios::out).write(std::string(3000000, '?').data(), 3000000);
			} },
	};
	for (const auto& [name, lose] : losses)
	{
		const TempFolder folder;
		const std::string file = folder / "settings.db";
		const auto fill = [](Settings& settings, char letter) {
			for (int i = 0; i < 1000; i++) // more than SQLite keeps in its cache
				settings.SetText("Pupil" + std::to_string(i), std::string(4000, letter));
			return settings.Save();
		};
		{
			Settings settings(file);
			EXPECT_TRUE(fill(settings, 'a'));
			lose(file);
			// Each key gets a new letter, so an 'a' read back later would be a value from before
			// the loss.
			EXPECT_TRUE(fill(settings, 'b')) << name;
		}
		const Settings settings(file);
		EXPECT_EQ(settings.GetText("Pupil999"), std::string(4000, 'b')) << name;
		// The replacing file must not be adopted: its contents may not mix with those from memory.
		EXPECT_FALSE(settings.Has("Foreign")) << name;
	}
}

TEST(Settings, AfterAFailedSaveNothingIsLostOnceThereIsRoom)
{
	ExpectError("could not be saved");
	const TempFolder folder;
	const std::string file = folder / "settings.db";
	Settings settings(file);
	settings.SetInt("Old", 1);
	EXPECT_TRUE(settings.Save());
	settings.SetText("New", std::string(50000, 'x'));
	{
		const FullDisk full;
		EXPECT_FALSE(settings.Save());
		EXPECT_FALSE(settings.KeepCopy());
		// Nothing exists at this path, yet the answer is not Damaged: with no room on the disk
		// nothing can be said against the file.
		EXPECT_EQ(Settings::Examine(folder / "other/settings.db"), eSettingsFile::Unusable);
	}
	// Memory holds New and the file does not. This stays so until a Save() succeeds.
	EXPECT_TRUE(settings.IsBehind());
	EXPECT_FALSE(std::filesystem::exists(file + ".damaged1")) << "a full disk is no damage";
	EXPECT_TRUE(settings.Save());
	EXPECT_FALSE(settings.IsBehind());
	// Read through a second object while the first is still open, so the value must come from the
	// file and not from memory.
	EXPECT_EQ(Settings(file).GetText("New").size(), 50000u);
}
