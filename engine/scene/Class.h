#pragma once

#include "engine/core/ForEach.h"
#include "engine/scene/Component.h"
#include "engine/scene/FieldType.h"

#include <cstddef>
#include <memory>
#include <type_traits>
#include <typeinfo>

// Templates, buttons and clips name classes, fields and operations. A component says in its class body which ones:
//
//	class UITrainerPopup : public FComponent
//	{
//		FIELDS(UITrainerPopup, kPointsLabel, kSkillList)
//		OPERATIONS(UITrainerPopup, OnClick_LearnBtn)
//		...
//	};
//
// A class without either writes COMPONENT(NamePlate) when templates create it, and nothing when only code does.
// Small records that stand in fields (lists of rows, say) use FIELDS, too. Inherited fields and operations count.

struct Field
{
	const char* name;
	std::size_t offset;
	const FieldType* type;

	void* In(void* owner) const { return static_cast<char*>(owner) + offset; }
	const void* In(const void* owner) const { return static_cast<const char*>(owner) + offset; }
};

struct Operation
{
	const char* name;
	const FieldType* takes; // flags, numbers, enumerations and texts; null for an operation without argument
	void (*call)(Component& component, const Argument& argument);
};

/// Reflection: what the engine knows about a class of components. Where a class has several bases, the component comes first.
class ClassInfo
{
public:
	template <class T>
	static const ClassInfo& Of();
	/// By name; null where no such class was linked.
	static const ClassInfo* Find(std::string_view name);
	static std::vector<const ClassInfo*> All();

	const std::string& Name() const { return _name; }
	/// The nearest base class that the engine knows; null for direct children of Component.
	const ClassInfo* Base() const;
	bool IsA(const ClassInfo& other) const;
	/// Null for abstract classes.
	std::unique_ptr<Component> Create() const;
	bool Has(eHook hook) const { return _hooks[static_cast<int>(hook)]; }

	/// Own and inherited ones; null when there is no such name.
	const Field* FindField(std::string_view name) const;
	const Operation* FindOperation(std::string_view name) const;
	/// Own ones only: go on with Base.
	std::span<const Field> OwnFields() const { return _fields; }
	std::span<const Operation> OwnOperations() const { return _operations; }

	ClassInfo(const std::type_info& type, Component* (*create)(), const bool (&hooks)[static_cast<int>(eHook::Count)]);

private:
	friend struct ClassRegistration;
	template <class T>
	static ClassInfo& Declare();
	static void Enter(ClassInfo& info);

	const std::type_info& _type;
	mutable const ClassInfo* _base = nullptr;
	mutable std::size_t _baseFoundAmong = 0; // so many classes were known when _base was looked up
	std::string _name;
	Component* (*_create)();
	bool _hooks[static_cast<int>(eHook::Count)] = {};
	std::span<const Field> _fields;
	std::span<const Operation> _operations;
};

/// Puts a class into the register before main runs. Tables are compiled where this is written, which is one file for each
/// class: for the classes of headers the build writes it (cmake/Classes.cmake), in a source file the macros do.
struct ClassRegistration
{
	explicit ClassRegistration(void (*enter)()) { enter(); }

	template <class T>
	static void Fields()
	{
		if constexpr (std::is_base_of_v<Component, T>)
			ClassInfo::Declare<T>()._fields = T::ReflectedFields();
	}
	template <class T>
	static void Operations()
	{
		ClassInfo::Declare<T>()._operations = T::ReflectedOperations();
	}
	template <class T>
	static void Name()
	{
		ClassInfo::Declare<T>();
	}
};

/// Tells which hooks a class replaces, so that nobody calls the others. A private replacement cannot be named from
/// here, and that alone says that there is one.
template <class T>
struct HookProbe : T
{
	template <class Hook>
	static constexpr bool IsDefault = std::is_same_v<Hook, void (Component::*)()>;

	// clang-format off
	static constexpr bool kHooks[static_cast<int>(eHook::Count)] = {
		!requires { requires IsDefault<decltype(&HookProbe::OnSceneStart)>; },
		!requires { requires IsDefault<decltype(&HookProbe::OnFrame)>; },
		!requires { requires IsDefault<decltype(&HookProbe::OnFixedStep)>; },
		!requires { requires IsDefault<decltype(&HookProbe::OnLateFrame)>; },
		!requires { requires IsDefault<decltype(&HookProbe::OnMoved)>; },
	};
// clang-format on
}
;

template <class T>
ClassInfo& ClassInfo::Declare()
{
	static ClassInfo& info = []() -> ClassInfo& {
		Component* (*create)() = nullptr;
		if constexpr (std::is_default_constructible_v<T>)
			create = []() -> Component* { return new T; };
		static ClassInfo made(typeid(T), create, HookProbe<T>::kHooks);
		Enter(made);
		return made;
	}();
	return info;
}

template <class T>
const ClassInfo& ClassInfo::Of()
{
	return Declare<T>();
}

template <class T>
const ClassInfo* ClassOfTarget()
{
	// Fields may also ask for any component at all.
	if constexpr (std::is_same_v<T, Component>)
		return nullptr;
	else
		return &ClassInfo::Of<T>();
}

/// Empty for a number.
std::string TextOfArgument(const Argument& argument);
/// 0 for a text. A double holds both kinds of number exactly.
double NumberOfArgument(const Argument& argument);

template <class T>
T ArgumentAs(const Argument& argument)
{
	if constexpr (std::is_same_v<T, Argument>)
		return argument;
	else if constexpr (std::is_same_v<T, std::string>)
		return TextOfArgument(argument);
	else if constexpr (std::is_floating_point_v<T> || std::is_same_v<T, bool>)
		return static_cast<T>(NumberOfArgument(argument));
	else
		return static_cast<T>(static_cast<std::int64_t>(NumberOfArgument(argument)));
}

/// Calls a member function whatever it takes and gives; a task that it gives is started on the component.
template <auto Function>
struct OperationCall;

void StartOperation(Component& component, Task task);

template <class T, class Result, class... Arguments, Result (T::*Function)(Arguments...)>
struct OperationCall<Function>
{
	static_assert(sizeof...(Arguments) <= 1, "An operation takes nothing, a flag, a number or a text.");

	static const FieldType* Takes()
	{
		if constexpr (sizeof...(Arguments) == 0)
			return nullptr;
		else
			return &TypeOfField<std::decay_t<Arguments>...>();
	}
	static void Call(Component& component, [[maybe_unused]] const Argument& argument)
	{
		T& target = static_cast<T&>(component);
		if constexpr (std::is_same_v<Result, Task>)
			StartOperation(component, (target.*Function)(ArgumentAs<std::decay_t<Arguments>>(argument)...));
		else
			(target.*Function)(ArgumentAs<std::decay_t<Arguments>>(argument)...);
	}
};

#define REFLECT_FIELD(Class, name) Field{ #name, offsetof(Class, name), &TypeOfField<decltype(Class::name)>() },
#define REFLECT_OPERATION(Class, name)                                                                                           \
	Operation{ #name, OperationCall<&Class::name>::Takes(), &OperationCall<&Class::name>::Call },

// REGISTER_IN_SOURCE gives a registration in a source file, which stands at include level 0, and nothing in a header.
#define REGISTER_AT_0 ~, REGISTER_HERE
#define REGISTER_HERE(What, Class) inline static const ClassRegistration _registered##What{ &ClassRegistration::What<Class> };
#define REGISTER_ELSEWHERE(What, Class)
#define REGISTER_SECOND(first, second, ...) second
#define REGISTER_CHOOSE(...) REGISTER_SECOND(__VA_ARGS__)
#define REGISTER_PROBE(level) REGISTER_CHOOSE(REGISTER_AT_##level, REGISTER_ELSEWHERE, ~)
#define REGISTER_AT(level) REGISTER_PROBE(level)
#define REGISTER_IN_SOURCE REGISTER_AT(__INCLUDE_LEVEL__)

// The tables are templates so that a file which only includes the class does not compile them.
#define FIELDS(Class, ...)                                                                                                       \
	friend struct ::ClassRegistration;                                                                                           \
	template <class Self = Class>                                                                                                \
	static std::span<const Field> ReflectedFields()                                                                              \
	{                                                                                                                            \
		static const Field fields[] = { FOR_EACH_WITH(REFLECT_FIELD, Self, __VA_ARGS__) };                                       \
		return fields;                                                                                                           \
	}                                                                                                                            \
	REGISTER_IN_SOURCE(Fields, Class)

#define OPERATIONS(Class, ...)                                                                                                   \
	friend struct ::ClassRegistration;                                                                                           \
	template <class Self = Class>                                                                                                \
	static std::span<const Operation> ReflectedOperations()                                                                      \
	{                                                                                                                            \
		static const Operation operations[] = { FOR_EACH_WITH(REFLECT_OPERATION, Self, __VA_ARGS__) };                           \
		return operations;                                                                                                       \
	}                                                                                                                            \
	REGISTER_IN_SOURCE(Operations, Class)

#define COMPONENT(Class) REGISTER_IN_SOURCE(Name, Class)
