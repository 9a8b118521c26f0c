/// Dispatch tables: written as rows of an enumeration member and a function, looked up by index.
#pragma once

#include <array>
#include <cstddef>
#include <span>

template <class Key, class Function>
struct LookupRow
{
	Key key;
	Function* function;
};

/// For keys from 0 up to but without `End`.
template <auto End, class Function>
class Lookup
{
public:
	using Key = decltype(End);
	using Row = LookupRow<Key, Function>;

	template <class... Lists>
	constexpr explicit Lookup(const Lists&... lists)
	{
		(Add(lists), ...);
	}

	/// Null for a key without a row.
	constexpr Function* operator[](Key key) const
	{
		return static_cast<size_t>(key) < _functions.size() ? _functions[static_cast<size_t>(key)] : nullptr;
	}

private:
	constexpr void Add(std::span<const Row> rows)
	{
		for (const Row& row : rows)
			_functions.at(static_cast<size_t>(row.key)) = row.function;
	}

	std::array<Function*, static_cast<size_t>(End)> _functions{};
};
