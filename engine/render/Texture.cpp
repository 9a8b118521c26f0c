#include "engine/render/Texture.h"

#include "engine/asset/PictureFile.h"
#include "engine/core/Log.h"

#include <png.h>

#include <algorithm>
#include <cstring>
#include <utility>

static int BytesOf(ePixelFormat format)
{
	switch (format)
	{
	case ePixelFormat::Red8:
		return 1;
	case ePixelFormat::Red16:
		return 2;
	case ePixelFormat::RgbaHalf:
		return 8;
	case ePixelFormat::Rgba8:
	case ePixelFormat::Depth:
		break;
	}
	return 4;
}

// Sizes below 1 become 1, so there is at least one pixel to clamp to. The changed area starts as
// the whole picture, which makes the first upload complete.
Texture::Texture(int width, int height, ePixelFormat format)
	: _width(std::max(width, 1)), _height(std::max(height, 1)), _format(format),
	  _pixels(static_cast<std::size_t>(_width) * _height * BytesOf(format)), _changed{ 0, 0, _width, _height }
{
}

Texture::~Texture() = default;

TexturePtr Texture::FromPng(std::string_view bytes, std::string name)
{
	// The copy lets the caller's bytes go away after this call.
	return FromPng(AssetBytes(std::string(bytes)), std::move(name));
}

TexturePtr Texture::FromPng(const AssetBytes& file, std::string name)
{
	const std::string_view bytes = file.View();
	if (PictureFile::IsPicture(bytes))
	{
		try
		{
			PictureFile picture = PictureFile::Read(file);
			// The 1 by 1 texture is only a shell: its own few bytes stay unused while _isPacked is
			// set, and the real size is written over it. If reading throws, control falls through
			// to the PNG reader below.
			auto texture = std::make_shared<Texture>(1, 1);
			texture->_width = picture.width;
			texture->_height = picture.height;
			texture->_changed = { 0, 0, picture.width, picture.height };
			texture->_isPacked = true;
			texture->_packed = std::move(picture.pixels);
			texture->_name = std::move(name);
			return texture;
		}
		catch (const AssetError& error)
		{
			Log::Exception(error, name);
		}
	}
	png_image image{};
	image.version = PNG_IMAGE_VERSION;
	if (png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()))
	{
		// Set after the header is read, so that libpng converts grey and palette pictures to the
		// four bytes that _pixels has room for.
		image.format = PNG_FORMAT_RGBA;
		// A header can promise any size; nothing that a GPU can hold is larger than this.
		constexpr png_uint_32 largest = 16384;
		if (image.width <= largest && image.height <= largest)
		{
			auto texture = std::make_shared<Texture>(static_cast<int>(image.width), static_cast<int>(image.height));
			texture->_name = name;
			if (png_image_finish_read(&image, nullptr, texture->_pixels.data(), 0, nullptr))
				return texture;
		}
	}
	// libpng leaves no message when the header was fine and only the size was refused.
	Log::Error("The picture " + name + " cannot be read (" + (image.message[0] != 0 ? image.message : "too large") +
		"). Save it as a PNG file.");
	// Needed when the size was refused: the read has begun but not finished, and libpng still
	// holds its state.
	png_image_free(&image);
	TexturePtr standIn = StandIn();
	standIn->_name = std::move(name);
	return standIn;
}

// Makes a new texture for each call, unlike White() and Spot(), because FromPng() gives it the
// name of the broken picture.
TexturePtr Texture::StandIn()
{
	constexpr int size = 16;
	auto texture = std::make_shared<Texture>(size, size);
	for (int y = 0; y < size; ++y)
		for (int x = 0; x < size; ++x)
		{
			// Squares of 8 pixels alternate: (0, 0) gets 150, (8, 0) gets 170 and (8, 8) gets 150
			// again.
			const std::uint8_t shade = (x / 8 + y / 8) % 2 == 0 ? 150 : 170;
			const std::uint8_t pixel[4] = { shade, shade, static_cast<std::uint8_t>(shade + 12), 255 };
			std::memcpy(&texture->_pixels[static_cast<std::size_t>(y * size + x) * 4], pixel, 4);
		}
	texture->_name = "StandIn";
	texture->_repeating = true;
	return texture;
}

const TexturePtr& Texture::White()
{
	static const TexturePtr white = [] {
		auto made = std::make_shared<Texture>(1, 1);
		std::fill(made->_pixels.begin(), made->_pixels.end(), std::uint8_t(255));
		made->_name = "White";
		return made;
	}();
	return white;
}

const TexturePtr& Texture::Spot()
{
	static const TexturePtr spot = [] {
		constexpr int size = 32;
		auto made = std::make_shared<Texture>(size, size);
		for (int i = 0; i < size * size; ++i)
		{
			// 0 at the centre, 1 at the middle of an edge or just before it, and more in the
			// corners, which Clamp01 turns into no cover.
			const float distance = glm::length(Vec2(i % size, i / size) - (size - 1) * 0.5f) / (size * 0.5f);
			const float cover = Clamp01(1 - distance);
			// A smoothstep, so the spot fades without a visible rim: a cover of 0.5 stays 0.5 and
			// gives an alpha of 127.
			const std::uint8_t pixel[4] = { 255, 255, 255, static_cast<std::uint8_t>(cover * cover * (3 - 2 * cover) * 255) };
			std::memcpy(&made->_pixels[static_cast<std::size_t>(i) * 4], pixel, 4);
		}
		made->_name = "Spot";
		return made;
	}();
	return spot;
}

Color Texture::Pixel(int x, int y) const
{
	// Places outside the picture read the nearest edge pixel. The size checks below matter for
	// render targets, whose pixels are empty: they give opaque black.
	const std::size_t place = (static_cast<std::size_t>(std::clamp(y, 0, _height - 1)) * _width + std::clamp(x, 0, _width - 1));
	if (_format == ePixelFormat::Rgba8 && place * 4 + 3 < Pixels().size())
	{
		const std::uint8_t* pixel = &Pixels()[place * 4];
		return { pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f };
	}
	const float red = _format == ePixelFormat::Red8 && place < Pixels().size() ? Pixels()[place] / 255.0f : 0;
	return { red, 0, 0, 1 };
}

void Texture::SetPixels(std::span<const std::uint8_t> pixels) { SetPixels(0, 0, _width, _height, pixels); }

void Texture::SetPixels(int x, int y, int width, int height, std::span<const std::uint8_t> pixels)
{
	if (_isPacked)
	{
		// The span points into _packed, so the copy has to come before _packed is emptied.
		const std::span<const std::uint8_t> packed = Pixels();
		_pixels.assign(packed.begin(), packed.end());
		_isPacked = false;
		_packed = {};
	}
	const std::size_t bytes = static_cast<std::size_t>(BytesOf(_format));
	// A part that does not fit entirely is ignored, not clipped. Render targets end here too, as
	// they keep no pixels.
	if (x < 0 || y < 0 || width <= 0 || height <= 0 || x + width > _width || y + height > _height || _pixels.empty() ||
		pixels.size() < static_cast<std::size_t>(width) * height * bytes)
		return;
	for (int row = 0; row < height; ++row)
		std::memcpy(&_pixels[(static_cast<std::size_t>(y + row) * _width + x) * bytes],
			&pixels[static_cast<std::size_t>(row) * width * bytes], width * bytes);

	// Grows the changed area to the box around both parts. With { 10, 20, 8, 8 } pending, a part
	// at (30, 5) of 4 by 4 gives { 10, 5, 24, 23 }. An empty area must not count, or its zeros
	// would pull the box to the corner.
	const int left = _changed.IsEmpty() ? x : std::min(x, _changed.x);
	const int top = _changed.IsEmpty() ? y : std::min(y, _changed.y);
	const int right = std::max(x + width, _changed.x + _changed.width);
	const int bottom = std::max(y + height, _changed.y + _changed.height);
	_changed = { left, top, right - left, bottom - top };
}

TexturePtr Texture::Cut(int x, int y, int width, int height) const
{
	auto cut = std::make_shared<Texture>(width, height, _format);
	cut->_name = _name;
	const int bytes = BytesOf(_format);
	// Only the overlap is copied; the rest stays transparent black. With x = -2 and a width of 5,
	// columns 0 to 2 land in columns 2 to 4 of the cut.
	const int left = std::max(x, 0), right = std::min(x + cut->_width, _width);
	for (int row = std::max(-y, 0); row < cut->_height && y + row < _height && left < right && !Pixels().empty(); ++row)
		std::memcpy(&cut->_pixels[(static_cast<std::size_t>(row) * cut->_width + left - x) * bytes],
			&Pixels()[(static_cast<std::size_t>(y + row) * _width + left) * bytes],
			static_cast<std::size_t>(right - left) * bytes);
	return cut;
}

std::string Texture::ToPng() const
{
	png_image image{};
	image.version = PNG_IMAGE_VERSION;
	image.width = static_cast<png_uint_32>(_width);
	image.height = static_cast<png_uint_32>(_height);
	image.format = _format == ePixelFormat::Rgba8 ? PNG_FORMAT_RGBA : PNG_FORMAT_GRAY;
	image.flags = PNG_IMAGE_FLAG_FAST;
	png_alloc_size_t size = 0;
	// This asks libpng for the size without storing anything; the real write follows. Formats
	// other than Rgba8 and Red8 give an empty string.
	if (Pixels().empty() || (_format != ePixelFormat::Rgba8 && _format != ePixelFormat::Red8) ||
		!png_image_write_get_memory_size(image, size, 0, Pixels().data(), 0, nullptr))
		return {};
	std::string file(size, 0);
	png_image_write_to_memory(&image, file.data(), &size, 0, Pixels().data(), 0, nullptr);
	file.resize(size);
	return file;
}

Texture::Area Texture::TakeChanged() const { return std::exchange(_changed, {}); }

RenderTarget::RenderTarget(int width, int height, bool withDepth, ePixelFormat format, int samples)
	: Texture(width, height, format), _withDepth(withDepth), _samples(samples)
{
	// Its pixels live on the GPU alone.
	_pixels.clear();
	// clear() alone would keep the memory.
	_pixels.shrink_to_fit();
}

std::span<const std::uint8_t> Texture::Pixels() const
{
	if (!_isPacked)
		return _pixels;
	try
	{
		_packed.Restore();
	}
	catch (const AssetError& error)
	{
		Log::Exception(error, _name);
		// A filler of the full size keeps the promise that the pixels match width, height and
		// format.
		_packed = AssetBytes(std::string(static_cast<std::size_t>(_width) * _height * BytesOf(_format), '\x99'));
	}
	return { reinterpret_cast<const std::uint8_t*>(_packed.View().data()), _packed.View().size() };
}
