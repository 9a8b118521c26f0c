/*
 * Changes settings in the option popup and in the web pages' popup and checks when a change takes
 * effect, whether it is stored and what a refusal brings back. Most option tests open a tab, tap,
 * save and then look at the part of the game that the setting governs. Several restart the player
 * afterwards, which tells a stored value from one that merely lives in memory. The stored flags
 * and the sound volume are read from shared instances, not from the popup.
 */
#include "engine/render/Renderer.h"
#include "game/core/Host.h"
#include "game/core/LocalPushNotiManager.h"
#include "game/core/Notifications.h"
#include "game/services/SoundManager.h"
#include "game/state/DepartmentData.h"
#include "game/state/ServerTime.h"
#include "game/story/Commands.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/lobby/LobbyEntry.h"
#include "game/ui/lobby/options/UIOptionPopup.h"
#include "game/ui/lobby/web/UIWebViewPopup.h"
#include "game/ui/story/ScenarioMgr.h"
#include "tests/support/game/Player.h"

namespace
{

struct Options : testing::Test
{
	Player player{ { .account = Account() } };

	void Open(eOptionTabType tab)
	{
		player.Open<UIOptionPopup>([tab](UIOptionPopup& popup) { popup.SetData(tab); });
	}
	// The value is the place of the button in its bar, counted from 0.
	void Choose(const std::string& bar, size_t value) { player.Tap(player.WaitFor(bar).Child(value)); }
	int Chosen(const std::string& bar) { return player.WaitFor(bar).Find<FTab>()->kSelectTab; }
	// Waits until the toast has gone, so that a second Save in the same test cannot take the first
	// one's toast for its own.
	void Save()
	{
		player.Tap("kBaseOKBtn");
		player.WaitForText(Text("MainOption_SaveDesc"));
		player.WaitUntil([this] { return !player.SeesText(Text("MainOption_SaveDesc")); }, "the toast's end");
	}
	// A flag that was not stored reads as off, so expecting true also proves that it is there.
	static bool Stored(eSAVETYPE flag) { return FSaveData::Instance().GetValueToBoolean(flag, false); }
	static float Music() { return SoundManager::Instance().GetVolume(eSndType::BGM); }
};

} // namespace

TEST_F(Options, GraphicsTakeEffectAtOnceAndAfterARestart)
{
	Open(eOptionTabType::Graphics);
	Choose("kGraphicPresetTab", 2);
	Choose("kAATab", 1);
	EXPECT_EQ(Chosen("kGraphicPresetTab"), 2) << "the value that it has already";
	Choose("kFrameRateTab", 0);
	Choose("kMobileResolutionTab", 0);
	// Frame rate and resolution have left the preset, and 3 is what the bar shows when the values
	// belong to none.
	EXPECT_EQ(Chosen("kGraphicPresetTab"), 3);
	EXPECT_EQ(player.GetWorld().Get<Host>().FrameRate(), 60) << "not before it is saved";
	Save();
	for (const char* when : { "at once", "after a restart" })
	{
		// Asked for anew in each pass, since the restart at the end of the loop comes between
		// them.
		const Quality& quality = player.GetWorld().Get<Renderer>().ActiveQuality();
		EXPECT_EQ(player.GetWorld().Get<Host>().FrameRate(), 30) << when;
		EXPECT_EQ(quality.samples, 2) << when;
		EXPECT_EQ(quality.shadowDistance, 25) << when;
		EXPECT_LT(quality.renderScale, 1) << when;
		player.Restart();
	}
}

TEST_F(Options, AnotherCharacterQualityAsksFirstAndLeadsToTheTitle)
{
	Open(eOptionTabType::Graphics);
	EXPECT_EQ(Chosen("kGraphicPresetTab"), 3) << "no preset has a first start's values";
	Choose("kGraphicPresetTab", 0);
	player.Tap("kBaseOKBtn");
	player.Tap("kNoBtn");
	player.WaitUntilGone<UIMessagePopup>();
	// Declining drops the unsaved choice: the bar returns to 3 and the stored quality stays on.
	EXPECT_EQ(Chosen("kGraphicPresetTab"), 3);
	EXPECT_TRUE(Stored(eSAVETYPE::GRAPHIC_CHAR_QUALITY_LEVEL));

	// This time the quality alone is changed, which is enough to bring up the question.
	Choose("kCharacterQualityTab", 0);
	player.Tap("kBaseOKBtn");
	player.Tap("kYesBtn");
	player.WaitFor("TitlePopup");
	EXPECT_FALSE(Stored(eSAVETYPE::GRAPHIC_CHAR_QUALITY_LEVEL));
}

TEST_F(Options, AVolumeIsHeardAtOnceAndKeptOnlyIfSaved)
{
	// Finds the control afresh at each call, because the popup is closed and opened again in
	// between. The second child of the sound root is the music.
	const auto music = [this](
						   const char* control) -> Object& { return *player.WaitFor("kSoundRoot").Child(1).FindChild(control); };
	// The yardstick for the whole test; a tap on the slider is expected to leave half of it.
	const float full = Music();
	Open(eOptionTabType::Sound);
	player.Tap(music("kSlider"));
	EXPECT_NEAR(Music(), full / 2, 0.01f);
	player.Tap(music("kToggle"));
	EXPECT_EQ(Music(), 0);
	player.Tap(music("kToggle"));
	EXPECT_NEAR(Music(), full / 2, 0.01f) << "a moment's silence costs no volume";
	player.PressBack();
	// Declining to leave keeps the popup and the change; kLossBtn gives the change up and brings
	// the old volume back.
	player.Tap("kNoBtn"); // he is asked before a change is lost
	player.WaitUntilGone<UIMessagePopup>();
	EXPECT_NEAR(Music(), full / 2, 0.01f);
	player.PressBack();
	player.Tap("kLossBtn");
	player.WaitUntilGone<UIOptionPopup>();
	EXPECT_EQ(Music(), full);

	Open(eOptionTabType::Sound);
	player.Tap(music("kSlider"));
	// A visit to another tab before saving must not lose the slider's new value.
	player.Tap("GraphicsBtn");
	player.Tap("SoundBtn");
	Save();
	// Muting is saved apart from the volume: the restart comes back silent, yet switching the
	// sound on finds the half again.
	player.Tap(music("kToggle"));
	Save();
	player.Restart();
	EXPECT_EQ(Music(), 0);
	Open(eOptionTabType::Sound);
	EXPECT_FALSE(music("kSlider").Find<Widget>()->IsTouchable());
	player.Tap(music("kToggle"));
	EXPECT_NEAR(Music(), full / 2, 0.01f);
}

TEST_F(Options, TheMasterSwitchMutesAllAndOneKindWakesOnlyIt)
{
	Open(eOptionTabType::Noti);
	player.Tap("kSystme_Noti_Toggle");
	player.Tap("kEnergy_Noti_Toggle");
	Save();
	// Both flags that were tapped are off, and those of the other kinds are still stored as on.
	EXPECT_FALSE(Stored(eSAVETYPE::PUSH_ENABLE));
	EXPECT_FALSE(Stored(eSAVETYPE::PUSH_ENERGY));
	EXPECT_TRUE(Stored(eSAVETYPE::PUSH_ARENA));
	EXPECT_TRUE(Stored(eSAVETYPE::PUSH_NIGHT));
}

TEST_F(Options, EachReminderStaysAwayAtOnceAndAfterARestart)
{
	// Creates a reason for each of three reminders: no tickets of two kinds and work that ends in
	// an hour. It does so at every call, because a restart may have put other data in place.
	// OnRest plans the reminders, and the titles are read before OnResume.
	const auto reminders = [this] {
		UserData& user = player.Info().UserData;
		user.Ticket[static_cast<size_t>(eTICKETTYPE::AP)] = user.Ticket[static_cast<size_t>(eTICKETTYPE::ARENA_BATTLE)] = 0;
		DepartmentSlotData work;
		work.EndTime = GetCurrentServerTime(player.Info()).AddHours(1);
		player.Info().DepartmentSlotList.clear();
		player.Info().DepartmentSlotList.Add(std::move(work));
		LocalPushNotiManager::Instance().OnRest();
		// A set, so neither the order of the plans nor two with one title matter.
		std::set<std::string> titles;
		for (const Notification& planned : player.GetWorld().Get<Notifications>().Scheduled())
			titles.insert(planned.title);
		LocalPushNotiManager::Instance().OnResume();
		return titles;
	};
	std::set<std::string> expected = { Text("PUSH_ENERGY_TITLE"), Text("PUSH_ARENA_TITLE"), Text("PUSH_SCHOOL_TITLE") };
	EXPECT_EQ(reminders(), expected);
	for (const std::string kind : { "Energy", "Arena", "School" })
	{
		Open(eOptionTabType::Noti);
		player.Tap("k" + kind + "_Noti_Toggle");
		Save();
		// The switches add up: after Energy two titles are left, after Arena one, after School
		// none. The same kind names the toggle and, in capitals, the text.
		expected.erase(Text("PUSH_" + ToUpper(kind) + "_TITLE"));
		EXPECT_EQ(reminders(), expected);
		player.Restart();
		EXPECT_EQ(reminders(), expected);
	}
}

TEST_F(Options, TheLanguageChangesInPlaceAndStays)
{
	Open(eOptionTabType::Language);
	player.TapText("Español");
	// Tapping a language does not translate the popup yet; that comes with saving.
	EXPECT_EQ(player.Read("OptionPopup/kTitleLabel"), "Options");
	// Kept as a copy, since the glossary's own entry is expected to change.
	const std::string term = ScenarioMgr::Instance().GetScenarioTremParam(1)->Title;
	Save();
	EXPECT_NE(player.Read("OptionPopup/kTitleLabel"), "Options");
	EXPECT_NE(ScenarioMgr::Instance().GetScenarioTremParam(1)->Title, term) << "the glossary follows";
	player.Restart();
	EXPECT_EQ(FLocalizeString::Instance().Language(), eLANGUAGE::ESP);
}

TEST_F(Options, SavingTheLanguageTouchesNothingElse)
{
	using enum eSAVETYPE;
	// Stored directly, past the popup, so that the values need not agree with any preset. If
	// saving wrote a preset's values back, some of these would change.
	static constexpr std::pair<eSAVETYPE, int> kChosen[] = { { GRAPHIC_QUALITY_LEVEL, 1 }, { GRAPHIC_FRAME_RATE_LEVEL, 0 },
		{ GRAPHIC_EFFECT_LEVEL, 0 }, { GRAPHIC_LIGHT_EFFECT, 0 }, { GRAPHIC_ANTI_ALIANCING, 1 },
		{ GRAPHIC_LIGHT_EFFECT_LEVEL, 0 }, { GRAPHIC_MOBILE_SCREEN_RESOLUTION_LEVEL, 2 }, { Sound_BGM_Flag, 0 },
		{ PUSH_ENABLE, 1 }, { PUSH_NIGHT, 1 } };
	for (const auto& [setting, value] : kChosen)
		FSaveData::Instance().SetValue(setting, value);
	const int samples = player.GetWorld().Get<Renderer>().ActiveQuality().samples;
	Open(eOptionTabType::Graphics);
	EXPECT_EQ(Chosen("kAATab"), 1) << "as it is stored, whatever the preset says";
	player.Tap("LanguageBtn");
	player.TapText("Español");
	Save();
	// The default of -1 is none of the chosen values, so a setting that has vanished fails as
	// well.
	for (const auto& [setting, value] : kChosen)
		EXPECT_EQ(FSaveData::Instance().GetValueToInteger(setting, -1), value) << EnumText(setting);
	EXPECT_EQ(player.GetWorld().Get<Renderer>().ActiveQuality().samples, samples);
}

TEST_F(Options, AnotherGameIsMarkedUntilItsFirstVisit)
{
	Open(eOptionTabType::CrossGamesStore);
	EXPECT_FALSE(player.Sees("kBaseOKBtn") || player.Sees("kCrossRightObj"));
	EXPECT_TRUE(player.Sees("kCrossRewardObj"));
	player.Tap("StoreBtn");
	player.Tap("kYesBtn");
	// The mark has to go once the visit is confirmed, while the option popup is still open.
	player.WaitUntilGone<UIMessagePopup>();
	EXPECT_FALSE(player.Sees("kCrossRewardObj"));
}

TEST(WebView, EveryPageComesWithTheGameInEveryLanguage)
{
	Player player({ .account = Account() });
	using enum eWebURLType;
	// _MAX_ is the count and no language itself, so the loop stops before it.
	for (int language = 0; language < static_cast<int>(eLANGUAGE::_MAX_); language++)
	{
		player.SetLanguage(static_cast<eLANGUAGE>(language));
		for (const eWebURLType type : { Notice, NoticeLobby, Questions, Terms, Coupon })
		{
			ShowWebViewPopup(type);
			player.WaitFor<UIWebViewPopup>();
			// The waiting sign ends with success or failure; the error object then tells which it
			// was.
			player.WaitUntil([&] { return !player.Sees("kWaitObj"); }, "the page");
			EXPECT_FALSE(player.Sees("kErrorObj")) << player.Info().GetWebURL(type);
			player.PressBack();
			player.WaitUntilGone<UIWebViewPopup>();
		}
	}
}

TEST(WebView, TheBackKeyWalksBackBeforeItClosesAndAMissingPageSaysSo)
{
	Player player({ .account = Account() });
	ShowWebViewPopup(eWebURLType::Questions);
	player.WaitFor<UIWebViewPopup>();
	WebPage& page = *player.WaitFor("kPage").Find<WebPage>();
	// Compares the end of the address, as the part before it depends on where the pages are kept.
	const auto waitFor = [&](const char* file) { player.WaitUntil([&] { return page.Address().ends_with(file); }, file); };
	waitFor("help/en.html");
	// Cuts at the last slash and puts the neighbour there: a path ending in help/en.html becomes
	// one ending in help/es.html. This gives the page a history to walk back.
	page.Load(page.Address().substr(0, page.Address().rfind('/')) + "/es.html");
	waitFor("help/es.html");
	player.PressBack();
	waitFor("help/en.html");
	// Time for a popup that closes by mistake to disappear; the back key must have used up the
	// history alone.
	player.Wait(1);
	ASSERT_TRUE(player.Screen<UIWebViewPopup>());
	// No earlier page is left, so this one closes the popup.
	player.PressBack();
	player.WaitUntilGone<UIWebViewPopup>();

	player.Open<UIWebViewPopup>([](UIWebViewPopup& popup) { popup.SetData("Web/nothing/en"); });
	player.WaitFor("kErrorObj");
}
