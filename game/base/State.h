/// One of several states, each named by an enumeration value, with an optional say in whether it may begin.
#pragma once

#include <cstdint>
#include <functional>
#include <typeindex>
#include <utility>
#include <vector>

class State
{
public:
	/// Values of several enumerations may stand side by side.
	using Id = std::pair<std::type_index, int64_t>;
	template <class E>
	static Id IdOf(E value)
	{
		return { typeid(E), static_cast<int64_t>(value) };
	}

	/// The first state that is bound is the current one. Binding a value again changes nothing.
	template <class E>
	void Bind(E value, std::function<bool(bool)> callback = {})
	{
		if (Find(IdOf(value)) == _list.size())
			_list.push_back({ IdOf(value), std::move(callback) });
	}
	/// The current state stays when there is no such state, or when its callback refuses.
	template <class E>
	void ChangeState(E value, bool parameter)
	{
		const size_t index = Find(IdOf(value));
		if (index < _list.size() && (!_list[index].callback || _list[index].callback(parameter)))
			_current = index;
	}
	/// Throws while nothing is bound.
	const Id& Current() const { return _list.at(_current).id; }
	void Clear()
	{
		_list.clear();
		_current = 0;
	}

private:
	struct Entry
	{
		Id id;
		std::function<bool(bool)> callback;
	};
	size_t Find(const Id& id) const
	{
		size_t index = 0;
		while (index < _list.size() && _list[index].id != id)
			index++;
		return index;
	}

	std::vector<Entry> _list;
	size_t _current = 0;
};
