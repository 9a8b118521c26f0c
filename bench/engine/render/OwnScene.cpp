/*
 * Builds the battle out of the engine's own objects and advances it frame by frame. The
 * constructor puts a renderer into the world, then adds cameras, figures, sparks and panels; Frame
 * afterwards turns the bones and steps the world. It reaches the bones through pointers that
 * AddFigures stored. The panels are no objects of the world: their canvas calls come straight from
 * the renderer, which therefore has to exist first.
 */
#include "SceneData.h"
#include "Scenes.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/OgreRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SkinnedRenderer.h"

class OwnScene : public BenchScene
{
public:
	OwnScene(int width, int height, bool withPostEffects)
	{
		auto made = std::make_unique<OgreRenderer>(_world, width, height);
		// Taken before the move, which leaves made empty. The world owns the renderer from then
		// on.
		_renderer = made.get();
		_world.Put<Renderer>(std::move(made));
		AddCameras(withPostEffects);
		AddFigures();
		AddEffects();
		AddPanels();
	}

	void Frame(float time) override
	{
		for (int figure = 0; figure < kFigures; ++figure)
			for (int bone = 0; bone < kBones; ++bone)
				_bones[figure][bone]->SetLocalRotation(AxisAngle(kForward, Bend(figure, bone, time)));
		// The bones are posed from the absolute time, while the world advances by a fixed sixtieth
		// whatever time says.
		_world.Step(1 / 60.0f);
	}

private:
	void AddCameras(bool withPostEffects)
	{
		Camera& camera = _world.Create("Camera").Add<Camera>();
		camera.Owner().SetTag("MainCamera");
		camera.Owner().SetPosition({ 0, 3, -7 });
		camera.Owner().LookAt({ 0, 0.8f, 1 });
		camera.fieldOfView = 45;
		camera.hasPostEffects = withPostEffects;
		camera.clearMode = eClearMode::Color;
		camera.background = { 0.5f, 0.7f, 0.9f, 1 };
		Camera& ui = _world.Create("UI").Add<Camera>();
		ui.isOrthographic = true;
		// Half of 720: with the camera at (640, 360) the view spans 0 to 720 upwards, so a unit is
		// a pixel, as QuadsOfPanel expects.
		ui.orthographicSize = 360;
		ui.cullingMask = 1u << 5;
		ui.clearMode = eClearMode::Depth;
		ui.order = 1;
		ui.Owner().SetPosition({ 640, 360, -5 });
		camera.cullingMask = ~ui.cullingMask;

		Light& light = _world.Create("Light").Add<Light>();
		light.Owner().SetRotation(FromEuler({ 50, 30, 0 }));
		light.castsShadows = true;
		MeshRenderer& ground = _world.Create("Ground").Add<MeshRenderer>();
		ground.SetMesh(Mesh::Plane(60, 60));
		ground.SetSharedMaterial(std::make_shared<Material>("Lit"));
	}

	void AddFigures()
	{
		const FigureData data;
		ModelMesh mesh;
		for (const FigureVertex& vertex : data.vertices)
		{
			ModelVertex& added = mesh.vertices.emplace_back(ModelVertex{ vertex.position, vertex.normal, vertex.uv });
			added.bones[0] = static_cast<std::uint8_t>(vertex.bones[0]);
			added.bones[1] = static_cast<std::uint8_t>(vertex.bones[1]);
			// Rounds down, so 0.5 becomes 127. The second weight takes the rest, 128, which keeps
			// the sum at exactly 255.
			added.weights[0] = static_cast<std::uint8_t>(vertex.weight * 255);
			added.weights[1] = static_cast<std::uint8_t>(255 - added.weights[0]);
		}
		mesh.indices = data.indices;
		for (int bone = 0; bone < kBones; ++bone)
		{
			const Vec3 place =
				data.roots[bone / kBonesOfLimb] + Vec3(0, FigureData::kBoneLength * static_cast<float>(bone % kBonesOfLimb), 0);
			// The joints start unrotated, so undoing the bind pose is a mere shift. Bone 13 is the
			// fourth of limb 1 and sits 0.1 + 3 * 0.1 = 0.4 high, which gives -0.4 in y.
			mesh.bones.emplace_back().inverseBind[3] = Vec4(-place, 1);
		}
		const auto shared = std::make_shared<Mesh>(std::move(mesh));
		const auto material = std::make_shared<Material>("DravixToon");
		material->SetColor("_BaseColor", { 0.9f, 0.6f, 0.5f, 1 });
		for (int figure = 0; figure < kFigures; ++figure)
		{
			Object& root = _world.Create("Figure");
			root.SetPosition(PlaceOfFigure(figure));
			SkinnedRenderer& skin = root.Add<SkinnedRenderer>();
			skin.SetMesh(shared);
			skin.SetSharedMaterial(material);
			skin.receivesShadows = false; // only the ground does, here and there
			for (int bone = 0; bone < kBones; ++bone)
			{
				const bool isRoot = bone % kBonesOfLimb == 0;
				// Bones 0, 10, 20 and so on hang from the figure, the others from the bone before,
				// which this loop has already made.
				Object& joint = (isRoot ? root : *_bones[figure][bone - 1]).AddChild("Bone");
				joint.SetLocalPosition(isRoot ? data.roots[bone / kBonesOfLimb] : Vec3(0, FigureData::kBoneLength, 0));
				_bones[figure][bone] = &joint;
				// Must follow the order of mesh.bones, since the vertices name their bones by
				// index.
				skin.bones.emplace_back(joint);
			}
		}
	}

	void AddEffects()
	{
		for (int i = 0; i < kParticleSystems; ++i)
		{
			ParticleSystem& sparks = _world.Create("Sparks").Add<ParticleSystem>();
			// Systems 0 to 7 take one figure each, 8 to 15 sit 0.3 higher, and 16 to 19 sit 0.6
			// higher at the first four figures.
			sparks.Owner().SetPosition(PlaceOfFigure(i % kFigures) + Vec3(0, 0.3f * static_cast<float>(i / kFigures), -0.5f));
			sparks.Owner().SetRotation(FromEuler({ -90, 0, 0 }));
			sparks.rate = 50;
			sparks.size = { 0.1f, 0.1f };
			sparks.Simulate(1);
		}
	}

	void AddPanels()
	{
		const auto atlas = std::make_shared<Texture>(256, 256);
		atlas->SetPixels(std::vector<std::uint8_t>(256 * 256 * 4, 200));
		// Call 5 holds the letters of panel 2 with queue 3005, right after its pictures with 3004.
		for (int i = 0; i < kPanels * 2; ++i)
		{
			const bool letters = i % 2 == 1;
			std::vector<CanvasVertex> vertices;
			std::vector<std::uint32_t> indices;
			for (const PanelQuad& quad : QuadsOfPanel(i / 2, letters))
			{
				const auto first = static_cast<std::uint32_t>(vertices.size());
				const Rect& place = quad.place;
				const Rect& uv = quad.uv;
				vertices.push_back({ { place.x, place.y, 0 }, { uv.x, uv.Top() }, quad.color });
				vertices.push_back({ { place.x, place.Top(), 0 }, { uv.x, uv.y }, quad.color });
				vertices.push_back({ { place.Right(), place.Top(), 0 }, { uv.Right(), uv.y }, quad.color });
				vertices.push_back({ { place.Right(), place.y, 0 }, { uv.Right(), uv.Top() }, quad.color });
				// Two triangles a quad: the second quad starts at vertex 4 and adds 4, 5, 6, 4, 6,
				// 7.
				for (const std::uint32_t step : { 0, 1, 2, 0, 2, 3 })
					indices.push_back(first + step);
			}
			_calls.push_back(_renderer->MakeCanvasCall());
			_calls.back()->SetGeometry(vertices, indices);
			_calls.back()->SetPicture(atlas, letters ? eCanvasEffect::Text : eCanvasEffect::Picture);
			_calls.back()->SetQueue(3000 + i);
		}
	}

	World _world;
	OgreRenderer* _renderer = nullptr;
	Object* _bones[kFigures][kBones] = {};
	// Declared after _world, so the calls are destroyed before the world and the renderer that
	// made them.
	std::vector<std::unique_ptr<CanvasCall>> _calls;
};

std::unique_ptr<BenchScene> MakeOwnScene(int width, int height, bool withPostEffects)
{
	return std::make_unique<OwnScene>(width, height, withPostEffects);
}
