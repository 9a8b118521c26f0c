/*
 * Runs the packer on small content folders and checks the tree, the faults, the warnings and the
 * summary that come out. PackerTest makes a temporary folder with a packing list; a test writes
 * files there, calls Pack and reads the strings that Pack has filled. Calling Pack again in the
 * same test works on the tree of the run before, which is how changes and lasting faults are
 * tested. Some tests then open the result with Assets or Bundle to see what arrived.
 */
#include "tools/packer/Packer.h"

#include "engine/asset/Assets.h"
#include "engine/asset/BundleManifest.h"
#include "engine/asset/PictureFile.h"
#include "game/tables/PackedTable.h"
#include "game/tables/SoundTable.h"

#include <gtest/gtest.h>

#include <unistd.h>

namespace
{

constexpr const char* kList = R"(<packing>
	<builtin files="System/**"/>
	<plain files="Note.txt"/>
	<named name="system" files="table/** *.asset"/>
	<bundle name="Icons" labels="Icons, Icons_AOS" files="Icon/**"/>
	<copy files="UI/Theme.txt"/>
	<ignore files="UI/drafts/**"/>
	<bundle name="UI" labels="UI" files="UI/**"/>
	<labels names="Empty"/>
	<picture size="8 4" files="Icon/*.svg"/>
</packing>)";

std::string Drawing(const std::string& color, const std::string& size = "width=\"6\" height=\"6\"")
{
	return "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 6 6\" " + size + "><rect width=\"6\" height=\"6\" fill=\"" +
		color + "\"/></svg>";
}

/// A content folder and the tree that is made of it.
class PackerTest : public testing::Test
{
protected:
	PackerTest()
	{
		// mkdtemp writes over the six X in place, so it needs a text that can be changed, and
		// returns the finished path.
		std::string name = (std::filesystem::temp_directory_path() / "dravix-test-XXXXXX").string();
		folder = ::mkdtemp(name.data());
		content.emplace(folder / "content");
		content->Write("packing.xml", kList);
	}
	~PackerTest() override { std::filesystem::remove_all(folder); }

	// Packs content into game. The strings are replaced with each run, also when it fails, so a
	// test must look at them before packing again.
	bool Pack()
	{
		Packer packer({ { folder / "content", "" } }, folder / "game");
		const bool isGood = packer.Run();
		faults = packer.Problems().ToText();
		warnings = packer.Warnings();
		summary = packer.Summary();
		return isGood;
	}

	std::filesystem::path folder;
	std::optional<Files> content;
	std::string faults, warnings, summary;
};

} // namespace

TEST_F(PackerTest, TheGameFindsWhatWasPacked)
{
	// The drawing has no width or height, so the 8 4 of the picture line must be at work when the
	// icon turns out 8 by 4 below.
	content->Write("Icon/Sword.svg", Drawing("#ff0000", ""));
	// Names the icon as .png although the content has an .svg: drawings are packed under the
	// address of a picture.
	content->Write("UI/Popup.prefab", "<object><object name=\"Icon/Sword.png\"/></object>");
	content->Write("System/Config.xml", "<data/>");
	content->Write("table/game.txt", "rows");
	content->Write("Note.txt", "a note");
	content->Write("UI/Theme.txt", "colours");
	content->Write("UI/drafts/a.psd", "");
	content->Write("patch/version.json", R"({"version-live": "1.0.0"})");
	// The content version names the folder and the catalog that are opened below: GALAXY/0.0.7 and
	// catalog_0.0.7.
	content->Write("patch/live/server.json", R"({"galaxy_bundle_version": "0.0.7", "galaxy_server": true})");
	ASSERT_TRUE(Pack()) << faults;

	World world;
	Assets assets(world, { .packaged = folder / "game/packaged", .cache = folder / "cache" });
	EXPECT_EQ(*assets.LoadBuiltIn<std::string>("System/Config"), "<data/>");
	EXPECT_EQ(assets.ReadPackagedText("Note.txt"), "a note");
	EXPECT_EQ(*assets.LoadBuiltIn<std::string>("UI/Theme"), "colours");
	ASSERT_TRUE(assets.Initialize());
	EXPECT_EQ(assets.DownloadSize(std::vector<std::string>{ "UI" }), 0u) << "the packaged copy is complete";

	assets.RemoveAllCatalogs();
	const std::string place = "file://" + (folder / "game/patch/live/GALAXY/0.0.7").string();
	std::shared_ptr<const Catalog> catalog;
	BundleManifest manifest;
	TaskScope tasks;
	// The lambda captures nothing and takes all as parameters: captures would die with the
	// temporary lambda while its coroutine still runs, but parameters live in the coroutine. The
	// references point to locals that outlast the loop below.
	const TaskHandle loading = tasks.Start(
		[](Assets& from, std::string place, std::shared_ptr<const Catalog>& catalog, BundleManifest& manifest) -> Task {
			catalog = co_await from.LoadCatalog(
				place + "/Addressables/catalog_0.0.7.json?t=1", place + "/Addressables/catalog_0.0.7.hash?t=1");
			const HttpAnswer answer = co_await from.Get(place + "/AssetBundles/Android?t=1");
			manifest = BundleManifest::Read(*Bundle::FromBytes(answer.body));
		}(assets, place, catalog, manifest));
	while (loading.IsRunning())
		world.Step(0.01f);
	ASSERT_TRUE(catalog);
	assets.AddCatalog(catalog);

	ASSERT_EQ(catalog->Locate("UI").size(), 2u);
	EXPECT_EQ(catalog->Locate("UI")[0].bundles.size(), 2u) << "the popup shows an icon, so the icons come as well";
	EXPECT_EQ(catalog->Locate("Icons_AOS").size(), 1u);
	EXPECT_TRUE(catalog->Has("Empty"));
	const auto icon = assets.Load<PictureFile>("Icon/Sword.png");
	ASSERT_TRUE(icon);
	EXPECT_EQ(icon->width * 10 + icon->height, 84);
	// Four bytes a pixel, eight pixels a row: byte 64 + 16 = 80 is row 2, column 4, near the
	// middle. The length 4 is given because the text holds zero bytes.
	EXPECT_EQ(icon->pixels.View().substr(8 * 2 * 4 + 4 * 4, 4), std::string("\xff\0\0\xff", 4));

	ASSERT_TRUE(manifest.bundles.contains("system"));
	EXPECT_EQ(
		manifest.bundles["system"].size, std::filesystem::file_size(folder / "game/patch/live/GALAXY/0.0.7/AssetBundles/system"));
	// Inside a named bundle the file goes by game.txt, without its folder table.
	EXPECT_TRUE(Bundle::FromFile(folder / "game/packaged/AssetBundles/Android/system")->Has("game.txt"));
}

TEST_F(PackerTest, OnlyWhatHasChangedIsMadeAnew)
{
	for (int i = 0; i < 5; ++i)
		content->Write("Icon/" + std::to_string(i) + ".txt", "text " + std::to_string(i));
	content->Write("UI/Frame.txt", "frame");
	ASSERT_TRUE(Pack()) << faults;
	ASSERT_TRUE(Pack());
	EXPECT_EQ(summary, "Nothing has changed.");

	content->Write("Icon/3.txt", "another text");
	ASSERT_TRUE(Pack());
	// The seven are five icons, UI/Frame.txt and packing.xml. One icon is converted and its bundle
	// made again, while the UI bundle stays.
	EXPECT_TRUE(summary.starts_with("7 files: converted 1, made 1 bundles")) << summary;

	// The tree is lost but the sources are the same, so it is put back without converting a file
	// or making a bundle.
	std::filesystem::remove_all(folder / "game/packaged");
	ASSERT_TRUE(Pack());
	EXPECT_TRUE(summary.starts_with("7 files: converted 0, made 0 bundles")) << summary;
	EXPECT_TRUE(std::filesystem::exists(folder / "game/packaged/Resources.bundle"));

	content->Delete("UI");
	ASSERT_TRUE(Pack());
	const std::filesystem::path addresses = folder / "game/packaged/Addressables";
	EXPECT_EQ(std::distance(std::filesystem::directory_iterator(addresses), {}), 3) << "catalog, hash and the icons";
}

TEST_F(PackerTest, AFaultNamesFileLineAndCure)
{
	// A good run first, so that there is a tree which the failing runs could damage; it is looked
	// for near the end.
	content->Write("Icon/Good.txt", "good");
	ASSERT_TRUE(Pack());
	struct Case
	{
		const char* file;
		const char* text;
		const char* expected;
	};
	const Case cases[] = {
		{ "Icon/a.png", "no picture", "Icon/a.png: This is no whole PNG picture" },
		{ "Icon/a.svg", "<svg", "Icon/a.svg: This drawing cannot be read" },
		{ "UI/a.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\"/>",
			"UI/a.svg: This drawing does not say how large it is. Give it a size" },
		{ "Icon/a.json", "{\n\"a\": 1,\n}", "Icon/a.json:3: This is no JSON" },
		{ "UI/a.prefab", "<object>\n<label>\n</object>", "UI/a.prefab:3: Start-end tags mismatch" },
		{ "UI/a.prefab", "<object>\n<object class=\"Nobody\"/>\n</object>", "UI/a.prefab:2: " },
		{ "UI/a.txt", "line\nline \xff", "UI/a.txt:2: There is a character that is no UTF-8" },
		{ "tables/SoundTable/Sound.csv", "ID,Type,Name,Path,Volume,Delay\n1,1,a,,loud,0\n",
			"tables/SoundTable/Sound.csv:2: Volume: 'loud'" },
		{ "tables/StringTable/Mail.csv", "ID,Text_KOR,Text_JPN,Text_ENG,Text_CHS,Text_CHT,Text_ESP\nHi,안녕,やあ,Hi,嗨,嗨,\n",
			"tables/StringTable/Mail.csv:2: Text_ESP: This language is missing." },
		{ "tables/GameTable/Stagge.csv", "",
			"tables/GameTable/Stagge.csv:1: GameTable has no such sheet. Did you mean 'Stage'?" },
		{ "settings/GameConfig.json", "{ \"TestMode\": 3 }",
			"settings/GameConfig.json:1: TestMode: Must be true or false, not 3." },
		{ "settings/GamConfig.json", "{}",
			"settings/GamConfig.json: Nobody reads these settings. Did you mean 'settings/GameConfig.json'?" },
		{ "Icon/a.ogg", "ID3", "Icon/a.ogg: This is no Ogg sound" },
		{ "Icon/a.psd", "", "Icon/a.psd: Nobody knows what to do with a file '.psd'" },
		{ "Model/a.txt", "",
			"Model/a.txt: No line of packing.xml fits 'Model/a.txt'. Add one, such as <bundle name=\"…\" labels=\"…\" "
			"files=\"Model/**\"/>." },
		{ "Icon/b.glb", "glTF", "Icon/b.glb: " },
		{ "UI/a.atlas/atlas.xml", "<atlas>\n<sprite name=\"x\"/></atlas>", "UI/a.atlas/atlas.xml:2: There is no picture 'x'" },
		{ "patch/live/server.json", "{\n\"galaxy_bundle_version\": \"0.0.1\",\n\"serverport\": \"90\"}",
			"patch/live/server.json:3: 'serverport' is \"90\". Write a whole number." },
		{ "patch/live/server.json", "{\n\"galaxy_bundle_versoin\": \"0.0.1\"}",
			"patch/live/server.json:2: Nobody reads 'galaxy_bundle_versoin'. Did you mean 'galaxy_bundle_version'?" },
		{ "patch/live/server.json", "{\"galaxy_bundle_version\": \"../..\"}", "patch/live/server.json: The content version" },
	};
	std::string all;
	for (const Case& c : cases)
	{
		content->Write(c.file, c.text);
		EXPECT_FALSE(Pack()) << c.file;
		EXPECT_NE(faults.find(c.expected), std::string::npos) << c.expected << "\nis not in\n" << faults;
		// The content is unchanged here. A packer that took the file as done after the first run
		// would now succeed.
		EXPECT_FALSE(Pack()) << "a fault shows until it is mended";
		content->Delete(c.file);
	}

	content->Write("Icon/a.psd", "");
	content->Write("Icon/b.png", "no picture");
	content->Write("UI/a.prefab", "<object>\n<object class=\"Nobody\"/>\n</object>");
	content->Write("UI/b.prefab", "<object>");
	content->Write("patch/live/server.json", "{}");
	content->Write("tables/SoundTable/Sound.csv", "ID,Type,Name,Path,Volume,Delay\n1,1,a,,loud,0\n");
	EXPECT_FALSE(Pack());
	// Six files with one fault each, and one line break a fault, so a fault in one file must not
	// keep the others from being checked.
	EXPECT_EQ(std::count(faults.begin(), faults.end(), '\n'), 6) << "all faults at once, and none twice:\n" << faults;
	EXPECT_TRUE(std::filesystem::exists(folder / "game/packaged/Resources.bundle")) << "the old tree is still there";

	content->Write("packing.xml", "<packing>\n<bundel files=\"**\"/>\n</packing>");
	EXPECT_FALSE(Pack());
	EXPECT_NE(faults.find("packing.xml:2: There is no 'bundel' in a packing list. Did you mean 'bundle'?"), std::string::npos)
		<< faults;
}

TEST_F(PackerTest, ATemplateIsCheckedAgainWhenWhatItNamesIsGone)
{
	const std::string columns = "ID,Text_KOR,Text_JPN,Text_ENG,Text_CHS,Text_CHT,Text_ESP\n",
					  words = ",안녕,やあ,Hi,嗨,嗨,Hola\n";
	content->Write("UI/a.prefab", "<object><label key=\"Hi\"/></object>");
	content->Write("tables/StringTable/Mail.csv", columns + "Hi" + words);
	ASSERT_TRUE(Pack()) << faults;
	// The prefab is untouched; the text it names has gone from the table, which now has the key
	// Hello in place of Hi.
	content->Write("tables/StringTable/Mail.csv", columns + "Hello" + words);
	// Twice, because the second run sees no change at all and must still report the fault.
	for (int run = 0; run < 2; ++run)
	{
		EXPECT_FALSE(Pack());
		EXPECT_NE(faults.find("UI/a.prefab:1: There is no text 'Hi'"), std::string::npos) << faults;
	}
}

TEST_F(PackerTest, AWarningComesWithEveryRunAndStopsNone)
{
	content->Write("UI/Note.txt", "a catalog needs a bundle");
	content->Write(
		"tables/StringTable/Mail.csv", "ID,Text_KOR,Text_JPN,Text_ENG,Text_CHS,Text_CHT,Text_ESP\nHi,???,やあ,Hi,嗨,嗨,Hola\n");
	for (const char* expected : { "3 files: ", "Nothing has changed." })
	{
		ASSERT_TRUE(Pack()) << faults;
		EXPECT_TRUE(summary.starts_with(expected)) << summary;
		EXPECT_TRUE(warnings.starts_with("tables/StringTable/Mail.csv:2: Warning: Some letters")) << warnings;
	}
}

TEST_F(PackerTest, ChangingOneCellChangesTheTable)
{
	content->Write("UI/Note.txt", "a catalog needs a bundle");
	for (const char* name : { "first", "second" })
	{
		content->Write("tables/SoundTable/Sound.csv", "ID,Type,Name,Path,Volume,Delay\n7,1," + std::string(name) + ",,0.5,0\n");
		ASSERT_TRUE(Pack()) << faults;
		const auto bundle = Bundle::FromFile(folder / "game/packaged/AssetBundles/Android/system");
		const AssetBytes bytes = bundle->Read("sound.asset");
		const auto table = OpenTable<SoundTable>(std::as_bytes(std::span(bytes.View())), "sound.asset");
		ASSERT_NE(table->FindSound(7), nullptr);
		EXPECT_EQ(table->FindSound(7)->Name, name);
	}
}

TEST_F(PackerTest, ABattleOptionMustMakeSense)
{
	const struct
	{
		const char* cells; // timing, function, target and own conditions
		const char* fault;
	} cases[] = {
		{ "eBOTiming_Action,eBOFunc_Atack,eBOTarget_Enemy,", "eBOFunc_Attack" },
		{ "eBOTiming_Action,eBOFunc_Heal/Stun,eBOTarget_Ally,", "BOFuncType: eBOFunc_Heal does not take 'Stun'" },
		{ "eBOTiming_Action,eBOFunc_Heal/2,eBOTarget_Ally,", "MaxHp" },
		{ "eBOTiming_Action,eBOFunc_AddBuff,eBOTarget_Ally,", "needs a value" },
		{ "eBOTiming_Action,eBOFunc_Attack/1/2,eBOTarget_Enemy,", "takes one value" },
		{ "eBOTiming_Action,eBOFunc_Attack,,", "BOTarType: '' does nothing" },
		{ "_MAX_,eBOFunc_Attack,eBOTarget_Enemy,", "CheckTimingType" },
		{ "eBOTiming_TurnEnded,eBOFunc_Attack,eBOTarget_Enemy,", "does nothing at eBOTiming_TurnEnded" },
		{ "eBOTiming_JoinSkill,eBOFunc_Heal/MaxHp,eBOTarget_Ally,", "does nothing at eBOTiming_JoinSkill" },
		{ "eBOTiming_Action,eBOFunc_AddDeBuff/GroupUnitNotControl,eBOTarget_Enemy,", "stands for several" },
		{ "eBOTiming_Action,eBOFunc_Attack,eBOTarget_Enemy,eBOCond_LessHP", "eBOCond_LessHP needs a value" },
		{ "eBOTiming_Action,eBOFunc_Attack,eBOTarget_Enemy,eBOCond_IsHit&&eBOCond_LessHP/Stun", "Write a whole number" },
	};
	for (const auto& c : cases)
	{
		content->Write("tables/GameTable/BattleOption.csv",
			"ID,CheckTimingType,BOFuncType,BOTarType,BOSelfCondType,BOTarCondType,BOIgnoreCoolTime,BOFuncRate,BOFuncValue1,"
			"BOFuncValue2,BOFuncValue3\n1,eBOTiming_OnPassive,eBOFunc_ImmuneDeBuff/Stun,,,,0,0,0,0,0\n2," +
				std::string(c.cells) + ",,0,0,0,0,0\n");
		EXPECT_FALSE(Pack()) << c.cells;
		EXPECT_NE(faults.find("BattleOption.csv:3"), std::string::npos) << faults;
		EXPECT_EQ(faults.find("BattleOption.csv:2"), std::string::npos) << faults;
		EXPECT_NE(faults.find(c.fault), std::string::npos) << faults;
	}
}

TEST_F(PackerTest, ASummonsBonusIsMileage)
{
	// The three cells are FixRewardType, FixRewardIndex and FixRewardValue. GOODS with index 3 and
	// an empty bonus pass; GOODS with index 1 and an item do not.
	const std::pair<const char*, bool> bonuses[] = { { "GOODS,3,1", true }, { ",0,0", true }, { "GOODS,1,1", false },
		{ "ITEM,101001,3", false } };
	for (const auto& [cells, isSound] : bonuses)
	{
		content->Write("tables/GameTable/PortalSummon.csv",
			"ID,CkTimeID,SelectCostID,RewardType,Rarity3,Rarity4,Rarity5,PityItemID,PityItemID2,IsRateinc,PickIDList,"
			"RateincRarity3,RateincRarity4,RateincRarity5,FixRewardType,FixRewardIndex,FixRewardValue,Order\n"
			"1,0,0,UNIT,0,0,0,0,0,0,,0,0,0," +
				std::string(cells) + ",1\n");
		// The result is not looked at: the test asks just whether one message is among the faults.
		Pack();
		EXPECT_EQ(faults.find("can only give mileage") == std::string::npos, isSound) << cells;
	}
}

TEST_F(PackerTest, AnAtlasHoldsAllItsSprites)
{
	content->Write("UI/Common.atlas/red.svg", Drawing("#ff0000"));
	content->Write("UI/Common.atlas/blue.svg", Drawing("#0000ff"));
	// The sheet names blue alone; red is packed too, at its own size. With scale 2, red grows from
	// 6 to 12 and blue from the given 10 to 20, while the border stays as written.
	content->Write(
		"UI/Common.atlas/atlas.xml", "<atlas scale=\"2\"><sprite name=\"blue\" size=\"10 10\" border=\"1 1 1 1\"/></atlas>");
	ASSERT_TRUE(Pack()) << faults;
	World world;
	Assets assets(world, { .packaged = folder / "game/packaged" });
	ASSERT_TRUE(assets.Initialize());
	const auto picture = assets.Load<PictureFile>("UI/Common.png");
	const std::string index = *assets.Load<std::string>("UI/Common.atlas");
	const auto colorOf = [&](const std::string& sprite, const std::string& size) {
		// 14 is the length of the text around the sprite's name, 6 before and 8 after it, so at is
		// where the first number of the area begins.
		const size_t at = index.find("name=\"" + sprite + "\" area=\"") + sprite.size() + 14;
		int x = 0, y = 0;
		std::sscanf(index.c_str() + at, "%d %d", &x, &y);
		EXPECT_NE(index.find(size + "\"", at), std::string::npos) << index;
		// The top left pixel of the sprite: y rows of the whole atlas width, then x, four bytes
		// each.
		return picture->pixels.View().substr((size_t(y) * picture->width + x) * 4, 4);
	};
	EXPECT_EQ(colorOf("red", " 12 12"), std::string("\xff\0\0\xff", 4));
	EXPECT_EQ(colorOf("blue", " 20 20"), std::string("\0\0\xff\xff", 4));
	EXPECT_NE(index.find("border=\"1 1 1 1\""), std::string::npos);
}

TEST(Packing, Patterns)
{
	struct Case
	{
		const char* pattern;
		const char* path;
		bool fits;
	};
	// A single * stops at a slash and ** does not, and a pattern has to fit the whole path: Icon
	// alone fits nothing inside the folder.
	const Case cases[] = {
		{ "Icon/**", "Icon/Item/1.png", true },
		{ "Icon/*", "Icon/Item/1.png", false },
		{ "Icon/*.png", "Icon/1.png", true },
		{ "**.png", "Icon/Item/1.png", true },
		{ "**/1.*", "Icon/Item/1.png", true },
		{ "Icon/**", "Icons/1.png", false },
		{ "Icon", "Icon/1.png", false },
		{ "**", "", true },
	};
	for (const Case& c : cases)
		EXPECT_EQ(Packing::Fits(c.pattern, c.path), c.fits) << c.pattern << " for " << c.path;
}

TEST_F(PackerTest, AFileThatATableNamesMustExist)
{
	content->Write("packing.xml", R"(<packing><bundle name="All" labels="All" files="**"/></packing>)");
	content->Write("tables/SoundTable/Sound.csv", "ID,Type,Name,Path,Volume,Delay\n1,1,a,,1,0\n2,1,b,win.ogg,1,0\n");
	EXPECT_FALSE(Pack());
	EXPECT_TRUE(faults.starts_with("tables/SoundTable/Sound.csv:3: There is no file 'Sound/win.ogg'.")) << faults;

	// The table is not written again: the new file alone must clear the fault.
	content->Write("Sound/win.ogg", "OggS");
	EXPECT_TRUE(Pack()) << faults;
}

TEST_F(PackerTest, AnimationsNameOnlyWhatExists)
{
	const struct
	{
		const char *file, *text, *fault;
	} cases[] = {
		{ "UI/a.anim", R"(<clips><clip/></clips>)", "a clip needs a name" },
		{ "UI/a.controller", R"(<controller><layer name="Body"><state name="Fly"/></layer></controller>)", "'Fly'" },
		{ "UI/a.timeline", R"(<timeline><animation name="A"><clip start="0" length="1" play="Fly"/></animation></timeline>)",
			"'Fly'" },
		{ "UI/a.timeline", R"(<timeline><audio name="A"><clip start="0" sound="UI/bang.ogg"/></audio></timeline>)",
			"'UI/bang.ogg'" },
		{ "UI/a.prefab", R"(<object class="ClipPlayer" files="UI/b.anim"/>)", "'UI/b.anim'" },
	};
	for (const auto& each : cases)
	{
		// Each piece can be read but for one name: a clip that has none, a Fly that nothing
		// defines, or a file that is not there.
		content->Write(each.file, each.text);
		EXPECT_FALSE(Pack()) << each.text;
		EXPECT_NE(faults.find(each.fault), std::string::npos) << faults;
		// Two cases in a row expect 'Fly', so a file left behind could satisfy the check of the
		// next one.
		std::filesystem::remove(folder / "content" / each.file);
	}
}
