#pragma once

#include "engine/asset/AssetBytes.h"

#include <memory>
#include <string>
#include <typeindex>
#include <utility>

/// A loaded asset of any type: a picture, a template, a sound.
class Asset
{
public:
	Asset() = default;
	template <class T>
	Asset(std::shared_ptr<T> object) : Asset(typeid(T), std::move(object))
	{
	}
	Asset(std::type_index type, std::shared_ptr<void> object) : _type(type), _object(std::move(object)) {}

	explicit operator bool() const { return _object != nullptr; }
	std::type_index Type() const { return _type; }
	const std::shared_ptr<void>& Object() const { return _object; }
	template <class T>
	bool Is() const
	{
		return _object != nullptr && _type == typeid(T);
	}
	/// Null stays null. An asset of another type is a mistake of the caller, and throws.
	template <class T>
	std::shared_ptr<T> As() const
	{
		if (_object != nullptr && _type != typeid(T))
			throw AssetError("An asset was loaded as one type and is now wanted as another.");
		return std::static_pointer_cast<T>(_object);
	}

private:
	std::type_index _type = typeid(void);
	std::shared_ptr<void> _object;
};
