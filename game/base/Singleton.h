/// Base of the few classes that everybody reaches through `Instance()`.
///
/// Whoever builds one by hand, with what it needs, makes it the instance for as long as it lives: the application does so
/// at start-up, and each test for itself. Without one, the first use makes a default one. For the main thread only.
#pragma once

#include <memory>

template <class T>
class Singleton
{
public:
	static T& Instance()
	{
		if (!_current)
			_made = std::make_unique<T>();
		return static_cast<T&>(*_current);
	}
	/// Forgets the instance; the next use makes a new one.
	static void Release()
	{
		_current = nullptr;
		_made.reset();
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
	static inline std::unique_ptr<T> _made;

	Singleton* _outer;
};
