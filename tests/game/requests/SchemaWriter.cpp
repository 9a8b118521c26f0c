/*
 * Reads the schema texts into two tables, one of records with their fields and one of messages
 * with their numbers, and encodes JSON values by them. The constructor fills both tables, and
 * Message only looks things up there. It writes the number of the message and then its record,
 * field by field in the order of the schema, with Write calling itself for records inside records.
 * What the JSON lacks is written as zeros, because the bytes carry no field names and a gap would
 * shift whatever follows.
 */
#include "SchemaWriter.h"

#include "engine/core/Text.h"

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

SchemaWriter::SchemaWriter(const std::string& folder)
{
	for (const char* part : { "/records", "/messages" })
		for (const auto& file : std::filesystem::directory_iterator(folder + part))
			Read(file.path());
}

void SchemaWriter::Read(const std::string& file)
{
	std::ifstream lines(file);
	std::string line, head, owner;
	uint16_t id = 0;
	while (std::getline(lines, line))
	{
		// A line without a tab opens a block, and its head and owner hold for the indented lines
		// after it. Text after # is cut off; without a #, find gives npos and the whole line
		// stays.
		const bool isInside = line.starts_with('\t');
		std::istringstream words(line.substr(0, line.find('#')));
		std::string first, second;
		if (!(words >> first) || first == "+")
			continue;
		words >> second;
		if (!isInside)
		{
			// For messages the heading gives the first number, and each line below takes the next
			// one.
			head = first;
			owner = second;
			if (head == "record")
				_records[owner];
			else if (head == "requests" || head == "answers")
				words >> id;
		}
		else if (head == "record")
		{
			// For "list" and "array" the second word is not the type yet. "array 3 u8" gives a
			// count of 3 and then the type u8.
			Field field{ .name = first, .type = second, .isList = second == "list" };
			if (second == "array")
				words >> field.count;
			if (second == "array" || second == "list")
				words >> field.type;
			_records[owner].push_back(field);
		}
		else if (head == "requests" || head == "answers")
			_messages[first] = { id++, second };
	}
}

static void WriteNumber(SchemaWriter::Bytes& out, uint64_t value, size_t size)
{
	// The lowest byte goes first: 0x1234 in two bytes is 34 12.
	for (size_t i = 0; i < size; i++)
		out.push_back(static_cast<uint8_t>(value >> 8 * i));
}

/// The length in bytes, seven bits at a time; bit 6 of the last byte is the sign. Then UTF-16.
static void WriteText(SchemaWriter::Bytes& out, const std::string& text)
{
	const std::u16string letters = ToUtf16(text);
	size_t length = letters.size() * 2;
	// The limit is 64 and not 128, because bit 6 of the last byte must stay clear for a positive
	// length. 84 becomes D4 00; as the single byte 54 it would read as negative.
	for (; length >= 64; length >>= 7)
		out.push_back(static_cast<uint8_t>((length & 0x7F) | 0x80));
	out.push_back(static_cast<uint8_t>(length));
	for (const char16_t letter : letters)
		WriteNumber(out, letter, 2);
}

void SchemaWriter::Write(Bytes& out, const std::string& type, const std::string& owner, const nlohmann::json& value) const
{
	static const std::map<std::string, size_t> kSizes = { { "u8", 1 }, { "bool", 1 }, { "u16", 2 }, { "i16", 2 }, { "u32", 4 },
		{ "i32", 4 }, { "u64", 8 }, { "i64", 8 }, { "eZAVErr", 8 } };
	if (type == "text")
		return WriteText(out, value.is_null() ? "" : value.get<std::string>());
	// "Piece" stands in the record that names it, or in one around that.
	std::string record = type;
	// Searches from the inside out. For Piece in A.B it tries Piece, A.B.Piece and then A.Piece.
	// If none is a record, the type is a number or an enumeration.
	for (std::string around = owner; !around.empty() && !_records.contains(record);)
	{
		record = around + "." + type;
		const size_t dot = around.rfind('.');
		around = dot == std::string::npos ? "" : around.substr(0, dot);
	}
	const auto fields = _records.find(record);
	if (fields == _records.end()) // a number, or an enumeration of one byte
	{
		const auto size = kSizes.find(type);
		return WriteNumber(out, value.is_null() ? 0 : value.get<uint64_t>(), size == kSizes.end() ? 1 : size->second);
	}
	for (const Field& field : fields->second)
	{
		// A missing field becomes a null value, which counts as 0, as an empty text or as an empty
		// list further down.
		const nlohmann::json item = value.is_object() && value.contains(field.name) ? value[field.name] : nlohmann::json();
		if (!field.isList && field.count == 0)
		{
			Write(out, field.type, record, item);
			continue;
		}
		if (field.isList)
			WriteNumber(out, item.size(), 2);
		// A list is as long as its JSON, with the length written before it. An array has no length
		// in the bytes, so it is filled up to its fixed count.
		for (size_t i = 0; i < (field.isList ? item.size() : field.count); i++)
			Write(out, field.type, record, i < item.size() ? item[i] : nlohmann::json());
	}
}

SchemaWriter::Bytes SchemaWriter::Message(const std::string& name, const nlohmann::json& record) const
{
	// at() throws for a name that the schema doesn't have.
	const auto& [id, type] = _messages.at(name);
	Bytes out;
	WriteNumber(out, id, 2);
	if (!type.empty())
		Write(out, type, "", record);
	return out;
}
