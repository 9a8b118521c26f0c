// A fresh offline account plays a week through the senders, as the screens would. It is never given anything from outside.
#include "OfflineTasks.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/ArtifactRequests.h"
#include "game/requests/ItemRequests.h"
#include "game/requests/LobbyChecks.h"
#include "game/requests/MailRequests.h"
#include "game/requests/PortalRequests.h"
#include "game/requests/ProgressRequests.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/StageRequests.h"
#include "game/requests/StoreRequests.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/Achievements.h"
#include "game/rules/Arena.h"
#include "game/rules/Artifacts.h"
#include "game/rules/BattleStart.h"
#include "game/rules/Levels.h"
#include "game/rules/Portal.h"
#include "game/rules/RankUp.h"
#include "game/rules/StageProgress.h"
#include "game/rules/Stages.h"
#include "game/rules/Store.h"
#include "game/rules/UnitValues.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/PortalData.h"

namespace
{

using enum eREWARDTYPE;
using Amounts = std::vector<RewardData>;

RewardData Gold(int amount) { return { GOODS, static_cast<int>(eGOODSTYPE::GOLD), amount }; }
RewardData Gems(int amount) { return { GOODS, static_cast<int>(eGOODSTYPE::CASH), amount }; }
RewardData Ticket(eTICKETTYPE kind, int64_t amount) { return { TICKET, static_cast<int>(kind), static_cast<int>(amount) }; }

/// Amounts by kind and row.
struct Holdings : std::map<std::pair<eREWARDTYPE, int>, int64_t>
{
	Holdings() = default;
	// Flattens the account into one map. Units and artifacts have no count of their own, so each
	// adds 1 under its table row, and two copies of a row come out as 2.
	explicit Holdings(const GameInfo& info)
	{
		for (int kind = 0; kind < UserData::kTickets; kind++)
			for (const eREWARDTYPE type : { GOODS, TICKET })
				Add(type, kind, GetHaveCount(info, type, kind));
		for (const auto& item : info.ItemList)
			Add(ITEM, item->TableID, item->Count);
		for (const auto& pieces : info.UnitPieceList)
			Add(UNITFRAGMENT, static_cast<int>(pieces->PieceID), pieces->Count);
		for (const auto& unit : info.UnitList)
			Add(UNIT, unit->TableID, 1);
		for (const auto& core : info.ArtifactList)
			Add(ARTIFACT, core->TableID, 1);
	}

	void Add(eREWARDTYPE type, int index, int64_t amount)
	{
		// Zero sums are erased because map equality compares keys too: a kind spent to nothing
		// must look the same as one never held. With 500 in and 500 out the entry disappears. It
		// also lets callers pass zero amounts, which leave no trace.
		if (((*this)[{ type, index }] += amount) == 0)
			erase({ type, index });
	}
};

// Keeps a ledger beside the account. Each step sends a request and hands Book what it should have
// cost and given; Book then compares the ledger with the real holdings. A change that nobody
// booked therefore fails at the next Book, whichever step caused it.
struct Week : OfflineTasks
{
	Holdings books{ Info() };
	std::map<std::string, int> done;

	/// Enters what the player was shown and what it should have cost, and audits the account.
	void Book(const std::string& what, bool isServed, const Amounts& paid = {}, Amounts given = {})
	{
		// Expected rather than asserted, so a refused request still gets its audit: it must not
		// have charged or given anything unbooked.
		EXPECT_TRUE(isServed) << what;
		done[what]++;
		// Rewards listed in the account are added to those the caller named. The exchange empties
		// the list, otherwise the next Book would count the same rewards again.
		std::ranges::copy(std::exchange(Info().RewardList, {}), std::back_inserter(given));
		for (const RewardData& gift : given)
			books.Add(gift.Type, gift.Index, gift.Value);
		for (const RewardData& price : paid)
			books.Add(price.Type, price.Index, -price.Value);
		const Holdings owned(Info());
		EXPECT_EQ(owned, books) << what;
		// Restarts the ledger from the real holdings, so one discrepancy is reported once and does
		// not show up again in later steps.
		books = owned;

		// A second game is opened on the same folder and clock, with its own random source. After
		// login its account must read like the running one, which holds only if the request's
		// effects were already stored.
		Random unrelated(1);
		OfflineGame afterCrash(folder.Path(), clock, unrelated);
		afterCrash.server.Proc_Login();
		EXPECT_EQ(DescribeAccount(afterCrash.info), DescribeAccount(game->info)) << what;
	}
	void Book(const std::string& what, const Request& request, const Amounts& paid = {}, const Amounts& given = {})
	{
		// A request without an outcome counts as not served, just like a refused one.
		Book(what, request.Outcome() && *request.Outcome(), paid, given);
	}
	bool CanPay(const Amounts& prices)
	{
		// Tests each price by itself against the present holdings; nothing is set aside between
		// entries.
		return std::ranges::all_of(prices, [this](const RewardData& price) { return IsCheckCost(Info(), price, false); });
	}
	bool Buy(const StoreRow& row)
	{
		// Offer and payment are checked first, and a purchase that fails either check is never
		// sent.
		if (!IsCheckStoreOffer(Info(), row, 1) || !IsCheckStorePayment(Info(), row, 1))
			return false;
		const Request purchase = Send_ReqStorePurchase(row, 1, {});
		return purchase.Outcome() && *purchase.Outcome();
	}
	static Amounts PricesOf(const ItemReqListRow& recipe)
	{
		// Returns five entries whatever the recipe: the currency first, then four item slots. A
		// slot with count 0 does no harm in the ledger, but must be filtered out before it is sent
		// as material.
		return { { GOODS, static_cast<int>(recipe.CostType), recipe.CostValue }, { ITEM, recipe.ItemID1, recipe.Count1 },
			{ ITEM, recipe.ItemID2, recipe.Count2 }, { ITEM, recipe.ItemID3, recipe.Count3 },
			{ ITEM, recipe.ItemID4, recipe.Count4 } };
	}

	void SleepUntilTomorrow()
	{
		using enum eTICKETTYPE;
		// Books the overnight refill while the tickets still show the evening's amounts, so this
		// has to come before the clock moves. With a maximum of 100, holding 40 books 60, while
		// holding 130 books 0, since a surplus is expected to stay.
		for (const eTICKETTYPE kind : { AP, DISPOSITION, ARENA_BATTLE, SCHOOL_HEART, SCHOOL_RAID, AUTO_BATTLE })
			books.Add(TICKET, static_cast<int>(kind), std::max<int64_t>(GetMaxTicket(Info(), kind) - Tickets(kind), 0));
		clock.Advance(kDay);
		Restart();
	}

	void EnterLobby()
	{
		// The pass is checked only if the login bonus succeeded. No gifts are named, so whatever
		// arrives has to be in the account's reward list.
		Book("login bonus", Finish(LoginBonusCheck()) && Finish(PassCheck()));
		std::vector<uint64_t> mails;
		for (const auto& mail : Info().MailList)
			mails.push_back(mail->MailUID);
		Book("mail", Send_ReqMailTakeProductList(mails));
	}

	void Shop(int day)
	{
		// Comes before the purchases because the market slots read below supply their prices.
		Book("market list", Send_ReqGetStoreList({}));
		for (const int id : { 100001, day == 0 ? 100002 : 204005, 200001, 400001, 203004 })
		{
			const StoreRow& row = Product(id);
			const MarketSlotData* slot = Info().ServerData.RandomMarketList.Look(id);
			// A slot's price takes precedence; the table value applies to products that have no
			// slot.
			const RewardData price(row.PurchaseType, row.PurchaseIndex, slot ? slot->Price : row.PurchaseValue);
			// An unaffordable product is skipped without failing, as is a school product without
			// membership. Once past this test, the purchase has to succeed.
			if (CanPay({ price }) && (row.ProductType != SCHOOL || Info().UserData.IsJoin()))
				Book("purchase", Buy(row), { price });
		}
		constexpr int kFood = 120001;
		// Food is expected to add a whole maximum instead of filling up to it: with a maximum of
		// 100, 30 becomes 130.
		const RewardData energy = Ticket(eTICKETTYPE::AP, GetMaxTicket(Info(), eTICKETTYPE::AP));
		Book("food", Send_ReqItemUse(kFood, 1), { { ITEM, kFood, 1 } }, { energy });
	}

	void Summon()
	{
		const PortalSummonRow& row = *Tables().FindPortalSummon(2);
		int way = 0;
		const RewardData price = GetHaveSelectCostData(Info(), *Tables().FindSelectCost([&](const SelectCostRow& cost) {
			return cost.Group == row.SelectCostID && cost.Index == row.ID;
		}),
			way, 1);
		if (!CanPay({ price }))
			return;
		// The result data is prepared before the request, since the drawn rewards are read from it
		// afterwards.
		Info().PortalResultData.Init(std::make_shared<PortalData>(Info(), row), 1);
		const Request drawn = Send_ReqPortalSummon(row.ID, 1, way);
		Amounts given = Info().PortalResultData.RewardList;
		// The pity item and the fixed reward come on top of the draw, so they are booked
		// separately.
		given.insert(given.end(), { { ITEM, row.PityItemID, 1 }, { GOODS, row.FixRewardIndex, row.FixRewardValue } });
		Book("summon", drawn, { price }, given);
	}

	void PlayStages()
	{
		for (int battle = 0; battle < 6; battle++)
		{
			// Follows the campaign's progress and falls back to stage 101001 when no stage is
			// returned.
			const StageRow* next = GetLastClearFocusStageTable(Info(), eBattleType::QUEST_CAMPAIGN, -1);
			const StageRow& stage = next ? *next : *Tables().FindStage(101001);
			const DeckData deck = Deck(stage.DeckID);
			// Ends the day's battles at the first refused start, for instance when tickets run
			// out, so six is only an upper limit.
			if (CheckBattleStart(Info(), deck, StageInfoData(Info(), stage.ID), 1) != eBattleStartCheckType::Success_Stage)
				return;
			// Booked without a price: the ticket may not be taken until the battle ends.
			Book("stage start", Send_ReqStageStart(stage.ID, 1, deck, false));
			// Level and price are both noted before the end is sent, because the result may raise
			// the level, and the rank-up gifts depend on the levels before and after.
			const int level = Info().UserData.Level;
			const Amounts price{ Ticket(stage.CostTicket, GetStageCost(Info(), stage)) };
			const Request end = Send_ReqStageEnd(stage.ID, true, 40, 3);
			const RankUpGifts gifts = GetRankUpGifts(Info(), level, Info().UserData.Level);
			Amounts given{ Ticket(eTICKETTYPE::AP, gifts.energy) };
			for (const RandomRow* gift : gifts.rewards)
				given.emplace_back(gift->ProductType, gift->ProductIndex, gift->ProductValue);
			Book("stage end", end, price, given);
		}
	}

	void GrowUnits(int day)
	{
		// Rotates through the first four units, so day 4 returns to unit 0. The last unit in the
		// list serves as material.
		const UnitRef unit = Info().UnitList[static_cast<size_t>(day % 4)], spare = Info().UnitList.Items().back();
		Book("level-up",
			Send_ReqUnitGrowExpLv(unit->UnitUID, { MaterialSlotData(spare), MaterialSlotData(Info(), 101002, 1) }, 5000),
			{ Gold(5000), { UNIT, spare->TableID, 1 }, { ITEM, 101002, 1 } });
		constexpr int kPrimer = 101014;
		Book("practice", Send_ReqUnitSkillUp(unit->UnitUID, 0, { MaterialSlotData(Info(), kPrimer, 1) }, 500),
			{ Gold(500), { ITEM, kPrimer, 1 } });

		const ItemReqListRow& recipe = *Tables().FindItemReqList(
			[&](const ItemReqListRow& row) { return row.Group == unit->TableData->EvolReqID && row.Level == unit->Evolution; });
		std::vector<MaterialSlotData> materials;
		// Only the items become materials; the currency part of the recipe is passed to the
		// request as a separate cost.
		for (const RewardData& price : PricesOf(recipe))
			if (price.Type == ITEM && price.Value > 0)
				materials.emplace_back(Info(), price.Index, price.Value);
		constexpr int kAsksForIt = 6; // of the guided missions
		// Evolution waits until the mission chain reaches step 6, and after that until the
		// materials can be paid.
		if (Info().GetAchieveStepData(20).Step >= kAsksForIt && CanPay(PricesOf(recipe)))
			Book("evolution", Send_ReqUnitEvoUp(unit->UnitUID, materials, recipe.CostValue), PricesOf(recipe));

		// Sells at most one unit a day and leaves at least four, which the rotation above relies
		// on.
		if (const UnitRef sold = Info().UnitList.Items().back(); Info().UnitList.size() > 4)
			Book("sale", Send_ReqUnitSell({ sold }), { { UNIT, sold->TableID, 1 } });
	}

	void TendArtifacts()
	{
		const ForgeRow& forge = Tables().Forges[0];
		if (const Amounts price = PricesOf(*Tables().FindItemReqList(forge.ItemReqID)); CanPay(price))
			Book("forge", Send_ReqProductForge(forge, 0, 1, false), price);
		// With a single artifact, the first and the last would be the same one, and the piece just
		// equipped would then be disposed of.
		if (Info().ArtifactList.size() < 2)
			return;
		const ArtifactRef core = Info().ArtifactList.Items().back(), oldest = Info().ArtifactList[0];
		Book("equip", Send_ReqChangeArtifact(Info().UnitList[0]->UnitUID, core->ArtifactUID, 0, 1000), { Gold(1000) });
		// Worked out before the request, because the cost depends on the level that the request
		// raises.
		const RewardData price = Gold(GetArtifactLevelUpCost(Info(), *core, core->Level, false));
		Book("artifact level-up", Send_ReqArtifactLvUp(core->ArtifactUID, false), { price });
		Book("lock", Send_ReqArtifactSetState({ core }));
		Book("dispose", Send_ReqArtifactDispose({ oldest }), { { ARTIFACT, oldest->TableID, 1 } });
	}

	void FightInArena(bool isWin)
	{
		const ArenaPvPRow& tier = *GetCurrentArenaTier(Info());
		const DeckData deck = Deck(Info().GameConfig.ArenaAtkDeckID);
		Book("deck", Send_ReqSetUnitDeck(deck));
		Book("search", Send_ReqArenaEnemySearch(nullptr, false), { Gold(tier.MatchPriceValue) });
		ASSERT_EQ(CheckArenaBattleStart(Info(), deck, tier), eBattleStartCheckType::Success_Arena);
		// Unlike a stage, an arena battle takes its ticket at the start, so the end is booked
		// without a price.
		Book("arena start", Send_ReqArenaGameStart(), { Ticket(tier.CostTicketType, tier.CostTicketCnt) });
		Book("arena end", Send_ReqArenaEnd(isWin, 30, {}, { deck.UnitUIDList.begin(), deck.UnitUIDList.end() }));
	}

	void VisitSchool()
	{
		// The school is founded, and its 500 gems paid, only while the player has none.
		if (!Info().UserData.IsJoin())
			Book("found", Send_ReqSchoolCreate({}, "Bells", "B", eLANGUAGE::ENG, eJoinCondiType::Public, 1, "", ""),
				{ Gems(500) });
		Book("applicants", Send_ReqGetSchoolClubJoinTryList());
		Book("accept", Send_ReqSchoolClubJoinAccept(Info().SchoolData->JoinWaitMemberList[0].UserUID));
		// Copied before "Hello" is sent, so the heart goes to the message that was last until then
		// and not to the player's own.
		const SchoolChatData greeting = Info().SchoolData->SchoolChatList.back();
		Book("chat", Send_ReqSendChatData(eSchoolChatType::CHAR, "Hello", 0));
		Book("heart", Send_ReqChatClubEvtChk(greeting), { Ticket(eTICKETTYPE::SCHOOL_HEART, 1) });
		Book("raid", Send_ReqRaidGameEnd(70000));
	}

	void ClaimRewards(int day)
	{
		// Loops over a copy, since claiming a reward can change the list in the account.
		for (const AchieveGroupData& quest : std::vector(Info().GetAchieveGroupInfo(10)->AchieveGroupList))
			if (quest.CurrentValue >= quest.TableData->ClearValue)
				Book("quest", Send_ReqAchieveRwdTake({ quest.TableID }));
		// Claims at most one mission a day, and only if the chain still stands at that mission's
		// slot and its goal is met.
		if (const AchieveStepData chain = Info().GetAchieveStepData(20);
			chain.Step == chain.TableData->AchieveSlot && IsClearAchieve(Info(), *chain.TableData))
			Book("mission", Send_ReqAchieveRwdTake({ chain.TableData->ID }));
		// Tried on days 0, 3 and 6. It precedes the pass rewards, so a level bought today is
		// claimed today.
		if (day % 3 == 0 && CanPay({ Gems(250) }))
			Book("pass level", Send_ReqPassExpUp(1, 100), { Gems(250) });
		const PassData& pass = *Info().PassList[0];
		Book("pass rewards", Send_ReqPassRwdTake(pass, pass.GetPassLevel(Info())));
	}
};

} // namespace

TEST_F(Week, WhatThePlayerOwnsIsWhatWasGivenLessWhatWasPaid)
{
	// Stops after the first day with a failure, as later days would build on a broken account.
	for (int day = 0; day < 7 && !HasFailure(); day++)
	{
		EnterLobby();
		// The school comes before the shop, which sells school products only to members, and the
		// shop's food comes before the battles that use up energy.
		VisitSchool();
		Shop(day);
		Summon();
		PlayStages();
		if (day % 2 == 1)
			ExpectSurvivesCrash();
		GrowUnits(day);
		TendArtifacts();
		FightInArena(day != 2);
		ClaimRewards(day);
		SleepUntilTomorrow();
	}
	Book("premium pass", Buy(Product(500001)), { { GOODS, static_cast<int>(eGOODSTYPE::TCOIN), 900 } });
	// Many steps are skipped when they can't be paid, so a week could pass without them. The
	// counts prove that each of these happened at least once.
	for (const char* what : { "summon", "stage end", "evolution", "sale", "forge", "dispose", "quest", "mission", "pass level" })
		EXPECT_GT(done[what], 0) << what;
	EXPECT_GE(Info().StageClearList.size(), 12u);
	EXPECT_GE(Info().GetAchieveStepData(20).Step, 6) << "one a day, up to the awakening, for which drops must bring the material";
}

TEST_F(OfflineTasks, WhatIsChosenForAnIdleHouseOutlivesACrash)
{
	constexpr int kSports = 101;
	Stock().SetGoods(eGOODSTYPE::GOLD, 5000);
	Server().Proc_ReqDepartmentSlotOpen(*Tables().FindSchoolDepartmentSlot(kSports));
	DepartmentSlotData& place = *Info().DepartmentSlotList.Look(kSports);
	place.UIDList = { Info().UnitList[0]->UnitUID };
	ASSERT_TRUE(ChooseIdleWorkLevel(1));
	EXPECT_NE(place.DepartmentPlayID, 0);
	ExpectSurvivesCrash();
	ClearIdleLineUp(kSports);
	ExpectSurvivesCrash();
	// Looks the slot up afresh instead of using the reference taken before the crash checks.
	EXPECT_TRUE(Info().DepartmentSlotList.Look(kSports)->UIDList.empty());
}
