/*
 * Lends buffers to outgoing calls and leads incoming messages to the stub that knows their id.
 * Deliver offers a message to one stub after another until Receive returns true. The pool of free
 * buffers is shared by all proxies and has no lock, so they must stay on one thread.
 */
#include "engine/rmi/Rmi.h"

#include <algorithm>
#include <stdexcept>

static std::vector<MessageBuffer>& FreeBuffers()
{
	static std::vector<MessageBuffer> buffers;
	return buffers;
}

RmiProxy::BorrowedBuffer::BorrowedBuffer()
{
	// The pool grows with nesting: a send inside a send that finds it empty adds a second buffer
	// afterwards.
	std::vector<MessageBuffer>& free = FreeBuffers();
	if (free.empty())
		return;
	_buffer = std::move(free.back());
	free.pop_back();
	_buffer.Clear();
}

RmiProxy::BorrowedBuffer::~BorrowedBuffer() { FreeBuffers().push_back(std::move(_buffer)); }

bool RmiProxy::Send(const HostList& to, const SendContext& context, const MessageBuffer& message)
{
	if (!_connection)
		throw std::logic_error("A message was sent before its proxy was attached to a connection.");
	return _connection->Send(to.All(), context, message);
}

bool RmiConnection::Deliver(MessageBuffer& message, const CallContext& context)
{
	return std::ranges::any_of(_stubs, [&](RmiStub* stub) { return stub->Receive(message, context, *this); });
}

bool RmiStub::Receive(MessageBuffer& message, const CallContext& context, RmiConnection& connection)
{
	const size_t start = message.Position();
	CallContext call = context;
	_readingDone = _handled = false;
	try
	{
		if (!message.Read(call.messageId) || !Dispatch(call.messageId, message, call))
		{
			// Back to the id, so that the next stub reads the message from its start.
			message.SetPosition(start);
			return false;
		}
	}
	catch (const MessageError& error)
	{
		// Only what the sender wrote is dropped quietly; a handler's own error goes to the connection.
		if (_readingDone)
			throw;
		connection.OnBrokenMessage(call.messageId, error.what());
		return true;
	}
	if (context.remote == kNoHost)
		connection.OnMissingSender();
	if (!_handled)
		connection.OnNotHandled(call.messageId);
	return true;
}
