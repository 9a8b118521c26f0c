/// Requests that equip, level, lock and sell artifacts.
///
/// Equipping, swapping and taking off share one message, so only one of them can be queued. Their price, `goodsType` and
/// `goodsCnt`, is for the offline server alone.
#pragma once

#include "game/requests/Request.h"
#include "game/state/ArtifactData.h"

#include <cstdint>
#include <vector>

Request Send_ReqArtifactEquip(int64_t unitUID, int64_t artifactUID);
/// In place of the one that the unit wears there.
Request Send_ReqChangeArtifact(int64_t unitUID, int64_t artifactUID, int goodsType, int goodsCnt);
Request Send_ReqClearArtifact(int64_t unitUID, int64_t artifactUID, int goodsType, int goodsCnt);
/// Succeeds also when the roll fails: compare the level. `isFixGrow` buys a certain success.
Request Send_ReqArtifactLvUp(int64_t artifactUID, bool isFixGrow);
/// Toggles the lock of each.
Request Send_ReqArtifactSetState(const std::vector<ArtifactRef>& artifactList);
Request Send_ReqArtifactDispose(const std::vector<ArtifactRef>& artiList);
/// Sells one.
Request Send_ReqRemoveArtifact(int64_t artifactUID);
