/*
 * Moves single values between a record and the settings store, in the direction chosen at
 * construction. Whole numbers pass through Keep, which writes or reads 32 bits; the other kinds
 * use the store directly.
 */
#include "game/state/SaveForm.h"

#include "game/base/FSaveData.h"
#include "game/state/GameInfo.h"

#include <algorithm>
#include <limits>

SaveForm::SaveForm(GameInfo& info, eMode mode) : Info(info), _store(info.Settings.Store()), _mode(mode) {}

int32_t SaveForm::Keep(std::string_view key, int32_t value)
{
	if (IsLoading())
		return _store.GetInt(key);
	_store.SetInt(key, value);
	return value;
}

void SaveForm::Amount(std::string_view key, int64_t& value)
{
	constexpr std::numeric_limits<int32_t> kBits;
	// 3,000,000,000 is saved as 2,147,483,647, where a plain cast would give -1,294,967,296. When
	// loading, Keep ignores this argument.
	const int32_t kept = Keep(key, static_cast<int32_t>(std::clamp<int64_t>(value, kBits.min(), kBits.max())));
	if (IsLoading())
		value = kept;
}

void SaveForm::Decimal(std::string_view key, float& value)
{
	if (IsLoading())
		value = _store.GetFloat(key);
	else
		_store.SetFloat(key, value);
}

void SaveForm::Text(std::string_view key, std::string& value)
{
	if (IsLoading())
		value = _store.GetText(key);
	else
		_store.SetText(key, value);
}

void SaveForm::Time(std::string_view key, DateTime& value)
{
	if (IsLoading())
		DateTime::TryParse(_store.GetText(key), value);
	else
		_store.SetText(key, value.ToText());
}
