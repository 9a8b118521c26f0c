/*
 * Keeps a component's tasks and routines in two scopes, made when the first one starts, and tells
 * the world when the component is switched on or off.
 */
#include "engine/scene/Component.h"

#include "engine/scene/World.h"

// Two scopes, so that cancelling the routines leaves the tasks running.
struct Component::Scopes
{
	TaskScope tasks;
	TaskScope routines;
	explicit Scopes(Component& component) : tasks(&component), routines(&component) {}
};

Component::Component() = default;
Component::~Component() = default;

Component::Scopes& Component::OwnScopes()
{
	if (_ownScopes == nullptr)
		_ownScopes = std::make_unique<Scopes>(*this);
	return *_ownScopes;
}

std::string Component::FaultName() const { return _owner->Path() + ": " + _class->Name(); }

World& Component::GetWorld() const { return _owner->GetWorld(); }

void Component::SetEnabled(bool enabled)
{
	_enabled = enabled;
	if (_owner == nullptr)
		return;
	// Under an inactive object, switching on only sets the flag, while switching off always
	// reaches the world.
	if (enabled && _owner->IsActive())
		GetWorld().Activate(*this);
	else if (!enabled)
		GetWorld().Deactivate(*this);
}

TaskHandle Component::StartTask(Task task) { return OwnScopes().tasks.Start(std::move(task)); }

TaskHandle Component::StartRoutine(Task task) { return OwnScopes().routines.Start(std::move(task)); }

void Component::StopRoutines()
{
	if (_ownScopes != nullptr)
		_ownScopes->routines.CancelAll();
}
