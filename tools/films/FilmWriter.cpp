/// Makes an Ogg Theora film of raw pictures: film_writer FILM.ogv WIDTH HEIGHT RATE < pictures

#include <cstdio>
#include <cstdlib>
#include <memory>
#include <vector>

#include <theora/theoraenc.h>

struct CloseFile
{
	// unique_ptr does not call this for a null pointer, so a film that was not opened needs no
	// test here.
	void operator()(std::FILE* file) const { std::fclose(file); }
};

static bool Flush(ogg_stream_state& stream, std::FILE* film)
{
	ogg_page page;
	// Flushing gives out pages even when they are not full, until nothing is left waiting in the
	// stream.
	while (ogg_stream_flush(&stream, &page) != 0)
		if (std::fwrite(page.header, 1, size_t(page.header_len), film) != size_t(page.header_len) ||
			std::fwrite(page.body, 1, size_t(page.body_len), film) != size_t(page.body_len))
			return false;
	return true;
}

int main(int count, char** words)
{
	// A wrong number of words and a file that cannot be opened both leave this null and share one
	// message.
	const std::unique_ptr<std::FILE, CloseFile> film(count == 5 ? std::fopen(words[1], "wb") : nullptr);
	if (!film)
	{
		std::fputs("film_writer FILM.ogv WIDTH HEIGHT RATE < pictures: cannot write the film.\n", stderr);
		return 1;
	}
	const int width = std::atoi(words[2]), height = std::atoi(words[3]);
	th_info info;
	th_info_init(&info);
	info.pic_width = ogg_uint32_t(width);
	info.pic_height = ogg_uint32_t(height);
	// Theora works in blocks of 16, so the frame is rounded up: a width of 100 gives 115 / 16 * 16
	// = 112, while pic_width still says 100.
	info.frame_width = ogg_uint32_t(width + 15) / 16 * 16;
	info.frame_height = ogg_uint32_t(height + 15) / 16 * 16;
	info.fps_numerator = ogg_uint32_t(std::atoi(words[4]));
	info.fps_denominator = 1;
	info.quality = 48;
	info.pixel_fmt = TH_PF_420;
	th_enc_ctx* encoder = th_encode_alloc(&info);
	if (!encoder)
	{
		std::fputs("Pictures of that size cannot be written.\n", stderr);
		return 1;
	}
	th_comment comment;
	th_comment_init(&comment);
	ogg_stream_state stream;
	ogg_stream_init(&stream, 1);
	ogg_packet packet;
	// The header packets have to be in the file before the first picture, so they are written out
	// at once.
	while (th_encode_flushheader(encoder, &comment, &packet) > 0)
		ogg_stream_packetin(&stream, &packet);
	bool isGood = Flush(stream, film.get());

	// Planes are as large as whole blocks; what lies beyond the picture repeats nothing and is never shown.
	const auto makePlane = [](size_t across, size_t down) { return std::vector<unsigned char>(across * down, 128); };
	std::vector<unsigned char> planes[] = { makePlane(info.frame_width, info.frame_height),
		makePlane(info.frame_width / 2, info.frame_height / 2), makePlane(info.frame_width / 2, info.frame_height / 2) };
	th_ycbcr_buffer picture;
	for (int i = 0; i < 3; i++)
	{
		const int across = int(info.frame_width) / (i ? 2 : 1), down = int(info.frame_height) / (i ? 2 : 1);
		picture[i] = { across, down, across, planes[i].data() };
	}
	// A picture comes as its full plane and then two of half the width and height, without
	// padding: 100 x 60 takes 6000 + 1500 + 1500 bytes. A picture that is cut short counts as the
	// end.
	const auto readPicture = [&] {
		for (int i = 0; i < 3; i++)
			for (int row = 0; row < height / (i ? 2 : 1); row++)
			{
				const size_t across = size_t(width / (i ? 2 : 1));
				if (std::fread(picture[i].data + row * picture[i].stride, 1, across, stdin) != across)
					return false;
			}
		return true;
	};
	for (bool isThere = readPicture(); isThere && isGood;)
	{
		th_encode_ycbcr_in(encoder, picture);
		// Reading one picture ahead tells whether the one just handed over was the last, which the
		// encoder must know when it gives out its packets.
		isThere = readPicture();
		while (th_encode_packetout(encoder, !isThere, &packet) > 0)
			ogg_stream_packetin(&stream, &packet);
		isGood = Flush(stream, film.get());
	}
	ogg_stream_clear(&stream);
	th_comment_clear(&comment);
	th_info_clear(&info);
	th_encode_free(encoder);
	return isGood ? 0 : 1;
}
