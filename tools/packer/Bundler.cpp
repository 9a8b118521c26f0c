/*
 * Groups converted assets into bundles by the destination in their packing rules, and describes
 * the outcome in a catalog and a manifest. The constructor does all the packing: it sorts
 * addresses into groups, makes the groups in parallel, and then notes which downloaded bundle
 * holds each address. Make asks Memory first, so an unchanged group is not packed again. Catalog
 * relies on the noted addresses through NeedsOf, which turns mentioned words into links between
 * bundles.
 */
#include "tools/packer/Bundler.h"

#include "tools/packer/Converter.h"

#include "engine/asset/Bundle.h"
#include "engine/asset/BundleManifest.h"
#include "engine/asset/CatalogWriter.h"
#include "engine/core/Codecs.h"
#include "engine/core/Parallel.h"
#include "engine/core/Text.h"

Bundler::Bundler(const MadeAssets& assets, const std::map<std::string, std::vector<std::string>>& mentions, Memory& memory)
	: _assets(assets), _mentions(mentions), _memory(memory)
{
	std::map<std::string, std::set<std::string>> bundles, named;
	std::set<std::string> builtIn;
	for (const auto& [address, asset] : assets)
	{
		// A split rule gives one bundle per file name: rule "Icon" with the address
		// "Icon/Item/7.png" leads to "Icon_7".
		const PackingRule& rule = *asset.rule;
		const std::string_view stem = WithoutEnding(address);
		if (rule.destination == eDestination::Bundle)
			bundles[rule.isSplit ? rule.name + "_" + std::string(stem.substr(stem.rfind('/') + 1)) : rule.name].insert(address);
		else if (rule.destination == eDestination::Named)
			named[rule.name].insert(address);
		// Not an else branch, because an asset may lie in a downloaded or named bundle and in the
		// built-in one as well.
		if (rule.destination == eDestination::BuiltIn || asset.isBuiltInToo)
			builtIn.insert(address);
	}
	const std::vector<std::pair<std::string, std::set<std::string>>> bundleList(bundles.begin(), bundles.end()),
		namedList(named.begin(), named.end());
	// Sized before the threads start, so that each job writes to a slot of its own and nothing
	// moves.
	_bundles.resize(bundleList.size());
	_named.resize(namedList.size());
	// With 3 bundles and 2 named ones, i runs from 0 to 5: 0 is the built-in bundle, 1 to 3 fill
	// _bundles, and 4 fills _named[0].
	ForEachInParallel(bundleList.size() + namedList.size() + 1, [&](size_t i) {
		if (i == 0)
			_builtIn = Make("Resources", builtIn, false);
		else if (i <= bundleList.size())
			_bundles[i - 1] = Make(bundleList[i - 1].first, bundleList[i - 1].second, false);
		else
			_named[i - 1 - bundleList.size()] =
				Make(namedList[i - 1 - bundleList.size()].first, namedList[i - 1 - bundleList.size()].second, true);
	});
	for (size_t i = 0; i < _bundles.size(); ++i)
		for (const std::string& address : _bundles[i].addresses)
			_bundleOf[address] = static_cast<int>(i);
}

MadeBundle Bundler::Make(const std::string& name, std::set<std::string> addresses, bool byFileName)
{
	// The same results give the same bundle, so its hash needs no second look.
	std::string recipe = byFileName ? "by file name\n" : "by address\n";
	for (const std::string& address : addresses)
		recipe += address + "\n" + _assets.at(address).result + "\n";
	const std::string recipeKey = "recipe-" + Sha256(recipe);
	MadeBundle bundle{ name, {}, 0, std::move(addresses) };
	if (const auto known = MappedFile::Open(_memory.Result(recipeKey)))
	{
		const std::vector<std::string_view> words = Split(known->View(), ' ');
		if (words.size() == 2 && TryParseUnsignedLong(words[1], bundle.size))
			bundle.hash = words[0];
		// The note alone is not enough: if the bundle itself is gone from Memory, it is packed
		// anew below.
		if (!bundle.hash.empty() && _memory.Has(bundle.Key()))
			return bundle;
	}

	BundleWriter writer;
	// A result holds each asset under its full address, even where the new bundle keeps only the
	// file name.
	for (const std::string& address : bundle.addresses)
		writer.Add(byFileName ? address.substr(address.rfind('/') + 1) : address,
			Bundle::FromFile(_memory.Result(_assets.at(address).result))->ReadPacked(address));
	const std::string bytes = writer.Finish();
	bundle.hash = Sha256(bytes);
	bundle.size = bytes.size();
	_memory.Write(bundle.Key(), bytes);
	_memory.Write(recipeKey, bundle.hash + " " + std::to_string(bundle.size));
	++_madeCount;
	return bundle;
}

std::set<int> Bundler::NeedsOf(int bundle) const
{
	std::set<int> needs;
	std::set<std::string> results;
	for (const std::string& address : _bundles[bundle].addresses)
		results.insert(_assets.at(address).result);
	// _bundleOf knows only the downloaded bundles, so words that name built-in or named content
	// alone add no need.
	for (const std::string& result : results)
		if (const auto mentions = _mentions.find(result); mentions != _mentions.end())
			for (const std::string& word : mentions->second)
				// Templates are named without their ending.
				for (const char* ending : { "", ".prefab" })
					if (const auto found = _bundleOf.find(word + ending); found != _bundleOf.end() && found->second != bundle)
						needs.insert(found->second);
	return needs;
}

std::string Bundler::Catalog(const std::vector<std::string>& labels) const
{
	CatalogWriter catalog;
	for (size_t i = 0; i < _bundles.size(); ++i)
	{
		// The needs are indexes into _bundles and may point to a bundle that is added later in
		// this loop.
		const MadeBundle& bundle = _bundles[i];
		const int number = catalog.AddBundle(bundle.name, bundle.hash, bundle.size, NeedsOf(static_cast<int>(i)));
		for (const std::string& address : bundle.addresses)
			catalog.AddAsset(address, number, _assets.at(address).rule->labels);
	}
	for (const std::string& label : labels)
		catalog.AddLabel(label);
	return catalog.Finish();
}

std::string Bundler::Manifest() const
{
	BundleManifest manifest;
	for (const MadeBundle& bundle : _named)
		manifest.bundles[bundle.name] = { bundle.hash, bundle.size };
	BundleWriter writer;
	writer.Add(BundleManifest::kName, manifest.Write());
	return writer.Finish();
}
