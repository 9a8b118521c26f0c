#pragma once

#include "engine/scene/Class.h"

#include <functional>
#include <string>
#include <vector>

// Event callbacks: what buttons, sliders, tweens and clips set off. A template writes it as text:
//
//	click="OnClick_CloseBtn"            the operation of the nearest component above that has it
//	click="OnClick_Step(10)"            with a constant
//	click="OnClick_Slot(@FIndex.value)" with a field that is read at the click: of the FIndex on the same object or above
//	click="OnClick_A; OnClick_B(-1)"    both, in this order

/// One operation of one component, with its argument.
class Call
{
public:
	FIELDS(Call, _target, _source) // so that a cloned button calls the cloned screen

	Call() = default;
	/// Finds the operation when it is called: on the object of the caller or the nearest above.
	explicit Call(std::string operation, Argument constant = {});
	Call(Component& target, const Operation& operation, Argument constant = {});

	/// Without an argument of its own the call passes the one that is given: a slider's value, say.
	void Run(Component& caller, const Argument& given) const;

private:
	friend class TemplateReader;

	std::string _name;
	Ref<Component> _target;
	const Operation* _operation = nullptr; // null until it is found
	Argument _constant;
	Ref<Component> _source;
	const Field* _sourceField = nullptr;
};

/// A list of calls, wired by a template or added by code. It may be changed, and its owner destroyed, by the very calls
/// that it makes; an error in one is logged, and the others still run.
class CallList
{
public:
	FIELDS(CallList, _calls)

	CallList();
	~CallList();
	/// Copies take the wired calls only: a function was written for the original's owner.
	CallList(const CallList& other);
	CallList(CallList&&) noexcept;
	CallList& operator=(const CallList& other);
	CallList& operator=(CallList&&) noexcept;

	void Add(std::function<void()> function);
	/// Only for the next time.
	void AddOnce(std::function<void()> function);
	/// Throws when the component has no such operation.
	void Add(Component& target, std::string_view operation, Argument constant = {});
	/// The only one from now on.
	void Set(std::function<void()> function);
	void Clear();
	bool IsEmpty() const;

	/// The caller is the component that the list is a field of.
	void Run(Component& caller, const Argument& given = {});

private:
	friend class TemplateReader;

	struct Function
	{
		std::function<void()> run;
		bool isOnce;
	};

	std::vector<Call> _calls;
	std::vector<Function> _functions;
};

/// Calls an operation by name on this object or the nearest above that has it. False when nobody has.
bool CallNearest(Object& from, std::string_view operation, const Argument& argument = {});
