/*
 * Fills user and team records for made-up coaches and for the player himself. A coach draws his
 * pupils once, when he is constructed, and keeps them, so GetUser and GetTeamFor agree on who
 * belongs to him; ListAllPupils can supply the rows to draw from. Strength is not stored but
 * worked out from the floor at each call. The player's own records are read from the account
 * instead.
 */
#include "game/localserver/MadeUpCoaches.h"

#include "game/base/FLocalizeString.h"
#include "game/rules/ByIndex.h"
#include "game/rules/DummyOpponent.h"
#include "game/rules/MadeUpTexts.h"
#include "game/rules/Names.h"
#include "game/rules/UnitStats.h"
#include "game/state/GameInfo.h"
#include "game/state/SchoolData.h"

MadeUpCoach::MadeUpCoach(Random& random, int person, int level, std::vector<const UnitRow*> allowed)
	: person(person), level(level), pupils(std::move(allowed))
{
	constexpr size_t kTeam = 4;
	// Shuffling before the cut is what makes the team random. Fewer than four allowed rows give a
	// smaller team, and none an empty one.
	random.Shuffle(pupils);
	pupils.resize(std::min(pupils.size(), kTeam));
}

UserInfoData MadeUpCoach::GetUser(const GameInfo& info) const
{
	// An empty team has no front() to take a face from, so the main character is then 0.
	return {
		.UID = person,
		.MarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, 0),
		.MainCharID = pupils.empty() ? 0 : GetFaceOf(info, pupils.front()->ID),
		.Level = level,
		.Name = info.Texts.GetText(NumberedKey("Club_Member", person)),
	};
}

std::vector<ArenaUnitInfoData> MadeUpCoach::GetTeamFor(const GameInfo& info, int floor) const
{
	constexpr int kFloorOfFullGrade = 20, kFloorsPerAwakening = 12;
	constexpr float kCores = 0.25f, kCoresPerFloor = 0.01f; // what they add to the growing statistics
	// Floor 19 still has one grade below the maximum, floor 20 the full one. Awakenings use whole
	// division: floor 11 gives 0, floor 12 gives 1, floor 24 gives 2.
	const int grade = info.GameConfig.UnitMaxGrade - (floor < kFloorOfFullGrade ? 1 : 0);
	const int grown = ValueAt(info.GameConfig.UnitMaxLevelByGrade, grade), evolution = floor / kFloorsPerAwakening;
	// On floor 10 the factor is 1 + 0.25 + 0.1 = 1.35, so 1000 HP become about 1350.
	const float cores = 1 + kCores + kCoresPerFloor * static_cast<float>(floor);
	std::vector<ArenaUnitInfoData> team;
	for (const UnitRow* pupil : pupils)
	{
		BattleStats stats = GetStatsAt(info, *pupil, grown, grade, evolution);
		for (const eBattleStats stat : { eBattleStats::HP, eBattleStats::ATK, eBattleStats::DEF })
			stats[static_cast<size_t>(stat)] = TruncateToInt(cores * static_cast<float>(StatOf(stats, stat)));
		const int position = static_cast<int>(team.size()) + 1;
		team.emplace_back().SetArenaUnitInfoData(info, 0, pupil->ID, grown, grade, evolution, 0, {}, position, stats);
	}
	return team;
}

std::vector<const UnitRow*> ListAllPupils(const GameInfo& info)
{
	return info.GameTable->FindAllUnit([](const UnitRow& row) { return row.BookIdx > 0; });
}

UserInfoData GetOwnUser(const GameInfo& info)
{
	const UserData& user = info.UserData;
	UserInfoData own{
		.UID = user.UUID, .MarkID = user.UserMarkID, .MainCharID = user.UserMainCharID, .Level = user.Level, .Name = user.NickName
	};
	// SchoolData is read for members only; for others both school fields keep their defaults.
	if (user.IsJoin())
	{
		own.SchoolName = info.SchoolData->SchoolName;
		own.SchoolTag = info.SchoolData->SchoolTag;
	}
	return own;
}

std::vector<ArenaUnitInfoData> GetOwnTeam(const GameInfo& info, int64_t deckId)
{
	std::vector<ArenaUnitInfoData> team;
	// An unknown deck gives an empty team. Ids without a unit are skipped and take no position, so
	// whoever follows moves up.
	if (const DeckRef deck = info.GetDeckData(deckId))
		for (const int64_t uid : deck->UnitUIDList)
			if (const UnitRef unit = info.GetUnitData(uid))
				team.emplace_back(info, *unit, static_cast<int>(team.size()) + 1);
	return team;
}
