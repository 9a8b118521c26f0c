// What numbers and names cost on a screen full of them, beside the plainest way to get the same.
#include "engine/core/Curve.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"

#include <benchmark/benchmark.h>

#include <cstdio>
#include <string>
#include <unordered_map>

// The numbers run from 1,000,000 to 1,000,999, so the count of digits stays the same.
static void PlainPrint(benchmark::State& state)
{
	char text[32];
	for (int i = 0; auto _ : state)
	{
		std::snprintf(text, sizeof text, "%d", 1000000 + i++ % 1000);
		benchmark::DoNotOptimize(text);
	}
}
BENCHMARK(PlainPrint);

// The same numbers as in PlainPrint, so the difference is the price of the grouping.
static void GroupedNumber(benchmark::State& state)
{
	for (int i = 0; auto _ : state)
		benchmark::DoNotOptimize(FormatNumber(1000000 + i++ % 1000, "#,##0"));
}
BENCHMARK(GroupedNumber);

// Dividing by 7 gives values from 0 to about 142.71, most of them with more decimals than the
// pattern shows.
static void Percentage(benchmark::State& state)
{
	for (int i = 0; auto _ : state)
		benchmark::DoNotOptimize(Format("{0:0.0#}%", static_cast<float>(i++ % 1000) / 7));
}
BENCHMARK(Percentage);

// The reference for NameOfEnumeration, with the same names in the same order. The index runs to
// 31, so eEasing must have at least 32 members.
static void HashedName(benchmark::State& state)
{
	std::unordered_map<std::string_view, int64_t> names;
	for (const EnumEntry& entry : MembersOf<eEasing>())
		names.emplace(entry.name, entry.value);
	for (size_t i = 0; auto _ : state)
		benchmark::DoNotOptimize(names.find(MembersOf<eEasing>()[i++ % 32].name)->second);
}
BENCHMARK(HashedName);

static void NameOfEnumeration(benchmark::State& state)
{
	for (size_t i = 0; auto _ : state)
		benchmark::DoNotOptimize(EnumFromName<eEasing>(MembersOf<eEasing>()[i++ % 32].name));
}
BENCHMARK(NameOfEnumeration);

static void LengthOfText(benchmark::State& state)
{
	// The five Korean and Chinese characters take three bytes each in UTF-8 but one UTF-16 unit,
	// so the length differs from the size in bytes.
	const std::string text = "한글과 漢字, and some English words for good measure";
	for (auto _ : state)
		benchmark::DoNotOptimize(Utf16Length(text));
}
BENCHMARK(LengthOfText);
