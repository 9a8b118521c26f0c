// All tables together, for their cells speak of each other: "tables/GameTable/Skill.csv" and its like become
// "table/game.asset", which the game maps and uses as it lies.

#include "tools/packer/BinaryTables.h"
#include "tools/packer/Converter.h"

#include "engine/core/Text.h"
#include "game/rules/BattleOptions.h"
#include "game/tables/CommandCheckListTable.h"
#include "game/tables/CsvTable.h"
#include "game/tables/DeleteAssetsTable.h"
#include "game/tables/GameClientTable.h"
#include "game/tables/GameTable.h"
#include "game/tables/Scenario_TremTable.h"
#include "game/tables/SoundTable.h"
#include "game/tables/StringTable.h"
#include "game/tables/TableRules.h"
#include "game/tables/TitleStringTable.h"
#include "schema/AppEnums.h"

#include <algorithm>

namespace
{

// Ties a table's description to the address under which its packed bytes are stored.
struct TableAsset
{
	const TableInfo& info;
	const char* address;
};

// The order matters: Convert loads the tables in this order, pairs tables[i] with kTables[i] when
// packing, and takes the front one as GameTable for its row checks. GameTable must stay first.
const TableAsset kTables[] = {
	{ GameTable::Info, "table/game.asset" },
	{ GameClientTable::Info, "table/gameclient.asset" },
	{ StringTable::Info, "table/string.asset" },
	{ SoundTable::Info, "table/sound.asset" },
	{ Scenario_TremTable::Info, "table/scenario_trem.asset" },
	{ CommandCheckListTable::Info, "table/commandchecklist.asset" },
	{ DeleteAssetsTable::Info, "table/deleteassets.asset" },
	{ TitleStringTable::Info, "System/Table/TitleString.asset" },
};

class TableConverter : public Converter
{
public:
	// All sheets and the key file share one job name, so a single Convert call sees them together
	// and can check references between tables. Other paths get an empty name.
	std::string JobOf(std::string_view path) const override
	{
		return (path.starts_with("tables/") && path.ends_with(".csv")) || path == kTableKeyFile ? "tables" : std::string();
	}
	// Schema hashes and sheet rules enter the text by themselves. A change to the code of Convert
	// or its checks does not, so only the number at the front can show it.
	std::string Version() const override
	{
		std::string version = "tables 8";
		for (const TableAsset& table : kTables)
			version += " " + std::to_string(table.info.schemaHash);
		for (const SheetRules& rules : AllSheetRules())
		{
			version.append(rules.sheet).append(rules.together ? " together" : "");
			for (const std::string_view columns : rules.once)
				version.append(columns);
			for (const DependentColumn& column : rules.columns)
				for (const CellKind& kind : column.kinds)
					version.append(column.name).append(column.kindColumn).append(kind.row).append(kind.members);
		}
		return version;
	}

	Converted Convert(const Job& job, Faults& faults) const override
	{
		// The last file is "…/tables/GameTable/Skill.csv".
		const SourceFile& last = *job.files.back();
		// Cutting the relative path off the full one leaves the root:
		// "/x/tables/GameTable/Skill.csv" loses 26 characters and becomes "/x/", then "/x/tables".
		// This needs at least one file in the job.
		const std::string place = last.place.generic_string();
		const std::string folder = place.substr(0, place.size() - last.path.size()) + "tables";

		for (const SourceFile* file : job.files)
			CheckUtf8(*file, file->Read(), faults);
		TableFaults found;
		std::vector<CsvTable> tables;
		std::vector<const CsvTable*> all;
		for (const TableAsset& table : kTables)
			tables.emplace_back(table.info, folder, found);
		// Pointers are taken only once the vector is full, because emplace_back may move the
		// tables and leave earlier pointers dangling.
		for (const CsvTable& table : tables)
			all.push_back(&table);
		CsvTable::CheckReferences(all, found);
		for (const CsvTable& table : tables)
			CheckLanguages(table, found);
		// The row arrives untyped, so the sheet name and the struct in the cast must belong
		// together.
		tables.front().CheckRows("BattleOption", found,
			[](const void* row) { return CheckBattleOptionRow(*static_cast<const BattleOptionRow*>(row)); });
		tables.front().CheckRows("PortalSummon", found, CheckPortalRow);
		// Turns the full path back into the job's form: with the folder "/x/tables", substr(10)
		// leaves "GameTable/Skill.csv", and "tables/" goes in front again.
		for (const TableFault& fault : found.All())
			faults.Add({ "tables/" + fault.file.substr(folder.size() + 1), fault.line }, fault.text);
		CheckFolders(job, faults);
		// One fault in any table holds back all of them, but only after every check has run, so
		// the writer sees all faults at once.
		if (faults.Count() > 0)
			return {};

		Converted converted;
		converted.usedInPlace = true;
		for (size_t i = 0; i < tables.size(); ++i)
		{
			const std::vector<std::byte> bytes = tables[i].Pack();
			converted.assets[kTables[i].address].assign(reinterpret_cast<const char*>(bytes.data()), bytes.size());
		}
		// The key file is optional and is looked for only at the front of the job. merge keeps an
		// asset that already has the same address.
		if (const SourceFile& first = *job.files.front(); first.path == kTableKeyFile)
			converted.assets.merge(MakeBinaryTables(tables, first.Read()));
		return converted;
	}

private:
	/// The portal, its result and every server's answer call the bonus of a summon mileage.
	static std::vector<std::string> CheckPortalRow(const void* row)
	{
		const auto& portal = *static_cast<const PortalSummonRow*>(row);
		// The index is a plain number whose meaning depends on the type, so both are compared. The
		// message below spells that number out and must follow the enum.
		const bool isMileage =
			portal.FixRewardType == eREWARDTYPE::GOODS && portal.FixRewardIndex == static_cast<int>(eGOODSTYPE::MILEAGE);
		if (isMileage || portal.FixRewardType == eREWARDTYPE::NONE)
			return {};
		return { "FixRewardType: Every summon can only give mileage. Write GOODS and 3, or leave it empty." };
	}

	/// Columns such as Text_ESP. A player of that language would find an empty place on a screen.
	static void CheckLanguages(const CsvTable& table, TableFaults& faults)
	{
		for (const SheetInfo& sheet : table.Info().sheets)
			for (const ColumnInfo& column : sheet.columns)
			{
				// "Text_ESP" yields "ESP". Without an underscore, rfind gives npos, adding 1 wraps
				// to 0, and the whole name is tried.
				eLANGUAGE language{};
				if (!TryEnumFromName(column.name.substr(column.name.rfind('_') + 1), language))
					continue;
				for (const CsvRow& row : table.Rows(sheet.name))
					if (row.Text(column.name).empty())
						faults.Add(row.File(), row.Line(),
							std::string(column.name) + ": This language is missing. Write the text in all of them.");
			}
	}

	/// Nobody else would notice a sheet in a folder that no table has.
	static void CheckFolders(const Job& job, Faults& faults)
	{
		std::string names;
		for (const TableAsset& table : kTables)
			names += (names.empty() ? "" : ", ") + std::string(table.info.name);
		for (const SourceFile* file : job.files)
		{
			const std::vector<std::string_view> steps = Split(file->path, '/');
			if (file->path == kTableKeyFile)
				continue;
			// The size test comes first so that steps[1] exists: "tables/Skill.csv" has only two
			// steps and is reported without looking further.
			if (steps.size() != 3 ||
				std::ranges::none_of(kTables, [&](const TableAsset& each) { return each.info.name == steps[1]; }))
				faults.Add(
					{ file->path }, "There is no such table. Put the sheet into the folder of its table, one of: " + names + ".");
		}
	}
};

} // namespace

std::unique_ptr<Converter> MakeTableConverter() { return std::make_unique<TableConverter>(); }
