#include "game/tables/binary/QblfTableLoader.h"

#include "engine/asset/Assets.h"
#include "engine/core/Codecs.h"

namespace Qorbel::TableSystem
{

static KeyMaterial FixedKeyOf(Assets& assets)
{
	const std::shared_ptr<const std::string> json = assets.LoadBuiltIn<std::string>(QblfSecurity::kFixedKeyResource);
	if (!json)
		throw AssetError("The built-in key of the binary tables is missing.");
	return QblfSecurity::ReadFixedKey(*json);
}

static std::string DecodeBase64Text(std::string_view file)
{
	constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
	return FromBase64(file.starts_with(kByteOrderMark) ? file.substr(kByteOrderMark.size()) : file);
}

static bool ValidateHashBinding(const QblfKeyStore& keys, std::string_view tableName, std::string_view file)
{
	const std::optional<std::string> expected = keys.TryGetExpectedHash(tableName);
	return !expected || *expected == QblfManifest::ComputeFileHash(file);
}

QblfTableLoader::QblfTableLoader(Assets& assets, const std::filesystem::path& dataFolder)
	: _assets(assets), _folder(dataFolder / "Tables"), _keys(std::make_shared<QblfKeyStore>(FixedKeyOf(assets)))
{
}

bool QblfTableLoader::IsResourcesEmbedded(std::string_view tableName)
{
	return std::ranges::count(RESOURCES_EMBEDDED_TABLES, tableName) > 0;
}

bool QblfTableLoader::FillFromFile(TableBase& table, std::string_view tableName) const
{
	const std::optional<std::string> file = _folder.Read(FileOf(tableName));
	return file && table.Load(DecodeBase64Text(*file), tableName, *_keys);
}

bool QblfTableLoader::FillFromResources(TableBase& table, std::string_view tableName) const
{
	const auto text = _assets.LoadBuiltIn<std::string>(std::string(RESOURCES_LOAD_FOLDER).append("/").append(tableName));
	try
	{
		return text && table.Load(DecodeBase64Text(*text), tableName, *_keys);
	}
	catch (const CodecError&)
	{
		return false;
	}
}

TaskOf<bool> QblfTableLoader::FillInWorker(std::shared_ptr<TableBase> table, std::string tableName) const
{
	const auto fill = [table, tableName, folder = _folder, keys = _keys] {
		const std::optional<std::string> file = folder.Read(FileOf(tableName));
		return file && ValidateHashBinding(*keys, tableName, *file) && table->Load(DecodeBase64Text(*file), tableName, *keys);
	};
	try
	{
		if (_folder.Exists(FileOf(tableName)))
			co_return co_await InWorker(fill);
	}
	catch (const std::runtime_error&) // unreadable, or no Base64
	{
	}
	co_return false;
}

} // namespace Qorbel::TableSystem
