/// The clubs and people whom the offline server makes up.
#pragma once

#include "engine/core/Random.h"
#include "game/state/SchoolData.h"

#include <optional>
#include <string_view>

/// The club of this number. It has the same people whenever it is asked for.
SchoolData MakeUpClub(const GameInfo& info, eLANGUAGE language, int number);
/// Some clubs whose name or tag holds this text.
std::vector<SchoolData> FindMadeUpClubs(const GameInfo& info, eLANGUAGE language, std::string_view text);
/// Somebody who neither belongs to this club nor has applied to it. None when everybody does.
std::optional<SchoolMemberData> MakeUpMember(
	const GameInfo& info, Random& random, const SchoolData& school, eSchoolMemberType type);
SchoolMemberData MakeMySchoolMemberData(const GameInfo& info, eSchoolMemberType type);
/// Accounts from the time when members were numbered get names and a level that fits their experience.
void NameOldClub(GameInfo& info);
/// The people around the player are called in his language, also if he spoke another when they came. False if they are already.
bool TranslateClub(GameInfo& info);

/// Works out the department levels from those of the members.
void SetSchoolDtmt(SchoolData& school);
/// What a member's team may deal to the raid's boss.
int DrawRaidDamage(Random& random, const SchoolMemberData& member);
/// A new raid ranking: whoever has fought today already. The player only stands there by his own battles.
void SetSchoolRaidInfo(const GameInfo& info, Random& random, SchoolData& school);
void SortRaidRanking(SchoolData& school);
