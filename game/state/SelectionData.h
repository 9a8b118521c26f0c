/// What the player chose on a screen: filters, materials, the lobby's look. Never leaves this device.
#pragma once

#include "game/state/UnitData.h"
#include "game/tables/GameClientTable.h"
#include "schema/AnimationEnums.h"
#include "schema/ItemEnums.h"
#include "schema/UnitEnums.h"

#include <array>
#include <cstdint>
#include <memory>

class GameInfo;
struct ItemData;
struct PortalFragmentRow;
struct RandomRow;

/// How a list of units, cores or weapons is sorted and filtered.
///
/// Each slot is a mask: with bit v set, it lets the value v through. An empty slot lets everything through.
class FilterData
{
public:
	int SortType = 0; // 0 is the usual order

	void Reset() { *this = {}; }
	void Copy(const FilterData& other) { *this = other; }
	bool IsFiltered() const;

	// What the slots mean differs between the lists
	eFilter& Grade() { return _filterList[0]; }
	eFilter& Rarity() { return _filterList[1]; }
	eFilter& Attribute() { return _filterList[2]; }
	eFilter& CorePartType() { return _filterList[2]; }
	eFilter& WeaponSkillSlot() { return _filterList[2]; }
	eFilter& Disposition() { return _filterList[3]; }
	eFilter& CoreSetType() { return _filterList[3]; }
	eFilter& WeaponSubOption() { return _filterList[3]; }
	eFilter& Class() { return _filterList[4]; }
	eFilter& CoreSubOption() { return _filterList[4]; }

	eFilter Grade() const { return _filterList[0]; }
	eFilter Rarity() const { return _filterList[1]; }
	eFilter Attribute() const { return _filterList[2]; }
	eFilter CorePartType() const { return _filterList[2]; }
	eFilter WeaponSkillSlot() const { return _filterList[2]; }
	eFilter Disposition() const { return _filterList[3]; }
	eFilter CoreSetType() const { return _filterList[3]; }
	eFilter WeaponSubOption() const { return _filterList[3]; }
	eFilter Class() const { return _filterList[4]; }
	eFilter CoreSubOption() const { return _filterList[4]; }

	bool operator==(const FilterData&) const = default;

private:
	std::array<eFilter, 10> _filterList{};
};

/// What the raising of many units at once may use up.
struct BulkSettingData
{
	int SelectGrade = 1;
	eRarityType AutoFillMaterialRarity = eRarityType::Rarity_Legend;
	eRarityType AutoFillUnitRarity = eRarityType::Rarity_Legend;
	bool IsAutoSelectItem = true;
};

/// One line of a preview of rewards, with its chance.
struct RewardInfoData
{
	RewardInfoData(int type, int index, int value) : Type(type), Index(index), Value(value), MinValue(value), MaxValue(value) {}

	int Type; // eREWARDTYPE
	int Index;
	int Value;
	int MinValue;
	int MaxValue;
	float RateValue = 0;
};

/// A unit that pieces can be turned into.
struct RecruitUnitData
{
	RecruitUnitData(const GameInfo& info, const PortalFragmentRow& row);

	const PortalFragmentRow* TableData;
	const UnitRow* UnitTableData;
	int PieceCount = 0;

	void RefreshCount(const GameInfo& info);
};

/// A unit, or some of an item, that will be used up.
class MaterialSlotData
{
public:
	MaterialSlotData() = default;
	explicit MaterialSlotData(UnitRef unit);
	explicit MaterialSlotData(std::shared_ptr<const ItemData> item);
	/// So many of an item, of which the player may own fewer or none.
	MaterialSlotData(const GameInfo& info, int itemTableId, int count);

	eREWARDTYPE Type = eREWARDTYPE::NONE; // UNIT or ITEM
	int TID = 0;
	int64_t UID = 0;
	int HaveCount = 0;
	int SelCount = 0;
	UnitRef unitData;
	std::shared_ptr<const ItemData> itemData;

	void AddCount();
	void SubtractCount();
	/// The same material, chosen once.
	MaterialSlotData Clone() const;
	bool Compare(const MaterialSlotData& other) const;
};

/// A character's place in the lobby.
struct LobbyUnitPosData
{
	int TID = 0; // 0 for nobody
	float Rot = 180;
	eAnimation Anim = eAnimation::LobbyIdle01;

	void Clear() { *this = {}; }
	bool operator==(const LobbyUnitPosData&) const = default;
};

/// The lobby's background and who stands before it. Kept in the settings.
class LobbyThemaData
{
public:
	int ThemaID = 0;
	std::array<LobbyUnitPosData, 4> PosList;
	const LobbyThemeRow* TableData = nullptr;

	/// Empties all places, also when the theme is the same.
	void ChangeThema(const GameInfo& info, int themeId);
	void Copy(const LobbyThemaData& other) { *this = other; }
	void SaveThema(const GameInfo& info) const;
	/// The first theme, empty, when the saved one is gone or locked.
	void LoadThema(const GameInfo& info);
};

/// One line in the list of bonuses that the account has.
struct AccountEffectData
{
	eAccountOptionType Type;
	int Condi;
};

/// One thing to choose in a package.
struct PackageSelectData
{
	int Num;
	bool IsFixReward;
	const RandomRow* TableData;
};
