/// Chance that the client itself decides: boxes that are opened without a server, and cameras.
#pragma once

#include "engine/core/Math.h"
#include "schema/AnimationEnums.h"

#include <span>

class GameInfo;
class Random;
struct RandomRow;

/// One row by its weight; none only without any rows. The first row has one chance more than its weight says, so that even
/// with a weight of 0 it can win.
const RandomRow* GetRandomDrop(Random& random, std::span<const RandomRow* const> rows);

/// A camera move for a skill of this unit: returns its seconds. Without one, `start` and `end` stay as they are and
/// `defaultTime` is returned.
float GetCameraRndData(const GameInfo& info, eSkillCameraType camera, int unitTableId, Vec3& start, Vec3& end, float defaultTime);
