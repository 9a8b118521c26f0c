/// Base of the binary twins of the tables, which are generated into Qorbel::TableSystem::Generated. A twin has the lists and
/// look-ups of its live table, and is filled once, from a binary table file.
///
/// The decoded file, little-endian; a text is its length in LEB128, then UTF-8:
///
///     header  magic (4), format version (4), schema hash (4)
///     body    number of sheets (4), and for each: name, number of rows (4), number of columns (4), their names, the rows
///     row     for each column a tag byte that nobody reads, then the value
#pragma once

#include "game/tables/TableInfo.h"
#include "game/tables/binary/QblfManifest.h"

#include <cstddef>

class CsvTable;

namespace Qorbel::TableSystem
{

class BodyReader;

/// What a file must be like to fit a twin.
struct TwinInfo
{
	const TableInfo& table; // its columns bear the names of the live table's
	uint32_t SchemaHash;
	int spareCells = 0; // texts at the end of each row that are not kept
};

class TableBase
{
public:
	virtual ~TableBase() = default;

	/// `encryptedData` is the file without its Base64. False, with a logged error, for whatever cannot be read.
	bool Load(std::string_view encryptedData, std::string_view tableName, const QblfKeyStore& keys);

protected:
	/// `lists` is the twin, in which its TableInfo finds them.
	TableBase(const TwinInfo& info, void* lists) : _info(info), _lists(lists) {}

	virtual bool IsKept(const ColumnInfo&) const { return true; }

private:
	bool ValidateHeader(BodyReader& reader) const;
	void Deserialize(BodyReader& reader);

	const TwinInfo& _info;
	void* _lists;
	std::vector<std::byte> _rows; // packed as the live tables are
};

/// A twin of texts, which can leave out all languages but one.
class IQblfLocalizable : public TableBase
{
public:
	/// Before Load. With a code that no column has, only the keys are kept.
	void SetActiveLanguage(std::string langToken) { _activeLangToken = std::move(langToken); }

protected:
	using TableBase::TableBase;

private:
	bool IsKept(const ColumnInfo& column) const override;

	std::optional<std::string> _activeLangToken;
};

/// The decoded file of a twin, with the rows of its live table: what QblfSecurity::Encrypt takes.
std::string WriteTableImage(const TwinInfo& twin, const CsvTable& live);

} // namespace Qorbel::TableSystem
