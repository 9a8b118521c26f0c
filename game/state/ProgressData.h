/// What the whole account has reached: training, buffs and cleared stages.
#pragma once

#include "engine/core/DateTime.h"
#include "game/tables/GameTable.h"
#include "schema/UnitEnums.h"

#include <array>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

class GameInfo;
class SaveForm;
struct PktMsgEffect_ActOpt;
struct PktMsgEffect_AttrStat;
struct PktMsgEffect_DispoStat;
struct PktMsgStageClear_Piece;

/// The training of one element.
struct AttributeLevelData
{
	int Type = 0;                  // eUnitAttributeType
	std::array<int, 8> LevelArr{}; // by eAttributeOptSlot

	int64_t Key() const { return Type; }
	void SetPktData(const PktMsgEffect_AttrStat& stats);
	void Keep(SaveForm& form, int index);
};

/// The training of one weekday's units.
struct DispositionLevelData
{
	int Type = 0;                  // eUnitDispositionType
	std::array<int, 3> LevelArr{}; // by eDispositionOptSlot

	int64_t Key() const { return Type; }
	void SetPktData(const PktMsgEffect_DispoStat& stats);
	void Keep(SaveForm& form, int index);
};

/// A bonus for the account, for a time.
struct AccountBuffData
{
	int TableID = 0;
	DateTime EndTime;
	const AccountOptionRow* TableData = nullptr;

	int64_t Key() const { return TableID; }
	void SetPktData(const GameInfo& info, const PktMsgEffect_ActOpt& option);
};

struct StageClearData
{
	StageClearData() = default;
	StageClearData(const GameInfo& info, int tableId, int stars);

	int TableID = -1;
	int StarCnt = 0;
	const StageRow* TableData = nullptr;

	int64_t Key() const { return TableID; }
	void SetPktData(const GameInfo& info, const PktMsgStageClear_Piece& stage);
	void Keep(SaveForm& form, int index);
};

/// Entry limits: eStageLimitType and its value, in the order of the stage's row. The first that fails is told to the player.
using StageLimits = std::vector<std::pair<int, int>>;

/// A stage that is about to be played. A stage that does not exist is none, without a boss.
struct StageInfoData
{
	/// With a `raidLevel`, the boss is that of this rank of the tactics analysis; without one, that of the school raid.
	StageInfoData(const GameInfo& info, int stageId, std::optional<int> raidLevel = {});

	const StageRow* stageTable = nullptr;
	int BossID = 0;
	int BossHP = 0;
	StageLimits LimitCheckDic;
};
