#pragma once

#include "engine/core/EnumNames.h"

#include <cstdint>
#include <string_view>

class Object;

// Every object stands on one of 32 layers. Cameras draw, lights light and rays hit only the layers of their mask.

/// Content and code name layers by these numbers, so they never change.
enum class eLayer
{
	Default = 0,
	TransparentFX = 1, // effects that keep their layer whatever happens to the object that carries them
	UI = 5,
	Attachment = 6, // pieces that a character wears or holds
	Player = 7,
	Enemy = 8,
	TargetPlayer = 9, // can be picked as a target right now
	TargetEnemy = 10,
	HideUnit = 11, // drawn by no camera
	Director = 12,
	DirectorPlayer = 13,
	DirectorBackground = 14,
	Effect = 15,
	BoneEffect = 16,
	RenderTarget = 17,
	VisualNovel = 18,
	Background = 19,
	Overlay = 20, // above the screens of every scene
};
ENUM_NAMES(eLayer, Default, TransparentFX, UI, Attachment, Player, Enemy, TargetPlayer, TargetEnemy, HideUnit, Director,
	DirectorPlayer, DirectorBackground, Effect, BoneEffect, RenderTarget, VisualNovel, Background, Overlay)

/// One bit for each layer.
struct LayerMask
{
	std::uint32_t bits = 0;

	constexpr LayerMask() = default;
	constexpr LayerMask(std::uint32_t mask) : bits(mask) {}
	constexpr operator std::uint32_t() const { return bits; }
	constexpr LayerMask& operator|=(LayerMask other) { return bits |= other.bits, *this; }
	constexpr LayerMask& operator&=(LayerMask other) { return bits &= other.bits, *this; }
};
inline constexpr LayerMask kAllLayers = ~0u;
/// Names of layers, "UI Overlay", or "all" without some: "all -UI -HideUnit".
void ReadField(LayerMask& field, std::string_view text);

template <class... Layers>
constexpr LayerMask MaskOf(Layers... layers)
{
	return (0u | ... | (1u << static_cast<int>(layers)));
}

constexpr bool Contains(LayerMask mask, int layer) { return (mask >> layer & 1) != 0; }

/// Reads a layer's name or number; throws an EnumError that lists the names.
int ParseLayer(std::string_view text);

/// Moves an object and everything below it. Whoever stands on a spared layer keeps it, but its children are visited.
void ChangeLayer(Object& root, int layer, LayerMask spared = 0);
inline void ChangeLayer(Object& root, eLayer layer, LayerMask spared = 0) { ChangeLayer(root, static_cast<int>(layer), spared); }
