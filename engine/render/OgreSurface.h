#pragma once

#include "engine/render/Material.h"
#include "engine/render/OgreGpu.h"

#include <map>

/// The features of shader variants. Each set of them is compiled into a program of its own, because
/// software rendering pays for both sides of every condition.
enum eFeature : unsigned
{
	Cutout = 1u << 0,
	PartsColor = 1u << 1,
	DissolveAway = 1u << 2,
	FaceShadow = 1u << 3,
	HairShadow = 1u << 4,
	Specular = 1u << 5,
	MatCap = 1u << 6,
	Rim = 1u << 7,
	RimMask = 1u << 8,
	Emission = 1u << 9,
	Lit = 1u << 10,
	SurfaceParts = 1u << 11, // place and normal
	SecondUv = 1u << 12,
	Clipped = 1u << 13,
	// By the scene, not the material
	Shadowed = 1u << 14,
	NearLights = 1u << 15,
	Fog = 1u << 16,
	// Which pass, effect or picture
	OutlinePass = 1u << 17,
	WholePicture = 1u << 18,
	Farthest = 1u << 19,
	Textured = 1u << 20,
	Colored = 1u << 21,       // by the vertices
	Premultiplied = 1u << 22, // see Texture::isPremultiplied
	SubPicture = 1 << 23,     // a second texture, multiplied with the first
};

/// Those of a surface's features that its outline needs.
constexpr unsigned OutlineFeatures(unsigned features)
{
	return (features & (SurfaceParts | Cutout | DissolveAway | PartsColor | Textured)) | OutlinePass;
}

/// A program for one shader and one set of features.
struct SurfaceProgram
{
	std::unique_ptr<GpuProgram> gpu;
	std::vector<int> properties; // for each texture unit the place among the shader's properties, -1: a global texture
};

/// A material in the GPU's terms, brought up to date when it has changed.
struct Surface : DeviceData
{
	std::uint32_t version = 0;
	std::uint32_t globalsVersion = 0;
	const Shader* shader = nullptr;
	unsigned features = 0;
	std::vector<Vec4> values; // by place among the shader's properties
	std::vector<TexturePtr> textures;
	Vec4 mainPicture{ 1, 1, 0, 0 };
	Vec4 color{ 1 };
	// DravixToon's, before any light falls on them: what the shader calls value0 to value3, and the outline's colour.
	Vec4 tones[4];
	Vec4 outline{ 0 };
	float outlineDepth = 0;
	GpuState state;

	/// Others, such as skies and painted walls, have light, shadows and haze in their pictures.
	bool IsLit() const { return (features & SurfaceParts) != 0 && shader->name != "Unlit"; }
};

/// Compiles shader variants, and prepares materials for the GPU.
class OgreSurfaces
{
public:
	explicit OgreSurfaces(OgreGpu& gpu);

	/// Whether it is meant for whole pictures, not for things in a scene.
	static bool PaintsPictures(const Shader& shader);

	const Surface& Of(const Material& material, const Material& globals);
	/// The shader variant with these features and extra defines. Never null; a text that does not compile gives
	/// one logged line, and a plain program.
	SurfaceProgram& Program(const Shader& shader, unsigned features, std::string_view extra = {});
	/// Binds the program with the material's textures and values. The rest is up to the caller.
	void Use(SurfaceProgram& program, const Surface& surface, const Material& globals);

private:
	std::unique_ptr<SurfaceProgram> Make(const Shader& shader, unsigned features, std::string_view extra);

	OgreGpu& _gpu;
	std::map<std::tuple<const Shader*, unsigned, std::string>, std::unique_ptr<SurfaceProgram>> _programs;
	TexturePtr _noise;
};
