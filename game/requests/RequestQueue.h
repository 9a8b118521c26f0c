/// The queue through which every online request goes, its send pump and the send time-out.
///
/// One request is in flight at a time, and nothing is ever sent twice: the server would charge twice. The network wait
/// indicator is up while the pump runs.
#pragma once

#include "engine/rmi/Rmi.h"
#include "game/requests/Request.h"

#include <deque>
#include <optional>
#include <utility>
#include <vector>

/// A request as its generated sender wrote it. It is serialized when it is queued, so later changes of the state do not reach it.
struct OutgoingMessage
{
	uint16_t id = 0;
	SendContext context;
	MessageBuffer bytes;
	uint64_t target = 0; // not sent: whom it is about, if a notice about that user completes it
};

class RequestQueue
{
public:
	/// What the pump needs of the connection.
	class Line
	{
	public:
		virtual bool IsUsable() const = 0;
		/// Ends when the line is usable again. If it never is, the line clears the queue.
		virtual Task Restore() = 0;
		virtual void Send(const OutgoingMessage& message) = 0;
		virtual void OnSendTimeOut() = 0;
		virtual float TimeOutSeconds() const = 0;

	protected:
		~Line() = default;
	};

	explicit RequestQueue(Line& line) : _line(line) {}

	/// Ends as a Duplicate while a request with the same message is queued.
	Request AddProtocolData(OutgoingMessage message);
	/// Ahead of all others, even of one in flight: for signing in to a server that was just joined.
	Request AddFirst(OutgoingMessage message);

	bool IsProtocolEmpty() const { return _protocallist.empty(); }
	/// Whether a request in flight waits for this answer.
	bool IsAwaited(uint16_t answerId) const;
	/// The `target` of that request; empty if none waits.
	std::optional<uint64_t> AwaitedTarget(uint16_t answerId) const;
	/// Ends the request in flight that waits for this answer, if there is one.
	void RecvProtocolData(uint16_t answerId, Reply reply);
	/// Removes the first request in flight without ending it, which is left to the caller.
	std::optional<Request> TakeInFlight();
	/// Removes all that wait for a server without ending them.
	std::vector<Request> TakeAll();
	/// What the offline server has granted, while it cannot be saved. Ends once it is on the disk.
	Request AddUnsaved(Reply reply);
	/// Ends all as Dropped, and stops the pump.
	void ClearProtocolData();

private:
	struct ProtocolData
	{
		OutgoingMessage message;
		uint16_t answerId = 0;
		Request request;
		bool IsSend = false;
	};

	Request Insert(std::deque<ProtocolData>::iterator place, OutgoingMessage message);
	Task CheckSendProtocol();
	void SendProtocolData();
	Task TimeoutCheckSend();
	Task EndSaved();

	Line& _line;
	std::deque<ProtocolData> _protocallist;
	bool _isPacketProcessing = false;
	std::vector<std::pair<Request, Reply>> _unsaved;
	TaskSlot _pump;
	TaskSlot _timeOut;
	TaskSlot _saving;
};

/// The id of the message that answers this request; 0 if none does.
uint16_t AnswerOf(uint16_t requestId);
