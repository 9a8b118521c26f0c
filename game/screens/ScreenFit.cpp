/*
 * Adapts a screen once at the start of its scene. One component shifts side anchors inwards and
 * places two black panels on the phone models it knows; the other enlarges its object by a factor
 * that comes from the shape of the screen alone.
 */
#include "game/screens/ScreenFit.h"

#include "engine/widget/UIKit.h"
#include "game/core/Host.h"

/// How far the camera reaches into the picture, in pixels.
static constexpr float kNotch = 90;

bool AnchorCtrlForNotch::IsiPhoneX(std::string_view deviceModel)
{
	return deviceModel == "iPhone10,3" || deviceModel == "iPhone10,6";
}

void AnchorCtrlForNotch::OnCreated()
{
	// Off until MoveClear has set their offsets, so that none places its object without the notch.
	for (UIAnchor* anchor : anchorList)
		anchor->SetEnabled(false);
}

void AnchorCtrlForNotch::OnSceneStart()
{
	if (fitToNotch && IsiPhoneX(GetWorld().Get<Host>().GetDevice().model))
		StartTask(MoveClear());
}

/// 1 from the left edge, -1 from the right one.
static float InwardsFrom(eAnchorSide side)
{
	using enum eAnchorSide;
	if (side == BottomLeft || side == Left || side == TopLeft)
		return 1;
	return side == BottomRight || side == Right || side == TopRight ? -1 : 0;
}

Task AnchorCtrlForNotch::MoveClear()
{
	co_await EndOfFrame();
	for (UIAnchor* anchor : anchorList)
	{
		anchor->pixelOffset.x += InwardsFrom(anchor->side) * kNotch;
		anchor->SetEnabled(true);
	}
	UIKit& kit = GetWorld().Get<UIKit>();
	// Pixels per unit, as the design is 720 units high. On 2436 x 1125 it is 1.5625, which puts
	// the panels at 779.52 - 57.6 = 721.92 units from the middle.
	const float scale = kit.ScreenSize().y / 720;
	const float x = kit.ScreenSize().x / scale / 2 - kNotch / scale;
	if (blackPanel_L)
		blackPanel_L->SetLocalPosition({ -x, 0, 0 });
	if (blackPanel_R)
		blackPanel_R->SetLocalPosition({ x, 0, 0 });
	kit.onScreenResized.Raise();
}

float UIExFullScreenScale::ScaleFor(float width, float height)
{
	const float aspect = width / height;
	// The same as 2 - (16/9) / aspect: 1.11 at 2:1. At 4:3 it is 0.67, which the factor 2 below
	// turns into 1.33.
	const float scale = height / -720 * (1280 / width) + 1 + 1;
	if (aspect >= 2)
		return scale;
	if (aspect >= 1.7f || aspect < 1.3f)
		return 0;
	return (aspect >= 1.6f ? 1.5f : 2.0f) * scale;
}

void UIExFullScreenScale::OnSceneStart()
{
	const Vec2 screen = GetWorld().Get<UIKit>().ScreenSize();
	if (const float scale = ScaleFor(screen.x, screen.y); scale > 0)
		Owner().SetLocalScale({ scale, scale, 1 });
}
