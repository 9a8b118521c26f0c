/// Who may stand in the lobby, in which themes, and how the saved choice is read.
#pragma once

#include "game/state/SelectionData.h"

#include <array>
#include <vector>

class GameInfo;
struct UnitRow;

/// The idles that the player chooses from. The lists of touch reactions are in the same order.
inline constexpr std::array kLobbyIdles{ eAnimation::LobbyIdle01, eAnimation::BattleIdle, eAnimation::Sleep, eAnimation::Run };

/// The characters of the collection book, in the order of their profile marks.
std::vector<const UnitRow*> GetPlaceableUnits(const GameInfo& info);
/// With those that are shown locked.
std::vector<const LobbyThemeRow*> GetSelectableThemes(const GameInfo& info);
/// Of the theme's template.
std::string GetThemeAddress(const LobbyThemeRow& theme);

/// The saved theme, with the defaults in place of whatever makes no sense. A player who has never arranged the lobby, and
/// whom no tutorial leads there, finds the first characters standing in it.
LobbyThemaData LoadLobbyPlaces(const GameInfo& info);
/// Changes the theme. The units come along, as many as it has places for.
void MoveToTheme(const GameInfo& info, LobbyThemaData& data, int themeId);
/// Puts a unit on a position. One who stands there already is taken off; one who stands elsewhere swaps places.
void PlaceUnit(LobbyThemaData& data, size_t position, int tid);
/// -1 for a unit that stands nowhere.
int FindPosition(const LobbyThemaData& data, int tid);
