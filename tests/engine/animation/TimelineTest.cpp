/*
 * Shows and plays timelines, from single tracks to sounds and cameras, and reads faulty ones. The
 * fixture reads a timeline of four seconds whose tracks find their objects by name below the
 * scene, and a test reaches a moment either by GoTo, which sets the time and shows it, or by Play
 * and steps of the world. A track kind made up here writes into a text shared by the tests, so
 * that order, repetition and muting can be read from it.
 */
#include "engine/animation/AnimationController.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/animation/VirtualCamera.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/RecordingOutput.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

#include <gtest/gtest.h>

/// A kind of the game's own: writes down what its clips weigh, and begins each once per play.
struct NoteClip
{
	// Listing text makes it an attribute of the clip in XML. hasBegun is left out, as it is the
	// track's own memory.
	FIELDS(NoteClip, text)
	std::string text;
	bool hasBegun = false;
};

static std::string notes;

class NoteTrack : public TimelineTrackOf<NoteClip>
{
	void Mix(std::span<Input> clips, float /*time*/, bool playing) override
	{
		// The weight is asked first, so a clip whose time has not come is not marked as begun. A
		// question mark tells clips that were only shown from clips that were played.
		for (Input& input : clips)
			if (input.weight > 0 && !std::exchange(input.clip.hasBegun, true))
				notes += input.clip.text + (playing ? " " : "? ");
	}
};
// Registered before main runs, so the reader knows <note> by the time a test reads a timeline.
static const TimelineKind noteKind = TimelineKind::Of<NoteTrack>("note");

class Timelines : public testing::Test
{
protected:
	Timelines()
	{
		notes.clear();
		// Low lasts from 0 to 2 and High from 1 to 3, so they blend between 1 and 2, while Flash
		// is on. The notes lie at 0 to 1 and 2 to 4.
		player.SetTimeline(ReadTimeline(R"xml(<timeline length="4">
			<animation name="Hero" target="Hero">
				<clip start="0" length="2" play="Low"/>
				<clip start="1" length="2" play="High"/>
			</animation>
			<group name="Extras">
				<activation name="Flash" target="Flash"><clip start="1" length="1"/></activation>
				<note name="Notes"><clip start="0" length="1" text="a"/><clip start="2" length="2" text="b"/></note>
			</group>
			<clips>
				<clip name="Low"><track property="position" keys="0: 0 10 0"/></clip>
				<clip name="High"><track property="position" keys="0: 0 20 0"/></clip>
			</clips>
		</timeline>)xml"));
	}

	void GoTo(float time)
	{
		player.SetTime(time);
		player.Show();
	}

	World world;
	Object& scene = world.Create("Scene");
	Object& hero = scene.AddChild("Hero");
	Object& flash = scene.AddChild("Flash");
	TimelinePlayer& player = scene.Add<TimelinePlayer>();
};

TEST_F(Timelines, ShowAnyMoment)
{
	struct Case
	{
		const char* name;
		float time;
		float height;
		bool flash;
	};
	// Over the second they share, High's part grows from 0 to 1: at 1.5 the height is (10 + 20) /
	// 2 = 15, at 1.9 it is 19. After 3 no clip is left, and the hero stays at 20. The last case
	// goes back in time.
	const Case cases[] = {
		{ "the first clip", 0.5f, 10, false },
		{ "both in equal shares", 1.5f, 15, true },
		{ "nearly the second", 1.9f, 19, true },
		{ "the second", 2.5f, 20, false },
		{ "what was left behind", 3.5f, 20, false },
		{ "back again", 1.5f, 15, true },
	};
	for (const Case& c : cases)
	{
		GoTo(c.time);
		EXPECT_NEAR(hero.LocalPosition().y, c.height, 1e-4) << c.name;
		EXPECT_EQ(flash.IsActiveSelf(), c.flash) << c.name;
	}
	EXPECT_FALSE(player.IsPlaying());
	EXPECT_EQ(notes, "a? b? ") << "once each, and marked as only looked at";
}

TEST_F(Timelines, PlayOnceAndRewind)
{
	player.Play();
	// However long the first step is, it shows the moment 0.
	world.Step(1);
	EXPECT_EQ(player.Time(), 0) << "the first moment is seen";
	world.Step(0.3f);
	player.Pause();
	world.Step(0.3f);
	EXPECT_FLOAT_EQ(player.Time(), 0.3f);
	EXPECT_FALSE(player.IsPlaying());
	player.Play();
	// From 0.3 twelve steps lead to 3.9, just short of the length of 4. The next one passes it,
	// which ends the play and sets the time back to 0.
	for (int i = 0; i < 12; ++i)
		world.Step(0.3f);
	EXPECT_TRUE(player.IsPlaying());
	world.Step(0.3f);
	EXPECT_FALSE(player.IsPlaying());
	EXPECT_EQ(player.Time(), 0);
	EXPECT_EQ(notes, "a b ");

	// The timeline is back at 0, where an unmuted track would meet the note a once more.
	player.SetMuted("Extras", true);
	player.Play();
	world.Step(0.3f);
	EXPECT_EQ(notes, "a b ") << "a muted group does nothing";
}

/// Skill cameras are started first, and shown then.
TEST_F(Timelines, BeginWhenTheirObjectIsShown)
{
	scene.SetActive(false);
	player.Play();
	world.Step(0.3f);
	EXPECT_FALSE(player.IsPlaying());
	scene.SetActive(true);
	// Playing from the moment the scene is shown, without a step in between. Hiding it ends that
	// for good, so showing it again begins nothing.
	EXPECT_TRUE(player.IsPlaying());
	scene.SetActive(false);
	scene.SetActive(true);
	EXPECT_FALSE(player.IsPlaying());
}

/// One timeline shows every rarity: of each group only the variant that was drawn plays.
TEST_F(Timelines, MuteOneOfSeveralGroupsOfAName)
{
	player.SetTimeline(ReadTimeline(R"xml(<timeline length="1">
		<group name="Moon"><group name="High" muted="true"><note><clip length="1" text="moon"/></note></group></group>
		<group name="Glass"><group name="High"><note><clip length="1" text="glass"/></note></group></group>
	</timeline>)xml"));
	GoTo(0.5f);
	EXPECT_EQ(notes, "glass? ");
	// Both groups are called High, so the path through the group above tells them apart. This
	// turns around what the text says: now Moon plays and Glass is silent.
	player.SetMuted("Moon/High", false);
	player.SetMuted("Glass/High", true);
	player.Play();
	world.Step(0.1f);
	EXPECT_EQ(notes, "glass? moon ");
	player.Stop();
	// The name alone is enough to mute Moon's High, which has just played; Glass's is still muted.
	player.SetMuted("High", true);
	player.Play();
	world.Step(0.1f);
	EXPECT_EQ(notes, "glass? moon ");
}

TEST_F(Timelines, HoldTheirEnd)
{
	player.wrap = eTimelineWrap::Hold;
	player.Play();
	// Up to six seconds for a timeline of four: Hold stays at the end and counts as playing, where
	// the usual way is to stop and rewind.
	for (int i = 0; i < 20; ++i)
		world.Step(0.3f);
	EXPECT_EQ(player.Time(), player.Duration());
	EXPECT_TRUE(player.IsPlaying());
	player.SetTime(1);
	player.speed = 0;
	world.Step(0.3f);
	world.Step(0.3f);
	EXPECT_EQ(player.Time(), 1);
}

TEST_F(Timelines, BindToOthers)
{
	Object& other = world.Create("Other");
	// Goes by the name of the track and takes the place of the target in the XML, so the scene's
	// own hero must not move.
	player.Bind("Hero", other);
	GoTo(2.5f);
	EXPECT_EQ(hero.LocalPosition().y, 0);
	EXPECT_EQ(other.LocalPosition().y, 20);
	// Groups leave no trace here: the three tracks come in the order of the text.
	const std::vector<TimelinePlayer::Output> outputs = player.Outputs();
	ASSERT_EQ(outputs.size(), 3u);
	EXPECT_EQ(outputs[0].kind, "animation");
	EXPECT_EQ(outputs[0].object, &other);
	EXPECT_EQ(outputs[1].object, &flash);
	// The player is still bound to this object, so the step and the GoTo that follow meet a track
	// without one.
	other.DestroyNow();
	world.Step(0.1f);
	GoTo(1); // a lost object must not hurt
}

/// The track switches off the object that plays it.
TEST_F(Timelines, MayEndThemselves)
{
	// Flash has no clip at 0, so its track switches its object off. Here that is the owner of the
	// player, which is hidden in the middle of its own step.
	player.Bind("Flash", scene);
	player.Play();
	world.Step(0.1f);
	EXPECT_FALSE(scene.IsActive());
	EXPECT_FALSE(player.IsPlaying());
}

TEST(TimelineTracks, DriveSoundAndCamera)
{
	World world;
	RecordingOutput::Record heard;
	world.Get<Audio>().SetOutput(std::make_unique<RecordingOutput>(heard));
	// A header without any sound, enough for MakeClip to take it. The parts with zero bytes are
	// given a length, as a plain literal would end at the first zero.
	std::string ogg = "OggS" + std::string(24, '\0') + "\x01vorbis" + std::string(5, '\0') + std::string("\x01\0\0\0", 4);
	ogg += "OggS" + std::string(2, '\0') + "\x0a" + std::string(7, '\0');
	// Any address gets the same bytes, but the clip keeps the address as its name, by which the
	// recording tells it.
	world.Get<Audio>().SetLoader([&](const std::string& address) { return world.Get<Audio>().MakeClip(address, ogg); });

	Object& main = world.Create("Main");
	Camera& camera = main.Add<Camera>();
	CameraBrain& brain = main.Add<CameraBrain>();
	Object& scene = world.Create("Scene");
	VirtualCamera& near = scene.AddChild("Near").Add<VirtualCamera>();
	VirtualCamera& far = scene.AddChild("Far").Add<VirtualCamera>();
	near.fieldOfView = 20;
	far.fieldOfView = 40;
	// Lower than what Near has by default, as far as the brain is concerned: once the timeline is
	// stopped, it chooses Near.
	far.priority = 5;
	far.Owner().SetPosition({ 0, 0, -10 });
	TimelinePlayer& player = scene.Add<TimelinePlayer>();
	player.SetTimeline(ReadTimeline(R"xml(<timeline>
		<audio name="Master_SE_UI"><clip start="0.5" length="0.5" sound="Boom"/></audio>
		<camera name="Camera"><clip start="0" length="2" camera="Near"/><clip start="1" length="2" camera="Far"/></camera>
	</timeline>)xml"));
	// The audio track names no target, so without this it would have no source to play with.
	player.Bind("Master_SE_UI", world.Create("Sounds").Add<AudioSource>());

	player.Play();
	world.Step(0.3f);
	EXPECT_EQ(camera.fieldOfView, 20);
	EXPECT_TRUE(heard.empty());
	// The first step showed 0, so these lead to 1.5. Boom at 0.5 has been passed once, and the
	// cameras are in the middle of their shared second: (20 + 40) / 2 = 30, at z = -5.
	for (int i = 0; i < 5; ++i)
		world.Step(0.3f);
	ASSERT_EQ(heard.size(), 1u);
	EXPECT_EQ(heard[0]->clip, "Boom");
	EXPECT_NEAR(camera.fieldOfView, 30, 0.01);
	EXPECT_NEAR(main.Position().z, -5, 0.01);
	player.Stop();
	world.Step(0.3f);
	EXPECT_EQ(brain.Current(), &near) << "without a timeline the priorities count";
	// With Near gone the brain turns to Far, this time by its own blend of one second. The first
	// of three steps shows its start, and two quarters make the half: 30 again.
	near.Owner().SetActive(false);
	brain.blendTime = 1;
	for (int i = 0; i < 3; ++i)
		world.Step(0.25f);
	EXPECT_NEAR(camera.fieldOfView, 30, 0.01);

	brain.blendTime = 0;
	far.keepsWidth = true;
	const auto widthAt = [&](int width, int height) {
		world.Get<Renderer>().SetScreenSize(width, height);
		world.Step(1);
		// For a perspective camera this is the tangent of half the angle seen from left to right,
		// a measure of the width that does not depend on pixels.
		return 1 / camera.ProjectionMatrix()[0][0];
	};
	// The width at 16:9 is the least that is shown: 4:3 and upright screens keep it, and only a
	// wider one shows more.
	const float wide = widthAt(1280, 720);
	EXPECT_NEAR(widthAt(960, 720), wide, 0.001f);
	EXPECT_NEAR(widthAt(720, 1280), wide, 0.001f) << "a tall screen";
	EXPECT_GT(widthAt(1680, 720), wide);
}

TEST(TimelineFiles, NameTheLineOfAFault)
{
	struct Case
	{
		const char* text;
		const char* message;
	};
	// Messages are compared by their beginning, as more kinds may follow camera. The fields shared
	// by clips come first in the list, then the kind's own: text, but not hasBegun, which NoteClip
	// does not list.
	const Case cases[] = {
		{ "<timeline>\n<dance/></timeline>",
			"line 2: there is no track of the kind <dance>. There are: activation, animation, audio, camera, " },
		{ "<timeline><note>\n<clip txt='a'/></note></timeline>",
			"line 2: a clip of <note> knows no 'txt'. It has: start, length, in, speed, fadeIn, fadeOut, text." },
		{ "<timeline><note>\n<clip start='soon'/></note></timeline>", "line 2: start: 'soon' is not a number." },
	};
	for (const Case& c : cases)
		try
		{
			ReadTimeline(c.text);
			ADD_FAILURE() << c.text;
		}
		catch (const std::exception& error)
		{
			EXPECT_TRUE(std::string_view(error.what()).starts_with(c.message)) << error.what();
		}
}
