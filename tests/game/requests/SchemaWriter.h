/// Writes messages as a server's author would: by the rules of docs/network.md and the texts in schema/, and with nothing of the
/// game's own writer.
#pragma once

#include <nlohmann/json.hpp>

#include <cstdint>
#include <map>
#include <string>
#include <vector>

class SchemaWriter
{
public:
	using Bytes = std::vector<uint8_t>;

	/// Reads what stands in `folder`.
	explicit SchemaWriter(const std::string& folder);

	/// A message with one record, whose missing fields are 0 or empty.
	Bytes Message(const std::string& name, const nlohmann::json& record) const;

private:
	struct Field
	{
		std::string name, type;
		bool isList = false;
		size_t count = 0; // of an array
	};

	void Read(const std::string& file);
	void Write(Bytes& out, const std::string& type, const std::string& owner, const nlohmann::json& value) const;

	std::map<std::string, std::vector<Field>> _records;
	std::map<std::string, std::pair<uint16_t, std::string>> _messages; // id and record
};
