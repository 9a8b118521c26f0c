#include "Sweep.h"

#include "engine/core/Text.h"
#include "game/screens/Bars.h"
#include "game/screens/UIAssets.h"
#include "game/state/ServerTime.h"
#include "tests/support/game/Inspection.h"
#include "tests/support/game/Redraw.h"

#include <gtest/gtest.h>

static void PrintTo(const ScreenVisit& visit, std::ostream* out) { *out << NameOf(visit); }

struct Setting
{
	const char* name;
	eLANGUAGE language;
	int width;
	int height;
};
static constexpr Setting kSettings[] = {
	{ "English", eLANGUAGE::ENG, 1280, 720 },
	{ "English-4x3", eLANGUAGE::ENG, 1024, 768 },
	{ "English-21x9", eLANGUAGE::ENG, 1680, 720 },
	{ "Korean", eLANGUAGE::KOR, 1280, 720 },
	{ "Japanese", eLANGUAGE::JPN, 1280, 720 },
	{ "SimplifiedChinese", eLANGUAGE::CHS, 1280, 720 },
	{ "TraditionalChinese", eLANGUAGE::CHT, 1280, 720 },
	{ "Spanish", eLANGUAGE::ESP, 1280, 720 },
};

/// One game for each screen, so that what one leaves behind cannot fail the next, and each can run alone.
class Sweep : public testing::TestWithParam<ScreenVisit>
{
protected:
	FComponent* Shown() const { return FManager::Instance().GetActiveUI(Replace(_visit.type->Name(), "UI", "")); }
	void Open();
	void Close(FComponent& screen);

	const ScreenVisit& _visit = GetParam();
	Player _player{ { .account = Account::Seasoned(), .scene = _visit.scene } };
};

/// No player sees a popup over the black of the blank scene, so its picture should not either.
static void AddScenery()
{
	FManager& manager = FManager::Instance();
	const bool isBlankScene = typeid(manager) == typeid(FManager);
	if (!isBlankScene || manager.Owner().FindBelow("Scenery") != nullptr)
		return;
	if (Object* scenery = CreateUIObject("Gallery/Scenery", eResourceLoadType::Any, manager.Owner()))
		scenery->SetActive(true);
}

void Sweep::Open()
{
	// An offer that some screens make by chance would cover them.
	_player.Info().UserData.SuddenPackageNextTime = GetTomorrowTime(GetCurrentServerTime(_player.Info()));
	if (_visit.prepare)
		_visit.prepare(_player);
	if (Player::Draws() && !_visit.hasPlace)
		AddScenery();
	_visit.show();
	_player.WaitUntil([this] { return Shown() != nullptr; }, "the screen to open");
	_player.Settle();
}

void Sweep::Close(FComponent& screen)
{
	if (screen.IsBackButton() && screen.Screen() != eScreen::DravixPlayPopup) // a battle answers with its pause
		_player.PressBack();
	else
		FManager::Instance().HideUI(screen);
	_player.Settle();
	// What the test has changed would be lost, or the rest of a story.
	for (const char* yes : { "MessagePopup/kLossBtn", "StorySkipPopup/ConfirmBtn" })
		if (Shown() != nullptr && _player.CanTap(yes))
			_player.Tap(yes);
	_player.WaitUntil([this] { return Shown() == nullptr; }, "the back key to close it");
	_player.Settle();
}

/// Its information button would open the guide without a topic.
static bool LacksTopic(const FComponent& screen)
{
	const Object* button = screen.Owner().FindBelow("kInfoBtnObj");
	const std::string name = EnumText(screen.Screen());
	return button && button->IsActive() &&
		!GameInfo::Instance().GameClientTable->FindGuide([&](const GuideRow& row) { return row.Prefab == name; });
}

/// The currencies stand in the same line as a page's title, and cover its end.
static bool IsTitleCovered(const FComponent& screen)
{
	constexpr float kGap = 10;
	const UIEvents& events = screen.GetWorld().Get<UIEvents>();
	const Object* head = FManager::Instance().Owner().FindBelow("BackHomeUnit");
	if (!screen.TopBarUnit() || !head || !head->IsActive())
		return false;
	const Label& title = *head->FindBelow("kNameLabel")->Find<Label>();
	const Rect room = events.PixelsOf(title);
	const Object& guide = *head->FindBelow("kInfoBtnObj");
	const Rect last = guide.IsActive() ? events.PixelsOf(*guide.Find<Widget>()) : room;
	const float end = last.x + last.width;
	const Object& bar = *screen.TopBarUnit()->Owner().FindBelow("kBar");
	for (size_t i = 0; i < bar.ChildCount(); i++)
		if (const Widget* part = bar.Child(i).Find<Widget>();
			part && part->Owner().IsActive() && events.PixelsOf(*part).x < end + kGap)
			return title.Owner().IsActive();
	return false;
}

TEST_P(Sweep, ReadsWellAndCanBeUsed)
{
	constexpr float kEntrance = 0.5f;               // seconds in which rows and cards fly in
	const bool isOwnedByScene = Shown() != nullptr; // as the title's screen is: it stays
	const size_t count = std::getenv("DRAVIX_FIRST_SETTING") ? 1 : std::size(kSettings);
	for (const Setting& setting : std::span(kSettings).first(count))
	{
		SCOPED_TRACE(setting.name);
		_player.Resize(setting.width, setting.height);
		if (setting.language != FLocalizeString::Instance().Language())
			_player.SetLanguage(setting.language);
		if (!isOwnedByScene)
			Open();
		if (_visit.use)
			_visit.use(_player);
		_player.Wait(kEntrance);
		ASSERT_NE(Shown(), nullptr) << "It has closed before anybody could read it.";

		EXPECT_FALSE(LacksTopic(*Shown())) << "Guide.csv needs a topic for its information button.";
		EXPECT_FALSE(IsTitleCovered(*Shown())) << "A shorter word is needed: currencies cover the title's end.";
		const Flaws flaws = Inspect(Shown()->Owner());
		for (const std::string& flaw : flaws)
			ADD_FAILURE() << flaw;
		if (&setting == kSettings)
			_player.TakePicture("screens/" + NameOf(_visit));
		else if (!flaws.empty())
			_player.TakePicture("flaws/" + NameOf(_visit) + "-" + setting.name);
		if (&setting == &kSettings[count - 1])
			for (const std::string& flaw : LostByRedraw(_player, *Shown()))
				ADD_FAILURE() << flaw;
		if (!isOwnedByScene && Shown() != nullptr)
			Close(*Shown());
		CheckErrors();
	}
}

INSTANTIATE_TEST_SUITE_P(, Sweep, testing::ValuesIn(AllVisits()), [](const auto& test) { return NameOf(test.param); });
