#include "game/base/DeviceId.h"

#include "engine/core/Codecs.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "schema/AppEnums.h"

static constexpr const char* kFile = "device.key";
static constexpr int kBytes = 16;
static constexpr const char* kOldId = "Device_OldID";
static constexpr const char* kOldAccount = "Device_OldAccount";

static bool IsId(std::string_view text)
{
	return text.size() == 2 * kBytes && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

static void RememberOldAccount(const std::filesystem::path& store, const std::string& id)
{
	Settings settings(store);
	const std::string account = settings.GetText(EnumName(eSAVETYPE::User_AccountUUID));
	if (account.empty())
		return;
	settings.SetText(kOldId, id);
	settings.SetText(kOldAccount, account);
	if (!settings.Save())
		throw FileError("Cannot write " + store.string() + ".");
}

std::string ReadDeviceId(const std::filesystem::path& data, const std::string& machineId)
{
	const Files files(data);
	const std::optional<std::string> known = files.Read(kFile);
	if (known && IsId(*known))
		return *known;
	if (known)
		Log::Error("The device's id in " + (data / kFile).string() + " is damaged. A new one is drawn.");
	else // this comes first: after a crash in between, the next start does it again
		RememberOldAccount(data / "settings.db", machineId);
	const std::string drawn = Hex(SecretBytes(kBytes));
	files.Write(kFile, drawn);
	std::filesystem::permissions(data / kFile, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
	return drawn;
}

std::string OldDeviceId(const Settings& settings) { return settings.GetText(kOldId); }

std::string DeviceIdOfAccount(const Settings& settings, const std::string& uuid, const std::string& deviceId)
{
	return !uuid.empty() && uuid == settings.GetText(kOldAccount) ? OldDeviceId(settings) : deviceId;
}

void ForgetOldAccount(Settings& settings) { settings.Delete(kOldAccount); }
