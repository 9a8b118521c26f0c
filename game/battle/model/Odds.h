/// What a team may expect of a battle, before it begins.
#pragma once

class GameInfo;
struct BattlePlan;

enum class eOdds
{
	Good,
	Close,
	Hard,    // it mostly loses
	Hopeless // it never wins
};
/// On automatic play. Power alone doesn't know: elements, bonds and healers decide a battle, too. So it is fought a few times,
/// which takes some milliseconds.
eOdds GetOdds(const GameInfo& info, const BattlePlan& plan);
/// A new chapter, storeroom or guardian, or enemies who are too strong, want a look before the team meets them. Chosen handicaps
/// make them so even where the team has won before.
bool IsWorthALook(const GameInfo& info, const BattlePlan& plan);
