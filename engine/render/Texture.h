#pragma once

#include "engine/asset/AssetBytes.h"
#include "engine/core/Math.h"
#include "engine/render/DeviceData.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum class ePixelFormat
{
	Rgba8,
	Red8,     // glyphs and masks
	Red16,    // single numbers, for render targets only
	RgbaHalf, // likewise; colours that may be brighter than white
	Depth,    // likewise; what shadows are made of
};

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

/// A texture. Its pixels stay readable, so sizes and contents are the same with and without a
/// GPU, and it can be made on any thread. Rows run from the top down: uv (0, 0) is the top left corner.
class Texture
{
public:
	/// Transparent black.
	Texture(int width, int height, ePixelFormat format = ePixelFormat::Rgba8);
	virtual ~Texture();
	Texture(const Texture&) = delete;
	Texture& operator=(const Texture&) = delete;

	/// Reads a PNG file, or what the packer has made of one. Damaged bytes give the stand-in picture and one logged line with the
	/// name; never null.
	static TexturePtr FromPng(std::string_view bytes, std::string name);
	/// The same, but packed pixels are used where they lie.
	static TexturePtr FromPng(const AssetBytes& bytes, std::string name);
	/// What is shown where a picture is missing: a small quiet checkerboard.
	static TexturePtr StandIn();
	/// One white pixel, for everything that is drawn without a picture.
	static const TexturePtr& White();
	/// A soft round spot: sparks and smoke without a picture of their own.
	static const TexturePtr& Spot();

	const std::string& Name() const { return _name; }
	void SetName(std::string name) { _name = std::move(name); }
	int Width() const { return _width; }
	int Height() const { return _height; }
	Vec2 Size() const { return { _width, _height }; }
	ePixelFormat Format() const { return _format; }
	virtual bool IsRenderTarget() const { return false; }

	/// 4 or 1 bytes for each pixel.
	std::span<const std::uint8_t> Pixels() const;
	/// Gives the memory of a packed picture back once the GPU has a copy. Whoever asks for its pixels later, such as another
	/// window, has them unpacked again.
	void ReleasePixels() const { _packed.Release(); }
	Color Pixel(int x, int y) const;
	void SetPixels(std::span<const std::uint8_t> pixels);
	/// A part, such as a new glyph in an atlas: only that part goes to the GPU.
	void SetPixels(int x, int y, int width, int height, std::span<const std::uint8_t> pixels);
	/// A part as a picture of its own: a sprite cut out of its atlas.
	TexturePtr Cut(int x, int y, int width, int height) const;
	/// The picture as a PNG file.
	std::string ToPng() const;

	/// The wrap mode: beyond the edges the picture repeats, else it is clamped to its edge.
	void SetRepeating(bool repeating) { _repeating = repeating; }
	bool IsRepeating() const { return _repeating; }
	/// Bilinear filtering; without it every pixel stays a sharp square.
	void SetSmooth(bool smooth) { _smooth = smooth; }
	bool IsSmooth() const { return _smooth; }
	/// Mipmaps, for pictures on distant surfaces. Decide before the first drawing.
	void SetMipmaps(bool mipmaps) { _mipmaps = mipmaps; }
	bool HasMipmaps() const { return _mipmaps; }

	// For the renderer

	struct Area
	{
		int x = 0, y = 0, width = 0, height = 0;
		bool IsEmpty() const { return width == 0; }
	};
	/// What has changed since the last call.
	Area TakeChanged() const;
	mutable DeviceDataPtr device;
	/// Premultiplied alpha, which cameras leave behind.
	mutable bool isPremultiplied = false;

protected:
	int _width;
	int _height;
	ePixelFormat _format;
	std::vector<std::uint8_t> _pixels;

private:
	bool _isPacked = false;     // its pixels are those of _packed, until somebody changes one
	mutable AssetBytes _packed; // lies in a bundle
	std::string _name;
	mutable Area _changed;
	bool _repeating = false;
	bool _smooth = true;
	bool _mipmaps = false;
};

/// A texture that cameras and materials draw into. Renderer::Read gives its pixels back.
class RenderTarget : public Texture
{
public:
	RenderTarget(int width, int height, bool withDepth = true, ePixelFormat format = ePixelFormat::Rgba8, int samples = 1);

	bool IsRenderTarget() const override { return true; }
	bool HasDepth() const { return _withDepth; }
	/// Multisampling: 2 or more smooth the edges of what is drawn.
	int Samples() const { return _samples; }

private:
	bool _withDepth;
	int _samples;
};

using RenderTargetPtr = std::shared_ptr<RenderTarget>;
