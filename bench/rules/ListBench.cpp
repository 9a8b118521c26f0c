// The largest list that a player can open: 1,000 units with eight cores each. It is built anew whenever the player touches
// a filter, so all of it has to fit into a frame beside the drawing: statistics and power within 2 ms, filtering and
// sorting within 1 ms.
#include "game/rules/Artifacts.h"
#include "game/rules/UnitLists.h"
#include "game/state/GameInfo.h"
#include "game/state/UnitStatSheet.h"

#include <benchmark/benchmark.h>

constexpr int kUnits = 1000;
constexpr int kKinds = 60;

struct FullStorage : GameInfo
{
	FullStorage()
	{
		const auto tables = std::make_shared<::GameTable>();
		for (int id = 1; id <= kKinds; id++)
			tables->Units.Add({ .ID = id, .Disposition = 1 + id % 7, .Rarity = 1 + id % 5, .AttributeType = 1 + id % 4, .ClassType = 1 + id % 3,
				.EvolStatID = 1, .HP = 1000 + id, .ATK = 200, .DEF = 100, .SPD = 100 + id % 9, .CRATE = 150, .CDMG = 500 });
		for (int level = 1; level <= 6; level++)
			tables->UnitEvolStats.Add({ .ID = 1, .Level = level, .HP = 30 });
		for (int part = 1; part <= 8; part++)
			tables->Artifactss.Add({ .ID = part, .Parts = part, .SetID = 1 + part % 3 });
		for (int set = 1; set <= 3; set++)
			tables->ArtifactsSets.Add({ .ID = set, .SetReqCnt = 2, .SetOptType = "10", .SetOptValue = "150" });
		GameTable = tables;
		GameConfig.StatusRateByLevel = { 2, 3, 4, 5, 6, 7 };
		BuildStatusRates();
		for (int i = 1; i <= kUnits; i++)
			AddUnit(i);
		UpdateEquipArtifacts();
	}

private:
	void AddUnit(int uid)
	{
		::UnitData unit(*this, 1 + uid * 7 % kKinds);
		unit.UnitUID = uid;
		unit.Grade = 1 + uid % 6;
		unit.Level = 1 + uid * 13 % 60;
		unit.Evolution = uid % 7;
		UnitList.Add(std::move(unit));
		for (int part = 1; part <= 8; part++)
		{
			ArtifactData& core = ArtifactList.Add();
			core.ArtifactUID = uid * 10 + part;
			core.EquipUnitUID = uid;
			core.TableID = part;
			core.TableData = GameTable->FindArtifacts(part);
			core.SetType = static_cast<eArtifactSetType>(core.TableData->SetID);
			core.MainOpt = { 50, eArtifactsOptType::HP };
			core.SubOptList.assign(4, { 12, eArtifactsOptType::ATK_RATE });
		}
	}
};

static void StatisticsAndPowerOf1000Units(benchmark::State& state)
{
	const FullStorage info;
	for (auto _ : state)
	{
		UnitStatSheet sheet(info);
		int64_t power = 0;
		for (const UnitRef& unit : info.UnitList)
			power += sheet.PowerOf(*unit);
		benchmark::DoNotOptimize(power);
	}
}
BENCHMARK(StatisticsAndPowerOf1000Units)->Unit(benchmark::kMicrosecond);

/// By each order that the screens offer.
static void FilterAndSort1000Units(benchmark::State& state)
{
	const FullStorage info;
	FilterData filter;
	filter.Grade() = eFilter::All;
	filter.Rarity() = eFilter::All;
	filter.Attribute() = eFilter::All;
	for (auto _ : state)
	{
		std::vector<UnitRef> units = FilterUnitList(info.UnitList.Items(), filter);
		SortUnitList(info, static_cast<eUnitSortType>(state.range(0)), units, false);
		benchmark::DoNotOptimize(units.data());
	}
}
BENCHMARK(FilterAndSort1000Units)->DenseRange(0, 4)->Unit(benchmark::kMicrosecond);

static void FilterAndSort8000Cores(benchmark::State& state)
{
	const FullStorage info;
	FilterData filter;
	filter.CoreSetType() = eFilter::All;
	filter.CoreSubOption() = eFilter::Filter_2;
	for (auto _ : state)
	{
		std::vector<ArtifactRef> cores = FilterArtifactList(info, info.ArtifactList.Items(), filter);
		SortArtifactList(eArtifactSortType::Grade, cores, false);
		benchmark::DoNotOptimize(cores.data());
	}
}
BENCHMARK(FilterAndSort8000Cores)->Unit(benchmark::kMicrosecond);
