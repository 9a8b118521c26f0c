/*
 * Turns server records about training, buffs and cleared stages into account data, and prepares
 * what is needed before a stage is played. Records that belong to a table row hold a pointer to
 * it, found by ID when the record is filled. Such pointers are not saved, so loading has to look
 * them up again.
 */
#include "game/state/ProgressData.h"

#include "game/protocol/StageRecords.h"
#include "game/protocol/UnitRecords.h"
#include "game/rules/Stages.h"
#include "game/rules/UnitStats.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"

// Training ------------------------------------------------------------------------------------------------------------

void AttributeLevelData::SetPktData(const PktMsgEffect::AttrStat& stats)
{
	Type = stats.attr_;
	// The server numbers these options in its own way, so each slot is converted before its level
	// is asked for. The loop follows the array's size, and a longer array would need a conversion
	// for each added slot.
	for (size_t slot = 0; slot < LevelArr.size(); slot++)
		LevelArr[slot] = stats.GetStatLv(GetConvertUnitAttriOptType(static_cast<int>(slot)));
}

void AttributeLevelData::Keep(SaveForm& form, int index)
{
	form.Number(Format("AttributeInfoData_Type_{0}", index), Type);
	for (size_t slot = 0; slot < LevelArr.size(); slot++)
		form.Number(Format("AttributeInfoData_LevelArr_{0}_{1}", index, slot), LevelArr[slot]);
}

void DispositionLevelData::SetPktData(const PktMsgEffect::DispoStat& stats)
{
	Type = stats.dispo_;
	// Here the slot number is the server's own number, and no conversion is needed.
	for (size_t slot = 0; slot < LevelArr.size(); slot++)
		LevelArr[slot] = stats.GetStatLv(static_cast<uint8_t>(slot));
}

void DispositionLevelData::Keep(SaveForm& form, int index)
{
	form.Number(Format("DispositionLevelInfoData_Type_{0}", index), Type);
	for (size_t slot = 0; slot < LevelArr.size(); slot++)
		form.Number(Format("DispositionLevelInfoData_LevelArr_{0}_{1}", index, slot), LevelArr[slot]);
}

void AccountBuffData::SetPktData(const GameInfo& info, const PktMsgEffect::ActOpt& option)
{
	TableID = static_cast<int>(option.tid_);
	EndTime = TimeParse(option.endTM_.tm_);
	TableData = info.GameTable->FindAccountOption(TableID);
}

// Stages --------------------------------------------------------------------------------------------------------------

StageClearData::StageClearData(const GameInfo& info, int tableId, int stars)
	: TableID(tableId), StarCnt(stars), TableData(info.GameTable->FindStage(tableId))
{
}

// Goes through the constructor, so the ID, the stars and the row are replaced together and always
// belong to each other.
void StageClearData::SetPktData(const GameInfo& info, const PktMsgStageClear::Piece& stage)
{
	*this = StageClearData(info, static_cast<int>(stage.tid_), stage.clrVal_);
}

void StageClearData::Keep(SaveForm& form, int index)
{
	form.Number(Format("StageClearData_TableID_{0}", index), TableID);
	form.Number(Format("StageClearData_StarCnt_{0}", index), StarCnt);
	// Must follow the reading of TableID, from which the row is found.
	if (form.IsLoading())
		TableData = form.Info.GameTable->FindStage(TableID);
}

/// 0 in stages without such a boss.
static int BossHealth(const GameInfo& info, eBattleType type, std::optional<int> raidLevel)
{
	// The school raid takes its health from the settings, and only when no level is given. With a
	// level it falls through to the lookup below, which is for the tactics analysis alone, and
	// gives 0.
	if (type == eBattleType::QUEST_SCHOOL_RAID && !raidLevel)
		return info.BattleConfig.SchoolRaidBossHP;
	// The level is read only after the test that it is there. Tactics analysis without a level, or
	// with one that has no row, gives 0.
	const TacticsRewardRow* rank =
		type == eBattleType::QUEST_TACTICS_ANALYSIS && raidLevel ? info.GameTable->FindTacticsReward(*raidLevel) : nullptr;
	return rank ? rank->BossHP : 0;
}

StageInfoData::StageInfoData(const GameInfo& info, int stageId, std::optional<int> raidLevel)
	: stageTable(info.GameTable->FindStage(stageId))
{
	// The other members keep their defaults: no limits, and 0 for the boss and its health. The
	// lines below need the row.
	if (!stageTable)
		return;
	LimitCheckDic = GetStageLimitCheckDic(*stageTable);
	BossHP = BossHealth(info, stageTable->Type, raidLevel);
	// The monster is looked up only if there is health to give it. BossID can still be 0 beside a
	// positive BossHP, when the stage has no monster row.
	if (const StageMonsterRow* boss = BossHP > 0 ? info.GameTable->FindStageMonster(stageId) : nullptr)
		BossID = boss->MonsterID;
}
