/*
 * Checks how the render scale follows the GPU's time, with a renderer that reports whatever time
 * the test sets. SceneWith3D hands that renderer to a world, sets the player's scale and opens a
 * scene whose camera carries DynamicResolution. ScaleAfter sets a GPU time, steps the world at 60
 * frames per second and returns the resulting scale. The scale carries over from one call to the
 * next, so the order of calls within a test matters.
 */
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
		// The world takes ownership below, so the plain pointer has to be taken before the move.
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
		// All three options end at the same 0.5, so the lower limit does not depend on the option.
		EXPECT_EQ(scene.ScaleAfter(2, 100), 0.5f);
		EXPECT_EQ(scene.renderer->ActiveQuality().renderScale, option);
		EXPECT_EQ(scene.ScaleAfter(6000, 5), option) << "the GPU is fast again";

		scene.ScaleAfter(2, 100);
		scene.camera->DestroyNow();
		EXPECT_EQ(scene.ScaleAfter(1, 40), option) << "pages without a scene are sharp";
	}
}

TEST(DynamicResolution, FallsAtOnceByWhatIsMissingAndRisesInSmallSteps)
{
	constexpr float kBudget = 1000.0f / 60, kLargestStep = 0.0175f;
	SceneWith3D scene(1);
	scene.world.Get<ResolutionScaler>().Enable();
	EXPECT_EQ(scene.ScaleAfter(1, 1.4f * kBudget), 1) << "the first frame measures nothing";
	// Half of the overrun comes off: 1.4 budgets cost 0.2, then 1.2 budgets cost another 0.1, from
	// 0.8 to 0.7.
	EXPECT_NEAR(scene.ScaleAfter(1, 1.4f * kBudget), 0.8f, 0.001f);
	EXPECT_NEAR(scene.ScaleAfter(1, 1.2f * kBudget), 0.7f, 0.001f);
	float last = scene.ScaleAfter(1, 0.2f * kBudget);
	int rises = 0;
	for (int frame = 0; frame < 600; ++frame)
	{
		const float scale = scene.ScaleAfter(1, 0.2f * kBudget);
		EXPECT_LE(scale - last, kLargestStep + 0.0001f);
		rises += scale > last;
		last = scale;
	}
	EXPECT_EQ(rises, 5) << "one in 120 frames of comfort";
	last = scene.ScaleAfter(1, 0.9f * kBudget);
	EXPECT_LT(last, 0.75f) << "the time has grown by more than is left";
	EXPECT_EQ(scene.ScaleAfter(600, 0.95f * kBudget), last) << "no headroom, no rise";
}

TEST(DynamicResolution, HoldsThePlayersFrameRate)
{
	SceneWith3D scene(1);
	scene.world.Get<ResolutionScaler>().Enable();
	scene.world.Get<Host>().SetFrameRate(30);
	// 25 ms fit into the 33.3 ms of 30 frames per second, but not into the 16.7 ms of 60.
	EXPECT_EQ(scene.ScaleAfter(120, 25), 1);
	scene.world.Get<Host>().SetFrameRate(60);
	EXPECT_LT(scene.ScaleAfter(120, 25), 1);
}
