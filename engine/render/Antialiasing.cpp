#include "engine/render/Antialiasing.h"

#include <algorithm>

static constexpr int kSkipped = 10; // they upload textures, and the GPU's clock answers a few frames late
static constexpr int kMeasured = 30;
static constexpr float kBudget = 0.7f * 1000 / 60; // milliseconds; the rest is for battles, which are busier than the title
static constexpr float kFiner = 1.5f;
static constexpr float kMostLines = 2160; // a finer picture would fill the memory, and nobody would see it
static constexpr float kMostFigureLines = 1440;

static bool IsProcessor(std::string_view gpuName)
{
	return std::ranges::any_of(
		std::initializer_list<std::string_view>{ "llvmpipe", "softpipe", "swrast", "SwiftShader", "Basic Render" },
		[gpuName](std::string_view name) { return gpuName.find(name) != std::string_view::npos; });
}

Antialiasing::Antialiasing(std::string_view gpuName) : _isSoftware(IsProcessor(gpuName)) {}

void Antialiasing::Measure(float gpuTime)
{
	if (_frames >= kSkipped + kMeasured)
		return;
	_frames = gpuTime > 0 ? _frames + 1 : 0;
	if (_frames <= kSkipped)
		_fastest = gpuTime;
	_fastest = std::min(_fastest, gpuTime); // a single long frame is no slow GPU
	if (_frames < kSkipped + kMeasured)
		return;
	_isFast = _fastest * kFiner * kFiner < kBudget;
	_isSlow = _fastest > kBudget;
}

int Antialiasing::Samples(const Quality& quality) const { return quality.samples == 1 || _isSoftware ? 1 : _isSlow ? 2 : 4; }

float Antialiasing::Supersampling(const Quality& quality, int lines) const
{
	if (quality.samples == 1 || _isSoftware || !_isFast)
		return 1;
	return std::clamp(kMostLines / (static_cast<float>(lines) * quality.renderScale), 1.0f, kFiner);
}

float Antialiasing::FigureScale(const Quality& quality, int lines, bool isInScene) const
{
	if (quality.samples == 1 || !_isSoftware)
		return 1;
	return std::clamp(kMostFigureLines / static_cast<float>(lines), 1.0f, isInScene ? 1.5f : 2.0f);
}
