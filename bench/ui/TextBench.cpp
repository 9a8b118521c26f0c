// What a label pays for its text. A text without places to fill must not allocate: lists look up hundreds a frame.
#include "game/base/FLocalizeString.h"
#include "game/tables/StringTable.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>
#include <unordered_map>

// Only the difference between two readings means something, since everything in the program that
// allocates adds to it.
static size_t allocations = 0;

// The library's default operator new[] forwards here, so arrays are counted as well.
[[gnu::noinline]] void* operator new(size_t size)
{
	allocations++;
	if (void* memory = std::malloc(size))
		return memory;
	throw std::bad_alloc();
}
// The memory came from malloc, so it must go back through free.
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

static constexpr int kTexts = 5000;

static std::string KeyOf(int i) { return "Some_Key_Of_A_Screen_" + std::to_string(i); }

static const StringTable& Table()
{
	// Made on the first call and kept to the end of the program.
	static const StringTable& table = []() -> const StringTable& {
		static StringTable made;
		for (int i = 0; i < kTexts; i++)
			made.Strings.Add({ KeyOf(i), "글", "文", "The text of a label, long enough for the heap", "文", "文", "El texto" });
		return made;
	}();
	return table;
}

/// Runs the look-up over all keys and reports how often it allocated.
template <class LookUp>
static void OverAllKeys(benchmark::State& state, const LookUp& lookUp)
{
	std::vector<std::string> keys;
	// 7 shares no factor with 5000, so each key comes once, but not in the order of insertion: 0,
	// 7, 14, and 5 after 4998.
	for (int i = 0; i < kTexts; i++)
		keys.push_back(KeyOf(i * 7 % kTexts));
	// Read once the keys are built, or their strings would count as look-ups.
	const size_t before = allocations;
	for (size_t i = 0; auto _ : state)
		benchmark::DoNotOptimize(lookUp(keys[i++ % kTexts]));
	state.counters["allocations"] =
		benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}

static void PlainMap(benchmark::State& state)
{
	std::unordered_map<std::string, std::string> map;
	for (int i = 0; i < kTexts; i++)
		map.emplace(KeyOf(i), "The text of a label, long enough for the heap");
	// Returns a pointer, because returning the string would copy it and allocate.
	OverAllKeys(state, [&](const std::string& key) { return map.find(key)->second.data(); });
}
BENCHMARK(PlainMap);

static void LookUp(benchmark::State& state)
{
	FLocalizeString texts;
	texts.InitLocalize(eLANGUAGE::ENG, &Table());
	OverAllKeys(state, [&](const std::string& key) { return texts.GetText(key).data(); });
	if (state.counters["allocations"] > 0.01)
		state.SkipWithError("A look-up allocates.");
}
BENCHMARK(LookUp);

static void ChangeOfLanguage(benchmark::State& state)
{
	FLocalizeString texts;
	// Runs through 0 to 5 and begins again, so no iteration asks for the language that is already
	// set.
	for (int i = 0; auto _ : state)
		texts.InitLocalize(static_cast<eLANGUAGE>(i++ % 6), &Table());
}
BENCHMARK(ChangeOfLanguage)->Unit(benchmark::kMillisecond);
