/*
 * Reads the JSON catalog into a list of bundles and two maps, from addresses to bundle indices and
 * from labels to addresses, and answers lookups from them. Parse checks each index before it
 * returns the catalog, so the lookups use them unchecked. Nothing changes afterwards, and the
 * results point into the catalog instead of copying it.
 */
#include "engine/asset/Catalog.h"

#include "engine/asset/Bundle.h"
#include "engine/core/Codecs.h"
#include "engine/core/JsonLimits.h"
#include "engine/core/Text.h"

#include <algorithm>

#include <nlohmann/json.hpp>

namespace
{

/// Names become files in the cache, so they must be nothing but names.
bool IsPlainName(std::string_view name)
{
	// Slashes are not allowed, nor a dot in front, so neither ".." nor a path gets through.
	return !name.empty() && name.size() <= 200 && name.front() != '.' &&
		std::all_of(name.begin(), name.end(), [](unsigned char c) {
			// Spelled out because isalnum depends on the locale.
			return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-' ||
				c == '.' || c == ' ';
		});
}

bool IsHash(std::string_view text)
{
	return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

} // namespace

std::shared_ptr<const Catalog> Catalog::Parse(std::string_view json, std::string place, std::filesystem::path packaged)
{
	if (const std::string excess = JsonOverLimit(json); !excess.empty())
		throw AssetError("The content catalog " + excess + ".");
	const auto catalog = std::make_shared<Catalog>();
	catalog->_hash = Sha256(json);
	try
	{
		const nlohmann::json root = nlohmann::json::parse(json);
		if (root.at("format") != 1)
			throw AssetError("The content catalog was made for another version of the game.");
		for (const auto& item : root.at("bundles"))
		{
			BundleInfo bundle{ item.at("name"), item.at("hash"), item.at("size") };
			const std::string file = item.at("file");
			if (!IsPlainName(bundle.name) || !IsPlainName(file) || !IsHash(bundle.hash) || !Bundle::IsPossibleSize(bundle.size))
				throw AssetError("The content catalog names an impossible bundle: '" + bundle.name + "', '" + file + "'.");
			// The space is the only character IsPlainName admits that has to be escaped in an
			// address.
			if (packaged.empty())
				bundle.url = place + "/" + Replace(file, " ", "%20");
			else
				bundle.packaged = packaged / file;
			bundle.needs = item.value("needs", std::vector<int>());
			catalog->_bundles.push_back(std::move(bundle));
		}
		// Taken as true, it would tell the cache that nothing in it is needed any more.
		if (catalog->_bundles.empty())
			throw AssetError("The content catalog has no bundles.");
		// Bundles may need others further down the list, so the indices can be judged only when it
		// is complete.
		const auto isBundle = [&](int index) { return index >= 0 && index < static_cast<int>(catalog->_bundles.size()); };
		for (const BundleInfo& bundle : catalog->_bundles)
			if (!std::all_of(bundle.needs.begin(), bundle.needs.end(), isBundle))
				throw AssetError("In the content catalog, " + bundle.name + " needs a bundle that is not there.");
		for (const auto& item : root.at("assets"))
		{
			const auto [place, isNew] = catalog->_assets.emplace(item.at("address"), item.at("bundle"));
			if (!isNew || !isBundle(place->second))
				throw AssetError("The content catalog is wrong about '" + place->first + "'.");
			// The labels hold views of the keys in _assets. That works because a map never moves
			// its entries, and none is removed.
			for (const auto& label : item.value("labels", nlohmann::json::array()))
				catalog->_labels[label].push_back(place->first);
		}
		// Labels without assets are known all the same: whoever asks for their size gets 0 and no error.
		for (const auto& label : root.value("labels", nlohmann::json::array()))
			catalog->_labels[label];
	}
	catch (const nlohmann::json::exception& error)
	{
		throw AssetError(std::string("The content catalog cannot be read: ") + error.what());
	}
	return catalog;
}

std::vector<std::string_view> Catalog::Addresses() const
{
	std::vector<std::string_view> addresses;
	for (const auto& [address, _] : _assets)
		addresses.push_back(address);
	return addresses;
}

std::vector<const BundleInfo*> Catalog::WithNeeds(int bundle) const
{
	std::vector<const BundleInfo*> list{ &_bundles[bundle] };
	// With bundle 0 needing 1, and 1 needing 0 and 2, the list becomes 0, 1, 2. Nothing enters
	// twice, so circles come to an end. An index is used because push_back may invalidate
	// iterators.
	for (size_t i = 0; i < list.size(); ++i) // the list grows while we walk it
		for (const int needed : list[i]->needs)
			if (std::find(list.begin(), list.end(), &_bundles[needed]) == list.end())
				list.push_back(&_bundles[needed]);
	return list;
}

std::optional<AssetLocation> Catalog::Find(std::string_view address) const
{
	const auto asset = _assets.find(address);
	if (asset == _assets.end())
		return std::nullopt;
	// The address and the bundles point into this catalog, so the location shares its ownership.
	// This needs a catalog held by a shared_ptr, as Parse makes it.
	return AssetLocation{ asset->first, WithNeeds(asset->second), shared_from_this() };
}

std::vector<AssetLocation> Catalog::Locate(std::string_view key) const
{
	std::vector<AssetLocation> locations;
	if (auto asset = Find(key))
		locations.push_back(std::move(*asset));
	// A key can be address and label at once; its own asset then comes first. Find cannot fail
	// here, as labels list only known addresses.
	if (const auto label = _labels.find(key); label != _labels.end())
		for (const std::string_view address : label->second)
			locations.push_back(*Find(address));
	return locations;
}

bool Catalog::Has(std::string_view key) const { return _assets.contains(key) || _labels.contains(key); }
