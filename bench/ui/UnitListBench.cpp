// The unit screen with 1,000 units. A change of order or filter must fit into a frame, a frame of scrolling may take 2 ms, and
// scrolling must not make the heap grow.
#include "game/ui/unit/UIUnitPopup.h"
#include "tests/support/game/Player.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

static Account ThousandUnits()
{
	static constexpr int kPupils[] = { 1, 2, 3, 7, 12, 13, 15, 18, 19, 21, 49, 54 };
	Account account = Account::Seasoned();
	for (size_t i = 0; i < 1000; i++)
		account.Unit(kPupils[i % std::size(kPupils)], static_cast<int>(1 + i % 29));
	return account;
}

static void OpenWideList(Player& player)
{
	player.Open<UIUnitPopup>([](UIUnitPopup& screen) { screen.SetData(0, UIUnitPopup::eTabType::Upgrade); });
	player.Tap("WideBtn");
	player.Wait(0.5f);
}

/// The click and the frame that shows its result.
static void UnitListChange(benchmark::State& state, const char* button)
{
	Player player({ .account = ThousandUnits() });
	OpenWideList(player);
	Object* target = player.Find(button);
	for (auto _ : state)
	{
		if (FToggle* toggle = target->Find<FToggle>())
			toggle->SetToggle(1 - toggle->State(), SelectEvent::Click);
		else
			CallNearest(*target->Children()[3], "OnClick_Chip");
		player.Step();
	}
}

static void UnitListScroll(benchmark::State& state)
{
	Player player({ .account = ThousandUnits() });
	OpenWideList(player);
	FList& list = *player.Find("kWideUnitFList")->Find<FList>();
	int index = 0;
	const auto scrollALine = [&] {
		list.SpringSetFocus(index = (index + 5) % 1000, 0, true);
		player.Step();
	};
	for (int line = 0; line < 200; line++) // every portrait has been loaded
		scrollALine();
	const size_t heap = mallinfo2().uordblks;
	for (auto _ : state)
		scrollALine();
	state.counters["HeapGrowthBytes"] = static_cast<double>(mallinfo2().uordblks) - static_cast<double>(heap);
}

BENCHMARK_CAPTURE(UnitListChange, Order, "kOrderToggle")->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(UnitListChange, Filter, "kRecFilterUnit/kFilterGrid")->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(UnitListScroll)->Unit(benchmark::kMillisecond)->Iterations(400);
