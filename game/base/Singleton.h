/// Base of the few classes that everybody reaches through `Instance()`.
///
/// Whoever builds one by hand, with what it needs, makes it the instance for as long as it lives: the application does so
/// at start-up, and each test for itself. Without one, the first use makes a default one, unless the class is a port (an
/// abstract class): asking for a port that nobody has put in place is an error. For the main thread only.
#pragma once

#include <type_traits>
#include <typeinfo>

/// Logs the error, so that it counts also where the exception is caught, and throws std::logic_error.
[[noreturn]] void FailOnMissingPort(const std::type_info& port);

/// Owns what the first use has made, of any class: one holder for all compiles much faster.
class MadeInstance
{
public:
	~MadeInstance() { Drop(); }
	void Hold(void* made, void (*drop)(void*));
	void Drop();

private:
	void* _made = nullptr;
	void (*_drop)(void*) = nullptr;
};

template <class T>
class Singleton
{
public:
	static T& Instance()
	{
		if (!_current)
		{
			if constexpr (std::is_abstract_v<T>)
				FailOnMissingPort(typeid(T));
			else
				_made.Hold(new T(), [](void* made) { delete static_cast<T*>(made); });
		}
		return static_cast<T&>(*_current);
	}
	/// Forgets the instance; the next use makes a new one.
	static void Release()
	{
		_current = nullptr;
		_made.Drop();
	}

	Singleton(const Singleton&) = delete;
	Singleton& operator=(const Singleton&) = delete;

protected:
	Singleton() : _outer(_current) { _current = this; }
	/// Instances may go in any order: a new scene's one comes before the old one has left.
	~Singleton()
	{
		for (Singleton** place = &_current; *place; place = &(*place)->_outer)
			if (*place == this)
			{
				*place = _outer;
				break;
			}
	}

private:
	static inline Singleton* _current = nullptr;
	static inline MadeInstance _made;

	Singleton* _outer;
};
