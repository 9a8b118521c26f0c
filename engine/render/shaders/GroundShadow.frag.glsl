R"glsl(
// The shape of a figure on the ground. It is small, so that reading it between its pixels already makes it soft.

uniform sampler2D _MainTex;
#define Step value0.xy

void main()
{
	float cover = texture(_MainTex, uv + Step).r + texture(_MainTex, uv - Step).r
		+ texture(_MainTex, uv + vec2(Step.x, -Step.y)).r + texture(_MainTex, uv + vec2(-Step.x, Step.y)).r;
	result = vec4(tint.rgb, tint.a * cover * 0.25);
}
)glsl"
