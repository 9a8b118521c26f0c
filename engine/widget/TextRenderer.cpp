/*
 * Draws a text into a texture of its own and shows that as a sprite. A changed text or the loading
 * of the object leads to Paint, which shapes and lays out the text, puts each glyph's picture on a
 * Sheet, outline first, and makes a texture of it. The sprite's size follows from that texture, so
 * it is set last.
 */
#include "engine/widget/TextRenderer.h"

#include "engine/scene/World.h"
#include "engine/widget/TextLayout.h"
#include "engine/widget/UIKit.h"

#include <cmath>

constexpr float kLetterSize = 64; // in pixels of the picture

namespace
{
/// A picture on which letters are put one over another.
class Sheet
{
public:
	Sheet(Vec2 size, const Color& paper)
		: _width(static_cast<int>(std::ceil(size.x))), _height(static_cast<int>(std::ceil(size.y))),
		  _pixels(static_cast<std::size_t>(_width) * _height, { paper.r, paper.g, paper.b, 0 })
	{
	}

	void Put(const GlyphImage& image, Vec2 pen, const Color& ink)
	{
		// Pens count y upward and the sheet counts rows downward, hence the sign: a pen at y -50
		// and an image.top of 40 begin in row 10.
		const int left = RoundToInt(pen.x) + image.left, top = RoundToInt(-pen.y) - image.top;
		for (int y = 0; y < image.height; ++y)
			for (int x = 0; x < image.width; ++x)
				if (left + x >= 0 && left + x < _width && top + y >= 0 && top + y < _height)
				{
					Color& pixel = _pixels[static_cast<std::size_t>(top + y) * _width + left + x];
					const float cover =
						ink.a * static_cast<float>(image.pixels[static_cast<std::size_t>(y) * image.width + x]) / 255;
					// Ink of 0.5 over a pixel of 0.5 gives an alpha of 0.75, with 0.5 / 0.75 as
					// the ink's share of the colour. On an empty pixel that share is 1, so the
					// paper's colour drops out.
					const float alpha = cover + pixel.a * (1 - cover);
					if (alpha > 0)
						pixel = Blend(pixel, ink, cover / alpha);
					pixel.a = alpha;
				}
	}

	TexturePtr MakeTexture() const
	{
		std::vector<std::uint8_t> bytes;
		for (const Color& pixel : _pixels)
			for (const float part : { pixel.r, pixel.g, pixel.b, pixel.a })
				bytes.push_back(static_cast<std::uint8_t>(RoundToInt(Clamp01(part) * 255)));
		const auto texture = std::make_shared<Texture>(_width, _height);
		texture->SetPixels(bytes);
		texture->SetMipmaps(true);
		return texture;
	}

private:
	int _width;
	int _height;
	std::vector<Color> _pixels;
};
} // namespace

void TextRenderer::SetText(std::string_view newText)
{
	if (text == newText)
		return;
	text = newText;
	Paint();
}

void TextRenderer::OnLoaded() { Paint(); }

void TextRenderer::Paint()
{
	if (text.empty())
		return SetTexture(nullptr);
	UIKit& kit = GetWorld().Get<UIKit>();
	const ShapedText shaped(text, false, kit.Fonts().Get(font, kit.Language()), kit.Language());
	const TextStyle style{ .size = kLetterSize, .align = eTextAlign::Center };
	const TextLayout layout(shaped, style);
	const float border = outline * kLetterSize;
	const Vec2 margin(border + 4, border); // some letters lean out of their line

	Sheet sheet(layout.Size() + margin * 2.0f, border > 0 ? outlineColor : Color());
	const auto write = [&](const Color& ink, float grown) {
		layout.ForEachGlyph(shaped, style, [&](const ShapedText::Glyph& glyph, Vec2 pen) {
			sheet.Put(glyph.font->Render(glyph.glyph, kLetterSize, 0, grown), pen + Vec2(margin.x, -margin.y), ink);
		});
	};
	if (border > 0)
		write(outlineColor, border);
	write(Color(), 0);
	SetTexture(sheet.MakeTexture());
	// A line is 64 * 1.25 = 80 pixels high, so at a height of 0.5 a unit takes 160 pixels. The
	// outline's margin comes on top of the height.
	size = GetTexture()->Size() * (height / (kLetterSize * TextLayout::kLineHeight));
}
