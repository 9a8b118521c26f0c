R"glsl(
// Figures: two soft steps from light to shade, a rim, and all that the game does with its characters.

uniform sampler2D _MainTex;
uniform sampler2D _EmissionMap;
uniform sampler2D _ShadowMap;
uniform sampler2D _MatCap;
uniform sampler2D _RimLightMask;
uniform sampler2D _DissolveNoise;
uniform sampler2D _PartsColorMask;
uniform sampler2D _HairShadowMask;

// Material and light together
#define Shade value0.rgb
#define Bright value1.rgb
#define RimLight value2.rgb
#define LitSlope value0.w	// from shade to light as the surface turns
#define LitStart value1.w
#define RimStart value2.w
#define RimBlend value3.x
#define ShadowStrength value3.y
#define OutlineColor value0.rgb
#define OutlineStrength value0.a

#ifdef DISSOLVE
float Dissolve()
{
	float noise = texture(_DissolveNoise, uv * 2.0).r;
	float left = noise - _DissolveThreshold.x * 1.02;
	if (left < 0.0)
		discard;
	return 1.0 - smoothstep(0.0, 0.06, left);
}
#endif

#ifdef HAIR_SHADOW
in float hairDepth;
in vec2 hairPlace;
flat in vec2 hairSoftness;

// How much front hair there is a little further towards the light. Hair on the far side of the head lies behind the face, and
// that of somebody else too far before it.
float HairBefore()
{
	const float deepest = 0.075;	// 15 cm
	float sum = 0.0;
	for (int i = 0; i < 9; ++i)
	{
		vec2 spot = hairPlace + hairSoftness * (vec2(i % 3, i / 3) - 1.0);
		float seen = texture(_HairShadowMask, spot * gl_FragCoord.w * 0.5 + 0.5).r;
		sum += step(0.25, seen) * step(fract(hairDepth - 2.0 * seen + 1.0), deepest);
	}
	return sum / 9.0;
}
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
#ifdef PARTS_COLOR
	vec3 parts = texture(_PartsColorMask, uv).rgb;
	base.rgb *= mix(vec3(1.0), _PartsColorR.rgb, parts.r) * mix(vec3(1.0), _PartsColorG.rgb, parts.g) * mix(vec3(1.0), _PartsColorB.rgb, parts.b);
#endif
#ifdef OUTLINE
	// A line in the surface's own hue, only darker, lies more softly on it than one colour for all.
	vec3 color = mix(base.rgb, OutlineColor * mix(vec3(1.0), base.rgb, 0.45), OutlineStrength);
#ifdef DISSOLVE
	color = mix(color, _DissolveColor.rgb, Dissolve());
#endif
	result = vec4(WithFog(color), base.a);
#else
	vec3 facing = normalize(worldNormal);
	vec3 view = normalize(toEye);
	float towards = dot(facing, lightWay.xyz);

#ifdef FACE_SHADOW
	// The picture says how far the light may turn away from the face before a spot falls into shade: in red for light from
	// the face's left axis, in green from the other side.
	vec2 limits = texture(_ShadowMap, uv).rg;
	float limit = _LdotFL.y > 0.0 ? limits.r : limits.g;
	float lit = SmoothStep((limit - (0.5 - 0.5 * _LdotFL.x)) * 2.0 * LitSlope + 0.5);
#else
	float lit = SmoothStep(towards * LitSlope + LitStart);
#endif
#ifdef HAIR_SHADOW
	lit *= 1.0 - HairBefore();
#endif
#ifdef SHADOWED
	lit *= mix(1.0, ShadowHere(), ShadowStrength);
#endif

	vec3 color = base.rgb * (mix(Shade, Bright, lit) + NearLights(facing));

#ifdef SPECULAR
	float gleam = dot(facing, normalize(lightWay.xyz + view));
	color += _SpecularColor.rgb * LightColor * (smoothstep(_SpecularStep.x, _SpecularStep.x + 0.02, gleam) * lit * 0.6);
#endif
#ifdef MATCAP
	vec3 across = normalize(vec3(view.z, 0.0, -view.x));
	vec2 ball = vec2(dot(across, facing), -dot(cross(view, across), facing)) * 0.48 + 0.5;
	color += texture(_MatCap, ball).rgb * _MatCapColor.rgb * (0.4 + 0.6 * lit);
#endif
#ifdef RIM
	float rim = SmoothStep(RimStart - 10.0 * max(dot(facing, view), 0.0));
	rim *= mix(1.0, clamp(towards * 0.8 + 0.5, 0.0, 1.0), RimBlend);
#ifdef RIM_MASK
	rim *= texture(_RimLightMask, uv).r;
#endif
	color += RimLight * (base.rgb * 0.30 + 0.05) * rim;
#endif
#ifdef EMISSION
	color += _EmissionColor.rgb * texture(_EmissionMap, uv).rgb * _Emission_power.x;
#endif
#ifdef DISSOLVE
	color = mix(color, _DissolveColor.rgb * 1.4, Dissolve());
#endif
	result = vec4(WithFog(color), base.a);
#endif
}
)glsl"
