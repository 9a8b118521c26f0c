/// An ordered list of the player's records, each of which can also be found by its key.
///
/// Records are shared: a screen may keep the unit it shows, and the unit stays whole when the player sells it meanwhile. It
/// is const for whoever got it from a const list, or by walking over one; only a list that is not const gives it to be changed.
/// A record's key must not change once the record is in a list and somebody has searched that list.
#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

/// One place of the key index: open addressing, the next place is tried when one is taken.
struct RecordSlot
{
	int64_t key;
	uint32_t place; // counted from 1; 0 is free
};

template <class T>
class RecordList
{
public:
	using Ref = std::shared_ptr<const T>;

	auto begin() const { return _items.begin(); }
	auto end() const { return _items.end(); }
	size_t size() const { return _items.size(); }
	bool empty() const { return _items.empty(); }
	const Ref& operator[](size_t index) const { return _items[index]; }
	std::shared_ptr<T> operator[](size_t index) { return std::const_pointer_cast<T>(_items[index]); }
	/// For sorting copies and handing them to screens.
	const std::vector<Ref>& Items() const { return _items; }

	/// The first record with this key, or null.
	Ref Find(int64_t key) const
	{
		const RecordSlot* slot = Search(key);
		return slot ? _items[slot->place - 1] : nullptr;
	}
	std::shared_ptr<T> Find(int64_t key) { return std::const_pointer_cast<T>(std::as_const(*this).Find(key)); }
	/// The same without taking a share, for a look in passing.
	const T* Look(int64_t key) const
	{
		const RecordSlot* slot = Search(key);
		return slot ? _items[slot->place - 1].get() : nullptr;
	}
	T* Look(int64_t key) { return const_cast<T*>(std::as_const(*this).Look(key)); }
	/// Changes them all: `for (UnitData& unit : list.Mutable())`
	auto Mutable() { return MutableRecords{ _items }; }
	/// A new record must be filled, key included, before the next search. `isNew` tells that it was added.
	T& FindOrAdd(int64_t key, bool* isNew = nullptr)
	{
		T* found = Look(key);
		if (isNew)
			*isNew = !found;
		return found ? *found : Add();
	}

	T& Add(T record = {})
	{
		auto added = std::make_shared<T>(std::move(record));
		_items.push_back(added);
		return *added;
	}
	void Add(std::shared_ptr<T> record) { _items.push_back(std::move(record)); }
	void reserve(size_t count) { _items.reserve(count); }

	/// False when there is no such record.
	bool Remove(int64_t key)
	{
		const RecordSlot* slot = Search(key);
		if (!slot)
			return false;
		_items.erase(_items.begin() + (slot->place - 1));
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
	/// None of the records was made const, so that taking it off is sound.
	struct MutableRecords
	{
		struct Iterator
		{
			typename std::vector<Ref>::const_iterator place;

			T& operator*() const { return const_cast<T&>(**place); }
			Iterator& operator++() { return ++place, *this; }
			bool operator==(const Iterator&) const = default;
		};
		const std::vector<Ref>& items;

		Iterator begin() const { return { items.begin() }; }
		Iterator end() const { return { items.end() }; }
	};

	void Forget()
	{
		_slots.clear();
		_known = 0;
	}
	RecordSlot& SlotOf(int64_t key) const
	{
		const size_t mask = _slots.size() - 1;
		size_t index = static_cast<uint64_t>(key) * 0x9E3779B97F4A7C15ull >> 32 & mask;
		while (_slots[index].place != 0 && _slots[index].key != key)
			index = (index + 1) & mask;
		return _slots[index];
	}
	/// The index follows the list only when somebody searches: a new record gets its key after it was added.
	void TakeIn() const
	{
		if (_items.size() * 2 > _slots.size())
		{
			_slots.assign(std::bit_ceil(std::max<size_t>(16, std::max(_items.size(), _items.capacity()) * 2)), {});
			_known = 0;
		}
		for (; _known < _items.size(); _known++)
			if (const int64_t key = _items[_known]->Key(); SlotOf(key).place == 0)
				SlotOf(key) = { key, static_cast<uint32_t>(_known) + 1 };
	}
	const RecordSlot* Search(int64_t key) const
	{
		if (_items.empty())
			return nullptr;
		if (_known < _items.size())
			TakeIn();
		const RecordSlot& slot = SlotOf(key);
		return slot.place == 0 ? nullptr : &slot;
	}

	std::vector<Ref> _items;
	mutable std::vector<RecordSlot> _slots;
	mutable size_t _known = 0; // so many of the items are in _slots
};
