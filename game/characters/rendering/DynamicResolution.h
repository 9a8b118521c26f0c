/// Dynamic resolution: lowers the 3D render scale at once when the GPU misses the target frame time, and raises it slowly
/// when there is headroom. The scale that the player has chosen is the upper limit, and stays as it is.
#pragma once

#include "engine/scene/World.h"

/// The one scale of a world: `world.Get<ResolutionScaler>()`. It moves only while a DynamicResolution is active, and only
/// after Enable: the program calls it for a player, while tests and screenshots keep the full resolution.
class ResolutionScaler : public Service
{
public:
	explicit ResolutionScaler(World& world) : _world(world) {}

	void Enable() { _isEnabled = IsSupportedOnPlatform(); }
	void Disable();
	bool IsEnabled() const { return _isEnabled; }
	/// There is a GPU whose frame times can be read.
	bool IsSupportedOnPlatform() const;
	double GetTargetFramerate() const { return _frameRate; }
	void SetTargetFramerate(double frameRate);
	void ResetScale() { SetNewScale(1); }

	/// Takes one frame's GPU time in milliseconds.
	void Measure(double gpuFrameTime);
	/// 0 is half the size of the screen, 1 the scale that the player has chosen.
	float CurrentScaleFactor() const { return _factor; }

private:
	void SetNewScale(double factor);

	World& _world;
	double _frameRate = 60;
	double _lastGpuTime = 0;
	unsigned _raiseCounter = 0;
	float _factor = 1;
	bool _isEnabled = false;
};

/// Stands on the main camera of scenes with 3D.
class DynamicResolution : public Component
{
	COMPONENT(DynamicResolution)

	void OnFrame() override;
	void OnTeardown() override;

	bool _hasSeenFrame = false;
};
