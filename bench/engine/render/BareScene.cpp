/*
 * Draws a reference battle directly with OGRE, for comparison with the time of the game's own
 * frames. The constructor of BareScene starts OGRE in the GL context that is already current and
 * builds everything once: materials first, since the later steps find them by name, then shadow,
 * camera, figures, particles and panels. After that a call of Frame bends the bones for the given
 * time and renders. Showing the result is left to the owner of the window.
 */
#include "SceneData.h"
#include "Scenes.h"

#include <Ogre.h>

// The battle as OGRE's own manual would have it: entities with a skeleton, its particle systems, one shadow texture, and
// programs that do no more than the picture needs.

static const char* const figureVertex = R"(#version 330 core
uniform mat4 worldViewProjection;
uniform mat4 world;
uniform vec2 outline;
in vec4 vertex; in vec3 normal; in vec2 uv0;
out vec2 uv; out vec3 facing; out vec3 place;
void main()
{
	gl_Position = worldViewProjection * vertex;
	vec2 outwards = (worldViewProjection * vec4(normal, 0.0)).xy;
	gl_Position.xy += normalize(outwards + vec2(0.00001)) * outline * gl_Position.w;
	uv = uv0; facing = mat3(world) * normal; place = (world * vertex).xyz;
})";

// Two tones with a narrow soft edge. The light's angle is mapped to 0 to 1, and a surface side-on
// to the light gets 0.5, the middle of the step from 0.42 to 0.58. The bright rim is multiplied by
// lit, so it stays off the dark side.
static const char* const figureFragment = R"(#version 330 core
uniform sampler2D picture;
uniform vec4 eye; uniform vec4 light; uniform vec4 color;
in vec2 uv; in vec3 facing; in vec3 place; out vec4 result;
void main()
{
	vec3 n = normalize(facing), v = normalize(eye.xyz - place);
	float lit = smoothstep(0.42, 0.58, dot(n, light.xyz) * 0.5 + 0.5);
	float rim = smoothstep(0.62, 0.72, 1.0 - max(dot(n, v), 0.0)) * lit;
	result = vec4(texture(picture, uv).rgb * color.rgb * mix(vec3(0.6, 0.55, 0.7), vec3(1.0), lit) + rim * 0.1, 1.0);
})";

static const char* const outlineFragment = R"(#version 330 core
out vec4 result;
void main() { result = vec4(0.15, 0.1, 0.15, 1.0); })";

// Hands on the ground's place in the light's view; the fragment program divides by w.
static const char* const groundVertex = R"(#version 330 core
uniform mat4 worldViewProjection;
uniform mat4 world;
uniform mat4 shadowMatrix;
in vec4 vertex;
out vec4 shadowPlace;
void main() { gl_Position = worldViewProjection * vertex; shadowPlace = shadowMatrix * (world * vertex); })";

// Only z still needs mapping from -1..1 to 0..1, as OGRE's texture matrix does so for x and y.
// Four neighbouring samples add a quarter each: with two of them lit, lit is 0.5 and the ground
// has 0.75 of its full colour.
static const char* const groundFragment = R"(#version 330 core
uniform sampler2D shadow;
in vec4 shadowPlace; out vec4 result;
void main()
{
	vec3 spot = shadowPlace.xyz / shadowPlace.w;
	spot.z = spot.z * 0.5 + 0.5;
	float lit = 0.0;
	for (int i = 0; i < 4; ++i)
		lit += step(spot.z - 0.001, texture(shadow, spot.xy + vec2(i % 2, i / 2) * 0.001).r) * 0.25;
	result = vec4(vec3(0.6, 0.65, 0.6) * (0.5 + 0.5 * lit), 1.0);
})";

// Serves the particles, the panels and the shadow casters alike.
static const char* const flatVertex = R"(#version 330 core
uniform mat4 worldViewProjection;
in vec4 vertex; in vec2 uv0; in vec4 colour;
out vec2 uv; out vec4 tint;
void main() { gl_Position = worldViewProjection * vertex; uv = uv0; tint = colour; })";

static const char* const flatFragment = R"(#version 330 core
uniform sampler2D picture;
in vec2 uv; in vec4 tint; out vec4 result;
void main() { result = texture(picture, uv) * tint; })";

// Writes the depth as 0 to 1, the range to which the ground's program brings spot.z before
// comparing.
static const char* const casterFragment = R"(#version 330 core
out vec4 result;
void main() { result = vec4(gl_FragCoord.z); })";

static const Ogre::String& Group() { return Ogre::ResourceGroupManager::DEFAULT_RESOURCE_GROUP_NAME; }

// The way the light travels, almost of length 1. It steers the shadow alone: the figures are
// shaded by the "light" constant set in MakeMaterials, so a change here needs one there.
static const Ogre::Vector3 kLight(0.32f, -0.77f, -0.56f);

/// OGRE's own view from the light covers all that the camera sees, and leaves a few pixels for each figure. Ours looks at
/// the figures, so this one does, too.
struct ShadowView : Ogre::ShadowCameraSetup
{
	void getShadowCamera(const Ogre::SceneManager*, const Ogre::Camera*, const Ogre::Viewport*, const Ogre::Light*,
		Ogre::Camera* view, size_t) const override
	{
		view->setProjectionType(Ogre::PT_ORTHOGRAPHIC);
		// Eight units across 512 texels make 1/64 of a unit per texel. Figures outside this square
		// cast no shadow.
		view->setOrthoWindow(8, 8);
		view->setNearClipDistance(0.1f);
		view->setFarClipDistance(40);
		// Steps back about 8 units against the light from a point amid the figures, which puts
		// them well between the near and far distances.
		view->getParentSceneNode()->setPosition(Ogre::Vector3(0, 1, -1.25f) - kLight * 8);
		view->getParentSceneNode()->setDirection(kLight, Ogre::Node::TS_WORLD);
	}
};

class BareScene : public BenchScene
{
public:
	BareScene(int width, int height)
	{
		// The log manager must exist before the root, which would otherwise make its own. The last
		// argument keeps the log from being written to a file.
		_log.createLog("", true, false, true);
		_root = std::make_unique<Ogre::Root>("", "", "");
		_root->loadPlugin(DRAVIX_OGRE_PLUGINS "/RenderSystem_GL3Plus");
		_root->loadPlugin(DRAVIX_OGRE_PLUGINS "/Plugin_ParticleFX");
		_root->setRenderSystem(_root->getAvailableRenderers().at(0));
		// Without a window of its own, since the next call wraps the one that the caller has open.
		_root->initialise(false);
		// The first option takes the GL context that is current in this thread, so the caller must
		// have made it so. The second leaves swapping the buffers to the caller.
		const Ogre::NameValuePairList options{ { "currentGLContext", "true" }, { "externalGLControl", "true" } };
		Ogre::RenderWindow* window =
			_root->createRenderWindow("Window", static_cast<unsigned>(width), static_cast<unsigned>(height), false, &options);
		// Has to come before the groups are initialised, which looks through the locations known
		// by then.
		Ogre::ResourceGroupManager::getSingleton().addResourceLocation(
			DRAVIX_OGRE_MEDIA "/ShadowVolume", "FileSystem", "OgreInternal");
		Ogre::ResourceGroupManager::getSingleton().initialiseAllResourceGroups();
		_scene = _root->createSceneManager();

		MakeMaterials();
		MakeShadow();
		MakeCamera(*window);
		MakeFigures();
		MakeEffects();
		// Two objects for each panel: index 5 is panel 2 with the flag true, index 4 the same
		// panel with false.
		for (int i = 0; i < kPanels * 2; ++i)
			MakePanel(i, width, height);
	}

	void Frame(float time) override
	{
		// Sets each angle afresh instead of adding to the last one, so a pose depends on the time
		// alone.
		for (int figure = 0; figure < kFigures; ++figure)
			for (int bone = 0; bone < kBones; ++bone)
				_bones[figure][bone]->setOrientation(
					Ogre::Quaternion(Ogre::Degree(Bend(figure, bone, time)), Ogre::Vector3::UNIT_Z));
		// The particles advance by a fixed 1/60 s, however long the frame really took.
		_root->renderOneFrame(1 / 60.0f);
	}

private:
	using Type = Ogre::GpuProgramType;

	void MakeProgram(const char* name, const char* source, Type type)
	{
		const auto program = Ogre::HighLevelGpuProgramManager::getSingleton().createProgram(name, Group(), "glsl", type);
		program->setSource(source);
		program->load();
	}

	// With a pass given, the name is not used and no material is made. The programs must be set
	// before their parameters are asked for, and each vertex program used here has to declare
	// worldViewProjection.
	Ogre::Pass* MakeMaterial(const char* name, const char* vertex, const char* fragment, Ogre::Pass* pass = nullptr)
	{
		if (pass == nullptr)
			pass = Ogre::MaterialManager::getSingleton().create(name, Group())->getTechnique(0)->getPass(0);
		pass->setVertexProgram(vertex);
		pass->setFragmentProgram(fragment);
		pass->getVertexProgramParameters()->setNamedAutoConstant(
			"worldViewProjection", Ogre::GpuProgramParameters::ACT_WORLDVIEWPROJ_MATRIX);
		return pass;
	}

	void MakeMaterials()
	{
		MakeProgram("figureVertex", figureVertex, Ogre::GPT_VERTEX_PROGRAM);
		MakeProgram("figureFragment", figureFragment, Ogre::GPT_FRAGMENT_PROGRAM);
		MakeProgram("outlineFragment", outlineFragment, Ogre::GPT_FRAGMENT_PROGRAM);
		MakeProgram("groundVertex", groundVertex, Ogre::GPT_VERTEX_PROGRAM);
		MakeProgram("groundFragment", groundFragment, Ogre::GPT_FRAGMENT_PROGRAM);
		MakeProgram("flatVertex", flatVertex, Ogre::GPT_VERTEX_PROGRAM);
		MakeProgram("flatFragment", flatFragment, Ogre::GPT_FRAGMENT_PROGRAM);
		MakeProgram("casterFragment", casterFragment, Ogre::GPT_FRAGMENT_PROGRAM);

		Ogre::TexturePtr atlas = Ogre::TextureManager::getSingleton().createManual(
			"atlas", Group(), Ogre::TEX_TYPE_2D, 256, 256, 0, Ogre::PF_BYTE_RGBA);
		// Every byte is 200, so the picture is a plain grey with an alpha of about 0.78. With the
		// panels' own 0.9 they cover about 0.71 of what lies behind.
		std::vector<std::uint8_t> pixels(256 * 256 * 4, 200);
		atlas->getBuffer()->blitFromMemory(Ogre::PixelBox(256, 256, 1, Ogre::PF_BYTE_RGBA, pixels.data()));

		using Constants = Ogre::GpuProgramParameters;
		Ogre::Pass* figure = MakeMaterial("figure", "figureVertex", "figureFragment");
		figure->getVertexProgramParameters()->setNamedAutoConstant("world", Constants::ACT_WORLD_MATRIX);
		// The figure itself shares the vertex program with its outline, and zero leaves its
		// vertices where they are.
		figure->getVertexProgramParameters()->setNamedConstant("outline", Ogre::Vector2::ZERO);
		figure->getFragmentProgramParameters()->setNamedAutoConstant("eye", Constants::ACT_CAMERA_POSITION);
		figure->getFragmentProgramParameters()->setNamedConstant("light", Ogre::Vector4(0.3f, 0.8f, 0.5f, 0));
		figure->getFragmentProgramParameters()->setNamedConstant("color", Ogre::Vector4(0.9f, 0.6f, 0.5f, 1));
		figure->createTextureUnitState("atlas");
		// A second pass draws the figure again, slightly larger, so a figure costs two draws.
		Ogre::Pass* outline = figure->getParent()->createPass();
		MakeMaterial("", "figureVertex", "outlineFragment", outline);
		// The screen is 2 units wide after projection, so 2 / 1280 is one pixel at that width. The
		// program multiplies by w, which cancels the perspective division and keeps the line
		// equally thin at a distance. Other window sizes need other numbers.
		outline->getVertexProgramParameters()->setNamedConstant("outline", Ogre::Vector2(2.0f / 1280, 2.0f / 720));
		// Drops the front faces. What remains of the larger figure is its back, which shows just
		// around the edge.
		outline->setCullingMode(Ogre::CULL_ANTICLOCKWISE);

		MakeMaterial("caster", "flatVertex", "casterFragment");
		Ogre::Pass* ground = MakeMaterial("ground", "groundVertex", "groundFragment");
		ground->getVertexProgramParameters()->setNamedAutoConstant("world", Constants::ACT_WORLD_MATRIX);
		ground->getVertexProgramParameters()->setNamedAutoConstant("shadowMatrix", Constants::ACT_TEXTURE_VIEWPROJ_MATRIX, 0);
		// OGRE puts the current shadow texture into this unit, so it gets no name.
		Ogre::TextureUnitState* shadow = ground->createTextureUnitState();
		shadow->setContentType(Ogre::TextureUnitState::CONTENT_SHADOW);
		// The ground reaches far beyond the shadow's view. Clamping repeats the border there,
		// where wrapping would repeat the figures' shadows.
		shadow->setTextureAddressingMode(Ogre::TextureUnitState::TAM_CLAMP);

		for (const char* name : { "sparks", "panel" })
		{
			Ogre::Pass* pass = MakeMaterial(name, "flatVertex", "flatFragment");
			pass->createTextureUnitState("atlas");
			// Sparks add their light and are hidden by figures in front of them; panels blend by
			// alpha and ignore depth. Neither writes depth, so they do not cut holes into what is
			// drawn after them.
			pass->setSceneBlending(std::string(name) == "sparks" ? Ogre::SBT_ADD : Ogre::SBT_TRANSPARENT_ALPHA);
			pass->setDepthWriteEnabled(false);
			pass->setCullingMode(Ogre::CULL_NONE);
			pass->setDepthCheckEnabled(std::string(name) == "sparks");
		}
	}

	void MakeShadow()
	{
		// Integrated means that the ground's own program reads the shadow, without an extra pass
		// to darken it.
		_scene->setShadowTechnique(Ogre::SHADOWTYPE_TEXTURE_MODULATIVE_INTEGRATED);
		// A single float channel, as the caster writes depth into red and the ground reads red.
		_scene->setShadowTextureSettings(512, 1, Ogre::PF_FLOAT32_R);
		_scene->setShadowTextureCasterMaterial(Ogre::MaterialManager::getSingleton().getByName("caster"));
		_scene->setShadowCameraSetup(std::make_shared<ShadowView>());
		_scene->setShadowFarDistance(25);
		Ogre::Light* light = _scene->createLight();
		light->setType(Ogre::Light::LT_DIRECTIONAL);
		_scene->getRootSceneNode()->createChildSceneNode()->attachObject(light);
		// The direction belongs to the node, so the light must be attached to one first.
		light->getParentSceneNode()->setDirection(kLight);
	}

	void MakeCamera(Ogre::RenderWindow& window)
	{
		Ogre::Camera* camera = _scene->createCamera("camera");
		Ogre::SceneNode* node = _scene->getRootSceneNode()->createChildSceneNode(Ogre::Vector3(0, 3, 7));
		node->attachObject(camera);
		node->lookAt(Ogre::Vector3(0, 0.8f, -1), Ogre::Node::TS_WORLD);
		camera->setFOVy(Ogre::Degree(45));
		camera->setNearClipDistance(0.1f);
		camera->setAspectRatio(16 / 9.0f);
		window.addViewport(camera)->setBackgroundColour(Ogre::ColourValue(0.5f, 0.7f, 0.9f));

		Ogre::MeshManager::getSingleton().createPlane(
			"ground", Group(), Ogre::Plane(Ogre::Vector3::UNIT_Y, 0), 60, 60, 1, 1, true, 1, 1, 1, Ogre::Vector3::UNIT_Z);
		Ogre::Entity* ground = _scene->createEntity("ground");
		ground->setMaterialName("ground");
		// Keeps the ground out of the shadow texture, so it is compared with the figures' depth
		// and not with its own.
		ground->setCastShadows(false);
		_scene->getRootSceneNode()->createChildSceneNode()->attachObject(ground);
	}

	/// Mirrored, since OGRE's world is right-handed.
	static Ogre::Vector3 Of(const Vec3& place) { return { place.x, place.y, -place.z }; }

	void MakeFigures()
	{
		const FigureData data;
		const auto skeleton = Ogre::SkeletonManager::getSingleton().create("figure", Group(), true);
		for (int i = 0; i < kBones; ++i)
		{
			Ogre::Bone* bone = skeleton->createBone("bone" + std::to_string(i), static_cast<unsigned short>(i));
			// The first bone of a limb stands at its root. The others sit one bone length along
			// the previous bone, which already exists because the numbers ascend.
			const bool isRoot = i % kBonesOfLimb == 0;
			bone->setPosition(isRoot ? Of(data.roots[i / kBonesOfLimb]) : Ogre::Vector3(0, FigureData::kBoneLength, 0));
			if (!isRoot)
				skeleton->getBone(static_cast<unsigned short>(i - 1))->addChild(bone);
		}
		// Stores the present places as the rest pose from which the skin is moved, so all bones
		// must be in place by now.
		skeleton->setBindingPose();

		const auto mesh = Ogre::MeshManager::getSingleton().createManual("figure", Group());
		Ogre::SubMesh& part = *mesh->createSubMesh();
		part.useSharedVertices = false;
		part.vertexData = new Ogre::VertexData();
		part.vertexData->vertexCount = data.vertices.size();
		// Positions and normals share the first buffer, 24 bytes a vertex with the normal at byte
		// 12. The texture coordinates have a buffer of their own, since bending the skeleton does
		// not change them.
		part.vertexData->vertexDeclaration->addElement(0, 0, Ogre::VET_FLOAT3, Ogre::VES_POSITION);
		part.vertexData->vertexDeclaration->addElement(0, 12, Ogre::VET_FLOAT3, Ogre::VES_NORMAL);
		part.vertexData->vertexDeclaration->addElement(1, 0, Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES);
		std::vector<float> moving, fixed;
		for (std::size_t i = 0; i < data.vertices.size(); ++i)
		{
			const FigureVertex& vertex = data.vertices[i];
			// Flipping z turns the direction in which a triangle runs. That is why the indices are
			// read from the back further down: 0, 1, 2 becomes 2, 1, 0.
			const Ogre::Vector3 position = Of(vertex.position), normal = Of(vertex.normal);
			moving.insert(moving.end(), { position.x, position.y, position.z, normal.x, normal.y, normal.z });
			fixed.insert(fixed.end(), { vertex.uv.x, vertex.uv.y });
			// The two weights add up to 1: 0.7 gives 0.7 to the first bone and 0.3 to the second.
			// A weight of 0 is left out, so a vertex with weight 1 has a single bone.
			for (int k = 0; k < 2; ++k)
				if (const float weight = k == 0 ? vertex.weight : 1 - vertex.weight; weight > 0)
					part.addBoneAssignment({ static_cast<unsigned>(i), static_cast<unsigned short>(vertex.bones[k]), weight });
		}
		auto& buffers = Ogre::HardwareBufferManager::getSingleton();
		const auto usage = Ogre::HBU_GPU_ONLY;
		// The last argument keeps a copy in main memory. The vertex programs here know nothing of
		// bones, so OGRE bends the skin on the CPU and has to read the vertices.
		const auto first = buffers.createVertexBuffer(24, data.vertices.size(), usage, true),
				   second = buffers.createVertexBuffer(8, data.vertices.size(), usage, true);
		first->writeData(0, first->getSizeInBytes(), moving.data());
		second->writeData(0, second->getSizeInBytes(), fixed.data());
		part.vertexData->vertexBufferBinding->setBinding(0, first);
		part.vertexData->vertexBufferBinding->setBinding(1, second);
		// The front is where triangles run anticlockwise.
		const std::vector<std::uint32_t> indices(data.indices.rbegin(), data.indices.rend());
		part.indexData->indexBuffer = buffers.createIndexBuffer(Ogre::HardwareIndexBuffer::IT_32BIT, data.indices.size(), usage);
		part.indexData->indexBuffer->writeData(0, indices.size() * 4, indices.data());
		part.indexData->indexCount = data.indices.size();
		// A mesh built by hand has no bounds until they are set, and OGRE uses them to decide
		// whether a figure is in view. They have to hold the bent figure, too.
		mesh->_setBounds(Ogre::AxisAlignedBox(-1, 0, -1, 1, 2, 1));
		Ogre::SkeletonPtr shared = skeleton;
		// Must come before the entities are made, because each takes its own instance of the
		// skeleton from the mesh. So figures can bend differently while they share the vertices.
		mesh->_notifySkeleton(shared);
		mesh->load();

		for (int i = 0; i < kFigures; ++i)
		{
			Ogre::Entity* entity = _scene->createEntity(mesh);
			entity->setMaterialName("figure");
			_scene->getRootSceneNode()->createChildSceneNode(Of(PlaceOfFigure(i)))->attachObject(entity);
			for (int bone = 0; bone < kBones; ++bone)
			{
				// The entity owns the bone; the pointer is kept so that Frame need not look it up.
				_bones[i][bone] = entity->getSkeleton()->getBone(static_cast<unsigned short>(bone));
				// Without this OGRE would put the bone back into its rest pose before it applies
				// animations, and the angles set in Frame would be lost.
				_bones[i][bone]->setManuallyControlled(true);
			}
		}
	}

	void MakeEffects()
	{
		for (int i = 0; i < kParticleSystems; ++i)
		{
			// Room for 1000 particles, though 50 a second that live for one second make about 50
			// at a time.
			Ogre::ParticleSystem* system = _scene->createParticleSystem(1000);
			system->setMaterialName("sparks", Group());
			system->setDefaultDimensions(0.1f, 0.1f);
			Ogre::ParticleEmitter* emitter = system->addEmitter("Point");
			emitter->setEmissionRate(50);
			emitter->setTimeToLive(1);
			emitter->setDirection(Ogre::Vector3::UNIT_Y);
			emitter->setAngle(Ogre::Degree(25));
			emitter->setParticleVelocity(1);
			system->setCastShadows(false);
			// Goes round the figures and starts again 0.3 higher after the last one. The offset is
			// in the game's left-handed coordinates, and Of mirrors the sum.
			const Vec3 place = PlaceOfFigure(i % kFigures) + Vec3(0, 0.3f * static_cast<float>(i / kFigures), -0.5f);
			_scene->getRootSceneNode()->createChildSceneNode(Of(place))->attachObject(system);
		}
	}

	void MakePanel(int index, int width, int height)
	{
		Ogre::ManualObject* panel = _scene->createManualObject();
		// With identity matrices the positions below are already screen coordinates from -1 to 1,
		// whatever the camera does.
		panel->setUseIdentityProjection(true);
		panel->setUseIdentityView(true);
		panel->setRenderQueueGroup(Ogre::RENDER_QUEUE_OVERLAY);
		// The real bounds would be tested against the camera's view, where these coordinates mean
		// nothing, and the panel could vanish.
		panel->setBoundingBox(Ogre::AxisAlignedBox::BOX_INFINITE);
		panel->setCastShadows(false);
		panel->begin("panel", Ogre::RenderOperation::OT_TRIANGLE_LIST, Group());
		unsigned corner = 0;
		for (const PanelQuad& quad : QuadsOfPanel(index / 2, index % 2 == 1))
		{
			for (int i = 0; i < 4; ++i)
			{
				// The corners run from bottom left over top left and top right to bottom right.
				const bool right = i >= 2, top = i == 1 || i == 2;
				// From pixels to -1..1: x = 320 in a width of 1280 gives 640 / 1280 - 1 = -0.5.
				// Calling position starts a new vertex, so its texture coordinate and colour must
				// follow.
				panel->position((right ? quad.place.Right() : quad.place.x) * 2 / static_cast<float>(width) - 1,
					(top ? quad.place.Top() : quad.place.y) * 2 / static_cast<float>(height) - 1, 0);
				// The vertical coordinate is swapped, so the upper corners take the smaller one,
				// as rows of a picture count from the top.
				panel->textureCoord(right ? quad.uv.Right() : quad.uv.x, top ? quad.uv.y : quad.uv.Top());
				panel->colour(1, 1, 1, 0.9f);
			}
			// Indices count through the whole object, hence corner grows by 4 with each quad. All
			// quads lie in one section and are drawn together.
			panel->quad(corner + 3, corner + 2, corner + 1, corner);
			corner += 4;
		}
		panel->end();
		_scene->getRootSceneNode()->createChildSceneNode()->attachObject(panel);
	}

	// Declared before the root, so it is made first and destroyed last, while OGRE may still log.
	Ogre::LogManager _log;
	std::unique_ptr<Ogre::Root> _root;
	// Belongs to the root, as do the things made through it, so nothing here deletes it.
	Ogre::SceneManager* _scene = nullptr;
	Ogre::Bone* _bones[kFigures][kBones] = {};
};

std::unique_ptr<BenchScene> MakeBareScene(int width, int height) { return std::make_unique<BareScene>(width, height); }
