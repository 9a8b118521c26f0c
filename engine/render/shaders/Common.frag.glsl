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

in vec2 uv;
in vec4 tint;
#ifdef SECOND_UV
in vec2 secondUv;
#endif
#ifdef SURFACE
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
	vec2 beside = abs(shadowPlace.xy - 0.5);
	float fade = clamp((0.5 - max(beside.x, beside.y)) * 12.0, 0.0, 1.0);
	vec2 step = vec2(0.75 / 1024.0);
	float lit = texture(shadowMap, shadowPlace + vec3(step, 0.0)) + texture(shadowMap, shadowPlace + vec3(-step.x, step.y, 0.0))
		+ texture(shadowMap, shadowPlace + vec3(step.x, -step.y, 0.0)) + texture(shadowMap, shadowPlace - vec3(step, 0.0));
	return 1.0 - (1.0 - lit * 0.25) * fade;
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
