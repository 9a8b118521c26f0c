/*
 * Runs the network on a worker thread and hands its results to the main thread. Calls travel as
 * work posted to the Worker, which owns the NetSession; events come back through a NetInbox that
 * Process empties and Dispatch turns into calls of NetEvents. _state is touched by the main thread
 * only and changes as events are dispatched, so it may lag behind the session. Each Connect gets
 * an inbox of its own, and dropping that inbox is what silences an old session.
 */
#include "engine/rmi/NetClient.h"

#include "engine/core/Log.h"
#include "engine/rmi/NetSession.h"

#include <asio/executor_work_guard.hpp>
#include <asio/post.hpp>

#include <thread>

namespace
{

/// An executor whose handlers all hold one mutex, those within Asio's own operations too. Whoever holds it may act in their
/// place.
template <class Inner>
struct Guarded
{
	Inner inner;
	// Recursive, because Asio may run a handler at once inside another one on the same thread,
	// which then locks a second time.
	std::recursive_mutex* mutex;

	template <class Property>
	auto query(const Property& property) const noexcept -> decltype(asio::query(inner, property))
	{
		return asio::query(inner, property);
	}
	template <class Property>
	auto require(const Property& property) const -> Guarded<std::decay_t<decltype(asio::require(inner, property))>>
	{
		return { asio::require(inner, property), mutex };
	}
	template <class Handler>
	void execute(Handler handler) const
	{
		asio::execution::execute(inner, [mutex = mutex, handler = std::move(handler)]() mutable {
			const std::lock_guard lock(*mutex);
			handler();
		});
	}
	bool operator==(const Guarded&) const noexcept = default;
};

} // namespace

/// The network thread. The main thread posts to it, and never waits for it.
class NetClient::Worker
{
public:
	Worker() : _thread([this] { Run(); }) {}

	~Worker()
	{
		// Posted behind all earlier work, so messages still queued go ahead of the leave.
		Post([this] {
			Leave(0);
			_io.stop();
		});
		_thread.join();
	}

	template <class Work>
	void Post(Work work)
	{
		++_posted;
		asio::post(_executor, [this, work = std::move(work)]() mutable {
			work();
			--_posted;
		});
	}

	/// While the thread rests, the frame leaves from here: waking it first would take longer than the write, which never blocks.
	void Send(std::string frame)
	{
		// The main thread may act as the network thread only with the mutex held and no posted
		// work left. With one frame still posted, _posted is 1 and the next frame is posted behind
		// it; written directly, it would arrive first.
		if (const std::unique_lock lock(_mutex, std::try_to_lock); lock && _posted == 0)
			return _session->Send(std::move(frame));
		Post([this, frame = std::move(frame)]() mutable { _session->Send(std::move(frame)); });
	}

	// For what was posted

	void Connect(const NetConnectParams& params, const std::shared_ptr<NetInbox>& inbox)
	{
		_session = std::make_shared<NetSession>(_executor, params, inbox);
		_session->Start();
	}
	void WhenQuiet(std::promise<void> quiet) { _session->WhenQuiet(std::move(quiet)); }
	void Leave(uint8_t comment)
	{
		if (_session)
			std::exchange(_session, nullptr)->Leave(comment);
	}

private:
	void Run()
	{
		// Without the guard, run would return as soon as nothing was pending, and later posts
		// would never run.
		auto work = asio::make_work_guard(_io);
		_io.run();
		work.reset();
		// A stopped io_context runs nothing until restart; the short second run lets the leave
		// frame get written.
		_io.restart();
		_io.run_for(std::chrono::milliseconds(100));
	}

	std::recursive_mutex _mutex;
	std::atomic<int> _posted = 0; // and not done yet: nothing may overtake them
	asio::io_context _io{ 1 };
	const asio::any_io_executor _executor = Guarded<asio::io_context::executor_type>{ _io.get_executor(), &_mutex };
	std::shared_ptr<NetSession> _session;
	// Last, so that the members Run uses exist before the thread starts.
	std::thread _thread;
};

NetClient::NetClient(NetEvents& events) : _events(events) {}

NetClient::~NetClient() = default;

bool NetClient::Connect(NetConnectParams params)
{
	if (_state != eState::Idle || params.address.empty() || params.port == 0)
		return false;
	if (!_worker)
		_worker = std::make_unique<Worker>();
	_state = eState::Joining;
	_inbox = std::make_shared<NetInbox>();
	_worker->Post([worker = _worker.get(), params = std::move(params), inbox = _inbox] { worker->Connect(params, inbox); });
	return true;
}

void NetClient::Disconnect(uint8_t comment)
{
	if (_state == eState::Idle)
		return;
	_state = eState::Idle;
	_inbox.reset();
	_worker->Post([worker = _worker.get(), comment] { worker->Leave(comment); });
}

bool NetClient::Send(const SendContext& context, const MessageBuffer& message)
{
	const std::string_view bytes(reinterpret_cast<const char*>(message.Bytes().data()), message.Bytes().size());
	if (_state != eState::Joined || bytes.size() >= kLongestFrame)
		return false;
	_worker->Send(WriteMessageFrame(bytes, context.compression == eCompression::Zip));
	return true;
}

void NetClient::Process()
{
	// This copy keeps the old inbox alive, so a handler that disconnects and connects again gets
	// one at another address, and the comparison below notices it.
	const std::shared_ptr<NetInbox> inbox = _inbox;
	if (!inbox)
		return;
	for (NetEvent& event : inbox->TakeAll())
	{
		if (inbox != _inbox) // a handler has left this session
			return;
		try
		{
			Dispatch(event);
		}
		catch (const std::exception& error)
		{
			_events.OnException(error);
		}
	}
}

void NetClient::FinishTransfers()
{
	if (_state == eState::Idle)
		return;
	std::promise<void> quiet;
	const std::future<void> reached = quiet.get_future();
	// Posted like the sends, so the round trip starts after them.
	_worker->Post([worker = _worker.get(), quiet = std::move(quiet)]() mutable { worker->WhenQuiet(std::move(quiet)); });
	reached.wait();
}

void NetClient::Dispatch(NetEvent& event)
{
	if (event.error.type != eNetError::None)
		Log::Warning("Connection to the server: " + std::string(EnumName(event.error.type)) + ". " + event.error.comment + ".");
	switch (event.kind)
	{
	case NetEvent::Join:
		// Set before the handler runs, so it may send at once; after a failure Disconnect makes it
		// Idle, so the handler may connect again.
		_state = eState::Joined;
		if (event.error.type != eNetError::None)
			Disconnect(0);
		return _events.OnJoinServerComplete(event.error, event.bytes);
	case NetEvent::Leave:
		Disconnect(0);
		return _events.OnLeaveServer(event.error);
	case NetEvent::Offline:
		return _events.OnServerOffline();
	case NetEvent::Online:
		return _events.OnServerOnline();
	case NetEvent::Message:
	case NetEvent::ZippedMessage:
		MessageBuffer message({ reinterpret_cast<const uint8_t*>(event.bytes.data()), event.bytes.size() });
		return _events.OnMessage(message,
			{ .remote = kServerHost,
				.encryption = eEncryption::Secure,
				.compression = event.kind == NetEvent::Message ? eCompression::None : eCompression::Zip });
	}
}
