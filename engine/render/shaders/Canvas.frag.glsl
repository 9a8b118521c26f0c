R"glsl(
// The 2D kit. Most of it is plain pictures, and software rendering has a much faster way for programs that do no more than
// that: everything else is left out unless it is needed.

uniform sampler2D _MainTex;
#ifdef MASKED
uniform sampler2D _MaskTex;
#endif
#ifdef CLIPPED
in vec2 panelPlace;
#define ClipSoftness value1.xy	// half the size by the soft edge
#endif

void main()
{
	vec4 color = tint;
#if defined(TEXT)
	color.a *= texture(_MainTex, uv).r;
#elif defined(TEXT_OUTLINE)
	float from = texture(_MainTex, uv).r - 0.5 + secondUv.x;
	color.a *= clamp(from / max(fwidth(from), 0.0001) + 0.5, 0.0, 1.0);
#elif defined(BLURRED)
	// What lies below has been made soft already; only its place on the screen matters.
	color *= vec4(texture(_MainTex, ScreenUv).rgb, 1.0);
#elif defined(PREMULTIPLIED)
	vec4 picture = texture(_MainTex, uv);
	color.rgb *= picture.rgb;
#else
	color *= texture(_MainTex, uv);
#endif
#ifdef MASKED
	color.a *= texture(_MaskTex, secondUv).a;
#endif
#ifdef GREY
	color.rgb = vec3(dot(color.rgb, vec3(0.30, 0.59, 0.11)) * 0.85);
#endif
#ifdef CLIPPED
	vec2 inside = (1.0 - abs(panelPlace)) * ClipSoftness;
	color.a *= clamp(min(inside.x, inside.y), 0.0, 1.0);
#endif
	result = color;
#ifdef PREMULTIPLIED
	result = vec4(color.rgb, picture.a) * color.a;
#endif
}
)glsl"
