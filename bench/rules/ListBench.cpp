// The largest lists that a player can open, 1,000 units and their 8,000 cores. They are built anew whenever the player
// touches a filter, which has to fit into a frame beside the drawing: 1 ms at most for the units.
#include "BigAccount.h"

#include "game/rules/Artifacts.h"
#include "game/rules/UnitLists.h"
#include "tests/support/model/NullPorts.h"

#include <benchmark/benchmark.h>

/// The largest account, with all that it owns.
struct FullStorage : private NullPorts, GameInfo
{
	FullStorage()
	{
		GameTable = BigTables();
		SetPktMsgDetailUser(BigAccount());
	}
};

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
