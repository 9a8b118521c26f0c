/*
 * Runs the callbacks that templates wire and code adds. A wired call either holds its component
 * and operation or only a name, which is looked up from the caller's object upwards at each run. A
 * list runs its wired calls first and its functions after them, and catches what each one throws
 * before it goes on.
 */
#include "engine/scene/Call.h"

#include "engine/scene/Object.h"
#include "engine/task/Fault.h"

#include <stdexcept>

namespace
{
struct Receiver
{
	Component* component = nullptr;
	const Operation* operation = nullptr;
};
} // namespace

// The nearest object wins, starting with `from` itself; within one object it is the first
// component whose class, or a base of it, has the operation.
static Receiver FindReceiver(const Object& from, std::string_view name)
{
	for (const Object* object = &from; object != nullptr; object = object->Parent())
		for (const auto& component : object->Components())
			if (const Operation* operation = component->Class().FindOperation(name))
				return { component.get(), operation };
	return {};
}

Call::Call(std::string operation, Argument constant) : _name(std::move(operation)), _constant(std::move(constant)) {}

Call::Call(Component& target, const Operation& operation, Argument constant)
	: _name(operation.name), _target(target), _operation(&operation), _constant(std::move(constant))
{
}

void Call::Run(Component& caller, const Argument& given) const
{
	Receiver receiver{ _target.Get(), _operation };
	// Must be asked before the component: a call by name has no target either, and only
	// `_operation` tells it from a call whose target is gone.
	if (_operation == nullptr)
	{
		receiver = FindReceiver(caller.Owner(), _name);
		if (receiver.component == nullptr)
			throw std::runtime_error("no component above has the operation '" + _name + "'");
	}
	if (receiver.component == nullptr)
		return; // destroyed meanwhile
	// A source field goes before the constant, and the constant before what is given: with the
	// constant 10, a slider that gives 0.5 still passes 10. If the source component is gone,
	// nothing is called.
	if (_sourceField == nullptr)
		receiver.operation->call(*receiver.component, std::holds_alternative<std::monostate>(_constant) ? given : _constant);
	else if (const Component* source = _source.Get())
		receiver.operation->call(*receiver.component, _sourceField->type->argument(_sourceField->In(source)));
}

CallList::CallList() = default;
CallList::~CallList() = default;
CallList::CallList(const CallList& other) : _calls(other._calls) {}
CallList::CallList(CallList&&) noexcept = default;
CallList& CallList::operator=(CallList&&) noexcept = default;

CallList& CallList::operator=(const CallList& other)
{
	// Functions that this list already has stay; only the wired calls are replaced.
	_calls = other._calls;
	return *this;
}

void CallList::Add(Component& target, std::string_view operation, Argument constant)
{
	const Operation* found = target.Class().FindOperation(operation);
	if (found == nullptr)
		throw std::logic_error(target.Class().Name() + " has no operation '" + std::string(operation) + "'.");
	_calls.emplace_back(target, *found, std::move(constant));
}

void CallList::Set(std::function<void()> function)
{
	Clear();
	Add(std::move(function));
}

void CallList::Clear()
{
	_calls.clear();
	_functions.clear();
}

template <class Function>
static void RunGuarded(const Ref<Component>& caller, const Function& function)
{
	try
	{
		function();
	}
	catch (...)
	{
		// The caller is asked for only now, through the Ref, since the function may have destroyed
		// it.
		LogFault("A call", caller.Get(), std::current_exception());
	}
}

void CallList::Run(Component& caller, const Argument& given)
{
	// Copies: a call may change this list.
	const std::vector<Call> calls = _calls;
	const std::vector<Function> functions = _functions;
	// After the copy, so that they still run this time, and before the first call, so that a call
	// which runs this list again does not repeat them. One that a call adds with AddOnce stays for
	// the next run.
	std::erase_if(_functions, [](const Function& function) { return function.isOnce; });
	const Ref<Component> self = caller;
	for (const Call& call : calls)
		RunGuarded(self, [&] { call.Run(caller, given); });
	for (const Function& function : functions)
		RunGuarded(self, function.run);
}

bool CallNearest(Object& from, std::string_view operation, const Argument& argument)
{
	// Nothing is caught here, so an error in the operation reaches whoever asked.
	const Receiver receiver = FindReceiver(from, operation);
	if (receiver.component != nullptr)
		receiver.operation->call(*receiver.component, argument);
	return receiver.component != nullptr;
}

void CallList::Add(std::function<void()> function) { _functions.push_back({ std::move(function), false }); }

void CallList::AddOnce(std::function<void()> function) { _functions.push_back({ std::move(function), true }); }

bool CallList::IsEmpty() const { return _calls.empty() && _functions.empty(); }
