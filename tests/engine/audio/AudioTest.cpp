/*
 * Runs a whole World with its Audio against an output that only keeps records, so what would be
 * heard can be checked without a sound card. Each test plays through an AudioSource, moves time
 * with world.Step and then reads the records in `heard`, in the order in which the sounds began.
 * The clips are hand-made stubs: they have a length, but no sound data.
 */
#include "engine/audio/AudioSource.h"
#include "engine/audio/RecordingOutput.h"
#include "engine/core/Log.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

#include <algorithm>

/// As much of an Ogg Vorbis file as tells its length, and perhaps a comment.
static std::string MakeOgg(float seconds, const std::string& comment = "")
{
	// At 1000 samples a second, 10 seconds become 10000 samples, and the length is read back as
	// 10000 / 1000.
	const std::uint32_t rate = 1000;
	const std::int64_t samples = static_cast<std::int64_t>(seconds * rate);
	// The rate has to lie at byte 40: a page header with one segment takes 28 bytes, and the
	// packet's mark, version and channel count another 12.
	std::string first = "OggS" + std::string(24, '\0') + "\x01vorbis" + std::string(5, '\0');
	first.append(reinterpret_cast<const char*>(&rate), 4);
	// In an Ogg page the position in samples follows the mark, the version and the flags, so it
	// starts at byte 6. The last page's position is the length of the whole file.
	std::string last = "OggS" + std::string(2, '\0');
	last.append(reinterpret_cast<const char*>(&samples), 8);
	const auto size = static_cast<std::uint32_t>(comment.size());
	return first + std::string(reinterpret_cast<const char*>(&size), 4) + comment + last;
}

// `heard` is declared first and so destroyed last: the output inside the world's Audio writes to
// it for as long as the world lives.
class Sounds : public testing::Test
{
protected:
	Sounds()
	{
		// Only "Song" can be loaded, and it lasts 10 seconds; any other address gives null, as a
		// missing file would.
		audio.SetLoader(
			[this](const std::string& address) { return address == "Song" ? audio.MakeClip(address, MakeOgg(10)) : nullptr; });
		audio.SetOutput(std::make_unique<RecordingOutput>(heard));
		audio.MakeGroup("Master/BGM/UI");
		source.file = "Song";
		source.group = "Master/BGM/UI";
	}

	RecordingOutput::Record heard;
	World world;
	Audio& audio = world.Get<Audio>();
	AudioSource& source = world.Create("Music").Add<AudioSource>();
	AudioClipPtr beep = audio.MakeClip("Beep", MakeOgg(1));
};

TEST_F(Sounds, LoopUntilTheLoopIsTakenAway)
{
	source.loop = true;
	source.Play();
	// 14 seconds of a 10 second song: one full round and 4 seconds of the second.
	for (int i = 0; i < 7; ++i)
		world.Step(2);
	ASSERT_EQ(heard.size(), 1u);
	EXPECT_TRUE(heard[0]->loops);
	EXPECT_FLOAT_EQ(source.Time(), 4);
	// Taking the loop away starts a second record that goes on from the same place, 4 + 2 = 6
	// seconds. It then has 4 seconds left: after 3 more it still plays, after 5 it has ended.
	source.loop = false;
	world.Step(2);
	ASSERT_EQ(heard.size(), 2u) << "its last round";
	EXPECT_FLOAT_EQ(heard[1]->time, 6);
	world.Step(3);
	EXPECT_TRUE(source.IsPlaying());
	world.Step(2);
	EXPECT_FALSE(source.IsPlaying());
	EXPECT_TRUE(heard[1]->hasEnded);
}

TEST_F(Sounds, SingleSoundsOverlap)
{
	source.PlayOnce(beep);
	world.Step(0.5f);
	source.PlayOnce(beep);
	source.Pause();
	// The pause is far longer than the beep, so a paused sound that went on counting would have
	// ended here.
	world.Step(5);
	EXPECT_TRUE(heard[0]->isPaused);
	source.Resume();
	// The first beep has now run 0.5 + 0.75 = 1.25 seconds of its 1, the second only 0.75.
	world.Step(0.75f);
	EXPECT_TRUE(heard[0]->hasEnded);
	EXPECT_FALSE(heard[1]->hasEnded);
	source.Stop();
	EXPECT_TRUE(heard[1]->hasEnded);
	source.PlayOnce(nullptr);
	EXPECT_FALSE(source.IsPlaying());
}

// The same clip started several times in one frame is heard once, even from different sources,
// while another clip in that frame still gets through. A frame later the beep may sound again, so
// two rounds give four records instead of eight.
TEST_F(Sounds, OfFourWhoAreStruckAtOnceClipNothing)
{
	AudioSource& other = world.Create("Other").Add<AudioSource>();
	for (int round = 0; round < 2; ++round)
	{
		for (AudioSource* struck : { &source, &other, &other })
			struck->PlayOnce(beep);
		other.PlayOnce(audio.MakeClip("Cry", MakeOgg(1)));
		world.Step(0.1f);
	}
	std::vector<std::string> clips;
	for (const auto& played : heard)
		clips.push_back(played->clip);
	EXPECT_EQ(clips, (std::vector<std::string>{ "Beep", "Cry", "Beep", "Cry" }));
}

// Ten beeps of a second each, 0.1 seconds apart, would nearly all sound together. Only two may be
// unfinished at the end, and the newest must be one of them, so it is older copies that give way.
TEST_F(Sounds, ManyCopiesInARowDoNotAddUp)
{
	constexpr int kLevelsGained = 10;
	for (int level = 0; level < kLevelsGained; ++level)
	{
		source.PlayOnce(beep);
		world.Step(0.1f);
	}
	EXPECT_EQ(std::ranges::count_if(heard, [](const auto& played) { return !played->hasEnded; }), 2);
	EXPECT_FALSE(heard.back()->hasEnded);
}

// A clip's length is that of one take: 6 seconds with TAKES=3 are 2 seconds each. Zero, negative,
// empty and absurdly large counts are treated as a single take, which also keeps the division
// sound.
TEST_F(Sounds, MayHaveSeveralTakes)
{
	const struct
	{
		const char* comment;
		int takes;
	} files[] = { { "", 1 }, { "TAKES=3", 3 }, { "TAKES=0", 1 }, { "TAKES=-2", 1 }, { "TAKES=", 1 }, { "TAKES=123456", 1 } };
	for (const auto& [comment, takes] : files)
	{
		const AudioClipPtr clip = audio.MakeClip(comment, MakeOgg(6, comment));
		EXPECT_FLOAT_EQ(clip->Length(), 6.0f / static_cast<float>(takes)) << comment;
	}
}

TEST_F(Sounds, AreAsLoudAsTheirGroupsAllow)
{
	source.Play();
	// Every 20 decibels down is a tenth of the loudness, and groups multiply along their path: 0.1
	// * 0.1 * the source's 0.5 = 0.005. Groups are found by the end of their path too, so "BGM"
	// means "Master/BGM".
	EXPECT_TRUE(audio.SetDecibels("Master", -20));
	EXPECT_TRUE(audio.SetDecibels("BGM", -20));
	EXPECT_FALSE(audio.SetDecibels("Voice", -20));
	EXPECT_EQ(audio.FindGroup("BGM/UI"), audio.FindGroup("Master/BGM/UI"));
	source.volume = 0.5f;
	world.Step(0.1f);
	EXPECT_NEAR(heard[0]->volume, 0.005f, 1e-6);
	// By the formula -80 decibels would still leave a trace, but it must count as exact silence.
	audio.SetDecibels("BGM", -80);
	world.Step(0.1f);
	EXPECT_EQ(heard[0]->volume, 0);
	audio.SetDecibels("BGM", 0);
	source.mute = true;
	world.Step(0.1f);
	EXPECT_EQ(heard[0]->volume, 0);
}

TEST_F(Sounds, FadeOnEitherClock)
{
	source.Play();
	world.SetTimeScale(0);
	source.FadeTo(0.5f, 1);
	world.Step(0.3f);
	EXPECT_EQ(source.volume, 1) << "game time stands still";
	// The third argument makes the fade follow real time, so it moves although the time scale is
	// 0. Half of the way from 1 to 0.5 is 0.75.
	source.FadeTo(0.5f, 1, true);
	world.Step(0.5f);
	EXPECT_FLOAT_EQ(source.volume, 0.75f);
	world.SetTimeScale(1);
	source.FadeOut(0.2f);
	world.Step(0.1f);
	EXPECT_TRUE(source.IsPlaying());
	// 0.21 seconds in all, just past the 0.2 of the fade, so that rounding cannot leave it
	// unfinished.
	world.Step(0.11f);
	EXPECT_FALSE(source.IsPlaying());
	EXPECT_FLOAT_EQ(source.volume, 0.75f) << "the next song is as loud as before";
}

TEST_F(Sounds, GoOnAcrossScenesAndWithoutACard)
{
	source.Owner().KeepAcrossScenes();
	source.Play();
	world.OpenScene("Lobby");
	// Without an output the playing time still counts. The new output therefore gets a second
	// record, at 2 + 2 = 4 seconds instead of at the beginning.
	audio.SetOutput(nullptr);
	world.Step(2);
	audio.SetOutput(std::make_unique<RecordingOutput>(heard));
	world.Step(2);
	ASSERT_EQ(heard.size(), 2u);
	EXPECT_FLOAT_EQ(heard[1]->time, 4);
}

TEST_F(Sounds, DamagedFilesAreSilent)
{
	ExpectError("is no Ogg Vorbis file");
	ExpectError("There is no sound 'Missing'");
	std::vector<std::string> lines;
	const LogSubscription log = Log::Subscribe([&](const LogLine& line) { lines.emplace_back(line.text); });
	source.SetClip(audio.MakeClip("Noise", "OggS and nothing more"));
	source.Play();
	world.Step(0.1f);
	EXPECT_FALSE(source.IsPlaying());
	EXPECT_EQ(audio.Load("Missing"), nullptr);
	// Comparing the whole list also shows that a bad clip is reported once, not again for each
	// step.
	EXPECT_EQ(lines,
		(std::vector<std::string>{ "Sound 'Noise' is no Ogg Vorbis file. It stays silent.", "There is no sound 'Missing'." }));
}
