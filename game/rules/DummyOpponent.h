/// The arena opponent that the client makes up: offline, and when the server finds nobody.
#pragma once

#include "game/state/ArenaData.h"
#include "game/state/ArtifactData.h"

/// By the ArenaPvPTeam row of the player's tier. The team is smaller if its pool has too few units, and empty without a row.
ArenaMatchUserInfoData CreateDummyMatchUserData(const GameInfo& info);
ArenaMatchUserInfoData CreateDummyMatchUserData(const GameInfo& info, const ArenaPvPRow* tier);
/// The profile picture with this pupil.
int GetFaceOf(const GameInfo& info, int unitTableId);
/// One that nobody owns, grown to this level. Null if the recipe yields none.
std::optional<ArtifactData> AddDummyArtifactData(const GameInfo& info, int createId, int level);
/// The stat that an option raises; eBattleStats::_MAX_ for none.
eBattleStats GetArtifactOptWithStatsType(eArtifactsOptType type);
