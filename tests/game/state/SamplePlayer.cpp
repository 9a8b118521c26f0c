/*
 * Fills a small set of game tables by hand and points a test player at them. SampleTables adds its
 * rows in five steps, and the constructor of SamplePlayer builds it once, on first use, then hands
 * the same two tables to each player. After that AddUnit puts units into the player's list from
 * those rows. Rows refer to one another by ID across the steps, so an ID changed in one place has
 * to be changed wherever it is named.
 */
#include "SamplePlayer.h"

#include <memory>

struct SampleTables
{
	// Both tables exist before the constructor body runs, so the Add methods can fill them
	// straight away.
	std::shared_ptr<GameTable> rules = std::make_shared<GameTable>();
	std::shared_ptr<GameClientTable> client = std::make_shared<GameClientTable>();

	SampleTables()
	{
		AddUnits();
		AddCores();
		AddBook();
		AddMissions();
		AddStagesAndShop();
	}

private:
	void AddUnits()
	{
		// Ada is the full row from which the others are copied. Her EvolStatID names the
		// UnitEvolStats rows below, and SkillID1 is the 1001 that the weapon row names as its
		// SkillSlot.
		UnitRow ada{ .ID = 101,
			.PortalSummonFlag = "1/2",
			.Disposition = eUnitDispositionType::Mon,
			.Rarity = eRarityType::Rarity_Legend,
			.AttributeType = eUnitAttributeType::Destruction,
			.ClassType = eClassType::Class_ATK,
			.EvolStatID = 1,
			.HP = 1000,
			.ATK = 200,
			.DEF = 100,
			.SPD = 110,
			.CRATE = 150,
			.CDMG = 500,
			.CRES = 20,
			.ACC = 30,
			.EVD = 40,
			.SkillAuraID = 0,
			.SkillID1 = 1001,
			.SkillID2 = 1002,
			.SkillID3 = 1003 };
		// A copy keeps the numbers of Ada, such as HP 1000 and ATK 200, so a change to those
		// reaches Bea and Cleo as well.
		UnitRow bea = ada;
		bea.ID = 102;
		bea.PortalSummonFlag = "1";
		bea.Disposition = eUnitDispositionType::Tue;
		bea.AttributeType = eUnitAttributeType::Technique;
		bea.ClassType = eClassType::Class_DEF;
		bea.Rarity = eRarityType::Rarity_Epic;
		bea.SkillID1 = bea.SkillID2 = bea.SkillID3 = 1002;
		// Copied after Bea is finished, so Cleo has Tue, Technique, Class_DEF and the three 1002
		// skills too, and differs in ID and summon flag alone.
		UnitRow cleo = bea;
		cleo.ID = 103;
		cleo.PortalSummonFlag = "12";
		for (const UnitRow& row : { ada, bea, cleo })
			rules->Units.Add(row);

		rules->UnitSkills.Add({ .ID = 1001, .SkillLevel = "[d:0.1]/[d:0.2]/[t:1]", .DmgBase = "ATK", .BOList = "5/6" });
		rules->UnitSkills.Add({ .ID = 1002 });
		rules->UnitSkills.Add({ .ID = 1003, .NeedEvolLv = 2 });
		rules->UnitSkills.Add({ .ID = 1009, .SkillLevel = "[p:1]" });
		// Ada's own bow replaces her first skill and adds 7 points of attack once it is in the book.
		rules->UnitWeapons.Add({ .ID = 501,
			.UnitID = 101,
			.OptType = eArtifactsOptType::ATK,
			.OptValue = 7,
			.PortalSummonFlag = "1",
			.BookIdx = 1,
			.ProductType = eGOODSTYPE::MILEAGE,
			.ProductValue = 40,
			.Rarity = eRarityType::Rarity_Legend,
			.SkillSlot = 1001,
			.SkillID = 1009 });
		// ID is no unique key in this table: both rows have ID 1 and are told apart by Level.
		rules->UnitEvolStats.Add({ .ID = 1, .Level = 1, .HP = 20, .EVD = 1 });
		rules->UnitEvolStats.Add({ .ID = 1, .Level = 2, .HP = 30 });
		// Both attribute rows are for Destruction, the element of Ada. Technique, which Bea and
		// Cleo have, gets no row.
		rules->UnitAttributeStats.Add({ .AttributeType = eUnitAttributeType::Destruction,
			.GreatHallOptSlot = eAttributeOptSlot::HP,
			.OptLevel = 6,
			.OptValue = 100 });
		rules->UnitAttributeStats.Add({ .AttributeType = eUnitAttributeType::Destruction,
			.GreatHallOptSlot = eAttributeOptSlot::CRI_RATE,
			.OptLevel = 1,
			.OptValue = 9 });
		// OptType and OptValue are lists of the same length, so an entry added to one needs a
		// partner in the other.
		rules->UnitDispositionStats.Add({ .Disposition = eUnitDispositionType::Mon,
			.DispositionSlot = eDispositionOptSlot::Overpower,
			.SlotLevel = 1,
			.OptType = "1/4",
			.OptValue = "11/5" });
		rules->UnitDispositionStats.Add({ .Disposition = eUnitDispositionType::Mon,
			.DispositionSlot = eDispositionOptSlot::Overpower,
			.SlotLevel = 10,
			.OptType = "1",
			.OptValue = "1000" });
		rules->UnitMaxLvRewards.Add({ .Idx = 1, .TargetUnitID = 101, .Order = 1, .ClassType = eClassType::Class_ATK });
		// The class here is Class_ATK although Bea herself is Class_DEF, so the class of a reward
		// can't be read off its target unit.
		rules->UnitMaxLvRewards.Add({ .Idx = 2, .TargetUnitID = 102, .Order = 1, .ClassType = eClassType::Class_ATK });
		rules->UnitClassStats.Add({ .ClassType = eClassType::Class_ATK, .Progress = 5, .OptType = "3", .OptValue = "6" });
	}

	void AddCores()
	{
		// IDs follow the part number: part 3 is core 203. All eight belong to set 1 and draw on
		// option groups 1 and 2, filled below.
		for (int part = 1; part <= 8; part++)
			rules->Artifactss.Add({ .ID = 200 + part,
				.Parts = static_cast<eArtifactType>(part),
				.SetID = 1,
				.BasePrice = 10,
				.MainOptID = 1,
				.SubOptID = 2 });
		// Part 9 lies beyond the loop above, and set 99 has no row in ArtifactsSets.
		rules->Artifactss.Add({ .ID = 299, .Parts = static_cast<eArtifactType>(9), .SetID = 99 }); // a part that nobody has
		// Group 2 is what SubOptID names: five types with the same range of 10 to 12. Group 1, for
		// MainOptID, holds a single HP row, so the main option leaves no choice of type.
		for (int type = 1; type <= 5; type++)
			rules->ArtifactsRndOpts.Add(
				{ .Group = 2, .OptType = static_cast<eArtifactsOptType>(type), .Grade = 1, .Min = 10, .Max = 12 });
		rules->ArtifactsRndOpts.Add({ .Group = 1, .OptType = eArtifactsOptType::HP, .Grade = 1, .Min = 50, .Max = 90 });
		rules->ArtifactsSets.Add({ .ID = 1, .SetReqCnt = 2, .SetOptType = "10", .SetOptValue = "150", .SetBOList = "71/0/72" });
	}

	void AddBook()
	{
		// Idx counts from 0 within a group, so a unit and a weapon can both have index 0. Order 1
		// ties the entry to the first release time below.
		const auto add = [this](eREWARDTYPE group, int index, int id) {
			rules->Books.Add({ .GroupID = group, .Idx = index, .TableID = id, .Order = 1 });
		};
		add(eREWARDTYPE::UNIT, 0, 101);
		add(eREWARDTYPE::UNIT, 1, 102);
		add(eREWARDTYPE::UNITWEAPON, 0, 501);
		rules->Books.Add({ .GroupID = eREWARDTYPE::UNIT, .Idx = 2, .TableID = 103, .Order = 2 }); // not out yet
		rules->UserMarks.Add({ .ID = 1, .GroupID = eREWARDTYPE::UNIT });
		rules->UserMarks.Add({ .ID = 2, .GroupID = eREWARDTYPE::USERMARK });
		// BookIdx 1 and TableID 102 match the book entry of Bea, so the three have to change
		// together.
		rules->UserMarks.Add({ .ID = 3, .GroupID = eREWARDTYPE::UNIT, .BookIdx = 1, .TableID = 102 });
		rules->UnitRelations.Add({ .ID = 1, .UnitList = "101/102", .Order = 1, .OptType = "5", .OptValue = "4" });
		// Times are written as year, month, day and hour. The player's clock starts at 2025-03-01
		// 12:00, between the two releases, so order 1 is out and order 2, which holds Cleo, is
		// not. Moving that starting time can change which entries count as released.
		client->ReleaseTimes.Add({ .Order = 1, .ReleaseTime = "2024010100" });
		client->ReleaseTimes.Add({ .Order = 2, .ReleaseTime = "2099010100" });
	}

	void AddMissions()
	{
		// Rows of group 10 are not in slot order: ID 1 has slot 2 and ID 2 has slot 1. Sorting by
		// ID and by AchieveSlot therefore gives different results.
		rules->Achieves.Add(
			{ .ID = 1, .GroupID = 10, .MainType = eAchieveType::Quest, .SubType = 1, .AchieveSlot = 2, .ClearValue = 5 });
		rules->Achieves.Add({ .ID = 2, .GroupID = 10, .AchieveSlot = 1, .ClearValue = 3 });
		rules->Achieves.Add({ .ID = 3, .GroupID = 10, .AchieveSlot = 3, .ClearValue = 3, .LevelLimit = 99 });
		// A chain with one type and a rising target: step 2 is ID 12 in slot 2 with a target of
		// 20.
		for (int step = 1; step <= 3; step++)
			rules->Achieves.Add({ .ID = 10 + step,
				.GroupID = 20,
				.MainType = eAchieveType::Mission,
				.SubType = 1,
				.AchieveSlot = step,
				.ClearValue = step * 10 });
		// Three stars in the first chapter of the campaign
		rules->CheckActions.Add({ .ID = 1, .CAType = "Ach_ChkStarCampByChapter", .CAIndex = 1 });
		rules->Achieves.Add({ .ID = 41,
			.GroupID = 40,
			.MainType = eAchieveType::Campaign_Progress,
			.SubType = 1,
			.AchieveSlot = 1,
			.CkActionID = 1,
			.ClearValue = 3 });
		// IDs run from 100 to 124 and slots from 0 to 24, whereas the slots of the other groups
		// start at 1.
		for (int i = 0; i < 25; i++)
			rules->Achieves.Add({ .ID = 100 + i, .GroupID = 30, .AchieveSlot = i, .ClearValue = 10 });
		// BaseRewardID leads to the two Randoms rows of group 7.
		rules->Passs.Add({ .PassID = 1, .BaseRewardID = 7 });
		rules->Randoms.Add({ .GroupID = 7, .Value = 300 });
		rules->Randoms.Add({ .GroupID = 7, .Value = 900 });
	}

	void AddStagesAndShop()
	{
		rules->Stages.Add({ .ID = 11,
			.Type = eBattleType::QUEST_CAMPAIGN,
			.Chapter = 1,
			.Section = 1,
			.NextStage = 12,
			.DeckID = 1,
			.LimitType = "3/3",
			.LimitValue = "1/2",
			.CostTicket = eTICKETTYPE::AP,
			.CostValue = 5 });
		rules->Stages.Add({ .ID = 12, .Type = eBattleType::QUEST_TACTICS_ANALYSIS, .DeckID = 1 });
		rules->StageMonsters.Add({ .StageID = 12, .MonsterID = 77 });
		// Rank 1 has score 100 and boss HP 5000, rank 2 has 200 and 10000.
		for (int rank = 1; rank <= 2; rank++)
			rules->TacticsRewards.Add({ .RwdRank = rank, .RankScore = rank * 100, .BossHP = rank * 5000 });
		// Tier IDs jump from 1 to 15, so a TierID can't serve as a position in the table.
		rules->ArenaPvPs.Add({ .TierID = 1, .ReqScore = 0, .Stat = 0 });
		rules->ArenaPvPs.Add({ .TierID = 15, .ReqScore = 1000, .Stat = 50 });
		rules->ArenaPvPs.Add({ .TierID = 16, .ReqScore = 2000, .Stat = 60 });
		rules->SelectCosts.Add({ .Group = 101, .Index = 3 });
		rules->SelectCosts.Add({ .Group = 101, .Index = 4 });
		rules->SelectCosts.Add({ .Group = 102, .Index = 2 });
		rules->Goodss.Add({ .ProductType = eREWARDTYPE::GOODS, .ProductIndex = 0, .Init = 1000 });
		rules->Goodss.Add({ .ProductType = eREWARDTYPE::TICKET, .ProductIndex = 1, .Init = 30 });
		rules->ItemTbLs.Add({ .ID = 301, .BuyPrice = 8 });
		rules->ItemTbLs.Add({ .ID = 302, .Type = eITEMTYPE::TicketCharge });
		client->Goodss.Add({ .ProductType = eREWARDTYPE::ITEM, .ProductIndex = 301 });
		client->ContentOpenConds.Add({ .Prefab = "ArenaPopup", .UserRank = 5 });
		client->ContentOpenConds.Add({ .Prefab = "TowerPopup", .UserRank = 30 });
		client->ContentOpenConds.Add({ .Prefab = "SchoolPopup", .UserRank = 1, .OpenCkDate = "2025030113" }); // in an hour
		client->LobbyThemes.Add({ .ID = 1 });
		client->LobbyThemes.Add({ .ID = 2 });
		client->SchoolEmblems.Add({ .GroupID = 1, .TableID = 9 });
	}
};

SamplePlayer::SamplePlayer()
{
	// The const covers the two pointers, not the tables behind them, so a row changed through one
	// player would show up in the others.
	static const SampleTables tables;
	info.GameTable = tables.rules;
	info.GameClientTable = tables.client;
	info.GameConfig.StatusRateByLevel = { 2 };
	// Takes no arguments, so whatever it works from has to be in info already; keep it after the
	// assignments.
	info.BuildStatusRates();
}

SamplePlayer::~SamplePlayer() = default;

// The unit is built against info, so tableId should be one of 101 to 103. The caller picks the
// uid, which is not checked here for duplicates, and can adjust the unit further through the
// returned reference.
UnitData& SamplePlayer::AddUnit(int64_t uid, int tableId, int level)
{
	UnitData unit(info, tableId);
	unit.UnitUID = uid;
	unit.Level = level;
	unit.Grade = 1;
	return info.UnitList.Add(std::move(unit));
}
