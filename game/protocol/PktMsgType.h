/// Questions about the bits that records pack into one number. Bit indexes count modulo 64.
#pragma once

#include <cstdint>

struct PktMsgType
{
	static constexpr bool IsOnBitIdx_Func(uint64_t value, int index) { return (value >> (index & 63)) & 1; }
	static constexpr uint64_t DoOnBitIdx_Func(uint64_t value, int index) { return value | uint64_t(1) << (index & 63); }
	static constexpr uint64_t DoOffBitIdx_Func(uint64_t value, int index) { return value & ~(uint64_t(1) << (index & 63)); }
	/// Whether every bit of `wanted` is set.
	static constexpr bool _IsOnBit(uint64_t value, uint64_t wanted) { return (value & wanted) == wanted; }
	static constexpr uint64_t _DoOnBit(uint64_t value, uint64_t on) { return value | on; }
	static constexpr uint64_t _DoOffBit(uint64_t value, uint64_t off) { return value & ~off; }
	static constexpr uint64_t _GetBitArea(uint64_t value, uint64_t start) { return value >> (start & 63); }

	/// A number packed into others: item `index` of those that are as wide as T.
	template <class T>
	static constexpr T Part(uint64_t value, uint64_t index)
	{
		return static_cast<T>(value >> (index * sizeof(T) * 8 & 63));
	}
};
