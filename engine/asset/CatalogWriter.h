/// Writes what Catalog reads.
#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class CatalogWriter
{
public:
	/// Gives the bundle's number. Bundles may need others that are added later.
	int AddBundle(std::string_view name, std::string_view hash, uint64_t size, const std::set<int>& needs = {});
	void AddAsset(std::string_view address, int bundle, const std::vector<std::string>& labels = {});
	/// Makes a label known, with assets or without.
	void AddLabel(std::string_view label) { _labels.insert(std::string(label)); }

	std::string Finish() const;

	/// The file that a bundle of this name and hash lies in, beside the catalog.
	static std::string FileOf(std::string_view name, std::string_view hash);

private:
	std::vector<std::string> _bundles, _assets; // each a line of JSON
	std::set<std::string> _labels;
};
