R"glsl(
// Behind everything: three colours from the ground to the top, or a picture all around.

uniform sampler2D _MainTex;
#define Right material[0]
#define Up material[1]
#define Forward material[2]
#define Top material[3].rgb
#define Horizon material[4].rgb
#define Bottom material[5].rgb
#define Turn material[5].w

void main()
{
	vec2 spot = uv * 2.0 - 1.0;
	vec3 way = normalize(Forward.xyz + Right.xyz * spot.x - Up.xyz * spot.y);
#ifdef PICTURE
	result = vec4(texture(_MainTex, vec2(atan(way.x, way.z) / 6.2831853 + 0.5 + Turn, acos(clamp(way.y, -1.0, 1.0)) / 3.1415927)).rgb, 1.0);
#else
	result = vec4(way.y > 0.0 ? mix(Horizon, Top, sqrt(way.y)) : mix(Horizon, Bottom, min(-way.y * 4.0, 1.0)), 1.0);
#endif
}
)glsl"
