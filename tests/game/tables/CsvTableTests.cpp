/*
 * Tests how sheets in CSV form are read, checked and packed. A test writes its sheets into a
 * temporary folder and reads them with CsvTable against the description of a table. It then either
 * packs the result and opens it again to look at the rows, or compares the faults as text.
 * FaultsOf does the latter for both tables together, since cells of one may refer to the other.
 */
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
	// The process ID keeps test processes that run side by side apart. Within one process the path
	// is the same each time, so one folder must be gone before the next is made. Nothing is
	// created until Write is called.
	SheetFolder() : _folder(std::filesystem::path(testing::TempDir()) / ("sheets" + std::to_string(getpid()))) {}
	~SheetFolder() { std::filesystem::remove_all(_folder); }

	// The sheet name may hold a folder: "GameTable/Forge" makes GameTable and writes Forge.csv in
	// it. Writing the same sheet again replaces it.
	void Write(const std::string& sheet, const std::string& text)
	{
		std::filesystem::create_directories((_folder / sheet).parent_path());
		// Binary mode keeps the line ends and the byte order mark as the test spells them.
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
	// Must follow the reading of both tables, because a reference can be judged just when the rows
	// it may point to are known.
	CsvTable::CheckReferences(all, faults);
	std::vector<std::string> lines;
	// Cuts off the folder and the slash after it, so the expected texts do not depend on the
	// temporary path.
	for (const TableFault& fault : faults.All())
		lines.push_back(fault.ToText().substr(folder.Path().size() + 1));
	return lines;
}

TEST(CsvTable, ReadsCellsOfAllKinds)
{
	SheetFolder folder;
	// The sheet begins with a byte order mark and ends its lines with CR and LF. Its first row has
	// a comma and doubled quotation marks inside a quoted cell, and a line break inside another. A
	// blank line follows, then a row whose first cell is empty.
	folder.Write("GameTable/ArtifactsSet",
		"\xEF\xBB\xBFName,ID,Desc,SetGroup,SetReqCnt,SetOptType,SetOptValue,SetBOList\r\n"
		"\"Name, \"\"quoted\"\"\",4,\"two\nlines\",,2,HP/ATK_RATE/3,10/20/30,\r\n\r\n,5,,1,2,,,\r\n");
	TableFaults faults;
	const CsvTable csv(GameTable::Info, folder.Path(), faults);
	EXPECT_TRUE(faults.IsEmpty());

	const std::vector<std::byte> file = csv.Pack();
	const auto table = OpenTable<GameTable>(file, "sample");
	// Rows 4 and 5 count; the blank line between them does not, nor does the line break inside the
	// quotes start a row.
	ASSERT_EQ(table->ArtifactsSets.size(), 2u);
	const ArtifactsSetRow& set = *table->FindArtifactsSet(4);
	EXPECT_EQ(set.Name, "Name, \"quoted\"");
	EXPECT_EQ(set.Desc, "two\nlines");
	// An empty cell in a column of numbers reads as 0.
	EXPECT_EQ(set.SetGroup, 0);
	// HP is 1 and ATK_RATE is 11, while the 3 was a number in the sheet already.
	EXPECT_EQ(set.SetOptType, "1/11/3"); // names became numbers
}

TEST(CsvTable, TextsOfSeveralFilesAreOneSheet)
{
	SheetFolder folder;
	folder.Write(
		"StringTable/Arena", "ID,Text_KOR,Text_JPN,Text_ENG,Text_CHS,Text_CHT,Text_ESP\nFight,,,Fight!,,,\nBack,,,,,,\n");
	// The columns stand in another order than in Arena, so this passes just if cells are matched
	// by the header's names and not by position.
	folder.Write("StringTable/Shop", "Text_ENG,ID,Text_KOR,Text_JPN,Text_CHS,Text_CHT,Text_ESP\nBuy!,Buy,,,,,\n");
	TableFaults faults;
	const std::vector<std::byte> file = CsvTable(StringTable::Info, folder.Path(), faults).Pack();
	const auto table = OpenTable<StringTable>(file, "sample");
	EXPECT_TRUE(faults.IsEmpty());
	EXPECT_EQ(table->FindString("Fight")->Text_ENG, "Fight!");
	EXPECT_EQ(table->FindString("Buy")->Text_ENG, "Buy!");

	folder.Write("StringTable/Title", "ID,Text_KOR,Text_JPN,Text_ENG,Text_CHS,Text_CHT,Text_ESP\nBack,,,,,,\n");
	EXPECT_EQ(FaultsOf(folder),
		std::vector<std::string>{ "StringTable/Title.csv:2: ID: 'Back' stands in line 3 of Arena.csv already." });
}

TEST(CsvTable, NamesEveryFaultAtOnce)
{
	SheetFolder folder;
	// Hello is the one text there is, so the name Hello passes below while the description Bye
	// does not.
	folder.Write("StringTable/String", "ID,Text_KOR,Text_JPN,Text_ENG,Text_CHS,Text_CHT,Text_ESP\nHello,,,,,,\n");
	// Row 1 has two option types for one value, and names battle option 7, which is missing. Row 2
	// has one type for three values, two of which are no numbers, so both 'x' and 'y' are
	// reported.
	folder.Write("GameTable/ArtifactsSet",
		"ID,Name,Desc,SetGroup,SetReqCnt,SetOptType,SetOptValue,SetBOList\n1,Hello,Bye,0,2,HP/ATK,5,7\n2,,,0,2,HP,x/5/y,\n");
	// The first half of the joined condition is right, so the fault names just AtkUpp in the
	// second. The row's ID 8 is what the missing option 7 is compared with.
	folder.Write("GameTable/BattleOption",
		"ID,CheckTimingType,BOFuncType,BOTarType,BOSelfCondType,BOTarCondType,BOIgnoreCoolTime,BOFuncRate,BOFuncValue1,"
		"BOFuncValue2,"
		"BOFuncValue3\n8,,eBOFunc_Atack,,eBOCond_LessHP/50&&eBOCond_HasBuff/AtkUpp,eBOCond_LessHP/50,,,,,\n");
	// The start is the 31st of January and passes; the end would be the 31st of February, a day
	// that does not exist.
	folder.Write("GameTable/CheckTime", "ID,StartTime,EndTime\n1,2027013100,2027023100\n");
	folder.Write("GameTable/EventSet",
		"EventID,CkTimeID,EvtItemID,AchieveID1,AchieveID2\n1,0,0,0,0\n1,9,0,x,0\n2,0,0\n99999999999,0,0,0,0\n");
	// One misspelt column gives two faults, the missing name and the unknown one, and the cells of
	// the other columns are still checked.
	folder.Write(
		"GameTable/Forge", "ID,TapTipe,PartsBtn,SetList,ItemReqID,ReqCharmCnt,NormalPTID,UseCharmPTID\n1,1,Helmett,0,0,0,0,0\n");
	folder.Write("GameTable/PortalFragment", "ID,TargetUnitID,PreVisible,AcquisitionID\n1,5,\"0,0\n6,7,\"0,0\n");
	// Of each pair of parts the first is right, so the faults must name just 'd:much' and 'luck'.
	folder.Write("GameTable/UnitSkill",
		"ID,Name,Desc,SkillTypeDesc,Icon,Turn,SkillBtnType,SkillAtkCnt,SkillAddAtkCnt,ChgTarFlag,SkillCamType,SkillCutFlag,"
		"BOList,"
		"NeedEvolLv,BOCondiCheck,TriggerKeyword,AuraInfo,SkillLevel,DmgBase\n1,,,,,,,,,,,,,,,,,d:5/d:much,atk/luck\n");
	folder.Write("GameTable/Unitt", "ID\n");

	const std::vector<std::string> found = FaultsOf(folder);
	// The order counts: entry i is compared with fault i. Faults within a sheet come first, those
	// between sheets after them. Some entries stop early, so that the rest of a long list of names
	// may change.
	const std::vector<std::string> beginnings{
		"GameTable/EventSet.csv:3: AchieveID1: 'x' is no whole number.",
		"GameTable/EventSet.csv:3: EventID: '1' stands in line 2 already.",
		"GameTable/EventSet.csv:4: 3 cells stand under 5 columns.",
		"GameTable/EventSet.csv:5: EventID: '99999999999' is too large for this column.",
		"GameTable/PortalFragment.csv:2: A quotation mark opens a cell here that nothing closes.",
		"GameTable/PortalFragment.csv:3: A quotation mark opens a cell here that nothing closes.",
		"GameTable/ArtifactsSet.csv:3: SetOptValue: 'x' is no number.",
		"GameTable/ArtifactsSet.csv:3: SetOptValue: 'y' is no number.",
		"GameTable/Forge.csv:1: The column 'TapType' is missing.",
		"GameTable/Forge.csv:1: There is no column 'TapTipe'. Did you mean 'TapType'? Write one of: ID, ItemReqID, "
		"NormalPTID, PartsBtn, ReqCharmCnt, SetList, TapType, UseCharmPTID.",
		"GameTable/Forge.csv:2: PartsBtn: 'Helmett' is no member of eArtifactType. Did you mean 'Helmet'? Write one of: "
		"ArtifactALL, Boots, Chest, Gloves, Helmet, NONE, Pendant, Ring, Shield, Weapon and 1 more.",
		"GameTable/BattleOption.csv:2: BOFuncType: 'eBOFunc_Atack' is no member of eBOFuncType. Did you mean 'eBOFunc_Attack'?",
		"GameTable/BattleOption.csv:2: BOSelfCondType: 'AtkUpp' is neither a number nor a name that eBOCond_HasBuff takes. Did "
		"you mean 'AtkUp'?",
		"GameTable/CheckTime.csv:2: EndTime: '2027023100' is no time. Write it as yyyyMMddHH, such as 2027043000.",
		"GameTable/UnitSkill.csv:2: SkillLevel: 'd:much' does not belong here. Write one of: b:, d:, h:, p:, t:.",
		"GameTable/UnitSkill.csv:2: DmgBase: 'luck' does not belong here. Write one of: atk, costhp, def, hp, nowhp, spd.",
		"GameTable/Unitt.csv:1: GameTable has no such sheet. Did you mean 'Unit'? Write one of: Book, Boss, Forge, Goods",
		// A wrong cell hides none of the faults that show only between the sheets.
		"GameTable/EventSet.csv:3: CkTimeID: There is no CheckTime '9'. There are: 1.",
		"GameTable/PortalFragment.csv:2: TargetUnitID: There is no Unit '5'. There are: nothing.",
		"GameTable/PortalFragment.csv:3: TargetUnitID: There is no Unit '7'. There are: nothing.",
		"GameTable/ArtifactsSet.csv:2: Desc: There is no text 'Bye' in StringTable. There are: Hello.",
		"GameTable/ArtifactsSet.csv:2: SetOptType: 2 values, but 1 in SetOptValue.",
		"GameTable/ArtifactsSet.csv:3: SetOptType: 1 values, but 3 in SetOptValue.",
		"GameTable/ArtifactsSet.csv:2: SetBOList: There is no BattleOption '7'. There are: 8.",
	};
	// Runs to the end of the longer list and fills the shorter with "nothing", so a missing fault
	// and a surplus one both fail without reading past an end.
	for (size_t i = 0; i < std::max(found.size(), beginnings.size()); ++i)
	{
		const std::string line = i < found.size() ? found[i] : "nothing",
						  beginning = i < beginnings.size() ? beginnings[i] : "nothing";
		EXPECT_EQ(line.substr(0, beginning.size()), beginning);
	}
}
