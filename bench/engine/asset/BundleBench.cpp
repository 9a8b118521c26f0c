// How long 200 MB of downloaded bundles take until everything in them can be loaded: at the first start, side by side with
// `sha256sum`, and at later ones, which know them already.

#include "engine/asset/BundleStore.h"
#include "engine/asset/CatalogWriter.h"
#include "engine/core/Codecs.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <cstring>
#include <random>

namespace
{

// A folder as downloads would leave it, with each bundle at name/hash. The 25 bundles hold 8 MiB
// of noise each, which compression could not shrink.
class Cache
{
public:
	Cache()
	{
		// mkdtemp writes the real name over the X's, so it needs a string that can be changed.
		std::string name = (std::filesystem::temp_directory_path() / "dravix-bench-XXXXXX").string();
		folder = ::mkdtemp(name.data());
		const Files files(folder);
		std::mt19937_64 random(1);
		for (int i = 0; i < 25; ++i)
		{
			std::string noise(8 << 20, '\0');
			// Eight bytes at a time fit exactly, because the size is a multiple of 8.
			for (size_t at = 0; at < noise.size(); at += 8)
			{
				const uint64_t bits = random();
				std::memcpy(&noise[at], &bits, 8);
			}
			BundleWriter writer;
			writer.Add("noise", noise);
			const std::string bytes = writer.Finish();
			bundles.push_back({ "bundle" + std::to_string(i), Sha256(bytes), bytes.size(), "http://nowhere" });
			files.Write(bundles.back().name + "/" + bundles.back().hash, bytes);
		}
	}
	~Cache() { std::filesystem::remove_all(folder); }

	std::filesystem::path folder;
	std::vector<BundleInfo> bundles;
};

// Built at the first call, before a timed loop begins, and removed from the disk when the program
// ends.
const Cache& TheCache()
{
	static const Cache cache;
	return cache;
}

void Open(benchmark::State& state, bool isFirstStart)
{
	const Cache& cache = TheCache();
	std::vector<const BundleInfo*> all;
	for (const BundleInfo& bundle : cache.bundles)
		all.push_back(&bundle);
	for (auto _ : state)
	{
		if (isFirstStart)
		{
			// Deletes the marks of earlier checks, so that each pass checks everything again, and
			// keeps the deleting out of the time. A mark that does not exist is no error for
			// remove.
			state.PauseTiming();
			for (const BundleInfo& bundle : cache.bundles)
				std::filesystem::remove(cache.folder / bundle.name / (bundle.hash + ".checked"));
			state.ResumeTiming();
		}
		// A new store in each pass, so nothing is carried over in its memory; what it knows must
		// come from the folder.
		Http http;
		BundleStore store(http, cache.folder);
		if (!store.Missing(all).empty())
			state.SkipWithError("A bundle is missing.");
	}
}

void CheckAndOpen(benchmark::State& state) { Open(state, true); }
void OpenKnown(benchmark::State& state) { Open(state, false); }

void Sha256Sum(benchmark::State& state)
{
	// The plus sign hands many files to one sha256sum, so starting processes hardly counts.
	const std::string command = "find " + TheCache().folder.string() + " -type f -exec sha256sum {} + >/dev/null";
	for (auto _ : state)
		if (std::system(command.c_str()) != 0)
			state.SkipWithError("sha256sum failed.");
}

} // namespace

// Real time, because the CPU time of this thread would leave out the work of the child process.
BENCHMARK(Sha256Sum)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(CheckAndOpen)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(OpenKnown)->Unit(benchmark::kMillisecond)->UseRealTime();
