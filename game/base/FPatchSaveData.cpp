/*
 * Stores the list of packages as numbered pairs of keys, PACKAGE_NAME0 with PACKAGE_VERSION0 and
 * so on, next to their count and the patch version. Loading and parsing both append to
 * mPackageList, so call Init first for a fresh list. Sizes come from ParseJson alone, and a loaded
 * package has size 0.
 */
#include "game/base/FPatchSaveData.h"

#include <nlohmann/json.hpp>

static std::string NameKey(int i) { return "PACKAGE_NAME" + std::to_string(i); }
static std::string VersionKey(int i) { return "PACKAGE_VERSION" + std::to_string(i); }

void FPatchSaveData::LoadPatchData()
{
	mPatchVerstion = _store.GetText("PATCHVERSION");
	const int count = _store.GetInt("PACKAGECOUNT");
	for (int i = 0; i < count && _store.Has(NameKey(i)); i++) // a damaged count ends with the last package
		mPackageList.push_back({ _store.GetText(NameKey(i)), _store.GetInt(VersionKey(i)) });
}

void FPatchSaveData::SavePatchData()
{
	_store.SetText("PATCHVERSION", mPatchVerstion);
	_store.SetInt("PACKAGECOUNT", static_cast<int>(mPackageList.size()));
	for (int i = 0; const PackageSaveData& package : mPackageList)
	{
		_store.SetText(NameKey(i), package.mName);
		_store.SetInt(VersionKey(i++), package.mVersion);
	}
}

void FPatchSaveData::DeletePatchData()
{
	// Read before its key is deleted below, because the loop still needs it.
	const int count = _store.GetInt("PACKAGECOUNT");
	_store.Delete("PATCHVERSION");
	_store.Delete("PACKAGECOUNT");
	for (int i = 0; i < count && _store.Has(NameKey(i)); i++)
	{
		_store.Delete(NameKey(i));
		_store.Delete(VersionKey(i));
	}
}

void FPatchSaveData::ParseJson(std::string_view json)
{
	const auto list = nlohmann::json::parse(json);
	if (!list.contains("packages") || !list.contains("version"))
		return;
	// Gathered apart, so that an entry that throws leaves mPackageList and mPatchVerstion as they
	// were.
	std::vector<PackageSaveData> packages;
	for (const auto& package : list["packages"])
		packages.push_back({ package.at("name"), package.at("version"), package.at("size") });
	mPatchVerstion = list["version"].at("version").get<std::string>();
	mPackageList.insert(mPackageList.end(), packages.begin(), packages.end());
}
