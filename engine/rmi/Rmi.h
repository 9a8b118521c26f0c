/// Remote procedure calls (RPC): what the senders and receivers of messages need of a connection.
///
/// A message is its two-byte id and then its arguments, with nothing between them. A proxy writes one for each call; a
/// stub reads it on the other side and calls the handler of that message. Everything runs on one thread.
#pragma once

#include "engine/rmi/MessageBuffer.h"

#include <cstdint>
#include <functional>
#include <span>
#include <tuple>
#include <vector>

using HostId = uint32_t;
inline constexpr HostId kNoHost = 0;
inline constexpr HostId kServerHost = 1;

enum class ePriority : uint8_t
{
	High,
	Medium
};
enum class eEncryption : uint8_t
{
	None,
	Secure,
	Fast
};
enum class eCompression : uint8_t
{
	None,
	Zip
};

/// How a message is to travel.
struct SendContext
{
	ePriority priority = ePriority::Medium;
	eEncryption encryption = eEncryption::None;
	eCompression compression = eCompression::None;

	bool operator==(const SendContext&) const = default;
};
inline constexpr SendContext kReliable{ ePriority::High };
inline constexpr SendContext kSecureReliable{ ePriority::High, eEncryption::Secure };
inline constexpr SendContext kFastReliable{ ePriority::High, eEncryption::Fast };
inline constexpr SendContext kZipped{ ePriority::Medium, eEncryption::None, eCompression::Zip };
inline constexpr SendContext kSecureZipped{ ePriority::High, eEncryption::Secure, eCompression::Zip };

/// How a message came, for its handler.
struct CallContext
{
	HostId remote = kNoHost;
	bool relayed = false;
	void* hostTag = nullptr;
	eEncryption encryption = eEncryption::None;
	eCompression compression = eCompression::None;
	uint16_t messageId = 0;
};

/// One receiver or several.
class HostList
{
public:
	HostList(HostId one) : _one(one), _all(&_one, 1) {}
	HostList(std::span<const HostId> all) : _all(all) {}
	HostList(const HostList&) = delete;

	std::span<const HostId> All() const { return _all; }

private:
	HostId _one = kNoHost;
	std::span<const HostId> _all;
};

class RmiStub;

/// Whatever carries messages: a network connection, or a server in the same program.
class RmiConnection
{
public:
	virtual ~RmiConnection() = default;

	/// Whether the message was taken. It may already be answered when this returns.
	virtual bool Send(std::span<const HostId> to, const SendContext& context, const MessageBuffer& message) = 0;
	/// Received messages are offered to the stubs in the order in which they were attached.
	void Attach(RmiStub& stub) { _stubs.push_back(&stub); }
	/// For a stub that ends before the connection does.
	void Detach(RmiStub& stub) { std::erase(_stubs, &stub); }

	// For the log: nothing here changes what happens to the message.
	virtual void OnMissingSender() {}
	virtual void OnNotHandled(uint16_t /*messageId*/) {}
	/// It could not be read to its end, and its handler has not run.
	virtual void OnBrokenMessage(uint16_t /*messageId*/, const std::string& /*problem*/) {}

protected:
	/// Whether a stub took the message. What a handler throws passes through.
	bool Deliver(MessageBuffer& message, const CallContext& context);

private:
	std::vector<RmiStub*> _stubs;
};

/// The sending half of a service.
class RmiProxy
{
public:
	void AttachTo(RmiConnection& connection) { _connection = &connection; }

protected:
	template <class... Args>
	bool Call(const HostList& to, const SendContext& context, uint16_t id, const Args&... arguments)
	{
		BorrowedBuffer message;
		message->Write(id);
		(Write(*message, arguments), ...);
		return Send(to, context, *message);
	}

private:
	/// A handler may send while another send is still under way, so each takes a buffer of its own.
	class BorrowedBuffer
	{
	public:
		BorrowedBuffer();
		~BorrowedBuffer();
		BorrowedBuffer(const BorrowedBuffer&) = delete;
		MessageBuffer& operator*() { return _buffer; }
		MessageBuffer* operator->() { return &_buffer; }

	private:
		MessageBuffer _buffer;
	};

	template <std::integral T>
	static void Write(MessageBuffer& out, T number)
	{
		out.Write(number);
	}
	template <class Record>
	requires std::is_class_v<Record>
	static void Write(MessageBuffer& out, const Record& record) { record.Write(out); }
	bool Send(const HostList& to, const SendContext& context, const MessageBuffer& message);

	RmiConnection* _connection = nullptr;
};

/// Gives whether the message was dealt with.
template <class... Args>
using RmiHandler = std::function<bool(HostId remote, const CallContext& context, const Args&... arguments)>;

/// The receiving half of a service. A message without a handler is read and dropped.
class RmiStub
{
public:
	virtual ~RmiStub() = default;
	/// False, with the position unchanged, when the message belongs to another stub.
	bool Receive(MessageBuffer& message, const CallContext& context, RmiConnection& connection);

protected:
	/// Reads the arguments of the message and calls its handler; false for an id of another service.
	virtual bool Dispatch(uint16_t id, MessageBuffer& message, const CallContext& context) = 0;

	/// Throws a MessageError if bytes are missing: half an answer would be taken for the whole.
	template <class... Args>
	bool Handle(MessageBuffer& message, const CallContext& context, const RmiHandler<Args...>& handler)
	{
		std::tuple<Args...> arguments{};
		const size_t shortReads = message.ShortReads();
		bool complete = true;
		std::apply([&](Args&... each) { ((complete &= Read(message, each)), ...); }, arguments);
		if (!complete || message.ShortReads() != shortReads)
			throw MessageError("it is cut short.");
		_readingDone = true;
		_handled =
			handler && std::apply([&](const Args&... each) { return handler(context.remote, context, each...); }, arguments);
		return true;
	}

private:
	template <std::integral T>
	static bool Read(MessageBuffer& in, T& number)
	{
		return in.Read(number);
	}
	template <class Record>
	requires std::is_class_v<Record>
	static bool Read(MessageBuffer& in, Record& record) { return record.Read(in); }

	bool _readingDone = false;
	bool _handled = false;
};
