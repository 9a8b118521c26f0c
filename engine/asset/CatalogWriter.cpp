/*
 * Collects bundles and assets as finished JSON entries and joins them into the text that
 * Catalog::Parse reads. Assets refer to bundles by position, so the bundles must stay in the order
 * in which they were added.
 */
#include "engine/asset/CatalogWriter.h"

#include "engine/core/Text.h"

#include <nlohmann/json.hpp>

int CatalogWriter::AddBundle(std::string_view name, std::string_view hash, uint64_t size, const std::set<int>& needs)
{
	const nlohmann::ordered_json bundle{ { "name", name }, { "file", FileOf(name, hash) }, { "hash", hash }, { "size", size },
		{ "needs", needs } };
	// The position of this entry is the index that assets and the needs of other bundles use.
	_bundles.push_back(bundle.dump());
	return static_cast<int>(_bundles.size()) - 1;
}

void CatalogWriter::AddAsset(std::string_view address, int bundle, const std::vector<std::string>& labels)
{
	const nlohmann::ordered_json asset{ { "address", address }, { "bundle", bundle }, { "labels", labels } };
	_assets.push_back(asset.dump());
	_labels.insert(labels.begin(), labels.end());
}

std::string CatalogWriter::Finish() const
{
	// One entry a line: two versions of a catalog are easily compared.
	return "{ \"format\": 1,\n\"bundles\": [\n" + Join(_bundles, ",\n") + "],\n\"assets\": [\n" + Join(_assets, ",\n") +
		"],\n\"labels\": " + nlohmann::json(_labels).dump() + " }\n";
}

std::string CatalogWriter::FileOf(std::string_view name, std::string_view hash)
{
	// Takes 16 of the hash's characters; the full hash stands in the entry itself.
	return std::string(name).append("_").append(hash.substr(0, 16)).append(".bundle");
}
