/*
 * Rasterises the renderer's canvas calls into an array of colours on the CPU. The constructor does
 * all the drawing: it sorts the calls by queue, splits them into triangles, and for each covered
 * pixel shades, clips and blends. At and Save then only read the finished picture. Row 0 is the
 * top of the screen, and pixels are kept as floats that are not limited to 1 until Save.
 */
#pragma once

#include "engine/render/CanvasCallData.h"
#include "engine/render/Renderer.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>

/// Draws what the 2D kit hands to the renderer, in plain C++: tests see the screen without a graphics card.
class CanvasPainter
{
public:
	explicit CanvasPainter(const Renderer& renderer, const Color& background = { 0.05f, 0.06f, 0.09f, 1 })
		: _width(renderer.ScreenWidth()), _height(renderer.ScreenHeight()),
		  _pixels(static_cast<std::size_t>(_width) * _height, background)
	{
		std::vector<const CanvasCallData*> calls(renderer.CanvasCalls().begin(), renderer.CanvasCalls().end());
		// Stable, so calls of the same queue keep the order in which they were handed over and
		// later ones cover earlier ones. Only pointers are sorted; the renderer's own list stays
		// as it is.
		std::stable_sort(calls.begin(), calls.end(), [](const auto* a, const auto* b) { return a->queue < b->queue; });
		for (const CanvasCallData* call : calls)
			if (call->visible && call->texture != nullptr)
				Draw(*call);
	}

	// There is no range check: x and y must lie inside the screen, with y counted from the top.
	Color At(int x, int y) const { return _pixels[static_cast<std::size_t>(y) * _width + x]; }

	void Save(const std::filesystem::path& path) const
	{
		// Four bytes per pixel, with alpha always full. Adding 0.5 rounds to the nearest: 0.5
		// becomes 128, not 127.
		std::vector<std::uint8_t> bytes;
		for (const Color& color : _pixels)
			for (const float part : { color.r, color.g, color.b, 1.0f })
				bytes.push_back(static_cast<std::uint8_t>(Clamp01(part) * 255 + 0.5f));
		Texture picture(_width, _height);
		picture.SetPixels(bytes);
		std::filesystem::create_directories(path.parent_path());
		const std::string png = picture.ToPng();
		std::ofstream(path, std::ios::binary).write(png.data(), static_cast<std::streamsize>(png.size()));
	}

private:
	// Keeps the position before the matrix as well, because clips are given in those units. The
	// pointer leads into the call's vertices and is used only while that call is drawn.
	struct Corner
	{
		Vec2 pixel;
		Vec2 local;
		const CanvasVertex* vertex;
	};

	void Draw(const CanvasCallData& call)
	{
		// The picture is copied once per call, so that its triangles blur what was there before
		// and not each other's pixels.
		if (call.effect == eCanvasEffect::Blur)
			_below = _pixels;
		const auto corner = [&](std::size_t i) {
			const CanvasVertex& vertex = call.vertices[call.indices[i]];
			const Vec3 world(call.matrix * Vec4(vertex.position, 1));
			// Half the height is one unit on both axes, which keeps squares square. At 800 x 600
			// the point (1, 0.5) lands on pixel (400 + 300, 300 - 150) = (700, 150).
			const float half = static_cast<float>(_height) / 2;
			return Corner{ { static_cast<float>(_width) / 2 + world.x * half, half - world.y * half }, Vec2(vertex.position),
				&vertex };
		};
		// Written as i + 2 < size because size - 2 would wrap around for an empty list. One or two
		// indices left over are ignored.
		for (std::size_t i = 0; i + 2 < call.indices.size(); i += 3)
			DrawTriangle(call, corner(i), corner(i + 1), corner(i + 2));
	}

	static float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

	// The weights u, v and w of the three corners are areas divided by the whole area; at corner
	// a, u is 1 and the others 0. The area keeps its sign, so triangles of either winding are
	// filled. Those with almost no area are left out before the division.
	void DrawTriangle(const CanvasCallData& call, const Corner& a, const Corner& b, const Corner& c)
	{
		const float area = Cross(b.pixel - a.pixel, c.pixel - a.pixel);
		if (std::abs(area) < 1e-6f)
			return;
		const auto lowest = glm::min(a.pixel, glm::min(b.pixel, c.pixel));
		const auto highest = glm::max(a.pixel, glm::max(b.pixel, c.pixel));
		// Cutting the bounding box to the screen keeps the pixel index in range; for a triangle
		// wholly outside the loops don't run.
		for (int y = std::max(0, FloorToInt(lowest.y)); y <= std::min(_height - 1, FloorToInt(highest.y)); ++y)
			for (int x = std::max(0, FloorToInt(lowest.x)); x <= std::min(_width - 1, FloorToInt(highest.x)); ++x)
			{
				// A hair off the centre, so that the seam of two triangles belongs to one of them only.
				const Vec2 point(static_cast<float>(x) + 0.5001f, static_cast<float>(y) + 0.5002f);
				const float u = Cross(b.pixel - point, c.pixel - point) / area;
				const float v = Cross(c.pixel - point, a.pixel - point) / area;
				const float w = 1 - u - v;
				if (u < 0 || v < 0 || w < 0)
					continue;
				const auto blend = [&](auto part) { return part(a) * u + part(b) * v + part(c) * w; };
				const Vec2 uv = blend([](const Corner& corner) { return corner.vertex->uv; });
				const Vec2 mask = blend([](const Corner& corner) { return corner.vertex->mask; });
				const Vec4 color = blend([](const Corner& corner) { return Unpack(corner.vertex->color); });
				Blend(call, x, y, Shade(call, uv, mask, color, x, y),
					Visible(call.clip, blend([](const Corner& corner) { return corner.local; })));
			}
	}

	static Vec4 Unpack(std::uint32_t color)
	{
		// Red is in the lowest byte and alpha in the highest: 0x80FF0000 is blue with an alpha of
		// 128 / 255.
		return Vec4(color & 255, color >> 8 & 255, color >> 16 & 255, color >> 24) / 255.0f;
	}

	static Vec4 Sample(const Texture& texture, Vec2 uv)
	{
		// Texel centres lie at halves, hence the 0.5: with 4 texels, u = 0.5 gives 1.5, an equal
		// mix of texels 1 and 2. Beyond the border the outermost texel is repeated.
		const Vec2 place = uv * texture.Size() - Vec2(0.5f);
		const int x = FloorToInt(place.x);
		const int y = FloorToInt(place.y);
		const Vec2 part = place - Vec2(x, y);
		const auto texel = [&](int tx, int ty) {
			tx = std::clamp(tx, 0, texture.Width() - 1);
			ty = std::clamp(ty, 0, texture.Height() - 1);
			const std::size_t index = static_cast<std::size_t>(ty) * texture.Width() + tx;
			// The one channel is copied to all four, so the text effect can read x and a mask can
			// read w.
			if (texture.Format() == ePixelFormat::Red8)
				return Vec4(texture.Pixels()[index] / 255.0f);
			const std::uint8_t* p = &texture.Pixels()[index * 4];
			return Vec4(p[0], p[1], p[2], p[3]) / 255.0f;
		};
		return glm::mix(
			glm::mix(texel(x, y), texel(x + 1, y), part.x), glm::mix(texel(x, y + 1), texel(x + 1, y + 1), part.x), part.y);
	}

	Vec4 Shade(const CanvasCallData& call, Vec2 uv, Vec2 mask, const Vec4& color, int x, int y) const
	{
		// Comes before the texture is sampled: a blurred piece takes its colour from the picture
		// below, tinted by the vertex colour.
		if (call.effect == eCanvasEffect::Blur)
			return Vec4(Blurred(x, y), 1) * color;
		const Vec4 texel = Sample(*call.texture, uv);
		if (call.effect == eCanvasEffect::Text)
			return { Vec3(color), color.w * texel.x };
		Vec4 shaded = texel * color;
		if (call.effect == eCanvasEffect::Masked && call.mask != nullptr)
			shaded.w *= Sample(*call.mask, mask).w;
		if (call.effect == eCanvasEffect::Grey)
			shaded = { Vec3(glm::dot(Vec3(shaded), Vec3(0.3f, 0.59f, 0.11f))), shaded.w };
		return shaded;
	}

	// Averages 7 x 7 = 49 samples, 4 pixels apart and up to 12 away. Draw must have filled _below
	// first.
	Vec3 Blurred(int x, int y) const
	{
		Vec3 sum(0);
		for (int dy = -12; dy <= 12; dy += 4)
			for (int dx = -12; dx <= 12; dx += 4)
			{
				const Color& c = _below[static_cast<std::size_t>(std::clamp(y + dy, 0, _height - 1)) * _width +
					std::clamp(x + dx, 0, _width - 1)];
				sum += Vec3(c.r, c.g, c.b);
			}
		return sum / 49.0f;
	}

	static float Visible(const CanvasClip& clip, Vec2 local)
	{
		if (!clip.enabled)
			return 1;
		// The distance to the nearest edge on each axis, negative outside. With a size of 100 and
		// softness of 20, a point 40 from the centre has 10 left and shows at half strength; in a
		// corner both axes multiply. A softness of 0 gives a hard edge.
		const Vec2 inside = clip.size * 0.5f - glm::abs(local - clip.center);
		if (inside.x < 0 || inside.y < 0)
			return 0;
		float share = 1;
		for (int axis = 0; axis < 2; ++axis)
			if (clip.softness[axis] > 0)
				share *= std::min(inside[axis] / clip.softness[axis], 1.0f);
		return share;
	}

	void Blend(const CanvasCallData& call, int x, int y, const Vec4& source, float share)
	{
		Color& to = _pixels[static_cast<std::size_t>(y) * _width + x];
		const float alpha = source.w * call.alpha * share;
		// Additive keeps all of what is below: white at alpha 0.25 over 0.4 gives 0.65, where the
		// normal blend gives 0.4 * 0.75 + 0.25 = 0.55.
		const float kept = call.effect == eCanvasEffect::Additive ? 1 : 1 - alpha;
		to = { to.r * kept + source.x * alpha, to.g * kept + source.y * alpha, to.b * kept + source.z * alpha, 1 };
	}

	// Width and height must stay declared before _pixels, whose initialiser reads them.
	int _width;
	int _height;
	std::vector<Color> _pixels;
	std::vector<Color> _below; // before the blurred piece
};
