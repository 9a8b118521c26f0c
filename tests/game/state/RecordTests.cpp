/*
 * Checks the rules of single records of the game state, from skills, cores and decks to the
 * school, the shop, seasons, battles, replays and tables. The tests set just the fields that a
 * rule reads, mostly on a SamplePlayer of their own, hand over a packet or call the record
 * directly, and look at the fields that result. Where data travels as bytes, JSON or settings
 * text, they send it there and back and then read damaged input too. That fixes both the written
 * form, which must stay readable, and what remains when it is broken.
 */
#include "SamplePlayer.h"

#include "engine/core/Codecs.h"
#include "game/protocol/ArenaRecords.h"
#include "game/protocol/SchoolRecords.h"
#include "game/protocol/ShopRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/PortalData.h"
#include "game/state/ProgressData.h"
#include "game/state/ReplayData.h"
#include "game/state/SchoolData.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"
#include "game/state/UnitStatSheet.h"
#include "game/tables/CommandCheckListTable.h"
#include "game/tables/PackedTable.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

// Units and cores -----------------------------------------------------------------------------------------------------

TEST(Skills, GrowByTheStepsOfTheirRow)
{
	SamplePlayer player;
	// The level is the last argument. Values come from the row's steps up to that level, so level
	// 3 has its damage but not yet the turn of level 4.
	const UnitSkillData skill(player.info, 1001, 0, 3);
	EXPECT_EQ(skill.MaxLevel, 4);
	EXPECT_FLOAT_EQ(skill.GetSkillLevelValue(eSkillLevelUpType::Damage), 0.3f);
	EXPECT_EQ(skill.GetSkillLevelValue(eSkillLevelUpType::Turn), 0) << "comes with level 4";
	EXPECT_EQ(skill.GetBattleOptionIDList(), (std::vector{ 5, 6 }));

	// With 501 another row takes over. The skill works by that row, 1009, but still remembers the
	// one it came from.
	const UnitSkillData replaced(player.info, 1001, 501, 1);
	EXPECT_EQ(replaced.OriginTableID, 1001);
	EXPECT_EQ(replaced.TableID, 1009);

	// A skill without a row is still an object that can be asked: level 1, a highest level of 0,
	// and no automatic use.
	const UnitSkillData none(player.info, 0, 0, 1);
	EXPECT_EQ(none.Level, 1);
	EXPECT_EQ(none.MaxLevel, 0);
	EXPECT_FALSE(none.IsEnableAutoSkill(9));
}

TEST(Units, RatesOfCoresAreSummedAndThoseOfWeaponsAreNot)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	UnitData& unit = info.UnitList.Add(UnitData(info, 101));
	unit.UnitUID = 1;
	unit.Grade = 1;
	unit.Level = 10; // 1000 health
	for (int part = 1; part <= 2; part++)
	{
		ArtifactData core;
		core.ArtifactUID = core.TableID = 200 + part;
		core.EquipUnitUID = 1;
		core.SetType = eArtifactSetType::Life;
		core.TableData = info.GameTable->FindArtifacts(core.TableID);
		core.MainOpt = ArtifactOptData{ 1, eArtifactsOptType::HP_RATE };
		info.ArtifactList.Add(core);
	}
	// The first core keeps its 1. Together they make 3 thousandths, which is 3 of the 1000 health.
	info.ArtifactList[1]->MainOpt->OptValue = 2;
	info.UpdateEquipArtifacts();
	// Two cores of one set bring a bonus of their own. It is taken out here, so that only the two
	// rates are left in the sum.
	unit.ActiveArtifactSetList.clear();
	EXPECT_EQ(UnitStatSheet(info).Of(unit).From(eStatSource::Artifact)[0], 3);

	unit.ActiveArtifactSetList.clear();
	// The copy is in no list. It finds its cores by the id it shares with the unit, and the pair
	// that was cleared is recognised again.
	UnitData copy = unit;
	copy.UpdateEquipArtifact(info);
	EXPECT_EQ(copy.EquipArtifacts, unit.EquipArtifacts);
	EXPECT_EQ(copy.ActiveArtifactSetList, std::vector{ eArtifactSetType::Life });
}

TEST(Cores, DrawTheirOptions)
{
	SamplePlayer player;
	const ArtifactData plain(player.info, 1, 201, 1, 1, 1);
	EXPECT_EQ(plain.MainOpt->OptValue, 50) << "the least of its row";
	EXPECT_TRUE(plain.SubOptList.empty());

	const ArtifactData rare(player.info, 1, 201, 1, 5, 1);
	// The set starts with the kind of the main option. Five different kinds at the end mean four
	// further options, none of them drawn twice and none like the main one.
	std::set<eArtifactsOptType> types{ rare.MainOpt->OptType };
	for (const ArtifactOptData& option : rare.SubOptList)
	{
		types.insert(option.OptType);
		EXPECT_TRUE(option.OptValue >= 10 && option.OptValue <= 12);
	}
	EXPECT_EQ(types.size(), 5u);
	// There are only four kinds besides the main option's, so a seventh rarity has nothing more to draw.
	EXPECT_EQ(ArtifactData(player.info, 1, 201, 1, 7, 1).SubOptList.size(), 4u);
}

// Decks ---------------------------------------------------------------------------------------------------------------

TEST(Decks, PlacesTravelAsBytes)
{
	struct Case
	{
		const char* name;
		uint8_t byte;
		UnitAutoSkillData unit;
		uint8_t written;
	};
	// The lowest three bits choose the first skill, one bit for each: 1 is the first skill, 4 the
	// third, and 3 has two bits set and so chooses none. 49 is 32 + 16 + 1, so its lowest bits say
	// 1. 0x98 has nothing in the lowest three, and what it has above them makes no valid choice,
	// so it is written back as 0.
	const Case cases[] = {
		{ "nothing chosen", 0, { 0, 0, {} }, 0 },
		{ "first, third, without the second", 49, { 1, 3, { false, true, false } }, 49 },
		{ "two skills at once are none", 3, { 0, 0, {} }, 0 },
		{ "third skill at the start", 4, { 3, 0, {} }, 4 },
		{ "unused bits are dropped", 0x98, { 0, 0, {} }, 0 },
	};
	for (const Case& c : cases)
	{
		UnitAutoSkillData unit;
		unit.LoadFromByte(c.byte);
		EXPECT_EQ(unit, c.unit) << c.name;
		EXPECT_EQ(unit.SaveToByte(), c.written) << c.name;
	}

	DeckData deck;
	EXPECT_TRUE(deck.IsEquipUnitCheck(0));
	// Four bytes for the places of the deck and two more behind them, which belong to no place.
	deck.DeckAutoSkill.SetAutoData(std::vector<uint8_t>{ 49, 49, 0, 0, 10, 50 });
	DeckData copy = deck;
	deck.ChangeUnit(0, 0);
	EXPECT_TRUE(deck.Compare(copy)) << "the same unit keeps its settings";
	// Another unit in a place must not inherit the choices of the one before it, so the first 49
	// becomes 0 while the other bytes stay. Place 9 does not exist, and the call after this one
	// changes nothing.
	deck.ChangeUnit(0, 7);
	deck.ChangeUnit(9, 7);
	EXPECT_EQ(deck.DeckAutoSkill.GetAutoData(), (std::vector<uint8_t>{ 0, 49, 0, 0, 10, 50 }));
	// A list that is too short replaces all the settings: the missing bytes become 0 and do not
	// keep their old values.
	copy.DeckAutoSkill.SetAutoData(std::vector<uint8_t>{ 1 });
	EXPECT_EQ(copy.DeckAutoSkill.GetAutoData(), (std::vector<uint8_t>{ 1, 0, 0, 0, 0, 0 }));
}

// School --------------------------------------------------------------------------------------------------------------

TEST(School, EmblemsTravelAsThirteenBytes)
{
	SamplePlayer player;
	SchoolMarkData emblem{ true, 2, 5, 1.5f, -0.25f, 0, 1 };
	PktMsgStream bytes = emblem.GetPktData();
	// One byte for the flag, then six values of two bytes each, the lower byte first. Positions
	// travel in thousandths and the scale in hundredths: 1.5 is 1500 or 0x05DC, -0.25 is -250 or
	// 0xFF06, and a scale of 1 is 100 or 0x64.
	EXPECT_EQ(bytes.stm_, (std::vector<uint8_t>{ 1, 2, 0, 5, 0, 0xDC, 5, 6, 0xFF, 0, 0, 0x64, 0 }));
	SchoolMarkData read;
	read.SetPktData(player.info, bytes);
	EXPECT_FLOAT_EQ(read.CustomPosX, 1.5f);
	EXPECT_FLOAT_EQ(read.CustomPosY, -0.25f);
	// The scale is cut, not rounded: 98.7 hundredths travel as 98.
	emblem.CustomScale = 0.987f;
	read.SetPktData(player.info, emblem.GetPktData());
	EXPECT_FLOAT_EQ(read.CustomScale, 0.98f);
	// One byte short, and nothing of the message is used. The emblem does not keep what it held
	// before either, but goes back to its default with frame 9.
	bytes.stm_.pop_back();
	read.SetPktData(player.info, bytes);
	EXPECT_EQ(read, (SchoolMarkData{ .FrameID = 9 }));
}

TEST(School, NoticesAMissedChange)
{
	struct Case
	{
		const char* name;
		int count;
		bool force;
		int held;
		bool outOfDate;
	};
	// The player holds 7. Only 8 follows it and is taken over; with 7 or 9 the count stays, and
	// the data of the school is marked as out of date. A forced answer is taken over whatever its
	// number, even the smaller 3.
	for (const Case& c : { Case{ "the next change", 8, false, 8, false }, { "a repeated one", 7, false, 7, true },
			 { "one was missed", 9, false, 7, true }, { "an answer to our own question", 3, true, 3, false } })
	{
		SamplePlayer player;
		player.info.SchoolData->RefreshMemberCount = 7;
		player.info.SchoolData->SetRefreshMermberCount(player.info, c.count, c.force);
		EXPECT_EQ(player.info.SchoolData->RefreshMemberCount, c.held) << c.name;
		EXPECT_EQ(player.info.IsRefreshSchoolData, c.outOfDate) << c.name;
	}
}

TEST(School, KeepsTheLatestChatOfEachKind)
{
	SamplePlayer player;
	SchoolData& school = *player.info.SchoolData;
	school.MemberList = { { .MemberType = eSchoolMemberType::President, .UserUID = 5, .UserName = "Bo" } };
	PktMsgChatClubPack chat;
	// The times fall as i grows, so the last one added is the oldest. A hundred messages are kept,
	// which drops the places 100 and 101.
	for (uint32_t i = 0; i < 102; i++)
		chat.com_.infos_.push_back({ .tm_ = { 20250101000000000u + 101 - i }, .uuid_ = 5, .pos_ = i });
	// Events are counted by themselves: of 21 the latest twenty stay, and place 0 goes. Their
	// numbers overlap with those of the messages, so a number tells entries apart only within its
	// kind.
	for (uint32_t i = 0; i < 21; i++)
		chat.club_.evts_.push_back(
			{ .com_ = { .tm_ = { 20240101000000000u + i }, .pos_ = i, .tp_ = 2 }, .chkUser_ = { { 5, 6 } } });
	school.SetPktSchoolChatPack(player.info, chat);
	school.SetPktSchoolChatMessage(player.info, chat.com_); // the last hundred are known, the two oldest come and go again
	// The list runs from the oldest to the newest: twenty events from the year before, then a
	// hundred messages, the oldest of them with place 99.
	ASSERT_EQ(school.SchoolChatList.size(), 120u);
	EXPECT_EQ(school.SchoolChatList[0].ChatUID, 1) << "events are older here, and lost only their own oldest";
	EXPECT_EQ(school.SchoolChatList[20].ChatUID, 99);
	EXPECT_EQ(school.SchoolChatList[20].MemberData.MemberType, eSchoolMemberType::President);
	EXPECT_EQ(school.SchoolChatList[0].HeartMemberList.size(), 1u);
	school.SetPktSchoolEventActionNoti({ 5, 1 });
	EXPECT_EQ(school.SchoolChatList[0].HeartMemberList.size(), 1u) << "nobody likes an event twice";
}

TEST(School, AddsUpTheRaid)
{
	SamplePlayer player;
	SchoolData& school = *player.info.SchoolData;
	const PktMsgSchRaidRec::Piece first{ .uuid_ = 1, .pt_ = 30 };
	const PktMsgSchRaidRec::Piece second{ .uuid_ = 2, .pt_ = 50 };
	// User 1 appears in both lists and gets 30 + 30 = 60, user 2 has 50. The sum of 110 is also
	// what the school reports.
	school.SetPktRaidInfoData(player.info, { .rec_ = { { { first, second } }, { { first } } }, .club_ = { .totalPT_ = 110 } });
	EXPECT_EQ(school.RankingList[0].RaidDmg, 60);
	EXPECT_EQ(school.RaidNowTotalDmg, 110);
	// The 70 of user 2 are more than the 60 at the top, so the ranking has to be sorted again
	// after the end of a raid.
	school.SetPktRaidEndData(player.info, { .rec_ = { { { .uuid_ = 2, .pt_ = 70 } } } });
	EXPECT_EQ(school.RankingList[0].UserUID, 2);
	// Without a single piece the present total is 0, although the school still reports 110.
	school.SetPktRaidInfoData(player.info, { .rec_ = { {} }, .club_ = { .totalPT_ = 110 } });
	EXPECT_EQ(school.RaidNowTotalDmg, 0);
}

// Missions ------------------------------------------------------------------------------------------------------------

TEST(Missions, KeepWhatIsDone)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	AchieveGroupInfo group;
	PktMsgAchieve::Group::Piece piece;
	piece.gid_ = 30;
	// The largest number of two bytes is no amount but the sign of a closed mission.
	piece.vals_[0] = 65535;
	piece.vals_[1] = 4;
	group.SetPktData(info, piece);
	ASSERT_EQ(group.AchieveGroupList.size(), 20u) << "the record has no room for the other five";
	EXPECT_EQ(group.AchieveGroupList[0].CurrentValue, AchieveGroupData::kClosed);
	EXPECT_EQ(group.AchieveGroupList[1].CurrentValue, 6);

	info.ServerData.HotTimeList = { { .GroupID = 99, .ClearValue = 8 } };
	AchieveStepData hot;
	// The server sends what is still missing, and the record keeps what is done: of 8 there are 3
	// to go, so 5 are done.
	hot.SetPktData(info, { .val_ = 3, .gid_ = 99, .step_ = 1 });
	EXPECT_EQ(hot.Value, 5);

	// The group stands at its second step. Of its rows, 11 lies behind and counts as rewarded, 12
	// is the current one, and 13 is still locked.
	info.AddAchieveStepData(20).Step = 2;
	using eStatus = AchieveClearData::eStatus;
	EXPECT_EQ(AchieveClearData(info, *info.GameTable->FindAchieve(11)).Status, eStatus::GetReward);
	EXPECT_EQ(AchieveClearData(info, *info.GameTable->FindAchieve(12)).Status, eStatus::CurrentStep);
	EXPECT_EQ(AchieveClearData(info, *info.GameTable->FindAchieve(13)).Status, eStatus::Lock);
	// Group 10 has no entry yet and answers with its first step, without being added to the list
	// by the question.
	EXPECT_EQ(info.GetAchieveStepData(10).Step, 1);
	EXPECT_EQ(info.AchieveStepList.size(), 1u) << "a question adds nothing";
}

// Shop and portals ----------------------------------------------------------------------------------------------------

TEST(Shop, PricesWhatItDraws)
{
	SamplePlayer player;
	GameTable tables;
	tables.Randoms.Add(
		{ .GroupID = 1, .ProductType = eREWARDTYPE::ARTIFACTCREATE, .ProductIndex = 8 }); // weights of 0 give the first row
	tables.Randoms.Add({ .GroupID = 1, .ProductType = eREWARDTYPE::ITEM });
	// The weights are written as text with strokes between them, the first grade or rarity in
	// front.
	tables.ArtifactsCreates.Add({ .PTID = 8, .GradeProb = "0/0/0", .RarityProb = "0/1" });
	tables.Artifactss.Add({ .ID = 5, .Parts = eArtifactType::Ring });
	tables.Artifactss.Add({ .ID = 6, .Parts = eArtifactType::Boots, .BasePrice = 100 });
	tables.ItemTbLs.Add({ .ID = 3, .BuyPrice = 8 });
	// A shared pointer without an owner: it points at the local tables and never deletes them, so
	// they must live as long as the player is asked about them.
	player.info.GameTable = std::shared_ptr<const GameTable>(std::shared_ptr<void>(), &tables);

	const StoreRow drawn{
		.ID = 40, .SaleType = eStoreSaleKind::ResetDaily, .ProductType = eREWARDTYPE::RANDOM, .ProductIndex = 1
	};
	const MarketSlotData core(player.info, drawn);
	EXPECT_EQ(core.TableID, 40);
	EXPECT_EQ(core.RewardType, 11);
	EXPECT_EQ(core.RewardIndex, 6) << "rings and pendants are not for sale";
	// One number holds two: the rarity in the lowest four bits and a 1 above them. The price
	// follows the rarity, 2500 for the first and half as much again for the other.
	const int rarity = core.RewardValue & 15;
	EXPECT_EQ(core.RewardValue >> 4, 1);
	EXPECT_EQ(core.Price, rarity == 1 ? 2500 : 3750);

	const StoreRow fixed{ .ID = 41, .ProductType = eREWARDTYPE::ITEM, .ProductIndex = 3, .ProductValue = 2 };
	// The price is the 8 of the item's row as it stands; the slot holds two of them and does not
	// double it.
	EXPECT_EQ(MarketSlotData(player.info, fixed).Price, 8);
	// No row belongs to group 77, so nothing can be drawn and the slot stays without an id.
	const StoreRow empty{ .ID = 42, .ProductType = eREWARDTYPE::RANDOM, .ProductIndex = 77 };
	EXPECT_EQ(MarketSlotData(player.info, empty).TableID, 0);
}

TEST(Portals, ShareTheChanceOfARarity)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	GameClientTable client;
	client.PortalSummons.Add({ .SummonID = 1, .SummonType = ePortalSummonType::PREMIUM });
	info.GameClientTable = std::shared_ptr<const GameClientTable>(std::shared_ptr<void>(), &client);
	const PortalSummonRow row{ .ID = 1, .RewardType = eREWARDTYPE::UNIT, .Rarity4 = 30, .Rarity5 = 6, .RateincRarity5 = 2 };

	PortalData portal(info, row);
	// While nothing is picked up, the base rate holds the whole 6 of the rarity.
	EXPECT_FLOAT_EQ(portal.SummonRateUnitDic[eRarityType::Rarity_Legend].BaseRate, 6);
	EXPECT_EQ(portal.SummonRateUnitDic[eRarityType::Rarity_Legend].PickUpRate, 0);
	EXPECT_FLOAT_EQ(portal.SummonRateUnitDic[eRarityType::Rarity_Epic].BaseRate, 30) << "the portal 12 is another one";
	EXPECT_EQ(portal.SummonRateUnitDic[eRarityType::Rarity_Common].BaseRate, 0);

	// 0 is an empty place and 4711 has no row, so both fall out. The other two are sorted by
	// rarity, which turns their order round.
	info.PortalPityList.Add({ 1, { 0, 102, 101, 4711 } });
	portal.SetPickUpData(info);
	ASSERT_EQ(portal.PickUpUnitList.size(), 2u);
	EXPECT_EQ(portal.PickUpUnitList[0]->ID, 101) << "the rarest first";
	EXPECT_FLOAT_EQ(portal.SummonRateUnitDic[eRarityType::Rarity_Legend].PickUpRate, 6) << "alone it has the whole share";
}

TEST(Portals, RememberThirtySummons)
{
	SamplePlayer player;
	// A setting that cannot be read counts as an empty list, so the first summon can still be
	// written down.
	player.settings.SetValue(eSAVETYPE::PORTAL_SUMMON_LOGS, "not a list");
	for (int i = 0; i < 32; i++)
		player.info.SavePortalSummonLog(i, { RewardData(12, eREWARDTYPE::UNIT, 1001, 1, true).SaveToString() });
	const auto logs = PortalLogSaveListData::FromJson(player.settings.GetValueToString(eSAVETYPE::PORTAL_SUMMON_LOGS));
	ASSERT_EQ(logs.LogList.size(), 30u);
	// Portals 0 to 31 were used. The two oldest made room, so the list now begins with 2.
	EXPECT_EQ(logs.LogList.front().PortalID, 2);
	const PortalLogData shown(logs.LogList.back());
	EXPECT_EQ(shown.LogTime, DateTime(2025, 3, 1, 12));
	EXPECT_EQ(shown.RewardList[0], RewardData(12, eREWARDTYPE::UNIT, 1001, 1, true));
	// Too few parts for a reward: the whole text is refused, and no field is filled from it.
	EXPECT_EQ(RewardData("1-2-3"), RewardData());
}

// Seasons -------------------------------------------------------------------------------------------------------------

TEST(Seasons, TellWhereThePlayerStands)
{
	// The moment at which the clock of SamplePlayer stands. The cases count from it, so the two
	// must agree.
	const DateTime now(2025, 3, 1, 12);
	const DateTime later = now.AddDays(1);
	struct Case
	{
		const char* name;
		DateTime season;
		DateTime player;
		int wins;
		eArenaState expected;
	};
	const Case cases[] = {
		{ "the season is being settled", now.AddSeconds(-1), later, 1, eArenaState::ARRANGE },
		{ "it ends right now", now, now, 0, eArenaState::NOW },
		{ "never took part", later, {}, 0, eArenaState::NONE },
		{ "has won without a season of his own", later, {}, 1, eArenaState::REWARD },
		{ "rewards of an old season", later, now, 1, eArenaState::REWARD },
		{ "nothing won in the old season", later, now, 0, eArenaState::NOW },
	};
	for (const Case& c : cases)
	{
		SamplePlayer player;
		// Arena and tower follow one rule, so each case is set on both; the wins of one are the
		// floor of the other.
		player.info.ServerData.ArenaSeasonEndTime = player.info.ServerData.TowerSeasonEndTime = c.season;
		player.info.ArenaInfoData->UserEndTime = player.info.TowerData->UserEndTime = c.player;
		player.info.ArenaInfoData->WinCount = player.info.TowerData->Floor = c.wins;
		EXPECT_EQ(player.info.ArenaInfoData->GetArenaState(player.info), c.expected) << c.name;
		EXPECT_EQ(player.info.TowerData->GetTowerState(player.info), c.expected) << c.name;
	}
}

TEST(Seasons, OnlyRankedOpponentsAreOfTheHighestTier)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	PktMsgRankUserUnitStatus found;
	found.infos_.resize(1);
	found.infos_[0].score_ = 2500;
	found.infos_[0].user_.base_.uuid_ = 4;
	// The place in the middle is empty. It gives no enemy but is counted, so the second enemy
	// stands at 3.
	found.infos_[0].units_.infos_ = { { .tid_ = 101 }, {}, { .tid_ = 102 } };
	ArenaMatchUserInfoData opponent;
	opponent.SetPktSearchEnemeyData(info, found);
	EXPECT_EQ(opponent.UserArenaTierID, 15);
	ASSERT_EQ(opponent.EnemyInfoList.size(), 2u);
	EXPECT_EQ(opponent.EnemyInfoList[1].Pos, 3) << "empty places count";
	// Puts the same user 4 into the ranking. The answer searched for next is unchanged, so the
	// higher tier comes from the ranking and not from the score.
	info.ArenaInfoData->SetPktRankingData(info, found);
	opponent.SetPktSearchEnemeyData(info, found);
	EXPECT_EQ(opponent.UserArenaTierID, 16);
}

TEST(Seasons, TacticsRanksNeedTheirDamage)
{
	SamplePlayer player;
	// A rank begins exactly at its damage: 99 is not enough for the first, and 100 is.
	for (const auto& [damage, rank] : { std::pair(99, 0), { 100, 1 }, { 5000, 2 } })
		EXPECT_EQ(TacticsAnalysisData::GetRank(player.info, damage), rank) << damage;
	const StageInfoData stage(player.info, 12, 2);
	EXPECT_EQ(stage.BossID, 77);
	EXPECT_EQ(stage.BossHP, 10000);
	EXPECT_EQ(StageInfoData(player.info, 12).BossHP, 0) << "no rank, no boss";
	EXPECT_EQ(StageInfoData(player.info, 11, 2).LimitCheckDic, (StageLimits{ { 3, 1 } }));
	// A stage that no table knows leaves an object without a row, so whoever uses it has to look
	// at stageTable first.
	EXPECT_EQ(StageInfoData(player.info, 4711).stageTable, nullptr);
}

// Automatic battles ---------------------------------------------------------------------------------------------------

TEST(AutoBattle, WaitingUnitsStepIn)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	info.BattleOrder.SelectStageTableId = 11;
	info.UserData.MaxUnitSlot = info.UserData.MaxArtifactSlot = 10;
	info.UserData.Ticket[1] = 5;
	// Units 1 and 2 share a row, which makes them doubles that cannot stand in one deck.
	for (const auto& [uid, row] : { std::pair(1, 101), { 2, 101 }, { 3, 102 }, { 4, 103 } })
		player.AddUnit(uid, row);
	DeckData& deck = info.DeckDataList.Add();
	deck.DeckID = 1;
	deck.UnitUIDList = { 1, 0, 0, 4 };

	AutoBattleData series;
	series.AutoBattleCount = 2;
	series.WaitUnitDataList[3] = info.GetUnitData(2); // a double of the first
	series.WaitUnitDataList[5] = info.GetUnitData(3);
	// Unit 2 comes first among those waiting but has to go on waiting, because its double is
	// fighting. Unit 3 takes the second place instead.
	series.StartBattle(info, 3, deck);
	EXPECT_EQ(deck.UnitUIDList, (std::array<int64_t, 4>{ 1, 3, 0, 0 }));
	EXPECT_EQ(series.CheckCanStart(info), eCanStartBattle::Success);

	// The first unit grows up, and its double may take the place.
	info.UnitList.Look(1)->Level = 10;
	// Gold goes into a sum of its own, so of these two rewards only the item is listed.
	info.RewardList = { RewardData(eREWARDTYPE::GOODS, 0, 500), RewardData(eREWARDTYPE::ITEM, 301, 1) };
	info.BattleResultData.bStageClear = true;
	info.BattleResultData.StageID = 11;
	info.BattleResultData.UnitExpDataList = { { .UID = 1, .BeforeLv = 9, .BeforeExp = 50, .AfterLv = 10, .AfterExp = 10 } };
	EXPECT_TRUE(series.AddResult(info, info.BattleResultData));
	EXPECT_EQ(series.TotalGold, 500);
	EXPECT_EQ(series.ClearRewardData.size(), 1u);
	EXPECT_EQ(series.TotalSpendTicket, 5);
	EXPECT_EQ(series.MaxLVUnitList, std::vector{ info.GetUnitData(1) });
	// At level 10 unit 1 has nothing more to learn and leaves. That frees the way for its double,
	// while unit 3 keeps its place.
	series.RestartBattle(info, 3, deck);
	EXPECT_EQ(deck.UnitUIDList, (std::array<int64_t, 4>{ 2, 3, 0, 0 }));

	// One run costs 5 energy, as the sum above shows, so 4 are not enough for another.
	info.UserData.Ticket[1] = 4;
	EXPECT_EQ(series.CheckCanStart(info), eCanStartBattle::Fail_NeedTicket);
	info.BattleOrder.SelectMultipleIndex = 3;
	EXPECT_TRUE(series.AddResult(info, info.BattleResultData));
	// Both runs are done, and that is the answer although the energy is short as well: the count
	// is looked at before the energy. A third result is refused.
	EXPECT_EQ(series.CheckCanStart(info), eCanStartBattle::Fail_FinishCount);
	EXPECT_FALSE(series.AddResult(info, info.BattleResultData));
}

TEST(AutoBattle, WhoeverCannotGrowMakesRoomFromTheStart)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	for (const auto& [uid, row] : { std::pair(1, 101), { 2, 102 }, { 3, 103 }, { 4, 102 } })
		player.AddUnit(uid, row);
	// Only unit 3 can still grow. Unit 4 waits in front of it but is passed over, and unit 3 takes
	// the place of unit 1.
	info.UnitList.Look(1)->Level = info.UnitList.Look(2)->Level = info.UnitList.Look(4)->Level = 10;
	DeckData deck;
	deck.UnitUIDList = { 1, 2, 0, 0 };
	AutoBattleData series;
	series.WaitUnitDataList = { info.GetUnitData(4), info.GetUnitData(3) };
	series.StartBattle(info, 2, deck);
	EXPECT_EQ(deck.UnitUIDList, (std::array<int64_t, 4>{ 3, 2, 0, 0 })) << "nobody else can learn, so the second stays";
}

// Replays -------------------------------------------------------------------------------------------------------------

TEST(Replays, GoThereAndBack)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	ReplayData replay;
	replay.StageTableID = 11;
	// The second place is empty and has to survive the journey like the first.
	replay.AllyUnitInfo = { ArenaUnitInfoData(info, player.AddUnit(5, 101, 10), 1), {} };
	replay.EnemyUnitInfo.UserNickName = "Bo";
	replay.EnemyUnitInfo.UserSchoolName = "secret";
	replay.EnemyUnitInfo.EnemyInfoList = replay.AllyUnitInfo;
	// The team's power, the name of the school and the use of a relation skill are not written.
	// They are set here so that their defaults after reading prove it.
	replay.ArenaTeamPower = 9;
	replay.IsWinFlag = true;
	BattleActionData step;
	step.ActionList.emplace_back(3);
	step.ActionList[0].IsUseRelationSkill = true;
	step.ActionList[0].QuestUnitActionList.emplace_back(
		0, 1, 5, 6, eBOCheckTimingType::eBOTiming_Action, eBattleActionType::Damage, 90, 40, 50.25f, 8);
	replay.listBattleActionData.push_back(std::make_shared<BattleActionData>(step));

	const auto read = ReplayData::FromBytes(info, replay.ToBytes());
	ASSERT_TRUE(read);
	EXPECT_EQ(read->StageTableID, 11);
	EXPECT_EQ(read->AllyUnitInfo[0].BattlePower, replay.AllyUnitInfo[0].BattlePower);
	EXPECT_EQ(read->EnemyUnitInfo.EnemyInfoList[0].BattleStats, replay.AllyUnitInfo[0].BattleStats);
	EXPECT_EQ(read->EnemyUnitInfo.UserSchoolName, "");
	EXPECT_EQ(read->ArenaTeamPower, 0);
	EXPECT_EQ(read->listBattleActionData[0]->ActionList[0].QuestUnitActionList, step.ActionList[0].QuestUnitActionList);
	EXPECT_FALSE(read->listBattleActionData[0]->ActionList[0].IsUseRelationSkill);
	// The fields are written in a fixed order under fixed names.
	EXPECT_TRUE(replay.ToJson().starts_with(R"({"StageTableID":11,"AllyUnitInfo":[{"UnitTableID":101,)"));

	for (const char* damaged :
		{ "", "[]", "{\"StageTableID\":1e300}", "{\"AllyUnitInfo\":7}", "{\"AllyUnitInfo\":[{\"BattleStats\":[\"x\"]}]}" })
	{
		// Packed properly, so that the damage gets past the unpacking and reaches the reader of
		// the JSON. It may refuse the text or give a replay without units, but must not take over
		// half a unit.
		const std::string packed = Gzip(damaged);
		const auto none = ReplayData::FromBytes(info, { reinterpret_cast<const uint8_t*>(packed.data()), packed.size() });
		EXPECT_TRUE(!none || none->AllyUnitInfo.empty()) << damaged;
	}
	// A few bytes, packed, that would take gigabytes once read or shown.
	const auto list = [](std::string_view item, int count) {
		std::string all(item);
		// Starts at 1 because the first item is in the text already.
		for (int i = 1; i < count; i++)
			all.append(",").append(item);
		return all;
	};
	// Limits have to hold while reading, before memory is taken: five units where a deck has four
	// places, lists with a million entries, and brackets nested so deeply that a reader which
	// calls itself for each would run out of stack.
	for (const std::string& huge :
		std::initializer_list<std::string>{ R"({"AllyUnitInfo":[)" + list(R"({"UnitTableID":101})", 5) + "]}",
			R"({"AllyUnitInfo":[0,0]})", R"({"EnemyUnitInfo":{"EnemyInfoList":[)" + list(R"({"UnitTableID":101})", 5) + "]}}",
			R"({"listBattleActionData":[)" + list("0", 1'000'000) + "]}",
			R"({"listBattleActionData":[)" + list("{}", 1'000'000) + "]}",
			R"({"AllyUnitInfo":[{"AddBOIDs":[)" + list("7", 1'000'000) + "]}]}", std::string(100'000, '[') })
		EXPECT_FALSE(ReplayData::FromJson(info, huge)) << huge.substr(0, 60);
	// These bytes are not packed data at all, so it ends before any JSON is read.
	EXPECT_FALSE(ReplayData::FromBytes(info, std::vector<uint8_t>{ 1, 2, 3 }));
}

// Tables --------------------------------------------------------------------------------------------------------------

TEST(State, LoadsItsTables)
{
	struct Folder : ContentFiles
	{
		// Nodes of a map do not move when others are added, so rows of a table loaded earlier stay
		// where they are. The open comparison lets a name be looked up without making a string of
		// it.
		std::map<std::string, std::vector<std::byte>, std::less<>> files;
		std::span<const std::byte> Open(std::string_view name) override
		{
			// A file that does not exist is an empty span, and that is how a load finds out what
			// is missing.
			const auto found = files.find(name);
			return found == files.end() ? std::span<const std::byte>() : found->second;
		}
		void Add(const std::string& name, std::string_view text)
		{
			const auto bytes = std::as_bytes(std::span(text));
			files[name].assign(bytes.begin(), bytes.end());
		}
	};
	static Folder folder; // rows are used where they lie, for the rest of the run
	const SamplePlayer sample;
	CommandCheckListTable words;
	words.Keywords.Add({ "darn" });
	folder.Add("gameconfig.asset", R"({ "StatusRateByLevel": [4] })");
	folder.Add("battleConfig.asset", R"({ "SchoolRaidBossHP": 5 })");
	folder.files["table/game.asset"] = PackTable(*sample.info.GameTable);
	// Files that must be there but may be empty; an object without fields is enough. The one for
	// the tower is replaced just below.
	for (const char* name :
		{ "tacticsanalysisunitinfo", "equipmentunitinfo", "lobbyunitinfo", "weaponunitinfo", "bookunitinfo", "bookdetailunitinfo",
			"towerunitinfo", "gachaunitinfo", "weaponprefabinfo", "unitskillcolorinfo", "lobbyunittouchInfo" })
		folder.Add(name + std::string(".asset"), "{}");
	folder.Add("towerunitinfo.asset", R"({ "kBossList": [{ "AniEvent": "bell", "Scale": 0.5 }] })");

	SamplePlayer player;
	GameInfo& info = player.info;
	EXPECT_FALSE(info.LoadTable(folder));
	EXPECT_EQ(info.BattleConfig.SchoolRaidBossHP, 5) << "what is there is in use";
	folder.files["table/gameclient.asset"] = PackTable(*sample.info.GameClientTable);
	// Each load is one file further than the last, so a failure can only come from what has not
	// been added yet.
	EXPECT_FALSE(info.LoadTable(folder));
	folder.files["table/commandchecklist.asset"] = PackTable(words);
	EXPECT_FALSE(info.LoadTable(folder)) << "how the tower's bosses answer a touch is missing";
	// The words were found this time, but the list is not filled before everything is there.
	EXPECT_TRUE(info.CommandCheckList.empty());
	ASSERT_TRUE(info.TowerUnitInfo.FindBoss("bell"));
	EXPECT_EQ(info.TowerUnitInfo.FindBoss("bell")->Scale, 0.5f);
	folder.Add("towertouchinfo.asset", "{}");
	EXPECT_TRUE(info.LoadTable(folder));
	EXPECT_EQ(info.CommandCheckList, std::vector<std::string>{ "darn" });
	// The highest level rate is 4, so the least share is 1/4.
	EXPECT_EQ(info.StatusRateMin, std::vector{ 0.25f });
	EXPECT_EQ(info.GameTable->FindUnit(101)->HP, 1000);
}

// The rest ------------------------------------------------------------------------------------------------------------

TEST(State, GradesFollowEachOther)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	info.GameConfig.StatusRateByLevel = { 2, 4 };
	info.GameConfig.StatusRateByGrade = 0.5f;
	info.BuildStatusRates();
	// The ends are shares of the last level rate: 2/4 and 4/4. The second grade begins at half of
	// where the first one ended, 0.5 * 0.5 = 0.25, and climbs from there to 1 in 19 equal steps.
	EXPECT_EQ(info.StatusRateMax, (std::vector{ 0.5f, 1.0f }));
	EXPECT_EQ(info.StatusRateMin, (std::vector{ 0.25f, 0.25f }));
	EXPECT_EQ(info.StatusRateGap[1], 0.75f / 19);

	// Starting at 0 also forbids 0 as the first angle; after that no angle may follow itself.
	float last = 0;
	for (int i = 0; i < 50; i++)
	{
		const float angle = info.GetTransitionRot();
		EXPECT_NE(angle, last);
		last = angle;
	}
}

TEST(State, PagesOfTheBookComeOutInTime)
{
	SamplePlayer player;
	player.info.RefreshBookReleaseTimeNum();
	EXPECT_EQ(player.info.BookReleaseNum, 1);
	// The number is counted anew from the clock, so it goes up in the far future and comes down
	// again when the clock is set back.
	player.clock.SetUtc(DateTime(2099, 1, 1));
	player.info.RefreshBookReleaseTimeNum();
	EXPECT_EQ(player.info.BookReleaseNum, 2);
	player.clock.SetUtc(DateTime(2020, 1, 1));
	player.info.RefreshBookReleaseTimeNum();
	EXPECT_EQ(player.info.BookReleaseNum, 1);
}

TEST(State, TheLobbyOpensWhereTheBattleBegan)
{
	SamplePlayer player;
	GameInfo& info = player.info;
	// Both flags are needed for the next stage to have just opened; without them there would be no
	// reason to show it.
	info.BattleResultData.bStageClear = info.BattleResultData.IsFirstClear = true;
	info.SetLobbyOpenUI(eBattleType::QUEST_CAMPAIGN, info.GameTable->FindStage(11));
	EXPECT_EQ(info.LobbyOpenUI, eMoveToUI::CampaignStageList);
	EXPECT_EQ(info.LobbyOpenStageTableID, 12) << "the stage that has just opened";
	info.SetLobbyOpenUI(eBattleType::QUEST_TACTICS_ANALYSIS, info.GameTable->FindStage(12));
	EXPECT_EQ(info.LobbyOpenStageTableID, 12) << "nothing follows";
	info.SetLobbyOpenUI(eBattleType::QUEST_ARENA_BATTLE, info.GameTable->FindStage(11));
	EXPECT_EQ(info.LobbyOpenStageTableID, 12);
}

TEST(State, WebPagesSpeakThePlayersLanguage)
{
	SamplePlayer player;
	GameConfig& config = player.info.GameConfig;
	// The order is that of the languages, and Spanish has the last entry.
	config.WebLanguageAddrList = { "ko", "ja", "en", "cn", "tw", "es" };
	config.WebTerms = { "http://test/", "http://terms/" };
	config.WebCoupon = { "http://coupon/" };
	config.WebNotice = {};
	player.texts.SetLanguage(eLANGUAGE::ESP);
	player.info.UserData.UUID = 7;
	// The terms come in English even for a Spanish player, and from the second address. The coupon
	// page takes his language and his id, and a page without an address gives an empty text.
	EXPECT_EQ(player.info.GetWebURL(eWebURLType::Terms), "http://terms/en.html");
	EXPECT_EQ(player.info.GetWebURL(eWebURLType::Coupon), "http://coupon/es&uuid=7");
	EXPECT_EQ(player.info.GetWebURL(eWebURLType::Notice), "");
}

TEST(State, TheLobbyKeepsItsLook)
{
	SamplePlayer player;
	LobbyThemaData lobby;
	lobby.LoadThema(player.info);
	EXPECT_EQ(lobby.ThemaID, 1);
	lobby.ChangeThema(player.info, 2);
	lobby.PosList[1] = { 101, 90.5f, eAnimation::Run };
	lobby.SaveThema(player.info);
	// Four places with strokes between them, each with its unit, its angle to two decimals and the
	// number of its animation. An untouched place is written too, with its defaults.
	EXPECT_EQ(player.settings.GetValueToString(eSAVETYPE::LOBBY_THEMA_POS), "0,180.00,72/101,90.50,34/0,180.00,72/0,180.00,72");
	LobbyThemaData later;
	later.LoadThema(player.info);
	EXPECT_EQ(later.PosList, lobby.PosList);
	// One part is no number, the other is too short, and there are two places instead of four. All
	// the places go back to their defaults together.
	player.settings.SetValue(eSAVETYPE::LOBBY_THEMA_POS, "x,1,2/3,4");
	later.LoadThema(player.info);
	EXPECT_EQ(later.PosList, LobbyThemaData().PosList);
	player.settings.SetValue(eSAVETYPE::LOBBY_THEMA_ID, 77);
	later.LoadThema(player.info);
	EXPECT_EQ(later.ThemaID, 1) << "a theme that is gone";
}
