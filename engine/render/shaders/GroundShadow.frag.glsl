R"glsl(
// The shape of a figure on the ground, softer the farther it reaches.

uniform sampler2D _MainTex;
#define Across material[0]	// from the world to the shape's picture
#define Upwards material[1]
#define ShadowColor material[2]
#define Softness material[3].x
#define Picture material[4]	// where it lies in the common one

float At(vec2 spot)
{
	spot = clamp(spot, vec2(0.01), vec2(0.99));
	return texture(_MainTex, Picture.xy + spot * Picture.zw).r;
}

void main()
{
	vec2 spot = vec2(dot(Across, vec4(worldPlace, 1.0)), dot(Upwards, vec4(worldPlace, 1.0)));
	float step = Softness;
	float sum = At(spot) * 0.25;
	sum += (At(spot + vec2(step, 0.0)) + At(spot - vec2(step, 0.0)) + At(spot + vec2(0.0, step)) + At(spot - vec2(0.0, step))) * 0.125;
	step *= 0.75;
	sum += (At(spot + vec2(step)) + At(spot - vec2(step)) + At(spot + vec2(step, -step)) + At(spot + vec2(-step, step))) * 0.0625;
	vec2 beside = abs(spot - 0.5);
	float inside = clamp((0.5 - max(beside.x, beside.y)) * 20.0, 0.0, 1.0);
	result = vec4(ShadowColor.rgb, ShadowColor.a * sum * inside);
}
)glsl"
