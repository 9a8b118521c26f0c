#include "engine/scene/Class.h"

#include <algorithm>
#include <cstdlib>
#include <cxxabi.h>

static std::vector<ClassInfo*>& Register()
{
	static std::vector<ClassInfo*> classes;
	return classes;
}

static std::string NameOf(const std::type_info& type)
{
	int status = 0;
	const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
	return name != nullptr ? name.get() : type.name();
}

ClassInfo::ClassInfo(const std::type_info& type, Component* (*create)(), const bool (&hooks)[static_cast<int>(eHook::Count)])
	: _type(type), _name(NameOf(type)), _create(create)
{
	std::copy(std::begin(hooks), std::end(hooks), _hooks);
}

void ClassInfo::Enter(ClassInfo& info)
{
	Register().push_back(&info);
}

const ClassInfo* ClassInfo::Find(std::string_view name)
{
	for (const ClassInfo* info : Register())
		if (info->_name == name)
			return info;
	return nullptr;
}

std::vector<const ClassInfo*> ClassInfo::All()
{
	return { Register().begin(), Register().end() };
}

/// The compiler keeps the base of every class with virtual functions: nobody has to write it down a second time.
static const std::type_info* BaseOf(const std::type_info& type)
{
	const auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type);
	return single != nullptr ? single->__base_type : nullptr;
}

const ClassInfo* ClassInfo::Base() const
{
	for (const std::type_info* type = BaseOf(_type); type != nullptr; type = BaseOf(*type))
		for (const ClassInfo* info : Register())
			if (info->_type == *type)
				return info;
	return nullptr;
}

bool ClassInfo::IsA(const ClassInfo& other) const
{
	for (const std::type_info* type = &_type; type != nullptr; type = BaseOf(*type))
		if (*type == other._type)
			return true;
	return false;
}

std::unique_ptr<Component> ClassInfo::Create() const
{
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

void StartOperation(Component& component, Task task)
{
	component.StartTask(std::move(task));
}
