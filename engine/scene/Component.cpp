#include "engine/scene/Component.h"

#include "engine/core/Log.h"
#include "engine/scene/Fault.h"
#include "engine/scene/World.h"

static Component* underConstruction = nullptr;

Component::Construction::Construction(Component& component)
{
	underConstruction = &component;
}

Component::Construction::~Construction()
{
	if (underConstruction != nullptr && &underConstruction->_construction == this)
		underConstruction = nullptr;
}

Component::Building::Building() : _outer(underConstruction) {}

Component::Building::~Building()
{
	underConstruction = _outer;
}

Component* Component::UnderConstruction()
{
	return underConstruction;
}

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
	if (_scopes == nullptr)
		_scopes = std::make_unique<Scopes>(*this);
	return *_scopes;
}

World& Component::GetWorld() const
{
	return _owner->GetWorld();
}

void Component::SetEnabled(bool enabled)
{
	_enabled = enabled;
	if (_owner == nullptr)
		return;
	if (enabled && _owner->IsActive())
		GetWorld().Activate(*this);
	else if (!enabled)
		GetWorld().Deactivate(*this);
}

TaskHandle Component::StartTask(Task task)
{
	return OwnScopes().tasks.Start(std::move(task));
}

TaskHandle Component::StartRoutine(Task task)
{
	return OwnScopes().routines.Start(std::move(task));
}

void Component::StopRoutines()
{
	if (_scopes != nullptr)
		_scopes->routines.CancelAll();
}

static std::string Describe(const std::exception_ptr& error)
{
	try
	{
		std::rethrow_exception(error);
	}
	catch (const std::exception& exception)
	{
		return exception.what();
	}
	catch (...)
	{
		return "an unknown error";
	}
}

void LogFault(std::string_view what, const Component* component, const std::exception_ptr& error)
{
	std::string text;
	if (component != nullptr)
		text = component->Owner().Path() + ": " + component->Class().Name() + ": ";
	Log::Error(text + std::string(what) + " failed: " + Describe(error));
}
