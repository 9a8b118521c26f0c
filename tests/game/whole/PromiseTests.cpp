// What screens promise, read from the screens, beside what the account then gets.
#include "game/requests/ArenaRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/Names.h"
#include "game/rules/StageDrops.h"
#include "game/rules/Store.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardListPopup.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/mission/UIMissionPopup.h"
#include "tests/support/game/TeamPlayer.h"

#include <cmath>

namespace
{
/// "1,200", "+16" and "x 9" are numbers for a player.
int64_t Number(std::string text)
{
	std::erase_if(text, [](char sign) { return sign < '0' || sign > '9'; });
	return text.empty() ? -1 : std::stoll(text);
}

class Witness : public TeamPlayer
{
public:
	using TeamPlayer::TeamPlayer;

	int64_t Goods(eGOODSTYPE kind) { return Info().UserData.Goods[static_cast<size_t>(kind)]; }
	int64_t Items(int id) { return GetHaveCount(Info(), eREWARDTYPE::ITEM, id); }
	void TakeRewards()
	{
		WaitFor<UIRewardGetPopup>();
		WaitUntil(
			[this] {
				if (Screen<UIRewardGetPopup>())
					TapAt({ 0.5f, 0.04f });
				return !Screen<UIRewardGetPopup>();
			},
			"the rewards to close");
		Settle();
	}
};

void SaleOfATopPupil(Witness& player)
{
	const int medal = player.Info().GameConfig.UnitSellGetItemID;
	UnitData& leaver = *player.Info().UnitList.Look(player.Unit(1)->UnitUID);
	leaver.Grade = player.Info().GameConfig.UnitMaxGrade;
	const int64_t gold = player.Goods(eGOODSTYPE::GOLD), medals = player.Items(medal);
	player.Open<UISellConfirmPopup>(
		[&](UISellConfirmPopup& popup) { popup.SetData_Unit({ player.Info().GetUnitData(leaver.UnitUID) }, {}); });
	const int64_t promisedGold = Number(player.Read("kGoldLabel")), promisedMedals = Number(player.Read("kHonorLabel"));
	EXPECT_TRUE(player.SeesText(GetRewardName(player.Info(), eREWARDTYPE::ITEM, medal)));
	player.Tap("ConfirmBtn");
	player.Tap("kLetGoBtn"); // she is the best of her kind
	player.TakeRewards();
	EXPECT_EQ(player.Goods(eGOODSTYPE::GOLD), gold + promisedGold);
	EXPECT_EQ(player.Items(medal), medals + promisedMedals);
}

void OddsOfALesson(Witness& player)
{
	constexpr int kLesson = 103001, kClears = 4000;
	GameInfo& info = player.Info();
	const StageRow& stage = *info.GameTable->FindStage(kLesson);
	const DeckData deck = player.Prepare(kLesson).deck;
	player.Open<UIRewardListPopup>([](UIRewardListPopup& popup) { popup.SetStageData(kLesson); });
	std::map<int, double> promised; // in percent
	int index = 0;
	for (const RewardInfoData& line : GetStageDropList(info, stage))
	{
		const std::vector<std::string> texts = player.ReadAll(player.Row("kItemFList", index++));
		const auto rate = std::ranges::find_if(texts, [](const std::string& text) { return text.ends_with('%'); });
		ASSERT_NE(rate, texts.end());
		promised[line.Index] = std::stod(*rate);
	}

	info.BattleOrder.SelectMultipleIndex = kClears;
	Send_ReqStageStart(kLesson, kClears, deck, false);
	Send_ReqStageEnd(kLesson, true, 30, 3);
	std::map<int, int> drawn;
	for (const RewardData& reward : std::exchange(info.RewardList, {}))
		if (reward.Type != eREWARDTYPE::GOODS)
			drawn[reward.Type == eREWARDTYPE::ARTIFACT ? 0 : reward.Index]++;
	for (const auto& [item, percent] : promised)
	{
		const double expected = percent / 100 * kClears;
		if (drawn.contains(item))
		{
			EXPECT_NEAR(drawn[item], expected, 4 * std::sqrt(expected) + 1) << item;
		}
	}
	EXPECT_GE(drawn.size(), promised.size() / 2);
}

void PointsAndPrizesOfABout(Witness& player)
{
	GameInfo& info = player.Info();
	for (const bool isWin : { true, false })
	{
		info.ArenaInfoData->Score = 500;
		info.ArenaInfoData->Tier = GetCurrentArenaTierData(info, 500)->TierID;
		Send_ReqArenaEnemySearch(nullptr, false);
		const BattlePlan& plan =
			player.Open<UIBattleDetailPopup>([](auto& screen) { screen.SetArenaData(eBattleSettingType::ARENA_ATTACK); }).Plan();
		const int64_t points = Number(player.Read(isWin ? "kArenaWinPointLabel" : "kArenaLosePointLabel"));
		const std::vector<RewardInfoData> prizes = GetPlanRewards(info, plan);
		Send_ReqArenaEnd(isWin, 30, {}, {});
		EXPECT_EQ(info.ArenaInfoData->Score, 500 + (isWin ? points : -points));
		ASSERT_EQ(info.RewardList.size(), isWin ? prizes.size() : 0u);
		for (size_t i = 0; i < info.RewardList.size(); i++)
		{
			EXPECT_EQ(info.RewardList[i].Index, prizes[i].Index);
			EXPECT_GE(info.RewardList[i].Value, prizes[i].MinValue);
			EXPECT_LE(info.RewardList[i].Value, prizes[i].MaxValue);
		}
		player.Screen<UIBattleDetailPopup>()->CloseUI();
		player.WaitUntilGone<UIBattleDetailPopup>();
	}
}

void EnergyOfADay(Witness& player)
{
	GameInfo& info = player.Info();
	const StoreRow& product = *info.GameTable->FindStore(204005);
	const int most = GetLimitedMaxCnt(info, product.ID);
	for (int bought = 0; bought < most; bought++)
	{
		player.Open<UIAPChargePopup>([](UIAPChargePopup& popup) { popup.SetData(eAPChargeMode::Buy); });
		player.Tap("kBuyYesBtn");
		player.TakeRewards();
	}
	player.Open<UIAPChargePopup>([](UIAPChargePopup& popup) { popup.SetData(eAPChargeMode::Buy); });
	EXPECT_FALSE(player.CanTap("kBuyYesBtn"));
	EXPECT_EQ(player.Read("APChargePopup/kDescLabel"), Text("UI_SoldOut"));
}

void SlipsForSelfStudy(Witness& player)
{
	const int64_t slips = player.Tickets(eTICKETTYPE::AUTO_BATTLE);
	player.Prepare(101001);
	player.Tap("kAutoSetBtn");
	player.Tap("kStageStartBtn");
	player.Decide(true);
	EXPECT_EQ(player.Tickets(eTICKETTYPE::AUTO_BATTLE), slips);
}

void EveryMissionByOneTick(Witness& player)
{
	GameInfo& info = player.Info();
	const auto missions =
		info.GameTable->FindAllAchieve([](const AchieveRow& row) { return row.MainType == eAchieveType::Mission; });
	info.UserData.Level = 1;
	for (const AchieveRow* mission : missions)
	{
		info.AddAchieveStepData(mission->GroupID) = AchieveStepData(info, mission->GroupID, mission->AchieveSlot);
		player.Open<UIMissionPopup>();
		if (player.CanTap("kMoveBtn")) // not done already
			player.Tap("kMoveBtn");
		player.Tap("kGetBtn");
		player.TakeRewards();
		player.Screen<UIMissionPopup>()->CloseUI();
		player.WaitUntilGone<UIMissionPopup>();
	}
}
} // namespace

TEST(Promises, AreKept)
{
	const struct
	{
		const char* promise;
		void (*isKept)(Witness& player);
	} promises[] = {
		{ "gold and medals for a pupil who leaves", SaleOfATopPupil },
		{ "a lesson's possible rewards", OddsOfALesson },
		{ "what a bout wins and costs", PointsAndPrizesOfABout },
		{ "so much energy a day", EnergyOfADay },
		{ "slips pay for self-study alone", SlipsForSelfStudy },
		{ "a mission that is ticked off is done", EveryMissionByOneTick },
	};
	for (const auto& [promise, isKept] : promises)
	{
		SCOPED_TRACE(promise);
		Witness player;
		isKept(player);
		player.Settle();
	}
}
