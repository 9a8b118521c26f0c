#pragma once

#include "engine/task/Pool.h"
#include "engine/task/TaskOwner.h"

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

// The loop under the tasks of Task.h: lists of waiting coroutines, and who resumes them when.

class TaskRun;
class TaskScope;
class TimedWait;

enum class eTaskEnd
{
	Running,
	Done,
	Cancelled,
	Failed,
};

/// A coroutine's place in a list of waiting ones. It lives in the coroutine's own frame, so waiting allocates nothing,
/// and destroying the frame takes it off the list.
class WaitNode
{
public:
	WaitNode() = default;
	WaitNode(const WaitNode&) = delete;
	WaitNode& operator=(const WaitNode&) = delete;
	~WaitNode() { Unlink(); }

	void Attach(std::coroutine_handle<> coroutine, TaskRun& run)
	{
		_coroutine = coroutine;
		_run = &run;
	}
	/// May destroy this node.
	void Resume();

private:
	friend class TaskLoop;
	friend class WaitList;

	void Unlink()
	{
		if (_next == nullptr)
			return;
		_previous->_next = _next;
		_next->_previous = _previous;
		_next = _previous = nullptr;
	}

	WaitNode* _previous = nullptr;
	WaitNode* _next = nullptr;
	std::coroutine_handle<> _coroutine;
	TaskRun* _run = nullptr;
};

/// Waiting coroutines in the order in which they came.
class WaitList
{
public:
	WaitList() { _ring._previous = _ring._next = &_ring; }
	~WaitList();

	bool IsEmpty() const { return _ring._next == &_ring; }
	void Add(WaitNode& node)
	{
		node.Unlink();
		node._previous = _ring._previous;
		node._next = &_ring;
		_ring._previous->_next = &node;
		_ring._previous = &node;
	}
	/// Appends all of another list.
	void Take(WaitList& other);
	/// The first node, taken off the list; null when empty.
	WaitNode* Pop()
	{
		if (IsEmpty())
			return nullptr;
		WaitNode* node = _ring._next;
		node->Unlink();
		return node;
	}

private:
	WaitNode _ring;
};

/// The hook or task that is running, and the one that it interrupts. Messages about errors ask whose it is, and a task
/// that is stopped from within learns here that it has to end.
class Execution
{
public:
	explicit Execution(TaskOwner* hook) : owner(hook), _outer(std::exchange(_innermost, this)) {}
	explicit Execution(TaskRun& task) : run(&task), _outer(std::exchange(_innermost, this)) {}
	~Execution() { _innermost = _outer; }
	Execution(const Execution&) = delete;
	Execution& operator=(const Execution&) = delete;

	static Execution* Innermost() { return _innermost; }
	/// That of a task; null while it waits.
	static Execution* Of(const TaskRun& task);
	/// Whoever owns what is running.
	static TaskOwner* Owner();

	TaskOwner* owner = nullptr;
	TaskRun* run = nullptr;
	bool isOver = false; // the task has ended or must end: its frame goes as soon as it waits

private:
	inline static Execution* _innermost = nullptr;
	Execution* _outer;
};

/// One started task with everything that it awaits. It lives as long as the task or a handle.
class TaskRun : public Pooled
{
public:
	TaskRun(std::coroutine_handle<> root, const std::exception_ptr& error, TaskOwner* owner);

	void Hold() { ++_holders; }
	void LetGo()
	{
		if (--_holders == 0)
			delete this;
	}

	/// Runs a coroutine of this task up to its next wait, and clears up if that was the end.
	void Resume(std::coroutine_handle<> coroutine)
	{
		bool isOver = false;
		{
			Execution execution(*this);
			coroutine.resume();
			isOver = execution.isOver;
		}
		if (isOver) [[unlikely]]
			Finish(_cancelled ? eTaskEnd::Cancelled : _error ? eTaskEnd::Failed : eTaskEnd::Done);
	}
	/// Ends it quietly. While one of its coroutines runs, the end comes at that one's next wait.
	void Cancel();
	bool IsCancelled() const { return _cancelled; }
	TaskOwner* Owner() const { return _owner.Get(); }
	eTaskEnd End() const { return _end; }
	void AddWaiter(WaitNode& node) { _waiters.Add(node); }

private:
	friend class TaskLoop;
	friend class TaskScope;
	~TaskRun() = default;
	void Finish(eTaskEnd end);
	void LeaveScope();

	std::coroutine_handle<> _root;
	const std::exception_ptr& _error; // lives in the root's promise
	Ref<TaskOwner> _owner;            // whoever started it: an error is logged with its name
	WaitList _waiters;
	TaskScope* _scope = nullptr;
	TaskRun* _previous = nullptr;
	TaskRun* _next = nullptr;
	int _holders = 1;
	eTaskEnd _end = eTaskEnd::Running;
	bool _cancelled = false;
};

inline void WaitNode::Resume() { _run->Resume(_coroutine); }

/// Resumes waiting tasks, phase by phase. A World owns one; tests of tasks alone may do without a world.
class TaskLoop
{
public:
	TaskLoop();
	~TaskLoop();
	TaskLoop(const TaskLoop&) = delete;
	TaskLoop& operator=(const TaskLoop&) = delete;

	/// The loop that is alive; the newest where a test has several.
	static TaskLoop& Current() { return *_current; }

	/// Moves the clocks on. Whoever has waited for "the next frame" so far is due in the coming task phase.
	void BeginFrame(double gameSeconds, double realSeconds);
	void RunFixedStep();
	void RunTasks();
	void RunEndOfFrame();

	double GameTime() const { return _gameTime; }
	double RealTime() const { return _realTime; }

	/// Has the coroutines resumed in this task phase, or in the next one where none is running.
	static void MakeReady(WaitList& waiting)
	{
		// At the very end tasks and answers may outlive the loop.
		if (_current != nullptr)
			_current->_ready.Take(waiting);
	}
	/// Runs the function in the next task phase. The only operation that other threads may call.
	void Post(std::function<void()> function);
	void RunInWorker(std::function<void()> work);

private:
	friend struct NextFrame;
	friend struct EndOfFrame;
	friend struct FixedStep;
	friend class TimedWait;
	friend class ConditionWait;
	using Timed = std::multimap<double, TimedWait*>;

	class Workers;

	void RunPosted();
	static void RunDue(Timed& waiting, double now);
	static void ResumeAll(WaitList& waiting);
	void TestConditions();

	inline static TaskLoop* _current = nullptr;
	TaskLoop* _outer;
	double _gameTime = 0;
	double _realTime = 0;
	WaitList _nextFrame;
	WaitList _due;
	WaitList _endOfFrame;
	WaitList _fixedStep;
	WaitList _conditions;
	WaitList _ready;
	Timed _gameTimed;
	Timed _realTimed;
	std::unique_ptr<Workers> _workers;
};

struct NextFrame
{
	auto operator co_await() const noexcept { return Waiter<&TaskLoop::_nextFrame>(); }

	/// Shared by all waits that only have to stand in a list.
	template <WaitList TaskLoop::*List>
	class Waiter : WaitNode
	{
	public:
		bool await_ready() const noexcept { return false; }
		template <class Promise>
		void await_suspend(std::coroutine_handle<Promise> awaiting)
		{
			Attach(awaiting, *awaiting.promise().run);
			(TaskLoop::Current().*List).Add(*this);
		}
		void await_resume() const noexcept {}
	};
};

struct EndOfFrame
{
	auto operator co_await() const noexcept { return NextFrame::Waiter<&TaskLoop::_endOfFrame>(); }
};

struct FixedStep
{
	auto operator co_await() const noexcept { return NextFrame::Waiter<&TaskLoop::_fixedStep>(); }
};

/// A place in one of the loop's clocks.
class TimedWait : WaitNode
{
public:
	TimedWait(double seconds, bool realTime) : _seconds(seconds), _realTime(realTime) {}
	~TimedWait();

	bool await_ready() const noexcept { return false; }
	template <class Promise>
	void await_suspend(std::coroutine_handle<Promise> awaiting)
	{
		Attach(awaiting, *awaiting.promise().run);
		Enter();
	}
	void await_resume() const noexcept {}

private:
	friend class TaskLoop;
	void Enter();

	double _seconds;
	bool _realTime;
	TaskLoop::Timed* _clock = nullptr;
	TaskLoop::Timed::iterator _place;
};

struct Seconds
{
	float seconds;
	explicit Seconds(float value) : seconds(value) {}
	auto operator co_await() const noexcept { return TimedWait(seconds, false); }
};

struct RealSeconds
{
	float seconds;
	explicit RealSeconds(float value) : seconds(value) {}
	auto operator co_await() const noexcept { return TimedWait(seconds, true); }
};

class ConditionWait : public WaitNode
{
public:
	using Test = bool (*)(void* condition);
	ConditionWait(Test test, void* condition) : _test(test), _condition(condition) {}

	bool await_ready() const noexcept { return false; }
	template <class Promise>
	void await_suspend(std::coroutine_handle<Promise> awaiting)
	{
		Attach(awaiting, *awaiting.promise().run);
		TaskLoop::Current()._conditions.Add(*this);
	}
	void await_resume() const
	{
		if (_error)
			std::rethrow_exception(_error);
	}

private:
	friend class TaskLoop;
	/// An error in the condition counts as its end and reaches the awaiting task.
	bool IsMet() noexcept;

	Test _test;
	void* _condition;
	std::exception_ptr _error;
};

template <class Condition>
struct Until
{
	Condition condition;
	explicit Until(Condition test) : condition(std::move(test)) {}
	auto operator co_await() noexcept
	{
		return ConditionWait([](void* test) { return static_cast<bool>((*static_cast<Condition*>(test))()); }, &condition);
	}
};
