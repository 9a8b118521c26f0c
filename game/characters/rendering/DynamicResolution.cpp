#include "game/characters/rendering/DynamicResolution.h"

#include "engine/render/Renderer.h"
#include "game/core/Host.h"

#include <algorithm>

static constexpr float kStep = 0.5f;
static constexpr double kFarTooLate = 1.2;   // times the target frame time: a single step would not be enough
static constexpr double kPriceOfStep = 2.25; // a step up has at most that many times the pixels

static constexpr int kSkipped = 4; // the GPU's clock answers late, for the scene before
static constexpr int kOpening = 40;
// Frames to judge by. An early change hides behind the fade into the scene. Later ones are seen, and need a better reason.
static constexpr std::size_t kFewFrames = 6;
static constexpr std::size_t kManyFrames = 90;

bool ResolutionScaler::IsSupportedOnPlatform() const { return _world.Get<Renderer>().IsDrawing(); }

void ResolutionScaler::Disable()
{
	if (std::exchange(_isEnabled, false) && IsSupportedOnPlatform())
		ResetScale();
}

void ResolutionScaler::SetTargetFramerate(double frameRate)
{
	_frameRate = frameRate;
	_lessons.clear();
	_scene.clear();
	ResetScale();
}

void ResolutionScaler::SetNewScale(float factor)
{
	_factor = Clamp01(factor);
	_world.Get<Renderer>().SetDynamicResolution(_factor);
}

void ResolutionScaler::BeginScene(const std::string& name)
{
	const auto before = _lessons.find(_scene);
	Lesson& lesson = _lessons.try_emplace(name, before != _lessons.end() ? before->second : Lesson()).first->second;
	if (lesson.slowest > 0 && lesson.slowest * kPriceOfStep < 1000 / _frameRate)
		lesson.factor = Clamp01(lesson.factor + kStep);
	lesson.slowest = 0;
	_scene = name;
	SetNewScale(lesson.factor);
}

void ResolutionScaler::Measure(double gpuFrameTime)
{
	Lesson& lesson = _lessons[_scene];
	const double budget = 1000 / _frameRate;
	lesson.slowest = std::max(lesson.slowest, gpuFrameTime);
	if (gpuFrameTime <= budget || _factor == 0)
		return;
	lesson = { .factor = gpuFrameTime > budget * kFarTooLate ? 0 : Clamp01(_factor - kStep) };
	SetNewScale(lesson.factor);
}

static const std::string& SceneOf(const Object& object)
{
	return object.Parent() != nullptr ? SceneOf(*object.Parent()) : object.Name();
}

void DynamicResolution::OnFrame()
{
	ResolutionScaler& scaler = GetWorld().Get<ResolutionScaler>();
	const float gpuTime = GetWorld().Get<Renderer>().Times().gpu;
	if (!scaler.IsEnabled())
		return;
	if (const int frameRate = GetWorld().Get<Host>().FrameRate(); frameRate != scaler.GetTargetFramerate())
	{
		scaler.SetTargetFramerate(frameRate);
		_frames = 0;
	}
	if (_frames++ == 0)
		scaler.BeginScene(SceneOf(Owner()));
	if (_frames <= kSkipped || gpuTime <= 0)
		return;
	_gpuTimes.push_back(gpuTime);
	if (_gpuTimes.size() < (_frames <= kOpening ? kFewFrames : kManyFrames))
		return;
	// The median, for a long frame now and then, such as the first sight of a texture, is no slow GPU.
	const auto middle = _gpuTimes.begin() + static_cast<std::ptrdiff_t>(_gpuTimes.size() / 2);
	std::nth_element(_gpuTimes.begin(), middle, _gpuTimes.end());
	scaler.Measure(*middle);
	_gpuTimes.clear();
}

void DynamicResolution::OnTeardown()
{
	if (ResolutionScaler& scaler = GetWorld().Get<ResolutionScaler>(); scaler.IsEnabled())
		scaler.ResetScale();
}
