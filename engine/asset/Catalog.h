/// The list of everything that can be loaded: which address lies in which bundle, which labels it carries, and which
/// other bundles must be there before it is complete. The packer writes it, as JSON, beside the bundles:
///
///     { "format": 1,
///       "bundles": [ { "name": "UIIcon", "file": "UIIcon_1f3a….bundle", "hash": "1f3a…", "size": 81234, "needs": [ 2 ] } ],
///       "assets": [ { "address": "Icon/Item/1.png", "bundle": 0, "labels": [ "UIIcon" ] } ],
///       "labels": [ "UIIcon", "Temp_AOS" ] }
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A bundle as a catalog or a manifest names it. Name and hash together say exactly which bytes are meant.
struct BundleInfo
{
	std::string name;
	std::string hash;  // SHA-256 of the file in hexadecimal
	uint64_t size = 0; // 0: not known
	std::string url;
	std::filesystem::path packaged; // comes with the game: used where it lies
	std::vector<int> needs;
};

class Catalog;

/// Where an asset lies. Holds on to its catalog.
struct AssetLocation
{
	std::string_view address;
	/// Its own bundle first, then all that it needs.
	std::vector<const BundleInfo*> bundles;
	std::shared_ptr<const Catalog> catalog;
};

class Catalog : public std::enable_shared_from_this<Catalog>
{
public:
	/// Throws an AssetError for a text that is no catalog. `place` is the address of the folder that the bundles lie in; a
	/// folder of this machine is `packaged` instead, and its bundles are used where they lie.
	static std::shared_ptr<const Catalog> Parse(std::string_view json, std::string place, std::filesystem::path packaged = {});

	/// SHA-256 of the text that it was read from.
	const std::string& Hash() const { return _hash; }
	const std::vector<BundleInfo>& Bundles() const { return _bundles; }
	std::vector<std::string_view> Addresses() const;

	bool Has(std::string_view key) const;
	/// The asset at this very address; labels don't count.
	std::optional<AssetLocation> Find(std::string_view address) const;
	/// The asset at an address, or all that carry a label.
	std::vector<AssetLocation> Locate(std::string_view key) const;

private:
	std::vector<const BundleInfo*> WithNeeds(int bundle) const;

	std::string _hash;
	std::vector<BundleInfo> _bundles;
	std::map<std::string, int, std::less<>> _assets; // the bundle of each address
	std::map<std::string, std::vector<std::string_view>, std::less<>> _labels;
};
