#pragma once

#include "engine/scene/Object.h"
#include "engine/task/Task.h"

#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

/// What other parts of the engine do once a frame, beside the hooks of components.
enum class ePhase
{
	Input,
	FixedStep, // after OnFixedStep: contacts
	Tasks,     // after the tasks: timers and tweens
	Animation, // clips, controllers and timelines
	Layout,
	Draw,
	Count,
};

/// A subsystem of the engine, one for each world: physics, timers, the animation player, the 2D layout.
/// World::Get makes it on first use.
class Service
{
public:
	virtual ~Service() = default;
	/// Called in the phases that it has entered itself for, by World::Enter.
	virtual void Run(ePhase /*phase*/) {}
};

/// The scene graph and the game loop. Step runs one frame; the window's loop calls it, or a test does by hand.
/// The order inside a frame never changes: input; fixed steps with their waiters; OnFrame; tasks, timers and tweens;
/// animation; OnLateFrame; layout; drawing; destruction of what was marked.
class World
{
public:
	World();
	~World();
	World(const World&) = delete;
	World& operator=(const World&) = delete;

	/// The world that is alive; the newest where a test has several.
	static World& Current();

	void Step(float realSeconds);

	// Time

	/// 0 stands still: game time, tasks that wait for it, tweens and animation. Time never runs backward.
	void SetTimeScale(float scale) { _timeScale = scale > 0 ? scale : 0; }
	float TimeScale() const { return _timeScale; }
	/// Game time of this frame.
	float FrameTime() const { return _frameTime; }
	float RealFrameTime() const { return _realFrameTime; }
	double GameTime() const { return _tasks.GameTime(); }
	double RealTime() const { return _tasks.RealTime(); }
	std::uint64_t FrameCount() const { return _frameCount; }
	static constexpr float kFixedStep = 0.02f;

	// Objects and scenes

	/// At the top level of the open scene.
	Object& Create(std::string name);
	/// Destroys everything that does not keep across scenes, and starts an empty scene under that name.
	void OpenScene(std::string name);
	/// Beside the open scene. Destroy the root to close it.
	Object& AddScene(std::string name);
	const std::string& SceneName() const { return _scene->Name(); }
	/// The first of that name in all scenes, active ones only.
	Object* Find(std::string_view path) const;
	Object* FindTagged(std::string_view tag) const;
	/// The first active component of a class in all scenes.
	template <class T>
	T* FindFirst(bool withInactive = false) const
	{
		for (const Object* root : _roots)
			if (T* found = root->FindInTree<T>(withInactive))
				return found;
		return nullptr;
	}
	template <class T>
	std::vector<T*> FindAll(bool withInactive = false) const
	{
		std::vector<T*> found;
		for (const Object* root : _roots)
			for (T* component : root->FindAllInTree<T>(withInactive))
				found.push_back(component);
		return found;
	}
	const std::vector<Object*>& Roots() const { return _roots; }

	// Services

	template <class T>
	T& Get()
	{
		Service* found = ServiceOf(typeid(T));
		return static_cast<T&>(found != nullptr ? *found : Keep(typeid(T), std::unique_ptr<Service>(new T(*this))));
	}
	/// Puts a service made elsewhere in its place: a renderer with a window, or a test's stand-in.
	template <class T>
	void Put(std::unique_ptr<T> service)
	{
		Keep(typeid(T), std::move(service));
	}
	void Enter(ePhase phase, Service& service);

	TaskLoop& Tasks() { return _tasks; }

	// Application

	void Pause(bool paused);
	/// Asks every component to finish, then IsQuitting stays true and the window's loop ends.
	void Quit();
	bool IsQuitting() const { return _quitting; }
	bool IsChangingScene() const { return _changingScene; }

private:
	friend class Object;
	friend class Component;
	friend class Template;

	/// Active components that have one hook, in the order of their activation. Leaving makes a hole, so that a hook may
	/// change the list while it is walked; holes close afterwards.
	struct HookList
	{
		std::vector<Component*> components;
		bool hasHoles = false;
		void Add(Component& component, eHook which);
		void Remove(Component& component, eHook which);
		void CloseHoles(eHook which);
	};

	/// Calls a hook of all that have it. An error is logged with the object's path, and everything else goes on.
	template <auto Hook, eHook which>
	void Run(const char* name);
	void RunPhase(ePhase phase);
	void RunFixedSteps();
	void QueueMoved(Object& object);
	void RunMoved();
	void DestroyMarked();
	void FreeRemains();
	template <class Function>
	void Guard(Component& component, const char* what, const Function& function);
	void TellLoaded(Component& component);
	void Activate(Component& component);
	void EnterHooks(Component& component);
	void Deactivate(Component& component);
	void Teardown(Component& component);
	Object& AddRoot(std::string name);
	Service*& ServiceOf(std::type_index type);
	Service& Keep(std::type_index type, std::unique_ptr<Service> service);

	TaskLoop _tasks; // first, so last destroyed: every task lives in some component
	World* _outer;
	std::vector<Object*> _roots;
	Object* _scene = nullptr;
	Object* _kept = nullptr; // root of what keeps across scenes

	HookList _hooks[static_cast<int>(eHook::Moved)];
	std::vector<Object*> _moved; // active ones only
	std::vector<Ref<Object>> _marked;
	std::vector<std::unique_ptr<Object>> _remains; // destroyed, but some hook of theirs may still be running
	std::vector<std::unique_ptr<Component>> _removed;

	std::vector<std::pair<std::type_index, Service*>> _serviceIndex;
	std::vector<std::unique_ptr<Service>> _services;
	std::vector<Service*> _phases[static_cast<int>(ePhase::Count)];

	float _timeScale = 1;
	float _frameTime = 0;
	float _realFrameTime = 0;
	float _untilFixedStep = 0;
	std::uint64_t _frameCount = 0;
	bool _quitting = false;
	bool _changingScene = false;
	std::string _nextScene;
};
