/*
 * Answers the school screens' questions from the game tables, the config and the school's records,
 * without changing any of them. Cheering adds up values by the rarity of the units in a deck, and
 * the raid turns a score into a reward row and damage into a share of a reward. Boosts have no
 * stored phase: whether one runs, and whether a second purchase waits, is worked out from its end
 * time and the server's clock, and sponsor names and remaining times build on those two answers.
 */
#include "game/rules/School.h"

#include "game/base/FLocalizeString.h"
#include "game/rules/ByIndex.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/Words.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"

#include <algorithm>

// The chat ------------------------------------------------------------------------------------------------------------

bool WaitsForHeart(const GameInfo& info, const SchoolChatData& line)
{
	const SchoolMemberData* me = info.SchoolData->FindMember(info.UserData.UUID);
	// The player must have joined before the line was sent, must not be its subject and must not
	// have given a heart yet. Without a member record of his own the answer is false. A line that
	// has reached the heart limit is closed for everybody.
	return line.ChatType == eSchoolChatType::CLUB_EVENT && me && line.MemberData.UserUID != me->UserUID &&
		me->JoinTime < line.SendTime && std::ssize(line.HeartMemberList) < info.GameConfig.SchClubChatHeartMaxCnt &&
		std::ranges::count(line.HeartMemberList, me->UserUID, &SchoolChatMemberData::UserUID) == 0;
}

// Units that cheer ----------------------------------------------------------------------------------------------------

static const SchoolCheeringSlotRow* FindCheering(const GameInfo& info, eArtifactsOptType type)
{
	return info.GameTable->FindSchoolCheeringSlot([type](const SchoolCheeringSlotRow& row) { return row.OptType == type; });
}

float GetDepartmentDeckOptStats(const GameInfo& info, eArtifactsOptType type)
{
	const SchoolCheeringSlotRow* row = FindCheering(info, type);
	const DeckData* deck = row ? info.DeckDataList.Look(row->DeckID) : nullptr;
	if (!deck)
		return 0;
	std::vector<const UnitData*> units;
	// A UID of 0 is an empty place. A unit that is no longer in the list is left out as well, and
	// adds nothing.
	for (const int64_t uid : deck->UnitUIDList)
		if (const UnitData* unit = uid != 0 ? info.UnitList.Look(uid) : nullptr)
			units.push_back(unit);
	return GetDepartmentDeckOptStats(*row, units);
}

float GetDepartmentDeckOptStats(const SchoolCheeringSlotRow& row, std::span<const UnitData* const> units)
{
	float sum = 0;
	// Each unit adds the value paired with its rarity. With 20 for rarity 3 and 30 for rarity 4,
	// two units of 3 and one of 4 give 70; a rarity that the row doesn't name gives 0.
	for (const UnitData* unit : units)
		ForEachPair(row.Rarity, row.OptValue, [&](int rarity, int value) {
			if (unit->Rarity == rarity)
				sum += static_cast<float>(value);
		});
	return sum;
}

float GetMaxDepartmentDeckOptStats(const GameInfo& info, eArtifactsOptType type)
{
	int best = 0;
	// Each value overwrites the one before, so this relies on the order in the table. A last value
	// of 30 gives 30 for every place of a deck; without a row the result is 0.
	if (const SchoolCheeringSlotRow* row = FindCheering(info, type))
		ForEachNumber(row->OptValue, [&best](int value) { best = value; }); // the last is for the best rarity
	return static_cast<float>(best * DeckData::kPlaces);
}

// Departments ---------------------------------------------------------------------------------------------------------

std::vector<DepartmentConditionData> GetDepartmentCondiList(const SchoolDepartmentPlayRow& play)
{
	std::vector<DepartmentConditionData> conditions;
	if (play.CondiType.empty() || play.CondiValue.empty())
		return conditions;
	const auto types = Split(play.CondiType, '/'), values = Split(play.CondiValue, '/');
	// Types and values belong together by position. What one list has beyond the other is dropped:
	// three types with two values make two conditions.
	for (size_t i = 0; i < std::min(types.size(), values.size()); i++)
		conditions.emplace_back(types[i], values[i]);
	return conditions;
}

eDepartmentState GetDepartmentState(const GameInfo& info, const DepartmentSlotData* slot)
{
	if (!slot)
		return eDepartmentState::Lock;
	if (!slot->EndTime.IsSet())
		return eDepartmentState::Wait;
	// The slot is complete from the very moment of EndTime, not only after it.
	return slot->EndTime <= GetCurrentServerTime(info) ? eDepartmentState::Complete : eDepartmentState::Progress;
}

// The raid ------------------------------------------------------------------------------------------------------------

const SchoolRaidRwdRow* GetRaidRewardData(const GameInfo& info, float score)
{
	const auto& rows = info.GameTable->SchoolRaidRwds;
	if (score <= 0)
		return rows.empty() ? nullptr : &rows[0];
	const SchoolRaidRwdRow* reached = nullptr;
	// Rows must stand in rising order of SchoolReqScore, as the search stops at the first one out
	// of reach. With rows at 100, 200 and 300, a score of 250 gives the row of 200, and 50 gives
	// null.
	for (const SchoolRaidRwdRow& row : rows)
	{
		if (score < static_cast<float>(row.SchoolReqScore))
			break;
		reached = &row;
	}
	return reached;
}

int64_t GetFullRaidDamage(const GameInfo& info)
{
	// Level 6 is reached after 5 full bars: with 1000 HP that is 5000 damage. HP counts as at
	// least 1, so the result is never 0 and GetRaidShare can divide by it.
	return int64_t{ kFullRaidLevel - 1 } * std::max(info.BattleConfig.SchoolRaidBossHP, 1);
}

int GetRaidShare(const GameInfo& info, int amount, float damage)
{
	const int64_t whole = GetFullRaidDamage(info);
	// Multiplied before dividing, in 64 bits, or every share below the whole would be cut to 0.
	// With an amount of 50 and a whole of 5000, a damage of 1999 gives 19; more than 5000 still
	// gives 50.
	return static_cast<int>(amount * std::clamp<int64_t>(TruncateToInt(damage), 0, whole) / whole);
}

// Boosts --------------------------------------------------------------------------------------------------------------

static constexpr int kDaysOfPurchase = 15;
static constexpr int kMaxPurchases = 2;

static bool IsRunning(const GameInfo& info, const SchoolAccountOptionData* boost)
{
	// Null counts as not running, so callers can test the pointer and the time in one go. A boost
	// that ends at this moment is over.
	return boost && boost->EndTime > GetCurrentServerTime(info);
}

/// Whether a second purchase waits behind the one that runs.
static bool IsBoughtTwice(const GameInfo& info, const SchoolAccountOptionData& boost)
{
	// One purchase leaves at most 15 days, so more than that means two: 20 days left is a second
	// one waiting, 10 days left is not.
	return boost.EndTime - GetCurrentServerTime(info) > TimeSpan::FromDays(kDaysOfPurchase);
}

const SchoolAccountOptionData* GetSchoolAccountOption(const GameInfo& info, int optionId)
{
	// A record that has run out is passed over, so null can also mean that the boost was bought
	// once and is over.
	for (const SchoolAccountOptionData& boost : info.SchoolData->SchoolAccountOptionList)
		if (boost.TableID == optionId && IsRunning(info, &boost))
			return &boost;
	return nullptr;
}

int GetSchoolBoostOptionID(const GameInfo& info, eDepartmentType type)
{
	return ValueAt(info.GameConfig.SchoolBoostAOIDList, static_cast<int>(type));
}

int GetSchoolBoostOptionID(const GameInfo& info, int storeId)
{
	// The two config lists run side by side: the position of the product in the first is that of
	// its option in the second.
	const std::vector<int>& products = info.GameConfig.SchoolBoostStoreIDList;
	const auto product = std::find(products.begin(), products.end(), storeId);
	return product == products.end() ? 0
									 : ValueAt(info.GameConfig.SchoolBoostAOIDList, static_cast<int>(product - products.begin()));
}

/// 0 for nobody.
static int64_t SponsorOf(const GameInfo& info, const SchoolAccountOptionData& boost, bool isNowSponsor)
{
	// The list keeps the first buyer also after the first 15 days.
	const auto& buyers = boost.MemberUIDList;
	const bool isFirstPeriod = IsBoughtTwice(info, boost);
	if (!isNowSponsor && !isFirstPeriod)
		return 0;
	// With 20 days left the first buyer pays now and the second is next. With 10 days left and two
	// buyers the second pays now and nobody is next; a single buyer pays alone.
	if (isNowSponsor && (isFirstPeriod || buyers.size() < 2))
		return ValueAt(buyers, 0);
	return ValueAt(buyers, 1);
}

std::string GetSponsorName(const GameInfo& info, const SchoolAccountOptionData* boost, bool isNowSponsor)
{
	if (!IsRunning(info, boost))
		return {};
	const int64_t sponsor = SponsorOf(info, *boost, isNowSponsor);
	if (sponsor == 0)
		return "-";
	// A buyer who has left the school is not found among its members, and a grey text takes the
	// place of the name.
	if (const SchoolMemberData* member = info.SchoolData->FindMember(sponsor))
		return GetNeutralizeString(member->UserName);
	return "[676A6AFF]" + info.Texts.GetText("School_MembershipExitedMember") + "[-]";
}

std::string GetSchoolBoostRemainString(const GameInfo& info, const SchoolAccountOptionData* boost)
{
	const bool isRunning = IsRunning(info, boost);
	// The first period ends 15 days before EndTime, and from then on another purchase fits: with
	// 20 days left, the text counts down 5.
	if (isRunning && IsBoughtTwice(info, *boost))
		return info.Texts.GetText("School_ContentsBoosterItemTime",
			GetRemainTime(info, eTimeFormatStyle::MaxMinute, boost->EndTime.AddDays(-kDaysOfPurchase), false));
	// A running boost counts as 1 here: 1 of 2 purchases is left while it runs, and 2 of 2 when it
	// doesn't or when there is no record.
	return info.Texts.GetText("Market_Remain_BuyCnt", kMaxPurchases - isRunning, kMaxPurchases);
}

// Sprites -------------------------------------------------------------------------------------------------------------

std::string GetTacticsRankBSpr(int rank) { return "ico_Rank" + std::to_string(rank) + "_B"; }

std::string GetTacticsRankSSpr(int rank) { return "ico_Rank" + std::to_string(rank) + "_S"; }
