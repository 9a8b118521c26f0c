/// An ordered list of the player's records, each of which can also be found by its key.
///
/// Records are shared: a screen may keep the unit it shows, and the unit stays whole when the player sells it meanwhile.
/// A record's key must not change once the record is in a list and somebody has searched that list.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

template <class T>
class RecordList
{
public:
	using Ref = std::shared_ptr<T>;

	auto begin() const { return _items.begin(); }
	auto end() const { return _items.end(); }
	size_t size() const { return _items.size(); }
	bool empty() const { return _items.empty(); }
	const Ref& operator[](size_t index) const { return _items[index]; }
	/// For sorting copies and handing them to screens.
	const std::vector<Ref>& Items() const { return _items; }

	/// The first record with this key, or none.
	Ref Find(int64_t key) const
	{
		const T* found = Look(key);
		return found ? _items[_places.find(key)->second] : nullptr;
	}
	/// The same without taking a share, for a look in passing.
	T* Look(int64_t key) const
	{
		for (; _known < _items.size(); _known++)
			_places.try_emplace(_items[_known]->Key(), static_cast<uint32_t>(_known));
		const auto found = _places.find(key);
		return found == _places.end() ? nullptr : _items[found->second].get();
	}
	/// A new record must be filled, key included, before the next search. `isNew` tells that it was added.
	T& FindOrAdd(int64_t key, bool* isNew = nullptr)
	{
		T* found = Look(key);
		if (isNew)
			*isNew = !found;
		return found ? *found : Add();
	}

	T& Add(T record = {}) { return *_items.emplace_back(std::make_shared<T>(std::move(record))); }
	void Add(Ref record) { _items.push_back(std::move(record)); }
	void reserve(size_t count)
	{
		_items.reserve(count);
		_places.reserve(count);
	}

	/// False when there is no such record.
	bool Remove(int64_t key)
	{
		if (!Look(key))
			return false;
		_items.erase(_items.begin() + _places.find(key)->second);
		Forget();
		return true;
	}
	template <class Test>
	void RemoveAll(const Test& test)
	{
		std::erase_if(_items, [&](const Ref& item) { return test(*item); });
		Forget();
	}
	/// Records that are equal keep their order.
	template <class Before>
	void Sort(const Before& before)
	{
		std::stable_sort(_items.begin(), _items.end(), [&](const Ref& a, const Ref& b) { return before(*a, *b); });
		Forget();
	}
	void clear()
	{
		_items.clear();
		Forget();
	}

private:
	void Forget()
	{
		_places.clear();
		_known = 0;
	}

	std::vector<Ref> _items;
	mutable std::unordered_map<int64_t, uint32_t> _places;
	mutable size_t _known = 0;	// so many of the items are in _places
};
