/*
 * Keeps one register of the component classes and answers questions about them by name and by
 * type. Classes enter it through static registrations or when they are first asked for, and their
 * base classes are read from the compiler's own type information. Searches for fields and
 * operations climb from a class to its nearest registered base, and so on up.
 */
#include "engine/scene/Class.h"

#include <algorithm>
#include <cstdlib>
#include <cxxabi.h>
#include <typeindex>
#include <unordered_map>

namespace
{
struct ClassRegister
{
	std::vector<const ClassInfo*> all;
	// The keys are views of each ClassInfo's own name, so an entered ClassInfo must neither move
	// nor go away.
	std::unordered_map<std::string_view, const ClassInfo*> byName;
	std::unordered_map<std::type_index, const ClassInfo*> byType;
};
} // namespace

static ClassRegister& Register()
{
	// Made at first use, because registrations in other sources run before main in no fixed order
	// and may come before any plain global here.
	static ClassRegister classes;
	return classes;
}

static std::string NameOf(const std::type_info& type)
{
	int status = 0;
	// The demangled name is allocated with malloc and therefore needs free. If demangling fails,
	// the mangled name serves.
	const std::unique_ptr<char, decltype(&std::free)> name(
		abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
	return name != nullptr ? name.get() : type.name();
}

ClassInfo::ClassInfo(const std::type_info& type, Component* (*create)(), const bool (&hooks)[static_cast<int>(eHook::Count)])
	: _type(type), _name(NameOf(type)), _create(create)
{
	std::copy(std::begin(hooks), std::end(hooks), _hooks);
}

void ClassInfo::Enter(ClassInfo& info)
{
	Register().all.push_back(&info);
	// emplace does not overwrite: of two classes with the same name, Find returns the one that
	// entered first, while All lists both.
	Register().byName.emplace(info._name, &info);
	Register().byType.emplace(info._type, &info);
}

const ClassInfo* ClassInfo::Find(std::string_view name)
{
	const auto found = Register().byName.find(name);
	return found != Register().byName.end() ? found->second : nullptr;
}

std::vector<const ClassInfo*> ClassInfo::All() { return Register().all; }

/// The compiler keeps the base of every class with virtual functions: nobody has to write it down a second time.
static const std::type_info* BaseOf(const std::type_info& type)
{
	if (const auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type))
		return single->__base_type;
	// With several bases only the first is followed, so a component base in second place would not
	// be found.
	if (const auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type))
		return several->__base_info[0].__base_type;
	return nullptr;
}

const ClassInfo* ClassInfo::Base() const
{
	const ClassRegister& classes = Register();
	// The answer holds only while no class has been added. If C derives from B and B from A, and
	// only A and C are registered, C's base is A; once B enters, the count differs and the search
	// gives B. The count starts at 0, so the first question always searches.
	if (_baseFoundAmong == classes.all.size())
		return _base;
	_baseFoundAmong = classes.all.size();
	_base = nullptr;
	for (const std::type_info* type = BaseOf(_type); type != nullptr && _base == nullptr; type = BaseOf(*type))
		if (const auto found = classes.byType.find(*type); found != classes.byType.end())
			_base = found->second;
	return _base;
}

bool ClassInfo::IsA(const ClassInfo& other) const
{
	// Climbs the type information rather than Base, so unregistered classes in between do not
	// matter, and a class is also itself.
	for (const std::type_info* type = &_type; type != nullptr; type = BaseOf(*type))
		if (*type == other._type)
			return true;
	return false;
}

std::unique_ptr<Component> ClassInfo::Create() const
{
	const Component::Building building;
	return std::unique_ptr<Component>(_create != nullptr ? _create() : nullptr);
}

template <class Entry>
static const Entry* FindIn(std::span<const Entry> entries, std::string_view name)
{
	const auto found = std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.name == name; });
	return found != entries.end() ? &*found : nullptr;
}

const Field* ClassInfo::FindField(std::string_view name) const
{
	// Own entries come first, so a field hides one of the same name in a base.
	for (const ClassInfo* info = this; info != nullptr; info = info->Base())
		if (const Field* field = FindIn(info->_fields, name))
			return field;
	return nullptr;
}

const Operation* ClassInfo::FindOperation(std::string_view name) const
{
	for (const ClassInfo* info = this; info != nullptr; info = info->Base())
		if (const Operation* operation = FindIn(info->_operations, name))
			return operation;
	return nullptr;
}

void StartOperation(Component& component, Task task) { component.StartTask(std::move(task)); }

std::string TextOfArgument(const Argument& argument)
{
	const auto* text = std::get_if<std::string>(&argument);
	return text != nullptr ? *text : std::string();
}

double NumberOfArgument(const Argument& argument)
{
	// An empty argument gives 0 as well, which a flag takes as false.
	if (const auto* whole = std::get_if<int>(&argument))
		return *whole;
	const auto* number = std::get_if<float>(&argument);
	return number != nullptr ? *number : 0;
}
