/// Keeps loaded assets in memory until their time is over: at a scene change all that was loaded for the old scene is let
/// go together. Whatever still uses an asset, a figure on the screen for example, keeps it alive by itself.
#pragma once

#include "engine/asset/Asset.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <string>
#include <string_view>
#include <vector>

class LoadGroups
{
public:
	struct Record
	{
		int group = 0;
		std::vector<Asset> assets; // one for each load, the oldest first
	};

	/// Null when the address has no asset in any group.
	const Record* Find(std::string_view address) const;
	/// The whole record moves into the group of its latest load.
	void Add(std::string_view address, int group, Asset asset);
	void Move(std::string_view address, int group);

	void Release(const std::vector<int>& groups);
	void Release(std::string_view address);
	/// Lets go of single assets, whatever their address.
	template <class Test>
	void ReleaseIf(const Test& test)
	{
		std::vector<Asset> released;
		for (auto record = _records.begin(); record != _records.end();)
		{
			std::vector<Asset>& assets = record->second.assets;
			const auto end =
				std::stable_partition(assets.begin(), assets.end(), [&](const Asset& asset) { return !test(asset); });
			released.insert(released.end(), std::make_move_iterator(end), std::make_move_iterator(assets.end()));
			assets.erase(end, assets.end());
			record = assets.empty() ? _records.erase(record) : std::next(record);
		}
	}
	void ReleaseAll();

	const std::map<std::string, Record, std::less<>>& Records() const { return _records; }

private:
	std::map<std::string, Record, std::less<>> _records;
};
