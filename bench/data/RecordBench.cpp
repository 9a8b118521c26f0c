// The answer to a log-in with the player's whole state, written and read; beside protobuf with the same fields.
#include "engine/rmi/MessageBuffer.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/FieldVisitor.h"

#include <benchmark/benchmark.h>

#include <random>

/// Fills records as a busy account would: many units and items, small levels, long ids.
class AccountFiller : public FieldVisitor
{
public:
	// The size of the number picks its limit: a two-byte one gets 0 to 4999, a four-byte one less
	// than 300,000. Flags and numbers with names use the entry for one byte. The zeros fill sizes
	// that must not occur, since they would divide by zero.
	void Number(std::string_view, NumberField value) override
	{
		const uint64_t most[] = { 0, 60, 5000, 0, 300'000, 0, 0, 0, UINT64_MAX };
		value.Set(static_cast<int64_t>(_random() % most[value.Names() || value.IsFlag() ? 1 : value.Size()]));
	}
	void Text(std::string_view, std::string& value) override { value = "Player " + std::to_string(_random() % 1000); }
	void BeginRecord(std::string_view) override {}
	void EndRecord() override {}
	// The depth of nesting decides the length: 200 entries in an outermost list, 8 in a list
	// inside it, 2 in deeper ones. Fixed lists keep their size but still count as a level.
	size_t BeginList(std::string_view, size_t size, bool fixed) override
	{
		++_lists;
		return fixed ? size : _lists == 1 ? 200 : _lists == 2 ? 8 : 2;
	}
	void EndList() override { --_lists; }

private:
	// The fixed seed and a new filler for each account give the same contents every time, so both
	// formats carry the same data.
	std::mt19937_64 _random{ 1 };
	int _lists = 0;
};

static PktMsgDetailUser Account()
{
	PktMsgDetailUser account;
	AccountFiller filler;
	account.Visit(filler);
	return account;
}

static void Write(benchmark::State& state)
{
	const PktMsgDetailUser account = Account();
	MessageBuffer buffer;
	for (auto _ : state)
	{
		// Without this the records would pile up, and the bytes counter after the loop would not
		// be the size of one record.
		buffer.Clear();
		account.Write(buffer);
		benchmark::DoNotOptimize(buffer.Bytes().data());
	}
	state.counters["bytes"] = static_cast<double>(buffer.Bytes().size());
}
BENCHMARK(Write)->Unit(benchmark::kMicrosecond);

static void Read(benchmark::State& state)
{
	MessageBuffer buffer;
	Account().Write(buffer);
	for (auto _ : state)
	{
		// Back to the start of the bytes written once above. The account is new in each pass, so
		// making and destroying its lists is part of the time.
		buffer.SetPosition(0);
		PktMsgDetailUser account;
		if (!account.Read(buffer))
			state.SkipWithError("The record did not come back.");
		benchmark::DoNotOptimize(account);
	}
}
BENCHMARK(Read)->Unit(benchmark::kMicrosecond);

#ifdef DRAVIX_WITH_PROTOBUF
#include "records.pb.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

/// Copies a record field by field into the protobuf message of the same name.
class ProtobufCopy : public FieldVisitor
{
public:
	// The caller keeps ownership of the message, which must outlive the copy. It stays at the
	// bottom of the stack.
	explicit ProtobufCopy(Message& message) { _open.push_back(&message); }

	void Number(std::string_view name, NumberField value) override
	{
		const FieldDescriptor* field = Field(name);
		Message& in = *_open.back();
		const auto* to = in.GetReflection();
		// Widened to 64 bits and narrowed again below, which keeps the sign: -1 becomes 2^64 - 1
		// and, cast to int32_t, -1 again.
		const auto number = static_cast<uint64_t>(value.Get());
		switch (field->cpp_type())
		{
		case FieldDescriptor::CPPTYPE_UINT64:
			field->is_repeated() ? to->AddUInt64(&in, field, number) : to->SetUInt64(&in, field, number);
			break;
		case FieldDescriptor::CPPTYPE_UINT32:
			field->is_repeated() ? to->AddUInt32(&in, field, static_cast<uint32_t>(number))
								 : to->SetUInt32(&in, field, static_cast<uint32_t>(number));
			break;
		case FieldDescriptor::CPPTYPE_INT32:
			field->is_repeated() ? to->AddInt32(&in, field, static_cast<int32_t>(number))
								 : to->SetInt32(&in, field, static_cast<int32_t>(number));
			break;
		// Whatever reaches this must be a single bool field, since SetBool accepts neither another
		// type nor a repeated field.
		default:
			to->SetBool(&in, field, number != 0);
		}
	}
	void Text(std::string_view name, std::string& value) override
	{
		_open.back()->GetReflection()->SetString(_open.back(), Field(name), value);
	}
	void BeginRecord(std::string_view name) override
	{
		const FieldDescriptor* field = Field(name);
		const auto* to = _open.back()->GetReflection();
		// The parent message owns the new one in both cases, so EndRecord just drops the pointer.
		// For an element of a list the name is empty and Field gives the list's own field, which
		// is looked up while the parent is still on top.
		_open.push_back(field->is_repeated() ? to->AddMessage(_open.back(), field) : to->MutableMessage(_open.back(), field));
	}
	void EndRecord() override { _open.pop_back(); }
	size_t BeginList(std::string_view name, size_t size, bool) override
	{
		// Remembered because the elements come without a name. The size goes back unchanged, so
		// the visit runs over the entries that are there.
		_lists.push_back(Field(name));
		return size;
	}
	void EndList() override { _lists.pop_back(); }

private:
	// An empty name means an element of the innermost open list. Otherwise one trailing underscore
	// is dropped, so "x_" finds "x", and the name is looked up in the innermost open message. An
	// unknown name gives null, which the callers use unchecked, so the schema must have each
	// visited field.
	const FieldDescriptor* Field(std::string_view name) const
	{
		if (name.empty())
			return _lists.back();
		if (name.ends_with('_'))
			name.remove_suffix(1);
		return _open.back()->GetDescriptor()->FindFieldByName(std::string(name));
	}

	std::vector<Message*> _open;
	std::vector<const FieldDescriptor*> _lists;
};

static bench::PktMsgDetailUser ProtobufAccount()
{
	PktMsgDetailUser account = Account();
	bench::PktMsgDetailUser message;
	ProtobufCopy copy(message);
	account.Visit(copy);
	return message;
}

static void WriteProtobuf(benchmark::State& state)
{
	const bench::PktMsgDetailUser account = ProtobufAccount();
	std::string bytes;
	for (auto _ : state)
	{
		// Replaces the contents of the string, which keeps its memory from pass to pass, so later
		// passes need not allocate it again.
		account.SerializeToString(&bytes);
		benchmark::DoNotOptimize(bytes.data());
	}
	state.counters["bytes"] = static_cast<double>(bytes.size());
}
BENCHMARK(WriteProtobuf)->Unit(benchmark::kMicrosecond);

static void ReadProtobuf(benchmark::State& state)
{
	const std::string bytes = ProtobufAccount().SerializeAsString();
	for (auto _ : state)
	{
		// A new message in each pass, as in Read, so both pay for building and destroying the
		// record.
		bench::PktMsgDetailUser account;
		if (!account.ParseFromString(bytes))
			state.SkipWithError("The record did not come back.");
		benchmark::DoNotOptimize(account);
	}
}
BENCHMARK(ReadProtobuf)->Unit(benchmark::kMicrosecond);
#endif
