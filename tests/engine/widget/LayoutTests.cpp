/*
 * Checks where widgets end up, how large they are and how often their drawing data is sent again.
 * Each test builds a screen, adds widgets below its root and runs a few steps, because anchors and
 * tables do their work during an update. Labels are the exception: their size is read without a
 * step. Places count from the middle of the parent, upwards and to the right.
 */
#include "Screen.h"
#include "engine/render/CanvasCallData.h"
#include "engine/widget/EdgeAnchor.h"
#include "engine/widget/Grid.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "engine/widget/Panel.h"
#include "engine/widget/TouchArea.h"
#include "engine/widget/UIAnchor.h"
#include "engine/widget/WidgetTweens.h"

TEST(Roots, FitEveryScreen)
{
	struct Case
	{
		const char* name;
		int width, height, activeWidth, activeHeight;
	};
	// The smaller of width / 1280 and height / 720 is the scale, so neither side gets less room
	// than the design. For the old tablet these are 1.6 and 2.13, and 1536 / 1.6 gives a height of
	// 960.
	const Case cases[] = {
		{ "the design itself", 1280, 720, 1280, 720 },
		{ "an old tablet", 2048, 1536, 1280, 960 },
		{ "a wide phone", 2400, 1080, 1600, 720 },
		{ "a very wide one", 2520, 1080, 1680, 720 },
	};
	for (const Case& c : cases)
	{
		// A new screen for each case starts at 1280 x 720 with no notices counted.
		Screen screen;
		UIAnchor& anchor = screen.Add<TouchArea>("corner", { 0, 0 }, 10, 10).Owner().Add<UIAnchor>();
		anchor.side = eAnchorSide::TopRight;
		int notices = 0;
		screen.kit.onScreenResized.Add(anchor, [&] { ++notices; });
		screen.world.Get<Renderer>().SetScreenSize(c.width, c.height);
		screen.Run(0.05f);
		EXPECT_EQ(screen.root.ActiveWidth(), c.activeWidth) << c.name;
		EXPECT_EQ(screen.root.ActiveHeight(), c.activeHeight) << c.name;
		EXPECT_EQ(Vec2(anchor.Owner().LocalPosition()), Vec2(c.activeWidth / 2, c.activeHeight / 2)) << c.name;
		// The first case sets the size that the screen already has, and that is no change to tell
		// of.
		EXPECT_EQ(notices, c.width == 1280 ? 0 : 1) << c.name;
	}
}

TEST(Anchors, KnowEveryReference)
{
	Screen screen;
	Object& frame = screen.Add<TouchArea>("frame", { 100, 50 }, 200, 100).Owner();
	Object& clipped = screen.root.Owner().AddChild("clipped");
	Panel& panel = clipped.Add<Panel>();
	panel.SetClipping(eClipping::Soft);
	// Middle and size. The lower left corner is therefore at 10 - 150 and 20 - 100.
	panel.SetBaseClipRegion({ 10, 20, 300, 200 });
	Object& open = screen.root.Owner().AddChild("open");
	open.Add<Panel>();
	Object& group = screen.root.Owner().AddChild("group");
	screen.Add<TouchArea>("a", { 0, 0 }, 100, 100, &group);
	screen.Add<TouchArea>("b", { 200, 0 }, 100, 100, &group);

	struct Case
	{
		const char* name;
		Object* container;
		eAnchorSide side;
		Vec2 expected;
	};
	// A panel without clipping counts as the whole screen. The group has no size of its own, so
	// its widgets are taken together: from -50 to 250, where the right edge of "b" lies.
	const Case cases[] = {
		{ "a widget", &frame, eAnchorSide::TopRight, { 200, 100 } },
		{ "a widget's middle", &frame, eAnchorSide::Center, { 100, 50 } },
		{ "a clipping panel", &clipped, eAnchorSide::BottomLeft, { -140, -80 } },
		{ "a panel without clipping", &open, eAnchorSide::Left, { -640, 0 } },
		{ "all widgets of an object", &group, eAnchorSide::Right, { 250, 0 } },
		{ "the camera's picture", nullptr, eAnchorSide::Bottom, { 0, -360 } },
	};
	for (const Case& c : cases)
	{
		// Each anchor sits directly below the root, so that its local position is in the root's
		// units.
		UIAnchor& anchor = screen.root.Owner().AddChild("anchored").Add<UIAnchor>();
		anchor.container = c.container;
		anchor.side = c.side;
		screen.Run(0.02f);
		const Vec2 place(anchor.Owner().LocalPosition());
		EXPECT_NEAR(place.x, c.expected.x, 0.01f) << c.name;
		EXPECT_NEAR(place.y, c.expected.y, 0.01f) << c.name;
	}
}

TEST(Anchors, StretchBetweenEdges)
{
	Screen screen;
	TouchArea& frame = screen.Add<TouchArea>("frame", { 30, 0 }, 200, 100);
	TouchArea& inner = screen.Add<TouchArea>("inner", { 0, 0 }, 1, 1, &frame.Owner());
	EdgeAnchor& anchor = inner.Owner().Add<EdgeAnchor>();
	// A share of the frame's width and then a distance in units. The left edge is 10 from the
	// frame's left and the right edge at its half: 100 - 10 is 90, and later 200 - 10 is 190.
	anchor.left = { 0, 10 };
	anchor.right = { 0.5f, 0 };
	screen.Run(0.02f);
	EXPECT_EQ(inner.Size(), Vec2(90, 100));
	frame.SetSize(400, 60);
	screen.Run(0.02f);
	EXPECT_EQ(inner.Size(), Vec2(190, 60));
	// From -190 to 0 the middle is -95. It is local to the frame, whose own place at 30 does not
	// count.
	EXPECT_EQ(inner.Owner().LocalPosition(), Vec3(-95, 0, 0));
}

TEST(Anchors, KeepClearOfANotch)
{
	Screen screen;
	Object& page = screen.root.Owner().AddChild("page");
	page.Add<Panel>();
	TouchArea* bars[2];
	for (const bool isSafe : { false, true })
	{
		bars[isSafe] = &screen.Add<TouchArea>("bar", { 0, 0 }, 1, 1, &page);
		bars[isSafe]->Owner().Add<EdgeAnchor>().isSafe = isSafe;
	}
	// Left 80 and bottom 20. The safe bar loses that much of its size, and its middle moves by
	// half of it, 40 to the right and 10 up.
	screen.kit.SetSafeMargins({ 80, 20, 0, 0 });
	screen.Run(0.02f);
	EXPECT_EQ(bars[false]->Size(), Vec2(1280, 720));
	EXPECT_EQ(bars[true]->Size(), Vec2(1200, 700));
	EXPECT_EQ(bars[true]->Owner().LocalPosition(), Vec3(40, 10, 0));
}

TEST(Arrangements, LeaveOutWhatIsHidden)
{
	Screen screen;
	Object& owner = screen.root.Owner().AddChild("table");
	Table& table = owner.Add<Table>();
	// The 10 stands once between two rows. The last row's middle is at 20 + 10 + 50 + 10 + 15 =
	// 105 below the top, and at 20 + 10 + 15 = 45 without the second row.
	table.padding = { 0, 10 };
	const float heights[] = { 20, 50, 30 };
	for (const float height : heights)
		screen.Add<TouchArea>("row", { 0, 0 }, 100, static_cast<int>(height), &owner);
	const auto place = [&](std::size_t i) { return owner.Child(i).LocalPosition().y; };
	screen.Run(0.02f);
	EXPECT_EQ(place(2), -105);
	owner.Child(1).SetActive(false);
	EXPECT_EQ(place(2), -105) << "not before somebody asks";
	table.RepositionLater();
	EXPECT_EQ(place(2), -105) << "and then at the next update";
	screen.Run(0.02f);
	EXPECT_EQ(place(2), -45);
	owner.Child(1).SetActive(true);
	table.Reposition();
	EXPECT_EQ(place(2), -105) << "or now";
}

TEST(Labels, HaveTheirSizeAtOnce)
{
	Screen screen;
	Label& label = screen.Add<Label>("label", { 0, 0 }, 200, 30);
	label.SetFontSize(20);
	label.SetOverflow(eOverflow::ResizeHeight);
	label.SetText("one line");
	EXPECT_EQ(label.Height(), 25);
	label.SetText("this text is much too long to stand on one line only");
	EXPECT_EQ(label.Height(), 75);
	// The height returns to the 30 given to Add, and the three lines have to fit by printing
	// smaller. FontSize keeps the wanted size and PrintedFontSize tells the real one.
	label.SetOverflow(eOverflow::Shrink);
	EXPECT_EQ(label.Height(), 30);
	EXPECT_LT(label.PrintedFontSize(), 20);
	EXPECT_TRUE(label.IsComplete());

	TweenFontSize& tween = TweenFontSize::Begin(label.Owner(), 1, 31);
	// Halfway from 20 to 31 is 25.5, and the size is cut to a whole number.
	tween.SetFactor(0.5f);
	EXPECT_EQ(label.FontSize(), 25);
}

TEST(Panels, DrawInFewCallsAndOnlyWhatChanged)
{
	Screen screen;
	std::vector<Label*> labels;
	for (int i = 0; i < 50; ++i)
	{
		// Rows of 10 at a distance of 12 never overlap, so one call can draw them all and a second
		// one the texts on them.
		Picture& row = screen.Add<Picture>("row", { 0, i * 12 - 300 }, 300, 10);
		row.SetTexture(Texture::White());
		labels.push_back(&screen.Add<Label>("text", { 0, 0 }, 200, 10, &row.Owner()));
		labels.back()->SetText(std::to_string(i));
	}
	screen.Run(0.1f);
	const std::vector<CanvasCallData*>& calls = screen.world.Get<Renderer>().CanvasCalls();
	ASSERT_EQ(calls.size(), 2u) << "all rows, and all texts";
	// The lower queue is drawn first, which puts the texts above their rows.
	EXPECT_LT(calls[0]->queue, calls[1]->queue);

	// A version that differs means that the call's data was made anew. The lambda reads the
	// current calls each time.
	const auto versions = [&] { return std::pair(calls[0]->version, calls[1]->version); };
	const auto before = versions();
	screen.Run(0.1f);
	EXPECT_EQ(versions(), before) << "nothing is sent while nothing changes";
	screen.root.Owner().SetLocalPosition({ 0.1f, 0, 0 });
	screen.Run(0.1f);
	EXPECT_EQ(versions(), before) << "nor when the whole panel moves";
	labels[3]->SetText("new");
	screen.Run(0.1f);
	EXPECT_EQ(versions().first, before.first);
	EXPECT_NE(versions().second, before.second);

	labels[3]->Owner().Destroy();
	screen.Run(0.1f);
	// Letters are made of four corners each, so removing a label must not leave part of one
	// behind.
	EXPECT_EQ(calls[1]->vertices.size() % 4, 0u);
}
