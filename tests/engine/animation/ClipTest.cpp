/*
 * Plays clips on a small tree of objects and looks at what they leave there. The fixture gives the
 * world's Animation a source that knows one address, so a Play goes from the player's file through
 * the source and the XML reader to tracks that write into objects and fields, and to events that
 * call the panel's operations. Time moves only by world.Step or by setting it outright. The last
 * tests feed faulty texts to the reader and the player and look at the messages.
 */
#include "engine/animation/ClipFile.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Log.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

/// Something on a screen, with the fields that screens animate.
class Panel2D : public Component
{
	// Tracks and events find their goals by these lists, a field also with the class before it, as
	// in Panel2D.color. The counters changes and steps stay out, since only the tests read them.
	FIELDS(Panel2D, alpha, color, count)
	OPERATIONS(Panel2D, OnStep, OnEnd)

public:
	void OnStep(int number) { steps.push_back(number); }
	// Leaves -1 in the same list as the numbers of OnStep, so one comparison shows both the calls
	// and their order.
	void OnEnd() { steps.push_back(-1); }
	void OnFieldsAnimated() override { ++changes; }

	float alpha = 1;
	Color color;
	int count = 0;
	int changes = 0;
	std::vector<int> steps;
};

static const char* kClips = R"xml(<clips>
	<clip name="IN">
		<track target="Frame" property="position" keys="0: 0 -40 0, 1: 0 0 0"/>
		<track target="Frame" property="scale" relative="true" keys="0: 0.5, 1: 2"/>
		<track target="Frame" property="rotation" keys="0: 0 0 0, 1: 0 0 270"/>
		<track property="alpha" keys="0: 0, 0.5: 1"/>
		<track property="Panel2D.color" keys="0: #FF0000, 1: #000000"/>
		<track target="Glow" property="active" keys="0: 0, 0.5: 1"/>
		<event time="0.25" call="OnStep(7)"/>
		<event time="1" call="OnEnd"/>
	</clip>
	<clip name="LOOP" loop="true">
		<track property="count" keys="0: 0, 1: 10"/>
		<event time="0" call="OnStep(1)"/>
	</clip>
</clips>)xml";

class Clips : public testing::Test
{
protected:
	Clips()
	{
		world.Get<Animation>().SetSource([](const std::string& address) -> std::optional<std::string> {
			return address == "UI/Popup.anim" ? std::optional(kClips) : std::nullopt;
		});
		// Not 1, so that a relative scale can be told from an absolute one: halfway the track
		// gives 1.25, and the frame must come to 3 * 1.25 = 3.75.
		frame.SetLocalScale(Vec3(3));
		player.files = { "UI/Popup.anim" };
	}

	World world;
	Object& screen = world.Create("Screen");
	Object& frame = screen.AddChild("Frame");
	Object& glow = screen.AddChild("Glow");
	Panel2D& panel = screen.Add<Panel2D>();
	ClipPlayer& player = screen.Add<ClipPlayer>();
};

TEST_F(Clips, PlayToTheirEnd)
{
	EXPECT_EQ(player.ClipNames(), (std::vector<std::string>{ "IN", "LOOP" }));
	EXPECT_EQ(player.Length("IN"), 1);
	EXPECT_TRUE(player.Play("IN"));
	EXPECT_EQ(frame.LocalPosition().y, -40) << "the start shows at once";
	EXPECT_FALSE(glow.IsActiveSelf());

	world.Step(0.25f);
	EXPECT_EQ(frame.LocalPosition().y, -40) << "a long frame does not skip the start";
	// The step before this one only showed the start, so these two make the time 0.25 + 0.25 =
	// 0.5.
	world.Step(0.25f);
	world.Step(0.25f);
	EXPECT_TRUE(player.IsPlaying("IN"));
	EXPECT_FLOAT_EQ(player.NormalizedTime(), 0.5f);
	EXPECT_FLOAT_EQ(frame.LocalPosition().y, -20);
	EXPECT_FLOAT_EQ(frame.LocalScale().x, 3 * 1.25f);
	// Halfway to 270 is 135. A turn by the shortest way would go backwards and be at -45 here.
	EXPECT_NEAR(frame.LocalEuler().z, 135, 0.1) << "angles go through everything in between";
	EXPECT_EQ(panel.alpha, 1);
	EXPECT_FLOAT_EQ(panel.color.r, 0.5f);
	EXPECT_GT(panel.changes, 0);
	EXPECT_TRUE(glow.IsActiveSelf());
	EXPECT_EQ(panel.steps, std::vector<int>{ 7 });

	// From 0.5 these two lead to 1.1, past the end. The time stops at 1, and the event that sits
	// exactly on the end is still called.
	world.Step(0.3f);
	world.Step(0.3f);
	EXPECT_FALSE(player.IsPlaying());
	EXPECT_EQ(player.NormalizedTime(), 1);
	EXPECT_EQ(panel.steps, (std::vector<int>{ 7, -1 }));
	EXPECT_FALSE(player.Play("OUT"));
}

TEST_F(Clips, ShowAnyMomentWhileTimeStandsStill)
{
	world.SetTimeScale(0);
	player.Play("IN");
	world.Step(0.1f);
	world.Step(0.1f);
	EXPECT_EQ(player.NormalizedTime(), 0);
	player.SetNormalizedTime(0.5f);
	EXPECT_FLOAT_EQ(frame.LocalPosition().y, -20);
	player.ignoresTimeScale = true;
	// Only the second of these steps counts, 0.5 + 0.25 = 0.75: the first after a jump still shows
	// the moment that was set.
	world.Step(0.1f);
	world.Step(0.25f);
	EXPECT_FLOAT_EQ(player.NormalizedTime(), 0.75f);
	player.SetNormalizedTime(1);
	EXPECT_FLOAT_EQ(frame.LocalPosition().y, 0);
	EXPECT_FALSE(player.IsPlaying()) << "nobody may wait for it any longer";
}

/// Counters and banners are told to play first, and shown then.
TEST_F(Clips, BeginWhenTheirObjectIsShown)
{
	screen.SetActive(false);
	player.Play("IN");
	EXPECT_FALSE(player.IsPlaying()) << "whoever waits for its end must not wait for ever";
	world.Step(0.3f);
	screen.SetActive(true);
	// One step for the start and four of 0.3 make 1.2, enough to pass the length of 1.
	for (int i = 0; i < 5; ++i)
		world.Step(0.3f);
	EXPECT_EQ(frame.LocalPosition().y, 0);
	screen.SetActive(false);
	screen.SetActive(true);
	EXPECT_FALSE(player.IsPlaying()) << "only once";
}

TEST_F(Clips, LoopsCallTheirEventsEachRound)
{
	player.Play("LOOP");
	// The first step counts nothing, so ten make 9 * 0.3 = 2.7 rounds. The time keeps its whole
	// rounds, while the track uses the rest: 0.7 of the way to 10 is 7. Three rounds have begun,
	// so the event at 0 came three times.
	for (int i = 0; i < 10; ++i)
		world.Step(0.3f);
	EXPECT_TRUE(player.IsPlaying("LOOP"));
	EXPECT_FLOAT_EQ(player.NormalizedTime(), 2.7f);
	EXPECT_EQ(panel.count, 7);
	EXPECT_EQ(panel.steps, (std::vector<int>{ 1, 1, 1 }));
}

TEST(ClipFiles, NameTheLineOfAFault)
{
	struct Case
	{
		const char* text;
		const char* message;
	};
	const Case cases[] = {
		{ "<clips>\n<clip/></clips>", "line 2: a clip needs a name." },
		{ "<clip name='A'>\n<track property='scale' keys='0: 1 2'/></clip>",
			"line 2: clip 'A': each key needs 3 values, not 2." },
		{ "<clip name='A'>\n<track property='alpha' keys='1'/></clip>",
			"line 2: clip 'A': the key '1' has no time. Write \"time: value\"." },
		{ "<clip name='A'>\n\n<track proprty='alpha'/></clip>",
			"line 3: <track> knows no 'proprty'. It has: target, property, keys, ease, relative." },
		{ "<clip name='A'><track property='alpha' keys='0: 1 Bounce, 1: 2'/></clip>", "line 1: clip 'A': Unknown" },
		{ "<clip name='A'>", "line 1: " },
	};
	for (const Case& c : cases)
		try
		{
			ReadClips(c.text);
			ADD_FAILURE() << c.text;
		}
		catch (const std::exception& error)
		{
			EXPECT_EQ(std::string(error.what()).substr(0, std::string(c.message).size()), c.message);
		}
}

TEST(ClipFiles, ADamagedOneCostsOneLine)
{
	ExpectError("UI/Bad.anim: line 1");
	World world;
	world.Get<Animation>().SetSource([](const std::string&) { return "<clips"; });
	std::vector<std::string> lines;
	const LogSubscription log = Log::Subscribe([&](const LogLine& line) { lines.emplace_back(line.text); });
	ClipPlayer& player = world.Create("Screen").Add<ClipPlayer>();
	player.files = { "UI/Bad.anim" };
	EXPECT_FALSE(player.Play("IN"));
	// The second try must fail without a word: the log is still at one line after it.
	EXPECT_FALSE(player.Play("IN"));
	ASSERT_EQ(lines.size(), 1u);
	EXPECT_TRUE(lines[0].starts_with("UI/Bad.anim: line 1: ")) << lines[0];
}
