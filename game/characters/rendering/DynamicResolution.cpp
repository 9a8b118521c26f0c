/*
 * Turns GPU frame times into a scale factor from 0 to 1. In each frame, DynamicResolution first
 * matches the scaler's target rate to the host's, since the budget follows from it, and then
 * passes on the GPU time. Measure lowers the factor at once, but raises it only when a counter has
 * gathered enough good frames. Each change goes through SetNewScale, which starts that counter
 * again.
 */
#include "game/characters/rendering/DynamicResolution.h"

#include "engine/render/Renderer.h"
#include "game/core/Host.h"

static constexpr unsigned kScaleRaiseCounterLimit = 360;
static constexpr unsigned kSmallIncrement = 3;
static constexpr unsigned kBigIncrement = 10;
// Shares of the target frame time
static constexpr double kHeadroomThreshold = 0.06;
static constexpr double kDeltaThreshold = 0.035;
static constexpr double kHeadroomClampMin = 0.1;
static constexpr double kHeadroomClampMax = 0.5;

static constexpr float kScaleIncreaseBasis = 0.035f;
static constexpr float kScaleIncreaseSmallFactor = 0.25f;

bool ResolutionScaler::IsSupportedOnPlatform() const { return _world.Get<Renderer>().IsDrawing(); }

void ResolutionScaler::Disable()
{
	if (std::exchange(_isEnabled, false) && IsSupportedOnPlatform())
		ResetScale();
}

void ResolutionScaler::SetTargetFramerate(double frameRate)
{
	_frameRate = frameRate;
	ResetScale();
}

void ResolutionScaler::SetNewScale(double factor)
{
	_factor = Clamp01(static_cast<float>(factor));
	_raiseCounter = 0;
	_world.Get<Renderer>().SetDynamicResolution(_factor);
}

void ResolutionScaler::Measure(double gpuFrameTime)
{
	const double budget = 1000 / _frameRate;
	// The first measurement has nothing to compare with and counts as no growth.
	const double growth = _lastGpuTime != 0 ? (gpuFrameTime - _lastGpuTime) / budget : 0;
	const double headroom = (budget - gpuFrameTime) / budget;
	_lastGpuTime = gpuFrameTime;
	// Growth beyond the headroom would miss the budget if it went on for another frame. With a
	// budget of 16.7 ms, 20 ms is a headroom of -0.2 and takes 0.2 off the factor; a rise from 12
	// to 15 ms leaves 0.1 but grew by 0.18, and takes off 0.18.
	if (headroom < 0 || growth > headroom)
	{
		SetNewScale(_factor + (headroom < 0 ? headroom : -growth));
		return;
	}
	// 36 falling times reach the limit of 360, or 120 steady ones with enough headroom. Other
	// frames leave the counter as it is.
	if (growth < 0)
		_raiseCounter += kBigIncrement;
	else if (headroom > kHeadroomThreshold && growth < kDeltaThreshold)
		_raiseCounter += kSmallIncrement;
	if (_raiseCounter < kScaleRaiseCounterLimit)
		return;
	// A headroom of 0.3 gives room 0.5, and so a raise of 0.035 * 0.625, about 0.022.
	const auto room = Clamp01(static_cast<float>((headroom - kHeadroomClampMin) / (kHeadroomClampMax - kHeadroomClampMin)));
	SetNewScale(_factor + kScaleIncreaseBasis * Blend(kScaleIncreaseSmallFactor, 1.0f, room));
}

void DynamicResolution::OnFrame()
{
	ResolutionScaler& scaler = GetWorld().Get<ResolutionScaler>();
	const float gpuTime = GetWorld().Get<Renderer>().Times().gpu;
	if (!scaler.IsEnabled())
		return;
	if (const int frameRate = GetWorld().Get<Host>().FrameRate(); frameRate != scaler.GetTargetFramerate())
		scaler.SetTargetFramerate(frameRate);
	if (std::exchange(_hasSeenFrame, true) && gpuTime > 0)
		scaler.Measure(gpuTime);
}

void DynamicResolution::OnTeardown()
{
	// The scaler belongs to the world and outlives this component, so a lowered scale would stay
	// without this.
	if (ResolutionScaler& scaler = GetWorld().Get<ResolutionScaler>(); scaler.IsEnabled())
		scaler.ResetScale();
}
