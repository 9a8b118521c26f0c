/*
 * Keeps the device's id in the file device.key and in the settings, and restores either from the
 * other. ReadDeviceId prefers the file, then the settings, and draws a new id if neither holds a
 * well-formed one.
 */
#include "game/base/DeviceId.h"

#include "engine/core/Codecs.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "schema/AppEnums.h"

static constexpr const char* kFile = "device.key";
static constexpr int kBytes = 16;
static constexpr const char* kId = "Device_ID";
static constexpr const char* kOldId = "Device_OldID";
static constexpr const char* kOldAccount = "Device_OldAccount";

// 16 bytes in hexadecimal make 32 digits, in lower case.
static bool IsId(std::string_view text)
{
	return text.size() == 2 * kBytes && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

static void RememberOldAccount(Settings& settings, const std::string& id)
{
	// Without a saved account there is nobody who would still sign in with the older id.
	const std::string account = settings.GetText(EnumName(eSAVETYPE::User_AccountUUID));
	if (account.empty())
		return;
	settings.SetText(kOldId, id);
	settings.SetText(kOldAccount, account);
}

std::string ReadDeviceId(const std::filesystem::path& data, const std::string& machineId)
{
	const Files files(data);
	Settings settings(data / "settings.db");
	const std::optional<std::string> known = files.Read(kFile);
	const bool isWhole = known && IsId(*known);
	std::string id = isWhole ? *known : settings.GetText(kId);
	if (!IsId(id))
	{
		// A damaged file shows that this version has run here before, so the machine's id is not
		// noted as an older one.
		if (known)
			Log::Error("The device's id in " + (data / kFile).string() + " is damaged. A new one is drawn.");
		else
			RememberOldAccount(settings, machineId);
		id = Hex(SecretBytes(kBytes));
	}
	// This comes first, and all of it at once: after a crash in between, the next start finds the id here.
	settings.SetText(kId, id);
	// A failed save can be borne while the file is whole, since the id is still kept there.
	if (!settings.Save() && !isWhole)
		throw FileError("Cannot write " + (data / "settings.db").string() + ".");
	if (!isWhole)
	{
		files.Write(kFile, id);
		std::filesystem::permissions(data / kFile, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
	}
	return id;
}

std::string OldDeviceId(const Settings& settings) { return settings.GetText(kOldId); }

std::string DeviceIdOfAccount(const Settings& settings, const std::string& uuid, const std::string& deviceId)
{
	// An empty account must not match an entry that is missing and thus empty too.
	return !uuid.empty() && uuid == settings.GetText(kOldAccount) ? OldDeviceId(settings) : deviceId;
}

void ForgetOldAccount(Settings& settings) { settings.Delete(kOldAccount); }
