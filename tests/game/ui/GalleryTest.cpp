/*
 * Steps a rendered gallery scene by hand and turns what it draws into PNG files, with a few checks
 * along the way. Every test begins with Open, which builds the world from the prefab and fills the
 * pointers that the helpers and tests use. Time passes only as the world is stepped, through Run
 * or directly, so a picture shows a chosen moment. Sheet reads the screen after such steps and
 * joins its crops when saved.
 */
#include "engine/animation/AnimationController.h"
#include "engine/animation/FigureView.h"
#include "engine/asset/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/device/Window.h"
#include "engine/render/OgreRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Template.h"
#include "engine/task/InlineWorkers.h"
#include "engine/widget/UIEvents.h"
#include "game/demo/GalleryPages.h"
#include "game/services/GameContent.h"
#include "tests/support/model/NullPorts.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

/// Clicks through the gallery scene and leaves pictures in build/shots, with sheets of all figures and effects.
class GalleryScene : public testing::Test
{
protected:
	static constexpr float kStep = 1.0f / 30;

	// The renderer takes its size from the window, so the window comes first. The stage is part of
	// the prefab and can only be looked up once that is built.
	void Open(int width = 1280, int height = 720)
	{
		window = std::make_unique<Window>(WindowSettings{ .width = width, .height = height, .waitsForScreen = false });
		world = std::make_unique<World>();
		world->Put<Renderer>(std::make_unique<OgreRenderer>(*world, window->Width(), window->Height()));
		world->Put(std::make_unique<Assets>(*world, AssetFolders{ .packaged = DRAVIX_BUILD_DIR "/game/packaged" }));
		world->Get<Assets>().Initialize();
		world->Get<GameContent>();
		events = &world->Get<UIEvents>();
		world->Get<Assets>().Load<Template>("Scene/Gallery.prefab")->Build(*world);
		stage = world->FindFirst<GalleryStage>();
		Run(0.3f);
	}
	void SetUp() override
	{
		if (std::getenv("DISPLAY") == nullptr)
			GTEST_SKIP() << "Drawing needs a display.";
	}
	// The world holds the renderer made for the window, so it goes first. This also runs after a
	// skipped SetUp, when both pointers are still empty.
	void TearDown() override
	{
		world.reset();
		window.reset();
	}
	void Run(float seconds)
	{
		// Rounds up to whole steps: 0.25 seconds take eight steps of 1/30.
		for (float time = 0; time < seconds; time += kStep)
			world->Step(kStep);
	}
	void Press(const std::string& name, float seconds = 0.2f)
	{
		events->Press(name);
		Run(seconds);
	}
	static std::string File(const std::string& name)
	{
		const std::string folder = DRAVIX_SOURCE_DIR "/build/shots";
		std::filesystem::create_directories(folder);
		return folder + "/gallery-" + name + ".png";
	}
	void Shoot(const std::string& name) { EXPECT_TRUE(world->Get<Renderer>().SaveScreenshot(File(name))); }

	/// Small pictures side by side, cut out of the middle of the screen.
	class Sheet
	{
	public:
		Sheet(GalleryScene& test, int columns) : _test(test), _columns(columns) {}
		// Save lays out all pictures by the size of the last one, so the window must keep its
		// size. At 480 by 360 the crop is 288 wide and starts at x = 96.
		void Add()
		{
			const TexturePtr screen = _test.world->Get<Renderer>().ReadScreen();
			_height = screen->Height();
			_width = _height * 4 / 5;
			_pictures.push_back(screen->Cut((screen->Width() - _width) / 2, 0, _width, _height));
		}
		void Save(const std::string& name) const
		{
			// Rounded up, so that a last row that is not full gets its place: 23 pictures in 10
			// columns need 3 rows.
			const int rows = (static_cast<int>(_pictures.size()) + _columns - 1) / _columns;
			Texture all(_width * _columns, _height * rows);
			for (std::size_t i = 0; i < _pictures.size(); ++i)
				all.SetPixels(static_cast<int>(i) % _columns * _width, static_cast<int>(i) / _columns * _height, _width, _height,
					_pictures[i]->Pixels());
			std::ofstream(File(name), std::ios::binary) << all.ToPng();
		}

	private:
		GalleryScene& _test;
		int _columns;
		int _width = 0;
		int _height = 0;
		std::vector<TexturePtr> _pictures;
	};

	InlineWorkers workers;
	NullPorts ports;
	std::unique_ptr<Window> window;
	std::unique_ptr<World> world;
	UIEvents* events = nullptr;
	GalleryStage* stage = nullptr;
};

TEST_F(GalleryScene, CanBeClickedThrough)
{
	Open();
	Shoot("figures");
	Press("kFigures/Momo");
	Press("kStates/BattleIdle", 0.4f);
	EXPECT_EQ(stage->Controller()->Current().name, "BattleIdle");
	EXPECT_EQ(stage->Figure().model, "Model/109_momo.model");
	stage->SetZoom(1);
	Run(0.9f);
	Shoot("face");

	Press("EffectsTab");
	Press("kEffects/HitCritical", 0.1f);
	EXPECT_GT(world->FindAll<ParticleSystem>().size(), 3U);
	Shoot("effects");

	Press("TimelineTab");
	EXPECT_FALSE(stage->Owner().IsActive());
	for (const float time : { 1.0f, 2.6f, 3.8f, 4.95f, 6.0f, 9.0f })
	{
		TimelinePlayer& player = *world->FindFirst<TimelinePlayer>();
		// Goes in steps of 0.1 until 0.3 seconds before the mark, then in steps of 1/30, so the
		// picture lands close to it.
		while (player.Time() < time)
			world->Step(player.Time() < time - 0.3f ? 0.1f : kStep);
		Shoot("timeline-" + std::to_string(static_cast<int>(time)));
	}

	Press("WidgetsTab");
	EXPECT_THROW(events->Press("EffectsTab"), std::runtime_error) << "the widgets cover it";
	Press("ToFiguresBtn");
	EXPECT_TRUE(stage->Owner().IsActive());
	EXPECT_NO_THROW(events->Press("EffectsTab"));
}

TEST_F(GalleryScene, EveryFigureFromAllSides)
{
	Open(640, 480);
	world->Find("UI Camera")->SetActive(false);
	Sheet sheet(*this, 9);
	for (const std::string& model : world->FindFirst<GalleryFigures>()->models)
	{
		stage->ShowFigure(model);
		// One side, the opposite side, then the first again from close up. With the turn after the
		// loop this makes four half turns, so the next figure starts facing the same way.
		for (const float zoom : { 0.0f, 0.0f, 1.0f })
		{
			stage->SetZoom(zoom);
			stage->Settle();
			Run(2 * kStep);
			sheet.Add();
			stage->Turn(180);
		}
		stage->Turn(180);
	}
	sheet.Save("figures-all");
}

TEST_F(GalleryScene, EveryFigureInEveryState)
{
	Open(480, 360);
	world->Find("UI Camera")->SetActive(false);
	for (const std::string& model : world->FindFirst<GalleryFigures>()->models)
	{
		stage->ShowFigure(model);
		Sheet sheet(*this, 10);
		for (const ClipPtr& clip : stage->Controller()->GetController()->clips)
		{
			stage->Controller()->Play(clip->name, 0, clip->loops ? 0.3f : 0.45f);
			stage->Settle();
			world->Step(kStep);
			sheet.Add();
		}
		sheet.Save("states-" + model);
	}
}

TEST_F(GalleryScene, EveryEffect)
{
	Open(480, 360);
	Press("EffectsTab");
	Press("kEffects/Embers");
	Object& screens = *world->Find("UI Camera");
	Sheet sheet(*this, 8);
	for (const GalleryEffect& effect : world->FindFirst<GalleryEffects>()->effects)
	{
		screens.SetActive(true);
		events->Press("kEffects/" + effect.name);
		screens.SetActive(false);
		Run(0.1f);
		sheet.Add();
		// Each effect gets two pictures, about 0.1 and 0.8 seconds after its press, so a row of
		// eight holds four effects.
		Run(0.7f);
		sheet.Add();
	}
	sheet.Save("effects-all");
}
