#pragma once

#include "engine/task/Wait.h"

#include <optional>
#include <tuple>
#include <variant>

// Tasks are coroutines on the main loop. A started task runs at once up to its first real wait and then goes on in the
// task phase of a frame. Cancelling destroys its frame, and with it those of all tasks that it awaits: guards release
// what they held, and nothing after the wait runs. An error reaches whoever awaits the task; a started task logs it with
// the name of whoever started it.
//
//	Task Greet(Ref<Object> who)
//	{
//		co_await Seconds(0.5f);            // game time: stands still while paused
//		const int choice = co_await Ask(); // a TaskOf<int>
//		...
//	}
//	_tasks.Start(Greet(object));
//
// Waits:
//	co_await NextFrame();                exactly one frame
//	co_await EndOfFrame();               after drawing
//	co_await FixedStep();                the next step of 0.02 s
//	co_await Seconds(s);                 game time, at least one frame
//	co_await RealSeconds(s);             real time, also while paused
//	co_await Until([&] { return ...; }); tested once per frame, first in the next task phase
//	co_await All(std::move(tasks));      results in order; the first error ends the others
//	co_await First(a, b, ...);           tasks or waits: index of the first that ended; the others are cancelled
//	co_await InWorker(function);         runs it on a worker thread and brings its result back
//	co_await answer;                     an Answer<T> that some callback will set
//	co_await handle;                     how a started task ended; goes on after a cancellation, too

template <class T>
class TaskOf;
using Task = TaskOf<void>;

/// Several tasks that one coroutine awaits together.
class TaskJoin
{
public:
	explicit TaskJoin(bool firstOnly) : _firstOnly(firstOnly) {}

	/// Called by a member that ended. Gives what runs next: the awaiting coroutine once all is done, else nothing.
	std::coroutine_handle<> Ended(std::size_t member, std::exception_ptr error);

	std::size_t Winner() const { return _winner; }
	void Rethrow() const
	{
		if (_error)
			std::rethrow_exception(_error);
	}

protected:
	/// Starts the members one after another. False when the awaiting coroutine may go on at once.
	template <class Start>
	bool StartAll(std::coroutine_handle<> awaiting, TaskRun& run, std::size_t count, Start start)
	{
		_awaiting = awaiting;
		_left = count;
		for (std::size_t i = 0; i < count && !_done && !run.IsCancelled(); ++i)
			start(i);
		_starting = false;
		return run.IsCancelled() || !(_done || _left == 0);
	}

private:
	std::coroutine_handle<> _awaiting;
	std::exception_ptr _error;
	std::size_t _left = 0;
	std::size_t _winner = 0;
	bool _firstOnly;
	bool _starting = true; // the awaiting coroutine must not be resumed from within its own start loop
	bool _done = false;
};

struct TaskPromiseBase : Pooled
{
	TaskRun* run = nullptr;
	std::coroutine_handle<> continuation;
	TaskJoin* join = nullptr;
	std::size_t member = 0;
	std::exception_ptr error;

	std::suspend_always initial_suspend() noexcept { return {}; }

	struct FinalWait
	{
		bool await_ready() noexcept { return false; }
		template <class Promise>
		std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> ended) noexcept
		{
			TaskPromiseBase& promise = ended.promise();
			if (promise.run->IsCancelled())
				return std::noop_coroutine();
			if (promise.join != nullptr)
				return promise.join->Ended(promise.member, promise.error);
			if (promise.continuation)
				return promise.continuation;
			Execution::Innermost()->isOver = true;
			return std::noop_coroutine();
		}
		void await_resume() noexcept {}
	};
	FinalWait final_suspend() noexcept { return {}; }
	void unhandled_exception() { error = std::current_exception(); }
};

template <class T>
struct TaskPromise : TaskPromiseBase
{
	std::optional<T> value;

	TaskOf<T> get_return_object();
	template <class U>
	void return_value(U&& result)
	{
		value.emplace(std::forward<U>(result));
	}
	T Result()
	{
		if (error)
			std::rethrow_exception(error);
		return std::move(*value);
	}
};

template <>
struct TaskPromise<void> : TaskPromiseBase
{
	TaskOf<void> get_return_object();
	void return_void() {}
	void Result()
	{
		if (error)
			std::rethrow_exception(error);
	}
};

/// A coroutine that gives a T. Nothing runs before it is awaited or started.
template <class T>
class [[nodiscard]] TaskOf
{
public:
	using promise_type = TaskPromise<T>;
	using Handle = std::coroutine_handle<promise_type>;

	TaskOf() = default;
	explicit TaskOf(Handle coroutine) : _coroutine(coroutine) {}
	TaskOf(TaskOf&& other) noexcept : _coroutine(std::exchange(other._coroutine, {})) {}
	TaskOf& operator=(TaskOf&& other) noexcept
	{
		std::swap(_coroutine, other._coroutine);
		return *this;
	}
	~TaskOf()
	{
		if (_coroutine)
			_coroutine.destroy();
	}

	explicit operator bool() const { return static_cast<bool>(_coroutine); }
	Handle Get() const { return _coroutine; }
	Handle Release() { return std::exchange(_coroutine, {}); }

	struct Awaiter
	{
		Handle child;
		bool await_ready() noexcept { return false; }
		template <class Promise>
		std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> awaiting) noexcept
		{
			child.promise().run = awaiting.promise().run;
			child.promise().continuation = awaiting;
			return child;
		}
		T await_resume() { return child.promise().Result(); }
	};
	auto operator co_await() const noexcept { return Awaiter{ _coroutine }; }

private:
	Handle _coroutine;
};

template <class T>
TaskOf<T> TaskPromise<T>::get_return_object()
{
	return TaskOf<T>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}
inline TaskOf<void> TaskPromise<void>::get_return_object()
{
	return TaskOf<void>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}

/// Names a started task. It may be stopped at any time, also when it has ended and also by the task itself.
class TaskHandle
{
public:
	TaskHandle() = default;
	explicit TaskHandle(TaskRun* run) : _run(run) { Hold(); }
	TaskHandle(const TaskHandle& other) : _run(other._run) { Hold(); }
	TaskHandle(TaskHandle&& other) noexcept : _run(std::exchange(other._run, nullptr)) {}
	TaskHandle& operator=(TaskHandle other) noexcept
	{
		std::swap(_run, other._run);
		return *this;
	}
	~TaskHandle()
	{
		if (_run != nullptr)
			_run->LetGo();
	}

	bool IsRunning() const { return _run != nullptr && _run->End() == eTaskEnd::Running; }
	eTaskEnd End() const { return _run != nullptr ? _run->End() : eTaskEnd::Cancelled; }
	void Stop() const
	{
		if (_run != nullptr)
			_run->Cancel();
	}

private:
	friend struct TaskHandleWait;

	void Hold()
	{
		if (_run != nullptr)
			_run->Hold();
	}

	TaskRun* _run = nullptr;
};

struct TaskHandleWait : WaitNode
{
	TaskHandle handle;
	explicit TaskHandleWait(TaskHandle awaited) : handle(std::move(awaited)) {}
	bool await_ready() const noexcept { return !handle.IsRunning(); }
	template <class Promise>
	void await_suspend(std::coroutine_handle<Promise> awaiting)
	{
		Attach(awaiting, *awaiting.promise().run);
		handle._run->AddWaiter(*this);
	}
	eTaskEnd await_resume() const noexcept { return handle.End(); }
};
inline TaskHandleWait operator co_await(const TaskHandle& handle) { return TaskHandleWait(handle); }

/// Owns started tasks and ends them when it is destroyed. Make it the last field of a class, so that no task wakes among
/// fields that are gone already.
class TaskScope
{
public:
	TaskScope();
	explicit TaskScope(TaskOwner* owner);
	~TaskScope();
	TaskScope(const TaskScope&) = delete;
	TaskScope& operator=(const TaskScope&) = delete;

	/// Runs the task up to its first wait before it returns.
	TaskHandle Start(Task task);
	void CancelAll();
	/// Ends all and takes no new ones: its owner is gone.
	void Close();
	bool IsEmpty() const { return _first == nullptr; }

private:
	friend class TaskOwner;
	friend class TaskRun;
	TaskRun* _first = nullptr;
	TaskRun* _last = nullptr;
	TaskOwner* _owner;
	TaskScope* _nextOfOwner = nullptr;
	bool _closed = false;
};

/// One kind of work: starting it again ends the old run quietly.
class TaskSlot
{
public:
	TaskHandle Start(Task task)
	{
		_scope.CancelAll();
		return _scope.Start(std::move(task));
	}
	void Cancel() { _scope.CancelAll(); }
	bool IsRunning() const { return !_scope.IsEmpty(); }

private:
	TaskScope _scope;
};

/// Delivers the result of a callback to a task. Copies share one result, so the callback may keep one.
/// Whoever sends a request must set it on every way out, also on an error: `SetError`.
template <class T = std::monostate>
class Answer
{
	struct State
	{
		std::optional<T> value;
		std::exception_ptr error;
		WaitList waiting;
	};

public:
	void Set(T value = {}) const
	{
		if (_state->value || _state->error)
			return;
		_state->value.emplace(std::move(value));
		TaskLoop::MakeReady(_state->waiting);
	}
	void SetError(std::exception_ptr error) const
	{
		if (_state->value || _state->error)
			return;
		_state->error = std::move(error);
		TaskLoop::MakeReady(_state->waiting);
	}
	bool IsSet() const { return _state->value || _state->error; }

	struct Awaiter : WaitNode
	{
		std::shared_ptr<State> state;
		explicit Awaiter(std::shared_ptr<State> awaited) : state(std::move(awaited)) {}
		bool await_ready() const noexcept { return state->value || state->error; }
		template <class Promise>
		void await_suspend(std::coroutine_handle<Promise> awaiting)
		{
			Attach(awaiting, *awaiting.promise().run);
			state->waiting.Add(*this);
		}
		T await_resume() const
		{
			if (state->error)
				std::rethrow_exception(state->error);
			return *state->value;
		}
	};
	auto operator co_await() const noexcept { return Awaiter(_state); }

private:
	std::shared_ptr<State> _state = std::make_shared<State>();
};

/// Awaits tasks side by side; their results come in the order of the list.
template <class T>
class [[nodiscard]] All
{
public:
	explicit All(std::vector<TaskOf<T>> tasks) : _tasks(std::move(tasks)) {}

	struct Awaiter : TaskJoin
	{
		std::vector<TaskOf<T>>& tasks;
		explicit Awaiter(std::vector<TaskOf<T>>& awaited) : TaskJoin(false), tasks(awaited) {}
		bool await_ready() const noexcept { return tasks.empty(); }
		template <class Promise>
		bool await_suspend(std::coroutine_handle<Promise> awaiting)
		{
			TaskRun& run = *awaiting.promise().run;
			return StartAll(awaiting, run, tasks.size(), [&](std::size_t i) {
				TaskPromise<T>& promise = tasks[i].Get().promise();
				promise.run = &run;
				promise.join = this;
				promise.member = i;
				tasks[i].Get().resume();
			});
		}
		auto await_resume()
		{
			Rethrow();
			if constexpr (!std::is_void_v<T>)
			{
				std::vector<T> results;
				results.reserve(tasks.size());
				for (const TaskOf<T>& task : tasks)
					results.push_back(task.Get().promise().Result());
				return results;
			}
		}
	};
	auto operator co_await() noexcept { return Awaiter(_tasks); }

private:
	std::vector<TaskOf<T>> _tasks;
};

/// Awaits tasks or waits side by side and gives the index of the first that ended.
class [[nodiscard]] First
{
public:
	template <class... Waits>
	explicit First(Waits... waits)
	{
		(_tasks.push_back(AsTask(std::move(waits))), ...);
	}

	struct Awaiter : TaskJoin
	{
		std::vector<Task>& tasks;
		explicit Awaiter(std::vector<Task>& awaited) : TaskJoin(true), tasks(awaited) {}
		bool await_ready() const noexcept;
		template <class Promise>
		bool await_suspend(std::coroutine_handle<Promise> awaiting)
		{
			TaskRun& run = *awaiting.promise().run;
			return StartAll(awaiting, run, tasks.size(), [&](std::size_t i) {
				TaskPromise<void>& promise = tasks[i].Get().promise();
				promise.run = &run;
				promise.join = this;
				promise.member = i;
				tasks[i].Get().resume();
			});
		}
		std::size_t await_resume();
	};
	auto operator co_await() noexcept { return Awaiter(_tasks); }

private:
	template <class Wait>
	static Task AsTask(Wait wait)
	{
		co_await wait;
	}
	static Task AsTask(Task task) { return task; }

	std::vector<Task> _tasks;
};

/// Runs a function on a worker thread and gives its result on the main loop. The function owns what it uses: when the
/// awaiting task is cancelled, it still runs to its end.
template <class Function>
TaskOf<std::invoke_result_t<Function>> InWorker(Function function)
{
	using Result = std::invoke_result_t<Function>;
	using Value = std::conditional_t<std::is_void_v<Result>, std::monostate, Result>;
	Answer<Value> answer;
	TaskLoop& loop = TaskLoop::Current();
	// The answer belongs to the main thread, so the worker only ever moves it.
	loop.RunInWorker([&loop, answer, function = std::move(function)]() mutable {
		std::optional<Value> value;
		std::exception_ptr error;
		try
		{
			if constexpr (std::is_void_v<Result>)
			{
				function();
				value.emplace();
			}
			else
				value.emplace(function());
		}
		catch (...)
		{
			error = std::current_exception();
		}
		loop.Post([answer = std::move(answer), value = std::move(value), error]() mutable {
			if (error)
				answer.SetError(error);
			else
				answer.Set(std::move(*value));
		});
	});
	if constexpr (std::is_void_v<Result>)
		co_await answer;
	else
		co_return co_await answer;
}
