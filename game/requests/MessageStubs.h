/// Binds every server message to its handler, and pairs answers with the requests that wait for them.
///
/// An answer runs its handler and then ends its request, with the record. One that no request in flight waits for is logged
/// and dropped. A handler that throws ends its request as Broken. Notices only run their handler.
#pragma once

#include "engine/rmi/Rmi.h"

#include <memory>
#include <vector>

class RequestQueue;

class MessageStubs
{
public:
	MessageStubs(RmiConnection& connection, RequestQueue& queue);
	~MessageStubs();

private:
	template <class Stub>
	void Add(RmiConnection& connection, RequestQueue& queue);

	RmiConnection& _connection;
	std::vector<std::unique_ptr<RmiStub>> _stubs;
};
