/// Makes Random::FromDevice repeatable, for tests: effects, idle motions and camera shakes then run the same way each time.
#pragma once

#include <cstdint>
#include <optional>

/// The generators made from now on get this seed and those that follow it. With nullopt they are seeded by the system again.
void SetDeviceSeed(std::optional<uint64_t> seed);
