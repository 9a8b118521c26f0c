/// How the offline server keeps the player's records among the settings of this device.
///
/// Each record lists its keys once, for both directions:
///
///     void ItemData::Keep(SaveForm& form, int index)
///     {
///         form.Number(Format("ItemData_TableID_{0}", index), TableID);
///         ...
///         if (form.IsLoading())
///             TableData = form.Info.GameTable->FindItemTbL(TableID);
///     }
///
/// The keys are those of accounts that exist, so they stay as they are, odd spellings included. What is missing or damaged
/// loads as 0, an empty text or an unset time.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Format.h"

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

class GameInfo;
class Settings;

class SaveForm
{
public:
	enum class eMode
	{
		Save,
		Load
	};

	SaveForm(GameInfo& info, eMode mode);

	bool IsLoading() const { return _mode == eMode::Load; }

	/// Whole numbers and members of enumerations: 32 bits of them, so large ids lose their upper half.
	template <class T>
	requires std::integral<T> || std::is_enum_v<T>
	void Number(std::string_view key, T& value)
	{
		const int32_t kept = Keep(key, static_cast<int32_t>(value));
		if (IsLoading()) // saving must not cut the record that the player goes on with
			value = static_cast<T>(kept);
	}
	/// What may outgrow those bits stays at the most that they hold: without the upper half it would be a debt.
	void Amount(std::string_view key, int64_t& value);
	/// 1 or 0; only 1 is read as true.
	void Flag(std::string_view key, bool& value) { value = Keep(key, value ? 1 : 0) == 1; }
	/// The same, but every number except 0 is read as true.
	void AnyFlag(std::string_view key, bool& value) { value = Keep(key, value ? 1 : 0) != 0; }
	void Decimal(std::string_view key, float& value);
	void Text(std::string_view key, std::string& value);
	void Time(std::string_view key, DateTime& value);
	/// The size of a list. One that no account can have is damage, and gives an empty list.
	template <class List>
	void Count(std::string_view key, List& list)
	{
		const int count = Keep(key, static_cast<int32_t>(list.size()));
		if (IsLoading())
			list.assign(count < 0 || count > kMostItems ? 0 : static_cast<size_t>(count), {});
	}
	/// A list of records, each under its place.
	template <class List>
	void Records(std::string_view key, List& list)
	{
		int count = Keep(key, static_cast<int32_t>(list.size()));
		if (IsLoading())
		{
			list.clear();
			for (count = count > kMostItems ? 0 : count; count > 0; count--)
				list.Add();
		}
		int index = 0;
		for (auto& record : list.Mutable())
			record.Keep(*this, index++);
	}

	GameInfo& Info;

	static constexpr int kMostItems = 100'000;

private:
	/// Writes the value, or reads another in its place.
	int32_t Keep(std::string_view key, int32_t value);

	Settings& _store;
	eMode _mode;
};
