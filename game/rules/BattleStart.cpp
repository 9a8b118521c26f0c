/*
 * Runs a chain of tests on deck, storage, run count, limits and price, and stops at the first that
 * fails. Steps that several modes share return an optional that is empty on success, so the two
 * entry points can hand a fault straight on. After them the stage's type picks the closing check,
 * which also supplies the success or warning code. Season ends and settings are read from GameInfo
 * on each call, so a result holds only for that moment.
 */
#include "game/rules/BattleStart.h"

#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Arena.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/StageLimits.h"
#include "game/rules/Stages.h"
#include "game/rules/Store.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"

using enum eBattleStartCheckType;

eBattleStartCheckType CheckBattleStart(const GameInfo& info, const DeckData& deck, const StageInfoData& stage, int multiple)
{
	// The row's type picks the closing check, so a stage without a row ends here, before any
	// message is shown.
	if (!stage.stageTable)
		return None;
	const StageRow& row = *stage.stageTable;
	if (const auto fault = CheckDeckFilled(info, deck))
		return *fault;
	if (const auto fault = CheckStorageRoom(info))
		return *fault;
	// Tested ahead of the mode branches, so it also binds modes whose own check takes no run
	// count. With a maximum of 1, a request for 2 runs stops here.
	if (GetStageMultipleMax(info, row) < multiple)
		return Fail_StageMultipleMaxOver;
	if (const auto fault = CheckEntryLimits(info, deck, stage))
		return *fault;

	if (row.Type == eBattleType::QUEST_SCHOOL_RAID)
		return CheckRaidEntry(info, row);
	if (row.Type == eBattleType::QUEST_ROGUELITE)
		return Success_RogLite;
	if (row.Type == eBattleType::QUEST_TACTICS_ANALYSIS)
		return CheckTacticsEntry(info, row);
	if (row.Type == eBattleType::QUEST_ARENA_TOWER)
		return CheckTowerEntry(info, row);
	return CheckStageEntry(info, row, multiple);
}

eBattleStartCheckType CheckArenaBattleStart(const GameInfo& info, const DeckData& deck, const ArenaPvPRow& tier)
{
	// The ticket comes first here, so a player who lacks both tickets and a deck hears about the
	// tickets.
	if (!IsCheckTicket(info, tier.CostTicketType, tier.CostTicketCnt, true))
		return Fail_NeedTicket;
	if (const auto fault = CheckStorageRoom(info))
		return *fault;
	if (const auto fault = CheckDeckFilled(info, deck))
		return *fault;
	return HasArenaBanUnit(info, deck) ? Fail_ArenaBanUnit : Success_Arena;
}

BattleStartFault CheckDeckFilled(const GameInfo& info, const DeckData& deck)
{
	if (IsDeckEquipCheck(&deck))
		return std::nullopt;
	Screens().ShowToast(info.Texts.GetText("Deck_Error_Empty"));
	return Fail_DeckEmpty;
}

BattleStartFault CheckStorageRoom(const GameInfo& info)
{
	if (!IsCheckLimit(info, eREWARDTYPE::UNIT, 0, 0, true))
		return Fail_UnitSlotMax;
	if (!IsCheckLimit(info, eREWARDTYPE::ARTIFACT, 0, 0, true))
		return Fail_CoreSlotMax;
	return std::nullopt;
}

BattleStartFault CheckEntryLimits(const GameInfo& info, const DeckData& deck, const StageInfoData& stage)
{
	// Without a table row the stage counts as no tower.
	const bool isTower = stage.stageTable && stage.stageTable->Type == eBattleType::QUEST_ARENA_TOWER;
	if (IsCheckStageLimitStartDeck(info, deck, stage.LimitCheckDic, !isTower))
		return std::nullopt;
	return isTower ? Fail_ArenaTowerStageLimit : Fail_StageLimit;
}

eBattleStartCheckType CheckStageEntry(const GameInfo& info, const StageRow& stage, int multiple)
{
	// Widened to 64 bits before the multiplication, so that a large run count can't overflow an
	// int. 3 runs at a cost of 10 need 30 tickets.
	if (!IsCheckTicket(info, stage.CostTicket, int64_t{ multiple } * GetStageCost(info, stage), false))
		return Fail_NeedTicket;
	return CheckBonusDay(info, stage);
}

eBattleStartCheckType CheckBonusDay(const GameInfo& info, const StageRow& stage)
{
	const bool hasBonusDays = stage.Type == eBattleType::QUEST_DUNGEON || stage.Type == eBattleType::QUEST_DISPOSITION ||
		stage.Type == eBattleType::QUEST_CHAL_DUN;
	return hasBonusDays && !IsTodayOnDayOFWeek(info, stage.BonusValue) ? Warning_DayBonus : Success_Stage;
}

eBattleStartCheckType CheckRaidEntry(const GameInfo& info, const StageRow& stage)
{
	if (!IsCheckTicket(info, stage.CostTicket, GetStageCost(info, stage), true))
		return Fail_NeedTicket;
	const DateTime now = GetCurrentServerTime(info), end = info.ServerData.SchoolRaidEndTime;
	if (end < now || stage.ID != info.ServerData.SchoolRaidStageTableID) // the next guardian's turn has come
		return Fail_DayLimit;
	// With an end at 12:00 and a warning of 10 minutes, 11:50 still gives success and 11:51 the
	// warning. 12:00 itself is still open; anything later has failed above.
	return end.AddMinutes(-info.GameConfig.SchoolRaidEndWarningMinute) < now ? Warning_RaidTimeLimit : Success_SchoolRaid;
}

eBattleStartCheckType CheckTacticsEntry(const GameInfo& info, const StageRow& stage)
{
	const ServerData& server = info.ServerData;
	// Time is tested before tickets, the reverse of the raid, so nobody is asked for tickets to a
	// round that has ended.
	if (server.TacticsAnalysisEndTime < GetCurrentServerTime(info) || server.TacticsAnalysisStageTableID != stage.ID)
		return Fail_Tactic_TimeOut;
	return IsCheckTicket(info, stage.CostTicket, GetStageCost(info, stage), true) ? Success_Tactics : Fail_NeedTicket;
}

eBattleStartCheckType CheckTowerEntry(const GameInfo& info, const StageRow& stage)
{
	if (!IsCheckTowerTimeOver(info))
		return Fail_ArenaTowerTimeOut;
	if (info.ServerData.TowerChapter != stage.Chapter)
		return Fail_ArenaTowerChapter;
	return IsCheckTowerStageEnter(info, stage) ? Success_ArenaTower : Fail_ArenaTowerStageEnter;
}

int GetStageMultipleMax(const GameInfo& info, const StageRow& stage)
{
	// A stage without multiple runs gains nothing from the account's bonus: with a bonus of 2, a
	// maximum of 1 stays 1 while 5 becomes 7.
	if (stage.MultipleMax < 2)
		return stage.MultipleMax;
	return stage.MultipleMax +
		TruncateToInt(GetAccountOptionValue(info, eAccountOptionType::AOUp_Stage_MultiMaxCnt, static_cast<int>(stage.Type)));
}

bool IsCheckTowerTimeOver(const GameInfo& info)
{
	if (info.ServerData.TowerSeasonEndTime >= GetCurrentServerTime(info))
		return true;
	ShowTimeOutMessage(info);
	return false;
}

// With Floor at 4, section 5 may be entered and section 6 may not.
bool IsCheckTowerStageEnter(const GameInfo& info, const StageRow& stage) { return info.TowerData->Floor + 1 >= stage.Section; }
