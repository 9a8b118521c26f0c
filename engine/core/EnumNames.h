/// Names of enumerations, both ways: tables, settings, text keys and sprite names all spell members out.
///
/// By hand, once below the enumeration (outside any class), with its members in the order of their declaration:
///
///     enum class eTarget { Ally, Enemy, Self };
///     ENUM_NAMES(eTarget, Ally, Enemy, Self)
///
/// Generated code writes the same table without a macro:
///
///     template <> struct EnumNames<eTarget>
///     {
///         static constexpr EnumEntry kEntries[] = { { "Ally", 0 }, { "Enemy", 1 }, { "Self", 2 } };
///     };
///
/// Two names may share a value: both are read, and the one declared first is written.
#pragma once

#include "engine/core/ForEach.h"

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

struct EnumEntry
{
	std::string_view name;
	int64_t value;
};

template <class E>
struct EnumNames;

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires
{
	EnumNames<E>::kEntries;
};

#define ENUM_NAMES_ENTRY(type, member) { #member, static_cast<int64_t>(type::member) },
#define ENUM_NAMES(type, ...)                                                                                                    \
	template <>                                                                                                                  \
	struct EnumNames<type>                                                                                                       \
	{                                                                                                                            \
		static constexpr EnumEntry kEntries[] = { FOR_EACH_WITH(ENUM_NAMES_ENTRY, type, __VA_ARGS__) };                          \
	};

class EnumError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

/// A table of names, ordered for quick look-ups. Built on first use for each enumeration.
class EnumIndex
{
public:
	explicit EnumIndex(std::span<const EnumEntry> entries);
	~EnumIndex();

	std::span<const EnumEntry> Entries() const { return _entries; }
	const EnumEntry* FindName(std::string_view name) const;
	const EnumEntry* FindValue(int64_t value) const;
	/// Reads an exact member name or a decimal number; throws an EnumError that lists the members.
	int64_t Parse(std::string_view text) const;

private:
	std::span<const EnumEntry> _entries;
	std::vector<uint16_t> _byName;
	std::vector<uint16_t> _byValue;
	bool _dense = false; // values count up from 0, so a value is its own place
};

template <NamedEnum E>
const EnumIndex& IndexOf()
{
	static const EnumIndex index{ EnumNames<E>::kEntries };
	return index;
}

/// All members in the order of their declaration.
template <NamedEnum E>
constexpr std::span<const EnumEntry> MembersOf()
{
	return EnumNames<E>::kEntries;
}

/// The member with exactly this name, or the value 0.
template <NamedEnum E>
E EnumFromName(std::string_view name)
{
	const EnumEntry* entry = IndexOf<E>().FindName(name);
	return static_cast<E>(entry ? entry->value : 0);
}

/// Whether there is a member with exactly this name; only then is `out` written.
template <NamedEnum E>
bool TryEnumFromName(std::string_view name, E& out)
{
	const EnumEntry* entry = IndexOf<E>().FindName(name);
	if (entry)
		out = static_cast<E>(entry->value);
	return entry != nullptr;
}

/// Reads an exact name or a decimal number; anything else throws an EnumError.
template <NamedEnum E>
E ParseEnum(std::string_view text)
{
	return static_cast<E>(IndexOf<E>().Parse(text));
}

/// The member's name; empty for a value without one.
template <NamedEnum E>
std::string_view EnumName(E value)
{
	const EnumEntry* entry = IndexOf<E>().FindValue(static_cast<int64_t>(value));
	return entry ? entry->name : std::string_view();
}

/// The member's name, or the number for a value without one.
template <NamedEnum E>
std::string EnumText(E value)
{
	const std::string_view name = EnumName(value);
	return name.empty() ? std::to_string(static_cast<int64_t>(value)) : std::string(name);
}
