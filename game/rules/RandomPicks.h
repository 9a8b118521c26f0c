/// Chance that the client itself decides: boxes that are opened without a server, and cameras.
#pragma once

#include "engine/core/Math.h"
#include "engine/core/Random.h"
#include "schema/AnimationEnums.h"

#include <span>
#include <string_view>
#include <vector>

class GameInfo;
struct RandomRow;

/// A uniform pick; null from an empty list.
template <class Row>
const Row* PickOne(Random& random, const std::vector<const Row*>& rows)
{
	return rows.empty() ? nullptr : rows[static_cast<size_t>(random.Range(0, static_cast<int>(rows.size())))];
}
/// A position, counted from 1, by its weight. A weight of 0 never wins, so without any weights the result is 0.
int PickWeighted(Random& random, std::span<const int> weights);
/// What a roll from 0 up to the sum of all weights hits.
int PickAt(std::span<const int> weights, int roll);
/// From a range cell such as "3/5": its first number to its last, both included.
int PickInRange(Random& random, std::string_view cell);

/// One row by its weight, or the first of rows that all weigh 0. Null only without any rows.
const RandomRow* GetRandomDrop(Random& random, std::span<const RandomRow* const> rows);

/// A camera move for a skill of this unit: returns its seconds. Without one, `start` and `end` stay as they are and
/// `defaultTime` is returned.
float GetCameraRndData(const GameInfo& info, eSkillCameraType camera, int unitTableId, Vec3& start, Vec3& end, float defaultTime);
