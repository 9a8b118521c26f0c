/*
 * Runs the game loop over scenes, components and services. Step takes a frame through its phases;
 * component hooks are called from lists that Activate fills and Deactivate leaves, services from
 * the phases that they have entered. Hooks may create, switch or destroy things while a list is
 * walked. Therefore leaving a hook list makes a hole, newcomers go to its end, and what has been
 * destroyed stays in memory until FreeRemains. Exceptions from hooks and services are caught and
 * logged, so that the frame goes on.
 */
#include "engine/scene/World.h"

#include "engine/task/Fault.h"

#include <algorithm>

// Worlds form a stack through _outer. They have to be destroyed in the reverse order of their
// making, or this would be left pointing to the wrong one.
static World* currentWorld = nullptr;

// A frame after a long pause moves the game on by this much at the most: else its fixed steps would take longer than it.
constexpr float kLongestFrame = 1.0f / 3.0f;

World::World() : _outer(std::exchange(currentWorld, this))
{
	_kept = &AddRoot("Kept");
	_scene = &AddRoot("");
}

World::~World()
{
	// With this set, a hook that calls OpenScene only leaves a name behind and adds no new root to
	// the list being emptied.
	_changingScene = true;
	while (!_roots.empty())
		_roots.back()->DestroyNow();
	FreeRemains();
	// Services go after the objects, whose hooks still use them, as Tween::OnDeactivated does. The
	// newest goes first, since its constructor may have got hold of older ones.
	while (!_services.empty())
		_services.pop_back();
	currentWorld = _outer;
}

World& World::Current() { return *currentWorld; }

void World::Step(float realSeconds)
{
	++_frameCount;
	_realFrameTime = realSeconds;
	// Capped before it is scaled: a pause of 2 seconds at scale 0.5 gives a sixth of a second. The
	// real frame time is not capped.
	_frameTime = std::min(realSeconds, kLongestFrame) * _timeScale;
	_tasks.BeginFrame(_frameTime, realSeconds);

	RunPhase(ePhase::Input);
	Run<&Component::OnSceneStart, eHook::SceneStart>("OnSceneStart");
	RunFixedSteps();
	// Once more for components activated since the first round, by a fixed step for example, so
	// that they are started before OnFrame.
	Run<&Component::OnSceneStart, eHook::SceneStart>("OnSceneStart");
	Run<&Component::OnFrame, eHook::Frame>("OnFrame");
	_tasks.RunTasks();
	RunPhase(ePhase::Tasks);
	RunPhase(ePhase::Animation);
	Run<&Component::OnLateFrame, eHook::LateFrame>("OnLateFrame");
	RunPhase(ePhase::Layout);
	RunMoved();
	RunPhase(ePhase::Draw);
	_tasks.RunEndOfFrame();
	DestroyMarked();
	FreeRemains();
}

void World::RunPhase(ePhase phase)
{
	std::vector<Service*>& services = _phases[static_cast<int>(phase)];
	// The size is read anew on each turn: a service may create another one that enters this phase,
	// and that one still runs in this frame.
	for (std::size_t i = 0; i < services.size(); ++i)
	{
		try
		{
			services[i]->Run(phase);
		}
		catch (...)
		{
			LogFault("A part of the engine", nullptr, std::current_exception());
		}
	}
}

void World::RunFixedSteps()
{
	_untilFixedStep += _frameTime;
	while (_untilFixedStep >= kFixedStep)
	{
		// The rest is carried over: a frame of 0.05 makes two steps of 0.02 and leaves 0.01 for
		// the next.
		_untilFixedStep -= kFixedStep;
		Run<&Component::OnFixedStep, eHook::FixedStep>("OnFixedStep");
		RunPhase(ePhase::FixedStep);
		_tasks.RunFixedStep();
	}
}

template <auto Hook, eHook which>
void World::Run(const char* name)
{
	HookList& list = _hooks[static_cast<int>(which)];
	// Who comes in from here on has its turn in the next frame.
	const std::size_t count = list.components.size();
	Execution execution(nullptr);
	std::size_t next = 0;
	// The inner loop does the work; the outer one only resumes after an exception. As next has
	// already moved on, the component that threw is not called again.
	while (next < count)
	{
		Component* component = nullptr;
		try
		{
			while (next < count)
			{
				component = list.components[next++];
				if (component == nullptr)
					continue;
				execution.owner = component;
				if (which == eHook::SceneStart)
				{
					// All this comes before the hook. If the hook throws, it still counts as
					// started, and if it switches its component off, Deactivate finds it in the
					// frame lists and takes it out again.
					component->_started = true;
					list.Remove(*component, which);
					EnterHooks(*component);
				}
				(component->*Hook)();
			}
		}
		catch (...)
		{
			LogFault(name, component, std::current_exception());
		}
	}
	list.CloseHoles(which);
}

void World::HookList::Add(Component& component, eHook which)
{
	// The component itself remembers its index in each list, so leaving needs no search and a
	// second Add changes nothing.
	std::uint32_t& place = component._places[static_cast<int>(which)];
	if (place != Component::kNowhere)
		return;
	place = static_cast<std::uint32_t>(components.size());
	components.push_back(&component);
}

void World::HookList::Remove(Component& component, eHook which)
{
	std::uint32_t& place = component._places[static_cast<int>(which)];
	if (place == Component::kNowhere)
		return;
	components[place] = nullptr;
	place = Component::kNowhere;
	hasHoles = true;
}

void World::HookList::CloseHoles(eHook which)
{
	if (!std::exchange(hasHoles, false))
		return;
	std::erase(components, nullptr);
	// Erasing has shifted the components, and Remove relies on the index.
	for (std::size_t i = 0; i < components.size(); ++i)
		components[i]->_places[static_cast<int>(which)] = static_cast<std::uint32_t>(i);
}

void World::QueueMoved(Object& object)
{
	if (!object._hasMovedHook || !object._active || object._inMovedList)
		return;
	// Keeps an object from standing in the list twice, however often it moves before its turn.
	object._inMovedList = true;
	_moved.push_back(&object);
}

void World::RunMoved()
{
	// Whoever is moved by the hook of another comes along, again if need be. Two that push each other about for ever go on
	// in the next frame.
	const std::size_t most = 8 * _moved.size() + 1000;
	std::size_t i = 0;
	for (; i < _moved.size() && i < most; ++i)
	{
		Object& object = *_moved[i];
		// Cleared before the hooks run, so that a move made by one of them queues the object
		// again.
		object._inMovedList = false;
		// Brought up to date first, so that the next move is noticed.
		object.WorldMatrix();
		for (std::size_t k = 0; k < object._components.size(); ++k)
			if (Component& component = *object._components[k]; component._active && component._class->Has(eHook::Moved))
				Guard(component, "OnMoved", [&] { component.OnMoved(); });
	}
	// Takes out only those that had their turn; what lies beyond the limit stays queued.
	_moved.erase(_moved.begin(), _moved.begin() + static_cast<std::ptrdiff_t>(i));
}

template <class Function>
void World::Guard(Component& component, const char* what, const Function& function)
{
	const Execution execution(&component);
	try
	{
		function();
	}
	catch (...)
	{
		LogFault(what, &component, std::current_exception());
	}
}

void World::TellLoaded(Component& component)
{
	if (!component._dead)
		Guard(component, "OnLoaded", [&] { component.OnLoaded(); });
}

void World::Activate(Component& component)
{
	if (component._active || component._dead)
		return;
	// Marked before the call, so OnCreated runs once even if it leads back into Activate. In that
	// case the inner call has done the rest, and the test after the hook returns.
	if (!std::exchange(component._created, true))
	{
		Guard(component, "OnCreated", [&] { component.OnCreated(); });
		// The hook may have switched or destroyed anything.
		if (component._active || component._dead)
			return;
		// OnCreated runs for inactive objects, too, but routines that it started there are
		// stopped. A component that is merely disabled on an active object keeps them.
		if (!component._owner->_active)
			component.StopRoutines();
	}
	if (!component._enabled || !component._owner->_active)
		return;
	component._active = true;
	const ClassInfo& type = *component._class;
	// One that waits for OnSceneStart enters only that list; Run puts it into the others when its
	// turn comes.
	if (type.Has(eHook::SceneStart) && !component._started)
		_hooks[static_cast<int>(eHook::SceneStart)].Add(component, eHook::SceneStart);
	else
		EnterHooks(component);
	// Being activated counts as a move, so OnMoved runs without a change of position.
	if (type.Has(eHook::Moved))
		QueueMoved(*component._owner);
	// Comes last, when the component is in its lists: if the hook switches it off again,
	// Deactivate can undo everything.
	Guard(component, "OnActivated", [&] { component.OnActivated(); });
}

/// From now on its turn comes in each frame. Never before OnSceneStart has run.
void World::EnterHooks(Component& component)
{
	for (const eHook hook : { eHook::Frame, eHook::FixedStep, eHook::LateFrame })
		if (component._class->Has(hook))
			_hooks[static_cast<int>(hook)].Add(component, hook);
}

void World::Deactivate(Component& component)
{
	if (!component._active)
		return;
	component._active = false;
	for (const eHook hook : { eHook::SceneStart, eHook::Frame, eHook::FixedStep, eHook::LateFrame })
		_hooks[static_cast<int>(hook)].Remove(component, hook);
	component.StopRoutines();
	Guard(component, "OnDeactivated", [&] { component.OnDeactivated(); });
	// OnDeactivated may have started routines. They end here, unless the hook has activated the
	// component again.
	if (!component._active)
		component.StopRoutines();
}

void World::Teardown(Component& component)
{
	// Set first, so that no hook further down can activate the component again. OnTeardown then
	// runs only if OnCreated has been called.
	component._dead = true;
	Deactivate(component);
	if (std::exchange(component._created, false))
		Guard(component, "OnTeardown", [&] { component.OnTeardown(); });
	component.EndTasks();
	component.Expire();
}

void World::DestroyMarked()
{
	// Teardown hooks may mark more; those go, too.
	for (std::size_t i = 0; i < _marked.size(); ++i)
		if (Object* object = _marked[i].Get())
			object->DestroyNow();
	_marked.clear();
}

void World::FreeRemains()
{
	if (_remains.empty() && _removed.empty())
		return;
	// The list holds plain pointers, so destroyed objects must leave it while their memory can
	// still be read.
	std::erase_if(_moved, [](const Object* object) { return object->_destroyed; });
	// Destructors may leave more behind.
	while (!_remains.empty() || !_removed.empty())
	{
		// The list is moved out before it is cleared, so destructors that add to the member don't
		// touch the vector being emptied.
		std::exchange(_removed, {}).clear();
		std::exchange(_remains, {}).clear();
	}
}

Object& World::AddRoot(std::string name)
{
	Object* root = new Object(*this, std::move(name));
	root->_isSceneRoot = true;
	root->_active = true;
	_roots.push_back(root);
	return *root;
}

Object& World::Create(std::string name) { return _scene->AddChild(std::move(name)); }

void World::OpenScene(std::string name)
{
	// Stored before the test below: if a hook calls OpenScene("c") while "b" is being opened, the
	// new scene is named "c".
	_nextScene = std::move(name);
	// A hook of the old scene may call this, too: then only its name counts.
	if (std::exchange(_changingScene, true))
		return;
	// One after the other: the hooks may open more. Whoever is being destroyed already, further up, takes care of itself.
	const auto isOpen = [this](const Object* root) { return root != _kept && !root->_destroyed; };
	// Searches from the front after each root, as hooks may have changed the list and made
	// iterators invalid.
	for (auto root = std::find_if(_roots.begin(), _roots.end(), isOpen); root != _roots.end();
		 root = std::find_if(_roots.begin(), _roots.end(), isOpen))
		(*root)->DestroyNow();
	_scene = &AddRoot(std::move(_nextScene));
	_changingScene = false;
}

Object& World::AddScene(std::string name) { return AddRoot(std::move(name)); }

Object* World::Find(std::string_view path) const
{
	const std::size_t slash = path.find('/');
	const std::string_view name = path.substr(0, slash);
	Object* found = nullptr;
	for (const Object* root : _roots)
		root->Visit([&](Object& object) {
			if (found != nullptr || !object._active)
				return false;
			// For "Tank/Turret", the first part may match at any depth, but never a scene root. A
			// Tank without a Turret does not end the search; the next Tank is tried.
			if (!object._isSceneRoot && object._name == name)
				found = slash == std::string_view::npos ? &object : object.FindChild(path.substr(slash + 1));
			return found == nullptr;
		});
	return found;
}

Object* World::FindTagged(std::string_view tag) const
{
	Object* found = nullptr;
	for (const Object* root : _roots)
		root->Visit([&](Object& object) {
			if (found == nullptr && object._active && object._tag == tag)
				found = &object;
			return found == nullptr && object._active;
		});
	return found;
}

// Adds an empty slot for an unknown type. The reference holds only until another type is added, so
// Keep looks the slot up again after a constructor that may have asked for other services.
Service*& World::ServiceOf(std::type_index type)
{
	for (auto& [known, service] : _serviceIndex)
		if (known == type)
			return service;
	return _serviceIndex.emplace_back(type, nullptr).second;
}

void World::Pause(bool paused)
{
	// Collected before the first call, and active components only. A hook may destroy others in
	// the list, hence the test for dead ones.
	for (Component* component : FindAll<Component>())
		if (!component->_dead)
			Guard(*component, "OnAppPause", [&] { component->OnAppPause(paused); });
}

void World::Quit()
{
	// Set before the hooks, so that one of them calling Quit does not start a second round.
	if (std::exchange(_quitting, true))
		return;
	for (Component* component : FindAll<Component>())
		if (!component->_dead)
			Guard(*component, "OnAppQuit", [&] { component->OnAppQuit(); });
}

// Within a phase, services run in the order in which they entered. The pointer is never taken out,
// so the service must live as long as the world steps.
void World::Enter(ePhase phase, Service& service) { _phases[static_cast<int>(phase)].push_back(&service); }

// A second service of the same type takes over the index, but the first stays owned and in its
// phases until the world ends.
Service& World::Keep(std::type_index type, std::unique_ptr<Service> service)
{
	ServiceOf(type) = service.get();
	return *_services.emplace_back(std::move(service));
}
