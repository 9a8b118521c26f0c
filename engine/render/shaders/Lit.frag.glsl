R"glsl(
// Places and things: plain soft light, or none at all.

uniform sampler2D _MainTex;
uniform sampler2D _EmissionMap;

void main()
{
	vec4 base = texture(_MainTex, uv) * _BaseColor * _Color * tint;
#ifdef CUTOUT
	if (base.a < _Cutoff.x)
		discard;
#endif
	vec3 color = base.rgb;
#ifdef LIT
	vec3 facing = normalize(worldNormal);
	float lit = max(dot(facing, LightDirection), 0.0) * mix(1.0, ShadowHere(), ShadowStrength);
	color *= Ambient * (0.85 + 0.15 * facing.y) + LightColor * (lit * 0.62) + NearLights(facing);
#ifdef SPECULAR
	float gleam = max(dot(facing, normalize(LightDirection + normalize(Eye - worldPlace))), 0.0);
	color += LightColor * (pow(gleam, 8.0 + 120.0 * _Smoothness.x) * _Smoothness.x * lit);
#endif
#endif
#ifdef EMISSION
	color += _EmissionColor.rgb * texture(_EmissionMap, uv).rgb * _Emission_power.x;
#endif
	result = vec4(WithFog(color), base.a);
}
)glsl"
