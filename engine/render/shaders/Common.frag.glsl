R"glsl(
// What all surfaces share: the light of the scene, shadows and fog.

#ifdef FRAME
uniform vec4 frame[20];
#define Eye frame[0].xyz
#define Time frame[0].w
#define LightDirection frame[1].xyz	// towards the main light
#define ShadowStrength frame[1].w
#define LightColor frame[2].rgb
#define Ambient frame[3].rgb
#define FogColor frame[4].rgb
#define FogStart frame[5].x
#define FogShare frame[5].y	// one by its length
#define ScreenUv (gl_FragCoord.xy * frame[5].zw + vec2(0.0, frame[4].w))	// this pixel's place in a picture of the screen
#define NearLight(i) frame[6 + 2 * (i)]	// place and one by the squared range
#define NearLightColor(i) frame[7 + 2 * (i)]
#endif
#ifdef MATERIAL_SIZE
uniform vec4 material[MATERIAL_SIZE];
#endif

#if defined(SURFACE) && (!defined(PLAIN) || defined(NEAR_LIGHTS) || defined(FOG) || defined(SPECULAR))
#define PLACED	// every pixel has to know where it is and where it faces
#endif

in vec2 uv;
#ifdef COLORED
in vec4 tint;
#else
const vec4 tint = vec4(1.0);
#endif
#ifdef SECOND_UV
in vec2 secondUv;
#endif
#ifdef PLACED
in vec3 worldPlace;
in vec3 worldNormal;
#endif
#ifdef SHADOWED
in vec3 shadowPlace;
uniform sampler2DShadow shadowMap;
#endif

out vec4 result;

#ifdef SURFACE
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
	return mix(color, FogColor, clamp((distance(Eye, worldPlace) - FogStart) * FogShare, 0.0, 1.0));
#else
	return color;
#endif
}
#endif
)glsl"
