#pragma once

#include "engine/asset/AssetBytes.h"
#include "engine/asset/Clip.h"
#include "engine/core/Math.h"

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

// A model as the packer writes it and the game loads it: what is drawn (engine/render) and how it moves
// (engine/animation). Left-handed like our world: +z forward, +y up, +x to the right.

/// Becomes an object of the scene tree, so that anything can be attached to a bone, and found by its name.
struct ModelNode
{
	std::string name;
	int parent = -1; // always before its children
	Vec3 position{ 0 };
	Quat rotation{ 1, 0, 0, 0 };
	Vec3 scale{ 1 };
	int mesh = -1;
	bool isHidden = false; // its object starts switched off: signs of feeling and the like
};

struct ModelVertex
{
	Vec3 position;
	Vec3 normal;
	Vec2 uv;
	std::uint32_t color = 0xffffffff; // in memory red, green, blue, opacity
	std::uint8_t bones[4] = {};       // into ModelMesh::bones
	std::uint8_t weights[4] = {};     // sum 255; all 0 on a mesh without a skin
};

struct ModelBlendShape
{
	struct Delta
	{
		std::uint32_t vertex;
		Vec3 position;
		Vec3 normal;
	};
	std::string name;
	std::vector<Delta> deltas;
};

struct ModelPart
{
	std::uint32_t firstIndex = 0;
	std::uint32_t indexCount = 0;
	int material = 0;
};

struct ModelBone
{
	int node = 0;
	Mat4 inverseBind{ 1 };
};

struct ModelMesh
{
	std::string name;
	std::vector<ModelVertex> vertices;
	std::vector<std::uint32_t> indices;
	std::vector<ModelPart> parts;
	std::vector<ModelBone> bones;
	std::vector<ModelBlendShape> blendShapes;
	Vec3 lowest{ 0 };
	Vec3 highest{ 0 };
};

/// A value of a material property: number, colour or vector, or the address of a texture. "#Body" means the picture
/// "Body" of the model itself.
using ModelValue = std::variant<float, Vec4, std::string>;

struct ModelMaterial
{
	std::string name;
	std::string shader = "DravixToon";
	std::vector<std::pair<std::string, ModelValue>> properties;
	std::vector<std::string> keywords;
};

/// A picture that travels inside the model.
struct ModelPicture
{
	std::string name;
	AssetBytes file; // PNG, or pixels that the packer has made of it
};

struct Model
{
	std::string name;
	std::vector<ModelNode> nodes;
	std::vector<ModelMesh> meshes;
	std::vector<ModelMaterial> materials;
	std::vector<ModelPicture> pictures;
	std::vector<Clip> clips;
};
