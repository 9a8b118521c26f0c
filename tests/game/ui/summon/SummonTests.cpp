// The portals and the recruit screen, played by taps.
#include "engine/asset/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Text.h"
#include "game/base/Application.h"
#include "game/demo/TestGachaIntroManager.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/protocol/ProductMessages.h"
#include "game/rules/Goods.h"
#include "game/rules/Growth.h"
#include "game/services/SoundManager.h"
#include "game/state/ItemData.h"
#include "game/state/ProgressData.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/summon/GachaPlays.h"
#include "game/ui/summon/PortalInfoPopups.h"
#include "game/ui/summon/UIPortalPopup.h"
#include "game/ui/summon/UIPortalSummonResultPopup.h"
#include "game/ui/summon/UIRecruitPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "tests/support/game/OnlineSetup.h"
#include "tests/support/game/Player.h"
#include "tests/support/server/ScriptedServer.h"

#include <fstream>

using enum eREWARDTYPE;

// Plays portals, their shows, the result and the recruit screen by taps, and compares what is
// shown with what the account has gained or paid. A test usually builds an account, opens a portal
// and taps a summon button, then goes through the show with WatchUntil or SkipToResult. Where
// chance would disturb it, a test writes its own rewards into PortalResultData and starts the show
// directly. Screens live in the FManager singleton, so loops that go on with the same player close
// what is open before the next round.
static constexpr int kArmoury = 1, kGate = 2, kPremium = 3, kPickUp = 4;
// At the gate one letter pays for one summon, and ten letters for ten. The key is what the
// armoury's second pity reward gives.
static constexpr int kLetter = 117001, kKey = 117002;
// The ids also form text keys: unit 12 is named by Unit_12_Name and announced by
// lobby_chargacha_12. Kai is rare, Hana epic, Akane and Lumi are legends.
static constexpr int kKai = 1, kAkane = 7, kHana = 12, kLumi = 19;

// The sums below start from these 5,000 gems. The account also begins with five letters, too few
// for ten summons, so ten cost gems unless a test adds more.
static Account Rich() { return Account().Level(24).ClearedChapters(2).Goods(eGOODSTYPE::CASH, 5000); }
static int64_t Gems(Player& player) { return GetHaveCount(player.Info(), GOODS, static_cast<int>(eGOODSTYPE::CASH)); }
static int64_t Items(Player& player, int id) { return GetHaveCount(player.Info(), ITEM, id); }
// Counts copies too, so ten summons add ten even if the same pupil comes twice.
static int64_t Units(Player& player) { return GetHaveCount(player.Info(), UNIT, 0); }

static UIPortalPopup& OpenPortal(Player& player, int id)
{
	return player.Open<UIPortalPopup>([id](UIPortalPopup& popup) { popup.SetData(id); });
}

static void GivePieces(GameInfo& info, int unit, int count)
{
	// The row may be new, so its id is written as well. The count is replaced, not added to.
	UnitPieceData& pieces = info.UnitPieceList.FindOrAdd(unit);
	pieces.PieceID = unit;
	pieces.Count = count;
}

/// Taps through a show until `last` is open. Gives the names that its banners have shown.
static std::vector<std::string> WatchUntil(Player& player, eScreen last)
{
	std::vector<std::string> names;
	for (int frames = 0; !FManager::Instance().IsActiveUI(last); frames++)
	{
		// Counts turns of the loop, so that a show which hangs fails the test with a message and
		// does not block the run.
		if (frames > 3000)
			player.Fail("The show does not end.");
		if (player.CanTap("kTouchBGBtn"))
		{
			// The name must be read before the tap, since the tap sends the banner away. A banner
			// without a unit's name is taken for a weapon's.
			names.push_back(
				player.Find(player.Sees("kUnitNameLabel") ? "kUnitNameLabel" : "kWeaponNameLabel")->Find<Label>()->Text());
			player.Tap("kTouchBGBtn");
		}
		else
			player.Step();
	}
	player.Settle();
	return names;
}

/// She introduces herself, and no window names her once more.
static void MeetTheGuest(Player& player)
{
	player.Tap("kTouchBGBtn");
	player.WaitUntil([&] { return player.CanTap("RatesBtn"); }, "the gate");
	// A window that names her again could open a little late, so the check comes only after a
	// second.
	player.Wait(1);
	EXPECT_EQ(player.Screen<UIRewardGetPopup>(), nullptr);
}

// Needs a show with its skip button on screen. It returns once the cards are turned, because the
// buttons of the result are of use only then.
static void SkipToResult(Player& player)
{
	player.Tap("kSkipBtn");
	player.Wait(1);
	WatchUntil(player, eScreen::PortalSummonResultPopup); // a new legend is met all the same
	player.WaitUntil([&] { return !player.Sees("kRevealBtn"); }, "the cards to turn");
}

TEST(Summon, TenPupilsAWeaponThePityRewardAndARecruitFromTheLobby)
{
	// Item 111002 is the gate's pity count. Ninety and the ten summons below fill it to exactly
	// 100, and the 100 pieces are the price of one recruit.
	Player player(
		{ .account = Rich().Item(111002, 90).With([](GameInfo& info) { GivePieces(info, kHana, 100); }), .scene = "Lobby" });
	const int64_t units = Units(player);
	player.Tap("PortalBtn");
	player.TapText(Text("Portal_2_Name"));
	EXPECT_EQ(player.Read("SummonTen/kTextLabel"), "1,500");
	player.Tap("SummonTen/kPortalButtonUnit");
	std::vector<std::string> drawn;
	// The result is known as soon as the summon is paid, before the show has named anyone. The
	// banners must then give the same names in the same order.
	for (const RewardData& reward : player.Info().PortalResultData.RewardList)
		drawn.push_back(Text(player.Info().GameTable->FindUnit(reward.Index)->Name));
	ASSERT_EQ(drawn.size(), 10u);
	EXPECT_EQ(WatchUntil(player, eScreen::PortalSummonResultPopup), drawn);
	EXPECT_EQ(Gems(player), 3500);
	EXPECT_EQ(player.Read("kEarnedLabel"), "+10");
	player.Tap("kCloseBtn");

	EXPECT_EQ(player.Read("kPityUnit/kTextLabel"), "100/100");
	// A full gauge takes the place of the summon buttons until its reward is fetched.
	EXPECT_FALSE(player.Sees("SummonTen"));
	player.Tap("kRewardButtonObj");
	MeetTheGuest(player);
	// Ten drawn and the guest from the gauge.
	EXPECT_EQ(Units(player), units + 11);
	EXPECT_EQ(player.Read("kPityUnit/kTextLabel"), "0/100");

	player.TapText(Text("Portal_1_Name"));
	player.Tap("SummonOne/kPortalButtonUnit");
	EXPECT_EQ(WatchUntil(player, eScreen::PortalSummonResultPopup).size(), 1u);
	// One summon here costs 120 gems: 3,500 - 120 = 3,380.
	EXPECT_EQ(Gems(player), 3380);
	EXPECT_TRUE(player.Sees("kPortalResultOneSlot/kWeaponTex") || player.Sees("kRevealBtn"));
	player.Tap("kCloseBtn");

	player.Tap("PortalPopup/LogBtn");
	EXPECT_NE(player.ReadAll(player.Row("kLogList", 0)).front().find(Text("Portal_1_Name")), std::string::npos);
	player.Tap("PortalReportPopup/CloseBtn");
	player.Tap("StoreBtn");
	player.Tap("MarketPopup/BackBtn");
	player.Tap("PortalPopup/BackBtn");
	player.Tap("PortalBtn");
	EXPECT_EQ(player.Read("kPortalNameLabel"), Text("Portal_1_Name")) << "as he has left it";
	player.Tap("PortalPopup/BackBtn");

	player.Tap("RecruitBtn");
	player.Tap("RecruitPopup/kRecruitBtn");
	EXPECT_EQ(WatchUntil(player, eScreen::MessageToastPopup), std::vector{ Text("Unit_12_Name") });
	// Starting again shows that the gains were saved and did not live only in memory. The total is
	// 10 drawn, 1 guest and 1 recruit.
	player.Restart();
	EXPECT_EQ(Units(player), units + 12);
	// The row of pieces may be gone once they are used up, so a missing row counts as zero.
	EXPECT_EQ(player.Info().UnitPieceList.Look(kHana) ? player.Info().UnitPieceList.Look(kHana)->Count : 0, 0);
}

TEST(Summon, QuickTapsThroughTheShowPayForNoOther)
{
	static constexpr Vec2 kAgain(0.66f, 0.08f); // where the result sells the next ten
	Account account = Rich();
	// These twelve are the pool that the gate draws from here, so the ten drawn are copies and the
	// result has something to explain.
	for (const int pupil : { 1, 2, 4, 5, 8, 12, 13, 15, 18, 21, 49, 54 })
		account.Unit(pupil, 10);
	Player player({ .account = account });
	OpenPortal(player, kGate);
	player.Tap("SummonTen/kPortalButtonUnit");
	// Taps go on at one place until the cards are turned. If one of them reached the button that
	// sells ten more, the gems would fall to 2,000 instead of 3,500.
	while (!player.Screen<UIPortalSummonResultPopup>() || player.Sees("kRevealBtn"))
	{
		player.TapAt(kAgain);
		player.Wait(0.2f);
	}
	EXPECT_EQ(Gems(player), 3500);
	EXPECT_FALSE(player.Read("kCopyLabel").empty()) << "ten of a pool of twelve, and no copy explained";
	player.TakePicture("summon-copies");
	player.Tap("kCopyBtn");
	player.WaitFor("UnitPopup");
	player.Settle();
	EXPECT_TRUE(player.Sees("kIncreaseBtn")) << "the page on which the copy is used";
	player.TakePicture("summon-copy-used");
	player.PressBack();

	// Counted only after the summon is over, so that a purchase by the taps on the way back would
	// show as a difference.
	const int64_t units = Units(player);
	player.WaitUntil([&] { return player.CanTap("kCloseBtn"); }, "the way back");
	for (int tap = 0; tap < 3; tap++, player.Wait(0.2f))
		player.TapAt({ 0.88f, 0.08f }); // where the gate below sells ten more
	EXPECT_EQ(player.TopScreen(), eScreen::PortalPopup);
	EXPECT_EQ(Units(player), units);
	player.Tap("SummonRest/kPortalButtonUnit"); // after a look at it: all his letters
	EXPECT_EQ(Units(player), units + 5);
}

TEST(Summon, TapsAtTheShadowOfALegendDoNotCutHisEntranceShort)
{
	Player player({ .account = Rich().Item(111002, 100), .scene = "Lobby" });
	OpenPortal(player, kGate);
	player.Tap("kRewardButtonObj");
	player.WaitFor("kUnitNameLabel");
	// Four taps in a little over a second, the haste of someone who wants to get on. The legend
	// must still be on screen after them.
	for (int tap = 0; tap < 4; tap++, player.Wait(0.3f))
		player.TapAt({ 0.3f, 0.4f });
	EXPECT_TRUE(player.Sees("kUnitNameLabel"));
	player.Wait(20); // a new face waits for whoever looks away
	EXPECT_TRUE(player.Sees("kUnitNameLabel"));
	player.Tap("kTouchBGBtn");
	player.WaitUntil([&] { return !player.Sees("kUnitNameLabel"); }, "the gate");
}

TEST(Summon, TheResultTellsThatTheGaugeIsFull)
{
	// 95 + 10 passes the 100 that the gauge needs, so the result itself has to point to the
	// waiting guest.
	Player player({ .account = Rich().Item(111002, 95) });
	OpenPortal(player, kGate);
	player.Tap("SummonTen/kPortalButtonUnit");
	WatchUntil(player, eScreen::PortalSummonResultPopup);
	player.WaitForText(Text("Portal_GuestWaits"));
}

TEST(Summon, ACopyPromisesNoSkillToAPupilWhoHasLearntAll)
{
	Player player({ .account = Account::Seasoned().With([](GameInfo& info) {
		for (UnitData& unit : info.UnitList.Mutable())
		{
			// The cap depends on the grade, so each unit is raised to its own. With the skills at
			// their maximum too, a copy is of use only for a higher grade.
			unit.Level = GetUnitLevelCap(info, unit.Grade);
			for (UnitSkillData& skill : unit.SKillList)
				skill.Level = skill.MaxLevel;
		}
	}) });
	OpenPortal(player, kGate);
	player.Tap("SummonTen/kPortalButtonUnit");
	WatchUntil(player, eScreen::PortalSummonResultPopup);
	player.WaitUntil([&] { return !player.Sees("kRevealBtn"); }, "the cards");
	// Looks for an English word, so this check holds only while the player reads English.
	EXPECT_NE(player.Read("kCopyLabel").find("grade"), std::string::npos) << player.Read("kCopyLabel");
	player.TakePicture("summon-copies-for-grades");
	player.Tap("kCopyBtn");
	// The button must lead to the page for grades, not to the one for skills that the earlier test
	// of copies reaches.
	player.WaitFor("kGradeUpRoot");
	player.TakePicture("summon-grade");
}

TEST(Summon, MusicGoesOnFromTheGateOverAllPupilsToTheResult)
{
	Player player({ .account = Rich(), .scene = "Lobby" });
	OpenPortal(player, kGate);
	player.Tap("SummonTen/kPortalButtonUnit");
	AudioSource& music = *player.GetWorld().FindAll<SoundManager>().front()->Owner().FindInTree<AudioSource>(true);
	std::vector<std::string> pieces; // each time that one begins
	float time = 0, silence = 0, longest = 0;
	// Called after each step. Silence grows by one frame while nothing is heard and falls to zero
	// with the first sound; the longest stretch is kept for the end.
	const auto listen = [&] {
		silence = music.IsPlaying() && music.volume > 0 ? 0 : silence + Player::kFrame;
		longest = std::max(longest, silence);
		// A piece counts as begun when the name changes or when its time runs backwards, so a
		// restart of the same piece is noted as well. Two entries therefore mean that neither
		// piece was started twice.
		if (music.IsPlaying() && (pieces.empty() || pieces.back() != music.Clip()->Name() || music.Time() < time))
			pieces.push_back(music.Clip()->Name());
		time = music.Time();
	};
	while (!FManager::Instance().IsActiveUI(eScreen::PortalSummonResultPopup))
	{
		if (player.CanTap("kTouchBGBtn"))
			player.Tap("kTouchBGBtn");
		else
			player.Step();
		listen();
	}
	// Listens for 30 more frames, since opening the result could itself start the music anew.
	for (int frames = 0; frames < 30; frames++, listen())
		player.Step();
	// The lobby's piece may still be heard when listening begins. It is no part of the show and
	// would spoil the count.
	std::erase_if(pieces, [](const std::string& piece) { return piece.find("lobby") != std::string::npos; });
	ASSERT_EQ(pieces.size(), 2u) << testing::PrintToString(pieces);
	EXPECT_NE(pieces[0].find("summon"), std::string::npos);
	EXPECT_NE(pieces[1].find("arrival"), std::string::npos);
	EXPECT_LT(longest, 0.6f);
	player.Tap("kCloseBtn");
	player.WaitUntil([&] { return music.Clip()->Name().find("lobby") != std::string::npos; }, "the lobby's music");
}

TEST(Summon, ThePriceShownIsTakenOnceAndAgainFromTheResult)
{
	Player player({ .account = Rich().Item(kLetter, 5) });
	OpenPortal(player, kGate);
	const int64_t units = Units(player);
	// The account's own five letters and the five added here.
	EXPECT_EQ(player.Read("SummonTen/kTextLabel"), "10/10");
	// Three taps without a pause between them. Ten letters gone and no gem spent prove that just
	// one of them paid.
	for (int taps = 0; taps < 3; taps++)
		player.TapAt({ 0.86f, 0.083f });
	SkipToResult(player);
	EXPECT_EQ(Items(player, kLetter), 0);
	EXPECT_EQ(Gems(player), 5000);

	// No letters are left, so the button on the result has to change its price to gems before it
	// is tapped.
	EXPECT_EQ(player.Read("kReBtn/kTextLabel"), "1,500");
	player.Tap("kReBtn");
	SkipToResult(player);
	EXPECT_EQ(Gems(player), 3500);
	EXPECT_EQ(Units(player), units + 20);
}

TEST(Summon, ARefusalSaysWhyAndPlaysNothing)
{
	// Without letters the ten must be paid in gems, which the first refusal below depends on.
	Player player({ .account = Rich().With([](GameInfo& info) { info.ItemList.Remove(kLetter); }) });
	GameInfo& info = player.Info();
	// Each cause misses by little: 1,499 gems for a price of 1,500, no free place, nine places for
	// ten pupils, and space for nine mileage where ten summons give ten.
	const std::pair<const char*, std::function<void()>> refusals[] = {
		{ "no gems", [&] { info.UserData.Goods[static_cast<size_t>(eGOODSTYPE::CASH)] = 1499; } },
		{ "no room", [&] { info.UserData.MaxUnitSlot = static_cast<int>(Units(player)); } },
		{ "too little room, which is a question", [&] { info.UserData.MaxUnitSlot = static_cast<int>(Units(player)) + 9; } },
		{ "no room for mileage", [&] { info.UserData.Goods[3] = GetLimitCount(info, GOODS, 3) - 9; } },
	};
	const UserData before = info.UserData;
	const int64_t units = Units(player);
	for (const auto& [what, cause] : refusals)
	{
		SCOPED_TRACE(what);
		// Puts the account back first, so that one cause does not add to the next and hide which
		// of them was refused.
		info.UserData = before;
		cause();
		OpenPortal(player, kGate);
		player.Tap("SummonTen/kPortalButtonUnit");
		// The answer may be a window above the portal or a toast that leaves the portal on top, so
		// either one ends the wait.
		player.WaitUntil(
			[&] { return player.TopScreen() != eScreen::PortalPopup || player.Sees("MessageToastPopup"); }, "a message");
		EXPECT_EQ(Units(player), units);
		EXPECT_TRUE(player.Sees("PortalPopup"));
		player.Settle();
		FManager::Instance().HideAll(eScreen::None);
	}
}

TEST(Summon, WhoHasTooLittleOfBothIsToldWhatEitherWayTakes)
{
	constexpr int kLetter = 117001;
	Player player(
		{ .account = Account::Seasoned().With([](GameInfo& info) { info.ItemList.Remove(kLetter); }).Item(kLetter, 1) });
	// 1,480 gems are less than 1,500, and one letter is less than ten. The message must therefore
	// name both full prices, not just one.
	player.Info().UserData.Goods[static_cast<size_t>(eGOODSTYPE::CASH)] = 1480;
	OpenPortal(player, kGate);
	player.Tap("SummonTen/kPortalButtonUnit");
	player.WaitForText(Text("Portal_EitherPrice", Text("Item_117001_Name"), 10, Text("GOODSTYPE_CASH"), "1,500"));
	player.TakePicture("summon-either-price");
}

TEST(Summon, TooFewLettersForTenAreOpenedTogether)
{
	Player player(
		{ .account = Account::Seasoned().With([](GameInfo& info) { info.ItemList.Remove(kLetter); }).Item(kLetter, 7) });
	// Neither ten letters nor 1,500 gems are there, so the offer is for as many as the seven
	// letters open.
	player.Info().UserData.Goods[static_cast<size_t>(eGOODSTYPE::CASH)] = 1410;
	const int64_t units = Units(player);
	OpenPortal(player, kGate);
	player.WaitForText(Text("Portal_Summon_Btn", 7));
	player.Tap("SummonRest/kPortalButtonUnit");
	WatchUntil(player, eScreen::PortalSummonResultPopup);
	// Seven letters become seven pupils, and the gems stay untouched by it.
	EXPECT_EQ(std::pair(Items(player, kLetter), Units(player)), std::pair(int64_t{ 0 }, units + 7));
	EXPECT_EQ(Gems(player), 1410);
	player.WaitForText(Text("Portal_Summon_Btn", 10)); // what is worth saving up for
	player.TakePicture("summon-seven");
}

TEST(Summon, WhoeverOpensOneByOneGoesOnSo)
{
	Player player(
		{ .account = Account::Seasoned().With([](GameInfo& info) { info.ItemList.Remove(kLetter); }).Item(kLetter, 11) });
	OpenPortal(player, kGate);
	player.Tap("SummonOne/kPortalButtonUnit");
	// Eleven letters would pay for ten at once. Because he began with one, the result offers one
	// again: 11 becomes 10, then 9 after the single repeat.
	for (const int left : { 10, 9 })
	{
		WatchUntil(player, eScreen::PortalSummonResultPopup);
		EXPECT_EQ(Items(player, kLetter), left);
		player.WaitForText(Text("Portal_Summon_Btn", 1));
		if (left == 10)
			player.Tap("kReBtn");
	}
}

TEST(Summon, AFewLettersAreOpenedTogetherBesideTenForGems)
{
	Player player(
		{ .account = Account::Seasoned().With([](GameInfo& info) { info.ItemList.Remove(kLetter); }).Item(kLetter, 9) });
	// 1,690 gems suffice for ten at 1,500, so that offer must stand beside the one for nine
	// letters. The variable keeps the amount to show that no gems were used.
	const int64_t gems = player.Info().UserData.Goods[static_cast<size_t>(eGOODSTYPE::CASH)] = 1690;
	const int64_t units = Units(player);
	OpenPortal(player, kGate);
	EXPECT_TRUE(player.SeesText(Text("Portal_Summon_Btn", 10)));
	player.TakePicture("summon-nine");
	player.Tap("SummonRest/kPortalButtonUnit");
	WatchUntil(player, eScreen::PortalSummonResultPopup);
	EXPECT_EQ(std::pair(Units(player), Gems(player)), std::pair(units + 9, gems));
}

TEST(Summon, OnlyOneThatSucceededPlaysItsCutScene)
{
	Player player({ .account = Rich() });
	const auto summon = [&player](int portal, int count, int way) {
		bool isServed = false;
		// What the coroutine needs comes in as parameters and not as captures. Parameters are
		// copied into its frame, while captures would die with the temporary lambda. The reference
		// for the result holds because this function waits here for the end.
		player.Await([](auto data, int times, int cost, bool& result) -> Task {
			result = co_await PortalSummon(data, times, cost);
		}(std::make_shared<PortalData>(player.Info(), *player.Info().GameTable->FindPortalSummon(portal)), count, way, isServed));
		return isServed;
	};
	// Zero summons are not served, and after that no screen may be open at all.
	EXPECT_FALSE(summon(kGate, 0, 0));
	player.Settle();
	EXPECT_EQ(player.TopScreen(), eScreen::None);
	for (const auto& [portal, count] : { std::pair(kGate, 1), { kArmoury, 10 } })
	{
		EXPECT_TRUE(summon(portal, count, 1));
		SkipToResult(player);
		EXPECT_EQ(player.Info().PortalResultData.RewardList.size(), static_cast<size_t>(count));
		// Leaves no result open, so the second case cannot pass on what the first has shown.
		FManager::Instance().HideAll(eScreen::None);
	}
}

TEST(Summon, OnlineOnlyAGrantedSummonIsPlayed)
{
	ScriptedServer server;
	server.Refuse(ProductC2S::ReqPortalSummon, 110048);
	AllowErrors("110048");
	Player player(OnlineSetup(server));
	SignInToLobby(player);
	// Sets room and gems by hand, so that the client lets the request go out and the refusal comes
	// from the server.
	player.Info().UserData.MaxUnitSlot = 100;
	player.Info().UserData.Goods[static_cast<size_t>(eGOODSTYPE::CASH)] = 1500;
	OpenPortal(player, kGate);
	player.Tap("SummonOne/kPortalButtonUnit");
	player.Wait(2);
	EXPECT_EQ(server.CountOf(ProductC2S::ReqPortalSummon), 1);
	EXPECT_TRUE(player.Sees("PortalPopup"));
	EXPECT_FALSE(player.Sees("kSkipBtn"));

	// The refusal may have opened a message that would lie over the summon button.
	if (player.Sees("SystemMessageUnit"))
		player.TapText(Text("Confirm"));
	// One pupil with table id 1, one point of goods type 3 and a new total of no gems. The name,
	// the +1 and the empty purse checked below come from this answer.
	server.Answer(ProductC2S::ReqPortalSummon,
		"{'req_': {'summonID_': 2, 'cnt_': 1}, 'ack_': {'product_': {'log_': [{'goods_': [{'tp_': 3, 'val_': 1}]}],"
		"'pack_': [{'units_': {'infos_': [{'uid_': 500, 'tid_': 1, 'grade_': 3, 'expLv_': {'lv_': 1}}]}}],"
		"'totalGoods_': [{'goods_': {'infos_': [{'type_': 1, 'val_': 0}, {'type_': 3, 'val_': 1}]}}]}}}",
		1);
	player.Tap("SummonOne/kPortalButtonUnit");
	// The button is locked while the request is under way, so a second tap cannot send another.
	EXPECT_FALSE(player.CanTap("SummonOne/kPortalButtonUnit"));
	EXPECT_EQ(WatchUntil(player, eScreen::PortalSummonResultPopup), std::vector{ Text("Unit_1_Name") });
	EXPECT_EQ(player.Read("kPortalResultOneSlot/kNameLabel"), Text("Unit_1_Name"));
	EXPECT_EQ(player.Read("kEarnedLabel"), "+1");
	// Two requests were sent, the refused one included, but only the granted one may appear in the
	// log.
	EXPECT_EQ(server.CountOf(ProductC2S::ReqPortalSummon), 2);
	EXPECT_EQ(Gems(player), 0);
	EXPECT_EQ(LoadPortalLogs(player.Info()).size(), 1u);
}

/// Takes the addresses that begin so out of the catalogs.
static void Withhold(Player& player, const std::string& prefix)
{
	Assets& assets = player.GetWorld().Get<Assets>();
	// Goes through a copy of the list, because catalogs are removed and added inside the loop.
	for (const std::shared_ptr<const Catalog>& catalog : std::vector(assets.Catalogs()))
	{
		const BundleInfo& bundle = catalog->Bundles().front();
		// A catalog without an address uses its packaged path. Otherwise the file address is
		// turned into a plain path, with %20 read as a space.
		const std::filesystem::path folder =
			(bundle.url.empty() ? bundle.packaged
								: std::filesystem::path(Replace(Replace(bundle.url, "file://", ""), "%20", " ")))
				.parent_path();
		for (const auto& file : std::filesystem::directory_iterator(folder))
			if (file.path().extension() == ".json")
			{
				std::ifstream stream(file.path());
				const std::string json(std::istreambuf_iterator<char>(stream), {});
				assets.RemoveCatalog(catalog);
				// The opening quote ties the match to the beginning of an address:
				// Director/Gacha_Weapon/ becomes Gone/Director/Gacha_Weapon/. The catalog can
				// still be parsed, but the old address finds nothing.
				assets.AddCatalog(Catalog::Parse(Replace(json, '"' + prefix, "\"Gone/" + prefix), "", folder));
			}
	}
}

TEST(Summon, AMissingDirectorOrModelSkipsToTheResult)
{
	const struct
	{
		const char* missing;
		int portal;
	} cases[] = {
		{ "Director/Gacha/drt_gacha_single", kGate },
		{ "Director/GachaIntro/Prefab/", kGate },
		{ "Director/Gacha_Weapon/", kArmoury },
		{ "Director/Gacha_Weapon_Intro/", kArmoury },
		{ "106_kai/", kGate },
	};
	for (const auto& [missing, portal] : cases)
	{
		SCOPED_TRACE(missing);
		ExpectError(missing);
		// A new player for each case, since the catalogs of this one's world are changed below.
		Player player({ .account = Rich() });
		OpenPortal(player, portal);
		// Comes after the portal is open, so that what is missing concerns the show and not the
		// screen it starts from.
		Withhold(player, missing);
		// One fixed reward instead of a draw, so that the show surely asks for what was withheld:
		// Kai at the gate, the first weapon of the table at the armoury.
		player.Info().PortalResultData.RewardList = { portal == kGate
				? RewardData(UNIT, kKai, 1)
				: RewardData(UNITWEAPON, player.Info().GameTable->UnitWeapons.begin()->ID, 1) };
		portal == kGate ? PlayGachaUnit(true) : PlayGachaUnitWepon();
		// An empty list means that no banner was shown on the way to the result.
		EXPECT_TRUE(WatchUntil(player, eScreen::PortalSummonResultPopup).empty());
		player.Tap("kCloseBtn");
		player.WaitUntil([&] { return player.CanTap("RatesBtn"); }, "the portal");
	}
}

TEST(Summon, TheBackKeySkipsAShowAndClosesNothingBehindIt)
{
	Player player({ .account = Rich() });
	OpenPortal(player, kGate);
	bool isOver = false;
	PlayUnitIntro({ { UNIT, kKai, 1 } }, false, [&] { isOver = true; });
	// The first press ends only the show. If it also reached the portal behind, there would be
	// nothing left for the second press to close.
	player.PressBack();
	player.WaitUntil([&] { return isOver; }, "the callback");
	player.WaitUntil([&] { return player.CanTap("RatesBtn"); }, "the portal");
	player.PressBack();
	player.WaitUntilGone<UIPortalPopup>();
}

TEST(Summon, APortalThatClosesLeavesTheList)
{
	// Starts shortly before the portal ends. Three days later it is 2 January 2100, and the screen
	// has to notice this while it is open.
	Player player({ .account = Rich(), .now = DateTime(2099, 12, 30, 12) });
	OpenPortal(player, kPickUp);
	EXPECT_TRUE(player.Sees("kPickUpLineList"));
	player.Sleep(TimeSpan::FromDays(3));
	player.WaitForText(Text("Portal_Closed"));
	// The choice moves on to the gate, as the portal that was chosen is no longer in the list.
	EXPECT_EQ(player.Read("kPortalNameLabel"), Text("Portal_2_Name"));
	EXPECT_FALSE(player.SeesText(Text("Portal_4_Name")));
}

TEST(Summon, WithoutAnOpenPortalTheScreenSaysSo)
{
	Player player({ .account = Rich() });
	// The real table is kept aside and put back at the end, so the player is not torn down with
	// the empty one.
	const auto tables = std::exchange(player.Info().GameTable, std::make_shared<GameTable>());
	player.Open<UIPortalPopup>();
	EXPECT_TRUE(player.SeesText(Text("Portal_None")));
	EXPECT_FALSE(player.Sees("SummonTen"));
	player.TakePicture("summon/no-portal");
	player.Info().GameTable = tables;
}

TEST(Summon, SkippingAtAnyMomentEndsOnTheResultAndLeavesNoModel)
{
	Player player({ .account = Rich() });
	// The times fall into different stages of the two shows. One player goes through them all, so
	// anything left behind by one round would still be there in the next.
	for (const auto& [portal, seconds] :
		{ std::pair{ kGate, 2.0f }, { kGate, 8.0f }, { kGate, 11.0f }, { kArmoury, 6.6f }, { kArmoury, 9.0f } })
	{
		SCOPED_TRACE(seconds);
		OpenPortal(player, portal);
		player.Tap("SummonOne/kPortalButtonUnit");
		player.Wait(seconds);
		SkipToResult(player);
		EXPECT_FALSE(player.Sees("PortalEffectUnit") || player.Sees("kSkipBtn"));
		// Checks the world as well as the screen, since a model could remain without being seen.
		EXPECT_EQ(player.GetWorld().FindFirst<DravixUnit>(), nullptr);
		player.PressBack();
		player.WaitUntilGone<UIPortalSummonResultPopup>();
		player.WaitUntil([&] { return player.CanTap("RatesBtn"); }, "the portal");
	}
}

TEST(Summon, AUnitThatCannotBeStagedIsLeftOutAndTheRestEndsByItself)
{
	Player player({ .account = Rich() });
	OpenPortal(player, kGate);
	// Takes away the entry that tells how Akane is staged. The unit itself stays in the game.
	std::erase_if(player.Info().GachaUnitInfo.kGachaUnitList, [](const cGachaUnitInfo& unit) { return unit.UnitTID == kAkane; });
	ExpectError("no entry in GachaUnitInfo");
	bool isOver = false;
	// Of these four only Kai can be shown: Akane has lost her entry, 901 cannot be staged, and
	// goods are no unit. His line must come first, without a gap for the others.
	PlayUnitIntro({ { UNIT, kAkane, 1 }, { UNIT, 901, 1 }, { GOODS, 0, 1 }, { UNIT, kKai, 1 } }, false, [&] { isOver = true; });
	EXPECT_EQ(player.Read("kUnitLineLabel"), Text("lobby_chargacha_1"));
	// Nobody taps here, so the show has to reach its callback by time alone.
	player.WaitUntil([&] { return isOver; }, "the callback");
	player.Tap("RatesBtn");
}

TEST(Summon, ALegendIsAnnouncedAndTheAnnouncementCanBeSkipped)
{
	Player player({ .account = Rich() });
	OpenPortal(player, kGate);
	bool isOver = false;
	// Neither is marked as new, so one skip during the announcement ends the whole show and does
	// not stop at Kai.
	PlayUnitIntro({ { UNIT, kAkane, 1 }, { UNIT, kKai, 1 } }, false, [&] { isOver = true; });
	EXPECT_EQ(player.Read("kUnitJoinLabel"), Text("lobby_chargacha_7"));
	player.Tap("kSkipBtn");
	player.Wait(1);
	EXPECT_TRUE(isOver);
	EXPECT_FALSE(player.Sees("UnitJoinPopup"));
	player.Tap("RatesBtn");
}

TEST(Summon, NobodyIsNamedBeforeTheLight)
{
	Player player({ .account = Rich() });
	for (int language = 0; language < static_cast<int>(eLANGUAGE::_MAX_); language++)
	{
		player.SetLanguage(static_cast<eLANGUAGE>(language));
		// Checks those of epic rarity or higher whom a portal can give, in each language. A
		// translation that puts the name into the announcement would give the surprise away.
		for (const UnitRow* unit : player.Info().GameTable->FindAllUnit(
				 [](const UnitRow& row) { return row.Rarity >= eRarityType::Rarity_Epic && !row.PortalSummonFlag.empty(); }))
			EXPECT_EQ(Text(Format("lobby_chargacha_{0}", unit->ID)).find(Text(unit->Name)), std::string::npos)
				<< Text(unit->Name);
	}
	player.SetLanguage(eLANGUAGE::ENG);
	PlayUnitIntro({ { UNIT, kAkane, 1 } }, false);
	const std::string fromTheDark = player.Read("kUnitJoinLabel");
	// The text from the dark is kept above, because the line in the light replaces it and must say
	// something else.
	player.WaitUntil([&] { return player.Sees("kUnitLineLabel"); }, "the light");
	EXPECT_NE(player.Read("kUnitLineLabel"), fromTheDark) << "told twice";
}

TEST(Summon, SkippingStopsAtALegendWhoIsNew)
{
	Player player({ .account = Rich() });
	// The last value marks a new face. Kai is new but only rare, and Lumi is a copy, so the skip
	// passes both and stops at Akane.
	player.Info().PortalResultData.RewardList = { { UNIT, kKai, 1, true }, { UNIT, kLumi, 1 }, { UNIT, kAkane, 1, true },
		{ UNIT, kHana, 1, true } };
	PlayGachaUnit(false);
	player.Tap("kSkipBtn");
	EXPECT_EQ(player.Read("kUnitJoinLabel"), Text("lobby_chargacha_7"));
	player.Tap("kSkipBtn"); // her shadow, but not her
	EXPECT_EQ(player.Read("kUnitNameLabel"), Text(player.Info().GameTable->FindUnit(kAkane)->Name));
	EXPECT_FALSE(player.Sees("kSkipBtn")) << "a third tap would miss her";
	// Without a skip button the only way on is a tap, and after it the earlier skip must not carry
	// past Hana.
	player.Tap("kTouchBGBtn");
	player.WaitFor("kUnitJoinLabel");
	EXPECT_EQ(player.Read("kUnitJoinLabel"), Text("lobby_chargacha_12")) << "the next new one who is epic";
}

TEST(Summon, SkippingARowOfCopiesStopsAtANewFace)
{
	Player player({ .account = Rich() });
	player.Info().PortalResultData.RewardList = { { UNIT, kKai, 1 }, { UNIT, kLumi, 1 }, { UNIT, kHana, 1, true },
		{ UNIT, kLumi, 1, true } };
	PlayUnitIntro(player.Info().PortalResultData.RewardList, true);
	player.WaitFor("kUnitNameLabel");
	EXPECT_EQ(player.Read("kUnitNameLabel"), Text(player.Info().GameTable->FindUnit(kKai)->Name));
	// Kai is a copy and was shown because nothing had been skipped yet. The skip now passes Lumi's
	// copy and stops at Hana, the first new one.
	player.Tap("kSkipBtn");
	player.WaitFor("kUnitJoinLabel");
	EXPECT_EQ(player.Read("kUnitJoinLabel"), Text("lobby_chargacha_12"));
}

TEST(Summon, ANewcomersTenLettersStopOnlyAtEpicsAndCanBeSkippedAtOnce)
{
	Player player({ .account = Rich() });
	// Kai is new in both places but not epic, so Hana in the middle is the only one who stops the
	// skip.
	player.Info().PortalResultData.RewardList = { { UNIT, kKai, 1, true }, { UNIT, kHana, 1, true }, { UNIT, kKai, 1, true } };
	PlayGachaUnit(false);
	player.Tap("kSkipBtn");
	EXPECT_EQ(player.Read("kUnitJoinLabel"), Text("lobby_chargacha_12"));
	player.Tap("kSkipBtn"); // her shadow
	player.WaitFor("kUnitNameLabel");
	EXPECT_FALSE(player.Sees("kSkipAllBtn")) << "nobody else would stop it";
	SkipToResult(player);
	FManager::Instance().HideAll(eScreen::None);

	PlayGachaUnit(false);
	player.WaitFor("kSkipAllBtn");
	player.TakePicture("summon-skip-all");
	player.Tap("kSkipAllBtn");
	// Shortens the wait, so that a show which halts at Hana fails here and does not end by itself
	// within the usual time.
	player.patience = 4; // nobody introduces herself
	player.WaitFor<UIPortalSummonResultPopup>();
	player.patience = 30;

	FManager::Instance().HideAll(eScreen::None);
	// The button that skips everyone has one exception, and the same list with a new legend at its
	// end brings it out.
	player.Info().PortalResultData.RewardList.push_back({ UNIT, kAkane, 1, true });
	PlayGachaUnit(false);
	player.Tap("kSkipAllBtn");
	EXPECT_EQ(player.Read("kUnitJoinLabel"), Text("lobby_chargacha_7")) << "a new legend is met all the same";
}

TEST(Summon, SkippingTheGateStopsAtWhoeverIsNewAndAtLegends)
{
	Player player({ .account = Rich() });
	// Akane is a copy here and stops the skip from the gate all the same. The second skip, made
	// during the show, passes Lumi's copy and goes on to Hana.
	player.Info().PortalResultData.RewardList = { { UNIT, kKai, 1 }, { UNIT, kAkane, 1 }, { UNIT, kLumi, 1 },
		{ UNIT, kHana, 1, true } };
	PlayGachaUnit(false);
	player.Tap("kSkipBtn");
	player.WaitFor("kUnitNameLabel");
	EXPECT_EQ(player.Read("kUnitNameLabel"), Text(player.Info().GameTable->FindUnit(kAkane)->Name));
	player.Tap("kSkipBtn");
	player.WaitFor("kUnitJoinLabel");
	EXPECT_EQ(player.Read("kUnitJoinLabel"), Text("lobby_chargacha_12"));
}

TEST(Summon, ATapOnAGoldenCardTurnsThatOneFirst)
{
	Player player({ .account = Rich() });
	std::vector<RewardData>& drawn = player.Info().PortalResultData.RewardList;
	drawn.assign(10, { UNIT, kKai, 1 });
	// Eleven rewards give ten cards, as this one has none. Akane at index 6 therefore lies on the
	// sixth card, and the tap has to find her despite the shift.
	drawn[0] = { GOODS, static_cast<int>(eGOODSTYPE::MILEAGE), 10 }; // has no card
	drawn[6] = { UNIT, kAkane, 1 };
	drawn.push_back({ UNIT, kHana, 1 });
	PlayGachaUnit(false);
	player.Wait(5.3f);
	player.TapAt({ 0.21f, 0.33f }); // Akane's, before it has shown its colour
	player.Wait(1.5f);
	player.TakePicture("summon-golden-card");
	// The first tap came too early to turn the card. This one does, and Akane is shown before the
	// five cards that lie ahead of hers.
	player.TapAt({ 0.21f, 0.33f });
	player.WaitFor("kUnitNameLabel");
	EXPECT_EQ(player.Read("kUnitNameLabel"), Text(player.Info().GameTable->FindUnit(kAkane)->Name));
	player.Tap("kTouchBGBtn");
	player.WaitForText(Text(player.Info().GameTable->FindUnit(kKai)->Name));
}

TEST(Summon, TheGatesLightTellsTheBestRarity)
{
	Player player({ .account = Rich() });
	for (const auto& [best, light] : { std::pair{ kAkane, "LightLegend" }, { kKai, "LightRare" }, { kHana, "LightEpic" } })
	{
		// The best one stands between two rare ones, so a light that followed the first or the
		// last would be wrong for Akane and Hana.
		player.Info().PortalResultData.RewardList = { { UNIT, kKai, 1 }, { UNIT, best, 1 }, { UNIT, kKai, 1 } };
		PlayGachaUnit(false);
		player.Wait(4.5f);
		// Looks at all three lights, so that a second one burning beside the right one is noticed.
		for (const std::string each : { "LightRare", "LightEpic", "LightLegend" })
			EXPECT_EQ(player.Sees(each), each == light) << each << " for " << best;
		SkipToResult(player);
		FManager::Instance().HideAll(eScreen::None);
	}
}

TEST(Summon, AnImpatientPlayerStillSeesWhoCame)
{
	const Vec2 skipPlace(0.93f, 0.83f);
	Player player({ .account = Rich().Item(111002, 100), .scene = "Lobby" });
	player.Tap("PortalBtn");
	player.TapText(Text("Portal_2_Name"));
	player.Tap("kRewardButtonObj");
	player.WaitFor("kSkipBtn");
	// Taps without looking whether the button is there, as a hurried player does, and must still
	// end at her name.
	while (!player.Sees("kUnitNameLabel"))
		player.TapAt(skipPlace); // her shadow, but not her
	player.Tap("kTouchBGBtn");
	player.WaitFor("SummonTen/kPortalButtonUnit");
	player.Settle();

	player.Tap("SummonTen/kPortalButtonUnit");
	while (!player.Screen<UIPortalSummonResultPopup>())
		player.TapAt(skipPlace);
	// Someone who taps this fast does not stop in time. These taps and the later one on the
	// settled screen must not lead away from the result.
	for (int i = 0; i < 3; i++)
		player.TapAt(skipPlace);
	player.WaitFor("PortalSummonResultPopup/kHomeBtnObj");
	player.Settle();
	player.TapAt(skipPlace);
	player.Wait(1);
	EXPECT_EQ(player.TopScreen(), eScreen::PortalSummonResultPopup);
}

TEST(Summon, PityComesAtTheCountShown)
{
	// Three pity counts: the armoury's, one short of 150 for the premium portal, and a full 150
	// for the pick-up.
	Player player({ .account = Rich().Item(111001, 100).Item(111003, 149).Item(111004, 150) });
	const int64_t keys = Items(player, kKey);
	OpenPortal(player, kArmoury);
	player.Tap("kSecondPityUnit/kPitySlot");
	player.WaitFor<UIRewardGetPopup>();
	FManager::Instance().HideAll(eScreen::PortalPopup);
	EXPECT_EQ(Items(player, kKey), keys + 1);

	OpenPortal(player, kPickUp);
	player.Tap("kRewardButtonObj");
	MeetTheGuest(player);
	EXPECT_TRUE(player.Info().CheckBook(UNIT, kLumi));

	OpenPortal(player, kPremium);
	EXPECT_EQ(player.Read("kPityUnit/kTextLabel"), "149/150");
	// The five letters bring the count from 149 to 154. The reward takes 150 of it, and the
	// remaining 4 must not be lost.
	player.Tap("SummonRest/kPortalButtonUnit");
	SkipToResult(player);
	player.Tap("kCloseBtn");
	player.Tap("kRewardButtonObj");
	// This gauge lets him choose, and the fifth entry is the pupil with id 49 who is looked up
	// below.
	player.Tap(player.Row("kRewardFList", 4).Child(0));
	player.Tap("kGetBtn");
	MeetTheGuest(player);
	EXPECT_TRUE(player.Info().CheckBook(UNIT, 49));
	EXPECT_EQ(Items(player, 111003), 4) << "five letters at once, of which the first filled the gauge";
}

TEST(Summon, TheWishListIsSavedAndShowsInTheRates)
{
	Player player({ .account = Rich() });
	OpenPortal(player, kPremium);
	player.Tap("kPremiumSlotArr/kEmptyObj");
	for (const int legend : { 0, 1, 2 })
		player.Tap(player.Row("kUnitList", legend));
	player.TapText(Text("Rarity_Epic"));
	player.Tap(player.Row("kUnitList", 0));
	player.Tap(player.Row("kUnitList", 1)); // a fifth
	// Three legends and one epic have filled the four places, so the fifth was not taken. This tap
	// frees a place, and the saved list ends with 0 for it.
	player.Tap("kSelectSlotArr/kItemSlot");
	EXPECT_EQ(player.Read("kSelectSlotArr/kRateLabel"), "2.3077%"); // 6% x 5 / (4 x 2 + 5)
	player.PressBack();
	player.Tap("kNoBtn"); // he is asked before his wishes are lost
	player.Tap("ConfirmBtn");
	player.WaitUntilGone<UIPortalRateUpSelectPopup>();
	// The list is read after a new start, so it must come from what was saved.
	player.Restart();
	EXPECT_EQ(player.Info().PortalPityList.Look(kPremium)->SelectIdList, (std::vector{ kLumi, 21, kHana, 0 }));

	OpenPortal(player, kPremium);
	player.Tap("RatesBtn");
	EXPECT_EQ(player.Read("PortalRatePopup/kRateLabel"), "2.3077%");
	player.Tap("kFilterTitle");
	player.TapText("65.0%");
	EXPECT_EQ(player.Read("PortalRatePopup/kRateLabel"), "17.7273%"); // 65% x 3 / 11: he has two of the five
}

TEST(Summon, OfflineDrawsAgreeWithTheRatesShown)
{
	constexpr int kDraws = 100'000;
	Player player({ .account = Rich() });
	GameInfo& info = player.Info();
	// Two wishes and two empty places make the rates of the premium portal uneven, so the
	// comparison covers the effect of wishes too.
	info.PortalPityList.FindOrAdd(kPremium) = { kPremium, { kLumi, kHana, 0, 0 } };
	for (const int id : { kGate, kPickUp, kPremium, kArmoury })
	{
		const PortalSummonRow& row = *info.GameTable->FindPortalSummon(id);
		const PortalDraws draws(info, row);
		std::map<int, int> drawn;
		// Draws in tens and not singly, because a ten at the gate promises at least one above
		// rare, and that promise has to be part of the rates shown.
		for (int ten = 0; ten < kDraws / 10; ten++)
		{
			const std::vector<int> friends = draws.Next(10);
			ASSERT_TRUE(id != kGate || std::ranges::any_of(friends, [&info](int unit) {
				return info.GameTable->FindUnit(unit)->Rarity > eRarityType::Rarity_Rare;
			}));
			for (const int unit : friends)
			{
				drawn[unit]++;
				ASSERT_TRUE(id != kGate || std::ranges::count(friends, unit) <= 3); // it has four of the commonest rarity
			}
		}
		int listed = 0;
		for (const PortalRateEntry& entry : GetRateEntries(info, PortalData(info, row), eRarityType::NONE))
		{
			// The rate counts in thousandths: 25 would mean 2,500 of the 100,000 draws.
			const double expected = entry.Rate() / 1000 * kDraws;
			const int count = drawn[entry.reward.Index];
			// The root of the expected count is about its usual spread. For 2,500 expected, four
			// times that allows 200 either way, which chance seldom exceeds.
			EXPECT_NEAR(count, expected, 4 * std::sqrt(expected)) << "portal " << id << ", " << entry.reward.Index;
			listed += count;
		}
		// If a portal gave someone whom its list leaves out, the listed ones would add up to less
		// than the number of draws.
		EXPECT_EQ(listed, kDraws) << "portal " << id << " gives what its rates do not list";
	}
}

TEST(Summon, AsksBeforeMostOfTheGemsGo)
{
	Player player({ .account = Rich().Goods(eGOODSTYPE::CASH, 2900) });
	OpenPortal(player, kGate);
	player.Tap("SummonTen/kPortalButtonUnit");
	// 1,500 of 2,900 gems is more than half, which is what brings up the question.
	player.WaitForText(Text("Popup_LastGems", "1,500", "2,900"));
	player.TakePicture("summon/last-gems");
	player.Tap("MessagePopup/kNoBtn");
	EXPECT_EQ(Gems(player), 2900);
	player.Tap("SummonTen/kPortalButtonUnit");
	player.Tap("MessagePopup/kYesBtn");
	SkipToResult(player);
	EXPECT_EQ(Gems(player), 1400);
	player.Tap("kCloseBtn");
	// No question may come now, or SkipToResult would not find the show.
	player.Tap("SummonOne/kPortalButtonUnit"); // he can pay for many more of these
	SkipToResult(player);
}

TEST(Summon, TheTutorialDrawsOnTheClientUntilThePlayerAccepts)
{
	Player player({ .account = Rich() });
	GameInfo& info = player.Info();
	// The step and the flag together put the game into the tutorial, where a summon is only a
	// proposal.
	info.UserData.TutorialStep = eTutorialStep::Lobby_14001;
	Application::Instance().ConfigData.TutorialFlag = true;
	info.GameConfig.TutoPickLimitLegendCnt = -1; // which no draw can meet
	const int64_t units = Units(player);

	UIPortalPopup& portal = OpenPortal(player, kGate);
	player.Tap("SummonTen/kPortalButtonUnit");
	portal.OnClick_TutorialSummon();
	SkipToResult(player);
	// Nothing here may lead out of the tutorial or sell another summon. Only the tutorial's own
	// two buttons remain.
	EXPECT_FALSE(player.Sees("kReBtn") || player.Sees("kCloseBtn") || player.CanTap("PortalSummonResultPopup/BackBtn"));
	// A copy, since the next try overwrites the list in place.
	const std::vector<RewardData> first = info.PortalResultData.RewardList;
	player.Tap("TutorialReBtn");
	// The draw is left to chance, so the question about losing a legend may or may not come.
	if (player.Sees("MessagePopup/kLossBtn")) // a legend was among them
		player.Tap("MessagePopup/kLossBtn");
	SkipToResult(player);
	EXPECT_NE(info.PortalResultData.RewardList, first);
	EXPECT_EQ(info.PortalResultData.RewardList.size(), 10u);
	player.Tap("TutorialConfirmBtn");
	// The button only asks. Step and units must stay as they were until the question is answered
	// with yes.
	EXPECT_EQ(info.UserData.TutorialStep, eTutorialStep::Lobby_14001);
	EXPECT_EQ(Units(player), units) << "nobody has joined before he agrees";
	player.Tap("MessagePopup/kYesBtn");
	player.WaitUntilGone<UIPortalSummonResultPopup>();
	player.WaitUntil([&] { return Units(player) == units + 10; }, "his ten new pupils");
	EXPECT_GT(info.UserData.TutorialStep, eTutorialStep::Lobby_14004);
}

TEST(Summon, ALegendIsNotSentAwayUnasked)
{
	Player player({ .account = Rich() });
	GameInfo& info = player.Info();
	info.UserData.TutorialStep = eTutorialStep::Lobby_14001;
	Application::Instance().ConfigData.TutorialFlag = true;
	StartTutorialGacha(info);
	// A reference to the live list, so that the change below reaches the screen and later tries
	// can be seen in it.
	std::vector<RewardData>& drawn = GameInfo::Notes().PortalResultData.RewardList;
	// Puts a legend into the fourth place, so that the question comes without waiting for luck.
	drawn[3].Index = kLumi;
	const std::vector<RewardData> lucky = drawn;
	player.Open<UIPortalSummonResultPopup>();
	player.Wait(5);

	player.Tap("TutorialReBtn");
	player.Tap("MessagePopup/kNoBtn");
	// No keeps the ten exactly as they were, the legend included.
	EXPECT_EQ(drawn, lucky);
	player.Tap("TutorialReBtn");
	player.TakePicture("tutorial-legend");
	player.Tap("MessagePopup/kLossBtn");
	EXPECT_NE(drawn, lucky);
}

TEST(Summon, ALegendOfALaterTryIsIntroduced)
{
	Player player({ .account = Rich() });
	GameInfo& info = player.Info();
	info.UserData.TutorialStep = eTutorialStep::Lobby_14001;
	Application::Instance().ConfigData.TutorialFlag = true;
	StartTutorialGacha(info);
	player.Open<UIPortalSummonResultPopup>();
	const auto hasLegend = [&info] {
		return std::ranges::any_of(info.PortalResultData.RewardList, [&info](const RewardData& drawn) {
			return info.GameTable->FindUnit(drawn.Index)->Rarity == eRarityType::Rarity_Legend;
		});
	};
	// Draws until the first ten hold no legend, so that the one to be introduced can come only
	// from a later try.
	while (hasLegend())
		StartTutorialGacha(info);
	player.Open<UIPortalSummonResultPopup>();
	// Repeats the try on screen until chance brings a legend. The five seconds let the cards turn
	// before the button is tapped.
	while (!hasLegend())
	{
		player.Wait(5);
		player.Tap("TutorialReBtn");
	}
	player.WaitFor("UnitJoinPopup");
	SkipToResult(player);
	EXPECT_TRUE(player.Sees("TutorialConfirmBtn"));
}

TEST(Recruit, FocusFilterAndButtonFollowThePieces)
{
	// A recruit takes 100 pieces, so 99 is just too few. With nobody complete, the filter below
	// has to come out empty.
	Player player({ .account = Rich().With([](GameInfo& info) { GivePieces(info, kHana, 99), GivePieces(info, kLumi, 20); }) });
	FManager::Instance().ShowUI<UIRecruitPopup>([](UIRecruitPopup& popup) { popup.SetData(kLumi); });
	player.WaitFor<UIRecruitPopup>();
	EXPECT_EQ(player.Read("kPieceCountLabel"), "20/100");
	// The first row belongs to Hana, who has more pieces, although the screen was opened for Lumi.
	player.Tap(player.Row("kMainFList", 0));
	EXPECT_EQ(player.Read("kPieceCountLabel"), "99/100");
	EXPECT_FALSE(player.CanTap("kRecruitBtn"));
	player.Tap("kFilterToggle");
	EXPECT_TRUE(player.Sees("kNoneObj"));
	EXPECT_FALSE(player.Sees("kUnitRoot"));
}

TEST(Recruit, AMissingFragmentLeadsToTheLessonThatGivesIt)
{
	constexpr int kHaru = 4;
	constexpr int kGuardian = 101006; // who gives it once, as the one of 2-6 does
	// Clearing the chapter would count the lesson as done, and its single reward as given. Taking
	// the clear out again leaves the fragment to be won.
	Player player(
		{ .account = Account().Unit(kKai).ClearedChapters(1).With([](GameInfo& info) { info.StageClearList.Remove(kGuardian); }),
			.scene = "Lobby" });
	const auto ask = [&player] {
		player.Open<UIRecruitPopup>();
		ShowRewardInfo(RewardData(eREWARDTYPE::UNITFRAGMENT, kHaru, 1));
		player.WaitFor("ItemInfoPopup");
	};
	ask();
	// A lesson that is still closed is listed too, but a tap on it only tells which one must be
	// passed first.
	player.TapText("Story 2-6");
	player.WaitForText(Text("Stage_Locked", "2-5"));
	player.TapText("Story 1-6");
	player.WaitFor<UIBattleDetailPopup>();
	EXPECT_TRUE(player.SeesText("1-6"));
	player.PressBack();
	player.WaitUntilGone<UIBattleDetailPopup>();
	EXPECT_EQ(player.TopScreen(), eScreen::CampaignStageListPopup);

	// With the lesson passed its fragment is spent, and the list must now leave it out.
	player.Info().StageClearList.Add(StageClearData(player.Info(), kGuardian, 3));
	ask();
	player.WaitForText("Story 2-6");
	EXPECT_FALSE(player.SeesText("Story 1-6")) << "it gives no more";
}

TEST(Recruit, ACopyIntroducesHimselfToo)
{
	// He has Kai already, so the recruit is a copy and the introduction cannot depend on a new
	// face.
	Player player(
		{ .account = Rich().Unit(kKai, 10).With([](GameInfo& info) { GivePieces(info, kKai, 100); }), .scene = "Lobby" });
	const int64_t units = Units(player);
	player.Open<UIRecruitPopup>([](UIRecruitPopup& popup) { popup.SetData(kKai); });
	player.Tap("kRecruitBtn");
	player.WaitForText(Text("lobby_chargacha_1"));
	player.Tap("kSkipBtn");
	player.WaitFor<UIRecruitPopup>();
	EXPECT_EQ(player.Read("kPieceCountLabel"), "0/100");
	EXPECT_EQ(Units(player), units + 1);
	player.WaitForText(Text("OnAck_FusionSummonResult"));
}

TEST(GachaIntroScene, KeepsWhatIsSavedAndDropsTheRest)
{
	Player player({ .account = Rich(), .scene = "GachaIntroTest" });
	player.Tap("MiddleBtn");
	player.WaitUntil([&] { return player.GetWorld().FindFirst<TestGachaIntroManager>()->HasUnit(); }, "the model");
	// A reference into the live data, so that it follows the buttons. The next line copies the
	// number for the comparison.
	const float& turn = player.Info().GachaUnitInfo.FindUnit(kAkane)->MiddleData.UnitRot.y;
	const float before = turn;
	// The first turn of 15 degrees is saved, the second is dropped by the reset. The last save
	// must then write 15 and not 30.
	for (const char* button : { "TurnUnitBtn", "SaveBtn", "TurnUnitBtn", "ResetBtn", "SaveBtn" })
		player.Tap(button);
	EXPECT_NEAR(turn, before + 15, 0.01f);
	player.TakePicture("summon/staging");
}

// Pictures -----------------------------------------------------------------------------------------------------------

static void Film(Player& player, const std::string& name, int pictures, float interval)
{
	for (int i = 0; i < pictures; i++)
	{
		// Leaves out the two frames reckoned for taking the picture, so that the pictures come
		// about one interval apart. The interval must be longer than that.
		player.Wait(interval - 2 * Player::kFrame);
		player.TakePicture(Format("summon/{0}-{1:D2}", name, i));
	}
}

TEST(SummonPictures, Units)
{
	Player player({ .account = Rich(), .scene = "Lobby" });
	// Ten pupils with two legends and some repeats. Only Kai and Hana are marked as new, so the
	// pictures show new faces and copies side by side.
	for (const int id : { kAkane, kKai, kHana, 2, 3, 18, kLumi, 2, 54, 3 })
		player.Info().PortalResultData.RewardList.emplace_back(UNIT, id, 1, id == kKai || id == kHana);
	PlayGachaUnit(false);
	// 15 pictures half a second apart cover the first 7.5 seconds; the 16 after them follow the
	// introductions for another 24.
	Film(player, "gate", 15, 0.5f);
	Film(player, "intro", 16, 1.5f);
	player.Tap("kSkipBtn");
	Film(player, "cards", 4, 0.55f);
}

TEST(SummonPictures, WeaponsAndBox)
{
	Player player({ .account = Rich(), .scene = "Lobby" });
	OpenPortal(player, kArmoury);
	player.Tap("SummonTen/kPortalButtonUnit");
	Film(player, "weapon", 12, 1.1f);
	SkipToResult(player);
	player.TakePicture("summon/weapon-cards");
	bool isOver = false;
	PlayBoxGacha([&] { isOver = true; });
	Film(player, "box", 6, 0.42f);
	// The background music must be playing again by the end of the filmed part, whether or not the
	// callback has come.
	EXPECT_TRUE(SoundManager::Instance().GetAudioSource(eSndType::BGM, eAudioMixerType::NONE)->IsPlaying());
	player.WaitUntil([&] { return isOver; }, "the callback");
}
