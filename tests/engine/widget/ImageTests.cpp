/*
 * Checks what pictures and panels really put on the screen by painting the canvas and sampling
 * nine places of one white picture. Look runs the world, paints and turns the samples into text,
 * which the tests compare after each change of filling, clipping, scrolling or alpha.
 */
#include "CanvasPainter.h"
#include "Screen.h"
#include "engine/widget/Image.h"
#include "engine/widget/Panel.h"

/// How much of a white picture of 100 x 100 units is seen at places around its middle, as text: '#' white, '+' partly, '.' not.
static std::string Look(Screen& screen)
{
	// The steps bring changes into the canvas and tell the kit the screen size that Pixel needs.
	screen.Run(0.04f);
	const CanvasPainter painter(screen.renderer, { 0, 0, 0, 1 });
	std::string seen;
	for (int y = -40; y <= 40; y += 40)
	{
		for (int x = -40; x <= 40; x += 40)
		{
			// Screen places count upwards and the painter's rows downwards, so both signs turn. At
			// 320 x 180 a unit is a quarter of a pixel: the upper row, 40 units up, is at 100 and
			// read from row 79.
			const Vec2 pixel = screen.Pixel({ x, -y });
			const float light =
				painter.At(static_cast<int>(pixel.x), screen.renderer.ScreenHeight() - 1 - static_cast<int>(pixel.y)).r;
			seen += light > 0.9f ? '#' : light > 0.1f ? '+' : '.';
		}
		seen += ' ';
	}
	return seen;
}

TEST(Images, AreFilledInPart)
{
	struct Case
	{
		const char* name;
		eFillDirection direction;
		float amount;
		bool invert;
		eFlip flip;
		const char* expected;
	};
	// A fill of 0.3 covers -50 to -20 and thus only the samples at -40. The radial amounts stay
	// just under a half, a quarter or three quarters, where the edge would run through samples.
	const Case cases[] = {
		{ "all", eFillDirection::Horizontal, 1.0f, false, eFlip::None, "### ### ### " },
		{ "nothing", eFillDirection::Horizontal, 0.0f, false, eFlip::None, "... ... ... " },
		{ "from the left", eFillDirection::Horizontal, 0.3f, false, eFlip::None, "#.. #.. #.. " },
		{ "from the right", eFillDirection::Horizontal, 0.3f, true, eFlip::None, "..# ..# ..# " },
		{ "mirrored", eFillDirection::Horizontal, 0.3f, false, eFlip::Horizontal, "..# ..# ..# " },
		{ "from below", eFillDirection::Vertical, 0.3f, false, eFlip::None, "... ... ### " },
		{ "around a corner", eFillDirection::Radial90, 0.49f, false, eFlip::None, "##. #.. ... " },
		{ "around the lower edge", eFillDirection::Radial180, 0.45f, false, eFlip::None, "#.. #.. #.. " },
		{ "a quarter, clockwise", eFillDirection::Radial360, 0.24f, false, eFlip::None, ".## .#. ... " },
		{ "three quarters, clockwise", eFillDirection::Radial360, 0.74f, false, eFlip::None, ".## .## ### " },
	};
	Screen screen;
	screen.renderer.SetScreenSize(320, 180);
	Picture& picture = screen.Add<Picture>("picture", { 0, 0 }, 100, 100);
	picture.SetTexture(Texture::White());
	// The same picture serves all cases, so each sets all four properties.
	for (const Case& c : cases)
	{
		picture.SetFillDirection(c.direction);
		picture.SetFillAmount(c.amount);
		picture.SetInvert(c.invert);
		picture.SetFlip(c.flip);
		EXPECT_EQ(Look(screen), c.expected) << c.name;
	}
}

TEST(Panels, CutAndFade)
{
	Screen screen;
	screen.renderer.SetScreenSize(320, 180);
	Object& outerObject = screen.root.Owner().AddChild("outer");
	Panel& outer = outerObject.Add<Panel>();
	Object& innerObject = outerObject.AddChild("inner");
	Panel& inner = innerObject.Add<Panel>();
	screen.Add<Picture>("picture", { 0, 0 }, 100, 100, &innerObject).SetTexture(Texture::White());
	EXPECT_EQ(Look(screen), "### ### ### ");

	outer.SetClipping(eClipping::Hard);
	// Middle and size: x from -80 to -20, which leaves the left column.
	outer.SetBaseClipRegion({ -50, 0, 60, 200 });
	EXPECT_EQ(Look(screen), "#.. #.. #.. ") << "the outer panel cuts the inner one's widgets";
	inner.SetClipping(eClipping::Soft);
	inner.SetBaseClipRegion({ 0, 0, 120, 100 });
	// The samples at 40 are 10 units inside the edge, within the 30 that fade.
	inner.SetClipSoftness({ 0, 30 });
	EXPECT_EQ(Look(screen), "+.. #.. +.. ") << "both count, with soft edges";
	// The picture now reaches from -10 to 90, so nothing is left at -40.
	inner.ScrollTo({ 0, 40 });
	EXPECT_EQ(Look(screen), "+.. #.. ... ") << "the content moves, the visible part stays";
	outer.SetAlpha(0.5f);
	EXPECT_EQ(Look(screen), "+.. +.. ... ");
}
