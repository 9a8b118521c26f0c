/// How the fields of a record travel. Only the generated bodies of the records include this.
///
/// Fields follow each other without tags or lengths. Reading stops at the first field whose bytes are missing; what was
/// read before it stays. Nothing is reserved that the message has no bytes for.
#pragma once

#include "engine/rmi/MessageBuffer.h"
#include "game/protocol/AnyRecord.h"
#include "game/protocol/FieldVisitor.h"

#include <algorithm>

/// Enumerations travel as one byte; only the error numbers need all eight.
template <class E>
using WireEnum = std::conditional_t<sizeof(E) == 8, uint64_t, uint8_t>;

// Lists of these are copied as one block. bool is left out because std::vector<bool> packs its
// items and has no array to copy into.
template <class T>
concept PlainNumber = std::integral<T> && !std::same_as<T, bool>;

// Made for one pass over one record: Fields calls it with each field in order, and `complete`
// tells at the end whether all bytes were there.
struct FieldReader
{
	MessageBuffer& in;
	bool complete = true;

	// Once a read has failed, && skips all later ones. Without tags, a field read from the wrong
	// place would look like a good value.
	void operator()(const char*, auto& field) { complete = complete && Read(field); }

	template <std::integral T>
	bool Read(T& value)
	{
		return in.Read(value);
	}
	template <class E>
	requires std::is_enum_v<E>
	bool Read(E& value)
	{
		// The field is assigned even when the read fails, so the number needs a defined start. A
		// number that no member has is taken as it is.
		WireEnum<E> number = 0;
		const bool read = in.Read(number);
		value = static_cast<E>(number);
		return read;
	}
	bool Read(std::string& text) { return in.ReadText(text); }
	template <class Record>
	requires std::is_class_v<Record>
	bool Read(Record& record) { return record.Read(in); }
	// The count is a u16 in front of the items. The list is replaced, not extended, and fewer
	// items than announced make the read fail.
	template <class T>
	[[gnu::noinline]] bool Read(std::vector<T>& items)
	{
		uint16_t count = 0;
		in.Read(count); // a missing count is an empty list; the next field then notices the end
		items.clear();
		if constexpr (PlainNumber<T>)
		{
			// The bytes that are left limit the size: a count of 60000 with 10 bytes remaining
			// makes two u32 items, not 60000, and the comparison below then gives false.
			items.resize(std::min<size_t>(count, in.Remaining() / sizeof(T)));
			if (!items.empty())
				in.ReadBytes(items.data(), items.size() * sizeof(T));
			return items.size() == count;
		}
		else
		{
			// kLeastSize must be above 0 and no larger than the shortest T on the wire, or this
			// limit would cut off items that did arrive.
			items.resize(std::min<size_t>(count, in.Remaining() / T::kLeastSize));
			for (size_t i = 0; i < items.size(); ++i)
				if (!items[i].Read(in))
				{
					// Drops the item that broke off and the untouched ones after it, so only whole
					// items stay.
					items.resize(i);
					return false;
				}
			return items.size() == count;
		}
	}
	template <class T, size_t N>
	bool Read(std::array<T, N>& items)
	{
		// No count travels, as both sides know N. all_of stops at the first missing item and
		// leaves the later ones as they were.
		return std::ranges::all_of(items, [this](T& item) { return Read(item); });
	}
};

// The mirror of FieldReader: each kind of field must be written here exactly as it is read there,
// since nothing in the bytes would reveal a difference.
struct FieldWriter
{
	MessageBuffer& out;

	void operator()(const char*, const auto& field) { Write(field); }

	template <std::integral T>
	void Write(T value)
	{
		out.Write(value);
	}
	template <class E>
	requires std::is_enum_v<E>
	void Write(E value) { out.Write(static_cast<WireEnum<E>>(value)); }
	void Write(const std::string& text) { out.WriteText(text); }
	template <class Record>
	requires std::is_class_v<Record>
	void Write(const Record& record) { record.Write(out); }
	template <class T>
	[[gnu::noinline]] void Write(const std::vector<T>& items)
	{
		// The count has 16 bits, so 65536 items would be announced as 0 and their bytes taken for
		// the next fields. Fields written before the throw stay in the buffer.
		if (items.size() > UINT16_MAX)
			throw MessageError("A list of " + std::to_string(items.size()) + " items is too long for a message.");
		out.Write(static_cast<uint16_t>(items.size()));
		if constexpr (PlainNumber<T>)
			out.WriteBytes(items.data(), items.size() * sizeof(T));
		else
			for (const T& item : items)
				Write(item);
	}
	template <class T, size_t N>
	void Write(const std::array<T, N>& items)
	{
		for (const T& item : items)
			Write(item);
	}
};

// Lambdas without captures become plain function pointers, so the table can be built at compile
// time. What `make` creates must go back to `drop` of the same table, which knows the type to
// delete.
template <class T>
constexpr RecordType TypeOf(std::string_view name)
{
	return {
		name,
		[]() -> void* { return new T; },
		[](void* record) { delete static_cast<T*>(record); },
		[](void* record, MessageBuffer& in) { return static_cast<T*>(record)->Read(in); },
		[](const void* record, MessageBuffer& out) { static_cast<const T*>(record)->Write(out); },
		[](void* record, FieldVisitor& visitor) { static_cast<T*>(record)->Visit(visitor); },
	};
}

// Reading, writing and visiting all go through the record's one Fields function, so their order
// cannot drift apart. constinit has Type ready before any code runs at start-up. AnyRecord
// compares the address of Type, so each record needs these bodies exactly once in the program.
#define RECORD_BODIES(Record, name)                                                                                              \
	constinit const RecordType Record::Type = TypeOf<Record>(name);                                                              \
	bool Record::Read(MessageBuffer& in)                                                                                         \
	{                                                                                                                            \
		FieldReader reader{ in };                                                                                                \
		Fields(reader, *this);                                                                                                   \
		return reader.complete;                                                                                                  \
	}                                                                                                                            \
	void Record::Write(MessageBuffer& out) const                                                                                 \
	{                                                                                                                            \
		FieldWriter writer{ out };                                                                                               \
		Fields(writer, *this);                                                                                                   \
	}                                                                                                                            \
	void Record::Visit(FieldVisitor& visitor) { Fields(visitor, *this); }
