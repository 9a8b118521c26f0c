#pragma once

#include "engine/animation/Animation.h"
#include "engine/animation/Controller.h"
#include "engine/animation/Rig.h"

#include <optional>

/// Plays an animation state machine on a figure and cross-fades from one state to the next.
class AnimationController : public Mover
{
public:
	FIELDS(AnimationController, files, states, speed, ignoresTimeScale)

	AnimationController();

	/// Starts with the first state of each layer.
	void SetController(ControllerPtr controller);
	const ControllerPtr& GetController() const { return _controller; }

	/// At once. False when there is no such state.
	bool Play(std::string_view state, int layer = 0, float normalizedTime = 0);
	/// Over a share of the new state's length. The new state starts at `normalizedOffset`.
	bool CrossFade(std::string_view state, float normalizedDuration, int layer = 0, float normalizedOffset = 0);
	bool CrossFadeInSeconds(std::string_view state, float seconds, int layer = 0, float normalizedOffset = 0);

	/// Waits until some state listens to it.
	void SetTrigger(std::string_view trigger);
	void ResetTrigger(std::string_view trigger);

	struct StateInfo
	{
		std::string name;
		float normalizedTime = 0; // 2.5: in the middle of the third round
		ClipPtr clip;
	};
	/// While two states are blended: the one that is left. An empty name when nothing plays.
	StateInfo Current(int layer = 0) const;
	/// While two states are blended: the one that comes.
	std::optional<StateInfo> Next(int layer = 0) const;

	int LayerCount() const;

	/// Looks for all bones again, after some were added or replaced.
	void Rebind();
	/// Shows the present moment now instead of in the next frame.
	void Show();

	float speed = 1; // 0 stands still

	// For templates; models bring their own.
	std::vector<std::string> files; // addresses of .anim files
	std::string states;             // address of a .controller file; without one each clip is a state, and the first begins

protected:
	void Move(float seconds) override;
	void OnLoaded() override;
	void OnCloned(const Component& original) override;

private:
	struct Playing
	{
		int state;
		double time = 0; // seconds of the clip; a lobby may idle for days
		float fade = 0;  // seconds until only this one is seen
		float faded = 0;
		bool isNew = true;

		float Share() const { return faded < fade ? faded / fade : 1; }
	};
	struct Layer
	{
		float weight = 1;
		std::vector<Playing> playing;       // each is blended over the ones before it
		std::vector<Rig::Binding> bindings; // for each state, once it has been played
	};

	const ControllerLayer& DataOf(const Layer& layer) const;
	Layer* FindLayer(int layer);
	const Layer* FindLayer(int layer) const;
	bool Start(std::string_view state, int layer, float fade, float normalizedOffset);
	void ObeyTriggers();
	void Advance(Layer& layer, float seconds);
	void CallEvents(const Clip& clip, double from, double to) const;
	StateInfo Describe(const Layer& layer, const Playing& playing) const;
	void Bind();
	void SampleLayer(const Layer& layer);

	ControllerPtr _controller;
	std::vector<Layer> _layers;
	std::vector<std::string> _triggers;
	std::unique_ptr<Rig> _rig; // made when something is first shown
	Pose _pose;
	Pose _layerPose; // scratch
	Pose _statePose; // scratch
};
