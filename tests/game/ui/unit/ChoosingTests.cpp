// Buttons that choose for the player, pressed by a newcomer and by a veteran.
#include "game/localserver/NetLocalSvr.h"
#include "game/rules/Missed.h"
#include "game/ui/artifact/UIInventoryPopup.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/unit/UIBulkGradeUpPopup.h"
#include "game/ui/unit/UIUnitPopup.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

#include <set>

static constexpr int kKai = 1, kMomo = 2, kToru = 3, kAkane = 7, kSylva = 18, kPudding = 901;

/// Whom he raises comes first. He has no items, so that somebody has to go.
static Account With(const std::vector<std::pair<int, int>>& units, std::initializer_list<size_t> team)
{
	Account account = Account().Level(24).ClearedChapters(2).Goods(eGOODSTYPE::GOLD, 9'000'000).With([](GameInfo& info) {
		info.UnitList.clear();
		info.ItemList.clear();
		info.DeckDataList.clear();
	});
	for (const auto& [id, level] : units)
		account.Unit(id, level);
	return account.With([team = std::vector(team)](GameInfo& info) {
		DeckData& deck = info.DeckDataList.Add();
		deck.DeckID = 1;
		for (size_t place = 0; place < team.size(); place++)
			deck.UnitUIDList[place] = info.UnitList[team[place]]->UnitUID;
	});
}

/// The only healer, one of two Torus in the team, and some doubles.
static Account Newcomer()
{
	return With({ { kKai, 30 }, { kToru, 1 }, { kMomo, 1 }, { kSylva, 1 }, { kToru, 1 }, { kKai, 1 }, { kKai, 1 }, { kSylva, 1 },
					{ kSylva, 1 }, { kSylva, 1 }, { kAkane, 1 } },
		{ 0, 1 });
}

/// Everybody is trained, and new copies have come since.
static Account Veteran()
{
	std::vector<std::pair<int, int>> units = { { kKai, 30 }, { kAkane, 50 }, { kMomo, 30 }, { kToru, 30 }, { kSylva, 22 },
		{ kSylva, 12 } };
	for (int copy = 0; copy < 3; copy++)
		for (const int id : { kKai, kMomo, kToru, kAkane })
			units.emplace_back(id, 1);
	return With(units, { 1, 2, 5, 6 });
}

static void OpenUnit(Player& player, const char* tab)
{
	player.Open<UIUnitPopup>(
		[](UIUnitPopup& screen) { screen.SetData(GameInfo::Instance().UnitList[0]->UnitUID, UIUnitPopup::eTabType::Upgrade); });
	player.Tap(tab);
	player.Wait(0.3f);
}

static void OpenUntrained(Player& player)
{
	UnitData& kai = *player.Info().UnitList.Look(player.Info().UnitList[0]->UnitUID);
	kai.Level = 1;
	kai.Exp = 0;
	OpenUnit(player, "LevelUpTab");
}

static const struct
{
	const char* name;
	std::function<void(Player&)> open;
	std::vector<const char*> taps;
} kButtons[] = {
	{ "grade-up", [](Player& player) { OpenUnit(player, "GradeUpTab"); }, { "kAutoFillBtn", "kIncreaseBtn" } },
	{ "skill", [](Player& player) { OpenUnit(player, "SkillTab"); }, { "kAutoFillBtn", "kIncreaseBtn" } },
	{ "bulk grade-up", [](Player& player) { player.Open<UIBulkGradeUpPopup>(); },
		{ "Grade3Tab", "AutoFillUnitBtn", "AutoFillMaterialBtn", "kGradeUpBtn" } },
	{ "level", OpenUntrained, { "kAutoFillBtn", "kIncreaseBtn" } },
};

TEST(Choosing, NoButtonTakesWhomThePlayerWouldMiss)
{
	for (const auto& [who, account] : { std::pair("newcomer", Newcomer()), std::pair("veteran", Veteran()) })
		for (const auto& button : kButtons)
		{
			SCOPED_TRACE(std::string(who) + ", " + button.name);
			Player player({ .account = account });
			const std::vector<UnitRef> before = player.Info().UnitList.Items();
			button.open(player);
			for (const char* tap : button.taps)
			{
				player.Tap(tap);
				player.Wait(0.3f);
			}
			player.WaitUntil([&] { return player.Info().UnitList.size() < before.size(); }, "somebody to go");

			std::set<int> kinds;
			for (const UnitRef& unit : player.Info().UnitList)
				kinds.insert(unit->TableID);
			for (const UnitRef& unit : before)
				if (!player.Info().GetUnitData(unit->UnitUID))
				{
					EXPECT_EQ(unit->Level, 1) << unit->TableID;
					EXPECT_TRUE(kinds.contains(unit->TableID)) << unit->TableID;
					EXPECT_FALSE(player.Info().GetDeckData(1)->IsEquipUnitCheck(unit->UnitUID)) << unit->TableID;
				}
		}
}

TEST(Choosing, ASaleTakesOnlyThoseWhomNothingElseCouldUse)
{
	const auto sell = [](Player& player) {
		player.Open<UIInventoryPopup>();
		player.Tap("kSellToggle");
		player.Tap("AutoSelectBtn");
	};
	{
		Player veteran({ .account = Veteran() });
		sell(veteran);
		veteran.WaitForText(Text("UnitSell_AllUseful"));
		EXPECT_FALSE(veteran.CanTap("InventoryPopup/kSellBtn"));
	}

	Player master({ .account = Veteran().With([](GameInfo& info) {
		for (UnitData& unit : info.UnitList.Mutable())
			if (info.DeckDataList[0]->IsEquipUnitCheck(unit.UnitUID))
			{
				unit.Grade = info.GameConfig.UnitMaxGrade;
				for (UnitSkillData& skill : unit.SKillList)
					skill.Level = unit.TableID == kKai ? 99 : 1;
			}
	}) });
	const size_t before = master.Info().UnitList.size();
	sell(master);
	master.Tap("InventoryPopup/kSellBtn");
	master.Tap("SellConfirmPopup/ConfirmBtn");
	master.WaitUntil([&] { return master.Info().UnitList.size() == before - 2; }, "the spare copies to go");
	EXPECT_EQ(std::ranges::count(master.Info().UnitList.Items(), kKai, [](const UnitRef& unit) { return unit->TableID; }), 2);
}

TEST(Choosing, TheBestCoreOfEachKindIsSoldByHandAlone)
{
	Player player({ .account = With({ { kKai, 30 }, { kMomo, 30 } }, { 0 }) });
	GameInfo& info = player.Info();
	Ledger& books = NetLocalSvr::Instance().GetLedger();
	const auto give = [&](int id, int grade, int rarity) { return books.AddArtifactData(id, grade, rarity).ArtifactUID; };
	const int64_t weapon = give(101, 4, 4), helmet = give(102, 1, 1), gloves = give(104, 2, 1), precious = give(104, 5, 3);
	std::set<int64_t> kept = { weapon, helmet, precious, give(104, 1, 1) };
	info.ArtifactList.Look(*kept.rbegin())->Level = 3;
	kept.insert(give(101, 4, 3)); // for whoever doesn't get the best one
	give(101, 3, 3);
	give(101, 1, 1);
	give(102, 1, 1);

	const auto sell = [&] {
		player.Tap("InventoryPopup/kSellBtn");
		player.Tap("SellConfirmPopup/ConfirmBtn");
		player.Settle();
	};
	const auto left = [&] {
		std::set<int64_t> uids;
		for (const ArtifactRef& core : info.ArtifactList)
			uids.insert(core->ArtifactUID);
		return uids;
	};
	player.Open<UIInventoryPopup>();
	player.Tap(player.Row("kTabFList", 1));
	player.Tap("kSellToggle");
	player.Tap("AutoSelectBtn");
	sell();
	EXPECT_EQ(left().size(), kept.size());
	EXPECT_FALSE(left().contains(gloves));

	player.Tap("kSellToggle");
	player.Tap("AutoSelectBtn");
	player.WaitForText(Text("Missed_Everything"));
	for (int row = 0; row < 4; row++)
		player.Tap(player.Row("kItemFList", row));
	std::map<eMissed, int> reasons;
	for (const MissedThing& missed : FindMissedArtifacts(info, info.ArtifactList.Items()))
		reasons[missed.reason]++;
	EXPECT_EQ(reasons,
		(std::map<eMissed, int>{
			{ eMissed::Precious, 1 }, { eMissed::Improved, 1 }, { eMissed::Wearable, 1 }, { eMissed::BestOfKind, 2 } }));
}
