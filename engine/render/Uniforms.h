#pragma once

#include "engine/core/Math.h"

// The uniforms that the renderer sets for each draw call. Each struct is an array of its shader, whose macros have the same
// names in the same order.

/// `vertexUniforms` in Surface.vert.glsl.
struct VertexUniforms
{
	Mat4 toScreen{ 1 };
	Mat4 world{ 1 };
	Mat4 shadowMatrix{ 1 };
	Vec4 mainPicture{ 1, 1, 0, 0 }; // scale and offset of the main texture
	Vec4 outlineSize{ 0 };          // a pixel across and upwards; the line's pixels at a distance of 1, and the fewest
	Vec4 hairWay{ 0 };              // from a face to the hair that shades it; how soft the shadow is
	Vec4 hairDepth{ 0 };            // factors for z and w in clip space
	Vec4 lightWay{ 0 };             // towards the main light; fog by distance
	Vec4 surfaceColor{ 1 };
	Vec4 values[4]{};     // value0 to value3, which each shader gives names of its own
	Vec4 fog{ 0 };        // colour and where it starts
	Vec3 eye{ 0 };        // the camera's place
	float alwaysZero = 0; // see WithFinalMain
};
static_assert(sizeof(VertexUniforms) == 24 * sizeof(Vec4), "Surface.vert.glsl declares as many");

/// `fragmentUniforms` in Common.frag.glsl.
struct FragmentUniforms
{
	struct NearLight
	{
		Vec4 place{ 0, 0, 0, 1 }; // and one by the squared range
		Vec4 color{ 0 };
	};

	Vec4 lightColor{ 0 };
	Vec4 screenUv{ 0 }; // scale and, for y, offset from a pixel to its place in a texture of the screen
	NearLight nearLights[4];
	Vec4 alwaysZero{ 0 }; // see WithFinalMain
};
static_assert(sizeof(FragmentUniforms) == 11 * sizeof(Vec4), "Common.frag.glsl declares as many");
