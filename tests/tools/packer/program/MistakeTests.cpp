// What authors get wrong, done to a copy of the sample game: the real packer has to name each of it.
#include "engine/core/Files.h"
#include "engine/core/Text.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>

#include <unistd.h>

namespace
{

using Cells = std::map<std::string, std::string>; // by column

/// The folder `content`, of which the parts that a test writes to are copies, and the rest are links.
class Copy
{
public:
	// Builds a throwaway tree: content, with real copies of the folders in kWritten and links to
	// the rest, and game, with what the build has already made. The build directory must therefore
	// hold game/.made before a test runs, otherwise the copy below throws.
	Copy()
	{
		// mkdtemp replaces the six X in place, so the path has to be a writable string. Tests that
		// run side by side get folders of their own.
		std::string name = DRAVIX_BUILD_DIR "/mistakes-XXXXXX"; // links need the same disk
		_folder = ::mkdtemp(name.data());
		std::filesystem::create_directory(_folder / "content");
		for (const auto& entry : std::filesystem::directory_iterator(DRAVIX_SOURCE_DIR "/content"))
		{
			const std::string part = entry.path().filename().string();
			const std::filesystem::path place = _folder / "content" / part;
			if (std::ranges::count(kWritten, part) > 0)
				std::filesystem::copy(entry.path(), place, std::filesystem::copy_options::recursive);
			else
				std::filesystem::create_symlink(entry.path(), place);
		}
		// What was made of the sample is not made again.
		std::filesystem::create_directory(_folder / "game");
		// Hard links spare copying the bytes, but the two names then share one file: whatever
		// writes into it in place changes the build's own file too.
		std::filesystem::copy(DRAVIX_BUILD_DIR "/game/.made", _folder / "game/.made",
			std::filesystem::copy_options::recursive | std::filesystem::copy_options::create_hard_links);
	}
	// remove_all deletes a symbolic link without following it, so the linked parts of the sample
	// survive.
	~Copy() { std::filesystem::remove_all(_folder); }
	Copy(const Copy&) = delete;
	Copy& operator=(const Copy&) = delete;

	std::string Read(const std::string& file) const { return Files(_folder / "content").Read(file).value(); }
	void Write(const std::string& file, const std::string& text) const { Files(_folder / "content").Write(file, text); }

	/// Changes the first row with this key.
	void Change(const std::string& sheet, const std::string& key, const Cells& cells) const
	{
		// The changed row is built as a new string and then stored in the place of the old one.
		// Further rows with the same key, as a group has them, stay as they are.
		std::vector<std::string> lines = LinesOf(sheet);
		*RowOf(lines, sheet, key) = Changed(lines, *RowOf(lines, sheet, key), cells);
		// No line break is put at the end here. LinesOf copes with both endings, but a mistake
		// that appends raw text to a sheet needs the break, and so must not follow a Change of
		// that sheet.
		Write(FileOf(sheet), Join(lines, "\n"));
	}
	/// Adds a row that is like the first with this key but for these cells.
	void Add(const std::string& sheet, const std::string& key, const Cells& cells) const
	{
		std::vector<std::string> lines = LinesOf(sheet);
		// Changed returns a string of its own, so the old row may move when the vector grows. With
		// no cells given the new row is an exact double, which is how the tests get repeated IDs
		// and overfull groups.
		lines.push_back(Changed(lines, *RowOf(lines, sheet, key), cells));
		Write(FileOf(sheet), Join(lines, "\n") + "\n");
	}
	/// Takes all rows with this key away.
	void Drop(const std::string& sheet, const std::string& key) const
	{
		std::vector<std::string> lines = LinesOf(sheet);
		// The comma belongs to the match: without it the key 1 would take 10 and 100 away too. A
		// key that is not there just marks the test as failed and work goes on, whereas RowOf
		// throws.
		EXPECT_GT(std::erase_if(lines, [&](const std::string& line) { return line.starts_with(key + ","); }), 0u) << sheet << key;
		Write(FileOf(sheet), Join(lines, "\n") + "\n");
	}

	/// What the packer says.
	std::string Pack() const
	{
		std::string folders = Files(DRAVIX_BUILD_DIR "/content").Read("folders").value();
		// Semicolons separate the folders. Closing and opening the quotes at each one turns a;b
		// into 'a' 'b', so the packer gets every folder as an argument of its own.
		folders = Replace(folders, ";", "' '");
		// popen hands over the normal output alone, so 2>&1 joins the error output to it.
		const std::string command = "'" DRAVIX_BUILD_DIR "/tools/packer/packer' '" + (_folder / "game").string() + "' '" +
			(_folder / "content").string() + "' '" + folders + "' 2>&1";
		// pclose runs when this goes out of scope and waits for the packer to end. Its exit code
		// is not looked at: the tests judge by the text alone.
		const std::unique_ptr<FILE, int (*)(FILE*)> packer(::popen(command.c_str(), "r"), ::pclose);
		std::string text;
		char part[4096];
		while (const size_t size = std::fread(part, 1, sizeof(part), packer.get()))
			text.append(part, size);
		return text;
	}

private:
	// The top folders of content that are copied. Whoever adds a mistake that writes elsewhere has
	// to add its folder here, or the write goes through the link into the source tree.
	static constexpr std::string_view kWritten[] = { "tables", "settings", "Story", "Effect" };

	static std::string FileOf(const std::string& sheet) { return "tables/" + sheet + ".csv"; }
	std::vector<std::string> LinesOf(const std::string& sheet) const
	{
		std::vector<std::string> lines;
		ForEachPiece(Read(FileOf(sheet)), '\n', [&](std::string_view line) { lines.emplace_back(line); });
		// Empty lines at the end go, so that Add puts its row right below the last one. The sheet
		// must have some line that is not empty, such as its header, for the loop to stop at.
		while (lines.back().empty())
			lines.pop_back();
		return lines;
	}
	// Finds the first row whose first cell is the key. The iterator points into lines and is good
	// until lines grows or shrinks.
	static std::vector<std::string>::iterator RowOf(
		std::vector<std::string>& lines, const std::string& sheet, const std::string& key)
	{
		const auto row = std::ranges::find_if(lines, [&](const std::string& line) { return line.starts_with(key + ","); });
		// A key that is gone from the sample stops the test with its name and sheet, instead of
		// packing a sample without the mistake.
		if (row == lines.end())
			throw std::runtime_error(sheet + " has no row " + key);
		return row;
	}
	// Cells are given by column name, and the header in the first line tells their position, so a
	// test does not break when columns change places. The key column is the exception: RowOf
	// expects it first.
	static std::string Changed(const std::vector<std::string>& lines, const std::string& row, const Cells& cells)
	{
		const std::vector<std::string_view> columns = Split(lines.front(), ',');
		std::vector<std::string> changed;
		for (const std::string_view cell : Split(row, ','))
			changed.emplace_back(cell);
		// An unknown column makes find return the end, hence an index equal to the number of
		// columns. For a row no longer than the header, at() then throws rather than letting the
		// wrong name pass.
		for (const auto& [column, value] : cells)
			changed.at(static_cast<size_t>(std::ranges::find(columns, column) - columns.begin())) = value;
		return Join(changed, ",");
	}

	std::filesystem::path _folder;
};

struct Mistake
{
	void (*make)(const Copy& copy);
	std::vector<const char*> named; // the sheet, and what the packer says of one of its rows
};

/// Whether one line has both, whatever stands between them.
bool IsNamed(const std::string& faults, std::string_view named)
{
	// Splits at the first colon and blank. GameTable/Store: SaleType: Nobody sees this offer gives
	// the file tables/GameTable/Store.csv: and the rest SaleType: Nobody sees this offer. A text
	// without that separator, such as rounds, not for 5, gives 0 and is looked for in lines of
	// whatever file.
	const size_t end = named.find(": ") == std::string_view::npos ? 0 : named.find(": ");
	const std::string file = end > 0 ? "tables/" + std::string(named.substr(0, end)) + ".csv:" : std::string();
	bool isNamed = false;
	ForEachPiece(faults, '\n', [&](std::string_view line) {
		// The line number follows the colon that ends the file name, so the sheet is fixed but the
		// row is not.
		isNamed |= line.starts_with(file) && line.find(named.substr(end > 0 ? end + 2 : 0)) != std::string_view::npos;
	});
	return isNamed;
}

} // namespace

// Every mistake goes into one copy, in the order of the list, and the packer runs once for them
// all. That ties them together: a row changed early is copied in that state by a later Add, and a
// new mistake must not repair or hide another.
TEST(Packer, NamesWhatCannotWork)
{
	const Mistake mistakes[] = {
		// Rewards, prices and enemies
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Random", "300", { { "ProductType", "ITEM" }, { "ProductIndex", "555555" } });
		 },
			{ "GameTable/Random: ProductIndex: There is no ItemTbL '555555'" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Achieve", "1001", { { "RewardType", "UNIT" }, { "RewardIndex", "77" } });
		 },
			{ "GameTable/Achieve: RewardIndex: There is no Unit '77'" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Store", "100001", { { "ProductIndex", "9999" } });
		 },
			{ "GameTable/Store: ProductIndex: There is no Random '9999'" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Store", "100006", { { "PurchaseType", "ITEM" }, { "PurchaseIndex", "5" } });
		 },
			{ "GameTable/Store: PurchaseIndex: There is no ItemTbL '5'" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/SelectCost", "2", { { "CostType1", "3" }, { "CostIndex1", "6" } });
		 },
			{ "GameTable/SelectCost: CostIndex1: There is no ItemTbL '6'" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/LoginReward", "1", { { "RewardType", "GOODS" }, { "RewardIndex", "9" } });
		 },
			{ "GameTable/LoginReward: RewardIndex: eGOODSTYPE has no '9'" } },
		{ [](const Copy& copy) {
			 copy.Add("GameTable/StageMonster", "101001", { { "MonKeyID", "901" }, { "MonsterID", "999" } });
		 },
			{ "GameTable/StageMonster: MonsterID: There is no Unit '999'" } },
		{ [](const Copy& copy) {
			 copy.Add("GameTable/StageMonster", "101001", { { "MonKeyID", "902" }, { "MonsterID", "301" } });
		 },
			{ "GameTable/StageMonster: There is a Boss '301': for that, write 1 into IsBoss." } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/LoginReward", "2", { { "RewardValue", "0" } });
		 },
			{ "GameTable/LoginReward: Warning: RewardValue: This gives nothing" } },
		{ [](const Copy& copy) { copy.Add("GameTable/Random", "300", {}); },
			{ "GameTable/Random: GroupID: Group 300 ends in line" } },

		// Offers, portals and missions
		{ [](const Copy& copy) { copy.Drop("GameTable/StoreSale", "100003"); },
			{ "GameTable/Store: SaleType: Nobody sees this offer" } },
		{ [](const Copy& copy) { copy.Drop("GameTable/StoreSale", "100009"); },
			{ "GameTable/Store: Warning: SaleType: This offer is sold without a limit" } },
		{ [](const Copy& copy) { // under the number of another package, and of a calendar
			 // Row 100006 was changed above to be paid with the unknown item 5, and both copies
			 // inherit that.
			 copy.Add("GameTable/Store", "100006", { { "ID", "100090" } });
			 copy.Add("GameTable/Store", "100006", { { "ID", "100091" }, { "ProductIndex", "410" } });
		 },
			{ "GameTable/Store: Warning: ProductIndex: tables/GameTable/Store.csv:3 gives group 304",
				"GameTable/Store: Warning: ProductIndex: tables/GameTable/GuerrillaLogin.csv:2 gives group 410" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/StoreSale", "100061", { { "LimitType", "ResetWeekly" } });
			 copy.Change("GameTable/Store", "100032", { { "PurchaseValue", "0" } });
		 },
			{ "GameTable/StoreSale: Warning: LimitType: Offer 100061 is restocked by its SaleType, ResetDaily",
				"GameTable/Store: Warning: PurchaseValue: This is free, as often as anybody likes" } },
		{ [](const Copy& copy) {
			 copy.Add("GameTable/EventSet", "1", { { "EventID", "7" } });
		 },
			{ "GameTable/EventSet: Warning: CkTimeID: Nobody sees event 7 while event 1 runs",
				"GameTable/EventSet: There is no file 'Temp/S/BN_Evtb_S_7.png'" } },
		{ [](const Copy& copy) {
			 copy.Add("GameTable/CheckTime", "1", { { "ID", "9" }, { "StartTime", "2026120100" }, { "EndTime", "2026113023" } });
		 },
			{ "GameTable/CheckTime: Warning: EndTime: This time ends before it starts" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Store", "100020", { { "UiType", "ItemBuyPopup" } });
		 },
			{ "GameTable/Store: UiType: SelectPopup" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Store", "100007", { { "StoreSubType", "Market_Mileage" } });
		 },
			{ "GameTable/Store: Warning: StoreSubType: 'Market_Mileage'" } },
		{ [](const Copy& copy) {
			 copy.Add("GameTable/PortalSummon", "4", { { "ID", "55" }, { "PickIDList", "2" }, { "Rarity3", "0" } });
		 },
			{ "GameTable/PortalSummon: Rarity4: Nothing of this rarity",
				"GameTable/PortalSummon: PickIDList: Unit 2 is announced", "GameTable/PortalSummon: ID: Nobody sees this portal",
				"GameTable/PortalSummon: SelectCostID: This portal has no buttons" } },
		{ [](const Copy& copy) {
			 // Portal 55 exists since an earlier mistake in this list, so the unknown number has
			 // to be another one, here 56.
			 copy.Add("GameTable/CheckAction", "1", { { "ID", "990" }, { "CAType", "Ach_GachaByID" }, { "CAIndex", "56" } });
		 },
			{ "GameTable/CheckAction: CAIndex: There is no PortalSummon '56'" } },
		{ [](const Copy& copy) { copy.Add("GameTable/Store", "100001", {}); }, // and nothing hides behind it
			{ "GameTable/Store: ID: '100001' stands in line 2 already. The next free number is 1000" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Achieve", "1003", { { "CkTimeID", "99" } });
		 },
			{ "GameTable/Achieve: CkTimeID: There is no CheckTime '99'" } },
		{ [](const Copy& copy) {
			 copy.Add("GameTable/UnitWeapon", "201", { { "ID", "299" }, { "WeaponType", "99" } });
		 },
			{ "GameTable/UnitWeapon: WeaponType: Weapon 299 cannot be shown",
				"GameTable/UnitWeapon: ID: Weapon 299 is in no album" } },
		{ [](const Copy& copy) {
			 copy.Add("GameTable/Achieve", "2011", { { "ID", "1999" } });
		 },
			{ "GameTable/Achieve: Warning: AchieveSlot: Mission 2011 has slot 2" } },
		{ [](const Copy& copy) {
			 copy.Add("GameTable/GuerrillaMail", "1", { { "ID", "2" }, { "SendMailTypeID", "100" }, { "MailMsgID", "77" } });
			 copy.Add("GameTable/GuerrillaMail", "1", { { "ID", "3" }, { "SendMailTypeID", "55" } });
		 },
			{ "GameTable/GuerrillaMail: There is no text 'Mail_Reward_Msg_SN_77'",
				"GameTable/GuerrillaMail: There is no such letter" } },

		{ [](const Copy& copy) {
			 for (int candidate = 0; candidate < 6; ++candidate) // one is there already
				 copy.Add("GameTable/Random", "321", {});
		 },
			{ "GameTable/Random: Prob: Choice 1 of offer 100021 has more than 6 candidates" } },

		{ [](const Copy& copy) {
			 copy.Change("GameTable/ItemTbL", "111002", { { "Value2", "77" } });
		 },
			{ "GameTable/ItemTbL: Value2: A full gauge gives nothing" } },

		{ [](const Copy& copy) {
			 // Two rows are needed for the ring: 302 leads to 303, and 303 back to 302.
			 copy.Change("GameTable/Random", "302", { { "ProductType", "PACKAGE" }, { "ProductIndex", "303" } });
			 copy.Change("GameTable/Random", "303", { { "ProductType", "RANDOM" }, { "ProductIndex", "302" } });
		 },
			{ "GameTable/Random: ProductIndex: Group 302 holds itself, by way of group 303" } },

		// Lessons
		{ [](const Copy& copy) {
			 // StageMonster gets no row for 101900, which leaves its rounds without enemies, and
			 // chapter 9 is one that StageChapter does not list.
			 copy.Add("GameTable/Stage", "101001", { { "ID", "101900" }, { "Section", "90" }, { "Chapter", "9" } });
		 },
			{ "GameTable/Stage: Round: There is no enemy in round 1 or 2",
				"GameTable/Stage: Chapter: Nobody can reach this lesson, for StageChapter has no row with Type QUEST_CAMPAIGN "
				"and Chapter 9" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Stage", "101002", { { "Round", "5" } });
		 },
			{ "GameTable/Stage: Round: There is no enemy in round 3 or 4 or 5", "rounds, not for 5" } },
		{ [](const Copy& copy) { copy.Add("GameTable/StageMonster", "101001", {}); },
			{ "GameTable/StageMonster: has the same StageID, IsRoguelite and MonKeyID. The next free MonKeyID is" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Stage", "101003", { { "LimitStage", "101003" } });
		 },
			{ "GameTable/Stage: LimitStage: This stage never opens, for it waits for itself: 101003 waits for 101003" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Stage", "102002", { { "NextStage", "102004" } });
		 },
			{ "GameTable/Stage: Warning: NextStage: After this stage the next one, 102004, is still locked: it waits for "
			  "102003" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Stage", "102001", { { "StarGroupID", "999" } });
		 },
			{ "GameTable/Stage: StarGroupID: There is no StageMission '999'" } },

		{ [](const Copy& copy) {
			 copy.Change("GameTable/Stage", "102003", { { "LimitType", "Deck_Class_DEF" }, { "LimitValue", "5" } });
		 },
			{ "GameTable/Stage: LimitValue: Nobody can begin" } },

		// A pupil of whom there is only the first row
		{ [](const Copy& copy) {
			 // The copy takes over what the row of pupil 2 refers to, for instance skill 203, but
			 // the other sheets get no row for 20. That is why a single row brings so many texts.
			 copy.Add("GameTable/Unit", "2", { { "ID", "20" }, { "BookIdx", "99" } });
		 },
			{ "GameTable/Unit: Nobody introduces pupil 20",
				"GameTable/Unit: Add to StringTable: lobby_chargacha_20, lobby_Touch_20_1",
				"GameTable/Unit: ID: Pupil 20 has no voice", "GameTable/Unit: Pupil 20 is in no album",
				"GameTable/Unit: SkillID3: Skill 203 has a cut-scene", "GameTable/Unit: Warning: BookIdx: Pupil 20 stays hidden",
				"GameTable/Unit: Warning: ID: Pupil 20 cannot be put into the lobby",
				"GameTable/Unit: Warning: ID: There are no pieces", "GameTable/Unit: Warning: ID: Pupil 20 has no weapon",
				"GameTable/Unit: Warning: ID: Nobody is rewarded for the highest level of pupil 20" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Unit", "18", { { "PortalSummonFlag", "" } });
			 copy.Change("GameTable/Unit", "7", { { "EvolReqID", "2004" } });
		 },
			{ "GameTable/Unit: Warning: EvolReqID: Pupil 7 awakens by materials of Balance",
				"GameTable/Unit: Warning: PortalSummonFlag: Nobody can summon pupil 18" } },
		{ [](const Copy& copy) { // a bow in the left hand, and a pair of blades
			 copy.Change("GameTable/UnitWeapon", "101", { { "WeaponType", "5" }, { "SkillSlot", "202" } });
		 },
			{ "GameTable/UnitWeapon: WeaponType: settings/WeaponPrefabInfo.json shows a piece L of weapon type 5",
				"GameTable/UnitWeapon: SkillSlot: Weapon 101 improves skill 202, which pupil 1 does not have",
				"GameTable/UnitWeapon: Warning: WeaponType: The album shows weapon 101 without its piece R" } },
		{ [](const Copy& copy) {
			 // The quotes are part of the search, so a longer name that contains 109_momo is left
			 // alone.
			 copy.Write(
				 "settings/LobbyUnitInfo.json", Replace(copy.Read("settings/LobbyUnitInfo.json"), "\"109_momo\"", "\"nobody\""));
		 },
			{ "GameTable/Unit: Warning: AniEvent: Nobody says how '109_momo' stands" } },
		{ [](const Copy& copy) {
			 copy.Change("GameClientTable/LobbyTheme", "2", { { "MaxNum", "4" } });
		 },
			{ "GameClientTable/LobbyTheme: MaxNum: 4 pupils may stand here" } },

		{ [](const Copy& copy) {
			 copy.Change("GameTable/ItemReqList", "2004", { { "ItemID3", "101001" }, { "CostType", "CASH" } });
		 },
			{ "GameTable/ItemReqList: ItemID3: An awakening takes at most two materials",
				"GameTable/ItemReqList: CostType: An awakening costs gold" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/BattleOption", "70203", { { "BOFuncValue1", "2" }, { "BOFuncValue3", "3" } });
		 },
			{ "GameTable/BattleOption: Warning: BOFuncValue3: Those who join at the same time" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/BattleOption", "20401",
				 { { "CheckTimingType", "eBOTiming_OnHitCalc" }, { "BOFuncType", "eBOFunc_DefPenetrate" } });
		 },
			{ "GameTable/BattleOption: CheckTimingType: eBOFunc_DefPenetrate does nothing at eBOTiming_OnHitCalc" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/UnitSkill", "203", { { "BOList", "20201" } });
		 },
			{ "GameTable/UnitSkill: BOList: Fighter 2 would use skill 203 without effect 20201" } },

		// Texts and stories
		{ [](const Copy& copy) {
			 // The word under test stands in the third language, which the expected text calls
			 // Text_ENG. The length of the text so far goes into the key of a row, and as the text
			 // grows with each row, no two of these keys are the same.
			 std::string texts = copy.Read("tables/StringTable/Lobby.csv");
			 for (const char* word : { "[&ATKK]", "[V3:999999]", "[R:1]", "[A:1]", "[V4:70202]" })
				 texts += "Mistake_" + std::to_string(texts.size()) + "," + "안녕,やあ," + word + ",嗨,嗨,¡Hola!" + "\n";
			 copy.Write("tables/StringTable/Lobby.csv",
				 texts + "Mistake_Letters,???,やあ,Hi,嗨,嗨,¡Hola!\nMistake_Empty,안녕,やあ,,嗨,嗨,¡Hola!\n");
		 },
			{ "StringTable/Lobby: [&ATKK] borrows a text that does not exist. Did you mean 'ATK'?",
				"StringTable/Lobby: [V3:999999] speaks of a row that BattleOption does not have",
				"StringTable/Lobby: [R:1] speaks", "StringTable/Lobby: [A:1] speaks of a row that UnitSkill does not have",
				"StringTable/Lobby: [V4:70202] shows nothing", "StringTable/Lobby: Warning: Some letters",
				"StringTable/Lobby: Text_ENG: This language is missing" } },
		{ [](const Copy& copy) {
			 // Two separate faults: skill 201 borrows a text that shows effect 10101, and effect
			 // 20202 gets a second value that the text of skill 202 does not show.
			 copy.Change("GameTable/UnitSkill", "201", { { "Desc", "Skill_101_Desc" } });
			 copy.Change(
				 "GameTable/BattleOption", "20202", { { "BOFuncType", "eBOFunc_AddBuff/DefUp" }, { "BOFuncValue2", "2" } });
			 copy.Write("tables/StringTable/Shop.csv",
				 copy.Read("tables/StringTable/Shop.csv") + "Mistake_Value,{0}개,{0}個,{0} left,{0}个,{0}個,Quedan pocos\n");
		 },
			{ "StringTable/Skills: Warning: [V3:10101] shows a value of another skill. This text describes skill 201",
				"StringTable/Skills: Warning: Skill 202 does not tell a value of its effect. Add [V2:20202]",
				"StringTable/Shop: Warning: Text_ESP and Text_ENG do not show the same values. Only one of them has {0}" } },
		{ [](const Copy& copy) {
			 // The literal is split behind the byte ED because the e that follows is a hex digit
			 // and would be read as part of the escape. In UTF-8 that byte opens a sequence of
			 // three, which an e cannot continue.
			 copy.Write("tables/StringTable/Shop.csv",
				 copy.Read("tables/StringTable/Shop.csv") +
					 "Mistake_Page,a,a,a,a,a,enfr\xed"
					 "e\n");
		 },
			{ "StringTable/Shop: There is a character that is no UTF-8" } },
		{ [](const Copy& copy) {
			 // Cuts at the last CLOSE and writes it anew behind the bad line, so the mistake
			 // stands within the story and the story still ends with CLOSE.
			 const std::string story = copy.Read("Story/Relation_1.story");
			 copy.Write("Story/Relation_1.story", story.substr(0, story.rfind("CLOSE")) + "CHAR_EMOTION kai em_sweet\nCLOSE\n");
		 },
			{ "Unknown mark 'em_sweet'. Did you mean 'em_sweat'?" } },
		{ [](const Copy& copy) {
			 copy.Write("Effect/Mistake.prefab",
				 "<object name=\"Mistake\" class=\"ParticleSystem\" picture=\"Effect/Picture/flamme.png\"/>\n");
		 },
			{ "There is no picture 'Effect/Picture/flamme.png'. Did you mean 'Effect/Picture/flame.png'?" } },
		{ [](const Copy& copy) {
			 copy.Change("GameTable/Stage", "101004", { { "StoryStartID", "Story_109001" } });
		 },
			{ "GameTable/Stage: There is no file 'Story_109001.txt'. Write 'Story/Story_109001.story'" } },
	};

	const Copy sample;
	for (const Mistake& mistake : mistakes)
		mistake.make(sample);
	const std::string faults = sample.Pack();
	// EXPECT goes on after a miss, so one run lists every text that was not found.
	for (const Mistake& mistake : mistakes)
		for (const char* named : mistake.named)
			EXPECT_TRUE(IsNamed(faults, named)) << named;
	if (HasFailure())
		std::fputs(faults.c_str(), stderr);
}

// The counterpart to the test above: the sample as it is must give no warning, or a warning found
// there might come from the sample instead of the mistake.
TEST(Packer, PacksTheSampleWithoutAWord)
{
	// The temporary Copy lives until the end of this statement, so its folder exists while the
	// packer runs and is removed before the checks.
	const std::string said = Copy().Pack();
	// An output without these words, such as the shell's message that there is no packer, would
	// have no warning in it either, so the next check alone proves little.
	EXPECT_NE(said.find(" files: "), std::string::npos) << said;
	EXPECT_EQ(said.find("Warning: "), std::string::npos) << said;
}
