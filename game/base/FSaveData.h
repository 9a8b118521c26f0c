/// The player's settings on this device, each under the name of its member of eSAVETYPE.
///
/// Readers of numbers and flags also store the default when the setting is missing, so that the first reader decides it
/// for all. Nothing is cached: what one screen writes, the next reader sees at once.
#pragma once

#include "engine/core/Settings.h"
#include "game/base/Secrets.h"
#include "game/base/Singleton.h"
#include "schema/AppEnums.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class FSaveData : public Singleton<FSaveData>
{
public:
	/// In memory only, for tests and tools.
	FSaveData();
	/// Keeps saved passwords encrypted with the key in `keyFile`.
	FSaveData(Settings& store, std::string keyFile);
	~FSaveData();

	/// The whole store, for the few values that are no settings of the player.
	Settings& Store() { return _store; }

	void SetValue(eSAVETYPE setting, int value) { _store.SetInt(KeyOf(setting), value); }
	void SetValue(eSAVETYPE setting, bool value) { _store.SetInt(KeyOf(setting), value ? 1 : 0); }
	void SetValue(eSAVETYPE setting, float value) { _store.SetFloat(KeyOf(setting), value); }
	void SetValue(eSAVETYPE setting, std::string_view value);
	void SetValue(eSAVETYPE setting, const std::string& value) { SetValue(setting, std::string_view(value)); }
	void SetValue(eSAVETYPE setting, const char* value) { SetValue(setting, std::string_view(value)); }
	void SetValueWithLongList(eSAVETYPE setting, std::span<const int64_t> ids);

	int GetValueToInteger(eSAVETYPE setting, int missing);
	float GetValueToFloat(eSAVETYPE setting, float missing);
	bool GetValueToBoolean(eSAVETYPE setting, bool missing) { return GetValueToInteger(setting, missing ? 1 : 0) != 0; }
	/// Empty when missing; stores nothing.
	std::string GetValueToString(eSAVETYPE setting);
	/// Empty when missing. A damaged list throws a NumberError: the caller knows what it can do without.
	std::vector<int64_t> GetValueToLongList(eSAVETYPE setting) const;

	bool HasKey(eSAVETYPE setting) const { return _store.Has(KeyOf(setting)); }
	void DeleteKey(eSAVETYPE setting) { _store.Delete(KeyOf(setting)); }
	void DeleteKey(std::span<const eSAVETYPE> settings);
	/// Numbered settings: "NAME_0" up to "NAME_" and `count` - 1.
	void DeleteKey_Index(eSAVETYPE setting, int64_t count);
	/// Another account plays on this device from now on: deletes what belonged to the old one.
	void ChangeAccount();
	/// Empties the whole store, not only the settings.
	void DeleteAll() { _store.DeleteAll(); }

	/// To the disk, now. False when that failed; the changes wait for the next try.
	bool Save() { return _store.Save(); }

private:
	static std::string_view KeyOf(eSAVETYPE setting) { return EnumName(setting); }

	std::unique_ptr<Settings> _ownStore;
	Settings& _store;
	Secrets _secrets;
};
