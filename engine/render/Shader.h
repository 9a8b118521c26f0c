#pragma once

#include "engine/core/Math.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

enum class ePropertyKind
{
	None,
	Float,
	Int,
	Color,
	Vector,
	Texture,
};

struct ShaderProperty
{
	std::string name;
	ePropertyKind kind;
	Vec4 value{ 0 }; // before anybody sets it; numbers in x
};

/// Blend factors, as materials hold them in "_SrcBlend" and "_DstBlend".
enum class eBlend
{
	Zero = 0,
	One = 1,
	TargetColor = 2,
	SourceColor = 3,
	OneMinusTargetColor = 4,
	SourceAlpha = 5,
	OneMinusSourceColor = 6,
	TargetAlpha = 7,
	OneMinusTargetAlpha = 8,
	OneMinusSourceAlpha = 10,
};

/// Which faces are not drawn, as materials hold it in "_Cull".
enum class eCull
{
	None = 0,
	Front = 1,
	Back = 2,
};

/// What a material can be made of: its properties with their first values, and its passes. Drawing itself is the
/// renderer's business; this table is the same without a GPU.
struct Shader
{
	std::string name;
	std::vector<ShaderProperty> properties;
	std::vector<std::string> passes; // "Forward" and others that a material can switch off
	int queue = 2000;                // render queue: 2000 opaque, 2450 alpha test, 3000 transparent
	std::string renderType = "Opaque";

	const ShaderProperty* FindProperty(std::string_view property) const;

	/// By name ("DravixToon", "Lit", "Unlit" ...) or by the address of a shader file, whose file name counts. An unknown
	/// one gives one logged line and "Unlit"; never null.
	static const Shader& Get(std::string_view name);
	static const Shader* Find(std::string_view name);
	static const std::vector<Shader>& All();
};
