#pragma once

#include <utility>

class FComponent;

/// What a screen is given before it is seen: a function that may keep anything. Nearly every file of the screens makes a few, and
/// a std::function takes several times as long to compile.
class ScreenInit
{
public:
	ScreenInit() = default;
	ScreenInit(ScreenInit&& other) noexcept : _function(std::exchange(other._function, nullptr)), _run(other._run) {}
	ScreenInit& operator=(ScreenInit&&) = delete;
	~ScreenInit()
	{
		if (_function)
			_run(_function, nullptr);
	}

	template <class Screen, class Function>
	static ScreenInit Of(Function function)
	{
		return { new Function(std::move(function)), [](void* kept, FComponent* screen) {
					auto* function = static_cast<Function*>(kept);
					if (screen)
						(*function)(static_cast<Screen&>(*screen));
					else
						delete function;
				} };
	}

	void operator()(FComponent& screen) const
	{
		if (_function)
			_run(_function, &screen);
	}

private:
	/// Calls the function, or without a screen deletes it.
	using Run = void (*)(void* function, FComponent* screen);
	ScreenInit(void* function, Run run) : _function(function), _run(run) {}

	void* _function = nullptr;
	Run _run = nullptr;
};
