/*
 * Filters, sorts and prices cores, works out what a main option is worth at a level, and finds the
 * sets that a unit wears whole. The lists turn a core into button numbers or sort keys. Prices
 * start from tables of GameConfig, and those for levelling and taking off also go through an
 * account option. Apart from the order of a sorted list, the only thing written is a unit's
 * ActiveArtifactSetList, which has to be worked out again after its cores change.
 */
#include "game/rules/Artifacts.h"

#include "game/base/FLocalizeString.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Filters.h"
#include "game/rules/SortByKeys.h"
#include "game/rules/UnitStats.h"
#include "game/state/GameInfo.h"

#include <algorithm>

/// 0 for a core that the tables do not know.
static int PartOf(const ArtifactData& core) { return core.TableData ? static_cast<int>(core.TableData->Parts) : 0; }

// Lists ---------------------------------------------------------------------------------------------------------------

eFilter GetSubOptionFilter(eArtifactsOptType type, int value)
{
	if (value < 1)
		return eFilter::None;
	switch (type)
	{
	case eArtifactsOptType::HP_RATE:
		return eFilter::Filter_1;
	case eArtifactsOptType::ATK_RATE:
		return eFilter::Filter_2;
	case eArtifactsOptType::DEF_RATE:
		return eFilter::Filter_3;
	case eArtifactsOptType::SPD: // as some weapons give it
	case eArtifactsOptType::SPD_RATE:
		return eFilter::Filter_4;
	case eArtifactsOptType::CRI_RATE:
		return eFilter::Filter_5;
	case eArtifactsOptType::CRI_DMG:
		return eFilter::Filter_6;
	case eArtifactsOptType::CRI_RES:
		return eFilter::Filter_7;
	case eArtifactsOptType::ACC:
		return eFilter::Filter_8;
	case eArtifactsOptType::EVD:
		return eFilter::Filter_9;
	default:
		return eFilter::None;
	}
}

/// Sets have their buttons in the order of their table.
static bool PassesSetFilter(const GameInfo& info, const ArtifactData& core, eFilter mask)
{
	// With no button pressed even a core without a table row passes; with one pressed, a core
	// whose set has no row is dropped.
	if (mask == eFilter::None)
		return true;
	const auto& sets = info.GameTable->ArtifactsSets;
	const ArtifactsSetRow* set = core.TableData ? sets.Find(core.TableData->SetID) : nullptr;
	// The button follows from the row's position, not from its SetID: the third row gives 2 + 1 =
	// 3. Reordering the table therefore moves the buttons.
	return set && PassesFilter(mask, static_cast<int>(set - sets.begin()) + 1);
}

static bool PassesOptionFilter(const ArtifactData& core, eFilter mask)
{
	// An empty mask has to be asked about first, as a core without side options would fail any_of.
	// Otherwise one matching option is enough.
	return mask == eFilter::None ||
		std::any_of(core.SubOptList.begin(), core.SubOptList.end(), [mask](const ArtifactOptData& option) {
			return static_cast<int>(mask) & static_cast<int>(GetSubOptionFilter(option.OptType, option.OptValue));
		});
}

std::vector<ArtifactRef> FilterArtifactList(const GameInfo& info, std::span<const ArtifactRef> cores, const FilterData& filter)
{
	std::vector<ArtifactRef> passed;
	// The cores that pass keep their order. Each reference is followed without a test, so the span
	// must hold no null.
	for (const ArtifactRef& core : cores)
		if (PassesFilter(filter.Grade(), core->Grade) && PassesFilter(filter.Rarity(), core->Rarity) &&
			PassesFilter(filter.CorePartType(), PartOf(*core)) && PassesSetFilter(info, *core, filter.CoreSetType()) &&
			PassesOptionFilter(*core, filter.CoreSubOption()))
			passed.push_back(core);
	return passed;
}

// The keys start with what the type asks for and fall back on the other traits. Apart from _MAX_,
// which gives no keys, all end in the UID, so cores with different UIDs don't tie. The part is
// negated: 1 becomes -1, which is greater than the -2 of the next part.
static SortKeys KeysOf(const ArtifactData& core, eArtifactSortType type)
{
	const int part = -PartOf(core); // the first part stands first where the best does
	switch (type)
	{
	case eArtifactSortType::PartType:
		return { part, core.Grade, core.Rarity, core.Level, core.TableID, core.ArtifactUID };
	case eArtifactSortType::Grade:
		return { core.Grade, part, core.Rarity, core.Level, core.TableID, core.ArtifactUID };
	case eArtifactSortType::Rarity:
		return { core.Rarity, part, core.Grade, core.Level, core.TableID, core.ArtifactUID };
	case eArtifactSortType::Upgrade:
		return { core.Level, part, core.Grade, core.Rarity, core.TableID, core.ArtifactUID };
	case eArtifactSortType::UID:
		return { core.ArtifactUID };
	case eArtifactSortType::_MAX_:
		break;
	}
	return {};
}

void SortArtifactList(eArtifactSortType type, std::vector<ArtifactRef>& cores, bool isAscending)
{
	SortByKeys(cores, isAscending, [type](const ArtifactData& core) { return KeysOf(core, type); });
}

// Options -------------------------------------------------------------------------------------------------------------

std::string GetArtifactOptName(const GameInfo& info, const ArtifactOptData& option)
{
	return info.Texts.GetText(EnumText(option.OptType));
}

std::string GetArtifactOptValueStr(const ArtifactOptData* option)
{
	return option ? GetStatString(option->OptType, option->OptValue, false) : std::string();
}

int GetArtifactLevelMainOptValue(const GameInfo& info, const ArtifactData& core, int level)
{
	if (!core.MainOpt || !core.TableData)
		return 0;
	const auto* option = info.GameTable->FindArtifactsRndOpt([&core](const ArtifactsRndOptRow& row) {
		return row.Group == core.TableData->MainOptID && row.Grade == core.Grade && row.OptType == core.MainOpt->OptType;
	});
	if (!option) // better no gain than a core that loses what it has
		return core.MainOpt->OptValue;
	const GameConfig& config = info.GameConfig;
	// The number of entries is the highest level. From there on Max is given outright, so the
	// result doesn't hang on whether weight and level multiply to exactly 1.
	if (level >= static_cast<int>(config.ArtifactsOptSlotCntByLevel.size()))
		return option->Max;
	const auto range = static_cast<float>(option->Max - option->Min);
	// Below that, each level adds the same share of the range, and fractions are dropped: Min 10,
	// Max 25, weight 0.1 and level 3 give 10 + 4.5, so 14.
	return TruncateToInt(
		config.ArtifactsLvUpMainOptAddWeight * range * static_cast<float>(level) + static_cast<float>(option->Min));
}

// Prices --------------------------------------------------------------------------------------------------------------

int GetArtifactLevelUpCost(const GameInfo& info, const ArtifactData& core, int level, bool isGuaranteed)
{
	const GameConfig& config = info.GameConfig;
	const auto base = static_cast<float>(ValueAt(config.ArtifactsLvUpCostBaseByGrade, core.Grade));
	const auto steps = static_cast<float>(level);
	// The price grows with the square of the level, and level 0 costs just the base. With base
	// 100, AddInt 0.5 and AddRoot 0.1, level 2 costs 100 + 100 + 40 = 240.
	float cost = config.ArtifactsLvUpCostAddInt * base * steps + base + config.ArtifactsLvUpCostAddRoot * base * steps * steps;
	if (PartOf(core) >= static_cast<int>(eArtifactType::Ring))
		cost *= config.ArtifactsLvUpCostWeightAccessory;
	// Chances go by the level that the core has, whichever level the price is for.
	const int chance = ValueAt(config.ArtifactsLvUpRateByLevel, core.Level);
	// A sure success costs what the tries would cost on average, times a rate: 240 at a chance of
	// 40 becomes 600 before that rate. A chance of 100 needs no surcharge, and 0 would divide by
	// zero.
	if (isGuaranteed && 0 < chance && chance < 100)
		cost = cost / (static_cast<float>(chance) * 0.01f) * config.ArtifactsLvUpFixCostRate;
	// The fraction goes before the account's factor, and the result is rounded up after it: 241.6
	// with a factor of 0.75 becomes 241, then 180.75, then 181.
	return CeilToInt(
		static_cast<float>(FloorToInt(cost)) * GetAccountOptionValue(info, eAccountOptionType::AODn_Equip_LvUpCost, 0));
}

int GetUnEquipCost(const GameInfo& info, int grade)
{
	const auto price = static_cast<float>(ValueAt(info.GameConfig.ArtifactsUnEquipPriceByGrade, grade));
	return CeilToInt(GetAccountOptionValue(info, eAccountOptionType::AODn_Equip_UnEquipPrice, 0) * price);
}

int GetArtifactSellPrice(const GameInfo& info, const ArtifactData& core)
{
	const auto price = static_cast<float>(core.TableData ? core.TableData->BasePrice : 0);
	// Only the final product is cut to whole gold: factors 1.5 and 1.25 on a price of 100 give
	// 187.5, so 187.
	return TruncateToInt(ClampedValueAt(info.GameConfig.ArtifactsSellPriceByGrade, core.Grade) * price *
		ClampedValueAt(info.GameConfig.ArtifactsSellPriceByRarity, core.Rarity));
}

// Sets ----------------------------------------------------------------------------------------------------------------

/// The second accessory belongs to no set.
static constexpr size_t kPartsOfSets = 7;

// Slots without a positive UID and UIDs that ArtifactList doesn't hold are passed over, so the
// callback needs no test for null.
template <class Use>
static void ForEachCoreOfSets(const GameInfo& info, const UnitData& unit, const Use& use)
{
	for (size_t part = 0; part < kPartsOfSets; part++)
		if (const ArtifactData* core =
				unit.EquipArtifacts[part] > 0 ? info.ArtifactList.Look(unit.EquipArtifacts[part]) : nullptr)
			use(*core);
}

void SetUnitActiveArtifactSet(const GameInfo& info, UnitData& unit)
{
	std::array<int, static_cast<size_t>(eArtifactSetType::_MAX_)> worn{};
	ForEachCoreOfSets(info, unit, [&worn](const ArtifactData& core) {
		// A negative type turns into a huge number here, so this one comparison keeps out types on
		// both sides of the array.
		if (const auto set = static_cast<size_t>(core.SetType); set < worn.size())
			worn[set]++;
	});

	// The list is built anew each time; without this a second call would add the sets again.
	unit.ActiveArtifactSetList.clear();
	for (int set = 1; set < static_cast<int>(worn.size()); set++)
	{
		const int count = worn[static_cast<size_t>(set)];
		const ArtifactsSetRow* row = count > 0 ? info.GameTable->FindArtifactsSet(set) : nullptr;
		// A set is entered once for each time it is whole: with SetReqCnt 2, four cores enter it
		// twice and three once. The test also keeps a 0 out of the division.
		if (row && row->SetReqCnt > 0)
			unit.ActiveArtifactSetList.insert(unit.ActiveArtifactSetList.end(), static_cast<size_t>(count / row->SetReqCnt),
				static_cast<eArtifactSetType>(set));
	}
}

void SetUnitActiveArtifactSet(GameInfo& info, int64_t unitUid)
{
	if (UnitData* unit = info.UnitList.Look(unitUid))
		SetUnitActiveArtifactSet(info, *unit);
}

int GetUnitArtifactSetCount(const GameInfo& info, eArtifactSetType set, const UnitData& unit)
{
	int count = 0;
	ForEachCoreOfSets(info, unit, [&](const ArtifactData& core) { count += core.SetType == set; });
	return count;
}

int GetUnitArtifactSetCount(eArtifactSetType set, std::span<const ArtifactRef> cores)
{
	// Null references are skipped. Unlike the count for a unit, this one doesn't look at places,
	// so a core of the last part counts too if it has the set.
	return static_cast<int>(
		std::count_if(cores.begin(), cores.end(), [set](const ArtifactRef& core) { return core && core->SetType == set; }));
}

// Pictures ------------------------------------------------------------------------------------------------------------

std::string GetArtifactSetTypeSprName(eArtifactSetType set) { return "EquipmentSet_" + EnumText(set); }

template <size_t N>
static std::string_view NameOf(const std::string_view (&names)[N], eArtifactType part)
{
	// A part of 0 wraps around to the largest size_t, so the one comparison below covers it as
	// well as parts beyond the names.
	const auto index = static_cast<size_t>(part) - 1;
	return index < N ? names[index] : std::string_view();
}

std::string_view GetCorePartsSprName(eArtifactType part)
{
	static constexpr std::string_view kNames[] = { "ico_Core_Power_Alpha", "ico_Core_Health_Alpha", "ico_Core_Shield_Alpha",
		"ico_Core_Power_Beta", "ico_Core_Health_Beta", "ico_Core_Shield_Beta", "ico_Core_Module_Alpha", "ico_Core_Module_Beta" };
	return NameOf(kNames, part);
}

std::string_view GetArtifactDefaultSprName(eArtifactType part)
{
	static constexpr std::string_view kNames[] = { "ico_Equipment_Weapon", "ico_Equipment_Head", "ico_Equipment_Shield",
		"ico_Equipment_Hand", "ico_Equipment_Body", "ico_Equipment_Shoes", "ico_Equipment_Acce1", "ico_Equipment_Acce2" };
	return NameOf(kNames, part);
}

Color GetArtifactDefaultSprColor(eArtifactType) { return Color::FromHex("#9EA1C4B2"); }
