R"glsl(
// Brings vertices to the screen, for everything: models, sprites, particles, the 2D kit and whole pictures.
//
// Software rendering pays dearly for every number that a pixel looks up in a list. So what a whole surface has in common
// arrives here, and goes on to the pixels by the corners of their triangle, which costs next to nothing.

uniform vec4 place[22];
#define ToScreen mat4(place[0], place[1], place[2], place[3])
#define World mat4(place[4], place[5], place[6], place[7])
#define ShadowMatrix mat4(place[8], place[9], place[10], place[11])
#define MainPicture place[12]	// scale and offset of the main texture
#define OutlineSize place[13]	// a pixel across and upwards; the line's pixels at a distance of 1, and the fewest
#define HairWay place[13]	// from a face to the hair that shades it; how soft the shadow is
#define HairDepth place[19].zw
#define LightWay place[14]	// towards the main light; fog by distance
#define SurfaceColor place[15]
#define Value(i) place[16 + i]	// each shader has a use of its own for these four
#define Fog place[20]	// colour and where it starts
#define Eye place[21].xyz

in vec4 vertex;
in vec3 normal;
in vec4 colour;
in vec2 uv0;
in vec2 uv1;

out vec2 uv;
out vec4 tint;
flat out vec4 value0;
flat out vec4 value1;
flat out vec4 value2;
flat out vec4 value3;
#ifdef LIT
out vec3 skyLight;
out vec3 sunLight;
#endif
#ifdef SECOND_UV
out vec2 secondUv;
#endif
#ifdef SURFACE
out vec3 worldPlace;
out vec3 worldNormal;
out vec3 toEye;
flat out vec4 lightWay;
flat out vec4 fog;
#endif
#ifdef SHADOWED
out vec3 shadowPlace;
#endif
#if defined(HAIR_SHADOW) || defined(HAIR_MASK)
out float hairDepth;
#endif
#ifdef HAIR_SHADOW
out vec2 hairPlace;
flat out vec2 hairSoftness;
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
	gl_Position = ToScreen * vec4(vertex.xyz, 1.0);
	uv = uv0 * MainPicture.xy + MainPicture.zw;
#ifdef LIT
	// Made for each corner only: these surfaces fill the screen.
	vec3 facing = normalize(mat3(World) * normal);
	skyLight = Value(0).rgb * (0.85 + 0.15 * facing.y);
	sunLight = Value(1).rgb * (max(dot(facing, LightWay.xyz), 0.0) * 0.62);
#endif
#ifdef SURFACE
	worldPlace = (World * vec4(vertex.xyz, 1.0)).xyz;
	worldNormal = mat3(World) * normal;
	toEye = Eye - worldPlace;
	lightWay = LightWay;
	fog = Fog;
#endif
#ifdef SHADOWED
	// Pushed out along the surface, so that it does not shade itself.
	shadowPlace = (ShadowMatrix * vec4(worldPlace + normalize(worldNormal) * 0.03, 1.0)).xyz * 0.5 + 0.5;
#endif
#if defined(HAIR_SHADOW) || defined(HAIR_MASK)
	hairDepth = dot(gl_Position.zw, HairDepth);
#endif
#ifdef HAIR_SHADOW
	hairPlace = (gl_Position.xy + HairWay.xy) * vec2(1.0, sign(HairWay.w));
	hairSoftness = HairWay.zw;
#endif
#ifdef OUTLINE
	vec2 outwards = (ToScreen * vec4(normal, 0.0)).xy;
	float pixels = clamp(OutlineSize.z / max(gl_Position.w, 0.001), OutlineSize.w, 4.0 * OutlineSize.w);
	gl_Position.xy += normalize(outwards / OutlineSize.xy + vec2(0.00001)) * OutlineSize.xy * gl_Position.w * pixels * colour.a;
	gl_Position.z += 0.0004 * gl_Position.w;
#endif
#endif
	tint = SurfaceColor;
#if defined(COLORED) && defined(TOON)
	tint.rgb *= colour.rgb;	// the rest of it is the outline's width
#elif defined(COLORED)
	tint *= colour;
#endif
	value0 = Value(0);
	value1 = Value(1);
	value2 = Value(2);
	value3 = Value(3);
	gl_Position.w += place[21].w;	// always 0; the whole list has to be read, see WithFinalMain
#ifdef SECOND_UV
	secondUv = uv1;
#endif
#ifdef CLIPPED
	panelPlace = (vertex.xy - Value(0).xy) * Value(0).zw;	// -1 to 1 inside
#endif
}
)glsl"
