/*
 * Checks the file store inside a temporary folder: whole-file work first, then the refusal of
 * paths that lead outside, then the lock that gives a folder to one holder at a time. Within a
 * test the steps build on what earlier steps left on disk, so they cannot be reordered freely. An
 * absent file shows as an empty optional or false, while a forbidden path throws.
 */
#include "engine/core/Files.h"
#include "engine/core/FolderLock.h"

#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(Files, WholeFiles)
{
	const TempFolder folder;
	const Files files(folder / "data");
	EXPECT_EQ(files.Read("none"), std::nullopt);
	files.Write("a/b/first.txt", "one");
	files.Write("a/b/first.txt", "two");
	EXPECT_EQ(files.Read("a/b/first.txt"), "two");
	files.Append("a/b/first.txt", "+3");
	// The second Write replaced the first, so "two" and "+3" make 5 bytes; had it appended, there
	// would be 8.
	EXPECT_EQ(files.SizeOf("a/b/first.txt"), 5u);
	files.Write("a/empty", "");
	EXPECT_EQ(files.Read("a/empty"), "") << "an empty file is a file";

	const auto mapped = files.Map("a/b/first.txt");
	ASSERT_TRUE(mapped);
	files.Write("a/b/first.txt", "new");
	EXPECT_EQ(mapped->View(), "two+3") << "a mapped file keeps its content when another takes its name";

	EXPECT_TRUE(files.Rename("a/b/first.txt", "c/second.txt"));
	// The source went away with the first rename, which is reported as false and not thrown.
	EXPECT_FALSE(files.Rename("a/b/first.txt", "c/third.txt"));
	// At the top are "a", which still holds "empty", and "c", which the rename had to create.
	ASSERT_EQ(files.List().size(), 2u);
	EXPECT_EQ(files.List()[0].name, "a");
	EXPECT_TRUE(files.List()[0].isFolder);
	ASSERT_EQ(files.List("c").size(), 1u) << "nothing is left behind by writing";
	EXPECT_EQ(files.List("c")[0].size, 3u);
	EXPECT_TRUE(files.List("none").empty());

	EXPECT_TRUE(files.Delete("a"));
	EXPECT_FALSE(files.Delete("a"));
	EXPECT_FALSE(files.Exists("a/empty"));
	EXPECT_EQ(files.SizeOf("c"), std::nullopt) << "a folder is not a file";
	EXPECT_EQ(files.Read("c"), std::nullopt);
}

TEST(Files, PathsCannotLeaveTheFolder)
{
	const TempFolder folder;
	const Files files(folder / "data");
	std::ofstream(folder / "secret") << "x";
	std::filesystem::create_directory(folder / "data-too");
	// Points back to the parent of data, so "link/secret" leaves the folder without any "..". It
	// needs data to exist already, before any file was written.
	std::filesystem::create_symlink(folder.Path(), folder / "data/link");
	// "data-too" begins with the same letters as "data", so comparing paths as plain text prefixes
	// would let the last one through.
	for (const char* path : { "../secret", "/etc/passwd", "a/../../secret", "link/secret", "..", "../data-too/x" })
	{
		EXPECT_THROW(files.Read(path), FileError) << path;
		EXPECT_THROW(files.Write(path, "y"), FileError) << path;
		EXPECT_THROW(files.Delete(path), FileError) << path;
	}
	// The explicit length of 3 keeps the zero byte in the view; a plain literal would end at "a".
	EXPECT_THROW(files.Read(std::string_view("a\0b", 3)), FileError);
	EXPECT_THROW(files.Delete(""), FileError) << "not the folder itself either";
	EXPECT_NO_THROW(files.Write("a/../b/./c", "inside"));
	EXPECT_EQ(files.Read("b/c"), "inside");
	EXPECT_EQ(std::filesystem::file_size(folder / "secret"), 1u);
}

TEST(FolderLock, OneCopyAtATime)
{
	const TempFolder folder;
	std::filesystem::create_directory(folder / "data"); // an older version left it open
	std::filesystem::permissions(folder / "data", std::filesystem::perms(0755));
	{
		const FolderLock first(folder / "data");
		EXPECT_EQ(first.State(), eFolderLock::Held);
		EXPECT_EQ(FolderLock(folder / "data").State(), eFolderLock::HeldByAnother);
	}
	EXPECT_EQ(FolderLock(folder / "data").State(), eFolderLock::Held);
	// The lock is kept in a file called "lock", and no folder can be made beneath a file.
	EXPECT_EQ(FolderLock(folder / "data/lock/below a file").State(), eFolderLock::NotWritable);
	EXPECT_EQ(std::filesystem::status(folder / "data").permissions(), std::filesystem::perms(0700));
}
