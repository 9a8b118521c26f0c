/*
 * Plays the screens for cores, the forge and the bag by taps on a prepared account, and checks
 * that what a screen promises is what the account holds afterwards. A Coach gives units and cores,
 * opens screens and reads their labels; amounts are read before the tap that changes them and
 * compared after it. Other tests call the rules behind the screens directly, with cores chosen so
 * that one rule decides. References from Give and Recruit stay in use across taps and show the new
 * state, while Restart calls for a fresh lookup by uid.
 */
#include "Coach.h"

#include "game/base/Application.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/ProductMessages.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Artifacts.h"
#include "game/ui/artifact/UICoreLevelUpPopup.h"
#include "game/ui/artifact/UIEquipmentDetailPopup.h"
#include "game/ui/artifact/UIForgePopup.h"
#include "game/ui/artifact/UIInventoryPopup.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/SeenMarks.h"
#include "game/ui/research/DispositionLevelUpPopups.h"
#include "game/ui/research/UIAttributeLevelUpPopup.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/unit/UIUnitPopup.h"
#include "tests/support/game/OnlineSetup.h"
#include "tests/support/server/ScriptedServer.h"

#include <set>

static constexpr int kOre = 109001, kAlloy = 109002, kCharm = 110001;

// Takes the place from the selected core, so that must not be null; tests without one call SetData
// themselves. The lambda copies the references, which lets it run after this function has
// returned.
static void OpenEquipment(Coach& coach, const UnitRef& unit, const ArtifactRef& selected)
{
	coach.Open<UIEquipmentDetailPopup>([=](auto& popup) { popup.SetData(unit, selected->TableData->Parts, selected); });
}

static void OpenLevelUp(Coach& coach, const ArtifactRef& artifact)
{
	coach.Open<UICoreLevelUpPopup>([=](auto& popup) { popup.SetData(artifact); });
}

// The panel lies over the screen as long as levels are being added, so its absence marks the end
// of a run.
static void WaitForRun(Coach& coach)
{
	coach.WaitUntil([&] { return !coach.Sees("kBlockBGPanel"); }, "the level-up to end");
}

// Two ways of having nothing to choose: first the account owns no core, which leads to the forge,
// then the one core there is sits on another unit, which leads to the dungeons.
TEST(Artifacts, WhoeverHasNoneIsTakenToWhereTheyAre)
{
	Coach coach(Coach::Rich().Unit(7, 10).With([](GameInfo& info) { info.ArtifactList.clear(); }), "Lobby");
	const UnitRef akane = coach.Info().UnitList[0], kai = coach.Recruit(1);
	const auto open = [&] {
		coach.Open<UIEquipmentDetailPopup>([=](auto& popup) { popup.SetData(akane, eArtifactType::Weapon, nullptr); });
	};
	open();
	coach.Tap("WorkshopBtn");
	coach.WaitForScreen(eScreen::ForgePopup);
	coach.Back();
	coach.Back();
	coach.Dress(kai, coach.Give(101));
	open(); // all that she sees is his
	coach.TakePicture("cores-all-worn");
	coach.Tap("StoreroomBtn");
	coach.WaitForScreen(eScreen::DungeonChapterPopup);
}

TEST(Artifacts, AreForgedWornLevelledLockedAndSoldByTaps)
{
	Coach coach(Coach::Rich().Unit(7, 10).Item(kOre, 500).Item(kAlloy, 50), "Lobby");
	GameInfo& info = coach.Info();
	const size_t before = info.ArtifactList.size();

	coach.Tap("kResearchObj");
	coach.Tap("kForgeObj");
	coach.Tap("ForgePopup/kPlusBtn");
	coach.Tap("ForgePopup/kPlusBtn");
	// Two taps on plus raise the count from 1 to 3, hence three new cores below. The price is read
	// off the button beforehand and taken from the gold, which gives the amount expected after the
	// tap.
	int64_t gold = coach.Gold() - coach.ReadNumber("CreateBtn/kTextLabel");
	coach.Tap("CreateBtn");
	coach.CloseRewards();
	ASSERT_EQ(info.ArtifactList.size(), before + 3);
	EXPECT_EQ(coach.Gold(), gold);
	coach.Back();
	coach.Back();

	coach.Tap("InventoryBtn");
	coach.WaitForScreen(eScreen::InventoryPopup);
	const UnitRef unit = coach.Row("kUnitFList", 0).Find<UICharListSlot>()->Unit;
	coach.Hold("kUnitFList/0", 1.5f);
	coach.WaitForScreen(eScreen::UnitPopup);
	coach.Tap("UnitPopup/kEquipCoreSlotList");
	coach.WaitFor<UIEquipmentDetailPopup>();
	Object& row = coach.Row("kCoreFList", 0);
	const ArtifactRef worn = row.Find<UIItemListSlot>()->Artifact;
	coach.Tap(row);
	// The label shows the present power, and the change beside it what the selected core would
	// add; the sum has to be the power after equipping.
	const int64_t promised = coach.ReadNumber("EquipmentDetailPopup/kPowerLabel") + coach.ReadNumber("kPowerChange");
	EXPECT_GT(promised, unit->GetUnitPower(info));
	coach.Tap("EquipmentDetailPopup/kEquipBtn");
	EXPECT_EQ(unit->GetUnitPower(info), promised);
	coach.Wait(0.3f);
	coach.TakePicture("artifact-worn");

	coach.Tap("EquipmentDetailPopup/kEquipCoreSlotList");
	coach.Tap("kUpgradeBtn");
	const int64_t value = coach.ReadNumber("kAfterValueLabel");
	gold = coach.Gold() - coach.ReadNumber("kLevelUpBtn/kTextLabel");
	coach.Tap("CoreLevelUpPopup/kLevelUpBtn");
	coach.Wait(0.1f);
	coach.TakePicture("artifact-level-up");
	WaitForRun(coach);
	EXPECT_EQ(worn->MainOpt->OptValue, value);
	EXPECT_EQ(coach.Gold(), gold);
	coach.Back();
	EXPECT_EQ(coach.ReadNumber("EquipmentDetailPopup/kPowerLabel"), unit->GetUnitPower(info));
	coach.Back();
	coach.Back();

	coach.Tap(coach.Row("kTabFList", 1));
	// Worn cores stand first, so row 1 holds one that nobody wears. Locked, it must survive the
	// automatic choice and the sale that follow.
	const ArtifactRef locked = coach.Row("kItemFList", 1).Find<UIItemListSlot>()->Artifact;
	coach.Tap("kLockToggle");
	coach.Tap(coach.Row("kItemFList", 1));
	coach.Tap("kLockBtn");
	coach.Tap("kSellToggle");
	coach.Tap("AutoSelectBtn");
	gold = coach.Gold() + coach.ReadNumber("kSellTotalGoldLabel");
	coach.Tap("InventoryPopup/kSellBtn");
	coach.Tap("SellConfirmPopup/ConfirmBtn");
	coach.Settle();
	EXPECT_EQ(coach.Gold(), gold);

	const int capacity = info.UserData.MaxArtifactSlot;
	coach.Tap("InventoryPopup/AddSlotBtn");
	coach.Tap("SlotBuyPopup/kPlusBtn");
	const int64_t added = coach.ReadNumber("kSelectCntLabel");
	gold -= coach.ReadNumber("kCostUnit_1/kTextLabel");
	coach.Tap("Cost1Btn");
	coach.Settle();

	// The uids are noted before the restart, since the references belong to the old state of the
	// account. Two cores remain of those that were there: the worn and the locked one.
	const int64_t wornUid = worn->ArtifactUID, lockedUid = locked->ArtifactUID;
	coach.Restart();
	EXPECT_EQ(coach.Gold(), gold);
	EXPECT_EQ(coach.Info().UserData.MaxArtifactSlot, capacity + added);
	ASSERT_EQ(coach.Info().ArtifactList.size(), 2u);
	EXPECT_EQ(coach.Info().GetArtifactData(wornUid)->Level, 1);
	EXPECT_TRUE(coach.Info().GetArtifactData(lockedUid)->IsLock);
}

TEST(Artifacts, WhoeverFillsOnePlaceComesToTheNextEmptyOne)
{
	Coach coach;
	const UnitRef unit = coach.Recruit(7);
	const ArtifactRef first = coach.Give(102), next = coach.Give(104), second = coach.Give(102);
	OpenEquipment(coach, unit, first);
	// Compares table rows and not the cores themselves, as two cores of 102 compete for the top of
	// the list. After the first is put on, the list moves to the place of 104 by itself; after the
	// second it stays there, with no empty place left that a core would fit.
	for (const ArtifactRef& artifact : { first, next })
	{
		Object& row = coach.Row("kCoreFList", 0);
		EXPECT_EQ(row.Find<UIItemListSlot>()->Artifact->TableData, artifact->TableData);
		coach.Tap(row);
		coach.Tap("kEquipBtn");
		coach.Settle();
	}
	EXPECT_EQ(coach.Row("kCoreFList", 0).Find<UIItemListSlot>()->Artifact, next) << "nothing is left to fill";
}

TEST(Artifacts, ComparisonsWorkOnCopiesAndComeTrue)
{
	Coach coach;
	GameInfo& info = coach.Info();
	const UnitRef unit = coach.Recruit(7);
	coach.Dress(unit, coach.Give(101));
	// Completes the set, breaks it, and replaces a piece with a weaker one
	for (const ArtifactRef& artifact : { coach.Give(102), coach.Give(202), coach.Give(101, 1) })
	{
		// The copy proves that the comparison leaves the unit alone. Then the core is really put
		// on, and the old stats plus the promised changes must equal the new ones, whether a set
		// was completed or broken by it.
		const UnitData before = *unit;
		BattleStats stats = unit->GetAllTotalStats(info);
		const int power = unit->GetUnitPower(info);
		const ArtifactGain change = CompareArtifact(info, *unit, *artifact);
		EXPECT_EQ(unit->EquipArtifacts, before.EquipArtifacts);
		EXPECT_EQ(unit->ActiveArtifactSetList, before.ActiveArtifactSetList);

		coach.Dress(unit, artifact);
		for (size_t i = 0; i < stats.size(); i++)
			stats[i] += change.stats[i];
		EXPECT_EQ(unit->GetAllTotalStats(info), stats);
		EXPECT_EQ(unit->GetUnitPower(info), power + change.power);
	}
}

TEST(Artifacts, EquippingCostsWhatComesOff)
{
	Coach coach;
	GameInfo& info = coach.Info();
	const UnitRef unit = coach.Recruit(7), other = coach.Recruit(1);
	const ArtifactRef theirs = coach.Give(101, 5), theirHelmet = coach.Give(102, 5);
	coach.Dress(unit, coach.Give(201, 2));
	coach.Dress(other, theirs);
	coach.Dress(other, theirHelmet);
	// The day after it is ownDay % 7 + 1, which stays within 1 to 7: 3 becomes 4, and 7 becomes 1.
	// The last case has a foreign day too, yet the missing evolution is what is reported.
	const int ownDay = static_cast<int>(unit->TableData->Disposition);
	info.UnitList.Look(unit->UnitUID)->Evolution = info.GameConfig.UnitRingSlotEvoLevel;
	// Taking off a core given with 2 costs 2'000, one given with 5 costs 10'000. So a swap for a
	// free core is 2'000, taking the helmet for an empty place 10'000, and taking the weapon for a
	// filled one 12'000, the sum of both.
	const struct
	{
		ArtifactRef artifact;
		EquipPlan::eStep step;
		int cost;
	} cases[] = {
		{ coach.Give(102), EquipPlan::PutOn, 0 },
		{ coach.Give(101), EquipPlan::Swap, 2'000 },
		{ theirHelmet, EquipPlan::TakeOver, 10'000 },
		{ theirs, EquipPlan::TakeOver, 12'000 },
		{ coach.Give(90007 + ownDay * 100), EquipPlan::PutOn, 0 },
		{ coach.Give(90007 + (ownDay % 7 + 1) * 100), EquipPlan::WrongDisposition, 0 },
		{ coach.Give(90008 + (ownDay % 7 + 1) * 100), EquipPlan::NeedsEvolution, 0 },
	};
	for (const auto& [artifact, step, cost] : cases)
	{
		const EquipPlan plan = PlanEquip(info, *unit, *artifact);
		EXPECT_EQ(plan.step, step) << artifact->TableID;
		EXPECT_EQ(plan.cost, cost) << artifact->TableID;
	}

	OpenEquipment(coach, unit, theirs);
	coach.Tap("kSelectCompareToggle");
	coach.Wait(0.3f);
	coach.TakePicture("artifact-compare");
	EXPECT_TRUE(coach.Sees("kEquipedEquipmentDetail"));
	// One coin short of the 12'000 from the table above, so nothing may move; with exactly 12'000
	// the core changes hands and no gold is left.
	coach.Books().SetGoods(eGOODSTYPE::GOLD, 11'999);
	coach.Tap("kEquipBtn");
	coach.Tap("YesBtn");
	coach.Settle();
	EXPECT_EQ(theirs->EquipUnitUID, other->UnitUID);
	EXPECT_FALSE(coach.Sees("kEquipedEquipmentDetail"));

	coach.Books().SetGoods(eGOODSTYPE::GOLD, 12'000);
	coach.Tap("kEquipBtn");
	coach.Tap("YesBtn");
	coach.Settle();
	EXPECT_EQ(theirs->EquipUnitUID, unit->UnitUID);
	EXPECT_EQ(coach.Gold(), 0);
}

TEST(Artifacts, ALockedOneIsUnlockedBeforeItCanBeDestroyed)
{
	Coach coach;
	const UnitRef unit = coach.Recruit(7);
	const ArtifactRef artifact = coach.Give(101);
	coach.Dress(unit, artifact);
	coach.Info().ArtifactList.Look(artifact->ArtifactUID)->IsLock = true;
	OpenEquipment(coach, unit, artifact);
	coach.Tap("kUnEquipBtn");
	// The first answer takes off the lock and the core stays; the second round finds it unlocked
	// and destroys it, which is why the two rounds press different buttons.
	for (const bool remains : { true, false })
	{
		coach.Tap("kDestroyBtn");
		coach.Tap(remains ? "MessagePopup/kYesBtn" : "MessagePopup/kLossBtn");
		coach.Settle();
		EXPECT_EQ(coach.Info().GetArtifactData(artifact->ArtifactUID) != nullptr, remains);
		EXPECT_EQ(coach.Sees("EquipmentChangePopup"), remains);
	}
	EXPECT_EQ(unit->EquipArtifacts[0], 0);
}

TEST(Artifacts, AutomaticLevellingEndsAndFreesTheScreen)
{
	Coach coach;
	GameInfo& info = coach.Info();
	// Asks for six levels, lets the given action disturb the run, and returns the level once the
	// screen could be closed again. A run that left its cover behind would fail while waiting or
	// at the close button.
	const auto run = [&](const ArtifactRef& artifact, const std::function<void()>& meanwhile) {
		OpenLevelUp(coach, artifact);
		coach.Tap("kFixToggle");
		coach.TapText("+6");
		coach.Tap("kAutoBtn");
		meanwhile();
		WaitForRun(coach);
		coach.Tap("CoreLevelUpPopup/CloseBtn");
		coach.WaitUntilGone<UICoreLevelUpPopup>();
		return artifact->Level;
	};
	EXPECT_EQ(run(coach.Give(101), [] {}), 6);
	// A stop does not cut off the level that is under way: it is completed, which gives 1, and the
	// next is not begun.
	EXPECT_EQ(run(coach.Give(101), [&] { coach.Tap("kStopBtn"); }), 1);
	EXPECT_EQ(run(coach.Give(101), [&] { coach.PressBack(); }), 1);

	const ArtifactRef refused = coach.Give(101);
	// The core leaves the account during its first level. The reference keeps the object readable,
	// and the run has to end without a further level.
	EXPECT_EQ(run(refused, [&] { info.ArtifactList.Remove(refused->ArtifactUID); }), 1);

	const ArtifactRef poor = coach.Give(101);
	// Enough for the steps from 0 to 1 and from 1 to 2, with 5 left over, so the run ends at 2 and
	// those 5 remain.
	coach.Books().SetGoods(
		eGOODSTYPE::GOLD, GetArtifactLevelUpCost(info, *poor, 0, true) + GetArtifactLevelUpCost(info, *poor, 1, true) + 5);
	EXPECT_EQ(run(poor, [&] { coach.Tap("MessagePopup/kYesBtn"); }), 2); // he was told that it will not suffice
	EXPECT_EQ(coach.Gold(), 5);
}

TEST(Artifacts, EmptyPlacesAreFilledWithTheBestThatNobodyWears)
{
	Coach coach(Coach::Rich());
	const GameInfo& info = coach.Info();
	const UnitRef kai = coach.Recruit(1), akane = coach.Recruit(7);
	const ArtifactRef ofKai = coach.Give(101), helmet = coach.Give(102);
	coach.Dress(kai, ofKai);
	std::vector<ArtifactRef> weapons;
	for (int i = 0; i < 4; i++)
		weapons.push_back(coach.Give(101));
	const ArtifactRef best = *std::ranges::max_element(
		weapons, {}, [&](const ArtifactRef& weapon) { return CompareArtifact(info, *akane, *weapon).power; });
	const int64_t gold = coach.Gold();
	coach.Open<UIEquipmentDetailPopup>([&](auto& screen) { screen.SetData(akane, eArtifactType::NONE, nullptr); });
	coach.Tap("kAutoFillBtn");
	coach.Wait(0.3f);
	EXPECT_EQ(best->EquipUnitUID, akane->UnitUID);
	EXPECT_EQ(helmet->EquipUnitUID, akane->UnitUID);
	EXPECT_EQ(ofKai->EquipUnitUID, kai->UnitUID);
	// Filling empty places takes nothing off, so it is free. The second tap finds them filled and
	// nothing stronger left over.
	EXPECT_EQ(coach.Gold(), gold);
	coach.Tap("kAutoFillBtn");
	coach.WaitForText(Text("Equipment_NothingBetter"));
}

TEST(Artifacts, WhoeverHasFilledTheEmptyPlacesIsOfferedBetterCoresAtOnce)
{
	Coach coach(Coach::Rich());
	const UnitRef akane = coach.Recruit(7);
	const ArtifactRef worn = coach.Give(101, 1), better = coach.Give(101, 6), helmet = coach.Give(102);
	coach.Dress(akane, worn);
	coach.Open<UIEquipmentDetailPopup>([&](auto& screen) { screen.SetData(akane, worn->TableData->Parts, worn); });
	coach.Tap("kAutoFillBtn");
	coach.WaitForScreen(eScreen::EquipmentChangePopup);
	EXPECT_EQ(helmet->EquipUnitUID, akane->UnitUID);
	EXPECT_EQ(worn->EquipUnitUID, akane->UnitUID) << "before he has agreed";
	coach.Tap("EquipmentChangePopup/YesBtn");
	coach.Wait(0.3f);
	EXPECT_EQ(better->EquipUnitUID, akane->UnitUID);
	const int level = better->Level;
	coach.Tap("kUpgradeBtn");
	coach.Tap("CoreLevelUpPopup/kLevelUpBtn");
	WaitForRun(coach);
	EXPECT_GT(better->Level, level) << "the core that he has just agreed to";
}

TEST(Artifacts, OneRunLevelsAllThatAPupilWears)
{
	Coach coach(Coach::Rich());
	const UnitRef akane = coach.Recruit(7);
	const ArtifactRef sword = coach.Give(101), helmet = coach.Give(102), spare = coach.Give(101);
	coach.Dress(akane, sword);
	coach.Dress(akane, helmet);
	OpenLevelUp(coach, spare);
	EXPECT_FALSE(coach.Sees("kOthersToggle")) << "nobody wears it";
	OpenLevelUp(coach, sword);
	coach.Tap("kPlusBtn"); // two levels
	coach.Tap("kOthersToggle");
	coach.TakePicture("core-level-up-all");
	coach.Tap("CoreLevelUpPopup/kAutoBtn");
	WaitForRun(coach);
	// Sword and helmet are on the same unit and rise by two; the spare one has the sword's table
	// id but is worn by nobody and is left at 0.
	EXPECT_EQ(std::tuple(sword->Level, helmet->Level, spare->Level), std::tuple(2, 2, 0));
}

TEST(Artifacts, FourStarsReplaceOneAlsoWhereTheyAddLittleYet)
{
	Coach coach(Coach::Rich().Unit(7, 60));
	const GameInfo& info = coach.Info();
	const UnitRef akane = *std::ranges::find(info.UnitList, 60, &UnitData::Level);
	const ArtifactRef worn = coach.Give(102, 1);
	coach.Dress(akane, worn);
	const ArtifactRef alike = coach.Give(302, 2);
	// A two-star core does not replace the one-star core here. Four stars do, although the
	// assertion below holds the gain under one percent of the unit's power, for example under 100
	// of 10'000.
	ASSERT_TRUE(FindBestOutfit(info, *akane, true).empty());
	const ArtifactRef better = coach.Give(302, 4);
	ASSERT_LT(CompareArtifact(info, *akane, *better).power * 100, akane->GetUnitPower(info));
	EXPECT_EQ(FindBestOutfit(info, *akane, true), std::vector{ better });
}

TEST(Artifacts, PaidLevelsAreNotGivenUpForALittle)
{
	Coach coach(Coach::Rich());
	GameInfo& info = coach.Info();
	const UnitRef akane = coach.Recruit(7);
	const ArtifactRef worn = coach.Give(101, 5), better = coach.Give(101, 5);
	info.ArtifactList.Look(better->ArtifactUID)->MainOpt->OptValue *= 3;
	coach.Dress(akane, worn);
	const int gain = CompareArtifact(info, *akane, *better).power;
	ASSERT_GT(gain * 100, akane->GetUnitPower(info));
	EXPECT_EQ(FindBestOutfit(info, *akane, true), std::vector{ better });
	// Turns the gain into levels, five for each percent and one more: a gain of 200 on a power of
	// 10'000 gives 1 + 500 * 200 / 10'000 = 11. So many levels keep the worn core in its place,
	// though the other one is still named as promising.
	info.ArtifactList.Look(worn->ArtifactUID)->Level = 1 + 500 * gain / akane->GetUnitPower(info);
	EXPECT_TRUE(FindBestOutfit(info, *akane, true).empty());
	EXPECT_EQ(FindPromisingArtifact(info, *akane), better) << "worth the same levels";
}

TEST(Artifacts, AnEmptyPlaceTakesTheCoreThatWillNotBeExchanged)
{
	Coach coach(Coach::Rich().Unit(7, 60));
	GameInfo& info = coach.Info();
	const UnitRef akane = *std::ranges::find(info.UnitList, 60, &UnitData::Level);
	const ArtifactRef few = coach.Give(102, 3), many = coach.Give(302, 5);
	// Makes the core with fewer stars the stronger one for now: the same side values and twice the
	// main value. The one with more stars is still chosen, or the next search could offer to
	// exchange what was just put on.
	ArtifactData& better = *info.ArtifactList.Look(few->ArtifactUID);
	better.SubOptList = many->SubOptList;
	better.MainOpt->OptValue = 2 * many->MainOpt->OptValue; // but not for long
	ASSERT_GT(CompareArtifact(info, *akane, *few).power, CompareArtifact(info, *akane, *many).power);
	EXPECT_EQ(FindBestOutfit(info, *akane, false), std::vector{ many });
	coach.Dress(akane, many);
	EXPECT_TRUE(FindBestOutfit(info, *akane, true).empty());
}

TEST(Artifacts, FillingFindsWholeSetsAndThenOffersBetterCores)
{
	Coach coach(Coach::Rich());
	const GameInfo& info = coach.Info();
	const UnitRef akane = coach.Recruit(7);
	// Index 0 holds the pieces 201 to 204 of one set; index 1 holds 101, 302, 103 and 304, a
	// mixture of two others.
	std::array<std::array<ArtifactRef, 2>, 4> cores; // of a set that needs four, and of others
	for (int slot = 0; slot < 4; slot++)
		cores[static_cast<size_t>(slot)] = { coach.Give(201 + slot), coach.Give(101 + 200 * (slot % 2) + slot) };
	int most = 0;
	// Tries all 16 outfits; bit n of the number picks the core for slot n. Choice 5 is binary
	// 0101, so slots 0 and 2 take the others: 101, 202, 103, 204.
	for (size_t choice = 0; choice < 16; choice++)
	{
		// The trial is on a copy, so the account stays as it is. The active sets are worked out
		// again before the power is read, because they depend on the cores worn.
		UnitData dressed = *akane;
		for (size_t slot = 0; slot < 4; slot++)
			dressed.EquipArtifacts[slot] = cores[slot][choice >> slot & 1]->ArtifactUID;
		SetUnitActiveArtifactSet(info, dressed);
		most = std::max(most, dressed.GetUnitPower(info));
	}
	coach.Open<UIEquipmentDetailPopup>([&](auto& screen) { screen.SetData(akane, eArtifactType::NONE, nullptr); });
	coach.Tap("kAutoFillBtn");
	coach.Wait(0.3f);
	EXPECT_EQ(akane->GetUnitPower(info), most);
	coach.Back();

	const ArtifactRef better = coach.Give(201, 6);
	const int price = GetUnEquipCost(info, 3);
	const int64_t gold = coach.Gold();
	const ArtifactRef worn = GetWornArtifact(info, *akane, better->TableData->Parts); // which a tap on its place selects
	coach.Open<UIEquipmentDetailPopup>([&](auto& screen) { screen.SetData(akane, better->TableData->Parts, worn); });
	coach.Tap("kAutoFillBtn");
	coach.WaitForScreen(eScreen::EquipmentChangePopup);
	coach.TakePicture("better-cores");
	coach.Tap("EquipmentChangePopup/YesBtn");
	coach.Wait(0.3f);
	EXPECT_EQ(better->EquipUnitUID, akane->UnitUID);
	EXPECT_EQ(coach.Gold(), gold - price);
	EXPECT_GT(akane->GetUnitPower(info), most);
	coach.Tap("kAutoFillBtn");
	coach.WaitForText(Text("Equipment_NothingBetter"));
}

TEST(Artifacts, AFreshCoreLeadsToWhomeverItHelps)
{
	Coach coach(Coach::Rich().Unit(1).Unit(7, 30).Unit(12, 20));
	const ArtifactRef cores[] = { coach.Give(101), coach.Give(101) };
	coach.Open<UIInventoryPopup>();
	coach.Tap(coach.Row("kTabFList", 1));
	const auto wearOne = [&] {
		coach.Tap(coach.Row("kItemFList", 1)); // those that are worn stand first
		coach.TakePicture("core-info");
		coach.Tap("CoreInfoPopup/LevelUpBtn");
		coach.WaitForScreen(eScreen::CoreLevelUpPopup);
		coach.Back();
		coach.Tap("CoreInfoPopup/kWearBtn"); // still offered
		coach.Tap("EquipmentDetailPopup/kEquipBtn");
		coach.Wait(0.3f);
		coach.Back();
	};
	wearOne();
	wearOne();
	std::set<int> wearers;
	for (const ArtifactRef& core : cores)
		if (const UnitRef unit = coach.Info().GetUnitData(core->EquipUnitUID))
			wearers.insert(unit->TableID);
	EXPECT_EQ(wearers, (std::set{ 7, 12 })) << "the strongest, then the next who has none";
	coach.Tap(coach.Row("kItemFList", 1));
	EXPECT_FALSE(coach.Sees("kWearBtn"));
}

TEST(Artifacts, ADoubleTapAnswersNoQuestion)
{
	Coach coach(Coach::Rich().Goods(eGOODSTYPE::GOLD, 400'000).Unit(7));
	const ArtifactRef core = coach.Give(101);
	OpenLevelUp(coach, core);
	coach.TapText("+12");
	// The second tap falls on the question that the first has opened. It must not be taken for a
	// yes, so the level is still 0 afterwards.
	coach.DoubleTap("kAutoBtn");
	EXPECT_TRUE(coach.Sees("MessagePopup/kYesBtn"));
	EXPECT_EQ(core->Level, 0);
	coach.Back();
	coach.Back();

	coach.Open<UIUnitPopup>();
	coach.DoubleTap("UnitPopup/LockBtn");
	// One, and not none: the second tap must not undo the lock that the first has set.
	EXPECT_EQ(std::ranges::count_if(coach.Info().UnitList, &UnitData::IsLock), 1);
}

TEST(Artifacts, ARefusedRequestTakesNothingAndFreesTheScreen)
{
	ScriptedServer server;
	AllowErrors("110048");
	Player player(OnlineSetup(server));
	SignInToLobby(player);

	GameInfo& info = player.Info();
	LocalAccount::Counters uids;
	Ledger books(info, uids);
	info.UserData.MaxArtifactSlot = info.UserData.MaxUnitSlot = 100;
	books.SetGoods(eGOODSTYPE::GOLD, 1'000'000);
	for (const int item : { kOre, kAlloy, 107001, 108001 })
		books.AddItem(item, 100);
	const UnitRef unit = info.GetUnitData(books.AddUnit(7, 1));
	const ArtifactRef core = info.GetArtifactData(books.AddArtifactData(101, 3, 3).ArtifactUID);
	const auto goods = info.UserData.Goods;

	// Each case names the request to refuse, how to open the screen that sends it and the taps
	// that lead there. The last tap also serves as the name of the case in a failure.
	const struct
	{
		uint16_t request;
		std::function<void()> open;
		std::vector<const char*> taps;
	} cases[] = {
		{ LobbyC2S::ReqProductForge, [&] { player.Open<UIForgePopup>(); }, { "CreateBtn" } },
		{ ProductC2S::ReqArtifactLvUp, [&] { player.Open<UICoreLevelUpPopup>([&](auto& popup) { popup.SetData(core); }); },
			{ "kAutoBtn" } },
		{ ProductC2S::ReqArtifactEquip,
			[&] { player.Open<UIEquipmentDetailPopup>([&](auto& popup) { popup.SetData(unit, eArtifactType::NONE, core); }); },
			{ "kEquipBtn" } },
		{ LobbyC2S::ReqUnitSetState, [&] { player.Open<UIInventoryPopup>(); }, { "kLockToggle", "kUnitFList/0", "kLockBtn" } },
		{ ProductC2S::ReqUserSlotCountUp, [&] { player.Open<UISlotBuyPopup>(); }, { "Cost1Btn" } },
		{ LobbyC2S::ReqUnitAttrStatLv, [&] { player.Open<UIAttributeLevelUpPopup>(); }, { "kAttriStatSlotArr", "kLevelUpBtn" } },
		{ LobbyC2S::ReqUnitDispoStatLv, [&] { player.Open<UIDispositionLevelUpDetailPopup>(); },
			{ "kBtnObjArr", "kUpgradeBtn" } },
	};
	for (const auto& [request, open, taps] : cases)
	{
		SCOPED_TRACE(taps.back());
		server.Refuse(request, 110048);
		open();
		const Ref<FComponent> screen = FManager::Instance().GetLastActiveUI();
		for (const char* path : taps)
			player.Tap(path);
		player.Wait(1);
		// One, so a refusal is not followed by a silent second attempt.
		EXPECT_EQ(server.CountOf(request), 1);
		EXPECT_EQ(info.UserData.Goods, goods);
		if (player.Sees("SystemMessageUnit"))
			player.TapText(Text("Confirm"));
		player.Settle();
		ASSERT_EQ(FManager::Instance().GetLastActiveUI(), screen.Get());
		constexpr int kMostSteps = 2; // the bag first ends the choice of what to lock
		for (int step = 0; step < kMostSteps && FManager::Instance().GetLastActiveUI() == screen.Get(); step++)
		{
			player.PressBack();
			player.Settle();
		}
		EXPECT_NE(FManager::Instance().GetLastActiveUI(), screen.Get());
	}
}

TEST(Forge, CountsFollowMaterialsAndCharms)
{
	Coach coach(Coach::Rich().Item(kOre, 5'000).Item(kAlloy, 50).Item(kCharm, 2));
	const ItemNeed scarce[] = { { kOre, 2'000 }, { kCharm, 0 } }, lacking[] = { { kOre, 9'000 } };
	// 5'000 ore at 2'000 apiece make 2, and a need of 0 sets no limit and must not be divided by.
	// Where the stock does not suffice for one, the count is still 1.
	EXPECT_EQ(GetMaxForgeCount(coach.Info(), scarce), 2);
	EXPECT_EQ(GetMaxForgeCount(coach.Info(), lacking), 1);
	// Halves go to the even number: 0.625 * 4 = 2.5 gives 2 and 0.875 * 4 = 3.5 gives 4. The far
	// left is raised from 0 to 1.
	EXPECT_EQ(GetSliderCount(0.625f, 4), 2);
	EXPECT_EQ(GetSliderCount(0.875f, 4), 4);
	EXPECT_EQ(GetSliderCount(0, 4), 1);

	coach.Open<UIForgePopup>();
	coach.Tap("kMaxBtn");
	EXPECT_TRUE(coach.SeesText(Text("ArtifactsCreate_CreateCnt", 10)));
	// Forging with charms uses one for each core, so the 2 in stock bring the count of 10 down to
	// 2.
	coach.Tap("kCharmToggle");
	const size_t before = coach.Info().ArtifactList.size();
	coach.Tap("CreateBtn");
	EXPECT_FALSE(coach.CanTap("CreateBtn"));
	coach.CloseRewards();
	EXPECT_EQ(coach.Info().ArtifactList.size(), before + 2);
	EXPECT_EQ(coach.Items(kCharm), 0);
	EXPECT_FALSE(coach.Sees("kCharmEffectObj"));

	// The last set has no weekday of its number, and a material runs out.
	coach.Books().RemoveItem(kAlloy, coach.Items(kAlloy));
	coach.Tap(coach.Row("kOptionFList", 7));
	coach.Tap(coach.Row("kForgeFList", 9));
	coach.Tap("CreateBtn");
	coach.Settle();
	EXPECT_EQ(coach.Info().ArtifactList.size(), before + 2);
}

TEST(Forge, ANewCoreLeadsToWhoeverCanWearIt)
{
	Coach coach(
		Coach::Rich().Unit(7, 10).Item(kOre, 500).Item(kAlloy, 50).With([](GameInfo& info) { info.ArtifactList.clear(); }));
	coach.Open<UIForgePopup>();
	coach.Tap("CreateBtn");
	coach.WaitFor("RewardGetPopup/kWearBtn");
	coach.TakePicture("forge-result");
	coach.Tap("RewardGetPopup/kWearBtn");
	coach.WaitForScreen(eScreen::EquipmentDetailPopup);
	coach.Tap("kEquipBtn");
	coach.Wait(0.3f);
	EXPECT_GT(coach.Info().ArtifactList[0]->EquipUnitUID, 0);
}

TEST(Forge, EveryPlaceNamesTheMainStatsThatItsCoresGet)
{
	Coach coach;
	for (int tableId = 101; tableId <= 106; tableId++)
		for (int i = 0; i < 8; i++)
		{
			const ArtifactRef core = coach.Give(tableId);
			const std::string named = GetMainStatText(coach.Info(), core->TableData->Parts);
			EXPECT_NE(named.find(GetArtifactOptName(coach.Info(), *core->MainOpt)), std::string::npos) << named;
		}
}

TEST(Forge, AsksBeforeItOverfillsTheCabinetAndLosesNothing)
{
	Coach coach(Coach::Rich().Item(kOre, 500).Item(kAlloy, 50));
	GameInfo& info = coach.Info();
	const size_t before = info.ArtifactList.size();
	// Room for one more, while the two taps on plus ask for three; hence the 1 and the 3 in the
	// question.
	info.UserData.MaxArtifactSlot = static_cast<int>(before) + 1;
	coach.Open<UIForgePopup>();
	coach.Tap("kPlusBtn");
	coach.Tap("kPlusBtn");
	const int64_t ore = coach.Items(kOre);
	// The ore is checked at the start of the second round too, which shows that No has cost
	// nothing. Yes then makes all three, two beyond the limit, and after that the forge refuses
	// with another message.
	for (const char* answer : { "kNoBtn", "kYesBtn" })
	{
		EXPECT_EQ(coach.Items(kOre), ore);
		coach.Tap("CreateBtn");
		coach.WaitForText(Text("Popup_ArtifactOverfull", 1, 3));
		coach.TakePicture("forge-overfull");
		coach.Tap(answer);
	}
	coach.CloseRewards();
	EXPECT_EQ(info.ArtifactList.size(), before + 3);
	coach.Tap("CreateBtn");
	coach.WaitForText(Text("Popup_ArtifactSlotPlusNotice"));
}

TEST(Inventory, OnlyWhatWasInViewIsNoLongerNew)
{
	Coach coach;
	GameInfo& info = coach.Info();
	for (int i = 0; i < 80; i++)
		coach.Give(101);
	coach.Open<UIInventoryPopup>();
	coach.Back();
	EXPECT_EQ(info.NewCoreList.size(), 80u) << "on a tab that was not opened";

	const auto openCores = [&coach] {
		coach.Open<UIInventoryPopup>([](auto& popup) { popup.SetData(eInventoryTabType::Core); });
	};
	openCores();
	coach.Back();
	// What the first view showed is struck off and the rest is kept, more than 20 of 80. The red
	// dot goes out all the same, so it does not depend on the list being empty.
	const size_t left = info.NewCoreList.size();
	EXPECT_GT(left, 20u);
	EXPECT_LT(left, 80u);
	EXPECT_FALSE(HasNews(info.NewCoreList)) << "a red dot must not call again for what he has left";
	openCores();
	for (int i = 0; i < 80; i += 5)
		coach.Row("kItemFList", i);
	coach.Back();
	EXPECT_TRUE(info.NewCoreList.empty());

	const int64_t sold = coach.Give(101)->ArtifactUID;
	EXPECT_TRUE(HasNews(info.NewCoreList));
	// The core goes while it is still marked as new, so no row can strike it off; opening the bag
	// has to do it.
	info.ArtifactList.Remove(sold);
	coach.Open<UIInventoryPopup>();
	coach.Back();
	EXPECT_TRUE(info.NewCoreList.empty()) << "or its red dot would stay for ever";
}

TEST(Inventory, NothingProtectedOrOutOfSightIsSold)
{
	Coach coach;
	GameInfo& info = coach.Info();
	info.ArtifactList.clear();
	const ArtifactRef worn = coach.Give(101), locked = coach.Give(101), hidden = coach.Give(102), sold = coach.Give(101);
	coach.Dress(coach.Recruit(7), worn);
	info.ArtifactList.Look(locked->ArtifactUID)->IsLock = true;
	coach.Open<UIInventoryPopup>([](auto& popup) { popup.SetData(eInventoryTabType::Core); });
	coach.Tap("kSellToggle");
	for (int i = 0; i < 4; i++)
		coach.Tap(coach.Row("kItemFList", i));
	// Four taps select two: the worn and the locked core refuse.
	EXPECT_EQ(coach.Read("kSellSelectLabel"), "2/50");

	// Shows weapons alone, by the one bit of their part. The helmet selected before is now out of
	// sight and drops out of the sale, so of the two selected cores one is sold.
	info.InvenCoreFilter.CorePartType() = static_cast<eFilter>(1 << static_cast<int>(eArtifactType::Weapon));
	coach.Tap("kOrderToggle");
	coach.Tap("kSellBtn");
	coach.Tap("SellConfirmPopup/ConfirmBtn");
	coach.Settle();
	EXPECT_EQ(info.ArtifactList.Items(), (std::vector{ worn, locked, hidden }));
}

static void TapAllUnits(Coach& coach)
{
	for (size_t i = 0; i < coach.Info().UnitList.size(); i++)
		coach.Tap(coach.Row("kUnitFList", static_cast<int>(i)));
}

TEST(Inventory, ALockedUnitSurvivesTheSaleOfAllOthers)
{
	Coach coach(Coach::Rich().Unit(7).Unit(12));
	coach.Open<UIInventoryPopup>();
	const UnitRef kept = coach.Row("kUnitFList", 1).Find<UICharListSlot>()->Unit;
	coach.Tap("kLockToggle");
	coach.Tap(coach.Row("kUnitFList", 1));
	coach.Tap("kLockBtn");
	coach.Tap("kSellToggle");
	TapAllUnits(coach);
	const int64_t gold = coach.Gold() + coach.ReadNumber("kSellTotalGoldLabel");
	coach.Tap("InventoryPopup/kSellBtn");
	coach.Tap("SellConfirmPopup/ConfirmBtn");
	coach.Settle();
	// The locked unit is the one that remains, so this sale is allowed; with nothing locked the
	// same taps are turned down, as the test of the last unit shows.
	EXPECT_EQ(coach.Info().UnitList.Items(), std::vector{ kept });
	EXPECT_EQ(coach.Gold(), gold);
}

TEST(Inventory, TheBackKeyEndsASaleBeforeItClosesTheBag)
{
	Coach coach(Coach::Rich().Unit(7));
	coach.Open<UIInventoryPopup>();
	coach.Tap("kSellToggle");
	coach.Tap(coach.Row("kUnitFList", 0));
	coach.PressBack();
	coach.WaitUntil([&] { return !coach.CanTap("InventoryPopup/kSellBtn"); }, "the sale to end");
	ASSERT_TRUE(coach.Screen<UIInventoryPopup>());
	coach.PressBack();
	coach.WaitUntilGone<UIInventoryPopup>();
}

TEST(Inventory, TheLastUnitStays)
{
	Coach coach(Coach::Rich().Unit(7));
	const size_t count = coach.Info().UnitList.size();
	coach.Open<UIInventoryPopup>();
	coach.Tap("kSellToggle");
	TapAllUnits(coach);
	coach.Tap("kSellBtn");
	coach.WaitForText(Text("UnitSell_Error_SlotEmpty"));
	EXPECT_EQ(coach.Info().UnitList.size(), count);
}

TEST(Inventory, SelectionsKeepTheirLimitAndTheOrderOfTaps)
{
	std::vector<std::shared_ptr<const int>> list;
	for (int i = 0; i < 6; i++)
		list.push_back(std::make_shared<int>(i));
	Selection<int> selection;
	// Traced with a limit of 3: 5 goes in, and the filling adds 0 and 2 and has no room for 3.
	// Another 3 is refused, while tapping 5 takes it out even of a full list. That leaves 0 and 2,
	// so 2 is number 2, counted from 1.
	selection.Toggle(list[5], 3);
	selection.Fill({ list[0], list[2], list[3] }, 3);
	EXPECT_EQ(selection.Items(), (std::vector{ list[5], list[0], list[2] }));
	EXPECT_FALSE(selection.Toggle(list[3], 3));
	EXPECT_TRUE(selection.Toggle(list[5], 3));
	EXPECT_EQ(selection.NumberOf(list[2]), 2);
}
