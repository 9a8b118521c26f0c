#include "engine/rmi/NetClient.h"

#include "engine/core/Log.h"
#include "engine/rmi/NetSession.h"

#include <asio/executor_work_guard.hpp>
#include <asio/post.hpp>

#include <thread>

/// The network thread. The main thread only posts to it.
class NetClient::Worker
{
public:
	Worker() : _thread([this] { Run(); }) {}

	~Worker()
	{
		Post([this] {
			Leave(0);
			_io.stop();
		});
		_thread.join();
	}

	template <class Work>
	void Post(Work work)
	{
		asio::post(_io, std::move(work));
	}

	// For what was posted

	void Connect(const NetConnectParams& params, const std::shared_ptr<NetInbox>& inbox)
	{
		_session = std::make_shared<NetSession>(_io, params, inbox);
		_session->Start();
	}
	void Send(std::string frame) { _session->Send(std::move(frame)); }
	void WhenQuiet(std::promise<void> quiet) { _session->WhenQuiet(std::move(quiet)); }
	void Leave(uint8_t comment)
	{
		if (_session)
			std::exchange(_session, nullptr)->Leave(comment);
	}

private:
	void Run()
	{
		auto work = asio::make_work_guard(_io);
		_io.run();
		work.reset();
		_io.restart();
		_io.run_for(std::chrono::milliseconds(100));
	}

	asio::io_context _io{ 1 };
	std::shared_ptr<NetSession> _session;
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
	_hostId = kNoHost;
	_inbox.reset();
	_worker->Post([worker = _worker.get(), comment] { worker->Leave(comment); });
}

bool NetClient::Send(const SendContext& context, const MessageBuffer& message)
{
	const std::string_view bytes(reinterpret_cast<const char*>(message.Bytes().data()), message.Bytes().size());
	if (_state != eState::Joined || bytes.size() >= kLongestFrame)
		return false;
	std::string frame = WriteMessageFrame(bytes, context.compression == eCompression::Zip);
	_worker->Post([worker = _worker.get(), frame = std::move(frame)]() mutable { worker->Send(std::move(frame)); });
	return true;
}

void NetClient::Process()
{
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
		_state = eState::Joined;
		_hostId = event.hostId;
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
