/*
 * Translates materials into what the GPU needs and builds the shader programs that draw them. Of
 * turns a material into a Surface with feature bits, blend state, values and textures, and keeps
 * it on the material until a version changes. Program assembles GLSL from defines and shared
 * texts, compiles it once for each combination of shader, features and extra words, and keeps it.
 * Use then binds a program together with a surface. Both refer to properties by their position in
 * the shader's list, so the two have to belong to the same shader.
 */
#include "engine/render/OgreSurface.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"

#include <algorithm>
#include <cmath>

// The included file becomes the initialiser, so its content has to be a string literal.
static const char* const surfaceVertex =
#include "engine/render/shaders/Surface.vert.glsl"
	;
static const char* const commonText =
#include "engine/render/shaders/Common.frag.glsl"
	;
static const char* const toonText =
#include "engine/render/shaders/Toon.frag.glsl"
	;
static const char* const litText =
#include "engine/render/shaders/Lit.frag.glsl"
	;
static const char* const spriteText =
#include "engine/render/shaders/Sprite.frag.glsl"
	;
static const char* const canvasText =
#include "engine/render/shaders/Canvas.frag.glsl"
	;
static const char* const skyText =
#include "engine/render/shaders/Sky.frag.glsl"
	;
static const char* const groundShadowText =
#include "engine/render/shaders/GroundShadow.frag.glsl"
	;
static const char* const pictureText =
#include "engine/render/shaders/Picture.frag.glsl"
	;
// For shadows only the shape counts.
static const char* const shapeText = "void main() { result = vec4(1.0); }\n";
// How far away hair is. Sixteen bits hold only two metres finely enough, so it starts anew after each; 0 is no hair at all.
static const char* const hairMaskText = "in float hairDepth;\nvoid main() { result = vec4(0.5 + 0.5 * fract(hairDepth)); }\n";

// Ties a shader's name to its fragment text. The text is also compared by address, to tell whether
// a shader paints pictures, so entries that belong together must use the same pointer. The extra
// word is defined in every program of that shader; an empty string adds nothing.
struct ShaderText
{
	const char* shader;
	const char* text;
	const char* extra;
};

static const ShaderText shaderTexts[] = {
	{ "DravixToon", toonText, "TOON" },
	{ "Lit", litText, "" },
	{ "Unlit", litText, "" },
	{ "Particle", spriteText, "" },
	{ "Sprite", spriteText, "" },
	{ "Canvas", canvasText, "" },
	{ "Sky", skyText, "" },
	{ "GroundShadow", groundShadowText, "" },
	{ "Shape", shapeText, "" },
	{ "HairMask", hairMaskText, "HAIR_MASK" },
	{ "Copy", pictureText, "COPY" },
	{ "ResizeTexture", pictureText, "RESIZE" },
	{ "AlphaMaskTexture", pictureText, "ALPHA_MASK" },
	{ "AlphaMaskInverse", pictureText, "INVERSE_MASK" },
	{ "TutorialMasking", pictureText, "HOLE" },
	{ "TransitionAlpha", pictureText, "TRANSITION" },
	{ "Blur", pictureText, "BLUR" },
	{ "Picture", pictureText, "" },
};

// The position is the bit: entry i is defined when bit i of the features is set. CUTOUT belongs to
// bit 0 and SUB_PICTURE to bit 23, so a new feature must take the same place here as among the
// flags.
static const char* const featureNames[] = { "CUTOUT", "PARTS_COLOR", "DISSOLVE", "FACE_SHADOW", "HAIR_SHADOW", "SPECULAR",
	"MATCAP", "RIM", "RIM_MASK", "EMISSION", "LIT", "SURFACE", "SECOND_UV", "CLIPPED", "SHADOWED", "NEAR_LIGHTS", "FOG",
	"OUTLINE", "WHOLE_PICTURE", "FARTHEST", "TEXTURED", "COLORED", "PREMULTIPLIED", "SUB_PICTURE" };

bool OgreSurfaces::PaintsPictures(const Shader& shader)
{
	return std::any_of(std::begin(shaderTexts), std::end(shaderTexts),
		[&](const ShaderText& entry) { return entry.text == pictureText && shader.name == entry.shader; });
}

/// A noise texture for figures that dissolve without one of their own.
static TexturePtr MakeNoise()
{
	constexpr int size = 64;
	auto noise = std::make_shared<Texture>(size, size);
	std::vector<std::uint8_t> pixels(size * size * 4, 255);
	// The fixed seed gives the same noise in every run.
	Random random(5);
	std::vector<float> sum(size * size, 0);
	float weight = 0.5f;
	// Three layers, of 8, 16 and 32 cells, with weights 0.5, 0.3 and 0.18: finer detail counts for
	// less.
	for (int cells = 8; cells <= 32; cells *= 2, weight *= 0.6f)
	{
		std::vector<float> grid(static_cast<std::size_t>(cells * cells));
		for (float& value : grid)
			value = random.Float();
		// Wraps at the far side, so with 8 cells column 8 is column 0 again. That makes the edges
		// fit each other when the texture repeats.
		const auto at = [&](int x, int y) { return grid[static_cast<std::size_t>(y % cells * cells + x % cells)]; };
		for (int i = 0; i < size * size; ++i)
		{
			// The pixel's place in cells: with 8 cells, column 12 lies at 1.5, halfway between
			// grid columns 1 and 2.
			const float x = static_cast<float>(i % size * cells) / size, y = static_cast<float>(i / size * cells) / size;
			const int left = static_cast<int>(x), top = static_cast<int>(y);
			const float fx = x - static_cast<float>(left), fy = y - static_cast<float>(top);
			sum[i] += weight *
				Blend(Blend(at(left, top), at(left + 1, top), fx), Blend(at(left, top + 1), at(left + 1, top + 1), fx), fy);
		}
	}
	// Stretches the sum to the full range from 0 to 255, so a dissolve threshold finds pixels
	// along its whole way. Alpha keeps the 255 it began with.
	const auto [low, high] = std::minmax_element(sum.begin(), sum.end());
	for (int i = 0; i < size * size; ++i)
		pixels[i * 4] = pixels[i * 4 + 1] = pixels[i * 4 + 2] = static_cast<std::uint8_t>((sum[i] - *low) / (*high - *low) * 255);
	noise->SetPixels(pixels);
	noise->SetRepeating(true);
	return noise;
}

OgreSurfaces::OgreSurfaces(OgreGpu& gpu) : _gpu(gpu), _noise(MakeNoise()) {}

// Most bits need a switch and the texture that goes with it. A switch without its texture sets no
// bit, so the program does not sample a picture that is not there.
static unsigned ToonFeatures(const Material& material, const Material& globals)
{
	const auto flag = [&](const char* name) { return material.GetFloat(name) > 0.5f; };
	const auto has = [&](const char* name) { return material.GetTexture(name) != nullptr; };
	const bool isFace = material.HasKeyword("_SDFSHADOWMAP") || flag("_ShadowType");
	unsigned features = SurfaceParts;
	if (flag("_UsePartsColor") && has("_PartsColorMask"))
		features |= PartsColor;
	if (material.GetFloat("_DissolveThreshold") > 0)
		features |= DissolveAway;
	if (isFace && has("_ShadowMap"))
		features |= FaceShadow;
	// This one depends on the globals, which is why Of also watches their version.
	if (isFace && globals.HasKeyword("_HAIRSHADOWMASK") && globals.GetTexture("_HairShadowMask") != nullptr)
		features |= HairShadow;
	if (flag("_SpecularHighlights") && !material.HasKeyword("_SPECULARHIGHLIGHTS_OFF"))
		features |= Specular;
	if ((flag("_EnableMatCap") || material.HasKeyword("_MATCAP")) && has("_MatCap"))
		features |= MatCap;
	// The mask bit comes only together with Rim.
	if (flag("_UseRim"))
		features |= Rim | (flag("_UseRimLightMask") && has("_RimLightMask") ? RimMask : 0u);
	return features;
}

// Decides by the shader's name which parts of the program a material needs. Names not listed count
// as flat pictures with vertex colours. The bits are part of the key in Program, so each new
// combination means another compilation.
static unsigned FeaturesOf(const Material& material, const Material& globals)
{
	const std::string& shader = material.ShaderName();
	unsigned features = 0;
	if (shader == "DravixToon")
		features = ToonFeatures(material, globals);
	else if (shader == "Lit")
		features = SurfaceParts | Lit | (material.GetFloat("_SpecularHighlights") > 0.5f ? Specular : 0u);
	else if (shader == "Unlit")
		features = SurfaceParts;
	else
		features = Colored | (shader == "Particle" && material.GetTexture("_SubTex") != nullptr ? SubPicture : 0u);
	// A global _MainTex counts too, because Of falls back to it when the material has none.
	if (material.GetTexture("_MainTex") != nullptr || globals.GetTexture("_MainTex") != nullptr)
		features |= Textured;
	if (material.GetFloat("_Cutoff") > 0)
		features |= Cutout;
	// Black glow adds nothing, so it does not pay for the extra code.
	if (const Vec4 glow = material.GetVector("_EmissionColor"); glow.x + glow.y + glow.z > 0)
		features |= Emission;
	return features;
}

static GpuState StateOf(const Material& material)
{
	GpuState state;
	const bool isSurface = material.Has("_SurfaceType");
	const bool isFlat = !isSurface; // sprites, particles: neither side counts, and nothing hides behind them
	const auto blend = [&](const char* name) { return static_cast<eBlend>(material.GetInt(name)); };
	state.source = isFlat ? eBlend::SourceAlpha : blend("_SrcBlend");
	// Flat materials may still choose how they meet the background, such as One for adding light;
	// only their source factor is fixed.
	state.target = material.Has("_DstBlend") ? blend("_DstBlend") : eBlend::OneMinusSourceAlpha;
	// One and Zero simply overwrite, so a material marked transparent would look solid. It gets
	// ordinary alpha blending instead.
	if (isSurface && material.IsTransparent() && state.source == eBlend::One && state.target == eBlend::Zero)
	{
		state.source = eBlend::SourceAlpha;
		state.target = eBlend::OneMinusSourceAlpha;
	}
	state.cull = isFlat ? eCull::None : static_cast<eCull>(material.GetInt("_Cull"));
	// A figure that fades must not show its inside, so it goes on hiding what lies behind it; glass does not.
	const bool isGlass = material.IsTransparent() && material.ShaderName() != "DravixToon";
	state.writesDepth = !isFlat && !isGlass && material.GetFloat("_ZWrite") > 0.5f;
	return state;
}

// Works out once what the toon shader would otherwise compute for each pixel. The fourth parts of
// the tones hold numbers of their own, not alpha.
static void SetTones(Surface& surface, const Material& material)
{
	const auto number = [&](const char* name) { return material.GetFloat(name); };
	// A smoothing of 1 switches the material's own ramp off: the usual narrow step lies at "_Shadow1Step" times the threshold.
	const bool hasRamp = number("_RampSmoothing") < 1;
	// The lower limit keeps the divisions below finite when the smoothing is 0.
	const float softness = hasRamp ? std::max(number("_RampSmoothing"), 0.002f) : 0.08f;
	const float edge =
		hasRamp ? number("_RampThreshold") + number("_Shadow1Step") - 0.5f : number("_RampThreshold") * number("_Shadow1Step");
	const Vec4 rim = material.GetVector("_RimColor");
	// A rim step above 1 is the hit flash: much stronger, and the wider the higher it is.
	const float rimStep = number("_RimStep");
	const bool isFlash = rimStep > 1;
	// The fourth parts of the first two tones are slope and offset of one line. With softness 0.1
	// and edge 0.5 they are 2.5 and 0.5, so for a value from -1 to 1 the line reaches 0 at -0.2
	// and 1 at 0.2. That is edge minus and plus softness once the value is mapped to 0 to 1.
	surface.tones[0] = Vec4(Vec3(material.GetVector("_SColor")), 0.25f / softness);
	surface.tones[1] = Vec4(Vec3(material.GetVector("_HColor")), (0.5f - edge + softness) * 0.5f / softness);
	// A rim step of 0.7 gives a factor of 3. A flash of 1.4 gives 10, and four times the colour.
	surface.tones[2] = Vec4(Vec3(rim) * rim.w * (isFlash ? 4.0f : 1.0f), 10 * (isFlash ? rimStep - 0.4f : 1 - rimStep));
	surface.tones[3] = Vec4(number("_RimBlendLdotV"), 0, 0, 0);
	surface.outline = material.GetVector("_OutlineColor");
	surface.outlineDepth = number("_OutlineDepth");
}

// The surface belongs to the material and is refreshed in place, so a reference stays valid as
// long as the material does, but its content may change with the next call. Globals are told apart
// by version alone, so the same globals have to be passed each time.
const Surface& OgreSurfaces::Of(const Material& material, const Material& globals)
{
	if (material.device == nullptr)
		material.device = std::make_unique<Surface>();
	// The cast is unchecked: nothing but a Surface may be put into a material's device.
	auto& surface = static_cast<Surface&>(*material.device);
	if (surface.version == material.Version() && surface.globalsVersion == globals.Version())
		return surface;
	const Shader& shader = material.GetShader();
	surface.version = material.Version();
	surface.globalsVersion = globals.Version();
	surface.shader = &shader;
	surface.features = FeaturesOf(material, globals);
	surface.state = StateOf(material);
	surface.values.clear();
	surface.textures.clear();
	// Every property adds one entry to both lists, a null texture if it is none, so that one index
	// fits values, textures and shader.properties alike.
	for (const ShaderProperty& property : shader.properties)
	{
		surface.values.push_back(material.GetVector(property.name));
		TexturePtr texture = property.kind == ePropertyKind::Texture ? material.GetTexture(property.name) : nullptr;
		// The material's own texture goes first, then the noise or a global one. What is still
		// null is drawn as white by Use.
		if (texture == nullptr && property.kind == ePropertyKind::Texture)
			texture = property.name == "_DissolveNoise" ? _noise : globals.GetTexture(property.name);
		surface.textures.push_back(texture);
	}
	surface.color = material.GetVector("_Color") * (material.Has("_BaseColor") ? material.GetVector("_BaseColor") : Vec4(1));
	if (shader.name == "DravixToon")
		SetTones(surface, material);
	// The first two numbers are the scale, the last two the offset.
	surface.mainPicture = Vec4(material.GetTextureScale("_MainTex"), material.GetTextureOffset("_MainTex"));
	// Some effects move the picture by properties of their own.
	if (const Vec4 tiling = material.GetVector("_MainTexTiling"); tiling.x != 0 || tiling.y != 0)
		surface.mainPicture = Vec4(tiling.x, tiling.y, surface.mainPicture.z, surface.mainPicture.w);
	// An offset of 0, 0 counts as not set and leaves the texture's own.
	if (const Vec4 offset = material.GetVector("_MainTexOffset"); offset.x != 0 || offset.y != 0)
		surface.mainPicture = Vec4(surface.mainPicture.x, surface.mainPicture.y, offset.x, offset.y);
	// A texture's place among the uniforms holds its scale and offset, which shaders read as NAME_ST.
	if ((surface.features & SubPicture) != 0)
		for (std::size_t i = 0; i < shader.properties.size(); ++i)
			if (const std::string& name = shader.properties[i].name; shader.properties[i].kind == ePropertyKind::Texture)
				surface.values[i] = name == "_MainTex" ? surface.mainPicture
													   : Vec4(material.GetTextureScale(name), material.GetTextureOffset(name));
	return surface;
}

// The first call for a combination compiles and may take a while; later ones only look it up. The
// key holds the shader's address, so a shader has to stay where it is. The extra words are
// compared as text: the same words in another order make a second program.
SurfaceProgram& OgreSurfaces::Program(const Shader& shader, unsigned features, std::string_view extra)
{
	std::unique_ptr<SurfaceProgram>& program = _programs[{ &shader, features, std::string(extra) }];
	if (program == nullptr)
	{
		program = Make(shader, features, extra);
		if (program->gpu->isBroken)
		{
			// The complaints belong to the broken program, so they are logged before it is
			// replaced.
			Log::Error("The shader '" + shader.name +
				"' does not compile, so its surfaces are drawn plainly: " + program->gpu->complaints);
			// The plain program is kept under the key of the broken one, so the error is logged
			// once and not in every frame.
			program = Make(*Shader::Find("Unlit"), SurfaceParts, "");
			// Unlit's positions mean nothing in the list of the shader that failed, so every
			// picture takes that shader's first property.
			program->properties.assign(program->gpu->pictures.size(), 0);
		}
	}
	return *program;
}

/// OGRE insists that uniform arrays have their full length, but drivers cut off what nobody reads. So another main around
/// the text's own one reads the last entries, which are always 0.
static std::string WithFinalMain(const std::string& text, bool hasFrame, std::size_t values)
{
	// Without either array there is nothing to keep alive, and the text stays as it is.
	if (!hasFrame && values == 0)
		return text;
	std::string last = hasFrame ? "AlwaysZero" : "0.0";
	// The array has one entry more than there are properties: with 12 of them its size is 13, and
	// material[12] is the last.
	if (values > 0)
		last += " + material[" + std::to_string(values) + "].w";
	// The define renames the text's main to Paint, and the undef frees the name for the new one.
	// Adding the zero to alpha changes nothing, but the driver has to keep the arrays whole.
	return "#define main Paint\n" + text + "\n#undef main\nvoid main()\n{\n\tPaint();\n\tresult.a += " + last + ";\n}\n";
}

std::unique_ptr<SurfaceProgram> OgreSurfaces::Make(const Shader& shader, unsigned features, std::string_view extra)
{
	// GLSL wants the version before everything else, so both stages begin with these defines.
	std::string defines = "#version 330 core\n";
	for (std::size_t i = 0; i < std::size(featureNames); ++i)
		if ((features >> i & 1) != 0)
			defines += std::string("#define ") + featureNames[i] + "\n";
	// Splits the words at single spaces: "FINISH SOFT_EDGES GLOW" becomes three defines. After the
	// last word find returns npos, which the two min calls bring back to the end of the text, so
	// the loop stops.
	for (std::string_view rest = extra; !rest.empty();)
	{
		const std::size_t space = std::min(rest.find(' '), rest.size());
		defines += "#define " + std::string(rest.substr(0, space)) + "\n";
		rest.remove_prefix(std::min(space + 1, rest.size()));
	}
	// A shader that is not in the table is drawn as a plain white shape.
	const char* text = shapeText;
	for (const ShaderText& entry : shaderTexts)
		if (shader.name == entry.shader)
		{
			text = entry.text;
			if (*entry.extra != 0)
				defines += std::string("#define ") + entry.extra + "\n";
		}
	// Materials have their values by name; the renderer's own shaders make do with value0 to value3. A number that pixels have
	// to look up costs them as much as ten sums, so neither list is there without need.
	constexpr unsigned withNames = Cutout | PartsColor | DissolveAway | FaceShadow | Specular | MatCap | Emission | SubPicture;
	// A shader with nothing but textures gets no array even if it paints pictures, as there are no
	// numbers to look up.
	const bool hasNames = ((features & withNames) != 0 || text == pictureText) &&
		std::any_of(shader.properties.begin(), shader.properties.end(),
			[](const ShaderProperty& property) { return property.kind != ePropertyKind::Texture; });
	const bool hasFrame = (features & (Specular | NearLights)) != 0 || extra.starts_with("BLURRED");
	const std::size_t values = hasNames ? shader.properties.size() : 0;
	std::string names = hasFrame ? "#define FRAME\n" : "";
	if (hasNames)
		names += "#define MATERIAL_SIZE " + std::to_string(values + 1) + "\n";
	// The names are defined even without the array, which costs nothing: a macro matters only
	// where the text uses it. The index is the one under which Of stores the value.
	for (std::size_t i = 0; i < shader.properties.size(); ++i)
		names += "#define " + shader.properties[i].name + (shader.properties[i].kind == ePropertyKind::Texture ? "_ST" : "") +
			" material[" + std::to_string(i) + "]\n";

	auto program = std::make_unique<SurfaceProgram>();
	program->gpu = _gpu.MakeProgram(
		shader.name, defines + surfaceVertex, defines + names + commonText + WithFinalMain(text, hasFrame, values));
	// Finds the property behind each sampler the program has. -1 marks those the shader does not
	// declare, which Use looks up by name among the globals.
	for (const std::string& picture : program->gpu->pictures)
	{
		const auto place = std::find_if(shader.properties.begin(), shader.properties.end(),
			[&](const ShaderProperty& property) { return property.name == picture; });
		program->properties.push_back(
			place != shader.properties.end() ? static_cast<int>(place - shader.properties.begin()) : -1);
	}
	return program;
}

// Binds the program first, then the material's values and a picture for each sampler. State and
// the uniforms of the single object are left to the caller.
void OgreSurfaces::Use(SurfaceProgram& program, const Surface& surface, const Material& globals)
{
	_gpu.Use(*program.gpu);
	_gpu.SetMaterial(*program.gpu, surface.values);
	for (std::size_t unit = 0; unit < program.properties.size(); ++unit)
	{
		const int property = program.properties[unit];
		TexturePtr texture = property >= 0 ? surface.textures[static_cast<std::size_t>(property)]
										   : globals.GetTexture(program.gpu->pictures[unit]);
		// White stands in for a missing texture, so each unit is bound anew and nothing from the
		// previous draw shows through.
		_gpu.SetPicture(static_cast<int>(unit), texture != nullptr ? *texture : *Texture::White());
	}
}
