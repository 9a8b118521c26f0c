/*
 * Holds the built-in table of shaders, with the properties, first values and passes of each, and
 * looks entries up by name. MakeShaders puts the table together from shared surface properties and
 * short lists of its own. All builds it at the first call and keeps it unchanged, so the pointers
 * and references that Find and Get hand out stay valid while the program runs. Find gives null for
 * an unknown name, while Get logs it and falls back to "Unlit".
 */
#include "engine/render/Shader.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <mutex>
#include <set>

// Short names for the table below.
constexpr ePropertyKind kFloat = ePropertyKind::Float;
constexpr ePropertyKind kColor = ePropertyKind::Color;
constexpr ePropertyKind kVector = ePropertyKind::Vector;
constexpr ePropertyKind kTexture = ePropertyKind::Texture;

// First values are stored as Vec4 whatever their kind, with numbers read from x. The cast is
// needed because an enum class does not convert by itself: eBlend::OneMinusSourceAlpha becomes 10.
static Vec4 Number(auto value) { return Vec4(static_cast<float>(value)); }

// Comes back as a new list each time, so a shader can append its own properties without changing
// the others. Entries without a value start at 0. Blend factors One and Zero replace what is in
// the target, which suits the opaque queue that these shaders keep by default.
static std::vector<ShaderProperty> SurfaceProperties()
{
	return {
		{ "_MainTex", kTexture },
		{ "_BaseColor", kColor, Vec4(1) },
		{ "_Color", kColor, Vec4(1) },
		{ "_EmissionColor", kColor, { 0, 0, 0, 1 } },
		{ "_EmissionMap", kTexture },
		{ "_Emission_power", kFloat, Vec4(1) },
		{ "_Cutoff", kFloat, Vec4(0) },
		{ "_SurfaceType", kFloat },
		{ "_Surface", kFloat },
		{ "_SrcBlend", kFloat, Number(eBlend::One) },
		{ "_DstBlend", kFloat, Number(eBlend::Zero) },
		{ "_ZWrite", kFloat, Vec4(1) },
		{ "_Cull", kFloat, Number(eCull::Back) },
	};
}

static Shader MakeToon()
{
	Shader shader{ "DravixToon", SurfaceProperties(), { "Forward", "Outline", "ShadowCaster", "HairShadowMask" } };
	const ShaderProperty own[] = {
		// Two steps from light to shade
		{ "_HColor", kColor, Vec4(1) },
		{ "_SColor", kColor, { 0.72f, 0.66f, 0.80f, 1 } },
		{ "_RampThreshold", kFloat, Vec4(0.5f) },
		{ "_RampSmoothing", kFloat, Vec4(0.08f) },
		{ "_Shadow1Step", kFloat, Vec4(0.5f) },
		{ "_ShadowType", kFloat },  // 0: from the surface, 1: from the face's shadow picture
		{ "_ShadowMap", kTexture }, // the face's: how far the light may turn before a spot falls into shade
		{ "_HeadForward", kVector, { 0, 0, 1, 0 } },
		{ "_HeadRight", kVector, { 1, 0, 0, 0 } },
		{ "_LdotFL", kVector },
		{ "_SpecularHighlights", kFloat },
		{ "_SpecularColor", kColor, { 1, 1, 1, 1 } },
		{ "_SpecularStep", kFloat, Vec4(0.94f) },
		{ "_EnableMatCap", kFloat },
		{ "_MatCap", kTexture },
		{ "_MatCapColor", kColor, Vec4(1) },
		{ "_UseRim", kFloat, Vec4(1) },
		{ "_UseRimLightMask", kFloat },
		{ "_RimLightMask", kTexture },
		{ "_RimColor", kColor, { 1, 0.97f, 0.92f, 1 } },
		{ "_RimBlendLdotV", kFloat, Vec4(0.5f) },
		{ "_RimStep", kFloat, Vec4(0.62f) },
		{ "_EnableOutline", kFloat, Vec4(1) },
		{ "_UseOutline", kFloat, Vec4(1) },
		{ "_OUTLINE", kFloat, Vec4(1) },
		{ "_OutlineColor", kColor, { 0.20f, 0.13f, 0.18f, 1 } },
		{ "_OutlineWidth", kFloat, Vec4(0.0022f) }, // in the world's units; on the screen never thinner than a pixel
		{ "_OutlineDepth", kFloat },                // how far behind an edge others must lie for it to have a line
		{ "_IsFrontHair", kFloat },                 // 1: throws its shadow on the face
		{ "_DissolveThreshold", kFloat },
		{ "_DissolveNoise", kTexture },
		{ "_DissolveColor", kColor, { 1, 0.75f, 0.35f, 1 } },
		{ "_UsePartsColor", kFloat },
		{ "_PartsColorMask", kTexture },
		{ "_PartsColorR", kColor, Vec4(1) },
		{ "_PartsColorG", kColor, Vec4(1) },
		{ "_PartsColorB", kColor, Vec4(1) },
	};
	// The shared properties come first, and FindProperty returns the first match. A name listed in
	// both places would therefore keep its shared value, and the one from this table would not
	// count.
	shader.properties.insert(shader.properties.end(), std::begin(own), std::end(own));
	return shader;
}

static std::vector<Shader> MakeShaders()
{
	std::vector<Shader> shaders;
	shaders.push_back(MakeToon());
	shaders.push_back({ "Lit", SurfaceProperties(), { "Forward", "ShadowCaster" } });
	// back() is the "Lit" entry pushed just above, so these two lines must stay directly behind
	// it.
	shaders.back().properties.push_back({ "_SpecularHighlights", kFloat });
	shaders.back().properties.push_back({ "_Smoothness", kFloat, Vec4(0.3f) });
	shaders.push_back({ "Unlit", SurfaceProperties(), { "Forward", "ShadowCaster" } });
	// Unlike "Sprite", this one lists _DstBlend, so each material can choose how particles mix
	// with what lies behind them. It starts at OneMinusSourceAlpha.
	shaders.push_back({ "Particle",
		{ { "_MainTex", kTexture }, { "_Color", kColor, Vec4(1) }, { "_DstBlend", kFloat, Number(eBlend::OneMinusSourceAlpha) },
			{ "_SubTex", kTexture } },
		{ "Forward" }, 3000, "Transparent" });
	shaders.push_back(
		{ "Sprite", { { "_MainTex", kTexture }, { "_Color", kColor, Vec4(1) } }, { "Forward" }, 3000, "Transparent" });

	// Drawn over whole targets
	const std::vector<std::string> forward{ "Forward" };
	shaders.push_back({ "Copy", { { "_MainTex", kTexture }, { "_Color", kColor, Vec4(1) } }, forward, 3000, "Transparent" });
	shaders.push_back({ "ResizeTexture", { { "_MainTex", kTexture }, { "_Width", kFloat }, { "_Height", kFloat } }, forward, 3000,
		"Transparent" });
	shaders.push_back({ "AlphaMaskTexture",
		{ { "_MainTex", kTexture }, { "_MaskTex", kTexture }, { "_StartUV", kVector }, { "_Scale", kFloat, Vec4(1) },
			{ "_MainTexSize", kVector, Vec4(1) }, { "_RotationAngle", kFloat }, { "_TextureScaleGap", kVector, Vec4(1) } },
		forward, 3000, "Transparent" });
	shaders.push_back({ "AlphaMaskInverse",
		{ { "_MainTex", kTexture }, { "_AlphaMaskTex", kTexture }, { "_MainTexSize", kVector, Vec4(1) },
			{ "_AlphaMaskTexSize", kVector, Vec4(1) } },
		forward, 3000, "Transparent" });
	shaders.push_back({ "TutorialMasking",
		{ { "_MainTex", kTexture }, { "_MaskTex", kTexture }, { "_MainColor", kColor, { 0, 0, 0, 0.7f } },
			{ "_Active", ePropertyKind::Int, Vec4(1) }, { "_MaskPosition", kVector }, { "_MaskSize", kVector },
			{ "_ScreenSize", kVector, { 1280, 720, 0, 0 } } },
		forward, 3000, "Transparent" });
	shaders.push_back(
		{ "TransitionAlpha", { { "_MainTex", kTexture }, { "_Color", kColor, { 0, 0, 0, 1 } }, { "_Elapsed", kFloat } }, forward,
			3000, "Transparent" });
	shaders.push_back({ "Blur",
		{ { "_MainTex", kTexture }, { "_BlurSize", ePropertyKind::Int, Vec4(1) }, { "_Decay", kFloat, Vec4(0.05f) },
			{ "_SampleDistance", kFloat, Vec4(0.01f) } },
		forward, 3000, "Transparent" });
	return shaders;
}

// Compares whole names, upper and lower case included, and gives null when there is none. The
// pointer leads into the properties vector and is lost when that vector grows.
const ShaderProperty* Shader::FindProperty(std::string_view property) const
{
	for (const ShaderProperty& known : properties)
		if (known.name == property)
			return &known;
	return nullptr;
}

const std::vector<Shader>& Shader::All()
{
	// A local static is initialised once, even when several threads arrive together. Nothing
	// changes the table afterwards, so reading it needs no lock.
	static const std::vector<Shader> shaders = MakeShaders();
	return shaders;
}

const Shader* Shader::Find(std::string_view name)
{
	// The folder goes first and the extension second: "toon/Lit.shader" becomes "Lit.shader", then
	// "Lit". The other way round, a dot in a folder name would spoil the result, as "v1.2/Lit"
	// would shrink to "v1". Only the last extension is cut.
	if (const std::size_t slash = name.rfind('/'); slash != std::string_view::npos)
		name = name.substr(slash + 1);
	if (const std::size_t dot = name.rfind('.'); dot != std::string_view::npos)
		name = name.substr(0, dot);
	for (const Shader& shader : All())
		if (shader.name == name)
			return &shader;
	return nullptr;
}

const Shader& Shader::Get(std::string_view name)
{
	// Known shaders return here, before the lock, so threads wait for each other only over missing
	// ones.
	if (const Shader* found = Find(name))
		return *found;
	// Hundreds of materials may ask for the same missing shader: one line is enough.
	static std::set<std::string, std::less<>> missing;
	static std::mutex mutex; // workers make whole figures
	const std::lock_guard lock(mutex);
	// emplace reports whether the name is new. Names are kept as they were asked for, so "a/Foo"
	// and "b/Foo" give one line each.
	if (missing.emplace(name).second)
		Log::Error("There is no shader '" + std::string(name) + "'; drawing with 'Unlit' instead.");
	// Dereferenced without a test: "Unlit" must stay in the table under this name.
	return *Find("Unlit");
}
