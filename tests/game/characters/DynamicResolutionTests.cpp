#include "engine/render/Renderer.h"
#include "game/characters/rendering/DynamicResolution.h"
#include "game/core/Host.h"

#include <gtest/gtest.h>

namespace
{

/// Draws nothing, and says that it took as long as the test wants.
class TimedRenderer : public Renderer
{
public:
	using Renderer::Renderer;
	bool IsDrawing() const override { return true; }
	void SetGpuTime(float milliseconds) { _times.gpu = milliseconds; }
};

struct SceneWith3D
{
	explicit SceneWith3D(float chosenScale)
	{
		auto made = std::make_unique<TimedRenderer>(world);
		renderer = made.get();
		world.Put<Renderer>(std::move(made));
		renderer->SetActiveQuality({ .renderScale = chosenScale });
		Open("Lobby");
	}
	void Open(const std::string& scene)
	{
		if (camera != nullptr)
			camera->DestroyNow();
		camera = &world.Create(scene);
		camera->Add<DynamicResolution>();
	}
	float ScaleAfter(int frames, float gpuTime)
	{
		renderer->SetGpuTime(gpuTime);
		for (int i = 0; i < frames; ++i)
			world.Step(1.0f / 60);
		return renderer->RenderScale();
	}

	World world;
	TimedRenderer* renderer = nullptr;
	Object* camera = nullptr;
};

} // namespace

TEST(DynamicResolution, MovesOnlyBelowThePlayersOption)
{
	for (const float option : { 0.75f, 1.0f, 1.5f })
	{
		SCOPED_TRACE(option);
		SceneWith3D scene(option);
		EXPECT_EQ(scene.ScaleAfter(60, 100), option) << "nobody has enabled it";
		scene.world.Get<ResolutionScaler>().Enable();
		EXPECT_EQ(scene.ScaleAfter(60, 5), option);
		scene.ScaleAfter(1, 300);
		EXPECT_EQ(scene.ScaleAfter(200, 5), option) << "after a single long frame";

		EXPECT_EQ(scene.ScaleAfter(300, 40), 0.5f);
		EXPECT_EQ(scene.renderer->ActiveQuality().renderScale, option);
		scene.Open("Battle");
		scene.ScaleAfter(600, 5);
		scene.Open("Battle");
		EXPECT_GT(scene.ScaleAfter(600, 5), 0.5f);
		scene.Open("Battle");
		EXPECT_EQ(scene.ScaleAfter(1, 5), option) << "the GPU is fast again";

		scene.ScaleAfter(300, 40);
		scene.camera->DestroyNow();
		EXPECT_EQ(scene.ScaleAfter(1, 40), option) << "pages without a scene are sharp";
	}
}

TEST(DynamicResolution, ASlowMachineSeesOneChangeAndOnlyInItsFirstScene)
{
	SceneWith3D scene(1);
	scene.world.Get<ResolutionScaler>().Enable();
	EXPECT_EQ(scene.ScaleAfter(15, 28), 0.5f) << "before the curtain is up";
	// Cheaper now, and sometimes even in time: no reason to swing.
	for (int i = 0; i < 20; ++i)
		EXPECT_EQ(scene.ScaleAfter(100, i % 2 == 0 ? 12 : 18), 0.5f);
	for (const char* next : { "Battle", "Lobby", "Battle" })
	{
		scene.Open(next);
		for (int frame = 0; frame < 200; ++frame)
			ASSERT_EQ(scene.ScaleAfter(1, 12), 0.5f) << next << ", frame " << frame;
	}
}

TEST(DynamicResolution, HoldsThePlayersFrameRate)
{
	SceneWith3D scene(1);
	scene.world.Get<ResolutionScaler>().Enable();
	scene.world.Get<Host>().SetFrameRate(30);
	EXPECT_EQ(scene.ScaleAfter(120, 25), 1);
	scene.world.Get<Host>().SetFrameRate(60);
	EXPECT_LT(scene.ScaleAfter(120, 25), 1);
}
