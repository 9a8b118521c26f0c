#pragma once

#include "engine/task/Task.h"

#include <memory>

class Collider;
class ClassInfo;
class Object;
class World;

/// The hooks that not every class has: nobody calls them where they are not replaced.
enum class eHook
{
	SceneStart,
	Frame,
	FixedStep,
	LateFrame,
	Moved,
	Count,
};

/// A piece of behaviour that an object carries. Hooks come in pairs and run synchronously: when SetActive returns,
/// the hooks of the whole subtree have run. Every hook may destroy its own object.
class Component : public TaskOwner, public Pooled
{
public:
	virtual ~Component();
	std::string FaultName() const override;

	Object& Owner() const { return *_owner; }
	World& GetWorld() const;
	const ClassInfo& Class() const { return *_class; }

	bool IsEnabled() const { return _enabled; }
	void SetEnabled(bool enabled);
	/// Enabled, and its object and all parents are active.
	bool IsActive() const { return _active; }

	/// Ends when the component is destroyed; goes on while it is only inactive.
	TaskHandle StartTask(Task task);
	/// Ends also when the component or its object is deactivated. One that starts on an inactive component runs on until
	/// its next deactivation.
	TaskHandle StartRoutine(Task task);
	void StopRoutines();

	/// A clip or a tween has just written declared fields: whatever was made of them is out of date.
	virtual void OnFieldsAnimated() {}

protected:
	Component();

	/// Copies what no declared field holds, when the object is cloned. Fields are copied already.
	virtual void OnCloned(const Component& /*original*/) {}

	/// The fields have been deserialized from a template. The object may still be inactive.
	virtual void OnLoaded() {}
	/// Once, when the object is active for the first time, even if the component itself is switched off.
	virtual void OnCreated() {}
	virtual void OnActivated() {}
	/// Once, before the first OnFrame.
	virtual void OnSceneStart() {}
	virtual void OnFrame() {}
	/// 0.02 s of game time have passed: none, one or more times a frame.
	virtual void OnFixedStep() {}
	/// After animation: cameras, name plates, everything that follows something.
	virtual void OnLateFrame() {}
	/// Before drawing, when the world pose has changed since the last drawing.
	virtual void OnMoved() {}
	/// Also before OnTeardown. World::IsQuitting and World::IsChangingScene tell why.
	virtual void OnDeactivated() {}
	/// Once, and only if OnCreated has run.
	virtual void OnTeardown() {}
	virtual void OnAppPause(bool /*paused*/) {}
	virtual void OnAppQuit() {}
	/// A collider has come into contact with one of this object, and one of both is a trigger.
	virtual void OnTriggerEnter(Collider& /*other*/) {}

private:
	friend class Object;
	friend class Physics;
	friend class World;

	static constexpr std::uint32_t kNowhere = ~0u;

	struct Scopes;
	Scopes& OwnScopes();

	// A scene has many components, and most of them do little: every byte here is read in each frame.
	bool _enabled = true;
	bool _active = false;
	bool _created = false;
	bool _started = false;
	std::uint32_t _places[static_cast<int>(eHook::Moved)] = { kNowhere, kNowhere, kNowhere, kNowhere }; // in the world's lists
	Object* _owner = nullptr;
	const ClassInfo* _class = nullptr;
	std::unique_ptr<Scopes> _ownScopes; // made for the first task
};
