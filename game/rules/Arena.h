/// The arena's tiers.
#pragma once

class GameInfo;
struct ArenaPvPRow;

/// The tier that a score belongs to. None only without any tiers.
const ArenaPvPRow* GetCurrentArenaTierData(const GameInfo& info, int score);
