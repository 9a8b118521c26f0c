/// Dynamic resolution: lowers the 3D render scale when the GPU misses the target frame time. Every change can be seen, so it
/// comes as a scene begins, and within a scene there is no way back up: the next one of its kind begins with what this one has
/// taught. The scale that the player has chosen is the upper limit, and stays as it is.
#pragma once

#include "engine/scene/World.h"

#include <map>
#include <string>
#include <vector>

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
	/// Forgets all scenes.
	void SetTargetFramerate(double frameRate);
	void ResetScale() { SetNewScale(1); }

	/// Takes the scale that suited the last scene of that name, or else the last one of any.
	void BeginScene(const std::string& name);
	/// Takes the GPU time of the scene's usual frame, in milliseconds.
	void Measure(double gpuFrameTime);
	/// 0 is half the size of the screen, 1 the scale that the player has chosen.
	float CurrentScaleFactor() const { return _factor; }

private:
	struct Lesson
	{
		float factor = 1;
		double slowest = 0; // its longest frame time at that factor; 0: not measured yet
	};
	void SetNewScale(float factor);

	World& _world;
	double _frameRate = 60;
	std::map<std::string, Lesson> _lessons;
	std::string _scene;
	float _factor = 1;
	bool _isEnabled = false;
};

/// Stands on the main camera of scenes with 3D.
class DynamicResolution : public Component
{
	COMPONENT(DynamicResolution)

	void OnFrame() override;
	void OnTeardown() override;

	std::vector<float> _gpuTimes;
	int _frames = 0;
};
