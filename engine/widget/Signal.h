#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <vector>

/// An event with its handlers. Handlers belong to a component and end with it; they may add and remove handlers
/// while the signal is being emitted.
template <class... Arguments>
class Signal
{
public:
	using Handler = std::function<void(Arguments...)>;

	void Add(Component& owner, Handler handler) { _entries.push_back({ owner, std::move(handler) }); }
	/// All handlers of that component.
	void Remove(const Component& owner)
	{
		for (Entry& entry : _entries)
			if (entry.owner == &owner)
				entry.owner = nullptr;
		DropEnded();
	}
	/// Replaces all handlers.
	void Set(Component& owner, Handler handler)
	{
		Clear();
		Add(owner, std::move(handler));
	}
	void Clear()
	{
		for (Entry& entry : _entries)
			entry.owner = nullptr;
		DropEnded();
	}
	bool IsEmpty() const { return _entries.empty(); }

	void Raise(Arguments... arguments)
	{
		++_raising;
		// Whoever comes in from here on hears of the next one. A handler is copied since it may end its own entry.
		const std::size_t count = _entries.size();
		for (std::size_t i = 0; i < count; ++i)
			if (_entries[i].owner)
			{
				const Handler handler = _entries[i].handler;
				handler(arguments...);
			}
		--_raising;
		DropEnded();
	}

private:
	struct Entry
	{
		Ref<Component> owner;
		Handler handler;
	};
	void DropEnded()
	{
		if (_raising == 0)
			std::erase_if(_entries, [](const Entry& entry) { return !entry.owner; });
	}

	std::vector<Entry> _entries;
	int _raising = 0;
};
