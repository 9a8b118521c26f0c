/// Words of 32 flags, as tables and records keep them. Places are counted from 0, and 32 is place 0 again.
#pragma once

#include <cstdint>

constexpr bool IsOnBitIdx(uint32_t flags, int index) { return flags >> (index & 31) & 1; }
constexpr void DoOnBitIdx(uint32_t& flags, int index) { flags |= 1u << (index & 31); }
constexpr void DoOffBitIdx(uint32_t& flags, int index) { flags &= ~(1u << (index & 31)); }
