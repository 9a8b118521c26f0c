/*
 * Plays a film made on the spot and checks picture, sound and clock of the player together.
 * MakeFilm encodes ten Theora frames and sets beside them a sound stream that holds only a head
 * and an end, all in one Ogg file kept in memory. The test hands it out through the kit's content
 * function, whole or torn, and then reads the brightness of the picture and the recorded sounds
 * after each span of time.
 */
#include "Screen.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/RecordingOutput.h"
#include "engine/widget/Image.h"
#include "engine/widget/VideoPlayer.h"
#include "tests/support/Errors.h"

#include <theora/theoraenc.h>

// Forces out pages that are not yet full, until none is left, so that the packets put in so far
// stand in the file before those of the other stream.
static void Flush(ogg_stream_state& stream, std::string& file)
{
	ogg_page page;
	while (ogg_stream_flush(&stream, &page) != 0)
	{
		file.append(reinterpret_cast<char*>(page.header), static_cast<std::size_t>(page.header_len));
		file.append(reinterpret_cast<char*>(page.body), static_cast<std::size_t>(page.body_len));
	}
}

/// As much of a second of sound as tells its length.
static void AddSound(ogg_stream_state& stream, std::string& file, bool isEnd)
{
	unsigned char header[] = "\x01vorbis\0\0\0\0\x01\x64\0\0\0"; // one channel, 100 samples a second
	// The first packet opens the stream at position 0, the second closes it at position 100. At
	// 100 samples a second that is one second.
	ogg_packet packet{ header, sizeof header, !isEnd, isEnd, isEnd ? 100 : 0, isEnd };
	ogg_stream_packetin(&stream, &packet);
	Flush(stream, file);
}

/// A film of 32 x 16 pixels: half a second dark, half a second bright.
static std::string MakeFilm()
{
	th_info info;
	th_info_init(&info);
	info.frame_width = info.pic_width = 32;
	info.frame_height = info.pic_height = 16;
	info.fps_numerator = 10;
	info.fps_denominator = 1;
	info.quality = 60;
	info.pixel_fmt = TH_PF_420;
	th_enc_ctx* encoder = th_encode_alloc(&info);
	th_comment comment;
	th_comment_init(&comment);
	ogg_stream_state stream;
	ogg_stream_init(&stream, 1);
	ogg_stream_state sound;
	// The serial numbers 1 and 2 must differ, as they alone tell whose page is whose.
	ogg_stream_init(&sound, 2);
	std::string film;
	// Ogg wants the opening pages of all streams ahead of any other page, so the sound begins
	// before the film's heads are written.
	AddSound(sound, film, false);
	ogg_packet packet;
	while (th_encode_flushheader(encoder, &comment, &packet) > 0)
	{
		ogg_stream_packetin(&stream, &packet);
		Flush(stream, film);
	}
	for (int frame = 0; frame < 10; ++frame)
	{
		// 16 and 235 are black and white in video range, and 128 is no colour. With 4:2:0 the
		// colour planes have half the width and height, 16 x 8.
		std::vector<unsigned char> light(32 * 16, frame < 5 ? 16 : 235), color(16 * 8, 128);
		th_ycbcr_buffer planes = { { 32, 16, 32, light.data() }, { 16, 8, 16, color.data() }, { 16, 8, 16, color.data() } };
		th_encode_ycbcr_in(encoder, planes);
		// The flag at frame 9 lets the encoder mark its last packet as the end of the stream.
		while (th_encode_packetout(encoder, frame == 9, &packet) > 0)
			ogg_stream_packetin(&stream, &packet);
		Flush(stream, film);
	}
	AddSound(sound, film, true);
	ogg_stream_clear(&sound);
	ogg_stream_clear(&stream);
	th_comment_clear(&comment);
	th_info_clear(&info);
	th_encode_free(encoder);
	return film;
}

TEST(Videos, PlayPauseAndStop)
{
	ExpectError("Missing.ogv");
	ExpectError("Torn.ogv");
	Screen screen;
	const std::string film = MakeFilm();
	screen.kit.SetContent([&](std::string_view path) -> std::optional<AssetBytes> {
		if (path == "Film.ogv")
			return AssetBytes(film);
		return path == "Torn.ogv" ? std::optional(AssetBytes(film.substr(0, 2000))) : std::nullopt;
	});
	Picture& picture = screen.Add<Picture>("film", { 0, 0 }, 320, 160);
	VideoPlayer& player = picture.Owner().Add<VideoPlayer>();
	for (const char* bad : { "Missing.ogv", "Torn.ogv" })
	{
		player.file = bad;
		player.Play();
		EXPECT_FALSE(player.IsPlaying()) << bad;
	}

	RecordingOutput::Record heard;
	screen.world.Get<Audio>().SetOutput(std::make_unique<RecordingOutput>(heard));
	picture.Owner().Add<AudioSource>();

	player.file = "Film.ogv";
	player.loops = false;
	player.Play();
	const auto light = [&] { return picture.GetTexture()->Pixel(16, 8).g; };
	EXPECT_EQ(picture.GetTexture()->Size(), Vec2(32, 16));
	// 0.3 s lies in the dark half, and 0.3 + 0.4 = 0.7 s in the bright one.
	screen.Run(0.3f);
	EXPECT_LT(light(), 0.1f);
	screen.Run(0.4f);
	EXPECT_GT(light(), 0.9f);
	player.Pause();
	// Two seconds pass while paused, yet the clock must stay at 0.7. The sound ends with the
	// pause, and playing on starts a second one from that time.
	screen.Run(2);
	EXPECT_NEAR(player.Time(), 0.7f, 0.05f);
	ASSERT_EQ(heard.size(), 1u);
	EXPECT_TRUE(heard[0]->hasEnded);
	player.Play();
	ASSERT_EQ(heard.size(), 2u);
	EXPECT_NEAR(heard[1]->time, 0.7f, 0.05f);
	// 0.7 + 0.5 passes the film's one second, and without looping it stops there.
	screen.Run(0.5f);
	EXPECT_FALSE(player.IsPlaying()) << "over";
	EXPECT_GT(light(), 0.9f) << "its last picture stays";
	player.Play();
	EXPECT_LT(light(), 0.1f) << "from the beginning";
}
