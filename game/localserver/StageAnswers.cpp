#include "game/localserver/StageAnswers.h"

#include "game/localserver/Ledger.h"
#include "game/localserver/Rows.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Stages.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"

#include <cmath>

int StageAnswers::Proc_ReqSetUnitDeck(const DeckData& deck)
{
	_info.DeckDataList.FindOrAdd(deck.DeckID).Copy(deck);
	return Commit();
}

int StageAnswers::Proc_ReqStageStart(int stageId, int /*multiple*/, const DeckData& deck)
{
	const StageRow* stage = _info.GameTable->FindStage(stageId);
	if (!stage)
		return LocalResult::kMissing;
	DeckData fielded = deck;
	fielded.DeckID = stage->DeckID; // the end of the stage looks for it under this id
	_startTime = GetCurrentServerTime(_info);
	return Proc_ReqSetUnitDeck(fielded);
}

bool StageAnswers::IsPaidByYesterday(const StageRow& stage) const
{
	const GoodsRow* ticket = _info.GameTable->FindGoods([&stage](const GoodsRow& row) {
		return row.ProductType == eREWARDTYPE::TICKET && row.ProductIndex == static_cast<int>(stage.CostTicket);
	});
	return ticket && ticket->ChargeType == eTicketChargeType::DAILY && _startTime.IsSet() &&
		GetTomorrowTime(_startTime) <= GetCurrentServerTime(_info);
}

int StageAnswers::Proc_ReqStageEnd(int stageId, bool isClear, int clearTime, int starCount)
{
	const StageRow* stage = _info.GameTable->FindStage(stageId);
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
	result.UserExpData.BeforeLv = result.UserExpData.AfterLv = _info.UserData.Level;
	result.UserExpData.BeforeExp = result.UserExpData.AfterExp = _info.UserData.Exp;
	for (const int64_t uid : deck->UnitUIDList)
		if (const UnitData* unit = uid > 0 ? _info.UnitList.Look(uid) : nullptr)
			result.UnitExpDataList.push_back({ eEXPType::UNIT, uid, unit->Level, unit->Exp });
	if (!isClear)
		return LocalResult::kSuccess;

	const int multiple = _info.BattleOrder.SelectMultipleIndex;
	if (!IsPaidByYesterday(*stage))
		_ledger.SubTicket(stage->CostTicket, int64_t{ GetStageCost(_info, *stage) } * multiple);
	_startTime = {};
	// No screen asks for this one before a battle, so it must not run into debt.
	if (GetHaveCount(_info, eREWARDTYPE::TICKET, static_cast<int>(eTICKETTYPE::AUTO_BATTLE)) > 0)
		_ledger.SubTicket(eTICKETTYPE::AUTO_BATTLE, 1);
	GrantExp(*stage, *deck, multiple);
	GrantDrops(*stage, multiple);
	RecordClear(*stage, starCount, multiple);
	_info.AutoBattleData.AddResult(_info, result);
	return Commit();
}

/// What the result screen names beside the amount has to be in it.
static int WithBonus(const GameInfo& info, const StageRow& stage, eAccountOptionType type, int amount)
{
	return amount + static_cast<int>(std::lround(static_cast<float>(amount) * GetStageRewardBonus(info, type, stage)));
}

void StageAnswers::GrantExp(const StageRow& stage, const DeckData& deck, int multiple)
{
	BattleResultData& result = _info.BattleResultData;
	_ledger.AddUserExp(stage.UserExp * multiple);
	result.UserExpData.AfterLv = _info.UserData.Level;
	result.UserExpData.AfterExp = _info.UserData.Exp;

	for (ExpData& gain : result.UnitExpDataList)
	{
		const float share = static_cast<float>(stage.UnitExp) / static_cast<float>(GetDeckUnitCnt(deck));
		UnitData& unit = *_info.UnitList.Look(gain.UID);
		const int exp = TruncateToInt(share * static_cast<float>(multiple));
		_ledger.AddUnitExp(unit, WithBonus(_info, stage, eAccountOptionType::AOUp_Stage_UnitExp, exp));
		gain.AfterLv = unit.Level;
		gain.AfterExp = unit.Exp;
	}
}

void StageAnswers::GrantDrops(const StageRow& stage, int multiple)
{
	for (int run = 0; run < multiple; run++)
	{
		const bool isBoth = stage.MainDropRate == 100;
		const bool isMain = isBoth || _info.Random.IntInclusive(0, 100) <= stage.MainDropRate;
		if (isMain)
			_ledger.Purchase_Random(stage.MainDropID, 1);
		if ((isBoth || !isMain) && stage.SubDropID >= 1)
			_ledger.Purchase_Random(stage.SubDropID, 1);
	}
	if (stage.Type == eBattleType::QUEST_DISPOSITION && IsTodayOnDayOFWeek(_info, stage.BonusValue))
		_ledger.Purchase_Random(stage.BonusDropID, multiple);
	if (const int goods = stage.GoodsValue * multiple; goods > 0)
		_ledger.AddReward(eREWARDTYPE::GOODS, static_cast<int>(stage.GoodsType),
			stage.GoodsType == eGOODSTYPE::GOLD ? WithBonus(_info, stage, eAccountOptionType::AOUp_Stage_Gold, goods) : goods);
}

void StageAnswers::RecordClear(const StageRow& stage, int starCount, int multiple)
{
	StageClearData* clear = _info.StageClearList.Look(stage.ID);
	_info.BattleResultData.IsFirstClear = !clear;
	if (clear)
		clear->StarCnt = std::max(clear->StarCnt, starCount);
	else
		_info.StageClearList.Add(StageClearData(_info, stage.ID, starCount));

	using enum eAchieve_CON_TYPE;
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

	if (stage->ID != _info.ServerData.TacticsAnalysisStageTableID) // begun in the last period, so the new one knows nothing of it
	{
		GrantTacticsDraws(stage->MainDropID, reached->MultipleRwd);
		return Commit();
	}
	TacticsAnalysisData& period = *_info.TacticsAnalysisData;
	period.RwdRank = reached->RwdRank;
	period.MaxRank = std::max(period.MaxRank, reached->RwdRank);
	const TacticsRewardRow* best = _info.GameTable->FindTacticsReward(period.MaxRank);
	const int draws = std::min(reached->MultipleRwd, (best ? best : reached)->RwdMaxCnt - period.RwdCnt);
	period.RwdCnt += draws;
	GrantTacticsDraws(stage->MainDropID, draws);
	return Commit();
}

/// Uniform draws. A row gives as many as it was drawn, whatever its own amount.
void StageAnswers::GrantTacticsDraws(int groupId, int draws)
{
	const auto rows = _info.GameTable->FindAllRandom(groupId);
	std::vector<const RandomRow*> drawn;
	for (int draw = 0; draw < draws && !rows.empty(); draw++)
		drawn.push_back(PickOne(_info.Random, rows));
	while (!drawn.empty())
	{
		const RandomRow* row = drawn.front();
		_ledger.AddReward(row->ProductType, row->ProductIndex, static_cast<int>(std::erase(drawn, row)));
	}
}
