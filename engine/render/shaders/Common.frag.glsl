R"glsl(
// What all surfaces share: the light of the scene, shadows and fog.

#ifdef FRAME
uniform vec4 fragmentUniforms[11];	// struct FragmentUniforms explains them
#define LightColor fragmentUniforms[0].rgb
#define ScreenUv (gl_FragCoord.xy * fragmentUniforms[1].xy + vec2(0.0, fragmentUniforms[1].z))
#define NearLight(i) fragmentUniforms[2 + 2 * (i)]
#define NearLightColor(i) fragmentUniforms[3 + 2 * (i)]
#define AlwaysZero fragmentUniforms[10].w
#endif
#ifdef MATERIAL_SIZE
uniform vec4 material[MATERIAL_SIZE];
#endif

in vec2 uv;
in vec4 tint;	// of the surface and its corners
flat in vec4 value0;	// what they mean is up to each shader
flat in vec4 value1;
flat in vec4 value2;
flat in vec4 value3;
#ifdef SECOND_UV
in vec2 secondUv;
#endif
#ifdef SURFACE
in vec3 worldPlace;
in vec3 worldNormal;
in vec3 toEye;
flat in vec4 lightWay;
flat in vec4 fog;
#endif
#ifdef SHADOWED
in vec3 shadowPlace;
uniform sampler2DShadow shadowMap;
#endif

out vec4 result;

#ifdef SURFACE
float SmoothStep(float share)
{
	share = clamp(share, 0.0, 1.0);
	return share * share * (3.0 - 2.0 * share);
}

float ShadowHere()
{
#ifdef SHADOWED
	// Nothing casts a shadow at the map's edges, so beyond them everything is lit, as long as it is not too far away.
	vec3 spot = vec3(shadowPlace.xy, min(shadowPlace.z, 0.999));
	vec3 aside = vec3(0.6 / 512.0, 0.6 / 512.0, 0.0);
	return (texture(shadowMap, spot + aside) + texture(shadowMap, spot - aside)) * 0.5;
#else
	return 1.0;
#endif
}

vec3 NearLights(vec3 facing)
{
	vec3 sum = vec3(0.0);
#ifdef NEAR_LIGHTS
	for (int i = 0; i < 4; ++i)
	{
		vec3 way = NearLight(i).xyz - worldPlace;
		float share = clamp(1.0 - dot(way, way) * NearLight(i).w, 0.0, 1.0);
		sum += NearLightColor(i).rgb * (share * share * clamp(dot(normalize(way), facing) * 0.6 + 0.4, 0.0, 1.0));
	}
#endif
	return sum;
}

vec3 WithFog(vec3 color)
{
#ifdef FOG
	return mix(color, fog.rgb, clamp((length(toEye) - fog.w) * lightWay.w, 0.0, 1.0));
#else
	return color;
#endif
}
#endif
)glsl"
