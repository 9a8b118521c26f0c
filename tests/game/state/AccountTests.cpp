/*
 * Checks how the account inside GameInfo is filled by server answers, forgotten at the title, kept
 * by the offline save and changed by later answers. The readable answers come from JSON, and the
 * state that results is mostly compared as one text, made by AccountSheet. The offline tests send
 * an account through KeepAll twice, first to save and then to load from the same settings, often
 * into a second GameInfo. Noise stands in for a server that sends nonsense; there the tests only
 * ask that reading, saving and loading come to their end.
 */
#include "AccountSheet.h"
#include "SamplePlayer.h"

#include "engine/core/Files.h"
#include "game/base/Application.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/ArenaRecords.h"
#include "game/protocol/RecordJson.h"
#include "game/protocol/SchoolRecords.h"
#include "game/protocol/ShopRecords.h"
#include "game/protocol/StageRecords.h"
#include "game/protocol/UnitRecords.h"
#include "game/rules/Names.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/BookData.h"
#include "game/state/Connection.h"
#include "game/state/DepartmentData.h"
#include "game/state/GameSession.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/PortalData.h"
#include "game/state/ProgressData.h"
#include "game/state/SaveForm.h"
#include "game/state/SchoolData.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"
#include "tests/support/model/NullPorts.h"

#include <gtest/gtest.h>

#include <random>

// Reads the file anew for each call, so no test sees what another did to the answer. The mapped
// file is a temporary that is gone after the statement, so the record has to own what it took from
// it.
static PktMsgDetailUser LoginAnswer()
{
	PktMsgDetailUser account;
	FromJson(MappedFile::Open(DRAVIX_SOURCE_DIR "/tests/game/state/login.json")->View(), account);
	return account;
}

/// Worked out by hand from the tables of SamplePlayer.h.
///
/// Ada (5001) has 1000/2 + 20 = 520 health by herself. Her cores add 50, 500/1000 of 520 and, as a pair, 150/1000 more;
/// training adds 100/1000, the arena 50/1000, the book 251/1000 and her weekday 11: 1127.
static const char* const kSheet = R"(Mina, level 12, main character 1, mark 7, school 88
gold 10000, gems 50, energy 60
unit 5001: row 101, level 1, evolution 1, lock 6, power 1341: 1127 149 56 115 163 500 20 30 41
unit 5002: row 102, level 10, evolution 0, lock 20, power 2097: 1301 260 100 110 154 500 20 30 40
unit 5003: row 999, level 7, evolution 0, lock 0, power 0: 0 0 0 0 0 0 0 0 0
core 6001: row 201, level 3, worn by 5001, HP +50 +300/1000
core 6002: row 202, level 1, worn by 5001, HP +0 +200/1000
core 6003: row 299, level 0, worn by 5002, HP +0 +0/1000
deck 1: 5001 5002 0 0, power 3438
item 301: 9
item 302: 1
mission 2: 1 of 3
mission 1: 5 of 5, claimed
quest 20: step 2, 18 done
pass 1: level 2 of 9
stage 11: 3 stars
book: level 1, progress 10
open: arena
red dots: chapter 1, weekdays
)";

TEST(Account, IsFilledByTheLoginAnswer)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	info.SetPktMsgDetailUser(LoginAnswer());
	// The shares in the expected health are taken of Ada's own 520, not of a growing sum, and
	// fractions are dropped: 520 + 50 + 260 + 78 + 52 + 26 + 130 + 11 = 1127, where 251/1000 of
	// 520 would be 130.52.
	EXPECT_EQ(AccountSheet(info), kSheet);

	EXPECT_EQ(info.UserData.Birthday, 19991231u);
	EXPECT_EQ(info.UserData.LoginBonusGroupID, 1);
	EXPECT_EQ(info.UserData.LoginBonusGroupCnt, 2);
	EXPECT_EQ(info.UserData.LoginTotalCount, 3);
	EXPECT_EQ(info.UserData.LoginContinuityCount, 4);
	EXPECT_EQ(info.HaveUnitMaxSlot, 4) << "the last step of the group";
	EXPECT_EQ(info.HaveArtifactMaxSlot, 2);
	EXPECT_EQ(info.StoreList[0]->TypeVal, -1);
	EXPECT_EQ(info.MailMaxCount, 1);
	EXPECT_EQ(info.AttributeLevelList[0]->LevelArr, (std::array{ 6, 7, 8, 1, 2, 3, 4, 5 }));
	EXPECT_EQ(info.DispositionLevelList[0]->LevelArr, (std::array{ 9, 8, 7 }));
	EXPECT_EQ(info.GetEnableAccountBuff().size(), 1u) << "one ends right now, the other a moment later";
	EXPECT_TRUE(info.RelationList[0]->IsAllUnitCollect);
	EXPECT_EQ(info.DepartmentSlotList[0]->TableID, 302);
	EXPECT_EQ(info.DeckDataList[0]->DeckAutoSkill.UnitAutoSkillList[0].FirstSkillNum, 3);
	// Campaigns without a bonus so far are left out, and the newest comes first.
	ASSERT_EQ(info.GuerrillaLoginList.size(), 2u);
	EXPECT_EQ(info.GuerrillaLoginList[0]->GroupID, 4);
	EXPECT_EQ(info.RefundReductionList, std::vector{ RewardData(eREWARDTYPE::GOODS, 1, 30) });
	EXPECT_EQ(info.CheatingReductionList, std::vector{ RewardData(eREWARDTYPE::ITEM, 301, 2) });
	EXPECT_EQ(info.TowerRankLimitList, std::vector{ DateTime(2025, 4, 1) });
	EXPECT_TRUE(info.NewUnitList.empty()) << "what was there before is not new";
	EXPECT_TRUE(info.HasAccount());
}

TEST(Account, IsForgottenAtTheTitle)
{
	SamplePlayer player;
	player.info.SetPktMsgDetailUser(LoginAnswer());
	player.info.BattleOrder.BattleType = eBattleType::QUEST_DUNGEON;
	player.info.BattleOrder.SelectMultipleIndex = 3;
	// Release empties the account but not the whole order of battle: the type stays, and the
	// multiple goes back to 1, not to 0. In the sheet the lists leave no lines, and only the fixed
	// ones remain.
	player.info.Release();
	EXPECT_EQ(AccountSheet(player.info), R"(, level 0, main character 0, mark 0, school 0
gold 0, gems 0, energy 0
book: level 0, progress 0
open: none
red dots: none
)");
	EXPECT_EQ(player.info.BattleOrder.BattleType, eBattleType::QUEST_DUNGEON);
	EXPECT_EQ(player.info.BattleOrder.SelectMultipleIndex, 1);

	player.info.RemoveAccountData(false);
	EXPECT_FALSE(player.info.HasAccount());
}

TEST(Account, IsSavedOnTheWayToTheTitleAndNeverThere)
{
	// Nothing hands this connection to the game: constructing it is what puts it in use, so it
	// must exist before the first call that could save.
	struct Line : NullConnection
	{
		const GameInfo& info;
		std::string saved;
		explicit Line(const GameInfo& player) : info(player) {}
		// Writes down whose account is there at the moment of saving. A save after the account was
		// forgotten would add a bare space, and a second one would repeat the name.
		void SaveLocalData() override { saved += info.UserData.NickName + " "; }
	};
	SamplePlayer player;
	GameInfo& info = player.info;
	Line line(info);
	GameSession(info).SaveAccount(); // the game is closed before anybody logged in
	info.SetPktMsgDetailUser(LoginAnswer());
	// Marks of new units are not part of the answer. They have to outlast the title and the next
	// login, which brings the same account back.
	info.NewUnitList = { 5002 };
	info.MoveToTitle();
	GameSession(info).SaveAccount();
	EXPECT_EQ(line.saved, "Mina ") << "an empty account would replace hers";
	info.SetPktMsgDetailUser(LoginAnswer());
	EXPECT_EQ(info.NewUnitList, std::vector<int64_t>{ 5002 });

	info.NetFlag = true;
	info.MoveToTitle();
	EXPECT_EQ(line.saved, "Mina ") << "the server has it";
	info.SetPktMsgDetailUser(LoginAnswer());
	// Takes the marks away along with the account, so even the same answer starts without them.
	info.MoveToTitleRemoveAccount();
	info.SetPktMsgDetailUser(LoginAnswer());
	EXPECT_TRUE(info.NewUnitList.empty()) << "of the account before";
}

TEST(Account, LeavesTheServersOnlyWhenOnline)
{
	struct Line : NullConnection
	{
		std::string log;
		void Start() override { log += "start "; }
		void DropRequests() override { log += "drop "; }
		void LogOut() override { log += "leave "; }
	};
	SamplePlayer player;
	Line line;
	player.info.DoInitGame(true);
	player.info.MoveToTitle();
	player.info.DoInitGame(false);
	player.info.MoveToTitle();
	// The round online and the round offline differ in one word: both start and drop their
	// requests, but only the first one leaves.
	EXPECT_EQ(line.log, "start drop leave start drop ");
	EXPECT_EQ(player.app.SceneType, eSceneType::Title);
}

// Offline accounts ----------------------------------------------------------------------------------------------------

/// What the offline server keeps of an account.
static void KeepAll(SaveForm form)
{
	// One list of calls serves both directions; the mode of the form decides whether values go out
	// or come in, so saving and loading cannot drift apart. The names given to Records are the
	// keys under which the counts are stored, and a changed name would no longer find the lists of
	// existing saves.
	GameInfo& info = form.Info;
	info.UserData.Keep(form);
	info.ServerData.Keep(form);
	info.ArenaInfoData->Keep(form);
	info.SchoolData->Keep(form);
	info.TacticsAnalysisData->Keep(form);
	form.Records("Book_Count", info.BookDataList);
	form.Records("Relation_Count", info.RelationList);
	form.Records("MaxLv_Count", info.UnitMaxLvList);
	form.Records("Attribute_Count", info.AttributeLevelList);
	form.Records("Disposition_Count", info.DispositionLevelList);
	form.Records("Unit_Count", info.UnitList);
	form.Records("Artifact_Count", info.ArtifactList);
	form.Records("Deck_Count", info.DeckDataList);
	form.Records("Item_Count", info.ItemList);
	form.Records("Piece_Count", info.UnitPieceList);
	form.Records("Stage_Count", info.StageClearList);
	form.Records("Step_Count", info.AchieveStepList);
	form.Records("Group_Count", info.AchieveGroupInfoList);
	form.Records("Pass_Count", info.PassList);
	form.Records("Mail_Count", info.MailList);
	form.Records("Store_Count", info.StoreList);
	form.Records("Department_Count", info.DepartmentList);
	form.Records("Slot_Count", info.DepartmentSlotList);
	form.Records("Pity_Count", info.PortalPityList);
}

TEST(Account, SurvivesTheOfflineSave)
{
	SamplePlayer player;
	player.info.SetPktMsgDetailUser(LoginAnswer());
	player.info.PortalPityList.Add({ 1, { 101, 0 } });
	// One bit above the lower 32, and 7 below: the half that is kept is 7.
	player.info.UserData.UUID = 0x1'0000'0007;
	KeepAll({ player.info, SaveForm::eMode::Save });
	EXPECT_EQ(player.info.UserData.UUID, 0x1'0000'0007) << "the running game keeps the whole id";

	// The same settings, another run of the game.
	GameInfo later({ player.clock, player.random, player.settings, player.texts });
	// Tables and settings of the game are not part of a save, so the second run borrows them. The
	// rates are built from GameConfig and therefore come after it.
	later.GameTable = player.info.GameTable;
	later.GameClientTable = player.info.GameClientTable;
	later.GameConfig = player.info.GameConfig;
	later.BuildStatusRates();
	KeepAll({ later, SaveForm::eMode::Load });
	EXPECT_EQ(AccountSheet(later), kSheet);
	EXPECT_EQ(later.UserData.UUID, 7) << "ids keep their lower half";
	EXPECT_EQ(later.UserData.TicketRemainTime[1], DateTime(2025, 3, 1, 12, 10));
	EXPECT_TRUE(later.ArtifactList[0]->IsLock);
	EXPECT_EQ(later.PortalPityList[0]->SelectIdList, (std::vector{ 101, 0 }));

	// Keys of accounts that exist already
	const Settings& saved = player.settings.Store();
	// The keys must match letter for letter, even the one with a space in it, or the values of
	// existing accounts would no longer be found.
	for (const char* key : { "UserData_Goods0", "UserData_AP_RemainTime", "MailData_MailUID_0", "UnitPieceData_PieceID0",
			 "SchoolData_ RaidPrevDmg", "AttributeInfoData_LevelArr_0_7", "UnitSkillData_TableID_5001_3",
			 "ArtifactOptData_OptType_0_100", "DeckData_SaveBytes_0_5" })
		EXPECT_TRUE(saved.Has(key)) << key;
	// The kind of an option is stored by its name, so the numbers of the enum may change without
	// harm to a save.
	EXPECT_EQ(saved.GetText("ArtifactOptData_OptType_0_0"), "HP_RATE");
}

/// As the offline server makes a new account.
static void MakeAccount(GameInfo& info)
{
	UserData& user = info.UserData;
	user.NickName = "Newcomer";
	user.Level = 1;
	user.UserMainCharID = GetUserMarkID(info, eREWARDTYPE::UNIT, 0);
	user.UserMarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, 0);
	// A row of GOODS fills a place of Goods, and a row of another type a place of Ticket.
	// ProductIndex is the place in either one, and Init is what a new player has there.
	for (const GoodsRow& row : info.GameTable->Goodss)
		(row.ProductType == eREWARDTYPE::GOODS ? user.Goods[static_cast<size_t>(row.ProductIndex)]
											   : user.Ticket[static_cast<size_t>(row.ProductIndex)]) = row.Init;
	info.InitBookList();
	info.InitRelationList();
	info.InitUnitMaxLvList();
	info.AchieveGroupInfoList.Add().Init(info, 10);
	info.PassList.Add({ info, 1, DateTime(2025, 4, 1) });

	// The first gifts: a unit that wears a core, in a deck of its own
	UnitData unit(info, 101);
	unit.UnitUID = 100000;
	unit.Grade = 1;
	info.UnitList.Add(std::move(unit));
	info.ArtifactList.Add({ info, 300000, 201, 0, 1, 1 }).EquipUnitUID = 100000;
	// A core only names its wearer. This call lets the unit know its cores, so both must be in
	// their lists before it.
	info.UpdateEquipArtifacts();
	DeckData& deck = info.DeckDataList.Add();
	deck.DeckID = 1;
	deck.ChangeUnit(0, 100000);
}

TEST(Account, StartsOffline)
{
	SamplePlayer player;
	MakeAccount(player.info);
	KeepAll({ player.info, SaveForm::eMode::Save });
	// A fresh GameInfo, so that what the sheet shows must have come through the settings.
	GameInfo later({ player.clock, player.random, player.settings, player.texts });
	later.GameTable = player.info.GameTable;
	later.GameClientTable = player.info.GameClientTable;
	later.GameConfig = player.info.GameConfig;
	later.BuildStatusRates();
	KeepAll({ later, SaveForm::eMode::Load });

	// Half of Ada's 1000 health, and 50 of her core. Weighted, she has 66 health, 60 defence, 360 attack and 1.375 speed:
	// (486 + 360 * 0.075 + 126 * 0.003 + 360 * 0.006 + 126 * 0.08) * 1.375 = 722.7; two skills add 2.5%, her rarity 12%.
	EXPECT_EQ(AccountSheet(later), R"(Newcomer, level 1, main character 1, mark 2, school 0
gold 1000, gems 0, energy 30
unit 100000: row 101, level 1, evolution 0, lock 4, power 829: 550 100 50 110 150 500 20 30 40
core 300000: row 201, level 0, worn by 100000, HP +50 +0/1000
deck 1: 100000 0 0 0, power 829
mission 2: 0 of 3
mission 1: 0 of 5
pass 1: level 0 of 9
book: level 0, progress 0
open: none
red dots: none
)");
}

TEST(Account, LoadsWhatIsLeftOfADamagedSave)
{
	SamplePlayer player;
	player.info.SetPktMsgDetailUser(LoginAnswer());
	KeepAll({ player.info, SaveForm::eMode::Save });
	Settings& saved = player.settings.Store();
	// The damaged save is loaded over the account that is still there. A count that cannot be true
	// has to leave an empty list, neither the old units nor an attempt to make room for two
	// billion.
	saved.SetInt("Unit_Count", 2'000'000'000);
	// Three bytes where six are written: the ones that are left still count, so the first unit
	// keeps its choice.
	saved.SetInt("DeckData_SaveBytesCount_0", 3);
	saved.SetInt("DepartmentSlotData_UIDList_Count_0", -4);
	saved.SetInt("ArtifactData_TableID_0", 7);
	// Place 100 belongs to the main option. Names are compared exactly, so "hp" is not HP and the
	// kind becomes NONE; in the same way "soon" leaves a date unset.
	saved.SetText("ArtifactOptData_OptType_1_100", "hp");
	saved.SetText("ArtifactOptData_OptValue_1_100", "many");
	saved.SetText("PassData_SeasonEndTime_0", "soon");
	saved.SetInt("AchieveGroupData_TableID_10_0", 4711);
	KeepAll({ player.info, SaveForm::eMode::Load });
	EXPECT_TRUE(player.info.UnitList.empty());
	EXPECT_EQ(player.info.DeckDataList[0]->DeckAutoSkill.UnitAutoSkillList[0].FirstSkillNum, 3);
	EXPECT_TRUE(player.info.DepartmentSlotList[0]->UIDList.empty());
	EXPECT_EQ(player.info.ArtifactList[1]->MainOpt->OptType, eArtifactsOptType::NONE);
	EXPECT_FALSE(player.info.PassList[0]->SeasonEndTime.IsSet());
	EXPECT_FALSE(AccountSheet(player.info).empty());
}

// What no server should send ------------------------------------------------------------------------------------------

class Noise : public FieldVisitor
{
public:
	explicit Noise(uint32_t seed) : _random(seed) {}

	void Number(std::string_view, NumberField value) override
	{
		// Mostly small numbers, which hit rows and places; sometimes any at all.
		const uint64_t any = _random();
		// A quarter of the numbers may be anything, one in eight lies from 100 to 109, where the
		// sample rows of units are, and the rest run from 0 to 24.
		value.Set(static_cast<int64_t>(any % 4 == 0 ? _random() : any % 8 == 1 ? 100 + _random() % 10 : _random() % 25));
	}
	// The byte 0xFF never occurs in UTF-8, so this is no valid text.
	void Text(std::string_view, std::string& value) override { value = "\xFF text"; }
	void BeginRecord(std::string_view) override {}
	void EndRecord() override {}
	// Fixed lists keep their size, because their places exist already; others get up to four
	// entries.
	size_t BeginList(std::string_view, size_t size, bool fixed) override { return fixed ? size : _random() % 5; }
	void EndList() override {}

private:
	std::mt19937_64 _random;
};

// The same seed gives the same record of a type, so a failure can be repeated.
template <class T>
static T Noisy(uint32_t seed)
{
	T record;
	Noise noise(seed);
	record.Visit(noise);
	return record;
}

TEST(Account, BearsAnythingThatAServerMaySend)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	// The same account takes all sixty rounds without being emptied in between, so each answer
	// also meets what the nonsense before it left behind.
	for (uint32_t seed = 0; seed < 60; seed++)
	{
		info.SetPktMsgDetailUser(Noisy<PktMsgDetailUser>(seed));
		info.SetPktMsgProductPack(Noisy<PktMsgProductPack>(seed), seed % 2);
		info.SetPktUnitGrow(Noisy<PktMsgUnitGrowAck>(seed));
		info.SetDepartmentData(Noisy<PktMsgDepartment>(seed), true);
		info.ServerData.SetPktLoginCommonInfo(info, Noisy<PktMsgServerCommonInfo>(seed));
		info.ArenaInfoData->SetPktMsgArenaInitInfo(info, Noisy<PktMsgArenaInitInfo>(seed));
		info.ArenaInfoData->SetPktRankingData(info, Noisy<PktMsgRankUserUnitStatus>(seed));
		info.TowerData->SetPktMsgGetTowerRankingListAck(info, Noisy<PktMsgGetTowerRankingListAck>(seed));
		SchoolData& school = *info.SchoolData;
		school.SetPktClubData(info, Noisy<PktMsgSchool::Club>(seed));
		school.SetPktMemberData(info, Noisy<PktMsgSchool>(seed));
		school.SetPktSchoolAchiveData(info, Noisy<PktMsgSchAchv>(seed));
		school.SetPktRaidInfoData(info, Noisy<PktMsgSchRaidInfo>(seed));
		school.SetPktRaidData(info, Noisy<PktMsgNotiSch::RaidInfo>(seed));
		school.SetPktMsgSchActOpt(info, Noisy<PktMsgSchActOpt>(seed), true);
		school.SetPktSchoolChatPack(info, Noisy<PktMsgChatClubPack>(seed));
		school.MyMemberData(info);
		// Writing the sheet walks through the lists and asks for stats, power and notices. It
		// begins with a fixed line, so the point is that it gets to its end.
		EXPECT_FALSE(AccountSheet(info).empty());
		KeepAll({ info, SaveForm::eMode::Save });
		KeepAll({ info, SaveForm::eMode::Load });
		EXPECT_FALSE(AccountSheet(info).empty());
	}
}

// Later answers -------------------------------------------------------------------------------------------------------

TEST(Account, KnowsWhatIsNew)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	info.SetPktMsgDetailUser(LoginAnswer());

	PktMsgProductPack pack;
	FromJson(R"({ "pack_": [{
			"items_": { "infos_": [{ "tid_": 301, "cnt_": 10 }] },
			"units_": { "infos_": [{ "uid_": 1, "tid_": 103, "grade_": 1 }, { "uid_": 2, "tid_": 103, "grade_": 1 }, { "uid_": 3, "tid_": 101, "grade_": 1 }] } }],
		"log_": [{ "book_": [{ "tp_": 5, "idx_": 1 }, { "tp_": 13, "idx_": 0 }, { "tp_": 5, "idx_": 77 }],
			"goods_": [{ "tp_": 0, "val_": 100 }, { "tp_": 1, "val_": -5 }] }] })",
		pack);
	// An old reward that must be gone afterwards: the list is made anew, in the order of units,
	// book and goods. The goods of -5 are a loss and give no reward.
	info.RewardList = { RewardData(eREWARDTYPE::GOODS, 0, 1) };
	info.SetPktMsgProductPack(pack, true);
	EXPECT_EQ(info.RewardList,
		(std::vector<RewardData>{ { 1, eREWARDTYPE::UNIT, 103, 1, true },
			{ 2, eREWARDTYPE::UNIT, 103, 1, false }, // the second of its kind
			{ 3, eREWARDTYPE::UNIT, 101, 1, false }, // in the book already
			{ eREWARDTYPE::UNITWEAPON, 501, 1, true }, { eREWARDTYPE::GOODS, 0, 100 } }));
	EXPECT_EQ(info.NewUnitList, (std::vector<int64_t>{ 1, 2, 3 }));
	EXPECT_TRUE(info.NewItemList.empty()) << "more of an old item";
	EXPECT_EQ(info.NewBookUserMarkCharList, std::vector<int64_t>{ 102 });
	EXPECT_EQ(info.UnitList.size(), 6u) << "nothing is removed";

	// The application keeps the marks while the game rests; a new player has none.
	info.SaveAccount();
	// Only the list in memory is emptied here; the marks come back from the copy that SaveAccount
	// left with the application.
	info.NewUnitList.clear();
	info.LoadNewMarks();
	EXPECT_EQ(info.NewUnitList.size(), 3u);
	info.IsNewUser = true;
	info.NewUnitList.clear();
	info.UnitList.clear();
	info.SetPktMsgProductPack(pack, false);
	EXPECT_TRUE(info.NewUnitList.empty());
}

TEST(Account, UsesUpMaterials)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	info.SetPktMsgDetailUser(LoginAnswer());
	// The reference shares the unit, so it stays readable after the list has let it go.
	const UnitRef shown = info.GetUnitData(5002); // by a screen that is still open

	PktMsgUnitGrowAck answer;
	// Unit 4 and item 9 are not in the account, and both are passed over. Item 302 has 0 left and
	// loses its entry, which leaves one item. The levels of the skills come in one number, a byte
	// for each: 84148994 is 0x05040302, and the fourth skill takes the highest byte, 5.
	FromJson(R"({ "comGrow_": { "mats_": { "uids_": [5002, 4] }, "tgtUID_": 5001, "expLv_": { "lv_": 9, "exp_": 8 },
		"consume_": { "items_": { "infos_": [{ "tid_": 301, "remainCnt_": 4 }, { "tid_": 302, "remainCnt_": 0 }, { "tid_": 9, "remainCnt_": 1 }] } } },
		"evol_": 2, "sklLVs_": 84148994 })",
		answer);
	info.SetPktUnitGrow(answer);
	EXPECT_EQ(info.UnitList.size(), 2u);
	EXPECT_EQ(shown->Level, 10);
	EXPECT_EQ(info.GetItemData(301)->Count, 4);
	EXPECT_EQ(info.ItemList.size(), 1u);
	EXPECT_EQ(info.GetUnitData(5001)->Level, 9);
	EXPECT_EQ(info.GetUnitData(5001)->SKillList[3].Level, 5);

	const std::vector<MaterialSlotData> materials{ MaterialSlotData(info, 301, 2), MaterialSlotData(shown),
		MaterialSlotData(info, 301, 2), MaterialSlotData(info, 0, 0) }; // the last is an empty place of a recipe
	// The request is built from the slots alone, so it can still name the unit that has left the
	// list. Two slots of one item become one entry, and the empty place adds nothing.
	const PktMsgProductComGrowReq request = GameInfo::GetPktMsgProductComGrowReq(5001, materials);
	EXPECT_EQ(request.maters_.uids_, std::vector<uint64_t>{ 5002 });
	ASSERT_EQ(request.materItems_.infos_.size(), 1u);
	EXPECT_EQ(request.materItems_.infos_[0].cnt_, 3);
}
