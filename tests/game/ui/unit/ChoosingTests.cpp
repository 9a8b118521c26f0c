// Buttons that choose for the player, pressed by a newcomer and by a veteran.
#include "game/localserver/NetLocalSvr.h"
#include "game/ui/artifact/UIInventoryPopup.h"
#include "game/ui/unit/UIBulkGradeUpPopup.h"
#include "game/ui/unit/UIUnitPopup.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

#include <set>

// Checks that buttons which pick units or cores on the player's behalf spare whatever would be
// missed. With builds two accounts, each goes through the rows of kButtons with a fresh Player per
// row, and the unit list from before the taps is compared with the one after. The helpers that
// open a unit's screen read the global GameInfo, so a Player has to exist first. A second test
// stocks the ledger with cores by hand and names those that must outlive a sale.
static constexpr int kKai = 1, kMomo = 2, kToru = 3, kAkane = 7, kSylva = 18;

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
	// The numbers in team are places in units, not table IDs, so this step must follow the adding
	// of units. The lambda keeps a vector because an initializer_list does not own its elements.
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
	// Place 6 is the first level-1 Kai, right after the six trained units. Neither his level nor
	// his doubles protect him, just his place in the team.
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
	// At level 30 Kai stands at the cap of grade 3 and could take no more levels, so he is set
	// back before the screen opens.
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
	// Whether units of grade 4 and above may go; where it is false, losing one fails the test.
	bool takesValuable;
} kButtons[] = {
	{ "grade-up", [](Player& player) { OpenUnit(player, "GradeUpTab"); }, { "kAutoFillBtn", "kIncreaseBtn" }, true },
	{ "skill", [](Player& player) { OpenUnit(player, "SkillTab"); }, { "kAutoFillBtn", "kIncreaseBtn" }, true },
	{ "bulk grade-up", [](Player& player) { player.Open<UIBulkGradeUpPopup>(); },
		{ "Grade3Tab", "AutoFillUnitBtn", "AutoFillMaterialBtn", "kGradeUpBtn" }, true },
	{ "level", OpenUntrained, { "kAutoFillBtn", "kIncreaseBtn" }, false },
	{ "sale", [](Player& player) { player.Open<UIInventoryPopup>(); },
		{ "kSellToggle", "AutoSelectBtn", "InventoryPopup/kSellBtn", "SellConfirmPopup/ConfirmBtn" }, false },
};

TEST(Choosing, NoButtonTakesAnybodyPrecious)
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
			// The checks below look just at units that are gone, so without this wait they would
			// pass with nothing taken. It also fails if a button stops at a question that the taps
			// do not answer.
			player.WaitUntil([&] { return player.Info().UnitList.size() < before.size(); }, "somebody to go unasked");

			std::set<int> kinds;
			// Collected after the loss, so a kind whose last copy went is missing here, as the
			// newcomer's single Momo would be.
			for (const UnitRef& unit : player.Info().UnitList)
				kinds.insert(unit->TableID);
			for (const UnitRef& unit : before)
				if (!player.Info().GetUnitData(unit->UnitUID))
				{
					EXPECT_EQ(unit->Level, 1) << unit->TableID;
					EXPECT_TRUE(kinds.contains(unit->TableID)) << unit->TableID;
					EXPECT_FALSE(player.Info().GetDeckData(1)->IsEquipUnitCheck(unit->UnitUID)) << unit->TableID;
					EXPECT_TRUE(button.takesValuable || unit->Grade < 4) << unit->TableID;
				}
		}
}

TEST(Choosing, ASaleTakesNoCoreThatIsWornOrValuable)
{
	Player player({ .account = With({ { kKai, 30 } }, { 0 }) });
	GameInfo& info = player.Info();
	Ledger& books = NetLocalSvr::Instance().GetLedger();
	const auto give = [&](int id, int grade, int rarity) { return books.AddArtifactData(id, grade, rarity).ArtifactUID; };
	const int64_t worn = give(101, 1, 1), improved = give(104, 1, 1), rare = give(104, 5, 3);
	// These two are the ones to be sold: grade 4 is still let go, while the core of grade 5 above
	// stays.
	for (const int grade : { 1, 4 })
		give(101, grade, 4);
	info.ArtifactList.Look(improved)->Level = 3;
	ArtifactData& weapon = *info.ArtifactList.Look(worn);
	UnitData& kai = *info.UnitList.Look(info.UnitList[0]->UnitUID);
	// The tie is kept on both sides, in the core and in the unit, so both are written before the
	// update.
	weapon.EquipUnitUID = kai.UnitUID;
	kai.PutOn(weapon);
	info.UpdateEquipArtifacts();

	player.Open<UIInventoryPopup>();
	player.Tap(player.Row("kTabFList", 1));
	for (const char* tap : { "kSellToggle", "AutoSelectBtn", "InventoryPopup/kSellBtn" })
		player.Tap(tap);
	EXPECT_FALSE(player.Sees("SellConfirmPopup/kWarningLabel"));
	player.Tap("SellConfirmPopup/ConfirmBtn");
	player.Settle();
	std::set<int64_t> left;
	for (const ArtifactRef& core : info.ArtifactList)
		left.insert(core->ArtifactUID);
	EXPECT_EQ(left, (std::set{ worn, improved, rare }));
}
