/// The made-up schools, members and chat lines of the offline server.
#pragma once

#include "game/state/SchoolData.h"

/// `findString` becomes part of its name and tag.
SchoolData MakeTestSchoolData(const GameInfo& info, eLANGUAGE language, const std::string& findString);
SchoolMemberData MakeTestSchoolMemberData(const GameInfo& info, eSchoolMemberType type);
SchoolMemberData MakeMySchoolMemberData(const GameInfo& info, eSchoolMemberType type);
SchoolChatMemberData MakeTestSchoolChatMemberData(const SchoolMemberData& member);
/// Appends a line of this type for each member.
void MakeTestSchoolChatData(const GameInfo& info, SchoolData& school, eSchoolChatType type);

/// Works out the department levels from those of the members.
void SetSchoolDtmt(SchoolData& school);
/// A new raid ranking, in which each member dealt less than `damageBound`.
void SetSchoolRaidInfo(const GameInfo& info, SchoolData& school, int damageBound);
/// The same for a school that appears in the middle of a raid.
void SetSchoolRaidInfo(const GameInfo& info, SchoolData& school);
void SortRaidRanking(SchoolData& school);
