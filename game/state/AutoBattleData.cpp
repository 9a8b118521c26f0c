#include "game/state/AutoBattleData.h"

#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/Stages.h"
#include "game/state/GameInfo.h"

#include <algorithm>

static int HighestLevelOf(const GameInfo& info, const UnitData& unit)
{
	const std::vector<int>& highest = info.GameConfig.UnitMaxLevelByGrade;
	const auto grade = static_cast<size_t>(unit.Grade);
	return grade < highest.size() ? highest[grade] : 0;
}

static bool CanGrow(const GameInfo& info, const UnitData& unit) { return unit.Level < HighestLevelOf(info, unit); }

void AutoBattleData::Reset()
{
	RunAutoBattle = false;
	IsUseTicket = false;
	WaitUnitDataList = {};
	ClearTotals();
}

void AutoBattleData::ClearTotals()
{
	RegistCancel = false;
	CurrentCount = 0;
	APItemCount = 0;
	TotalSpendTicket = 0;
	TotalGold = 0;
	TotalUnitExp = 0;
	TotalUserExp = 0;
	ClearRewardData.clear();
	LevelsBefore.clear();
}

// Who fights ----------------------------------------------------------------------------------------------------------

static std::vector<int> FieldedRows(const GameInfo& info, int maxCount, const DeckData& deck)
{
	std::vector<int> rows;
	for (int place = 0; place < std::min(maxCount, DeckData::kPlaces); place++)
		if (const UnitRef unit = info.GetUnitData(deck.UnitUIDList[static_cast<size_t>(place)]))
			rows.push_back(unit->TableID);
	return rows;
}

/// The team power that wins this lesson for sure: what it suggests, and a third as much again.
static int SafePower(const GameInfo& info, const BattleOrder& order)
{
	const StageRow* stage = info.GameTable->FindStage(order.SelectStageTableId);
	return stage ? GetStageBattlePower(info, *stage, order.SelectChallengeMissionList) / 3 * 4 : 0;
}

/// The usable places in the order in which they are filled: the empty ones, then those of units that cannot grow any more. The
/// weakest of these leave first, since the others may be needed.
static std::vector<int> PlacesToFill(const GameInfo& info, int maxCount, const DeckData& deck)
{
	std::vector<std::pair<int, int>> places; // with the power of who stands there
	for (int place = 0; place < std::min(maxCount, DeckData::kPlaces); place++)
	{
		const UnitRef unit = info.GetUnitData(deck.UnitUIDList[static_cast<size_t>(place)]);
		if (!unit || !CanGrow(info, *unit))
			places.emplace_back(unit ? unit->GetUnitPower(info) : 0, place);
	}
	std::ranges::sort(places);
	std::vector<int> order;
	std::ranges::transform(places, std::back_inserter(order), &std::pair<int, int>::second);
	return order;
}

UnitRef AutoBattleData::FillPlaces(const GameInfo& info, const BattleOrder& order, int maxCount, DeckData& deck)
{
	std::vector<int> fielded = FieldedRows(info, maxCount, deck);
	for (int place = std::max(maxCount, 0); place < DeckData::kPlaces; place++)
		deck.ChangeUnit(place, 0);
	const int safePower = SafePower(info, order);
	UnitRef tooWeak;
	bool isTaken = false;
	for (const int place : PlacesToFill(info, maxCount, deck))
	{
		const UnitRef leaving = info.GetUnitData(deck.UnitUIDList[static_cast<size_t>(place)]);
		const int neededPower = std::min(safePower, GetDeckPower(info, &deck));
		const auto waiting = std::ranges::find_if(WaitUnitDataList, [&](const UnitRef& unit) {
			if (!unit || unit->TableID == 0 || !CanGrow(info, *unit))
				return false;
			if (std::ranges::count(fielded, unit->TableID) > 0 && !(leaving && leaving->TableID == unit->TableID))
				return false;
			DeckData changed = deck;
			changed.ChangeUnit(place, unit->UnitUID);
			const bool isStrongEnough = GetDeckPower(info, &changed) >= neededPower;
			if (!isStrongEnough && !tooWeak)
				tooWeak = unit;
			return isStrongEnough;
		});
		if (waiting == WaitUnitDataList.end())
			continue;
		if (leaving)
			std::erase(fielded, leaving->TableID);
		deck.ChangeUnit(place, (*waiting)->UnitUID);
		fielded.push_back((*waiting)->TableID);
		waiting->reset();
		isTaken = true;
	}
	return isTaken ? UnitRef() : tooWeak;
}

void AutoBattleData::StartBattle(const GameInfo& info, int maxCount, DeckData& deck)
{
	RunAutoBattle = true;
	ClearTotals();
	FillPlaces(info, info.BattleOrder, maxCount, deck);
}

void AutoBattleData::RestartBattle(const GameInfo& info, int maxCount, DeckData& deck)
{
	FillPlaces(info, info.BattleOrder, maxCount, deck);
	const int64_t slips = GetHaveCount(info, eREWARDTYPE::TICKET, static_cast<int>(eTICKETTYPE::AUTO_BATTLE));
	IsUseTicket = IsUseTicket && slips >= info.BattleOrder.SelectMultipleIndex;
}

bool AutoBattleData::CanAnybodyGrow(const GameInfo& info, const BattleOrder& order, int maxCount, DeckData deck) const
{
	AutoBattleData next = *this;
	next.FillPlaces(info, order, maxCount, deck);
	return std::ranges::any_of(GetDeckUnits(info, deck), [&info](const UnitData* unit) { return CanGrow(info, *unit); });
}

UnitRef AutoBattleData::FindTooWeak(const GameInfo& info, const BattleOrder& order, int maxCount, DeckData deck) const
{
	return AutoBattleData(*this).FillPlaces(info, order, maxCount, deck);
}

// What it brings ------------------------------------------------------------------------------------------------------

bool AutoBattleData::AddResult(const GameInfo& info, const BattleResultData& result)
{
	if (!result.bStageClear || CurrentCount >= AutoBattleCount)
		return false;
	CurrentCount += info.BattleOrder.SelectMultipleIndex;
	if (const StageRow* stage = info.GameTable->FindStage(result.StageID))
		TotalSpendTicket += GetStageCost(info, *stage) * info.BattleOrder.SelectMultipleIndex;

	for (const RewardData& reward : info.RewardList)
	{
		if (reward.Type == eREWARDTYPE::GOODS && reward.Index == static_cast<int>(eGOODSTYPE::GOLD))
			TotalGold += reward.Value;
		else
			ClearRewardData.push_back(reward);
	}

	for (const ExpData& exp : result.UnitExpDataList)
	{
		TotalUnitExp += std::max(0, exp.AfterExp - exp.BeforeExp);
		if (exp.BeforeLv < exp.AfterLv)
			LevelsBefore.try_emplace(exp.UID, exp.BeforeLv);
	}
	TotalUserExp += std::max(0, result.UserExpData.AfterExp - result.UserExpData.BeforeExp);
	return true;
}

// Whether it goes on --------------------------------------------------------------------------------------------------

eCanStartBattle AutoBattleData::CheckCanStart(const GameInfo& info) const
{
	if (RegistCancel)
		return eCanStartBattle::Fail_Cancel;
	if (CurrentCount >= AutoBattleCount)
		return eCanStartBattle::Fail_FinishCount;
	if (!IsCheckLimit(info, eREWARDTYPE::UNIT, 0, 0, false) || !IsCheckLimit(info, eREWARDTYPE::ARTIFACT, 0, 0, false))
		return eCanStartBattle::Fail_NeedSlot;

	const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	const DeckRef deck = stage ? info.GetDeckData(stage->DeckID) : nullptr;
	if (IsStopMaxLV && deck && !CanAnybodyGrow(info, info.BattleOrder, stage->MaxNum, *deck))
		return eCanStartBattle::Fail_StopMaxLV;
	return CheckTicket(info) ? eCanStartBattle::Success : eCanStartBattle::Fail_NeedTicket;
}

bool AutoBattleData::CheckTicket(const GameInfo& info) const
{
	const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	if (!stage)
		return false;
	const int64_t need = static_cast<int64_t>(GetStageCost(info, *stage)) * info.BattleOrder.SelectMultipleIndex;
	const int64_t have = GetHaveCount(info, eREWARDTYPE::TICKET, static_cast<int>(stage->CostTicket));
	if (have >= need)
		return true;
	if (stage->CostTicket != eTICKETTYPE::AP || !IsUseAPItem)
		return false;
	// Each such item fills the player up once.
	const ItemTbLRow* refill = info.GameTable->FindItemTbL(eITEMTYPE::TicketCharge);
	const int64_t refills = refill ? GetHaveCount(info, eREWARDTYPE::ITEM, refill->ID) : 0;
	return have + GetMaxTicket(info, eTICKETTYPE::AP) * refills >= need;
}
