// The checks that screens make for every row in every frame: is it on sale, is it open, what does it cost. A screen full
// of them, 100 rows, must stay far below a frame. Beside them, the plain reading of the clock that all of them need.
#include "game/rules/AccountOptions.h"
#include "game/rules/UnLock.h"
#include "game/state/BookData.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"
#include "game/state/ServerTime.h"
#include "tests/support/model/NullPorts.h"

#include <benchmark/benchmark.h>

constexpr int kRows = 100;

struct ShopGame : private NullPorts, GameInfo
{
	ShopGame()
	{
		const auto tables = std::make_shared<::GameTable>();
		const auto clientTables = std::make_shared<::GameClientTable>();
		for (int i = 1; i <= kRows; i++)
		{
			tables->CheckTimes.Add({ .ID = i, .StartTime = "2020010100", .EndTime = "2099123123" });
			tables->GuerrillaCamps.Add({ .CkTimeID = i, .AOTID = i % 10 + 1, .AOValue = 0.1f });
			tables->UnitRelations.Add({ .ID = i, .Order = 1, .AOTIDList = "1/2", .AOValueList = "0.01/0.01" });
			RelationList.Add({ *this, i, true });
			UnitPieceList.Add().PieceID = i;
			clientTables->ContentOpenConds.Add(
				{ .Prefab = "Screen" + std::to_string(i), .UserRank = 10, .OpenCkDate = "2020010100" });
		}
		// Few, because rows that were added by hand are searched one by one; those of a packed table have an index.
		for (int i = 1; i <= 10; i++)
			tables->AccountOptions.Add(
				{ .ID = i, .Type = i % 2 ? "AOUp_Stage_Gold" : "AODn_Stage_APCost", .Condition = i % 5, .Value = 0.1f });
		GameTable = tables;
		GameClientTable = clientTables;
		for (RelationData& relation : RelationList.Mutable())
			relation.LoadTable(*this);
		UserData.Level = 50;
		NetFlag = true;
	}
};

template <class Check>
static void ForEachRow(benchmark::State& state, const Check& check)
{
	const ShopGame info;
	for (auto _ : state)
		for (int row = 1; row <= kRows; row++)
			benchmark::DoNotOptimize(check(info, row));
}

static void PlainClock(benchmark::State& state)
{
	ForEachRow(state, [](const GameInfo& info, int) { return info.Clock.UtcNow(); });
}
BENCHMARK(PlainClock)->Unit(benchmark::kMicrosecond);

static void PeriodsOf100Rows(benchmark::State& state)
{
	ForEachRow(state, [](const GameInfo& info, int row) { return IsServerTimeInRange(info, row); });
}
BENCHMARK(PeriodsOf100Rows)->Unit(benchmark::kMicrosecond);

static void ConditionsOf100Rows(benchmark::State& state)
{
	ForEachRow(state,
		[](const GameInfo& info, int row) { return IsCheckUnLock(info, row % 2 ? "UnLock_Rank" : "UnLock_FragID8089", row); });
}
BENCHMARK(ConditionsOf100Rows)->Unit(benchmark::kMicrosecond);

static void Open100Screens(benchmark::State& state)
{
	ForEachRow(state, [](const GameInfo& info, int row) {
		return IsCheckContentOpen(info, info.GameClientTable->ContentOpenConds[static_cast<size_t>(row - 1)].Prefab, false);
	});
}
BENCHMARK(Open100Screens)->Unit(benchmark::kMicrosecond);

static void PriceOf100Stages(benchmark::State& state)
{
	ForEachRow(state, [](const GameInfo& info, int row) {
		return GetAccountOptionValue(info, eAccountOptionType::AODn_Stage_APCost, row % 5);
	});
}
BENCHMARK(PriceOf100Stages)->Unit(benchmark::kMicrosecond);
