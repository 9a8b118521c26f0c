R"glsl(
// Places and things: plain soft light, or none at all.

uniform sampler2D _MainTex;
uniform sampler2D _EmissionMap;
#ifdef LIT
in vec3 skyLight;
in vec3 sunLight;
#define ShadowStrength value1.w
#endif

void main()
{
	vec4 base = tint;
#ifdef TEXTURED
	base *= texture(_MainTex, uv);
#endif
#ifdef CUTOUT
	if (base.a < _Cutoff.x)
		discard;
#endif
	vec3 color = base.rgb;
#ifdef LIT
	vec3 sun = sunLight * (1.0 - ShadowStrength * (1.0 - ShadowHere()));
	vec3 light = skyLight + sun;
#ifdef NEAR_LIGHTS
	light += NearLights(normalize(worldNormal));
#endif
	color *= light;
#ifdef SPECULAR
	float gleam = max(dot(normalize(worldNormal), normalize(lightWay.xyz + normalize(toEye))), 0.0);
	color += sun * (pow(gleam, 8.0 + 120.0 * _Smoothness.x) * _Smoothness.x * 1.6);
#endif
#endif
#ifdef EMISSION
	color += _EmissionColor.rgb * texture(_EmissionMap, uv).rgb * _Emission_power.x;
#endif
	result = vec4(WithFog(color), base.a);
}
)glsl"
