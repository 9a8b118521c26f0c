// What the largest account costs: to be taken over after the login (5 ms at most), and to be shown as a list of units with
// their statistics and power (2 ms at most). Beside them, the plain copy of the same answer.
#include "BigAccount.h"

#include "game/protocol/AccountRecords.h"
#include "game/state/UnitStatSheet.h"
#include "tests/support/model/NullPorts.h"

#include <benchmark/benchmark.h>

static void PlainCopy(benchmark::State& state)
{
	const PktMsgDetailUser account = BigAccount();
	for (auto _ : state)
		benchmark::DoNotOptimize(PktMsgDetailUser(account));
}
BENCHMARK(PlainCopy)->Unit(benchmark::kMillisecond);

static void FillAccount(benchmark::State& state)
{
	const PktMsgDetailUser account = BigAccount();
	NullPorts ports;
	GameInfo info;
	info.GameTable = BigTables();
	for (auto _ : state)
		info.SetPktMsgDetailUser(account);
}
BENCHMARK(FillAccount)->Unit(benchmark::kMillisecond);

static void StatisticsAndPower(benchmark::State& state)
{
	NullPorts ports;
	GameInfo info;
	info.GameTable = BigTables();
	info.SetPktMsgDetailUser(BigAccount());
	for (auto _ : state)
	{
		UnitStatSheet sheet(info);
		for (const UnitRef& unit : info.UnitList)
			benchmark::DoNotOptimize(sheet.PowerOf(*unit));
	}
}
BENCHMARK(StatisticsAndPower)->Unit(benchmark::kMillisecond);
