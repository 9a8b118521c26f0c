/// The id by which the servers know this device. A guest has no other password, so it is drawn by chance, nobody but the servers
/// is told, and it lies in two files: either restores the other.
///
/// Older versions made it of the machine's id, which every user may read. Whoever had an account then still signs in with that
/// one, until he takes the account over anew, by its code or a linked provider: then the server learns the present id.
#pragma once

#include "engine/core/Settings.h"

#include <filesystem>
#include <string>

/// Draws the id at the first start. Throws a FileError if it cannot be read or kept. `machineId` is what older versions used.
std::string ReadDeviceId(const std::filesystem::path& data, const std::string& machineId);

/// The id of older versions; empty unless this device had an account then.
std::string OldDeviceId(const Settings& settings);
/// The id that this account answers to.
std::string DeviceIdOfAccount(const Settings& settings, const std::string& uuid, const std::string& deviceId);
/// All accounts know the present id now.
void ForgetOldAccount(Settings& settings);
