/*
 * Plans what a unit should wear and what forging, levelling and slots cost, without changing the
 * player's own data. PlanEquip is the common gate: it says whether a unit can put an artifact on
 * and at what price, and the searches for free parts, outfits, promising artifacts and wearers all
 * filter by its step. Comparisons dress a copy of the unit, renew its active sets and measure the
 * power again. The outfit search runs on Wardrobe, which first collects candidates and then
 * improves a copy until nothing helps. The rest are small calculations for sliders, recipes and
 * prices.
 */
#include "game/rules/ArtifactPlans.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"
#include "game/base/Utility.h"
#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Locks.h"
#include "game/rules/UnLock.h"
#include "game/state/ItemData.h"
#include "game/state/UnitStatSheet.h"

#include <cmath>
#include <map>

std::vector<ArtifactRef> ListArtifacts(const GameInfo& info, const FilterData& filter, const ArtifactListing& how)
{
	std::vector<ArtifactRef> list = FilterArtifactList(info, info.ArtifactList.Items(), filter);
	// Artifacts without table data have to go first, because the module partition below reads that
	// data unchecked.
	std::erase_if(list, [&how](const ArtifactRef& artifact) {
		return !artifact->TableData || (!how.withWorn && artifact->EquipUnitUID > 0) ||
			(how.part != eArtifactType::NONE && artifact->TableData->Parts != how.part);
	});
	SortArtifactList(static_cast<eArtifactSortType>(filter.SortType), list, how.isAscending);
	// Each stable partition keeps the order made before it, so the last one weighs most. For
	// modules the list runs: fitting and worn, fitting and free, unfitting and worn, unfitting and
	// free, each part sorted as the filter asks.
	std::stable_partition(list.begin(), list.end(), [](const ArtifactRef& artifact) { return artifact->EquipUnitUID > 0; });
	if (IsModule(how.part))
		std::stable_partition(list.begin(), list.end(),
			[&how](const ArtifactRef& artifact) { return artifact->TableData->Disposition == how.suits; });
	return list;
}

std::string GetMainStatText(const GameInfo& info, eArtifactType part)
{
	// The first row of the part speaks for all of them: only its group of main options is listed.
	const ArtifactsRow* core = info.GameTable->FindArtifacts([part](const ArtifactsRow& row) { return row.Parts == part; });
	if (!core)
		return {};
	std::vector<std::string> names;
	// Duplicates are found by the translated text, so two option types that read alike appear
	// once.
	for (const ArtifactsRndOptRow* option :
		info.GameTable->FindAllArtifactsRndOpt([core](const ArtifactsRndOptRow& row) { return row.Group == core->MainOptID; }))
		if (std::string name = info.Texts.GetText(EnumText(option->OptType)); std::ranges::count(names, name) == 0)
			names.push_back(std::move(name));
	return info.Texts.GetText("CTbl_Artifacts_BasicStat", Join(names, " / "));
}

std::vector<ItemRef> ListItems(const GameInfo& info)
{
	std::vector<ItemRef> list;
	const auto add = [&](int id) {
		if (const ItemRef item = info.GetItemData(id); item && item->Count > 0)
			AddUnique(list, item);
	};
	// The goods table comes first and so decides the order; the item table then adds what is left.
	// AddUnique keeps an item that stands in both from appearing twice.
	for (const ClientGoodsRow& row : info.GameClientTable->Goodss)
		if (row.ProductType == eREWARDTYPE::ITEM)
			add(row.ProductIndex);
	for (const ItemTbLRow& row : info.GameTable->ItemTbLs)
		add(row.ID);
	return list;
}

bool IsWrongDisposition(const UnitData& unit, const ArtifactData& artifact)
{
	return artifact.TableData && unit.TableData && IsModule(artifact.TableData->Parts) &&
		artifact.TableData->Disposition != unit.TableData->Disposition;
}

ArtifactRef GetWornArtifact(const GameInfo& info, const UnitData& unit, eArtifactType part)
{
	return GetArtifactSlot(part) < unit.EquipArtifacts.size() ? info.GetArtifactData(unit.EquipArtifacts[GetArtifactSlot(part)])
															  : nullptr;
}

// Where three pieces of the set are worn, a fourth into another slot gives 4, but one that
// replaces a piece of the same set leaves 3. The artifact must have table data.
int CountSetPiecesWith(const GameInfo& info, const UnitData& unit, const ArtifactData& artifact)
{
	const ArtifactRef worn = GetWornArtifact(info, unit, artifact.TableData->Parts);
	return GetUnitArtifactSetCount(info, artifact.SetType, unit) + (worn && worn->SetType == artifact.SetType ? 0 : 1);
}

/// The unit with the artifact in place of the one that it wears.
static UnitData DressWith(const GameInfo& info, const UnitData& unit, const ArtifactData& artifact)
{
	UnitData dressed = unit;
	// A part without a slot throws here, so callers have to know that the unit has one. The active
	// sets are renewed afterwards, since they depend on what is worn.
	dressed.EquipArtifacts.at(GetArtifactSlot(artifact.TableData->Parts)) = artifact.ArtifactUID;
	SetUnitActiveArtifactSet(info, dressed);
	return dressed;
}

int ComparePowerAtLevel(const GameInfo& info, const UnitData& unit, const ArtifactData& artifact, int level)
{
	ArtifactData raised = artifact;
	raised.Level = level;
	if (raised.MainOpt)
		raised.MainOpt->OptValue = GetArtifactLevelMainOptValue(info, artifact, level);
	UnitStatSheet sheet(info);
	// The present power is taken before the sheet learns of the raised copy, so that the copy
	// cannot affect it. The copy differs from the artifact only in level and main option; its sub
	// options stay as they are.
	const int power = sheet.PowerOf(unit);
	sheet.Imagine(raised);
	return sheet.PowerOf(DressWith(info, unit, artifact)) - power;
}

ArtifactGain CompareArtifact(const GameInfo& info, const UnitData& unit, const ArtifactData& artifact)
{
	if (!artifact.TableData || GetArtifactSlot(artifact.TableData->Parts) >= unit.EquipArtifacts.size())
		return {};
	const UnitData dressed = DressWith(info, unit, artifact);

	ArtifactGain change{ dressed.GetUnitPower(info) - unit.GetUnitPower(info), dressed.GetAllTotalStats(info) };
	const BattleStats before = unit.GetAllTotalStats(info);
	// The stats start as the totals of the dressed unit, and taking away the old ones leaves the
	// difference, negative where the unit would lose.
	for (size_t i = 0; i < before.size(); i++)
		change.stats[i] -= before[i];
	return change;
}

// The checks run from what rules the artifact out to what it costs. Taking off the replaced one
// and taking this one from its wearer are charged separately: fees of 100 and 300 make a takeover
// cost 400. Missing table data, of the artifact or its wearer, gives an empty plan.
EquipPlan PlanEquip(const GameInfo& info, const UnitData& unit, const ArtifactData& artifact)
{
	if (!artifact.TableData)
		return {};
	if (IsCheckArtifactSlotLock(info, unit.Evolution, artifact.TableData->Parts) >= 0)
		return { .step = EquipPlan::NeedsEvolution };
	if (IsWrongDisposition(unit, artifact))
		return { .step = EquipPlan::WrongDisposition };

	const ArtifactRef replaced = GetWornArtifact(info, unit, artifact.TableData->Parts);
	const int cost = replaced ? GetUnEquipCost(info, replaced->Grade) : 0;
	if (artifact.EquipUnitUID < 1)
		return { replaced ? EquipPlan::Swap : EquipPlan::PutOn, cost, replaced };
	const UnitRef wearer = info.GetUnitData(artifact.EquipUnitUID);
	if (!wearer || !wearer->TableData)
		return {};
	return { EquipPlan::TakeOver, cost + GetUnEquipCost(info, artifact.Grade), replaced, wearer };
}

std::set<eArtifactType> ListPartsToFill(const GameInfo& info, const UnitData& unit)
{
	std::set<eArtifactType> parts;
	for (const ArtifactRef& artifact : info.ArtifactList)
		if (PlanEquip(info, unit, *artifact).step == EquipPlan::PutOn)
			parts.insert(artifact->TableData->Parts);
	return parts;
}

eArtifactType FindPartToFill(const GameInfo& info, const UnitData& unit)
{
	const std::set<eArtifactType> parts = ListPartsToFill(info, unit);
	// The set is sorted, so this is the part with the lowest enum value.
	return parts.empty() ? eArtifactType::NONE : *parts.begin();
}

namespace
{

/// Tries on what a unit could wear. Of equal parts of one set only the strongest counts.
class Wardrobe
{
public:
	Wardrobe(const GameInfo& info, const UnitData& unit, bool mayReplace)
		: _info(info), _unit(unit), _sheet(info), _power(_sheet.PowerOf(unit))
	{
		// Each candidate is tried on alone in place of what the slot holds now, and the best for
		// each slot and set is kept. Values start at 0, so one worth no more than that is never
		// taken.
		std::map<std::pair<size_t, eArtifactSetType>, int64_t> most;
		for (const ArtifactRef& core : info.ArtifactList)
		{
			if (core->EquipUnitUID != 0)
				continue;
			const EquipPlan::eStep step = PlanEquip(info, unit, *core).step;
			if (step != EquipPlan::PutOn && !(mayReplace && step == EquipPlan::Swap))
				continue;
			const size_t slot = GetArtifactSlot(core->TableData->Parts);
			UnitData dressed = unit;
			dressed.EquipArtifacts[slot] = core->ArtifactUID;
			if (int64_t& value = most[{ slot, core->SetType }]; ValueOf(dressed) > value)
			{
				value = ValueOf(dressed);
				_cores[slot][core->SetType] = core->ArtifactUID;
			}
		}
	}

	/// The power in thousandths, and more for each star, which makes little difference on the first levels and a large one later.
	/// Each core that has to be taken off, for gold, must bring a hundredth of what the unit has now, and a fifth of that for
	/// each level that was paid for and is lost, or many stars more.
	int64_t ValueOf(UnitData& dressed)
	{
		// Apart from kManyStars, these are thousandths of the unit's present power. At a power of
		// 5000, a star is worth 30 points and taking a core off costs 50. Replacing a core of
		// level 12 by one of level 2 costs 10 + 2 * 10 = 30 thousandths, or 150 points. A core
		// with at least two stars more than the worn one goes free of that charge.
		constexpr int kStar = 6, kManyStars = 2, kPrice = 10, kPaidLevel = 2;
		SetUnitActiveArtifactSet(_info, dressed);
		int64_t more = 0;
		for (size_t slot = 0; slot < dressed.EquipArtifacts.size(); slot++)
		{
			// The charge is measured against what the unit really wears, not against an earlier
			// step of the search.
			const ArtifactRef worn = _info.GetArtifactData(_unit.EquipArtifacts[slot]);
			const ArtifactRef core = _info.GetArtifactData(dressed.EquipArtifacts[slot]);
			more += core ? kStar * core->Grade : 0;
			if (worn && core != worn && (!core || core->Grade < worn->Grade + kManyStars))
				more -= kPrice + kPaidLevel * std::max(worn->Level - (core ? core->Level : 0), 0);
		}
		return int64_t{ 1000 } * _sheet.PowerOf(dressed) + more * _power;
	}

	/// All that there is of one set.
	void PutOn(UnitData& dressed, eArtifactSetType set) const
	{
		// Slots without a core of this set keep what they hold. The active sets are not renewed
		// until the next ValueOf.
		for (const auto& [slot, cores] : _cores)
			if (const auto core = cores.find(set); core != cores.end())
				dressed.EquipArtifacts[slot] = core->second;
	}

	/// Anything into the slots that are still empty, and then slot by slot what is better.
	void Improve(UnitData& dressed)
	{
		// The first core is only a start, which the rounds below may replace. No slot in _cores is
		// without one, as slots are added together with their first core.
		for (const auto& [slot, cores] : _cores)
			if (dressed.EquipArtifacts[slot] == 0)
				dressed.EquipArtifacts[slot] = cores.begin()->second;
		int64_t value = ValueOf(dressed);
		const auto tryOn = [&](size_t slot, int64_t core) {
			const int64_t worn = std::exchange(dressed.EquipArtifacts[slot], core);
			if (const int64_t other = ValueOf(dressed); other > value)
			{
				value = other;
				return true;
			}
			dressed.EquipArtifacts[slot] = worn;
			return false;
		};
		// Rounds repeat until one of them changes nothing. Each accepted change raises the value,
		// so the search cannot go in circles.
		for (bool isBetter = true; std::exchange(isBetter, false);)
			for (const auto& [slot, cores] : _cores)
			{
				// The unit's own core is tried too, as _cores holds only those that nobody wears;
				// without it, a slot could not return to what it had.
				isBetter |= _unit.EquipArtifacts[slot] != 0 && tryOn(slot, _unit.EquipArtifacts[slot]);
				for (const auto& [set, core] : cores)
					isBetter |= tryOn(slot, core);
			}
	}

private:
	const GameInfo& _info;
	const UnitData& _unit;
	// Has to stand before _power, whose initialiser already uses it: members are initialised in
	// the order of declaration.
	UnitStatSheet _sheet;
	int64_t _power;                                               // as it is dressed now
	std::map<size_t, std::map<eArtifactSetType, int64_t>> _cores; // by slot
};

} // namespace

std::vector<ArtifactRef> FindBestOutfit(const GameInfo& info, const UnitData& unit, bool mayReplace)
{
	Wardrobe wardrobe(info, unit, mayReplace);
	UnitData best = unit;
	wardrobe.Improve(best);
	// Going slot by slot can stall where a single piece of a set does not pay, so each set is also
	// put on as a whole and improved from there. This repeats until a pass over all sets brings
	// nothing more.
	for (int64_t before = 0, most = wardrobe.ValueOf(best); std::exchange(before, most) < most;)
		for (const ArtifactsSetRow& set : info.GameTable->ArtifactsSets) // which helps only once it is whole
		{
			UnitData dressed = best;
			wardrobe.PutOn(dressed, static_cast<eArtifactSetType>(set.ID));
			wardrobe.Improve(dressed);
			// ValueOf also renews the active sets, which a rejected try in Improve may have left
			// wrong. It has to run before the copy to best, whose power is read at the end.
			if (const int64_t value = wardrobe.ValueOf(dressed); value > most)
			{
				most = value;
				best = dressed;
			}
		}
	std::vector<ArtifactRef> changed;
	if (best.GetUnitPower(info) < unit.GetUnitPower(info))
		return changed; // more stars, for which nobody pays to be weaker
	for (size_t slot = 0; slot < best.EquipArtifacts.size(); slot++)
		if (best.EquipArtifacts[slot] != unit.EquipArtifacts[slot])
			changed.push_back(info.GetArtifactData(best.EquipArtifacts[slot]));
	return changed;
}

ArtifactRef FindPromisingArtifact(const GameInfo& info, const UnitData& unit)
{
	constexpr int kWorthIt = 100; // a hundredth of the unit's power
	ArtifactRef best;
	// A unit with a power of 5000 needs a gain of more than 50.
	int most = unit.GetUnitPower(info) / kWorthIt;
	for (const ArtifactRef& artifact : info.ArtifactList)
	{
		const EquipPlan plan = PlanEquip(info, unit, *artifact);
		// The step is tested before the replaced artifact is read, since only a swap is sure to
		// have one. Artifacts already at the worn one's level or above are passed over.
		if (artifact->EquipUnitUID != 0 || plan.step != EquipPlan::Swap || plan.replaced->Level <= artifact->Level)
			continue;
		if (const int gain = ComparePowerAtLevel(info, unit, *artifact, plan.replaced->Level); gain > most)
		{
			most = gain;
			best = artifact;
		}
	}
	return best;
}

// Only a free artifact and an empty, open slot give PutOn, so one that is already worn finds
// nobody. Of equally strong units the first in the list wins.
UnitRef FindUnitToWear(const GameInfo& info, const ArtifactData& artifact)
{
	UnitRef strongest;
	int most = INT_MIN;
	for (const UnitRef& unit : info.UnitList)
		if (PlanEquip(info, *unit, artifact).step == EquipPlan::PutOn)
			if (const int power = unit->GetUnitPower(info); power > most)
			{
				most = power;
				strongest = unit;
			}
	return strongest;
}

// The number of improving levels is the number of sub options an artifact can have. With four such
// levels and two options filled, the answer is 2; once all are filled, it is -1.
int FindSubNoneOption(const GameConfig& config, const ArtifactData& artifact)
{
	for (size_t i = 0; i < config.ArtifactsSubOptAddLevel.size(); i++)
		if (i >= artifact.SubOptList.size() || artifact.SubOptList[i].OptType == eArtifactsOptType::NONE)
			return static_cast<int>(i);
	return -1;
}

int64_t GetAverageLevelUpCost(const GameInfo& info, const ArtifactData& artifact, int target, bool isGuaranteed)
{
	ArtifactData core = artifact;
	double cost = 0;
	for (; core.Level < target; core.Level++)
	{
		const int chance = isGuaranteed ? 100 : std::clamp(ValueAt(info.GameConfig.ArtifactsLvUpRateByLevel, core.Level), 1, 100);
		// At a chance of 40 percent, a level takes 2.5 tries on average, so a price of 1000 counts
		// as 2500. The lower limit of 1 keeps the division valid, and rounding waits until the sum
		// is complete.
		cost += GetArtifactLevelUpCost(info, core, core.Level, isGuaranteed) * 100.0 / chance;
	}
	return std::llround(cost);
}

std::array<ItemNeed, 4> GetItemNeeds(const ItemReqListRow& recipe)
{
	return { { { recipe.ItemID1, recipe.Count1 }, { recipe.ItemID2, recipe.Count2 }, { recipe.ItemID3, recipe.Count3 },
		{ recipe.ItemID4, recipe.Count4 } } };
}

static int CountForges(const GameInfo& info, std::span<const ItemNeed> needs)
{
	int64_t count = kMaxForgeCount;
	// The scarcest item decides: 7 pieces at 3 each allow 2 forges. Unused places in the recipe
	// are skipped, which also avoids dividing by zero.
	for (const ItemNeed& need : needs)
		if (need.id > 0 && need.count > 0)
			count = std::min(count, GetHaveCount(info, eREWARDTYPE::ITEM, need.id) / need.count);
	return static_cast<int>(count);
}

int GetMaxForgeCount(const GameInfo& info, std::span<const ItemNeed> needs) { return std::max(CountForges(info, needs), 1); }

// The result is the best single recipe, not a sum over recipes. It can be 0, unlike that of
// GetMaxForgeCount.
int CountForgeableCores(const GameInfo& info)
{
	if (!IsCheckContentOpen(info, EnumName(eScreen::ForgePopup), false))
		return 0;
	int most = 0;
	for (const ForgeRow& recipe : info.GameTable->Forges)
		if (const ItemReqListRow* needs = IsModule(recipe.PartsBtn) ? nullptr : info.GameTable->FindItemReqList(recipe.ItemReqID))
			most = std::max(most, CountForges(info, GetItemNeeds(*needs)));
	return most;
}

// With the default rounding mode, halves go to the even number, so half of 5 gives 2. A share of 0
// still gives 1. maxCount must be at least 1, or the limits of the clamp would cross.
int GetSliderCount(float share, int maxCount)
{
	return std::clamp(static_cast<int>(std::nearbyint(share * static_cast<float>(maxCount))), 1, maxCount);
}

std::vector<const SelectCostRow*> GetSlotRungs(const GameInfo& info, int group, int size)
{
	return info.GameTable->FindAllSelectCost([=](const SelectCostRow& row) { return row.Group == group && row.Index > size; });
}

// Adds up the first `count` rungs: prices of 10, 20 and 30 make 30 for two slots. The kinds of
// currency come from the first rung alone, so all rungs must share them. A count beyond the end
// takes every rung, and so would a negative one.
std::array<RewardData, 2> GetSlotPrices(std::span<const SelectCostRow* const> rungs, int count)
{
	if (rungs.empty())
		return {};
	const SelectCostRow& first = *rungs.front();
	std::array prices = { RewardData(static_cast<eREWARDTYPE>(first.CostType1), first.CostIndex1, 0),
		RewardData(static_cast<eREWARDTYPE>(first.CostType2), first.CostIndex2, 0) };
	for (const SelectCostRow* rung : rungs.first(std::min(rungs.size(), static_cast<size_t>(count))))
	{
		prices[0].Value += rung->CostValue1;
		prices[1].Value += rung->CostValue2;
	}
	return prices;
}
