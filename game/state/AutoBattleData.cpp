/*
 * Runs a series of battles: it swaps waiting units into the deck before each battle, adds up what
 * each one brought, and decides whether another may start. StartBattle opens a series with fresh
 * totals, AddResult then books each finished battle, and CheckCanStart is the question to ask
 * before RestartBattle. The stage and the multiple come from the battle order in GameInfo, so that
 * order has to stay in place for the whole series.
 */
#include "game/state/AutoBattleData.h"

#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/rules/Stages.h"
#include "game/state/GameInfo.h"

#include <algorithm>

// Looks the limit up by the unit's grade. A grade outside the list gives 0, so a unit of level 1
// then counts as unable to grow.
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
	MaxLVUnitList.clear();
	ClearTotals();
}

void AutoBattleData::ClearTotals()
{
	// A cancel left over from the last series has to go too, or CheckCanStart would refuse at
	// once.
	RegistCancel = false;
	CurrentCount = 0;
	APItemCount = 0;
	TotalSpendTicket = 0;
	TotalGold = 0;
	TotalUnitExp = 0;
	TotalUserExp = 0;
	ClearRewardData.clear();
}

// Who fights ----------------------------------------------------------------------------------------------------------

/// The first who waits, can still grow and has no double in the team. If there is nobody, the one at his highest level stays.
void AutoBattleData::LetWaitingStepIn(const GameInfo& info, int maxCount, DeckData& deck)
{
	for (int place = 0; place < DeckData::kPlaces; place++)
	{
		if (place >= maxCount)
		{
			deck.ChangeUnit(place, 0);
			continue;
		}
		// A unit that can still grow keeps its place; an empty place or a fully grown unit is open
		// for a change.
		const UnitRef leaving = info.GetUnitData(deck.UnitUIDList[static_cast<size_t>(place)]);
		if (leaving && CanGrow(info, *leaving))
			continue;
		// Read anew for each place, since an earlier change may have brought in a unit that must
		// not be doubled. The leaving unit is taken out, so a waiting one with the same TableID
		// may replace it.
		std::vector<const UnitData*> others = GetDeckUnits(info, deck);
		std::erase(others, leaving.get());
		const auto waiting = std::ranges::find_if(WaitUnitDataList, [&](const UnitRef& unit) {
			return unit && unit->TableID != 0 && CanGrow(info, *unit) &&
				std::ranges::count(others, unit->TableID, &UnitData::TableID) == 0;
		});
		if (waiting == WaitUnitDataList.end())
			continue;
		deck.ChangeUnit(place, (*waiting)->UnitUID);
		// Emptying the slot keeps the same unit from stepping in twice and leaves the others at
		// their places.
		waiting->reset();
	}
}

void AutoBattleData::StartBattle(const GameInfo& info, int maxCount, DeckData& deck)
{
	RunAutoBattle = true;
	ClearTotals();
	LetWaitingStepIn(info, maxCount, deck);
}

void AutoBattleData::RestartBattle(const GameInfo& info, int maxCount, DeckData& deck)
{
	LetWaitingStepIn(info, maxCount, deck);
	// This can only switch the slips off: once they have run out, later battles go on without
	// them.
	IsUseTicket = IsUseTicket && GetHaveCount(info, eREWARDTYPE::TICKET, static_cast<int>(eTICKETTYPE::AUTO_BATTLE)) > 0;
}

// What it brings ------------------------------------------------------------------------------------------------------

bool AutoBattleData::AddResult(const GameInfo& info, const BattleResultData& result)
{
	if (!result.bStageClear || CurrentCount >= AutoBattleCount)
		return false;
	// One battle may count for several runs, so the sum can pass the goal: 9 of 10 with a multiple
	// of 3 gives 12. That is why the checks use >= and not ==.
	CurrentCount += info.BattleOrder.SelectMultipleIndex;
	if (const StageRow* stage = info.GameTable->FindStage(result.StageID))
		TotalSpendTicket += GetStageCost(info, *stage) * info.BattleOrder.SelectMultipleIndex;

	// The rewards come from GameInfo and not from the result, so this has to run while RewardList
	// still holds those of this battle. Gold is summed up; the rest is listed one by one.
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
		// The unit is looked up only if its level rose, so one that was already at the top isn't
		// listed as newly grown. The UID check prevents a second entry.
		const UnitRef unit = exp.BeforeLv < exp.AfterLv ? info.GetUnitData(exp.UID) : nullptr;
		if (unit && exp.AfterLv >= HighestLevelOf(info, *unit) &&
			std::ranges::count(MaxLVUnitList, exp.UID, [](const UnitRef& other) { return other->UnitUID; }) == 0)
			MaxLVUnitList.push_back(unit);
	}
	TotalUserExp += std::max(0, result.UserExpData.AfterExp - result.UserExpData.BeforeExp);
	return true;
}

// Whether it goes on --------------------------------------------------------------------------------------------------

eCanStartBattle AutoBattleData::CheckCanStart(const GameInfo& info) const
{
	// The first reason that applies is the one reported, so the order matters: a cancel hides a
	// finished count, and tickets come last.
	if (RegistCancel)
		return eCanStartBattle::Fail_Cancel;
	if (CurrentCount >= AutoBattleCount)
		return eCanStartBattle::Fail_FinishCount;
	if (!IsCheckLimit(info, eREWARDTYPE::UNIT, 0, 0, false) || !IsCheckLimit(info, eREWARDTYPE::ARTIFACT, 0, 0, false))
		return eCanStartBattle::Fail_NeedSlot;

	const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	const DeckRef deck = stage ? info.GetDeckData(stage->DeckID) : nullptr;
	const auto canGrow = [&info](const auto& unit) { return unit && CanGrow(info, *unit); };
	// Without a stage or deck nobody counts as growing here, and the waiting units alone decide
	// about the stop.
	const bool growsInDeck = deck && std::ranges::any_of(GetDeckUnits(info, *deck), canGrow);
	if (IsStopMaxLV && !growsInDeck && std::ranges::none_of(WaitUnitDataList, canGrow))
		return eCanStartBattle::Fail_StopMaxLV;
	return CheckTicket(info) ? eCanStartBattle::Success : eCanStartBattle::Fail_NeedTicket;
}

bool AutoBattleData::CheckTicket(const GameInfo& info) const
{
	const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	if (!stage)
		return false;
	// Widened before the multiplication, so that a large product doesn't overflow an int.
	const int64_t need = static_cast<int64_t>(GetStageCost(info, *stage)) * info.BattleOrder.SelectMultipleIndex;
	const int64_t have = GetHaveCount(info, eREWARDTYPE::TICKET, static_cast<int>(stage->CostTicket));
	if (have >= need)
		return true;
	if (stage->CostTicket != eTICKETTYPE::AP || !IsUseAPItem)
		return false;
	// Each such item fills the player up once.
	const ItemTbLRow* refill = info.GameTable->FindItemTbL(eITEMTYPE::TicketCharge);
	const int64_t refills = refill ? GetHaveCount(info, eREWARDTYPE::ITEM, refill->ID) : 0;
	// With 20 in hand, a maximum of 50 and two items, 120 are within reach, which covers a need of
	// 90.
	return have + GetMaxTicket(info, eTICKETTYPE::AP) * refills >= need;
}
