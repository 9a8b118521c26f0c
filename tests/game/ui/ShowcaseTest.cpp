/*
 * Draws the showcase screen in a real window and plays through it by pressing widgets by name,
 * checking what is open and saving pictures on the way. Open builds the window, then the world on
 * it, then the scene, and takes over the manager that belongs to this scene. Press waits until
 * nothing blocks touches before it lets more time pass, so the next press meets a screen that can
 * take it.
 */
#include "UIWorld.h"

#include "game/demo/UIShowcasePopup.h"
#include "game/services/ContentPorts.h"

#include <gtest/gtest.h>

#include <cstdlib>

/// Plays with the showcase as a player would, and leaves pictures in build/shots for people to look at.
class Showcase : public testing::Test
{
protected:
	// Without a display the body is skipped, yet TearDown still runs; its resets cope with
	// pointers that were never set.
	void SetUp() override
	{
		if (std::getenv("DISPLAY") == nullptr)
			GTEST_SKIP() << "Drawing needs a display.";
	}
	void Open(int width, int height)
	{
		window = std::make_unique<Window>(WindowSettings{ .width = width, .height = height, .waitsForScreen = false });
		game = std::make_unique<UIWorld>(window.get());
		game->Await(game->tasks.Start(scenes.Open("TestUI")));
		game->manager = &FManager::Instance();
		game->Await(game->tasks.Start(
			[]() -> Task { co_await Until([] { return FManager::Instance().IsActiveUI(eScreen::ShowcasePopup); }); }()));
		game->Run(0.5f);
	}
	void TearDown() override
	{
		game.reset();
		window.reset();
	}
	void Press(const char* name, float seconds = 0.5f)
	{
		game->world.Get<UIEvents>().Press(name);
		const auto isSettled = [this] { return !CommonUIManager::Instance().IsBlocked(); };
		// The condition is handed over as an argument and so copied into the coroutine, because
		// the lambda itself is gone before the task ends.
		game->Await(game->tasks.Start([](auto test) -> Task { co_await Until(test); }(isSettled)));
		game->Run(seconds);
	}

	std::unique_ptr<Window> window;
	std::unique_ptr<UIWorld> game;
	ContentScenes scenes;
};

TEST_F(Showcase, OpensStacksAndCloses)
{
	Open(1280, 720);
	const FManager& manager = *game->manager;
	game->Shoot("page");

	Press("QuestionBtn");
	game->Shoot("question");
	EXPECT_THROW(Press("ToastBtn"), std::runtime_error) << "the question covers it";
	Press("kYesBtn", 0.3f);
	EXPECT_TRUE(manager.IsActiveUI(eScreen::MessageToastPopup)) << "what Yes does";
	game->Shoot("toast");
	game->Run(3);
	EXPECT_FALSE(manager.IsActiveUI(eScreen::MessageToastPopup));

	Press("TimerBtn", 1);
	game->Shoot("timer");
	game->Run(5);
	EXPECT_FALSE(manager.IsActiveUI(eScreen::MessagePopup));

	Press("InputBtn");
	Press("kInput");
	game->world.Get<Input>().Type("Dawnbreaker");
	game->Run(0.2f);
	game->Shoot("input");
	Press("kConfirmBtn");
	game->Shoot("system-toast");
	Press("ErrorBtn");
	game->Shoot("long-text");
	Press("OkBtn");
	Press("SystemBtn");
	game->Shoot("system");
	Press("kNoBtn");
	Press("kGoodsBtn");
	EXPECT_TRUE(manager.IsActiveUI(eScreen::GoodsListPopup));
	game->Shoot("goods");
	Press("GoodsListPopup/CloseBtn");
	Press("GuideBtn", 1);
	game->Shoot("guide");
	Press("TutorialUnit/kTouchArea", 0.25f);
	game->Shoot("sweep");
	game->Run(0.25f);
	game->Shoot("sweep-covered");
	game->Run(1);
	Press("WarningBtn", 0.3f);
	game->Shoot("warning");
	game->Run(3);
	EXPECT_TRUE(game->IsFree());
	EXPECT_EQ(manager.GetLastActiveUI()->Class().Name(), "UIShowcasePopup");
}

TEST_F(Showcase, ScrollsTenThousandRows)
{
	Open(1280, 720);
	FList& list = *game->world.FindFirst<UIShowcasePopup>()->Owner().FindBelow("kItemList")->Find<FList>();
	const size_t widgets = game->world.FindAll<Widget>(true).size();
	Input& input = game->world.Get<Input>();
	const Vec2 middle = game->world.Get<UIKit>().ScreenSize() / 2.0f - Vec2(200, 100);
	input.Press(0, middle);
	// Run(0.01f) still steps one whole frame of 0.05 s, so ten moves of 25 make 250 units in half
	// a second, and the list has speed left when it is released.
	for (int i = 1; i <= 10; i++)
	{
		input.Move(0, middle + Vec2(0, 25 * i));
		game->Run(0.01f);
	}
	input.Release(0, middle + Vec2(0, 250));
	game->Run(1);
	EXPECT_EQ(list.FindRow(0), nullptr) << "it ran on after the drag";
	game->Shoot("list-dragged");

	list.SpringSetFocus(9999);
	game->Run(3);
	ASSERT_NE(list.FindRow(9999), nullptr);
	game->Shoot("list-end");
	// Jumps without the spring: 0.1 s is two frames, where the way to the last row was given 3 s.
	list.SpringSetFocus(5000, 0, true);
	game->Run(0.1f);
	EXPECT_NE(list.FindRow(5000), nullptr);
	EXPECT_EQ(list.FindRow(9999), nullptr);
	EXPECT_EQ(game->world.FindAll<Widget>(true).size(), widgets) << "scrolling makes no rows";
}

TEST_F(Showcase, SpeaksAllLanguagesInPlace)
{
	Open(1280, 720);
	Press("QuestionBtn");
	for (const eLANGUAGE language :
		{ eLANGUAGE::KOR, eLANGUAGE::JPN, eLANGUAGE::CHS, eLANGUAGE::CHT, eLANGUAGE::ESP, eLANGUAGE::ENG })
	{
		game->tasks.Start(InitLocalize(language, true));
		game->Run(0.2f);
		EXPECT_EQ(game->world.Get<UIEvents>().Find("NoticeBtn/Label")->Find<Label>()->Text(),
			FLocalizeString::Instance().GetText("Showcase_Btn_Notice"));
		// The question stays open for the first change of language and is then closed, so the
		// remaining pictures show the page.
		if (language == eLANGUAGE::KOR)
			game->manager->HideUI();
		game->Run(0.3f);
		game->Shoot("language-" + std::string(EnumName(language)));
	}
}

TEST_F(Showcase, FitsOtherScreens)
{
	Open(1024, 768);
	game->Shoot("4-3");
	// Open replaces the window before the world, so without this call the old window would go
	// while the old world still stands on it. The framework calls TearDown once more at the end,
	// for the second pair.
	TearDown();
	Open(1680, 720);
	Press("NoticeBtn");
	game->Shoot("21-9");
}
