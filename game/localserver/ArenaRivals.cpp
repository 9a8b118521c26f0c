#include "game/localserver/ArenaRivals.h"

#include "game/base/FLocalizeString.h"
#include "game/localserver/Ledger.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/Decks.h"
#include "game/rules/DummyOpponent.h"
#include "game/rules/MadeUpTexts.h"
#include "game/rules/Names.h"
#include "game/rules/RandomPicks.h"
#include "game/rules/Rewards.h"
#include "game/state/GameInfo.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"

#include <climits>

ArenaMatchUserInfoData FindRival(const GameInfo& info)
{
	constexpr float kAtTheBottom = 0.65f, kPerStep = 0.02f;
	constexpr int kDraws = 3;
	const ArenaPvPRow* step = GetCurrentArenaTierData(info, info.ArenaInfoData->Score);
	ArenaMatchUserInfoData best = CreateDummyMatchUserData(info, step);
	if (!step)
		return best;
	int strongest = 0;
	for (const DeckRef& deck : info.DeckDataList)
		strongest = std::max(strongest, GetDeckPower(info, deck.get()));
	const float wanted = (kAtTheBottom + kPerStep * static_cast<float>(step->TierID)) * static_cast<float>(strongest);
	const auto distance = [wanted](const ArenaMatchUserInfoData& rival) {
		return std::abs(static_cast<float>(rival.MatchTeamPow) - wanted);
	};
	const bool isAtTop = step->TierID >= info.GameConfig.ArenaMaxTier; // where a fixed score would be worth less and less
	const int score = isAtTop ? info.ArenaInfoData->Score : best.UserArenaScore;
	const int tierId = isAtTop ? step->TierID : best.UserArenaTierID;
	for (const ArenaPvPRow& tier : info.GameTable->ArenaPvPs)
		for (int draw = 0; tier.TierID >= step->TierID && draw < kDraws; draw++)
			if (ArenaMatchUserInfoData other = CreateDummyMatchUserData(info, &tier); distance(other) < distance(best))
				best = std::move(other);
	best.UserArenaScore = score;
	best.UserArenaTierID = tierId;
	return best;
}

static void AddPlayer(const GameInfo& info, std::vector<ArenaMatchUserInfoData>& ranking)
{
	const UserData& user = info.UserData;
	ArenaMatchUserInfoData& player = ranking.emplace_back();
	player.UserUID = user.UUID;
	player.UserNickName = user.NickName;
	player.UserLevel = user.Level;
	player.UserMarkFrm = user.UserMarkID;
	player.UserMainUnitIcon = user.UserMainCharID;
	player.UserArenaTierID = info.ArenaInfoData->Tier;
	player.UserArenaScore = info.ArenaInfoData->Score;
	if (user.IsJoin())
	{
		player.UserSchoolName = info.SchoolData->SchoolName;
		player.UserSchoolTag = info.SchoolData->SchoolTag;
	}
}

std::vector<ArenaMatchUserInfoData> GetLocalArenaRanking(const GameInfo& info)
{
	constexpr size_t kCoaches = 30;
	constexpr int kLeastLevel = 30, kMostLevel = 60;
	constexpr float kLeast = 20, kMost = 560; // points that they win in a season
	constexpr double kDays = 7;
	const ArenaPvPRow* top = GetCurrentArenaTierData(info, INT_MAX);
	const auto pupils = info.GameTable->FindAllUnit([](const UnitRow& row) { return row.BookIdx > 0; });
	if (!top || pupils.empty())
		return {};
	const DateTime end = info.ServerData.ArenaSeasonEndTime;
	const double daysLeft = (end - GetCurrentServerTime(info)).TotalDays();
	const auto progress = static_cast<float>(std::clamp(1 - daysLeft / kDays, 0.0, 1.0));

	Random random(static_cast<uint64_t>(end.Ticks()));
	std::vector<int> people = ShuffleTexts(info, random, "Club_Member");
	people.resize(std::min(people.size(), kCoaches));
	std::vector<ArenaMatchUserInfoData> ranking;
	for (const int person : people)
	{
		ArenaMatchUserInfoData& coach = ranking.emplace_back();
		coach.UserUID = person;
		coach.UserNickName = info.Texts.GetText(NumberedKey("Club_Member", person));
		coach.UserLevel = random.Range(kLeastLevel, kMostLevel);
		coach.UserMarkFrm = GetUserMarkID(info, eREWARDTYPE::USERMARK, 0);
		coach.UserMainUnitIcon = GetFaceOf(info, PickOne(random, pupils)->ID);
		coach.UserArenaTierID = top->TierID;
		coach.UserArenaScore = top->ReqScore + TruncateToInt(random.Float(kLeast, kMost) * progress);
	}
	if (info.ArenaInfoData->Tier == top->TierID)
		AddPlayer(info, ranking);
	std::ranges::stable_sort(ranking, std::greater(), &ArenaMatchUserInfoData::UserArenaScore);
	return ranking;
}

/// By chance, and the better the stronger the player's team is.
static bool IsHeld(const GameInfo& info, int own, int rival)
{
	constexpr float kSteepness = 16; // a tenth more power holds four of five
	const float odds = std::pow(static_cast<float>(own) / static_cast<float>(std::max(rival, 1)), kSteepness);
	return info.Random.Float(0, 1 + odds) < odds;
}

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
	const auto most = static_cast<size_t>(std::max(info.GameConfig.ArenaDefRecordMaxCnt, 0));
	std::vector<RewardData> prizes;
	while (log.size() > most)
	{
		prizes.push_back(GetDefencePrize(info, log.front()));
		log.erase(log.begin());
	}
	for (const RewardData& prize : GetMergeRewardList(prizes))
		ledger.AddMailData(eMailType::StringNumber, kText, prize.Type, prize.Index, prize.Value);
}

void ReceiveRivals(GameInfo& info, Ledger& ledger)
{
	constexpr int kRivals = 2;
	ArenaInfoData& arena = *info.ArenaInfoData;
	const DeckData defence = GetDeckListByMaxCnt(info, info.GameConfig.ArenaDefDeckID, info.GameConfig.ArenaPvPUnitCnt);
	const int power = GetDeckPower(info, &defence);
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	if (power == 0 || !tier)
		return;
	std::vector<ArenaBattleLogInfoData>& log = arena.ArenaLogDataList;
	for (int i = 0; i < kRivals; i++)
	{
		ArenaBattleLogInfoData attack;
		attack.SlotIdx = log.empty() ? 1 : log.back().SlotIdx + 1;
		attack.UserInfoData = FindRival(info);
		ArenaMatchUserInfoData& rival = attack.UserInfoData;
		rival.bWinFlag = IsHeld(info, power, rival.MatchTeamPow);
		if (rival.bWinFlag)
			attack.ScoreFlag = TruncateToInt(tier->DefScoreRate *
				static_cast<float>(GetArenaResultScore(info, true, static_cast<float>(rival.UserArenaScore))));
		else
		{
			attack.RevengeUUID = attack.SlotIdx;
			attack.RevengeTime = GetCurrentServerTime(info).AddHours(info.GameConfig.ArenaDefRevengeHour);
		}
		arena.Score += attack.ScoreFlag;
		log.push_back(std::move(attack));
	}
	arena.Tier = GetCurrentArenaTierData(info, arena.Score)->TierID;
	MailOldPrizes(info, log, ledger);
}
