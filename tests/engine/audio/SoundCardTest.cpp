/*
 * Encodes a short real Ogg Vorbis sound in memory and gives it to the actual sound output, both
 * damaged and intact. The damaged ones only have to be survived; the intact one is recorded to a
 * WAV file whose size and silent parts are then measured. MakeBuzz supplies the sound for both.
 */
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/SoundRecorder.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>
#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <thread>

namespace
{

/// A short buzz. With a place, one byte of its codec setup is wrong.
std::string MakeBuzz(std::optional<std::size_t> damage = {})
{
	vorbis_info info;
	vorbis_info_init(&info);
	vorbis_encode_init_vbr(&info, 1, 44100, 0.1f);
	vorbis_comment comment;
	vorbis_comment_init(&comment);
	vorbis_dsp_state encoder;
	vorbis_analysis_init(&encoder, &info);
	vorbis_block block;
	vorbis_block_init(&encoder, &block);
	ogg_stream_state stream;
	ogg_stream_init(&stream, 1);

	std::string file;
	ogg_page page;
	// Each page points into the stream's own storage, so it is copied into the file before the
	// next one is taken.
	const auto write = [&](int (*take)(ogg_stream_state*, ogg_page*)) {
		while (take(&stream, &page) != 0)
			file.append(reinterpret_cast<char*>(page.header), static_cast<std::size_t>(page.header_len))
				.append(reinterpret_cast<char*>(page.body), static_cast<std::size_t>(page.body_len));
	};
	ogg_packet head, comments, setup;
	vorbis_analysis_headerout(&encoder, &comment, &head, &comments, &setup);
	// The damage has to come before ogg_stream_packetin, which copies the packet. The remainder
	// keeps any place within the packet.
	if (damage)
		setup.packet[*damage % static_cast<std::size_t>(setup.bytes)] = 0x5A;
	ogg_stream_packetin(&stream, &head);
	// Vorbis wants the first header alone on its page, and the sound to begin on a fresh page
	// after the other two headers. Hence a flush at both points.
	write(&ogg_stream_flush);
	ogg_stream_packetin(&stream, &comments);
	ogg_stream_packetin(&stream, &setup);
	write(&ogg_stream_flush);

	// 8192 / 44100 is about 0.19 seconds. The ramp repeats every 100 samples, which makes a tone
	// of 441 Hz.
	constexpr int kSamples = 8192;
	float* samples = vorbis_analysis_buffer(&encoder, kSamples)[0];
	for (int i = 0; i < kSamples; ++i)
		samples[i] = static_cast<float>(i % 100) / 100;
	vorbis_analysis_wrote(&encoder, kSamples);
	// Zero samples mark the end; without this the encoder would keep waiting for more and hold
	// back the last blocks.
	vorbis_analysis_wrote(&encoder, 0);
	ogg_packet packet;
	while (vorbis_analysis_blockout(&encoder, &block) == 1)
	{
		vorbis_analysis(&block, nullptr);
		vorbis_bitrate_addblock(&block);
		while (vorbis_bitrate_flushpacket(&encoder, &packet) != 0)
			ogg_stream_packetin(&stream, &packet);
	}
	write(&ogg_stream_flush);

	// The encoder and its block refer to `info`, so that is cleared last.
	ogg_stream_clear(&stream);
	vorbis_block_clear(&block);
	vorbis_dsp_clear(&encoder);
	vorbis_comment_clear(&comment);
	vorbis_info_clear(&info);
	return file;
}

} // namespace

TEST(SoundCard, DamagedSoundsAreSilent)
{
	::setenv("SDL_AUDIODRIVER", "dummy", 1);
	// With SDL's dummy driver the test needs no sound hardware.
	const std::unique_ptr<AudioOutput> card = OpenSoundCard();
	ASSERT_NE(card, nullptr);
	// The first place lies behind the packet's type and its "vorbis" mark, so the damage goes into
	// the setup data itself. There is nothing to compare: the test passes if decoding 125 such
	// clips neither crashes nor hangs.
	for (std::size_t place = 8; place < 2500; place += 20)
	{
		const auto clip = std::make_shared<const AudioClip>("damaged", MakeBuzz(place));
		card->Prepare(clip); // the clip's end waits for it
	}
}

// On Linux /dev/full can be opened but every write to it fails, so the constructor has to write
// something and check the result, not just open the file.
TEST(SoundCard, ARecordingOnAFullDiskFails) { EXPECT_THROW(SoundRecorder("/dev/full"), std::runtime_error); }

TEST(SoundCard, IsRecordedInTheGamesTimeHoweverLongAFrameTakes)
{
	constexpr int kFrames = 10, kHeader = 44, kBytesPerSecond = 44100 * 4;
	const TempFolder folder;
	const std::filesystem::path file = folder.Path() / "heard.wav";
	{
		// Declared before the recorder but opened after it, so the recorder exists before the card
		// does and is destroyed while the card is still open.
		std::unique_ptr<AudioOutput> card;
		SoundRecorder recorder(file);
		card = OpenSoundCard();
		ASSERT_NE(card, nullptr);
		const auto buzz = std::make_shared<const AudioClip>("buzz", MakeBuzz());
		std::unique_ptr<AudioOutput::Voice> voice;
		// Start may give no voice at first, so it is asked until it does; otherwise the recording
		// could begin without the buzz.
		while (voice == nullptr)
			voice = card->Start(buzz, 0, false, 1);
		for (int frame = 0; frame < kFrames; ++frame)
		{
			// The sleeps add up to 20 milliseconds while the game counts a full second. The length
			// of the recording must follow the time given to Take.
			std::this_thread::sleep_for(std::chrono::milliseconds(frame % 5)); // the card does not run ahead
			recorder.Take(0.1f);
		}
	}
	// The file is read only after the block has ended, when the recorder is gone and has finished
	// writing.
	std::ifstream stream(file, std::ios::binary);
	const std::string sound(std::istreambuf_iterator<char>(stream), {});
	// Ten frames of 0.1 seconds are one second: 176400 bytes of sound behind a header of 44.
	ASSERT_EQ(sound.size(), kHeader + kBytesPerSecond);
	const auto isSilent = [&](std::size_t from, std::size_t to) {
		return std::all_of(sound.begin() + kHeader + from, sound.begin() + kHeader + to, [](char byte) { return byte == 0; });
	};
	EXPECT_FALSE(isSilent(0, kBytesPerSecond / 4));
	EXPECT_TRUE(isSilent(kBytesPerSecond / 2, kBytesPerSecond)) << "it lasts a fifth of a second";
}
