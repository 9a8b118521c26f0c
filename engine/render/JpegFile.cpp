/*
 * Recognises JPEG data, finds its size without decoding, and unpacks it into an RGBA texture with
 * libjpeg. ReadJpeg owns the decoder state, the error handlers and the pixels, while Decode makes
 * the calls that can fail and be left by a jump.
 */
#include "engine/render/JpegFile.h"

#include "engine/core/Log.h"

#include <csetjmp>
#include <cstdio>
#include <vector>

#include <jpeglib.h>

bool IsJpeg(std::string_view file) { return file.starts_with("\xFF\xD8\xFF"); }

std::uint64_t CountJpegPixels(std::string_view file)
{
	// Numbers in JPEG files have their high byte first: 0x01 0x2C is 300.
	const auto number = [file](std::size_t at) {
		return std::uint64_t{ static_cast<std::uint8_t>(file[at]) } << 8 | static_cast<std::uint8_t>(file[at + 1]);
	};
	// Segments follow each other: 0xFF, kind, length, content. Those that begin a frame have the size.
	for (std::size_t at = 2; at + 9 <= file.size(); at += 2 + number(at + 2))
	{
		// In this range, C4 and CC hold coding tables and C8 is reserved, so they carry no size.
		// In the others, a precision byte follows the length, then the height at +5 and the width
		// at +7.
		const auto kind = static_cast<std::uint8_t>(file[at + 1]);
		if (kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC)
			return number(at + 5) * number(at + 7);
	}
	return 0;
}

namespace
{
struct Decoder
{
	jpeg_decompress_struct info{};
	jpeg_error_mgr errors{};
	std::jmp_buf failed;
	// Stays as it is when Decode refuses a picture for its size, since no library error overwrites
	// it then.
	char reason[JMSG_LENGTH_MAX] = "too large";
};
} // namespace

/// The library leaves by a long jump, which runs no destructors: so nothing in here has one.
static bool Decode(Decoder& decoder, std::string_view file, std::vector<std::uint8_t>& pixels)
{
	jpeg_decompress_struct& info = decoder.info;
	// Gives 0 when set and 1 when error_exit jumps back here, so it has to stand before the first
	// library call.
	if (setjmp(decoder.failed) != 0)
		return false;
	jpeg_create_decompress(&info);
	jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(file.data()), file.size());
	jpeg_read_header(&info, TRUE);
	// A header can promise any size.
	constexpr std::uint64_t kMostPixels = 16 << 20;
	if (std::uint64_t{ info.image_width } * info.image_height > kMostPixels)
		return false;
	// Must stand between reading the header, which sets a default, and the start, which uses the
	// value.
	info.out_color_space = JCS_EXT_RGBA;
	jpeg_start_decompress(&info);
	pixels.resize(std::size_t{ 4 } * info.output_width * info.output_height);
	while (info.output_scanline < info.output_height)
	{
		// With a width of 100, row 3 begins at byte 1200. The library advances output_scanline.
		JSAMPROW row = &pixels[std::size_t{ 4 } * info.output_width * info.output_scanline];
		jpeg_read_scanlines(&info, &row, 1);
	}
	return true;
}

TexturePtr ReadJpeg(std::string_view file, const std::string& name)
{
	Decoder decoder;
	// Needed before Decode, as even jpeg_create_decompress reports its errors through this.
	decoder.info.err = jpeg_std_error(&decoder.errors);
	decoder.info.client_data = &decoder;
	decoder.errors.error_exit = [](j_common_ptr info) {
		Decoder& self = *static_cast<Decoder*>(info->client_data);
		info->err->format_message(info, self.reason);
		std::longjmp(self.failed, 1);
	};
	decoder.errors.output_message = [](j_common_ptr) {}; // a photo that is a little damaged is shown as it is
	std::vector<std::uint8_t> pixels;
	const bool isRead = Decode(decoder, file, pixels);
	const auto width = static_cast<int>(decoder.info.output_width), height = static_cast<int>(decoder.info.output_height);
	// Needed after a failure too: the jump leaves the library's memory allocated.
	jpeg_destroy_decompress(&decoder.info);
	TexturePtr texture;
	if (isRead)
	{
		texture = std::make_shared<Texture>(width, height);
		texture->SetPixels(pixels);
	}
	else
	{
		Log::Error("The photo " + name + " cannot be read (" + decoder.reason + ").");
		texture = Texture::StandIn();
	}
	texture->SetName(name);
	return texture;
}
