#pragma once

#include "engine/scene/World.h"

/// Base of singletons, the managers that exist once: `class SoundManager : public MonoSingleton<SoundManager>`. The instance is
/// looked up in the open scenes and made on first use. One that calls KeepAcrossScenes lives as long as the world, the others end
/// with their scene and are found or made anew.
template <class T>
class MonoSingleton : public Component
{
public:
	static T& Instance()
	{
		if (T* found = Find())
			return *found;
		World& world = World::Current();
		const std::string& name = ClassInfo::Of<T>().Name();
		Object* object = world.Find(name);
		T& made = (object != nullptr ? *object : world.Create(name)).template Add<T>();
		_instance = &made;
		return made;
	}
	/// Null when nobody has needed it yet.
	static T* Find()
	{
		T* found = _instance.Get();
		if (found == nullptr || &found->GetWorld() != &World::Current())
			_instance = found = World::Current().FindFirst<T>();
		return found;
	}

protected:
	void KeepAcrossScenes() { Owner().KeepAcrossScenes(); }
	/// A second one, which a scene brought along. It is destroyed at the end of the frame: do nothing more in OnCreated.
	bool IsDuplicate() const { return _instance && _instance.Get() != this; }

	// Whoever replaces these calls them, too.
	void OnCreated() override
	{
		if (_instance && &_instance->GetWorld() != &GetWorld())
			_instance = nullptr;
		if (!_instance)
			_instance = static_cast<T*>(this);
		else if (IsDuplicate())
			Owner().Destroy();
	}
	void OnTeardown() override
	{
		if (_instance.Get() == this)
			_instance = nullptr;
	}
	void OnAppQuit() override { MonoSingleton::OnTeardown(); }

private:
	inline static Ref<T> _instance;
};
