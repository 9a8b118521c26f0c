/*
 * Computes the figures' mesh, their places and motion, and the quads of the panels from a few
 * constants, without randomness or shared state, so equal arguments give equal scenes. Bones are
 * numbered limb by limb: bone / kBonesOfLimb is the limb and bone % kBonesOfLimb the place along
 * it. The vertex indices and the roots in FigureData follow this numbering, and whoever builds a
 * skeleton from them must too.
 */
#pragma once

#include "engine/core/Math.h"

#include <cmath>
#include <cstdint>
#include <vector>

// One moment of a battle, as plain numbers that both contestants build their scene from.

constexpr int kFigures = 8;
constexpr int kLimbs = 6;
constexpr int kBonesOfLimb = 10;
constexpr int kBones = kLimbs * kBonesOfLimb;
constexpr int kParticleSystems = 20;
constexpr int kPanels = 10; // each with 20 pictures and 10 labels of 10 letters

struct FigureVertex
{
	Vec3 position;
	Vec3 normal;
	Vec2 uv;
	int bones[2];
	float weight; // of the first one
};

/// Six bending tubes of ten bones each: 3,000 vertices, 5,800 triangles.
struct FigureData
{
	std::vector<FigureVertex> vertices;
	std::vector<std::uint32_t> indices;
	Vec3 roots[kLimbs];
	static constexpr float kBoneLength = 0.1f;

	FigureData()
	{
		// Two rings for each bone, and one more to close the far end.
		constexpr int rings = 2 * kBonesOfLimb + 1, columns = 24;
		for (int limb = 0; limb < kLimbs; ++limb)
		{
			const float turn = 2 * kPi * static_cast<float>(limb) / kLimbs;
			roots[limb] = { 0.22f * std::cos(turn), limb % 2 == 0 ? 0.9f : 0.1f, 0.22f * std::sin(turn) };
			const auto first = static_cast<std::uint32_t>(vertices.size());
			for (int ring = 0; ring < rings; ++ring)
				for (int column = 0; column < columns; ++column)
				{
					// Divided by 23, not 24, so the last column lies on the first again but has u
					// = 1 instead of 0, and the texture does not run backwards at the seam.
					const float angle = 2 * kPi * static_cast<float>(column) / (columns - 1);
					const Vec3 normal(std::cos(angle), 0, -std::sin(angle));
					const int bone = limb * kBonesOfLimb + std::min(ring / 2, kBonesOfLimb - 1);
					// Stops at the limb's own last bone: bone 9 is followed by 9, not by 10, which
					// belongs to the next limb.
					const int next = std::min(bone + 1, limb * kBonesOfLimb + kBonesOfLimb - 1);
					// Even rings lie at a joint and follow one bone. Ring 5 is halfway, 0.25 up,
					// and is shared equally by bones 2 and 3.
					vertices.push_back({ roots[limb] + normal * 0.09f + Vec3(0, kBoneLength * 0.5f * static_cast<float>(ring), 0),
						normal, { static_cast<float>(column) / (columns - 1), static_cast<float>(ring) / (rings - 1) },
						{ bone, next }, ring % 2 == 0 ? 1.0f : 0.5f });
				}
			for (std::uint32_t ring = 0; ring + 1 < rings; ++ring)
				for (std::uint32_t column = 0; column + 1 < columns; ++column)
				{
					const std::uint32_t corner = first + ring * columns + column;
					for (const std::uint32_t index :
						{ corner, corner + 1, corner + columns, corner + 1, corner + columns + 1, corner + columns })
						indices.push_back(index);
				}
		}
	}
};

inline Vec3 PlaceOfFigure(int index) { return { static_cast<float>(index % 4) * 1.5f - 2.25f, 0, index < 4 ? 0.0f : 2.5f }; }

/// Degrees that a bone is turned at a time.
inline float Bend(int figure, int bone, float time)
{
	// At most 6 degrees either way, but each joint hangs from the one before, so the turns add up
	// along a limb.
	return 6 * std::sin(time * 3 + static_cast<float>(figure) + static_cast<float>(bone) * 0.4f);
}

struct PanelQuad
{
	Rect place; // in pixels
	Rect uv;
	std::uint32_t color;
};

/// Pictures first, then letters.
inline std::vector<PanelQuad> QuadsOfPanel(int panel, bool letters)
{
	std::vector<PanelQuad> quads;
	// Five panels a row, 256 pixels apart: panel 7 starts at 2 * 256 + 8 = 520, in the row at 600.
	const float left = static_cast<float>(panel % 5) * 256 + 8, bottom = panel < 5 ? 8.0f : 600.0f;
	for (int i = 0; i < 20 && !letters; ++i)
		quads.push_back({ { left + static_cast<float>(i % 10) * 24, bottom + static_cast<float>(i / 10) * 50, 22, 46 },
			{ 0, 0, 0.5f, 0.5f }, 0xe0c0a080 });
	for (int i = 0; i < 100 && letters; ++i)
		quads.push_back({ { left + static_cast<float>(i % 20) * 12, bottom + static_cast<float>(i / 20) * 20, 10, 14 },
			{ 0.5f, 0, 0.5f, 0.5f }, 0xffffffff });
	return quads;
}
