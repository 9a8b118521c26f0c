/// Which content packages, in which versions, lie on this device; kept among the settings.
#pragma once

#include "engine/core/Settings.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct PackageSaveData
{
	std::string mName;
	int mVersion = 0;
	int64_t mSize = 0; // known from the server's list only; not saved
};

class FPatchSaveData
{
public:
	explicit FPatchSaveData(Settings& store) : _store(store) {}

	std::string mPatchVerstion;
	std::vector<PackageSaveData> mPackageList;

	void Init() { mPackageList.clear(); }
	bool IsPatchData() const { return _store.Has("PATCHVERSION"); }
	/// Adds what is saved to the list.
	void LoadPatchData();
	void SavePatchData();
	void DeletePatchData();
	/// Adds the packages of a server's list: { "version": { "version": "7" }, "packages": [ { "name", "version", "size" } ] }.
	/// A text without both parts changes nothing; one that is no such list throws.
	void ParseJson(std::string_view json);

private:
	Settings& _store;
};
