// Tables of 100,000 rows: until they are ready, and one look-up beside std::unordered_map.
#include "game/tables/GameTable.h"
#include "game/tables/PackedTable.h"

#include <benchmark/benchmark.h>

#include <cstdio>
#include <fstream>
#include <random>
#include <unordered_map>

static constexpr int kRows = 100'000;

/// The widest rows there are, seven texts in each.
static const std::string& PackedFile()
{
	// Runs at the first call and keeps the path for later ones, so the benchmarks share one file.
	// They call it before their loops, which keeps the writing out of the times.
	static const std::string path = [] {
		GameTable table;
		for (int id = 1; id <= kRows; ++id)
		{
			const std::string number = std::to_string(id);
			// The keys are the multiples of 7 from 7 to 700,000, so a key is not simply the
			// position of its row.
			table.Units.Add({ .ID = id * 7,
				.Name = "Unit_" + number + "_Name",
				.Desc = "Unit_" + number + "_Desc",
				.Model = "Academy_01/Model",
				.AniEvent = "Academy_01",
				.Weapon = "Weapon_01",
				.Icon = "Icon_" + number,
				.PortalSummonFlag = "1/2/3",
				.HP = id });
		}
		const std::vector<std::byte> file = PackTable(table);
		std::string name = std::tmpnam(nullptr);
		// The stream is a temporary, closed at the end of this statement, so the file is complete
		// before its name is returned.
		std::ofstream(name, std::ios::binary)
			.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
		return name;
	}();
	return path;
}

static void Ready(benchmark::State& state)
{
	const std::string& path = PackedFile();
	for (auto _ : state)
		benchmark::DoNotOptimize(OpenTable<GameTable>(path));
}
BENCHMARK(Ready)->Unit(benchmark::kMillisecond)->Iterations(200);

// Both look-ups get the same 65,536 keys in the same order, thanks to the fixed seed. Each key
// exists: the draw gives 1 to 100,000, and times 7 that is an ID written above. The loops rely on
// it and use the result without a check.
static std::vector<int> RandomKeys()
{
	std::mt19937 random(1);
	std::vector<int> keys(1 << 16);
	for (int& key : keys)
		key = static_cast<int>(random() % kRows + 1) * 7;
	return keys;
}

static void LookUp(benchmark::State& state)
{
	const auto table = OpenTable<GameTable>(PackedFile());
	const std::vector<int> keys = RandomKeys();
	size_t next = 0;
	for (auto _ : state)
		benchmark::DoNotOptimize(table->FindUnit(keys[next++ % keys.size()])->HP);
}
BENCHMARK(LookUp);

static void LookUpInUnorderedMap(benchmark::State& state)
{
	const auto table = OpenTable<GameTable>(PackedFile());
	// Holds pointers to rows of the table, which is declared first and so outlives the map.
	std::unordered_map<int, const UnitRow*> map;
	for (const UnitRow& row : table->Units)
		map.emplace(row.ID, &row);
	const std::vector<int> keys = RandomKeys();
	size_t next = 0;
	for (auto _ : state)
		benchmark::DoNotOptimize(map.find(keys[next++ % keys.size()])->second->HP);
}
BENCHMARK(LookUpInUnorderedMap);
