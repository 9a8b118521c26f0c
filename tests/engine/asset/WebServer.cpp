/*
 * A small HTTP server on the loopback address that can be told to misbehave. Serve runs in a
 * thread of its own, accepts connections and gives each a thread in which Answer deals with a
 * single request. The tests set contents and mischief and read the counters under `_mutex`, which
 * Answer takes as well. Stop lets whoever has connected be answered and joins all threads; Sent
 * and Fork depend on that.
 */
#include "WebServer.h"

#include <cstring>
#include <stdexcept>
#include <vector>

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

WebServer::WebServer()
{
	_socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
	// The port stays 0, so the system picks a free one, which getsockname then tells; servers can
	// run side by side.
	sockaddr_in address{};
	address.sin_family = AF_INET;
	address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
	socklen_t length = sizeof(address);
	if (::bind(_socket, reinterpret_cast<sockaddr*>(&address), length) != 0 || ::listen(_socket, 32) != 0 ||
		::getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &length) != 0)
		throw std::runtime_error("The test's web server cannot start.");
	_port = ntohs(address.sin_port);
	Start();
}

WebServer::~WebServer()
{
	// Serve still uses the socket until its thread has been joined.
	Stop();
	::close(_socket);
}

void WebServer::Start()
{
	// Has to come before the thread, which would otherwise take the old value for an order to end.
	_ends = false;
	_thread = std::thread([this] { Serve(); });
}

void WebServer::Stop()
{
	_ends = true;
	_thread.join();
}

uint64_t WebServer::Sent()
{
	// An answer is added to `_sent` only after its last byte has gone out, when the client may
	// already be done; joining the threads makes the sum complete. The socket keeps listening, so
	// whoever connects meanwhile just waits.
	Stop();
	Start();
	return _sent;
}

pid_t WebServer::Fork()
{
	// A fork copies only the calling thread. Were another one holding a lock at that moment, it
	// would stay locked in the child for good.
	Stop();
	const pid_t child = ::fork();
	if (child != 0)
		Start();
	return child;
}

void WebServer::Put(const std::string& path, std::string content)
{
	const std::lock_guard lock(_mutex);
	_contents["/" + path] = std::move(content);
}

std::string WebServer::Content(const std::string& path) const
{
	const std::lock_guard lock(_mutex);
	const auto found = _contents.find("/" + path);
	return found != _contents.end() ? found->second : std::string();
}

void WebServer::Remove(const std::string& path)
{
	const std::lock_guard lock(_mutex);
	_contents.erase("/" + path);
}

void WebServer::Misbehave(const std::string& path, eMischief mischief, int times)
{
	const std::lock_guard lock(_mutex);
	_mischief["/" + path] = { mischief, times };
}

int WebServer::Requests(const std::string& path) const
{
	const std::lock_guard lock(_mutex);
	int sum = 0;
	for (const auto& [asked, count] : _requests)
		if (path.empty() || asked == "/" + path)
			sum += count;
	return sum;
}

std::string WebServer::Posted(const std::string& path) const
{
	const std::lock_guard lock(_mutex);
	const auto found = _posted.find("/" + path);
	return found != _posted.end() ? found->second : std::string();
}

/// Its head, and as much of a body as that announces.
static bool IsWhole(const std::string& request)
{
	const size_t head = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
	// 16 is the length of "Content-Length: ". With the head ending at 100 and a length of 5, the
	// request is whole at 100 + 4 + 5 = 109 bytes. Without that header `length` is npos, greater
	// than `head`, and the blank line suffices.
	return head != std::string::npos && (length > head || request.size() >= head + 4 + std::stoul(request.substr(length + 16)));
}

void WebServer::Serve()
{
	std::vector<std::thread> connections;
	for (bool goesOn = true; goesOn;)
	{
		// Read before the poll: once it is true, the loop goes on without waiting until no one is
		// left in the queue. While it is false, the poll wakes every 10 ms to look again.
		const bool ends = _ends; // whoever has connected by now is still answered
		pollfd waiting{ _socket, POLLIN, 0 };
		const bool isCalled = ::poll(&waiting, 1, ends ? 0 : 10) > 0;
		goesOn = isCalled || !ends;
		if (isCalled)
			if (const int connection = ::accept4(_socket, nullptr, nullptr, SOCK_CLOEXEC); connection >= 0)
				connections.emplace_back([this, connection] {
					Answer(connection);
					::close(connection);
				});
	}
	for (std::thread& connection : connections)
		connection.join();
}

bool WebServer::Send(int connection, const std::string& text)
{
	for (size_t sent = 0; sent < text.size();)
	{
		// May take only a part, hence the loop. MSG_NOSIGNAL turns a client that has hung up into
		// an error instead of a signal that ends the process.
		const ssize_t count = ::send(connection, text.data() + sent, std::min<size_t>(text.size() - sent, 65536), MSG_NOSIGNAL);
		if (count <= 0)
			return false;
		sent += static_cast<size_t>(count);
	}
	return true;
}

void WebServer::Answer(int connection)
{
	std::string request;
	char buffer[4096];
	while (!IsWhole(request))
	{
		const ssize_t count = ::recv(connection, buffer, sizeof(buffer), 0);
		if (count <= 0)
			return;
		request.append(buffer, static_cast<size_t>(count));
	}
	// In "GET /a?b HTTP/1.1" the path starts at 4 and ends before the "?", which gives "/a".
	const size_t pathAt = request.find(' ') + 1;
	const std::string path = request.substr(pathAt, request.find_first_of(" ?", pathAt) - pathAt);

	std::string content;
	eMischief mischief = eMischief::None;
	bool isThere = false;
	{
		// Held only while copying, so that a slow or silent answer does not block the others.
		const std::lock_guard lock(_mutex);
		++_requests[path];
		_posted[path] = request.substr(request.find("\r\n\r\n") + 4);
		if (const auto found = _contents.find(path); found != _contents.end())
		{
			content = found->second;
			isThere = true;
		}
		// With `times` 1 the first request finds 1 > 0 and misbehaves; the next finds 0 and is
		// served properly.
		if (const auto found = _mischief.find(path); found != _mischief.end() && found->second.second-- > 0)
			mischief = found->second.first;
	}
	if (!isThere || mischief == eMischief::ServerError)
	{
		Send(connection, std::string("HTTP/1.1 ") + (isThere ? "500 Broken" : "404 Not Found") + "\r\nContent-Length: 0\r\n\r\n");
		return;
	}

	// Made from the undamaged content, so bytes that go wrong later still carry the right mark.
	const std::string mark = "\"" + std::to_string(std::hash<std::string>()(content)) + "\"";
	size_t from = 0;
	const size_t range = request.find("Range: bytes=");
	// The rest alone is sent only if the client's mark fits the present content; otherwise it gets
	// everything from the start. The number after the 13 characters of "Range: bytes=" is read up
	// to the "-".
	if (range != std::string::npos && request.find("If-Range: " + mark) != std::string::npos)
		from = std::stoul(request.substr(range + 13));
	const size_t whole = content.size();
	content.erase(0, from);
	if (mischief == eMischief::WrongBytes && !content.empty())
		content[content.size() / 2] ^= 1;

	if (mischief == eMischief::TooLong)
		content.append(1 << 20, 'x');

	// For 1000 bytes from 500 on this says "bytes 500-999/1000", and the length below is 500.
	std::string head = from > 0 ? "HTTP/1.1 206 Partial Content\r\nContent-Range: bytes " + std::to_string(from) + "-" +
			std::to_string(whole - 1) + "/" + std::to_string(whole) + "\r\n"
								: "HTTP/1.1 200 OK\r\n";
	head += "ETag: " + mark + "\r\nContent-Length: " + std::to_string(content.size()) + "\r\nConnection: close\r\n\r\n";
	// Cut only after the head has announced the full length, so the client can tell that something
	// is missing.
	if (mischief == eMischief::CutOff || mischief == eMischief::Silence)
		content.resize(content.size() / 2);
	if (mischief == eMischief::Drip)
	{
		Send(connection, head);
		// Looks at `_ends` too, or Stop would have to wait for the last drop.
		for (size_t at = 0; !_ends && at < content.size() && Send(connection, content.substr(at, 1)); ++at)
			std::this_thread::sleep_for(std::chrono::milliseconds(20));
		return;
	}
	// Counts bodies without heads, and only those that went out to the end.
	if (Send(connection, head) && Send(connection, content))
		_sent += content.size();
	// Keeps the connection open with half the body sent until the server is stopped.
	while (mischief == eMischief::Silence && !_ends)
		std::this_thread::sleep_for(std::chrono::milliseconds(5));
}
