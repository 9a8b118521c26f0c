/*
 * Checks what is kept between two starts: settings, the list of patch packages and the ID of the
 * device. Tests of the rules for values work on a store without a file; those about keys, damage
 * and loss use a folder of their own. There, objects are closed and made anew on the same files,
 * so that what is read back has really been written. The device ID is held in two files, and each
 * has to make up for the loss of the other.
 */
#include "engine/core/Text.h"
#include "game/base/DeviceId.h"
#include "game/base/FPatchSaveData.h"
#include "game/base/FSaveData.h"
#include "tests/support/Errors.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

using enum eSAVETYPE;

// Only names the folder and removes what an earlier run left there; it does not create it. A test
// that writes a file there itself has to create the folder first. The process ID keeps runs at the
// same time apart.
static std::filesystem::path EmptyFolder(const char* name)
{
	const std::filesystem::path folder = std::filesystem::temp_directory_path() / (name + std::to_string(getpid()));
	std::filesystem::remove_all(folder);
	return folder;
}

TEST(SaveData, NumbersStoreTheirDefaultAndTextsDoNot)
{
	FSaveData saved;
	// Reading a number that is not there stores the default, so the later default of 5 comes too
	// late. Reading a text stores nothing, as LOBBY_THEMA_POS shows below.
	EXPECT_EQ(saved.GetValueToInteger(REPEATED_BATTLE_AUTO_MODE, 2), 2);
	EXPECT_EQ(saved.GetValueToInteger(REPEATED_BATTLE_AUTO_MODE, 5), 2) << "the first reader decides";
	EXPECT_EQ(saved.GetValueToFloat(Sound_BGM, 1), 1);
	EXPECT_TRUE(saved.HasKey(Sound_BGM));
	EXPECT_TRUE(saved.GetValueToBoolean(GYRO_ENABLE, true));
	EXPECT_EQ(saved.Store().GetInt("GYRO_ENABLE"), 1);
	EXPECT_EQ(saved.GetValueToString(LOBBY_THEMA_POS), "");
	EXPECT_FALSE(saved.HasKey(LOBBY_THEMA_POS));
	saved.SetValue(LOBBY_THEMA_POS, "1,2");
	EXPECT_EQ(saved.GetValueToString(LOBBY_THEMA_POS), "1,2");
}

TEST(SaveData, ListsOfIds)
{
	FSaveData saved;
	EXPECT_TRUE(saved.GetValueToLongList(UNIT_NEW_FLAG).empty());
	// The last ID does not fit into 32 bits.
	saved.SetValueWithLongList(UNIT_NEW_FLAG, std::vector<int64_t>{ 5, 7, 9'000'000'000 });
	EXPECT_EQ(saved.Store().GetText("UNIT_NEW_FLAG"), "5,7,9000000000");
	EXPECT_EQ(saved.GetValueToLongList(UNIT_NEW_FLAG), (std::vector<int64_t>{ 5, 7, 9'000'000'000 }));
	// Empty parts between commas are skipped, but a part that is not a number makes the whole list
	// throw.
	saved.SetValue(UNIT_NEW_FLAG, ",5,,7,");
	EXPECT_EQ(saved.GetValueToLongList(UNIT_NEW_FLAG), (std::vector<int64_t>{ 5, 7 }));
	saved.SetValue(UNIT_NEW_FLAG, "5,x");
	EXPECT_THROW(saved.GetValueToLongList(UNIT_NEW_FLAG), NumberError);
}

TEST(SaveData, AnotherAccountKeepsWhatBelongsToTheDevice)
{
	FSaveData saved;
	for (const EnumEntry& setting : MembersOf<eSAVETYPE>())
		saved.SetValue(static_cast<eSAVETYPE>(setting.value), 1);
	saved.ChangeAccount();
	int left = 0;
	for (const EnumEntry& setting : MembersOf<eSAVETYPE>())
		left += saved.HasKey(static_cast<eSAVETYPE>(setting.value));
	// 26 settings belong to the account. Counting them from the total means that a new setting of
	// the device needs no change here, while a new one of the account does.
	EXPECT_EQ(left, static_cast<int>(MembersOf<eSAVETYPE>().size()) - 26);
	for (const eSAVETYPE kept :
		{ LANGUAGE, TERMSOFUSE, PUSH_ANNOUNCE, CORE_NEW_FLAG, ITEM_NEW_FLAG, GRAPHIC_QUALITY_LEVEL, Sound_SE })
		EXPECT_TRUE(saved.HasKey(kept)) << EnumName(kept);
}

TEST(SaveData, APasswordIsNeverReadableInTheFile)
{
	const std::filesystem::path folder = EmptyFolder("dravix-secret-");
	// Each call makes the store and the save data anew and closes them at its end, so a later call
	// sees only what reached the files. The key file is a parameter, to try one store with two
	// keys.
	const auto open = [&](const char* keyFile, const auto& use) {
		Settings store(folder / "settings.db");
		FSaveData saved(store, folder / keyFile);
		use(saved);
	};
	open("device.key", [](FSaveData& saved) {
		saved.SetValue(User_AccountPW, "old");
		// Goes past SetValue, so the plain text lies in the store as older versions left it. It
		// has to stay readable until the next SetValue replaces it with an unreadable one.
		saved.Store().SetText("User_AccountPW", "from an older version");
		EXPECT_EQ(saved.GetValueToString(User_AccountPW), "from an older version");
		saved.SetValue(User_AccountPW, "open sesame");
		EXPECT_EQ(saved.Store().GetText("User_AccountPW").find("sesame"), std::string::npos);
	});
	open("device.key", [](FSaveData& saved) { EXPECT_EQ(saved.GetValueToString(User_AccountPW), "open sesame"); });
	// Another key gives an empty password rather than an exception or garbled text.
	open("other.key", [](FSaveData& saved) { EXPECT_EQ(saved.GetValueToString(User_AccountPW), ""); });
	// 0600 lets only the owner read and write the key.
	EXPECT_EQ(std::filesystem::status(folder / "device.key").permissions(), std::filesystem::perms(0600));
	std::filesystem::remove_all(folder);
}

TEST(SaveData, ADamagedFileStartsAnew)
{
	ExpectError("The settings file was damaged");
	const std::filesystem::path folder = EmptyFolder("dravix-damaged-");
	// An ofstream creates the file, but not the folder around it.
	std::filesystem::create_directories(folder);
	std::ofstream(folder / "settings.db") << std::string(5000, 'x');
	Settings store(folder / "settings.db");
	FSaveData saved(store, folder / "device.key");
	// The damaged content is given up: the default comes back, and saving works again.
	EXPECT_EQ(saved.GetValueToInteger(LANGUAGE, 2), 2);
	EXPECT_TRUE(saved.Save());
	std::filesystem::remove_all(folder);
}

TEST(SaveData, TheNewestInstanceIsInUseWhileItLives)
{
	// Drops the instance that an earlier test may have left, so that the common one starts empty.
	FSaveData::Release();
	FSaveData& common = FSaveData::Instance();
	EXPECT_EQ(&FSaveData::Instance(), &common);
	{
		FSaveData own;
		EXPECT_EQ(&FSaveData::Instance(), &own);
	}
	EXPECT_EQ(&FSaveData::Instance(), &common);
	// These two end in the order they were made, not in reverse. Losing the older one must not
	// disturb the newer, and after both the common one is in use again, not the one already gone.
	auto old = std::make_unique<FSaveData>();
	auto next = std::make_unique<FSaveData>();
	old.reset();
	EXPECT_EQ(&FSaveData::Instance(), next.get());
	next.reset();
	EXPECT_EQ(&FSaveData::Instance(), &common);
	common.SetValue(LANGUAGE, 3);
	// The reference common is no longer valid from here on; Instance makes a new object without
	// the old values.
	FSaveData::Release();
	EXPECT_FALSE(FSaveData::Instance().HasKey(LANGUAGE));
}

TEST(PatchSaveData, ThereAndBack)
{
	Settings store;
	FPatchSaveData saved(store);
	// A list without packages does not count as patch data.
	saved.ParseJson(R"({ "packages": [] })");
	EXPECT_FALSE(saved.IsPatchData());
	// The size does not fit into 32 bits and has to survive as it is.
	saved.ParseJson(R"({ "version": { "version": "7" }, "packages": [{ "name": "ui", "version": 3, "size": 5000000000 }] })");
	EXPECT_EQ(saved.mPackageList.at(0).mSize, 5'000'000'000);
	saved.SavePatchData();
	EXPECT_EQ(store.GetText("PACKAGE_NAME0"), "ui");

	FPatchSaveData loaded(store);
	loaded.LoadPatchData();
	EXPECT_EQ(loaded.mPatchVerstion, "7");
	EXPECT_EQ(loaded.mPackageList.at(0).mVersion, 3);
	// The count claims two billion packages where one is stored. Loading has to end with the
	// entries that exist.
	store.SetInt("PACKAGECOUNT", 2'000'000'000);
	loaded.Init();
	loaded.LoadPatchData();
	EXPECT_EQ(loaded.mPackageList.size(), 1u) << "a damaged count";
	loaded.DeletePatchData();
	EXPECT_FALSE(store.Has("PATCHVERSION") || store.Has("PACKAGECOUNT") || store.Has("PACKAGE_VERSION0"));
}

TEST(DeviceId, IsDrawnOnceAndAnOldAccountKeepsItsOwn)
{
	const std::filesystem::path fresh = EmptyFolder("fresh"), old = EmptyFolder("old");
	// A new folder draws an ID of 32 characters and writes it down; the second call reads the same
	// one back.
	const std::string id = ReadDeviceId(fresh, "machine");
	EXPECT_EQ(id.size(), 32u);
	EXPECT_EQ(ReadDeviceId(fresh, "machine"), id);
	EXPECT_EQ(std::filesystem::status(fresh / "device.key").permissions(), std::filesystem::perms(0600));
	EXPECT_EQ(OldDeviceId(Settings(fresh / "settings.db")), "");

	std::filesystem::create_directories(old);
	// An account without a device.key beside it is what an older version left. The temporary
	// Settings is closed at the end of the line, before ReadDeviceId opens the folder.
	Settings(old / "settings.db").SetText("User_AccountUUID", "77");
	const std::string present = ReadDeviceId(old, "machine");
	EXPECT_NE(present, id);
	// The first call has settled everything: another machine name changes neither the present ID
	// nor the one kept for the old account.
	EXPECT_EQ(ReadDeviceId(old, "another machine"), present);
	Settings settings(old / "settings.db");
	// Only account 77, which was there before the key, goes on with the name of the machine.
	EXPECT_EQ(DeviceIdOfAccount(settings, "77", present), "machine");
	EXPECT_EQ(DeviceIdOfAccount(settings, "", present), present) << "a new account";
	EXPECT_EQ(DeviceIdOfAccount(settings, "78", present), present) << "another account";
	ForgetOldAccount(settings);
	EXPECT_EQ(DeviceIdOfAccount(settings, "77", present), present) << "taken over anew";
	std::filesystem::remove_all(fresh);
	std::filesystem::remove_all(old);
}

/// A guest on a server has no other password.
TEST(DeviceId, SurvivesTheLossOfEitherFile)
{
	const TempFolder folder;
	const std::filesystem::path key = folder / "device.key", store = folder / "settings.db";
	const std::string id = ReadDeviceId(folder.Path(), "machine");
	// Written after the first ID was drawn, so this account already belongs to the new kind of ID.
	Settings(store).SetText("User_AccountUUID", "77");
	// The losses follow one another in one folder, so each ReadDeviceId has to restore the lost
	// file as well. The last case shows it: the key can only come back from settings that were
	// themselves rebuilt from the key. The damaged key has the 32 characters of a real one, so its
	// length does not give it away.
	const std::pair<const char*, std::function<void()>> losses[] = {
		{ "no key", [&] { std::filesystem::remove(key); } },
		{ "an empty key", [&] { std::filesystem::resize_file(key, 0); } },
		{ "a damaged key", [&] { std::ofstream(key) << std::string(32, '?'); } },
		{ "no settings", [&] { std::filesystem::remove(store); } },
		{ "no key, after that", [&] { std::filesystem::remove(key); } },
	};
	for (const auto& [name, lose] : losses)
	{
		lose();
		EXPECT_EQ(ReadDeviceId(folder.Path(), "machine"), id) << name;
		// An account without a key looks like one of an older version; it must not be given the
		// name of the machine as its ID.
		EXPECT_EQ(OldDeviceId(Settings(store)), "") << name << ": the account is none of an older version";
	}
	EXPECT_EQ(std::filesystem::status(key).permissions(), std::filesystem::perms(0600));
}
