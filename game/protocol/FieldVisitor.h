/// Walks over the fields of any record without knowing its type: for JSON, logs, the test server and tests.
#pragma once

#include "engine/core/EnumNames.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

/// A whole number, a flag or a member of an enumeration, of any width.
class NumberField
{
public:
	template <std::integral T>
	explicit NumberField(T& value) : _place(&value), _size(sizeof(T)), _signed(std::is_signed_v<T>), _flag(std::same_as<T, bool>)
	{
	}
	template <NamedEnum E>
	explicit NumberField(E& value)
		: _place(&value), _size(sizeof(E)), _signed(std::is_signed_v<std::underlying_type_t<E>>), _names(&IndexOf<E>())
	{
	}

	/// The bits of a u64 as they are: a large one reads as negative.
	int64_t Get() const;
	/// Cuts off what does not fit.
	void Set(int64_t value) const;
	int Size() const { return _size; }
	bool IsSigned() const { return _signed; }
	bool IsFlag() const { return _flag; }
	const EnumIndex* Names() const { return _names; }

private:
	void* _place;
	uint8_t _size;
	bool _signed;
	bool _flag = false;
	const EnumIndex* _names = nullptr;
};

class FieldVisitor
{
public:
	virtual ~FieldVisitor() = default;
	/// Items of a list have no name.
	virtual void Number(std::string_view name, NumberField value) = 0;
	virtual void Text(std::string_view name, std::string& value) = 0;
	virtual void BeginRecord(std::string_view name) = 0;
	virtual void EndRecord() = 0;
	/// Gives the number of items that the list shall have; that of a fixed array cannot be changed.
	virtual size_t BeginList(std::string_view name, size_t size, bool fixed) = 0;
	virtual void EndList() = 0;

	// What records call for each of their fields. Not inlined: hundreds of fields share a dozen types.
	void operator()(std::string_view name, std::string& text) { Text(name, text); }
	template <class T>
	requires std::integral<T> || std::is_enum_v<T>
	[[gnu::noinline]] void operator()(std::string_view name, T& number) { Number(name, NumberField(number)); }
	template <class T>
	[[gnu::noinline]] void operator()(std::string_view name, std::vector<T>& items)
	{
		items.resize(BeginList(name, items.size(), false));
		for (T& item : items)
			(*this)({}, item);
		EndList();
	}
	template <class T, size_t N>
	[[gnu::noinline]] void operator()(std::string_view name, std::array<T, N>& items)
	{
		BeginList(name, N, true);
		for (T& item : items)
			(*this)({}, item);
		EndList();
	}
	template <class T>
	requires requires(T& record, FieldVisitor& visitor) { record.Visit(visitor); }
	[[gnu::noinline]] void operator()(std::string_view name, T& record)
	{
		BeginRecord(name);
		record.Visit(*this);
		EndRecord();
	}
};
