// What screens promise, read from the screens, beside what the account then gets.
#include "engine/core/Text.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/MailRequests.h"
#include "game/requests/ProgressRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/Names.h"
#include "game/rules/StageDrops.h"
#include "game/rules/Store.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"
#include "game/ui/arena/UIArenaPopup.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardListPopup.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/lobby/mail/UIMailPopup.h"
#include "game/ui/mission/UIQuestPopup.h"
#include "game/ui/shop/BuyPopups.h"
#include "game/ui/shop/Products.h"
#include "game/ui/shop/Shopping.h"
#include "game/ui/shop/UIPassPopup.h"
#include "game/ui/stages/UITacticsAnalysisPopup.h"
#include "tests/support/game/TeamPlayer.h"

#include <cmath>

namespace
{
constexpr int kEnergy = 204005; // Store row

/// "1,200", "+16" and "x 9" are numbers for a player.
int64_t Number(std::string text)
{
	// Everything but digits is dropped, signs and separators alike, so "-8" reads as 8 and the
	// caller must know whether it is a gain or a loss. A text without a digit gives -1, which no
	// real amount can be.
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
		// The popup must first be seen to open; without this wait the next one would be over at
		// once, before any rewards were shown.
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

// Both amounts are read while the popup still stands, and the balances before it opens. The sale
// must then change the account by exactly these differences.
void SaleOfATopPupil(Witness& player)
{
	const int medal = player.Info().GameConfig.UnitSellGetItemID;
	UnitData& leaver = *player.Info().UnitList.Look(player.Unit(1)->UnitUID);
	// The unit is changed in place in the account, so this has to happen before the popup is given
	// its data.
	leaver.Grade = player.Info().GameConfig.UnitMaxGrade;
	const int64_t gold = player.Goods(eGOODSTYPE::GOLD), medals = player.Items(medal);
	player.Open<UISellConfirmPopup>(
		[&](UISellConfirmPopup& popup) { popup.SetData_Unit({ player.Info().GetUnitData(leaver.UnitUID) }, {}); });
	const int64_t promisedGold = Number(player.Read("kGoldLabel")), promisedMedals = Number(player.Read("kHonorLabel"));
	EXPECT_TRUE(player.SeesText(GetRewardName(player.Info(), eREWARDTYPE::ITEM, medal)));
	player.Tap("ConfirmBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Goods(eGOODSTYPE::GOLD), gold + promisedGold);
	EXPECT_EQ(player.Items(medal), medals + promisedMedals);
}

/// In a weekday class the same thing may come from two draws.
void OddsOfALesson(Witness& player, int lesson)
{
	// So many clears in one request make the expected counts large enough to compare with the
	// promised percentages.
	constexpr int kClears = 4000;
	GameInfo& info = player.Info();
	const StageRow& stage = *info.GameTable->FindStage(lesson);
	const BattlePlan& plan = player.Prepare(lesson);
	player.Tap("kAutoSetBtn");
	// Copied once the auto button has filled the plan, so the requests below have the team without
	// going back to the screen.
	const DeckData deck = plan.deck;
	player.Open<UIRewardListPopup>([lesson](UIRewardListPopup& popup) { popup.SetStageData(lesson); });
	std::map<int, double> promised; // in percent
	int index = 0;
	for (const RewardInfoData& line : GetStageDropList(info, stage))
	{
		// The rows are read in the order of the drop list, so one running index pairs each row
		// with its line.
		const std::vector<std::string> texts = player.ReadAll(player.Row("kItemFList", index++));
		const auto rate = std::ranges::find_if(texts, [](const std::string& text) { return text.ends_with('%'); });
		ASSERT_NE(rate, texts.end());
		// The conversion stops at the percent sign: "12.5%" gives 12.5.
		promised[line.Index] = std::stod(*rate);
	}

	// The number of clears goes into the battle order as well as the start request and must be the
	// same in both, for the end request carries none.
	info.BattleOrder.SelectMultipleIndex = kClears;
	Send_ReqStageStart(lesson, kClears, deck, false);
	Send_ReqStageEnd(lesson, true, 30, 3);
	std::map<int, int> drawn;
	// Taking the list out of the account leaves it empty and lets the loop own what it walks
	// through.
	for (const RewardData& reward : std::exchange(info.RewardList, {}))
		if (reward.Type != eREWARDTYPE::GOODS)
			drawn[reward.Type == eREWARDTYPE::ARTIFACT ? 0 : reward.Index]++;
	for (const auto& [item, percent] : promised)
	{
		const double expected = percent / 100 * kClears;
		// Asking first matters: drawn[item] would insert an entry for a thing that was not drawn
		// and so raise the size tested after the loop.
		if (drawn.contains(item))
		{
			// The leeway is four times the root of the expected count, plus one. At 5 percent, 200
			// are expected and 143 to 257 pass; at 0.01 percent, 0.4 are expected and up to 3
			// pass.
			EXPECT_NEAR(drawn[item], expected, 4 * std::sqrt(expected) + 1) << item;
		}
	}
	// Things that never came are not compared above, so at least half as many kinds as promised
	// must have been drawn.
	EXPECT_GE(drawn.size(), promised.size() / 2);
}

void PointsAndPrizesOfABout(Witness& player)
{
	GameInfo& info = player.Info();
	for (const bool isWin : { true, false })
	{
		// Score and tier are set anew for each bout, so that the loss does not start from what the
		// win left, and the tier belongs to the score.
		info.ArenaInfoData->Score = 500;
		info.ArenaInfoData->Tier = GetCurrentArenaTierData(info, 500)->TierID;
		Send_ReqArenaEnemySearch(nullptr, false);
		const BattlePlan& plan =
			player.Open<UIBattleDetailPopup>([](auto& screen) { screen.SetArenaData(eBattleSettingType::ARENA_ATTACK); }).Plan();
		const int64_t points = Number(player.Read(isWin ? "kArenaWinPointLabel" : "kArenaLosePointLabel"));
		// Fetched before the bout ends, as the promise to hold the rewards against.
		const std::vector<RewardInfoData> prizes = GetPlanRewards(info, plan);
		Send_ReqArenaEnd(isWin, 30, {}, {});
		// The label's sign was lost in reading, so the direction comes from the outcome.
		EXPECT_EQ(info.ArenaInfoData->Score, 500 + (isWin ? points : -points));
		// A win must give as many rewards as there are prizes, and a loss exactly one, which is
		// compared with the first prize but may be as small as 1. Stopping here on a mismatch
		// keeps the loop within the prizes.
		ASSERT_EQ(info.RewardList.size(), isWin ? prizes.size() : 1u);
		for (size_t i = 0; i < info.RewardList.size(); i++)
		{
			EXPECT_EQ(info.RewardList[i].Index, prizes[i].Index);
			EXPECT_GE(info.RewardList[i].Value, isWin ? prizes[i].MinValue : 1);
			EXPECT_LE(info.RewardList[i].Value, prizes[i].MaxValue);
		}
		// The popup has to be gone before the next round, which must read the labels of its own.
		player.Screen<UIBattleDetailPopup>()->CloseUI();
		player.WaitUntilGone<UIBattleDetailPopup>();
	}
}

/// What products give and cost.
struct Stock : std::map<std::pair<eREWARDTYPE, int>, int64_t>
{
	// Takes a snapshot of what the account owns. Two snapshots are compared as maps, so everything
	// must be counted under the same keys as the contents of products.
	explicit Stock(const GameInfo& info)
	{
		for (int kind = 0; kind < UserData::kTickets; kind++)
			for (const eREWARDTYPE type : { eREWARDTYPE::GOODS, eREWARDTYPE::TICKET })
				Add(type, kind, GetHaveCount(info, type, kind));
		for (const auto& item : info.ItemList)
			Add(eREWARDTYPE::ITEM, item->TableID, item->Count);
		for (const auto& unit : info.UnitList)
			Add(eREWARDTYPE::UNIT, unit->TableID, 1);
		// An artifact counts under the kind by which products promise one, not under its own table
		// ID.
		for (size_t i = 0; i < info.ArtifactList.size(); i++)
			Add(eREWARDTYPE::ARTIFACTCREATE, 0, 1);
	}
	void Add(eREWARDTYPE type, int index, int64_t amount)
	{
		const std::pair key(type, type == eREWARDTYPE::ARTIFACTCREATE ? 0 : index);
		// Nothing may stay in the map with a count of zero. If 500 of an item are spent from 500,
		// the promise has no entry for it, just like an account where the item is gone.
		if (((*this)[key] += amount) == 0)
			erase(key);
	}
};

// Chooses the rows whose purchase can be checked in full: they have one of the two popups, a price
// and a place on a shelf, and can be bought now.
bool IsSoldFromAPopup(const GameInfo& info, const StoreRow& row)
{
	const bool hasPopup = row.UiType == eStoreUIType::ItemBuyPopup || row.UiType == eStoreUIType::PackageBuyPopup;
	const bool isOnAShelf = row.StoreMainType == eStoreMainType::Shop || row.StoreMainType == eStoreMainType::Market;
	const auto isCounted = [](const RewardData& reward) {
		using enum eREWARDTYPE;
		// These are the kinds that Stock counts. A product with any other kind would change the
		// account unnoticed, so it is left out.
		return std::ranges::count(std::array{ GOODS, TICKET, ITEM, UNIT, ARTIFACTCREATE }, reward.Type) > 0;
	};
	return hasPopup && !IsFree(row) && isOnAShelf && !IsOnlineOnly(info, row) && row.PurchaseType != eREWARDTYPE::NONE &&
		IsEnableStoreTableData(info, &row, false) && std::ranges::all_of(GetContents(info, row), isCounted);
}

void PriceAndContentsOfEveryProduct(Witness& player)
{
	GameInfo& info = player.Info();
	Ledger& stock = NetLocalSvr::Instance().GetLedger();
	// All products are bought by one account, so the units among them pile up and need room.
	info.UserData.MaxUnitSlot = 300;
	int sold = 0;
	for (const StoreRow& row : info.GameTable->Stores)
	{
		if (!IsSoldFromAPopup(info, row))
			continue;
		SCOPED_TRACE(row.ID);
		// Balances are set again before each purchase, so that what earlier products cost or gave
		// does not decide whether this one can be bought.
		for (const eGOODSTYPE kind :
			{ eGOODSTYPE::GOLD, eGOODSTYPE::CASH, eGOODSTYPE::SCHOOL, eGOODSTYPE::MILEAGE, eGOODSTYPE::TCOIN })
			stock.SetGoods(kind, 50'000);
		for (const eTICKETTYPE kind : { eTICKETTYPE::AP, eTICKETTYPE::DISPOSITION, eTICKETTYPE::ARENA_BATTLE })
			stock.SetTicket(kind, 0);
		if (row.PurchaseType == eREWARDTYPE::ITEM)
			stock.AddItem(row.PurchaseIndex, 500);

		player.Await(ShowShopBuyPopup(row, ShowPurchase));
		player.Settle();
		const bool isPackage = player.Screen<UIPackageInfoPopup>() != nullptr;
		const std::string popup = isPackage ? "PackageInfoPopup/" : "ItemBuyPopup/";
		// The package popup lists all its contents, the item popup a single offer; the same list
		// serves for the labels and for the account.
		const std::vector<RewardData> contents = isPackage ? GetContents(info, row) : std::vector{ GetOffer(info, row).reward };
		for (size_t i = 0; i < contents.size(); i++)
		{
			Object& slot =
				isPackage ? player.Row("kPackageInfoFList", static_cast<int>(i)) : *player.Find(popup + "kItemListSlot");
			const std::vector<std::string> texts = player.ReadAll(slot);
			// An amount of 1 need not be written. Any other must be the number in at least one
			// text of the slot, so "x 9" fits 9.
			EXPECT_TRUE(contents[i].Value == 1 || std::ranges::count(texts, contents[i].Value, Number) > 0) << "amount " << i;
		}
		// Taken after the refill and before the tap, so that the purchase alone lies between this
		// and the next snapshot.
		Stock promised(info);
		// A price label without digits reads as -1 and counts as nothing to pay.
		promised.Add(row.PurchaseType, row.PurchaseIndex, -std::max<int64_t>(Number(player.Read(popup + "kPriceUnit")), 0));
		player.Tap(popup + "kYesBtn");
		player.TakeRewards();
		sold++;
		// A random package gives just one of its contents. For three contents, three expected
		// stocks are built, each with one of them, and one match is enough; any other product has
		// a single expected stock with everything in it.
		const bool isOneOfThem = row.ProductType == eREWARDTYPE::RANDOM && isPackage;
		const Stock owned(info);
		bool isKept = false;
		for (size_t i = 0; i < (isOneOfThem ? contents.size() : 1); i++)
		{
			Stock expected = promised;
			for (size_t k = 0; k < contents.size(); k++)
				if (!isOneOfThem || k == i)
					expected.Add(contents[k].Type, contents[k].Index, contents[k].Value);
			isKept |= owned == expected;
		}
		EXPECT_TRUE(isKept) << testing::PrintToString(owned) << "\nfrom " << testing::PrintToString(promised);
	}
	// Without this, a filter that let no row through would pass the test with nothing bought.
	EXPECT_GE(sold, 25);
}

void EnergyOfADay(Witness& player)
{
	GameInfo& info = player.Info();
	const StoreRow& product = *info.GameTable->FindStore(kEnergy);
	// The limit comes from the rules, so the loop uses up exactly the day's purchases, and the
	// popup opened after it must refuse another.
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
	// Counted before the stage is prepared, so that a slip spent anywhere between there and the
	// outcome would show.
	const int64_t slips = player.Tickets(eTICKETTYPE::AUTO_BATTLE);
	player.Prepare(101001);
	player.Tap("kAutoSetBtn");
	player.Tap("kStageStartBtn");
	player.Decide(true);
	EXPECT_EQ(player.Tickets(eTICKETTYPE::AUTO_BATTLE), slips);
}
} // namespace

// Countdowns ----------------------------------------------------------------------------------------------------------

namespace
{
/// The seconds of "2d 3h left", "3h 5m" or "05:12:40", and how many more it may be.
std::pair<double, double> TimeLeft(const std::string& text)
{
	static constexpr std::pair<char, double> kUnits[] = { { 'd', 86400 }, { 'h', 3600 }, { 'm', 60 } };
	// "2d 3h left" gives 2 * 86400 + 3 * 3600 = 183600 and a leeway of 3600, the last unit named,
	// since smaller parts are not shown. "05:12:40" goes from 300 to (300 + 12) * 60 = 18720, and
	// the 40 left over makes 18760, with a leeway of one second.
	double seconds = 0, least = 0, number = 0, byColon = 0;
	for (const char sign : text)
		if (sign >= '0' && sign <= '9')
			number = number * 10 + (sign - '0');
		else if (sign == ':')
			byColon = (byColon + std::exchange(number, 0)) * 60;
		else
		{
			for (const auto& [name, length] : kUnits)
				if (name == sign && number >= 0)
					seconds += number * length, least = length;
			number = 0;
		}
	return byColon > 0 ? std::pair(byColon + number, 1.0) : std::pair(seconds, least);
}

struct Countdown
{
	const char* name;
	/// Leaves something that the end takes away, and gives the text on the screen.
	std::string (*show)(Witness& player);
	// Asked twice, shortly before the end and shortly after it; it looks for the mark that show
	// has left.
	bool (*isOver)(const GameInfo& info);
};

const Countdown kCountdowns[] = {
	{ "homework",
		[](Witness& player) {
			player.Info().AchieveGroupInfoList.Look(10)->AchieveGroupList[0].CurrentValue = 1;
			player.Open<UIQuestPopup>();
			return player.Read("QuestPopup/kRemainTimeLabel");
		},
		[](const GameInfo& info) { return info.GetAchieveGroupInfo(10)->AchieveGroupList[0].CurrentValue != 1; } },
	{ "tactics",
		[](Witness& player) {
			player.Info().TacticsAnalysisData->RwdCnt = 1;
			player.Open<UITacticsAnalysisPopup>();
			return player.Read("TacticsAnalysisPopup/kRemainTimeLabel");
		},
		[](const GameInfo& info) { return info.TacticsAnalysisData->RwdCnt == 0; } },
	{ "arena season",
		[](Witness& player) {
			player.Open<UIArenaPopup>();
			return player.Read("ArenaPopup/kSeasonEndLabel");
		},
		[](const GameInfo& info) { return info.ArenaInfoData->GetArenaState(info) != eArenaState::NOW; } },
	{ "pass",
		[](Witness& player) {
			Send_ReqPassReset({ 1 });
			player.Info().PassList.Look(1)->Exp = 100;
			player.Open<UIPassPopup>();
			return player.Read("PassPopup/kRemainTimeLabel");
		},
		[](const GameInfo& info) { return info.PassList.Look(1)->Exp == 0; } },
	{ "daily offer",
		[](Witness& player) {
			// One purchase is entered as lasting until tomorrow; the end has come when the full
			// number can be bought again.
			player.Info().StoreList.FindOrAdd(kEnergy) = StoreData(kEnergy, 1, GetTomorrowTime(player.Info()));
			player.Open<UIItemBuyPopup>(
				[](auto& popup) { popup.SetData(*GameInfo::Instance().GameTable->FindStore(kEnergy), {}); });
			return player.Read("ItemBuyPopup/kResetTimeLabel");
		},
		[](const GameInfo& info) { return GetLimitedCnt(info, kEnergy) == GetLimitedMaxCnt(info, kEnergy); } },
	{ "mail",
		[](Witness& player) {
			// The amount 77 is the mark by which this mail is found again below.
			NetLocalSvr::Instance().GetLedger().AddMailData(eMailType::Login, 1, eREWARDTYPE::GOODS, 0, 77);
			player.Open<UIMailPopup>();
			const int last = static_cast<int>(player.Info().MailList.size()) - 1; // the first hold pupils, who wait for ever
			return Join(player.ReadAll(player.Row("kMailListInstance", last)), " ");
		},
		[](const GameInfo& info) {
			// The list is requested anew, so that the answer does not rest on mails fetched before
			// the time passed.
			Send_ReqGetMailList(0, true);
			return std::ranges::none_of(info.MailList, [](const auto& mail) { return mail->ProductValue == 77; });
		} },
};
} // namespace

TEST(Promises, NothingEndsBeforeItsCountdownOrAfterIt)
{
	constexpr double kMinute = 60;
	for (const Countdown& countdown : kCountdowns)
	{
		SCOPED_TRACE(countdown.name);
		// Each countdown has a player of its own, so the time slept for one does not use up the
		// next.
		Witness player;
		const std::string text = countdown.show(player);
		const auto [seconds, unit] = TimeLeft(text);
		// The first sleep is a minute shorter than the countdown, so a shorter text would leave
		// too little to sleep.
		ASSERT_GT(seconds, 2 * kMinute) << text;
		const auto pass = [&player](double time) {
			player.Sleep(TimeSpan::FromSeconds(time));
			player.Wait(2);
		};
		pass(seconds - kMinute);
		EXPECT_FALSE(countdown.isOver(player.Info())) << text;
		// Together the sleeps reach a minute beyond the latest end the text allows. For 183600
		// seconds with a leeway of 3600, the looks come after 183540 and 187260 seconds, apart
		// from the short waits.
		pass(unit + 2 * kMinute);
		EXPECT_TRUE(countdown.isOver(player.Info())) << text;
		player.Settle();
	}
}

TEST(Promises, AreKept)
{
	const struct
	{
		const char* promise;
		void (*isKept)(Witness& player);
	} promises[] = {
		{ "gold and medals for a pupil who leaves", SaleOfATopPupil },
		{ "a lesson's possible rewards", [](Witness& player) { OddsOfALesson(player, 103001); } },
		{ "a weekday class's possible rewards", [](Witness& player) { OddsOfALesson(player, 301003); } },
		{ "what a bout wins and costs", PointsAndPrizesOfABout },
		{ "price and contents of every product", PriceAndContentsOfEveryProduct },
		{ "so much energy a day", EnergyOfADay },
		{ "slips pay for self-study alone", SlipsForSelfStudy },
	};
	for (const auto& [promise, isKept] : promises)
	{
		SCOPED_TRACE(promise);
		// A new player for each promise keeps what one case spends or sets out of the next.
		Witness player;
		isKept(player);
		player.Settle();
	}
}
