/// Records as JSON, for logs, canned answers and tests.
///
/// Keys are the names of the fields, in their order; members of enumerations are written by name and read by name or
/// number. Reading changes only the fields that are there, and throws a RecordJsonError for what does not fit.
#pragma once

#include "game/protocol/FieldVisitor.h"

#include <stdexcept>

class RecordJsonError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

template <class T>
concept Record = requires(T& record, FieldVisitor& visitor)
{
	record.Visit(visitor);
};

std::string WriteJson(void* record, void (*visit)(void* record, FieldVisitor& visitor), bool readable);
void ReadJson(std::string_view json, void* record, void (*visit)(void* record, FieldVisitor& visitor));

/// On one line, or indented to be read.
template <Record T>
std::string ToJson(const T& record, bool readable = false)
{
	// The writer changes nothing; only the walk over the fields is the same as for reading.
	return WriteJson(
		const_cast<T*>(&record), [](void* it, FieldVisitor& visitor) { static_cast<T*>(it)->Visit(visitor); }, readable);
}

template <Record T>
void FromJson(std::string_view json, T& record)
{
	ReadJson(json, &record, [](void* it, FieldVisitor& visitor) { static_cast<T*>(it)->Visit(visitor); });
}
