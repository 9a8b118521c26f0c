#pragma once

#include "engine/core/Curve.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Math.h"
#include "engine/task/Ref.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

class CallList;
class ClassInfo;
class Component;
class Object;
struct Field;

enum class eFieldKind
{
	None,
	Bool,
	Int,
	Float,
	Text,
	Enum,
	Value,     // anything else that is read from a text: vectors, colours, curves
	Object,    // points to an object of the same template
	Component, // points to a component of the same template
	Record,
	List,
	Calls, // what a click or the end of a clip sets off
};

/// What a caller hands to an operation: nothing, a number or a text. Flags and enumerations travel as numbers.
using Argument = std::variant<std::monostate, int, float, std::string>;

/// How to deserialize, copy and point a field of one type. Plain functions in a table, so that a hundred classes compile fast.
struct FieldType
{
	eFieldKind kind;
	std::size_t size;

	/// Values: reads the text, or throws a std::runtime_error that says what may stand there.
	void (*read)(void* field, std::string_view text) = nullptr;
	void (*copy)(void* to, const void* from) = nullptr;
	/// Flags, numbers, enumerations and texts: the value, as operations take it.
	Argument (*argument)(const void* field) = nullptr;

	/// Components: which class. Objects and components: what the field points to, as an object or component.
	const ClassInfo* (*target)() = nullptr;
	void (*point)(void* field, Referable* target) = nullptr;
	Referable* (*pointee)(const void* field) = nullptr;
	bool mayBeNone = false;

	std::span<const Field> (*fields)() = nullptr;

	const FieldType* element = nullptr;
	void (*resize)(void* list, std::size_t count) = nullptr;
	std::size_t (*count)(const void* list) = nullptr;
	void* (*at)(void* list, std::size_t index) = nullptr;
};

/// Types of their own become fields by `void ReadField(T& field, std::string_view text)` beside the type.
void ReadField(bool& field, std::string_view text);
void ReadField(float& field, std::string_view text);
void ReadField(double& field, std::string_view text);
void ReadField(std::string& field, std::string_view text);
void ReadField(Vec2& field, std::string_view text);
void ReadField(Vec3& field, std::string_view text);
void ReadField(Vec4& field, std::string_view text);
void ReadField(Quat& field, std::string_view text); // three Euler angles in degrees
void ReadField(Color& field, std::string_view text);
/// "Linear", "EaseInOut", or keys of two or four numbers: "0 0, 0.3 1.2, 1 1" (time, value, slope before, slope after).
void ReadField(Curve& field, std::string_view text);
/// Colours at even distances: "FF0000 FFFF00 FFFFFF80".
void ReadField(Gradient& field, std::string_view text);

/// A number where it is one, else the text.
void ReadField(Argument& field, std::string_view text);

std::int64_t ReadWhole(std::string_view text, std::int64_t lowest, std::int64_t highest);

template <std::integral T>
void ReadField(T& field, std::string_view text)
{
	constexpr std::int64_t highest =
		sizeof(T) == 8 ? std::numeric_limits<std::int64_t>::max() : static_cast<std::int64_t>(std::numeric_limits<T>::max());
	field = static_cast<T>(ReadWhole(text, static_cast<std::int64_t>(std::numeric_limits<T>::min()), highest));
}

template <NamedEnum E>
void ReadField(E& field, std::string_view text)
{
	field = ParseEnum<E>(text);
}

template <class T>
inline constexpr bool isVector = false;
template <class T>
inline constexpr bool isVector<std::vector<T>> = true;

/// A field that points to a child which some templates leave out. Plain pointers must find theirs.
template <class T>
class Optional
{
public:
	Optional(T* target = nullptr) : _target(target) {}
	T* Get() const { return _target; }
	T* operator->() const { return _target; }
	T& operator*() const { return *_target; }
	explicit operator bool() const { return _target != nullptr; }

private:
	T* _target;
};
template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<Optional<T>> = true;

template <class T>
struct PointedTo
{
	using Type = void;
};
template <class T>
struct PointedTo<Optional<T>>
{
	using Type = T;
};
template <class T>
struct PointedTo<T*>
{
	using Type = T;
};
template <class T>
struct PointedTo<Ref<T>>
{
	using Type = T;
};

template <class T>
concept FieldRecord = requires
{
	T::ReflectedFields();
}
&&!std::is_pointer_v<T>;

template <class T>
constexpr eFieldKind KindOf()
{
	using Target = typename PointedTo<T>::Type;
	if constexpr (std::is_same_v<T, bool>)
		return eFieldKind::Bool;
	else if constexpr (std::is_integral_v<T>)
		return eFieldKind::Int;
	else if constexpr (std::is_floating_point_v<T>)
		return eFieldKind::Float;
	else if constexpr (std::is_same_v<T, std::string>)
		return eFieldKind::Text;
	else if constexpr (std::is_enum_v<T>)
		return eFieldKind::Enum;
	else if constexpr (std::is_same_v<Target, Object>)
		return eFieldKind::Object;
	else if constexpr (!std::is_void_v<Target>)
		return eFieldKind::Component;
	else if constexpr (isVector<T>)
		return eFieldKind::List;
	else if constexpr (std::is_same_v<T, CallList>)
		return eFieldKind::Calls;
	else if constexpr (FieldRecord<T>)
		return eFieldKind::Record;
	else
		return eFieldKind::Value;
}

template <class T>
const ClassInfo* ClassOfTarget(); // defined in Class.h

template <class T>
FieldType MakeFieldType();

template <class T>
const FieldType& TypeOfField()
{
	static const FieldType type = MakeFieldType<T>();
	return type;
}

template <class T>
FieldType MakeFieldType()
{
	constexpr eFieldKind kind = KindOf<T>();
	FieldType type{ kind, sizeof(T) };
	type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
	if constexpr (kind == eFieldKind::Object || kind == eFieldKind::Component)
	{
		using Target = typename PointedTo<T>::Type;
		if constexpr (kind == eFieldKind::Component)
			type.target = &ClassOfTarget<Target>;
		type.mayBeNone = isOptional<T>;
		type.point = [](void* field, Referable* target) { *static_cast<T*>(field) = static_cast<Target*>(target); };
		type.pointee = [](const void* field) -> Referable* {
			const T& value = *static_cast<const T*>(field);
			if constexpr (std::is_pointer_v<T>)
				return value;
			else
				return value.Get();
		};
	}
	else if constexpr (kind == eFieldKind::List)
	{
		using Element = typename T::value_type;
		static_assert(!std::is_same_v<Element, bool>, "A list of flags has no elements to point to: use int.");
		type.element = &TypeOfField<Element>();
		type.resize = [](void* list, std::size_t count) { static_cast<T*>(list)->resize(count); };
		type.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
		type.at = [](void* list, std::size_t index) -> void* { return &(*static_cast<T*>(list))[index]; };
	}
	else if constexpr (kind == eFieldKind::Record || kind == eFieldKind::Calls)
		type.fields = &T::ReflectedFields;
	else
		type.read = [](void* field, std::string_view text) { ReadField(*static_cast<T*>(field), text); };
	if constexpr (kind == eFieldKind::Text)
		type.argument = [](const void* field) { return Argument(*static_cast<const T*>(field)); };
	else if constexpr (std::is_same_v<T, Argument>)
		type.argument = [](const void* field) { return *static_cast<const Argument*>(field); };
	else if constexpr (std::is_floating_point_v<T>)
		type.argument = [](const void* field) { return Argument(static_cast<float>(*static_cast<const T*>(field))); };
	else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
		type.argument = [](const void* field) { return Argument(static_cast<int>(*static_cast<const T*>(field))); };
	return type;
}
