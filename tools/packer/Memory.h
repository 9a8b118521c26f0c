/// What earlier runs found out and made, so that a run only does what is new. Lies beside the tree; deleting it costs
/// nothing but time.
#pragma once

#include "engine/core/Files.h"

#include <cstdint>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class Memory
{
public:
	explicit Memory(const Files& target);

	/// The hash of a source that still looks as it did, by size and time.
	std::optional<std::string> HashOf(const std::string& path, uint64_t size, int64_t time) const;
	void SetHash(const std::string& path, uint64_t size, int64_t time, const std::string& hash);

	/// Where the result with this key lies, or will lie. It is kept until a whole run has not asked for it.
	std::filesystem::path Result(std::string_view key);
	bool Has(std::string_view key) { return std::filesystem::exists(Result(key)); }
	void Write(std::string_view key, std::string_view content);

	/// Whatever a run without faults wants to know again next time.
	std::map<std::string, std::string> notes;

	/// Called at the end of a run without faults.
	void Save() const;
	/// After a run with faults: what is good is remembered, and nothing is deleted.
	void SaveResults() const;

private:
	struct Source
	{
		uint64_t size = 0;
		int64_t time = 0;
		std::string hash;
	};

	const Files& _target;
	std::map<std::string, Source> _before, _now;
	std::mutex _mutex;
	std::set<std::string, std::less<>> _used;
};
