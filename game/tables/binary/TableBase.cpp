#include "game/tables/binary/TableBase.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "game/tables/CsvTable.h"
#include "schema/Enumerations.h"

#include <cstring>
#include <deque>

namespace Qorbel::TableSystem
{

// Reading -------------------------------------------------------------------------------------------------------------

class BodyReader
{
public:
	explicit BodyReader(std::string_view image) : _rest(image) {}

	template <class T>
	T Read()
	{
		T value;
		std::memcpy(&value, Take(sizeof value).data(), sizeof value);
		return value;
	}
	std::string ReadString() { return ToValidUtf8(Take(ReadLength())); }
	void SkipString() { Take(ReadLength()); }

private:
	size_t ReadLength()
	{
		uint64_t length = 0;
		for (int shift = 0; shift < 35; shift += 7)
		{
			const auto byte = Read<uint8_t>();
			length |= uint64_t(byte & 0x7F) << shift;
			if (byte < 0x80 && length <= INT32_MAX)
				return length;
		}
		throw TableError("The length of a text is malformed.");
	}
	std::string_view Take(size_t size)
	{
		if (size > _rest.size())
			throw TableError("The data end too early.");
		const std::string_view taken = _rest.substr(0, size);
		_rest.remove_prefix(size);
		return taken;
	}

	std::string_view _rest;
};

namespace
{

/// The rows of one sheet as they are read. Texts are pointed at only in the end, for a cell holds the distance to its text.
class SheetRows
{
public:
	explicit SheetRows(const SheetInfo& sheet) : _sheet(sheet) {}

	void AddRow() { _bytes.resize(_bytes.size() + _sheet.rowSize); }

	void ReadCell(BodyReader& reader, const ColumnInfo& column)
	{
		const size_t cell = _bytes.size() - _sheet.rowSize + column.offset;
		const auto put = [&](auto value) { std::memcpy(&_bytes[cell], &value, sizeof value); };
		switch (column.type)
		{
		case eCellType::Int:
			return put(reader.Read<int32_t>());
		case eCellType::Short:
			return put(reader.Read<int16_t>());
		case eCellType::Float:
			return put(reader.Read<float>());
		case eCellType::Bool:
			return put(reader.Read<uint8_t>() != 0);
		case eCellType::Text:
			_texts.emplace_back(cell, reader.ReadString());
		}
	}

	RowList Finish()
	{
		for (const auto& [cell, text] : _texts)
			PackedTable::PointText(*new (&_bytes[cell]) TableText, text);
		return { _bytes.data(), nullptr, static_cast<uint32_t>(_bytes.size() / _sheet.rowSize), 0 };
	}

private:
	const SheetInfo& _sheet;
	std::vector<std::byte> _bytes;
	std::deque<std::pair<size_t, std::string>> _texts;
};

} // namespace

bool TableBase::Load(std::string_view encryptedData, std::string_view tableName, const QblfKeyStore& keys)
{
	if (encryptedData.empty())
	{
		Log::Error("[Qorbel.TableSystem] 로드하려는 .qblf 바이너리 데이터가 유효하지 않거나 비어 있습니다.");
		return false;
	}
	try
	{
		const std::string image = QblfSecurity::Decrypt(encryptedData, keys.Resolve(tableName));
		BodyReader reader(image);
		if (!ValidateHeader(reader))
			return false;
		Deserialize(reader);
		return true;
	}
	catch (const std::exception& error)
	{
		Log::Error(Format("[Qorbel.TableSystem] 바이너리 테이블 디코딩 중 치명적인 오류가 발생했습니다. 데이터 오염 가능성이 "
						  "있습니다. \nException: {0}",
			error.what()));
		return false;
	}
}

bool TableBase::ValidateHeader(BodyReader& reader) const
{
	const std::string_view name = _info.table.name;
	if (reader.Read<int32_t>() != QblfFormat::MAGIC)
		Log::Error(Format("[Qorbel.TableSystem] ({0}) .qblf 매직 넘버 불일치 — 헤더 없는 구포맷 바이너리이거나 데이터가 "
						  "오염되었습니다. 재베이크가 필요합니다.",
			name));
	else if (const auto version = reader.Read<int32_t>(); version != QblfFormat::FORMAT_VERSION)
		Log::Error(Format("[Qorbel.TableSystem] ({0}) .qblf 포맷 세대 불일치 — 바이너리 v{1}, 클라이언트 v{2}. 클라이언트와 "
						  "테이블의 배포 세대를 맞추십시오.",
			name, version, QblfFormat::FORMAT_VERSION));
	else if (const auto hash = reader.Read<uint32_t>(); hash != _info.SchemaHash)
		Log::Error(Format("[Qorbel.TableSystem] ({0}) 스키마 해시 불일치 — 바이너리 0x{1:X8} vs 클라이언트 0x{2:X8}. "
						  "CDN 테이블과 클라이언트 빌드의 스키마 세대가 다릅니다 (앱 업데이트 또는 테이블 재배포 필요).",
			name, hash, _info.SchemaHash));
	else
		return true;
	return false;
}

void TableBase::Deserialize(BodyReader& reader)
{
	const std::span<const SheetInfo> sheets = _info.table.sheets;
	std::vector<SheetRows> read(sheets.begin(), sheets.end());
	for (int32_t blocks = reader.Read<int32_t>(); blocks > 0; --blocks)
	{
		const std::string name = reader.ReadString();
		const auto rowCount = reader.Read<int32_t>();
		for (int32_t columns = reader.Read<int32_t>(); columns > 0; --columns)
			reader.SkipString();
		const auto sheet = std::ranges::find(sheets, name, &SheetInfo::name);
		// Nothing tells where such rows end, and read as the next block they might pass for one.
		if (sheet == sheets.end() && rowCount > 0)
			throw TableError("There are rows of the unknown sheet '" + name + "'.");
		for (int32_t row = 0; row < rowCount; ++row)
		{
			SheetRows& rows = read[static_cast<size_t>(sheet - sheets.begin())];
			rows.AddRow();
			for (const ColumnInfo& column : sheet->columns)
			{
				reader.Read<uint8_t>();
				IsKept(column) ? rows.ReadCell(reader, column) : reader.SkipString();
			}
			for (int spare = 0; spare < _info.spareCells; ++spare)
			{
				reader.Read<uint8_t>();
				reader.SkipString();
			}
		}
	}
	std::vector<RowList> lists;
	for (SheetRows& rows : read)
		lists.push_back(rows.Finish());
	_rows = PackedTable::Pack(_info.table, lists);
	PackedTable::Bind(_info.table, _lists, _rows, std::string(_info.table.name));
}

bool IQblfLocalizable::IsKept(const ColumnInfo& column) const
{
	return !_activeLangToken || !column.name.starts_with("Text_") || column.name == "Text_" + *_activeLangToken;
}

// Writing -------------------------------------------------------------------------------------------------------------

template <class T>
static void Write(std::string& image, T value)
{
	image.append(reinterpret_cast<const char*>(&value), sizeof value);
}

static void WriteString(std::string& image, std::string_view text)
{
	size_t length = text.size();
	for (; length >= 0x80; length >>= 7)
		image += static_cast<char>(length | 0x80);
	image += static_cast<char>(length);
	image += text;
}

/// Some columns name a member in these files, but hold its number in the live table.
static std::string TextOf(const CsvRow& row, const ColumnInfo& column)
{
	if (column.meaning != eCellMeaning::Member || column.list)
		return row.Text(column.name);
	return std::string(FindEnumeration(column.target)->FindValue(row.Number<int32_t>(column.name))->name);
}

static void WriteCell(std::string& image, const CsvRow& row, const ColumnInfo& column)
{
	Write(image, column.type);
	switch (column.type)
	{
	case eCellType::Int:
		return Write(image, row.Number<int32_t>(column.name));
	case eCellType::Short:
		return Write(image, row.Number<int16_t>(column.name));
	case eCellType::Float:
		return Write(image, row.Number<float>(column.name));
	case eCellType::Bool:
		return Write(image, row.Number<uint8_t>(column.name));
	case eCellType::Text:
		return WriteString(image, TextOf(row, column));
	}
}

std::string WriteTableImage(const TwinInfo& twin, const CsvTable& live)
{
	std::string image;
	Write(image, QblfFormat::MAGIC);
	Write(image, QblfFormat::FORMAT_VERSION);
	Write(image, twin.SchemaHash);
	Write(image, static_cast<int32_t>(twin.table.sheets.size()));
	for (const SheetInfo& sheet : twin.table.sheets)
	{
		const std::vector<CsvRow> rows = live.Rows(sheet.name);
		WriteString(image, sheet.name);
		Write(image, static_cast<int32_t>(rows.size()));
		Write(image, static_cast<int32_t>(sheet.columns.size()));
		for (const ColumnInfo& column : sheet.columns)
			WriteString(image, column.name);
		for (const CsvRow& row : rows)
		{
			for (const ColumnInfo& column : sheet.columns)
				WriteCell(image, row, column);
			for (int spare = 0; spare < twin.spareCells; ++spare)
			{
				Write(image, eCellType::Text);
				WriteString(image, {});
			}
		}
	}
	return image;
}

} // namespace Qorbel::TableSystem
