#include "game/tables/CsvTable.h"
#include "game/tables/GameTable.h"
#include "game/tables/StringTable.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

/// A folder of sheets that goes away with the test.
class SheetFolder
{
public:
	SheetFolder() : _folder(std::filesystem::path(testing::TempDir()) / ("sheets" + std::to_string(getpid()))) {}
	~SheetFolder() { std::filesystem::remove_all(_folder); }

	void Write(const std::string& sheet, const std::string& text)
	{
		std::filesystem::create_directories((_folder / sheet).parent_path());
		std::ofstream(_folder / (sheet + ".csv"), std::ios::binary) << text;
	}
	std::string Path() const { return _folder.string(); }

private:
	std::filesystem::path _folder;
};

static std::vector<std::string> FaultsOf(const SheetFolder& folder)
{
	TableFaults faults;
	const CsvTable game(GameTable::Info, folder.Path(), faults);
	const CsvTable texts(StringTable::Info, folder.Path(), faults);
	const CsvTable* all[] = { &game, &texts };
	CsvTable::CheckReferences(all, faults);
	std::vector<std::string> lines;
	for (const std::string& fault : faults.All())
		lines.push_back(fault.substr(folder.Path().size() + 1));
	return lines;
}

TEST(CsvTable, ReadsCellsOfAllKinds)
{
	SheetFolder folder;
	folder.Write("GameTable/ArtifactsSet",
	    "\xEF\xBB\xBFName,ID,Desc,SetGroup,SetReqCnt,SetOptType,SetOptValue,SetBOList\r\n"
	    "\"Name, \"\"quoted\"\"\",4,\"two\nlines\",,2,HP/ATK_RATE/3,10/20/30,\r\n\r\n,5,,1,2,,,\r\n");
	TableFaults faults;
	const CsvTable csv(GameTable::Info, folder.Path(), faults);
	EXPECT_EQ(faults.All(), std::vector<std::string>());

	const std::vector<std::byte> file = csv.Pack();
	const auto table = OpenTable<GameTable>(file, "sample");
	ASSERT_EQ(table->ArtifactsSets.size(), 2u);
	const ArtifactsSetRow& set = *table->FindArtifactsSet(4);
	EXPECT_EQ(set.Name, "Name, \"quoted\"");
	EXPECT_EQ(set.Desc, "two\nlines");
	EXPECT_EQ(set.SetGroup, 0);
	EXPECT_EQ(set.SetOptType, "1/11/3"); // names became numbers
}

TEST(CsvTable, NamesEveryFault)
{
	SheetFolder folder;
	folder.Write("StringTable/String", "ID,Text_KOR,Text_JPN,Text_ENG,Text_CHS,Text_CHT,Text_ESP\nHello,,,,,,\n");
	folder.Write("GameTable/EventSet",
	    "EventID,CkTimeID,EvtItemID,AchieveID1,AchieveID2\n1,0,0,0,0\n1,9,0,x,0\n2,0,0\n99999999999,0,0,0,0\n");
	folder.Write(
	    "GameTable/Forge", "ID,TapTipe,PartsBtn,SetList,ItemReqID,ReqCharmCnt,NormalPTID,UseCharmPTID\n1,1,Helmett,0,0,0,0,0\n");
	folder.Write("GameTable/PortalFragment", "ID,TargetUnitID,PreVisible,AcquisitionID\n1,5,0,0\n");
	folder.Write("GameTable/ArtifactsSet",
	    "ID,Name,Desc,SetGroup,SetReqCnt,SetOptType,SetOptValue,SetBOList\n1,Hello,Bye,0,2,HP/ATK,5,7\n");
	folder.Write("GameTable/Unitt", "ID\n");
	EXPECT_EQ(
	    FaultsOf(folder), (std::vector<std::string>{
	                          "GameTable/EventSet.csv:3: AchieveID1: 'x' is no whole number.",
	                          "GameTable/EventSet.csv:3: EventID: '1' stands in line 2 already.",
	                          "GameTable/EventSet.csv:4: 3 cells stand under 5 columns.",
	                          "GameTable/EventSet.csv:5: EventID: '99999999999' is too large for this column.",
	                          "GameTable/Forge.csv:1: The column 'TapType' is missing.",
	                          "GameTable/Forge.csv:1: There is no column 'TapTipe'. Write one of: ID, TapType, PartsBtn, "
	                          "SetList, ItemReqID, ReqCharmCnt, NormalPTID, UseCharmPTID.",
	                          "GameTable/Forge.csv:2: PartsBtn: 'Helmett' is no member of eArtifactType. Write one of: NONE, "
	                          "Weapon, Helmet, Shield, Gloves, Chest, Boots, Ring, Pendant, ArtifactALL, AccessoryALL.",
	                          "GameTable/Unitt.csv:1: GameTable has no such sheet. Write one of: " +
	                              []
	                              {
		                              std::string names;
		                              for (size_t i = 0; i < 40; ++i)
			                              names += (i ? ", " : "") + std::string(GameTable::Info.sheets[i].name);
		                              return names + " and more; the schema lists them all.";
	                              }(),
	                          "GameTable/EventSet.csv:3: CkTimeID: There is no CheckTime '9'.",
	                          "GameTable/PortalFragment.csv:2: TargetUnitID: There is no Unit '5'.",
	                          "GameTable/ArtifactsSet.csv:2: Desc: There is no text 'Bye' in StringTable.",
	                          "GameTable/ArtifactsSet.csv:2: SetOptType: 2 values, but 1 in SetOptValue.",
	                          "GameTable/ArtifactsSet.csv:2: SetBOList: There is no BattleOption '7'.",
	                      }));
}
