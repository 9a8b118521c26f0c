/// What goes on in the player's club without a server. Its members raid, give and tell their news while time passes, also while
/// the game is not running; so there are hearts to give and to get, and missions that all of them work on.
#pragma once

#include "engine/core/DateTime.h"
#include "schema/SchoolEnums.h"

#include <string>

class GameInfo;
class Ledger;
class SchoolData;
struct SchoolAchieveGroupData;
struct SchoolMemberData;

/// Lets the members do what they did since `lastDeed`, and moves it on. True if anything happened. Whoever has no club yet gets
/// the answer to his application.
bool LetClubLive(GameInfo& info, Ledger& ledger, DateTime& lastDeed);

/// The player becomes a member, and is welcomed.
void JoinClub(GameInfo& info, const SchoolData& club);

/// A line of the club's chat. News and all other lines have a limit each; the oldest of its own kind makes room.
void PostClubLine(GameInfo& info, const SchoolMemberData& sender, eSchoolChatType type, const std::string& text,
	eChatValueIDType value, const DateTime& time);
/// Tells all members of a change among them; `text` is one of the chat's system texts.
void PostClubNotice(GameInfo& info, const SchoolMemberData& about, eChatValueIDType text);
/// Somebody has a word for the player, who has just come.
void GreetPlayer(GameInfo& info);

/// The missions that are missing, at their beginning.
void AddClubMissions(GameInfo& info);
/// An officer takes a mission's reward, a point for each member. The last one brings the next missions.
void ClaimClubMission(GameInfo& info, SchoolAchieveGroupData& mission);

/// A member's best result of a raid counts. True if this is it.
bool EnterRaidResult(SchoolData& school, const SchoolMemberData& member, int damage);
