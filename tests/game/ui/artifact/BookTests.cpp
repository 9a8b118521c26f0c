/*
 * Plays through the book's pages by tapping as a player would, then checks what the labels show
 * against GameInfo and the game's tables. Each test starts from an account built for its case, and
 * the Coach is the way in to both the screens and the data. The helpers at the top carry the
 * shared routes: finding a unit's page from the list, skipping a story, and going into a preview
 * battle and back to the lobby. Their steps depend on the screen the test has already reached.
 */
#include "Coach.h"

#include "game/base/Application.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/characters/model/LobbyUnit.h"
#include "game/rules/UnLock.h"
#include "game/state/UnitStatSheet.h"
#include "game/ui/book/BookDetailPopups.h"
#include "game/ui/book/BookListPopups.h"
#include "game/ui/book/BookRelationPopups.h"
#include "game/ui/book/UIBookPopup.h"
#include "game/ui/book/UIBookScenarioRecordPopup.h"
#include "game/ui/stages/CampaignPopups.h"

static std::string NameOf(Coach& coach, int unitId) { return Text(coach.Info().GameTable->FindUnit(unitId)->Name); }

// Expects the unit list to be open or opening. The row is the unit's index in GetBookUnits, so
// this works only while the list shows that same order unfiltered; an id that isn't in the book
// would give an index one past the last row.
static void OpenPageOf(Coach& coach, int unitId)
{
	const std::vector<const UnitRow*> units = GetBookUnits(coach.Info());
	const auto place = static_cast<int>(std::ranges::find(units, unitId, &UnitRow::ID) - units.begin());
	coach.WaitFor<UIBookUnitPopup>();
	coach.Tap(*coach.Row("kBookFList", place).FindBelow("kUnitSlot"));
	coach.WaitFor<UIBookUnitDetailPopup>();
}

static void SkipStory(Coach& coach)
{
	coach.WaitFor("StoryPopup/SkipBtn");
	coach.Wait(1);
	coach.Tap("StoryPopup/SkipBtn");
	coach.Tap("StorySkipPopup/ConfirmBtn");
}

static void WatchPreviewAndLeave(Coach& coach)
{
	coach.Tap("MessagePopup/kYesBtn");
	// Loading a battle can take far longer than a popup. The value isn't put back, so later waits
	// in the same test are as patient.
	coach.patience = 120;
	// Leaving starts only once the battle waits for a choice; Find() comes first because there may
	// be no manager yet.
	coach.WaitUntil([] { return BattleManager::Find() && BattleManager::Find()->IsWaitingForChoice(); }, "the first turn");
	coach.Tap("PauseBtn");
	coach.Tap("LeaveBtn");
	coach.WaitUntil([] { return Application::Instance().SceneType == eSceneType::Lobby; }, "the lobby");
}

TEST(Book, LeadsToWhereAMissingPupilCanBeHad)
{
	constexpr int kSuzu = 8, kArenaLevel = 8;
	// One level short of kArenaLevel, so the market's entry must answer with the unlock text for
	// level 8, while recruiting is open already.
	Coach coach(Account().Level(kArenaLevel - 1).Unit(7), "Lobby");
	UIBookUnitDetailPopup::Open(kSuzu, { coach.Info().GameTable->FindUnit(kSuzu) });
	coach.Tap("DetailBtn");
	coach.TapText(Text("Acquisition_MarketPopup_2"));
	coach.WaitForText(GetUnLockString(coach.Info(), EnumName(eUnLockType::UnLock_Rank), kArenaLevel, true));
	coach.TakePicture("book-places");
	coach.TapText(Text("Lobby_Recruit"));
	coach.WaitFor("RecruitPopup");
}

TEST(Book, SaysWhoseFragmentsAreComplete)
{
	constexpr int kHaru = 4;
	// The pieces go straight into the local server's ledger, so unit 4 is complete without being
	// owned, and the button offers recruiting.
	Coach coach(
		Account().Unit(7).With([](GameInfo&) { NetLocalSvr::Instance().GetLedger().AddUnitPieceData(kHaru, 100); }), "Lobby");
	UIBookUnitDetailPopup::Open(kHaru, { coach.Info().GameTable->FindUnit(kHaru) });
	coach.WaitFor<UIBookUnitDetailPopup>();
	EXPECT_EQ(coach.Read("DetailBtn"), Text("ItemInfo_Recruit"));
	coach.Tap("DetailBtn");
	coach.WaitUntil([&] { return coach.CanTap("RecruitPopup/kRecruitBtn"); }, "Haru, who is ready");
}

TEST(Book, GivesTheMaxLevelRewardOnceAndPreviewsSkills)
{
	Coach coach(Coach::Rich().Unit(7, 1).Unit(7, 60), "Lobby");
	const auto gems = [&] { return GetHaveCount(coach.Info(), eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::CASH)); };
	const int64_t before = gems();
	coach.Tap("BookBtn");
	coach.WaitFor("kCharacter_Notice");
	coach.Tap("CharacterBtn");
	OpenPageOf(coach, 7);
	const int64_t promised = coach.ReadNumber("kLvMaxRewardSlot/kCountLabel");
	// The second pass taps the same slot again and expects the same total: with 1,000 gems and 50
	// promised, both passes must read 1,050. The promise is read beforehand, as the label may
	// change once it is paid.
	for (int i = 0; i < 2; i++)
	{
		coach.Tap("kLvMaxRewardSlot");
		coach.Wait(1.2f);
		coach.Back();
		EXPECT_EQ(gems(), before + promised);
	}

	// The filter hides her when the player comes back.
	coach.Info().BookUnitFilter.Rarity() = static_cast<eFilter>(1 << 1);
	coach.Tap("PreviewBtn");
	WatchPreviewAndLeave(coach);
	// The page must come back by itself after the battle, still on unit 7 although the filter set
	// above leaves her out of the list.
	coach.WaitFor<UIBookUnitDetailPopup>();
	EXPECT_EQ(coach.Read("BookUnitDetailPopup/Profile/kNameLabel"), NameOf(coach, 7));
	coach.Back();
	coach.WaitFor<UIBookUnitPopup>();
}

TEST(Book, ARelationsStoryBringsItsRewardAndItsSkillCanBeWatched)
{
	Coach coach(Coach::Rich().Unit(7).Unit(21).Unit(1).Unit(3), "Lobby");
	const auto order = [&] {
		std::vector<int> ids;
		for (const RelationRef& relation : GetBookRelations(coach.Info()))
			ids.push_back(relation->Id);
		return ids;
	};
	coach.Tap("BookBtn");
	coach.Tap("RelationBtn");
	coach.WaitFor<UIBookRelationPopup>();
	coach.Tap(coach.Row("kRelaitonFList", 2));
	coach.WaitFor<UIBookRelationDetailPopup>();
	EXPECT_FALSE(coach.CanTap("kStoryOnBtn"));
	coach.Back();

	coach.Tap(coach.Row("kRelaitonFList", 0));
	coach.Tap("kStoryOnBtn");
	SkipStory(coach);
	coach.CloseRewards();
	// Relation 1, once its story is watched, moves behind the other six, so the first row now
	// belongs to relation 2.
	EXPECT_EQ(order(), (std::vector{ 2, 3, 4, 5, 6, 7, 1 }));

	coach.Tap("kRelaitonFList/PreviewBtn");
	WatchPreviewAndLeave(coach);
	coach.WaitFor<UIBookRelationPopup>();
}

TEST(Book, TheHubShowsTheBonusThatUnitsHave)
{
	Coach coach(Account::Seasoned());
	const BookBonus bonus = GetBookBonus(coach.Info());
	const UnitStats stats = UnitStatSheet(coach.Info()).Of(*coach.Info().UnitList[0]);
	// Without a bonus both sides of the checks below could be zero and would agree without proving
	// anything.
	ASSERT_GT(bonus.atk, 0);
	// Bonuses are in thousandths: own HP of 2,000 with a bonus of 50 gives 100. The tolerance of 1
	// leaves room for rounding.
	EXPECT_NEAR(stats.From(eStatSource::Book)[0], stats.own[0] * bonus.hp / 1000.0, 1);
	EXPECT_NEAR(stats.From(eStatSource::Book)[1], stats.own[1] * bonus.atk / 1000.0, 1);
}

TEST(Book, OnlyACompleteClassHasTheLastBonus)
{
	Coach coach;
	coach.Open<UIBookMaxBonusPopup>([](auto& popup) { popup.SetData(eClassType::Class_ATK); });
	// Row 9 stops at 99%, so a complete class has row 10 to itself.
	EXPECT_EQ(coach.ReadAll(coach.Row("kBonusSlotList", 9)).front(), "90% ~ 99%");
	EXPECT_EQ(coach.ReadAll(coach.Row("kBonusSlotList", 10)).front(), "100%");
}

TEST(Book, PagesGoRoundAndLeadToTheWeaponAndTheViewer)
{
	Coach coach(Coach::Rich().Unit(7));
	const std::vector<const UnitRow*> units = GetBookUnits(coach.Info());
	coach.Open<UIBookUnitPopup>();
	OpenPageOf(coach, units.front()->ID);
	// Left of the first unit comes the last one.
	coach.Tap("kArrowLeft");
	EXPECT_EQ(coach.Read("Profile/kNameLabel"), Text(units.back()->Name));
	coach.Back();

	OpenPageOf(coach, 7);
	const auto showsModel = [] {
		return LobbyUnitManager::Instance().Unit() && LobbyUnitManager::Instance().Unit()->Owner().IsActive();
	};
	coach.Tap(coach.Row("kWeaponFList", 0));
	coach.Tap("WeaponInfoPopup/BookBtn");
	coach.WaitFor<UIBookWeaponDetailPopup>();
	EXPECT_FALSE(coach.Sees("BookWeaponDetailPopup/kArrowLeft"));
	coach.Tap("kWeaponSwitchToggle");
	coach.WaitUntil(showsModel, "the weapon's owner");
	coach.TakePicture("book-weapon-owner");
	coach.Back();
	// The weapon's page used the model too, so the unit's page has to bring it back on return.
	coach.WaitUntil(showsModel, "the model after the weapon's page");
	coach.Tap("ViewBtn");
	coach.WaitForScreen(eScreen::UnitViewPopup);
	coach.Back();
	coach.WaitUntil(showsModel, "the model after the viewer");
}

TEST(Book, WhoeverWasLookedAtIsNotNewAnyMore)
{
	Coach coach(Coach::Rich().With([](GameInfo& info) {
		for (const UnitRow* unit : GetBookUnits(info))
			NetLocalSvr::Instance().GetLedger().AddUnit(unit->ID, 1);
	}));
	const std::vector<const UnitRow*> units = GetBookUnits(coach.Info());
	const auto isNew = [&](const UnitRow* unit) { return std::ranges::count(coach.Info().NewBookUnitList, unit->ID) > 0; };
	coach.Open<UIBookUnitPopup>();
	ASSERT_TRUE(isNew(units.front()) && isNew(units.back()));
	OpenPageOf(coach, units.front()->ID);
	// Paging with the arrow must count as looking, just like opening from the list; this reaches
	// the last unit, which is checked below.
	coach.Tap("kArrowLeft");
	coach.Back();
	coach.WaitFor<UIBookUnitPopup>();
	EXPECT_FALSE(coach.Row("kBookFList", 0).FindBelow("kNewObj")->IsActive());
	EXPECT_FALSE(isNew(units.front()) || isNew(units.back()));
	EXPECT_TRUE(isNew(coach.Info().GameTable->FindUnit(2))) << "further down than he has looked";
}

TEST(Book, OnlyStoriesThatWereReachedAreReplayed)
{
	Coach coach(Coach::Rich().ClearedChapters(1), "Lobby");
	coach.Tap("BookBtn");
	coach.Tap("RecordBtn");
	coach.WaitFor<UIBookScenarioRecordPopup>();
	// Rows count from 0: with one chapter cleared, row 2 is chapter 3 and still shut, while row 1
	// is chapter 2, open but with its epilogue not yet reached.
	coach.Tap(coach.Row("kChapterFList", 2));
	coach.WaitForText(Text("Recording_ChapterOpensWith", 3, 1));
	coach.Tap(coach.Row("kChapterFList", 1));
	coach.Wait(0.3f);
	coach.TapText(Text("Book_Epilogue"));
	coach.WaitForText(Text("Recording_OnAckChapterUnlock", 2, 6));

	coach.Tap("kStoryBtn");
	SkipStory(coach);
	coach.WaitUntil([&] { return coach.CanTap("kStoryBtn"); }, "the record");

	coach.Tap(coach.Row("kChapterFList", 0));
	coach.Wait(0.3f);
	coach.TapText("1-3");
	coach.Wait(0.3f);
	const std::string firstWords = coach.Read("kChapterDescLabel");
	coach.Tap("kStoryBtn");
	// The description has to end with the spoken line after a colon: "Haru: Good morning" fits a
	// talk label of "Good morning", but not one that holds only "Good".
	coach.WaitUntil(
		[&] { return coach.Sees("kTalkLabel") && firstWords.ends_with(": " + coach.Read("kTalkLabel")); }, firstWords);
}
