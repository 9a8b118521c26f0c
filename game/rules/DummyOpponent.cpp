/*
 * Makes up an arena opponent for a tier by random draws. CreateDummyMatchUserData picks units from
 * the pool that the tier's team row allows, MakeUnit rolls each one's grade, evolution and level,
 * and WithArtifacts adds the stats of artifacts that are made on the spot and then dropped. The
 * draws share info.Random, so changing their number or order shifts those that follow.
 */
#include "game/rules/DummyOpponent.h"

#include "game/rules/Arena.h"
#include "game/rules/ArtifactDraws.h"
#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Decks.h"
#include "game/rules/MadeUpTexts.h"
#include "game/rules/Names.h"
#include "game/rules/RandomPicks.h"
#include "game/rules/UnitStats.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"

#include <numeric>

eBattleStats GetArtifactOptWithStatsType(eArtifactsOptType type)
{
	using enum eArtifactsOptType;
	if (type < HP || type > SPD_RATE)
		return eBattleStats::_MAX_;
	// Flat and rate options form two blocks in the order of the battle stats, so the distance from
	// the start of the block is the stat: HP and HP_RATE both give 0. All three orders must stay
	// alike.
	return static_cast<eBattleStats>(static_cast<int>(type) - static_cast<int>(type < HP_RATE ? HP : HP_RATE));
}

/// Unlike PickWeighted, the first position wins a roll of 0 even without a weight.
static int PickPosition(Random& random, std::string_view cell)
{
	std::vector<int> sums = NumbersIn(cell);
	// Weights of 50, 30 and 20 become 50, 80 and 100. A roll of 50 gives position 1, 51 gives 2,
	// and 81 gives 3; positions count from 1, and 0 means an empty cell.
	std::partial_sum(sums.begin(), sums.end(), sums.begin());
	const int roll = random.IntInclusive(0, sums.empty() ? 0 : sums.back());
	const auto reached = std::ranges::find_if(sums, [roll](int sum) { return sum >= roll; });
	return reached == sums.end() ? 0 : static_cast<int>(reached - sums.begin()) + 1;
}

std::optional<ArtifactData> AddDummyArtifactData(const GameInfo& info, int createId, int level)
{
	const ArtifactsCreateRow* recipe = info.GameTable->FindArtifactsCreate(createId);
	const ArtifactsRow* row = recipe ? PickOne(info.Random, GetArtifactCandidates(info, *recipe)) : nullptr;
	if (!row)
		return std::nullopt;
	const int rarity = PickPosition(info.Random, recipe->RarityProb);
	const int grade = PickPosition(info.Random, recipe->GradeProb);
	ArtifactData artifact(info, 0, row->ID, level, rarity, grade);
	if (artifact.MainOpt)
		artifact.MainOpt->OptValue = GetArtifactLevelMainOptValue(info, artifact, level);
	// Goes through the levels below the wanted one as if the artifact had been raised step by
	// step. A level with step 0 grows a sub option once, one with step 2 three times.
	for (int passed = 0; passed < level; passed++)
		if (const auto step = FindSubOptionStep(info, passed))
			for (int roll = 0; roll <= *step; roll++)
				GrowSubOption(info, artifact, *step);
	return artifact;
}

static BattleStats WithArtifacts(const GameInfo& info, const ArenaPvPTeamRow& team, const BattleStats& own)
{
	BattleStats total = own;
	ForEachNumber(team.ArtiParts, [&](int createId) {
		const auto artifact = AddDummyArtifactData(info, createId, PickInRange(info.Random, team.ArtiLevel));
		for (int number = 1; artifact && number < static_cast<int>(eArtifactsOptType::_MAX_); number++)
		{
			const auto option = static_cast<eArtifactsOptType>(number);
			const auto stat = static_cast<size_t>(GetArtifactOptWithStatsType(option));
			const int value = artifact->GetArtifactOptValue(option);
			const bool isRate = option >= eArtifactsOptType::HP_RATE;
			// Rates are taken from the unit's own stats and not from the running total, so
			// artifacts do not multiply each other and their order does not matter.
			total[stat] +=
				isRate ? TruncateToInt(info.GameConfig.BattleStatRateValue * static_cast<float>(own[stat] * value)) : value;
		}
	});
	return total;
}

static ArenaUnitInfoData MakeUnit(const GameInfo& info, const ArenaPvPTeamRow& team, const UnitRow& row, int index)
{
	// The grade is at least the unit's rarity and the evolution at most the grade: for rarity 3, a
	// rolled grade of 2 becomes 3, and an evolution of 5 is then cut to 3.
	const int grade = std::max(PickInRange(info.Random, team.UnitGrade), static_cast<int>(row.Rarity));
	const int evolution = std::min(PickInRange(info.Random, team.UnitEvol), grade);
	const auto ratios = Split(team.UnitLevel, '/');
	// The level is a share of the grade's maximum: "0.8/1" with a maximum of 50 lies between 40
	// and 50. A single number serves as both ends.
	const float ratio = info.Random.Float(ParseFloat(ratios.front()), ParseFloat(ratios.back()));
	const int level = TruncateToInt(ratio * static_cast<float>(ValueAt(info.GameConfig.UnitMaxLevelByGrade, grade)));
	const BattleStats stats = WithArtifacts(info, team, GetStatsAt(info, row, level, grade, evolution));

	ArenaUnitInfoData unit;
	unit.SetArenaUnitInfoData(info, index, row.ID, level, grade, evolution, 0, {}, index + 1, stats);
	return unit;
}

static std::vector<const UnitRow*> GetPool(const GameInfo& info, const ArenaPvPTeamRow& team)
{
	const std::vector<int> rarities = NumbersIn(team.UnitRarity);
	return info.GameTable->FindAllUnit([&](const UnitRow& row) {
		const int rarity = static_cast<int>(row.Rarity);
		// The first and last numbers of the cell bound the rarity, both included; an empty cell
		// admits nobody. Banned units are left out only while the ban flag is set.
		return row.ArenaGroup == team.UnitGroup && !rarities.empty() && rarity >= rarities.front() && rarity <= rarities.back() &&
			!(IsArenaBanFlag(info) && IsArenaBanUnit(info, row.ID));
	});
}

int GetFaceOf(const GameInfo& info, int unitTableId)
{
	const UserMarkRow* face = info.GameTable->FindUserMark(
		[=](const UserMarkRow& row) { return row.GroupID == eREWARDTYPE::UNIT && row.TableID == unitTableId; });
	return face ? face->ID : GetUserMarkID(info, eREWARDTYPE::UNIT, 0);
}

ArenaMatchUserInfoData CreateDummyMatchUserData(const GameInfo& info)
{
	return CreateDummyMatchUserData(info, GetCurrentArenaTierData(info, info.ArenaInfoData->Score));
}

ArenaMatchUserInfoData CreateDummyMatchUserData(const GameInfo& info, const ArenaPvPRow* tier)
{
	ArenaMatchUserInfoData opponent;
	opponent.bIsDummy = true;
	const ArenaPvPTeamRow* team = tier ? info.GameClientTable->FindArenaPvPTeam(tier->TierID) : nullptr;
	// Without a tier or a team row the opponent comes back with just the dummy mark set.
	if (!team)
		return opponent;

	std::vector<const UnitRow*> pool = GetPool(info, *team);
	const int count = PickInRange(info.Random, team->UnitCnt);
	for (int index = 0; index < count && !pool.empty(); index++)
	{
		const UnitRow* row = PickOne(info.Random, pool);
		// No unit appears twice, and the team stays smaller than the count drawn if the pool runs
		// out.
		std::erase(pool, row);
		opponent.EnemyInfoList.push_back(MakeUnit(info, *team, *row, index));
	}
	opponent.MatchTeamPow = GetTeamPower(opponent.EnemyInfoList);

	// The top tier is for the ranking's real players.
	const int topTier = info.GameConfig.ArenaMaxTier;
	// Changes only the score and tier shown. The units were already drawn from the original tier's
	// team, so this has to stay below that part.
	if (const ArenaPvPRow* below = tier->TierID >= topTier ? info.GameTable->FindArenaPvP(topTier - 1) : nullptr)
		tier = below;
	opponent.UserArenaScore = tier->MatchScore;
	opponent.UserArenaTierID = tier->TierID;
	opponent.UserLevel = PickInRange(info.Random, team->UserRank);
	opponent.UserNickName = DrawMadeUpText(info, info.Random, "Club_Member");
	opponent.UserMarkFrm = GetUserMarkID(info, eREWARDTYPE::USERMARK, 0);
	const int leader = opponent.EnemyInfoList.empty() ? 0 : opponent.EnemyInfoList.front().UnitTableID;
	opponent.UserMainUnitIcon = GetFaceOf(info, leader);
	return opponent;
}
