/// The server's end of the network protocol, on a loopback port and a thread of its own, for one client at a time. It can
/// fail in the ways that real lines do. Every call has taken effect when it returns.
#pragma once

#include "engine/rmi/NetClient.h"
#include "tests/support/net/TestCertificate.h"

#include <memory>
#include <string>
#include <vector>

class LoopbackServer
{
public:
	struct Options
	{
		Guid version{ 1 };
		TestCertificate certificate = TestCertificate::Make();
		bool echoes = false; // every message goes straight back
	};

	LoopbackServer() : LoopbackServer(Options()) {}
	explicit LoopbackServer(Options options);
	~LoopbackServer();

	/// What a client needs to join, trusting the certificate.
	NetConnectParams Params() const;

	/// The messages that have come since the last call.
	std::vector<std::string> TakeMessages();
	/// The comment of each Leave so far.
	std::vector<uint8_t> Comments() const;
	/// New sessions so far; resumed ones do not count.
	int Joins() const;

	void Send(std::string message, bool mayZip = false);
	/// Ends the session with a Leave.
	void Dismiss();

	/// Closes the socket; the session can be resumed.
	void CutLine();
	/// The same, after half of this message's frame.
	void CutLineInside(std::string message);
	/// While silent, it takes connections and bytes but reacts to none, and sends nothing.
	void SetSilent(bool isSilent);
	/// As after a restart.
	void ForgetSession();
	/// Bytes inside TLS, without a frame around them.
	void SendRaw(std::string bytes);

private:
	struct State;
	std::unique_ptr<State> _state;
};
