R"glsl(
// Brings vertices to the screen, for everything: models, sprites, particles, the 2D kit and whole pictures.

uniform vec4 place[20];
#define ViewProjection mat4(place[0], place[1], place[2], place[3])
#define World mat4(place[4], place[5], place[6], place[7])
#define ShadowMatrix mat4(place[8], place[9], place[10], place[11])
#define MainPicture place[12]	// scale and offset of the main texture
#define OutlineSize place[13]	// a pixel across and upwards; the line's pixels at a distance of 1, and the fewest

#define LightWay place[14].xyz	// towards the main light

#if defined(SURFACE) && (!defined(PLAIN) || defined(NEAR_LIGHTS) || defined(FOG) || defined(SPECULAR))
#define PLACED	// every pixel has to know where it is and where it faces
#endif

in vec4 vertex;
in vec3 normal;
in vec4 colour;
in vec2 uv0;
in vec2 uv1;

out vec2 uv;
#ifdef COLORED
out vec4 tint;
#endif
#ifdef LIT
out vec2 lights;	// from the sky and from the main light
#endif
#ifdef SECOND_UV
out vec2 secondUv;
#endif
#ifdef PLACED
out vec3 worldPlace;
out vec3 worldNormal;
#endif
#ifdef SHADOWED
out vec3 shadowPlace;
#endif
#ifdef CLIPPED
out vec2 panelPlace;
#endif

void main()
{
#ifdef WHOLE_PICTURE
#ifdef FARTHEST
	gl_Position = vec4(vertex.x, vertex.y * place[0].x, 1.0, 1.0);
#else
	gl_Position = vec4(vertex.x, vertex.y * place[0].x, 0.0, 1.0);	// x: -1 where pictures stand on their head
#endif
	uv = uv0;
#else
	vec4 inWorld = World * vec4(vertex.xyz, 1.0);
	gl_Position = ViewProjection * inWorld;
	uv = uv0 * MainPicture.xy + MainPicture.zw;
#ifdef LIT
	vec3 facing = normalize(mat3(World) * normal);
	lights = vec2(0.85 + 0.15 * facing.y, max(dot(facing, LightWay), 0.0) * 0.62);
#endif
#ifdef PLACED
	worldPlace = inWorld.xyz;
	worldNormal = mat3(World) * normal;
#endif
#ifdef SHADOWED
	// Pushed out along the surface, so that it does not shade itself.
	shadowPlace = (ShadowMatrix * vec4(inWorld.xyz + normalize(mat3(World) * normal) * 0.03, 1.0)).xyz * 0.5 + 0.5;
#endif
#ifdef OUTLINE
	vec2 outwards = (ViewProjection * vec4(mat3(World) * normal, 0.0)).xy;
	float pixels = clamp(OutlineSize.z / max(gl_Position.w, 0.001), OutlineSize.w, 4.0 * OutlineSize.w);
	gl_Position.xy += normalize(outwards / OutlineSize.xy + vec2(0.00001)) * OutlineSize.xy * gl_Position.w * pixels * colour.a;
	gl_Position.z += 0.0004 * gl_Position.w;
#endif
#endif
#ifdef COLORED
	tint = colour;
#endif
	gl_Position.w += place[19].w;	// always 0; the whole list has to be read, see FinalMain
#ifdef SECOND_UV
	secondUv = uv1;
#endif
#ifdef CLIPPED
	panelPlace = vertex.xy;
#endif
}
)glsl"
