#include "game/title/DownloadMilestones.h"

#include "game/base/FSaveData.h"

using enum eSAVETYPE;

static constexpr int kStep = 250;

static int MegabytesOf(int64_t bytes) { return static_cast<int>(bytes >> 20); }

DownloadMilestones::DownloadMilestones(FSaveData& saved, int64_t labelBytes)
	: _saved(saved), _isCounting(!saved.GetValueToBoolean(Bundle_Finish, false))
{
	if (!_isCounting)
		return;
	if (saved.GetValueToInteger(Bundle_MaxSize, 0) < MegabytesOf(labelBytes))
		saved.SetValue(Bundle_MaxSize, MegabytesOf(labelBytes));
	_prevDownMB = saved.GetValueToInteger(Bundle_CurSize, 0);
	_lastLoggedMBIndex = _prevDownMB / kStep;
}

std::optional<int> DownloadMilestones::Reach(int64_t bytes)
{
	const int megabytes = _prevDownMB + MegabytesOf(bytes);
	if (!_isCounting || megabytes / kStep <= _lastLoggedMBIndex)
		return std::nullopt;
	_lastLoggedMBIndex = megabytes / kStep;
	_saved.SetValue(Bundle_CurSize, megabytes);
	return _lastLoggedMBIndex * kStep;
}

void DownloadMilestones::Finish(FSaveData& saved) { saved.SetValue(Bundle_Finish, true); }
