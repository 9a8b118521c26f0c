/// Loads binary twins from the files that QblfPatcher keeps, or from the built-in resources. Each load makes a new table and
/// gives it only when all of it could be read; otherwise null.
///
///     const QblfTableLoader loader(assets, dataFolder);
///     if (co_await QblfPatcher(loader, http, clock).PatchTablesAsync(address))
///         texts = co_await loader.LoadLocalizedTableAsync<Generated::StringTable>("String", "ENG");
#pragma once

#include "engine/core/Files.h"
#include "engine/task/Task.h"
#include "game/tables/binary/TableBase.h"

class Assets;

namespace Qorbel::TableSystem
{

class QblfTableLoader
{
public:
	static constexpr std::string_view RESOURCES_LOAD_FOLDER = "Table";
	static constexpr std::string_view RESOURCES_EMBEDDED_TABLES[] = { "TitleString" };

	/// The key store starts with the built-in key alone. Throws when that is missing.
	QblfTableLoader(Assets& assets, const std::filesystem::path& dataFolder);

	/// "Tables" in the data folder.
	const Files& Folder() const { return _folder; }
	QblfKeyStore& Keys() const { return *_keys; }
	/// Throws a FileError for a name that leads out of the folder.
	std::filesystem::path GetTablePath(std::string_view tableName) const { return _folder.PathOf(FileOf(tableName)); }
	static std::string FileOf(std::string_view tableName) { return std::string(tableName) + ".qblf"; }
	static bool IsResourcesEmbedded(std::string_view tableName);

	/// Checks no hash, and throws for a file that is unreadable or no Base64.
	template <class T>
	std::shared_ptr<T> LoadTableSync(std::string_view tableName) const
	{
		auto table = std::make_shared<T>();
		return FillFromFile(*table, tableName) ? table : nullptr;
	}
	/// On a worker thread. Refuses a file that is not the one of the last patch.
	template <class T>
	TaskOf<std::shared_ptr<T>> LoadTableAsync(std::string tableName) const
	{
		return Load(std::make_shared<T>(), std::move(tableName));
	}
	template <std::derived_from<IQblfLocalizable> T>
	TaskOf<std::shared_ptr<T>> LoadLocalizedTableAsync(std::string tableName, std::string langToken) const
	{
		auto table = std::make_shared<T>();
		table->SetActiveLanguage(std::move(langToken));
		return Load(std::move(table), std::move(tableName));
	}
	template <class T>
	std::shared_ptr<T> LoadTableFromResources(std::string_view tableName) const
	{
		auto table = std::make_shared<T>();
		return FillFromResources(*table, tableName) ? table : nullptr;
	}

private:
	template <class T>
	TaskOf<std::shared_ptr<T>> Load(std::shared_ptr<T> table, std::string tableName) const
	{
		const bool isFilled = co_await FillInWorker(table, std::move(tableName));
		co_return isFilled ? table : nullptr;
	}
	bool FillFromFile(TableBase& table, std::string_view tableName) const;
	bool FillFromResources(TableBase& table, std::string_view tableName) const;
	TaskOf<bool> FillInWorker(std::shared_ptr<TableBase> table, std::string tableName) const;

	Assets& _assets;
	Files _folder;
	std::shared_ptr<QblfKeyStore> _keys; // workers may outlive the loader
};

} // namespace Qorbel::TableSystem
