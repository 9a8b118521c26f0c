#pragma once

#include "engine/core/Curve.h"
#include "engine/scene/Call.h"
#include "engine/scene/World.h"

enum class eTweenStyle
{
	Once,
	Loop,
	PingPong,
};
ENUM_NAMES(eTweenStyle, Once, Loop, PingPong)

/// A tween: changes something of its object over time, from the moment when it is activated. A tween of a new kind has two fields
/// and one function:
///
///	class TweenAlpha : public Tween
///	{
///		FIELDS(TweenAlpha, from, to)
///	public:
///		float from = 1;
///		float to = 1;
///	private:
///		void Apply(float factor) override { Owner().Find<Widget>()->SetAlpha(from + (to - from) * factor); }
///	};
class Tween : public Component
{
public:
	FIELDS(Tween, duration, delay, style, curve, easing, ignoreTimeScale, finished)
	OPERATIONS(Tween, PlayForward, PlayBackward, Restart, JumpToEnd)

	float duration = 1;
	float delay = 0;
	eTweenStyle style = eTweenStyle::Once;
	Curve curve;                      // how far along at which share of the time; straight when empty
	eEasing easing = eEasing::Linear; // instead of a curve
	bool ignoreTimeScale = false;
	CallList finished; // of style Once only

	/// From where it stands now. One that has finished is switched off, and these switch it on again.
	void PlayForward() { Play(1); }
	void PlayBackward() { Play(-1); }
	/// Back to the start, or to the end when it plays backward; whether it is switched on stays as it is.
	void ResetToBeginning();
	/// Switched on, from the start, forward.
	void Restart();
	/// Shows the end, switches itself off and calls what waits for that.
	void JumpToEnd();

	/// The share of the time that has gone, 0 to 1. Setting it shows it at once.
	float Factor() const { return _factor; }
	void SetFactor(float factor);
	bool IsPlaying() const { return IsActive(); }

	/// The present value becomes the start.
	virtual void SetStartToCurrent() {}

protected:
	/// The factor has gone through the curve and may lie outside 0 to 1.
	virtual void Apply(float factor) = 0;

	// Whoever replaces these calls them, too.
	void OnActivated() override;
	void OnDeactivated() override;

	/// For `Begin` functions: the tween of that kind on the object runs once, from the present value to this one. Without
	/// a duration it ends at once.
	template <class T, class Value>
	static T& BeginOn(Object& object, float duration, const Value& to)
	{
		T& tween = object.GetOrAdd<T>();
		tween.SetUp(duration);
		tween.SetStartToCurrent();
		tween.to = to;
		tween.Launch();
		return tween;
	}

private:
	friend class Tweens;

	void Play(int direction);
	void SetUp(float duration);
	void Launch();
	void Show();
	void Advance(float seconds);
	void Finish();

	float _factor = 0;
	float _waited = 0;
	int _direction = 1;
	std::uint32_t _place = 0; // in the list of Tweens, while it is active
};

class TweenPosition : public Tween
{
	FIELDS(TweenPosition, from, to)

public:
	Vec3 from{ 0 };
	Vec3 to{ 0 };

	/// From where the object stands now, in the space of its parent.
	static TweenPosition& Begin(Object& object, float duration, const Vec3& to);
	void SetStartToCurrent() override { from = Owner().LocalPosition(); }

private:
	void Apply(float factor) override { Owner().SetLocalPosition(from + (to - from) * factor); }
};

/// Angles in degrees: from 0 to 360 is a full turn.
class TweenRotation : public Tween
{
	FIELDS(TweenRotation, from, to)

public:
	Vec3 from{ 0 };
	Vec3 to{ 0 };

	static TweenRotation& Begin(Object& object, float duration, const Vec3& to);
	void SetStartToCurrent() override { from = Owner().LocalEuler(); }

private:
	void Apply(float factor) override { Owner().SetLocalEuler(from + (to - from) * factor); }
};

class TweenScale : public Tween
{
	FIELDS(TweenScale, from, to)

public:
	Vec3 from{ 1 };
	Vec3 to{ 1 };

	static TweenScale& Begin(Object& object, float duration, const Vec3& to);
	void SetStartToCurrent() override { from = Owner().LocalScale(); }

private:
	void Apply(float factor) override { Owner().SetLocalScale(from + (to - from) * factor); }
};

/// Restarts all tweens on an object and below it, inactive ones included, and gives the longest duration; 0 for none.
float RestartTweens(Object& root);

/// Moves the active tweens on, and runs those that code starts without a component.
class Tweens : public Service
{
public:
	explicit Tweens(World& world);

	/// Calls `apply` every frame with a factor from 0 to 1 until the time is over; the last call has 1. Runs on game time,
	/// ends with the object, and can be awaited: whoever awaits it may be cancelled without stopping it.
	TaskHandle Run(Object& owner, float seconds, eEasing easing, std::function<void(float factor)> apply);
	/// To a point in the world, wherever the parents of the object move meanwhile.
	TaskHandle MoveTo(Object& object, const Vec3& point, float seconds, eEasing easing = eEasing::Linear);

	void Run(ePhase phase) override;

private:
	friend class Tween;

	World& _world;
	std::vector<Tween*> _active; // holes where one has left
	bool _hasHoles = false;
	TaskScope _tasks;
};
