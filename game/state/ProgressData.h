/// What the whole account has reached or owns: training, buffs, mails, cleared stages, items and pieces of units.
#pragma once

#include "engine/core/DateTime.h"
#include "game/protocol/StageRecords.h"
#include "game/protocol/UnitRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/tables/GameTable.h"
#include "schema/ItemEnums.h"
#include "schema/UnitEnums.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

class GameInfo;
class SaveForm;

/// The training of one element.
struct AttributeLevelData
{
	int Type = 0;                  // eUnitAttributeType
	std::array<int, 8> LevelArr{}; // by eAttributeOptSlot

	int64_t Key() const { return Type; }
	void SetPktData(const PktMsgEffect::AttrStat& stats);
	void Keep(SaveForm& form, int index);
};

/// The training of one weekday's units.
struct DispositionLevelData
{
	int Type = 0;                  // eUnitDispositionType
	std::array<int, 3> LevelArr{}; // by eDispositionOptSlot

	int64_t Key() const { return Type; }
	void SetPktData(const PktMsgEffect::DispoStat& stats);
	void Keep(SaveForm& form, int index);
};

/// A bonus for the account, for a time.
struct AccountBuffData
{
	int TableID = 0;
	DateTime EndTime;
	const AccountOptionRow* TableData = nullptr;

	int64_t Key() const { return TableID; }
	void SetPktData(const GameInfo& info, const PktMsgEffect::ActOpt& option);
};

struct MailData
{
	uint64_t MailUID = 0;
	int ProductType = 0; // eREWARDTYPE
	uint32_t ProductIndex = 0;
	uint32_t ProductValue = 0;
	DateTime RemainTime; // gone after this
	eMailType MailType = eMailType::Default;
	int MailTypeValue = 0; // for the text, by the kind of the mail

	int64_t Key() const { return static_cast<int64_t>(MailUID); }
	void SetPktData(const PktMsgMail::Piece& mail);
	void Keep(SaveForm& form, int index);
};

struct StageClearData
{
	StageClearData() = default;
	StageClearData(const GameInfo& info, int tableId, int stars);

	int TableID = -1;
	int StarCnt = 0;
	const StageRow* TableData = nullptr;

	int64_t Key() const { return TableID; }
	void SetPktData(const GameInfo& info, const PktMsgStageClear::Piece& stage);
	void Keep(SaveForm& form, int index);
};

struct ItemData
{
	ItemData() = default;
	/// None of it yet.
	ItemData(const GameInfo& info, int tableId);

	int TableID = 0;
	int Count = 0;
	bool New = false;
	const ItemTbLRow* TableData = nullptr;

	int64_t Key() const { return TableID; }
	void SetPktData(const GameInfo& info, const PktMsgItem::Piece& item);
	void UpdatePktData(const PktMsgItem::Piece& item);
	void Keep(SaveForm& form, int index);
};

using ItemRef = std::shared_ptr<ItemData>;

/// Enough pieces make a unit.
struct UnitPieceData
{
	int64_t PieceID = 0;
	int Count = 0;

	int64_t Key() const { return PieceID; }
	void SetPktData(const PktMsgFrag::Piece& piece);
	void UpdatePktData(const PktMsgFrag::Piece& piece) { SetPktData(piece); }
	void Keep(SaveForm& form, int index);
};

/// Experience that somebody gained, for the screens that show it grow.
struct ExpData
{
	eEXPType ExpType = eEXPType::NONE;
	int64_t UID = 0; // of the unit or school; 0 for the player
	int BeforeLv = 0;
	int BeforeExp = 0;
	int AfterLv = 0;
	int AfterExp = 0;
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
