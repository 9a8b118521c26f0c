// Draws SVG and PNG files side by side into one picture, and writes an index that tells where each one is:
//
//	atlas OUTPUT SCALE FOLDER...        makes OUTPUT.png and OUTPUT.atlas
//	atlas PICTURE.png SCALE FILE.svg    draws a single file
//
// SCALE is the number of pixels for one unit of the design. An SVG file may name its edges and what reaches beyond its
// widget, in units from the left, bottom, right and top: <svg data-border="12 12 12 12" data-bleed="8 12 8 4">.

#include <librsvg/rsvg.h>
#include <png.h>
#include <pugixml.hpp>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <stdexcept>
#include <string>
#include <vector>

namespace fs = std::filesystem;

struct Image
{
	int width = 0;
	int height = 0;
	std::vector<std::uint8_t> pixels;	// RGBA, not multiplied with alpha

	// Rows lie one after another without gaps, four bytes a pixel: in a picture 10 wide, x 3 and y
	// 2 start at byte (2 * 10 + 3) * 4 = 92. The cast comes before the multiplication, so that
	// large pictures do not overflow an int.
	std::uint8_t* At(int x, int y) { return &pixels[(static_cast<std::size_t>(y) * width + x) * 4]; }
	const std::uint8_t* At(int x, int y) const { return &pixels[(static_cast<std::size_t>(y) * width + x) * 4]; }
};

// Border and bleed are kept as the text found in the SVG file. They stay empty for a PNG, and
// WriteIndex then leaves them out.
struct Sprite
{
	std::string name;
	std::string border;
	std::string bleed;
	Image image;
	// The corner of the image itself; the repeated edge lies outside it.
	int x = 0;
	int y = 0;
};

// Neighbours show through at the edges of smaller copies, so each sprite's own edge goes on around it.
constexpr int kEdge = 4;

static Image MakeImage(int width, int height)
{
	// The vector starts with zeros, so what nobody draws on stays fully transparent.
	return { width, height, std::vector<std::uint8_t>(static_cast<std::size_t>(width) * height * 4) };
}

static Image DrawSvg(const fs::path& file, double scale)
{
	GError* error = nullptr;
	RsvgHandle* handle = rsvg_handle_new_from_file(file.c_str(), &error);
	if (handle == nullptr)
		throw std::runtime_error(file.string() + ": " + error->message);
	gdouble width = 0;
	gdouble height = 0;
	// This fails when the size cannot be told in pixels, for instance when it is given in percent.
	if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height))
		throw std::runtime_error(file.string() + ": The size is missing. Write width and height in units of the design.");

	// Rounded to whole pixels: 10.2 units at a scale of 2 give 20. The drawing is then fitted into
	// exactly this area.
	Image image = MakeImage(static_cast<int>(std::lround(width * scale)), static_cast<int>(std::lround(height * scale)));
	cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, image.width, image.height);
	cairo_t* cairo = cairo_create(surface);
	const RsvgRectangle area{ 0, 0, static_cast<double>(image.width), static_cast<double>(image.height) };
	const bool drawn = rsvg_handle_render_document(handle, cairo, &area, &error);
	cairo_destroy(cairo);
	g_object_unref(handle);
	cairo_surface_flush(surface);
	// After a failure the loop is skipped but the surface is still released; the error is thrown
	// only below that.
	for (int y = 0; drawn && y < image.height; ++y)
		for (int x = 0; x < image.width; ++x)
		{
			std::uint32_t pixel = 0;
			// A row of the surface may be longer than its pixels, so rows are found by the stride
			// and not by the width.
			std::memcpy(&pixel, cairo_image_surface_get_data(surface) + static_cast<std::ptrdiff_t>(y) * cairo_image_surface_get_stride(surface) + x * 4, 4);
			// Cairo keeps a pixel as one number in the machine's own byte order, with alpha in the
			// top eight bits, then red, green and blue.
			const std::uint32_t alpha = pixel >> 24;
			std::uint8_t* to = image.At(x, y);
			// Cairo's colours are multiplied with alpha, and this divides it out again, rounding
			// to the nearest: a part of 64 at alpha 128 gives (64 * 255 + 64) / 128 = 128. Where
			// alpha is 0 there is nothing to divide by, and the colour stays black until
			// SpreadColor fills it.
			for (int part = 0; part < 3 && alpha > 0; ++part)
				to[part] = static_cast<std::uint8_t>(std::min(((pixel >> (16 - 8 * part) & 255) * 255 + alpha / 2) / alpha, 255u));
			to[3] = static_cast<std::uint8_t>(alpha);
		}
	cairo_surface_destroy(surface);
	if (!drawn)
		throw std::runtime_error(file.string() + ": " + error->message);
	return image;
}

// The pixels are taken as they are in the file; the scale has no part in it.
static Image ReadPng(const fs::path& file)
{
	png_image png{};
	png.version = PNG_IMAGE_VERSION;
	if (!png_image_begin_read_from_file(&png, file.c_str()))
		throw std::runtime_error(file.string() + ": " + png.message);
	// Set between the two calls, this makes libpng convert whatever the file holds into four bytes
	// a pixel, which is the size that MakeImage sets aside.
	png.format = PNG_FORMAT_RGBA;
	Image image = MakeImage(static_cast<int>(png.width), static_cast<int>(png.height));
	if (!png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr))
		throw std::runtime_error(file.string() + ": " + png.message);
	return image;
}

/// Gives transparent pixels the colour of their neighbours: smoothing would mix in black otherwise.
static void SpreadColor(Image& image)
{
	std::vector<bool> known(static_cast<std::size_t>(image.width) * image.height);
	for (std::size_t i = 0; i < known.size(); ++i)
		known[i] = image.pixels[i * 4 + 3] > 0;
	// Each round carries the colour one pixel further, so it reaches eight pixels out from the
	// visible ones.
	for (int round = 0; round < 8; ++round)
	{
		// Neighbours are looked up in the state before the round. Otherwise a pixel filled just
		// now would pass its colour on at once, and it would run to the right and down in a single
		// round.
		const std::vector<bool> before = known;
		for (int y = 0; y < image.height; ++y)
			for (int x = 0; x < image.width; ++x)
			{
				const std::size_t place = static_cast<std::size_t>(y) * image.width + x;
				int sum[3] = {};
				int count = 0;
				// Pixels that have a colour already skip the search, so their count stays 0 and
				// they are left as they are.
				for (int ny = std::max(y - 1, 0); !before[place] && ny <= std::min(y + 1, image.height - 1); ++ny)
					for (int nx = std::max(x - 1, 0); nx <= std::min(x + 1, image.width - 1); ++nx)
						if (before[static_cast<std::size_t>(ny) * image.width + nx])
						{
							++count;
							for (int part = 0; part < 3; ++part)
								sum[part] += image.At(nx, ny)[part];
						}
				if (count == 0)
					continue;
				// Only the colour is written, as the average of the known neighbours. Alpha stays
				// 0, so the picture looks the same when it is not smoothed.
				for (int part = 0; part < 3; ++part)
					image.At(x, y)[part] = static_cast<std::uint8_t>(sum[part] / count);
				known[place] = true;
			}
	}
}

static std::vector<Sprite> ReadSprites(const std::vector<fs::path>& folders, double scale)
{
	std::vector<Sprite> sprites;
	for (const fs::path& folder : folders)
		for (const fs::directory_entry& entry : fs::directory_iterator(folder))
		{
			const fs::path& file = entry.path();
			Sprite sprite;
			// The name in the index is that of the file without folder or ending, so names have to
			// differ across all the folders given.
			sprite.name = file.stem();
			if (file.extension() == ".svg")
			{
				pugi::xml_document document;
				document.load_file(file.c_str());
				sprite.border = document.child("svg").attribute("data-border").value();
				sprite.bleed = document.child("svg").attribute("data-bleed").value();
				sprite.image = DrawSvg(file, scale);
			}
			else if (file.extension() == ".png")
				sprite.image = ReadPng(file);
			else
				continue;
			SpreadColor(sprite.image);
			sprites.push_back(std::move(sprite));
		}
	// High ones first, so that rows waste little; by name, so that the same files always give the same picture.
	std::sort(sprites.begin(), sprites.end(), [](const Sprite& a, const Sprite& b) {
		return a.image.height != b.image.height ? a.image.height > b.image.height : a.name < b.name;
	});
	return sprites;
}

/// Puts the sprites into rows and gives the height that they take.
static int Place(std::vector<Sprite>& sprites, int width)
{
	// Three sprites of 100 x 50 in a width of 256 need 108 x 58 each. Two fill 216 of the first
	// row, the third would reach 324 and starts a new one at y 58, and the height is 116. Each
	// call places every sprite anew, so the last call is the one that counts.
	int x = 0;
	int y = 0;
	int rowHeight = 0;
	for (Sprite& sprite : sprites)
	{
		const int needed = sprite.image.width + 2 * kEdge;
		if (x + needed > width)
		{
			x = 0;
			y += rowHeight;
			rowHeight = 0;
		}
		sprite.x = x + kEdge;
		sprite.y = y + kEdge;
		x += needed;
		rowHeight = std::max(rowHeight, sprite.image.height + 2 * kEdge);
	}
	return y + rowHeight;
}

static Image Draw(const std::vector<Sprite>& sprites, int width, int height)
{
	// Clamping repeats the outermost pixels: x from -4 to -1 all read column 0. Place has left
	// twice kEdge for each sprite, so the edges of two neighbours touch but do not overlap.
	Image picture = MakeImage(width, height);
	for (const Sprite& sprite : sprites)
		for (int y = -kEdge; y < sprite.image.height + kEdge; ++y)
			for (int x = -kEdge; x < sprite.image.width + kEdge; ++x)
				std::memcpy(picture.At(sprite.x + x, sprite.y + y),
					sprite.image.At(std::clamp(x, 0, sprite.image.width - 1), std::clamp(y, 0, sprite.image.height - 1)), 4);
	return picture;
}

static void WritePng(const Image& image, const std::string& file)
{
	png_image png{};
	png.version = PNG_IMAGE_VERSION;
	png.width = static_cast<png_uint_32>(image.width);
	png.height = static_cast<png_uint_32>(image.height);
	png.format = PNG_FORMAT_RGBA;
	if (!png_image_write_to_file(&png, file.c_str(), 0, image.pixels.data(), 0, nullptr))
		throw std::runtime_error(file + ": " + png.message);
}

static void WriteIndex(const std::vector<Sprite>& sprites, const std::string& scale, const std::string& file)
{
	std::ofstream index(file);
	// The scale is written as it was typed, which spares it a way through a number and back.
	index << "<atlas scale=\"" << scale << "\">\n";
	for (const Sprite& sprite : sprites)
	{
		// Left, top, width and height in pixels of the picture, without the repeated edge.
		index << "\t<sprite name=\"" << sprite.name << "\" area=\"" << sprite.x << ' ' << sprite.y << ' ' << sprite.image.width << ' '
			  << sprite.image.height << '"';
		if (!sprite.border.empty())
			index << " border=\"" << sprite.border << '"';
		if (!sprite.bleed.empty())
			index << " bleed=\"" << sprite.bleed << '"';
		index << "/>\n";
	}
	index << "</atlas>\n";
	// A stream that has failed stays failed, so this one test also finds a file that could not be
	// opened and any earlier write that went wrong.
	if (!index.flush())
		throw std::runtime_error(file + ": The index cannot be written.");
}

int main(int count, char** arguments)
try
{
	if (count < 4)
		throw std::runtime_error("Usage: atlas OUTPUT SCALE FOLDER...");
	const std::string output = arguments[1];
	// An output that ends in .png means a single drawing, without edges, spread colour or index.
	if (output.ends_with(".png"))
	{
		WritePng(DrawSvg(arguments[3], std::stod(arguments[2])), output);
		return 0;
	}
	std::vector<Sprite> sprites = ReadSprites({ arguments + 3, arguments + count }, std::stod(arguments[2]));
	// The width doubles until the sprites take no more height than width: if 256 leads to a height
	// of 300, 512 is tried next.
	int width = 256;
	while (Place(sprites, width) > width)
		width *= 2;
	const int height = Place(sprites, width);
	// The height is rounded up to a multiple of 4, so 117 becomes 120; the added rows are
	// transparent. The line printed below names the height before rounding.
	WritePng(Draw(sprites, width, (height + 3) / 4 * 4), output + ".png");
	WriteIndex(sprites, arguments[2], output + ".atlas");
	std::cout << output << ": " << sprites.size() << " sprites, " << width << " x " << height << '\n';
	return 0;
}
catch (const std::exception& error)
{
	std::cerr << error.what() << '\n';
	return 1;
}
