// The rules that stand before a request, on an account of the sample game.
#include "game/base/VectorText.h"
#include "game/rules/Arena.h"
#include "game/rules/BattleStart.h"
#include "game/rules/Portal.h"
#include "game/rules/StageLimits.h"
#include "game/rules/Store.h"
#include "game/rules/Tower.h"
#include "game/state/ArenaData.h"
#include "tests/support/model/OfflineTest.h"

using EntryRules = OfflineTest;

// Each case starts from the same account, row and deck, then bends one or more of them. The second
// case breaks two rules at once, an empty deck and a unit limit of 1, and must report
// Fail_DeckEmpty. With the deck left whole, the third case reports Fail_UnitSlotMax, which pins
// the order of those two checks.
TEST_F(EntryRules, TheFirstFailingCheckDecidesWhetherABattleStarts)
{
	using enum eBattleStartCheckType;
	using enum eBattleType;
	GameInfo& info = Info();
	const DateTime now = clock.LocalNow();
	StageRow row;
	DeckData deck;
	StageInfoData stage(info, 101001);
	const struct
	{
		eBattleType type;
		std::function<void()> arrange;
		eBattleStartCheckType result;
		// Counts the messages shown by the check itself. A refusal may be silent, as
		// Fail_StageMultipleMaxOver is, so the result alone doesn't say whether the player was
		// told.
		size_t messages = 0;
	} cases[] = {
		{ QUEST_CAMPAIGN, [] {}, Success_Stage },
		{ QUEST_CAMPAIGN, [&] { deck = {}, info.UserData.MaxUnitSlot = 1; }, Fail_DeckEmpty, 1 },
		{ QUEST_CAMPAIGN, [&] { info.UserData.MaxUnitSlot = 1; }, Fail_UnitSlotMax, 1 },
		{ QUEST_CAMPAIGN, [&] { row.MultipleMax = 1; }, Fail_StageMultipleMaxOver },
		{ QUEST_CAMPAIGN,
			[&] {
				stage.LimitCheckDic = { { 5, 6 } };
			},
			Fail_StageLimit, 1 },
		{ QUEST_CAMPAIGN,
			[&] {
				// The same limit number fails with 3 and passes with 2 in the next case, so the
				// two cases hold both sides of the boundary for the deck built below.
				stage.LimitCheckDic = { { 215, 3 } };
			},
			Fail_StageLimit, 1 },
		{ QUEST_CAMPAIGN,
			[&] {
				stage.LimitCheckDic = { { 215, 2 }, { 2, 9 } };
			},
			Success_Stage },
		{ QUEST_DUNGEON, [&] { row.BonusValue = 1, row.CostValue = 40; }, Fail_NeedTicket },
		{ QUEST_DUNGEON, [&] { row.BonusValue = 1; }, Warning_DayBonus },
		{ QUEST_SCHOOL_RAID, [&] { row.CostValue = 999; }, Fail_NeedTicket, 1 },
		{ QUEST_SCHOOL_RAID,
			[&] { info.ServerData.SchoolRaidEndTime = now.AddMinutes(14), row.ID = info.ServerData.SchoolRaidStageTableID; },
			Warning_RaidTimeLimit },
		{ QUEST_SCHOOL_RAID, [&] { info.ServerData.SchoolRaidEndTime = now.AddMinutes(-1); }, Fail_DayLimit },
		{ QUEST_TACTICS_ANALYSIS, [] {}, Fail_Tactic_TimeOut },
		{ QUEST_TACTICS_ANALYSIS, [&] { row.ID = info.ServerData.TacticsAnalysisStageTableID; }, Success_Tactics },
		{ QUEST_ARENA_TOWER, [&] { info.ServerData.TowerSeasonEndTime = now.AddMinutes(-1); }, Fail_ArenaTowerTimeOut, 1 },
		{ QUEST_ARENA_TOWER,
			[&] {
				stage.LimitCheckDic = { { 5, 6 } };
			},
			Fail_ArenaTowerStageLimit },
		{ QUEST_ARENA_TOWER, [&] { row.Chapter = 2; }, Fail_ArenaTowerChapter },
		{ QUEST_ARENA_TOWER, [&] { row.Section = 2; }, Fail_ArenaTowerStageEnter },
		{ QUEST_ARENA_TOWER, [&] { row.Section = 1; }, Success_ArenaTower },
	};
	// The cases write straight into the live account through a reference. Without these copies, a
	// MaxUnitSlot of 1 or an ended season would leak into the cases after it.
	const UserData user = info.UserData;
	const ServerData server = info.ServerData;
	for (const auto& test : cases)
	{
		info.UserData = user;
		info.ServerData = server;
		// Assigning the whole row also resets the fields not named here, such as BonusValue and
		// Section. MultipleMax equals the multiple of 2 passed to the check, so the plain row just
		// passes and lowering it to 1 fails.
		row = { .ID = 5,
			.Type = test.type,
			.Chapter = server.TowerChapter,
			.CostTicket = eTICKETTYPE::AP,
			.CostValue = 6,
			.MultipleMax = 2 };
		deck = Deck(3);
		stage.stageTable = &row;
		stage.LimitCheckDic.clear();
		ports.screens.messages.clear();
		// Must come after the resets, which would otherwise undo the case's changes, and right
		// before the check.
		test.arrange();
		// The pointer difference prints the index of the failing case. It works only because the
		// loop takes each case by reference.
		EXPECT_EQ(CheckBattleStart(info, deck, stage, 2), test.result) << &test - cases;
		EXPECT_EQ(ports.screens.messages.size(), test.messages) << &test - cases;
	}
}

// The enum's own names decide what is expected, so a newly named limit in this range fails here
// until it has its text.
TEST_F(EntryRules, EveryLimitHasItsTexts)
{
	for (int number = 1; number < 230; number++)
	{
		const auto type = static_cast<eStageLimitType>(number);
		// Week and _MAX_ have names but are not limits, so their texts must be empty like those of
		// unnamed numbers.
		const bool isLimit = !EnumName(type).empty() && type != eStageLimitType::Week && type != eStageLimitType::_MAX_;
		EXPECT_EQ(GetStageLimitString(Info(), type, 1).empty(), !isLimit) << number;
		// Named limits below 100 have a text but no unit; from 100 on they need both.
		EXPECT_EQ(GetStageLimitUnitString(Info(), type).empty(), !isLimit || number < 100) << number;
	}
}

TEST_F(EntryRules, ArenaScoresAndBans)
{
	// The lowest tier counts three times.
	int& score = Info().ArenaInfoData->Score;
	score = 40;
	// Without the factor of three, the four results are 11 and 9 against 70, and 18 and 2 against
	// 9000. Win and loss add up to 60 each time, so a high number makes a win worth more and a
	// loss cheaper.
	EXPECT_EQ(GetArenaResultScore(Info(), true, 70), 33);
	EXPECT_EQ(GetArenaResultScore(Info(), false, 70), 27);
	EXPECT_EQ(GetArenaResultScore(Info(), true, 9000), 54);
	EXPECT_EQ(GetArenaResultScore(Info(), false, 9000), 6);
	// The loop variable is the account's score itself, so each pass changes what the function
	// reads: a loss takes 5 from 5 and 0 from 0.
	for (score = 5; score >= 0; score -= 5)
		EXPECT_EQ(GetArenaResultScore(Info(), false, 30), score) << "more than there is to lose";
	// The loop ends with -5 in the account, which must not reach the checks below.
	Info().ArenaInfoData->Score = 0;

	EXPECT_FALSE(IsCheckArenaDefTeam(Info()));
	const DeckData deck = Deck(Info().GameConfig.ArenaDefDeckID);
	Server().Proc_ReqSetUnitDeck(deck);
	// The ban does nothing until the tier reaches ArenaBanUnitTierMin, which is why the same team
	// passes first and fails after the tier is raised.
	Info().ServerData.BanUnitIDList = { Info().UnitList[1]->TableID };
	EXPECT_TRUE(IsCheckArenaDefTeam(Info()));
	Info().ArenaInfoData->Tier = Info().GameConfig.ArenaBanUnitTierMin;
	EXPECT_FALSE(IsCheckArenaDefTeam(Info()));
	EXPECT_EQ(CheckArenaBattleStart(Info(), deck, Tables().ArenaPvPs[0]), eBattleStartCheckType::Fail_ArenaBanUnit);
	// Three refusals came before this, but only two messages, so at least one of them is silent.
	EXPECT_EQ(ports.screens.messages,
		(std::vector{ game->texts.GetText("Arena_DefenceTeam_Err_None"), game->texts.GetText("OnAck_DefenceBanChar") }));
}

TEST_F(EntryRules, TheStepsOfAPackageAreOfferedInTurn)
{
	const auto listed = [this] {
		std::vector<int> ids;
		for (const StoreRow* row :
			GetEnableStoreTableList(Info(), Tables().FindAllStore([](const StoreRow& r) { return r.UiGroup == 100011; })))
			ids.push_back(row->ID);
		return ids;
	};
	for (const int step : { 100011, 100012, 100013, 100014, 100015, 100016 })
	{
		// Exactly one step is on offer at a time, and buying it both removes it and brings up the
		// next. After the sixth purchase nothing is left.
		EXPECT_EQ(listed(), std::vector{ step });
		Server().Proc_Purchase(Product(step), 1, {});
	}
	EXPECT_TRUE(listed().empty());
	EXPECT_EQ(GetStoreLockType(Info(), Product(100011)), eStoreLockType::LimitedCount);
	EXPECT_EQ(GetStoreLockType(Info(), Product(200005)), eStoreLockType::StageClear);
}

TEST_F(EntryRules, TheSecondPriceCountsOnlyWhenTheFirstIsTooHigh)
{
	const SelectCostRow& summon =
		*Tables().FindSelectCost([](const SelectCostRow& row) { return row.Group == 200 && row.Index == 2; });
	// Starts outside the valid range to prove that the call writes the index of the chosen price.
	int index = -1;
	EXPECT_EQ(GetHaveSelectCostData(Info(), summon, index, 5), RewardData(eREWARDTYPE::ITEM, 117001, 5));
	EXPECT_EQ(index, 0);
	EXPECT_EQ(GetHaveSelectCostData(Info(), summon, index, 10), RewardData(eREWARDTYPE::GOODS, 1, 1500));
	EXPECT_EQ(index, 1);
	EXPECT_FLOAT_EQ(GetDropPersent(Info(), 311, eREWARDTYPE::ITEM, 117001), 30);
}

TEST_F(EntryRules, TowerBracketsCountRanksUpAndFloorsDown)
{
	const auto tables = std::make_shared<GameTable>();
	// Rank bounds are upper ends: rank 7 skips 1 and 3 and lands on 10, at position 2 counted from
	// zero. Floor bounds are lower ends: floor 25 misses 30 and takes 20.
	for (const auto& [kind, bound] : { std::pair{ 1, 1 }, { 1, 3 }, { 1, 10 }, { 2, 30 }, { 2, 20 }, { 2, 10 } })
		tables->RankRewards.Add({ .ContType = 6, .ContIdx = kind, .ContVal = bound });
	Info().GameTable = tables;
	EXPECT_EQ(GetTowerReward(Info(), eContentIdx::Tower_Rank, 7).position, 2);
	EXPECT_EQ(GetTowerReward(Info(), eContentIdx::Tower_Floor, 25).row->ContVal, 20);
}

TEST(VectorText, ShortOrBrokenTextsHaveDefaults)
{
	// An unreadable part becomes 0 and a fourth part is ignored, but fewer than three parts give
	// the zero vector. A colour without alpha is opaque.
	EXPECT_EQ(ChangeStringToVector3("1.5,2,x,4"), Vec3(1.5f, 2, 0));
	EXPECT_EQ(ChangeStringToVector3("1,2"), Vec3(0));
	EXPECT_EQ(ChangeStringToColor("0.5,0.5,0.5"), (Color{ 0.5f, 0.5f, 0.5f, 1 }));
	EXPECT_EQ(ChangeStringToColor(""), (Color{ 1, 1, 1, 1 }));
}
