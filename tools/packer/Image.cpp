/*
 * Turns the bytes of a PNG or SVG file into one common form: four bytes a pixel, with the colour
 * not multiplied by alpha. PNG files are decoded into that form by libpng; drawings are rendered
 * by librsvg onto a cairo surface and then have their alpha divided out. SpreadColors changes the
 * pixels in place and ToPicture writes them as they are, so spreading has to come first. Input
 * that cannot be used ends in a std::runtime_error.
 */
#include "tools/packer/Image.h"

#include "engine/asset/PictureFile.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

#include <librsvg/rsvg.h>
#include <png.h>

Image Image::FromPng(std::string_view file)
{
	png_image png{};
	// libpng refuses the structure unless its version is set before the first call.
	png.version = PNG_IMAGE_VERSION;
	const auto fail = [&] [[noreturn]] {
		throw std::runtime_error(std::string("This is no whole PNG picture (") + png.message + "). Export it again.");
	};
	if (!png_image_begin_read_from_memory(&png, file.data(), file.size()))
		fail();
	// From here on libpng holds memory behind `png`, which must be released also when the size
	// check below throws.
	const std::unique_ptr<png_image, void (*)(png_image*)> cleaner(&png, png_image_free);
	png.format = PNG_FORMAT_RGBA;
	// Checked between reading the header and allocating the pixels: 8192 x 8192 pixels take 256
	// MiB already.
	if (png.width > 8192 || png.height > 8192)
		throw std::runtime_error("This picture is " + std::to_string(png.width) + " x " + std::to_string(png.height) +
			" pixels large. Make it 8192 x 8192 at most.");
	Image image(static_cast<int>(png.width), static_cast<int>(png.height));
	if (!png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr))
		fail();
	return image;
}

Image Image::FromSvg(std::string_view file, const DrawingSize& size)
{
	// Frees the GError before throwing. Since it throws whenever one is set, `error` is still null
	// at each following call, as GLib demands.
	const auto check = [](GError* error) {
		if (error == nullptr)
			return;
		const std::string message = error->message;
		g_error_free(error);
		throw std::runtime_error("This drawing cannot be read (" + message + "). Save it as plain SVG.");
	};
	GError* error = nullptr;
	const std::unique_ptr<RsvgHandle, void (*)(gpointer)> drawing(
		rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(file.data()), file.size(), &error), g_object_unref);
	check(error);
	// Sets what `currentColor` stands for; shapes that name a colour of their own keep it.
	const std::string style = "svg { color: " + size.color + " }";
	rsvg_handle_set_stylesheet(drawing.get(), reinterpret_cast<const guint8*>(style.data()), style.size(), &error);
	check(error);
	gdouble ownWidth = size.width, ownHeight = size.height;
	// A size counts only with both sides: 128 x 0 is dropped whole, and the drawing's own size
	// replaces both values.
	if ((ownWidth <= 0 || ownHeight <= 0) &&
		(!rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &ownWidth, &ownHeight) || ownWidth <= 0 || ownHeight <= 0))
		throw std::runtime_error("This drawing does not say how large it is. Give it a size: <picture size=\"128 128\" …/> in "
								 "packing.xml, or size=\"…\" in its atlas.xml.");
	if (ownWidth * size.scale > 8192 || ownHeight * size.scale > 8192)
		throw std::runtime_error("This drawing would become larger than 8192 x 8192 pixels. Give it a smaller size.");
	// At least one pixel: a side of 10 at scale 0.01 would round to 0.
	const int width = std::max(static_cast<int>(std::lround(ownWidth * size.scale)), 1);
	const int height = std::max(static_cast<int>(std::lround(ownHeight * size.scale)), 1);

	const std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> surface(
		cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy);
	const std::unique_ptr<cairo_t, void (*)(cairo_t*)> context(cairo_create(surface.get()), cairo_destroy);
	const RsvgRectangle whole{ 0, 0, static_cast<double>(width), static_cast<double>(height) };
	rsvg_handle_render_document(drawing.get(), context.get(), &whole, &error);
	check(error);
	cairo_surface_flush(surface.get());

	Image image(width, height);
	const int stride = cairo_image_surface_get_stride(surface.get());
	for (int y = 0; y < height; ++y)
	{
		const auto* row = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface.get()) + size_t(y) * stride);
		for (int x = 0; x < width; ++x)
		{
			const uint32_t alpha = row[x] >> 24;
			// Cairo stores colours multiplied by alpha. This divides it out again, adding half of
			// alpha to round: at alpha 128 a stored 64 gives (64 * 255 + 64) / 128 = 128. At alpha
			// 0 there is no colour to recover, and the division would fail.
			const auto channel = [&](int shift) {
				return static_cast<uint8_t>(
					alpha == 0 ? 0 : std::min<uint32_t>(((row[x] >> shift & 255) * 255 + alpha / 2) / alpha, 255));
			};
			uint8_t* pixel = image.At(x, y);
			pixel[0] = channel(16);
			pixel[1] = channel(8);
			pixel[2] = channel(0);
			pixel[3] = static_cast<uint8_t>(alpha);
		}
	}
	return image;
}

void Image::SpreadColors()
{
	// As far as smoothing looks, also in copies of an eighth of the size.
	std::vector<char> isFilled(size_t(width) * height);
	for (size_t i = 0; i < isFilled.size(); ++i)
		isFilled[i] = pixels[i * 4 + 3] != 0;
	for (int round = 0; round < 8; ++round)
	{
		// Each round reads only what was filled before it began. So colour moves one pixel a
		// round, eight in all, and the direction of the loops makes no difference.
		const std::vector<char> before = isFilled;
		for (int y = 0; y < height; ++y)
			for (int x = 0; x < width; ++x)
			{
				if (before[size_t(y) * width + x])
					continue;
				int sum[3] = {}, count = 0;
				for (int ny = std::max(y - 1, 0); ny <= std::min(y + 1, height - 1); ++ny)
					for (int nx = std::max(x - 1, 0); nx <= std::min(x + 1, width - 1); ++nx)
						if (before[size_t(ny) * width + nx])
						{
							const uint8_t* near = At(nx, ny);
							for (int c = 0; c < 3; ++c)
								sum[c] += near[c];
							++count;
						}
				if (count == 0)
					continue;
				// Alpha stays 0, so the pixel remains invisible. Two neighbours with 200 and 101
				// give 301 / 2 = 150.
				for (int c = 0; c < 3; ++c)
					At(x, y)[c] = static_cast<uint8_t>(sum[c] / count);
				isFilled[size_t(y) * width + x] = true;
			}
	}
}

std::string Image::ToPicture() const
{
	const std::string_view bytes(reinterpret_cast<const char*>(pixels.data()), pixels.size());
	return PictureFile{ width, height, AssetBytes(bytes, nullptr) }.Write();
}
