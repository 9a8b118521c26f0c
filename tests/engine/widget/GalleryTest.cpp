/*
 * Builds the widget gallery in a real window, operates it through the names of its objects and
 * saves a picture at each stage. Open makes window, screen and gallery for the tests that show it,
 * and a Run stands between a change and its picture. The last test makes its own window and
 * screen, puts labels among meshes and reads pixels back to learn which of them are hidden.
 */
#include "Screen.h"
#include "engine/render/MeshRenderer.h"
#include "engine/widget/DropDown.h"
#include "engine/widget/InputField.h"
#include "engine/widget/Label.h"
#include "engine/widget/Panel.h"
#include "engine/widget/ScrollView.h"

#include <cstdlib>

/// Clicks through the gallery and leaves pictures in build/shots for people to look at.
class Gallery : public testing::Test
{
protected:
	// The window comes first, since the screen takes its size from it and makes the drawing
	// renderer for it.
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
		// A skip here leaves out the test body, but TearDown still runs and then finds both
		// pointers empty.
		if (std::getenv("DISPLAY") == nullptr)
			GTEST_SKIP() << "Drawing needs a display.";
	}
	void TearDown() override
	{
		// The screen's renderer was made for this window, so the screen has to go first.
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
	// Letters 5 to 17 are "headmistress", so the next picture shows a marked word.
	events.Find("MailInput")->Find<InputField>()->Select(5, 17);
	screen->Run(0.1f);
	screen->Shoot("writing");
	events.Press("LanguageList");
	screen->Run(0.3f);
	screen->Shoot("controls-used");
	// The path names the list and then its entry. Entries count from 0, so the third one gives the
	// value 2.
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
	// Press refuses a button that something covers, so it tells whether a finger could reach it.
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
	// 1680 x 720 is the shape of 2520 x 1080, for which the root is 1680 x 720 units: one unit is
	// one pixel here.
	Open(1680, 720);
	screen->Shoot("21-9");
}

TEST_F(Gallery, TextStandsInTheWorld)
{
	// Open is not used, as its gallery would cover the scene.
	window = std::make_unique<Window>(WindowSettings{ .waitsForScreen = false });
	screen = std::make_unique<Screen>(window.get());
	World& world = screen->world;
	Camera& camera = world.Create("Camera").Add<Camera>();
	camera.Owner().SetPosition({ 0, 1.6f, -5 });
	camera.Owner().LookAt({ 0, 1, 0 });
	camera.cullingMask = ~MaskOf(eLayer::UI);
	const auto add = [&](const MeshPtr& mesh, const Vec3& place, const Color& color) {
		MeshRenderer& added = world.Create("Thing").Add<MeshRenderer>();
		added.SetMesh(mesh);
		added.SetSharedMaterial(std::make_shared<Material>("Unlit"));
		added.OwnMaterial()->SetColor("_BaseColor", color);
		added.Owner().SetPosition(place);
	};
	// Neither thing has more red than 0.8, which keeps both below the 0.95 by which hasLetters
	// knows white text.
	add(Mesh::Plane(20, 20), { 0, 0, 0 }, { 0.4f, 0.6f, 0.4f, 1 });
	add(Mesh::Sphere(0.5f, 32), { 1.2f, 1, -0.5f }, { 0.8f, 0.4f, 0.3f, 1 });
	const auto write = [&](const char* text, const Vec3& place, float tilt) {
		Object& sign = world.Create("Sign");
		sign.SetPosition(place);
		sign.SetRotation(FromEuler({ tilt, 0, 0 }));
		// Letters of size 40 become 0.4 units of the world high.
		sign.SetLocalScale(Vec3(0.01f));
		sign.Add<Panel>();
		Label& label = sign.AddChild("Text").Add<Label>();
		label.SetFontSize(40);
		label.SetOverflow(eOverflow::ResizeFreely);
		label.SetText(text);
	};
	write("Floor 27", { -1.5f, 1.2f, 0 }, 0);
	// The ball at z -0.5 stands between the camera at z -5 and this sign at z 0.6.
	write("Behind the ball", { 1.2f, 1.1f, 0.6f }, 0);
	write("On the ground", { 0, 0, -2 }, 90);
	screen->Run(0.1f);
	screen->Shoot("world");

	const TexturePtr picture = screen->renderer.ReadScreen();
	// One bright pixel is enough, so a false answer means that there is none in the whole
	// rectangle. Right and bottom are not included.
	const auto hasLetters = [&](int left, int right, int top, int bottom) {
		for (int y = top; y < bottom; ++y)
			for (int x = left; x < right; ++x)
				if (picture->Pixel(x, y).r > 0.95f)
					return true;
		return false;
	};
	EXPECT_TRUE(hasLetters(360, 550, 310, 360));
	EXPECT_TRUE(hasLetters(615, 735, 320, 365)) << "beside the ball";
	EXPECT_FALSE(hasLetters(750, 865, 320, 365)) << "behind the ball";
	EXPECT_TRUE(hasLetters(360, 920, 580, 630)) << "and not inside of the ground";
}
