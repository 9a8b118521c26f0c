/*
 * Turns any record into JSON text and back by walking over its fields as a FieldVisitor. Writing
 * builds a tree during the walk and then prints it; reading parses the text first and looks up
 * each field as the walk reaches it, so keys that no field asks for go unnoticed. Both directions
 * keep a stack of the open records and lists, whose top is where the next field belongs, so each
 * Begin needs its End.
 */
#include "game/protocol/RecordJson.h"

#include "engine/core/Text.h"

#include <nlohmann/json.hpp>

using Json = nlohmann::ordered_json;

class JsonWriter : public FieldVisitor
{
public:
	JsonWriter() { _open.push_back(&_root); }
	const Json& Root() const { return _root; }

	void Number(std::string_view name, NumberField value) override
	{
		// A value without a named member falls through to a plain number, which the reader accepts
		// as well.
		const EnumEntry* member = value.Names() ? value.Names()->FindValue(value.Get()) : nullptr;
		if (member)
			Put(name, std::string(member->name));
		else if (value.IsFlag())
			Put(name, value.Get() != 0);
		else if (value.IsSigned())
			Put(name, value.Get());
		else
			Put(name, static_cast<uint64_t>(value.Get()));
	}
	void Text(std::string_view name, std::string& value) override { Put(name, ToValidUtf8(value)); }
	void BeginRecord(std::string_view name) override { _open.push_back(&Put(name, Json::object())); }
	void EndRecord() override { _open.pop_back(); }
	size_t BeginList(std::string_view name, size_t size, bool) override
	{
		_open.push_back(&Put(name, Json::array()));
		return size;
	}
	void EndList() override { _open.pop_back(); }

private:
	Json& Put(std::string_view name, Json value)
	{
		Json& in = *_open.back();
		if (in.is_array())
			return in.get_ref<Json::array_t&>().emplace_back(std::move(value));
		return in[std::string(name)] = std::move(value);
	}

	Json _root = Json::object();
	// Points into _root. A parent gets no new entry while a child is open, so growing never moves
	// a container that is still on the stack.
	std::vector<Json*> _open;
};

class JsonReader : public FieldVisitor
{
public:
	explicit JsonReader(const Json& root) { _open.push_back({ &root, "", 0 }); }

	void Number(std::string_view name, NumberField field) override
	{
		const Json* value = Take(name);
		if (!value)
			return;
		// The cast keeps all bits of a u64 above the signed range, and Set stores them unchanged
		// in a field of eight bytes.
		if (value->is_number_integer())
			field.Set(value->is_number_unsigned() ? static_cast<int64_t>(value->get<uint64_t>()) : value->get<int64_t>());
		else if (value->is_boolean())
			field.Set(value->get<bool>());
		else if (const EnumEntry* member = value->is_string() && field.Names()
				? field.Names()->FindName(value->get_ref<const std::string&>())
				: nullptr)
			field.Set(member->value);
		else
			Fail(name, field.Names() ? "a member's name or number" : "a whole number", *value);
	}
	void Text(std::string_view name, std::string& text) override
	{
		const Json* value = Take(name);
		if (value && !value->is_string())
			Fail(name, "a text", *value);
		if (value)
			text = value->get<std::string>();
	}
	void BeginRecord(std::string_view name) override
	{
		const Json* value = Take(name);
		if (value && !value->is_object())
			Fail(name, "an object", *value);
		// Opened even when the JSON has no such record: the fields inside then find nothing and
		// keep their values, and EndRecord still has a place to pop.
		Open(name, value);
	}
	void EndRecord() override { _open.pop_back(); }
	size_t BeginList(std::string_view name, size_t size, bool fixed) override
	{
		const Json* value = Take(name);
		if (value && !value->is_array())
			Fail(name, "a list", *value);
		if (value && fixed && value->size() != size)
			Fail(name, "exactly " + std::to_string(size) + " items", *value);
		Open(name, value);
		// The JSON decides how long a list becomes; one that is missing keeps its size.
		return value ? value->size() : size;
	}
	void EndList() override { _open.pop_back(); }

private:
	struct Place
	{
		const Json* value; // none when the JSON says nothing about this record or list
		std::string path;
		size_t next;
	};

	void Open(std::string_view name, const Json* value) { _open.push_back({ value, Path(name), 0 }); }
	std::string Path(std::string_view name) const
	{
		const Place& in = _open.back();
		// Take has already moved on to the next item, hence the minus one. A path reads like
		// "infos_[2].cnt_".
		return name.empty() ? in.path + "[" + std::to_string(in.next - 1) + "]"
							: in.path + (in.path.empty() ? "" : ".") + std::string(name);
	}
	const Json* Take(std::string_view name)
	{
		Place& in = _open.back();
		if (!in.value)
			return nullptr;
		if (name.empty())
			return &(*in.value)[in.next++];
		const auto found = in.value->find(std::string(name));
		return found == in.value->end() ? nullptr : &*found;
	}
	[[noreturn]] void Fail(std::string_view name, const std::string& wanted, const Json& value) const
	{
		throw RecordJsonError(Path(name) + " must be " + wanted + ", not " + value.dump().substr(0, 60) + ".");
	}

	std::vector<Place> _open;
};

std::string WriteJson(void* record, void (*visit)(void*, FieldVisitor&), bool readable)
{
	JsonWriter writer;
	visit(record, writer);
	return writer.Root().dump(readable ? 2 : -1);
}

void ReadJson(std::string_view json, void* record, void (*visit)(void*, FieldVisitor&))
{
	// Without exceptions, broken text parses to a discarded value. That is no object either, so
	// both cases end in the same error.
	const Json root = Json::parse(json, nullptr, false);
	if (!root.is_object())
		throw RecordJsonError("A record needs a JSON object.");
	JsonReader reader(root);
	// If a field fails, those visited before it keep their new values.
	visit(record, reader);
}
