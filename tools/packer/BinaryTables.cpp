/*
 * Turns the listed tables into encrypted Base64 files and returns them as a map from path to
 * content. Tables embedded in the resources use the fixed key from the key file. Each of the
 * others gets a key derived from its own content and an entry in both the manifest and the list of
 * keys. These two are written last, since the loop fills them.
 */
#include "tools/packer/BinaryTables.h"

#include "engine/core/Codecs.h"
#include "game/tables/binary/CommandCheckListTable.h"
#include "game/tables/binary/GameClientTable.h"
#include "game/tables/binary/GameTable.h"
#include "game/tables/binary/QblfTableLoader.h"
#include "game/tables/binary/Scenario_TremTable.h"
#include "game/tables/binary/SoundTable.h"
#include "game/tables/binary/StringTable.h"
#include "game/tables/binary/TitleStringTable.h"

using namespace Qorbel::TableSystem;

// The name on the left goes into paths, manifest and key list; the input table is found by the
// name inside the twin. MakeBinaryTables expects each of these tables in its input.
static const std::pair<const char*, const TwinInfo*> kTwins[] = {
	{ "Game", &Generated::GameTable::Twin },
	{ "GameClient", &Generated::GameClientTable::Twin },
	{ "String", &Generated::StringTable::Twin },
	{ "TitleString", &Generated::TitleStringTable::Twin },
	{ "Sound", &Generated::SoundTable::Twin },
	{ "Scenario_Trem", &Generated::Scenario_TremTable::Twin },
	{ "CommandCheckList", &Generated::CommandCheckListTable::Twin },
};

/// New for each content, but not random: equal tables make equal files, which nobody has to download again.
static KeyMaterial KeyFor(const std::string& image, const KeyMaterial& fixed)
{
	Digest digest(eDigest::Sha256);
	digest.Add(fixed.key + image);
	const std::string key = digest.Finish();
	digest.Add(fixed.iv + image);
	return { key, digest.Finish().substr(0, QblfSecurity::IV_SIZE) };
}

std::map<std::string, std::string> MakeBinaryTables(std::span<const CsvTable> tables, const std::string& keyFile)
{
	const KeyMaterial fixed = QblfSecurity::ReadFixedKey(keyFile);
	std::map<std::string, std::string> made{ { std::string(kTableKeyFile), keyFile } };
	QblfManifest manifest{ .formatVersion = QblfFormat::FORMAT_VERSION };
	QblfKeyFile keys{ .formatVersion = QblfFormat::FORMAT_VERSION };
	for (const auto& [name, twin] : kTwins)
	{
		const auto live = std::ranges::find(tables, twin->table.name, [](const CsvTable& table) { return table.Info().name; });
		const std::string image = WriteTableImage(*twin, *live);
		if (QblfTableLoader::IsResourcesEmbedded(name))
		{
			made[std::string("Table/") + name + ".txt"] = Base64(QblfSecurity::Encrypt(image, fixed));
			continue;
		}
		const KeyMaterial own = KeyFor(image, fixed);
		const std::string& file = made["Tables/" + QblfTableLoader::FileOf(name)] = Base64(QblfSecurity::Encrypt(image, own));
		// Hash and size are those of the finished Base64 text, not of the table image. Both lists
		// carry the same hash, so an entry in one can be matched with the other.
		const std::string hash = QblfManifest::ComputeFileHash(file);
		manifest.tables.push_back({ name, hash, static_cast<int64_t>(file.size()) });
		keys.tables.push_back({ name, Base64(own.key), Base64(own.iv), hash });
	}
	made[std::string("Tables/") + QblfManifest::FILE_NAME] = manifest.ToJson(true);
	made[std::string("Tables/") + QblfKeyFile::FILE_NAME] = keys.ToJson(true);
	return made;
}
