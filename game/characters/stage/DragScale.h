/// Drags and pinches that turn, move or zoom a figure: the same gesture does the same in every window.
#pragma once

#include "engine/render/Renderer.h"

/// For distances in pixels. All factors are made for a window 1280 wide.
inline float DragScale(World& world) { return 1280 / std::max(world.Get<Renderer>().ScreenSize().x, 1.0f); }

/// Degrees by which a weapon or a pupil in the lobby turns for each such pixel.
inline constexpr float kTurnPerPixel = 1.0f / 6;
