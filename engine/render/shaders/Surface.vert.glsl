R"glsl(
// Brings vertices to the screen, for everything: models, sprites, particles, the 2D kit and whole pictures.
//
// Software rendering pays dearly for every number that a pixel looks up in a list. So what a whole surface has in common
// arrives here, and goes on to the pixels by the corners of their triangle, which costs next to nothing.

uniform vec4 vertexUniforms[24];	// struct VertexUniforms explains them
#define Matrix(i) mat4(vertexUniforms[i], vertexUniforms[i + 1], vertexUniforms[i + 2], vertexUniforms[i + 3])
#define ToScreen Matrix(0)
#define World Matrix(4)
#define ShadowMatrix Matrix(8)
#define MainPicture vertexUniforms[12]
#define OutlineSize vertexUniforms[13]
#define HairWay vertexUniforms[14]
#define HairDepth vertexUniforms[15].xy
#define LightWay vertexUniforms[16]
#define SurfaceColor vertexUniforms[17]
#define Value(i) vertexUniforms[18 + i]
#define OutlineDepth Value(1).x	// in an outline, in metres
#define Fog vertexUniforms[22]
#define Eye vertexUniforms[23].xyz
#define AlwaysZero vertexUniforms[23].w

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
	gl_Position = vec4(vertex.x, vertex.y * ToScreen[1].y, 1.0, 1.0);
#else
	gl_Position = vec4(vertex.x, vertex.y * ToScreen[1].y, 0.0, 1.0);	// -1 where textures are upside down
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
	gl_Position.z += (gl_Position.w - gl_Position.z) * OutlineDepth / (gl_Position.w + OutlineDepth);	// away from the eye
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
	gl_Position.w += AlwaysZero;	// the whole array has to be read, see WithFinalMain
#ifdef SECOND_UV
	secondUv = uv1;
#endif
#ifdef CLIPPED
	panelPlace = (vertex.xy - Value(0).xy) * Value(0).zw;	// -1 to 1 inside
#endif
}
)glsl"
