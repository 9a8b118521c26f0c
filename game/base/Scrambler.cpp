/*
 * Swaps the first and last block of a file's bytes in memory and writes the result, so the same
 * call also restores the file.
 */
#include "game/base/Scrambler.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>

static constexpr size_t kBlock = 256;

std::string ScrambleBundle(std::string bytes)
{
	// Halving the size keeps the two ranges apart: of 5 bytes, 2 and 2 change places and the
	// middle one stays.
	const auto block = static_cast<std::ptrdiff_t>(std::min(kBlock, bytes.size() / 2));
	std::swap_ranges(bytes.begin(), bytes.begin() + block, bytes.end() - block);
	return bytes;
}

void ScrambleBundleFile(const std::filesystem::path& from, const std::filesystem::path& to)
{
	std::ifstream in(from, std::ios::binary);
	const std::string bytes = ScrambleBundle(std::string(std::istreambuf_iterator<char>(in), {}));
	std::ofstream out(to, std::ios::binary);
	if (!in.is_open() || !out.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush())
		throw std::runtime_error("Cannot turn " + from.string() + " into " + to.string() + ".");
}
