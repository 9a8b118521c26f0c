/*
 * Plays a film by decoding it forward, one picture at a time, out of a file held in memory. Pages
 * are cut from the file, their packets go to the Theora decoder, and the picture that is due is
 * converted to RGBA for a texture. ShowAt() drives this by comparing the asked time with the end
 * of the present picture; going back means building a new decoder over the same bytes. Sound()
 * works apart from that and walks the pages itself.
 */
#include "engine/render/Video.h"

#include <theora/theoradec.h>

#include <algorithm>
#include <cstring>
#include <numeric>
#include <stdexcept>
#include <utility>
#include <vector>

/// Reads one film from its beginning to its end.
class Video::Decoder
{
public:
	explicit Decoder(std::string_view file) : _rest(file)
	{
		ogg_sync_init(&_sync);
		th_info_init(&info);
		th_comment comment;
		th_comment_init(&comment);
		th_setup_info* setup = nullptr;
		ogg_packet packet;
		// Starts above 0 to enter the loop. Theora gives a positive number for each header and 0
		// for the first packet with a picture, so a file that ends early leaves no decoder.
		int kind = 1;
		while (kind > 0 && ReadPacket(packet))
			kind = th_decode_headerin(&info, &comment, &setup, &packet);
		// A header can promise any size; nothing that a GPU can hold is larger than this.
		constexpr ogg_uint32_t largest = 4096;
		if (kind == 0 && info.frame_width <= largest && info.frame_height <= largest)
			_decoder = th_decode_alloc(&info, setup);
		th_setup_free(setup);
		th_comment_clear(&comment);
		// The loop above has already taken this packet from the stream, so the first picture would
		// be lost if it were not decoded here.
		if (_decoder != nullptr)
			Decode(packet);
	}
	~Decoder()
	{
		th_decode_free(_decoder);
		th_info_clear(&info);
		if (_hasStream)
			ogg_stream_clear(&_stream);
		ogg_sync_clear(&_sync);
	}
	Decoder(const Decoder&) = delete;
	Decoder& operator=(const Decoder&) = delete;

	bool IsOpen() const { return _decoder != nullptr; }

	/// False at the end.
	bool Next()
	{
		ogg_packet packet;
		// Packets that fail to decode are skipped, not taken for the end.
		while (ReadPacket(packet))
			if (Decode(packet))
				return true;
		return false;
	}

	void Write(Texture& texture) const
	{
		th_ycbcr_buffer planes;
		th_decode_ycbcr_out(_decoder, planes);
		// The two planes with the colours are mostly half as large as the one with the light.
		const int across = planes[1].width < planes[0].width, down = planes[1].height < planes[0].height;
		std::vector<std::uint8_t> pixels(std::size_t(info.pic_width) * info.pic_height * 4);
		std::uint8_t* pixel = pixels.data();
		// Runs over the visible part of the frame, in frame coordinates, so that the shifts below
		// find the matching colour sample.
		for (int y = static_cast<int>(info.pic_y); y < static_cast<int>(info.pic_y + info.pic_height); ++y)
			for (int x = static_cast<int>(info.pic_x); x < static_cast<int>(info.pic_x + info.pic_width); ++x, pixel += 4)
			{
				// Fixed point with 8 bits behind the point; 128 rounds. Light runs from 16 to 235:
				// without colour, 235 gives 298 * 219 + 128 = 65390, and ToByte makes that 255.
				const int light = 298 * (planes[0].data[y * planes[0].stride + x] - 16) + 128;
				const int blue = planes[1].data[(y >> down) * planes[1].stride + (x >> across)] - 128;
				const int red = planes[2].data[(y >> down) * planes[2].stride + (x >> across)] - 128;
				pixel[0] = ToByte(light + 409 * red);
				pixel[1] = ToByte(light - 100 * blue - 208 * red);
				pixel[2] = ToByte(light + 516 * blue);
				pixel[3] = 255;
			}
		// The rows are as wide as the film, so the texture must have the same size.
		texture.SetPixels(pixels);
	}

	th_info info;
	double end = 0; // when the present picture gives way to the next

private:
	static std::uint8_t ToByte(int value) { return static_cast<std::uint8_t>(std::clamp(value >> 8, 0, 255)); }

	bool Decode(ogg_packet& packet)
	{
		ogg_int64_t place = 0;
		const int result = th_decode_packetin(_decoder, &packet, &place);
		// A duplicate frame repeats the picture but still takes up time, so it has to move the end
		// on.
		if (result != 0 && result != TH_DUPFRAME)
			return false;
		end = th_granule_time(_decoder, place);
		return true;
	}

	bool ReadPacket(ogg_packet& packet)
	{
		while (true)
		{
			// 1 is a packet, 0 asks for another page, and a negative number marks a gap, after
			// which the loop simply tries again.
			const int taken = _hasStream ? ogg_stream_packetout(&_stream, &packet) : 0;
			if (taken == 1)
				return true;
			if (taken == 0 && !ReadPage())
				return false;
		}
	}

	bool ReadPage()
	{
		ogg_page page;
		while (ogg_sync_pageout(&_sync, &page) != 1)
		{
			if (_rest.empty())
				return false;
			const std::size_t count = std::min<std::size_t>(_rest.size(), 1 << 16);
			// The order is fixed: libogg lends a buffer, it is filled, and then it is told how
			// much came.
			std::memcpy(ogg_sync_buffer(&_sync, static_cast<long>(count)), _rest.data(), count);
			ogg_sync_wrote(&_sync, static_cast<long>(count));
			_rest.remove_prefix(count);
		}
		// A file may hold sound beside the film.
		const std::string_view body(reinterpret_cast<const char*>(page.body), static_cast<std::size_t>(page.body_len));
		if (!_hasStream && ogg_page_bos(&page) && body.starts_with("\x80theora"))
			_hasStream = ogg_stream_init(&_stream, ogg_page_serialno(&page)) == 0;
		// libogg refuses pages with another serial number, which keeps the sound out of the film's
		// stream.
		if (_hasStream)
			ogg_stream_pagein(&_stream, &page);
		return true;
	}

	// A view into the string of the Video, which must stay unchanged as long as the decoder lives.
	std::string_view _rest;
	ogg_sync_state _sync;
	ogg_stream_state _stream;
	bool _hasStream = false;
	th_dec_ctx* _decoder = nullptr;
};

Video::Video(std::string file) : _file(std::move(file))
{
	Rewind();
	if (!_decoder->IsOpen())
		throw std::runtime_error("This is no Ogg Theora film.");
}

// Stands here because the unique_ptr can only delete a Decoder whose definition is known.
Video::~Video() = default;

int Video::Width() const { return static_cast<int>(_decoder->info.pic_width); }

int Video::Height() const { return static_cast<int>(_decoder->info.pic_height); }

void Video::Rewind()
{
	_decoder = std::make_unique<Decoder>(_file);
	// A new decoder already holds the first picture, so ShowAt() must write it even without a step
	// forward.
	_isNew = true;
}

std::string Video::Sound() const
{
	// The file is a row of pages, and each tells which stream it belongs to.
	constexpr std::size_t streamAt = 14, countAt = 26, head = 27;
	std::string sound;
	std::string_view stream;
	for (std::string_view rest = _file; rest.size() > head && rest.starts_with("OggS");)
	{
		const std::string_view lengths = rest.substr(head, static_cast<unsigned char>(rest[countAt]));
		const std::size_t bodyAt = head + lengths.size();
		// The lengths are unsigned bytes. Two of them, 255 and 10, make a head of 29 bytes, a body
		// of 265 and a page of 294.
		const std::size_t bodySize = std::accumulate(lengths.begin(), lengths.end(), std::size_t(0),
			[](std::size_t sum, char length) { return sum + static_cast<unsigned char>(length); });
		const std::string_view page = rest.substr(0, bodyAt + bodySize);
		// Only the first Vorbis stream is taken. Until it is found, the empty name equals no
		// page's four bytes.
		if (stream.empty() && page.substr(bodyAt).starts_with("\x01vorbis"))
			stream = page.substr(streamAt, 4);
		if (page.substr(streamAt, 4) == stream)
			sound += page;
		rest.remove_prefix(page.size());
	}
	return sound;
}

bool Video::ShowAt(double seconds, Texture& texture)
{
	bool isOver = false;
	// At 25 pictures a second, the ends are 0.04, 0.08 and 0.12, so 0.1 seconds stops at the
	// third. Pictures passed on the way are decoded but not converted, and an earlier time changes
	// nothing.
	while (!isOver && _decoder->end <= seconds)
	{
		isOver = !_decoder->Next();
		_isNew |= !isOver;
	}
	if (std::exchange(_isNew, false))
		_decoder->Write(texture);
	return !isOver;
}
