/*
 * Connects each server message to its handler and lets answers end the requests that wait for
 * them. Binder fills the slots of a stub with functions that pass through Receive, which checks
 * that an answer is awaited, runs the handler and then hands the Reply to the queue. Each handled
 * message also raises accountChanges, apart from the ping. The connection and the queue are held
 * by reference and must outlive the stubs.
 */
#include "game/requests/MessageStubs.h"

#include "engine/core/Log.h"
#include "game/ports/ScreenPort.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/ChattingMessages.h"
#include "game/protocol/GateMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/protocol/MessageInfo.h"
#include "game/protocol/ProductMessages.h"
#include "game/protocol/SchoolMessages.h"
#include "game/protocol/StageMessages.h"
#include "game/requests/GameConnection.h"
#include "game/requests/Sending.h"
#include "game/requests/ServerLink.h"
#include "game/state/AccountChanges.h"

#include <algorithm>

/// Named like answers, but they end no request.
static constexpr uint16_t kActLikeNotices[] = {
	// Asked for outside the queue, or not at all
	GateS2C::AckLoginSvrList, GlobalS2C::AckPing, GlobalS2C::AckLogOut, LoginS2C::AckErrLoginUserBlock,
	StageS2C::AckArenaReportUser,
	// Their requests are completed by a notice, which may come first
	SchoolS2C::AckSchoolClubJoinAccept, SchoolS2C::AckSchoolClubOut
};

static bool IsAnswer(uint16_t id)
{
	// The id must belong to a known message, because the result of FindMessage is used unchecked.
	return FindMessage(id)->name.starts_with("Ack") && std::ranges::find(kActLikeNotices, id) == std::end(kActLikeNotices);
}

/// `apply` runs the handler and gives the record for the Reply.
static void Receive(RequestQueue& queue, uint16_t id, const std::function<std::shared_ptr<AnyRecord>()>& apply)
{
	const bool isAnswer = IsAnswer(id);
	// Tested before the handler runs, so a dropped answer leaves the account untouched.
	if (isAnswer && !queue.IsAwaited(id))
		return Log::Warning(MessageName(id) + " was dropped: no request waits for it.");
	Reply reply;
	try
	{
		reply.record = apply();
	}
	catch (const std::exception& error)
	{
		Log::Warning(MessageName(id) + " could not be used: " + error.what());
		++accountChanges; // it may have been applied in part
		// Returns before the queue is reached, so the connection deals with the request from here.
		return GameConnection::Current().DoOnBrokenMessage(id);
	}
	if (id != GlobalS2C::AckPing)
		++accountChanges;
	// The handler has run by now, so whoever waits for the Reply finds the account up to date.
	if (isAnswer)
		queue.RecvProtocolData(id, std::move(reply));
}

/// Only an answer that consists of one record passes it on.
static std::shared_ptr<AnyRecord> RecordOf(const auto&...) { return nullptr; }

// Preferred over the overload above for exactly one argument of class type. Several arguments,
// none, or a plain number give a null record.
template <class T>
requires std::is_class_v<T>
static std::shared_ptr<AnyRecord> RecordOf(const T& record)
{
	// The Reply outlives the call, so it needs its own copy of the argument.
	auto copy = std::make_shared<AnyRecord>(T::Type);
	*copy->template As<T>() = record;
	return copy;
}

struct Binder
{
	RequestQueue& queue;

	template <class... Args, class Handler>
	void operator()(RmiHandler<Args...>& slot, Handler handler) const
	{
		// The handler is copied into the slot, while the queue is only referred to. The arguments
		// are used before the call returns. It returns true for dropped and broken messages as
		// well, as Receive has dealt with them.
		slot = [&queue = queue, handler](HostId, const CallContext& call, const Args&... arguments) {
			Receive(queue, call.messageId, [&] {
				handler(arguments...);
				return RecordOf(arguments...);
			});
			return true;
		};
	}
};

template <class Stub>
void MessageStubs::Add(RmiConnection& connection, RequestQueue& queue)
{
	// The list owns each stub through a pointer, so its address stays valid for the connection
	// when the list grows. The handlers are bound before the stub is attached, so no message meets
	// an empty slot.
	Stub& stub = static_cast<Stub&>(*_stubs.emplace_back(std::make_unique<Stub>()));
	BindHandlers(stub, Binder{ queue });
	connection.Attach(stub);
}

MessageStubs::MessageStubs(RmiConnection& connection, RequestQueue& queue) : _connection(connection)
{
	Add<GlobalS2C::Stub>(connection, queue);
	Add<GateS2C::Stub>(connection, queue);
	Add<LoginS2C::Stub>(connection, queue);
	Add<LobbyS2C::Stub>(connection, queue);
	Add<ProductS2C::Stub>(connection, queue);
	Add<StageS2C::Stub>(connection, queue);
	Add<SchoolS2C::Stub>(connection, queue);
	Add<ChattingS2C::Stub>(connection, queue);
}

MessageStubs::~MessageStubs()
{
	// Runs before the stubs are destroyed with the list, so the connection keeps no reference to a
	// dead one.
	for (const std::unique_ptr<RmiStub>& stub : _stubs)
		_connection.Detach(*stub);
}
