/// A club has accepted the player's application, and he has not been told: he was in a battle, or not here at all.
#pragma once

#include "game/base/FSaveData.h"
#include "game/state/GameInfo.h"

inline constexpr std::string_view kClubAcceptance = "SchoolAcceptance";

inline void NoteClubAcceptance(const GameInfo& info) { info.Settings.Store().SetInt(kClubAcceptance, 1); }
inline bool IsClubAcceptanceUntold(const GameInfo& info) { return info.Settings.Store().Has(kClubAcceptance); }
inline void ForgetClubAcceptance(const GameInfo& info) { info.Settings.Store().Delete(kClubAcceptance); }
