// The inventory and the equipment screen of an account with 1,000 units and 8,000 artifacts.
//
//	Reorder, Refilter   the tap and the next frame: within one frame, 16 ms
//	Scroll              one frame while the list moves by a line: below 2 ms, and `grownKB` stays near 0
#include "engine/widget/ScrollView.h"
#include "engine/widget/UIEvents.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/ui/artifact/UIEquipmentDetailPopup.h"
#include "game/ui/artifact/UIInventoryPopup.h"
#include "tests/support/game/Player.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

namespace
{

// Measures how long lists respond to a tap, a new filter and scrolling. Hoard fills the account,
// Hoarder opens the screen that the eList value selects and keeps its list, and the benchmarks
// change something and call Step for the next frame. The player is built outside the timed loop
// and lives through the whole run, so each iteration starts from the state that the last one left.
enum class eList
{
	Units,
	Artifacts,
	Equipment,
};

// Counts on from what the account already owns, so a smaller one ends at exactly 1,000 and 8,000.
// Neither row list may be empty, because its size is the divisor that wraps the index.
void Hoard(GameInfo& info)
{
	Ledger& ledger = NetLocalSvr::Instance().GetLedger();
	const auto pupils = info.GameTable->FindAllUnit([](const UnitRow& row) { return row.BookIdx > 0; });
	const auto cores = info.GameTable->FindAllArtifacts([](const ArtifactsRow&) { return true; });
	for (size_t i = info.UnitList.size(); i < 1'000; i++)
		ledger.AddUnit(pupils[i % pupils.size()]->ID, static_cast<int>(i % 10) + 1);
	// The two numbers run through all 25 pairs in 25 steps: i = 7 gives 3 and 2, i = 10 gives 1
	// and 3.
	for (size_t i = info.ArtifactList.size(); i < 8'000; i++)
		ledger.AddArtifactData(cores[i % cores.size()]->ID, static_cast<int>(i % 5) + 1, static_cast<int>(i / 5 % 5) + 1);
}

struct Hoarder : Player
{
	FList* list = nullptr;

	explicit Hoarder(eList shown) : Player({ .account = Account::Seasoned().With(Hoard) })
	{
		if (shown == eList::Equipment)
			Open<UIEquipmentDetailPopup>(
				[this](auto& popup) { popup.SetData(Info().UnitList[0], eArtifactType::NONE, nullptr); });
		else
			Open<UIInventoryPopup>([shown](auto& popup) {
				popup.SetData(shown == eList::Units ? eInventoryTabType::Unit : eInventoryTabType::Core);
			});
		list = WaitFor(shown == eList::Equipment ? "kCoreFList"
				: shown == eList::Units          ? "kUnitFList"
												 : "kItemFList")
				   .Find<FList>();
	}
};

void Reorder(benchmark::State& state, eList shown)
{
	Hoarder player(shown);
	for (auto _ : state)
	{
		player.GetWorld().Get<UIEvents>().Press(shown == eList::Equipment ? "kEquipToggle" : "kOrderToggle");
		player.Step();
	}
}

void Refilter(benchmark::State& state)
{
	Hoarder player(eList::Artifacts);
	eFilter& grades = player.Info().InvenCoreFilter.Grade();
	for (auto _ : state)
	{
		// Flips between None and a fixed mask, so no iteration repeats the filter of the one
		// before. The reference writes into the player's own filter, which must happen before
		// Renewal.
		grades = grades == eFilter::None ? static_cast<eFilter>(0b111000) : eFilter::None;
		player.Screen<UIInventoryPopup>()->Renewal();
		player.Step();
	}
}

void Scroll(benchmark::State& state, eList shown)
{
	constexpr float kLine = 106;
	Hoarder player(shown);
	const auto frame = [&player] {
		ScrollView& view = player.list->View();
		// Past 0.99 the position is reset instead of moved, so the scrolling can go on for any
		// number of frames.
		view.DragAmount().y > 0.99f ? view.ResetPosition() : view.MoveBy({ 0, kLine });
		player.Step();
	};
	for (int i = 0; i < 2'100; i++) // until every icon has been loaded
		frame();
	// Read after the warm-up, so that the counter leaves out what those frames allocated. Both
	// readings become double before the subtraction, which lets a shrunken heap show as a negative
	// number.
	const auto before = static_cast<double>(mallinfo2().uordblks);
	for (auto _ : state)
		frame();
	state.counters["grownKB"] = (static_cast<double>(mallinfo2().uordblks) - before) / 1024;
}

} // namespace

BENCHMARK_CAPTURE(Reorder, Units, eList::Units)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(Reorder, Artifacts, eList::Artifacts)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(Reorder, Equipment, eList::Equipment)->Unit(benchmark::kMillisecond)->Iterations(20);
// Nothing is captured here, so the name is set by hand to match the form of the others, such as
// Reorder/Artifacts.
BENCHMARK(Refilter)->Name("Refilter/Artifacts")->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(Scroll, Artifacts, eList::Artifacts)->Unit(benchmark::kMillisecond)->Iterations(800);
BENCHMARK_CAPTURE(Scroll, Equipment, eList::Equipment)->Unit(benchmark::kMillisecond)->Iterations(800);
