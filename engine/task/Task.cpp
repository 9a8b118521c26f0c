/*
 * Keeps started coroutines moving: lists and clocks hold the suspended ones, and TaskLoop resumes
 * them phase by phase. TaskScope::Start wraps a coroutine in a TaskRun and resumes it; at a wait
 * it leaves a node with the loop and comes back through WaitNode::Resume. A run ends in Finish,
 * which frees its frames and passes its waiters to the loop. Worker results come back through Post
 * and are called in RunTasks. BeginFrame has to precede RunTasks, or clocks and next-frame waits
 * stand still.
 */
#include "engine/task/Task.h"

#include "engine/task/Fault.h"
#include "engine/task/InlineWorkers.h"

#include <cmath>
#include <condition_variable>
#include <deque>
#include <limits>
#include <mutex>
#include <thread>

Execution* Execution::Of(const TaskRun& task)
{
	// Executions nest when one task starts another, so a running task may stand further out than
	// the innermost.
	Execution* execution = _innermost;
	while (execution != nullptr && execution->run != &task)
		execution = execution->_outer;
	return execution;
}

TaskOwner* Execution::Owner()
{
	if (_innermost == nullptr)
		return nullptr;
	return _innermost->run != nullptr ? _innermost->run->Owner() : _innermost->owner;
}

WaitList::~WaitList()
{
	// Whoever still waits here is a coroutine that outlives the loop: it must not write to a list that is gone.
	while (Pop() != nullptr)
		;
	_ring._next = nullptr;
}

void WaitList::Take(WaitList& other)
{
	// The first node of an empty ring is the ring itself, which must not be spliced in.
	if (other.IsEmpty())
		return;
	WaitNode* first = other._ring._next;
	WaitNode* last = other._ring._previous;
	first->_previous = _ring._previous;
	_ring._previous->_next = first;
	last->_next = &_ring;
	_ring._previous = last;
	other._ring._previous = other._ring._next = &other._ring;
}

std::coroutine_handle<> TaskJoin::Ended(std::size_t member, std::exception_ptr error)
{
	--_left;
	if (_done)
		return std::noop_coroutine();
	// With three members that all succeed, `_left` goes 2, 1, 0 and only the last ends the join;
	// an error or `_firstOnly` ends it at once.
	if (error || _firstOnly || _left == 0)
	{
		_done = true;
		_winner = member;
		_error = std::move(error);
	}
	if (!_done || _starting)
		return std::noop_coroutine();
	return _awaiting;
}

TaskRun::TaskRun(std::coroutine_handle<> root, const std::exception_ptr& error, TaskOwner* owner)
	: _root(root), _error(error), _owner(owner)
{
}

void TaskRun::Cancel()
{
	if (_end != eTaskEnd::Running || _cancelled)
		return;
	_cancelled = true;
	// A running frame cannot be destroyed under its own code, so Resume finishes it once it
	// suspends. It leaves the scope now, because CancelAll loops until the scope is empty.
	if (Execution* execution = Execution::Of(*this))
	{
		execution->isOver = true;
		LeaveScope();
	}
	else
		Finish(eTaskEnd::Cancelled);
}

void TaskRun::Finish(eTaskEnd end)
{
	// Set before the frames go: a destructor in them that cancels this task again then finds it
	// ended.
	_end = end;
	LeaveScope();
	// `_error` lies in the root's promise, so it has to be logged before the root is destroyed.
	if (end == eTaskEnd::Failed)
		LogFault("A task", _owner.Get(), _error);
	std::exchange(_root, {}).destroy();
	TaskLoop::MakeReady(_waiters);
	// Gives up the hold that the run was born with; without a handle this deletes it.
	LetGo();
}

void TaskRun::LeaveScope()
{
	if (_scope == nullptr)
		return;
	(_previous != nullptr ? _previous->_next : _scope->_first) = _next;
	(_next != nullptr ? _next->_previous : _scope->_last) = _previous;
	_scope = nullptr;
}

TaskScope::TaskScope() : TaskScope(TaskOwner::UnderConstruction()) {}

TaskScope::TaskScope(TaskOwner* owner) : _owner(owner)
{
	if (_owner == nullptr)
		return;
	_nextOfOwner = std::exchange(_owner->_scopes, this);
	_closed = _owner->_dead;
}

TaskScope::~TaskScope()
{
	Close();
	if (_owner == nullptr)
		return;
	TaskScope** place = &_owner->_scopes;
	while (*place != this)
		place = &(*place)->_nextOfOwner;
	*place = _nextOfOwner;
}

TaskHandle TaskScope::Start(Task task)
{
	// The task dies unstarted with the parameter, and the empty handle reads as Cancelled.
	if (_closed)
		return TaskHandle();
	const Task::Handle root = task.Release();
	TaskRun* run = new TaskRun(root, root.promise().error, _owner != nullptr ? _owner : Execution::Owner());
	root.promise().run = run;
	run->_scope = this;
	run->_previous = _last;
	(_last != nullptr ? _last->_next : _first) = run;
	_last = run;
	// Holds the run before it is resumed: a task that ends without waiting would otherwise be
	// deleted before the return.
	TaskHandle handle(run);
	run->Resume(root);
	return handle;
}

void TaskScope::CancelAll()
{
	while (_first != nullptr)
		_first->Cancel();
}

void TaskScope::Close()
{
	// Closed first, so that destructors run by the cancelling cannot start new tasks here.
	_closed = true;
	CancelAll();
}

/// The threads beside the main one, and what they hand back to it.
class TaskLoop::Workers
{
public:
	/// Waits for what is being done right now, which may still post its result, and drops the rest.
	void Close()
	{
		{
			const std::lock_guard lock(_mutex);
			_closing = true;
		}
		_workWaits.notify_all();
		for (std::thread& thread : _threads)
			thread.join();
		_work.clear();
		_posted.clear();
	}

	void Start(std::function<void()> work)
	{
		constexpr std::size_t mostThreads = 4;
		const std::lock_guard lock(_mutex);
		_work.push_back(std::move(work));
		// Adds a thread with each request until there are four, even if another is idle.
		if (_threads.size() < mostThreads)
			_threads.emplace_back([this] { Run(); });
		_workWaits.notify_one();
	}
	void Post(std::function<void()> function)
	{
		const std::lock_guard lock(_mutex);
		_posted.push_back(std::move(function));
	}
	std::vector<std::function<void()>> TakePosted()
	{
		const std::lock_guard lock(_mutex);
		// Empties the list under the lock, so the functions run without it and may post again, for
		// the next phase.
		return std::exchange(_posted, {});
	}

private:
	void Run()
	{
		std::unique_lock lock(_mutex);
		while (true)
		{
			_workWaits.wait(lock, [this] { return _closing || !_work.empty(); });
			if (_closing)
				return;
			std::function<void()> work = std::move(_work.front());
			_work.pop_front();
			// Work runs unlocked, since it posts its result through the same mutex.
			lock.unlock();
			work();
			work = nullptr;
			lock.lock();
		}
	}

	std::mutex _mutex; // guards everything below
	std::condition_variable _workWaits;
	std::vector<std::function<void()>> _posted;
	std::deque<std::function<void()>> _work;
	std::vector<std::thread> _threads;
	bool _closing = false;
};

TaskLoop::TaskLoop() : _outer(std::exchange(_current, this)), _workers(std::make_unique<Workers>()) {}

TaskLoop::~TaskLoop()
{
	// Joined first, while the clocks and lists still exist, because running work may still post to
	// this loop.
	_workers->Close();
	for (Timed* clock : { &_gameTimed, &_realTimed })
		for (auto& [due, wait] : *clock)
			wait->_clock = nullptr;
	_current = _outer;
}

void TaskLoop::BeginFrame(double gameSeconds, double realSeconds)
{
	_gameTime += gameSeconds;
	_realTime += realSeconds;
	_due.Take(_nextFrame);
}

void TaskLoop::RunFixedStep() { ResumeAll(_fixedStep); }

void TaskLoop::RunTasks()
{
	// Comes first, so that answers set by posted functions reach `_ready` and their tasks resume
	// at the end of this same phase.
	RunPosted();
	while (WaitNode* node = _due.Pop())
		node->Resume();
	RunDue(_gameTimed, _gameTime);
	RunDue(_realTimed, _realTime);
	TestConditions();
	while (WaitNode* node = _ready.Pop())
		node->Resume();
}

void TaskLoop::RunEndOfFrame() { ResumeAll(_endOfFrame); }

void TaskLoop::ResumeAll(WaitList& waiting)
{
	// Whoever waits again from here on waits for the next time.
	WaitList due;
	// Emptied into a local list, or a task that waits for the same thing in a loop would be
	// resumed without end.
	due.Take(waiting);
	while (WaitNode* node = due.Pop())
		node->Resume();
}

void TaskLoop::RunDue(Timed& waiting, double now)
{
	while (!waiting.empty() && waiting.begin()->first <= now)
	{
		TimedWait* wait = waiting.begin()->second;
		waiting.erase(waiting.begin());
		// The entry is erased already; a `_clock` left set would make ~TimedWait erase it twice.
		// Resume may destroy the wait, so this comes before.
		wait->_clock = nullptr;
		wait->Resume();
	}
}

void TaskLoop::TestConditions()
{
	WaitList tested;
	// Unmet conditions and new ones go into `_conditions`, so none is tested twice in a phase.
	tested.Take(_conditions);
	while (WaitNode* node = tested.Pop())
	{
		TaskRun& run = *node->_run;
		bool isMet = false;
		bool isOver = false;
		{
			// The condition lives in the task's frame: whoever ends the task from within must not free it yet.
			const Execution execution(run);
			isMet = static_cast<ConditionWait*>(node)->IsMet();
			isOver = execution.isOver;
		}
		if (isOver)
			run.Finish(eTaskEnd::Cancelled);
		else if (isMet)
			node->Resume();
		else
			_conditions.Add(*node);
	}
}

void TaskLoop::Post(std::function<void()> function) { _workers->Post(std::move(function)); }

void TaskLoop::RunInWorker(std::function<void()> work)
{
#if defined(__SANITIZE_THREAD__)
	constexpr bool kMayBeInline = false; // the sanitizer is to see what players run
#else
	constexpr bool kMayBeInline = true;
#endif
	if (kMayBeInline && InlineWorkers::AreWanted())
		work();
	else
		_workers->Start(std::move(work));
}

void TaskLoop::RunPosted()
{
	for (const std::function<void()>& function : _workers->TakePosted())
	{
		try
		{
			function();
		}
		catch (...)
		{
			LogFault("A posted function", nullptr, std::current_exception());
		}
	}
}

TimedWait::~TimedWait()
{
	// Set only while the entry stands in the clock, as when a waiting task is cancelled.
	if (_clock != nullptr)
		_clock->erase(_place);
}

void TimedWait::Enter()
{
	TaskLoop& loop = TaskLoop::Current();
	const double now = _realTime ? loop._realTime : loop._gameTime;
	// Never due in the phase in which it was started, however short the wait. A time that is no number counts as none, by
	// the order of the two: in the clock it would stand in everybody's way for ever.
	const double due = std::max(std::nextafter(now, std::numeric_limits<double>::infinity()), now + _seconds);
	_clock = _realTime ? &loop._realTimed : &loop._gameTimed;
	_place = _clock->emplace(due, this);
}

bool ConditionWait::IsMet() noexcept
{
	try
	{
		return _test(_condition);
	}
	catch (...)
	{
		_error = std::current_exception();
		// Counts as met, so that the task wakes and await_resume throws the error there.
		return true;
	}
}

bool First::Awaiter::await_ready() const noexcept { return tasks.empty(); }

std::size_t First::Awaiter::await_resume()
{
	const std::size_t winner = Winner();
	// Destroys the losers' frames before the awaiting task goes on, and before Rethrow, so that
	// they end on an error too.
	tasks.clear();
	Rethrow();
	return winner;
}
