/// The largest account that the game allows, in tables of the size that the game has.
#pragma once

#include "game/protocol/AccountRecords.h"
#include "game/protocol/ShopRecords.h"
#include "game/protocol/UnitRecords.h"
#include "game/state/BookData.h"
#include "game/state/GameInfo.h"
#include "game/tables/PackedTable.h"

#include <memory>

// Builds made-up game tables and an account that fits them, so that benchmarks get a heavy load
// without the real content. The two functions are tied together by numbers alone: units, pieces,
// achievement groups and attributes in the account carry ids that the tables also hold, so a
// changed formula or count on one side needs the same change on the other. A GameInfo gets the
// tables first and is filled from the account afterwards.
constexpr int kUnits = 1000;
constexpr int kUnitRows = 150;

inline std::shared_ptr<GameTable> BigTables()
{
	auto tables = std::make_shared<GameTable>();
	for (int i = 1; i <= kUnitRows; i++)
	{
		// The divisors 7, 5, 4 and 3 share no factor, so no two of the 150 rows agree in
		// disposition, rarity, attribute and class together. The + 1 keeps zero out: unit 7 gets
		// 1, 3, 4 and 2.
		tables->Units.Add({ .ID = i,
			.Disposition = static_cast<eUnitDispositionType>(i % 7 + 1),
			.Rarity = static_cast<eRarityType>(i % 5 + 1),
			.AttributeType = static_cast<eUnitAttributeType>(i % 4 + 1),
			.ClassType = static_cast<eClassType>(i % 3 + 1),
			.EvolStatID = i,
			.HP = 5000,
			.ATK = 900,
			.DEF = 700,
			.SPD = 100,
			.CRATE = 150,
			.CDMG = 500,
			.CRES = 100,
			.ACC = 50,
			.EVD = 30,
			.SkillID1 = i * 10 + 1,
			.SkillID2 = i * 10 + 2,
			.SkillID3 = i * 10 + 3,
			.SkillID4 = i * 10 + 4 });
		// These ids must equal SkillID1 to SkillID4 above: unit 12 owns 121 to 124.
		for (int skill = 1; skill <= 4; skill++)
			tables->UnitSkills.Add({ .ID = i * 10 + skill, .SkillLevel = "[d:0.1]/[d:0.1]/[p:0.05]/[d:0.1]/[t:1]" });
		for (int level = 1; level <= 5; level++)
			tables->UnitEvolStats.Add({ .ID = i, .Level = level, .HP = 100, .ATK = 20, .DEF = 10 });
		tables->UnitWeapons.Add(
			{ .ID = i, .UnitID = i, .OptType = static_cast<eArtifactsOptType>(i % 13 + 1), .OptValue = 20, .BookIdx = 1 });
		tables->UnitMaxLvRewards.Add(
			{ .Idx = i, .TargetUnitID = i, .Order = 1, .ClassType = static_cast<eClassType>(i % 3 + 1) });
		tables->Books.Add({ .GroupID = eREWARDTYPE::UNIT, .Idx = i, .TableID = i, .Order = 1 });
		tables->Books.Add({ .GroupID = eREWARDTYPE::UNITWEAPON, .Idx = i, .TableID = i, .Order = 1 });
		// Integer division keeps the partners among the existing units: row 10 lists "10/6/4".
		tables->UnitRelations.Add({ .ID = i,
			.UnitList = std::to_string(i) + "/" + std::to_string(i / 2 + 1) + "/" + std::to_string(i / 3 + 1),
			.Order = 1,
			.OptType = "10/11",
			.OptValue = "10/10" });
	}
	for (int i = 1; i <= 500; i++)
	{
		tables->Stages.Add({ .ID = i, .Type = eBattleType::QUEST_CAMPAIGN });
		tables->ItemTbLs.Add({ .ID = i });
		// Achievement 37 lands in group 3, slot 7, and 500 in group 50, slot 0. The account has
		// records for groups 1 to 50, but none for group 0.
		tables->Achieves.Add({ .ID = i, .GroupID = i / 10, .AchieveSlot = i % 10, .ClearValue = 10 });
	}
	for (int set = 1; set <= 22; set++)
	{
		tables->ArtifactsSets.Add({ .ID = set, .SetReqCnt = set % 2 ? 2 : 4, .SetOptType = "10/5", .SetOptValue = "150/20" });
		for (int part = 1; part <= 8; part++)
			tables->Artifactss.Add({ .ID = set * 10 + part, .Parts = static_cast<eArtifactType>(part), .SetID = set });
	}
	for (int attribute = 1; attribute <= 4; attribute++)
		for (int slot = 0; slot < 8; slot++)
			for (int level = 1; level <= 15; level++)
				tables->UnitAttributeStats.Add({ .AttributeType = static_cast<eUnitAttributeType>(attribute),
					.GreatHallOptSlot = static_cast<eAttributeOptSlot>(slot),
					.OptLevel = level,
					.OptValue = level * 5 });
	tables->ArenaPvPs.Add({ .TierID = 1, .Stat = 50 });
	tables->UserMarks.Add({ .ID = 1, .GroupID = eREWARDTYPE::UNIT });
	tables->UserMarks.Add({ .ID = 2, .GroupID = eREWARDTYPE::USERMARK });
	// Packed as the game has them, with an index of the keys: rows that were added by hand are searched one by one.
	static const std::vector<std::byte> file = PackTable(*tables);
	// The bytes are static: the first call packs them, and they outlive each table opened from
	// them. Later calls open the same bytes, whatever rows they have just built.
	return OpenTable<GameTable>(file, "The big tables");
}

inline PktMsgDetailUser BigAccount()
{
	PktMsgDetailUser account;
	account.user_.nick_ = "Mina";
	PktMsgUserProdPack& pack = account.pack_;
	for (uint32_t i = 0; i < kUnits; i++)
	{
		pack.units_.infos_.push_back(
			{ .expLv_ = { 0, 40 }, .uid_ = i + 1, .sklLVs_ = 0x03030303, .tid_ = i % kUnitRows + 1, .evol_ = 4, .grade_ = 5 });
		for (uint32_t part = 1; part <= 8; part++)
		{
			// Eight numbers per unit keep the uids unique, from 100001 to 108000. All pieces of a
			// unit come from one set: i = 21 gives 221 to 228, and i = 22 starts again at 11.
			PktMsgArtifact::Piece core{
				.uid_ = 100000 + i * 8 + part, .unit_ = i + 1, .tid_ = (i % 22 + 1) * 10 + part, .lv_ = 12, .worth_ = 0x55
			};
			for (size_t option = 0; option < core.ops_.size(); option++)
				core.ops_[option] = { .val_ = 40, .tp_ = static_cast<uint8_t>((i + part + option) % 13 + 1) };
			pack.atfts_.infos_.push_back(core);
		}
	}
	// The element has to exist before the loop below writes to achv_[0].
	pack.achv_.resize(1);
	for (uint32_t i = 1; i <= 500; i++)
	{
		pack.items_.infos_.push_back({ i, 99 });
		account.stage_.clear_.infos_.push_back({ i, 3 });
		if (i <= 50)
		{
			pack.mailes_.infos_.push_back({ .endTM_ = { 20250301000000000 }, .mailUID_ = i });
			account.stage_.deck_.infos_.push_back({ .units_ = { i, i + 1, i + 2, i + 3 }, .id_ = static_cast<uint16_t>(i) });
			pack.achv_[0].group_.infos_.push_back({ .gid_ = static_cast<uint16_t>(i) });
			pack.achv_[0].step_.infos_.push_back({ .gid_ = static_cast<uint16_t>(i), .step_ = 3 });
		}
	}
	pack.cllct_.resize(1);
	// 40 bytes give 320 set bits, more than twice the 150 rows of each kind in BigTables.
	const PktMsgBitStm all{ std::vector<uint8_t>(40, 0xFF) };
	pack.cllct_[0].books_.infos_ = { { all, eREWARDTYPE::UNIT }, { all, eREWARDTYPE::UNITWEAPON } };
	pack.cllct_[0].relate_.flags_ = pack.cllct_[0].unitMaxLv_.flags_ = all;
	pack.effs_.resize(1);
	for (uint8_t type = 1; type <= 4; type++)
		pack.effs_[0].attrs_.push_back({ .statLv1_ = 0x0A0A0A0A0A0A0A0A, .statLv2_ = 0x0A0A0A0A0A, .attr_ = type });
	return account;
}
