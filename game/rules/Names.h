/// Names, in the player's language, of what has no name of its own in a table, and amounts as icons show them.
#pragma once

#include "engine/core/Format.h"
#include "schema/ItemEnums.h"
#include "schema/SchoolEnums.h"
#include "schema/UnitEnums.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class GameInfo;
struct ArtifactsRow;
struct ItemTbLRow;
struct UnitRelationRow;

std::string GetGoodsName(const GameInfo& info, eGOODSTYPE type);
std::string GetTicketName(const GameInfo& info, eTICKETTYPE type);
std::string GetSchoolRewardName(const GameInfo& info, eSCHOOLRWDTYPE type);
/// By its part: "Helmet".
std::string GetArtifactName(const GameInfo& info, const ArtifactsRow& core);
/// `type` is a member of eAccountOptionType by name.
std::string GetAccountOptionName(const GameInfo& info, std::string_view type, int condition);
/// Of anything that can be given. Empty for a kind without names and for a row that is missing.
std::string GetRewardName(const GameInfo& info, eREWARDTYPE type, int index);
/// "Kai, Momo", with the language's own comma.
std::string ListNames(const GameInfo& info, const std::vector<std::string>& names);
/// What the item is for. Food and notes name their experience.
std::string GetItemDesc(const GameInfo& info, const ItemTbLRow& item);
/// What a pupil's fragments are for, which depends on whether he is here.
std::string GetFragmentDesc(const GameInfo& info, int index);
/// The amount on the icon of a reward; empty where none is shown.
std::string GetRewardCntStrByType(const GameInfo& info, eREWARDTYPE type, int index, int64_t value);

/// "3/5"; `isRed` colours the first number.
std::string GetCurrentMaxString(const GameInfo& info, const FormatValue& current, const FormatValue& max, bool isRed = false);
/// A line for each item, with how many the player has: "Exam Paper: 5 of 12". The last one names the gold.
std::string GetPriceList(const GameInfo& info, const std::map<int, int>& items, int gold = 0);

std::string GetDepartmentSlotName(const GameInfo& info, eDepartmentType type);
/// Who may join the school.
std::string GetSchoolJoinCondiName(const GameInfo& info, eJoinCondiType type);
/// The rank of a member.
std::string GetSchoolJoinCondiName(const GameInfo& info, eSchoolMemberType type);
/// How fast the gauge of a relation fills.
std::string GetRelationChargeDesc(const GameInfo& info, const UnitRelationRow& relation);
std::string GetDispositionOptTypeName(const GameInfo& info, eDispositionOptSlot slot);
std::string GetBookUnitClassName(const GameInfo& info, eClassType type);

/// The mark itself, or the one that everybody starts with. 0 when the table has none.
int GetUserMarkID(const GameInfo& info, eREWARDTYPE group, int id);
