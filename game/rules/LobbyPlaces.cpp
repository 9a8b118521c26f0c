/*
 * Builds the lobby's theme and its standing units, repairs what was saved, and edits the result.
 * LoadLobbyPlaces loads the theme and checks each position against GetPlaceableUnits, so that
 * afterwards a unit stands at most once and only within the theme's capacity. MoveToTheme and
 * PlaceUnit then work on the same PosList, in which a TID of 0 marks an empty place.
 */
#include "game/rules/LobbyPlaces.h"

#include "engine/core/Format.h"
#include "game/base/FSaveData.h"
#include "game/rules/UnLock.h"

#include <cmath>

std::vector<const UnitRow*> GetPlaceableUnits(const GameInfo& info)
{
	std::vector<const UnitRow*> units;
	for (const UserMarkRow& mark : info.GameTable->UserMarks)
		if (mark.GroupID == eREWARDTYPE::UNIT && mark.BookIdx != 0 && info.CheckBook(eREWARDTYPE::UNIT, mark.TableID))
			if (const UnitRow* unit = info.GameTable->FindUnit(mark.TableID))
				units.push_back(unit);
	return units;
}

std::vector<const LobbyThemeRow*> GetSelectableThemes(const GameInfo& info)
{
	return info.GameClientTable->FindAllLobbyTheme([&info](const LobbyThemeRow& row) {
		// At -1 the unlock condition decides. Any other value is a book index, and the unlock
		// condition is not asked here, so a theme can be listed while still locked.
		return row.PreVisible == -1 ? IsCheckUnLock(info, row.UnLockType, row.UnLockValue)
									: info.IsEnableBookIndex(row.PreVisible);
	});
}

std::string GetThemeAddress(const LobbyThemeRow& theme) { return Format("LobbyTheme/{0}.prefab", theme.Prefab); }

LobbyThemaData LoadLobbyPlaces(const GameInfo& info)
{
	LobbyThemaData data;
	data.LoadThema(info);
	const std::vector<const UnitRow*> units = GetPlaceableUnits(info);
	const bool isUntouched = !info.Settings.HasKey(eSAVETYPE::LOBBY_THEMA_POS) && !IsTutorial(info);
	const int capacity = data.TableData ? data.TableData->MaxNum : 0;
	for (int i = 0; i < std::ssize(data.PosList); ++i)
	{
		LobbyUnitPosData& place = data.PosList[i];
		// Filled in before the checks below, so these units too are cut to the capacity: of six
		// units, a theme with three places keeps the first three.
		if (isUntouched && i < std::ssize(units))
			place.TID = units[i]->ID;
		const bool isPlaceable = std::ranges::count(units, place.TID, &UnitRow::ID) > 0;
		// FindPosition gives the first match, so of the units 5, 7, 5 the last place is cleared.
		// Empty places are exempt, as they all share the TID 0.
		if (i >= capacity || (place.TID != 0 && (!isPlaceable || FindPosition(data, place.TID) != i)))
			place.Clear();
		// NaN would pass both comparisons, hence the test for a finite number.
		if (!std::isfinite(place.Rot) || place.Rot < 0 || place.Rot > 360)
			place.Rot = LobbyUnitPosData().Rot;
		if (std::ranges::count(kLobbyIdles, place.Anim) == 0)
			place.Anim = LobbyUnitPosData().Anim;
	}
	return data;
}

void MoveToTheme(const GameInfo& info, LobbyThemaData& data, int themeId)
{
	const auto before = data.PosList;
	data.ChangeThema(info, themeId);
	// Counts down only for units, so gaps close up: 5, 0, 7, 9 in a theme with two places becomes
	// 5, 7. The limit by the list's size keeps `free` inside it.
	int places = data.TableData ? std::min<int>(data.TableData->MaxNum, data.PosList.size()) : 0;
	auto free = data.PosList.begin();
	for (const LobbyUnitPosData& place : before)
		if (place.TID != 0 && places-- > 0)
			*free++ = place;
}

int FindPosition(const LobbyThemaData& data, int tid)
{
	const auto found = std::ranges::find(data.PosList, tid, &LobbyUnitPosData::TID);
	return found == data.PosList.end() ? -1 : static_cast<int>(found - data.PosList.begin());
}

void PlaceUnit(LobbyThemaData& data, size_t position, int tid)
{
	// `at` throws for a position outside the list. Only the TIDs change below; rotation and idle
	// stay with the position.
	int& here = data.PosList.at(position).TID;
	if (here == tid)
		here = 0;
	else if (const int other = FindPosition(data, tid); other >= 0)
		std::swap(here, data.PosList[other].TID);
	else
		here = tid;
}
