/*
 * Plays fingers and keys on a screen and checks what buttons, switches, sliders, lists and text
 * fields make of them. Touches puts the input in, moves the clock so that it is handled, and
 * collects in "heard" what the widgets report. Lists adds a scrolling column of buttons. Places
 * are given in units of the design and turned into pixels by the screen. Where the text must be
 * exact, "heard" is cleared first or goes on from what was there.
 */
#include "Screen.h"
#include "engine/widget/Button.h"
#include "engine/widget/DropDown.h"
#include "engine/widget/Grid.h"
#include "engine/widget/InputField.h"
#include "engine/widget/Label.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Toggle.h"
#include "engine/widget/TouchArea.h"

class Touches : public testing::Test
{
protected:
	// The callback keeps the pointer to the name and not a copy, so the name has to live as long
	// as the button, as a literal does.
	Button& AddButton(const char* name, Vec2 place, int depth = 0, Object* parent = nullptr)
	{
		TouchArea& area = screen.Add<TouchArea>(name, place, 100, 50, parent);
		area.SetDepth(depth);
		Button& button = area.Owner().Add<Button>();
		button.click.Add([this, name] { heard += std::string(name) + " "; });
		return button;
	}
	// Each change of the finger is followed by steps, so that press and release are seen in
	// different updates. The time between them decides between a tap and a hold.
	void Tap(Vec2 place, float seconds = 0.05f)
	{
		screen.input.Press(0, screen.Pixel(place));
		screen.Run(seconds);
		screen.input.Release(0, screen.Pixel(place));
		screen.Run(0.05f);
	}
	void Drag(Vec2 from, Vec2 to, float seconds = 0.2f)
	{
		screen.input.Press(0, screen.Pixel(from));
		screen.Run(0.02f);
		// One move for each step of 1/60 s, so a shorter time makes a faster drag with longer
		// moves.
		for (float share = 0; share < 1; share += 1 / (seconds * 60))
		{
			screen.input.Move(0, screen.Pixel(from + (to - from) * share));
			screen.world.Step(1.0f / 60);
		}
		// The share in the loop stays below 1, so the end is set here, and the finger leaves at
		// that place.
		screen.input.Move(0, screen.Pixel(to));
		screen.input.Release(0, screen.Pixel(to));
		screen.Run(0.04f);
	}

	Screen screen;
	std::string heard;
};

TEST_F(Touches, ReachWhatLiesOnTop)
{
	AddButton("low", { 0, 0 });
	// It reaches from -10 to 90 and "low" from -50 to 50, so a tap at 20 hits both and one at -40
	// only "low".
	AddButton("high", { 40, 0 }, 1);
	Button& off = AddButton("off", { 0, 100 }, 1);
	AddButton("covered", { 0, 100 });
	off.SetEnabled(false);
	Object& popup = screen.root.Owner().AddChild("popup");
	// The panel's 5 has to win against the 99 of "below", which is a depth inside the root's
	// panel.
	popup.Add<Panel>().SetDepth(5);
	AddButton("popup", { 0, -100 }, 0, &popup);
	AddButton("below", { 0, -100 }, 99);

	struct Case
	{
		const char* name;
		Vec2 place;
		const char* expected;
	};
	const Case cases[] = {
		{ "only one there", { -40, 0 }, "low " },
		{ "the higher depth wins", { 20, 0 }, "high " },
		{ "what is switched off still covers", { 0, 100 }, "" },
		{ "panels come before depths inside them", { 0, -100 }, "popup " },
		{ "nothing there", { 300, 0 }, "" },
	};
	for (const Case& c : cases)
	{
		heard.clear();
		Tap(c.place);
		EXPECT_EQ(heard, c.expected) << c.name;
	}
	EXPECT_NO_THROW(screen.events.Press("popup"));
	EXPECT_THROW(screen.events.Press("covered"), std::runtime_error);
	EXPECT_THROW(screen.events.Press("nobody"), std::runtime_error);
	// The block is an owning pointer, so it is kept in a variable while the tap is tried.
	const std::shared_ptr<void> block = screen.events.Block();
	heard.clear();
	Tap({ -40, 0 });
	EXPECT_EQ(heard, "");
}

TEST_F(Touches, HoldingIsNoClick)
{
	HoldButton& hold = AddButton("click", { 0, 0 }).Owner().Add<HoldButton>();
	hold.hold.Add([this] { heard += "hold "; });
	hold.released.Add([this] { heard += "released "; });
	// 0.3 s is still a click, while 1 s below is a hold, after which the release gives no click.
	Tap({ 0, 0 }, 0.3f);
	EXPECT_EQ(heard, "click ");
	heard.clear();
	Tap({ 0, 0 }, 1.0f);
	EXPECT_EQ(heard, "hold released ");
}

TEST_F(Touches, SwitchesOfAGroup)
{
	Toggle* toggles[3];
	for (int i = 0; i < 3; ++i)
	{
		toggles[i] = &screen.Add<TouchArea>("toggle", { i * 120, 0 }, 100, 50).Owner().Add<Toggle>();
		toggles[i]->group = 1;
	}
	// A refused change must also leave the rest of the group alone, so the second toggle stays on.
	toggles[2]->mayChange = [](bool) { return false; };
	Tap({ 0, 0 });
	Tap({ 120, 0 });
	Tap({ 240, 0 }); // refuses
	Tap({ 120, 0 }); // cannot switch itself off
	EXPECT_FALSE(toggles[0]->Value());
	EXPECT_TRUE(toggles[1]->Value());
	EXPECT_FALSE(toggles[2]->Value());
}

TEST_F(Touches, TheWordsOfACheckBoxSwitchIt)
{
	TouchArea& box = screen.Add<TouchArea>("box", { 0, 0 }, 40, 40);
	Toggle& toggle = box.Owner().Add<Toggle>();
	Label& words = screen.Add<Label>("words", { 130, 0 }, 200, 40, &box.Owner());
	words.SetAlign(eTextAlign::Left);
	words.SetText("Words");
	// The words start at 30, which is the label's middle at 130 less half its width. A tap at 30 +
	// end + 20 is thus still inside the label but behind its last letter.
	const float end = words.PrintedSize().x;
	Tap({ 35, 0 });
	EXPECT_TRUE(toggle.Value());
	Tap({ 30 + end + 20, 0 });
	EXPECT_TRUE(toggle.Value()) << "beside them, where nothing is to be seen";
	box.SetTouchable(false);
	Tap({ 35, 0 });
	EXPECT_TRUE(toggle.Value()) << "the box is switched off";
}

TEST_F(Touches, SlidersTakeSteps)
{
	Slider& slider = screen.Add<TouchArea>("slider", { 0, 0 }, 400, 20).Owner().Add<Slider>();
	slider.SetSteps(5);
	int changes = 0;
	slider.changed.Add([&] { ++changes; });
	// The slider reaches from -200 to 200. The drag starts near 0 and ends at 290 / 400 = 0.725,
	// which goes to the nearest step, 0.75. On the way 0.25, 0.5 and 0.75 are told once each, also
	// while the finger is above the slider's 20 units.
	Drag({ -198, 0 }, { 90, 40 });
	EXPECT_FLOAT_EQ(slider.Value(), 0.75f);
	EXPECT_EQ(changes, 3);
	// 0.1 goes to the nearest step, 0, and with true as second argument nobody is told.
	slider.SetValue(0.1f, true);
	EXPECT_EQ(slider.Value(), 0);
	EXPECT_EQ(changes, 3);

	// Without steps the value moves freely. Half the way from 0.5 to 1 is 0.75.
	slider.SetSteps(0);
	slider.SetLeast(0.5f);
	Drag({ 190, 0 }, { 0, 0 });
	EXPECT_FLOAT_EQ(slider.Value(), 0.75f) << "the middle between the least and all";
}

class Lists : public Touches
{
protected:
	// Rows of 100 in a window of 400: four are seen at a time, the first with its middle at 150.
	// The steps at the end let the grid place the rows before a test reads positions.
	ScrollView& AddList(int rows)
	{
		Object& object = screen.root.Owner().AddChild("List");
		Panel& panel = object.Add<Panel>();
		panel.SetClipping(eClipping::Hard);
		panel.SetBaseClipRegion({ 0, 0, 300, 400 });
		ScrollView& view = object.Add<ScrollView>();
		Object& gridObject = object.AddChild("Grid");
		Grid& grid = gridObject.Add<Grid>();
		grid.cell = { 300, 100 };
		grid.perLine = 1;
		for (int i = 0; i < rows; ++i)
		{
			TouchArea& row = screen.Add<TouchArea>("row", { 0, 0 }, 300, 100, &gridObject);
			row.Owner().Add<Button>().click.Add([this, i] { heard += std::to_string(i) + " "; });
		}
		screen.Run(0.1f);
		return view;
	}
};

TEST_F(Lists, ScrollAndComeBack)
{
	ScrollView& view = AddList(10);
	const auto place = [&] { return view.Owner().LocalPosition().y; };
	const float start = place();
	Tap({ 0, 150 });
	EXPECT_EQ(heard, "0 ") << "the first row stands at the top";

	Drag({ 0, -100 }, { 0, 100 }, 0.5f);
	EXPECT_EQ(heard, "0 ") << "a drag is no click";
	// The finger moves 200, but the list may lose a little of it before the drag is recognised.
	EXPECT_GT(place(), start + 180);
	const float atRelease = place();
	screen.Run(2);
	EXPECT_GT(place(), atRelease) << "runs on";

	// Two pulls of 340 downwards are more than the list has moved up, so it is taken beyond its
	// first row.
	Drag({ 0, 150 }, { 0, -190 }, 0.1f);
	Drag({ 0, 150 }, { 0, -190 }, 0.1f);
	screen.Run(2);
	EXPECT_EQ(place(), start) << "springs back from beyond its end";

	view.SetDragAmount(0, 1);
	// Ten rows are 1000 high and 400 of them are seen, which leaves 600 to scroll. The last row
	// then has its middle at -150.
	EXPECT_EQ(place(), start + 600);
	EXPECT_FLOAT_EQ(view.DragAmount().y, 1);
	Tap({ 0, -150 });
	EXPECT_EQ(heard, "0 9 ");
}

TEST_F(Lists, LetGoWhenTheScreenIsBlocked)
{
	ScrollView& view = AddList(10);
	screen.input.Press(0, screen.Pixel({ 0, 20 }));
	screen.Run(0.02f);
	screen.input.Move(0, screen.Pixel({ 0, 80 }));
	screen.Run(0.02f);
	ASSERT_TRUE(view.IsDragging());

	// Another finger taps a button that sends a request.
	std::shared_ptr<void> block;
	// At 400 the button stands beside the list, which ends at 150. The click hands the block to a
	// variable outside, so it lasts after the callback.
	AddButton("send", { 400, 0 }).click.Add([&] { block = screen.events.Block(); });
	screen.Run(0.02f);
	screen.input.Press(1, screen.Pixel({ 400, 0 }));
	screen.Run(0.02f);
	screen.input.Release(1, screen.Pixel({ 400, 0 }));
	screen.Run(0.04f);
	ASSERT_NE(block, nullptr);
	// The first finger is still down, so nothing but the block can have ended the drag.
	EXPECT_FALSE(view.IsDragging());
}

TEST_F(Lists, ReachTheirEndAlsoWhereItIsNoWholePixel)
{
	ScrollView& view = AddList(4);
	// Four rows of 100 leave 6.6 units to scroll, yet the amount at the end has to be exactly 1.
	view.GetPanel().SetBaseClipRegion({ 0, 0, 300, 393.4f });
	view.ResetPosition();
	Drag({ 0, -100 }, { 0, 100 }, 0.5f);
	screen.Run(2);
	EXPECT_EQ(view.DragAmount().y, 1) << "else an arrow promises more below";
}

TEST_F(Lists, StandStillWhenAllFits)
{
	ScrollView& view = AddList(3);
	const Vec3 place = view.Owner().LocalPosition();
	EXPECT_FALSE(view.CanMoveVertically());
	Drag({ 0, 0 }, { 0, 100 });
	screen.Run(1);
	// Compared after a second, so that a list which moves and springs back also has to end where
	// it was.
	EXPECT_EQ(view.Owner().LocalPosition(), place);
}

TEST_F(Touches, WriteText)
{
	// "heard" serves as the clipboard, so a cut is read back by the pastes below.
	screen.kit.writeClipboard = [this](const std::string& text) { heard = text; };
	screen.kit.readClipboard = [this] { return heard; };
	TouchArea& area = screen.Add<TouchArea>("field", { 0, 0 }, 300, 50);
	Label& label = screen.Add<Label>("label", { 0, 0 }, 280, 40, &area.Owner());
	label.SetAlign(eTextAlign::Left);
	InputField& field = area.Owner().Add<InputField>();
	field.label = &label;
	field.limit = 8;
	// A filter gives back the letter to write, or 0 to leave it out.
	field.filter = [](const std::string&, std::size_t, char32_t typed) { return typed == '!' ? 0 : typed; };
	// Control goes down before the key, so that both are seen together as a shortcut.
	const auto key = [&](eKey pressed, bool control = false) {
		if (control)
			screen.input.KeyDown(eKey::Control);
		screen.input.KeyDown(pressed);
		screen.Run(0.02f);
		screen.input.KeyUp(pressed);
		screen.input.KeyUp(eKey::Control);
		screen.Run(0.02f);
	};

	screen.input.Type("lost");
	screen.Run(0.05f);
	EXPECT_EQ(field.Value(), "") << "has no focus yet";
	Tap({ 0, 0 });
	ASSERT_TRUE(field.IsFocused());
	screen.input.Type("ab!한글");
	screen.Run(0.05f);
	EXPECT_EQ(field.Value(), "ab한글");
	key(eKey::Left);
	// The caret stands between the two Korean letters and takes 한 away whole, all three bytes.
	key(eKey::Backspace);
	EXPECT_EQ(field.Value(), "ab글");
	key(eKey::A, true);
	key(eKey::X, true);
	EXPECT_EQ(field.Value(), "");
	key(eKey::V, true);
	key(eKey::V, true);
	key(eKey::V, true);
	// Three times three letters are nine, and the limit of 8 counts letters and not bytes.
	EXPECT_EQ(field.Value(), "ab글ab글ab") << "cut at the limit";
	screen.input.Compose("ㅎ");
	screen.Run(0.05f);
	EXPECT_EQ(field.Value(), "ab글ab글ab") << "not decided yet";
	Tap({ 300, 200 });
	EXPECT_FALSE(field.IsFocused());

	field.SetValue("abcd");
	field.Focus();
	screen.input.KeyDown(eKey::Shift);
	screen.input.KeyDown(eKey::Left);
	// Shift and Left mark the "d" and Backspace removes it. The keys have to work in their order:
	// without Shift the "c" would go and leave "abd".
	screen.input.KeyDown(eKey::Backspace);
	screen.Run(0.02f);
	EXPECT_EQ(field.Value(), "abc") << "all keys of a long frame at once";

	area.Owner().SetActive(false);
	EXPECT_FALSE(screen.input.WantsText()) << "a field that is hidden gives the keys back";
	area.Owner().SetActive(true);
	// Being shown again does not bring the focus back, so this letter goes nowhere.
	screen.input.Type("x");
	screen.Run(0.05f);
	EXPECT_EQ(field.Value(), "abc");
}

TEST_F(Touches, PasteABookAndSeeItsEnd)
{
	TouchArea& area = screen.Add<TouchArea>("field", { 0, 0 }, 300, 50);
	Label& label = screen.Add<Label>("label", { 0, 0 }, 280, 40, &area.Owner());
	InputField& field = area.Owner().Add<InputField>();
	field.label = &label;
	std::string book;
	for (int word = 0; word < 40'000; word++) // a letter at a time, measuring them would take an hour
		book += "책 été ";
	screen.kit.readClipboard = [&] { return book + "The end"; };
	field.Focus();
	screen.input.KeyDown(eKey::Control);
	screen.input.KeyDown(eKey::V);
	screen.Run(0.02f);
	EXPECT_EQ(field.Value(), book + "The end");
	// The value keeps the whole book, but the label gets only the tail that fits: no wider than
	// its 280 units, and more than 200 so that the room is used.
	EXPECT_TRUE(label.Text().ends_with(" The end")) << label.Text();
	EXPECT_GT(label.WidthOf(label.Text()), 200);
	EXPECT_LE(label.WidthOf(label.Text()), 280);
}

TEST_F(Touches, ChooseFromAList)
{
	TouchArea& area = screen.Add<TouchArea>("box", { 0, 100 }, 200, 50);
	DropDown& box = area.Owner().Add<DropDown>();
	Tap({ 0, 100 });
	EXPECT_FALSE(box.IsOpen()) << "nothing to choose from";
	box.SetItems({ "One", "Two", "Three" });
	// The value is an index into the items and counts from 0.
	box.changed.Add([&] { heard += box.Items()[static_cast<std::size_t>(box.Value())]; });
	Tap({ 0, 100 });
	ASSERT_TRUE(box.IsOpen());
	// The list gets time to open before one of its entries is pressed by name.
	screen.Run(0.3f);
	screen.events.Press("Two");
	EXPECT_EQ(heard, "Two");
	screen.Run(0.1f);
	EXPECT_FALSE(box.IsOpen());
	Tap({ 0, 100 });
	Tap({ 500, 300 });
	EXPECT_FALSE(box.IsOpen()) << "a touch beside it closes it";
}
