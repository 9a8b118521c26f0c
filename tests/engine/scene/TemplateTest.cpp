/*
 * Builds objects and data from XML templates held in memory and checks both the results and the
 * wording of the faults. The small components and structs declare their members with FIELDS and
 * OPERATIONS, so attributes, child objects and click texts can reach them by name. Of turns a map
 * of file texts into Templates, which Create, Check and ReadData then read by address. The shared
 * theme, slot and popup texts fit together: the popup includes the slot twice, and its labels take
 * sizes from the theme.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Call.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

#include <map>

enum class eFlavour
{
	Sweet,
	Salty,
};
ENUM_NAMES(eFlavour, Sweet, Salty)

class TestLabel : public Component
{
	FIELDS(TestLabel, text, size, fontSize)

public:
	std::string text;
	Vec2 size{ 0 };
	int fontSize = 10;
};
// Makes <label> in the templates below stand for an object with a TestLabel. It is static so that
// it exists before the tests run.
static const TemplateElement label("label", { "TestLabel" });

class TestButton : public Component
{
	FIELDS(TestButton, click)

public:
	CallList click;
};
static const TemplateElement button("button", { "TestButton" });

class TestIndex : public Component
{
	FIELDS(TestIndex, value)

public:
	int value = 0;
};

// No component but a plain struct, filled from one <item> of a list field. Its target is written
// as the name of an object.
struct TestStep
{
	FIELDS(TestStep, time, flavour, target)
	float time = 0;
	eFlavour flavour = eFlavour::Sweet;
	Object* target = nullptr;
};

// One entry for each object named kDays: both members are bound to children of that same object,
// so a date and its gift stay together.
struct TestDay
{
	FIELDS(TestDay, kDate, kGift)
	TestLabel* kDate = nullptr;
	Object* kGift = nullptr;
};

// Its kTitle has the same name as one in TestPopup. The nearest component above that has such a
// field gets the child, so the labels of the slots don't reach the popup.
class TestSlot : public Component
{
	FIELDS(TestSlot, kTitle)

public:
	TestLabel* kTitle = nullptr;
};

// Members whose names start with k and that point to objects or components are bound to children
// of that name; a vector collects several. kBadge may stay empty because it is Optional, and the
// template's "Badge" lacks the k. heard is not listed in FIELDS; it records which operations ran.
class TestPopup : public Component
{
	FIELDS(TestPopup, title, speed, steps, numbers, main, kTitle, kSlots, kBadge, kDays, kSpeed)
	OPERATIONS(TestPopup, OnClick_Close, OnClick_Step, OnClick_Name, OnClick_Flavour)

public:
	std::string title;
	float speed = 1;
	std::vector<TestStep> steps;
	std::vector<int> numbers;
	TestLabel* main = nullptr;
	TestLabel* kTitle = nullptr;
	std::vector<TestSlot*> kSlots;
	Optional<Object> kBadge;
	std::vector<TestDay> kDays;
	float kSpeed = 3; // a value that only begins with k

	std::string heard;

private:
	void OnClick_Close() { heard += "close "; }
	void OnClick_Step(int step) { heard += std::to_string(step) + " "; }
	void OnClick_Name(const std::string& name) { heard += name + " "; }
	void OnClick_Flavour(eFlavour flavour) { heard += std::string(EnumName(flavour)) + " "; }
};

struct TestConfig
{
	FIELDS(TestConfig, name, wait, steps, color)
	std::string name = "default";
	float wait = 1;
	std::vector<TestStep> steps;
	Color color;
	// Ties the name "TestConfig" to the type, so that class="TestConfig" in a data file can be
	// resolved.
	inline static const DataClass _data = DataClass::Of<TestConfig>("TestConfig");
};

using Files = std::map<std::string, std::string>;

static Templates Of(const Files& files)
{
	// The lambda keeps its own copy of the map, because callers pass temporaries that are gone
	// when the templates are read. An address that isn't in the map gives nullopt, which is
	// reported as a missing template.
	return Templates([files](const std::string& address) {
		const auto found = files.find(address);
		return found != files.end() ? std::optional(found->second) : std::nullopt;
	});
}

// Later rules win: a label starts with the 10 of TestLabel, the plain <label> rule makes it 20,
// the style "title" 30, and an attribute in the template itself, as in the popup, 31.
static const char* const theme = R"xml(<theme>
	<value name="large" is="30"/>
	<value name="big" is="31"/>
	<label fontSize="20"/>
	<label style="title" fontSize="$large" size="200 40"/>
</theme>)xml";

// The object gets two TestIndex components: the one from its class list keeps the value 0, the
// other takes {index}. The click reads the first. {0} is no parameter and stays in the text.
// OnClick_Step is not an operation of the slot and is looked for further up, in the popup. With
// part="true" the file is checked only where it is used.
static const char* const slot = R"xml(<object name="Slot" class="TestSlot TestIndex" part="true">
	<param name="text"/>
	<param name="index" default="7"/>
	<label name="kTitle" text="{text} {0}"/>
	<button name="Pick" click="OnClick_Step(@TestIndex.value)"/>
	<component class="TestIndex" value="{index}"/>
</object>)xml";

// "Badge" is used as a target before it appears in the file, and main points into an inactive
// object, so references have to be resolved once the whole tree stands. The layer UI passes on to
// the children unless they name their own, as Badge does.
static const char* const popup =
	R"xml(<object name="Popup" class="TestPopup" title="Hello" speed="0.5" numbers="3, 4,5" main="Frame/Second" layer="UI">
	<field name="steps">
		<item time="1" flavour="Salty" target="Badge"/>
		<item time="2"/>
	</field>
	<use template="Slot/Test" name="kSlots" text="first" pos="10 20"/>
	<use template="Slot/Test" name="kSlots" text="second" index="9"><object name="Extra"/></use>
	<label name="kTitle" style="title" text="Title" fontSize="$big"/>
	<object name="Frame" active="false" scale="2 3"><component class="TestIndex" value="4" enabled="false"/><label name="Second"/></object>
	<object name="kDays"><label name="kDate" text="Monday"/><object name="kGift"/></object>
	<object name="kDays"><label name="kDate" text="Tuesday"/><object name="kGift"/></object>
	<button name="Close" click="OnClick_Close; OnClick_Step(-1); OnClick_Name('a b'); OnClick_Flavour(Salty)"/>
	<object name="Badge" layer="Player"/>
</object>)xml";

TEST(Templates, BuildEverythingByName)
{
	World world;
	Templates templates = Of({ { "Theme.xml", theme }, { "Slot/Test.prefab", slot }, { "Popup/Test.prefab", popup } });
	Object& root = templates.Create("Popup/Test", world);
	// Runs on the created popup and again on its clone, so it looks up everything from the object
	// it is given.
	const auto expect = [&](Object& built) {
		TestPopup& made = *built.Find<TestPopup>();
		EXPECT_EQ(made.title, "Hello");
		EXPECT_EQ(made.speed, 0.5f);
		EXPECT_EQ(made.numbers, (std::vector<int>{ 3, 4, 5 }));
		EXPECT_EQ(made.main, built.FindChild("Frame/Second")->Find<TestLabel>());
		EXPECT_EQ(made.steps.at(0).flavour, eFlavour::Salty);
		EXPECT_EQ(made.steps.at(0).target, built.FindChild("Badge"));
		EXPECT_EQ(made.steps.at(1).time, 2);
		EXPECT_EQ(made.kTitle->text, "Title") << "the slots have a kTitle of their own";
		EXPECT_EQ(made.kTitle->fontSize, 31);
		EXPECT_EQ(made.kTitle->size, Vec2(200, 40));
		EXPECT_FALSE(made.kBadge);
		ASSERT_EQ(made.kSlots.size(), 2u);
		EXPECT_EQ(made.kSlots[1]->kTitle->text, "second {0}");
		EXPECT_EQ(made.kSlots[1]->kTitle->fontSize, 20);
		EXPECT_NE(made.kSlots[1]->Owner().FindChild("Extra"), nullptr);
		EXPECT_EQ(made.kSlots[0]->Owner().LocalPosition(), Vec3(10, 20, 0));
		ASSERT_EQ(made.kDays.size(), 2u);
		EXPECT_EQ(made.kDays[1].kDate->text, "Tuesday");
		EXPECT_EQ(made.kDays[1].kGift->Parent(), made.kDays[1].kDate->Owner().Parent());
		EXPECT_FALSE(built.FindChild("Frame")->IsActive());
		EXPECT_EQ(built.FindChild("Frame")->LocalScale(), Vec3(2, 3, 1));
		EXPECT_FALSE(built.FindChild("Frame")->Find<TestIndex>()->IsEnabled());
		EXPECT_EQ(built.FindChild("Frame")->Layer(), static_cast<int>(eLayer::UI));
		EXPECT_EQ(built.FindChild("Badge")->Layer(), static_cast<int>(eLayer::Player));

		// Clicks reach this popup, not the one it was copied from.
		made.heard.clear();
		// Set after building, so the 12 heard below shows that the argument is read at the click.
		// The first slot still gives 0, and the buttons run in the order of the tree.
		made.kSlots[1]->Owner().Find<TestIndex>()->value = 12;
		for (TestButton* clicked : built.FindAllInTree<TestButton>())
			clicked->click.Run(*clicked);
		EXPECT_EQ(made.heard, "0 12 close -1 a b Salty ");
	};
	EXPECT_EQ(root.Name(), "Popup(Clone)");
	expect(root);
	// Cloned before the original is destroyed and checked after it, so a reference that still led
	// into the original would show.
	Object& copy = root.Clone();
	root.DestroyNow();
	expect(copy);
}

TEST(Templates, FaultsNamePlaceAndCure)
{
	struct Case
	{
		const char* name;
		const char* text;
		const char* expected;
	};
	// Must outlive the cases, which keep a bare pointer to its text. 100,000 levels lie far beyond
	// the limit of 200, and a reader that called itself for each level could exhaust the stack.
	std::string nested;
	for (int i = 0; i < 100'000; ++i)
		nested += "<object>";
	for (int i = 0; i < 100'000; ++i)
		nested += "</object>";
	// The line breaks in the texts decide the line number that is expected. Faults inside the
	// included Slot.prefab are reported at the <use> in A.prefab, on the line of the wrong
	// attribute if there is one. The case of the unknown operation fills kTitle, kSlots and kDays,
	// so that the operation is the fault that gets reported.
	const Case cases[] = {
		{ "unknown field", "<object class=\"TestSlot TestIndex\"\n valeu=\"1\"><label name=\"kTitle\"/></object>",
			"A.prefab:2: Unknown field 'valeu' in TestSlot or TestIndex. Did you mean 'value'? It has: kTitle, value." },
		{ "unknown class", "<object class=\"TestSlto\"/>", "A.prefab:1: Unknown class 'TestSlto'. Did you mean 'TestSlot'?" },
		{ "unknown element", "<object>\n<lable/></object>", "A.prefab:2: Unknown element <lable>. Did you mean 'label'?" },
		{ "unknown operation",
			"<object class=\"TestPopup\">\n<label name=\"kTitle\"/><object class=\"TestSlot\" name=\"kSlots\"><label "
			"name=\"kTitle\"/></object>"
			"<object name=\"kDays\"><label name=\"kDate\"/><object name=\"kGift\"/></object>\n<button "
			"click=\"OnClick_Clsoe\"/></object>",
			"A.prefab:3: Unknown operation 'OnClick_Clsoe'. Did you mean 'OnClick_Close'?" },
		{ "unknown style", "<label style=\"titel\"/>", "A.prefab:1: Unknown style 'titel' for <label>. Did you mean 'title'?" },
		{ "wrong value", "<label size=\"10\"/>", "A.prefab:1: Wrong value for 'size' in TestLabel: '10' is not two numbers." },
		{ "child without field", "<object class=\"TestSlot\">\n<label name=\"kTitle\"/>\n<label name=\"kTitel\"/></object>",
			"A.prefab:3: Nothing binds 'kTitel': no component above (TestSlot) has such a field. Did you mean 'kTitle'?" },
		{ "field without child", "<object class=\"TestSlot\"><label name=\"Title\"/></object>",
			"A.prefab:1: TestSlot needs an object 'kTitle' below it." },
		{ "child of another class", "<object class=\"TestSlot\">\n<button name=\"kTitle\"/></object>",
			"A.prefab:2: 'kTitle' in TestSlot must be a TestLabel, and this is TestButton." },
		{ "two for one field", "<object class=\"TestSlot\">\n<label name=\"kTitle\"/>\n<label name=\"kTitle\"/></object>",
			"A.prefab:3: There are several 'kTitle'" },
		{ "reference to nothing", "<object class=\"TestSlot\"\nkTitle=\"Titel\"><label name=\"Title\"/></object>",
			"A.prefab:2: 'kTitle' in TestSlot points to 'Titel', and there is none. Did you mean 'Title'?" },
		{ "missing template", "<object>\n<use template=\"B\"/></object>", "A.prefab:2: There is no template 'B'." },
		{ "missing parameter", "<object>\n<use template=\"Slot\"/></object>",
			"A.prefab:2: 'text' is missing: Slot.prefab needs it." },
		{ "wrong parameter", "<object>\n<use template=\"Slot\" text=\"a\"\nindex=\"b\"/></object>",
			"A.prefab:3: Wrong value for 'value' in TestIndex: 'b' is not a whole number." },
		{ "endless inclusion", "<object>\n<use template=\"A\"/></object>",
			"A.prefab:2: Endless inclusion: A.prefab uses A.prefab." },
		{ "syntax error", "<object>\n<label></object>", "A.prefab:2: Start-end tags mismatch." },
		{ "empty file", "", "A.prefab:1: " },
		{ "a second outermost element", "<object/>\n<label/>",
			"A.prefab:2: A file has one outermost element. Put <label> inside of it." },
		{ "an attribute twice", "<object name=\"a\"\nname=\"b\"/>", "A.prefab:2: 'name' stands here twice." },
		{ "no number at all", "<object pos=\"nan 1\"/>", "A.prefab:1: Wrong value for 'pos': 'nan' is not a number." },
		{ "far too deep", nested.c_str(), "A.prefab:1: More than 200 elements stand inside each other." },
	};
	for (const Case& c : cases)
	{
		World world;
		Templates templates = Of({ { "A.prefab", c.text }, { "Slot.prefab", slot }, { "Theme.xml", theme } });
		// Stays empty if nothing is thrown, and then the comparison with the expected beginning
		// fails.
		std::string message;
		try
		{
			templates.Create("A", world);
		}
		catch (const TemplateError& error)
		{
			message = error.what();
		}
		// Compares only the beginning, as some cases leave out the rest of the message, such as
		// the parser's words for an empty file.
		EXPECT_TRUE(message.starts_with(c.expected)) << c.name << ": " << message;
		// A failed build must not leave objects behind in the world.
		EXPECT_EQ(world.Find("object"), nullptr) << c.name;
	}
}

TEST(Templates, FilesThatUseEachOtherHaveLimits)
{
	struct Case
	{
		const char* name;
		int files, uses;
		const char* parameter;
		const char* expected;
	};
	// The chain goes past the depth limit with one element per file. Ten files with ten uses each
	// would make 10^10 objects, and a parameter that doubles 60 times would be 2^60 characters
	// long, so both have to be stopped early and not after building them.
	const Case cases[] = {
		{ "a long chain", 300, 1, "", "T0.prefab is too deep" },
		{ "each uses the next ten times", 10, 10, "", "T0.prefab is too large" },
		{ "a parameter that doubles", 60, 1, "{p}{p}", "T0.prefab is too large" },
	};
	for (const Case& c : cases)
	{
		Files files;
		for (int i = 0; i <= c.files; ++i)
		{
			std::string& text = files["T" + std::to_string(i) + ".prefab"] = R"(<object><param name="p" default="x"/>)";
			// The last file uses nothing; otherwise it would name a template that doesn't exist,
			// and the fault would be another one.
			for (int use = 0; i < c.files && use < c.uses; ++use)
				text += "<use template=\"T" + std::to_string(i + 1) + "\" p=\"" + c.parameter + "\"/>";
			text += "</object>";
		}
		const std::vector<std::string> faults = Of(files).Check("T0");
		// One fault for the whole check, not one for each file along the chain.
		ASSERT_EQ(faults.size(), 1u) << c.name;
		EXPECT_NE(faults[0].find(c.expected), std::string::npos) << c.name << ": " << faults[0];
	}
}

TEST(Templates, CheckFindsAllFaults)
{
	Templates templates =
		Of({ { "A.prefab", "<object>\n<label size=\"x\"/>\n<label txt=\"y\"/>\n<label text=\"Key\"/></object>" },
			{ "Slot.prefab", slot }, { "B.data", "<data class=\"TestConfig\" wiat=\"1\"/>" } });
	const auto faults = templates.Check("A", [](const ClassInfo&, const Field& field, std::string_view value) {
		return field.name == std::string("text") ? "There is no text '" + std::string(value) + "'." : "";
	});
	ASSERT_EQ(faults.size(), 3u);
	EXPECT_EQ(faults[2], "A.prefab:4: There is no text 'Key'.");
	EXPECT_TRUE(templates.Check("Slot").empty()) << "checked where it is used";
	EXPECT_EQ(templates.Check("B.data").size(), 1u);
}

TEST(Templates, DataWritesOnlyWhatTheFileNames)
{
	Templates templates = Of(
		{ { "Good.data",
			  R"xml(<data class="TestConfig" wait="0.25" color="FF0000"><field name="steps"><item time="3"/></field></data>)xml" },
			{ "Bad.data", R"xml(<data wait="9" name="bad" color="red"/>)xml" } });
	TestConfig config;
	templates.ReadData(config, "Good.data");
	EXPECT_EQ(config.name, "default");
	EXPECT_EQ(config.wait, 0.25f);
	EXPECT_EQ(config.steps.at(0).time, 3);
	// wait="9" is valid and stands before the wrong color, yet config keeps its 0.25: a file with
	// a fault must not be written halfway.
	EXPECT_THROW(templates.ReadData(config, "Bad.data"), TemplateError);
	EXPECT_EQ(config.wait, 0.25f);
}
