/*
 * Plays the lobby as a user would, through taps, drags and the back key, and compares what is seen
 * and heard with the texts, tables and save data behind it. Most tests build their own player from
 * InLobby, act on it and read the result from the screen or from Stage(). The edit tests follow an
 * arrangement from the list rows into the current theme data and, after a restart, out of the save
 * again. Models load over several frames, so checks come after a wait or a settle.
 */
#include "LobbyPlayer.h"

#include "engine/device/Input.h"
#include "engine/widget/UIKit.h"
#include "game/base/FSaveData.h"
#include "game/core/AppMgr.h"
#include "game/rules/LobbyPlaces.h"
#include "game/rules/UnLock.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/lobby/edit/UILobbyEditPopup.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/lobby/scenery/GyroController.h"
#include "game/ui/lobby/scenery/LobbyThema.h"
#include "tests/support/game/Sight.h"

#include <sys/mman.h>
#include <unistd.h>

/// On a day when a pass and an event run.
static PlayerSetup InLobby(Account account = Account::Seasoned())
{
	return { .account = std::move(account), .scene = "Lobby", .now = DateTime(2027, 3, 6, 12) };
}

TEST(Lobby, PupilsGreetReactAndSpeak)
{
	Player player(InLobby());
	player.WaitForText(Text(Format("lobby_Touch_{0}_1", Place(0).TID)));
	EXPECT_TRUE(player.HasHeard("lobby_greeting1"));
	player.Wait(0.5f);
	player.TakePicture("lobby-greeting");
	player.Wait(6);
	EXPECT_FALSE(player.Sees("kCharTalkUnit"));
	player.TakePicture("lobby-terrace");

	// Kept as a reference through all six touches, which works because nothing in the loop
	// exchanges the models.
	const AniEvent& body = *Stage().FindModel(Place(1).TID)->GetAniEvent();
	std::string last;
	for (int touch = 0; touch < 6; ++touch)
	{
		TouchPupil(player, 1);
		const std::string line = player.Read("kCharVoiceDescLabel");
		EXPECT_NE(body.curAniType(), eAnimation::LobbyIdle01);
		// The exchange stores the new line and hands back the one before it, so two neighbouring
		// touches must differ. The first is compared with an empty string.
		EXPECT_NE(line, std::exchange(last, line));
		TouchPupil(player, 1);
		EXPECT_EQ(player.Read("kCharVoiceDescLabel"), line) << "a reacting pupil is not interrupted";
		// The next round needs the idle back, since a touch during the reaction changes nothing.
		player.WaitUntil([&] { return body.curAniType() == eAnimation::LobbyIdle01; }, "the idle");
	}

	Stage().ChangeLobbyUnitAnim(0, eAnimation::Sleep);
	TouchPupil(player, 0);
	// A sleeper has a text of its own, and kCharVoiceSpr stays away with it.
	EXPECT_EQ(player.Read("kCharVoiceDescLabel"), Text("lobby_Touch_Sleep"));
	EXPECT_FALSE(player.Sees("kCharVoiceSpr"));

	// Without dialogue the bubble has to stay hidden while the voice is still heard.
	FSaveData::Instance().SetValue(eSAVETYPE::LOBBY_DIALOGUE, false);
	TouchPupil(player, 2);
	player.Wait(0.2f);
	EXPECT_FALSE(player.Sees("kCharTalkUnit"));
	EXPECT_TRUE(player.HasHeard(Format("/{0}_lobby_greeting", Place(2).TID)));
}

TEST(Lobby, TheSpeechOfOneHidesNobodyWhoNaps)
{
	Player player(InLobby());
	player.Wait(7); // for the greeting
	for (size_t place = 0; place < 4; place++)
	{
		Stage().ChangeLobbyUnitAnim(place, eAnimation::Sleep);
		player.Wait(4); // for the idle
		// Somebody other than the sleeper must speak: pupil 1 when place 0 naps, otherwise pupil
		// 0.
		TouchPupil(player, place == 0 ? 1 : 0);
		const Object& head = *Stage().FindModel(Place(place).TID)->GetBoneByName("Bip001 Head");
		// A point 0.3 below the head bone, in screen pixels like the bubble's box, so that the two
		// can be compared.
		const Vec2 chest(Camera::FindMain(head.GetWorld())->WorldToScreen(head.Position() - Vec3(0, 0.3f, 0)));
		const Rect box =
			head.GetWorld().Get<UIEvents>().PixelsOf(*player.Find("kCharTalkUnit")->FindBelow("Paper")->Find<Widget>());
		EXPECT_FALSE(box.Contains(chest)) << "of place " << place;
		// Woken again, so that the next round has a single sleeper and pupil 0 can speak.
		Stage().ChangeLobbyUnitAnim(place, eAnimation::LobbyIdle01);
	}
}

TEST(Lobby, PupilsSpeakOfTheHourAndTheLastLesson)
{
	constexpr int kKai = 1;
	PlayerSetup setup = InLobby();
	// Noon and eleven hours make 23:00, late enough for the night line.
	setup.now = setup.now.AddHours(11);
	Player player(std::move(setup));
	// The stage alone is filled in, and the line awaited for such a result is the one about a lost
	// lesson.
	player.Info().BattleResultData.StageID = 101001;
	const int place = Place(0).TID == kKai ? 0 : 1;
	ASSERT_EQ(Place(place).TID, kKai);
	std::set<std::string> awaited = { Text("lobby_Night_1"), Text("lobby_Lost_1") };
	// Which line a touch brings is not fixed, so up to 40 touches are allowed. Other lines erase
	// nothing, and the loop ends early once both have been read.
	for (int touch = 0; touch < 40 && !awaited.empty(); ++touch)
	{
		player.Wait(4); // for the idle
		TouchPupil(player, place);
		awaited.erase(player.Read("kCharVoiceDescLabel"));
	}
	EXPECT_TRUE(awaited.empty());
}

TEST(Lobby, GreetsWithAnotherSentenceAtEachReturn)
{
	Player player(InLobby());
	constexpr size_t kPupils = 4;
	for (size_t visit = 0; visit <= kPupils; visit++)
	{
		player.WaitForText(Text(Format("lobby_Touch_{0}_{1}", Place(visit % kPupils).TID, visit < kPupils ? 1 : 3)));
		player.Restart();
	}
}

TEST(Lobby, PupilsWishAHappyNewYearOnItsFirstDays)
{
	for (const int day : { 1, 3, 4 })
	{
		PlayerSetup setup = InLobby();
		setup.now = DateTime(2027, 1, day, 12);
		Player player(std::move(setup));
		// The 1st and the 3rd are still New Year, the 4th already brings the ordinary greeting.
		player.WaitForText(Text(Format(day < 4 ? "lobby_NewYear_{0}" : "lobby_Touch_{0}_1", Place(0).TID)));
		player.TakePicture("new-year");
		// The greeting on screen has used up the wish on the first two dates; on the 4th there
		// must be none to take either.
		EXPECT_TRUE(TakeNewYearLine(player.Info(), Place(0).TID).empty()) << "he has wished it already";
	}
}

TEST(Lobby, ANarrowerWindowStillShowsAllPupils)
{
	Player player(InLobby());
	const float before = Stage().GetLobbyBGCam().fieldOfView;
	player.Resize(1024, 768);
	player.Wait(0.1f);
	// The window is now 4:3. Less width would cut off the pupils at the sides, so the view opens
	// by a fifth: an angle of 30 would become 36.
	EXPECT_NEAR(Stage().GetLobbyBGCam().fieldOfView, before * 1.2f, 0.01f);
}

TEST(Lobby, EffectsThatThePlayerHasSwitchedOffStayOff)
{
	Player player(InLobby());
	// Asks for the camera anew at each call, as a reference kept from before the restart could
	// outlive its lobby.
	const auto hasEffects = [] { return LobbyUIManager::Instance()->GetLobbyBGCam().hasPostEffects; };
	EXPECT_TRUE(hasEffects());
	FSaveData::Instance().SetValue(eSAVETYPE::GRAPHIC_LIGHT_EFFECT, false);
	// Saving the option is not enough for the running lobby; this call applies it. The later
	// checks cover the moments when the lobby is shown or built again and could switch the effects
	// back on.
	AppMgr::Instance().SetQualityLevel();
	EXPECT_FALSE(hasEffects());
	player.Tap("MainPopup/ShopBtn");
	player.Settle();
	player.PressBack();
	player.Settle();
	EXPECT_FALSE(hasEffects()) << "after a page";
	player.Restart();
	EXPECT_FALSE(hasEffects()) << "after a restart";
}

TEST(Lobby, EveryPupilHasEveryLineAndReaction)
{
	Player player(InLobby());
	// Compares the counts first, so that the loop below cannot pass by leaving out a pupil who is
	// in the book.
	EXPECT_EQ(GetPlaceableUnits(player.Info()).size(),
		player.Info().GameTable->FindAllUnit([](const UnitRow& row) { return row.BookIdx > 0; }).size());
	for (const UnitRow* unit : GetPlaceableUnits(player.Info()))
	{
		SCOPED_TRACE(unit->ID);
		LobbyThemaData data = Stage().GetCurrentThemaData();
		// Only the first place is filled and the others stay at their defaults, so the first model
		// is the pupil under test.
		data.PosList = { { { .TID = unit->ID } } };
		Stage().ChangeLobbyUnit(data);
		// The model arrives later than the call that asks for it, and the reference below needs
		// the new one.
		player.WaitUntil([] { return !Stage().IsLoading(); }, "the model");
		DravixUnit& model = *Stage().GetFirstModel();
		// An idle counts only together with the reaction that a touch during it would start.
		for (const eAnimation idle : kLobbyIdles)
			EXPECT_TRUE(model.GetAniEvent()->HasAni(idle) &&
				model.GetAniEvent()->HasAni(GetTouchReaction(player.Info(), unit->ID, idle)));
		for (int line = 1; line <= 4; ++line)
		{
			player.Screen<UIMainPopup>()->Characters().PlayCharacterVoice(model, line);
			player.WaitFor("kCharVoiceSpr");
		}
	}
}

TEST(Lobby, EveryEntryOpensItsScreen)
{
	using enum eScreen;
	const std::pair<const char*, eScreen> entries[] = { { "kAccountPanel", UserProfilePopup },
		{ "AttendanceBtn", DailyLoginBonusPopup }, { "NoticeBtn", WebViewPopup }, { "HotTimeBtn", GuerrillaEventPopup },
		{ "kPassBtn", PassPopup }, { "kEventBtn", EventPopup }, { "CharBtn", UnitPopup }, { "InventoryBtn", InventoryPopup },
		{ "BookBtn", BookPopup }, { "kResearchObj", ResearchPopup }, { "kSchoolObj", SchoolPopup }, { "MarketBtn", MarketPopup },
		{ "MissionBtn", MissionPopup }, { "QuestBtn", QuestPopup }, { "RecruitBtn", RecruitPopup }, { "ShopBtn", ShopPopup },
		{ "PortalBtn", PortalPopup }, { "ArenaBtn", ArenaPopup }, { "BattleBtn", BattleModePopup },
		{ "BGChangeBtn", LobbyEditPopup }, { "kMailBtn", MailPopup }, { "kOptionBtn", OptionPopup } };
	Player player(InLobby());
	for (const auto& entry : entries)
	{
		const eScreen screen = entry.second;
		// The path begins at the main popup, so a button of the same name on another screen cannot
		// be hit.
		player.Tap(std::string("MainPopup/") + entry.first);
		player.WaitUntil([&] { return Stage().IsActiveUI(screen); }, entry.first);
		player.Settle();
		// Brings the main screen back for the next entry, as one player walks through the whole
		// list.
		DismissPopups(player);
	}
}

TEST(Lobby, PupilsOfANewcomerStandBeforeLocks)
{
	// A bare account, on which the arena and the school are still locked. The name looks like
	// colour markup and must be shown as typed, brackets included.
	Player player(InLobby(Account().With([](GameInfo& info) { info.UserData.NickName = "[FF0000]Red"; })));
	EXPECT_NE(Stage().GetFirstModel(), nullptr);
	EXPECT_TRUE(player.Sees("kArenaLockObj") && player.Sees("kSchoolLockObj"));
	EXPECT_EQ(player.Read("kAccountPanel/kNameLabel"), "[FF0000]Red");
	player.Wait(1);
	player.TakePicture("lobby-newcomer");
	player.Tap("kSchoolLockObj");
	player.Wait(0.5f);
	// A tap on the lock must neither open the school nor claim that it is still to come.
	EXPECT_FALSE(Stage().IsActiveUI(eScreen::SchoolPopup) || player.SeesText(Text("ReadyMsg")));
}

TEST(Lobby, MenuHidesAndBackKeyAsksBeforeQuitting)
{
	Player player(InLobby());
	player.Tap("UIToggleBtn");
	player.Settle();
	EXPECT_FALSE(player.CanTap("BattleBtn"));
	player.TapAt({ 0.97f, 0.95f }); // where the eye was
	player.WaitUntil([&] { return player.CanTap("BattleBtn"); }, "the menu");
	player.Settle();
	player.Tap("UIToggleBtn");
	player.Settle();
	// With the menu hidden, back only brings the menu back. From the visible menu the next press
	// asks about quitting, and one more closes that question without leaving the game.
	player.PressBack();
	player.WaitUntil([&] { return player.CanTap("BattleBtn"); }, "the menu, by the back key");

	player.Settle();
	player.PressBack();
	player.WaitFor<UIMessagePopup>();
	EXPECT_TRUE(player.SeesText(Text("Popup_GameExit")));
	player.PressBack();
	player.WaitUntilGone<UIMessagePopup>();
	EXPECT_FALSE(player.GetWorld().IsQuitting());
}

TEST(Lobby, ADoubleTapOnTheWayBackOpensNothingHere)
{
	Player player(InLobby());
	const struct
	{
		const char* entry;
		const char* wayBack;
	} ways[] = { { "BookBtn", "BookPopup/BackBtn" }, { "BookBtn", "BookPopup/kHomeBtnObj" },
		{ "BGChangeBtn", "LobbyEditPopup/CloseBtn" } };
	for (const auto& [entry, wayBack] : ways)
	{
		player.Tap(entry);
		player.Settle();
		// The position is worked out before the first tap, because afterwards the button is gone
		// and could not be found. Pixels divided by the screen size give the fractions that TapAt
		// takes.
		const Widget& button = *TargetOf(player.WaitFor(wayBack));
		const Vec2 place = AimAt(button) / player.GetWorld().Get<UIKit>().ScreenSize();
		player.TapAt(place);
		player.Wait(0.25f);
		// The second tap falls on the same spot a quarter of a second later, when the lobby may
		// already lie there, and must not press what is under it.
		player.TapAt(place);
		player.Wait(1);
		EXPECT_EQ(player.TopScreen(), eScreen::MainPopup) << wayBack;
		EXPECT_TRUE(player.CanTap("BattleBtn")) << wayBack;
	}
}

TEST(Lobby, ButtonsOfTheTopBarStayWhereTheyAreOnPages)
{
	Player player(InLobby());
	const auto places = [&player] {
		std::vector<int> all;
		// Whole pixels are compared, so a difference within one pixel's fraction is mostly dropped
		// by the cast.
		for (const char* button : { "kGoodsBtn", "kMailBtn", "kOptionBtn" })
			all.push_back(static_cast<int>(AimAt(*TargetOf(player.WaitFor(button))).x));
		return all;
	};
	const std::vector<int> inLobby = places();
	for (const char* entry : { "ShopBtn", "CharBtn" }) // without a guide, and with one
	{
		player.Tap(entry);
		player.Settle();
		EXPECT_EQ(places(), inLobby) << entry;
		player.PressBack();
		player.Settle();
	}
}

TEST(Lobby, OfferGoesWhenItsTimeIsOver)
{
	Player player(InLobby());
	// The offer ends four seconds from the server's present, not the device's. It has to show up
	// within that time, and the 5.1 seconds waited after that reach past the end in any case.
	player.Info().UserData.SuddenPackageBuyEndTime = GetCurrentServerTime(player.Info()).AddSeconds(4);
	player.WaitFor("kSurprisePackageBtn");
	player.Wait(5.1f);
	EXPECT_FALSE(player.Sees("kSurprisePackageBtn"));
}

TEST(Lobby, CoveredLobbyDrawsNothing)
{
	Player player(InLobby());
	// Counts what is drawn outside the UI layer and searches the world anew at each call. Covering
	// must bring it to 0, and uncovering to the same number as before, so nothing is lost or
	// doubled.
	const auto drawn = [&] {
		return std::ranges::count_if(player.GetWorld().FindAll<Drawable>(),
			[](const Drawable* each) { return each->Owner().Layer() != static_cast<int>(eLayer::UI); });
	};
	const auto before = drawn();
	Stage().DeactiveAll();
	EXPECT_EQ(drawn(), 0);
	Stage().SetActiveAll();
	EXPECT_EQ(drawn(), before);
}

TEST(Lobby, PointerMovesTheViewWhichComesBack)
{
	Player player(InLobby());
	const Object& camera = Stage().GetLobbyBGCam().Owner();
	const auto sweep = [&] {
		// Fifteen frames, from x 300 to 860 in steps of 40, at one height; only a sideways
		// movement is expected.
		for (int x = 300; x < 900; x += 40)
		{
			player.GetWorld().Get<Input>().Move(Input::kHover, { x, 400 });
			player.Step();
		}
	};
	const float origin = Stage().GetThemaPrefData()->kCameraTarget->Position().x;
	sweep();
	EXPECT_GT(camera.Position().x, origin + 0.03f);
	player.Wait(10);
	EXPECT_NEAR(camera.Position().x, origin, 0.002f);

	FSaveData::Instance().SetValue(eSAVETYPE::GYRO_ENABLE, false);
	// The saved option takes effect on the theme through this call. From then on the sweep must
	// leave the camera exactly at its origin, with no tolerance for a rest of movement.
	Stage().ChangeThemaGyroEnable();
	sweep();
	EXPECT_FLOAT_EQ(camera.Position().x, origin);
}

// The state adds up time between calls, so their order matters. Half a second at the limit is too
// short and a full one is enough. It then stays ready with the same tilt although the limit is
// left, until the opposite tilt ends it; at rest the waiting starts over.
TEST(Gyro, PushingAgainstALimitLocksUntilTheTiltTurns)
{
	GyroReturn state;
	const Vec2 right{ 1, 0 }, none{ 0 };
	EXPECT_FALSE(state.IsReadyToReturn(right, right, 0.5f));
	EXPECT_TRUE(state.IsReadyToReturn(right, right, 0.5f));
	EXPECT_TRUE(state.IsReadyToReturn(right, none, 0.5f)) << "on its way back it has left the limit";
	EXPECT_FALSE(state.IsReadyToReturn(-right, none, 0.5f));
	EXPECT_FALSE(state.IsReadyToReturn(none, none, 0.5f));
	EXPECT_TRUE(state.IsReadyToReturn(none, none, 0.5f));
}

TEST(LobbyEdit, ArrangementShowsAtOnceAndOutlastsARestart)
{
	Player player(InLobby());
	// Copied as numbers now, because the taps below change the places they are read from.
	const int first = Place(0).TID, third = Place(2).TID;
	player.Tap("BGChangeBtn");
	player.Tap("UnitTab");
	player.Tap(player.Row("kCharacterFList", 2));
	EXPECT_EQ(std::pair(Place(0).TID, Place(2).TID), std::pair(third, first)) << "they swap";
	player.Tap(player.Row("kCharacterFList", 2));
	EXPECT_EQ(Place(0).TID, 0) << "chosen again, he is taken off";

	player.Tap("ThemeTab");
	player.Tap(player.Row("kBGFList", 1));
	player.Tap("UnitTab");
	player.Tap(player.Row("kCharacterFList", 3));
	// Picks the second place, so that the pupil, the idle and the turn that follow belong to
	// PosList[1].
	player.TapText("02");
	player.Tap(player.Row("kCharacterFList", 10));
	player.TapText(Text("AniName_BattleIdle"));
	player.Drag("kTurnArea", { -40, 0 });
	player.Wait(1);
	player.TakePicture("lobby-edit");
	// A copy, so that the arrangement from before the restart can be compared with the one loaded
	// after it.
	const LobbyThemaData arranged = Stage().GetCurrentThemaData();
	EXPECT_GT(arranged.PosList[1].Rot, 185);
	player.Tap("LobbyEditPopup/CloseBtn");
	player.WaitUntilGone<UILobbyEditPopup>();
	// The swap had moved him to the third place, and the yard has only two, so he has no model
	// there.
	EXPECT_EQ(Stage().FindModel(first), nullptr);
	player.TakePicture("lobby-yard");

	player.Restart();
	EXPECT_EQ(Stage().GetThemaPrefData()->ThemaID, 2);
	EXPECT_EQ(Place(1).TID, arranged.PosList[1].TID);
	EXPECT_NEAR(Place(1).Rot, arranged.PosList[1].Rot, 0.01f);
	EXPECT_EQ(Stage().FindModel(Place(1).TID)->GetAniEvent()->curAniType(), eAnimation::BattleIdle);
}

TEST(LobbyEdit, OnePupilAfterAnotherFillsTheFreePlaces)
{
	Player player(InLobby());
	player.Tap("BGChangeBtn");
	player.Tap("UnitTab");
	const auto rowOf = [](int tid) {
		const auto pupils = GetPlaceableUnits(GameInfo::Instance());
		// The rows of the list are taken to stand in the order of GetPlaceableUnits, so the index
		// in one is the row in the other.
		return static_cast<int>(std::ranges::find(pupils, tid, &UnitRow::ID) - pupils.begin());
	};
	for (int place = 0; place < 3; place++) // all but the last leave
	{
		player.TapText("0" + std::to_string(place + 1));
		// Tapping the pupil who already stands in the chosen place takes him off, which leaves
		// that place free.
		player.Tap(player.Row("kCharacterFList", rowOf(Place(place).TID)));
	}
	player.TapText("01");
	// Three places are free for four pupils. Rows 5, 6 and 7 fill them in order from the first,
	// each tap moving on to the next free one; row 8 finds none and takes the place that 7 has
	// just got. The fourth place keeps its pupil.
	for (const int row : { 5, 6, 7, 8 })
		player.Tap(player.Row("kCharacterFList", row));
	const auto pupils = GetPlaceableUnits(GameInfo::Instance());
	EXPECT_EQ(Place(0).TID, pupils[5]->ID);
	EXPECT_EQ(Place(1).TID, pupils[6]->ID);
	EXPECT_EQ(Place(2).TID, pupils[8]->ID) << "with no place free, he replaces the last one";
}

TEST(LobbyEdit, PupilsComeAlongToAnotherPlaceAndALookAtItCostsNoArrangement)
{
	Player player(InLobby());
	const auto standing = [] {
		std::vector<int> pupils;
		for (const LobbyUnitPosData& place : Stage().GetCurrentThemaData().PosList)
			pupils.push_back(place.TID);
		return pupils;
	};
	const std::vector<int> four = standing();
	player.Tap("BGChangeBtn");
	player.Tap(player.Row("kBGFList", 1));
	player.Wait(1);
	// Places the theme does not have read as TID 0, while the list keeps its length of four.
	EXPECT_EQ(standing(), (std::vector{ four[0], four[1], 0, 0 })) << "the yard has two places";
	EXPECT_TRUE(Stage().FindModel(four[0])->Owner().IsActive());
	player.Tap(player.Row("kBGFList", 0));
	player.Wait(1);
	// Returning without having changed anything restores the two who had no room in the yard.
	EXPECT_EQ(standing(), four);
}

TEST(LobbyEdit, LockedThemeSaysWhatUnlocksIt)
{
	Player player(InLobby(Account()));
	// Both sample themes are open from the start. A table is a private, read-only mapping of its file.
	auto& yard = const_cast<LobbyThemeRow&>(*player.Info().GameClientTable->FindLobbyTheme(2));
	// mprotect needs an address at the start of a page. With pages of 4096 bytes, a row at 8200
	// gives 8192, and the length then runs from there to the end of the row, so a row that crosses
	// into the next page is covered too.
	const auto address = reinterpret_cast<uintptr_t>(&yard), page = address - address % static_cast<uintptr_t>(getpagesize());
	// Asserted, since the writes below would crash on a page that is still read-only.
	ASSERT_EQ(mprotect(reinterpret_cast<void*>(page), address + sizeof(yard) - page, PROT_READ | PROT_WRITE), 0);
	yard.UnLockType = "UnLock_ChapterClear";
	yard.UnLockValue = 101006;
	player.Tap("BGChangeBtn");
	player.Tap(player.Row("kBGFList", 1));
	player.WaitForText(GetUnLockString(player.Info(), "UnLock_ChapterClear", 101006, true));
	// The tap has to explain the lock and leave the first theme standing.
	EXPECT_EQ(Stage().GetCurrentThemaData().ThemaID, 1);
}

TEST(LobbyEdit, PupilChosenWhileTheThemeLoadsStandsInIt)
{
	Player player(InLobby());
	LobbyThemaData data;
	data.ChangeThema(player.Info(), 2);
	Stage().ChangeLobbyBG(data);
	// No wait before this: the pupil is chosen while the theme is still on its way. Neither
	// request may swallow the other, so both the theme and an active model are checked at the end.
	PlaceUnit(data, 0, 12);
	Stage().ChangeLobbyUnit(data);
	player.WaitUntil([] { return !Stage().IsLoading(); }, "the theme");
	EXPECT_EQ(Stage().GetThemaPrefData()->ThemaID, 2);
	EXPECT_TRUE(Stage().FindModel(12)->Owner().IsActive());
}

TEST(LobbyEdit, SavedNonsenseGivesTheDefaults)
{
	Player player({ .account = Account::Seasoned() });
	// Places are parted by slashes and hold pupil, turn and animation. In the third case pupil 1
	// stays but loses his impossible turn and animation, his second appearance leaves an empty
	// place, and pupil 2 keeps his animation while NaN becomes 0. In the fourth, TID 0 is an empty
	// place and pupil 3 stands beyond the yard's two. An unknown theme gives up its places too,
	// but table data must still be found.
	const struct
	{
		int theme;
		const char* saved;
		std::array<LobbyUnitPosData, 4> expected;
	} cases[] = {
		{ 1, "x,y,z//,,/1", {} },
		{ 1, "99999,90,72/901,90,72/-1,90,72", {} },
		{ 1, "1,1e30,7777/1,90,72/2,NaN,38", { { { 1 }, {}, { 2, 0, eAnimation::Sleep } } } },
		{ 2, "1,90,72/0,180,72/3,90,72", { { { 1, 90 } } } },
		{ 77, "1,90,72", {} },
	};
	for (const auto& [theme, saved, expected] : cases)
	{
		FSaveData::Instance().SetValue(eSAVETYPE::LOBBY_THEMA_ID, theme);
		FSaveData::Instance().SetValue(eSAVETYPE::LOBBY_THEMA_POS, saved);
		const LobbyThemaData data = LoadLobbyPlaces(player.Info());
		EXPECT_NE(data.TableData, nullptr) << saved;
		EXPECT_EQ(data.PosList, expected) << saved;
	}
}

TEST(LobbyRouting, EveryWayBackIsConsumed)
{
	using enum eMoveToUI;
	Player player(InLobby());
	GameInfo& info = player.Info();
	for (const eMoveToUI target : { CampaignStageList, DungeonStageList, DispositionStageList, Arena, SchoolRaid, Tactics, Tower,
			 BookRelation, EventStory, BookUnitDetail })
	{
		SCOPED_TRACE(EnumText(target));
		// Set again in each round, because the way back uses up the request and empties the
		// preview list.
		info.LobbyOpenStageTableID = 101001;
		info.SkillPreviewTIDList = { 1 };
		info.LobbyOpenUI = target;
		player.Screen<UIMainPopup>()->CheckLobbyEntry(false);
		// NONE is the sign that the request was taken. If it stayed set, a later visit to the
		// lobby would follow it again.
		player.WaitUntil([&] { return info.LobbyOpenUI == NONE; }, "the way back");
		EXPECT_TRUE(info.SkillPreviewTIDList.empty());
		EXPECT_FALSE(player.SeesText(Text("ReadyMsg")));
		DismissPopups(player);
	}
	// The stage of the campaign must still be remembered after the other targets have been
	// visited.
	EXPECT_EQ(info.LastCampaignStageTableID, 101001);
}
