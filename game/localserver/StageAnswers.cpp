/*
 * Settles battles for the offline player: stores decks, remembers under which terms a stage was
 * begun, and pays, rewards and records it when it ends. Proc_ReqStageStart takes nothing; it keeps
 * the time, the price and the slips in members that Proc_ReqStageEnd reads after a victory.
 * BattleResultData is filled along the way with what the result screen needs. The order within
 * Proc_ReqStageEnd matters, since payments and bonuses read the members that it clears, and the
 * first clear is told by a record that it adds last. The tactics analysis has its own ending, with
 * a limit on the rewards of a period.
 */
#include "game/localserver/StageAnswers.h"

#include "game/localserver/Ledger.h"
#include "game/localserver/Rows.h"
#include "game/localserver/TowerClimb.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Rewards.h"
#include "game/rules/StageDrops.h"
#include "game/rules/Stages.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"

#include <cmath>

int StageAnswers::Proc_ReqSetUnitDeck(const DeckData& deck)
{
	_info.DeckDataList.FindOrAdd(deck.DeckID).Copy(deck);
	return Commit();
}

int StageAnswers::Proc_ReqStageStart(int stageId, int multiple, const DeckData& deck, bool usesSlips)
{
	const StageRow* stage = _info.GameTable->FindStage(stageId);
	if (!stage)
		return LocalResult::kMissing;
	// Written even without slips, because a defeat leaves Proc_ReqStageEnd before the old count is
	// cleared.
	_slips = usesSlips ? multiple : 0;
	DeckData fielded = deck;
	fielded.DeckID = stage->DeckID; // the end of the stage looks for it under this id
	_startTime = GetCurrentServerTime(_info);
	// The price of a single clear; the end multiplies it by the number of clears.
	_cost = GetStageCost(_info, *stage);
	return Proc_ReqSetUnitDeck(fielded);
}

/// Today's tickets stay if the battle outlasted the day whose tickets it was begun with.
void StageAnswers::Pay(eTICKETTYPE kind, int64_t amount)
{
	// A battle begun at 23:50 and won at 00:05 takes no DAILY ticket, while other kinds are paid
	// as usual. Without a start time nothing is waived.
	const GoodsRow* ticket = _info.GameTable->FindGoods(eREWARDTYPE::TICKET, static_cast<int>(kind));
	const bool isPaidByYesterday = ticket && ticket->ChargeType == eTicketChargeType::DAILY && _startTime.IsSet() &&
		GetTomorrowTime(_startTime) <= GetCurrentServerTime(_info);
	if (!isPaidByYesterday)
		_ledger.SubTicket(kind, amount);
}

int StageAnswers::Proc_ReqStageEnd(int stageId, bool isClear, int clearTime, int starCount)
{
	const StageRow* stage = _info.GameTable->FindStage(stageId);
	// A missing stage also leaves deck null, so the one test below covers both.
	const DeckRef deck = stage ? _info.GetDeckData(stage->DeckID) : nullptr;
	if (!deck)
		return LocalResult::kMissing;

	_info.RewardList.clear();
	BattleResultData& result = _info.BattleResultData;
	result.Init();
	result.StageID = stageId;
	result.bStageClear = isClear;
	result.ClearTime = clearTime;
	result.StarCount = starCount;
	// Before and after start out equal, so a defeat shows no gain. GrantExp moves the after values
	// later.
	result.UserExpData.BeforeLv = result.UserExpData.AfterLv = _info.UserData.Level;
	result.UserExpData.BeforeExp = result.UserExpData.AfterExp = _info.UserData.Exp;
	// Skips empty places and units that are no longer owned. GrantExp walks this list and
	// dereferences each unit by its UID, so only units that were found may enter it.
	for (const int64_t uid : deck->UnitUIDList)
		if (const UnitData* unit = uid > 0 ? _info.UnitList.Look(uid) : nullptr)
			result.UnitExpDataList.push_back({ eEXPType::UNIT, uid, unit->Level, unit->Exp });
	_info.TowerResultData = {}; // a defeat must not show the last victory
	if (!isClear)
		return LocalResult::kSuccess;
	if (stage->Type == eBattleType::QUEST_ARENA_TOWER) // the season ended during the battle, which still counts for it
	{
		WinTowerFloor(_info, _ledger, *stage, stage->MaxTurn, {});
		return Commit();
	}

	const int multiple = _info.BattleOrder.SelectMultipleIndex;
	// A price of 10 and three clears take 30. If no start was recorded, the price is asked for
	// now.
	Pay(stage->CostTicket, int64_t{ _startTime.IsSet() ? _cost : GetStageCost(_info, *stage) } * multiple);
	GrantExp(*stage, *deck, multiple);
	// Must come before RecordClear, which adds the very entry whose absence marks the first clear.
	// The package comes once, whatever the multiple.
	if (!_info.StageClearList.Look(stageId))
		_ledger.AddReward(eREWARDTYPE::PACKAGE, stage->FirstDropID, 1); // before the drops, so that the result shows it first
	GrantDrops(*stage, multiple);
	// Slips are taken and forgotten in one step, and only after GrantExp and GrantDrops, because
	// WithBonus looks at _slips to recognise an instant clear.
	Pay(eTICKETTYPE::AUTO_BATTLE, std::exchange(_slips, 0));
	// Cleared after the last payment: Pay and BattleDay above still need the time at which the
	// battle began.
	_startTime = {};
	RecordClear(*stage, starCount, multiple);
	_info.AutoBattleData.AddResult(_info, result);
	return Commit();
}

DateTime StageAnswers::BattleDay() const { return _startTime.IsSet() ? _startTime : GetCurrentServerTime(_info); }

/// What the result screen names beside the amount has to be in it.
int StageAnswers::WithBonus(const StageRow& stage, eAccountOptionType type, int amount) const
{
	// The bonus is a fraction of the amount, rounded to the nearest whole with halves going up: 90
	// with 0.25 gives 22.5, so 23 are added and 113 returned.
	float bonus = GetStageRewardBonus(_info, type, stage, BattleDay());
	if (_slips > 0 && !_info.AutoBattleData.RunAutoBattle) // an instant clear pays for them, too
		bonus += GetAutoBattleOptionValue(_info, type);
	return amount + static_cast<int>(std::lround(static_cast<float>(amount) * bonus));
}

void StageAnswers::GrantExp(const StageRow& stage, const DeckData& deck, int multiple)
{
	BattleResultData& result = _info.BattleResultData;
	_ledger.AddUserExp(stage.UserExp * multiple);
	result.UserExpData.AfterLv = _info.UserData.Level;
	result.UserExpData.AfterExp = _info.UserData.Exp;

	for (ExpData& gain : result.UnitExpDataList)
	{
		// The exp of the stage is split among the units of the deck and cut to a whole number only
		// after the multiple. For 200 exp, three units and two clears, each gets 133; cutting
		// first would give 132. The bonus is added on top.
		const float share = static_cast<float>(stage.UnitExp) / static_cast<float>(GetDeckUnitCnt(deck));
		UnitData& unit = *_info.UnitList.Look(gain.UID);
		const int exp = TruncateToInt(share * static_cast<float>(multiple));
		_ledger.AddUnitExp(unit, WithBonus(stage, eAccountOptionType::AOUp_Stage_UnitExp, exp));
		gain.AfterLv = unit.Level;
		gain.AfterExp = unit.Exp;
	}
}

void StageAnswers::GrantDrops(const StageRow& stage, int multiple)
{
	// Each clear draws its own drops, whereas the goods below are a fixed value and are multiplied
	// in one go. The bonus applies to gold only.
	for (int run = 0; run < multiple; run++)
		for (const int group : DrawStageDrops(_info, stage, BattleDay()))
			_ledger.Purchase_Random(group, 1);
	if (const int goods = stage.GoodsValue * multiple; goods > 0)
		_ledger.AddReward(eREWARDTYPE::GOODS, static_cast<int>(stage.GoodsType),
			stage.GoodsType == eGOODSTYPE::GOLD ? WithBonus(stage, eAccountOptionType::AOUp_Stage_Gold, goods) : goods);
}

void StageAnswers::RecordClear(const StageRow& stage, int starCount, int multiple)
{
	StageClearData* clear = _info.StageClearList.Look(stage.ID);
	// Has to be settled before the record is added below. On later clears the stars can only rise:
	// 3 stay 3 after a clear with 2.
	_info.BattleResultData.IsFirstClear = !clear;
	if (clear)
		clear->StarCnt = std::max(clear->StarCnt, starCount);
	else
		_info.StageClearList.Add(StageClearData(_info, stage.ID, starCount));

	using enum eAchieve_CON_TYPE;
	// Each clear of a multiple run counts. The type is reported for all stages, the chapter only
	// for the three types below.
	_ledger.CheckAchieveClear(Ach_ClearStageByType, multiple, static_cast<int>(stage.Type));
	if (stage.Type == eBattleType::QUEST_CAMPAIGN)
		_ledger.CheckAchieveClear(Ach_ClearCampaignByChapter, multiple, stage.Chapter);
	else if (stage.Type == eBattleType::QUEST_DUNGEON)
		_ledger.CheckAchieveClear(Ach_ClearDungeonByChapter, multiple, stage.Chapter);
	else if (stage.Type == eBattleType::QUEST_DISPOSITION)
		_ledger.CheckAchieveClear(Ach_ClearDispositionByChapter, multiple, stage.Chapter);
}

// Tactics analysis ----------------------------------------------------------------------------------------------------

int StageAnswers::Proc_ReqTacticsStageStart() { return LocalResult::kSuccess; }

int StageAnswers::Proc_ReqRTacticsStageEnd(int totalDamage)
{
	const StageRow* stage = _info.GameTable->FindStage(_info.BattleOrder.SelectStageTableId);
	if (!stage)
		return LocalResult::kMissing;
	const TacticsRewardRow* reached = TacticsAnalysisData::GetTacticsRewardData(_info, totalDamage);
	_info.RewardList.clear();
	_info.BattleResultData.Init();
	_info.BattleResultData.StageID = stage->ID;
	_info.BattleResultData.bStageClear = reached != nullptr;
	if (!reached)
		return LocalResult::kSuccess;

	// One battle never draws more than the limit of the rank it reached, even when it does not
	// count for the current period.
	int draws = std::min(reached->MultipleRwd, GetTacticsRewardLimit(_info, *reached));
	// A battle from the last period is rewarded too, but the new one knows nothing of it.
	if (stage->ID == _info.ServerData.TacticsAnalysisStageTableID)
	{
		TacticsAnalysisData& period = *_info.TacticsAnalysisData;
		period.RwdRank = reached->RwdRank;
		period.MaxRank = std::max(period.MaxRank, reached->RwdRank);
		const TacticsRewardRow* best = _info.GameTable->FindTacticsReward(period.MaxRank);
		// The limit follows the best rank of the period and is shared by its battles. With a limit
		// of 10, 8 already drawn and 5 earned, 2 are left to draw and RwdCnt becomes 10. Once the
		// limit is used up, the lower bound keeps draws at 0.
		draws = std::clamp(GetTacticsRewardLimit(_info, best ? *best : *reached) - period.RwdCnt, 0, draws);
		period.RwdCnt += draws;
	}
	_ledger.Purchase_Random(stage->MainDropID, draws);
	_info.RewardList = GetMergeRewardList(_info.RewardList);
	return Commit();
}
