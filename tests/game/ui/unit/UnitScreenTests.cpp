/*
 * Plays the unit screens through a simulated player and compares what the widgets show with what
 * the account holds afterwards. A test usually builds a Bare account, hands it to a Player, opens
 * a screen by taps or directly, and then reads labels, items, gold and units. The Materials tests
 * skip the screen and drive MaterialChoice, PreviewGrowth and GetGrowthWarning themselves.
 * GameInfo and the local server are global, so Owned, Gold and Items speak of the account now
 * loaded and need one to be there. Some tests change that state behind an open screen to see how
 * it copes.
 */
#include "game/base/Formats.h"
#include "game/characters/stage/LobbyUnitManager.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/rules/Goods.h"
#include "game/rules/Growth.h"
#include "game/rules/Levels.h"
#include "game/rules/UnitStats.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/PupilPictures.h"
#include "game/services/AddressableMgr.h"
#include "game/state/ItemData.h"
#include "game/state/UnitStatSheet.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/unit/GrowthResults.h"
#include "game/ui/unit/UIBulkGradeUpPopup.h"
#include "game/ui/unit/UIUnitJoinPopup.h"
#include "game/ui/unit/UIUnitPopup.h"
#include "game/ui/unit/UIUnitViewPopup.h"
#include "game/ui/unit/UIWeaponForgePopup.h"
#include "tests/support/game/Inspection.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

static constexpr int kKai = 1, kMomo = 2, kToru = 3, kAkane = 7, kRen = 13; // of grades 3, 3, 3, 5 and 4
static constexpr int kNotes = 101001, kScroll = 101003, kStamp = 103002, kRareBook = 104003, kLegendBook = 104005,
					 kBadge = 105031;
static constexpr int64_t kGold = 1'000'000;

/// Has only what a test gives it.
static Account Bare(int clearedChapters = 3)
{
	// The lists are emptied before a test adds its own units, so that exact counts and places in
	// the list can be relied on. The gold is fixed at kGold, which lets tests work out a price
	// from the remainder.
	return Account().Level(24).ClearedChapters(clearedChapters).Goods(eGOODSTYPE::GOLD, kGold).With([](GameInfo& info) {
		info.UnitList.clear();
		info.ItemList.clear();
		info.DeckDataList.clear();
	});
}

// Gives the first copy in list order, which matters where a test owns several. At least one must
// be owned, since the result of the search is dereferenced at once.
static UnitRef Owned(int tableId) { return *std::ranges::find(GameInfo::Instance().UnitList, tableId, &UnitData::TableID); }

static int64_t Gold() { return GetHaveCount(GameInfo::Instance(), eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD)); }

static int64_t Items(int id) { return GetHaveCount(GameInfo::Instance(), eREWARDTYPE::ITEM, id); }

/// Tabs refuse taps while the previous one slides in.
static void TapAll(Player& player, std::initializer_list<const char*> paths)
{
	for (const char* path : paths)
	{
		player.Tap(path);
		player.Wait(0.2f);
	}
}

static UIUnitPopup& OpenAt(Player& player, int tableId, UIUnitPopup::eTabType tab)
{
	return player.Open<UIUnitPopup>([=](UIUnitPopup& screen) { screen.SetData(Owned(tableId)->UnitUID, tab); });
}

static void CloseResult(Player& player)
{
	// The label is awaited first, so that the touch meets the result and not the screen beneath
	// it.
	player.WaitFor("kCloseLabel");
	player.TapAt({ 0.9f, 0.05f });
	player.Wait(0.3f);
}

// From the lobby, by taps --------------------------------------------------------------------------------------------

TEST(UnitScreen, WhatThePreviewPromisesIsWhatTheAccountGets)
{
	// The steps share this account and build on each other: Kai goes from level 1 to 7, then to
	// 30, rises to grade 4 at level 1, evolves, and at last gains three skill levels. Reordering
	// the rows would change the promises and the remainders.
	Player player(
		{ .account = Bare().Unit(kKai).Item(kNotes, 2).Item(kScroll, 3).Item(kStamp, 4).Item(kBadge, 6).Item(kRareBook, 9),
			.scene = "Lobby" });
	// A reference into the live account, so that each reached() sees the state after its step.
	const UnitData& kai = *Owned(kKai);
	TapAll(player, { "CharBtn", "UpgradeTab" });

	const struct
	{
		const char* name;
		std::function<void()> choose;
		std::function<std::string()> reached;
		const char* promise; // must stand in the preview
		// The material that the step uses, and how many of it remain. Of 4 stamps the grade takes
		// 3 and leaves 1; of 6 badges the evolution takes 5 and leaves 1.
		int item, left;
	} steps[] = {
		{ "some levels",
			[&] {
				TapAll(player, { "kMatSlotList", "kMaterialSelectFList/0", "kMaterialSelectFList/0" });
			},
			[&] { return std::to_string(kai.Level); }, "7", kNotes, 0 },
		{ "up to the cap",
			[&] {
				TapAll(player, { "kAutoSelectItemToggle", "kAutoFillBtn" });
			},
			[&] { return std::to_string(kai.Level); }, "30", kScroll, 2 },
		{ "grade",
			[&] {
				TapAll(player, { "GradeUpTab", "kAutoFillBtn" });
			},
			[&] { return Format("{0}/{1}0", kai.Level, kai.Grade); }, "1/40", kStamp, 1 },
		{ "evolution", [&] { TapAll(player, { "EvoUpTab" }); }, [&] { return Format("6/{0}", 5 * kai.Evolution); }, "6/5", kBadge,
			1 },
		{ "skill",
			[&] {
				TapAll(player, { "SkillTab", "kAutoFillBtn" });
			},
			[&] { return ToCount(kai.SKillList[0].Level - 1, true); }, "+3", kRareBook, 6 },
	};
	for (const auto& step : steps)
	{
		SCOPED_TRACE(step.name);
		step.choose();
		// Preview and price are read before the button is pressed, because afterwards the screen
		// already describes the next step.
		const std::vector<std::string> preview = player.ReadAll(*player.Find("kGrowthUnit"));
		const std::string price = player.Read("kNeedGoldGoodsUnit");
		const int64_t gold = Gold();
		// A copy, since kai itself changes with the step and would leave nothing to compare.
		const UnitData before = kai;
		player.Tap("kIncreaseBtn");
		// The handler is called directly, past whatever would hold back a tap. If it counted, the
		// gold and the items left would no longer match one step.
		player.Screen<UIUnitPopup>()->OnClick_IcreaseBtn(); // a second tap that slips through
		player.Wait(0.3f);
		CloseResult(player);

		EXPECT_EQ(step.reached(), step.promise);
		EXPECT_EQ(std::ranges::count(preview, step.promise), 1);
		EXPECT_EQ(ToCount(gold - Gold()), price);
		EXPECT_EQ(Items(step.item), step.left);
		// A stat that changes has to stand in the preview with its new value; one that stays the
		// same may be left out.
		for (const StatChange& change : GetStatChanges(player.Info(), before, kai))
		{
			const std::string shown = GetStatString(change.stat, kai.GetStats(player.Info(), change.stat), false);
			EXPECT_TRUE(change.after == change.before || std::ranges::count(preview, shown));
		}
		EXPECT_EQ(player.Read("kStatsChangeUnit/kUpDownLabelUnit"), ToCount(kai.GetUnitPower(player.Info())));
	}
	player.TakePicture("unit-grown");
}

TEST(UnitScreen, TheArmouryOpensWhereAWeaponIsLeftToForge)
{
	Player player({ .account = Bare() });
	const GameTable& tables = *player.Info().GameTable;
	// Ends as the last weapon that has a recipe and an owner of disposition Sat. The weapons of
	// that sort stay unforged, and the rest go into the book, so the armoury has to find its way
	// to what remains.
	const UnitWeaponRow* left = nullptr;
	for (const UnitWeaponRow& weapon : tables.UnitWeapons)
		if (const UnitRow* owner = tables.FindUnit(weapon.UnitID);
			weapon.ItemReqID > 0 && owner && owner->Disposition == eUnitDispositionType::Sat)
			left = &weapon;
		else
			NetLocalSvr::Instance().GetLedger().AddBookData(eREWARDTYPE::UNITWEAPON, weapon.ID);
	// Stops here if the tables hold no such weapon, because the name is read through this pointer
	// below.
	ASSERT_TRUE(left);
	player.Open<UIWeaponForgePopup>();
	player.WaitForText(Text(left->Name));
	player.TakePicture("forge-left");
}

TEST(UnitScreen, ForgesAWeaponOnceAndWearsIt)
{
	Player player({ .account = Bare().Unit(kAkane).With([](GameInfo& info) {
					   Ledger& ledger = NetLocalSvr::Instance().GetLedger();
					   const ItemReqListRow& recipe = *info.GameTable->FindItemReqList(3005);
					   // Materials for two weapons, so that a second forging would fail for no
					   // lack of them. The fragments would also do twice: one weapon takes 20 of
					   // the 45.
					   ledger.AddItem(recipe.ItemID1, 2 * recipe.Count1);
					   ledger.AddItem(recipe.ItemID2, 2 * recipe.Count2);
					   ledger.AddUnitPieceData(kAkane, 45);
				   }),
		.scene = "Lobby" });
	TapAll(player, { "CharBtn", "WeaponTab", "kWeaponList/1" });
	// Picking a weapon that is not yet made shows it but does not put it on.
	EXPECT_EQ(Owned(kAkane)->EquipWeaponTID, 0);
	player.Tap("kWeaponForgeBtn");
	UIWeaponForgePopup& forge = player.WaitFor<UIWeaponForgePopup>();
	const std::string price = player.Read("kCostUnit"), weapon = Text(player.Info().GameTable->FindUnitWeapon(701)->Name);
	EXPECT_TRUE(player.SeesText(weapon));
	player.Tap("CreateBtn");
	player.Tap("BuyConfirmPopup/OkBtn");
	// Presses the button again while the first order is under way. The price and the 25 remaining
	// fragments checked below allow for one forging.
	CallNearest(forge.Owner(), "OnClick_CreateBtn");
	player.Wait(0.3f);
	player.TakePicture("forge-effect");
	// The condition acts as well as asks: each time it is polled it taps the middle of the screen,
	// until the reward appears.
	player.WaitUntil(
		[&] {
			player.TapAt({ 0.5f, 0.5f }); // through the cut-scene
			return player.Screen<UIRewardGetPopup>() != nullptr;
		},
		"the reward");
	CloseResult(player);
	player.Tap("MessagePopup/kYesBtn"); // she gets it at once
	player.Settle();
	EXPECT_EQ(ToCount(kGold - Gold()), price);
	EXPECT_EQ(GetHaveCount(player.Info(), eREWARDTYPE::UNITFRAGMENT, kAkane), 25);
	EXPECT_FALSE(player.SeesText(weapon)) << "it is made only once";

	player.PressBack();
	player.Settle();
	EXPECT_EQ(Owned(kAkane)->EquipWeaponTID, 701);
	EXPECT_EQ(player.Read("kWeaponEquipedLabel"), Text("Equiped"));
}

// Nothing is lost ----------------------------------------------------------------------------------------------------

TEST(Materials, HoldOnlyWhatTheStepMayConsume)
{
	Account account = Bare().Unit(kAkane).Unit(kRen).Unit(kMomo).Unit(kMomo).Item(kScroll, 99).Item(kLegendBook, 9);
	for (int i = 0; i < 8; i++)
		account.Unit(kKai);
	Player player({ .account = account });
	const GameInfo& info = player.Info();
	// Owned picks the first of the eight Kais, so the locked one stands ahead of his doubles and
	// auto-fill has to step over him.
	const UnitRef locked = Owned(kKai), ren = Owned(kRen), akane = Owned(kAkane);
	player.Info().UnitList.Look(locked->UnitUID)->IsLock = true;
	MaterialChoice choice;
	const auto holds = [&](const UnitRef& unit) {
		return std::ranges::count(choice.Chosen(), unit, &MaterialSlotData::unitData) > 0;
	};

	// No more entries than slots, and neither the target nor a locked unit
	choice.Rebuild(info, { eGrowth::Level, akane }, {}, 2);
	EXPECT_FALSE(choice.AddMaterial(info, MaterialSlotData(akane)));
	EXPECT_FALSE(choice.AddMaterial(info, MaterialSlotData(locked)));
	EXPECT_TRUE(choice.AddMaterial(info, MaterialSlotData(ren)));
	// Ren is in the choice already, and the same unit cannot be given twice.
	EXPECT_FALSE(choice.AddMaterial(info, MaterialSlotData(ren)));
	// With false, auto-fill leaves items alone, so the 99 scrolls stay out and a Kai gets the
	// second and last slot.
	EXPECT_TRUE(choice.AutoFill(info, false));
	ASSERT_EQ(choice.Chosen().size(), 2u);
	EXPECT_EQ(choice.Chosen()[1].TID, kKai);
	EXPECT_FALSE(holds(locked));

	// A material that becomes the target leaves the choice
	choice.Rebuild(info, { eGrowth::Level, ren }, {}, 5);
	EXPECT_FALSE(holds(ren));

	// Auto-fill stops with the piece that reaches the cap
	choice.AutoFill(info, true);
	EXPECT_EQ(PreviewGrowth(info, { eGrowth::Level, ren }, choice.Chosen()).after.Level, 40);
	// Without the last piece the cap of 40 is missed, which proves that nothing was added beyond
	// need.
	choice.RemoveMaterial(choice.Chosen().back());
	EXPECT_LT(PreviewGrowth(info, { eGrowth::Level, ren }, choice.Chosen()).after.Level, 40);
	// The previews worked out level 40 without touching the unit itself.
	EXPECT_EQ(ren->Level, 1);

	// Experience items are no skill books, and a skill takes a piece for each open level
	choice.Rebuild(info, { eGrowth::Skill, ren }, {}, 5);
	EXPECT_TRUE(choice.Chosen().empty());
	choice.AutoFill(info, true);
	// Ren's skill is at level 1, so the levels still open are one fewer than its maximum.
	EXPECT_EQ(GetMaterialCount(choice.Chosen()), ren->SKillList[0].MaxLevel - 1);
	// A warning comes back as the text key of the question to ask; an empty string means that no
	// question is needed.
	EXPECT_EQ(GetGrowthWarning(info, { eGrowth::Skill, ren }, choice.Chosen()), "Popup_Skillbook_ConfirmUse");

	// Auto-fill does not reach behind the filter, nor for the last copy
	FilterData onlyHealers;
	// The class filter is a set of bits, one for each class, so the class number has to be shifted
	// into its place.
	onlyHealers.Class() = static_cast<eFilter>(1 << static_cast<int>(Owned(kMomo)->TableData->ClassType));
	choice.Clear();
	choice.Rebuild(info, { eGrowth::Level, ren }, onlyHealers, 5);
	choice.AutoFill(info, false);
	EXPECT_TRUE(holds(Owned(kMomo)));
	// Both Momos pass the filter, but taking the second would leave none, so one piece is all that
	// auto-fill adds.
	EXPECT_EQ(choice.Chosen().size(), 1u);
}

TEST(Materials, AutoFillTakesNobodyForAGradeWhomTheNextQuestionNames)
{
	for (const int level : { 1, 5 }) // whoever has trained is precious
	{
		Account account = Bare().Unit(kKai, 30).Unit(kAkane, level);
		for (int i = 0; i < 6; i++) // a grade-up takes three
			account.Unit(kMomo, level);
		// Owned looks in the global GameInfo, so the units must be there before this lambda runs.
		// The first Momo joins the team, which leaves five for auto-fill to choose from.
		const Player player({ .account = account.With([](GameInfo& info) {
			DeckData deck;
			deck.DeckID = 1;
			deck.ChangeUnit(0, Owned(kMomo)->UnitUID);
			info.DeckDataList.Add(deck);
		}) });
		const GameInfo& info = GameInfo::Instance();
		const GrowthStep step{ eGrowth::Grade, Owned(kKai) };
		MaterialChoice choice;
		choice.Rebuild(info, step, {}, 5);
		// At level 1 three of the five free Momos go and the step is ready. At level 5 everybody
		// counts as trained, so auto-fill reports failure and the step stays short of material.
		EXPECT_EQ(choice.AutoFill(info, true), level == 1);
		EXPECT_EQ(PreviewGrowth(info, step, choice.Chosen()).isReady, level == 1);
		// Holds in both rounds: either nobody precious was chosen or nobody at all.
		EXPECT_EQ(GetGrowthWarning(info, step, choice.Chosen()), "");
	}
}

TEST(Materials, AutoFillWalksTheListUpToTheCap)
{
	using Pieces = std::vector<std::pair<int, int>>;
	const struct
	{
		int notes, scrolls;
		bool takesItems;
		// Pairs of table ID and amount, in the order in which auto-fill took them; the order is
		// compared too.
		Pieces taken;
	} cases[] = {
		{ 2, 0, true, { { kNotes, 2 }, { kKai, 1 } } }, // the other Kai stays
		{ 2, 0, false, { { kKai, 1 } } },
		{ 2, 99, true, { { kNotes, 2 }, { kScroll, 1 } } },
	};
	for (const auto& each : cases)
	{
		const Player player(
			{ .account = Bare().Unit(kMomo).Unit(kKai).Unit(kKai).Item(kNotes, each.notes).Item(kScroll, each.scrolls) });
		GameInfo& info = GameInfo::Mutable();
		UnitData& momo = *info.UnitList.Look(Owned(kMomo)->UnitUID);
		// Leaves 5,000 experience to the cap. Two notes do not fill that, so a third piece
		// follows; in the last case one scroll does, and no unit is touched.
		momo.Exp = GetMaxExp(info, GetUnitLevelGroup(info, momo)) - 5'000;
		MaterialChoice choice;
		choice.Rebuild(info, { eGrowth::Level, Owned(kMomo) }, {}, 5);
		EXPECT_TRUE(choice.AutoFill(info, each.takesItems));
		Pieces taken;
		for (const MaterialSlotData& material : choice.Chosen())
			taken.emplace_back(material.TID, material.SelCount);
		EXPECT_EQ(taken, each.taken);
	}
}

TEST(UnitScreen, ADeclinedOrRefusedStepChangesNothing)
{
	Player player({ .account = Bare().Unit(kAkane).Unit(kRen) });
	OpenAt(player, kAkane, UIUnitPopup::eTabType::Upgrade);
	// Ren is the last of his kind and auto-fill passes him over, so the press finds an empty
	// choice and raises no question.
	TapAll(player, { "kAutoFillBtn", "kIncreaseBtn" }); // which has found nobody
	EXPECT_FALSE(player.Screen<UIMessagePopup>());
	// Chosen by hand, the same Ren is accepted, but now the player is asked first.
	TapAll(player, { "kMaterialSelectFList/0", "kIncreaseBtn" });
	player.WaitForText(Text("Popup_UnitMaterialUse"));
	player.TapText(Text("Cancel"));
	player.WaitUntilGone<UIMessagePopup>();
	EXPECT_EQ(player.Info().UnitList.size(), 2u);

	// The choice is still there. Its unit vanishes while the question stands, so the server refuses.
	player.Tap("kIncreaseBtn");
	player.WaitFor<UIMessagePopup>();
	// Taken straight from the account, so the open question still refers to a unit that no longer
	// exists.
	player.Info().UnitList.Remove(Owned(kRen)->UnitUID);
	player.TapText(Text("Confirm"));
	player.WaitUntilGone<UIMessagePopup>();
	player.Wait(0.2f);
	EXPECT_EQ(Owned(kAkane)->Exp, 0);
	EXPECT_EQ(Gold(), kGold);
	// The screen must still answer taps after the refusal, not wait for a result that never comes.
	TapAll(player, { "HideMaterialBtn", "InformationTab" });
	EXPECT_TRUE(player.Sees("kUnitInfoRoot"));
}

TEST(UnitScreen, SellsNeitherALockedNorTheLastUnit)
{
	Player player({ .account = Bare().Unit(kAkane).Unit(kKai) });
	OpenAt(player, kKai, UIUnitPopup::eTabType::Information);
	TapAll(player, { "LockBtn", "SellBtn" });
	EXPECT_FALSE(player.Sees("SellConfirmPopup"));
	// The same button takes the lock off again, and now the sale gets as far as its question.
	TapAll(player, { "LockBtn", "SellBtn" });
	CallNearest(player.WaitFor("SellConfirmPopup"), "OnClick_Confirm");
	player.WaitUntil([&] { return player.Read("kBottomRoot/kNameLabel") == Text("Unit_7_Name"); }, "the next unit");
	player.Tap("SellBtn");
	// Akane is alone now, so the sale ends in a message before anything is confirmed.
	player.WaitForText(Text("UnitSell_Error_SlotEmpty"));
	EXPECT_EQ(player.Info().UnitList.size(), 1u);
}

TEST(UnitScreen, ABondOutlastsAFarewellAndSaysSo)
{
	constexpr int kGin = 21, kBond = 2;
	Player player({ .account = Bare().Unit(kAkane).Unit(kGin) });
	NetLocalSvr& server = NetLocalSvr::Instance();
	// The server is called behind the screen's back here, so a step has to pass before the label
	// can show the new state.
	const auto state = [&] {
		player.Step();
		return player.Read("kRelationStateLabel");
	};
	OpenAt(player, kAkane, UIUnitPopup::eTabType::Relation);
	EXPECT_EQ(state(), Text("UnitRelation_Untold"));
	server.Proc_ReqUnitSell(std::vector{ Owned(kGin) });
	EXPECT_EQ(state(), Text("UnitRelation_Untold")); // the album remembers him, and tells the story
	server.Proc_GetRelationReward(kBond);
	EXPECT_EQ(state(), Text("UnitRelation_Apart"));
	// The bond's bonus still reaches Akane although Gin has been sold.
	EXPECT_GT(UnitStatSheet(player.Info()).Of(*Owned(kAkane)).From(eStatSource::Relation)[1], 0);
}

TEST(UnitScreen, PagesFiltersAndRefusesTabs)
{
	constexpr int kPudding = 901; // has neither weapon nor relation
	Player player({ .account = Bare().Unit(kAkane, 20).Unit(kKai, 10).Unit(kPudding) });
	const auto shown = [&] { return player.Read("kBottomRoot/kNameLabel"); };
	player.Open<UIUnitPopup>();
	EXPECT_EQ(shown(), Text("Unit_7_Name"));
	// Left of the first unit comes the last one, so the list runs in a circle. The pudding has no
	// weapon, and her tab answers with a message.
	TapAll(player, { "LeftBtn", "WeaponTab" });
	EXPECT_EQ(shown(), Text("Unit_901_Name"));
	EXPECT_TRUE(player.SeesText(Text("OnAutoTeamDisposeFailed")));
	// From the pudding back to Akane, whose weapon tab opens. Going left from there now skips the
	// pudding, who has nothing to show on it, and lands on Kai.
	TapAll(player, { "RightBtn", "WeaponTab", "LeftBtn" });
	EXPECT_EQ(shown(), Text("Unit_1_Name"));

	// A filter that leaves nobody is dropped
	TapAll(player, { "UpgradeTab", "WideBtn" });
	player.TapText("6");
	player.WaitForText(Text("UnitSell_FilterSetEmpty"));
	// All three units are still listed, the third being place 2.
	EXPECT_TRUE(player.Sees("kWideUnitFList/2"));
	player.TapText("5");
	// Akane alone is of grade 5, so the list ends after place 0.
	EXPECT_FALSE(player.Sees("kWideUnitFList/1"));
	TapAll(player, { "WideBtn" });
	player.Wait(0.5f);
	EXPECT_TRUE(LobbyUnitManager::Instance().Unit()->Owner().IsActive());
}

TEST(UnitScreen, EverybodysSkillsHaveRoom)
{
	Player player({ .account = Bare().Unit(kAkane).Unit(kKai) });
	UIUnitPopup& screen = OpenAt(player, kKai, UIUnitPopup::eTabType::Information); // he has no aura
	// Two steps to the right lead to Akane and back to Kai. He is inspected after her, so the
	// panel must also fit once it has been filled for somebody else.
	for (const char* next : { "Unit_7_Name", "Unit_1_Name" })
	{
		TapAll(player, { "RightBtn" });
		EXPECT_EQ(player.Read("kBottomRoot/kNameLabel"), Text(next));
		EXPECT_EQ(Inspect(screen.Owner()), kNoFlaws);
	}
}

TEST(UnitScreen, MaterialsAreChosenForOneSkill)
{
	Player player({ .account = Bare().Unit(kKai).Unit(kKai) });
	OpenAt(player, kKai, UIUnitPopup::eTabType::Skill);
	player.Tap("kAutoFillBtn");
	// Child 1 beside the first slot is the second skill. Switching to it has to drop the Kai that
	// was chosen for the first one.
	player.Tap(player.WaitFor("UnitPopup/kSkillPanelSlotList").Parent()->Child(1));
	player.Wait(0.5f);
	player.Tap("kIncreaseBtn");
	player.Settle();
	// The press found nothing chosen, so the second Kai is still there to be used for the other
	// skill.
	EXPECT_EQ(player.Info().UnitList.size(), 2u);
	TapAll(player, { "kAutoFillBtn", "kIncreaseBtn" });
	player.WaitFor("UnitSkillResultPopup");
	EXPECT_EQ(Owned(kKai)->SKillList[1].Level, 2);
}

TEST(UnitScreen, WhoeverWasChosenForASkillIsNoFoodForLevels)
{
	// The second Kai has trained to level 2, so giving him away calls for a question. That
	// question is the sign by which the test tells whether he is chosen.
	Player player({ .account = Bare().Unit(kKai).Unit(kKai, 2) });
	OpenAt(player, kKai, UIUnitPopup::eTabType::Skill);
	const auto isAsked = [&player] {
		player.Tap("kIncreaseBtn");
		player.Settle();
		return player.Sees("kLossBtn");
	};
	TapAll(player, { "kMatSlotList", "kMaterialSelectFList/0" });
	EXPECT_TRUE(isAsked());
	// Closes the question and nothing more; he is still chosen when the tab changes.
	player.PressBack();
	player.Tap("UpgradeTab");
	EXPECT_FALSE(isAsked());
}

TEST(UnitScreen, ASkillThatTheWeaponReplacesNamesWhatIsUsed)
{
	Player player({ .account = Bare().Unit(kKai) });
	const UnitWeaponRow* weapon =
		player.Info().GameTable->FindUnitWeapon([](const UnitWeaponRow& row) { return row.UnitID == kKai && row.SkillSlot > 0; });
	ASSERT_TRUE(weapon);
	UnitData& kai = *player.Info().UnitList.Mutable().begin();
	int place = 0;
	// Puts the weapon's skill in place of the one it replaces, and remembers where, so that the
	// matching slot can be tapped. The index serves both the skill list and the row of slots.
	for (int i = 0; i < std::ssize(kai.SKillList); i++)
		if (kai.SKillList[static_cast<size_t>(i)].OriginTableID == weapon->SkillSlot)
			kai.SKillList[static_cast<size_t>(place = i)] = UnitSkillData(player.Info(), weapon->SkillSlot, weapon->ID, 1);
	OpenAt(player, kKai, UIUnitPopup::eTabType::Skill);
	player.Tap(player.WaitFor("UnitPopup/kSkillPanelSlotList").Parent()->Child(place));
	const std::string used = Text(player.Info().GameTable->FindUnitSkill(weapon->SkillID)->Name);
	EXPECT_NE(player.Read("kSkillDescLabel").find(Text("Skill_ByWeapon", used)), std::string::npos);
}

TEST(UnitScreen, TheFilterPopupsNarrowMaterialsAndWeapons)
{
	Player player({ .account = Bare().Unit(kAkane).Unit(kKai).Unit(kRen) });
	const auto keepOnly = [&](const char* toggle, const char* rarity) {
		player.Tap(toggle);
		player.WaitFor("SortFilterPopup");
		player.TapText(Text(rarity));
		TapAll(player, { "SortFilterPopup/ConfirmBtn" });
	};
	OpenAt(player, kAkane, UIUnitPopup::eTabType::Upgrade);
	TapAll(player, { "kMatSlotList" });
	keepOnly("kMaterialFilterToggle", "Rarity_Rare");
	EXPECT_FALSE(player.Sees("kMaterialSelectFList/1"));
	// Kai is the last of his kind, so choosing him by hand raises a question, which the last tap
	// accepts.
	TapAll(player, { "kMaterialSelectFList/0", "kIncreaseBtn", "kLossBtn" });
	CloseResult(player);
	// Ren is still owned, so the empty list that follows is the work of the filter, which must
	// outlast the step.
	EXPECT_EQ(std::ranges::count(player.Info().UnitList, kRen, &UnitData::TableID), 1);
	EXPECT_TRUE(player.Sees("kMaterialEmptyLabel"));

	player.Open<UIWeaponForgePopup>();
	keepOnly("WeaponForgePopup/kFilterToggle", "Rarity_Legend");
	EXPECT_TRUE(player.Sees("kWeaponFList/0"));
	EXPECT_FALSE(player.Sees("kWeaponFList/1"));
}

TEST(UnitScreen, TheTutorialLevelsThroughItsHooks)
{
	Player player({ .account = Bare().Unit(kKai).Item(kNotes, 1), .scene = "Lobby" });
	UIUnitPopup& screen = player.Open<UIUnitPopup>();
	// The hooks need this order: each one works on what the previous one has opened or chosen.
	screen.OnClick_TutorialTraining();
	screen.OnClick_TutorialUnitMatSlot();
	screen.OnClick_TutorialSelectMatSlot();
	screen.OnClick_IcreaseBtn();
	CloseResult(player);
	EXPECT_GT(Owned(kKai)->Level, 1);
	screen.OnClick_TutorialHomeBtn();
	player.WaitUntilGone<UIUnitPopup>();
	EXPECT_TRUE(player.Info().NewUnitList.empty());
}

TEST(UnitScreen, OnlyWhoHasNeverBeenUsedIsNew)
{
	Player player({ .account = Bare().Unit(kKai, 30).Unit(kMomo).Unit(kRen), .scene = "Lobby" });
	DeckData team;
	team.DeckID = 1;
	team.UnitUIDList[0] = Owned(kMomo)->UnitUID;
	NetLocalSvr::Instance().Proc_ReqSetUnitDeck(team);
	player.Step();
	// Kai is trained and Momo is in the team, which leaves Ren. This list holds the UIDs of single
	// units, the next one table IDs.
	EXPECT_EQ(player.Info().NewUnitList, std::vector{ Owned(kRen)->UnitUID });
	EXPECT_EQ(player.Info().NewBookUnitList, std::vector<int64_t>{ kRen });
	EXPECT_TRUE(player.Sees("kUnitNoticeObj"));
	// Joining a team is enough to count as used, though Ren is still at level 1.
	team.UnitUIDList[1] = Owned(kRen)->UnitUID;
	NetLocalSvr::Instance().Proc_ReqSetUnitDeck(team);
	player.Step();
	EXPECT_FALSE(player.Sees("kUnitNoticeObj"));
}

TEST(BulkGradeUp, RaisesAsManyAsTheMaterialsFeed)
{
	Account account = Bare().Item(kStamp, 4).Unit(kMomo, 2); // she is trained, and so no material
	for (int i = 0; i < 4; i++)
		account.Unit(kKai, 30).Unit(kMomo);
	Player player({ .account = account });
	// Place 2 is the first untrained Momo, after the trained one and a Kai. That leaves three
	// Momos and four stamps as material.
	player.Info().UnitList[2]->IsLock = true;
	player.Open<UIBulkGradeUpPopup>();
	TapAll(player, { "Grade3Tab", "AutoFillUnitBtn" });
	EXPECT_FALSE(player.CanTap("kGradeUpBtn"));
	TapAll(player, { "AutoFillMaterialBtn" });
	// 3 Momos and 4 stamps make 7. At three for each grade-up they feed two of the four Kais, with
	// one piece left over.
	EXPECT_EQ(player.Read("kMaterialCountLabel"), "(7/50)");
	TapAll(player, { "kGradeUpBtn" });
	player.WaitFor<UIRewardGetPopup>();

	const auto count = [&](int id, int grade) {
		return std::ranges::count_if(
			player.Info().UnitList, [=](const UnitRef& unit) { return unit->TableID == id && unit->Grade == grade; });
	};
	EXPECT_EQ(count(kKai, 4), 2);
	EXPECT_EQ(count(kKai, 3), 2);
	// The trained one, the locked one and the one left over. Two Momos and all four stamps make up
	// the six pieces used.
	EXPECT_EQ(count(kMomo, 3), 3);
	EXPECT_EQ(Items(kStamp), 0);
	EXPECT_EQ(kGold - Gold(), 2 * 10'000);
}

TEST(BulkGradeUp, AsksOnceIfSomebodyHasJoinedATeamSinceHeWasChosen)
{
	Player player({ .account = Bare().Unit(kKai, 30).Unit(kMomo).Unit(kMomo).Unit(kMomo).Unit(kMomo) });
	player.Open<UIBulkGradeUpPopup>();
	TapAll(player, { "Grade3Tab", "AutoFillUnitBtn", "AutoFillMaterialBtn" });
	DeckData team;
	team.DeckID = 1;
	team.ChangeUnit(0, Owned(kMomo)->UnitUID);
	// The team is set after the choice was made, so the check has to happen when the button is
	// pressed, not when the materials are filled in.
	player.Info().DeckDataList.Add(team);
	player.Tap("kGradeUpBtn");
	player.WaitForText(Text("Popup_UnitMaterialUse"));
	EXPECT_EQ(player.Info().UnitList.size(), 5u);
	player.Tap("kLossBtn");
	player.WaitFor<UIRewardGetPopup>();
	// Three of the four Momos went, which leaves Kai and one Momo.
	EXPECT_EQ(player.Info().UnitList.size(), 2u);
}

// Viewer and new unit ------------------------------------------------------------------------------------------------

TEST(UnitViewer, PagesHidesItsWidgetsAndTellsWhoWasShownLast)
{
	Player player({ .account = Bare().Unit(kKai).Unit(kAkane) });
	int last = 0;
	player.Open<UIUnitViewPopup>([&](UIUnitViewPopup& viewer) {
		viewer.SetData(0, { Owned(kKai)->TableData, Owned(kAkane)->TableData }, [&](int id) { last = id; });
	});
	const Vec2 homeButton{ 0.96f, 0.07f };
	// Going back from the first place leads round to the last, which is Akane; that is why she is
	// the one reported at the end.
	TapAll(player, { "PrevBtn", "ZoomInBtn", "AnimBtn", "kDropDownAnimList/3" });
	EXPECT_GT(LobbyUnitManager::Instance().ZoomRatio(), 0.6f);
	const Object& figure = player.Find("UnitViewPopup/kLobbyUnit")->Find<LobbyUnitController>()->Root();
	const float before = figure.LocalPosition().y;
	player.Drag("UnitViewPopup/kLobbyUnit", { 0, 200 });
	EXPECT_NEAR(figure.LocalPosition().y, before + 200, 30) << "He follows the finger.";
	player.Tap("HideBtn");
	player.Wait(0.3f);
	player.PressBack(); // only brings the widgets back
	player.Wait(0.3f);
	TapAll(player, { "HideBtn" });
	player.Wait(0.3f);
	player.TapAt(homeButton); // and so does a touch, wherever it is
	player.Wait(0.3f);
	// The touch landed where the home button is, yet the viewer is still open: it was spent on
	// bringing the widgets back.
	EXPECT_TRUE(player.CanTap("NextBtn"));
	player.PressBack();
	player.Wait(0.3f);
	// The viewer reports its last unit through the callback when it closes; until then last keeps
	// its 0.
	EXPECT_EQ(last, kAkane);
}

TEST(UnitJoin, SpeaksAndClosesOnlyByItself)
{
	Player player({ .account = Account() });
	player.Open<UIUnitJoinPopup>([](UIUnitJoinPopup& card) { card.SetData(kRen); });
	// Back must not close the card, or the voice and the lights checked below would never come.
	player.PressBack();
	// With the world's time standing still, the card has to run and close on a clock that does not
	// follow the time scale.
	player.GetWorld().SetTimeScale(0);
	player.Wait(2.5f); // after the two seconds in which the light rises
	EXPECT_TRUE(player.HasHeard("13_lobby_chargacha"));
	EXPECT_TRUE(player.Sees("kEpicObjs") && !player.Sees("kLegendObjs"));
	// Four seconds have passed by the end of this wait, and the card must be gone without a touch.
	player.Wait(1.5f);
	EXPECT_EQ(player.Screen<UIUnitJoinPopup>(), nullptr);
}

/// Puddings can be won, too, and are raised, sent to fight and praised like any pupil.
TEST(UnitPictures, EverybodyHasOneForEachOccasion)
{
	Player player;
	// Rows without an icon have no pictures to look for. An empty result means that no picture was
	// found, and the row's ID then tells whose is missing.
	for (const UnitRow* row : player.Info().GameTable->FindAllUnit([](const UnitRow& unit) { return !unit.Icon.empty(); }))
		for (const auto pose : { ePupilPose::Full, ePupilPose::Cheer, ePupilPose::Glad, ePupilPose::Rest, ePupilPose::Offer,
				 ePupilPose::Greet, ePupilPose::Think })
			EXPECT_NE(AddressableMgr::Instance().NewestOf(GetPupilPicture(row->Icon, pose)), "") << row->ID;
}
