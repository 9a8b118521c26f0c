/*
 * Works out the nine statistics of a unit and keeps the share of each source apart. The
 * constructor reads the rates that hold for the whole account, and the rest is looked up when a
 * unit first needs it and then kept by table row, element, disposition or class. For each unit,
 * what it has by itself is finished first, and every rate is taken from that alone, so no source
 * raises another. Results are as old as the sheet: a change in the account needs a new one.
 */
#include "game/state/UnitStatSheet.h"

#include "engine/core/Math.h"
#include "game/rules/Arena.h"
#include "game/rules/School.h"
#include "game/rules/UnitStats.h"
#include "game/state/ArenaData.h"
#include "game/state/BookData.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"

static constexpr size_t kHP = static_cast<size_t>(eBattleStats::HP);
static constexpr size_t kATK = static_cast<size_t>(eBattleStats::ATK);
static constexpr size_t kSPD = static_cast<size_t>(eBattleStats::SPD);
// Option types fall in two runs. Those from 1 up to here are points, and those from here on are
// rates, so statistic i has its points at type i + 1 and its rate at type i + kFirstRate. Type 0
// adds nothing.
static constexpr int kFirstRate = static_cast<int>(eArtifactsOptType::HP_RATE);
static constexpr int kTypes = static_cast<int>(eArtifactsOptType::_MAX_);

BattleStats UnitStats::Added() const
{
	BattleStats sum{};
	for (const BattleStats& source : added)
		for (size_t i = 0; i < sum.size(); i++)
			sum[i] += source[i];
	return sum;
}

BattleStats UnitStats::Total() const
{
	BattleStats sum = Added();
	for (size_t i = 0; i < sum.size(); i++)
		sum[i] += own[i];
	return sum;
}

// What the account adds to every unit ---------------------------------------------------------------------------------

UnitStatSheet::UnitStatSheet(const GameInfo& info) : _info(info), _rateValue(info.GameConfig.BattleStatRateValue)
{
	// Without a tier for this score the rate stays 0, and the arena adds nothing.
	if (const ArenaPvPRow* tier = GetCurrentArenaTierData(info, info.ArenaInfoData->Score))
		_arenaRate = tier->Stat;

	const std::vector<int>& progress = info.GameConfig.BookProgressStat;
	// A negative index turns into a huge number here, so the one comparison below catches it as
	// well as an index past the end.
	const auto step = static_cast<size_t>(info.GetBookProgressIndex());
	const int book = step < progress.size() ? progress[step] * 10 : 0;
	const float halfLevel = static_cast<float>(info.GetBookLevel()) * 0.5f;
	// An odd book level gives its spare half to HP. With a progress entry of 3 and book level 5,
	// book is 30 and halfLevel is 2.5, so HP gets 33 and ATK gets 32.
	_bookRateHP = book + CeilToInt(halfLevel);
	_bookRateATK = book + TruncateToInt(halfLevel);

	// Those that cheer for the school raise no other statistics.
	using enum eArtifactsOptType;
	for (const eArtifactsOptType type : { HP_RATE, ATK_RATE, CRI_RATE, CRI_RES, ACC, EVD })
		_school[static_cast<size_t>(type)] = GetDepartmentDeckOptStats(info, type);

	// The first row of an ID that has options wins, and later rows of that ID are passed over. IDs
	// outside 1 to 31 have no place in the array.
	for (const ArtifactsSetRow& row : info.GameTable->ArtifactsSets)
		if (row.ID > 0 && row.ID < static_cast<int>(_sets.size()) && _sets[static_cast<size_t>(row.ID)].empty())
			ForEachPair(row.SetOptType, row.SetOptValue, [&](int type, int value) {
				_sets[static_cast<size_t>(row.ID)].push_back({ type, value });
			});
}

// What it adds to units of one kind -----------------------------------------------------------------------------------

UnitStatSheet::~UnitStatSheet() = default;

// Returns the table values as they are, without turning rates into points, because the result is
// shared by all units of the element. Of does that for each unit. SPD has no slot and stays 0, and
// so does everything when the account has no levels for the element.
BattleStats UnitStatSheet::TrainingOf(int attribute) const
{
	static constexpr std::array<eBattleStats, 8> kStatOfSlot{ eBattleStats::HP, eBattleStats::ATK, eBattleStats::DEF,
		eBattleStats::CRI_RATE, eBattleStats::CRI_DMG, eBattleStats::CRI_RES, eBattleStats::ACC, eBattleStats::EVD };
	BattleStats training{};
	const AttributeLevelData* levels = _info.AttributeLevelList.Look(attribute);
	for (size_t slot = 0; levels && slot < kStatOfSlot.size(); slot++)
	{
		const auto* row = _info.GameTable->FindUnitAttributeStat([&](const UnitAttributeStatRow& stat) {
			return static_cast<int>(stat.AttributeType) == attribute &&
				stat.GreatHallOptSlot == static_cast<eAttributeOptSlot>(slot) && stat.OptLevel == levels->LevelArr[slot];
		});
		training[static_cast<size_t>(kStatOfSlot[slot])] = row ? row->OptValue : 0;
	}
	return training;
}

UnitStatSheet::Options UnitStatSheet::DispositionOf(int disposition) const
{
	static constexpr int kAllSlots = static_cast<int>(eDispositionOptSlot::_MAX_);
	Options options;
	for (const ArtifactOptData& option : GetDispositionAllStats(_info, disposition, kAllSlots))
		options.push_back({ static_cast<int>(option.OptType), option.OptValue });
	return options;
}

UnitStatSheet::Options UnitStatSheet::ClassOf(int classType) const
{
	const auto [taken, all] = _info.GetUnitMaxLvCount(classType);
	// Progress counts full tenths: 37 of 50 gives 7.4 and so step 7, and only a complete class
	// reaches 10. A class without units would divide by zero, so it counts as step 0.
	const int progress = all == 0 ? 0 : TruncateToInt(static_cast<float>(taken) / static_cast<float>(all) * 10);
	Options options;
	if (const auto* row = _info.GameTable->FindUnitClassStat([&](const UnitClassStatRow& stat) {
			return static_cast<int>(stat.ClassType) == classType && stat.Progress == progress;
		}))
		ForEachPair(row->OptType, row->OptValue, [&](int type, int value) { options.push_back({ type, value }); });
	return options;
}

UnitStatSheet::Options UnitStatSheet::RelationsOf(int tableId) const
{
	Options options;
	for (const auto& relation : _info.RelationList)
	{
		// A relation counts only when it is flagged, has a table row, and its place in the book is
		// enabled.
		if (!relation->Flag || !relation->TableData || !_info.IsEnableBookIndex(relation->TableData->Order))
			continue;
		for (const int unit : relation->CollectionUnitList)
			if (unit == tableId)
				ForEachPair(relation->TableData->OptType, relation->TableData->OptValue, [&](int type, int value) {
					options.push_back({ type, value });
				});
	}
	return options;
}

/// Weapons that were ever owned count, worn or not.
UnitStatSheet::Options UnitStatSheet::WeaponsOf(int tableId) const
{
	Options options;
	for (const UnitWeaponRow& weapon : _info.GameTable->UnitWeapons)
		if (weapon.UnitID == tableId && _info.CheckBook(eREWARDTYPE::UNITWEAPON, weapon.ID))
			options.push_back({ static_cast<int>(weapon.OptType), weapon.OptValue });
	return options;
}

// The pointer stays good while the map grows, since an unordered_map never moves its elements;
// Kind relies on this. The function passed in must not add to the same map, because that could
// spoil the iterator held here.
template <class Map, class Make>
static const auto* FindOrMake(Map& made, int key, const Make& make)
{
	const auto [place, isNew] = made.try_emplace(key);
	if (isNew)
		place->second = make(key);
	return &place->second;
}

// Rows are told apart by their address. Training, disposition and class are shared with other rows
// through maps of their own, while relations and weapons belong to the one unit ID and are kept in
// the Kind itself.
UnitStatSheet::Kind& UnitStatSheet::KindOf(const UnitRow& row)
{
	const auto [place, isNew] = _kinds.try_emplace(&row);
	Kind& kind = place->second;
	if (!isNew)
		return kind;
	kind.training = FindOrMake(_training, static_cast<int>(row.AttributeType), [this](int type) { return TrainingOf(type); });
	kind.disposition =
		FindOrMake(_dispositions, static_cast<int>(row.Disposition), [this](int type) { return DispositionOf(type); });
	kind.classOptions = FindOrMake(_classes, static_cast<int>(row.ClassType), [this](int type) { return ClassOf(type); });
	kind.relations = RelationsOf(row.ID);
	kind.weapons = WeaponsOf(row.ID);
	return kind;
}

// Returns a copy, because the vector may move its entries when another evolution is added. A plain
// search will do, as only evolutions that were asked for are listed.
BattleStats UnitStatSheet::EvolutionOf(Kind& kind, const UnitRow& row, int evolution) const
{
	for (const auto& [known, stats] : kind.evolutions)
		if (known == evolution)
			return stats;
	return kind.evolutions.emplace_back(evolution, GetEvoStats(_info, evolution, row.EvolStatID)).second;
}

// One unit ------------------------------------------------------------------------------------------------------------

/// `rate` thousandths of what the unit has by itself. The product wraps as 32 bits do.
int UnitStatSheet::Rate(int own, int rate) const
{
	// Multiplied without sign, because overflow of a signed product is undefined in C++. With a
	// _rateValue of 0.001, 2000 at rate 50 gives 100; any fraction is cut off.
	const auto product = static_cast<int32_t>(static_cast<uint32_t>(own) * static_cast<uint32_t>(rate));
	return TruncateToInt(static_cast<float>(product) * _rateValue);
}

// Each rate is cut to whole points by itself, unlike the rates of cores, which AddCores sums
// first. Types outside both runs are ignored.
void UnitStatSheet::AddOptions(const Options& options, const BattleStats& own, BattleStats& out) const
{
	for (const Option& option : options)
	{
		if (option.type >= 1 && option.type < kFirstRate)
			out[static_cast<size_t>(option.type - 1)] += option.value;
		else if (option.type >= kFirstRate && option.type < kTypes)
			out[static_cast<size_t>(option.type - kFirstRate)] +=
				Rate(own[static_cast<size_t>(option.type - kFirstRate)], option.value);
	}
}

void UnitStatSheet::AddCores(const UnitData& unit, const BattleStats& own, BattleStats& out) const
{
	// Rates of all cores are summed first, so that a unit loses no fraction of a point to each of them.
	std::array<int, kTypes> sums{};
	const auto add = [&sums](const ArtifactOptData& option) {
		// A negative type becomes huge when cast, so this one test rejects both ends. Type 0 does
		// land in the sums but is never read.
		if (const auto type = static_cast<size_t>(option.OptType); type < sums.size())
			sums[type] += option.OptValue;
	};
	for (const int64_t uid : unit.EquipArtifacts)
	{
		// The imagined core replaces the account's only where the unit wears its UID. To try one
		// on, first put it on a copy of the unit and renew the list of active sets, which is taken
		// from the unit as it stands.
		const bool isImagined = _imagined && uid == _imagined->ArtifactUID;
		const ArtifactData* core = isImagined ? _imagined : uid > 0 ? _info.ArtifactList.Look(uid) : nullptr;
		if (!core)
			continue;
		if (core->MainOpt)
			add(*core->MainOpt);
		for (const ArtifactOptData& option : core->SubOptList)
			add(option);
	}
	for (size_t i = 0; i < out.size(); i++)
		out[i] += sums[i + 1];
	// With own 110 and two cores of rate 15, the sum of 30 gives 3 points, where two separate cuts
	// of 1.65 would give only 2.
	for (size_t i = 0; i <= kSPD; i++)
		if (const int rate = sums[i + static_cast<size_t>(kFirstRate)])
			out[i] += Rate(own[i], rate);

	// A set listed twice adds its options twice.
	for (const eArtifactSetType set : unit.ActiveArtifactSetList)
		if (const auto index = static_cast<size_t>(set); index < _sets.size())
			AddOptions(_sets[index], own, out);
}

// A unit without a table row gets zeros everywhere. Otherwise own must be complete, growth and
// evolution together, before the first source is added, since all rates are measured against it.
UnitStats UnitStatSheet::Of(const UnitData& unit)
{
	UnitStats stats;
	if (!unit.TableData)
		return stats;
	const UnitRow& row = *unit.TableData;
	Kind& kind = KindOf(row);
	const BattleStats evolution = EvolutionOf(kind, row, unit.Evolution);
	BattleStats& own = stats.own;
	own = GetGrownStats(_info, row, unit.Level, unit.Grade);
	for (size_t i = 0; i < own.size(); i++)
		own[i] += evolution[i];

	const auto from = [&stats](eStatSource source) -> BattleStats& { return stats.added[static_cast<size_t>(source)]; };
	AddCores(unit, own, from(eStatSource::Artifact));

	BattleStats& training = from(eStatSource::Attribute);
	// Copied before it is changed, as the original serves every unit of the element. Only HP, ATK
	// and DEF are rates and become points here; the others are points already.
	training = *kind.training;
	for (size_t i = 0; i < kSPD; i++)
		training[i] = Rate(own[i], training[i]);

	from(eStatSource::Arena)[kHP] = Rate(own[kHP], _arenaRate);
	from(eStatSource::Arena)[kATK] = Rate(own[kATK], _arenaRate);
	from(eStatSource::Book)[kHP] = Rate(own[kHP], _bookRateHP);
	from(eStatSource::Book)[kATK] = Rate(own[kATK], _bookRateATK);
	AddOptions(kind.relations, own, from(eStatSource::Relation));
	AddOptions(kind.weapons, own, from(eStatSource::UniqueWeapon));
	AddOptions(*kind.disposition, own, from(eStatSource::Disposition));
	AddOptions(*kind.classOptions, own, from(eStatSource::Class));

	BattleStats& school = from(eStatSource::SchoolDepartment);
	// This loop must run before the next one, which overwrites HP and ATK with their rates.
	for (size_t i = 0; i < school.size(); i++)
		school[i] = TruncateToInt(_school[i + 1]);
	// School values are fractions, so they skip Rate, which takes whole numbers: 12.5 on 2000
	// gives 25 at a _rateValue of 0.001, where a rate cut to 12 would give 24.
	for (const size_t i : { kHP, kATK })
		school[i] = TruncateToInt(_school[i + static_cast<size_t>(kFirstRate)] * static_cast<float>(own[i]) * _rateValue);
	return stats;
}

int UnitStatSheet::PowerOf(const UnitData& unit)
{
	if (!unit.TableData)
		return 0;
	return TruncateToInt(
		GetUnitPower(_info, Of(unit).Total(), static_cast<int>(unit.TableData->Rarity), unit.GetSkillLevelSum()));
}
