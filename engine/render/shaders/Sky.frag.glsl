R"glsl(
// Behind everything: colours that change so slowly that the corners of a few squares carry them, or a picture all around.

#ifdef PICTURE
uniform sampler2D _MainTex;
#define Right value0.xyz
#define Up value1.xyz
#define Forward value2.xyz
#define Turn value2.w

void main()
{
	vec2 spot = uv * 2.0 - 1.0;
	vec3 way = normalize(Forward + Right * spot.x - Up * spot.y);
	result = vec4(texture(_MainTex, vec2(atan(way.x, way.z) / 6.2831853 + 0.5 + Turn, acos(clamp(way.y, -1.0, 1.0)) / 3.1415927)).rgb, 1.0);
}
#else
void main()
{
	result = tint;
}
#endif
)glsl"
