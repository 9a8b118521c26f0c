R"glsl(
// Drawn over whole pictures: copies, masks and what happens to a finished picture.

uniform sampler2D _MainTex;
uniform sampler2D _MaskTex;

#ifdef SOFT_EDGES
// Anti-aliasing for CPUs, where multisampling halves the frame rate: blurs along an edge, never across it, so that its
// stairs become ramps. Long ones, as of roofs, need far reads: what comes from there keeps to the colours around the pixel, or
// it would bring ghosts of other things along. No branch and no loop, for a CPU would run both sides of one.
#define At(x, y) textureOffset(_MainTex, uv, ivec2(x, y))
vec4 Scene()
{
	const vec4 luma = vec4(0.3, 0.55, 0.15, 0.5);
	vec4 middle = texture(_MainTex, uv);
	vec4 left = At(-1, 0), right = At(1, 0), below = At(0, -1), above = At(0, 1);
	float lying = abs(dot(above - middle, luma)) + abs(dot(below - middle, luma));
	float standing = abs(dot(left - middle, luma)) + abs(dot(right - middle, luma));
	vec4 low = min(min(min(left, right), min(below, above)), middle), high = max(max(max(left, right), max(below, above)), middle);
	vec4 row = left + right, nextRow = At(-2, 0) + At(2, 0), farRow = clamp(At(-5, 0), low, high) + clamp(At(5, 0), low, high);
	vec4 column = below + above, nextColumn = At(0, -2) + At(0, 2), farColumn = clamp(At(0, -5), low, high) + clamp(At(0, 5), low, high);
	float leaning = standing / (lying + standing + 0.0001), straight = abs(leaning - 0.5);
	// Dots and diagonals, such as eyes, have no long stairs and would only lose their sharpness.
	float strength = clamp((lying + standing - 0.03) * 12.0, 0.0, 1.0) * (0.55 + 0.9 * straight);
	vec3 share = mix(vec3(0.23, 0.12, 0.0), vec3(0.14, 0.13, 0.13), clamp(straight * 8.0 - 3.0, 0.0, 1.0));
	vec4 along = mix(row, column, leaning) * share.x + mix(nextRow, nextColumn, leaning) * share.y + mix(farRow, farColumn, leaning) * share.z;
	return mix(middle, along + middle * (1.0 - 2.0 * (share.x + share.y + share.z)), strength);
}
#undef At
#elif defined(SHRINK)	// a picture that was drawn finer than the screen
vec4 Scene()
{
	vec2 aside = fwidth(uv) * 0.35, across = vec2(aside.x, -aside.y);
	vec4 color = (texture(_MainTex, uv + aside) + texture(_MainTex, uv - aside) + texture(_MainTex, uv + across)
		+ texture(_MainTex, uv - across)) * 0.25;
#ifdef DEPTH	// takes its place among the things of a scene
	if (color.a == 0.0)
		discard;
	gl_FragDepth = min(min(texture(_MaskTex, uv + aside).r, texture(_MaskTex, uv - aside).r),
		min(texture(_MaskTex, uv + across).r, texture(_MaskTex, uv - across).r));
#endif
	return color;
}
#else
vec4 Scene()
{
#ifdef DEPTH
	gl_FragDepth = texture(_MaskTex, uv).r;
#endif
	return texture(_MainTex, uv);
}
#endif

#if defined(BRIGHT_PARTS)	// the beginning of the glow, at a quarter of the size
#define Threshold value0.x
#define Step value0.yz
void main()
{
	vec4 mean = (texture(_MainTex, uv + Step) + texture(_MainTex, uv - Step) + texture(_MainTex, uv + vec2(Step.x, -Step.y))
		+ texture(_MainTex, uv + vec2(-Step.x, Step.y))) * 0.25;
	vec3 color = mean.rgb;
#ifdef GUESTS	// what later cameras have drawn has no alpha, and is spared the effects
	color *= mean.a;
#endif
	float bright = max(color.r, max(color.g, color.b));
	result = vec4(color * (clamp(bright - Threshold, 0.0, 1.0) / max(bright, 0.001)) * 2.0, 1.0);
}
#elif defined(SOFTEN)
#define Tint value1.rgb
#define Step value0.xy
void main()
{
	vec3 color = texture(_MainTex, uv).rgb * 0.2270 + (texture(_MainTex, uv + Step * 1.3846).rgb + texture(_MainTex, uv - Step * 1.3846).rgb) * 0.3162
		+ (texture(_MainTex, uv + Step * 3.2308).rgb + texture(_MainTex, uv - Step * 3.2308).rgb) * 0.0703;
#ifdef LAST
	color *= Tint;
#endif
	result = vec4(color, 1.0);
}
#elif defined(FINISH)	// colours turned by a matrix, the vignette, then the glow
#define Step value3.xy
#define Sharpness value3.z
#define Vignette value3.w
void main()
{
	vec4 scene = Scene();
	vec4 color = vec4(scene.rgb, 1.0);
#ifdef SHARP
	vec3 around = texture(_MainTex, uv + vec2(Step.x, 0.0)).rgb + texture(_MainTex, uv - vec2(Step.x, 0.0)).rgb
		+ texture(_MainTex, uv + vec2(0.0, Step.y)).rgb + texture(_MainTex, uv - vec2(0.0, Step.y)).rgb;
	color.rgb += (color.rgb - around * 0.25) * Sharpness;
#endif
	vec2 beside = uv - 0.5;
	result = vec4(vec3(dot(value0, color), dot(value1, color), dot(value2, color)) * (1.0 - dot(beside, beside) * Vignette), 1.0);
#ifdef GLOW
	result.rgb += texture(_MaskTex, uv).rgb;
#endif
#ifdef GUESTS
	result.rgb = mix(color.rgb, result.rgb, scene.a);
#endif
}
#elif defined(RESIZE)	// keeps the picture's shape, in the middle of a square
void main()
{
	float side = max(_Width.x, _Height.x);
	vec2 spot = (uv - 0.5) * side / vec2(_Width.x, _Height.x) + 0.5;
	vec2 inside = step(abs(spot - 0.5), vec2(0.5));
	result = texture(_MainTex, spot) * inside.x * inside.y;
}
#elif defined(ALPHA_MASK)	// a part of the picture, turned and scaled, in the shape of the mask
void main()
{
	// _TextureScaleGap is how much larger the picture is than the mask: dividing by it keeps the picture's own size.
	vec2 spot = (uv - 0.5) / _TextureScaleGap.xy / max(_Scale.x, 0.001);
	float sine = sin(_RotationAngle.x), cosine = cos(_RotationAngle.x);
	spot = vec2(spot.x * cosine - spot.y * sine, spot.x * sine + spot.y * cosine) + 0.5 + vec2(_StartUV.x, -_StartUV.y);
	vec2 inside = step(abs(spot - 0.5), vec2(0.5));
	vec4 color = texture(_MainTex, spot) * inside.x * inside.y;
	result = vec4(color.rgb, color.a * texture(_MaskTex, uv).a);
}
#elif defined(INVERSE_MASK)	// the picture without the mask's shape, which lies in its middle
uniform sampler2D _AlphaMaskTex;
void main()
{
	vec2 spot = (uv - 0.5) * _MainTexSize.xy / max(_AlphaMaskTexSize.xy, vec2(1.0)) + 0.5;
	vec2 inside = step(abs(spot - 0.5), vec2(0.5));
	vec4 color = texture(_MainTex, uv);
	result = vec4(color.rgb, color.a * (1.0 - texture(_AlphaMaskTex, spot).a * inside.x * inside.y));
}
#elif defined(HOLE)	// a dark layer with a hole
void main()
{
	vec2 spot = (uv - vec2(_MaskPosition.x, 1.0 - _MaskPosition.y)) * _ScreenSize.xy / max(_MaskSize.xy, vec2(1.0)) + 0.5;
	vec2 inside = step(abs(spot - 0.5), vec2(0.5));
	float hole = texture(_MaskTex, spot).a * inside.x * inside.y * _Active.x;
	vec4 color = texture(_MainTex, uv) * _MainColor;
	result = vec4(color.rgb, color.a * (1.0 - hole));
}
#elif defined(TRANSITION)	// as _Elapsed goes from 0 to 1.1, the picture's dark parts open first and its white ones last
void main()
{
	result = vec4(_Color.rgb, _Color.a * smoothstep(_Elapsed.x - 0.1, _Elapsed.x, texture(_MainTex, uv).r + 0.0001));
}
#elif defined(BLUR)
void main()
{
	vec4 sum = vec4(0.0);
	float total = 0.0;
	int reach = clamp(int(_BlurSize.x), 0, 8);
	for (int x = -reach; x <= reach; ++x)
		for (int y = -reach; y <= reach; ++y)
		{
			float share = max(1.0 - _Decay.x * float(abs(x) + abs(y)), 0.0);
			vec4 color = texture(_MainTex, uv + vec2(x, y) * _SampleDistance.x);
			// What cannot be seen must not darken the edges.
			sum += vec4(color.rgb * color.a, color.a) * share;
			total += share;
		}
	result = vec4(sum.rgb / max(sum.a, 0.001), sum.a / total);
}
#else
void main()
{
#ifdef COPY
	result = texture(_MainTex, uv) * _Color;
#else
	result = Scene();
#endif
}
#endif
)glsl"
