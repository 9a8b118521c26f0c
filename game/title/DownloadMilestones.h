/// Counts the first download of an account in steps of 250 MiB, across labels and starts of the game: analytics wants to know
/// where new players give up.
#pragma once

#include <cstdint>
#include <optional>

class FSaveData;

class DownloadMilestones
{
public:
	/// For the download of one label.
	DownloadMilestones(FSaveData& saved, int64_t labelBytes);

	/// The milestone, in MiB, if a new one has been passed with so many bytes of this label.
	std::optional<int> Reach(int64_t bytes);
	/// Everything is here: later patches are not counted.
	static void Finish(FSaveData& saved);

private:
	FSaveData& _saved;
	bool _isCounting;
	int _prevDownMB = 0;
	int _lastLoggedMBIndex = 0;
};
