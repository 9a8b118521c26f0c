#include "Screen.h"
#include "engine/widget/DropDown.h"
#include "engine/widget/InputField.h"
#include "engine/widget/Panel.h"
#include "engine/widget/ScrollView.h"

#include <cstdlib>

/// Clicks through the gallery and leaves pictures in build/shots for people to look at.
class Gallery : public testing::Test
{
protected:
	void Open(int width, int height)
	{
		window = std::make_unique<Window>(WindowSettings{ .width = width, .height = height, .waitsForScreen = false });
		screen = std::make_unique<Screen>(window.get());
		Camera& back = screen->world.Create("Camera").Add<Camera>();
		back.clearMode = eClearMode::Color;
		screen->templates.Create("Gallery/Widgets", screen->world, &screen->root.Owner());
		screen->Run(0.3f);
	}
	void SetUp() override
	{
		if (std::getenv("DISPLAY") == nullptr)
			GTEST_SKIP() << "Drawing needs a display.";
	}
	void TearDown() override
	{
		screen.reset();
		window.reset();
	}

	std::unique_ptr<Window> window;
	std::unique_ptr<Screen> screen;
};

TEST_F(Gallery, ShowsEveryWidget)
{
	Open(1280, 720);
	UIEvents& events = screen->events;
	screen->Shoot("controls");

	events.Press("AutoCheck");
	events.Press("UltraRadio");
	events.Press("NoticeSwitch");
	events.Press("NameInput");
	screen->input.Type("Mira 미라");
	screen->Run(0.4f);
	events.Press("MailInput");
	screen->input.Type("Dear headmistress,\nthe hammer is mine.");
	screen->Run(0.1f);
	events.Find("MailInput")->Find<InputField>()->Select(5, 17);
	screen->Run(0.1f);
	screen->Shoot("writing");
	events.Press("LanguageList");
	screen->Run(0.3f);
	screen->Shoot("controls-used");
	events.Press("Drop-down List/日本語");
	screen->Run(0.3f);
	EXPECT_EQ(events.Find("LanguageList")->Find<DropDown>()->Value(), 2);

	for (const std::string page : { "Text", "Lists", "Images" })
	{
		events.Press(page + "Tab");
		screen->Run(0.3f);
		screen->Shoot(page);
	}
	events.Press("ControlsTab");
	screen->world.FindFirst<Panel>()->Owner().FindBelow("Confirm")->SetActive(true);
	screen->Run(0.3f);
	screen->Shoot("popup");
	EXPECT_THROW(events.Press("PrimaryBtn"), std::runtime_error) << "the popup covers it";
	events.Press("Confirm/CloseBtn");
	EXPECT_NO_THROW(events.Press("PrimaryBtn"));
}

TEST_F(Gallery, PiecesMakeAScreen)
{
	Open(1280, 720);
	screen->root.Owner().Child(0).SetActive(false);
	screen->templates.Create("Gallery/Screen", screen->world, &screen->root.Owner());
	screen->Run(0.5f);
	screen->Shoot("screen");
	EXPECT_NO_THROW(screen->events.Press("SummonBtn"));
}

TEST_F(Gallery, FitsOldTablets)
{
	Open(1024, 768);
	screen->Shoot("4-3");
}

TEST_F(Gallery, FitsWidePhones)
{
	Open(1680, 720);
	screen->Shoot("21-9");
}
