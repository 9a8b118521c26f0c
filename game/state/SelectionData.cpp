/*
 * Backs what the player picks on screens: filters, materials, units to recruit and the lobby's
 * look. Counts of pieces and items are copied when a record is built and do not follow later
 * changes by themselves. The lobby's look goes through the settings as text: SaveThema joins the
 * places, and LoadThema sets the theme first, which empties the places, and then fills them.
 */
#include "game/state/SelectionData.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/base/FSaveData.h"
#include "game/rules/UnLock.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"

#include <algorithm>

// SortType is compared too, so another sort order alone counts as filtered.
bool FilterData::IsFiltered() const { return *this != FilterData(); }

RecruitUnitData::RecruitUnitData(const GameInfo& info, const PortalFragmentRow& row)
	: TableData(&row), UnitTableData(info.GameTable->FindUnit(row.ID))
{
	RefreshCount(info);
}

void RecruitUnitData::RefreshCount(const GameInfo& info)
{
	const UnitPieceData* pieces = UnitTableData ? info.UnitPieceList.Look(UnitTableData->ID) : nullptr;
	PieceCount = pieces ? pieces->Count : 0;
}

// Materials -----------------------------------------------------------------------------------------------------------

MaterialSlotData::MaterialSlotData(UnitRef unit)
	: Type(eREWARDTYPE::UNIT), TID(unit->TableID), UID(unit->UnitUID), HaveCount(1), unitData(std::move(unit))
{
}

// Members are initialised in the order of their declaration, itemData last, so `item` is still
// whole when TID and HaveCount read it.
MaterialSlotData::MaterialSlotData(ItemRef item)
	: Type(eREWARDTYPE::ITEM), TID(item->TableID), HaveCount(item->Count), itemData(std::move(item))
{
}

MaterialSlotData::MaterialSlotData(const GameInfo& info, int itemTableId, int count)
	: Type(eREWARDTYPE::ITEM), TID(itemTableId), SelCount(count), itemData(info.GetItemData(itemTableId))
{
	HaveCount = itemData ? itemData->Count : 0;
}

void MaterialSlotData::AddCount()
{
	if (SelCount < HaveCount)
		SelCount++;
}

void MaterialSlotData::SubtractCount()
{
	if (SelCount > 0)
		SelCount--;
}

MaterialSlotData MaterialSlotData::Clone() const
{
	MaterialSlotData copy = *this;
	copy.SelCount = 1;
	return copy;
}

bool MaterialSlotData::Compare(const MaterialSlotData& other) const
{
	// Two units can share a TID, so only the UID tells them apart. Items have no UID here and
	// match by TID.
	return other.Type == eREWARDTYPE::UNIT ? UID == other.UID : TID == other.TID;
}

// The lobby -----------------------------------------------------------------------------------------------------------

void LobbyThemaData::ChangeThema(const GameInfo& info, int themeId)
{
	if (themeId != ThemaID)
	{
		ThemaID = themeId;
		TableData = info.GameClientTable->FindLobbyTheme(themeId);
	}
	PosList = {};
}

void LobbyThemaData::SaveThema(const GameInfo& info) const
{
	std::vector<std::string> places;
	// Empty places are written as well, because a place is known only by its position in the text.
	for (const LobbyUnitPosData& place : PosList)
		places.push_back(Format("{0},{1:F2},{2}", place.TID, place.Rot, static_cast<int>(place.Anim)));
	info.Settings.SetValue(eSAVETYPE::LOBBY_THEMA_ID, ThemaID);
	info.Settings.SetValue(eSAVETYPE::LOBBY_THEMA_POS, Join(places, "/"));
}

/// "12,90.50,72". A place that cannot be read stays empty.
static void ReadPlace(std::string_view text, LobbyUnitPosData& place)
{
	const auto parts = Split(text, ',');
	int unit = 0;
	int animation = 0;
	if (parts.size() >= 3 && TryParseInt(parts[0], unit) && TryParseInt(parts[2], animation))
		place = { unit, ParseFloat(parts[1]), static_cast<eAnimation>(animation) };
}

void LobbyThemaData::LoadThema(const GameInfo& info)
{
	ChangeThema(info, info.Settings.GetValueToInteger(eSAVETYPE::LOBBY_THEMA_ID, 1));
	// Returns with the places still empty, as ChangeThema left them: the saved ones belong to
	// another theme.
	if (!TableData || !IsCheckUnLock(info, TableData->UnLockType, TableData->UnLockValue))
	{
		const auto& themes = info.GameClientTable->LobbyThemes;
		TableData = themes.empty() ? nullptr : &themes[0];
		ThemaID = TableData ? TableData->ID : 0;
		return;
	}
	const std::string saved = info.Settings.GetValueToString(eSAVETYPE::LOBBY_THEMA_POS);
	const auto places = Split(saved, '/');
	// Two saved places leave the last two of four empty; a sixth would be ignored.
	for (size_t i = 0; i < std::min(places.size(), PosList.size()); i++)
		ReadPlace(places[i], PosList[i]);
}
