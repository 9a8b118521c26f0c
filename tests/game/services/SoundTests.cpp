/*
 * Plays clips through the shared SoundManager into an output that only records, so a test can read
 * volumes and endings from heard. The fixture sets that output before it calls Init. Tests then
 * start clips, step the world and look at the entries, which stand in the order of starting.
 */
#include "game/services/SoundManager.h"

#include "engine/audio/RecordingOutput.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/state/GameInfo.h"
#include "tests/support/model/NullPorts.h"

#include <gtest/gtest.h>

namespace
{

/// Says that it is ten seconds long, and is nothing more.
std::string MakeOgg()
{
	// 10000 samples at 1000 a second make ten seconds: the rate lies in the header of the first
	// page, the count in that of the last.
	const uint32_t rate = 1000;
	const int64_t samples = 10 * rate;
	std::string first = "OggS" + std::string(24, '\0') + "\x01vorbis" + std::string(5, '\0');
	first.append(reinterpret_cast<const char*>(&rate), 4);
	std::string last = "OggS" + std::string(2, '\0');
	last.append(reinterpret_cast<const char*>(&samples), 8);
	return first + last;
}

class GameSounds : public testing::Test
{
protected:
	GameSounds()
	{
		world.Get<Audio>().SetOutput(std::make_unique<RecordingOutput>(heard));
		sounds.Init();
	}
	/// A share of the time that music takes to fade out.
	void Pass(float share)
	{
		for (int i = 0; i < 20; i++)
			world.Step(info.GameConfig.BGM_Stop_FadeOut_Time * share / 20);
	}
	AudioClipPtr Clip(const char* name) { return world.Get<Audio>().MakeClip(name, MakeOgg()); }

	// Stands before world and so is destroyed after it, since the output writes here.
	RecordingOutput::Record heard;
	FSaveData saved;
	FLocalizeString texts;
	NullScreens screens;
	GameInfo info;
	World world;
	SoundManager& sounds = SoundManager::Instance();
};

} // namespace

TEST_F(GameSounds, ThePlayerDecidesHowLoud)
{
	sounds.PlayBGM(Clip("song"));
	sounds.PlaySnd(eSndType::Voice, Clip("cry"));
	const auto volumes = [&] {
		world.Step(0.01f);
		return std::pair(heard[0]->volume, heard[1]->volume);
	};
	sounds.SetAudioVolume(eSndType::BGM, 0.5f, true);
	EXPECT_EQ(volumes(), std::pair(0.5f, 1.0f));
	sounds.SetAudioVolume(eSndType::Master, 0.5f, true);
	EXPECT_EQ(volumes(), std::pair(0.25f, 0.5f));
	sounds.SetAudioVolume(eSndType::Voice, 1, false);
	EXPECT_EQ(volumes(), std::pair(0.25f, 0.0f));
	sounds.SetAudioVolume(eSndType::Master, 0.5f, false);
	EXPECT_EQ(volumes(), std::pair(0.0f, 0.0f));
	EXPECT_EQ(sounds.GetVolume(eSndType::BGM), 0);
	// Switching the master off left the music's own 0.5 alone, so it comes back without being set
	// again.
	sounds.SetAudioVolume(eSndType::Master, 1, true);
	EXPECT_EQ(volumes(), std::pair(0.5f, 0.0f)) << "the voices are still off";
}

TEST_F(GameSounds, MusicThatIsFadingOutEnds)
{
	sounds.PlayBGM(Clip("old"));
	sounds.StopBgm(true);
	Pass(0.5f);
	EXPECT_NEAR(heard[0]->volume, 0.5f, 0.01f);
	sounds.SetSaveAudioSoundData(eSndType::Master); // as a story does when it ends
	// 0.5 and 0.4 of the fade leave about a tenth; another 0.2 goes past its end.
	Pass(0.4f);
	EXPECT_LT(heard[0]->volume, 0.2f);
	Pass(0.2f);
	EXPECT_TRUE(heard[0]->hasEnded);

	sounds.PlayBGM(Clip("second"));
	sounds.StopBgm(true);
	sounds.PlayBGM(Clip("new"));
	Pass(2);
	EXPECT_FALSE(heard.back()->hasEnded) << "the end of the one before it is not its own";
	EXPECT_EQ(heard.back()->volume, 1);
}
