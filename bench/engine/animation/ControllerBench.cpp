/*
 * Times one world step of 1/60 s with a group of animated figures: playing one clip, blending two,
 * or with spring bones on top. PathOf gives the bones their paths for both the clips and the
 * figures, which is how a track finds its object. The clips and the world are built before the
 * timed loop, and all figures share one controller.
 */
#include "engine/animation/AnimationController.h"
#include "engine/animation/SpringBones.h"

#include <benchmark/benchmark.h>

#include <cmath>

// Eight figures of 60 bones, each bone turning and a third of them moving, with 15 keys a second.

constexpr int kFigures = 8, kBones = 60;

// The bones form six chains of ten. Bone 23 is "bone20/bone21/bone22/bone23", and bone 30 starts a
// new chain as "bone30".
static std::string PathOf(int bone)
{
	std::string path = "bone" + std::to_string(bone / 10 * 10);
	for (int i = 1; i <= bone % 10; ++i)
		path += "/bone" + std::to_string(bone / 10 * 10 + i);
	return path;
}

static ClipPtr MakeClip(const char* name, float phase)
{
	Clip clip{ name, 1, 30, true };
	for (int bone = 0; bone < kBones; ++bone)
	{
		ClipTrack turn{ PathOf(bone), "", ClipTrack::Rotation };
		ClipTrack move{ PathOf(bone), "", ClipTrack::Position };
		// Sixteen keys, so that both ends of the second have one. 6.28 is nearly a full turn of
		// the sine, so the last key almost meets the first. Adding the bone's number shifts the
		// wave from bone to bone.
		for (int key = 0; key <= 15; ++key)
		{
			const float time = static_cast<float>(key) / 15,
						angle = std::sin(time * 6.28f + phase + static_cast<float>(bone)) * 30;
			const Quat rotation = AxisAngle(kRight, angle);
			turn.times.push_back(time);
			turn.values.insert(turn.values.end(), { rotation.x, rotation.y, rotation.z, rotation.w });
			move.times.push_back(time);
			move.values.insert(move.values.end(), { 0, angle * 0.01f, 0 });
		}
		clip.tracks.push_back(std::move(turn));
		// Keeps the movement of bones 0, 3, 6 and so on, 20 of the 60.
		if (bone % 3 == 0)
			clip.tracks.push_back(std::move(move));
	}
	return std::make_shared<Clip>(std::move(clip));
}

static void AddFigures(World& world)
{
	const ControllerPtr data = MakeController({ MakeClip("Idle", 0), MakeClip("Run", 2) });
	for (int i = 0; i < kFigures; ++i)
	{
		Object& figure = world.Create("figure");
		for (int bone = 0; bone < kBones; ++bone)
		{
			// Parents come before their children in this order, so the look-up of the parent
			// succeeds. For a chain's first bone rfind gives npos, and npos + 1 wraps to 0, so
			// substr returns the whole name.
			const std::string path = PathOf(bone);
			const std::size_t slash = path.rfind('/');
			Object* parent = slash == std::string::npos ? &figure : figure.FindChild(path.substr(0, slash));
			if (figure.FindChild(path) == nullptr)
				parent->AddChild(path.substr(slash + 1));
		}
		figure.Add<AnimationController>().SetController(data);
	}
}

static void Figures(benchmark::State& state)
{
	const bool blending = state.range(0) != 0;
	World world;
	AddFigures(world);
	const std::vector<AnimationController*> figures = world.FindAll<AnimationController>();
	int frame = 0;
	for (auto _ : state)
	{
		// A new fade every 30 frames: "Run" at frame 0, "Idle" at 30, "Run" at 60. Since a fade
		// takes 10 s and the next starts after half a second, none comes to its end and blending
		// never stops.
		if (blending && frame++ % 30 == 0)
			for (AnimationController* figure : figures)
				figure->CrossFadeInSeconds(frame % 60 == 1 ? "Run" : "Idle", 10);
		world.Step(1.0f / 60);
	}
}
BENCHMARK(Figures)->ArgName("blending")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// 18 bones of each figure swing.
static void SwingingFigures(benchmark::State& state)
{
	World world;
	AddFigures(world);
	for (AnimationController* figure : world.FindAll<AnimationController>())
		figure->Owner().Add<SpringBones>().names = { "bone1", "bone2" };
	for (auto _ : state)
		world.Step(1.0f / 60);
}
BENCHMARK(SwingingFigures)->Unit(benchmark::kMicrosecond);
