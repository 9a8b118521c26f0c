/*
 * Sets the length of a run of repeated battles, counts its refills, words its end, and edits the
 * choices made for it. Waiting units are edited as a fixed array of uids: AutoFillWaitList fills
 * its free entries, and SaveWaitList turns it into units and stores them through
 * GameInfo::Notes(). The toggles change the settings they are given in place, and
 * GetAutoSkillState reads the same settings back for display.
 */
#include "game/rules/RepeatRules.h"

#include "game/base/FLocalizeString.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/rules/Names.h"
#include "game/rules/Stages.h"
#include "game/rules/UnitLists.h"

static constexpr int kNonTicketMaxCount = 1000;

int GetRunCountLimit(const GameInfo& info, int multiple, bool usesTickets)
{
	const int limit = usesTickets ? static_cast<int>(CountTickets(info, eTICKETTYPE::AUTO_BATTLE)) : kNonTicketMaxCount;
	// Rounds down to whole battles: 10 tickets at a multiple of 3 allow 9, and 2 tickets allow 0.
	// `multiple` must not be 0.
	return limit / multiple * multiple;
}

int StepRunCount(int count, int steps, int multiple, int limit)
{
	// The lower bound is applied last and wins over the limit, so a limit of 0 still gives
	// `multiple`. From 6, two steps of 3 with a limit of 9 reach 12 and are cut to 9.
	return std::max(multiple, std::min(count + steps * multiple, limit));
}

const ItemTbLRow* FindAPItem(const GameInfo& info) { return info.GameTable->FindItemTbL(eITEMTYPE::TicketCharge); }

std::optional<int> CountAPItemsNeeded(const GameInfo& info, const StageRow& stage)
{
	const int64_t lack =
		int64_t{ GetStageCost(info, stage) } * info.BattleOrder.SelectMultipleIndex - CountTickets(info, stage.CostTicket);
	if (lack <= 0)
		return 0;
	const ItemTbLRow* item = FindAPItem(info);
	const int64_t refill = GetMaxTicket(info, eTICKETTYPE::AP);
	// AP is the one ticket that the item can refill. The test of `refill` must come before the
	// division below.
	if (stage.CostTicket != eTICKETTYPE::AP || !info.AutoBattleData.IsUseAPItem || !item || refill < 1)
		return std::nullopt;
	// Rounds up, as a part of a refill costs a whole item: a lack of 150 with a refill of 120
	// needs 2.
	const int64_t needed = (lack + refill - 1) / refill;
	return needed <= GetHaveCount(info, eREWARDTYPE::ITEM, item->ID) ? std::optional(static_cast<int>(needed)) : std::nullopt;
}

std::string GetStopMessage(const GameInfo& info, eCanStartBattle reason)
{
	switch (reason)
	{
	case eCanStartBattle::Success:
	case eCanStartBattle::Fail_FinishCount:
		break;
	case eCanStartBattle::Fail_Cancel:
		return info.Texts.GetText("AUTO_BATTLE_Msg_Stop");
	case eCanStartBattle::Fail_StageFail:
		return info.Texts.GetText("AUTO_BATTLE_Msg_StopLose");
	case eCanStartBattle::Fail_NeedTicket:
	{
		const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
		return info.Texts.GetText("AUTO_BATTLE_Msg_StopAP", GetTicketName(info, stage ? stage->CostTicket : eTICKETTYPE::AP));
	}
	case eCanStartBattle::Fail_NeedSlot:
		return info.Texts.GetText("AUTO_BATTLE_Msg_StopSlot");
	case eCanStartBattle::Fail_StopMaxLV:
		return info.Texts.GetText("AUTO_BATTLE_Msg_StopMaxLv");
	}
	return {};
}

// Waiting units -----------------------------------------------------------------------------------------------------------

PickerList ListWaitCandidates(const GameInfo& info, const BattlePlan& plan, const FilterData& filter, bool isDescending)
{
	std::vector<UnitRef> sorted = FilterUnitList(info.UnitList.Items(), filter);
	SortUnitList(info, eUnitSortType::Grade, sorted, !isDescending);
	PickerList list;
	// Both lists keep the sorted order, and the barred units are shown behind all eligible ones.
	for (const UnitRef& unit : sorted)
		if (!plan.deck.IsEquipUnitCheck(unit->UnitUID))
			(MayField(info, plan, *unit) ? list.eligible : list.barred).push_back(unit);
	list.shown = list.eligible;
	list.shown.insert(list.shown.end(), list.barred.begin(), list.barred.end());
	return list;
}

void AutoFillWaitList(WaitingUids& list, const std::vector<UnitRef>& candidates)
{
	// The first free entry is looked up anew for each candidate, so gaps are filled from the front
	// and existing choices stay. A unit that is listed already is passed over, and a full list no
	// longer changes.
	for (const UnitRef& unit : candidates)
		if (const auto free = std::ranges::find(list, 0); free != list.end() && std::ranges::count(list, unit->UnitUID) == 0)
			*free = unit->UnitUID;
}

void SaveWaitList(const GameInfo& info, const BattlePlan& plan, const WaitingUids& list)
{
	// The stored list is emptied first, so entries that are not refilled stay empty. `next` moves
	// only for a unit that is accepted, which closes the gaps, and it cannot pass the end because
	// both arrays have the same size.
	auto& waiting = GameInfo::Notes().AutoBattleData.WaitUnitDataList = {};
	auto next = waiting.begin();
	for (const int64_t uid : list)
		if (UnitRef unit = info.GetUnitData(uid); unit && MayField(info, plan, *unit))
			*next++ = std::move(unit);
}

// Automatic skills and targets ----------------------------------------------------------------------------------------------

eAutoBattleSkillState GetAutoSkillState(const UnitData& unit, const UnitAutoSkillData& settings, int skill, eIconType which)
{
	using enum eIconType;
	const auto place = static_cast<size_t>(skill);
	if (place >= std::min(unit.SKillList.size(), settings.SkillEnableList.size()) ||
		!unit.SKillList[place].IsEnableAutoSkill(unit.Evolution) || (skill == 0 && which != RoundStart))
		return eAutoBattleSkillState::Lock;
	// The two chosen skills are stored counting from 1, with 0 for none: skill 2 is stored as 3.
	// SkillEnableList, against its name, holds true for a skill that is not to be used.
	const bool isOn = which == NotUse ? settings.SkillEnableList[place]
									  : (which == RoundStart ? settings.RoundStartSkillNum : settings.FirstSkillNum) == skill + 1;
	return isOn ? eAutoBattleSkillState::On : eAutoBattleSkillState::Off;
}

void ToggleAutoSkill(UnitAutoSkillData& settings, int skill, eIconType which)
{
	const int number = skill + 1;
	bool& isUnused = settings.SkillEnableList.at(static_cast<size_t>(skill));
	if (which != eIconType::NotUse)
	{
		int& chosen = which == eIconType::RoundStart ? settings.RoundStartSkillNum : settings.FirstSkillNum;
		// Tapping the chosen skill again clears the choice. Choosing one also lifts its unused
		// mark, while clearing leaves that mark as it was.
		chosen = chosen == number ? 0 : number;
		isUnused = isUnused && chosen == 0;
		return;
	}
	isUnused = !isUnused;
	// A skill newly marked as unused loses both roles. Lifting the mark does not give them back.
	for (int* chosen : { &settings.RoundStartSkillNum, &settings.FirstSkillNum })
		if (isUnused && *chosen == number)
			*chosen = 0;
}

bool ToggleAutoTarget(eAutoBattleTargetType& first, eAutoBattleTargetType& second, eAutoBattleTargetType tapped)
{
	constexpr auto kNone = eAutoBattleTargetType::Default;
	std::vector chosen = { first, second };
	std::erase(chosen, kNone);
	if (std::erase(chosen, tapped) == 0)
		chosen.push_back(tapped);
	// Leaves before anything is written, so both priorities stay as they were. Otherwise the list
	// is filled up to two again: removing the first of two leaves the second in front and Default
	// behind it.
	if (chosen.size() > 2)
		return false;
	chosen.resize(2, kNone);
	first = chosen[0];
	second = chosen[1];
	return true;
}
