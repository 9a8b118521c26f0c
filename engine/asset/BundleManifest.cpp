/*
 * Turns the list of named bundles into tab-separated text and back. Read refuses the whole text at
 * the first malformed line, so no half-read list is ever returned.
 */
#include "engine/asset/BundleManifest.h"

#include "engine/asset/Bundle.h"
#include "engine/core/Text.h"

// A line for each bundle: "name hash size", with tabs in between.

BundleManifest BundleManifest::Read(const Bundle& bundle)
{
	BundleManifest manifest;
	const AssetBytes bytes = bundle.Read(kName);
	ForEachPiece(bytes.View(), '\n', [&](std::string_view line) {
		const std::vector<std::string_view> words = Split(line, '\t');
		Version version;
		// Write ends its last line with a line break too, so an empty piece is no damage.
		if (line.empty())
			return;
		if (words.size() != 3 || words[1].size() != 64 ||
			words[1].find_first_not_of("0123456789abcdef") != std::string_view::npos ||
			!TryParseUnsignedLong(words[2], version.size) || !Bundle::IsPossibleSize(version.size))
			throw AssetError("The manifest of the bundles is damaged.");
		version.hash = words[1];
		// When a name occurs twice, its last line wins.
		manifest.bundles[std::string(words[0])] = version;
	});
	return manifest;
}

std::string BundleManifest::Write() const
{
	std::string text;
	for (const auto& [name, version] : bundles)
		text += name + "\t" + version.hash + "\t" + std::to_string(version.size) + "\n";
	return text;
}
