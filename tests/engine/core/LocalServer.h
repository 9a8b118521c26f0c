/// A web server on this machine for one test: one connection at a time, each answered by a function.
#pragma once

#include "engine/core/Text.h"

#include <functional>
#include <string>
#include <thread>
#include <utility>

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

// The constructor listens and starts a thread, which reads a request, passes it to the handler and
// sends back what that returns, then takes the next connection. The handler runs on that thread,
// not on the test's.
class LocalServer
{
public:
	// The path keeps its query, and head holds the request line and headers without the closing
	// blank line. An empty method marks a client that left before its request was complete.
	struct Request
	{
		std::string method, path, head, body;

		std::string Header(std::string_view name) const
		{
			// The name must start the line and be followed directly by the colon, so "Range" does
			// not match "If-Range". Trimming also removes the carriage return that splitting at
			// the line feed leaves behind.
			for (const std::string_view line : Split(head, '\n'))
				if (line.size() > name.size() && line[name.size()] == ':' && EqualsIgnoreCase(line.substr(0, name.size()), name))
					return std::string(Trim(line.substr(name.size() + 1)));
			return {};
		}
	};
	/// Gives the whole answer with its headers. One without "Connection: close" leaves the client waiting for more.
	using Handler = std::function<std::string(const Request&)>;

	explicit LocalServer(Handler handler) : _handler(std::move(handler)), _listener(::socket(AF_INET, SOCK_STREAM, 0))
	{
		// The port stays 0, which lets the system choose a free one; getsockname then tells which.
		sockaddr_in address{};
		address.sin_family = AF_INET;
		address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
		socklen_t size = sizeof address;
		::bind(_listener, reinterpret_cast<sockaddr*>(&address), size);
		::listen(_listener, 16);
		::getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
		_address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
		// Started last, because Run needs the listening socket and the handler.
		_thread = std::thread([this] { Run(); });
	}
	// Shutting the listener down makes the blocked accept fail, which ends Run. The socket is
	// closed after the join, so its number cannot be reused while the thread still holds it. A
	// client that stays connected can delay the join, so declare the server before the client in a
	// test.
	~LocalServer()
	{
		::shutdown(_listener, SHUT_RDWR);
		_thread.join();
		::close(_listener);
	}
	// The thread holds a pointer to this object, so it must stay where it is.
	LocalServer(const LocalServer&) = delete;
	LocalServer& operator=(const LocalServer&) = delete;

	const std::string& Address() const { return _address; }

	// Each extra header has to bring its own line end, as the blank line follows directly.
	static std::string Answer(const std::string& status, const std::string& body, const std::string& headers = {})
	{
		return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n" +
			headers + "\r\n" + body;
	}

private:
	void Run()
	{
		for (int client = 0; (client = ::accept(_listener, nullptr, nullptr)) >= 0; ::close(client))
		{
			const Request request = Read(client);
			const std::string answer = request.method.empty() ? std::string() : _handler(request);
			for (size_t sent = 0; sent < answer.size();)
			{
				// send may take only a part, hence the loop. MSG_NOSIGNAL turns a client that hung
				// up into an error instead of a signal that would end the test program.
				const ssize_t count = ::send(client, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
				if (count <= 0)
					break;
				sent += static_cast<size_t>(count);
			}
			if (answer.find("Connection: close") == std::string::npos)
			{
				char end = 0;
				while (::recv(client, &end, 1, 0) > 0) // until the client gives up
					;
			}
		}
	}

	static Request Read(int client)
	{
		Request request;
		std::string text;
		char block[4096];
		// Means that the length is not known yet; it is set once the blank line after the headers
		// has arrived.
		size_t wanted = std::string::npos;
		while (text.size() < wanted)
		{
			const ssize_t count = ::recv(client, block, sizeof block, 0);
			if (count <= 0)
				return {};
			text.append(block, static_cast<size_t>(count));
			const size_t end = text.find("\r\n\r\n");
			if (wanted == std::string::npos && end != std::string::npos)
			{
				request.head = text.substr(0, end);
				int length = 0;
				TryParseInt(request.Header("Content-Length"), length);
				// The head, the four bytes of the blank line and the body. Without a
				// Content-Length the body counts as empty.
				wanted = end + 4 + static_cast<size_t>(length);
			}
		}
		// In "GET /echo HTTP/1.1" the spaces are at 3 and 9, so the path is the 5 characters from
		// 4 on.
		const size_t first = text.find(' '), second = text.find(' ', first + 1);
		request.method = text.substr(0, first);
		request.path = text.substr(first + 1, second - first - 1);
		request.body = text.substr(request.head.size() + 4);
		return request;
	}

	Handler _handler;
	int _listener;
	std::string _address;
	std::thread _thread;
};
