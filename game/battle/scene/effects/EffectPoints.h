/// World positions on units and on the battlefield at which effects are placed and projectiles aim.
#pragma once

#include "engine/core/Math.h"

#include <optional>
#include <string_view>

class DravixUnit;

/// An anchor or a bone; empty if the unit has none of that name.
std::optional<Vec3> PointOn(const DravixUnit& unit, std::string_view name);
/// The head bone, else the anchor for hits.
std::optional<Vec3> HeadOf(const DravixUnit& unit);
/// The center of the unit's own side in the current round; its own position outside a battle.
Vec3 SideCenterOf(const DravixUnit& unit);
bool AreOnSameSide(const DravixUnit& a, const DravixUnit& b);
