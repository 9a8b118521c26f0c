/*
 * Makes up the opponents of the offline arena: the season's ranking, a rival for a match, and
 * attacks on the player's defence. The ranking is computed anew at each call from a random
 * generator seeded with the season's end, so the same coaches come back and only their points
 * grow. FindRival takes a neighbour from that ranking at the top, and otherwise the dummy team
 * whose power suits the player best. ReceiveRivals uses FindRival as well, decides each attack by
 * chance, and mails the prizes of entries that no longer fit in the log.
 */
#include "game/localserver/ArenaRivals.h"

#include "game/localserver/Ledger.h"
#include "game/localserver/MadeUpCoaches.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/Decks.h"
#include "game/rules/DummyOpponent.h"
#include "game/rules/MadeUpTexts.h"
#include "game/rules/Names.h"
#include "game/rules/RandomPicks.h"
#include "game/rules/Rewards.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

#include <climits>

static ArenaMatchUserInfoData MakePlace(const UserInfoData& user, std::vector<ArenaUnitInfoData> team, int tierId, int score)
{
	ArenaMatchUserInfoData place;
	place.UserUID = user.UID;
	place.UserLevel = user.Level;
	place.UserNickName = user.Name;
	place.UserSchoolName = user.SchoolName;
	place.UserSchoolTag = user.SchoolTag;
	place.UserMarkFrm = user.MarkID;
	place.UserMainUnitIcon = user.MainCharID;
	place.UserArenaTierID = tierId;
	place.UserArenaScore = score;
	// The power is taken before the team is moved away in the next line.
	place.MatchTeamPow = GetTeamPower(team);
	place.EnemyInfoList = std::move(team);
	return place;
}

// Empty without tiers. The player is listed only while he is in the top tier, so callers must
// expect not to find him.
std::vector<ArenaMatchUserInfoData> GetLocalArenaRanking(const GameInfo& info)
{
	constexpr size_t kCoaches = 30;
	constexpr int kLeastLevel = 30, kMostLevel = 60;
	constexpr float kLeast = 20, kMost = 560; // points that they win in a season
	constexpr double kDays = 7;
	constexpr int kWeakest = 26; // their teams, as floors of the tower that they could win
	constexpr float kPointsPerFloor = 13;
	const ArenaInfoData& arena = *info.ArenaInfoData;
	const ArenaPvPRow* top = GetCurrentArenaTierData(info, INT_MAX);
	if (!top)
		return {};
	const double daysLeft = (arena.UserEndTime - GetCurrentServerTime(info)).TotalDays();
	// The part of the season that is over: 7 days left give 0, 3.5 give 0.5, and after the end it
	// stays at 1.
	const auto progress = static_cast<float>(std::clamp(1 - daysLeft / kDays, 0.0, 1.0));

	// A generator of its own, not the game's. One more or one less draw below, or another order,
	// would change the coaches in the middle of a season.
	Random random(static_cast<uint64_t>(arena.UserEndTime.Ticks()));
	std::vector<int> people = ShuffleTexts(info, random, "Club_Member");
	people.resize(std::min(people.size(), kCoaches));
	auto allowed = ListAllPupils(info);
	std::erase_if(allowed, [&info](const UnitRow* row) { return IsArenaBanFlag(info) && IsArenaBanUnit(info, row->ID); });
	std::vector<ArenaMatchUserInfoData> ranking;
	for (const int person : people)
	{
		const MadeUpCoach coach(random, person, random.Range(kLeastLevel, kMostLevel), allowed);
		const float points = random.Float(kLeast, kMost);
		// The team follows from the points of the whole season, the score only from those won so
		// far. With 300 points the floor is 26 + 23 = 49 from the first day, while the score at
		// half time is 150 above the tier's minimum.
		ranking.push_back(
			MakePlace(coach.GetUser(info), coach.GetTeamFor(info, kWeakest + TruncateToInt(points / kPointsPerFloor)),
				top->TierID, top->ReqScore + TruncateToInt(points * progress)));
	}
	if (arena.Tier == top->TierID)
		ranking.push_back(MakePlace(GetOwnUser(info), GetOwnTeam(info, info.GameConfig.ArenaAtkDeckID), arena.Tier, arena.Score));
	// Stable, and the player was added last, so at equal points he stands behind the coaches.
	std::ranges::stable_sort(ranking, std::greater(), &ArenaMatchUserInfoData::UserArenaScore);
	return ranking;
}

/// One of those who stand next to the player in the ranking, but not the last one again.
static std::optional<ArenaMatchUserInfoData> FindNeighbour(const GameInfo& info)
{
	constexpr int kNeighbours = 8; // more would differ too much for their rating to tell anything
	std::vector<ArenaMatchUserInfoData> others = GetLocalArenaRanking(info);
	const auto own = std::ranges::find(others, info.UserData.UUID, &ArenaMatchUserInfoData::UserUID);
	if (own == others.end())
		return std::nullopt;
	// Taken as a number, because the erase below makes the iterator invalid.
	const auto place = static_cast<int>(own - others.begin());
	const std::optional<ArenaMatchUserInfoData>& last = info.ArenaInfoData->MatchTeamInfo;
	std::erase_if(others, [&](const ArenaMatchUserInfoData& other) {
		return other.UserUID == info.UserData.UUID || (last && other.UserUID == last->UserUID);
	});
	// A window of eight around the player, moved inwards at both ends of the list. With 30 others,
	// place 10 gives 6 to 13, place 0 gives 0 to 7, and the last place gives 22 to 29. With fewer
	// than eight others it covers them all.
	const int first = std::clamp(place - kNeighbours / 2, 0, std::max(static_cast<int>(others.size()) - kNeighbours, 0));
	const int end = std::min(first + kNeighbours, static_cast<int>(others.size()));
	return others.empty() ? std::nullopt : std::optional(others[static_cast<size_t>(info.Random.Range(first, end))]);
}

static ArenaMatchUserInfoData DrawRival(const GameInfo& info)
{
	constexpr float kAtTheBottom = 0.65f, kPerStep = 0.02f;
	constexpr int kDraws = 3;
	const ArenaPvPRow* step = GetCurrentArenaTierData(info, info.ArenaInfoData->Score);
	// Made before the check, so that a score without a tier still gets an answer; the callers test
	// for the tier themselves.
	ArenaMatchUserInfoData best = CreateDummyMatchUserData(info, step);
	if (!step)
		return best;
	// Without a neighbour the search goes on with dummies, as in the lower tiers.
	if (step->TierID >= info.GameConfig.ArenaMaxTier)
		if (std::optional<ArenaMatchUserInfoData> neighbour = FindNeighbour(info))
			return *std::move(neighbour);
	int strongest = 0;
	// The strongest of all decks counts, so choosing a weak one does not bring a weaker rival.
	for (const DeckRef& deck : info.DeckDataList)
		strongest = std::max(strongest, GetDeckPower(info, deck.get()));
	// The share grows with the tier: at ID 10 it is 0.65 + 0.2 = 0.85, so a strongest deck of
	// 10,000 looks for a rival of about 8,500.
	const float wanted = (kAtTheBottom + kPerStep * static_cast<float>(step->TierID)) * static_cast<float>(strongest);
	const auto distance = [wanted](const ArenaMatchUserInfoData& rival) {
		return std::abs(static_cast<float>(rival.MatchTeamPow) - wanted);
	};
	// The best team may come from a higher tier. It still gets the score and tier of the player's
	// own step, so a stronger team does not change what the match is worth.
	const int score = best.UserArenaScore, tierId = best.UserArenaTierID;
	// Three draws for each tier from the player's own upwards; lower tiers are skipped. On a tie
	// the earlier team stays.
	for (const ArenaPvPRow& tier : info.GameTable->ArenaPvPs)
		for (int draw = 0; tier.TierID >= step->TierID && draw < kDraws; draw++)
			if (ArenaMatchUserInfoData other = CreateDummyMatchUserData(info, &tier); distance(other) < distance(best))
				best = std::move(other);
	best.UserArenaScore = score;
	best.UserArenaTierID = tierId;
	return best;
}

ArenaMatchUserInfoData FindRival(const GameInfo& info)
{
	constexpr float kForm = 0.9f; // elements and skills decide as well, and still whoever has more power should mostly win
	ArenaMatchUserInfoData rival = DrawRival(info);
	for (ArenaUnitInfoData& pupil : rival.EnemyInfoList)
		for (const eBattleStats stat : { eBattleStats::HP, eBattleStats::ATK, eBattleStats::DEF })
		{
			int& value = pupil.BattleStats.at(static_cast<size_t>(stat));
			// Cut to whole numbers, so 505 becomes 454. MatchTeamPow is not touched and still
			// tells the power that was drawn.
			value = TruncateToInt(kForm * static_cast<float>(value));
		}
	return rival;
}

/// By chance, and the better the stronger the player's team is.
static bool IsHeld(const GameInfo& info, int own, int rival)
{
	constexpr float kSteepness = 16; // a tenth more power holds four of five
	// Equal teams give odds of 1, which is an even chance. A rival without power counts as 1, to
	// avoid dividing by zero.
	const float odds = std::pow(static_cast<float>(own) / static_cast<float>(std::max(rival, 1)), kSteepness);
	// True in odds / (1 + odds) of the draws: with a tenth more power the odds are about 4.6, so
	// 4.6 / 5.6 or 82 percent.
	return info.Random.Float(0, 1 + odds) < odds;
}

// The rival's tier sets the prize, not the player's, and it does not matter who won. Without a
// tier the reward is an empty one.
RewardData GetDefencePrize(const GameInfo& info, const ArenaBattleLogInfoData& attack)
{
	const ArenaMatchUserInfoData& rival = attack.UserInfoData;
	const ArenaPvPRow* tier = GetArenaTierOrByScore(info, rival.UserArenaTierID, rival.UserArenaScore);
	return tier ? RewardData(eREWARDTYPE::GOODS, static_cast<int>(tier->FightMoneyType), tier->FightMoneyValue) : RewardData();
}

/// Shortens the log to the newest attacks.
static void MailOldPrizes(const GameInfo& info, std::vector<ArenaBattleLogInfoData>& log, Ledger& ledger)
{
	constexpr int kText = 7; // Mail_Reward_Msg_SN_7
	// A negative limit would turn into a huge one as size_t, and nothing would be mailed.
	const auto most = static_cast<size_t>(std::max(info.GameConfig.ArenaDefRecordMaxCnt, 0));
	std::vector<RewardData> prizes;
	while (log.size() > most)
	{
		// New attacks are appended, so the front is the oldest. With a limit of 10, a log of 12
		// gives up its first two.
		prizes.push_back(GetDefencePrize(info, log.front()));
		log.erase(log.begin());
	}
	// Merged first, so that there is one mail for each merged prize and not for each attack.
	for (const RewardData& prize : GetMergeRewardList(prizes))
		ledger.AddMailData(eMailType::StringNumber, kText, prize.Type, prize.Index, prize.Value);
}

void ReceiveRivals(GameInfo& info, Ledger& ledger)
{
	constexpr int kRivals = 2, kDraws = 5;
	ArenaInfoData& arena = *info.ArenaInfoData;
	const int power = GetDefencePower(info);
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	// Without any defence power, or without a tier, nobody attacks.
	if (power == 0 || !tier)
		return;
	std::vector<ArenaBattleLogInfoData>& log = arena.ArenaLogDataList;
	for (int i = 0; i < kRivals; i++)
	{
		ArenaBattleLogInfoData attack;
		// One above the last entry, so slots rise along the log and none occurs twice in it: after
		// 7 come 8 and 9.
		attack.SlotIdx = log.empty() ? 1 : log.back().SlotIdx + 1;
		ArenaMatchUserInfoData& rival = attack.UserInfoData;
		const auto isSameName = [&rival](const ArenaBattleLogInfoData& other) {
			return other.UserInfoData.UserNickName == rival.UserNickName;
		};
		// Draws at least once, and again while the name is already in the log. After five draws a
		// repeated name is accepted, so the loop ends even with few names.
		for (int draw = 0; draw == 0 || (draw < kDraws && std::ranges::any_of(log, isSameName)); draw++)
			rival = FindRival(info);
		// The flag is set from the player's side: true means that his defence held.
		rival.bWinFlag = IsHeld(info, power, rival.MatchTeamPow);
		if (rival.bWinFlag)
			attack.ScoreFlag = TruncateToInt(tier->DefScoreRate *
				static_cast<float>(GetArenaResultScore(info, true, static_cast<float>(rival.UserArenaScore))));
		else
		{
			// A lost attack earns no points, but can be answered until the time set here.
			attack.RevengeUUID = attack.SlotIdx;
			attack.RevengeTime = GetCurrentServerTime(info).AddHours(info.GameConfig.ArenaDefRevengeHour);
		}
		// Added within the loop, because the next rival is chosen by the new score.
		arena.Score += attack.ScoreFlag;
		log.push_back(std::move(attack));
	}
	// Follows the score once both attacks are counted. The tier read at the top serves for the
	// points of both.
	arena.Tier = GetCurrentArenaTierData(info, arena.Score)->TierID;
	MailOldPrizes(info, log, ledger);
}
