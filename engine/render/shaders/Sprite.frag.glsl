R"glsl(
// Particles, ribbons and pictures in the world.

uniform sampler2D _MainTex;
uniform sampler2D _SubTex;

void main()
{
	result = texture(_MainTex, uv) * tint;
#ifdef SUB_PICTURE
	result *= texture(_SubTex, (uv - _MainTex_ST.zw) / _MainTex_ST.xy * _SubTex_ST.xy + _SubTex_ST.zw);
#endif
}
)glsl"
