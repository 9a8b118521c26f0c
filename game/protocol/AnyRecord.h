/// A record whose type is only known by name while the program runs: for canned answers, logs and tests.
#pragma once

#include <span>
#include <string_view>
#include <utility>

class FieldVisitor;
class MessageBuffer;

/// What can be done with a record behind a plain pointer. Each record has its own as `T::Type`.
struct RecordType
{
	std::string_view name; // that of the schema: "PktMsgUnit.Piece"
	void* (*make)();
	void (*drop)(void* record);
	bool (*read)(void* record, MessageBuffer& in);
	void (*write)(const void* record, MessageBuffer& out);
	void (*visit)(void* record, FieldVisitor& visitor);
};

class AnyRecord
{
public:
	explicit AnyRecord(const RecordType& type) : _type(&type), _record(type.make()) {}
	AnyRecord(AnyRecord&& other) noexcept : _type(other._type), _record(std::exchange(other._record, nullptr)) {}
	AnyRecord& operator=(AnyRecord&& other) noexcept
	{
		std::swap(_type, other._type);
		std::swap(_record, other._record);
		return *this;
	}
	~AnyRecord()
	{
		if (_record)
			_type->drop(_record);
	}

	const RecordType& Type() const { return *_type; }
	bool Read(MessageBuffer& in) { return _type->read(_record, in); }
	void Write(MessageBuffer& out) const { _type->write(_record, out); }
	void Visit(FieldVisitor& visitor) { _type->visit(_record, visitor); }
	/// The record itself, or none when it is of another type.
	template <class T>
	T* As()
	{
		return _type == &T::Type ? static_cast<T*>(_record) : nullptr;
	}

private:
	const RecordType* _type;
	void* _record;
};

/// In the order of their names.
std::span<const RecordType* const> AllRecordTypes();
const RecordType* FindRecordType(std::string_view name);
