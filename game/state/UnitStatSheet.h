/// The statistics of owned units, and where each point comes from.
///
/// What the account adds (training, arena, book, school and so on) is looked up once, when the sheet is made, and then
/// serves any number of units: make one for a whole list. It shows the account as it was at that moment, so don't keep it.
#pragma once

#include "game/state/UnitData.h"

#include <array>
#include <unordered_map>
#include <utility>
#include <vector>

class GameInfo;

/// What adds to the statistics of a unit, in the order in which screens list it.
enum class eStatSource
{
	Artifact, // cores, and sets of them
	Attribute,
	Arena,
	Book,
	Relation,
	UniqueWeapon,
	Disposition,
	SchoolDepartment,
	Class,
	_MAX_
};

struct UnitStats
{
	BattleStats own{}; // by row, level, grade and evolution
	std::array<BattleStats, static_cast<size_t>(eStatSource::_MAX_)> added{};

	const BattleStats& From(eStatSource source) const { return added[static_cast<size_t>(source)]; }
	BattleStats Added() const;
	BattleStats Total() const;
};

class UnitStatSheet
{
public:
	explicit UnitStatSheet(const GameInfo& info);
	~UnitStatSheet();

	/// From now on the core counts as it is here, and not as the account has it. It must outlive the sheet.
	void Imagine(const ArtifactData& core) { _imagined = &core; }

	UnitStats Of(const UnitData& unit);
	int PowerOf(const UnitData& unit);

private:
	/// A statistic as tables write it: points, or thousandths of what the unit has by itself.
	struct Option
	{
		int type;
		int value;
	};
	using Options = std::vector<Option>;

	/// What all units of one row have in common.
	struct Kind
	{
		const BattleStats* training = nullptr; // of the element: percentages for the first three
		const Options* disposition = nullptr;
		const Options* classOptions = nullptr;
		Options relations;
		Options weapons;
		std::vector<std::pair<int, BattleStats>> evolutions; // what those that were asked for add
	};

	Kind& KindOf(const UnitRow& row);
	BattleStats EvolutionOf(Kind& kind, const UnitRow& row, int evolution) const;
	BattleStats TrainingOf(int attribute) const;
	Options DispositionOf(int disposition) const;
	Options ClassOf(int classType) const;
	Options RelationsOf(int tableId) const;
	Options WeaponsOf(int tableId) const;
	void AddCores(const UnitData& unit, const BattleStats& own, BattleStats& out) const;
	void AddOptions(const Options& options, const BattleStats& own, BattleStats& out) const;
	int Rate(int own, int rate) const;

	const GameInfo& _info;
	const ArtifactData* _imagined = nullptr;
	float _rateValue;
	int _arenaRate = 0;
	int _bookRateHP = 0;
	int _bookRateATK = 0;
	std::array<float, 14> _school{}; // by eArtifactsOptType
	std::array<Options, 32> _sets;   // by eArtifactSetType
	std::unordered_map<int, BattleStats> _training;
	std::unordered_map<int, Options> _dispositions;
	std::unordered_map<int, Options> _classes;
	std::unordered_map<const UnitRow*, Kind> _kinds;
};
