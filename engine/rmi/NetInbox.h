/// The queue of one session's events, from the network thread to the main thread.
#pragma once

#include "engine/rmi/NetClient.h"

#include <atomic>
#include <mutex>
#include <utility>
#include <vector>

struct NetEvent
{
	enum eKind
	{
		Join,
		Leave,
		Offline,
		Online,
		Message,
		ZippedMessage,
	};

	eKind kind;
	std::string bytes; // the message, or the reply to the join
	NetError error;
};

class NetInbox
{
public:
	void Push(NetEvent event)
	{
		const std::lock_guard lock(_mutex);
		_bytes += sizeof(event) + event.bytes.size();
		_events.push_back(std::move(event));
	}

	/// Takes no lock when there is nothing.
	std::vector<NetEvent> TakeAll()
	{
		if (_bytes == 0)
			return {};
		const std::lock_guard lock(_mutex);
		_bytes = 0;
		return std::exchange(_events, {});
	}

	size_t Bytes() const { return _bytes; }

private:
	std::mutex _mutex;
	std::vector<NetEvent> _events;
	std::atomic<size_t> _bytes = 0;
};
