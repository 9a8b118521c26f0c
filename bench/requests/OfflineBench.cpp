// The offline server on a large account, saving to a real file. A level-up must stay under 10 ms, a login under 100 ms.
#include "tests/support/TempFolder.h"
#include "tests/support/model/NullPorts.h"
#include "tests/support/model/OfflineGame.h"

#include <benchmark/benchmark.h>

namespace
{

struct LargeAccount
{
	static constexpr size_t kUnits = 300, kArtifacts = 1000;

	TempFolder folder;
	NullPorts ports;
	ManualClock clock{ DateTime(2027, 3, 1, 9) };
	Random random{ 7 };
	OfflineGame game{ folder.Path(), clock, random };

	LargeAccount()
	{
		game.server.Proc_Login();
		while (game.info.UnitList.size() < kUnits)
			game.server.GetLedger().AddUnit(1, 1);
		while (game.info.ArtifactList.size() < kArtifacts)
			game.server.GetLedger().AddArtifactData(3);
		game.server.SaveLocalData();
	}
};

/// The reference: one changed key, and the wait for the disk.
void BareCommit(benchmark::State& state)
{
	LargeAccount account;
	int value = 0;
	for (auto _ : state)
	{
		account.game.store.SetInt("Bare", value++);
		account.game.store.Save();
	}
}

/// Uses up the oldest units, which is the worst case for a list that is saved by index.
void LevelUpAndSave(benchmark::State& state)
{
	LargeAccount account;
	OfflineGame& game = account.game;
	for (auto _ : state)
	{
		std::vector<MaterialSlotData> materials;
		for (size_t i = 1; i <= 5; i++)
		{
			materials.emplace_back(game.info.UnitList[i]);
			game.server.GetLedger().AddUnit(1, 1);
		}
		game.info.NewUnitList.clear();
		if (game.server.Proc_ReqUnitGrowExpLv(game.info.UnitList[0]->UnitUID, materials, 1) != 0)
			state.SkipWithError("The level-up was refused.");
	}
}

void Login(benchmark::State& state)
{
	LargeAccount account;
	for (auto _ : state)
	{
		account.game.info.Release();
		account.clock.Advance(86400);
		account.game.server.Proc_Login();
	}
}

} // namespace

BENCHMARK(BareCommit)->Unit(benchmark::kMillisecond)->Iterations(100);
BENCHMARK(LevelUpAndSave)->Unit(benchmark::kMillisecond)->Iterations(100);
BENCHMARK(Login)->Unit(benchmark::kMillisecond)->Iterations(20);
