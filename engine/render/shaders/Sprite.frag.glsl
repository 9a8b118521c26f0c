R"glsl(
// Particles, ribbons and pictures in the world.

uniform sampler2D _MainTex;

void main()
{
	result = texture(_MainTex, uv) * tint;
}
)glsl"
