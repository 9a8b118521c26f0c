/*
 * Plays the states of a controller in layers and poses the figure once a frame. Each layer holds a
 * short queue of playing states: the last is the one that comes, and those before it are being
 * left. A move obeys triggers, advances the queues, starts follow-up states, shows the blended
 * pose and only then calls the events that were passed. The rig and its bindings are made when
 * first needed and are dropped whenever the controller or the bones change.
 */
#include "engine/animation/AnimationController.h"

#include <algorithm>
#include <cmath>

AnimationController::AnimationController() : Mover(eMoveStage::Clips) {}

int AnimationController::LayerCount() const { return static_cast<int>(_layers.size()); }

void AnimationController::SetController(ControllerPtr controller)
{
	if (_rig != nullptr)
		_rig->Apply(_rig->Rest());
	_rig = nullptr;
	_controller = std::move(controller);
	_layers.clear();
	_triggers.clear();
	if (_controller == nullptr)
		return;
	for (const ControllerLayer& data : _controller->layers)
	{
		Layer& layer = _layers.emplace_back();
		layer.weight = data.weight;
		// One place for each state, empty until Bind fills it for a state that plays.
		layer.bindings.resize(data.states.size());
		// A layer whose start state is not found begins with nothing playing and is skipped until
		// something is started on it.
		if (const int start = data.FindState(data.start); start >= 0)
			layer.playing.push_back({ start });
	}
}

void AnimationController::OnLoaded()
{
	if (files.empty())
		return;
	Animation& animation = GetWorld().Get<Animation>();
	std::vector<ClipPtr> clips;
	for (const std::string& file : files)
		for (const ClipPtr& clip : animation.Clips(file))
			clips.push_back(clip);
	SetController(states.empty() ? MakeController(std::move(clips)) : animation.LoadController(states, clips));
}

const ControllerLayer& AnimationController::DataOf(const Layer& layer) const
{
	// The place in _layers is also the place in the controller's data, so this takes only an
	// element of _layers, never a copy.
	return _controller->layers[static_cast<std::size_t>(&layer - _layers.data())];
}

AnimationController::Layer* AnimationController::FindLayer(int layer)
{
	return layer >= 0 && layer < LayerCount() ? &_layers[static_cast<std::size_t>(layer)] : nullptr;
}

const AnimationController::Layer* AnimationController::FindLayer(int layer) const
{
	return const_cast<AnimationController*>(this)->FindLayer(layer);
}

bool AnimationController::Play(std::string_view state, int layer, float normalizedTime)
{
	return Start(state, layer, 0, normalizedTime);
}

bool AnimationController::CrossFade(std::string_view state, float normalizedDuration, int layer, float normalizedOffset)
{
	// The share becomes seconds here: 0.25 of a state whose clip lasts 2 s is a fade of 0.5 s. The
	// state's speed does not count.
	const Layer* found = FindLayer(layer);
	const int index = found != nullptr ? DataOf(*found).FindState(state) : -1;
	return index >= 0 &&
		Start(state, layer, normalizedDuration * DataOf(*found).states[static_cast<std::size_t>(index)].clip->length,
			normalizedOffset);
}

bool AnimationController::CrossFadeInSeconds(std::string_view state, float seconds, int layer, float normalizedOffset)
{
	return Start(state, layer, seconds, normalizedOffset);
}

bool AnimationController::Start(std::string_view state, int index, float fade, float normalizedOffset)
{
	Layer* layer = FindLayer(index);
	const int found = layer != nullptr ? DataOf(*layer).FindState(state) : -1;
	if (found < 0)
		return false;
	Playing next{ found };
	next.time = normalizedOffset * DataOf(*layer).states[static_cast<std::size_t>(found)].clip->length;
	// On an empty layer there is nothing to fade from, so the state is seen in full at once.
	next.fade = layer->playing.empty() ? 0 : fade;
	if (next.fade <= 0)
		layer->playing.clear();
	// Whoever changes its mind many times within one blend does not pay for each: the oldest share is no longer seen.
	constexpr std::size_t kMost = 4;
	// With four in the queue, the first goes and the second becomes the base that SampleLayer
	// shows in full beneath the others.
	if (layer->playing.size() == kMost)
		layer->playing.erase(layer->playing.begin());
	layer->playing.push_back(next);
	return true;
}

void AnimationController::SetTrigger(std::string_view trigger)
{
	// Keeps each name at most once, so a trigger set twice before it is heard starts only one
	// change.
	ResetTrigger(trigger);
	_triggers.emplace_back(trigger);
}

void AnimationController::ResetTrigger(std::string_view trigger) { std::erase(_triggers, trigger); }

void AnimationController::ObeyTriggers()
{
	// A trigger is removed only when some layer really started a state for it. One that fits
	// nowhere, or names a state that does not exist, goes on waiting.
	std::erase_if(_triggers, [&](const std::string& set) {
		bool heard = false;
		for (int i = 0; i < LayerCount(); ++i)
		{
			const ControllerLayer& data = DataOf(_layers[static_cast<std::size_t>(i)]);
			// During a blend the state that comes counts as the present one. The name is a copy,
			// since Start changes the queue it was taken from.
			const std::string now = Next(i).value_or(Current(i)).name;
			for (const ControllerTrigger& trigger : data.triggers)
				if (trigger.name == set && (trigger.from.empty() || trigger.from == now))
				{
					heard |= Start(trigger.to, i, trigger.fade, 0);
					// Only the first fitting entry of a layer is used, but the other layers may
					// still answer the same trigger.
					break;
				}
		}
		return heard;
	});
}

AnimationController::StateInfo AnimationController::Describe(const Layer& layer, const Playing& playing) const
{
	const ControllerState& state = DataOf(layer).states[static_cast<std::size_t>(playing.state)];
	// A clip without length counts as finished, which also avoids a division by zero.
	return { state.name, state.clip->length > 0 ? static_cast<float>(playing.time / state.clip->length) : 1, state.clip };
}

AnimationController::StateInfo AnimationController::Current(int index) const
{
	const Layer* layer = FindLayer(index);
	if (layer == nullptr || layer->playing.empty())
		return {};
	// When A fades to B and C is started before that ends, this gives B and Next gives C; A is
	// still blended but no longer reported.
	return Describe(*layer, layer->playing.size() > 1 ? layer->playing[layer->playing.size() - 2] : layer->playing.back());
}

std::optional<AnimationController::StateInfo> AnimationController::Next(int index) const
{
	const Layer* layer = FindLayer(index);
	if (layer == nullptr || layer->playing.size() < 2)
		return std::nullopt;
	return Describe(*layer, layer->playing.back());
}

void AnimationController::CallEvents(const Clip& clip, double from, double to) const
{
	// Figures of many kinds share these clips, and not each of them cares for every step.
	for (const ClipEvent& event : clip.events)
		if (event.time >= from && event.time < to)
			CallEvent(Owner(), event);
}

void AnimationController::Advance(Layer& layer, float seconds)
{
	const ControllerLayer& data = DataOf(layer);
	for (Playing& playing : layer.playing)
	{
		const ControllerState& state = data.states[static_cast<std::size_t>(playing.state)];
		// Its first frame is its start, however long the frame was in which it began.
		const float passed = std::exchange(playing.isNew, false) ? 0 : seconds;
		playing.time += passed * state.speed;
		// The fade runs on the controller's speed but not on the state's, so a slow state does not
		// lengthen its own blend.
		playing.faded += passed;
	}
	// Once the newest state hides the others, they are dropped and it alone remains.
	while (layer.playing.size() > 1 && layer.playing.back().Share() >= 1)
		layer.playing.erase(layer.playing.begin(), layer.playing.end() - 1);
}

void AnimationController::Move(float seconds)
{
	if (_controller == nullptr)
		return;
	seconds *= speed;
	ObeyTriggers();
	struct Passed
	{
		ClipPtr clip;
		double from, to;
	};
	// Collected first and called after the pose is shown. The shared pointer keeps a clip alive
	// even if an event replaces the controller.
	std::vector<Passed> passed; // by the states that are not being left
	for (std::size_t i = 0; i < _layers.size(); ++i)
	{
		Layer& layer = _layers[i];
		if (layer.playing.empty())
			continue;
		const ControllerState& state = DataOf(layer).states[static_cast<std::size_t>(layer.playing.back().state)];
		const bool hasEvents = !state.clip->events.empty();
		// A state just started does not advance in its first frame, so before equals after and no
		// event is noted. Its event at 0 comes with the frame after, which begins at 0.
		const double before = layer.playing.back().time;
		Advance(layer, seconds);
		const double after = layer.playing.back().time;
		if (hasEvents && after != before)
			passed.push_back({ state.clip, before, after });
		// The reference to the state points into the controller's data, so it survives the change
		// that Start makes to the queue.
		if (!state.next.empty() && after >= state.clip->length)
			Start(state.next, static_cast<int>(i), state.nextFade, 0);
	}
	Show();

	// Last, since an event may do anything, even destroy this figure.
	for (const Passed& way : passed)
	{
		const Clip& clip = *way.clip;
		// Time runs on over the rounds, while events are timed within one. With a length of 2, the
		// way from 5.9 to 6.1 has round 4 and becomes 1.9 to 2.1; the second call then covers 0 to
		// 0.1 of the new round.
		const double round = clip.loops && clip.length > 0 ? std::floor(way.from / clip.length) * clip.length : 0;
		CallEvents(clip, way.from - round, way.to - round);
		if (clip.loops && way.to - round >= clip.length)
			CallEvents(clip, 0, way.to - round - clip.length);
	}
}

void AnimationController::Bind()
{
	if (_rig == nullptr)
	{
		_rig = std::make_unique<Rig>(Owner());
		// Bindings belong to the rig that made them, so a new rig empties them all but keeps one
		// place for each state.
		for (Layer& layer : _layers)
			layer.bindings.assign(layer.bindings.size(), {});
	}
	for (Layer& layer : _layers)
		for (const Playing& playing : layer.playing)
			if (Rig::Binding& binding = layer.bindings[static_cast<std::size_t>(playing.state)]; binding.clip == nullptr)
				binding = _rig->Bind(DataOf(layer).states[static_cast<std::size_t>(playing.state)].clip);
}

/// Blends the states of one layer over what the layers below show, and the result into the pose.
void AnimationController::SampleLayer(const Layer& layer)
{
	Pose& result = _layerPose;
	for (std::size_t i = 0; i < layer.playing.size(); ++i)
	{
		const Playing& playing = layer.playing[i];
		const Rig::Binding& binding = layer.bindings[static_cast<std::size_t>(playing.state)];
		const Clip& clip = *binding.clip;
		Pose& target = i == 0 ? result : _statePose;
		// Starts from what the layers below show, so whatever this clip does not move keeps their
		// pose.
		target = _pose;
		// The remainder is taken in double before the narrowing to float, which would lose
		// fractions of a second after long play.
		const double time = clip.loops && clip.length > 0 ? std::fmod(playing.time, clip.length) : playing.time;
		_rig->Sample(binding, static_cast<float>(time), target);
		if (i > 0)
		{
			// Smooth at both ends: a straight blend would jerk.
			const float share = playing.Share();
			// A share of 0.25 becomes 0.156, 0.5 stays 0.5 and 0.75 becomes 0.844.
			_rig->Blend(result, _statePose, share * share * (3 - 2 * share));
		}
	}
	// At full weight the poses are swapped instead of copied; what is left in the scratch pose is
	// overwritten by the next layer.
	if (layer.weight >= 1)
		std::swap(_pose, result);
	else
		_rig->Blend(_pose, result, layer.weight);
}

void AnimationController::Show()
{
	if (_controller == nullptr)
		return;
	Bind();
	// Each showing is built up from rest, so nothing adds up from frame to frame. A layer of
	// weight 0 is not seen, but Move still advances it and calls its events.
	_pose = _rig->Rest();
	for (const Layer& layer : _layers)
		if (!layer.playing.empty() && layer.weight > 0)
			SampleLayer(layer);
	_rig->Apply(_pose);
}

void AnimationController::Rebind()
{
	// What was moved goes back first, or the new rig would take the present pose for the figure's own.
	if (_rig != nullptr)
		_rig->Apply(_rig->Rest());
	// The next Show makes the new rig, and the states play on from where they are.
	_rig = nullptr;
}

void AnimationController::OnCloned(const Component& original)
{
	const AnimationController& other = static_cast<const AnimationController&>(original);
	// The copy was made from a figure in the middle of a movement, so it is put to rest before its
	// own rig is made. It begins with the start states, not at the original's moment.
	if (other._rig != nullptr)
		other._rig->PutToRest(Owner());
	SetController(other._controller);
}
