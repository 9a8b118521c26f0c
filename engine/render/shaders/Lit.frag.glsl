R"glsl(
// Places and things: plain soft light, or none at all.

uniform sampler2D _MainTex;
uniform sampler2D _EmissionMap;
#ifdef LIT
in vec2 lights;	// made for each corner only: these surfaces fill the screen
#endif

void main()
{
	vec4 base = _BaseColor * _Color;
#ifdef TEXTURED
	base *= texture(_MainTex, uv);
#endif
#ifdef COLORED
	base *= tint;
#endif
#ifdef CUTOUT
	if (base.a < _Cutoff.x)
		discard;
#endif
	vec3 color = base.rgb;
#ifdef LIT
	float lit = lights.y * (1.0 - ShadowStrength * (1.0 - ShadowHere()));
	vec3 light = Ambient * lights.x + LightColor * lit;
#ifdef NEAR_LIGHTS
	light += NearLights(normalize(worldNormal));
#endif
	color *= light;
#ifdef SPECULAR
	float gleam = max(dot(normalize(worldNormal), normalize(LightDirection + normalize(Eye - worldPlace))), 0.0);
	color += LightColor * (pow(gleam, 8.0 + 120.0 * _Smoothness.x) * _Smoothness.x * lit * 1.6);
#endif
#endif
#ifdef EMISSION
	color += _EmissionColor.rgb * texture(_EmissionMap, uv).rgb * _Emission_power.x;
#endif
	result = vec4(WithFog(color), base.a);
}
)glsl"
