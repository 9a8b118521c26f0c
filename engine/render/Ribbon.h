#pragma once

#include "engine/render/DrawList.h"

#include <vector>

/// RGBA with r in the lowest byte, as vertices carry it.
std::uint32_t PackColor(const Color& color);

struct RibbonPoint
{
	Vec3 position;
	float width;
	std::uint32_t color;
};

/// Turns points into a billboard ribbon, which shows its broad side to the camera.
void AddRibbon(DrawList& list, const Drawable& owner, const Material& material, const std::vector<RibbonPoint>& points);
