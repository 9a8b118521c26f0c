/// The list of the bundles that are asked for by name, with the version of each. It lies in a bundle of its own.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

class Bundle;

struct BundleManifest
{
	static constexpr const char* kName = "AssetBundleManifest";

	struct Version
	{
		std::string hash; // SHA-256 in hexadecimal
		uint64_t size = 0;
	};
	std::map<std::string, Version, std::less<>> bundles;

	/// Throws an AssetError when the bundle holds no manifest.
	static BundleManifest Read(const Bundle& bundle);
	std::string Write() const;
};
