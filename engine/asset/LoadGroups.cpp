/*
 * Keeps one record for each address, with the group of its latest load and the assets loaded under
 * it. Each way of releasing takes the records out of the map first and lets their assets end
 * afterwards.
 */
#include "engine/asset/LoadGroups.h"

const LoadGroups::Record* LoadGroups::Find(std::string_view address) const
{
	const auto record = _records.find(address);
	return record != _records.end() ? &record->second : nullptr;
}

void LoadGroups::Add(std::string_view address, int group, Asset asset)
{
	Record& record = _records[std::string(address)];
	record.group = group;
	record.assets.push_back(std::move(asset));
}

void LoadGroups::Move(std::string_view address, int group)
{
	if (const auto record = _records.find(address); record != _records.end())
		record->second.group = group;
}

void LoadGroups::Release(const std::vector<int>& groups)
{
	// The assets go last: whatever their end sets off finds the records in order.
	std::vector<Record> released;
	for (auto record = _records.begin(); record != _records.end();)
	{
		if (std::find(groups.begin(), groups.end(), record->second.group) == groups.end())
		{
			++record;
			continue;
		}
		released.push_back(std::move(record->second));
		// erase gives the record that follows, so the loop must not step on by itself here.
		record = _records.erase(record);
	}
}

void LoadGroups::Release(std::string_view address)
{
	// The node leaves the map whole, and its assets end with `released` when the address can no
	// longer be found.
	if (const auto record = _records.find(address); record != _records.end())
		const auto released = _records.extract(record);
}

void LoadGroups::ReleaseAll() { const auto released = std::move(_records); }
