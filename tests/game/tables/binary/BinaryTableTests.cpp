/*
 * Tests the binary QBLF tables from the bytes of a single row up to the patcher that downloads
 * them. The plain tests put images together by hand and send them through LoadImage, which
 * encrypts and loads them. The fixture instead offers the files that the build has packed on a
 * local web server, lets the patcher fetch them into an empty folder and reads them back with the
 * loader. Its tests therefore begin with a successful Patch, and then spoil the server or the
 * folder to see what is fetched, refused or kept.
 */
#include "../../../engine/asset/WebServer.h"
#include "engine/asset/Assets.h"
#include "engine/core/Clock.h"
#include "engine/core/Codecs.h"
#include "game/tables/CsvTable.h"
#include "game/tables/binary/CommandCheckListTable.h"
#include "game/tables/binary/GameClientTable.h"
#include "game/tables/binary/GameTableExtensions.h"
#include "game/tables/binary/QblfPatcher.h"
#include "game/tables/binary/SoundTable.h"
#include "game/tables/binary/StringTable.h"
#include "game/tables/binary/TitleStringTable.h"
#include "tests/support/Errors.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <random>

using namespace Qorbel::TableSystem;
using namespace std::string_literals;

namespace
{

// The sizes are those of an AES-256 key and of one AES block; Encrypt throws for a shorter key.
const KeyMaterial kKey{ std::string(32, 'k'), std::string(16, 'v') };

// Copies the four bytes as they lie in memory, so the images have the byte order of the machine
// that runs the test.
std::string Int(int32_t value) { return { reinterpret_cast<const char*>(&value), 4 }; }
// The length takes one byte, so this is for short texts only: "Sound" becomes a 5 and its five
// letters.
std::string Str(const std::string& text) { return static_cast<char>(text.size()) + text; }
// Sheet name, number of rows, then a list with one name in it. A row of kSoundRow has six values,
// so that list cannot describe it and the reader must not depend on it.
std::string Block(const std::string& sheet, int rows) { return Str(sheet) + Int(rows) + Int(1) + Str("ignored"); }

// Twelve bytes: the magic, the format version and the schema hash that the client expects of this
// table. The hash is above INT32_MAX and needs the cast.
const std::string kSoundHeader = "QBLF" + Int(2) + Int(static_cast<int32_t>(0xF3F60139));
// One byte stands before each value. The name ends in a byte that is not valid UTF-8, and the
// bytes 00 00 00 3F are the float 0.5. That literal needs its s suffix, for a plain C string would
// end at the first zero.
const std::string kSoundRow = "?" + Int(7) + "?" + Int(1) + "?" + Str("bell\xFF") + "?" + Str("") + "?\0\0\0\x3F"s + "?" + Int(0);

bool LoadImage(TableBase& table, const std::string& image)
{
	// The image is encrypted with the very key that the store hands out, so damage in it is met by
	// the reader and not by the decryption.
	return table.Load(QblfSecurity::Encrypt(image, kKey), "Sound", QblfKeyStore(kKey));
}

/// The packer's sample files on a web server, and a game that has none of them yet.
class PublishedTables : public testing::Test
{
protected:
	PublishedTables()
	{
		for (const FileEntry& file : published.List())
			server.Put(file.name, *published.Read(file.name));
	}

	// Runs a task to its end from ordinary code. T must have a default value, for the result
	// exists before the task has filled it.
	template <class T>
	T Await(TaskOf<T> task)
	{
		T result{};
		// The task and the result are parameters of the lambda, not captures: a coroutine keeps
		// its parameters in its own frame, while captures would vanish with the temporary lambda.
		// The reference to result stays good because the loop below does not leave before the task
		// has ended.
		const TaskHandle handle =
			tasks.Start([](TaskOf<T> task, T& result) -> Task { result = co_await task; }(std::move(task), result));
		// Both have to move on: Poll drives the transfers, and Step drives the world in which the
		// task waits.
		while (handle.IsRunning())
		{
			http.Poll(0.001);
			world.Step(0.001f);
		}
		return result;
	}
	bool Patch() { return Await(patcher.PatchTablesAsync(server.Address())); }

	template <class Record>
	void Change(const std::function<void(Record&)>& change)
	{
		// Starts from what the server holds now, so several changes in a row add up until the file
		// is put there afresh.
		Record record = *Record::FromJson(server.Content(Record::FILE_NAME));
		change(record);
		server.Put(Record::FILE_NAME, record.ToJson(false));
	}

	// The order matters. The loader refers to the assets and the folder, and the patcher to the
	// loader, the connection and the clock, so each comes after what it uses. The tasks stand last
	// and are therefore destroyed first, while all that they may touch still exists.
	const Files published{ DRAVIX_BUILD_DIR "/game/patch/Tables" };
	WebServer server;
	TempFolder data;
	World world;
	Assets assets{ world, { .packaged = DRAVIX_BUILD_DIR "/game/packaged" } };
	Http http;
	ManualClock clock;
	QblfTableLoader loader{ assets, data.Path() };
	QblfPatcher patcher{ loader, http, clock };
	TaskScope tasks;
};

} // namespace

TEST(BinaryTables, HaveTheFormThatWritersExpect)
{
	EXPECT_EQ(QblfFormat::ComputeSchemaHash({}), 0x811C9DC5u);
	// The hash is FNV-1a over UTF-16 units, not over bytes: the syllable is three bytes in UTF-8
	// but enters as the one unit 0xAC00. A line feed, 10, closes each name.
	EXPECT_EQ(QblfFormat::ComputeSchemaHash(std::vector{ "가"s }), (((0x811C9DC5u ^ 0xAC00) * 16777619u) ^ 10) * 16777619u);

	const std::string cipher = QblfSecurity::Encrypt("image", kKey);
	// Encrypt deflates, then encrypts, then reverses the bytes, so the way back begins with the
	// reversal.
	EXPECT_EQ(Inflate(DecryptAes(std::string(cipher.rbegin(), cipher.rend()), kKey.key, kKey.iv)), "image");
	EXPECT_THROW(QblfSecurity::Encrypt("image", { "short", kKey.iv }), std::invalid_argument);

	std::map<eCellType, int> columns;
	for (const TableInfo* table : { &Generated::GameTable::Info, &Generated::GameClientTable::Info })
		for (const SheetInfo& sheet : table->sheets)
			for (const ColumnInfo& column : sheet.columns)
				columns[column.type]++;
	using enum eCellType;
	// Int is the cell type here: the using enum above hides the helper function of the same name
	// for the rest of this test.
	EXPECT_EQ(columns, (std::map<eCellType, int>{ { Int, 557 }, { Short, 1 }, { Float, 39 }, { Bool, 1 }, { Text, 233 } }))
		<< "published files have no room for another column, nor for one of another type";
}

TEST(BinaryTables, ReadBlocksInAnyNumberAndOrder)
{
	Generated::SoundTable table;
	// Of the four blocks only the first and the last bring a row. The name in lower case and the
	// count of -5 must neither fail nor add anything, and the text after the last announced block
	// is ignored.
	ASSERT_TRUE(LoadImage(table,
		kSoundHeader + Int(4) + Block("Sound", 1) + kSoundRow + Block("sound", 0) + Block("Sound", -5) + Block("Sound", 1) +
			kSoundRow + "more"));
	ASSERT_EQ(table.Sounds.size(), 2u);
	// Both rows have the ID 7, and the first one is found.
	EXPECT_EQ(table.FindSound(7), &table.Sounds[0]);
	EXPECT_EQ(table.Sounds[1].Name, "bell\uFFFD");
	EXPECT_EQ(table.Sounds[1].Volume, 0.5f);
}

TEST(BinaryTables, RefuseWhatIsDamaged)
{
	// The cases go ever deeper into the image: no content, magic, version, schema hash, number of
	// rows, length of a text, name of a sheet. The length in the sixth case has five groups of
	// seven bits, 35 in all, which is more than 32 bits can hold.
	const std::pair<std::string, const char*> cases[] = {
		{ "", "비어 있습니다" },
		{ "FLBQ" + Int(2), "매직 넘버 불일치" },
		{ "QBLF" + Int(1), "바이너리 v1, 클라이언트 v2" },
		{ "QBLF" + Int(2) + Int(0xAB), "0x000000AB vs 클라이언트 0xF3F60139" },
		{ kSoundHeader + Int(1) + Block("Sound", INT32_MAX) + kSoundRow, "end too early" },
		{ kSoundHeader + Int(1) + "\xFF\xFF\xFF\xFF\x7F", "malformed" },
		{ kSoundHeader + Int(1) + Block("Music", 1) + kSoundRow, "unknown sheet 'Music'" },
	};
	for (const auto& [image, error] : cases)
	{
		ExpectError(error);
		Generated::SoundTable table;
		EXPECT_FALSE(LoadImage(table, image)) << error;
	}

	AllowErrors("[Qorbel.TableSystem]");
	// A fixed seed, so that a failure comes back at the next run.
	std::mt19937 random(1);
	for (int i = 0; i < 1000; i++)
	{
		std::string image = kSoundHeader + Int(1) + Block("Sound", 2) + kSoundRow + kSoundRow;
		// Spares the twelve bytes of the header, since a change there would be refused before any
		// row is read.
		image[12 + random() % (image.size() - 12)] = static_cast<char>(random());
		Generated::SoundTable table;
		// Damage may go unnoticed, as in a digit of a volume, but a refused table must be empty
		// and not half filled. LoadImage runs first, so Sounds is looked at after the load.
		EXPECT_TRUE(LoadImage(table, image) || table.Sounds.empty());
	}
}

TEST_F(PublishedTables, HoldWhatTheLiveTablesHold)
{
	ASSERT_TRUE(Patch());
	TableFaults faults;
	// The same content by another way: packed in memory from the CSV sources, with no server,
	// encryption or patch between.
	const std::vector<std::byte> packed = CsvTable(GameTable::Info, DRAVIX_SOURCE_DIR "/content/tables", faults).Pack();
	const auto live = OpenTable<GameTable>(packed, "live");
	const auto twin = Await(loader.LoadTableAsync<Generated::GameTable>("Game"));
	ASSERT_TRUE(twin);
	ASSERT_EQ(twin->Stages.size(), live->Stages.size());
	for (const StageRow& stage : live->Stages)
	{
		EXPECT_EQ(twin->FindStage(stage.ID)->MaxNum, stage.MaxNum);
		EXPECT_EQ(twin->FindStage(stage.ID)->BGM, stage.BGM);
	}
	// The same column goes by two names, GetType in the generated table and LoginType in the live
	// one.
	EXPECT_EQ(twin->GuerrillaLogins[0].GetType, live->GuerrillaLogins[0].LoginType);
	EXPECT_EQ(GameTableExtensions::FindAchieve(twin.get(), live->Achieves[3].ID), &twin->Achieves[3]);
	EXPECT_TRUE(GameTableExtensions::FindAllAchieve(nullptr, [](const AchieveRow&) { return true; }).empty());

	const auto client = loader.LoadTableSync<Generated::GameClientTable>("GameClient");
	EXPECT_FALSE(client->Tutorials.empty());
	EXPECT_EQ(client->FindAcquisition(80)->Value1, "UnitPopup");
	EXPECT_FALSE(loader.LoadTableSync<Generated::CommandCheckListTable>("CommandCheckList")->Keywords.empty());
	EXPECT_FALSE(loader.LoadTableFromResources<Generated::TitleStringTable>("TitleString")->Strings.empty());
	// Only the language asked for is filled in; the texts of the others stay empty.
	const auto texts = Await(loader.LoadLocalizedTableAsync<Generated::StringTable>("String", "JPN"));
	EXPECT_FALSE(texts->FindString("Confirm")->Text_JPN.empty());
	EXPECT_TRUE(texts->FindString("Confirm")->Text_ENG.empty());
}

TEST_F(PublishedTables, AreFetchedOnlyWhenMissingOrChanged)
{
	ASSERT_TRUE(Patch());
	// Only the missing file may be fetched again, so Game stays at one request while Sound goes to
	// two.
	loader.Folder().Delete("Sound.qblf");
	ASSERT_TRUE(Patch());
	EXPECT_EQ(server.Requests("Game.qblf"), 1);
	EXPECT_EQ(server.Requests("Sound.qblf"), 2);

	// Three more bytes in front change the hash of the file. The asynchronous load refuses it for
	// that, while the synchronous one still gives a table.
	loader.Folder().Write("Sound.qblf", "\xEF\xBB\xBF" + server.Content("Sound.qblf"));
	EXPECT_FALSE(Await(loader.LoadTableAsync<Generated::SoundTable>("Sound"))) << "not the file of the patch";
	EXPECT_TRUE(loader.LoadTableSync<Generated::SoundTable>("Sound"));
	EXPECT_FALSE(Await(loader.LoadTableAsync<Generated::SoundTable>("../Sound")));
}

TEST_F(PublishedTables, AFailedPatchLeavesTablesAndKeysAlone)
{
	ASSERT_TRUE(Patch());
	// Renames the first table in the manifest and in the key file alike and offers a file under
	// the new name, so that nothing but the name itself can be the reason for a refusal.
	const auto rename = [this](const std::string& name) {
		Change<QblfManifest>([&](QblfManifest& manifest) { manifest.tables[0].name = name; });
		Change<QblfKeyFile>([&](QblfKeyFile& keys) { keys.tables[0].name = name; });
		server.Put(name + ".qblf", server.Content("Game.qblf"));
	};
	// "AAAA" is proper Base64 but gives only three bytes, while "#" is no Base64 at all.
	const std::pair<const char*, std::function<void()>> cases[] = {
		{ "no manifest", [&] { server.Remove(QblfManifest::FILE_NAME); } },
		{ "no tables", [&] { server.Put(QblfManifest::FILE_NAME, "{}"); } },
		{ "another version", [&] { Change<QblfManifest>([](QblfManifest& manifest) { manifest.formatVersion = 3; }); } },
		{ "a key too few", [&] { Change<QblfKeyFile>([](QblfKeyFile& keys) { keys.tables.pop_back(); }); } },
		{ "a short key", [&] { Change<QblfKeyFile>([](QblfKeyFile& keys) { keys.tables[0].key = "AAAA"; }); } },
		{ "no Base64", [&] { Change<QblfKeyFile>([](QblfKeyFile& keys) { keys.tables[0].iv = "#"; }); } },
		{ "a name that leaves the folder", [&] { rename("../Game"); } },
		{ "a name twice", [&] { rename("Sound"); } },
		{ "a file that is not the announced one",
			[&] {
				// Both lists get the same new hash, so they agree with each other and only the
				// file itself differs from them.
				Change<QblfManifest>([](QblfManifest& manifest) { manifest.tables[0].hash = Md5("new"); });
				Change<QblfKeyFile>([](QblfKeyFile& keys) { keys.tables[0].hash = Md5("new"); });
			} },
	};
	for (const auto& [name, spoil] : cases)
	{
		// Puts the good files back first, for the changes work on what the server holds and would
		// carry over into the next case.
		for (const FileEntry& file : published.List())
			server.Put(file.name, *published.Read(file.name));
		spoil();
		EXPECT_FALSE(Patch()) << name;
		// The manifest must still be the one of the first patch, and the table must still open,
		// which needs the old file and the old key together.
		EXPECT_EQ(loader.Folder().Read(QblfManifest::FILE_NAME), published.Read(QblfManifest::FILE_NAME)) << name;
		EXPECT_TRUE(Await(loader.LoadTableAsync<Generated::GameTable>("Game"))) << name;
		EXPECT_EQ(Files(data.Path()).List().size(), 1u) << name;
	}
}
